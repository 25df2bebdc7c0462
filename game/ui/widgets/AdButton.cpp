/*
 * Keeps the offer that was last set and requests exactly that one on a tap, so SetOffer has to
 * come before WatchAd.
 */
#include "game/ui/widgets/AdButton.h"

#include "game/core/app/AppManager.h"
#include "game/tables/AdTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

bool AdButton::SetOffer(eAdRewardType type, int tid) {
    mType = type;
    mTid = tid;
    auto row = TableMgr::Get<tc_ad_reward>(type);
    auto& user = UserDataManager::I().userInfo;
    // Without a table row or the user's data the old count stays, and the offer counts as
    // unavailable.
    if (!row || !user) return false;
    txt_views->text = fmt::format("{} / {}", row->Views(user->adInfos), row->DAILY_COUNT);
    return row->ViewsLeft(user->adInfos) > 0;
}

void AdButton::WatchAd() {
    AppManager::I().RewardAd(mType, mTid);
}
