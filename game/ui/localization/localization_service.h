#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>
#include "base/event.h"
#include "engine/scenes/asset.h"
#include "ui/localization/localized_attribute.h"

struct LanguageInfo {
    std::string Name;          // "English": also the folder of its texts
    std::string Abbreviation;  // "en": what the preferences keep
    std::string ThousandsSeparator = ",", DecimalSeparator = ".";

    static const LanguageInfo English, Polish;
    static std::vector<LanguageInfo> All() { return {English, Polish}; }
    bool operator==(const LanguageInfo& other) const { return Name == other.Name; }

    BOOST_DESCRIBE_CLASS(LanguageInfo, (), (Name, Abbreviation, ThousandsSeparator, DecimalSeparator), (), ())
};

struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};

// Every text of the present language, by its key. The texts lie in content/texts/Localization/<language>:
// each file is a group of lines "key,text". A look-up never fails, it gives the fallback.
class LocalizationService : public Asset {
public:
    using Table = std::unordered_map<std::string, std::string, TextHash, std::equal_to<>>;

    static inline Event<LocalizationService*> onLanguageChanged;  // the new texts are in place

    std::vector<LanguageInfo> Languages = LanguageInfo::All();
    LanguageInfo DefaultLanguage = LanguageInfo::English;

    static Ref<LocalizationService> Instance();

    std::string Get(std::string_view key, std::string_view fallback = "") const;
    std::string GetFromFile(std::string_view group, std::string_view key,
                            std::string_view fallback = "") const;

    // These tables live until the language changes.
    const Table& GetFile(std::string_view group) const;                  // empty when there is no such group
    void CheckText(std::string_view group, std::string_view key) const;  // logs an error when it is missing
    const std::vector<std::string>& Files() const { return _files; }

    const LanguageInfo& Language() const { return _language; }
    void SetLanguage(LanguageInfo language);
    void SetLanguage(std::string_view abbreviation);  // an unknown one changes nothing
    bool HasLanguage(const LanguageInfo& language) const;

    // The abbreviation in the preferences; empty before the first start.
    static std::string CurrentLanguage();
    static void SetCurrentLanguage(std::string_view abbreviation);

    // Fills the text members that the class lists in a static `localizedMembers`.
    template <class Model>
    void Localize(Model& target) const {
        for (LocalizedAttribute& member : Model::localizedMembers) Localize(&target, member);
    }

    void LoadTextAssets();

    void OnEnable() override;
    // Spare from here on: no caller in the game yet.
    const Table& Strings() const { return _strings; }
    const std::unordered_map<std::string, Table, TextHash, std::equal_to<>>& StringsByFile() const {
        return _stringsByFile;
    }
    static void ClearPref();
    void TestAllLanguages();  // reads them all and logs what is in them

private:
    LanguageInfo _language = LanguageInfo::English;
    Table _strings;
    std::unordered_map<std::string, Table, TextHash, std::equal_to<>> _stringsByFile;
    std::vector<std::string> _files;

    void ReadFiles(const LanguageInfo& language);
    void ReadFile(const std::string& name, std::string_view text);
    void Localize(const Value& target, LocalizedAttribute& member) const;

    BOOST_DESCRIBE_CLASS(LocalizationService, (Asset), (Languages, DefaultLanguage), (), ())
};
