/*
 * Plays the daily quest through its observable against the test server: finishing subquests,
 * claiming prizes, exchanging a subquest and getting the next quest. Progress is written to the
 * server's account behind the client's back, so a test usually calls Finish and then Show to see
 * it. Claims and rerolls are requests, and their results are checked after Settle or a short wait.
 */
#include "profile/quest/daily_quest_observable.h"
#include "tests/profile/profile_test.h"

namespace {
class QuestInTheGame : public ProfileTest {
protected:
    Ref<DailyQuestObservable> quest;

    // The old object is destroyed before a new one is made, so only one observable from here acts
    // on the quest at a time.
    void Show() {
        if (quest) quest->object->DestroyNow();
        quest = Object::Create("Quest")->Add<DailyQuestObservable>();
        Settle();
    }
    // As duels do: on the server alone.
    void Finish(size_t subquests) {
        // Starts from the client's copy and writes the whole record back, so the client should be
        // settled first, or newer server state would be overwritten. The count must not exceed the
        // quest's subquests.
        DailyQuest stored = *profile->Data->DailyQuest;
        for (size_t i = 0; i < subquests; ++i) stored.Subquests[i].Progress = stored.Subquests[i].Target;
        server->WithAccount(profile->PlayFabId,
                            [&](Account& account) { account.SetRecord(PlayerDataType::DailyQuest, stored); });
    }
};

TEST_F(QuestInTheGame, ItsPrizesUnlockInOrderAndArePaid) {
    Show();
    ASSERT_EQ(quest->Subquests.Count(), 3);
    EXPECT_FALSE(quest->IsClaimAvailable());
    Finish(2);
    Show();
    EXPECT_TRUE(quest->GetValue("IsClaimAvailable").As<bool>());
    EXPECT_FALSE(quest->Subquests[0]->CanReroll());
    EXPECT_FALSE(quest->Prizes[1]->NotAvailable());
    EXPECT_TRUE(quest->Prizes[2]->NotAvailable());
    EXPECT_TRUE(quest->Prizes[2]->Icon());

    // Coins and bucks are added up, so the check holds whichever currency a prize pays. The
    // amounts are read before claiming.
    int expected = Coins() + Bucks() + quest->Prizes[0]->Amount() + quest->Prizes[1]->Amount();
    quest->Command("ClaimReward");
    // Sent before the first answer is in; each command must claim its own prize, and both must be
    // paid although the observable is gone.
    quest->Command("ClaimReward");
    quest->object->DestroyNow();  // he has gone on to a duel
    Settle();
    EXPECT_EQ(Coins() + Bucks(), expected);
    EXPECT_TRUE(profile->Data->DailyQuest->Prizes[1].Collected);
}

TEST_F(QuestInTheGame, OneSubquestCanBeExchanged) {
    Show();
    std::string name = quest->Subquests[1]->Name();
    quest->Subquests[1]->DoReroll();
    EXPECT_TRUE(quest->Subquests[1]->InRequest());
    Settle();
    EXPECT_NE(quest->Subquests[1]->Name(), name);
    // The one exchange is used up for the whole quest, so the other subquests lose it too.
    EXPECT_FALSE(quest->Subquests[1]->InRequest() || quest->Subquests[0]->CanReroll());
}

TEST_F(QuestInTheGame, AnAnswerThatIsRepeatedBringsNoOldStateBack) {
    Show();
    for (const char* first : {"ClaimDailyQuestReward", "RerollDailySubquest"}) {
        SCOPED_TRACE(first);
        Finish(1);
        Show();
        const std::string name = quest->Subquests[1]->Name();
        // The first request meets the fault, and the other kind is sent after the lines are cut.
        // Both effects must remain in either order: an old answer must not undo the prize or the
        // new subquest.
        server->Fail(first, Fault::LostAfter);
        const bool claimsFirst = first[0] == 'C';
        claimsFirst ? quest->ClaimReward() : quest->Subquests[1]->DoReroll();
        Frames(3);
        server->CutLinesUnnoticed();
        Wait(1);
        claimsFirst ? quest->Subquests[1]->DoReroll() : quest->ClaimReward();
        Settle();
        EXPECT_TRUE(profile->Data->DailyQuest->Prizes[0].Collected);
        EXPECT_FALSE(quest->IsClaimAvailable());
        EXPECT_NE(quest->Subquests[1]->Name(), name);
        // Moves past the quest's end, so the second round starts with a new quest that has its own
        // exchange and prizes.
        Pass(TimeSpan::Hours(25));
        Wait(0.5);  // for the next quest
    }
}

TEST_F(QuestInTheGame, AnEndedOneIsReplacedOnceItsPrizesAreClaimed) {
    Show();
    Finish(1);
    Pass(TimeSpan::Hours(25));
    Wait(0.5);
    // No Show follows Finish here, yet the claim becomes available. The ended quest stays until
    // its prize is claimed, and only then does the third request bring a new one.
    EXPECT_TRUE(quest->QuestEnded() && quest->IsClaimAvailable());
    EXPECT_EQ(server->Count("GetNewDailyQuest"), 2);
    quest->ClaimReward();
    Wait(0.5);
    EXPECT_FALSE(quest->QuestEnded());
    EXPECT_EQ(server->Count("GetNewDailyQuest"), 3);
}

TEST_F(QuestInTheGame, ARefusedOneIsAskedForAgainOnlyAfterAReload) {
    // Only one answer is replaced. If the second Show asked again it would get a real quest, so
    // still waiting proves that it did not ask.
    server->Replace("GetNewDailyQuest", R"({"Status": 2})", 1);
    Show();
    Show();
    EXPECT_TRUE(quest->WaitingForNewQuest());
    LoadAgain();
    Show();
    EXPECT_FALSE(quest->WaitingForNewQuest());
}
}  // namespace
