/*
 * Checks the friend list twice over: first the bare arithmetic that places rows and dividers, then
 * the whole community page, played by taps, keys and touches against a test server. The page tests
 * first make accounts and friendships on the server, then launch the game, open the page and
 * compare the names on the rows from top to bottom. A TestPlayer made with DeviceId::Get() acts
 * for the account that the game itself uses, while others play the friends. Many tests change the
 * server's data while the page is open, because a reload must neither lose nor misdirect what the
 * player is doing.
 */
#include "engine/draw/sprite.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "platform/person_picture.h"
#include "protocol/functions/startup.h"
#include "screens/community/friend_list_layout.h"
#include "screens/community/friend_row.h"
#include "server/backend/persons.h"
#include "server/social/friendship.h"
#include "server/storage/database.h"
#include "services/login/device_id.h"
#include "social/friends_manager.h"
#include "testing/chatter.h"
#include "tests/persons/persons_test.h"

using enum FriendListLayout::ItemType;

// A divider follows the installed friends even if there is nobody to invite, as "FF-" shows. With
// an interval of 3, five invitable rows give "iii-ii" after it; an interval of 0 means one divider
// for all of them.
TEST(FriendListLayout, ADividerStandsBeforeEveryRunOfInvitableRows) {
    struct Case {
        int installed, invitable, interval;
        std::string elements;
    } cases[] = {
        {0, 0, 3, "-"}, {2, 0, 3, "FF-"}, {1, 3, 3, "F-iii-"}, {1, 5, 3, "F-iii-ii"}, {0, 4, 0, "-iiii"}};
    for (const Case& each : cases) {
        // The last numbers are the gap of 10 after each element and the margins of 5 above and 7
        // below. An empty list has just its divider: 5 + 30 + 10 + 7 = 52.
        FriendListLayout layout{each.installed, each.invitable, each.interval, {70, 100, 30}, 10, 5, 7};
        std::string elements;
        float top = 5;
        for (int index = 0; index < layout.Count(); ++index) {
            auto element = layout.At(index);
            // The enum's value picks the letter and also the height, so the order of ItemType
            // matters here.
            char sign = "iF-"[element.type];
            // Rows are numbered within their own kind: in "F-iii-ii" the last i is row 4 and the
            // second divider is row 1.
            EXPECT_EQ(element.row, std::ranges::count(elements, sign));
            EXPECT_EQ(element.top, top) << each.elements << " at " << index;
            top += layout.heights[element.type] + 10;
            elements += sign;
        }
        EXPECT_EQ(elements, each.elements);
        EXPECT_EQ(layout.Height(), top + 7);
    }
}

// With rows of 100 and a view of 250, a scroll of 99 touches rows 0 to 3, and the range adds row
// 4. At 100, row 0 is just out of sight. Scrolling beyond either end stays within 0 and 100.
TEST(FriendListLayout, TheVisibleRangeHasOneMoreBelowAndEndsWithTheList) {
    FriendListLayout layout{.installed = 100, .heights = {70, 100, 30}};
    struct Case {
        float scrolled;
        int first, last;
    } cases[] = {{0, 0, 3}, {99, 0, 4}, {100, 1, 4}, {-400, 0, 0}, {9900, 99, 100}, {20000, 100, 100}};
    for (auto [scrolled, first, last] : cases) {
        auto range = layout.Visible(scrolled, 250);
        EXPECT_EQ(std::pair(range.first, range.last), std::pair(first, last)) << scrolled;
    }
}

// Friendships are made on the server, behind the game's back, so they must exist before the launch
// or be followed by a reload to show up.
class Community : public PersonsTest {
protected:
    static constexpr const char *noFriends = "Duels/List/Empty", *addFriend = "Invite a friend";

