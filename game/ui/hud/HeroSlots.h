// What the lobby shows of each hero: his face with his hit points and his skills, and in content modes the damage that
// he has dealt. They are updated through GlobalEvent, even while they are hidden.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/records/Heroes.h"

enum class FaceState : int32_t;

// The cards that fight the running content, on the player's side or on that of the arena's opponent.
PlayerEquipInfo PartyInBattle(bool myTeam);

// The button of a skill: locked without one, covered while it cools down or its hero is dead, or ready.
class SkillCoolNode : public Component {
    COMPONENT(SkillCoolNode, mSkillIcon, mSkillCool, mLockObj, mSkillCoolLabel)
    ACTIONS(SkillCoolNode, OnClickSkill, ShowSkillInfo)

public:
    // A `tid` of 0 shows the button as locked.
    void SetNodeData(ePlayerType hero, int tid);
    void OnClickSkill();
    void ShowSkillInfo();

private:
    void OnCreate() override;
    void OnChangeSkillCool(int tid, float curCool, float maxCool);
    void OnDeadSkillCool(int tid);
    void ShowCountdown(bool show);

    Ref<Image> mSkillIcon, mSkillCool;
    Ref<Object> mLockObj;
    Ref<Text> mSkillCoolLabel;

    ePlayerType mPlayerType{};
    int mTid = -1;
    bool mDead = false;
};

// A hero's portrait, animated to match what he is doing.
class FaceUI : public Component {
    COMPONENT(FaceUI, animator)

public:
    void Play(FaceState state);

private:
    Ref<Animator> animator;
};

// One hero's place at the foot of the screen.
class GameSkillInfoSlot : public Component {
    COMPONENT(GameSkillInfoSlot, mPlayerType, faceUI, img_face, img_player_hp, obj_player, obj_select, skillNode)
    ACTIONS(GameSkillInfoSlot, OnClickFace)

public:
    // Shows the card that its hero has in this party.
    void SetInfo(const PlayerEquipInfo& party);
    void OnClickFace();

private:
    void OnCreate() override;
    void OnClickSelect(int slot);

    ePlayerType mPlayerType{};
    Ref<FaceUI> faceUI;
    Ref<Image> img_face, img_player_hp;
    Ref<Object> obj_player, obj_select;
    std::vector<Ref<SkillCoolNode>> skillNode;
};

// A row of the damage meter. It begins at 0 whenever it is shown.
class PlayerDmgInfo : public Component {
    COMPONENT(PlayerDmgInfo, playerType, myTeam, img_icon, img_tier, txt_damage)

public:
    void AddDamage(const BigInteger& value);

private:
    void OnShow() override;

    ePlayerType playerType{};
    bool myTeam = true;
    Ref<Image> img_icon, img_tier;
    Ref<Text> txt_damage;
    BigInteger damage;
};
