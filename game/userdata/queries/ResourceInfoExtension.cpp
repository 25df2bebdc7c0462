#include "game/userdata/queries/ResourceInfoExtension.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"

namespace {

// Follows one amount of whoever is signed in. The player may not have an entry for it yet, so the list is watched too.
class AmountFollower {
public:
    AmountFollower(const Scope& owner, eSubTypeResource type, std::function<void(const BigInteger&)> follower)
        : mType(type), mTell(owner, std::move(follower)) {}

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
    GlobalEvent::UserInfoAssignedEvent.Add(owner, [following] { following->TurnToPlayer(); });
    following->TurnToPlayer();
}

SpritePtr GetResourceSprite(eSubTypeResource sub_type) {
    return ResourceMgr::I().Load<Sprite>(
        fmt::format("01_Contents/Global/Icons/RES/Bundle/Textures/resource_icon_{}", int(sub_type)));
}

}  // namespace ResourceInfoExtension
