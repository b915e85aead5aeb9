#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// For the few files that must not be lost. Such a file ends in a checksum and has a twin, PATH.copy.
// Both functions throw std::system_error when the disk refuses: that is never "no file".

void WriteGuardedFile(const std::string& path, std::string_view content);

// The content of the file, or else of its twin; none when neither is there and whole. What is damaged is
// logged, set aside as PATH.damaged and made anew from the other. A file without a checksum counts as whole
// if it is usable, for somebody may have written it by hand. A good twin of other content is set aside too,
// as PATH.copy.1 and so on.
std::optional<std::string> ReadGuardedFile(const std::string& path,
                                           const std::function<bool(std::string_view)>& isUsable);
