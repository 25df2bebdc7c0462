#include "engine/ui/Repeater.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/ClanCalls.h"
#include "game/net/PaidFight.h"
#include "game/tables/ClanTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/social/clan/ClanBoards.h"
#include "game/ui/social/clan/MyClanPopup.h"
#include "game/ui/social/ranking/RankRewardViewer.h"
#include "game/ui/social/season/SeasonRankSkillInfoPopup.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

static const UserClanRaidInfo& Raid() {
    return User().userClanRaidInfo;
}

// The reward for a number of raids in one week. The steps are claimed in order.
class ClanRaidPlayRewardSlot : public Component {
    COMPONENT(ClanRaidPlayRewardSlot, txt_play_count, rewardSlot)

public:
    void SetPlayRewardSlot(const tc_clan_raid_play_reward& row) {
        Host().name = fmt::format("play_reward_{}", row.STEP);
        txt_play_count->text = LocalizeHelper::Format("참여 {0}회", row.PLAY_COUNT);
        int claimed = Raid().rewardedPlayCountStep;
        bool isDue = row.STEP == claimed + 1 && Raid().playCount >= row.PLAY_COUNT;
        rewardSlot->SetStep(RewardsToShow(row.Rewards()).at(0), StepStateOf(isDue, row.STEP <= claimed),
                            [] { Network::SendClanRaidPlayReward(); });
    }

private:
    Ref<Text> txt_play_count;
    Ref<StepRewardSlot> rewardSlot;
};

// The rewards by the clan's rank in a week's raid, which are mailed to the members who took part.
class ClanRaidRewardPopup : public UIBase {
    COMPONENT(ClanRaidRewardPopup, bands)

    void OnShow() override {
        UIBase::OnShow();
        bands->SetBands(TableMgr::GetAllList<tc_clan_raid_rank_reward>());
    }

    Ref<RankRewardViewer> bands;
};

// The entry to the clan raid: the boss of the week, the number of attempts with their rewards, and the rankings of
// clans and members for this week and the last.
class ClanRaidPopup : public Component {
    COMPONENT(ClanRaidPopup, img_boss, text_name, text_desc, txt_play_count, txt_remain_count, playRewardSlots, boards,
              obj_pipmark, preset)
    ACTIONS(ClanRaidPopup, OnChangeCategory, OnClickEnter, OnClickShowSkillDesc, OnClickRankReward)

public:
    void OnChangeCategory(int index);
    void OnClickEnter();
    void OnClickShowSkillDesc() { ShowBossSkills(BossTid()); }
    void OnClickRankReward() { AppManager::I().OpenUITop("01_Contents/UI/Clan/RES/Bundle/ClanRaidRewardPopup"); }

private:
    static constexpr auto type = eContentType::ClanRaidBigBossStage;
    static int BossTid();
    void OnShow() override;
    void Refresh();

    Ref<Image> img_boss;
    Ref<Text> text_name, text_desc, txt_play_count, txt_remain_count;
    Ref<Repeater> playRewardSlots;
    Ref<ClanBoards> boards;
    Ref<Object> obj_pipmark;
    Ref<ContentPreset> preset;
};

int ClanRaidPopup::BossTid() {
    auto boss = TableMgr::Get<tc_clan_raid_boss>(Raid().week);
    return boss ? boss->BOSS_TID : tc_const::Value("default_clan_raid_boss");
}

void ClanRaidPopup::OnShow() {
    if (auto content = TableMgr::Get<tc_content>(type)) {
        text_name->text = content->NAME;
        text_desc->text = content->DESC;
    }
    preset->SetInfo(type);
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void ClanRaidPopup::Refresh() {
    int played = Raid().playCount, left = std::max<int>(tc_const::Value("clan_raid_play_count") - played, 0);
    img_boss->sprite = LoadPicture("01_Contents/UI/Clan/RES/Bundle/Textures/clan_season_rank_ui_bg_", BossTid());
    txt_play_count->text = LocalizeHelper::Format("현재 {0}회 참여", played);
    txt_remain_count->text = LocalizeHelper::Format("참여 가능 횟수 : {0}", left);
    obj_pipmark->SetActive(left > 0);
    playRewardSlots->Show<ClanRaidPlayRewardSlot>(TableMgr::GetAllList<tc_clan_raid_play_reward>(),
                                                  [](auto& slot, auto& row) { slot.SetPlayRewardSlot(*row); });
}

// Categories 0 and 1 are this week's clans and members, 2 and 3 those of last week.
void ClanRaidPopup::OnChangeCategory(int index) {
    bool isLastWeek = index >= 2;
    if (index % 2 == 0) {
        boards->AskForClans(isLastWeek ? eClanRankType::clan_raid_prev : eClanRankType::clan_raid, false);
    } else {
        boards->AskForMembers(
            [=] { return Network::SendClanMemberRankList(isLastWeek ? eRankDateType::prev : eRankDateType::current); });
    }
}

void ClanRaidPopup::OnClickEnter() {
    if (MustWaitForLostEntry()) return;
    auto entry = Network::SendEnterClanRaid();
    // Entering uses up an attempt, so the fight starts even if this screen has been closed meanwhile.
    auto begin = [](int week) {
        StartPaidFight(type, week);
        AppManager::I().CloseUI(MyClanPopup::path);
    };
    entry.Then([=] { begin(entry->week); });
    RecoverLostEntry(
        entry, [before = Raid().playCount] { return Raid().playCount > before; }, [=] { begin(Raid().week); });
}
