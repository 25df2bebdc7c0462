// Notices between parts of the game that don't include each other, such as the battle telling the lobby to show a
// banner, and at the end the questions that such parts ask each other. A notice may have no listener; a question needs
// one (see Link.h). A change of the player's state is not announced here; screens redraw on UserState::Changed.
//
// A handler is removed when its owner ends: a screen listens with its scope `shown`, a manager with itself.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "game/core/app/Link.h"

class BigInteger;
class Object;
class WorldUnit;
struct Vec2;

enum class CamTrackingType : int32_t;
enum class FaceState : int32_t;
enum class eAlarmType : int32_t;
enum class eContentType : int32_t;
enum class eGaugeType : int32_t;
enum class eLoginStep : int32_t;
enum class ePlayerType : int32_t;
enum class eSubTypeResource : int32_t;

struct RewardResult;
struct RouletteRes;

// A template so that a file pays only for the events that it uses.
template <class = void>
struct GlobalEvents {
    // ---- The battle camera ----

    // Moves the battle camera to a zoom step.
    static inline Event<void(int index)> ChangeCamZoom;
    // Introduces a big boss, named by its monster id.
    static inline Event<void(int tid)> PlayIntroCam;
    // How much of the map the tracking camera shows, as a factor.
    static inline Event<void(float visionRate)> ChangeCameraVision;
    // Whether the camera lags behind its target. Nothing raises it yet.
    static inline Event<void(CamTrackingType camTrackingType)> ChangeTrackingType;
    // Shakes the camera; see GlobalFunces::CamShake.
    static inline Event<void(const std::vector<float>& param)> CamShake;
    // Zooms the main camera as an animation event says. No animation does so yet.
    static inline Event<void(const std::string& param)> MainCamZoom;
    // Like MainCamZoom, with both a start and an end size. No animation does so yet.
    static inline Event<void(const std::string& param)> MainCamZoomSE;
    // Moves the world camera to a zoom step.
    static inline Event<void(int idx)> ChangeWorldCamZoom;
    // The object that the camera follows from now on.
    static inline Event<void(Object* TF)> ChangeTrackingTarget;
    // Zooms the tracking camera by a factor.
    static inline Event<void(float zoom)> ChangeTrackingZoomInOut;
    // The camera goes back to the selected hero.
    static inline Event<void()> ChangeTrackingSelectPlayer;
    // Half the height of the world that the camera shows.
    static inline Event<void(float size)> CameraSize;

    // ---- The controlled hero and the virtual pad ----

    // Selects the hero that the player controls.
    static inline Event<void(ePlayerType type)> SetSelectPlayer;
    // A hero has died; checks whether the whole team is dead.
    static inline Event<void(ePlayerType type)> CheckDiePlayer;
    // Makes the lobby select another hero.
    static inline Event<void(int index)> ChangeTargetPlayer;
    // Pauses or resumes the virtual joystick.
    static inline Event<void(bool pause)> PauseDPad;
    // Shows or hides the pad.
    static inline Event<void(bool active)> ActiveDPad;
    // Whether the player steers by the pad at all. Nothing raises it yet.
    static inline Event<void(bool use)> UseDPad;
    // Where the pad sends the controlled hero.
    static inline Event<void(Vec2 dir, bool isAuto)> MovePlayer;

    // ---- The player's state ----

    // A step on the way into the game is done; the next one begins.
    static inline Event<void(eLoginStep step)> OnEndLoginStepEvent;
    // Recomputes the butler's battle stats.
    static inline Event<void()> RefreshRuzazStat;
    // Redraws the total combat power.
    static inline Event<void()> RefreshTotalPowerEvent;
    // The player has chosen a party. If other heroes fight in the basic stage, it starts anew with these.
    static inline Event<void()> RefreshBasicStagePresetInfo;

    // ---- Chat ----

    // Connects to the chat hub.
    static inline Event<void()> RefreshConnectChatEvent;
    // Reconnects to the chat hub if needed. Raised every 5 minutes.
    static inline Event<void()> CheckReconnectChatEvent;
    // Opens the chat screen.
    static inline Event<void()> ShowChatPopup;
    // Joins the clan chat group.
    static inline Event<void()> ConnectClanChatEvent;
    // Leaves the clan chat group.
    static inline Event<void()> DisconnectClanChatEvent;
    // Removes past clan chat messages. Nothing raises it yet.
    static inline Event<void()> RemoveClanChatEvent;

