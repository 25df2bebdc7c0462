/*
 * Plays the clan's dungeon and raid from the button in their tab through the fight and back to the
 * tab. OpenAsMaster prepares client and server and has to come first in each test. The raid tests
 * disturb the entry, by a closed screen or a lost reply, and then check on the server that exactly
 * one score was recorded.
 */
#include "game/core/app/AppManager.h"
#include "game/records/calls/ClanCalls.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"
#include "server/Caller.h"
#include "server/social/Clans.h"
#include "tests/support/ModeFixture.h"

namespace {

// The clan's fights, from their tabs and back to them.
class ClanFights : public ModeFixture {
protected:
    void OpenAsMaster(eLimitContentsType tab) {
        // The quest step that opens the clans is set in both copies of the user, the client's and
        // the server's, so that neither side turns the player away.
        auto openClans = [](auto& user) { HeldOrNew<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID)->step = 182; };
        openClans(*UserDataManager::I().userInfo);
        OnServer([&](Caller& caller) {
            openClans(caller.user);
            Clans::Found(caller, {.clan_icon = 1, .clan_name = "Owls", .clan_state = eClanState::open});
        });
        ContentsManager::MoveContents(tab, 0);
        ASSERT_TRUE(Until("btn_enter"));
        Wait(0.5);
    }
};

}  // namespace

TEST_F(ClanFights, AClearedDungeonLevelLeadsBackToTheNext) {
    OpenAsMaster(eLimitContentsType::clan_dungeon);
    ASSERT_TRUE(Tap("btn_enter"));
    ASSERT_TRUE(Fights(eContentType::ClanDungeonStage));
    EXPECT_FALSE(IsShown("MyClanPopup"));
    // Keeps the fight from being lost, as the test is about the way back.
    Protect();
    ASSERT_TRUE(SlayUntilOver());
    ASSERT_TRUE(ComesBack());
    ASSERT_TRUE(Shows("ClanDungeonPopup"));
    EXPECT_THAT(TextOf("ClanDungeonPopup/text_cur_stage"), testing::HasSubstr("2"));
}

TEST_F(ClanFights, APaidRaidIsFoughtThoughItsScreenClosedBeforeTheReply) {
    OpenAsMaster(eLimitContentsType::clan_raid);
    // Calls the handler directly and opens another screen with no frame in between, so the raid
    // screen is gone before the reply can be handled.
    Hand::Shown("ClanRaidPopup").at(0)->Call("OnClickEnter");
    AppManager::I().OpenUICloseOtherUI("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
    ASSERT_TRUE(Fights(eContentType::ClanRaidBigBossStage));
    EXPECT_FALSE(IsShown("InventoryPopup"));
    ASSERT_TRUE(Shows("ResultContentPopup", 200));
    ASSERT_TRUE(ComesBack());
    ASSERT_TRUE(Shows("ClanRaidPopup"));
    // One of the three entries is used up, which leaves two.
    EXPECT_THAT(TextOf("ClanRaidPopup/txt_remain_count"), testing::EndsWith("2"));
    OnServer([](Caller& caller) { EXPECT_EQ(caller.user.userClanRaidInfo.scoreInfos.size(), 1u); });
}

TEST_F(ClanFights, APaidRaidIsFoughtThoughItsReplyWasLost) {
    OpenAsMaster(eLimitContentsType::clan_raid);
    // The server's reply to the entry gets lost, yet the fight must start and the entry must not
    // be counted twice.
    Silence(EnterClanRaidReq::path);
    ASSERT_TRUE(Tap("btn_enter"));
    ASSERT_TRUE(Fights(eContentType::ClanRaidBigBossStage));
    ASSERT_TRUE(Shows("ResultContentPopup", 200));
    OnServer([](Caller& caller) { EXPECT_EQ(caller.user.userClanRaidInfo.scoreInfos.size(), 1u); });
}
