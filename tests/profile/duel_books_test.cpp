/*
 * Plays duels against the test server, mostly without a match, by reporting start and end through
 * DuelBooks, and compares the game's profile with the server's account. Start pays the fee, End
 * books the result and Settle lets the answers arrive. A report without an answer is kept in Prefs
 * under server and account and sent again after a load, before the next duel or by
 * MatchReports::SendKept, so the tests make calls fail and check that a result is booked once.
 * Destroying the books before End leaves a duel that was never played, which must cost nothing.
 */
#include "pvp/duel_books.h"
#include "backend/offline_manager.h"
#include "backend/untold.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/prefs.h"
#include "engine/scenes/scene.h"
#include "match/player_controller.h"
#include "profile/chests/brick_chest_system.h"
#include "pve/mission_books.h"
#include "pve/mission_popups.h"
#include "pve/pve_data.h"
#include "pvp/gameplay_controller_pvp.h"
#include "services/login/login_calls.h"
#include "testing/host.h"
#include "tests/profile/profile_test.h"

namespace {
class BookedDuel : public ProfileTest {
protected:
    // One info serves the duels of a test one after the other, so what the last one left in it,
    // such as the chest or the change of trophies, is there when the next begins.
    std::shared_ptr<PVPGameInfo> info = std::make_shared<PVPGameInfo>();
    Ref<DuelBooks> books;
    std::vector<bool> answers;
    Host host;

