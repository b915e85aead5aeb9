/*
 * Walks the current thread's stack and turns the return addresses into readable function names,
 * passing over those for which the dynamic linker finds no symbol.
 */
#include "base/call_stack.h"
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <cstdlib>
#include "base/text.h"

std::string CallStack() {
    constexpr int deepest = 64;
    void* calls[deepest];
    int count = backtrace(calls, deepest);
    std::string text;
    for (int i = 0; i < count; ++i) {
        Dl_info info{};
        if (!dladdr(calls[i], &info) || !info.dli_sname) continue;
        if (info.dli_saddr == reinterpret_cast<void*>(&CallStack)) {
            text.clear();  // the caller comes next
            continue;
        }
        char* readable = abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, nullptr);
        text += Concat("  at ", readable ? readable : info.dli_sname, "\n");
        // The demangler allocates with malloc; for a name it can't read it gives null, which free
        // accepts.
        std::free(readable);
    }
    return text;
}
