/*
 * Drives the user data manager through repeated sign-ins and repeated block lists. SetUserInfo
 * drops the old stats, has makePlayerAttribute compute new ones and then raises the event, so a
 * screen that listens finds both in place. The manager and its maker are shared by the whole
 * program, so the fixture restores the maker after each test.
 */
#include "game/core/app/GlobalEvent.h"
#include "game/userdata/client/UserDataManager.h"

namespace {

struct UserDataManagerTest : testing::Test {
    World world;
    Scope scope;
    UserDataManager& data = UserDataManager::I();
    decltype(UserDataManager::makePlayerAttribute) realStats = UserDataManager::makePlayerAttribute;
    ~UserDataManagerTest() override { UserDataManager::makePlayerAttribute = realStats; }
};

TEST_F(UserDataManagerTest, EverySignInComputesTheStatsAnewAndTellsTheScreens) {
    std::string said;
    UserDataManager::makePlayerAttribute = [&](const Shared<UserInfoClient>& user) {
        said += "make " + user->nick + ", ";
        // This is only the user's address under another type, so the deleter must not delete it;
        // it just notes when the manager lets go.
        auto* stats = reinterpret_cast<PlayerAttributeController*>(user.get());
        return Shared<PlayerAttributeController>(stats, [&](auto) { said += "drop, "; });
    };
    GlobalEvent::UserInfoAssignedEvent.Add(scope, [&] { said += "show " + data.userInfo->nick + ", "; });

    auto user = std::make_shared<UserInfoClient>();
    user->nick = "밤톨";
    data.SetUserInfo(user);
    data.SetUserInfo(user);
    EXPECT_EQ(said, "make 밤톨, show 밤톨, drop, make 밤톨, show 밤톨, ");
    // The deleter writes into `said`, so it has to run before that local ends.
    data.playerAttribute = nullptr;
}

TEST_F(UserDataManagerTest, TheLastWordAboutABlockedPlayerCounts) {
    EXPECT_FALSE(data.IsChatBlockUser(5));
    data.SetChatBlockList({std::make_shared<ChatBlockInfo>(4, "a"), std::make_shared<ChatBlockInfo>(5, "b")});
    // A new list replaces the old one, so 4 is gone. Of two records for 5 the later one stays.
    data.SetChatBlockList({std::make_shared<ChatBlockInfo>(5, "b"), std::make_shared<ChatBlockInfo>(5, "c")});
    EXPECT_FALSE(data.IsChatBlockUser(4));
    EXPECT_TRUE(data.IsChatBlockUser(5));
    EXPECT_EQ(data.chatBlockList[5]->nick, "c");
}

}  // namespace
