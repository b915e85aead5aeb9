/*
 * Empty window calls: nothing opens, and HandleEvents always returns true.
 */
#include "engine/window.h"

void Window::Open(const std::string&, int, int) {}
void Window::Close() {}
bool Window::HandleEvents() { return true; }
void Window::Present() {}
