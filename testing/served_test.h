#pragma once
#include "testing/test_server.h"
#include "tests/engine/engine_test.h"

// A fixture whose game has a server: class ChestTest : public Served<EngineTest>. An answer takes two or
// three frames.
template <class Fixture = EngineTest>
class Served : public Fixture {
protected:
    std::optional<TestServer> server;

    void SetUp() override {
        Fixture::SetUp();
        server.emplace();
        server->ServeGame();
    }
    void TearDown() override {
        Fixture::TearDown();
        server.reset();
    }
};
