// The real program, over real sockets.
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <sys/stat.h>
#include <thread>
#include "backend/line/server_route.h"
#include "base/file.h"
#include "base/folder_lock.h"
#include "protocol/functions/social.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "protocol/wire/server_address.h"
#include "protocol/wire/server_folder.h"
#include "server/wire/certificate.h"
#include "server/wire/origin.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"
#include "tests/server/server_test.h"

using namespace std::chrono_literals;

namespace {
// Asks without a login, so the answer depends on the connection alone and no account is made. A
// new client is used each time, so no earlier connection can answer for it.
bool IsServed(const std::string& address) {
    TestPlayer client(ServerRoute::To(address), TestPlayer::WithoutLogin{});
    return client.Try(direct::GetRemoteConfig{}).result.has_value();
}

// A certificate for changing, which is signed anew and written back in the end.
struct OpenedCertificate {
    // Only a reference, so the Certificate has to outlive this object.
    const Certificate& files;
    EVP_PKEY* key = nullptr;
    X509* x509 = nullptr;

    explicit OpenedCertificate(const Certificate& files) : files(files) {
        FILE* file = std::fopen(files.keyFile.c_str(), "r");
        key = PEM_read_PrivateKey(file, nullptr, nullptr, nullptr);
        // freopen closes the key's file and opens the certificate's on the same stream, so one
        // fclose is enough for both.
        file = std::freopen(files.file.c_str(), "r", file);
        x509 = PEM_read_X509(file, nullptr, nullptr, nullptr);
        std::fclose(file);
    }
    ~OpenedCertificate() {
        X509_free(x509);
        EVP_PKEY_free(key);
    }
    // The null context will do for values that do not refer to an issuer or a subject, like the
    // two used here. X509_add_ext puts a copy at the end, so the extension is freed here.
    void Add(int kind, const std::string& value) {
        X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str());
        X509_add_ext(x509, extension, -1);
        X509_EXTENSION_free(extension);
    }
    // Comes after all changes, because the signature covers the whole content. The file is
    // overwritten, while the key's file stays as it was and still fits the certificate.
    void Sign(EVP_PKEY* with) {
        X509_sign(x509, with, EVP_sha256());
        FILE* file = std::fopen(files.file.c_str(), "w");
        PEM_write_X509(file, x509);
        std::fclose(file);
    }
};

// Makes one certificate an authority, and lets it vouch for the other as that host's.
void Vouch(const Certificate& authority, const Certificate& certificate, const std::string& host) {
    OpenedCertificate voucher(authority), vouched(certificate);
    voucher.Add(NID_basic_constraints, "critical,CA:TRUE");
    voucher.Sign(voucher.key);
    vouched.Add(NID_subject_alt_name, "DNS:" + host);
    // Nothing here sets the issuer, so the chain relies on both certificates having been made with
    // the same name. With a subject of its own the second no longer names itself as its issuer,
    // and OpenSSL looks for the authority instead.
    X509_NAME_add_entry_by_txt(X509_get_subject_name(vouched.x509), "OU", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("Another"), -1, -1, 0);
    vouched.Sign(voucher.key);
}

bool Starts(const std::string& folder) {
    try {
        // Port 0 lets the system choose a free one. The process is a temporary that is gone before
        // the function returns, so the next start finds the folder free.
        return !ServerProcess(folder, {"--listen", "127.0.0.1:0"}).Address().empty();
    } catch (const std::runtime_error&) {
        return false;
    }
}
}  // namespace

TEST(ServerProgram, KeepsWhatItHasAnsweredThroughAKill) {
    TemporaryFolder temporary;
    std::string folder = temporary.path + "/" + std::string(120, 'x');  // too long for a socket's path
    std::optional<ServerProcess> server(folder);
    TestPlayer player(server->LocalRoute());
    player.Call(direct::UpdateDisplayName{"Felisko"});
    // SIGKILL leaves the program no chance to save anything, so the name must have been stored
    // when the call was answered.
    server->Stop(SIGKILL);
    EXPECT_FALSE(player.Try(direct::GetTime{}).result);

    server.emplace(folder);
    // The player still uses the first process's route. It leads to the new process because the
    // folder is the same, and his session goes on.
    EXPECT_EQ(InfoOf(player).DisplayName, "Felisko");
    for (const auto& file : std::filesystem::recursive_directory_iterator(temporary.path))
        EXPECT_EQ(int(file.status().permissions()) & 077, 0) << file;
    EXPECT_EQ(server->Stop(SIGHUP), 0);  // its terminal was closed
    // SQLite removes this file when its last connection is closed in good order, so its absence
    // shows an orderly end.
    EXPECT_FALSE(std::filesystem::exists(folder + "/accounts.db-wal"));
}

