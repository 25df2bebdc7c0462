// What every call of the server can rely on, and the files behind it.
#include <gmock/gmock.h>

#include "engine/device/Log.h"
#include "game/userdata/records/AccountCalls.h"
#include "server/Calls.h"
#include "server/LocalServer.h"
#include "tests/support/GameServer.h"

namespace {

struct RenameReq : DefaultReq {
    static constexpr auto path = "test/Rename";
    std::string nick;
    int result = 0;  // how the call ends once the name has changed; 1 throws
    RECORD(RenameReq, nick, result)
};

DefaultRes Rename(Caller& caller, const RenameReq& request) {
    caller.user.nick = request.nick;
    caller.user.resourceInfos.at(0)->SetValue(5);
    if (request.result == 1) throw std::runtime_error("the call broke");
    return {eResult(request.result)};
}

const Calls calls{Rename};

class CallTest : public testing::Test {
protected:
    CallTest() {
        server.Ask<CreateIDRes>(CreateIDReq{"mina"});
        session = server.Ask<LoginRes<UserInfo>>(LoginReq{{eAppBuildType::DEV_AOS}, "mina"}).user->session_id;
    }

    // The name and the first amount that the player has.
    std::string State() {
        std::string state;
        server.WithAccount("mina", [&](Account& account) {
            state = account.user->nick + " " + account.user->resourceInfos.at(0)->GetValue().ToString();
        });
        return state;
    }

    GameServer server;
    std::string session;
};

TEST_F(CallTest, OnlyASuccessLeavesATrace) {
    std::string before = State();
    LogCapture log;
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨", 1}).result, eResult::unknown_error);
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨", -2001}).result, eResult::not_enough_resource);
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{"another"}, "밤톨"}).result, eResult::expired_session_id);
    EXPECT_EQ(State(), before);
    EXPECT_FALSE(log.Has(LogLevel::Info, session));

    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::success);
    server.Stop();
    server.Start();
    EXPECT_EQ(State(), "밤톨 5");
}

TEST_F(CallTest, WhatTheDiskDoesNotTakeIsNoSuccess) {
    std::string before = State();
    // Nothing can be written where a folder stands in the way.
    std::filesystem::create_directory(server.Folder() / "accounts" / "100001.json.new");
    LogCapture log;
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::unknown_error);
    EXPECT_EQ(State(), before);
}

TEST_F(CallTest, AFileCutOffWhileItWasWrittenHarmsNobody) {
    server.Ask<CreateIDRes>(CreateIDReq{"jun"});
    server.Stop();
    TempFolder::Write(server.Folder() / "accounts" / "100001.json.new", R"({"id":"mi)");
    TempFolder::Write(server.Folder() / "accounts" / "100002.json", R"({"id":"ju)");
    LogCapture log;
    server.Start();
    EXPECT_TRUE(log.Has(LogLevel::Error, "100002.json is damaged"));
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::success);
    // The damaged account waits for its rescue: nobody gets its number.
    EXPECT_EQ(server.Ask<CreateIDRes>(CreateIDReq{"sol"}).result, eResult::success);
    server.WithAccount("sol", [](Account& account) { EXPECT_EQ(account.Uid(), 100003); });
}

TEST(LocalServerTest, ServesTheBuiltContentAndNothingElse) {
    TempFolder folder;
    std::filesystem::create_directory(folder / "content");
    TempFolder::Write(folder / "content/BundleInfo.json", "[]");
    TempFolder::Write(folder / "secret", "-");
    LocalServer server(folder / "data", folder / "content");
    auto get = [&](const std::string& path) { return server.Answer({.method = "GET", .path = path}); };

    EXPECT_EQ(get("/AssetBundles_Shipping_A/Android/BundleInfo.json").body, "[]");
    for (std::string path :
         {"", "/", "/BundleInfo.json", "/AssetBundles_Dev/Android/none.bundle", "/AssetBundles_Dev/Android/..",
          "/AssetBundles_Dev/Android/../../secret", "/AssetBundles_Dev/../secret", "/AssetBundles_Dev/Android/"}) {
        EXPECT_EQ(get(path).status, 404) << path;
    }
}

}  // namespace
