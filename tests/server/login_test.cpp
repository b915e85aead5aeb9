/*
 * Checks which secrets lead to an account, for how long, and what the server gives away about
 * them. A TestServer carries the accounts and a clock that the tests move with Skip, while Restart
 * and CutLines end the connections of its players. A TestPlayer logs in when it is made, unless
 * told not to, and keeps its ticket for later calls; Call expects an answer and ErrorOf a refusal.
 * Sessions are counted from the end of a connection, so the order of Skip, Restart and CutLines
 * decides what each test proves.
 */
#include "base/date_conversions.h"
#include "base/file.h"
#include "protocol/wire/secret.h"
#include "server/backend/sessions.h"
#include "testing/temporary_folder.h"
#include "tests/server/server_test.h"

using testing::MatchesRegex;

// The flag beside the device says whether an unknown one gets a new account. With false it is only
// looked up, and a text that is not in the form of a secret is refused even with true.
TEST(Login, ADeviceGetsOneAccountAndHearsOfItsLoginBefore) {
    TestServer server;
    TestPlayer client(server, TestPlayer::WithoutLogin{});
    std::string device = NewSecret();
    EXPECT_EQ(client.ErrorOf(direct::LoginWithDeviceId{device, false}), ErrorCode::AccountNotFound);
    EXPECT_EQ(client.ErrorOf(direct::LoginWithDeviceId{"1234", true}), ErrorCode::InvalidArguments);

    LoginResult first = client.Call(direct::LoginWithDeviceId{device, true});
    EXPECT_THAT(first.PlayFabId, MatchesRegex("[0-9A-F]{16}"));
    EXPECT_FALSE(first.LastLoginTime);

    server.Skip(3 * day);
    server.Restart();
    // The flag is false, so this login succeeds only if the account itself has outlasted the
    // restart.
    LoginResult second = client.Call(direct::LoginWithDeviceId{device, false});
    EXPECT_EQ(second.PlayFabId, first.PlayFabId);
    EXPECT_NE(second.SessionTicket, first.SessionTicket);
    ASSERT_TRUE(second.LastLoginTime);
    // Timestamps are in milliseconds and day is in seconds, hence the division. The result may be
    // off by two minutes.
    EXPECT_NEAR(double(server.Now() - ToTimestamp(*second.LastLoginTime)) / 1000, 3 * day, 120);
    EXPECT_NE(TestPlayer(server).id, first.PlayFabId);
}

TEST(Sessions, OutliveRestartsAndEndADayAfterTheirLastConnection) {
    TestServer server;
    TestPlayer player(server);
    server.Skip(5 * day);  // connected all the while
    EXPECT_EQ(player.ErrorOf(direct::GetTime{}), std::nullopt);

    server.Restart();
    // Just less than a day without a connection leaves the session alive, and the call after it
    // connects again. Just more than a day after the next cut ends it.
    server.Skip(0.99 * day);
    EXPECT_EQ(InfoOf(player).PlayFabId, player.id);

    server.CutLines();
    server.Skip(1.01 * day);
    EXPECT_EQ(player.ErrorOf(direct::GetTime{}), ErrorCode::NoSession);
}

TEST(Sessions, TheirLastDayBeginsWhenTheConnectionCloses) {
    for (bool restarts : {false, true}) {
        TestServer server;
        TestPlayer player(server);
        server.Skip(300);  // too short for the server to have noted that he is still there
        restarts ? server.Restart() : server.CutLines();
        // Counted from the login, 300 s and a day less 60 s make a day and 240 s, and the session
        // would be over. It is alive only if the day is counted from the close, be that a restart
        // or a cut line.
        server.Skip(day - 60);
        EXPECT_EQ(player.ErrorOf(direct::GetTime{}), std::nullopt) << restarts;
    }
}

TEST(Sessions, AnAccountKeepsItsNewestEight) {
    TestServer server;
    std::vector<TestPlayer> logins;
    std::string device = NewSecret();
    // One device means one account, so the ninth login pushes out the first, at index 0, and the
    // other eight tickets stay good.
    for (int i = 0; i < 9; ++i) logins.emplace_back(server, device);
    for (size_t i = 0; i < logins.size(); ++i)
        EXPECT_EQ(logins[i].ErrorOf(direct::GetTime{}),
                  i == 0 ? std::optional(ErrorCode::NoSession) : std::nullopt);
}

TEST(Sessions, NothingButTheTicketResumesOne) {
    TestServer server;
    TestPlayer owner(server), thief(server, TestPlayer::WithoutLogin{});
    std::string roomToken = owner.Call(direct::GetRoomToken{}).Token;
    for (const std::string& guess :
         {owner.id, roomToken, owner.deviceId, HashOfSecret(owner.ticket), std::string()}) {
        EXPECT_EQ(thief.ErrorOf(direct::ShowTicket{guess}), ErrorCode::NoSession);
        // Asked after each refused guess, to show that the refusal has not left the connection
        // with a session after all.
        EXPECT_EQ(thief.ErrorOf(direct::GetCombinedInfo{}), ErrorCode::NoSession);
    }
}