TEST(ServerProgram, StartsWithAllOfItsFilesAndDestroysNone) {
    TemporaryFolder folder;
    // The first start in an empty folder creates the three files, which every later start has to
    // find.
    ASSERT_TRUE(Starts(folder.path));
    const std::string certificate = ReadFile(folder.path + "/certificate.pem"),
                      key = ReadFile(folder.path + "/key.pem");
    for (const char* name : {"accounts.db", "certificate.pem", "key.pem"}) {
        std::string file = folder.path + "/" + name, elsewhere = file + ".elsewhere";
        std::filesystem::rename(file, elsewhere);
        // A new file in place of the absent one would lock the players out or change the server's
        // fingerprint, so the program must refuse and name the file.
        EXPECT_FALSE(Starts(folder.path)) << name;
        EXPECT_THAT(ReadFile(folder.path + "/server.log"), testing::HasSubstr(Concat(name, " is missing")));
        WriteFile(file, "");  // as a full disk leaves a copy
        EXPECT_FALSE(Starts(folder.path)) << "an empty " << name;
        // Renaming replaces the empty file with the original, so the next round again lacks only
        // one file.
        std::filesystem::rename(elsewhere, file);
    }
    EXPECT_TRUE(Starts(folder.path));

    // As a first start leaves them that is killed between the two.
    std::filesystem::rename(folder.path + "/certificate.pem", folder.path + "/certificate.pem.first");
    // The key is in its place and the certificate still has its first name. This is told apart
    // from a certificate that is simply gone, which the loop above has shown to be refused, and
    // the start is completed.
    EXPECT_TRUE(Starts(folder.path));
    // Equal contents show that the pair was taken over and not made anew, which would change the
    // fingerprint.
    EXPECT_EQ(ReadFile(folder.path + "/certificate.pem") + ReadFile(folder.path + "/key.pem"),
              certificate + key);
}

TEST(ServerProgram, AnAddressHasItsShareAndThisMachineNoLimit) {
    TemporaryFolder folder;
    ServerProcess server(folder.path, {"--listen", "127.0.0.1:0", "--players-per-address", "2"});
    auto network = ServerRoute::To(server.Address());
    TestPlayer ada(network), bob(network), eve(network, TestPlayer::WithoutLogin{});
    // ada and bob have used up the address's two new accounts, so eve gets none although she asks
    // for one. Logging in to an account that exists still works.
    EXPECT_EQ(eve.ErrorOf(direct::LoginWithDeviceId{NewSecret(), true}), ErrorCode::AccountNotFound);
    EXPECT_EQ(eve.Call(direct::LoginWithDeviceId{ada.deviceId}).PlayFabId, ada.id);
    // New persons have the same share of two: the rounds 0 and 1 succeed and round 2 fails.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ada.Try(direct::CreatePerson{"Ada"}).result.has_value(), i < 2);

    std::vector<std::unique_ptr<Line>> lines;
    while (lines.size() < 12) lines.push_back(network->Open(wire::backendService));
    // With the lines of ada, bob and eve, the nine that open make twelve for this address, and the
    // remaining three are closed.
    EXPECT_TRUE(Eventually([&] {
        return std::ranges::count(lines, Line::State::Closed, &Line::GetState) == 3 &&
               std::ranges::count(lines, Line::State::Open, &Line::GetState) == 9;
    }));
    TestPlayer host(server.LocalRoute());
    for (int call = 0; call < 10; ++call) EXPECT_EQ(InfoOf(ada).PlayFabId, ada.id);
    // Dropping the lines gives the share back. The server notices this a little later, hence the
    // repeated tries.
    lines.clear();
    EXPECT_TRUE(Eventually([&] { return IsServed(server.Address()); }));

    std::string log = ReadFile(folder.path + "/server.log");
    for (const std::string& line :
         {"New account " + ada.id + " from 127.0.0.1", std::string("No new account for"),
          std::string("No new person for"), std::string("Refused a line from 127.0.0.1")})
        EXPECT_THAT(log, testing::HasSubstr(line));
}

