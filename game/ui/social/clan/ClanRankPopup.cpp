#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/tables/ClanTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/social/clan/ClanBoards.h"
#include "game/ui/social/ranking/RankRewardViewer.h"
#include "game/userdata/client/UserDataManager.h"

// The rankings of all clans, used by both clan screens. Members also see the ranking within their clan, and can switch
// weekly rankings to last week.
class ClanRankPopup : public Component {
    COMPONENT(ClanRankPopup, boards, tab_member_rank, obj_week, obj_prev, obj_next, txt_week)
    ACTIONS(ClanRankPopup, OnChangeCategory, OnClickWeek)

public:
    void OnChangeCategory(int index) {
        category = Category(index);
        OnClickWeek(false);
    }
    void OnClickWeek(bool prev);

private:
    enum class Category { totalExp, weekExp, members, raid };

    Ref<ClanBoards> boards;
    Ref<Object> tab_member_rank, obj_week, obj_prev, obj_next;
    Ref<Text> txt_week;
    Category category{};
};

void ClanRankPopup::OnClickWeek(bool prev) {
    using enum eClanRankType;
    int64_t own = UserDataManager::I().MyClanUid;
    tab_member_rank->SetActive(own > 0);
    obj_week->SetActive(own > 0 && category != Category::totalExp);
    obj_prev->SetActive(!prev);
    obj_next->SetActive(prev);
    txt_week->text = prev ? "지난주 순위" : "이번주 순위";
    switch (category) {
        case Category::totalExp:
            return boards->AskForClans(clan_exp, false);
        case Category::weekExp:
            return boards->AskForClans(week_clan_exp, prev);
        case Category::members:
            return boards->AskForMembers(
                [=] { return Network::SendMyClanRankList(own, week_clan_exp, 0, RankingBoard::length, prev); });
        case Category::raid:
            return boards->AskForClans(prev ? clan_raid_prev : clan_raid, prev);
    }
}

// The rewards that each member can claim for the clan's rank by last week's experience.
class ClanRankRewardPopup : public UIBase {
    COMPONENT(ClanRankRewardPopup, bands)

    void OnShow() override {
        UIBase::OnShow();
        bands->SetBands(TableMgr::GetList<tc_clan_rank_reward>(eClanRankType::week_clan_exp));
    }

    Ref<RankRewardViewer> bands;
};
