/*
 * Turns the screen's offer into purchases. BuyOnce buys one batch; Step either does the same or,
 * through Preview, only counts levels, which BuyPreviewed then sends as one call. The count is
 * kept in mRises under the item's key, and Offer adds it to the owned level. When a call ends,
 * EndPreview drops the count and runs `change`, so that the screen can make a new offer.
 */
#include "game/ui/widgets/LevelUpButton.h"

#include "game/core/app/GlobalEvent.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

int LevelUpButton::Offer(LevelOffer offer) {
    // What hasn't been bought isn't kept for the last item.
    if (offer.key != mOffer.key && !Current().IsWaiting()) mRises.erase(mOffer.key);
    mOffer = std::move(offer);
    // A new owned level makes the count void. With 5 levels previewed from 10, an offer of level
    // 15 must show 15, not 20.
    if (std::exchange(Current().from, mOffer.level) != mOffer.level) Current().levels = 0;
    int level = mOffer.level + Current().levels;
    selected = !mOffer.refusal.empty();
    if (NextBatch() == 0) {
        SetMax();
    } else if (!mOffer.priceText.empty()) {
        SetPriceText(mOffer.priceText, mOffer.pricePicture);
    } else if (selected) {
        SetPriceText("");
    } else {
        SetCost(mOffer.price.Resource(), mOffer.price.Cost(level, mOffer.batch));
    }
    return level;
}

bool LevelUpButton::CanPayOnlySmallerBatch() const {
    return mOffer.batch > 1 && !IsAffordable() &&
           mOffer.price.Cost(mOffer.level, 1) <= ResourceInfoExtension::GetAmount(mOffer.price.Resource());
}

// A refusal goes before a shortage, and only one message is shown. The cost starts at the owned
// level, so this check fits only while nothing is previewed.
bool LevelUpButton::CheckBatch() {
    if (!mOffer.buy || NextBatch() == 0) return false;
    auto cost = mOffer.price.Cost(mOffer.level, mOffer.batch);
    bool isShort = cost > ResourceInfoExtension::GetAmount(mOffer.price.Resource());
    if (mOffer.refusal.empty() && !isShort) return true;
    if (auto& message = mOffer.refusal.empty() ? shortageText : mOffer.refusal; !message.empty()) {
        Refuse(message);
    } else {
        ResourceInfoExtension::ShowWhenNotEnouthResource(mOffer.price.Resource());
    }
    return false;
}

void LevelUpButton::BuyOnce() {
    if (!Current().IsWaiting() && CheckBatch()) Buy(NextBatch()).Then({this, &LevelUpButton::Celebrate});
}

void LevelUpButton::Step() {
    if (Current().IsWaiting()) return;
    // Only the first step explains a failure. Later ones just end the hold in Preview.
    if (Current().levels == 0 && !CheckBatch()) return LetGo();
    if (!oneByOne) return Preview();
    Buy(NextBatch()).Then({this, &LevelUpButton::Celebrate}).Else({this, [this] { LetGo(); }});
}

void LevelUpButton::Preview() {
    auto currency = mOffer.price.Resource();
    // The cost covers the whole hold, not just this batch: at level 10 with 2 previewed and a
    // batch of 1, it is that of 3 levels from 10.
    BigInteger left =
        ResourceInfoExtension::GetAmount(currency) - mOffer.price.Cost(mOffer.level, Current().levels + NextBatch());
    if (left < 0) return LetGo();
    Current().levels += NextBatch();
    Celebrate();
    CallAction(change, argument);
    GlobalEvent::SetResourceText(currency, left);
    // With a top of 100, level 90 and 9 previewed, 1 is left, so a warning stops the hold here.
    int levelsLeft = mOffer.price.Top() - mOffer.level - Current().levels;
    bool warns = levelsLeft == 1 && !mOffer.lastWarning.empty();
    if (warns) Refuse(mOffer.lastWarning);
    if (warns || levelsLeft == 0) LetGo();
}

void LevelUpButton::BuyPreviewed() {
    if (Current().levels > 0 && !Current().IsWaiting()) Buy(Current().levels);
}

Network::SentCall LevelUpButton::Buy(int count) {
    auto call = mOffer.buy(count);
    Current().call = call;
    // Keeps the key by value, since mOffer may be another item's by the time of the answer.
    Callback<> end(this, [this, key = mOffer.key] { EndPreview(key); });
    return call.Then(end).Else(end);
}

void LevelUpButton::EndPreview(int64_t key) {
    // The count must go before the redraw, or Offer could add it to the new level.
    mRises.erase(key);
    // Refreshes now, because a held button decides about its next step by the new offer.
    if (IsActive()) CallAction(change, argument);
    // If the call was refused, the top bar still shows the amount expected after the purchase.
    UserState::MarkChanged();
}

void LevelUpButton::Celebrate() {
    PlayEffect(effect, effectParent && *effectParent ? **effectParent : Host(), sound, effectScale);
}
