/*
 * Draws a row of choice buttons and sends the player's pick. Pick keeps the call, and OnLateUpdate
 * redraws when the waiting starts or ends. Pick leaves mActive alone, so only a new offer lights
 * another button.
 */
#include "game/ui/widgets/PresetBar.h"

#include "engine/ui/Button.h"
#include "game/net/CollectionCalls.h"

void PresetBar::Offer(int count, int active, Send send) {
    mCount = count;
    mActive = active;
    mSend = std::move(send);
    Draw();
}

void PresetBar::OfferBatches(std::span<const int> batches, int active, Send send) {
    // Filled before Offer, because Draw takes the labels from it. For {1, 10} the second button is
    // count_1, with argument 1 and text "x10".
    mBatches.assign(batches.begin(), batches.end());
    Offer(int(batches.size()), active, std::move(send));
}

bool PresetBar::IsWaiting() const {
    return (mCall && !mCall->IsOver()) || (cover && Network::IsPresetChanging());
}

void PresetBar::OnLateUpdate() {
    if (IsWaiting() != mShowsWaiting) Draw();
}

void PresetBar::Draw() {
    mShowsWaiting = IsWaiting();
    if (cover) (*cover)->SetActive(mShowsWaiting);
    SetCount(mCount);
    for (int preset = 0; Button * button : Host().GetAllBelow<Button>(true)) {
        bool isBatch = preset < std::ssize(mBatches);
        button->Host().name = fmt::format("{}_{}", isBatch ? "count" : "preset", preset);
        button->argument = std::to_string(preset);
        button->selected = preset == mActive;
        button->SetText(isBatch ? fmt::format("x{}", mBatches[size_t(preset)]) : std::to_string(preset + 1));
        ++preset;
    }
    Host().Get<CanvasGroup>()->alpha = mShowsWaiting ? 0.6f : 1;
}

void PresetBar::Pick(int preset) {
    // Drops taps during a request, so a second one can't replace mCall.
    if (preset == mActive || IsWaiting()) return;
    mCall = mSend(preset);
    Draw();
}
