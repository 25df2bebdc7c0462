/*
 * Ties the summed stats to a player's live records. Each record that can change is followed
 * together with the sources it feeds; a change rereads those sources, and if their gains differ,
 * the heroes' shared stats are rewritten in place and the total power is compared with the last
 * one. A changed total is stored at once but reported by a task later in the frame, which gathers
 * several changes into one message. FightWith switches the sources that depend on presets to a
 * lineup, which stays in force for later rereads.
 */
#include "game/battle/stats/PlayerAttributeController.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/HeroCalls.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

using enum eStatSource;

// The variable exists for its initializer, which hands UserDataManager the factory for this class
// at program start.
[[maybe_unused]] static const bool joined = (
    UserDataManager::makePlayerAttribute =
        [](const Shared<UserInfoClient>& user) { return std::make_shared<PlayerAttributeController>(user); },
    true);

static int64_t Now() {
    return TimeManager::I().GetUnixServerTime();
}

PlayerAttributeController::PlayerAttributeController(Shared<UserInfoClient> user)
    : AttributeController(*user, Now()), mUser(std::move(user)) {
    // The stats must exist before RefreshAttrs, which looks them up and writes into them. The
    // first total is stored directly, so that it isn't announced as a gain.
    for (ePlayerType hero : heroes) unitStats[hero] = std::make_shared<UnitStat>();
    RefreshAttrs();
    if (IsSignedIn()) mUser->total_power = TotalPower();
    FollowUser();
}

bool PlayerAttributeController::IsSignedIn() const {
    // Compares the identity of the record object and does so on every call, so a controller whose
    // user has been replaced stops announcing.
    return mUser == UserDataManager::I().userInfo;
}

// ---- Updating the sources when records change ----

template <class T>
void PlayerAttributeController::Follow(ObservableList<T>& records, Sources sources) {
    records.changed.Add(mScope, [this, sources](auto&&...) { Refresh(sources); });
}

template <class T>
void PlayerAttributeController::Follow(const Observable<T>& value, Sources sources) {
    value.Follow(mScope, [this, sources](auto&) { Refresh(sources); });
}

void PlayerAttributeController::FollowPresets(auto& presets, eStatSource source) {
    // Switching to another preset and editing the one in use can both change the gains.
    Follow(presets.activePresetID, {source});
    Follow(presets.presets, {source});
}

void PlayerAttributeController::FollowUser() {
    UserInfoClient& user = *mUser;
    // A record may feed several sources: a card's level counts both for owning the card and for
    // fighting with it. BaseValues isn't followed, since it comes from the tables alone.
    Follow(user.playerInfos, {OwnedCards, SelectedCards});
    Follow(user.playerEnchantInfos, {Training});
    Follow(user.userStatInfos, {StatLevels});
    Follow(user.userBreakLimitInfo, {Fitness});
    Follow(user.equipmentInfos, {OwnedGear, WornGear});
    Follow(user.playerEquipmentInfos, {WornGear});
    Follow(user.ruzazEquipmentInfos, {OwnedAccessories, WornAccessories});
    Follow(user.ruzazInfos, {Butlers});
    Follow(user.zirevInfos, {Ornaments});
    Follow(user.playerIconInfos, {Icons});
    Follow(user.artifactInfos, {Artifacts});
    Follow(user.buffInfos, {TimedBuffs});
    Follow(user.user_tier, {Promotion});
    Follow(user.war_cry_lv, {WarCry});
    Follow(user.stickerCollectInfos, {Stickers});
    Follow(user.spacePoliceInfo.statInfos, {SpacePolice});
    Follow(user.puzzleInfos, {Puzzles});
    Follow(user.puzzlePieceInfos, {Puzzles});
    Follow(user.limitStatInfos, {LimitStats});
    FollowPresets(user.userPlayerEquipInfo, SelectedCards);
    FollowPresets(user.userRuzazEquipmentInfo, WornAccessories);
    FollowPresets(user.userTitleInfo, Titles);
    FollowPresets(user.userArtifactInfo, Artifacts);
    FollowPresets(user.userPuzzlePieceEquipInfo, Puzzles);

    // An opponent in the arena keeps his advertisement buffs for the whole fight.
    if (!IsSignedIn()) return;
    Merged<AdBuffInfo>.Add(mScope, [this](auto&, auto&) { Refresh({AdBuffs}); });
    // A buff runs out without any change to its record, so the passing of time has to trigger a
    // reread too.
    TimeManager::RefreshTimeEvent.Add(mScope, [this](DateTime) { Refresh({AdBuffs}); });
}

