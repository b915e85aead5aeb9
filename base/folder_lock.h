#pragma once
#include <string>

// Claims a folder for one program at a time. The claim ends with the lock, or with the program, however that
// ends; it leaves nothing in the folder.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);  // throws std::system_error when it can't be opened
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool IsHeld() const { return _isHeld; }  // false: another one was there first

private:
    int _descriptor;
    bool _isHeld;
};
