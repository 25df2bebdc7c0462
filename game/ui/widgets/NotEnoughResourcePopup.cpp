/*
 * Offers the ways to a resource that the player lacks. Offer collects the shortcuts whose content
 * can be entered, opens the popup and fills it; a tap then moves to the chosen content. Other code
 * reaches Offer through UILinks::ShowResourceShortcuts.
 */
#include "engine/ui/Button.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/tables/ItemSources.h"
#include "game/tables/ResourceTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/util/Extensions.h"

// Shown for resources that no reward table lists. The shortcuts to their sources are defined in a table of their own.
class NotEnoughResourcePopup : public UIBase {
    COMPONENT(NotEnoughResourcePopup, rewardSlot, obj_shortcut)
    ACTIONS(NotEnoughResourcePopup, OnClickShortcut)

public:
    // Doesn't open if none of the shortcuts can be used.
    static void Offer(eSubTypeResource type);
    void OnClickShortcut(int index);

private:
    Ref<RewardSlot> rewardSlot;
    std::vector<Ref<Button>> obj_shortcut;
    // Shares its index with obj_shortcut: button 2 leads to tcList[2].
    std::vector<Shared<const tc_resource_shortcut>> tcList;
};

void NotEnoughResourcePopup::Offer(eSubTypeResource type) {
    std::vector<Shared<const tc_resource_shortcut>> rows;
    for (auto& row : TableMgr::GetList<tc_resource_shortcut>(type)) {
        if (ContentsManager::CanMoveContents(row->LIMIT_CONTENT_TYPE)) rows.push_back(row);
    }
    auto* popup = rows.empty() ? nullptr : OpenRewardPopup<NotEnoughResourcePopup>();
    // Null if no row was left, or if the popup wasn't opened.
    if (!popup) return;
    popup->tcList = rows;
    popup->rewardSlot->SetInfo(Reward{eRewardMainType::resource, int(type)});
    // Goes by the buttons, not the rows: with 3 rows and 5 buttons the last two are hidden, and
    // rows beyond the last button aren't shown.
    for (size_t i = 0; i < popup->obj_shortcut.size(); ++i) {
        popup->obj_shortcut[i]->SetActive(i < rows.size());
        if (i < rows.size()) popup->obj_shortcut[i]->SetText(rows[i]->NAME);
    }
}

void NotEnoughResourcePopup::OnClickShortcut(int index) {
    if (!IsValidIndex(tcList, index)) return;
    ContentsManager::MoveContents(tcList[index]->LIMIT_CONTENT_TYPE, tcList[index]->SHORTCUT);
}

// Needed for its initialiser, which registers Offer; nothing reads the constant.
[[maybe_unused]] static const bool joined = UILinks::ShowResourceShortcuts.Answer(NotEnoughResourcePopup::Offer);
