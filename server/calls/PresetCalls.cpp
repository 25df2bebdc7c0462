// Presets of all kinds, and the random stats of titles, which each preset has of its own.
#include "engine/draw/Utf8.h"
#include "game/core/ui/UtilHelper.h"
#include "game/records/calls/CollectionCalls.h"
#include "game/tables/StatTables.h"
#include "server/Calls.h"
#include "server/Growth.h"

// ---- Presets ----

static void RequirePreset(const UserInfo& user, ePresetType type, int index) {
    // The presets found here are dropped. The lookups run only so that an index without a preset
    // stops the call before ChangePreset stores it.
    switch (type) {
        case ePresetType::player:
            PresetOf<PlayerEquipPreset>(user, index);
            return;
        case ePresetType::title:
            PresetOf<TitlePreset>(user, index);
            return;
        case ePresetType::ruzaz_equipment:
            PresetOf<RuzazEquipmentPreset>(user, index);
            return;
        case ePresetType::artifact:
            PresetOf<EquipArtifactPresetInfo>(user, index);
            return;
        case ePresetType::puzzle:
            PresetOf<EquipPuzzlePiecePresetInfo>(user, index);
            return;
    }
    // The type comes from the client and may be a number outside the enum. Such a value matches no
    // case and is refused here.
    throw Refusal{eResult::invalid_request};
}

static ChangePresetRes ChangePreset(Caller& caller, const ChangePresetReq& request) {
    // Both the main preset and the index it shall point to are checked before anything is written.
    auto preset = PresetOf<MainPreset>(caller.user, request.preset);
    RequirePreset(caller.user, request.type, request.idx);
    // A main preset holds one entry for each type. A missing entry is added with its type, and an
    // existing one only gets the new index. The active preset of that kind isn't switched here;
    // SetPreset does that.
    FindOrAdd(preset->infos, [&](auto& info) { return info->type == request.type; }, {request.type})->index =
        request.idx;
    return {.preset = preset};
}

// The name must fit on the preset's tab.
static ChangePresetNameRes ChangePresetName(Caller& caller, const ChangePresetNameReq& request) {
    auto preset = PresetOf<MainPreset>(caller.user, request.preset);
    // The length is counted in characters, not bytes. A Korean syllable takes three bytes in UTF-8
    // but counts as one here.
    auto name = FromUtf8(request.name);
    // An empty name has no character other than a blank, so the first condition refuses it
    // together with names made only of blanks. Blanks between words are allowed, unlike in a
    // player's name.
    Require(name.find_first_not_of(U' ') != name.npos && std::ssize(name) <= Const::MAX_NICK_NAME_LENGTH &&
                std::ranges::none_of(name, [](char32_t c) { return c < U' '; }) &&
                UtilHelper::BadWordFilter(request.name).start < 0,
            eResult::cant_use_nick);
    preset->name = request.name;
    return {.preset = preset};
}

// Makes a preset the active one of its kind, such as `&UserInfo::userPlayerEquipInfo`.
template <auto presets, class Req, class Res>
static Res SetPreset(Caller& caller, const Req& request) {
    auto& kind = caller.user.*presets;
    // The preset's type is derived from the list inside `kind`, so the member pointer alone
    // decides which presets are searched. The lookup comes before the assignment so that a bad
    // index can't become active.
    auto preset = PresetOf<typename decltype(kind.presets)::value_type::element_type>(caller.user, request.preset);
    Res reply;
    reply.activePresetID = kind.activePresetID = request.preset;
    // Decided at compile time: only a reply type that has this field gets the preset itself, and
    // the others carry just the index.
    if constexpr (requires { reply.equipArtifactPresetInfo; }) reply.equipArtifactPresetInfo = preset;
    return reply;
}

// ---- Titles ----

static RandomTitleStatRes RandomTitleStat(Caller& caller, const RandomTitleStatReq& request) {
    auto preset = PresetOf<TitlePreset>(caller.user, request.preset);
    auto& titles = caller.user.userTitleInfo.titleInfos;
    auto options = TableMgr::GetAllList<tc_title_stat_option>();
    int locked = 0;
    for (auto& title : titles) {
        // Each title the player owns has one line in this preset. A title gained since the last
        // roll gets its line here.
        auto line = FindOrAdd(preset->statInfos, [&](auto& held) { return held->tid == title->tid; }, {title->tid});
        if (line->stat_lock) {
            ++locked;
        } else {
            // Options are drawn by their PROB, for each unlocked title separately, so two titles
            // may get the same one.
            line->stat_tid = caller.realm.Draw(options, [](auto& row) { return row->PROB; })->TID;
        }
    }
    // This refuses a roll when every title is locked, and also when there are no titles, since 0 <
    // 0 is false. The check and the price both need the number of locked lines, so they follow the
    // loop.
    Require(locked < std::ssize(titles), eResult::invalid_request);
    caller.Pay(tc_title_stat_option::RollResource(), tc_title_stat_option::RollCost(locked));
    caller.Count(eQuestActionType::칭호재설정);
    return {.preset = preset};
}

static TitleStatLockRes TitleStatLock(Caller& caller, const TitleStatLockReq& request) {
    auto preset = PresetOf<TitlePreset>(caller.user, request.preset);
    // Unlike the roll, this doesn't add a missing line: a title that has none in this preset is
    // refused.
    auto line = Find(preset->statInfos, [&](auto& held) { return held->tid == request.tid; });
    Require(line, eResult::invalid_request)->stat_lock = !request.Lock;
    return {.preset = preset};
}

static const Calls calls{
    ChangePreset,
    ChangePresetName,
    SetPreset<&UserInfo::userPlayerEquipInfo, SetPlayerEquipPresetReq, SetPlayerEquipPresetRes>,
    SetPreset<&UserInfo::userTitleInfo, SetTitlePresetReq, SetTitlePresetRes>,
    SetPreset<&UserInfo::userRuzazEquipmentInfo, SetRuzazEquipmentPresetReq, SetRuzazEquipmentPresetRes>,
    SetPreset<&UserInfo::userArtifactInfo, SetArtifactPresetReq, SetArtifactPresetRes>,
    SetPreset<&UserInfo::userPuzzlePieceEquipInfo, SetPuzzlePresetReq, SetPuzzlePresetRes>,
    RandomTitleStat,
    TitleStatLock,
};
