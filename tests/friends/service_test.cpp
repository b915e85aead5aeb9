/*
 * Checks that the list of friends, the invitations and the popups agree with the server's books,
 * whichever side acts and in whatever order the news arrives. An invitation travels twice: a call
 * changes the books, and a chat word only announces it. Many tests therefore send one without the
 * other, delay one, or cut the line between them. The player acts through the rows of the list,
 * which are looked up again after each step because answers and reloads change it. The last tests
 * deal with the list itself: its loading, names, order and pictures, the broadcasts and the log of
 * invitations.
 */
#include <ranges>
#include "backend/requests/unserved_requests.h"
#include "base/file.h"
#include "engine/app/prefs.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "platform/analytics_file.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_settings.h"
#include "protocol/functions/social.h"
#include "protocol/player/record_keys.h"
#include "social/invitation_log.h"
#include "tests/friends/friends_test.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/localization_service.h"

namespace {
// Adds an opponent who may be invited, a look at his only row, and an invitation that comes from
// his side.
class FriendsService : public FriendsTest {
protected:
    // Both books know the duel, so either may invite.
    Other& MeetOpponent(const std::string& name) {
        Other& other = NewPlayer(name);
        TestPlayer own = OwnAccount();
        StartDuel(*server, other, ownId);
        StartDuel(*server, own, other.id);
        GoOnline(other);
        Reload();
        // Set after Reload, in the profile that is current then. The bot and the doubled duel are
        // there on purpose: together they must still give a single row, which OnlyInvitable
        // checks.
        UserProfile::Current()->Data->GameQueue = {{.OpponentInfo = {.Id = "BOT"}},
                                                   {.OpponentInfo = {other.id, name}},
                                                   {.OpponentInfo = {other.id, name}}};
        return other;
    }
    // Only for somebody who is a friend already, since GetFriendById gives null for others.
    static bool SeesOnline(const Other& other) { return Friends().GetFriendById(other.id)->IsOnline(); }
    // An ASSERT cannot stand in a function that returns a value, so at(0) throws if there is no
    // row. Ask again after each step and do not keep the reference, because the row may leave the
    // list.
    static UIFriendItem& OnlyInvitable() {
        EXPECT_EQ(Friends().GetInvitableOtherFriends().size(), 1u);
        return *Friends().InvitableOtherFriendItems.at(0);
    }
    // The books come first and the word after, as the word alone proves nothing. Its name is
    // false, so a popup that trusted the sender would show "Forged".
    void InviteThePlayer(Other& other) {
        ASSERT_EQ(other.Call(cloud::InviteFriend{{}, {.Id = ownId}}).Status, 0);
        other.chat->Send(ownId, {FriendEvent::FriendInvite, {{Key::Name, "Forged"}, {Key::Avatar, ""}}});
        WaitForPopup(Kind::FriendInvite);
    }
};

// Follows one invitation from the click to the friend's row, which must have left the invitable
// ones by then.
TEST_F(FriendsService, AnInvitationThatIsAcceptedGivesARowWithHisNameThatIsOnline) {
    Other& bea = MeetOpponent("Bea Smith");
    OnlyInvitable().OnNonFBInviteClick();
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::FriendInvite));
    EXPECT_TRUE(OnlyInvitable().Invited());
    // The report has to name the invited player, and not merely that somebody was invited.
    EXPECT_THAT(ReadFile(AnalyticsFile::Path()),
                HasSubstr(Concat(R"("invite_friend","parameters":{"userId":")", bea.id)));

    bea.Call(cloud::AcceptFriend{ownId});
    bea.chat->Send(ownId, {FriendEvent::FriendInviteAccept});
    // The popup needs his name, though his word carries none.
    WaitForPopup(Kind::FriendInviteAccept);
    EXPECT_THAT(PopupText(), HasSubstr("<b>Bea Smith</b>"));
    Wait(0.2);
    ASSERT_EQ(Friends().OtherFriendItems.size(), 1u);
    EXPECT_EQ(Friends().OtherFriendItems[0]->ToString(), "Bea Smith ONLINE");
    EXPECT_THAT(Friends().GetInvitableOtherFriends(), IsEmpty());
}

TEST_F(FriendsService, ARejectionNamesHimAndHoldsUntilTheNextDuel) {
    Other& bea = MeetOpponent("Bea");
    OnlyInvitable().OnNonFBInviteClick();
    Wait(0.2);
    bea.chat->Send(ownId, {FriendEvent::FriendInviteReject});
    WaitForPopup(Kind::FriendInviteReject);
    EXPECT_THAT(PopupText(), HasSubstr("<b>Bea</b>"));
    EXPECT_FALSE(OnlyInvitable().Invited());
    EXPECT_TRUE(OnlyInvitable().HasDeclined());

    // No reload comes between, so the added duel alone lifts the refusal.
    UserProfile::Current()->Data->GameQueue.push_back({.StartTimeEpoch = 1, .OpponentInfo = {bea.id, "Bea"}});
    EXPECT_FALSE(OnlyInvitable().HasDeclined());
}

// He must not be told "something went wrong" with every tap: the next duel helps, and nothing else.
TEST_F(FriendsService, OnlyWhoHasDeclinedIsInvitedAfterTheNextDuel) {
    // An answer with a status is one that has arrived, and no answer at all means that the call
    // itself fails. Status 1 shows no message: the row is marked as declined instead.
    struct Case {
        const char *answer, *reason;  // none: there was no answer, and he reads nothing
        bool hasDeclined = false;
    } cases[] = {{nullptr, "Something went wrong. Please try again."},
                 {R"({"Status":2})", "You have no room for another friend."},
                 {R"({"Status":3})", "Bea has no room for another friend."},
                 {R"({"Status":1})", nullptr, true}};
    for (const auto& [answer, reason, hasDeclined] : cases) {
        SCOPED_TRACE(answer ? answer : "no answer");
        Other& bea = MeetOpponent("Bea");
        // Here the books really hold an invitation that came to nothing before the player clicks.
        if (hasDeclined)
            bea.Call(cloud::InviteFriend{{}, {.Id = ownId}}), bea.Call(cloud::DeleteFriendInvitation{ownId});
        answer ? server->Replace("InviteFriend", answer, 1)
               : server->Refuse("InviteFriend", ErrorCode(1123), 3);
        OnlyInvitable().OnNonFBInviteClick();
        Wait(0.5);
        EXPECT_TRUE(reason ? Sees(reason) : !FloatingTextController::IsShown());
        EXPECT_FALSE(OnlyInvitable().Invited());
        EXPECT_EQ(OnlyInvitable().HasDeclined(), hasDeclined);
        // An invitation that was not booked must not be announced either.
        EXPECT_THAT(ToldTo(bea), IsEmpty());
    }
    TakeErrors();
}

// The chat keeps nothing for him, so he must find it out when the line is back.
TEST_F(FriendsService, WhatHappensWhileTheWindowIsHiddenOrClosedIsKnownAfterwards) {
    auto invite = [](Other&) {
        OnlyInvitable().OnNonFBInviteClick();
        Wait(0.2);
    };
    // Goes the whole way to a friendship, since only a friend can be deleted in his absence.
    auto befriend = [&](Other& other) {
        invite(other);
        other.Call(cloud::AcceptFriend{ownId});
        other.chat->Send(ownId, {FriendEvent::FriendInviteAccept});
        WaitUntil([&] { return Friends().GetFriendById(other.id) != nullptr; });
    };
    // Makes the call without the chat word, so the player can learn of it only by asking the
    // server.
    auto beInvited = [&](Other& other) { other.Call(cloud::InviteFriend{{}, {.Id = ownId}}); };
    auto isAsked = [](Other&) { return Shown() == Kind::FriendInvite && OnlyInvitable().ReceivedInvite(); };
    struct Case {
        const char* name;
        // What stands in before happens in view, and meanwhile while the window is hidden or about
        // to be closed. Then isKnown has to come true without any further help.
        std::function<void(Other&)> before, meanwhile;
        std::function<bool(Other&)> isKnown;
        // A closed game is started anew, and a hidden one is only paused and resumed.
        bool isClosed = false;
    } cases[] = {
        {"Declined", invite, [&](Other& other) { other.Call(cloud::DeleteFriendInvitation{ownId}); },
         [](Other&) { return OnlyInvitable().HasDeclined(); }},
        {"Inviting", [](Other&) {}, beInvited, isAsked},
        {"Inviting anew", [](Other&) {}, beInvited, isAsked, true},
        {"Accepted", invite, [&](Other& other) { other.Call(cloud::AcceptFriend{ownId}); },
         [](Other& other) { return Friends().GetFriendById(other.id) && SeesOnline(other); }},
        {"Deleted", befriend, [&](Other& other) { other.Call(cloud::DeleteFriend{ownId}); },
         [](Other& other) { return !Friends().GetFriendById(other.id) && !OnlyInvitable().HasDeclined(); }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // Each case has an opponent of its own and a new queue of duels, so the rows of earlier
        // cases do not get in the way of OnlyInvitable.
        Other& other = MeetOpponent(each.name);
        each.before(other);
        if (!each.isClosed) App::SetPaused(true);
        each.meanwhile(other);
        each.isClosed ? Reload() : App::SetPaused(false);
        WaitUntil([&] { return each.isKnown(other); }, each.name);
        // Clears the question away for the next case.
        if (Shown()) Answer("Cancel");
    }
}

// The other one's line has never been down, so he reads nothing anew.
TEST_F(FriendsService, WhatThePlayerDecidesWhileTheChatIsDownIsToldWhenItIsBack) {
    // Ties each click on a row to the one word that it owes the other player.
    struct Case {
        FriendEvent word;
        void (UIFriendItem::*click)();
    } cases[] = {{FriendEvent::FriendInviteReject, &UIFriendItem::OnNonFBCancelClick},
                 {FriendEvent::FriendInviteAccept, &UIFriendItem::OnNonFBAcceptClick},
                 {FriendEvent::FriendInvite, &UIFriendItem::OnNonFBInviteClick}};
    for (const Case& each : cases) {
        Other& bea = MeetOpponent("Bea");
        // Yes and no need an invitation to answer. It is closed with the cross, which leaves it
        // unanswered, so the click on the row is still possible.
        if (each.word != FriendEvent::FriendInvite) {
            InviteThePlayer(bea);
            Tap("ChallengePopup/Window/Close");
            Wait(0.5);
        }
        Channel().Disconnect();
        (OnlyInvitable().*each.click)();
        Wait(0.5);
        EXPECT_THAT(ToldTo(bea), IsEmpty());
        Channel().Connect();
        // The word was kept while the line was down and goes out once, without a second click.
        EXPECT_THAT(ToldTo(bea), ElementsAre(each.word));
    }
}

// Closing a popup with the cross is no answer, so both invitations are asked again at the second
// start. Within one start they are not, even when the chat comes back and the list is read again.
TEST_F(FriendsService, InvitationsAreAskedOnceAtEachStartAndMarkedUntilTheyAreAnswered) {
    constexpr const char* badge = "PageBar/Community/Badge";
    EXPECT_FALSE(Sees(badge));
    for (const char* name : {"Bea", "Cid"}) {
        TestPlayer own = OwnAccount();
        Other& other = NewPlayer(name);
        StartDuel(*server, own, other.id);
        ASSERT_EQ(other.Call(cloud::InviteFriend{{}, {.Id = ownId}}).Status, 0);
    }
    for (int start = 0; start < 2; ++start) {
        Reload();
        for (const char* name : {"Bea", "Cid"}) {
            WaitForPopup(Kind::FriendInvite);
            EXPECT_THAT(PopupText(), HasSubstr(name));
            Tap("ChallengePopup/Window/Close");
            Wait(0.5);
        }
        Tap("PageBar/Community");
        Channel().Disconnect();
        Channel().Connect();  // reads all anew
        Wait(1);
        EXPECT_FALSE(Shown());
        EXPECT_TRUE(Sees(badge));
    }
    // A copy, so the second row is still at hand when the first answer has changed the list.
    const FriendItems rows = Friends().GetInvitableOtherFriends();
    ASSERT_EQ(rows.size(), 2u);
    rows[0]->OnNonFBCancelClick();
    Wait(0.2);
    // One invitation is still open, so the mark must stay until the second is answered too.
    EXPECT_TRUE(Sees(badge));
    rows[1]->OnNonFBAcceptClick();
    Wait(0.2);
    EXPECT_FALSE(Sees(badge));
}

TEST_F(FriendsService, AnInvitationThatWasAnsweredOnThePageIsNotAskedAgain) {
    Other& bea = MeetOpponent("Bea");
    // Keeps the screen busy, so the invitation has to queue behind this popup while it is answered
    // from its row.
    Challenges::TellHeCantPlay("X");
    WaitForPopup(Kind::CantPlay);
    ASSERT_EQ(bea.Call(cloud::InviteFriend{{}, {.Id = ownId}}).Status, 0);
    bea.chat->Send(ownId, {FriendEvent::FriendInvite, {{Key::Name, ""}, {Key::Avatar, ""}}});
    Wait(1);
    OnlyInvitable().OnNonFBAcceptClick();
    Wait(0.5);
    Answer("Cancel");
    // Takes whatever comes next, so an invitation left in the queue would show itself here before
    // the notice that Bea is online.
    WaitUntil([] { return Shown().has_value(); });
    EXPECT_EQ(Shown(), Kind::FriendOnline);
}

TEST_F(FriendsService, AnAnswerOvertakesTheListThatIsUnderWay) {
    Other& bea = MeetOpponent("Bea");
    InviteThePlayer(bea);
    Tap("ChallengePopup/Window/Close");
    // The list is asked for while the invitation is open and arrives a second later, when it has
    // been accepted already. The old answer must not bring the question back.
    server->Delay("GetCombinedInfo", 1, 1);
    Friends().ReloadOtherFriends();
    Wait(0.5);
    OnlyInvitable().OnNonFBAcceptClick();
    WaitUntil([] { return Shown().has_value(); });
    EXPECT_EQ(Shown(), Kind::FriendOnline);
}

TEST_F(FriendsService, AnInvitationIsAskedOnceWhetherItsWordOrTheListComesFirst) {
    for (bool isWordFirst : {true, false}) {
        SCOPED_TRACE(isWordFirst);
        Other& bea = MeetOpponent("Bea");
        server->Delay("GetCombinedInfo", isWordFirst ? 1 : 0, 1);
        // Books the invitation before the list is read, so the list brings it first.
        // InviteThePlayer then books it again and sends the word, which must not lead to a second
        // question.
        if (!isWordFirst) bea.Call(cloud::InviteFriend{{}, {.Id = ownId}});
        Friends().ReloadOtherFriends();
        Wait(0.5);
        InviteThePlayer(bea);
        Wait(1);
        EXPECT_TRUE(OnlyInvitable().ReceivedInvite());
        Tap("ChallengePopup/Window/Close");
        Wait(1);
        EXPECT_FALSE(Shown());
        // Ends this round's invitation, so the next one starts with none open.
        OnlyInvitable().OnNonFBCancelClick();
    }
}

TEST_F(FriendsService, AnInvitationOutlastsItsPopupAndIsAnsweredFromItsRow) {
    Other& bea = MeetOpponent("<size=99>Bea");
    InviteThePlayer(bea);
    // The name is shown without its tag, and it is not the one that the word brought.
    EXPECT_THAT(PopupText(),
                testing::AllOf(HasSubstr("Bea"), Not(HasSubstr("<size")), Not(HasSubstr("Forged"))));
    // Long enough for the popup to close by itself. Unlike a challenge, an invitation is not
    // refused by that, so nothing is told and the row still offers the answer.
    Skip(16);
    EXPECT_FALSE(Shown());
    EXPECT_THAT(ToldTo(bea), IsEmpty());
    ASSERT_TRUE(OnlyInvitable().ReceivedInvite());
    OnlyInvitable().OnNonFBAcceptClick();
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::FriendInviteAccept));
    WaitForPopup(Kind::FriendOnline);
}

