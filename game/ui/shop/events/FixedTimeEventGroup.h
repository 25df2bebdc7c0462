// What the pages of the five limited-time events share. The base class finds the page's event, fills the head with its
// banner, title and remaining time, and has the page redraw when the player's state changes. A page that plays a show
// (a roll, a draw, a chest) is not redrawn until the show is over, so the result doesn't appear ahead of it.
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/ui/shop/ShopSubPopup.h"
#include "game/ui/shop/events/FixedTimeEventHead.h"
#include "game/ui/widgets/ResourceSlot.h"

// By the server's clock; both dates count as part of the event.
bool IsRunning(const FixedTimeEventInfo& event);
// The running event of a kind, or else the first listed one; or null.
Shared<FixedTimeEventInfo> FindFixedTimeEvent(eFixedTimeEventType type);

class FixedTimeEventGroup : public Component {
    COMPONENT(FixedTimeEventGroup, eventType, head, haveResourceSlots, goods, goodsCategory, packages, packageCategory)

public:
    using Needs = RectTransform;

protected:
    void OnShow() override;
    void OnHide() override;

    // Draws the page from the player's state.
    virtual void RefreshGroup(const FixedTimeEventInfo& event) = 0;
    void Refresh();
    void ShowCurrencies(std::vector<eSubTypeResource> currencies);
    static const UserFixedTimeEventInfo& Progress();

    // Runs a show with the screen blocked, and redraws afterwards. Does nothing while another show is running.
    void Play(Task<> show);
    // Holds an element in one cell of a grid that fills its parent. Cells count from the upper left and may be fractions.
    static void PlaceInGrid(Object& element, Vec2 cell, int columns, int rows);

private:
    Task<> RunShow(Task<> show);
    void SetPlaying(bool isPlaying);

    eFixedTimeEventType eventType{};
    Ref<FixedTimeEventHead> head;
    Ref<ResourceSlotInfos> haveResourceSlots;
    // The event's shops, where it has them. Each sells its base category plus the event's shop_category.
    std::optional<Ref<ShopList>> goods, packages;
    eShopCategory goodsCategory{}, packageCategory{};

    bool mIsPlaying = false;
};
