#include "server/data_folder.h"
#include <filesystem>
#include <stdexcept>
#include "base/text.h"

void RefuseWithout(const std::string& missing, const std::string& folder, const std::string& present) {
    using std::filesystem::exists;
    if (exists(folder + "/" + missing) || !exists(folder + "/" + present)) return;
    throw std::runtime_error(Concat(missing, " is missing in ", folder, ", which has a ", present,
                                    ". Put it back, or begin anew in an empty folder"));
}
