// A started game that speaks to the servers of the test.
#pragma once

#include "engine/net/Http.h"
#include "game/net/NetworkMgr.h"
#include "tests/support/AppFixture.h"

// Plays until no reply is under way and nothing asks for another one. No game time passes while a reply is awaited.
inline void SettleCalls(Engine& engine) {
    for (int quiet = 0; quiet < 4; ++quiet) {
        engine.RunStepped(1 / 60.);
        if (engine.http->Pending() && !engine.HasQuit()) quiet = -1;
    }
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
