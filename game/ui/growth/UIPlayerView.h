// A hero or a butler who stands in a screen: the same figure as in the fight, without a fighter behind it. His feet are
// at the element's place.
//
//     <UIPlayerView id="uiPlayer" unitScale="70"/>      uiPlayer->Play(ePlayerType::zoffle, 1001);
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/core/util/Enums.h"

class UnitView;

class UIPlayerView : public Component {
    COMPONENT(UIPlayerView, unitScale)

public:
    using Needs = RectTransform;

    // Shows the figure of this card, who greets and then stands at ease; nobody for a card that no table knows. False
    // when he is there already, and so goes on as he was.
    bool Play(ePlayerType type, int tid);
    void Greet();

private:
    void OnUpdate() override;
    void OnHide() override { mCard = {}; }
    std::string State(const char* clip) const;

    // So many units of the canvas for one of the world.
    float unitScale = 60;

    std::pair<ePlayerType, int> mCard;
    Ref<UnitView> mView;
};
