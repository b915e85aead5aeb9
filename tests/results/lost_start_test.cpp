/*
 * Runs two games against one test server and cuts the line of the first while the fee of her duel
 * is being paid. Notes lead from the games to the test, and Tell leads back: her "pays" starts the
 * clock of the cut, and the word "cut" lets the second game end. She then wins another duel, and
 * the coins and trophies she notes are held against her account on the server.
 */
#include <gmock/gmock.h>
#include "match/player_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/duel_driver.h"
#include "testing/game_driver.h"
#include "testing/menu_driver.h"
#include "testing/test_server.h"
#include "testing/two_games.h"

namespace {
std::string Books(int coins, int trophies) { return Concat(coins, " coins, ", trophies, " trophies"); }

// Ada loses her line while her fee is being paid. She gives up, and wins her next duel, against the bot.
struct Ada : GameDriver, MenuDriver, DuelDriver {
    static void Play() {
        WaitUntil([] { return Duel() && Duel()->IsPaying(); }, "her fee", 30);
        TwoGames::Note("pays", "yes");
        WaitFor("Reconnect/Window/Content/Surrender", 20);
        Tap("Reconnect/Window/Content/Surrender");
        WaitForMenu();
        WaveAwayOffers();
        SearchDuel();

        WaitFor("Match/Player", 60);
        for (int hits = 0; hits < 3; ++hits) {  // the late answer comes in the middle of it
            Wait(4);
            // Two hits of 1 keep the duel going while the late answer may come in. The third, of
            // 1000, ends it some 12 s after the player came into view.
            Duel()->RemotePlayerController()->DealDamage(hits < 2 ? 1 : 1000, DamageSourceType::Other, true);
        }
        WaitFor("Results/Rematch", 90);
        for (const char* end : {"Victory", "Defeat", "Draw"})
            if (Sees(end)) TwoGames::Note("saw", end);
        Wait(4);
        Tap("QuitResults");
        WaitForMenu();
        Wait(1);
        const UserProfile& profile = *UserProfile::Current();
        TwoGames::Note("books", Books(profile.Inventory->SoftCurrency(), profile.Statistics->Trophies()));
    }
};

void Play(int seat) {
    GameDriver::Launch();
    GameDriver::WaitForMenu();
    TwoGames::Note("id", UserProfile::Current()->PlayFabId);
    // Taken before the first fee is paid, since the test subtracts it from the final balance.
    TwoGames::Note("coins", ToText(UserProfile::Current()->Inventory->SoftCurrency()));
    MenuDriver::SearchDuel();
    if (seat == 0) return Ada::Play();
    // The second game stays in the duel until the test has cut the line of the first.
    GameDriver::WaitUntil([] { return !TwoGames::Told("cut").empty(); }, "Ada's loss", 30);
}

TEST(ALineThatDiesAtTheFee, LeavesTheNextDuelAlone) {
    constexpr auto Closed = TwoGames::Closed, Silent = TwoGames::Silent;
    struct Case {
        double later;    // seconds after she has sent her fee, of which each way takes 0.3
        double seconds;  // after 30 the game has given up her first start, and told her so
        TwoGames::Manner manner;
    } cases[] = {{0, 6, Closed},  {0, 21, Closed},   {0.4, 14, Closed}, {0.4, 22, Closed}, {0.4, 24, Closed},
                 {0, 27, Silent}, {0.4, 29, Silent}, {0, 33, Closed},   {0.4, 43, Closed}};
    for (const Case& each : cases) {
        SCOPED_TRACE(Concat("cut ", each.later, " s after the fee, for ", each.seconds, " s, ",
                            each.manner == Closed ? "closed" : "silent"));
        TwoGames games(Play);
        games.SetDelay(0, 0.3);
        games.RunUntil([&] { return !games.NoteOf(0, "pays").empty(); });
        // The fee arrives after 0.3 s and its answer is due after 0.6. A cut at 0 thus comes while
        // the fee is on its way, one at 0.4 while the answer is.
        games.RunFor(each.later);
        games.Cut(0, each.seconds, each.manner);
        games.Tell("cut", "yes");
        EXPECT_NO_THROW(games.RunToEnd(200));
        EXPECT_EQ(games.NoteOf(0, "saw"), "Victory");
        games.Server().WithAccount(games.NoteOf(0, "id"), [&](Account& account) {
            const int coins = account.Balance(CurrencyCode::Coins),
                      trophies = account.Statistic(PlayerStatisticName::Trophies);
            // If she began with 100 coins, she must end with 120, so one win is booked and the
            // lost start has cost nothing. Trophies are compared as they stand, without a figure
            // from the beginning.
            EXPECT_EQ(Books(coins - std::stoi(games.NoteOf(0, "coins")), trophies), "20 coins, 20 trophies");
            EXPECT_EQ(games.NoteOf(0, "books"), Books(coins, trophies));
        });
    }
}
}  // namespace