TEST(ServerProgram, TwoGamesAtOnceStartOneServerWhichEndsAfterBoth) {
    TemporaryFolder folder;
    auto first = ServerRoute::ToLocal(folder.path, 0.1), second = ServerRoute::ToLocal(folder.path, 0.1);
    // Making a route starts nothing; the server comes only with StartServer.
    EXPECT_TRUE(first->IsDown());
    first->StartServer();
    second->StartServer();
    EXPECT_FALSE(first->IsDown());
    ASSERT_TRUE(Eventually([&] { return ServerFolder(folder.path).HasListener(); }));
    {
        // The braces end both players, so that no connection is left when the first game goes. The
        // same device finds the same account by either route, so both have reached one server.
        TestPlayer one(first);
        EXPECT_EQ(TestPlayer(second, one.deviceId).id, one.id);
    }

    first.reset();
    std::this_thread::sleep_for(400ms);  // without a connection, but one game still runs
    EXPECT_FALSE(second->IsDown());
    EXPECT_NO_THROW(TestPlayer{second});

    second.reset();
    // The lock can be taken only when the server has let go of the folder, which is its end.
    EXPECT_TRUE(Eventually([&] { return FolderLock(folder.path).IsHeld(); }));
    std::string log = ReadFile(folder.path + "/server.log");
    // The first and the last "Serving" are at the same place, so only one of the two starts came
    // to serve.
    EXPECT_EQ(log.find("Serving"), log.rfind("Serving")) << log;
}

TEST(ServerProgram, AGameHearsWhereItsOwnServerTellsWhyItCannotStart) {
    TemporaryFolder folder;
    const std::string accounts = folder.path + "/accounts.db";
    WriteFile(accounts, "damaged");
    auto route = ServerRoute::ToLocal(folder.path, 0.1);
    route->StartServer();
    ASSERT_TRUE(Eventually([&] { return route->FailureLog() == folder.path + "/server.log"; }));
    // The end of this message is SQLite's own text for a file that does not have its format.
    EXPECT_THAT(ReadFile(route->FailureLog()), testing::HasSubstr(accounts + ": file is not a database"));

    // Without accounts.db a folder with a certificate would be refused. That this start succeeds
    // shows that the failed one has left none behind.
    std::filesystem::remove(accounts);
    route->StartServer();
    EXPECT_TRUE(Eventually([&] { return ServerFolder(folder.path).HasListener(); }));
    // A start that succeeds clears the failure of the one before.
    EXPECT_EQ(route->FailureLog(), "");
}

TEST(ServerProgram, WhatWasSentLeavesAlsoWhenTheLineIsDroppedAtOnce) {
    TemporaryFolder folder;
    ServerProcess server(folder.path);
    TestPlayer player(server.LocalRoute());
    {
        // The line is destroyed at the brace without waiting for an answer. Both messages must
        // still arrive, and in order, since the change of name needs the session that the ticket
        // opens.
        auto line = server.LocalRoute()->Open(wire::backendService);
        line->Send(
            wire::WriteRequest("t", direct::ShowTicket::name, ToJson(direct::ShowTicket{player.ticket})));
        line->Send(
            wire::WriteRequest("n", direct::UpdateDisplayName::name, R"({"DisplayName":"Last word"})"));
    }
    EXPECT_TRUE(Eventually([&] { return InfoOf(player).DisplayName == "Last word"; }));
}

