/*
 * Returns when the one file has content, or when its companion is absent too, as in a new folder,
 * and throws otherwise.
 */
#include "server/data_folder.h"
#include <filesystem>
#include <stdexcept>
#include "base/text.h"

void RefuseWithout(const std::string& missing, const std::string& folder, const std::string& present) {
    namespace fs = std::filesystem;
    const std::string file = folder + "/" + missing;
    // is_empty fails for a file that isn't there, so exists is asked first.
    if ((fs::exists(file) && !fs::is_empty(file)) || !fs::exists(folder + "/" + present)) return;
    throw std::runtime_error(Concat(missing, " is missing or empty in ", folder, ", which has a ", present,
                                    ". Put it back, or begin anew in an empty folder"));
}
