#include "platform/stand_ins/person_file.h"
#include <algorithm>
#include <system_error>
#include "backend/backend_client.h"
#include "base/guarded_file.h"
#include "engine/app/app.h"
#include "protocol/wire/secret.h"

namespace {
// The id becomes a part of a path.
bool IsSound(const KeptPerson& person) {
    return HasFormOfSecret(person.Key) && !person.Id.empty() &&
           std::ranges::all_of(person.Id, [](unsigned char c) { return std::isxdigit(c); });
}
}  // namespace

std::string PersonFile::Path() {
    return App::DataFolder() + "/logins/" + BackendClient::ServerKey() + ".person";
}

std::optional<KeptPerson> PersonFile::Read() {
    if (App::DataFolder().empty()) return {};
    auto parse = [](std::string_view text) -> std::optional<KeptPerson> {
        KeptPerson person;
        if (FromJson(text, person) && IsSound(person)) return person;
        return {};
    };
    auto text = ReadGuardedFile(Path(), [&](std::string_view text) { return parse(text).has_value(); });
    return text ? parse(*text) : std::nullopt;
}

void PersonFile::Write(const KeptPerson& person) {
    if (App::DataFolder().empty() || !IsSound(person))
        throw std::system_error(std::make_error_code(std::errc::invalid_argument), "A person can't be kept");
    if (std::optional<KeptPerson> old = Read()) WriteGuardedFile(Path() + "." + old->Id, ToJson(*old));
    WriteGuardedFile(Path(), ToJson(person));
}
