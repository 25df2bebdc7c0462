/*
 * Fills one row of a ranking and handles the tap on it. The type of the entry decides which extras
 * appear, and both are switched on or off for every entry, so that a row used again shows nothing
 * from the one before. Season entries are converted to a RankInfo and take the same path. The
 * entry is kept, since a later tap needs its uid.
 */
#include "game/ui/social/ranking/RankingSlot.h"

#include "game/net/NetLinks.h"
#include "game/net/ProfileCalls.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/RankTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/RankInfoExtension.h"

// Null for entries of other rankings and when the player has no special channel.
static Shared<const tc_special_rank> SpecialRankingOf(const RankInfo& entry) {
    auto& channel = UserDataManager::I().MySPRankChannelInfo;
    if (entry.type != eRankType::special_ranking || !channel) return nullptr;
    return TableMgr::Get<tc_special_rank>(channel->open_tid);
}

void RankingSlot::SetInfo(const Shared<RankInfo>& entry) {
    if (!entry) return;
    info = entry;
    rankMark->SetRank(info->rank);
    playerIcon->SetPlayerIcon(info->uid, info->viewInfo);
    txt_name->text = info->nick;
    // The fraction is cut off, not rounded: 1234.9 is written as 1234.
    txt_score->text = RankInfoExtension::GetScoreName(info->type, std::trunc(info->point));

    auto event = SpecialRankingOf(*info);
    slot->SetActive(event != nullptr);
    if (event) slot->SetInfo(Reward{eRewardMainType::resource, int(event->RESOURCE_TYPE), 0});

    bool isArena = info->type == eRankType::week_pvp;
    img_tier->SetActive(isArena);
    if (isArena)
        img_tier->sprite =
            RankInfoExtension::GetPvpRankTierImg(tc_pvp_tier::Of(std::trunc(info->point), info->rank).ICON);
}

// The season's scores are amounts of damage, as in the clan raid, and are written in the same way.
void RankingSlot::SetInfo(const Shared<SeasonRankInfo>& entry) {
    if (!entry) return;
    SetInfo(std::make_shared<RankInfo>(eRankType::clan_raid, entry->uid, entry->nick, entry->point, entry->rank,
                                       entry->viewInfo));
}

void RankingSlot::OnClickRankingSlot() {
    if (!info) return;
    auto& user = UserDataManager::I().userInfo;
    // The player's own profile is opened from local data; another player's must be requested.
    if (info->uid == user->uid) {
        NetLinks::ShowProfile(user, nullptr, false);
    } else {
        Network::SendTargetUserInfo(info->uid);
    }
}
