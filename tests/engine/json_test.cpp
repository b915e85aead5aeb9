/*
 * Checks reading and writing of described C++ types as JSON. Offer gathers a member of almost
 * every supported kind, and one text is both read into it and expected back from it. The other
 * tests cover what the reader accepts beyond its own output, and what it refuses. A failed read
 * must leave the target as it was and name the place of the error.
 */
#include "base/json.h"
#include <gmock/gmock.h>
#include <boost/json/value.hpp>
#include "base/math/vector.h"
#include "base/register.h"

namespace {
// The values have a gap and a negative one, so a value can't be mistaken for a position in the
// list.
enum class Rarity : int8_t { Common, Rare = 5, Lost = -1 };
BOOST_DESCRIBE_ENUM(Rarity, Common, Rare, Lost)
enum class Cell { Empty, Brick, Coin };
DESCRIBE_LONG_ENUM(Cell, Empty, Brick, Coin)

struct Price {
    std::string currency;
    int amount = 0;
};
BOOST_DESCRIBE_STRUCT(Price, (), (currency, amount))

struct Product {
    std::string Id;
    BOOST_DESCRIBE_CLASS(Product, (), (Id), (), ())
};

// The two public lists are written one after the other; the private _d stays out.
struct Wide {
    int a = 1, b = 2, c = 3;

private:
    int _d = 4;
    DESCRIBE_LONG_CLASS(Wide, (), (a, b), (c), (), (_d))
};

struct Offer : Product {
    int Count = 3;
    int64_t EndsAt = 0;
    float Scale = 1;
    double Chance = 0;
    bool IsNew = false;
    Rarity Kind = Rarity::Common;
    Cell Place = Cell::Empty;
    std::vector<int> Packs{1};
    std::vector<Price> Prices;
    std::map<std::string, std::vector<std::string>> Texts;
    // A list of pairs is written as an object, like a map, but keeps its sequence: "z" stays
    // before "a".
    std::vector<std::pair<std::string, int>> Weights;  // in their order
    std::set<std::string> Seen;
    std::optional<Price> Bonus;
    std::shared_ptr<Offer> Next;
    std::string CustomData;
    boost::json::value Raw;
    Vector2 Size;
    // Its key is "default", without the underscore that a C++ keyword needs.
    int default_ = 0;

    int Secret() const { return _secret; }
    // With no setter it is only written. The "Total" in a text is passed over when reading.
    int Total() const { return Count * 2; }
    std::string Name() const { return _name; }
    // The added mark shows whether a reader went through the setter.
    void SetName(std::string name) { _name = name + "!"; }
    // Described like the others, but returns nothing and so has no place in the text.
    void Sell() {}

private:
    int _secret = 7;
    std::string _name;
    BOOST_DESCRIBE_CLASS(Offer, (Product),
                         (Count, Total, Name, SetName, Sell, EndsAt, Scale, Chance, IsNew, Kind, Place, Packs,
                          Prices, Texts, Weights, Seen, Bonus, Next, CustomData, Raw, Size, default_),
                         (), (_secret))
};
}  // namespace

TEST(Json, ReadsAndWritesRecordsInDeclaredOrder) {
    const char* text =
        R"({"Id":"ball","Count":-2,"Total":-4,"Name":"a!","EndsAt":1700000000123,"Scale":0.1,"Chance":0.333333333333333,"IsNew":true,)"
        R"("Kind":5,"Place":2,"Packs":[4,5],"Prices":[{"currency":"SC","amount":10}],)"
        R"("Texts":{"pl":["Żółta \"kula\"\n"]},"Weights":{"z":1,"a":2},"Seen":["x","y"],)"
        R"("Bonus":{"currency":"HC","amount":1},"Next":null,"CustomData":"{\"z\":1}",)"
        R"("Raw":{"z":1,"a":[null,2.5]},"Size":{"x":1.5,"y":-2},"default":4})";
    Offer offer;
    std::string error;
    EXPECT_TRUE(FromJson(text, offer, &error)) << error;
    EXPECT_EQ(offer.Kind, Rarity::Rare);
    EXPECT_EQ(offer.Place, Cell::Coin);
    EXPECT_EQ(offer.Prices.at(0).amount, 10);
    EXPECT_EQ(offer.Name(), "a!!") << "through its setter";
    // Reading "a!" through the setter made it "a!!"; this puts back the value that the text holds.
    offer.SetName("a");
    EXPECT_EQ(ToJson(offer), text);
}

