// The screens of the shop, offers, passes and events, with the lobby's part in a purchase and a clock that the test moves.
#pragma once

#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/net/ShopCalls.h"
#include "game/userdata/client/UserState.h"
#include "tests/support/GrowthScreenFixture.h"

class ShopFixture : public GrowthScreenFixture {
protected:
    void SetUp() override {
        GrowthScreenFixture::SetUp();
        GlobalEvent::CallBuyProductEvent.Add(mScope, Network::GetFreeProduct);
    }

    // Lets time pass on both sides. The client asks for a new day by itself.
    void Pass(std::chrono::seconds time) {
        int64_t serverTime = 0;
        server.With([&](Realm& realm) {
            realm.operation.clockAhead += time.count();
            serverTime = realm.Now();
        });
        TimeManager::I().Correct(serverTime);
        for (int i = 0; i < 3; ++i) {
            Wait(0.6);
            Settle();
        }
    }
    void ClearStage(int stage) {
        Change([=](Caller& caller) { caller.user.userStageInfo.clear_stage_id = stage; });
    }
    // What each wave of the fight does to an open screen.
    void Wave() {
        UserState::MarkChanged();
        Steps(2);
    }

    Scope mScope;
};
