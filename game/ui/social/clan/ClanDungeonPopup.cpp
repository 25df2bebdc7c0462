/*
 * Keeps two levels apart: the selected one, which the player pages through and whose needs,
 * rewards and clear mark are drawn, and the next one, which is worked out from progress and is the
 * one entered. OnShow starts the first at the second. After that, a turn of the page or a change
 * of the user's state leads to Refresh, which reads progress anew. Claiming the daily reward
 * doesn't depend on the selected level.
 */
#include "game/core/app/GlobalEvent.h"
#include "game/net/ClanCalls.h"
#include "game/tables/ContentTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/social/clan/MyClanPopup.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ContentInfoExtension.h"

// The entry to the clan dungeon. Rewards are paid once a day for the highest cleared level, not for clearing a level.
// The player can look at all levels, but always enters the next one.
class ClanDungeonPopup : public Component {
    COMPONENT(ClanDungeonPopup, text_name, text_desc, text_cur_stage, text_enter, obj_clear, needs, rewardSlots,
              auto_try, preset)
    ACTIONS(ClanDungeonPopup, OnClickPrev, OnClickNext, OnClickReward, OnClickEnter, RefreshAutoTry)

public:
    void OnClickPrev() { TurnTo(selectLevel - 1); }
    void OnClickNext() { TurnTo(selectLevel + 1); }
    void OnClickReward();
    void OnClickEnter();
    void RefreshAutoTry(bool isOn) { ContentInfoExtension::SetAutoTry(type, isOn); }

private:
    static constexpr auto type = eContentType::ClanDungeonStage;
    // NextLevel adds the answer of HasNextLevel to this as 1 or 0: with 4 levels cleared it gives
    // 5, or 4 if no further level exists.
    static int Cleared() { return ContentInfoExtension::GetClearedLevel(type); }
    // If all levels are cleared, this is the last one.
    static int NextLevel() { return Cleared() + ContentInfoExtension::HasNextLevel(type); }

    void OnShow() override;
    void Refresh();
    void TurnTo(int level);

    Ref<Text> text_name, text_desc, text_cur_stage, text_enter;
    Ref<Object> obj_clear;
    Ref<NeedStats> needs;
    Ref<RewardRow> rewardSlots;
    Ref<Toggle> auto_try;
    Ref<ContentPreset> preset;
    int selectLevel = 1;
};

void ClanDungeonPopup::OnShow() {
    if (auto content = TableMgr::Get<tc_content>(type)) {
        text_name->text = content->NAME;
        text_desc->text = content->DESC;
    }
    // Must be set before Refresh draws it. Later changes of the user's state don't move it, so the
    // player stays on the same page.
    selectLevel = NextLevel();
    auto_try->SetOn(ContentInfoExtension::GetAutoTry(type), true);
    preset->SetInfo(type);
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void ClanDungeonPopup::Refresh() {
    // The button names the level to enter, not the page. With 4 cleared, a fifth available and
    // page 2 open, it says 5 while the page says 2 and counts as cleared.
    text_enter->text = LocalizeHelper::Format("{0}단계 입장", NextLevel());
    text_cur_stage->text = LocalizeHelper::Format("{0}단계", selectLevel);
    obj_clear->SetActive(Cleared() >= selectLevel);
    auto row = TableMgr::Get<tc_clan_dungeon_stage>(selectLevel);
    if (!row) return;
    needs->SetInfo(row->NEED_PIERCE, row->NEED_DEFENCE);
    rewardSlots->SetItems(row->Rewards());
}

// The table sets the bounds, so added rows can be paged to without a change here. The level is
// stored only after the check, so a refused turn leaves the page as it was.
void ClanDungeonPopup::TurnTo(int level) {
    if (!TableMgr::Get<tc_clan_dungeon_stage>(level)) return Refuse("마지막 단계입니다.");
    selectLevel = level;
    Refresh();
}

void ClanDungeonPopup::OnClickEnter() {
    // Without this check the last level would be entered again, since NextLevel stays on it once
    // all are cleared.
    if (!ContentInfoExtension::HasNextLevel(type)) return Refuse("업데이트를 기다려 주세요.");
    GlobalEvent::ChangeContent(type, NextLevel(), true, true);
    AppManager::I().CloseUI(MyClanPopup::path);
}

void ClanDungeonPopup::OnClickReward() {
    auto& data = UserDataManager::I();
    // The refusals come before the question, so a player who can't claim is told why and isn't
    // asked to confirm. The first that applies wins: with nothing cleared and no clan, the message
    // is about clearing.
    if (Cleared() <= 0) return Refuse("먼저 한 단계를 클리어해 주세요.");
    if (data.userInfo->userStageInfo.daily_clandungeon_reward_flag) return Refuse("일일 보상을 이미 받았습니다.");
    if (!data.myClanInfo) return Refuse("가입한 길드가 없습니다.");
    AskFirst("일일 보상은 하루에 한번만 받을 수 있습니다.<br>보상을 받으시겠습니까?",
             [] { Network::SendRewardClanDungeon(); });
}
