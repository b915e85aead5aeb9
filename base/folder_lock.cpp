#include "base/folder_lock.h"
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <cerrno>
#include <system_error>

FolderLock::FolderLock(const std::string& folder)
    : _descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (_descriptor < 0) throw std::system_error(errno, std::generic_category(), "Can't open " + folder);
    // A file system that knows no locks must not keep the program from starting.
    _isHeld = flock(_descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() { close(_descriptor); }
