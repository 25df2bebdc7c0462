// The main presets, one at a time: its name, and which of the player's parties, accessories, artifacts, titles and
// puzzles it takes. What these hold is changed in their own screens, to which this one leads.
#include "engine/ui/InputField.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/util/Const.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/ui/growth/PresetBar.h"
#include "game/ui/modes/EntryWidgets.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

class PresetPopup : public UIBase {
    COMPONENT(PresetPopup, mainPresets, idInputField, playerPresets, ruzazEquipmentPresets, titlePresets,
              artifactPresets, puzzlePresets, playerSlots, ruzazEquipmentSlots, artifactSlots, titleSlots,
              shortcuts)
    ACTIONS(PresetPopup, SetInfo, OnClickPreset, OnClickChangePresetName, OnClickShortcut)

public:
    void SetInfo();
    // Shows this main preset; nothing is sent.
    void OnClickPreset(int idx);
    void OnClickChangePresetName();
    void OnClickShortcut(int index) { ContentsManager::MoveContents(places[index].contents, places[index].shortCut); }

private:
    void OnShow() override;
    // Fills the bar of a kind, and tells which of its presets is taken.
    int Offer(PresetBar& bar, ePresetType type, size_t count);
    void SetPlayerInfo();
    void SetRuzazEquipmentInfo(int index);
    void SetTitleInfo(int index);
    void SetArtifactInfo(int index);

    static UserInfoClient& User() { return *UserDataManager::I().userInfo; }
    Shared<MainPreset> Shown() const { return FindHeld<MainPreset>(User(), mainPresetIndex); }

    static constexpr ContentsManager::Place places[] = {{eLimitContentsType::player, 0},
                                                        {eLimitContentsType::ruzaz_equipment},
                                                        {eLimitContentsType::title},
                                                        {eLimitContentsType::artifact}};

    Ref<MainPresetBar> mainPresets;
    Ref<InputField> idInputField;
    Ref<PresetBar> playerPresets, ruzazEquipmentPresets, titlePresets, artifactPresets, puzzlePresets;
    Ref<RewardRow> playerSlots;
    Ref<Repeater> ruzazEquipmentSlots, artifactSlots;
    Ref<AbilityList> titleSlots;
    // In the order of the places.
    std::vector<Ref<Object>> shortcuts;

    int mainPresetIndex = 0;
};

void PresetPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { SetInfo(); });
    idInputField->maxLength = Const::MAX_NICK_NAME_LENGTH;
    for (size_t i = 0; i < std::size(places); ++i)
        shortcuts.at(i)->SetActive(ContentsManager::CanMoveContents(places[i].contents));
    OnClickPreset(0);
}

// Only here is the field written, so that no reply takes away what the player is typing.
void PresetPopup::OnClickPreset(int idx) {
    mainPresetIndex = idx;
    idInputField->SetText(Shown() ? Shown()->name : "");
    SetInfo();
}

void PresetPopup::OnClickChangePresetName() {
    if (Shown() && idInputField->text != Shown()->name) Network::SendChangePresetName(mainPresetIndex, idInputField->text);
}

void PresetPopup::SetInfo() {
    using enum ePresetType;
    mainPresets->Show(mainPresetIndex);
    if (!Shown()) return;
    UserInfoClient& user = User();
    Offer(*playerPresets, player, user.userPlayerEquipInfo.presets.size());
    SetPlayerInfo();
    SetRuzazEquipmentInfo(Offer(*ruzazEquipmentPresets, ruzaz_equipment, user.userRuzazEquipmentInfo.presets.size()));
    SetTitleInfo(Offer(*titlePresets, title, user.userTitleInfo.presets.size()));
    SetArtifactInfo(Offer(*artifactPresets, artifact, user.userArtifactInfo.presets.size()));
    Offer(*puzzlePresets, puzzle, user.userPuzzlePieceEquipInfo.presets.size());
}

int PresetPopup::Offer(PresetBar& bar, ePresetType type, size_t count) {
    auto choice = Find(Shown()->infos, [&](auto& info) { return info->type == type; });
    int index = choice ? choice->index : 0;
    bar.Offer(int(count), index,
              [main = mainPresetIndex, type](int idx) { return Network::SendChangePreset(main, type, idx); });
    return index;
}

void PresetPopup::SetPlayerInfo() {
    using enum eRewardMainType;
    PlayerEquipInfo party = PresetInfoExtension::GetPlayerEquipInfo(User(), mainPresetIndex);
    playerSlots->SetItems(std::vector<Reward>{{player, party.zoffle},
                                              {player, party.dorvik},
                                              {player, party.pelmora},
                                              {player, party.quillo},
                                              {ruzaz, party.ruzaz}});
}

// What the player doesn't own leaves its place empty.
template <class Record>
static void ShowWorn(Repeater& slots, const Records<Record>& worn) {
    slots.Show<RewardSlot>(worn, [](RewardSlot& slot, const Shared<Record>& record) {
        record ? slot.SetInfo(OwnedItem::Of(*record)) : slot.DeactiveAll();
    });
}

void PresetPopup::SetRuzazEquipmentInfo(int index) {
    Records<RuzazEquipmentInfo> worn(Const::MAX_EQUIP_RUZAZ_EQUIPMENT);
    if (auto preset = FindHeld<RuzazEquipmentPreset>(User(), index)) {
        for (auto& entry : preset->equipInfos) {
            if (size_t(entry->equip_idx) >= worn.size()) continue;
            worn[size_t(entry->equip_idx)] = FindHeld<RuzazEquipmentInfo>(User(), entry->tid);
        }
    }
    ShowWorn(*ruzazEquipmentSlots, worn);
}

void PresetPopup::SetArtifactInfo(int index) {
    Records<ArtifactInfo> worn;
    if (auto preset = FindHeld<EquipArtifactPresetInfo>(User(), index)) {
        for (auto& entry : preset->artifactEquipInfos) worn.push_back(FindHeld<ArtifactInfo>(User(), entry->artifact_uid));
    }
    worn.resize(Const::max_artifact_equip_count);
    ShowWorn(*artifactSlots, worn);
}

// The stat that a title has rolled in this preset, or what is still to be done for one.
static std::string TitleStat(const UserInfoClient& user, int index, const tc_promotion& promotion) {
    if (!FindHeld<TitleInfo>(user, promotion.TITLE))
        return "<color=#8F8CAB>" + LocalizeHelper::Format("{0} 도달시", LocalizeHelper::GetText(promotion.NAME)) + "</color>";
    auto preset = FindHeld<TitlePreset>(user, index);
    auto line = preset ? Find(preset->statInfos, [&](auto& held) { return held->tid == promotion.TITLE; }) : nullptr;
    auto option = line ? TableMgr::Get<tc_title_stat_option>(line->stat_tid) : nullptr;
    if (!option) return LocalizeHelper::GetText("옵션 변경 필요");
    return RewardInfoExtension::GetTierColor(option->TIER) +
           UserInfoExtension::GetStatNameValue(option->STAT_TYPE, option->STAT_VALUE) + "</color>";
}

void PresetPopup::SetTitleInfo(int index) {
    std::vector<Ability> lines;
    for (auto& title : TableMgr::GetAllList<tc_title>()) {
        auto promotion = Find(TableMgr::GetAllList<tc_promotion>(), [&](auto& row) { return row->TITLE == title->TID; });
        if (promotion) lines.emplace_back(LocalizeHelper::GetText(title->NAME)).value = TitleStat(User(), index, *promotion);
    }
    titleSlots->SetItems(lines);
}
