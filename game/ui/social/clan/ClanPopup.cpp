#include "game/core/app/AppManager.h"
#include "game/core/ui/UIManager.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/TabbedScreen.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// The clan screen for players without a clan: search, founding a clan, and the ranking of all clans. Once the player has
// a clan, however it came about, that clan's screen opens in its place.
class ClanPopup : public TabbedScreen {
    COMPONENT(ClanPopup)

public:
    static constexpr const char* path = "01_Contents/UI/Clan/RES/Bundle/ClanPopup";

private:
    void OnShow() override {
        TabbedScreen::OnShow();
        UserState::Changed.Add(shown, [this] {
            if (UserDataManager::I().MyClanUid <= 0) return;
            // Another screen may be read in front of this one.
            bool isInFront = AppManager::I().mUIManager()->GetLastOpenedUI() == this;
            CloseUI();
            if (isInFront) Network::OpenOwnClan();
        });
    }
};

[[maybe_unused]] static const bool joined = NetLinks::OpenClanSearch.Answer([] {
    AppManager::I().OpenUI(ClanPopup::path);
}) && NetLinks::CloseClanSearch.Answer([] { AppManager::I().CloseUI(ClanPopup::path); });