    void Start() {
        info->Arena = Resources::FindAsset<ArenaSet>("ArenaSet")->Items.at(0);
        info->LocalPlayer = PlayerProps(*profile);
        // The reference is empty again once a test has destroyed the object, and new books are
        // made.
        if (!books) books = Object::Create("Duel")->Add<DuelBooks>();
        books->ReportStart(info, [](bool) {});
        Settle();
    }
    void End(MatchResult result) {
        info->LocalPlayerMatchResult = result;
        books->ReportEnd(info, 30, [this](bool answered) { answers.push_back(answered); });
    }
    void Play(MatchResult result) {
        Start();
        End(result);
        Settle();
    }
    // He is in the menu when his defeat is booked.
    void LeaveWithoutAnswer() {
        info->IsUndecided = true;
        Start();
        // Three faults use up the tries that are made at once, so the report is left over when the
        // books are destroyed.
        server->Fail("EndGame", Fault::ErrorBefore, 3);
        End(MatchResult::Lose);
        Settle();
        books->object->DestroyNow();
    }
    static PVEData& Missions() { return *Resources::FindAsset<PVEData>("PVEData"); }
    static int BrickChestProgress() {
        return Resources::FindAsset<BrickChestSystem>("BrickChestSystem")->Progress();
    }
};

TEST_F(BookedDuel, EachResultHasItsStakes) {
    int coins = Coins();
    Play(MatchResult::Lose);
    const Arena arena = *info->Arena;
    EXPECT_EQ(profile->Statistics->Trophies(), 0) << "he loses no more than he has";
    Play(MatchResult::Win);
    EXPECT_TRUE(info->ChestData);
    EXPECT_NE(profile->Data->ChestSlotsData[0].ChestId, "");
    Play(MatchResult::Draw);
    EXPECT_FALSE(info->ChestData);
    Play(MatchResult::Lose);
    EXPECT_EQ(info->TrophiesChange, -arena.TrophiesLost());

    // Four fees are paid and the draw gives one back, which leaves three. The win brings the
    // prize, and the losses nothing.
    EXPECT_EQ(Coins(), coins - 3 * arena.EntryFee() + arena.Prize());
    EXPECT_EQ(profile->Statistics->Trophies(), arena.TrophiesWon() - arena.TrophiesLost());
    // The highest point was after the win; the last defeat doesn't lower it.
    EXPECT_EQ(profile->Statistics->MaxRank(), arena.TrophiesWon());
    EXPECT_EQ(profile->Statistics->WinPercentage(), 25);
    EXPECT_EQ(profile->Settings->PVPBallHistoryChange().at(0).second, 4);
    EXPECT_EQ(BrickChestProgress(), 120);
    // Three marks for four duels: loss, win, loss. The draw leaves none.
    EXPECT_EQ(TamsoPrefs::GetString("battleResult"), "010");
}

// The host may change them at any time, and the game's own figures be older or newer.
TEST_F(BookedDuel, ItsStakesAreThoseWithWhichItBegan) {
    auto raise = [&] {
        // The three are raised by different amounts, so that one taken for another shows in the
        // sums.
        host.ChangeArena(*server, [](Stakes& stakes) {
            stakes = {stakes.EntryFee + 5, stakes.Prize + 10, stakes.Recovery + 1};
        });
    };
    auto nothing = [] {};
    // Each case moves the change of stakes to another moment. The last makes the end fail, raises
    // the stakes and loads, so the report goes out when the game already has newer figures.
    struct Case {
        const char* name;
        std::function<void()> beforeStart, beforeEnd, afterEnd;
    } cases[] = {{"while he plays", nothing, raise, nothing},
                 {"before he pays", raise, nothing, nothing},
                 {"and the game reads them before the end is booked", nothing,
                  [&] { server->Fail("EndGame", Fault::ErrorBefore, 3); }, [&] { raise(), LoadAgain(); }}};
    for (const Case& each : cases)
        for (MatchResult result : {MatchResult::Win, MatchResult::Draw, MatchResult::Lose}) {
            SCOPED_TRACE(Concat("changed ", each.name, ": ", int(result)));
            // The raises add up on the server from round to round, so the game first has to catch
            // up.
            LoadAgain();
            const int coins = Coins();
            each.beforeStart();
            Start();
            // Read after the start, whose answer may have brought newer figures than the game had.
            // From here on these are the stakes of this duel.
            const Stakes said{info->Arena->EntryFee(), info->Arena->Prize(), info->Arena->Recovery()};
            EXPECT_EQ(Coins(), coins - said.EntryFee);
            each.beforeEnd();
            End(result);
            Settle();
            each.afterEnd();
            // A draw ends where it began, at coins - fee + fee; a defeat ends at coins - fee.
            const int brought = result == MatchResult::Win    ? said.Prize
                                : result == MatchResult::Draw ? said.EntryFee
                                                              : 0;
            EXPECT_EQ(Coins(), coins - said.EntryFee + brought);
            server->WithAccount(profile->PlayFabId, [&](Account& account) {
                EXPECT_EQ(account.Balance(CurrencyCode::Coins), Coins()) << "in the server's books";
            });
        }
    TakeErrors();
}

TEST_F(BookedDuel, AClosedArenaGivesTheFeeBackAlsoWhenTheGameNoLongerKnowsIt) {
    const int coins = Coins();
    Start();
    server->Fail("EndGame", Fault::ErrorBefore, 3);
    End(MatchResult::Win);
    Settle();
    host.ChangeArena(*server, [](ArenaData& arena) { arena.IsEnabled = false; });
    LoadAgain();
    // He had won, but the closed arena pays no prize: the fee taken by Start comes back, and the
    // balance is that from before the duel.
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(Untold::Oldest().value().Brought.SoftCurrency, info->Arena->EntryFee());
    TakeErrors();
}

TEST_F(BookedDuel, AnArenaUnlocksOnceAndARestingBrickChestCountsNothing) {
    int rating = Resources::FindAsset<ArenaSet>("ArenaSet")->Items.at(1)->UnlockAtRating();
    Given([&](Account& account) {
        // One trophy short of the second arena: the first win crosses the line, and the second
        // starts above it and must not unlock it again.
        account.SetStatistic(PlayerStatisticName::Trophies, rating - 1);
        account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{0, server->Now() + 3'600'000});
    });
    std::vector<std::string> unlocked;
    DuelBooks::onArenaUnlocked.Add(&listener, [&](const std::string& id) { unlocked.push_back(id); });
    Play(MatchResult::Win);
    Play(MatchResult::Win);
    EXPECT_THAT(unlocked, ElementsAre("arena_2"));
    EXPECT_EQ(BrickChestProgress(), 0);
}

