/*
 * Opens the popup for a clan's reply and fills the header, the member list and the join button
 * from it. The handler registered at the end is the way in, so callers needn't know this class.
 */
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/ui/social/clan/ClanHeader.h"
#include "game/ui/social/clan/ClanMemberSlot.h"
#include "game/userdata/client/UserDataManager.h"

// Details of any clan and its members. Players without a clan can request to join it.
class ClanInfoPopup : public UIBase {
    COMPONENT(ClanInfoPopup, header, scrollView, obj_join)
    ACTIONS(ClanInfoPopup, OnClickJoin)

public:
    void SetInfo(const GetClanInfoRes& res) {
        clan_uid = res.clan_info->clan_uid;
        header->SetInfo(res);
        scrollView->SetItems(res.clanMemberInfos);
        scrollView->ScrollToItem(0);
        obj_join->SetActive(UserDataManager::I().MyClanUid <= 0);
    }

    void OnClickJoin() {
        // One callback serves both outcomes, so the popup closes even if the request fails.
        Callback<> close(shown, [this] { CloseUI(); });
        Network::SendClanRequestJoin(clan_uid).Then(close).Else(close);
    }

private:
    Ref<ClanHeader> header;
    Ref<ClanMemberListAdapter> scrollView;
    Ref<Object> obj_join;
    int64_t clan_uid = 0;
};

static void ShowClanInfo(const GetClanInfoRes& res) {
    constexpr const char* path = "01_Contents/UI/Clan/RES/Bundle/ClanInfoPopup";
    if (auto* popup = AppManager::I().OpenUI<ClanInfoPopup>(path, false, UIRootLayer::Top)) popup->SetInfo(res);
}

// Registers the handler during static initialization. The variable exists only to run that call
// and is never read, hence the attribute.
[[maybe_unused]] static const bool joined = NetLinks::ShowClanInfo.Answer(ShowClanInfo);
