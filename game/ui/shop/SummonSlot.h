// What the screens of summons share: the words for each kind, its level, and the buttons that buy draws.
#pragma once

#include "game/records/Rewards.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/ProgressBar.h"

// The texts are not yet translated.
struct SummonKind {
    std::string noun, title, resultTitle;

    // The texts of a kind; all empty for an unknown kind.
    static SummonKind Of(eSummonType type);
};

// The signed-in player's level and count for a kind, or for the kind whose level it shares.
SummonInfo SummonProgress(eSummonType type);
// The currencies that the top bar shows for a kind.
std::vector<eSubTypeResource> SummonCurrencies(eSummonType type);
// Opens the chances and level rewards of a kind, as they are during this rate-up event.
void ShowSummonInfo(eSummonType type, int rateUpTid = 0);

// The level of a kind, and the draws towards the next.
class SummonLevelBar : public Component {
    COMPONENT(SummonLevelBar, txt_cur_lv, gauge)

public:
    void SetInfo(eSummonType type);

private:
    Ref<Text> txt_cur_lv;
    Ref<ProgressBar> gauge;
};

// The buttons for one number of draws: paid with currency, or with tickets while there are enough. Alternatively the
// button for an ad.
class SummonCostSlot : public Component {
    COMPONENT(SummonCostSlot, count_type, obj_cost, obj_ticket, btn_ads)
    ACTIONS(SummonCostSlot, OnClickSummon, OnClickTicketSummon)

public:
    void SetInfo(eSummonType kind, int rateUpTid = 0);
    void OnClickSummon();
    void OnClickTicketSummon();

private:
    int Count() const { return int(count_type); }

    eSummonCountType count_type{};
    std::optional<Ref<PriceButton>> obj_cost, obj_ticket;
    std::optional<Ref<AdButton>> btn_ads;

    eSummonType type{};
    int mRateUpTid = 0;
};

// The row of all summon buttons.
class SummonButtons : public Component {
    COMPONENT(SummonButtons, summonCostSlot)

public:
    void SetInfo(eSummonType kind, int rateUpTid = 0);

private:
    std::vector<Ref<SummonCostSlot>> summonCostSlot;
};
