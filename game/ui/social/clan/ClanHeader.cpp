/*
 * Turns a clan's reply into the texts and the bar of the header. The level is worked out from the
 * total experience and then decides both the member limit and the bar.
 */
#include "game/ui/social/clan/ClanHeader.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/records/calls/ClanCalls.h"
#include "game/tables/ClanTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/ClanExtension.h"
#include "game/userdata/queries/RankInfoExtension.h"

std::string ClanMemberCountText(int members, int level) {
    auto row = TableMgr::Get<tc_clan_exp>(level);
    return LocalizeHelper::Format("길드 인원 {0}/{1}", members, row ? row->MEMBER_COUNT : 0);
}

void ClanHeader::SetInfo(const GetClanInfoRes& res) {
    const ClanInfo& clan = *res.clan_info;
    int level = ClanExtension::GetCalcClanLevel(res.clan_exp);
    clanMark->SetInfo(clan.clan_icon, clan.clan_frame);
    txt_name->text = clan.clan_name;
    txt_level->text = fmt::format("Lv.{}", level);
    txt_rank->text = RankInfoExtension::GetRankText(res.rankInfo ? res.rankInfo->rank : 0);
    txt_join->text = ClanExtension::GetClanStateStr(clan.clan_state);
    txt_member->text = ClanMemberCountText(int(clan.member_uids.size()), level);
    txt_notice->text = clan.clan_notice;
    ShowExp(level, res.clan_exp);
}

void ClanHeader::ShowExp(int level, int64_t totalExp) {
    auto row = TableMgr::Get<tc_clan_exp>(level);
    // The last level has no row after it and so no goal to fill towards; it shows a full bar. A
    // level without its own row is treated the same.
    if (!row || !TableMgr::Get<tc_clan_exp>(level + 1)) {
        txt_exp->text = "MAX";
        return img_bar->SetValue(1, 1);
    }
    auto below = TableMgr::Get<tc_clan_exp>(level - 1);
    // The total spans all levels, but the bar covers this one, so what the level below had
    // accumulated is subtracted. With a total of 250, 100 accumulated below and 200 needed here,
    // it shows 150/200.
    int64_t reached = std::min(totalExp - (below ? below->ACCUMULATED_EXP : 0), row->EXP);
    txt_exp->text = TextPattern::Format("{0:#,##0}/{1:#,##0}", reached, row->EXP);
    img_bar->SetValue(reached, row->EXP);
}
