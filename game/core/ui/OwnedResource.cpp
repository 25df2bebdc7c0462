/*
 * Shows the player's amount of one currency and keeps it current. Follow looks up the entry for
 * `subType` and passes each new amount to ShowAmount, which the slot writes as text. It runs again
 * whenever the type changes or the user info is assigned.
 */
#include "game/core/ui/OwnedResource.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/userdata/client/UserDataManager.h"

// The player's entry of this currency, made when there is none yet so that it can be followed. Null before the login.
static Shared<ResourceInfoClient> Entry(eSubTypeResource type) {
    auto user = UserDataManager::I().userInfo;
    if (!user) return nullptr;
    auto entry = Find(user->resourceInfos, [&](auto& known) { return known->sub_type == type; });
    if (!entry) {
        entry = std::make_shared<ResourceInfoClient>();
        entry->sub_type = type;
        // The new entry joins the player's list, so later lookups find this same object and not a
        // second one. Even just asking for an Amount adds it.
        user->resourceInfos.push_back(entry);
    }
    return entry;
}

BigInteger OwnedResource::Amount(eSubTypeResource type) {
    auto entry = Entry(type);
    return entry ? entry->GetValue() : BigInteger();
}

SpritePtr OwnedResource::IconOf(eSubTypeResource type) {
    return ResourceMgr::I().Load<Sprite>(
        fmt::format("01_Contents/Global/Icons/RES/Bundle/Textures/resource_icon_{}", int(type)));
}

void OwnedResource::OnCreate() {
    GlobalEvent::UserInfoAssignedEvent.Add(this, [this] { Follow(); });
    // The user info may be there already, in which case no event is due. Before the login this
    // sets only the icon.
    Follow();
}

void OwnedResource::ChangeSubType(eSubTypeResource type) {
    subType = type;
    Follow();
}

void OwnedResource::Follow() {
    // Ends the old following first, or amounts of the previous currency would still arrive after a
    // change of type.
    mFollowing.End();
    if (subType == eSubTypeResource::none) return;
    if (icon) (*icon)->sprite = IconOf(subType);
    if (auto entry = Entry(subType)) {
        entry->observerableValue().Follow(mFollowing, [this](const BigInteger& amount) { ShowAmount(amount); });
    }
}

void HaveResourceSlot::ShowAmount(const BigInteger& amount) {
    txt_value->text = UICommonMethod::GetResourceUnit(amount);
}
