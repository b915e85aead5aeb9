#pragma once
#include <sys/resource.h>

// While one lives, no file can be opened.
class NoDescriptors {
public:
    NoDescriptors() {
        getrlimit(RLIMIT_NOFILE, &_before);
        rlimit none{0, _before.rlim_max};
        setrlimit(RLIMIT_NOFILE, &none);
    }
    ~NoDescriptors() { setrlimit(RLIMIT_NOFILE, &_before); }

private:
    rlimit _before;
};