TEST_F(FriendsService, NoToAnInvitationIsToldAndBooked) {
    Other& bea = MeetOpponent("Bea");
    InviteThePlayer(bea);
    Answer("Cancel");
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::FriendInviteReject));
    Reload();
    // Looked at after a new start, so the refusal is proved from the server's books and not from
    // what the game remembered.
    EXPECT_THAT(UserProfile::Current()->Data->FriendInvitesReceived, IsEmpty());
}

TEST_F(FriendsService, AYesThatIsRefusedSaysWhyAndLeavesTheInvitation) {
    Other& bea = MeetOpponent("<b>Bea");
    InviteThePlayer(bea);
    struct Case {
        const char *answer, *reason;
        // The first yes is given in the popup, which is then gone, so the others have to come from
        // the row.
        std::function<void()> accept = [] { OnlyInvitable().OnNonFBAcceptClick(); };
    } cases[] = {
        {R"({"Status":1})", "Something went wrong. Please try again.", [] { Answer("Accept"); }},
        {R"({"Status":2})", "You have no room for another friend."},
        {R"({"Status":3})", "<lt>b>Bea has no room for another friend."},
    };
    for (const Case& each : cases) {
        server->Replace("AcceptFriend", each.answer, 1);
        each.accept();
        WaitFor(each.reason);
        Wait(1);
        EXPECT_FALSE(Shown()) << "he is asked once in each start";
        EXPECT_THAT(ToldTo(bea), IsEmpty());
        // A failed yes leaves the invitation standing, or the player could not try again once
        // there is room.
        EXPECT_TRUE(OnlyInvitable().ReceivedInvite());
    }
    TakeErrors();
}

