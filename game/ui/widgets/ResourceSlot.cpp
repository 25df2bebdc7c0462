/*
 * Shows currency counters that follow two sources: the player's real amount, read again on each
 * UserState change, and amounts announced through GlobalEvent::SetResourceText. Whichever came
 * last stands.
 */
#include "game/ui/widgets/ResourceSlot.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

void ResourceSlot::OnShow() {
    auto showOwned = [this] { ShowAmount(ResourceInfoExtension::GetAmount(subType)); };
    showOwned();
    UserState::Changed.Add(shown, showOwned);
    GlobalEvent::SetResourceText.Add(shown, [this](eSubTypeResource type, const BigInteger& value) {
        // The event is shared by all currencies, so each counter picks out its own.
        if (type == subType) ShowAmount(value);
    });
}

void ResourceSlot::SetInfo(eSubTypeResource type) {
    if (type != eSubTypeResource::none && type != subType) ChangeSubType(type);
}

void ResourceSlot::ShowAmount(const BigInteger& amount) {
    txt_value->text = UICommonMethod::GetResourceUnit(amount);
}

void ResourceSlot::OnClickSlot() {
    // Reads the owned amount again, since the text may show an announced one.
    ShowRewardInfo({{eRewardMainType::resource, int(subType), ResourceInfoExtension::GetAmount(subType)}});
}

void ResourceSlotInfos::SetInfo(std::vector<eSubTypeResource> types) {
    // Removed before the slots are made: a slot ignores `none` and would keep the currency it had.
    std::erase(types, eSubTypeResource::none);
    subTypeResources = std::move(types);
    Show<ResourceSlot>(subTypeResources, [](ResourceSlot& slot, eSubTypeResource type) { slot.SetInfo(type); });
}
