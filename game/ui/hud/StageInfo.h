// The header over the fight: what is fought, how far it has come and how much time is left, with the switch for going
// on, the exit, and the marks of stats that the heroes lack. The arena and the card event have headers of their own.
// Which content shows what is the column `header` of ContentMode.
#pragma once

#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/GaugeType.h"
#include "game/core/ui/GlobalMsg.h"
#include "game/ui/widgets/PlayerIcon.h"
#include "game/ui/widgets/RewardSlot.h"

struct UserInfoClient;

// A bar that shows its value at once, with a text on it.
class StageGauge : public Component {
    COMPONENT(StageGauge, img_gauge, txt_gauge)

public:
    void SetTimer(float cur, float max);

    Ref<Image> img_gauge;
    Ref<Text> txt_gauge;
};

// One side of the arena's header.
class PvpSideInfo : public Component {
    COMPONENT(PvpSideInfo, icon, txt_name, img_pvp_tier, txt_pvp_score, hp)

public:
    void SetInfo(const UserInfoClient& user, int64_t rank);
    void RefreshHpGauge(const BigInteger& cur, const BigInteger& max, eGaugeType type);

private:
    Ref<PlayerIcon> icon;
    Ref<Text> txt_name, txt_pvp_score;
    Ref<Image> img_pvp_tier;
    Ref<StageGauge> hp;
};

class StageInfo : public Component {
    COMPONENT(StageInfo, obj_stage_info, obj_pvp_info, obj_event_info, txt_stage_name, gauge, timer, obj_stage_list,
              obj_content_exit, auto_try, auto_content_try, obj_pierce, obj_defence, obj_stat_info, txt_stat_info,
              side_my, side_enemy, timer_pvp, normalSlot, flexSlot, txt_normal_count, txt_flex_count, timer_event)
    ACTIONS(StageInfo, OnClickExit, OnToggleTry, RefreshContentAutoTry, OnClickPierceInfo, OnClickDefenceInfo,
            OnClickCloseStatInfo)

public:
    // Sets the header up for a new run of this content, at this stage or level.
    void SetInfo(eContentType type, int tid);

    void OnClickExit();
    void OnToggleTry(bool isOn);
    void RefreshContentAutoTry(bool isOn);
    void OnClickPierceInfo();
    void OnClickDefenceInfo();
    void OnClickCloseStatInfo() { obj_stat_info->SetActive(false); }

private:
    void OnCreate() override;
    void ShowExit(bool show);
    void SetStagePanel();
    void SetStageName(eContentType type, int cur_level);
    void SetPvpStage();
    void SetEventStage();
    void RefreshGauge(const BigInteger& cur, const BigInteger& max, const BigInteger& score,
                      const BigInteger& score_max, eGaugeType type);
    void RefreshCardCounts();
    void ShowStatInfo(const char* text);

    Ref<Object> obj_stage_info, obj_pvp_info, obj_event_info;

    Ref<Text> txt_stage_name;
    Ref<StageGauge> gauge, timer;
    Ref<Object> obj_stage_list, obj_content_exit;
    // Asks whether to leave this run.
    MsgHandle mExitQuestion;
    Ref<Toggle> auto_try, auto_content_try;
    Ref<Object> obj_pierce, obj_defence, obj_stat_info;
    Ref<Text> txt_stat_info;

    Ref<PvpSideInfo> side_my, side_enemy;
    Ref<StageGauge> timer_pvp;

    Ref<RewardSlot> normalSlot, flexSlot;
    Ref<Text> txt_normal_count, txt_flex_count;
    Ref<StageGauge> timer_event;
    int normalCount = 0, flexCount = 0;

    eContentType curType = eContentType::BasicStage;
    int tid = 0;
};
