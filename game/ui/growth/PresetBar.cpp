/*
 * Draws numbered preset buttons and sends a pick through the given callback, fading and ignoring
 * further picks until the reply redraws it.
 */
#include "game/ui/growth/PresetBar.h"

#include "engine/ui/Button.h"

void PresetBar::Offer(int count, int active, Send send) {
    mCount = count;
    mActive = active;
    mSend = std::move(send);
    Draw();
}

void PresetBar::Draw() {
    SetCount(mCount);
    // Names and arguments count from 0, labels from 1: the first button is preset_0 and reads 1.
    for (int preset = 0; Button * button : Host().GetAllBelow<Button>(true)) {
        button->Host().name = fmt::format("preset_{}", preset);
        button->argument = std::to_string(preset);
        button->selected = preset == mActive;
        button->SetText(std::to_string(++preset));
    }
    Host().Get<CanvasGroup>()->alpha = IsWaiting() ? 0.6f : 1;
}

void PresetBar::Pick(int preset) {
    if (preset == mActive || IsWaiting()) return;
    Callback<> redraw(this, [this] {
        Draw();
        if (IsActive() && !change.empty()) Host().CallAbove(change);
    });
    mCall = mSend(preset);
    Draw();
    mCall->Then(redraw).Else(redraw);
}
