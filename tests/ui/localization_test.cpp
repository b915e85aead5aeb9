/*
 * Follows a text from a CSV file to the screen: CsvReader cuts the rows, LocalizationService keeps
 * them by file and key, and models and text components take them from there; formats for numbers,
 * times and icons are checked beside it. The Localization tests write small files, some with
 * deliberate errors, while the Texts tests mostly guard the game's own content. The service reads
 * its files when Instance() is first used, so files and prefs have to be written before that.
 */
#include <gmock/gmock.h>
#include <boost/json/parse.hpp>
#include "base/file.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "engine/ui/text.h"
#include "spare/core/extensions/text_format.h"
#include "tests/engine/content_test.h"
#include "ui/binding/observable_object.h"
#include "ui/localization/csv_reader.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/localized_text.h"
#include "ui/localization/sprite_strings.h"
#include "ui/localization/time_formatter.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

TEST(CsvReader, CutsRowsAndFields) {
    using Rows = std::vector<std::vector<std::string>>;
    // Some corners are easily broken. An empty last field is kept before a line break but dropped
    // at the end of the text. A blank line is a row of one empty field, and \r stays in its field.
    // Quotation marks have a meaning where a field begins with one; further inside an unquoted
    // field they are plain characters. A field of just two marks gives one mark, not an empty
    // text. A field that is not closed swallows the rest, line breaks included, and keeps its
    // opening mark.
    struct Case {
        const char* text;
        Rows rows;
    } cases[] = {
        {"", {}},
        {"a,b,c\nd,e", {{"a", "b", "c"}, {"d", "e"}}},
        {"a,\"b,c\",d", {{"a", "b,c", "d"}}},
        {"\"say \"\"hi\"\" now\",x", {{"say \"hi\" now", "x"}}},
        {"k,\"He said \"\"hi\"\"\"\nn,2", {{"k", "He said \"hi\""}, {"n", "2"}}},
        {"k,\"\"", {{"k", "\""}}},
        {"\"\",\"", {{"\"", "\""}}},
        {"a,b,\na,b,", {{"a", "b", ""}, {"a", "b"}}},
        {"\n\nx,y\r\n", {{""}, {""}, {"x", "y\r"}}},
        {"\"two\nlines\",1\n2", {{"two\nlines", "1"}, {"2"}}},
        {"ab\"cd,ef\"gh\n", {{"ab\"cd,ef\"gh"}}},
        {"k,\"never closed\nb", {{"k", "\"never closed\nb"}}},
    };
    for (auto& [text, rows] : cases) EXPECT_EQ(CsvReader::ReadCSV(text), rows) << text;
}

// With texts of its own.
class Localization : public ContentTest {
protected:
    Referable receiver;

    void SetUp() override {
        Write("assets/LocalizationService.json", R"({"LocalizationService": {}})");
        Write("texts/Localization/English/GUI.csv",
              "PLAY,Play\r\nQUOTED,\"Now, go\"\nNAME ,spaced\nBOTH,one\nWRAPPED,\"1\n2\"\nCUT,Now, go\n");
        Write("texts/Localization/English/Texts.csv", "BOTH,two\nAGAIN,first\nAGAIN,second\nLOST,lost\n");
        Write("texts/Localization/English/Last.csv", "BEFORE,kept\n\nAFTER,lost\n");
        Write("texts/Localization/Polish/GUI.csv", "PLAY,Graj\n");
        ContentTest::SetUp();
        TakeErrors();  // this content has no pictures
    }
};

TEST_F(Localization, FindsTextsByKeyAndFile) {
    auto service = LocalizationService::Instance();
    // A text cut at a comma is reported, but its row is kept and the file counts as read. A row
    // without text and a repeated key end their file, which brings a second error. Line numbers
    // count the breaks inside quotation marks, too. The files come in the order GUI, Last, Texts,
    // which also decides who wins BOTH.
    EXPECT_THAT(
        TakeErrors(),
        ElementsAre(EndsWith("Line 7 of GUI is cut at its comma, for it has no quotation marks: CUT,Now"),
                    HasSubstr("Line 2 of Last has no text"), EndsWith("Failed to read file : English/Last  "),
                    EndsWith("Line 3 of Texts has a key again: AGAIN"),
                    EndsWith("Failed to read file : English/Texts  ")));
    EXPECT_EQ(service->Get("CUT"), "Now");
    EXPECT_EQ(service->Get("PLAY"), "Play");
    EXPECT_EQ(service->Get("QUOTED"), "Now, go");
    EXPECT_EQ(service->Get("NAME"), "");
    EXPECT_EQ(service->Get("NAME "), "spaced");
    EXPECT_EQ(service->Get("BOTH"), "one") << "the file read first wins";
    EXPECT_EQ(service->GetFromFile("Texts", "BOTH"), "two");
    EXPECT_EQ(service->GetFromFile("Nowhere", "BOTH", "fallback"), "fallback");
    EXPECT_EQ(service->Get("AGAIN"), "first");
    for (const char* lost : {"LOST", "AFTER"})
        EXPECT_EQ(service->Get(lost, "none"), "none") << "an error ends its file there";
    // The rows before an error stay, here as for the first AGAIN.
    EXPECT_EQ(service->Get("BEFORE"), "kept");
}

