// Artifacts. Each one is unique: it is received closed, gets its random stats when opened, and is worn or dismantled.
#include "game/records/calls/CollectionCalls.h"
#include "game/tables/CollectionTables.h"
#include "server/Calls.h"
#include "server/Growth.h"
#include "server/Mail.h"

// Turns artifact rewards into held artifacts and serves the requests that open, lock, wear and
// dismantle them. A granted artifact gets its uid from a counter on the user, and opening it rolls
// its stat lines one after another. Presets refer to artifacts by uid, so an artifact must be out
// of all presets before it is dismantled. Opening, locking, wearing and dismantling begin with
// this lookup, which refuses a uid that the user doesn't hold.
static Shared<ArtifactInfo> Artifact(const Caller& caller, int64_t uid) {
    return Require(FindHeld<ArtifactInfo>(caller.user, uid), eResult::not_have_artifact);
}

static bool Holds(const EquipArtifactPresetInfo& preset, int64_t uid) {
    return Exists(preset.artifactEquipInfos, [&](auto& worn) { return worn->artifact_uid == uid; });
}

// Worn artifacts don't count.
static int64_t RoomLeft(const UserInfo& user) {
    // Null as long as the player has no record of extra room, which counts as no expansion.
    auto bought = FindHeld<LimitCountInfo>(user, eLimitType::artifact_inventory);
    int capacity = Row<tc_limit_count>(eLimitType::artifact_inventory).Capacity(bought ? bought->expand_count : 0);
    // Only the active preset frees room, so switching presets can change the result.
    auto worn = std::ssize(ActivePreset(user, user.userArtifactInfo)->artifactEquipInfos);
    // With a capacity of 100, 5 worn and 103 held, 100 + 5 - 103 leaves room for 2. Taking
    // artifacts off can push the difference below 0, which counts as no room.
    return std::max<int64_t>(0, capacity + worn - std::ssize(user.artifactInfos));
}

// Artifacts that don't fit into the inventory are sent by mail.
static bool GrantArtifacts(Caller& caller, const RewardInfo& reward) {
    auto& user = caller.user;
    int tid = Row<tc_artifact>(reward.sub_type).TID;
    // Must be found out before the loop below adds artifacts of this kind.
    bool hadNone = !Exists(user.artifactInfos, [&](auto& held) { return held->tid == tid; });
    // The smaller value is chosen before the conversion, so a huge reward can't overflow the
    // 64-bit number.
    int64_t fitting = std::min<BigInteger>(reward.GetValue(), RoomLeft(user)).ToInt64();
    for (int64_t i = 0; i < fitting; ++i) {
        // The counter is raised first and isn't lowered when an artifact is removed here, so uids
        // aren't used twice.
        user.artifactInfos.push_back(std::make_shared<ArtifactInfo>(ArtifactInfo{++user.last_artifact_uniqueid, tid}));
        caller.rewardResult.artifactInfos.push_back(user.artifactInfos.back());
    }
    caller.Count(eQuestActionType::원석획득하기, fitting);

    // With a reward of 5 and room for 3, the remaining 2 go by mail.
    RewardInfo rest{reward.main_type, tid, reward.GetValue() - fitting};
    if (rest.GetValue() > 0) {
        SendMail(caller, "스톤 보관함이 가득 찼습니다.", "자리가 없어 받지 못한 스톤입니다.", {rest},
                 Const::default_over_item_expire_time);
        caller.rewardResult.sendMailRewardInfos.push_back(std::make_shared<RewardInfo>(rest));
    }
    // True if the player got his first artifact of this kind. A reward that went entirely by mail
    // doesn't count.
    return hadNone && fitting > 0;
}

// Makes GrantArtifacts responsible for rewards of this main type.
static const Granting artifacts{eRewardMainType::artifact, GrantArtifacts};

static ArtifactAbilityInfo RollLine(Realm& realm, const tc_artifact& kind, const Records<ArtifactAbilityInfo>& lines) {
    auto options = TableMgr::GetAllList<tc_artifact_option_value>();
    auto& option = *realm.Draw(options, [&](auto& row) {
        // How many of the lines rolled so far have this stat.
        auto same = std::ranges::count_if(lines, [&](auto& line) { return line->statType == row->STAT_TYPE; });
        // The weight 0 rules an option out. With MAX_COUNT 2, a stat that already stands on two
        // lines can't be drawn a third time.
        return row->TIER <= kind.TIER && same < row->MAX_COUNT ? row->PROB : 0;
    });
    // The line is numbered by the count of lines before it, starting at 0. The + 1 makes the top
    // value reachable: a DIVIDE_COUNT of 10 gives the steps 0 to 10.
    return {int(lines.size()), option.TIER, option.STAT_TYPE, option.Value(int(realm.Roll(option.DIVIDE_COUNT + 1)))};
}