TEST_F(FriendsService, EitherSideEndsAFriendship) {
    Other& cid = NewFriend("Cid");
    Other& bea = MeetFriend();
    int ends = 0;
    // Counts the ends of a reload, because the page waits for one even when the deletion has
    // failed.
    Friends().onReloadEndOtherFriends.Add(&listener, [&] { ++ends; });
    server->Replace("DeleteFriend", R"({"Status":1})", 1);
    Friends().DeleteFriend(bea.id);
    Wait(0.2);
    EXPECT_EQ(ends, 1) << "the page must not wait for ever";
    TakeErrors();

    // The refused answer was good for one call only, so this second try goes through and is the
    // one that is told.
    Friends().DeleteFriend(bea.id);
    Wait(0.2);
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::DeleteFriend));
    GoOnline(cid);
    cid.Call(cloud::DeleteFriend{ownId});
    cid.chat->Send(ownId, {FriendEvent::DeleteFriend});
    // The end of a friendship comes as the same kind of popup as a rejected invitation, and only
    // its text tells them apart.
    WaitForPopup(Kind::FriendInviteReject);
    EXPECT_THAT(PopupText(), testing::ContainsRegex("<b>Cid</b>.* is no longer"));
    EXPECT_THAT(Friends().OtherFriendItems, IsEmpty());
    server->CutLines();  // reports to the rows that have gone
    Wait(2);
}

