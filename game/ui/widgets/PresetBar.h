// The numbered buttons preset_0, preset_1, ... that choose among the player's presets of one kind. The lit one is
// always what the screen says is active, so a change that the server refuses never shows.
//
//     <PresetBar id="presets" change="Refresh"/>
//
//     presets->Offer(user.userTitleInfo, Network::SendSetTitlePreset);
#pragma once

#include "engine/ui/Repeater.h"
#include "game/net/Sent.h"

class PresetBar : public Repeater {
    COMPONENT(PresetBar, change)
    ACTIONS(PresetBar, Pick)

public:
    using Send = std::function<Network::SentCall(int preset)>;

    void Offer(int count, int active, Send send);
    // Shows the buttons for one of the player's sets of presets.
    void Offer(const auto& set, Send send) { Offer(int(set.presets.size()), set.activePresetID, std::move(send)); }
    // Chooses how many levels one press buys instead: the buttons count_0, count_1, ... read "x1", "x10", ...
    void OfferBatches(std::span<const int> batches, int active, Send send);
    // Whether a request is under way. Meanwhile the bar is dimmed and takes no taps.
    bool IsWaiting() const { return mCall && !mCall->IsOver(); }

    void Pick(int preset);

private:
    void Draw();

    // The action that redraws the screen once the server has answered.
    std::string change;

    int mCount = 0, mActive = 0;
    std::vector<int> mBatches;
    Send mSend;
    std::optional<Network::SentCall> mCall;
};
