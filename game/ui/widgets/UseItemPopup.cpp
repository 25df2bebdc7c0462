/*
 * Ties a gauge to the ticket cost and the rewards of one content mode. SetInfo stores the mode
 * first, because the ticket, the upper limit and the rewards are derived from it, and then gives
 * ShowRewards to the gauge as its callback. OnClickOk sends the gauge's value along with the mode.
 */
#include "game/ui/widgets/UseItemPopup.h"

#include "engine/math/BigInteger.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UILinks.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

void UseItemPopup::OnShow() {
    UIBase::OnShow();
    // The number of tickets can change while the popup is open, so the limit is worked out again
    // after a change of state.
    UserState::Changed.Add(shown, [this] { gauge->LimitTo(MostToUse()); });
}

void UseItemPopup::SetInfo(eContentType type) {
    mContentType = type;
    img_icon->sprite = ResourceInfoExtension::GetResourceSprite(Ticket());
    gauge->SetItemGauge(MostToUse(), 1, 1, false, "", {this, &UseItemPopup::ShowRewards});
}

eSubTypeResource UseItemPopup::Ticket() const {
    auto content = TableMgr::Get<tc_content>(mContentType);
    return content ? content->SWEEP_COST_TYPE : eSubTypeResource::none;
}

int64_t UseItemPopup::MostToUse() const {
    auto limit = TableMgr::Get<tc_const>("max_content_sweep", 0);
    // Compares as BigInteger and converts afterwards, so that a huge stock is cut down before it
    // has to fit 64 bits. With 250 tickets and no row for the limit, the result is 100.
    return std::min(ResourceInfoExtension::GetAmount(Ticket()), BigInteger(limit ? limit->VALUE : 100)).ToInt64();
}

void UseItemPopup::ShowRewards() {
    int level = ContentInfoExtension::GetClearedLevel(mContentType);
    txt_level->text = LocalizeHelper::Format("{0}단계", level);
    auto row = ModeLevel::Find(mContentType, level);
    auto paid = row ? RewardsToShow(row->rewards) : std::vector<Reward>();
    // Scales the popup's own list, not the table row: an amount of 50 becomes 150 at a gauge value
    // of 3.
    for (auto& reward : paid) reward.amount *= gauge->GetCurrentValue();
    rewards->SetItems(paid);
}

void UseItemPopup::OnClickOk() {
    SetActive(false);
    auto user = UserDataManager::I().userInfo;
    if (user && Exists(user->contentInfos, [&](auto& info) { return info->type == mContentType; })) {
        UILinks::SendSweepContent(mContentType, gauge->GetCurrentValue(), false, false);
    } else {
        AppManager::I().OpenMsgFlow("받을 수 있는 보상이 없습니다.");
    }
}