    TestPlayer Player(const std::string& name) {
        TestPlayer player(*server);
        player.Call(direct::UpdateDisplayName{name});
        return player;
    }
    // Signing in with the device's id makes the new friend a friend of the game's own player. The
    // friend is returned so that a test can go on acting for him.
    TestPlayer Friend(const std::string& name) {
        TestPlayer own(*server, DeviceId::Get()), other = Player(name);
        Befriend(*server, own, other);
        return other;
    }
    static void OpenPage() {
        WaitForMenu();
        Wait(0.5);
        // Another popup may follow the one just closed, so it looks again after half a second
        // until none is open.
        for (; UIPopupGroup::IsPopupOpen(); Wait(0.5)) UIPopupGroup::CloseAll();  // who was here, or invites
        Tap("PageBar/Community");
        WaitFor("Well/Lists");
        Wait(0.5);
    }
    // Of the rows that exist, from the top.
    static std::vector<std::string> Rows() {
        std::vector<FriendRow*> rows = Scenes::FindAll<FriendRow>();
        // Heights grow upwards, so the negated y puts the top row first, whatever order the search
        // returned.
        std::ranges::sort(rows, {},
                          [](FriendRow* row) { return -row->object->Rect()->AnchoredPosition().y; });
        std::vector<std::string> names;
        for (FriendRow* row : rows) names.push_back(row->object->FindChild("Name")->Get<Text>()->GetText());
        return names;
    }
    // The text is added to what the field already holds: "x" after "B" searches for "Bx". To start
    // afresh, pass the number of letters to erase.
    static void Search(std::string_view text, int erased = 0) {
        Tap("Head/Search");
        while (erased-- > 0) PressKey("Backspace");
        Input::FeedText(text);
        Wait(0.1);
        PressKey("Return");
    }
};

TEST_F(Community, WaitsForTheListAndThenSaysHowItGetsFilled) {
    // Three seconds are longer than the second waited below, so the page is seen while the list is
    // still on its way.
    server->Delay("GetFriendsList", 3);
    StartInMenu();
    Tap("PageBar/Community");
    Wait(1);
    EXPECT_TRUE(Sees("Community/Content/Panel/Well/Spinner"));
    EXPECT_FALSE(Sees(noFriends));
    WaitFor(noFriends);
    EXPECT_FALSE(Sees("Community/Content/Panel/Well/Spinner"));
}

TEST_F(Community, FriendsStandOnlineFirstThenByNameWhateverItsCase) {
    TestPlayer zed = Friend("Zed");
    // Sorted by plain character codes, "bea" would land behind "Zed". The name with a tag must
    // show up as text, which is why it is compared in its escaped form.
    for (const char* name : {"bea", "Cleo", "<b>Abe"}) Friend(name);
    const std::string abe = Text::Escape("<b>Abe");
    Launch();
    OpenPage();
    EXPECT_THAT(Rows(), ElementsAre(abe, "bea", "Cleo", "Zed"));
    {
        // Zed is online as long as this object lives, and the end of the block takes him offline.
        Chatter online(*server, zed);
        WaitFor("Online");
        EXPECT_THAT(Rows(), ElementsAre("Zed", abe, "bea", "Cleo"));
        std::shared_ptr<UIFriendItem> row = FriendsManager::Instance()->GetFriendById(zed.id);
        EXPECT_EQ(Find("Online")->Parent()->FindChild("Face/Dot")->Get<Image>()->GetColor(),
                  row->StatusColor());
        // The old time must be replaced when the visit ends; if it were kept, the row would tell
        // of an hour instead of a moment.
        row->LastOnlineTime = DateTime::UtcNow().AddMinutes(-60);  // a long visit
    }
    WaitFor("A moment ago");
    EXPECT_EQ(FriendsManager::Instance()->GetFriendById(zed.id)->TimeSinceLastOnlineTime(), "5m ago");
    EXPECT_THAT(Rows(), ElementsAre(abe, "bea", "Cleo", "Zed"));
}

TEST_F(Community, HowLongAFriendIsAwayIsToldByTheServersClock) {
    // Measured by the device's clock, a visit made just now would seem three hours old.
    server->SetClock(-3 * 3600);  // the device's is three hours ahead
    Friend("Zed").Call(cloud::PostLoginUserUpdate{"default", "0.1.0"});
    Launch();
    OpenPage();
    WaitFor("A moment ago");
}

