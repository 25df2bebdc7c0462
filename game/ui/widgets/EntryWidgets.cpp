/*
 * Compares a fight's demands with the hero's stats, and connects a bar of presets with the choice
 * stored for a content type. ContentPreset keeps no copy of that choice: it reads it again for
 * each drawing, and a tap only writes it.
 */
#include "game/ui/widgets/EntryWidgets.h"

#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ContentInfoExtension.h"

void NeedStats::SetInfo(const BigInteger& pierce, const BigInteger& defence, ePlayerType hero) {
    auto show = [this](Text& text, const char* name, const BigInteger& need, const BigInteger& have) {
        // Shows only the needed amount; the hero's own decides the color. An equal amount is
        // enough.
        text.text = LocalizeHelper::GetText(name) + " " + UICommonMethod::GetResourceUnit(need);
        text.color = need <= have ? colorGreen : colorRed;
    };
    const UnitStat& stat = *UserDataManager::I().playerAttribute->unitStats.at(hero);
    show(*txt_pierce, "관통", pierce, stat.pierce);
    show(*txt_defence, "방어", defence, stat.defence);
}

// A toggle's position in the list is the number of its preset. Toggles whose preset the player
// doesn't hold are hidden.
void MainPresetBar::Show(int chosen) {
    for (int idx = 0; auto& toggle : presetToggles) {
        auto preset = FindHeld<MainPreset>(User(), idx);
        toggle->SetActive(preset != nullptr);
        // The index advances here, before the `continue`, so that hidden toggles are counted too.
        toggle->SetOn(idx++ == chosen, true);
        if (!preset) continue;
        auto* name = toggle->Host().GetBelow<Text>(true);
        name->asWritten = true;
        name->text = preset->name;
    }
}

// Only subscribes to changes; the first drawing comes from SetInfo, which brings the content type.
void ContentPreset::OnShow() {
    UserState::Changed.Add(shown, [this] { bar->Show(PresetIdx()); });
}

void ContentPreset::SetInfo(eContentType type) {
    contentType = type;
    bar->Show(PresetIdx());
}

int ContentPreset::PresetIdx() const {
    return ContentInfoExtension::GetPreset(contentType);
}

void ContentPreset::OnClickPreset(int idx) {
    ContentInfoExtension::SetPreset(contentType, idx);
}

void ContentPreset::OnClickEdit() {
    auto* editor = AppManager::I().OpenUI("01_Contents/UI/Preset/RES/Bundle/PresetPopup");
    // The editor is told the preset after it has opened, with the number as text, as Call takes
    // it.
    if (editor) editor->Call("OnClickPreset", std::to_string(PresetIdx()));
}