TEST_F(BookedDuel, OnlyABookedWinOfADuelOrAMissionIsAnAchievement) {
    auto service = std::make_shared<RecordingGamesService>();
    service->takes = false;  // so that none counts as reported in the tests after this one
    GamesService::instance = service;
    UIMissionCompletePopupDM mission;
    mission.LevelId = Missions().GetLevelIdByLevel(5);
    mission.Stars = 1;
    auto winMission = [&] {
        MissionBooks::KeepWin(mission);
        MissionBooks::ReportWin(mission, false, nullptr, {});
        Settle();
    };
    Given([](Account& account) {
        Campaign::Progress progress;
        // Levels 1 to 4 get their stars so that level 5 is open to him.
        for (int level = 1; level < 5; ++level) progress[Concat("Level", level)].StarAmount = 3;
        account.SetRecord(PlayerDataType::PVEProgressStatus, progress);
    });

    Play(MatchResult::Lose);
    winMission();  // no life has paid for it
    TakeErrors();
    EXPECT_THAT(service->reports, ElementsAre());

    Play(MatchResult::Win);
    // This pays with a life, without which the same win was refused above.
    MissionBooks::Start();
    winMission();
    EXPECT_THAT(service->reports,
                ElementsAre("BrickvolleyWins001", "BrickvolleyArena01", "BrickvolleyLevel05"));
}

TEST_F(BookedDuel, ARefusedRematchDoesNotPayThePrizeBeforeItAgain) {
    Play(MatchResult::Win);
    int coins = Coins();
    server->Replace("StartGame", R"({"Status": 2})");
    Play(MatchResult::Win);
    EXPECT_THAT(TakeErrors(), Contains("OnEndGameResponse status: 2"));
    // Neither fee nor prize is booked, though the info still came from a won duel.
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(info->TrophiesChange, 0);
}

TEST_F(BookedDuel, OnlyAWinIsReportedAgainAfterAPauseAndNeverOffline) {
    Start();
    // The server books the win at the first try, but its answers fail. The fourth try, after a
    // pause, is answered, and the win must still count once.
    server->Fail("EndGame", Fault::ErrorAfter, 3);
    End(MatchResult::Win);
    Wait(1.9);
    EXPECT_EQ(server->Count("EndGame"), 3);
    EXPECT_TRUE(answers.empty());
    Wait(1);
    EXPECT_EQ(profile->Statistics->TotalWins(), 1);

    Start();
    server->Fail("EndGame", Fault::ErrorBefore, 3);
    End(MatchResult::Lose);
    Settle();
    // The defeat isn't tried a fourth time; his loss is shown from the game's own figures.
    EXPECT_EQ(info->TrophiesChange, -info->Arena->TrophiesLost());
    OfflineManager::OfflineMode = true;
    End(MatchResult::Win);
    OfflineManager::OfflineMode = false;
    EXPECT_THAT(answers, ElementsAre(true, false, false));
}

TEST_F(BookedDuel, AnAnswerIsBookedAfterItsSceneHasGone) {
    Start();
    End(MatchResult::Win);
    books->object->DestroyNow();
    Settle();
    // The profile gets the win although the callback, which was handed to the destroyed books, is
    // not called.
    EXPECT_EQ(profile->Statistics->TotalWins(), 1);
    EXPECT_TRUE(answers.empty());
}

