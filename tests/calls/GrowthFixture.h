// For the calls by which things grow. Prices come from the rows, so that these tests outlive a new balance.
#pragma once

#include <gmock/gmock.h>

#include "game/core/app/GlobalEvent.h"
#include "game/net/NetLinks.h"
#include "game/records/UserInfoClient.h"
#include "tests/support/SignedInFixture.h"

class GrowthFixture : public SignedInFixture {
protected:
    void SetUp() override {
        SignedInFixture::SetUp();
        GlobalEvent::SendAlarm.Add(mScope, [this](eAlarmType type, int tid) { alarms.emplace_back(type, tid); });
        NetLinks::ShowRewardResultPopup.Add(mScope,
                                            [this](Shared<RewardResult>, eAdRewardType, int) { ++rewardsShown; });
    }

    // The call succeeds and leaves the client's player equal to the server's.
    template <class Res>
    Res Ok(Network::Sent<Res> call) {
        SCOPED_TRACE(ClassOf<Res>().name);
        EXPECT_EQ(Do(call).Result(), eResult::success);
        EXPECT_EQ(Differences(), "");
        return *call;
    }
    // The call is refused and leaves nothing behind on the server.
    template <class Res>
    void Refused(Network::Sent<Res> call, eResult result) {
        SCOPED_TRACE(ClassOf<Res>().name);
        EXPECT_EQ(Do(call).Result(), result);
        EXPECT_EQ(Differences(), "");
    }
    // What `send` asks for is refused with one less than the price, and takes all of it.
    auto Costs(eSubTypeResource type, const BigInteger& price, auto send) {
        Set(type, price - 1);
        EXPECT_FALSE(Do(send()));
        Set(type, price);
        auto reply = Ok(send());
        EXPECT_EQ(Have(type), 0);
        return reply;
    }

    void Set(eSubTypeResource type, const BigInteger& amount) {
        Change([&](Caller& caller) { caller.SetResource(type, amount); });
    }
    // Changes the player's record with this key, which is made if there is none.
    template <class Record>
    void Edit(auto key, auto change) {
        Change([&](Caller& caller) { change(*HeldOrNew<Record>(caller.user, key)); });
    }
    // The client's record; throws when there is none.
    template <class Record>
    Record Mine(auto... key) {
        return *Require(FindHeld<Record>(User(), key...), eResult::invalid_data);
    }

    Scope mScope;
    std::vector<std::pair<eAlarmType, int>> alarms;
    int rewardsShown = 0;
};
