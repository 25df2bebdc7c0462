#include "engine/ui/InputField.h"
#include "engine/ui/ListAdapter.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/ClanCalls.h"
#include "game/tables/ConstTables.h"
#include "game/ui/social/clan/ClanHeader.h"
#include "game/userdata/queries/ClanExtension.h"

// A clan in a list. A tap opens its details.
class ClanInfoSlot : public Component {
    COMPONENT(ClanInfoSlot, clanMark, txt_name, txt_member, txt_join)
    ACTIONS(ClanInfoSlot, OnClickInfo, OnClickCancelJoin)

public:
    void SetInfo(const Shared<ClanSimpleInfo>& clan) {
        clan_uid = clan->clan_uid;
        Host().name = fmt::format("clan_{}", clan_uid);
        clanMark->SetInfo(clan->clan_icon, clan->clan_frame);
        txt_name->text = fmt::format("Lv.{} {}", clan->clan_level, clan->clan_name);
        txt_member->text = ClanMemberCountText(clan->member_count, clan->clan_level);
        txt_join->text = ClanExtension::GetClanStateStr(clan->clan_state);
    }

    void OnClickInfo() {
        if (clan_uid > 0) Network::ShowClan(clan_uid);
    }
    void OnClickCancelJoin() {
        if (clan_uid > 0) Network::SendClanRequestJoinCancel(clan_uid);
    }

private:
    Ref<ClanMarkSlot> clanMark;
    Ref<Text> txt_name, txt_member, txt_join;
    int64_t clan_uid = 0;
};
LIST_ADAPTER(ClanInfoListAdapter, Shared<ClanSimpleInfo>, ClanInfoSlot);

// Searches for clans, and lists the player's open requests to join one.
class ClanJoinPopup : public Component {
    COMPONENT(ClanJoinPopup, scrollView, scrollViewJoin, input_search, txt_join, obj_no_clan, obj_no_request)
    ACTIONS(ClanJoinPopup, OnClickSearch, OnSubmitSearch, OnClickRefresh, OnClickRecommendClanJoin)

public:
    void OnClickSearch() { OnSubmitSearch(input_search->text); }
    void OnSubmitSearch(const std::string& name) {
        mSearch.End();
        mSearch.Run(LoadClans(name));
    }
    void OnClickRefresh() {
        input_search->SetText("");
        OnClickSearch();
        RefreshJoinClanList();
    }
    void OnClickRecommendClanJoin() { Network::SendRecommendClanJoin(); }

private:
    void OnShow() override;
    void OnHide() override {
        mSearch.End();
        mRequests.End();
    }
    void RefreshJoinClanList() {
        mRequests.End();
        mRequests.Run(LoadRequests());
    }
    Task<> LoadClans(std::string name);
    Task<> LoadRequests();
    void ShowRequests(const Records<ClanSimpleInfo>& clans);

    Ref<ClanInfoListAdapter> scrollView, scrollViewJoin;
    Ref<InputField> input_search;
    Ref<Text> txt_join;
    Ref<Object> obj_no_clan, obj_no_request;
    // Whether the last reply contained any requests. It is kept while another tab is shown, since a clan may accept the
    // player meanwhile.
    bool mHadRequests = false;
    // The task that loads each list. Loading again ends the task before, so that a late reply isn't shown.
    Scope mSearch, mRequests;
};

void ClanJoinPopup::OnShow() {
    GlobalEvent::RefreshJoinClanList.Add(shown, [this] { RefreshJoinClanList(); });
    scrollView->SetItems({});
    obj_no_clan->SetActive(false);
    ShowRequests({});
    OnClickRefresh();
}

Task<> ClanJoinPopup::LoadClans(std::string name) {
    auto res = co_await Network::SendClanList(name);
    if (!res) co_return;
    scrollView->SetItems(res->clan_infos);
    scrollView->ScrollToItem(0);
    obj_no_clan->SetActive(res->clan_infos.empty());
}

Task<> ClanJoinPopup::LoadRequests() {
    auto res = co_await Network::SendGetClanRequestJoinList();
    if (!res) co_return;
    bool wasWaiting = std::exchange(mHadRequests, !res->clan_infos.empty());
    ShowRequests(res->clan_infos);
    // All requests are also gone if a clan has accepted the player.
    if (wasWaiting && !mHadRequests) Network::SendGetMyClanInfo();
}

void ClanJoinPopup::ShowRequests(const Records<ClanSimpleInfo>& clans) {
    scrollViewJoin->SetItems(clans);
    obj_no_request->SetActive(clans.empty());
    txt_join->text = LocalizeHelper::Format("가입 신청 목록 {0} / {1}", int(clans.size()),
                                            tc_const::Value("clan_join_request_max_count"));
}