bool PlayerAttributeController::Reread(eStatSource source) {
    return AttributeController::Reread(source, *mUser, Now(), mLineup ? &*mLineup : nullptr);
}

void PlayerAttributeController::Refresh(const Sources& sources) {
    bool changed = false;
    // `|=` doesn't short-circuit, so each source is reread even after one has changed.
    for (eStatSource source : sources) changed |= Reread(source);
    if (!changed) return;
    RefreshAttrs();
    // The power leaves out the buffs of skills, so they can't change it. Looking at the first
    // source is enough because TimedBuffs is followed on its own.
    if (sources.front() != TimedBuffs) RefreshAttrsPower();
}

// ---- The heroes ----

void PlayerAttributeController::FightWith(Lineup lineup) {
    mLineup = std::move(lineup);
    // These are the sources that consult the lineup; the others read the same with or without it.
    for (eStatSource source : {SelectedCards, WornAccessories, Titles, Artifacts, Puzzles}) Reread(source);
    RefreshAttrs();
    // Announces what the player has changed in his active presets during a fight with others.
    RefreshAttrsPower();
}

void PlayerAttributeController::RefreshAttrs() {
    // `first` refers to the live stats, which the loop overwrites in place, so the comparison at
    // the end sees the new values.
    const UnitStat& first = *unitStats.at(heroes.front());
    auto before = std::pair(first.pierce, first.defence);
    for (auto& [hero, live] : unitStats) {
        UnitStat stat = StatOf(hero, false);
        // StatOf doesn't fill these hit points. Without carrying them over, every refresh during a
        // fight would reset them to 0.
        stat.curHp = live->curHp;
        stat.viewMaxHp = live->viewMaxHp;
        stat.totalPower = PowerOf(hero);
        *live = std::move(stat);
    }
    if (before != std::pair(first.pierce, first.defence)) PierceOrDefenceChanged();
}

// ---- The total power ----

void PlayerAttributeController::RefreshAttrsPower() {
    if (!IsSignedIn()) return;
    bool isOfMode = mLineup && !mLineup->presets.empty();
    // With a mode's presets in the lineup, the own sums describe that mode. A temporary controller
    // without a lineup then reckons with the active presets.
    BigInteger total = isOfMode ? AttributeController(*mUser, Now()).TotalPower() : TotalPower();
    BigInteger before = std::exchange(mUser->total_power, total);
    if (mUser->total_power == before) return;
    UserState::MarkChanged();
    GlobalEvent::RefreshRuzazStat();
    // Only the first change starts a task, with the total from before it. If the power goes from
    // 100 to 120 and then to 150, one report shows a gain of 50.
    if (!std::exchange(mReportIsDue, true)) mScope.Run(ReportPower(before));
}

Task<> PlayerAttributeController::ReportPower(BigInteger before) {
    co_await Until([] { return true; }, {}, Phase::AfterLateUpdate);
    // Cleared before the early return, or a total that went back to its old value would block all
    // later reports.
    mReportIsDue = false;
    BigInteger total = mUser->total_power;
    if (total == before || !IsSignedIn()) co_return;
    bool up = total > before;
    // The difference is passed as a positive number, and `up` tells its direction.
    AppManager::I().OpenPowerInfoFlowUI(UICommonMethod::GetResourceUnit(before),
                                        UICommonMethod::GetResourceUnit(up ? total - before : before - total), up);
    GlobalEvent::RefreshTotalPowerEvent();
    Network::SendUserTotalPower(total.ToString());
}
