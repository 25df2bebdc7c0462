// A lobby button that opens a screen. Each is one line of the lobby's template, and shows once its content has
// opened to the player:
//
//     <LobbyButton name="btn_inventory" text="가방" icon="bag" screen="Inventory/RES/Bundle/InventoryPopup"
//                  contents="inventory" badge="inventory"/>
//
// A click opens the screen, or closes it when it is open; a line that names its own `click` does that instead. `badge`
// is an ePipmarkType; further badges and countdowns go inside the element.
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/util/Enums.h"

class LobbyButton : public Component {
    COMPONENT(LobbyButton, screen, contents, isOffered)
    ACTIONS(LobbyButton, OnClickScreen)

public:
    using Needs = RectTransform;

    // Shows or hides a button that is available only at times, as for offers and events.
    void SetOffered(bool offered);
    void Refresh();
    void OnClickScreen();
    std::string ScreenPath() const { return "01_Contents/UI/" + screen; }

private:
    // Its template, below the folder of all screens; empty for a button that needs none.
    std::string screen;
    eLimitContentsType contents = eLimitContentsType::none;
    bool isOffered = true;
};
