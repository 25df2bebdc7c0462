// The badges of the lobby's menu.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/ActivityTables.h"
#include "game/tables/AdTables.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/userdata/Held.h"

namespace {

using namespace badges;

// `haveMail` tells that there is new mail until the mailbox has been loaded.
bool UnopenedMail(const Facts& f) {
    // The comparison is strict: a mail that expires at this very second no longer counts.
    auto waits = [&](auto& mail) { return !mail->reward_flag && mail->expire_date > f.unixNow; };
    return f.user.haveMail || Exists(f.data.userMailInfos, waits);
}

Question UnreadNotice(bool ofEvents) {
    return [=](const Facts& f) {
        return Exists(f.notices, [&](auto& notice) {
            // Splits the notices between two badges: notice_event goes to ingame_event, all other
            // types go to ingame_notice. A notice stops counting once its uid is in the player's
            // list.
            return (notice->notice_type == eNoticeType::notice_event) == ofEvents &&
                   !Has(f.user.userMailInfo.rewarded_notice_uid, notice->uid);
        });
    };
}

// Besides the heroes, its button has a lock of its own.
bool Attendance(const Facts& f) {
    // A rule holds one lock, and in the table below that is Unlock::character, so the second one
    // is tested here.
    if (!tc_unlock::IsOpen(Unlock::attendance, f.user)) return false;
    return Exists(f.user.userAttendanceInfos, [&](auto& info) {
        auto board = TableMgr::Get<tc_attendance>(info->attendance_tid);
        auto day = tc_attendance_reward::Next(*info);
        auto isIt = [&](auto& running) { return running.attendance_tid == info->attendance_tid; };
        // A permanent board is exempt from the dates; any other must be running now. If Next finds
        // no day, the board doesn't count.
        return board && day && day->CanClaim(*info) &&
               (board->ATTENDANCE_TYPE == eAttendanceType::permanent || Running(f, f.data.attendanceInfos, isIt));
    });
}

bool DailyStageReward(const Facts& f) {
    // A player who has cleared no stage has a clear_stage_id of 0 and gets no badge, although the
    // flag is unset.
    return !f.user.userStageInfo.daily_stage_reward_flag && f.user.userStageInfo.clear_stage_id > 0;
}

// Whether no butler is away, or an expedition has reached its highest reward.
bool Expedition(const Facts& f) {
    bool isAnyAway = false;
    for (auto& info : f.user.expeditionInfos) {
        auto area = TableMgr::Get<tc_expedition>(info->tid);
        // Expeditions that haven't started, or that have no row, don't count as away.
        if (!area || !info->start) continue;
        // MAX_REWARD_TIME is in minutes, the dates are in seconds: 480 becomes 28,800. int64_t
        // widens the product. One expedition at its limit decides the result at once.
        if (f.unixNow - info->start_date >= area->MAX_REWARD_TIME * int64_t(60)) return true;
        isAnyAway = true;
    }
    // Also true if the player has no expeditions at all.
    return !isAnyAway;
}

bool Roulette(const Facts& f) {
    auto ads = TableMgr::Get<tc_ad_reward>(eAdRewardType::roulette);
    // A view must be left and the stored time must have come; a time equal to now is enough.
    return ads && ads->ViewsLeft(f.user.adInfos) > 0 && f.user.roulette_time <= f.unixNow;
}

bool StickerToStick(const Facts&) {
    return Exists(TableMgr::GetAllList<tc_sticker_collect_category>(),
                  [](auto& tab) { return PipmarkRules::CheckSticker(tab->CATEGORY); });
}

const Rules rules{
    {mail, UnopenedMail},
    {ingame_notice, UnreadNotice(false)},
    {ingame_event, UnreadNotice(true)},
    {attendance, Attendance, Unlock::character},
    {daily_stage_reward, DailyStageReward},
    {expedition, Expedition, Unlock::expedition},
    {roulette, Roulette, Unlock::roulette},
    {sticker, StickerToStick, Unlock::sticker},
};

}  // namespace

// Takes no Facts and reads the player itself, so it can be asked for a single category apart from
// the rules. StickerToStick asks it for each category in turn.
bool PipmarkRules::CheckSticker(int category) {
    auto& user = User();
    return Exists(TableMgr::GetAllList<tc_sticker_collect>(), [&](auto& page) {
        if (page->CATEGORY != category) return false;
        // May be null: then nothing has been stuck on this page, and any held sticker that it
        // lists counts.
        auto stuck = FindHeld<StickerCollectInfo>(user, page->TID);
        return Exists(page->STICKER, [&](int tid) {
            auto held = FindHeld<StickerInfo>(user, tid);
            // With stickers 11 and 12 on the page and 11 already stuck, more copies of 11 change
            // nothing, but one copy of 12 makes this true.
            return held && held->count > 0 && !(stuck && Has(stuck->stickers, tid));
        });
    });
}