static OpenArtifactRes OpenArtifact(Caller& caller, const OpenArtifactReq& request) {
    auto artifact = Artifact(caller, request.artifact_uid);
    auto& kind = Row<tc_artifact>(artifact->tid);
    auto& lines = artifact->abilityInfos;
    // Opening an open artifact changes nothing, since the reply to the first call may have been lost.
    while (!artifact->open && std::ssize(lines) < kind.OPTION_COUNT) {
        // Each roll sees the lines before it, which is how the limit for equal stats works.
        lines.push_back(std::make_shared<ArtifactAbilityInfo>(RollLine(caller.realm, kind, lines)));
    }
    artifact->open = true;
    return {.artifactInfo = artifact};
}

static LockArtifactRes LockArtifact(Caller& caller, const LockArtifactReq& request) {
    auto artifact = Artifact(caller, request.artifact_uid);
    // This is a switch, so sending the same request twice restores the old state.
    artifact->Lock = !artifact->Lock;
    return {.artifactInfo = artifact};
}

static EquipArtifactRes EquipArtifact(Caller& caller, const EquipArtifactReq& request) {
    Require(Artifact(caller, request.artifact_uid)->open, eResult::invalid_request);
    auto preset = ActivePreset(caller.user, caller.user.userArtifactInfo);
    Require(!Holds(*preset, request.artifact_uid), eResult::already_equiped_artifact);
    // Searches for the lowest free place. If 0 and 2 are taken, the new artifact goes to 1. If all
    // are taken, the search ends at the maximum and is refused below.
    int place = 0;
    while (Exists(preset->artifactEquipInfos, [&](auto& worn) { return worn->equip_index == place; })) ++place;
    Require(place < Const::max_artifact_equip_count, eResult::max_equip_artifact_count);
    preset->artifactEquipInfos.push_back(
        std::make_shared<ArtifactEquipInfo>(ArtifactEquipInfo{place, request.artifact_uid}));
    return {.equipArtifactPresetInfo = preset};
}

static UnequipArtifactRes UnequipArtifact(Caller& caller, const UnequipArtifactReq& request) {
    auto preset = ActivePreset(caller.user, caller.user.userArtifactInfo);
    auto isIt = [&](auto& worn) { return worn->artifact_uid == request.artifact_uid; };
    // The number of removed entries serves as the condition, so 0 means that the artifact wasn't
    // worn.
    Require(std::erase_if(preset->artifactEquipInfos, isIt), eResult::not_equiped_artifact);
    return {.equipArtifactPresetInfo = preset};
}

static DecompositionArtifactRes DecompositionArtifact(Caller& caller, const DecompositionArtifactReq& request) {
    Require(!request.artifact_uids.empty(), eResult::not_have_artifact);
    for (int64_t uid : request.artifact_uids) {
        auto artifact = Artifact(caller, uid);
        Require(!artifact->Lock, eResult::invalid_request);
        // Looks at all presets, not just the active one, since an inactive preset would otherwise
        // keep a uid that no longer exists.
        Require(!Exists(caller.user.userArtifactInfo.presets, [&](auto& preset) { return Holds(*preset, uid); }),
                eResult::already_equiped_artifact);
        // Removed inside the loop, so a uid that is listed twice fails at its second lookup and
        // isn't paid twice.
        RemoveHeld<ArtifactInfo>(caller.user, uid);
        // The shared pointer keeps the record alive after its removal, so its tid can still be
        // read.
        caller.Grant(Row<tc_artifact>(artifact->tid).DecompositionRewards());
    }
    caller.Count(eQuestActionType::원석분해하기, std::ssize(request.artifact_uids));
    return {.removedArtifactUIDs = request.artifact_uids};
}

static const Calls calls{OpenArtifact, LockArtifact, EquipArtifact, UnequipArtifact, DecompositionArtifact};
