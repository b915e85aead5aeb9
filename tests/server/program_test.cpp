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
#include "protocol/wire/server_address.h"
#include "protocol/wire/server_folder.h"
#include "server/wire/certificate.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"
#include "tests/server/server_test.h"

using namespace std::chrono_literals;

namespace {
bool IsServed(const std::string& address) {
    TestPlayer client(ServerRoute::To(address), TestPlayer::WithoutLogin{});
    return client.Try(direct::GetRemoteConfig{}).result.has_value();
}

// Gives a certificate that has signed itself the name of a host.
void NameHost(const Certificate& certificate, const std::string& host) {
    FILE* file = std::fopen(certificate.keyFile.c_str(), "r");
    EVP_PKEY* key = PEM_read_PrivateKey(file, nullptr, nullptr, nullptr);
    file = std::freopen(certificate.file.c_str(), "r", file);
    X509* x509 = PEM_read_X509(file, nullptr, nullptr, nullptr);
    X509_EXTENSION* name =
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + host).c_str());
    X509_add_ext(x509, name, -1);
    X509_sign(x509, key, EVP_sha256());
    file = std::freopen(certificate.file.c_str(), "w", file);
    PEM_write_X509(file, x509);
    std::fclose(file);
    X509_EXTENSION_free(name);
    X509_free(x509);
    EVP_PKEY_free(key);
}
}  // namespace

TEST(ServerProgram, KeepsWhatItHasAnsweredThroughAKill) {
    TemporaryFolder temporary;
    std::string folder = temporary.path + "/" + std::string(120, 'x');  // too long for a socket's path
    std::optional<ServerProcess> server(folder);
    TestPlayer player(server->LocalRoute());
    player.Call(direct::UpdateDisplayName{"Felisko"});
    server->Stop(SIGKILL);
    EXPECT_FALSE(player.Try(direct::GetTime{}).result);

    server.emplace(folder);
    EXPECT_EQ(InfoOf(player).DisplayName, "Felisko");
    for (const auto& file : std::filesystem::recursive_directory_iterator(temporary.path))
        EXPECT_EQ(int(file.status().permissions()) & 077, 0) << file;
    EXPECT_EQ(server->Stop(), 0);
}

TEST(ServerProgram, TwoGamesAtOnceStartOneServerWhichEndsAfterBoth) {
    TemporaryFolder folder;
    auto first = ServerRoute::ToLocal(folder.path, 0.1), second = ServerRoute::ToLocal(folder.path, 0.1);
    EXPECT_TRUE(first->IsDown());
    first->StartServer();
    second->StartServer();
    EXPECT_FALSE(first->IsDown());
    ASSERT_TRUE(Eventually([&] { return ServerFolder(folder.path).HasListener(); }));
    {
        TestPlayer one(first);
        EXPECT_EQ(TestPlayer(second, one.deviceId).id, one.id);
    }

    first.reset();
    std::this_thread::sleep_for(400ms);  // without a connection, but one game still runs
    EXPECT_FALSE(second->IsDown());
    EXPECT_NO_THROW(TestPlayer{second});

    second.reset();
    EXPECT_TRUE(Eventually([&] { return FolderLock(folder.path).IsHeld(); }));
    std::string log = ReadFile(folder.path + "/server.log");
    EXPECT_EQ(log.find("Serving"), log.rfind("Serving")) << log;
}

TEST(ServerProgram, WhatWasSentLeavesAlsoWhenTheLineIsDroppedAtOnce) {
    TemporaryFolder folder;
    ServerProcess server(folder.path);
    TestPlayer player(server.LocalRoute());
    {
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
    EXPECT_EQ(TestPlayer(server->LocalRoute(), remote.deviceId).id, remote.id);
    EXPECT_EQ(remote.Call(direct::GetAddress{}).Address, "127.0.0.1");

    ServerAddress wrong = address;
    wrong.fingerprint[63] = wrong.fingerprint[63] == '0' ? '1' : '0';
    EXPECT_FALSE(IsServed(wrong.Text()));
    auto line = ServerRoute::To(wrong.Text())->Open(wire::backendService);
    EXPECT_TRUE(Eventually([&] { return line->IsWrongServer(); }));
    EXPECT_FALSE(IsServed(ServerAddress{address.host, address.port}.Text()));  // nobody vouches for it

    server.emplace(folder.path, std::vector<std::string>{"--listen", "127.0.0.1:0"});
    EXPECT_EQ(ServerAddress::Parse(server->Address()).fingerprint, address.fingerprint);
    EXPECT_TRUE(IsServed(server->Address()));
}

TEST(Tls, WithoutAFingerprintChainAndHostNameMustHold) {
    TemporaryFolder folder, authority;
    Certificate certificate = Certificate::OwnIn(authority.path);
    NameHost(certificate, "localhost");
    ServerProcess server(folder.path, {"--listen", "127.0.0.1:0", "--certificate", certificate.file, "--key",
                                       certificate.keyFile});
    uint16_t port = ServerAddress::Parse(server.Address()).port;

    EXPECT_FALSE(IsServed(Concat("localhost:", port)));
    setenv("SSL_CERT_FILE", certificate.file.c_str(), 1);
    EXPECT_TRUE(IsServed(Concat("localhost:", port)));
    EXPECT_FALSE(IsServed(Concat("127.0.0.1:", port)));
    unsetenv("SSL_CERT_FILE");
}

TEST(Addresses, AServerIsKnownByItsFingerprintOrElseByHostAndPort) {
    auto key = [](const std::string& address) { return ServerRoute::To(address)->Key(); };
    std::string one(64, 'a'), other(64, 'b');
    EXPECT_EQ(key("here:1/" + one), key("[::1]:2/" + std::string(64, 'A')));
    EXPECT_NE(key("here:1/" + one), key("here:1/" + other));
    EXPECT_NE(key("here:1/" + one), key("here:1"));
    EXPECT_NE(key("here:1"), key("here:2"));
    EXPECT_THAT(key("[::1]:1"), testing::MatchesRegex("[0-9a-f]+"));

    for (const char* wrong : {"here", ":1", "here:", "here:0", "here:65536", "here:1x", "here:1/",
                              "here:1/abc", "::1:1", "[]:1", "a b:1"})
        EXPECT_THROW(ServerRoute::To(wrong), std::invalid_argument) << wrong;
}
