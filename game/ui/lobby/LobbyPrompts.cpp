#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/PaidFight.h"

// Opens popups that a reply from the server requests: the day's notices and the request for a review.
class LobbyPrompts : public Component {
    COMPONENT(LobbyPrompts)

    void OnCreate() override {
        NetLinks::ShowNotices.Add(this, [this] { ShowNotices(); });
        NetLinks::AskForReview.Add(this, [] {
            AppManager::I().OpenLater("01_Contents/UI/MainUI/RES/Bundle/Prefab/ReviewPopup", UIRootLayer::Screen);
        });
    }

    // The new day shows the notices, and so does the day's first sign-in, which may follow while the player is in the game.
    void ShowNotices() {
        auto today = TimeManager::I().GetServerTime().Date();
        if (std::exchange(mNoticesShown, today) != today)
            AppManager::I().OpenLater("01_Contents/UI/Notice/RES/Bundle/InGameNoticePopup");
    }

    DateTime mNoticesShown;
};