TEST_F(Localization, ChangingTheLanguageTellsAndIsRemembered) {
    auto service = LocalizationService::Instance();
    EXPECT_EQ(Prefs::GetString("LocalizationService.Current"), "en");
    std::vector<std::string> heard;
    LocalizationService::onLanguageChanged.Add(&receiver, [&](LocalizationService* changed) {
        // Both are read at the moment of the call: the texts are Polish already, while the pref
        // still says "en". A listener that needs the new language must therefore ask the service
        // and not the prefs. The unknown "xx" tells nobody.
        heard.push_back(changed->Get("PLAY") + " " + Prefs::GetString("LocalizationService.Current"));
    });
    service->SetLanguage("xx");
    service->SetLanguage("pl");
    EXPECT_THAT(heard, ElementsAre("Graj en"));
    EXPECT_EQ(Prefs::GetString("LocalizationService.Current"), "pl");
    // The Polish files here have no QUOTED, and the English text does not stand in for it.
    EXPECT_EQ(service->Get("QUOTED"), "");
    // Format() follows the language: a no-break space between thousands and a decimal comma in
    // Polish, a comma and a point in English. TextFormat::Number() keeps one form.
    EXPECT_EQ(Format("{0:n0}", 1300), "1\u00a0300");
    EXPECT_EQ(Format("{0} {0:0.##}", 2.5f), "2,5 2,5");
    EXPECT_EQ(TextFormat::Number(1300.5), "1 300.5") << "in every language";
    service->SetLanguage("en");
    EXPECT_EQ(Format("{0:n1}", 1300.5), "1,300.5");
    TakeErrors();
}

TEST_F(Localization, UnknownSavedLanguageGivesTheDefault) {
    Prefs::SetString("LocalizationService.Current", "xx");
    EXPECT_EQ(LocalizationService::Instance()->Language(), LanguageInfo::English);
    // The broken files add errors of their own behind this one, hence front(). The default is also
    // written back over "xx".
    EXPECT_THAT(TakeErrors().front(), EndsWith("Unknown language saved to prefs : xx"));
    EXPECT_EQ(Prefs::GetString("LocalizationService.Current"), "en");
}

struct Card : ObservableObject {
    std::string Title = "untitled", Note = "a note";
    // Member, key and, if given, file. The member is found by its name through the description
    // below, so the strings must match the fields. A key without a text leaves the member as it
    // was.
    static inline std::vector<LocalizedAttribute> localizedMembers{{"Title", "PLAY", "GUI"},
                                                                   {"Note", "MISSING"}};
    BOOST_DESCRIBE_CLASS(Card, (ObservableObject), (Title, Note), (), ())
};
REGISTER(Card);

TEST_F(Localization, FillsTheMembersOfAModel) {
    Card card;
    LocalizationService::Instance()->Localize(card);
    TakeErrors();
    EXPECT_EQ(card.Title, "Play");
    EXPECT_EQ(card.Note, "a note");
}

TEST_F(Localization, TextsFollowTheLanguage) {
    // Written before the service is first used, or it would not be among the files read. It holds
    // a backslash and an n, which have become a line break by the time the label shows them.
    Write("texts/Localization/English/More.csv", "LINES,one\\ntwo\n");
    Object* label = Object::Create("Label");
    auto* text = label->Add<Text>();
    auto* plain = label->Add<LocalizedText>();
    plain->File = "GUI";
    plain->Key = "PLAY";
    Frames(1);
    EXPECT_EQ(text->GetText(), "Play");
    label->SetActive(false);
    LocalizationService::Instance()->SetLanguage("pl");
    EXPECT_EQ(text->GetText(), "Graj") << "also while it is switched off";
    plain->Key = "QUOTED";
    plain->Localize();
    EXPECT_EQ(text->GetText(), "Graj") << "a missing text changes nothing";

    // Set up while Polish is on, which has no file More; the text arrives with the change to
    // English. The Text is added after the component that fills it, so that order has to work as
    // well.
    auto* pattern = Object::Create("Pattern")->Add<LocalizedTextMeshProUI>();
    text = pattern->object->Add<Text>();
    pattern->File = "More";
    pattern->Key = "LINES";
    pattern->SetFormatString("> {0}");
    LocalizationService::Instance()->SetLanguage("en");
    Frames(1);
    EXPECT_EQ(text->GetText(), "> one\ntwo");
    TakeErrors();  // of the broken files
}

// The texts of the game.
class Texts : public EngineTest {};

