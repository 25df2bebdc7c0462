// The popups on the way into the game.
#include "game/boot/LoginSceneManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/ConstTables.h"
#include "tests/core/UiFixture.h"

using testing::ElementsAre;

namespace {

class LobbyPopupTest : public UiFixture {
protected:
    // Puts the element under a single Canvas object and registers that as the built-in scene
    // "Test", which is then loaded on top of what Start() set up. ServerInfoSlot.xml is added
    // empty, because the list names it as its row and these tests read the list's Data, not the
    // rows.
    void Show(const std::string& element) {
        builtin["Test.scene"] = "<Scene><Object with=\"Canvas\">" + element + "</Object></Scene>";
        AddContent("00_BuildScenes/RES/Bundle/Login/", "ServerInfoSlot.xml", "");
        Start();
        World::I().LoadScene("Test", LoadMode::Additive);
        Steps(2);
    }
};

TEST_F(LobbyPopupTest, ServersAreOfferedByRegionTheRecommendedFirst) {
    Show(R"(<SelectServer anchor="stretch">
              <ServerInfoList id="scroller" row="ServerInfoSlot" anchor="stretch"/>
            </SelectServer>)");
    // The list entry of a region holds how many servers follow: 2 for kr (3 and 9) and 1 for
    // global (100). Server 7 is named in neither region.
    TableMgr::Put<tc_const>({{"server_list_global", 0, 1},
                             {"server_global", 0, 100},
                             {"server_list_kr", 0, 2},
                             {"server_kr", 0, 3},
                             {"server_kr", 1, 9}});
    Records<ServerInfo> servers;
    for (int uid : {3, 9, 7, 100}) {
        auto state = uid == 3 || uid == 7 ? eServerState::recommend : eServerState::none;
        servers.push_back(std::make_shared<ServerInfo>(ServerInfo{uid, state, "", std::to_string(uid)}));
    }
    auto* panel = World::I().Find<SelectServer>();
    auto offered = [&] {
        EXPECT_TRUE(panel->SetSelectServer(servers));
        auto* list = World::I().Find<ServerInfoList>();
        std::vector<int> uids;
        for (int i = 0; i < list->Count(); ++i) uids.push_back((*list->Data)[i]->UID);
        return uids;
    };
    LocalizeHelper::SetLocale(eLocale::Korean);
    // 3 and 7 are recommended and so come before 9. Server 7 is offered although no region names
    // it, and leads although 3 stands before it in the input.
    EXPECT_THAT(offered(), ElementsAre(7, 3, 9));
    LocalizeHelper::SetLocale(eLocale::English);
    // 3 is recommended too, but it belongs to kr, so another language doesn't see it.
    EXPECT_THAT(offered(), ElementsAre(7, 100));

    int chosen = 0;
    LoginSceneManager::OnConnectServerEvent.Add(panel, [&](const ServerInfo& server) { chosen = server.UID; });
    // Nothing has been picked yet, so connecting takes the first server on offer.
    panel->OnClickConnect();
    EXPECT_EQ(chosen, 7);
    ServerInfoSlot::onClickEvent(servers[3]);
    panel->OnClickConnect();
    EXPECT_EQ(chosen, 100);
    // Server 3 alone leaves nothing to offer in English, which the panel reports by returning
    // false.
    EXPECT_FALSE(panel->SetSelectServer({servers[0]}));
}

TEST_F(LobbyPopupTest, TheDeletionOfAnAccountCountsDown) {
    Show(R"(<CancelDeleteAccountPopup>
              <Text id="txt_start_date"/><Text id="txt_end_date"/>
            </CancelDeleteAccountPopup>)");
    LocalizeHelper::SetLocale(eLocale::Korean);
    auto* popup = World::I().Find<CancelDeleteAccountPopup>();
    auto texts = popup->Host().GetAllBelow<Text>();
    DateTime server(2024, 3, 5, 22, 30);
    // From 22:30 on the 5th to the start of the 8th it is 1 h 30 min to midnight and two whole
    // days more.
    popup->SetCancelDeleteAccountPopup({2024, 3, 1}, {2024, 3, 8}, server.Since1970().count() / 1000, {});
    EXPECT_EQ(texts[0]->text, "회원 탈퇴 신청 일자 : 2024.03.01");
    EXPECT_THAT(texts[1]->text, testing::HasSubstr("D-2 days 01 hour 30 min"));
    auto& clock = mEngine->world.clock;
    // 90 minutes later exactly two days would be left. The frame that follows takes a little more
    // time, so the text already shows 1 day, 23 hours and 59 minutes.
    clock.SetDate(clock.Date() + std::chrono::minutes(90));
    Steps(1);
    EXPECT_THAT(texts[1]->text, testing::HasSubstr("D-1 days 23 hour 59 min"));
}

}  // namespace