TEST(Tls, TheFingerprintDecidesAndOutlastsARestart) {
    TemporaryFolder folder;
    std::optional<ServerProcess> server(std::in_place, folder.path,
                                        std::vector<std::string>{"--listen", "127.0.0.1:0"});
    ServerAddress address = ServerAddress::Parse(server->Address());
    TestPlayer remote(ServerRoute::To(address.Text()));
    // The same device gives the same account over the network and over the local route, so both
    // lead to one server.
    EXPECT_EQ(TestPlayer(server->LocalRoute(), remote.deviceId).id, remote.id);
    EXPECT_EQ(remote.Call(direct::GetAddress{}).Address, "127.0.0.1");

    ServerAddress wrong = address;
    // Changes the last of the 64 digits into a different one whatever it was: a 0 becomes 1 and
    // anything else becomes 0.
    wrong.fingerprint[63] = wrong.fingerprint[63] == '0' ? '1' : '0';
    EXPECT_FALSE(IsServed(wrong.Text()));
    auto line = ServerRoute::To(wrong.Text())->Open(wire::backendService);
    EXPECT_TRUE(Eventually([&] { return line->IsWrongServer(); }));
    EXPECT_FALSE(IsServed(ServerAddress{address.host, address.port}.Text()));  // nobody vouches for it

    // emplace ends the old process before it starts the new one in the same folder. The port may
    // change, but the certificate is kept and with it the fingerprint.
    server.emplace(folder.path, std::vector<std::string>{"--listen", "127.0.0.1:0"});
    EXPECT_EQ(ServerAddress::Parse(server->Address()).fingerprint, address.fingerprint);
    EXPECT_TRUE(IsServed(server->Address()));
}

TEST(Tls, WithoutAFingerprintChainAndHostNameMustHold) {
    TemporaryFolder folder, authoritys, own;
    Certificate authority = Certificate::OwnIn(authoritys.path), certificate = Certificate::OwnIn(own.path);
    Vouch(authority, certificate, "localhost");
    ServerProcess server(folder.path, {"--listen", "127.0.0.1:0", "--certificate", certificate.file, "--key",
                                       certificate.keyFile});
    uint16_t port = ServerAddress::Parse(server.Address()).port;
    EXPECT_EQ(server.Address(), Concat("127.0.0.1:", port));  // a renewed certificate has another fingerprint

    // Has to be asked before the variable is set: the name fits, but the authority is still
    // unknown.
    EXPECT_FALSE(IsServed(Concat("localhost:", port)));
    // OpenSSL takes its default authorities from the file that this variable names. It is unset in
    // the end, so that later tests in this process do not accept this authority.
    setenv("SSL_CERT_FILE", authority.file.c_str(), 1);
    EXPECT_TRUE(IsServed(Concat("localhost:", port)));
    // The chain holds now, but the certificate names only localhost.
    EXPECT_FALSE(IsServed(Concat("127.0.0.1:", port)));
    unsetenv("SSL_CERT_FILE");
}

// Half an IPv6 address is its first four groups: 2001:db8:1:2::1 and 2001:db8:1:2:3:4:5:6 share
// them, while 2001:db8:1:3::1 differs in the fourth. An IPv4 address written as IPv6 counts as the
// IPv4 one.
TEST(Addresses, AHouseholdIsAnIpV4AddressOrHalfAnIpV6One) {
    std::pair<const char*, const char*> cases[] = {{"10.0.0.7", "10.0.0.7"},
                                                   {"::ffff:10.0.0.7", "10.0.0.7"},
                                                   {"2001:db8:1:2:3:4:5:6", "2001:db8:1:2::/64"},
                                                   {"2001:db8:1:2::1", "2001:db8:1:2::/64"},
                                                   {"2001:db8:1:3::1", "2001:db8:1:3::/64"}};
    for (auto [address, household] : cases) EXPECT_EQ(Origin::Of(address).household, household) << address;
}

TEST(Addresses, AServerIsKnownByItsFingerprintOrElseByHostAndPort) {
    auto key = [](const std::string& address) { return ServerRoute::To(address)->Key(); };
    std::string one(64, 'a'), other(64, 'b');
    // With a fingerprint neither host nor port matters, nor whether its letters are capitals.
    EXPECT_EQ(key("here:1/" + one), key("[::1]:2/" + std::string(64, 'A')));
    EXPECT_NE(key("here:1/" + one), key("here:1/" + other));
    EXPECT_NE(key("here:1/" + one), key("here:1"));
    EXPECT_NE(key("here:1"), key("here:2"));
    EXPECT_THAT(key("[::1]:1"), testing::MatchesRegex("[0-9a-f]+"));

    // Ports run from 1 to 65535 without anything behind them, a slash needs a whole fingerprint
    // after it, and an IPv6 host needs its brackets, as "::1:1" would not show where the port
    // begins.
    for (const char* wrong : {"here", ":1", "here:", "here:0", "here:65536", "here:1x", "here:1/",
                              "here:1/abc", "::1:1", "[]:1", "a b:1"})
        EXPECT_THROW(ServerRoute::To(wrong), std::invalid_argument) << wrong;
}
