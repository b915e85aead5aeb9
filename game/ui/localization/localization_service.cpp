/*
 * Keeps the texts of the present language in two forms: one table merged over all files, and one
 * table for each file. SetLanguage is the hub: OnEnable reaches it with the saved or the default
 * language, and it takes over the separators, reads the files, tells the listeners and saves the
 * choice. Reading runs from ReadFiles through ReadFile to CleanText, and a faulty file is logged
 * without stopping the others. Look-ups end in Find, which turns a missing key into the fallback.
 */
#include "ui/localization/localization_service.h"
#include <algorithm>
#include <stdexcept>
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "ui/binding/model_binder.h"
#include "ui/localization/csv_reader.h"

const LanguageInfo LanguageInfo::English{"English", "en"};
const LanguageInfo LanguageInfo::Polish{"Polish", "pl", "\u00a0", ","};  // a space that never breaks a line

namespace {
// The player's choice is stored under this name, so another name would lose it.
constexpr const char* currentLanguagePref = "LocalizationService.Current";

// CsvReader takes a carriage return for a letter, so a field read as "Hi" with quotes and a
// carriage return behind them still has its quotes. The return must go first, or the closing quote
// isn't at the end and both quotes stay.
std::string CleanText(std::string text) {
    while (text.ends_with('\r')) text.pop_back();
    if (text.starts_with('"') && text.ends_with('"')) {
        // For an empty quoted field the reader leaves a single quote. Then nothing but quotes is
        // found, the first erase takes the whole text, and the second starts at npos + 1, which is
        // 0.
        text.erase(0, text.find_first_not_of('"'));
        text.erase(text.find_last_not_of('"') + 1);
    }
    return text;
}

// Gives a copy, which outlives a reload of the tables. An empty text in the table counts as found
// and doesn't bring the fallback.
std::string Find(const LocalizationService::Table& table, std::string_view key, std::string_view fallback) {
    auto at = table.find(key);
    return at == table.end() ? std::string(fallback) : at->second;
}
}  // namespace

Ref<LocalizationService> LocalizationService::Instance() {
    return Resources::FindAsset<LocalizationService>("LocalizationService");
}

std::string LocalizationService::Get(std::string_view key, std::string_view fallback) const {
    return Find(_strings, key, fallback);
}

std::string LocalizationService::GetFromFile(std::string_view group, std::string_view key,
                                             std::string_view fallback) const {
    return Find(GetFile(group), key, fallback);
}

const LocalizationService::Table& LocalizationService::GetFile(std::string_view group) const {
    // Static, because a reference to it is returned.
    static const Table none;
    auto at = _stringsByFile.find(group);
    return at == _stringsByFile.end() ? none : at->second;
}

void LocalizationService::CheckText(std::string_view group, std::string_view key) const {
    const Table& file = GetFile(group);
    if (file.find(key) == file.end()) LogError("there is no text ", key, " in ", group);
}

void LocalizationService::OnEnable() {
    std::string saved = CurrentLanguage();
    LanguageInfo language = DefaultLanguage;
    if (!saved.empty()) {
        auto known = std::ranges::find(Languages, saved, &LanguageInfo::Abbreviation);
        if (known != Languages.end())
            language = *known;
        else
            LogError("Unknown language saved to prefs : ", saved);
    }
    // This also saves the language, so an unknown abbreviation in the preferences gives way to the
    // default.
    SetLanguage(std::move(language));
}

void LocalizationService::SetLanguage(LanguageInfo language) {
    if (!HasLanguage(language)) LogError("Invalid Language ", language.Name);
    _language = std::move(language);
    thousandsSeparator = _language.ThousandsSeparator;
    decimalSeparator = _language.DecimalSeparator;
    LoadTextAssets();
    // Separators and tables must be in place by now: listeners such as LocalizedText fetch their
    // new text during this call.
    onLanguageChanged(this);
    Prefs::SetString(currentLanguagePref, _language.Abbreviation);
    Prefs::Save();
}

