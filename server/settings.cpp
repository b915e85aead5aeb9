#include "server/settings.h"
#include <charconv>

std::optional<AppVersion> ParseAppVersion(std::string_view text) {
    AppVersion version{};
    const char *at = text.data(), *end = at + text.size();
    for (int& part : version) {
        if (&part != &version[0] && (at == end || *at++ != '.')) return {};
        auto [behind, problem] = std::from_chars(at, end, part);
        if (problem != std::errc() || part < 0) return {};
        at = behind;
    }
    return at == end ? std::optional(version) : std::nullopt;
}