// A comma needs quotation marks around its text, which would else end there.
TEST_F(Texts, EveryRowHasOneKeyAndOneText) {
    // A comma without quotation marks makes three fields, a blank line or a lone key makes one;
    // the count of 2 catches both.
    for (const LanguageInfo& language : LocalizationService::Instance()->Languages)
        for (const Resources::File& file : Resources::ReadTexts("Localization/" + language.Name))
            for (const std::vector<std::string>& row : CsvReader::ReadCSV(file.text))
                EXPECT_EQ(row.size(), 2u) << language.Name << "/" << file.name << ": " << row.front();
}

TEST_F(Texts, BothLanguagesHaveTheSameKeysAndPlaceholders) {
    auto service = LocalizationService::Instance();
    // auto makes a copy here, which has to survive the change of language below.
    auto english = service->StringsByFile();
    service->SetLanguage("pl");
    auto polish = service->StringsByFile();
    for (const char* group : {"GUI", "Texts", "Tutorial", "SpeechBubble", "Items"}) {
        // Equal counts together with the search below prove equal keys. The search alone would
        // miss a key that Polish has in addition.
        EXPECT_EQ(english[group].size(), polish[group].size()) << group;
        for (auto& [key, text] : english[group]) {
            auto other = polish[group].find(key);
            ASSERT_NE(other, polish[group].end()) << key;
            EXPECT_FALSE(text.empty() || other->second.empty()) << key;
            // Six values fill {0} to {5}, so a brace that is left over belongs to a higher number
            // or a broken placeholder.
            for (const std::string& pattern : {text, other->second})
                EXPECT_EQ(Format(pattern, 0, 1, 2, 3, 4, 5).find_first_of("{}"), pattern.npos) << pattern;
            // A placeholder has to be in both texts or in neither; its place in the sentence is
            // free.
            for (const char* place : {"{0}", "{1}", "{2}", "{3}", "{4}"})
                EXPECT_EQ(text.find(place) == text.npos, other->second.find(place) == text.npos) << key;
        }
    }
}

TEST_F(Texts, EveryItemOfTheGameHasAName) {
    // id names the field of a record whose value goes into the pattern key: a ball with the Id X
    // needs the text Item.Ball.X.Name. The skills hold whole keys in their fields, hence the bare
    // "{0}", and appear twice, once for the name and once for the description.
    struct {
        const char *file, *list, *id, *key;
    } lists[] = {
        {"AvatarStats", "AvatarStats", "Id", "Item.Avatar.{0}.Name"},
        {"BallStats", "BallStats", "Id", "Item.Ball.{0}.Name"},
        {"SkillsPVP", "SkillsPVP", "DisplayName", "{0}"},
        {"SkillsPVP", "SkillsPVP", "Description", "{0}"},
    };
    for (auto [file, list, id, key] : lists) {
        std::ifstream text(BesideProgram("content") + "/data/" + file + ".json");
        auto data = boost::json::parse(std::string(std::istreambuf_iterator(text), {}));
        for (auto& record : data.at(list).as_array()) {
            std::string wanted = Format(key, std::string(record.at(id).as_string()));
            EXPECT_NE(LocalizationService::Instance()->Get(wanted), "") << wanted;
        }
    }
}

TEST_F(Texts, TimeIsToldInItsLargestUnits) {
    // Seconds are rounded up first: 59.2 becomes 60 and is told as "1m ", 0.4 becomes 1 and -0.5
    // becomes 0, while -1 gives an empty text. accuracy counts units from the largest one down,
    // including zeros, which are not written: 86460 is 1 day, 0 hours and 1 minute, so 2 gives "1d
    // " and 3 gives "1d 1m ". A unit is followed by a blank, but the "0s" for no time is not.
    struct Case {
        float seconds;
        int accuracy;
        const char* text;
    } cases[] = {
        {90061, 2, "1d 1h "}, {90061, 4, "1d 1h 1m 1s "},
        {86460, 2, "1d "},    {86460, 3, "1d 1m "},
        {59.2f, 2, "1m "},    {0.4f, 2, "1s "},
        {0, 2, "0s"},         {-1, 2, ""},
        {-0.5f, 2, "0s"},     {100, 0, ""},
    };
    for (auto [seconds, accuracy, text] : cases)
        EXPECT_EQ(TimeFormatter::GetPrettyTimeFormat(seconds, accuracy), text)
            << seconds << " s, " << accuracy;
}

TEST(SpriteStrings, CurrenciesHaveIcons) {
    EXPECT_EQ(TMPSpriteStrings::GetCurrency("HC"), "<sprite=1>");
    // Where there is no icon the result is an empty text, for a currency as for the index 7 below.
    EXPECT_EQ(TMPSpriteStrings::GetCurrency("RM"), "");
    EXPECT_EQ(TMPSpriteStrings::GetStringByIndex(6), "<sprite=6>");
    EXPECT_EQ(TMPSpriteStrings::GetStringByIndex(7), "");
}