TEST_F(FriendsService, TheListIsAskedForUntilItComes) {
    NewFriend("Bea");
    // Two calls fail and the third succeeds. After 8 seconds the list is still missing and after
    // 11 it is there, so the game must go on asking by itself.
    server->Refuse("GetFriendsList", ErrorCode(1123), 2);
    Reload();
    Skip(8);
    EXPECT_FALSE(Friends().FriendsInitialized());
    Skip(3);
    EXPECT_TRUE(Friends().InvitableFriendsInitialized());
    EXPECT_EQ(Friends().OtherFriendItems.size(), 1u);
}

TEST_F(FriendsService, WhoIsOnlyInTheFirstAnswerIsAFriendOnTheSocialNetwork) {
    auto listed = [](std::string id, std::string name, std::optional<LinkedPerson> person) {
        return ListedFriend{{id, name, person}};
    };
    const ListedFriend ada = listed("A", "", LinkedPerson{"0000000a", "Ada B. Lovelace"}),
                       both = listed("B", "żaba", {}), bare = listed("C", "", {}),
                       last = listed("D", "Żuk", {});
    using List = direct::GetFriendsList::Response;
    // The list is asked for twice, and the difference decides: the first friend stands only in the
    // first answer and goes to the social network's list. Those in the second answer are the
    // game's own friends, also the one who stands in both.
    server->Replace("GetFriendsList", ToJson(List{{ada, both}}), 1);
    server->Replace("GetFriendsList", ToJson(List{{last, both, bare}}), 1);
    Reload();
    ASSERT_EQ(Friends().FbFriendItems.size(), 1u);
    // The name comes from the linked person, with the middle initial left out.
    EXPECT_EQ(Friends().FbFriendItems[0]->Name(), "Ada Lovelace");
    EXPECT_EQ(Friends().FbFriendItems[0]->FirstName(), "Ada");
    EXPECT_EQ(Friends().OtherFriendItems.size(), 3u);
    EXPECT_FALSE(Shown()) << "nobody of them has ever logged in";
}

