// Shows one main preset at a time: its name, and which presets of heroes, accessories, artifacts, titles and puzzles it
// consists of. Those are edited in screens of their own, to which this one has shortcuts.
#include "engine/ui/InputField.h"
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/ui/growth/UserTitleSlot.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/util/Const.h"

// Keeps just the index of the shown preset; the rest is read from the user data whenever SetInfo
// runs, which is after a click and after each UserState change. A choice made here is sent out and
// not written into the user data.
class PresetPopup : public UIBase {
    COMPONENT(PresetPopup, mainPresets, idInputField, playerPresets, ruzazEquipmentPresets, titlePresets,
              artifactPresets, puzzlePresets, playerSlots, ruzazEquipmentSlots, artifactSlots, titleSlots)
    ACTIONS(PresetPopup, OnClickPreset, OnClickChangePresetName, OnClickShortcut)

public:
    // Only shows this main preset, without activating it.
    void OnClickPreset(int idx);
    void OnClickChangePresetName();
    // The index is a position in places, so 2 opens the titles. It has to stay below the length of
    // that array.
    void OnClickShortcut(int index) { ContentsManager::MoveContents(places[index].contents, places[index].shortCut); }

private:
    void OnShow() override;
    void SetInfo();
    // Fills the bar with the presets of a kind. Returns the one that the main preset uses.
    int Offer(PresetBar& bar, ePresetType type, size_t count);
    void SetPlayerInfo();
    void SetRuzazEquipmentInfo(int index);
    void SetArtifactInfo(int index);

    // Looked up on each call, so no pointer to a record outlives an update. Null if the player
    // holds no preset of this index, which callers have to rule out before they use it.
    Shared<MainPreset> Shown() const { return FindHeld<MainPreset>(User(), mainPresetIndex); }

    // The order is what OnClickShortcut's index refers to, so moving an entry redirects a button.
    static constexpr ContentsManager::Place places[] = {{eLimitContentsType::player, 0},
                                                        {eLimitContentsType::ruzaz_equipment},
                                                        {eLimitContentsType::title},
                                                        {eLimitContentsType::artifact}};

    Ref<MainPresetBar> mainPresets;
    Ref<InputField> idInputField;
    Ref<PresetBar> playerPresets, ruzazEquipmentPresets, titlePresets, artifactPresets, puzzlePresets;
    Ref<RewardRow> playerSlots;
    Ref<Repeater> ruzazEquipmentSlots, artifactSlots, titleSlots;

    int mainPresetIndex = 0;
};

void PresetPopup::OnShow() {
    UIBase::OnShow();
    // Calls SetInfo and not OnClickPreset, so a change of the user data keeps both the chosen
    // preset and the text in the field.
    UserState::Changed.Add(shown, [this] { SetInfo(); });
    idInputField->maxLength = Const::MAX_NICK_NAME_LENGTH;
    // Each opening starts at the first preset, whatever was looked at before, and this call also
    // fills the rest of the screen.
    OnClickPreset(0);
}

// The field is only filled here, so that a reply can't overwrite what the player is typing.
void PresetPopup::OnClickPreset(int idx) {
    // Has to come first, because Shown and SetInfo both read the index.
    mainPresetIndex = idx;
    idInputField->SetText(Shown() ? Shown()->name : "");
    SetInfo();
}

void PresetPopup::OnClickChangePresetName() {
    // An unchanged name sends nothing. A new one isn't stored here, so the preset keeps its old
    // name until the user data changes.
    if (Shown() && idInputField->text != Shown()->name)
        Network::SendChangePresetName(mainPresetIndex, idInputField->text);
}

