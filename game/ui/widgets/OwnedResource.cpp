/*
 * Ties a component to one currency, whose amounts Follow passes on to ShowAmount.
 */
#include "game/ui/widgets/OwnedResource.h"

#include "game/core/ui/UICommonMethod.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

void OwnedResource::OnCreate() {
    Follow();
}

void OwnedResource::ChangeSubType(eSubTypeResource type) {
    subType = type;
    Follow();
}

void OwnedResource::Follow() {
    // Ends the old following first, or amounts of the former currency could still arrive. With
    // `none` it stops there, and the icon stays as it was.
    mFollowing.End();
    if (subType == eSubTypeResource::none) return;
    if (icon) (*icon)->sprite = ResourceInfoExtension::GetResourceSprite(subType);
    ResourceInfoExtension::FollowAmount(mFollowing, subType, [this](const BigInteger& amount) { ShowAmount(amount); });
}

void HaveResourceSlot::ShowAmount(const BigInteger& amount) {
    txt_value->text = UICommonMethod::GetResourceUnit(amount);
}
