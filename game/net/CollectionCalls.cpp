/*
 * Sends the requests that change presets, titles, artifacts, stickers, space police steps and
 * puzzle pieces, and merges what the server returns into the player's records. Nothing is changed
 * ahead of the reply: a sender passes its request, a success callback and the call's rules to
 * Send, and the callback does the rest. The senders that switch the active preset share Activate,
 * which also leaves its call in the Session, where IsPresetChanging finds it.
 */
#include "game/net/CollectionCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/GrowthCall.h"
#include "game/net/Session.h"

namespace Network {

// ---- Presets ----

Sent<ChangePresetRes> SendChangePreset(int preset, ePresetType type, int idx) {
    auto success = [](auto& res) { Merge(res.preset); };
    return Send<ChangePresetRes>(ChangePresetReq{.preset = preset, .type = type, .idx = idx}, success,
                                 {.retry = 600ms});
}

Sent<ChangePresetNameRes> SendChangePresetName(int preset, const std::string& name) {
    auto success = [](auto& res) { Merge(res.preset); };
    return Send<ChangePresetNameRes>(ChangePresetNameReq{.preset = preset, .name = name}, success, {.retry = 600ms});
}

// `presets` are those of one kind, such as `&UserInfoClient::userTitleInfo`.
template <class Req, class Res>
static Sent<Res> Activate(int preset, auto presets) {
    // For SendSetTitlePreset(3) the request carries 3, and on success the reply's activePresetID
    // is written into User().userTitleInfo. Until then the client keeps the old id.
    auto success = [=](auto& res) {
        // Reply types differ by kind. Where one has equipArtifactPresetInfo, it is merged too; for
        // the others this statement is dropped at compile time, which works because the lambda is
        // generic.
        if constexpr (requires { res.equipArtifactPresetInfo; }) Merge(res.equipArtifactPresetInfo);
        (User().*presets).activePresetID = res.activePresetID;
    };
    // A copy, so that setting followsAll leaves `growth` unchanged for the other senders.
    CallRules rules = growth;
    rules.followsAll = true;
    auto call = Send<Res>(Req{.preset = preset}, success, rules);
    // The Session remembers one change, the latest, whatever its kind. IsPresetChanging therefore
    // answers for all kinds together.
    Session::I().presetChange = call;
    return call;
}

Sent<SetPlayerEquipPresetRes> SendSetPlayerEquipPreset(int preset) {
    return Activate<SetPlayerEquipPresetReq, SetPlayerEquipPresetRes>(preset, &UserInfoClient::userPlayerEquipInfo);
}

Sent<SetTitlePresetRes> SendSetTitlePreset(int preset) {
    return Activate<SetTitlePresetReq, SetTitlePresetRes>(preset, &UserInfoClient::userTitleInfo);
}

Sent<SetRuzazEquipmentPresetRes> SendSetRuzazEquipmentPreset(int preset) {
    return Activate<SetRuzazEquipmentPresetReq, SetRuzazEquipmentPresetRes>(preset,
                                                                            &UserInfoClient::userRuzazEquipmentInfo);
}

Sent<SetArtifactPresetRes> SendSetArtifactPreset(int preset) {
    return Activate<SetArtifactPresetReq, SetArtifactPresetRes>(preset, &UserInfoClient::userArtifactInfo);
}

Sent<SetPuzzlePresetRes> SendSetPuzzlePreset(int preset) {
    return Activate<SetPuzzlePresetReq, SetPuzzlePresetRes>(preset, &UserInfoClient::userPuzzlePieceEquipInfo);
}

bool IsPresetChanging() {
    auto& session = Session::I();
    // The Session keeps a call after it has ended, so its presence alone proves nothing and IsOver
    // must be asked. The catch-up covers a lost reply: that call no longer runs, but the client
    // learns only from the login which preset the server has active.
    return session.catchUp.IsBehind() || (session.presetChange && !session.presetChange->IsOver());
}

// ---- Titles ----

Sent<RandomTitleStatRes> SendRandomTitleStat(int preset) {
    // The client rolls nothing itself; the new stats arrive in the reply's preset, along with the
    // changed resources. The sound belongs to a roll that succeeded.
    auto success = [](auto& res) {
        Merge(res.resourceInfos, res.preset, res.questUpdateInfo);
        Play(SOUND::title_stat);
    };
    return Send<RandomTitleStatRes>(RandomTitleStatReq{.preset = preset}, success, {.retry = 600ms});
}

Sent<TitleStatLockRes> SendTitleStatLock(int preset, int tid, bool Lock) {
    // The lock isn't flipped locally. The returned preset carries the line's new state.
    auto success = [](auto& res) { Merge(res.preset); };
    return Send<TitleStatLockRes>(TitleStatLockReq{.preset = preset, .tid = tid, .Lock = Lock}, success,
                                  {.retry = 600ms});
}

// ---- Artifacts ----

Sent<OpenArtifactRes> SendOpenArtifact(int64_t artifact_uid) {
    auto success = [](auto& res) { Merge(res.artifactInfo); };
    return Send<OpenArtifactRes>(OpenArtifactReq{.artifact_uid = artifact_uid}, success, growth);
}

Sent<LockArtifactRes> SendLockArtifact(int64_t artifact_uid) {
    auto success = [](auto& res) { Merge(res.artifactInfo); };
    return Send<LockArtifactRes>(LockArtifactReq{.artifact_uid = artifact_uid}, success, growth);
}

Sent<EquipArtifactRes> SendEquipArtifact(int64_t artifact_uid) {
    // The request names only the artifact; the returned preset shows which slot it got.
    auto success = [](auto& res) { Merge(res.equipArtifactPresetInfo, res.questUpdateInfo); };
    return Send<EquipArtifactRes>(EquipArtifactReq{.artifact_uid = artifact_uid}, success, growth);
}

Sent<UnequipArtifactRes> SendUnequipArtifact(int64_t artifact_uid) {
    auto success = [](auto& res) { Merge(res.equipArtifactPresetInfo); };
    return Send<UnequipArtifactRes>(UnequipArtifactReq{.artifact_uid = artifact_uid}, success, {.retry = 600ms});
}

Sent<DecompositionArtifactRes> SendDecompositionArtifact(const std::vector<int64_t>& artifact_uids) {
    auto success = [](auto& res) {
        // The reply names the artifacts that are gone, and only those are removed. If 4 and 5 were
        // sent and the reply lists just 4, then 5 stays with the player.
        for (int64_t uid : res.removedArtifactUIDs) RemoveHeld<ArtifactInfo>(User(), uid);
        Merge(res.rewardResult, res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
        Play(SOUND::stone_decomposition);
    };
    return Send<DecompositionArtifactRes>(DecompositionArtifactReq{.artifact_uids = artifact_uids}, success, growth);
}

// ---- Stickers ----

Sent<EnableStickerCollectRes> SendEnableStickerCollect(int collect_tid, int sticker_tid) {
    // Sticker and collection records come from the same reply and are merged together, so that
    // neither is shown without the other's change.
    auto success = [](auto& res) { Merge(res.stickerInfos, res.stickerCollectInfo); };
    return Send<EnableStickerCollectRes>(
        EnableStickerCollectReq{.collect_tid = collect_tid, .sticker_tid = sticker_tid}, success, growth);
}

Sent<DecompositionStickerRes> SendDecompositionSticker() {
    // The request has no parameters, so the server picks the stickers, and the reply tells what
    // has become of them. The player gets a plain message here, while SendChangeSticker opens the
    // reward popup.
    auto success = [](auto& res) {
        Merge(res.stickerInfos, res.rewardResult, res.questUpdateInfo);
        AppManager::I().OpenGlobalUI_BtnMsg1(LocalizeHelper::GetText("스티커를 분해하였습니다."),
                                             LocalizeHelper::GetText("확인"), {}, true, false);
    };
    return Send<DecompositionStickerRes>(DecompositionStickerReq{}, success, {.retry = 600ms});
}

Sent<ChangeStickerRes> SendChangeSticker() {
    auto success = [](auto& res) {
        Merge(res.resourceInfo, res.rewardResult, res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return Send<ChangeStickerRes>(ChangeStickerReq{}, success, {.retry = 600ms});
}

// ---- The space police ----

static constexpr auto takeSpacePolice = [](auto& res) {
    // Serves both senders below although their replies are different types: the generic lambda
    // takes a reply that has these three fields. A field renamed in one of them breaks the build,
    // not the game.
    Merge(res.resourceInfo, res.rewardResult, res.spacePoliceInfo);
};

Sent<SpacePoliceLevelUpRes> SendSpacePoliceLevelUp(int step, int index) {
    return Send<SpacePoliceLevelUpRes>(SpacePoliceLevelUpReq{.step = step, .index = index}, takeSpacePolice,
                                       {.retry = 300ms});
}

Sent<SpacePoliceResetRes> SendSpacePoliceReset() {
    return Send<SpacePoliceResetRes>(SpacePoliceResetReq{}, takeSpacePolice, {.retry = 300ms});
}

// ---- Puzzles ----

Sent<EquipPuzzlePieceRes> SendEquipPuzzlePiece(int puzzle_tid, int slot, int piece_tid) {
    // Preset and puzzle are both merged, because equipping a piece can change the puzzle's own
    // record too.
    auto success = [](auto& res) { Merge(res.preset, res.puzzleInfo); };
    return Send<EquipPuzzlePieceRes>(
        EquipPuzzlePieceReq{.puzzle_tid = puzzle_tid, .slot = slot, .piece_tid = piece_tid}, success, {.retry = 300ms});
}

Sent<EnchantPuzzlePieceRes> SendEnchantPuzzlePiece(int tid, int count) {
    auto success = [](auto& res) { Merge(res.puzzlePieceInfo, res.puzzleInfo, res.resourceInfo, res.questUpdateInfo); };
    return Send<EnchantPuzzlePieceRes>(EnchantPuzzlePieceReq{.tid = tid, .count = count}, success, {.retry = 300ms});
}

Sent<BreakLimitPuzzlePieceRes> SendBreakLimitPuzzlePiece(int tid) {
    // This reply carries a list of piece records, whereas enchanting and decomposing return a
    // single one.
    auto success = [](auto& res) { Merge(res.puzzlePieceInfos, res.questUpdateInfo); };
    return Send<BreakLimitPuzzlePieceRes>(BreakLimitPuzzlePieceReq{.tid = tid}, success, {.retry = 300ms});
}

Sent<DecomposePuzzlePieceRes> SendDecomposePuzzlePiece(int tid, int count) {
    // Pieces are addressed by tid and count, so unlike with artifacts no record is removed by uid;
    // the returned one is merged. The popup follows the merge, when the player already holds the
    // reward.
    auto success = [](auto& res) {
        Merge(res.puzzlePieceInfo, res.rewardResult, res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return Send<DecomposePuzzlePieceRes>(DecomposePuzzlePieceReq{.tid = tid, .count = count}, success,
                                         {.retry = 300ms});
}

}  // namespace Network
