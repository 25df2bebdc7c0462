#include "game/core/ui/UIBase.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/ShopCards.h"
#include "game/userdata/client/UserState.h"

// Offers a single product, which is named by the template or by the caller of SetPackagePopup.
class PackagePopup : public UIBase {
    COMPONENT(PackagePopup, product_id, packageSlot)
    ACTIONS(PackagePopup, SetPackagePopup)

public:
    void SetPackagePopup(const std::string& productId) {
        product_id = productId;
        Refresh();
    }

private:
    void OnShow() override {
        UIBase::OnShow();
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }
    void Refresh() { packageSlot->SetInfo(TableMgr::Get<tc_shop_billing>(product_id)); }

    std::string product_id;
    Ref<PackageSlot> packageSlot;
};
