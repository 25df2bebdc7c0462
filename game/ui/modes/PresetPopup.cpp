// The main presets, one at a time: its name, and which of the player's parties, accessories, artifacts, titles and
// puzzles it takes. What these hold is changed in their own screens, to which this one leads.
#include "engine/ui/InputField.h"
#include "game/core/ui/UIBase.h"
#include "game/core/util/Const.h"
#include "game/net/CollectionCalls.h"
#include "game/ui/growth/UserTitleSlot.h"
#include "game/ui/modes/EntryWidgets.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/PresetInfoExtension.h"

class PresetPopup : public UIBase {
    COMPONENT(PresetPopup, mainPresets, idInputField, playerPresets, ruzazEquipmentPresets, titlePresets,
              artifactPresets, puzzlePresets, playerSlots, ruzazEquipmentSlots, artifactSlots, titleSlots)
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
    void SetArtifactInfo(int index);

    Shared<MainPreset> Shown() const { return FindHeld<MainPreset>(User(), mainPresetIndex); }

    static constexpr ContentsManager::Place places[] = {{eLimitContentsType::player, 0},
                                                        {eLimitContentsType::ruzaz_equipment},
                                                        {eLimitContentsType::title},
                                                        {eLimitContentsType::artifact}};

    Ref<MainPresetBar> mainPresets;
    Ref<InputField> idInputField;
    Ref<PresetBar> playerPresets, ruzazEquipmentPresets, titlePresets, artifactPresets, puzzlePresets;
    Ref<RewardRow> playerSlots;
    Ref<Repeater> ruzazEquipmentSlots, artifactSlots, titleSlots;
    // In the order of the places.

    int mainPresetIndex = 0;
};

void PresetPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { SetInfo(); });
    idInputField->maxLength = Const::MAX_NICK_NAME_LENGTH;
    OnClickPreset(0);
}

// Only here is the field written, so that no reply takes away what the player is typing.
void PresetPopup::OnClickPreset(int idx) {
    mainPresetIndex = idx;
    idInputField->SetText(Shown() ? Shown()->name : "");
    SetInfo();
}

void PresetPopup::OnClickChangePresetName() {
    if (Shown() && idInputField->text != Shown()->name)
        Network::SendChangePresetName(mainPresetIndex, idInputField->text);
}

void PresetPopup::SetInfo() {
    using enum ePresetType;
    mainPresets->Show(mainPresetIndex);
    if (!Shown()) return;
    UserInfoClient& user = User();
    Offer(*playerPresets, player, user.userPlayerEquipInfo.presets.size());
    SetPlayerInfo();
    SetRuzazEquipmentInfo(Offer(*ruzazEquipmentPresets, ruzaz_equipment, user.userRuzazEquipmentInfo.presets.size()));
    UserTitleSlot::ShowAll(*titleSlots, Offer(*titlePresets, title, user.userTitleInfo.presets.size()));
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
        for (auto& entry : preset->artifactEquipInfos)
            worn.push_back(FindHeld<ArtifactInfo>(User(), entry->artifact_uid));
    }
    worn.resize(Const::max_artifact_equip_count);
    ShowWorn(*artifactSlots, worn);
}