TEST_F(Community, TheSearchMindsCaseAndOutlastsAReload) {
    for (const char* name : {"bea", "Ben", "Abe"}) Friend(name);
    Launch();
    OpenPage();
    // Only "Ben" fits the capital letter; "bea" and "Abe" have a small b.
    Search("B");
    EXPECT_THAT(Rows(), ElementsAre("Ben"));
    Search("x");
    EXPECT_TRUE(Sees("Duels/List/Miss"));
    Search("", 2);
    EXPECT_THAT(Rows(), ElementsAre("Abe", "bea", "Ben"));
    // "Abe" contains a b too but is missing from the rows below, so names are matched from their
    // beginning.
    Search("b");
    Tap("PageBar/Shop");
    Wait(1);
    TestPlayer own(*server, DeviceId::Get()), bob = Player("bob");
    Befriend(*server, own, bob);
    Tap("PageBar/Community");  // reads the list anew
    WaitFor("bob");
    EXPECT_THAT(Rows(), ElementsAre("bea", "bob"));
}

TEST_F(Community, ASearchThatFindsNobodySaysSoAlsoWithoutFriends) {
    StartInMenu();
    OpenPage();
    EXPECT_TRUE(Sees(noFriends));
    Search("Ada");
    EXPECT_TRUE(Sees("Duels/List/Miss"));
    EXPECT_FALSE(Sees(noFriends));
    Search("", 3);
    EXPECT_TRUE(Sees(noFriends));
}

TEST_F(Community, APressOutlastsAReloadOfTheList) {
    for (const char* name : {"Bea", "Cid"}) Friend(name);
    Launch();
    OpenPage();
    const Vector2 button = PlaceOf(Find("Challenge"));
    // The reload is asked for just before the press, so the list is renewed while the finger is
    // down for a second.
    FriendsManager::Instance()->ReloadOtherFriends();
    Drag(button, button, 1);
    WaitFor("Active/Arenas");
}

TEST_F(Community, APressChallengesNobodyWhoHasTakenThePlaceMeanwhile) {
    TestPlayer bea = Friend("Bea");
    Friend("Cid");
    Launch();
    OpenPage();
    const Vector2 button = PlaceOf(Find("Bea")->Parent()->FindChild("Challenge"));
    Input::FeedTouch(1, TouchPhase::Began, button);
    // The touch needs a moment to reach the button before the rows change under it.
    Wait(0.1);
    bea.Call(direct::UpdateDisplayName{"Zoe"});
    FriendsManager::Instance()->ReloadOtherFriends();
    WaitFor("Zoe");
    // The new name sorts behind "Cid", so the finger now rests on Cid's button, and lifting it
    // must not challenge him.
    EXPECT_THAT(Rows(), ElementsAre("Cid", "Zoe"));
    Input::FeedTouch(1, TouchPhase::Ended, button);
    Wait(1);
    EXPECT_FALSE(Sees("Active/Arenas"));
}

