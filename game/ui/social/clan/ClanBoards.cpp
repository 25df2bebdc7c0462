/*
 * Switches the view from the member board to the clan board and hands that board one ranking
 * request, whose rows are drawn by the slot below.
 */
#include "game/ui/social/clan/ClanBoards.h"

#include "game/net/ClanCalls.h"
#include "game/ui/social/clan/ClanMarkSlot.h"
#include "game/userdata/queries/RankInfoExtension.h"

// A clan on a ranking board. A tap opens its details.
class ClanRankingSlot : public Component {
    COMPONENT(ClanRankingSlot, rankMark, clanMark, txt_name, txt_score)
    ACTIONS(ClanRankingSlot, OnClickRankingSlot)

public:
    void SetInfo(const Shared<ClanRankInfo>& info) {
        // A rank without clan data still gets a row, drawn from a blank clan with icon 1, so the
        // lines below never read through a null.
        ClanSimpleInfo clan = info->clanSimpleInfo ? *info->clanSimpleInfo : ClanSimpleInfo{.clan_icon = 1};
        clan_uid = clan.clan_uid;
        rankMark->SetRank(info->rank);
        clanMark->SetInfo(clan.clan_icon, clan.clan_frame);
        txt_name->text = clan.clan_name;
        txt_score->text = RankInfoExtension::GetScoreName(info->type, info->point);
    }
    void OnClickRankingSlot() {
        if (clan_uid > 0) Network::ShowClan(clan_uid);
    }

private:
    Ref<RankMark> rankMark;
    Ref<ClanMarkSlot> clanMark;
    Ref<Text> txt_name, txt_score;
    int64_t clan_uid = 0;
};

void ClanBoards::AskForClans(eClanRankType type, bool prev) {
    members->SetActive(false);
    clans->SetActive(true);
    // The request is passed as a function with type and prev copied into it, so it stays valid
    // after this method returns.
    clans->Ask<ClanRankingSlot>([=] { return Network::SendClanRankList(type, 0, RankingBoard::length, prev); });
}