void LocalizationService::SetLanguage(std::string_view abbreviation) {
    auto known = std::ranges::find(Languages, abbreviation, &LanguageInfo::Abbreviation);
    if (known != Languages.end()) SetLanguage(LanguageInfo(*known));
}

bool LocalizationService::HasLanguage(const LanguageInfo& language) const {
    // Languages are equal when their names are; abbreviation and separators don't count.
    return std::ranges::find(Languages, language) != Languages.end();
}

std::string LocalizationService::CurrentLanguage() { return Prefs::GetString(currentLanguagePref); }

void LocalizationService::SetCurrentLanguage(std::string_view abbreviation) {
    Prefs::SetString(currentLanguagePref, abbreviation);
    Instance()->SetLanguage(abbreviation);
}

void LocalizationService::LoadTextAssets() { ReadFiles(_language); }

void LocalizationService::ReadFiles(const LanguageInfo& language) {
    // Emptied first, so that no text of the former language shows through where the new one lacks
    // a key. References from GetFile end here.
    _strings = {};
    _stringsByFile = {};
    _files = {};
    auto files = Resources::ReadTexts("Localization/" + language.Name);
    if (files.empty()) LogError("Localization Files Not Found : ", language.Name);
    for (const Resources::File& file : files) {
        try {
            ReadFile(file.name, file.text);
        } catch (const std::runtime_error& error) {
            LogError(error.what());
            LogError("Failed to read file : ", language.Name, "/", file.name, "  ");
        }
    }
}

// An error ends the file there: what was read before it stays.
void LocalizationService::ReadFile(const std::string& name, std::string_view text) {
    _files.push_back(name);
    auto [group, isNew] = _stringsByFile.emplace(name, Table());
    if (!isNew) throw std::runtime_error("There are two files of the name " + name);
    for (int number = 1; auto& row : CsvReader::ReadCSV(text)) {
        // ReadCSV makes a row only while there is text left, so even an empty line has this one
        // field.
        const std::string& key = row[0];
        auto fault = [&](const char* what) { return Concat("Line ", number, " of ", name, what, key); };
        // An empty line between others ends up here too and ends the file. The line feed behind
        // the last row makes no row of its own.
        if (row.size() < 2) throw std::runtime_error(fault(" has no text: "));
        // The row is still used: HELLO,Hi, you gives the text "Hi".
        if (row.size() > 2)
            LogError(fault(" is cut at its comma, for it has no quotation marks: "), ",", row[1]);
        std::string line = CleanText(row[1]);
        if (!group->second.emplace(key, line).second) throw std::runtime_error(fault(" has a key again: "));
        // Files may share a key. The merged table keeps the text of the file that was read first,
        // while GetFromFile still finds each one.
        if (!_strings.emplace(key, line).second) LogWarning("Duplicate string : ", name, " : ", key);
        for (const std::string& field : row) number += int(std::ranges::count(field, '\n'));
        ++number;
    }
}

void LocalizationService::Localize(const Value& target, LocalizedAttribute& member) const {
    Value present = ModelBinder::Read(target, member.Name);
    if (!present.Is<std::string>()) {
        LogError("ValueType must be string.");
        return;
    }
    // Kept once, because after the first call the member holds a translation. The attribute is
    // static in the model's class, so this fallback serves all objects of that class.
    if (member.FallbackValue.empty()) member.FallbackValue = present.As<std::string>();
    ModelBinder::Execute(target, member.Name,
                         member.Group.empty() ? Get(member.Key, member.FallbackValue)
                                              : GetFromFile(member.Group, member.Key, member.FallbackValue));
}

void LocalizationService::ClearPref() {
    Prefs::Delete(currentLanguagePref);
    Prefs::Save();
}

void LocalizationService::TestAllLanguages() {
    for (const LanguageInfo& language : Languages) {
        ReadFiles(language);
        LogInfo("Localization Loaded. ", language.Name, " : ", _stringsByFile.size(), " files, ",
                _strings.size(), " string");
    }
    // ReadFiles replaced the tables but left _language alone, so this brings the player's texts
    // back.
    LoadTextAssets();
}

REGISTER(LocalizationService);
