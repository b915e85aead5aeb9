/*
 * Asks the system anew at each call, through uname, sysconf, the environment, the network
 * interfaces and OpenGL; nothing is cached.
 */
#include "platform/device_info.h"
#include <GLES2/gl2.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>
#include <cstdlib>
#include "base/text.h"
#include "engine/app/app.h"

namespace {
utsname SystemNames() {
    // Zeroed, so that the names are empty strings if uname fails.
    utsname names{};
    uname(&names);
    return names;
}
}  // namespace

std::string DeviceInfo::OperatingSystem() {
    utsname names = SystemNames();
    return Concat(names.sysname, " ", names.release);
}

std::string DeviceInfo::Model() { return SystemNames().machine; }

std::string DeviceInfo::GraphicsDevice() {
    if (App::IsHeadless()) return "None";
    return Concat(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
}

// The product is in bytes, and the shift applies to all of it: 4194304 pages of 4096 bytes are
// 2^34 bytes, which gives 16384.
int DeviceInfo::Megabytes() { return int(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20); }
int DeviceInfo::Processors() { return int(sysconf(_SC_NPROCESSORS_ONLN)); }

std::string DeviceInfo::Language() {
    // In the order in which the C library ranks them. The first one that isn't empty decides, even
    // if it is "C.UTF-8", which is cut to "C" and gives "Unknown".
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        std::string locale = Concat(std::getenv(variable));  // "pl_PL.UTF-8"
        if (locale.empty()) continue;
        std::string language = locale.substr(0, locale.find_first_of("_.@"));
        return language == "C" || language == "POSIX" ? "Unknown" : language;
    }
    return "Unknown";
}

std::string DeviceInfo::Reachability() {
    ifaddrs* interfaces = nullptr;
    bool isUp = false;
    if (getifaddrs(&interfaces) == 0) {
        for (ifaddrs* at = interfaces; at; at = at->ifa_next)
            isUp |= (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK);
        freeifaddrs(interfaces);
    }
    return isUp ? "ReachableViaLocalAreaNetwork" : "NotReachable";
}
