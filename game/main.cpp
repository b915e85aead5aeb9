#include <cstdio>

int main() { std::puts("Brickvolley"); }
