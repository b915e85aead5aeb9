/*
 * Puts the writer's short class name, and on request a frame mark, in front of a log text.
 */
#include "spare/core/extensions/object_extensions.h"
#include <cxxabi.h>
#include <cstdlib>
#include "engine/app/time.h"

namespace {
std::string ShortName(const std::type_info& type) {
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string name = readable ? readable : type.name();
    std::free(readable);
    // The search runs backwards from the first '<', so "game::Pool<ui::Card>" becomes
    // "Pool<ui::Card>".
    size_t scope = name.rfind("::", name.find('<'));  // template arguments have scopes too
    return scope == std::string::npos ? name : name.substr(scope + 2);
}
}  // namespace

void ObjectExtensions::WriteTagged(LogLevel level, const std::type_info& type, std::string_view text,
                                   bool withFrame) {
    std::string tag = ShortName(type);
    // Stays at three digits, 100 to 999: frame 412 gives 512, and so does frame 1312.
    if (withFrame) tag += Concat("_", Time::Frame() % 900 + 100);
    WriteLog(level, Concat("[", tag, "] ", text));
}
