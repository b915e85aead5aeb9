#include <gmock/gmock.h>
#include "base/text.h"
#include "ui/binding/observable_collection.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down what a collection tells.
struct Follower : Referable {
    std::vector<std::string> heard;
    std::vector<Value> sorted;

    void Follow(ObservableCollection<int>& all) {
        all.onAdd.Add(this, [this](const int& item) { heard.push_back(Concat("add ", item)); });
        all.onInsert.Add(this, [this](int at, const int&) { heard.push_back(Concat("insert at ", at)); });
        all.onRemove.Add(this, [this](const int& item) { heard.push_back(Concat("remove ", item)); });
        all.onAddCollection.Add(this, [this](const std::vector<int>& items) {
            heard.push_back(Concat("add ", items.size(), " at once"));
        });
        FollowObjects(all);
    }
    void FollowObjects(IObservableCollection& all) {
        all.onObjectAdd.Add(this, [this](const Value& item) { heard.push_back("+" + item.ToText()); });
        all.onObjectRemove.Add(this, [this](const Value& item) { heard.push_back("-" + item.ToText()); });
        all.onObjectInsert.Add(this, [this](int at, const Value& item) {
            heard.push_back(Concat("+", item.ToText(), "@", at));
        });
        all.onClear.Add(this, [this] { heard.push_back("clear"); });
        all.onCollectionSort.Add(this, [this](const std::vector<Value>& items) { sorted = items; });
    }
};

TEST(ObservableCollection, TellsEachChangeOnceItIsMade) {
    struct Case {
        const char* what;
        void (*change)(ObservableCollection<int>&);
        std::vector<std::string> heard;
        std::vector<int> left;
    } cases[] = {
        {"add", [](auto& all) { all.Add(7); }, {"add 7", "+7"}, {3, 1, 2, 7}},
        {"add several",
         [](auto& all) {
             all.Add({7, 8});
         },
         {"add 7", "+7", "add 8", "+8"},
         {3, 1, 2, 7, 8}},
        {"add at once",
         [](auto& all) {
             all.AddCollection({7, 8});
         },
         {"add 2 at once"},
         {3, 1, 2, 7, 8}},
        {"insert", [](auto& all) { all.Insert(1, 7); }, {"insert at 1", "+7@1"}, {3, 7, 1, 2}},
        {"remove", [](auto& all) { all.Remove(all[0]); }, {"remove 3", "-3"}, {1, 2}},
        {"remove what isn't there", [](auto& all) { all.Remove(9); }, {}, {3, 1, 2}},
        {"write", [](auto& all) { all[0] = 9; }, {}, {9, 1, 2}},
        {"clear", [](auto& all) { all.Clear(); }, {"clear"}, {}},
    };
    for (auto& [what, change, heard, left] : cases) {
        ObservableCollection<int> all({3, 1, 2});
        Follower follower;
        follower.Follow(all);
        change(all);
        EXPECT_EQ(follower.heard, heard) << what;
        EXPECT_EQ(all.ToArray(), left) << what;
    }
}

TEST(ObservableCollection, SortHandsOutAListOfItsOwn) {
    ObservableCollection<int> all({3, 1, 2});
    Follower follower;
    follower.Follow(all);
    all.Sort();
    all.Clear();
    EXPECT_THAT(follower.sorted, ElementsAre(Value(1), Value(2), Value(3)));
    all.Add({1, 2, 3});
    all.Sort(std::greater());
    EXPECT_THAT(all.ToArray(), ElementsAre(3, 2, 1));
}

TEST(ObservableCollection, ItsObjectsAreAliveUnlessItWasEmpty) {
    ObservableCollection<int> all;
    auto fromEmpty = all.GetObjects();
    all.Add(1);
    auto objects = all.GetObjects();
    all.Add(2);
    std::vector<Value> seen;
    for (Value item : objects) seen.push_back(item);
    EXPECT_THAT(seen, ElementsAre(Value(1), Value(2)));
    EXPECT_TRUE(fromEmpty.begin() == fromEmpty.end());
}

TEST(ObservableCollection, WrongPositionsAndChangesDuringAWalkAreRefused) {
    ObservableCollection<int> all({3, 1, 2});
    Follower follower;
    follower.Follow(all);
    EXPECT_THROW(all.Insert(4, 7), std::out_of_range);
    EXPECT_THROW(all.Insert(-1, 7), std::out_of_range);
    EXPECT_THROW(all[3], std::out_of_range);
    EXPECT_THAT(follower.heard, IsEmpty());
    auto removeAll = [&] {
        for (int item : all) all.Remove(item);
    };
    EXPECT_THROW(removeAll(), ChangedWhileWalked);
}

TEST(ObservableList, TellsRemovalsByItemOnly) {
    ObservableList<std::string> lines;
    std::vector<std::string> heard;
    Referable receiver;
    lines.onInset.Add(&receiver, [&](int at, const std::string& line) { heard.push_back(Concat(at, line)); });
    lines.onRemove.Add(&receiver, [&](const std::string& line) { heard.push_back("-" + line); });
    lines.Add("a");
    lines.Insert(0, "b");
    lines.Insert(2, "c");
    lines.RemoveAt(0);
    EXPECT_TRUE(lines.Remove("a"));
    EXPECT_FALSE(lines.Remove("a"));
    EXPECT_THROW(lines.RemoveAt(1), std::out_of_range);
    EXPECT_THAT(heard, ElementsAre("0b", "2c", "-a"));
    EXPECT_THAT(lines.ToArray(), ElementsAre("c"));
}

TEST(ObservableCollection, IsCopiedOverAnArrayThatHasTheRoom) {
    ObservableCollection<int> all({1, 2});
    std::vector<int> array(4, 9);
    all.CopyTo(array, 1);
    EXPECT_THAT(array, ElementsAre(9, 1, 2, 9));
    for (int start : {-1, 3}) EXPECT_THROW(all.CopyTo(array, start), std::out_of_range);
}
