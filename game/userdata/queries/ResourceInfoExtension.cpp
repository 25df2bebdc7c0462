/*
 * Reads, follows and presents the resource amounts of the signed-in player. A one-time read goes
 * through GetAmount to the player's record, with 0 standing in for a missing player or record.
 * FollowAmount instead keeps a follower that attaches itself to the record, or to the list while
 * there is no record, and starts again whenever a user is assigned.
 */
#include "game/userdata/queries/ResourceInfoExtension.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UILinks.h"
#include "game/tables/ItemSources.h"
#include "game/tables/ResourceTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/Pictures.h"

namespace {

// Calls a function whenever the signed-in player's amount of a resource changes. The player may not have a record for
// the resource yet, so the list is observed too.
class AmountFollower {
public:
    AmountFollower(const Scope& owner, eSubTypeResource type, std::function<void(const BigInteger&)> follower)
        : mType(type), mTell(owner, std::move(follower)) {}

    // Ending the old scope first drops the subscriptions to the previous player or list, so this
    // can run repeatedly without double calls. If the record exists, its value is followed.
    // Otherwise 0 is reported and the list is watched; once an entry of this type appears, the
    // method runs again and moves over to the record. A change without an entry also triggers a
    // new look.
    void TurnToPlayer() {
        mPlayer.End();
        auto user = UserDataManager::I().userInfo;
        if (!user) return;
        if (auto entry = FindHeld<ResourceInfo>(*user, mType)) return entry->observerableValue().Follow(mPlayer, mTell);
        mTell(BigInteger());
        user->resourceInfos.changed.Add(mPlayer, [this](ListChange, int, const Shared<ResourceInfoClient>& entry) {
            if (!entry || entry->sub_type == mType) TurnToPlayer();
        });
    }

private:
    eSubTypeResource mType;
    Callback<const BigInteger&> mTell;
    // Holds the subscriptions to the current player's data, apart from the owner's scope, so that
    // they can be replaced while the follower lives on.
    Scope mPlayer;
};

}  // namespace

namespace ResourceInfoExtension {

ResourceInfo GetResourceInfoClientIf(const UserInfoClient& user, eSubTypeResource type) {
    auto entry = FindHeld<ResourceInfo>(user, type);
    return {type, entry ? entry->GetValue() : BigInteger()};
}

BigInteger GetAmount(eSubTypeResource type) {
    auto user = UserDataManager::I().userInfo;
    return user ? GetResourceInfoClientIf(*user, type).GetValue() : BigInteger();
}

void FollowAmount(const Scope& owner, eSubTypeResource type, std::function<void(const BigInteger&)> follower) {
    auto following = std::make_shared<AmountFollower>(owner, type, std::move(follower));
    // The handler's copy of the shared pointer keeps the follower alive after this function
    // returns. That matters because the list subscription captures only its raw address.
    GlobalEvent::UserInfoAssignedEvent.Add(owner, [following] { following->TurnToPlayer(); });
    following->TurnToPlayer();
}

SpritePtr GetResourceSprite(eSubTypeResource sub_type) {
    return LoadIcon("resource_icon_", int(sub_type));
}

std::string GetResourceName(eSubTypeResource subType) {
    auto row = TableMgr::Get<tc_resource_icon>(subType);
    return row ? LocalizeHelper::GetText(row->NAME) : "";
}

bool IsNotEnoughResource(eSubTypeResource sub_type, const BigInteger& value) {
    // An amount equal to the price is enough: with 100 held, a price of 100 passes silently and
    // 101 brings up the message.
    if (value <= GetAmount(sub_type)) return false;
    ShowWhenNotEnouthResource(sub_type);
    return true;
}

void ShowWhenNotEnouthResource(eSubTypeResource sub_type) {
    AppManager::I().OpenGlobalFlowUI("재화가 부족합니다.", 0.5f);
    // A resource with an entry in the table of sources opens that list; the others get the general
    // shortcuts.
    if (TableMgr::Get<tc_get_item_contents>(eRewardMainType::resource, int(sub_type)))
        return UILinks::ShowGetContents(int(eRewardMainType::resource), int(sub_type));
    UILinks::ShowResourceShortcuts(sub_type);
}

}  // namespace ResourceInfoExtension
