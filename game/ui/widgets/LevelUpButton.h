// The level-up button of all upgrades. A tap buys one batch of levels. Held, it counts batches up as far as the player
// can pay, lets its screen show the level that would be reached, and asks the server once, when the hold ends.
//
//     <LevelUpButton id="btn_enchant" text="강화" change="Refresh" effect="FxEnchantSuccess" effectParent="slotInfo"
//                    sound="enchant_success"/>
//
//     int level = btn_enchant->Offer({.key = tid, .price = row->Price(), .level = held->enchant,
//                                     .buy = [tid](int count) { return Network::SendEnchantEquipment(tid, count); }});
//
// Where the server decides what comes of each step there is nothing to preview: with `oneByOne` a hold asks again every
// `repeatInterval`, but never before the answer, and ends with a failure.
#pragma once

#include "game/net/Sent.h"
#include "game/tables/LevelPrice.h"
#include "game/ui/widgets/GrowthEffect.h"
#include "game/ui/widgets/PriceButton.h"

struct LevelOffer {
    // Identifies the item, since one button is reused for several.
    int64_t key = 0;
    LevelPrice price;
    // The level that the player has.
    int level = 0;
    int batch = 1;
    // If set, a press only shows this message: "보유하지 않은 무기입니다."
    std::string refusal;
    // If set, a hold stops before the last level and shows this message, so that this level takes a press of its own.
    std::string lastWarning;
    // These stand in place of the price, for what isn't paid in a currency.
    std::string priceText;
    SpritePtr pricePicture;
    std::function<Network::SentCall(int count)> buy;
};

class LevelUpButton : public PriceButton {
    COMPONENT(LevelUpButton, change, oneByOne, shortageText, effect, effectParent, effectScale, sound)
    ACTIONS(LevelUpButton, BuyOnce, Step, BuyPreviewed)

public:
    // Shows the price, and gives the level for the screen to show: the owned one, or the one that is previewed.
    int Offer(LevelOffer offer);

    // Whether the batch is too dear, but not a single level.
    bool CanPayOnlySmallerBatch() const;

    void BuyOnce();
    void Step();
    void BuyPreviewed();

private:
    // The levels that are shown beyond the offer's. They stay until the server has answered.
    struct Rise {
        int from = 0, levels = 0;
        std::optional<Network::SentCall> call;
        bool IsWaiting() const { return call && !call->IsOver(); }
    };
    Rise& Current() { return mRises[mOffer.key]; }
    // Whether the next batch can be bought. If not, the player is told why.
    bool CheckBatch();
    int NextBatch() { return mOffer.price.Left(mOffer.level + Current().levels, mOffer.batch); }
    void Preview();
    Network::SentCall Buy(int count);
    // `key` names the item that was bought for. Another one may have been chosen since.
    void EndPreview(int64_t key);
    void Celebrate();

    // The action that redraws the screen.
    std::string change;
    bool oneByOne = false;
    // Said in place of the usual message when the currency doesn't suffice.
    std::string shortageText;
    // The effect that plays with each previewed batch and after a single purchase. Without `effectParent` it plays over
    // the button.
    GrowthEffect effect{};
    std::optional<Ref<Object>> effectParent;
    float effectScale = 1;
    SOUND sound{};

    LevelOffer mOffer;
    // By the key of the item. The player may choose another one, and come back before the answer.
    std::map<int64_t, Rise> mRises;
};
