// The HUD that lies over the fight for as long as the game runs: the player's profile box and currencies, the stage's
// header, the heroes with their skills, the banners, and the buttons to all screens. The battle reaches it only through
// GlobalEvent. It also holds the player's choices: automatic skills, the zoom step and the selected hero. A touch
// anywhere between its elements steers that hero.
#pragma once

#include "engine/ui/Toggle.h"
#include "engine/ui/UiLayout.h"
#include "game/ui/hud/FlowBanners.h"
#include "game/ui/hud/HeroSlots.h"
#include "game/ui/hud/StageInfo.h"

class LobbyManager : public Component, public PointerTarget {
    COMPONENT(LobbyManager, obj_canvas, obj_hide_player, obj_hide_menu, obj_isQA, mMainMenu, mStageInfoUI, mPlayerUI,
              mSkillSlot, btn_auto_skill, objAutoSkill, imgCamType, obj_damageInfo, obj_enemyDamageInfo, playerDmgInfo,
              enemyDmgInfo, mChangeContentEffect, rewardBoxAni, stageWavePopup, stageClearPopup, stageFirstClearPopup,
              stageFailedPopup, stageFailedBanner, obj_rg_start)
    ACTIONS(LobbyManager, OnClickCameraZoomInOut, OnClickCamType, OnClickAutoSkill, OnClickMenu, OnClickGuild,
            OnClickPvp, OnClickMoveShopShortcut, OnClickSleepMode, OnClickAdInspector, OnClickHideUI, OnClickHidePlayer,
            SelectRoguelikeStartPlayer)

public:
    using Needs = RectTransform;

    void OnClickCameraZoomInOut(bool zoom);
    void OnClickCamType();
    void OnClickAutoSkill();
    void SelectRoguelikeStartPlayer(int player);

    void OnClickMenu();
    void OnClickGuild();
    void OnClickPvp();
    void OnClickMoveShopShortcut(int idx);
    void OnClickSleepMode();
    void OnClickAdInspector();

    // Hide or show the HUD, or one unit, for a clear view of the fight. A hidden unit keeps fighting.
    void OnClickHideUI();
    void OnClickHidePlayer(int type);

    bool IsHitArea() const override { return true; }
    void OnPointerDown(const PointerEvent&) override { OnActivePad(); }

private:
    void OnCreate() override;
    void ListenToHeroes();
    void ListenToStage();
    void Refresh();
    static void OpenStartPopups();

    void RefreshSkillInfo();
    void ShowPlayerFaceUI(int index);
    void ChangeTargetPlayer(int index);
    void OnActivePad();
    void RefreshChoices();

    void ShowMenuUI(bool show);
    void ShowDamageInfoUI(bool show);
    void AddContentDamage(ePlayerType type, const BigInteger& damage, bool myTeam);
    void OpenStageFailedUI(bool open);
    void CloseMenuOverAdvice();

    // The part of the HUD that the player can hide, and what is shown in its place.
    Ref<CanvasGroup> obj_canvas;
    Ref<Object> obj_hide_player;
    // Objects shown only in the basic stage, and objects shown only on test servers.
    std::vector<Ref<Object>> obj_hide_menu, obj_isQA;
    Ref<Object> mMainMenu;

    Ref<StageInfo> mStageInfoUI;

    std::vector<Ref<Object>> mPlayerUI;
    // These lists are in the order of ePlayerType.
    std::vector<Ref<GameSkillInfoSlot>> mSkillSlot;
    std::vector<Ref<PlayerDmgInfo>> playerDmgInfo, enemyDmgInfo;
    Ref<Object> obj_damageInfo, obj_enemyDamageInfo;
    // A toggle, so that the guide's arrow leaves it alone while it is on.
    Ref<Toggle> btn_auto_skill;
    Ref<Object> objAutoSkill;
    Ref<Image> imgCamType;

    Ref<ChangeContentEffect> mChangeContentEffect;
    Ref<Animator> rewardBoxAni;
    Ref<StageWavePopup> stageWavePopup;
    Ref<Object> stageClearPopup, stageFirstClearPopup, stageFailedPopup, stageFailedBanner;
    // Where the roguelike's first unit is picked.
    Ref<Object> obj_rg_start;

    int mSelectPlayer = 1, mCamType = 1;
    bool mAutoSkill = false;
};
