#include "game/core/ui/UIBase.h"
#include "game/tables/ShopTables.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/RewardSlot.h"

// Shows the bonus for the first purchase, with a button to the shop.
class FirstBillingPopup : public UIBase {
    COMPONENT(FirstBillingPopup, slots)
    ACTIONS(FirstBillingPopup, OnClickMove)

public:
    void OnClickMove() { ContentsManager::MoveContents(eLimitContentsType::billing, 0); }

private:
    void OnShow() override {
        UIBase::OnShow();
        slots->SetItems(FirstBillingRewards());
    }

    Ref<RewardRow> slots;
};