    // ---- The new day ----

    // The server began a new day, and all daily counters with it.
    static inline Event<void()> MidnightRefreshCallback;

    // ---- Clans ----

    // Redraws the list of clans to join.
    static inline Event<void()> RefreshJoinClanList;
    // Redraws the clan members.
    static inline Event<void()> RefreshClanMembers;
    // Redraws the join requests.
    static inline Event<void()> RefreshJoinRequestMembers;

    // ---- Currencies ----

    // A player has signed in. Listeners to the previous player's amounts switch to the new player's.
    static inline Event<void()> UserInfoAssignedEvent;
    // Shows `value` in a currency's display, regardless of what the player has.
    static inline Event<void(eSubTypeResource type, const BigInteger& value)> SetResourceText;

    // ---- Quests and achievements ----

    // Monsters were killed. Advances the quests that the client counts.
    static inline Event<void(int kill_count)> MonsterKillEvent;
    // A quest that the client counts has made progress.
    static inline Event<void()> UpdateClientSideQuestEvent;
    // Announces an achievement of this player to all players.
    static inline Event<void(eAlarmType type, int value)> SendAlarm;

    // ---- Touches ----

    // Every frame while a finger or the mouse button is down.
    static inline Event<void()> OnTouchEvent;

    // ---- Shop ----

    // Buys a product of the store, or pays for it with a ticket.
    static inline Event<void(const std::string& productID, bool use_ticket)> CallBuyProductEvent;

    // ---- Content modes ----

    // Switches the battle to a content mode at a stage, with new heroes and with its screen if asked.
    static inline Event<void(eContentType type, int tid, bool createPlayer, bool openPopup)> ChangeContent;
    // The transition into a content mode or stage begins.
    static inline Event<void(bool stage, int tid)> MoveContentPlay;
    // That transition has ended.
    static inline Event<void(bool stage, int tid)> MoveContentEnd;
    // Leaves the current content mode.
    static inline Event<void()> ExitContent;
    // Counts a hero's damage on the damage meter of its team.
    static inline Event<void(ePlayerType type, const BigInteger& damage, bool myTeam)> AddContentDamage;
    // Shows or hides the lobby menu.
    static inline Event<void(bool show)> ShowMenuUI;
    // Shows or hides the damage meter.
    static inline Event<void(bool show)> ShowDamageInfoUI;
    // Hints at what the heroes lack to win here.
    static inline Event<void(bool pierce, bool defence)> ShowNeedStatUI;

    // ---- The battle's screen ----

    // Casts a skill of a hero.
    static inline Event<void(ePlayerType type, int tid)> UseSkill;
    // Redraws the stage header.
    static inline Event<void(eContentType type, int tid)> RefreshStageInfoUI;
    // Updates the stage's progress gauge.
    static inline Event<void(const BigInteger& cur, const BigInteger& max, const BigInteger& score,
                             const BigInteger& score_max, eGaugeType type)>
        RefreshGauge;
    // The hit points of a team.
    static inline Event<void(const BigInteger& cur, const BigInteger& max, bool team, eGaugeType type)> RefreshHpGauge;
    // Updates the timer with the remaining and the total seconds.
    static inline Event<void(float cur_time, float max_time)> RefreshTimer;
    // The same in the arena.
    static inline Event<void(float cur_time, float max_time)> RefreshTimerPvp;
    // The same in event stages.
    static inline Event<void(float cur_time, float max_time)> RefreshTimerEvent;
    // Sets the stage name in the header.
    static inline Event<void(eContentType type, int cur_level)> RefreshStageInfoNameUI;
    // Sets whether the basic stage advances to the next stage or repeats.
    static inline Event<void(bool isOn)> RefreshTryStage;
    // Shows or hides the hero UI.
    static inline Event<void(bool show)> ShowPlayerUI;
    // Shows the hero face UI.
    static inline Event<void(int index)> ShowPlayerFaceUI;
    // A card of a kind was collected.
    static inline Event<void(int type)> AddCardCount;

    // ---- Heroes and skills in battle ----

