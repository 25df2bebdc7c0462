/*
 * Turns the player's heroes into a list of spare cards and a total, and builds both anew whenever
 * the user state changes. The button only sends the request; the list and the total follow with
 * the next change.
 */
#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"
#include "game/net/SummonCalls.h"
#include "game/tables/SummonTables.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Lists the spare cards of heroes whose limit break is complete, and exchanges them all at once. It closes when there
// are none left.
class ChangePlayerCardPopup : public UIBase {
    COMPONENT(ChangePlayerCardPopup, scrollView, txt_count)
    ACTIONS(ChangePlayerCardPopup, OnClickChange)

public:
    void OnClickChange() { Network::SendChangePlayerCard(); }

private:
    void OnShow() override;
    void Refresh();

    Ref<RewardGrid> scrollView;
    Ref<Text> txt_count;
};

void ChangePlayerCardPopup::OnShow() {
    UIBase::OnShow();
    // Set before the first Refresh hands over items, so that cells show a hero's card and its
    // number of spares.
    scrollView->onFill = [](RewardSlot& slot, const Reward& card, int) { slot.SetCardInfo(card.id, card.amount); };
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
    scrollView->ScrollToItem(0);
}

// Cards and units are separate counts: a cell shows the hero's spare cards, the text the sum of
// units. Heroes with 2, 0 and 1 units give two cells and "X 3".
void ChangePlayerCardPopup::Refresh() {
    std::vector<Reward> cards;
    int units = 0;
    for (auto& hero : User().playerInfos) {
        auto exchange = PlayerCardExchange::Of(*hero);
        if (exchange.units > 0) cards.push_back({eRewardMainType::player, hero->tid, exchange.cards});
        units += exchange.units;
    }
    if (units == 0) return CloseUI();
    scrollView->SetItems(std::move(cards));
    txt_count->text = fmt::format("X {}", units);
}
