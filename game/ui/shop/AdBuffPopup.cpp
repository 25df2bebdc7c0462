// The buffs from advertisements: the icon in the lobby, the popup to activate them, and the list of all active buffs.
#include "engine/ui/UiLayout.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/tables/AdTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/util/Const.h"

namespace {

struct RunningBuff {
    int tid = 0;
    int64_t end = 0;
    bool operator==(const RunningBuff&) const = default;
};

std::vector<RunningBuff> RunningAdBuffs() {
    std::vector<RunningBuff> running;
    auto& user = UserDataManager::I().userInfo;
    if (!user) return running;
    for (auto& buff : user->adBuffInfos) {
        if (buff->expire_date > TimeManager::I().GetUnixServerTime())
            running.push_back({buff->buff_tid, buff->expire_date});
    }
    return running;
}

// Active buffs from advertisements and then those from subscriptions, without repetitions.
std::vector<RunningBuff> AllRunningBuffs() {
    auto running = RunningAdBuffs();
    for (auto& subscription : User().billingInfo.subscriptionInfos) {
        auto row = TableMgr::Get<tc_subscription_reward>(subscription->product_id);
        if (!row || subscription->expire_date <= TimeManager::I().GetUnixServerTime()) continue;
        if (!std::ranges::count(running, row->BUFF_TID, &RunningBuff::tid))
            running.push_back({row->BUFF_TID, subscription->expire_date});
    }
    std::erase_if(running, [](auto& buff) { return !TableMgr::Get<tc_ad_buff>(buff.tid); });
    return running;
}

}  // namespace

// ---- The sign ----

// The icon in the lobby, which lights up while a buff from an advertisement is active.
class AdBuffMainChecker : public Component {
    COMPONENT(AdBuffMainChecker, obj_active, obj_deactive, isActiveSkipAD)

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { Refresh(); });
        TimeManager::RefreshTimeEvent.Add(shown, [this](DateTime) { Refresh(); });
        Refresh();
    }
    void Refresh() {
        bool isLit = isActiveSkipAD || !RunningAdBuffs().empty();
        obj_active->SetActive(isLit);
        obj_deactive->SetActive(!isLit);
    }

    Ref<Object> obj_active, obj_deactive;
    // If set, the icon is always lit.
    bool isActiveSkipAD = false;
};

// ---- The cards ----

// A buff that the player can activate with an advertisement. That also works while it is active, to extend it. The
// template names the buff.
class AdBuffSlot : public Component {
    COMPONENT(AdBuffSlot, buff_tid, img_icon, txt_name, txt_desc, txt_minute, txt_remain_time, obj_active, obj_pipmark,
              btn_ad)
    ACTIONS(AdBuffSlot, RefreshState)

public:
    void RefreshState();

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { RefreshState(); });
        RefreshState();
    }

    int buff_tid = 0;
    Ref<Image> img_icon;
    Ref<Text> txt_name, txt_desc, txt_minute;
    Ref<Countdown> txt_remain_time;
    Ref<Object> obj_active, obj_pipmark;
    Ref<AdButton> btn_ad;
};

void AdBuffSlot::RefreshState() {
    auto row = TableMgr::Get<tc_ad_buff>(buff_tid);
    if (!row) return SetActive(false);
    img_icon->sprite = EquipmentInfoExtension::GetBuffIconSprite(buff_tid);
    txt_name->text = row->NAME;
    txt_desc->text = row->DESC;
    txt_minute->text = LocalizeHelper::Format("지속시간: {0}분", Const::AD_BUFF_ADD_TIME / 60);

    auto running = RunningAdBuffs();
    auto buff = std::ranges::find(running, buff_tid, &RunningBuff::tid);
    bool runs = buff != running.end();
    obj_active->SetActive(runs);
    if (runs) txt_remain_time->SetEnd(buff->end);
    bool canWatch = btn_ad->SetOffer(eAdRewardType::ad_buff, buff_tid);
    btn_ad->SetInteractable(canWatch);
    obj_pipmark->SetActive(!runs && canWatch);
}

// The popup with the buffs that can be activated.
class AdBuffPopup : public UIBase {
    COMPONENT(AdBuffPopup)
    ACTIONS(AdBuffPopup, OnClickBuffInfos)

public:
    void OnClickBuffInfos() { AppManager::I().OpenUI("01_Contents/UI/Shop/RES/Bundle/BuffInfosPopup"); }
};

// ---- The list ----

// An active buff with its remaining time.
class BuffInfoSlot : public Component {
    COMPONENT(BuffInfoSlot, slot, txt_name, txt_desc, txt_remain_time)

public:
    void SetInfo(const RunningBuff& buff) {
        auto row = TableMgr::Get<tc_ad_buff>(buff.tid);
        Host().name = fmt::format("running_{}", buff.tid);
        slot->SetInfo(Reward{eRewardMainType::buff, buff.tid});
        txt_name->text = row->NAME;
        txt_desc->text = row->DESC;
        txt_remain_time->SetEnd(buff.end);
    }

private:
    Ref<RewardSlot> slot;
    Ref<Text> txt_name, txt_desc;
    Ref<Countdown> txt_remain_time;
};

LIST_ADAPTER(BuffInfoListAdapter, RunningBuff, BuffInfoSlot);

// Lists all active buffs, including those from subscriptions.
class BuffInfosPopup : public UIBase {
    COMPONENT(BuffInfosPopup, scrollView, obj_empty)
    ACTIONS(BuffInfosPopup, Refresh)

public:
    void Refresh() {
        auto buffs = AllRunningBuffs();
        obj_empty->SetActive(buffs.empty());
        scrollView->SetItems(std::move(buffs));
    }

private:
    void OnShow() override {
        UIBase::OnShow();
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }

    Ref<BuffInfoListAdapter> scrollView;
    Ref<Object> obj_empty;
};