TEST_F(BookedDuel, InTheMenuHeReadsOneAfterTheOtherWhatHeHasNotSeenAndWhatItBrought) {
    server->Replace("ClaimOneTimeReward", R"({"Status": 0})");
    UserProfile::FacebookLinked = true;
    PlayFabLoginCalls::OnFBLinkSuccess();
    Settle();
    MissionBooks::Start();
    Settle();
    UIMissionCompletePopupDM mission;  // he closes the game before he claims its coins
    mission.LevelId = Missions().GetLevelIdByLevel(1);
    mission.Stars = 1;
    MissionBooks::KeepWin(mission);

    struct Case {
        const char* opponent;
        std::optional<MatchResult> result;  // none for a duel that never began
        bool isUndecided, isSeen;
    } cases[] = {{"Ann", MatchResult::Win, false, false},
                 {"Bob", MatchResult::Lose, false, true},
                 {"Cid", MatchResult::Lose, true, false},
                 {"Dan", {}, false, false},
                 {"Eve", MatchResult::Lose, false, false}};
    for (auto [opponent, result, isUndecided, isSeen] : cases) {
        info->RemotePlayer.Name = opponent;
        info->IsUndecided = isUndecided;
        Start();
        server->Fail("EndGame", Fault::ErrorBefore, 3);
        if (result) End(*result);
        Settle();
        if (isSeen) Untold::StrikeOut(info->ReportId);  // as the results do, here before the answer
        books->object->DestroyNow();
        // Clears what is left of the faults, so that they don't meet the next round or the sending
        // later.
        server->Mend();
    }
    Tap("Try again");
    WaitForMenu();
    // The empty first entry gives back() something to compare with, and a text that stays up is
    // taken once. The loop watches for 26 seconds, 260 times a tenth.
    std::vector<std::string> told = {""};
    for (int i = 0; i < 260; ++i, Wait(0.1))
        if (Sees("FloatingText/Plate/Text"))
            if (std::string text = TextOf("FloatingText/Plate/Text"); text != told.back())
                told.push_back(text);
    // Bob is missing because his result was seen, and Dan because his duel never began. The rest
    // come in the order in which they happened.
    EXPECT_THAT(
        told,
        ElementsAre("", "Thanks for connecting!<br>+25\u00a0<sprite=1>",
                    Concat("Mission 1 complete!<br>+", Missions().LevelReward(1, 1), "\u00a0<sprite=0>"),
                    testing::MatchesRegex("You won your duel against Ann!<br>"
                                          "\\+40\u00a0<sprite=0>, \\+20\u00a0<sprite=3>, .+\u00a0chest"),
                    "You lost your duel against Cid.<br>-4\u00a0<sprite=3>",
                    "You lost your duel against Eve.<br>-4\u00a0<sprite=3>"));
    EXPECT_EQ(profile->Data->GameQueue.size(), std::size(cases));
    TakeErrors();
}

// Whatever was lost on the way, he has what he had before: here, in the server's books, and once.
TEST_F(BookedDuel, OneThatNeverBeganCostsNeitherItsFeeNorItsBall) {
    struct Case {
        const char* name;
        std::function<void()> mishap = [] {};
        bool isKeptByOlderGame = false;
    } cases[] = {{"he leaves"},
                 {"the start's answer is lost", [&] { server->Fail("StartGame", Fault::ErrorAfter, 3); }},
                 {"the end's answer is lost", [&] { server->Fail("EndGame", Fault::ErrorAfter); }},
                 {"the game is updated before it has told the end", [] {}, true}};
    for (const auto& [name, mishap, isKeptByOlderGame] : cases) {
        SCOPED_TRACE(name);
        Given([](Account& account) {
            // Adds the difference to one, so the count is 1 whatever it was: 0 gets 1, 3 gets -2.
            account.AddItem("Ball_Marble", 1 - account.ItemCount("Ball_Marble"));
            account.SetStatistic(PlayerStatisticName::WinStreak, 3);
        });
        Item<BallItem>("Ball_Marble").Select();
        const int coins = Coins(), games = profile->Statistics->TotalGames();
        auto expectAll = [&] {
            EXPECT_EQ(Coins(), coins);
            EXPECT_EQ(profile->Statistics->TotalGames(), games);
            EXPECT_EQ(Item("Ball_Marble").Count(), 1);
            EXPECT_EQ(Inventory().GetCurrentlySelectedBall()->ItemId(), "Ball_Marble");
            EXPECT_EQ(profile->Statistics->WinStreak(), 3);
        };
        mishap();
        Start();
        books->object->DestroyNow();
        if (isKeptByOlderGame) {
            const std::string key =
                Concat("MatchReports_", BackendClient::ServerKey(), "_", profile->PlayFabId);
            // The arguments are JSON inside a JSON string, so the backslashes belong to the text
            // that is looked for. The assert guards the erase, which throws if find has found
            // nothing.
            std::string kept = Prefs::GetString(key), newer = R"(,\"WasNeverPlayed\":true)";
            ASSERT_THAT(kept, testing::HasSubstr(newer));
            Prefs::SetString(key, kept.erase(kept.find(newer), newer.size()));
        }
        // Sending again after the answer has come must change nothing.
        for (int times = 0; times < 3; ++times) MatchReports::SendKept(), Settle();
        expectAll();
        LoadAgain();
        // Once more from the server's account, which a load reads anew.
        expectAll();
        TakeErrors();
    }
}