TEST(Sessions, ARoomTokenNamesItsAccountForAsLongAsItsSessionLasts) {
    TestServer server;
    TestPlayer other(server), player(server);
    std::string token = player.Call(direct::GetRoomToken{}).Token;
    auto ownerOf = [&](const std::string& shown) {
        std::string id;
        // The id is read within the transaction, since the account is reached through its books.
        // It stays empty when no session has this token.
        server.Transact([&](ServerTransaction& books) {
            if (auto session = Sessions::FindByRoomToken(books.db, shown, books.now))
                id = Account(books, session->account).Id();
        });
        return id;
    };
    // A second token does not replace the first. The lookup below is done twice because it must
    // not use the token up.
    player.Call(direct::GetRoomToken{});
    server.Restart();
    EXPECT_EQ(ownerOf(token), player.id);
    EXPECT_EQ(ownerOf(token), player.id);
    EXPECT_EQ(ownerOf(player.ticket), "");
    server.Skip(1.01 * day);
    EXPECT_EQ(ownerOf(token), "");
}

TEST(Links, APersonAndAnAccountHaveOnlyEachOther) {
    TestServer server;
    TestPlayer ada(server), bob(server), phone(server, TestPlayer::WithoutLogin{});
    std::string token = server.NewSocialToken(), another = server.NewSocialToken();
    // A genuine token without an account and a token that nobody issued are told apart by their
    // errors.
    EXPECT_EQ(phone.ErrorOf(direct::LoginWithSocialToken{token}), ErrorCode::AccountNotFound);
    EXPECT_EQ(phone.ErrorOf(direct::LoginWithSocialToken{NewSecret()}), ErrorCode::InvalidSocialToken);
    EXPECT_EQ(ada.ErrorOf(direct::LinkSocialToken{NewSecret()}), ErrorCode::InvalidSocialToken);

    ada.Call(direct::LinkSocialToken{token});
    ada.Call(direct::LinkSocialToken{token});  // the first answer was lost
    EXPECT_EQ(ada.ErrorOf(direct::LinkSocialToken{another}), ErrorCode::AccountHasPerson);
    EXPECT_EQ(bob.ErrorOf(direct::LinkSocialToken{token}), ErrorCode::PersonHasAccount);
    EXPECT_FALSE(InfoOf(bob).Linked.SocialNetwork);
    EXPECT_EQ(phone.Call(direct::LoginWithSocialToken{token}).PlayFabId, ada.id);
}

TEST(Links, TheDeviceGoesOnlyWhenAPersonCanStillLogIn) {
    TestServer server;
    TestPlayer player(server);
    std::string gamesId(64, 'a');
    player.Call(direct::LinkGamesService{gamesId});
    // The id has the form of a device's secret, or the error would be InvalidArguments; still it
    // opens no account as a device.
    EXPECT_EQ(player.ErrorOf(direct::LoginWithDeviceId{gamesId, false}), ErrorCode::AccountNotFound);
    // The link to the games service does not count as a way to log in, so the device has to stay
    // until a person is linked.
    EXPECT_EQ(player.ErrorOf(direct::UnlinkDevice{}), ErrorCode::InvalidArguments);
    EXPECT_EQ(ToJson(InfoOf(player).Linked), R"({"Device":true,"SocialNetwork":false,"GamesService":true})");

    player.Call(direct::LinkSocialToken{server.NewSocialToken()});
    player.Call(direct::UnlinkDevice{});
    EXPECT_EQ(ToJson(InfoOf(player).Linked), R"({"Device":false,"SocialNetwork":true,"GamesService":true})");
    // A player made with an unlinked device gets a new account, as with an unknown one.
    EXPECT_NE(TestPlayer(server, player.deviceId).id, player.id);
}

TEST(Secrets, NeverReachTheDisk) {
    TemporaryFolder folder;
    TestServer server({.dataFolder = folder.path});
    TestPlayer player(server);
    std::string social = server.NewSocialToken(), room = player.Call(direct::GetRoomToken{}).Token;
    player.Call(direct::LinkSocialToken{social});

    std::string disk;
    for (const auto& file : std::filesystem::directory_iterator(folder.path)) disk += ReadFile(file.path());
    // The id must be found, for this shows that the account did reach these files and that the
    // search works. Without it the absence of the secrets would prove nothing.
    EXPECT_NE(disk.find(player.id), disk.npos);
    for (const std::string& secret : {player.deviceId, player.ticket, social, room})
        EXPECT_EQ(disk.find(secret), disk.npos);
}
