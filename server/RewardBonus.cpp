#include "server/RewardBonus.h"

#include "game/tables/AdTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StatTables.h"
#include "server/HotTime.h"

static void AddGrowth(const UserInfo& user, StatGains& gains) {
    for (auto& stat : user.userStatInfos) {
        if (auto row = TableMgr::Get<tc_stat_levelup>(stat->tid)) gains.push_back(row->Stat(stat->lv));
    }
    for (auto& stat : user.spacePoliceInfo.statInfos) {
        auto row = TableMgr::Get<tc_space_police_stat>(stat->step);
        if (row) gains.push_back(row->Stat(size_t(stat->index), stat->level));
    }
    for (auto& butler : user.ruzazInfos) {
        auto row = TableMgr::Get<tc_ruzaz>(butler->tid);
        if (row) std::ranges::copy(row->OwnedStats(butler->enchant, butler->breaklimit), std::back_inserter(gains));
    }
}

static void AddTitles(const UserInfo& user, StatGains& gains) {
    auto preset = FindHeld<TitlePreset>(user, user.userTitleInfo.activePresetID);
    if (!preset) return;
    for (auto& line : preset->statInfos) {
        if (auto row = TableMgr::Get<tc_title_stat_option>(line->stat_tid)) gains.push_back(row->Stat());
    }
}

static void AddArtifacts(const UserInfo& user, StatGains& gains) {
    auto preset = FindHeld<EquipArtifactPresetInfo>(user, user.userArtifactInfo.activePresetID);
    if (!preset) return;
    for (auto& slot : preset->artifactEquipInfos) {
        auto artifact = FindHeld<ArtifactInfo>(user, slot->artifact_uid);
        if (!artifact) continue;
        if (auto row = TableMgr::Get<tc_artifact>(artifact->tid)) gains.push_back(row->Stat());
        for (auto& line : artifact->abilityInfos) gains.push_back({line->statType, line->statValue});
    }
}

static void AddStickers(const UserInfo& user, StatGains& gains) {
    for (auto& collection : user.stickerCollectInfos) {
        for (int sticker : collection->stickers) {
            if (auto row = TableMgr::Get<tc_sticker>(sticker)) gains.push_back(row->Stat());
        }
        auto row = TableMgr::Get<tc_sticker_collect>(collection->tid);
        if (row && collection->stickers.size() >= row->STICKER.size()) gains.push_back(row->Stat());
    }
}

static void AddBuffs(const UserInfo& user, int64_t now, StatGains& gains) {
    for (auto& buff : user.adBuffInfos) {
        auto row = TableMgr::Get<tc_ad_buff>(buff->buff_tid);
        if (row && buff->expire_date > now) gains.push_back({row->STAT_TYPE, row->STAT_VALUE});
    }
}

float RewardBonus(Caller& caller, eUserStatType stat) {
    StatGains gains;
    for (auto add : {AddGrowth, AddTitles, AddArtifacts, AddStickers}) add(caller.user, gains);
    AddBuffs(caller.user, caller.realm.Now(), gains);
    float percent = HotTimeBonus(caller.realm.Today(), stat);
    for (auto& gain : gains) percent += gain.type == stat ? gain.value : 0;
    return percent;
}

BigInteger WithBonus(const BigInteger& amount, float percent) {
    return amount * (10'000 + std::llround(percent * 100)) / 10'000;
}
