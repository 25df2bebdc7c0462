// A started game that speaks to the servers of the test.
#pragma once

#include <thread>

#include "engine/net/Http.h"
#include "game/net/NetworkMgr.h"
#include "tests/support/AppFixture.h"

class NetFixture : public AppFixture {
protected:
    // Starts the game with this address for all of its servers.
    void Start(const std::string& address) {
        NetworkMgr::firstConnectMasterServerURL = address;
        NetworkMgr::Instance().SetMasterURL("");
        NetworkMgr::Instance().SetServerURL(address);
        AppFixture::Start();
    }

    // Plays until every reply has come and been dealt with.
    void Settle() {
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (mEngine->http->Pending() && std::chrono::steady_clock::now() < end) {
            Steps(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(mEngine->http->Pending(), 0);
        Steps(3);
    }
};