TEST(Json, KnowsClassesDescribedInTwoLists) { EXPECT_EQ(ToJson(Wide()), R"({"a":1,"b":2,"c":3})"); }

TEST(Json, KeepsWhatTheTextLeavesOut) {
    Offer offer;
    // The nested Offer in "Next" is created by the reader, and what its text omits keeps its
    // default.
    EXPECT_TRUE(FromJson(R"({"count":9,"_secret":1,"Unknown":{"a":1},"Packs":[],"Next":{"Id":"b"}})", offer));
    EXPECT_EQ(offer.Count, 3) << "names are exact";
    EXPECT_EQ(offer.Secret(), 7) << "private members stay private";
    EXPECT_TRUE(offer.Packs.empty()) << "a list replaces the list";
    ASSERT_TRUE(offer.Next);
    EXPECT_EQ(offer.Next->Count, 3);
    // Looser spellings that still fit: a whole number with a decimal point, an enum by name, a
    // number in quotes.
    EXPECT_TRUE(FromJson(R"({"CustomData":{"z":1,"a":"2"},"Count":5.0,"Kind":"Lost","Scale":"1.5"})", offer));
    EXPECT_EQ(offer.CustomData, R"({"z":1,"a":"2"})") << "a text may itself hold JSON";
    EXPECT_EQ(offer.Count, 5);
    EXPECT_EQ(offer.Kind, Rarity::Lost);
    EXPECT_EQ(offer.Scale, 1.5f);
}

TEST(Json, LeavesTheTargetAloneWhenTheTextDoesNotFit) {
    // The expected errors are only parts of the message. The path leads to the failing value,
    // counting list entries from 0: in Prices[1].amount the first, empty price is fine and the
    // second fails.
    struct Case {
        const char* text;
        const char* error;
    } cases[] = {
        {"{\"Count\":1\n", "no JSON: line 2: incomplete"},
        {"", "no JSON: "},
        {"{\n\"Count\":1,\n\"Kind\" 2}", "no JSON: line 3: syntax error"},
        {"[1]", "must be an object, not [1]"},
        {R"({"Count":1,"EndsAt":1.5})", "EndsAt must be a whole number in range, not 1.5"},
        {R"({"Count":3000000000})", "Count must be a whole number in range"},
        {R"({"Count":1,"Prices":[{},{"amount":"many"}]})", "Prices[1].amount must be a whole number"},
        {R"({"Count":1,"Kind":"Unheard"})", "Kind must be one of Common, Rare, Lost"},
        {R"({"Count":1,"Texts":{"pl":5}})", "Texts.pl must be a list"},
    };
    for (auto [text, expected] : cases) {
        Offer offer;
        // Most of the texts set Count to 1 before the part that fails, so a reader that wrote
        // straight into the target would be caught here.
        offer.Count = 42;
        std::string error;
        EXPECT_FALSE(FromJson(text, offer, &error)) << text;
        EXPECT_EQ(offer.Count, 42) << text;
        EXPECT_THAT(error, testing::HasSubstr(expected));
    }
}

TEST(Json, TakesOnlyFiniteNumbers) {
    // Numbers are accepted in quotes, so words that number parsers take for NaN or infinity must
    // be refused there too. 1e999 is well-formed JSON but exceeds the range of a double.
    for (const char* number : {R"("NaN")", R"("Infinity")", R"("-inf")", "1e999", R"("+-1")"}) {
        Offer offer;
        for (const char* member : {"Scale", "Chance"})
            EXPECT_FALSE(FromJson(std::string("{\"") + member + "\":" + number + "}", offer))
                << member << number;
    }
}
