/*
 * Fetches the day's bonuses from the server and shows which of them run at the present hour. The
 * checker in the lobby owns the list: SetBuffInfo replaces it when a reply arrives, and
 * RunningBuffs filters a copy of it by the server's clock. The icon is worked out again at each
 * time event, since a bonus can start or end without a new reply. The tooltip reads the same list
 * and follows it through UserState::Changed.
 */
#include "game/ui/shop/HottimeBuffChecker.h"

#include "engine/ui/Image.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/RewardCalls.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Extensions.h"

// The start hour is included and the end hour isn't: a bonus from 12 to 14 runs from 12:00 until
// just before 14:00. An endHour of 24 lasts until midnight.
static bool IsRunning(const HotTimeBuffInfo& buff) {
    DateTime now = TimeManager::I().GetServerTime();
    auto hour = (now - now.Date()) / std::chrono::hours(1);
    return buff.startHour <= hour && hour < buff.endHour;
}

// ---- The sign ----

Records<HotTimeBuffInfo> HottimeBuffChecker::RunningBuffs() {
    // A copy, so that dropping the idle bonuses here leaves the whole day in mToday for the
    // tooltip.
    auto buffs = GetBuffInfos().buffs;
    std::erase_if(buffs, [](auto& buff) { return !IsRunning(*buff); });
    return buffs;
}

void HottimeBuffChecker::OnStart() {
    mInLobby = this;
    TimeManager::RefreshTimeEvent.Add(life, [this](DateTime now) {
        // Compares with the day of the last request, not of the last reply, so a request still
        // under way isn't sent again at each time event.
        if (now.Date() != mAskedOn) SetBuffInfo();
        Refresh();
    });
    GlobalEvent::RefreshBasicStageTotalReward.Add(life, [this](auto&) { SetBuffInfo(); });
    SetBuffInfo();
    Refresh();
}

// The old list stays until the reply arrives, so that the icon doesn't flicker.
void HottimeBuffChecker::SetBuffInfo() {
    mAskedOn = TimeManager::I().GetServerTime().Date();
    auto call = Network::SendGetTodayHottimeBuff();
    auto take = [this, call] {
        mToday = {call->dow, call->buffInfos};
        // Null entries go before anyone sees the list, because RunningBuffs and the tooltip
        // dereference each one unchecked.
        std::erase(mToday.buffs, nullptr);
        Refresh();
        // Makes an open tooltip, and whatever else listens to the user state, read the new list.
        UserState::MarkChanged();
    };
    call.Then({life, take});
}

void HottimeBuffChecker::Refresh() {
    bool isLit = !RunningBuffs().empty();
    obj_active->SetActive(isLit);
    obj_deactive->SetActive(!isLit);
}

// ---- Today's list ----

// One of the day's bonuses, with its stat, its value and its hours.
class HottimeBuffSlot : public Component {
    COMPONENT(HottimeBuffSlot, img_icon, txt_stat_name, txt_value, txt_time, obj_active)

public:
    void SetHottimeBuffSlot(const HotTimeBuffInfo& buff) {
        // Without a row for the stat only the icon is hidden; the name and the value don't depend
        // on it.
        auto stat = TableMgr::Get<tc_stat>(buff.statType);
        img_icon->SetActive(stat != nullptr);
        if (stat) img_icon->sprite = EquipmentInfoExtension::GetHotTimeIconSprite(stat->ICON);
        txt_stat_name->text = UserInfoExtension::GetStatName(buff.statType);
        txt_value->text = UserInfoExtension::GetStatValue(buff.statType, buff.statValue);
        // Pads to two digits: hours 9 and 18 give "09:00 ~ 18:00".
        txt_time->text = fmt::format("{:02}:00 ~ {:02}:00", buff.startHour, buff.endHour);
        obj_active->SetActive(IsRunning(buff));
    }

private:
    Ref<Image> img_icon;
    Ref<Text> txt_stat_name, txt_value, txt_time;
    Ref<Object> obj_active;
};

// Shows the weekday and its bonuses.
class HottimeBuffTooltipPopup : public UIBase {
    COMPONENT(HottimeBuffTooltipPopup, txt_dow, txt_empty, slots)

private:
    void OnShow() override {
        UIBase::OnShow();
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }
    void Refresh();

    Ref<Text> txt_dow, txt_empty;
    Ref<Repeater> slots;
};

void HottimeBuffTooltipPopup::Refresh() {
    static const char* const weekdays[] = {"일요일", "월요일", "화요일", "수요일", "목요일", "금요일", "토요일"};
    constexpr size_t mostRows = 5;
    auto today = HottimeBuffChecker::GetBuffInfos();
    // Shortens only this local copy; the bonuses beyond the fifth aren't listed but still count in
    // RunningBuffs.
    if (today.buffs.size() > mostRows) today.buffs.resize(mostRows);
    // Before the first reply dow is -1, which leaves the text empty.
    txt_dow->text = IsValidIndex(weekdays, today.dow) ? weekdays[today.dow] : "";
    txt_empty->SetActive(today.buffs.empty());
    slots->Show<HottimeBuffSlot>(today.buffs,
                                 [](HottimeBuffSlot& slot, auto& buff) { slot.SetHottimeBuffSlot(*buff); });
}