TEST_F(Community, AnOpponentIsInvitedAndAnInvitationIsAnswered) {
    TestPlayer own(*server, DeviceId::Get()), rival = Player("Rival"), yes = Player("Abe"),
                                              no = Player("Bob");
    StartDuel(*server, rival, own.id);
    auto duel = own.Call(cloud::StartGame{"arena_1", {}, {.Id = rival.id, .DisplayName = "Rival"}});
    server->Skip(120);
    // The game to end is named by the start time that the server gave out, so StartGame has to
    // come first.
    own.Call(cloud::EndGame{duel.GameLog->StartTimeEpoch, -1, {}});
    for (TestPlayer* inviter : {&yes, &no}) {
        StartDuel(*server, own, inviter->id);
        inviter->Call(cloud::InviteFriend{{}, {.Id = own.id}});
    }
    Launch();
    OpenPage();
    EXPECT_THAT(Rows(), ElementsAre("Abe", "Bob", "Rival"));

    Tap("Ask/Invite");
    WaitFor("Ask/Invited");

    // Rows have buttons of the same names, so the way leads from the person's name up to the row
    // and down to its button.
    auto tapIn = [](const char* row, const char* button) {
        TapAt(PlaceOf(Find(row)->Parent()->FindChild(button)));
    };
    // The slow reload is still under way when the invitation is accepted, so a list asked for
    // earlier must not undo the answer.
    server->Delay("GetFriendsList", 0.4);
    FriendsManager::Instance()->ReloadOtherFriends();  // he has just opened the page
    tapIn("Abe", "Answer/Accept");
    Wait(1);
    EXPECT_FALSE(CanTap("Answer/Accept")) << "no second tap while the list is renewed";
    // "Challenge" appears once Abe has become a friend in the renewed list, and only then is Bob's
    // turn.
    WaitFor("Challenge");
    tapIn("Bob", "Answer/Decline");
    WaitUntil([] { return Rows() == std::vector<std::string>{"Abe", "Rival"}; });
    // The mark has outlasted several reloads.
    EXPECT_TRUE(Sees("Ask/Invited"));

    Tap("Challenge");  // though he is away
    WaitFor("Active/Arenas");
}

TEST_F(Community, AHastySecondTapAnswersNobodyWhoHasMovedUpToItsPlace) {
    TestPlayer own(*server, DeviceId::Get());
    for (const char* name : {"Abe", "Bob", "Cid"}) {
        TestPlayer inviter = Player(name);
        StartDuel(*server, own, inviter.id);
        inviter.Call(cloud::InviteFriend{{}, {.Id = own.id}});
    }
    Launch();
    OpenPage();
    // The place is kept, not the button: once Bob is gone, Cid's button lies at this spot, and the
    // second tap 0.6 seconds later must leave him alone.
    const Vector2 decline = PlaceOf(Find("Bob")->Parent()->FindChild("Answer/Decline"));
    TapAt(decline);
    Wait(0.6);
    EXPECT_THAT(Rows(), ElementsAre("Abe", "Cid"));
    TapAt(decline);
    Wait(1);
    EXPECT_THAT(Rows(), ElementsAre("Abe", "Cid"));
}

TEST_F(Community, FiveHundredFriendsNeedOneScreenOfRows) {
    TestPlayer own(*server, DeviceId::Get());
    server->WithAccount(own.id, [](Account& account) {
        for (int row = 100; row < 600; ++row) {
            account.Db().Run("INSERT INTO accounts (row, id, created_at) VALUES (?, ?, 0)", row, ToText(row));
            MakeDirectFriends(account, account.Other(row));
            // Only the last ten friends, 590 to 599, get a person, so the pictures are looked for
            // at the lower end of the list.
            if (row < 590) continue;
            int64_t person = Persons::Create(account.Db(), UserProfile::GetDefaultName(ToText(row))).row;
            account.Db().Run("UPDATE persons SET account = ? WHERE row = ?", row, person);
        }
    });
    Launch();
    ConnectAs("Ada");
    Reload();  // only a list that was read as a linked account has pictures
    OpenPage();
    EXPECT_TRUE(Sees("Offline")) << "a last visit that is unknown";
    auto* list = Find("Duels/List")->Get<ScrollRect>();
    // The position runs from 1 at the top to 0 at the bottom, so the loop ends on the last
    // friends.
    for (int step = 50; step >= 0; --step) {
        list->SetVerticalNormalizedPosition(float(step) / 50);
        Frames(1);
        std::vector<std::string> rows = Rows();
        ASSERT_GE(rows.size(), 6u);
        // No name may be equal to or greater than the next, so a row shown twice fails just like
        // one out of order.
        ASSERT_TRUE(std::ranges::adjacent_find(rows, std::greater_equal()) == rows.end());
    }
    EXPECT_THAT(Rows().back(), StartsWith(UserProfile::GetDefaultName("599")));
    Wait(0.2);
    for (FriendRow* row : list->FindAllInChildren<FriendRow>())
        EXPECT_TRUE(row->object->FindChild("Face/Person")->IsActive()) << "the pictures catch up";
    // Eleven rows for 500 friends means that they are used again while scrolling.
    EXPECT_LE(list->FindAllInChildren<FriendRow>(true).size(), 11u);
}

