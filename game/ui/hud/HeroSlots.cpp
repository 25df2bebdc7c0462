/*
 * Fills the heroes' slots, skill buttons and damage rows, and keeps them up to date during a
 * fight. GameSkillInfoSlot::SetInfo finds its hero's card in the party and gives each
 * SkillCoolNode one of the card's active skills. After that, events bring cooldowns, deaths, hit
 * points and faces, and the receivers pick out their own by hero or skill number. Clicks on faces
 * and skills leave through GlobalEvent too.
 */
#include "game/ui/hud/HeroSlots.h"

#include "engine/ui/Button.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/SkillIfoExtension.h"
#include "game/util/TextPattern.h"

PlayerEquipInfo PartyInBattle(bool myTeam) {
    // Dereferenced at once, so this may only be called while a GameSceneManager exists.
    auto& scene = *GameSceneManager::Find();
    if (!myTeam) {
        auto enemy = scene.enemyInfo;
        return enemy ? PresetInfoExtension::GetPlayerEquipInfo(*enemy, enemy->pvpInfo.preset) : PlayerEquipInfo();
    }
    return scene.MyTeam().Party();
}

static int CardOf(const PlayerEquipInfo& party, ePlayerType hero) {
    // Heroes count from 1, so hero 1 reads index 0, zoffle. The order must match ePlayerType; a
    // value outside 1 to 4 makes at() throw.
    return std::array{party.zoffle, party.dorvik, party.pelmora, party.quillo}.at(size_t(hero) - 1);
}

// ---- A skill ----

void SkillCoolNode::OnCreate() {
    GlobalEvent::ChangeSkillCool.Add(this, &SkillCoolNode::OnChangeSkillCool);
    GlobalEvent::DeadSkillCool.Add(this, &SkillCoolNode::OnDeadSkillCool);
}

void SkillCoolNode::SetNodeData(ePlayerType hero, int tid) {
    auto tc = TableMgr::Get<tc_skill>(tid);
    mPlayerType = hero;
    // With -1, a locked button neither uses a skill nor opens its details.
    mTid = tc ? tid : -1;
    // The death, cover and countdown of the previous skill must not carry over to the new one.
    mDead = false;
    Host().name = tc ? fmt::format("skill_{}", tid) : "skill_locked";
    if (tc) mSkillIcon->sprite = SkillIfoExtension::GetUIIconSprite(tc->ICON);
    mSkillIcon->SetActive(bool(tc));
    mLockObj->SetActive(!tc);
    mSkillCool->amount = 0;
    ShowCountdown(false);
}

// Darkens the picture, so that the seconds can be read.
void SkillCoolNode::ShowCountdown(bool show) {
    mSkillCoolLabel->SetActive(show);
    mSkillIcon->color = show ? Color{0.45f, 0.45f, 0.5f} : Color{1, 1, 1};
}

void SkillCoolNode::OnChangeSkillCool(int tid, float curCool, float maxCool) {
    // After a death, later cooldowns are ignored, so the full cover stays until SetNodeData.
    if (tid != mTid || mDead) return;
    // With 3 of 12 seconds left, a quarter is covered. A maximum of 0 would otherwise divide by
    // zero.
    mSkillCool->amount = maxCool > 0 ? std::clamp(curCool / maxCool, 0.f, 1.f) : 0;
    bool cools = curCool >= 0.1f;
    ShowCountdown(cools);
    if (cools) mSkillCoolLabel->text = TextPattern::Format("{0:0.#}", curCool);
}

void SkillCoolNode::OnDeadSkillCool(int tid) {
    if (tid != mTid) return;
    mDead = true;
    mSkillCool->amount = 1;
    ShowCountdown(false);
}

void SkillCoolNode::OnClickSkill() {
    // The visible countdown is what blocks a click, so hiding the label also makes the skill
    // usable.
    if (mTid > 0 && !mSkillCoolLabel->IsActive()) GlobalEvent::UseSkill(mPlayerType, mTid);
}

void SkillCoolNode::ShowSkillInfo() {
    constexpr const char* path = "01_Contents/UI/Player/RES/Bundle/SkillInfoPopup";
    // Comes before the check, so that a locked button is let go as well.
    Host().Get<Button>()->LetGo();
    if (mTid <= 0) return;
    // The popup is opened without its type, so the method is called by name and the number is
    // passed as text.
    if (auto* popup = AppManager::I().OpenUI(path)) popup->Call("SetSkillInfoPopup", std::to_string(mTid));
}

// ---- A hero ----

void FaceUI::Play(FaceState state) {
    // In the order of FaceState.
    constexpr const char* states[] = {"FACE_IDLE_ANI", "FACE_SKILL_ANI", "FACE_TRANSFORM_ANI", "FACE_DIE_ANI"};
    // A state outside the table plays nothing; a negative one becomes a huge index and fails the
    // same check.
    if (size_t(state) < std::size(states)) animator->Play(states[size_t(state)]);
    Host().Get<CanvasGroup>()->grey = state == FaceState::Die;
}

void GameSkillInfoSlot::OnCreate() {
    GlobalEvent::SetPlayerSelectUI.Add(this, &GameSkillInfoSlot::OnClickSelect);
    GlobalEvent::RefreshPlayerHpUI.Add(this, [this](ePlayerType type, float ratio) {
        if (type == mPlayerType) img_player_hp->amount = ratio;
    });
    GlobalEvent::FaceUIAnimation.Add(this, [this](ePlayerType type, FaceState state) {
        if (type == mPlayerType) faceUI->Play(state);
    });
}

void GameSkillInfoSlot::SetInfo(const PlayerEquipInfo& party) {
    auto row = TableMgr::Get<tc_player>(CardOf(party, mPlayerType));
    if (row) img_face->sprite = PlayerInfoExtension::GetPlayerIconSprite(row->TID);
    // Nodes beyond the card's skills get 0 and are locked: with 2 skills and 3 nodes, the third.
    // Without a card, all are.
    for (size_t i = 0; i < skillNode.size(); ++i)
        skillNode[i]->SetNodeData(mPlayerType, row && i < row->ACTIVE_SKILL_TID.size() ? row->ACTIVE_SKILL_TID[i] : 0);
}

void GameSkillInfoSlot::OnClickFace() {
    // Changes nothing in the slot itself; the highlight follows from SetPlayerSelectUI.
    GlobalEvent::ChangeTargetPlayer(int(mPlayerType));
}

// Every slot hears each selection, so the one that loses it shrinks from 0.8 to 0.6 by itself.
void GameSkillInfoSlot::OnClickSelect(int slot) {
    bool isSelected = slot == int(mPlayerType);
    float scale = isSelected ? 0.8f : 0.6f;
    obj_select->SetActive(isSelected);
    obj_player->SetScale({scale, scale, 1});
}

// ---- Damage ----

void PlayerDmgInfo::OnShow() {
    int tid = CardOf(PartyInBattle(myTeam), playerType);
    img_icon->sprite = PlayerInfoExtension::GetPlayerIconSprite(tid);
    img_tier->sprite = PlayerInfoExtension::GetPlayerTierSprite(tid);
    damage = 0;
    txt_damage->text = "0";
}

void PlayerDmgInfo::AddDamage(const BigInteger& value) {
    // The sum stays exact; only the text is shortened.
    damage += value;
    txt_damage->text = UICommonMethod::GetResourceUnit(damage);
}