TEST_F(BookedDuel, AnEndThatComesJustBeforeAReloadIsReadAfterIt) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"under a popup that leads to one",
         [&] {
             BackendClient::onConnectionLost("");  // as for a purchase without an answer
             server->Mend();
             // The end has to be in the books before the tap, so that the reload comes between its
             // arrival and its telling.
             WaitUntil([&] { return !profile->Data->GameQueue.empty(); }, "the duel's end", 15);
             Tap("Try again");
         }},
        {"after the server's restart", [&] {
             server->Mend();
             server->Delay("", 0.3);
             server->Restart();
         }}};
    for (const auto& [name, reload] : cases) {
        SCOPED_TRACE(name);
        WaitForMenu();
        info->RemotePlayer.Name = "Cid";
        LeaveWithoutAnswer();
        reload();
        WaitUntil(GameStateManager::IsReloading);
        WaitForMenu();
        WaitFor("You lost your duel against Cid.");
        // Both rounds expect the same text, so the first must have gone before the second begins.
        Wait(4);
    }
    TakeErrors();
}

TEST_F(BookedDuel, ADefeatWhoseAnswerComesAfterALaterWinLeavesThatInTheStreak) {
    Play(MatchResult::Win);
    // Three for the tries at once and one for the sending before the next duel, so the later win
    // is booked first.
    server->Fail("EndGame", Fault::ErrorAfter, 4);
    Play(MatchResult::Lose);
    Play(MatchResult::Win);
    EXPECT_EQ(profile->Statistics->WinStreak(), 2);
    Start();  // which first sends what has no answer
    // The defeat is put where it was played, between the two wins: 1, 0, 1. Booked as the latest
    // it would leave 0.
    EXPECT_EQ(profile->Statistics->WinStreak(), 1);
    server->WithAccount(profile->PlayFabId, [](Account& account) {
        EXPECT_EQ(account.Statistic(PlayerStatisticName::WinStreak), 1);
    });
}

// It says nothing of a duel that was never played, and has ended the row of wins in its own books.
TEST_F(BookedDuel, AnOlderServersDrawEndsTheRowOfWinsAsThere) {
    Play(MatchResult::Win);
    Start();
    // An answer without a word on whether the duel was played. The game then follows that server
    // and ends the row, unlike above, where a duel that never began leaves it.
    server->Replace("EndGame", R"({"GameLog":{"ArenaId":"arena_1","EndTimeEpoch":9999999999999}})");
    books->object->DestroyNow();
    for (int times = 0; times < 2; ++times) MatchReports::SendKept(), Settle();
    EXPECT_EQ(profile->Statistics->WinStreak(), 0);
}