    // Redraws the lobby skill buttons.
    static inline Event<void()> RefreshSkillInfo;
    // Redraws the hero selection marks. Nothing raises it yet.
    static inline Event<void()> RefreshPlayerSelectUI;
    // Marks the selected hero.
    static inline Event<void(int index)> SetPlayerSelectUI;
    // Redraws a hero's hit-point ratio.
    static inline Event<void(ePlayerType playerType, float ratio)> RefreshPlayerHpUI;
    // Plays a hero face animation.
    static inline Event<void(ePlayerType playerType, FaceState state)> FaceUIAnimation;
    // The seconds until a skill can be cast again, and the whole wait.
    static inline Event<void(int tid, float curCool, float maxCool)> ChangeSkillCool;
    // Greys out the skill of a dead hero.
    static inline Event<void(int tid)> DeadSkillCool;
    // A skill ends.
    static inline Event<void(int tid, int useID)> EndSkill;
    // A skill's first impact. `tf` is its position, and `useID` identifies the casting unit.
    static inline Event<void(Object* tf, int tid, int useID)> ImpactSkill;
    // A skill hits for the second time.
    static inline Event<void(Object* tf, int tid, int useID)> ImpactSkill2;
    // A transformed hero's clip has reached one of its marks.
    static inline Event<void(int tid, int useID, int index)> TransformSkill;
    // An effect of a skill has landed.
    static inline Event<void(Vec2 pos, int tid, int useID)> HitEffect;
    // Shows an on-hit buff effect.
    static inline Event<void(int tid, WorldUnit* unit, Vec2 pos)> OnHitBuffEffect;

    // ---- Stages, their toasts and rewards ----

    // Shows or hides the exit button of the stage header.
    static inline Event<void(bool show)> ShowStageInfoExit;
    // Redraws the sleep screen's stage.
    static inline Event<void()> RefreshSleepModStage;
    // Adds a reward to the sleep screen.
    static inline Event<void(const RewardResult& rewardResult)> RefreshSleepModReward;
    // Adds a reward to the running basic-stage totals.
    static inline Event<void(const RewardResult& rewardResult)> RefreshBasicStageTotalReward;
    // Redraws the reward totals.
    static inline Event<void()> RefreshTotalReward;
    // Redraws the cleared-stage count.
    static inline Event<void()> RefreshTotalClearStage;
    // Plays the reward box animation.
    static inline Event<void()> RewardBoxPlay;
    // Shows the stage-clear toast.
    static inline Event<void()> OpenStageClearFlowUI;
    // Shows the first-clear toast.
    static inline Event<void()> OpenStageFirstClearFlowUI;
    // Shows the wave number toast.
    static inline Event<void(int wave)> OpenStageWaveInfoFlowUI;
    // Shows or hides the stage-failed display.
    static inline Event<void(bool open)> OpenStageFailedUI;
    // Shows how an arena fight ended.
    static inline Event<void(bool win, int64_t rank, int64_t score)> PvpStageResultFlowUI;

    // ---- The roulette ----

    // Turns the roulette to what the server drew.
    static inline Event<void(const RouletteRes& res)> PlayRoulette;

    // ---- The card event and the roguelike ----

    // Plays a card effect at a position.
    static inline Event<void(Vec2 pos, int tid)> GetEventCardEffect;
    // Shows the roguelike start deck.
    static inline Event<void()> ShowRoguelikeStartDeck;
    // Selects the roguelike start hero.
    static inline Event<void(int player)> SelectRoguelikeStartPlayer;

    // ---- Questions ----

    // Whether the virtual joystick is paused.
    static inline Link<bool()> GetPauseDPad{"GetPauseDPad"};
    // Whether another content mode may be entered now.
    static inline Link<bool()> IsPossibleChangeContent{"IsPossibleChangeContent"};
    // Whether skills are cast automatically.
    static inline Link<bool()> GetAutoSkill{"GetAutoSkill"};
    // Whether the player wants to try the next stage.
    static inline Link<bool()> IsTryStage{"IsTryStage"};
    // How many cards of a kind were collected.
    static inline Link<int(int type)> GetCardCount{"GetCardCount"};
    // The zoom step that the player chose.
    static inline Link<int()> GetCamType{"GetCamType"};
};
using GlobalEvent = GlobalEvents<>;
