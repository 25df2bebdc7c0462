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