TEST_F(BookedDuel, AWinWhoseAnswerComesAfterADuelThatNeverBeganCountsInTheRow) {
    Play(MatchResult::Lose);
    Start();
    server->Fail("EndGame", Fault::ErrorAfter, 5);  // also of the next start, and of the next end
    End(MatchResult::Win);
    Wait(0.5);
    books->object->DestroyNow();
    Start();
    books->object->DestroyNow();
    for (int times = 0; times < 4; ++times) MatchReports::SendKept(), Settle();
    EXPECT_EQ(profile->Data->GameQueue.size(), 3u);
    EXPECT_TRUE(profile->Data->GameQueue.back().WasNeverPlayed);
    // Defeat, win, and a duel that never began: the defeat ends the row, the win makes it 1, and
    // the last leaves it.
    EXPECT_EQ(profile->Statistics->WinStreak(), 1);
    server->WithAccount(profile->PlayFabId, [](Account& account) {
        EXPECT_EQ(account.Statistic(PlayerStatisticName::WinStreak), 1);
    });
    TakeErrors();
}

TEST_F(BookedDuel, AnEndThatComesInTheMenuCountsForTheQuestThere) {
    Given([&](Account& account) {
        account.SetRecord(PlayerDataType::DailyQuest,
                          DailyQuest{.Subquests = {{DailySubquestType::PlayXTimes, 0, 3}},
                                     .StartedAtEpoch = server->Now(),
                                     .Length = 20});
    });
    WaitForMenu();
    LeaveWithoutAnswer();
    WaitUntil([&] { return !profile->Data->GameQueue.empty(); }, "the duel's end", 15);
    Settle();
    EXPECT_EQ(profile->Data->DailyQuest->Subquests[0].Progress, 1);
}

TEST_F(BookedDuel, AKeptReportWaitsForItsOwnAccount) {
    const std::string logins = App::DataFolder() + "/logins", aside = logins + " aside",
                      own = profile->PlayFabId;
    Start();
    server->Fail("EndGame", Fault::ErrorBefore, 3);
    End(MatchResult::Win);
    Wait(1);
    // Without the stored logins the next load makes a new account. The kept report belongs to the
    // old one, so the count of calls stays at 3.
    std::filesystem::rename(logins, aside);
    LoadAgain();
    ASSERT_NE(profile->PlayFabId, own);
    EXPECT_EQ(server->Count("EndGame"), 3);

    // The new account has written logins of its own, and a rename onto a folder that isn't empty
    // fails.
    std::filesystem::remove_all(logins);
    std::filesystem::rename(aside, logins);
    LoadAgain();
    EXPECT_EQ(profile->PlayFabId, own);
    EXPECT_EQ(profile->Statistics->TotalWins(), 1);
    LoadAgain();
    // One more call than before, and the second load adds none: the answered report is no longer
    // kept.
    EXPECT_EQ(server->Count("EndGame"), 4);
}

TEST_F(BookedDuel, ALateReportIsSentUntilItIsAnsweredAndBookedOnce) {
    Start();
    const int coins = Coins();
    server->Fail("EndGame", Fault::ErrorBefore, 3);
    End(MatchResult::Win);
    // The first fault comes before the server has booked the win, the second after, so the last
    // try meets a win that is already booked and must not pay again.
    for (Fault fault : {Fault::ErrorBefore, Fault::ErrorAfter}) {
        Tap("Try again");
        server->Fail("EndGame", fault);
        WaitUntil([] { return !Sees("Try again"); });
        WaitFor("Try again", 20);
    }
    Tap("Try again");
    WaitForMenu();
    Settle();
    EXPECT_EQ(Coins(), coins + info->Arena->Prize());
    EXPECT_EQ(profile->Statistics->TotalWins(), 1);
    TakeErrors();
}