TEST_F(FriendsService, NamesStandInTheOrderOfThePlayersLanguage) {
    // Upper and lower case do not matter in either language. In English Ł sorts as L, so "Łukasz"
    // stands before "lulu". In Polish it is a letter of its own after L, which turns the two
    // round, and Ź stands between Z and Ż.
    struct Case {
        const char* language;
        std::vector<std::string> names;
    } cases[] = {{"en", {"Émile", "Erik", "Łukasz", "lulu", "Żaneta", "Zoe"}},
                 {"pl", {"Émile", "Erik", "Lulu", "łukasz", "Zoe", "Źrebak", "żaneta"}}};
    for (const auto& [language, names] : cases) {
        LocalizationService::Instance()->SetLanguage(language);
        FriendItems rows;
        // Put in backwards, so an order that compared nothing would leave them wrong.
        for (const std::string& name : names | std::views::reverse)
            rows.emplace_back(std::make_shared<UIFriendItem>())->Initialize(name, name, "", 1);
        std::ranges::stable_sort(rows, [](auto& one, auto& other) { return one->CompareTo(*other) < 0; });
        std::vector<std::string> sorted;
        for (const auto& row : rows) sorted.push_back(row->Name());
        EXPECT_EQ(sorted, names);
    }
}

TEST_F(FriendsService, WhoeverOpensThePageSeesHisFriendsAsTheyAreNow) {
    Other& bea = MeetFriend();
    // Kept from before the page is opened: this very row must take on the new values, and not only
    // one made afterwards.
    std::shared_ptr<UIFriendItem> row = Friends().GetFriendById(bea.id);
    EXPECT_EQ(row->Picture(), Sprite::Find("avatar/felisko"));
    // Changed on the server alone, without a word to the player, so only the opening of the page
    // can bring it.
    bea.Call(direct::UpdateDisplayName{"Beata"});
    bea.Call(direct::UpdateUserData{"SelectedAvatar", "wolvane"});
    server->WithAccount(bea.id, [](Account& account) {
        account.AddItem("wolvane", 1);
        account.SetStatistic(PlayerStatisticName::Trophies, 7);
    });
    Tap("PageBar/Community");
    WaitFor("Beata");
    // Three values in one string: the row's text "Beata ONLINE", the first name "Beata" and the 7
    // trophies.
    EXPECT_EQ(Concat(row->ToString(), row->FirstName(), row->RankingPoints()), "Beata ONLINEBeata7");
    EXPECT_EQ(Ref(Find("Face/Picture"))->Get<Image>()->sprite, Sprite::Find("avatar/wolvane"));
}

