#pragma once
#include <cstdlib>
#include <new>
#include "engine/app/app.h"

// What every benchmark program begins with. Include it in one source file only: it replaces operator new.

// Counts every allocation of the program.
static long allocations = 0;
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// The game without a window; the benchmark advances its frames.
inline void StartApp() {
    App::Options options;
    options.headless = true;
    options.contentFolder = CONTENT_FOLDER;
    App::Start(options);
}