void PresetPopup::SetInfo() {
    using enum ePresetType;
    mainPresets->Show(mainPresetIndex);
    // The bar above is updated even for a preset that the player doesn't hold. Everything below
    // relies on this check, as Offer uses the preset without testing it.
    if (!Shown()) return;
    UserInfoClient& user = User();
    // The returned index isn't needed, since SetPlayerInfo finds the heroes through the main
    // preset itself.
    Offer(*playerPresets, player, user.userPlayerEquipInfo.presets.size());
    SetPlayerInfo();
    // Offer runs first, as the argument: it fills the bar and gives the index of the equipment
    // preset whose items are then shown.
    SetRuzazEquipmentInfo(Offer(*ruzazEquipmentPresets, ruzaz_equipment, user.userRuzazEquipmentInfo.presets.size()));
    UserTitleSlot::ShowAll(*titleSlots, Offer(*titlePresets, title, user.userTitleInfo.presets.size()));
    SetArtifactInfo(Offer(*artifactPresets, artifact, user.userArtifactInfo.presets.size()));
    // Puzzles have a bar but no slots, so the index is dropped.
    Offer(*puzzlePresets, puzzle, user.userPuzzlePieceEquipInfo.presets.size());
}

int PresetPopup::Offer(PresetBar& bar, ePresetType type, size_t count) {
    auto choice = Find(Shown()->infos, [&](auto& info) { return info->type == type; });
    // A main preset without an entry for this kind counts as using preset 0.
    int index = choice ? choice->index : 0;
    // The handler holds a copy of the main index, so a choice goes to the preset for which the bar
    // was filled.
    bar.Offer(int(count), index,
              [main = mainPresetIndex, type](int idx) { return Network::SendChangePreset(main, type, idx); });
    return index;
}

void PresetPopup::SetPlayerInfo() {
    using enum eRewardMainType;
    PlayerEquipInfo party = PresetInfoExtension::GetPlayerEquipInfo(User(), mainPresetIndex);
    // The order decides the slots: the four heroes, then ruzaz, who has a reward type of his own.
    playerSlots->SetItems(std::vector<Reward>{{player, party.zoffle},
                                              {player, party.dorvik},
                                              {player, party.pelmora},
                                              {player, party.quillo},
                                              {ruzaz, party.ruzaz}});
}

// The slot stays empty if the player doesn't own the item.
template <class Record>
static void ShowWorn(Repeater& slots, const Records<Record>& worn) {
    // The position in the list decides the slot, so callers mark a gap with a null record instead
    // of leaving it out.
    slots.Show<RewardSlot>(worn, [](RewardSlot& slot, const Shared<Record>& record) {
        record ? slot.SetInfo(OwnedItem::Of(*record)) : slot.DeactiveAll();
    });
}

void PresetPopup::SetRuzazEquipmentInfo(int index) {
    // Starts with a null for each slot, so a missing preset shows empty slots.
    Records<RuzazEquipmentInfo> worn(Const::MAX_EQUIP_RUZAZ_EQUIPMENT);
    if (auto preset = FindHeld<RuzazEquipmentPreset>(User(), index)) {
        for (auto& entry : preset->equipInfos) {
            // The cast turns a negative index into a huge number, so this one comparison rejects
            // indices on both sides of the range.
            if (size_t(entry->equip_idx) >= worn.size()) continue;
            worn[size_t(entry->equip_idx)] = FindHeld<RuzazEquipmentInfo>(User(), entry->tid);
        }
    }
    ShowWorn(*ruzazEquipmentSlots, worn);
}

void PresetPopup::SetArtifactInfo(int index) {
    Records<ArtifactInfo> worn;
    if (auto preset = FindHeld<EquipArtifactPresetInfo>(User(), index)) {
        // These entries name no slot, so their order counts. An artifact that isn't owned adds a
        // null and the later ones keep their places.
        for (auto& entry : preset->artifactEquipInfos)
            worn.push_back(FindHeld<ArtifactInfo>(User(), entry->artifact_uid));
    }
    // Fills up with nulls or cuts off the surplus: with a limit of 3, two entries gain one empty
    // slot and four lose the last.
    worn.resize(Const::max_artifact_equip_count);
    ShowWorn(*artifactSlots, worn);
}