TEST_F(FriendsService, QueuedBroadcastsLeaveInTurnAndOnlyOnceInTwoHours) {
    // The list comes late, so the broadcasts are queued while it is still under way.
    server->Delay("GetFriendsList", 2);
    server->Replace("BroadcastOnline", "{}");
    for (int start = 0; start < 2; ++start) {
        Reload();
        UserProfile::Current()->Settings->SetNotifyAboutMyStatus(true);
        for (const char* name : {"one", "two"})
            Friends().requestsToSend.push_back(std::make_shared<PlayFabBroadcastOnlineRequest>(
                name, std::vector<cloud::BroadcastOnline::Player>{}, ""));
        Skip(10);
        // The first start sends both requests. The second queues two more only seconds later, and
        // the count must stay at 2.
        EXPECT_EQ(server->Count("BroadcastOnline"), 2);
    }
}

TEST_F(FriendsService, TheInvitationLogForgetsAfterTwoMinutesAlsoAcrossStarts) {
    FriendItems& rows = Friends().InvitableFriendItems;
    for (const char* name : {"Ada", "Bea", "Cid"})
        rows.emplace_back(std::make_shared<UIFriendItem>())->Initialize(name, name, "", 1);
    // A date that cannot be read and one in the future are both dropped when the log is loaded,
    // and the stored text is cleaned at once. Otherwise the future one would hold for years.
    for (const char* wrongTime : {"soon", "2100-01-01 00:00:00"}) {
        Prefs::SetString("FB_INVITATIONS", Concat(R"({"invitations":[{"serializedDate":")", wrongTime,
                                                  R"(","Names":["Cid"]}]})"));
        Friends().InvitationLog = std::make_shared<InvitationLog>(&Friends());
        EXPECT_EQ(Prefs::GetString("FB_INVITATIONS"), R"({"invitations":[]})") << wrongTime;
    }
    rows[0]->FBInviteCallback({});
    Skip(30);
    rows[1]->FBInviteCallback({});
    // The player backed out here, so nothing may be logged for this row.
    rows[2]->FBInviteCallback({.cancelled = true});

    // The marks are wiped, so those seen below can only come from the log that is loaded next.
    for (const auto& row : rows) row->SetInvited(false);
    Friends().InvitationLog = std::make_shared<InvitationLog>(&Friends());
    // One digit for each row, in order: "110" means that the first two count as invited.
    auto invited = [&] {
        return Concat(int(rows[0]->Invited()), int(rows[1]->Invited()), int(rows[2]->Invited()));
    };
    Skip(103);
    EXPECT_EQ(invited(), "110");
    // The first invitation is 30 seconds older than the second, so it runs out alone here, and the
    // second follows after the next 30.
    Skip(3);
    EXPECT_EQ(invited(), "010");
    Skip(30);
    EXPECT_EQ(invited(), "000");
}
}  // namespace
