#include "game/core/app/AppManager.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/TabbedScreen.h"

// The clan screen for players without a clan: search, founding a clan, and the ranking of all clans.
class ClanPopup : public TabbedScreen {
    COMPONENT(ClanPopup)

public:
    static constexpr const char* path = "01_Contents/UI/Clan/RES/Bundle/ClanPopup";
};

[[maybe_unused]] static const bool joined = NetLinks::OpenClanSearch.Answer([] {
    AppManager::I().OpenUI(ClanPopup::path);
}) && NetLinks::CloseClanSearch.Answer([] { AppManager::I().CloseUI(ClanPopup::path); });
