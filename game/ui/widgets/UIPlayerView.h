// A hero or a butler who stands in a screen: the same figure as in the fight, without a fighter behind it. His feet are
// at the element's place.
//
//     <UIPlayerView id="uiPlayer" unitScale="70"/>      uiPlayer->Play(ePlayerType::zoffle, 1001);
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/util/Enums.h"

class UnitView;

class UIPlayerView : public Component {
    COMPONENT(UIPlayerView, unitScale)

public:
    using Needs = RectTransform;

    // Shows the figure of this card, which greets and then idles. An unknown card shows nothing. Returns false, and
    // changes nothing, if that figure is already shown.
    bool Play(ePlayerType type, int tid);
    void Greet();

private:
    void OnUpdate() override;
    void OnHide() override { mCard = {}; }
    std::string State(const char* clip) const;

    // Canvas units per world unit.
    float unitScale = 60;

    std::pair<ePlayerType, int> mCard;
    Ref<UnitView> mView;
};
