// Widgets shared by the screens from which a fight is entered.
//
//     <NeedStats id="needs" with="Row"/>
//     <ContentPreset id="preset" template="01_Contents/UI/Preset/RES/Bundle/ContentPreset"/>
#pragma once

#include "engine/math/BigInteger.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/util/Enums.h"

// The pierce and the defence that a fight asks for: green where the hero has enough, else red.
class NeedStats : public Component {
    COMPONENT(NeedStats, txt_pierce, txt_defence, colorRed, colorGreen)

public:
    void SetInfo(const BigInteger& pierce, const BigInteger& defence, ePlayerType hero = ePlayerType::zoffle);

private:
    Ref<Text> txt_pierce, txt_defence;
    Color colorRed, colorGreen;
};

// The player's main presets by their names, one of them chosen. A tap calls OnClickPreset above with the number.
class MainPresetBar : public ToggleGroup {
    COMPONENT(MainPresetBar, presetToggles)

public:
    void Show(int chosen);

private:
    std::vector<Ref<Toggle>> presetToggles;
};

// Selects the main preset for a mode. The choice is stored on the device only, not on the server.
class ContentPreset : public Component {
    COMPONENT(ContentPreset, bar)
    ACTIONS(ContentPreset, OnClickPreset, OnClickEdit)

public:
    void SetInfo(eContentType type);
    int PresetIdx() const;

    void OnClickPreset(int idx);
    // Opens the screen of the presets, with the chosen one.
    void OnClickEdit();

private:
    void OnShow() override;

    Ref<MainPresetBar> bar;
    eContentType contentType{};
};