// Bea was a friend before the account was linked. She vanishes with the logout and returns with
// the login, so the friendship hangs on the account and not on the device.
TEST_F(Community, AFriendComesBackWithTheAccount) {
    Friend("Bea");
    Launch();
    WaitForStartUp();
    ConnectAs("Ada");
    OpenPage();
    TapInSettings("Log out of the network");
    WaitForReload();
    OpenPage();
    EXPECT_TRUE(Sees(noFriends));

    Tap("Tabs/Network");
    Tap("Network/Connect");
    Tap("Continue as Ada");
    WaitForReload();
    OpenPage();
    EXPECT_THAT(Rows(), ElementsAre("Bea"));
}

TEST_F(Community, TwoPersonsWhoEnterEachOthersIdMeetOnTheSecondTab) {
    auto openTab = [&](const std::string& data) {
        LaunchIn(data);
        OpenPage();
        Tap("Tabs/Network");
    };
    Friend("Bea");
    std::map<std::string, std::string> ids;
    // Each data folder is an installation with an account of its own. Both persons have the same
    // name, so only their ids tell them apart.
    for (const char* data : {"data", "namesake"}) {
        openTab(data);
        Tap("Network/Connect");
        JoinAs("Ada Byron");
        Tap(addFriend);
        ids[data] = TextOf("Own/Id");
    }
    Type("Content/FriendId", "123");
    Tap("Content/Add");
    WaitFor("An id has 8 characters: digits, and A to F.");
    // The refused text must stay in the field and keep the focus, so that "45" makes "12345".
    Input::FeedText("45");  // he types on
    Wait(0.1);
    EXPECT_EQ(Ref(Find("Content/FriendId"))->Get<InputField>()->GetText(), "12345");

    const std::pair<std::string, std::string> pairs[] = {{"data", "namesake"}, {"namesake", "data"}};
    for (const auto& [own, other] : pairs) {
        openTab(own);
        EXPECT_THAT(Rows(), IsEmpty()) << "one's word alone makes no friends";
        Tap(addFriend);
        // The space in front stands for a sloppy paste and must not spoil the id.
        Type("Content/FriendId", " " + ids[other]);
        Tap("Content/Add");
        WaitUntil([] { return !UIPopupGroup::IsPopupOpen(); });
        Wait(0.5);
        // After the first entry there is still nobody; the second completes the pair, and the row
        // appears without a relaunch.
        EXPECT_EQ(Rows().size(), own == "namesake" ? 1u : 0u) << "the second meets the first at once";
    }
    for (const auto& [own, other] : pairs) {
        openTab(own);
        EXPECT_THAT(Rows(), ElementsAre("Ada Byron"));
        // The names are equal, so the picture proves that the row shows the other person.
        EXPECT_EQ(Ref(Find("Face/Person"))->Get<Image>()->sprite, PersonPicture(ids[other]));
        Tap("Tabs/Duels");
        // Bea was befriended by the first installation's account, so the other must not see her.
        EXPECT_EQ(Sees("Bea"), own == "data");
    }
}

TEST_F(Community, WhoEntersTheIdOfAFriendFromDuelsIsToldSo) {
    TestPlayer bea = Friend("Bea");
    std::string id;
    server->WithAccount(bea.id, [&](Account& account) {
        // The person's name differs from the display name "Bea" on purpose: the message uses its
        // first word, with the angle bracket escaped.
        Persons::Issued person = Persons::Create(account.Db(), "<b>Bea Smith");
        account.Db().Run("UPDATE persons SET account = ? WHERE row = ?", account.Row(), person.row);
        id = person.id;
    });
    Launch();
    ConnectAs("Ada");
    OpenPage();
    Tap("Tabs/Network");
    Tap(addFriend);
    Type("Content/FriendId", id);
    Tap("Content/Add");
    WaitFor("You and <lt>b>Bea are friends!");
}