// He has given up on an absent player, first without a line himself.
TEST_F(BookedDuel, AReportThatComesTooEarlyShowsThatTheLineIsGood) {
    WaitForMenu();
    Start();
    info->IsUndecided = true;
    info->PlayerQuitReason = PlayerQuitReason::Surrendered;
    server->Fail("EndGame", Fault::LostBefore, 3);
    // A refusal is an answer too: the notice goes although nothing is booked.
    server->Refuse("EndGame", ErrorCode::ServerFailed);
    End(MatchResult::Lose);
    WaitFor("No connection", 40);
    WaitUntil([] { return !Sees("No connection"); }, "the line", 15);

    Start();
    End(MatchResult::Lose);
    Wait(1);
    EXPECT_FALSE(Sees("No connection"));
    EXPECT_THAT(answers, ElementsAre(false, false));
    EXPECT_TRUE(profile->Data->GameQueue.empty());
}

TEST_F(BookedDuel, ADamagedARefusedAndAFailingReportHoldNothingUp) {
    const std::string key = Concat("MatchReports_", BackendClient::ServerKey(), "_", profile->PlayFabId);
    Start();
    server->Fail("EndGame", Fault::ErrorBefore, 3);
    End(MatchResult::Lose);
    Settle();
    // Without its opening bracket, the true list can be put behind the made-up reports, which end
    // in commas.
    const std::string whole = Prefs::GetString(key).substr(1);
    auto report = [](std::string call, std::string arguments) {
        return Concat(R"({"MessageId":")", BackendClient::NewId(), R"(","Call":")", call,
                      R"(","Arguments":")", arguments, R"("},)");
    };
    // An unknown call, arguments that aren't JSON and a level that doesn't exist stand before the
    // true report, which must still get its turn.
    Prefs::SetString(key, Concat("[", report("GiveCoins", "{}"), report("EndGame", "{"),
                                 report("UpdatePVEProgress",
                                        R"({\"LevelId\":\"Nowhere\",\"Stars\":1,\"AdWatched\":false})"),
                                 whole));
    // This fault meets the true report, which stays kept and is booked on the next sending.
    server->Fail("EndGame", Fault::ScriptError);
    LoadAgain();
    EXPECT_THAT(TakeErrors(),
                ElementsAre("A kept report is damaged: GiveCoins {}", "A kept report is damaged: EndGame {",
                            "A late UpdatePVEProgress was refused: 1"));
    EXPECT_EQ(profile->Data->GameQueue.size(), 0u);

    SCOPED_TRACE("the one at which the server failed is booked in the menu");
    WaitForMenu();
    Settle();
    EXPECT_EQ(profile->Data->GameQueue.size(), 1u);
    // With the last report answered, the key itself is gone.
    EXPECT_FALSE(Prefs::Has(key));

    Prefs::SetString(key, "[{");
    LoadAgain();
    EXPECT_THAT(TakeErrors(), ElementsAre("The kept MatchReports are damaged: [{"));
}

TEST_F(BookedDuel, TheRealDuelIsPlayedAsThePlayerAndCostsItsFeeAndABall) {
    Given([](Account& account) { account.AddItem("Ball_Marble", 2); });
    Item<BallItem>("Ball_Marble").Select();
    int coins = Coins();
    GameplayControllerPVP* duel = nullptr;
    bool hasEnded = false;
    // The controller is made by the game itself, so the test gets hold of it through this event.
    GameplayController::onGameStarted.Add(
        &listener, [&](GameplayController* started) { duel = static_cast<GameplayControllerPVP*>(started); });
    GameplayController::onGameEnded.Add(&listener, [&](auto...) { hasEnded = true; });
    WaitForMenu();
    GameStateManager::GoToState(GameStateType::GamePVP);
    WaitUntil([&] { return duel; }, "the duel", 60);
    EXPECT_EQ(duel->PvpGameInfo()->LocalPlayer.Name, profile->DisplayName());
    EXPECT_EQ(Coins(), coins - duel->PvpGameInfo()->Arena->EntryFee());
    EXPECT_EQ(Item("Ball_Marble").Count(), 1);

    duel->Surrender();
    EXPECT_FALSE(hasEnded) << "the results wait for the answer";
    WaitUntil([&] { return hasEnded; });
    EXPECT_EQ(profile->Data->GameQueue.at(0).MatchResult, MatchResult::Lose);
}
}  // namespace
