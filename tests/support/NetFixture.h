// A started game that speaks to the servers of the test.
#pragma once

#include <thread>

#include "engine/net/Http.h"
#include "game/net/NetworkMgr.h"
#include "tests/support/AppFixture.h"

// Plays until no reply is under way and nothing asks for another one.
inline void SettleCalls(Engine& engine) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (int quiet = 0; quiet < 4 && std::chrono::steady_clock::now() < end; ++quiet) {
        engine.Step(1 / 60.);
        if (!engine.http->Pending()) continue;
        quiet = -1;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(engine.http->Pending(), 0);
}

class NetFixture : public AppFixture {
protected:
    // Starts the game with this address for all of its servers.
    void Start(const std::string& address) {
        NetworkMgr::firstConnectMasterServerURL = address;
        NetworkMgr::Instance().SetMasterURL("");
        NetworkMgr::Instance().SetServerURL(address);
        AppFixture::Start();
    }

    void Settle() { SettleCalls(*mEngine); }
};
