/*
 * Keeps persons as JSON in the data folder: one file for the person on offer, and one for each id,
 * with that id as its ending. Reading or writing the first also makes the second where no readable
 * one exists, which catches a person whose file was put there by hand. A text counts only if it
 * parses and its person passes IsSound.
 */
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
    // Only hex digits pass, so an id such as "../x" is refused and can't lead the path elsewhere.
    return HasFormOfSecret(person.Key) && !person.Id.empty() &&
           std::ranges::all_of(person.Id, [](unsigned char c) { return std::isxdigit(c); });
}

std::optional<KeptPerson> ReadFrom(const std::string& path) {
    auto parse = [](std::string_view text) -> std::optional<KeptPerson> {
        KeptPerson person;
        if (FromJson(text, person) && IsSound(person)) return person;
        return {};
    };
    // The guarded read gets the full check, so a well-formed file with an unsound person is
    // refused like a broken one. The check yields only yes or no, hence the second parse.
    auto text = ReadGuardedFile(path, [&](std::string_view text) { return parse(text).has_value(); });
    return text ? parse(*text) : std::nullopt;
}

void KeepUnderOwnName(const KeptPerson& person) {
    std::string path = PersonFile::Path() + "." + person.Id;
    // A readable file stays as it is, even if its key differs from this person's.
    if (!ReadFrom(path)) WriteGuardedFile(path, ToJson(person));
}
}  // namespace

std::string PersonFile::Path() {
    return App::DataFolder() + "/logins/" + BackendClient::ServerKey() + ".person";
}

std::optional<KeptPerson> PersonFile::Read() {
    if (App::DataFolder().empty()) return {};
    std::optional<KeptPerson> person = ReadFrom(Path());
    try {
        if (person) KeepUnderOwnName(*person);
    } catch (const std::system_error& error) {
        LogError(error.what());  // a full disk must not keep him out
    }
    return person;
}

void PersonFile::Write(const KeptPerson& person) {
    if (App::DataFolder().empty() || !IsSound(person))
        throw std::system_error(std::make_error_code(std::errc::invalid_argument), "A person can't be kept");
    // The person on offer gets his own copy before the last step overwrites him. If a step before
    // that throws, the offered file is unchanged.
    if (std::optional<KeptPerson> present = ReadFrom(Path())) KeepUnderOwnName(*present);
    KeepUnderOwnName(person);
    WriteGuardedFile(Path(), ToJson(person));
}
