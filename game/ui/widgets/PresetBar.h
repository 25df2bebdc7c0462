// The numbered buttons preset_0, preset_1, ... that choose among the player's presets of one kind. The lit one is
// always what the screen says is active, so a change that the server refuses never shows.
//
//     <PresetBar id="presets" cover="obj_lock_preset"/>
//     <Image id="obj_lock_preset" style="preset_cover"/>
//
//     presets->Offer(user.userTitleInfo, Network::SendSetTitlePreset);
#pragma once

#include "engine/ui/Repeater.h"
#include "game/net/Sent.h"

class PresetBar : public Repeater {
    COMPONENT(PresetBar, cover)
    ACTIONS(PresetBar, Pick)

public:
    using Send = std::function<Network::SentCall(int preset)>;

    void Offer(int count, int active, Send send);
    // Shows the buttons for one of the player's sets of presets.
    void Offer(const auto& set, Send send) { Offer(int(set.presets.size()), set.activePresetID, std::move(send)); }
    // Chooses how many levels one press buys instead: the buttons count_0, count_1, ... read "x1", "x10", ...
    void OfferBatches(std::span<const int> batches, int active, Send send);
    // Whether a request is under way. Meanwhile the bar is dimmed and takes no taps.
    bool IsWaiting() const;

    void Pick(int preset);

private:
    void OnLateUpdate() override;
    void Draw();

    // For a page that changes the active preset: it lies over the page until the server's active preset is known for
    // certain, since a change might go into another one than the page shows.
    std::optional<Ref<Object>> cover;

    int mCount = 0, mActive = 0;
    std::vector<int> mBatches;
    Send mSend;
    std::optional<Network::SentCall> mCall;
    bool mShowsWaiting = false;
};
