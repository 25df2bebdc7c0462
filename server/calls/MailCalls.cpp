// The mailbox and the notices.
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MessageCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ConstTables.h"
#include "server/Calls.h"
#include "server/Mail.h"
#include "server/Month.h"

namespace {

// Keeps each player's mail, pays out what it carries, and offers the notices of the month.
// SendMail puts a mail with a new number into the Mailbox, OpenMail marks it and grants its
// rewards, and RemoveMail deletes it. MailsOf drops expired mails whenever it hands out the list,
// while FindMail searches the list as it stands. Notices aren't stored: RunningNotices builds them
// from the date, and the user's record remembers which numbers were claimed.
struct Mailbox {
    static constexpr bool canBeginAnew = true;
    int64_t lastUid = 0;
    Records<MailInfo> mails;
    RECORD(Mailbox, lastUid, mails)
};

// A missing constant gives a reward of 0 diamonds instead of an error. A mail with such a reward
// still counts as holding one.
RewardInfo Diamonds(std::string_view constant) {
    auto amount = TableMgr::Get<tc_const>(constant, 0);
    return {int(eRewardMainType::resource), int(eSubTypeResource::diamond), amount ? amount->VALUE : 0};
}

// ---- Mail ----

// The player's mails. Expired ones are deleted.
Records<MailInfo>& MailsOf(Caller& caller) {
    auto& mails = caller.Own<Mailbox>().mails;
    // A mail is gone in the very second of its expire_date: with 1000, it is still there at 999
    // and deleted at 1000. OpenMail draws the same line.
    std::erase_if(mails, [&](auto& mail) { return mail->expire_date <= caller.realm.Now(); });
    return mails;
}

// Expired mails aren't removed first, so OpenMail can answer that the mail has expired instead of
// calling its number invalid.
Shared<MailInfo> FindMail(Caller& caller, int64_t uid) {
    return Require(Find(caller.Own<Mailbox>().mails, [&](auto& mail) { return mail->uniqueID == uid; }),
                   eResult::mail_invalid_uniqueid);
}

// The flag is set by opening, also for a mail without rewards, so such a mail counts as unopened
// until then.
bool IsUnopened(const Shared<MailInfo>& mail) {
    return !mail->reward_flag;
}

// This is narrower than IsUnopened: an unopened mail without rewards holds nothing back and may be
// deleted.
bool HoldsRewards(const Shared<MailInfo>& mail) {
    return IsUnopened(mail) && !mail->rewardInfos.empty();
}

GetMailInfoRes GetMailInfo(Caller& caller, const GetMailInfoReq&) {
    return {.mailInfos = MailsOf(caller)};
}

OpenMailRes OpenMail(Caller& caller, const OpenMailReq& request) {
    Records<MailInfo> opened;
    if (request.reward_all) {
        // MailsOf has just removed the expired mails, so this branch needs no check of the date.
        // Unopened mails without rewards are opened too, and the call is refused only if nothing
        // is unopened.
        std::ranges::copy_if(MailsOf(caller), std::back_inserter(opened), IsUnopened);
        Require(!opened.empty(), eResult::mail_not_have_reward);
    } else {
        auto& mail = opened.emplace_back(FindMail(caller, request.mail_uniqueID));
        Require(IsUnopened(mail), eResult::mail_already_opened);
        Require(mail->expire_date > caller.realm.Now(), eResult::mail_expired);
    }
    for (auto& mail : opened) {
        // The records in `opened` are shared with the mailbox, so this marks the stored mails as
        // well. The flag is what prevents a second payment.
        mail->reward_flag = true;
        for (auto& reward : mail->rewardInfos) caller.Grant(*reward);
    }
    return {.mailInfos = opened};
}

// Mails with unclaimed rewards can't be deleted.
RemoveMailRes RemoveMail(Caller& caller, const RemoveMailReq& request) {
    // For a single mail, an unknown number or unclaimed rewards refuse the call before anything is
    // deleted.
    if (!request.remove_all)
        Require(!HoldsRewards(FindMail(caller, request.mail_uniqueID)), eResult::mail_reward_remain);
    RemoveMailRes reply;
    std::erase_if(caller.Own<Mailbox>().mails, [&](auto& mail) {
        // When all are to go, mails with unclaimed rewards are passed over without an error. Of
        // three mails, one still holding a reward, two are deleted and their numbers returned.
        bool goes = request.remove_all ? !HoldsRewards(mail) : mail->uniqueID == request.mail_uniqueID;
        if (goes) reply.mail_uniqueIDs.push_back(mail->uniqueID);
        return goes;
    });
    return reply;
}

// No state is kept here about earlier claims, so WatchAd is the only condition for the payment.
MailRewardRes MailReward(Caller& caller, const MailRewardReq& request) {
    caller.WatchAd(eAdRewardType::mail_reward, request.use_ticket);
    caller.Grant(Diamonds("daily_mail_reward"));
    return {};
}

const Hook<Created> welcome{[](Caller& caller, const Created&) {
    SendMail(caller, "모험을 환영합니다!",
             "쿠뮬라들과 집사가 기다리고 있었어요. 첫 소환에 쓸 다이아몬드를 보내 드립니다.",
             {Diamonds("welcome_mail_reward")}, Const::billing_mail_expire_time);
}};

// The mark looks at unopened mails, with or without rewards. Going through MailsOf keeps an
// expired mail from setting it.
const Hook<Replying<LoginRes<UserInfo>>> mailAtLogin{
    [](Caller& caller, auto& login) { login.reply.haveMail = Exists(MailsOf(caller), IsUnopened); }};
const Hook<Replying<MidnightRefreshRes>> mailAtMidnight{
    [](Caller& caller, auto& refresh) { refresh.reply.have_mail_pipmark = Exists(MailsOf(caller), IsUnopened); }};

// ---- Notices ----

// One permanent notice, and one with a gift for each month.
Records<InGameNoticeInfo> RunningNotices(DateTime now) {
    Month month(now);
    // The number never changes, so once a player has claimed this notice it stays claimed in later
    // months, although its dates move on.
    InGameNoticeInfo guide{
        .uid = 1,
        .title = "모험 안내",
        .content = "쿠뮬라들은 게임을 꺼 둔 동안에도 최대 24시간까지 보상을 모읍니다. 매일 출석 보상도 잊지 마세요!",
        .linkURL = "https://example.com/guide",
        .start_date = month.first,
        .end_date = month.last};
    // The number is the count of days from 1970 to the start of the month, 19783 for 1 March 2024.
    // Each month therefore has a number of its own, and the gift can be claimed again without
    // clearing the old entries.
    InGameNoticeInfo present{.uid = month.first.Since1970() / std::chrono::days(1),
                             .notice_type = eNoticeType::notice_event,
                             .title = "이달의 선물",
                             .content = "이달의 작은 선물을 준비했습니다. 즐거운 모험 되세요!",
                             .start_date = month.first,
                             .end_date = month.last,
                             .rewardInfos = {std::make_shared<RewardInfo>(Diamonds("monthly_notice_reward"))}};
    return {std::make_shared<InGameNoticeInfo>(guide), std::make_shared<InGameNoticeInfo>(present)};
}

InGameNoticeInfoRes GetNotices(Caller& caller, const InGameNoticeInfoReq&) {
    return {.infos = RunningNotices(caller.realm.Today())};
}

// A notice without rewards is marked as read by this call.
InGameNoticeRewardRes InGameNoticeReward(Caller& caller, const InGameNoticeRewardReq& request) {
    // The notices are built anew from today's date, so the number of last month's gift finds
    // nothing and is answered as expired.
    auto notice =
        Find(RunningNotices(caller.realm.Today()), [&](auto& info) { return info->uid == request.notice_uid; });
    Require(notice, eResult::notice_expired);
    // This is a reference into the user's record, so the number added below is kept and refuses
    // the next claim.
    auto& rewarded = caller.user.userMailInfo.rewarded_notice_uid;
    Require(std::ranges::count(rewarded, notice->uid) == 0, eResult::notice_rewarded);
    rewarded.push_back(notice->uid);
    for (auto& reward : notice->rewardInfos) caller.Grant(*reward);
    return {};
}

const Hook<Replying<EventCheckTimerRes>> noticesByTimer{
    [](Caller& caller, auto& timer) { timer.reply.ingameNoticeInfos = RunningNotices(caller.realm.Today()); }};

const Calls calls{GetMailInfo, OpenMail, RemoveMail, MailReward, GetNotices, InGameNoticeReward};

}  // namespace

void SendMail(Caller& receiver, const std::string& title, const std::string& contents,
              const std::vector<RewardInfo>& rewards, int64_t lifetime,
              std::optional<std::vector<std::string>> arguments) {
    // The counter is raised before use, so the first mail gets 1. It is stored apart from the
    // list, so numbers aren't used again after mails are deleted. The lifetime is in seconds,
    // counted from now.
    MailInfo mail{.uniqueID = ++receiver.Own<Mailbox>().lastUid,
                  .title = title,
                  .contents = contents,
                  .expire_date = receiver.realm.Now() + lifetime,
                  .arguments = std::move(arguments)};
    for (auto& reward : rewards) mail.rewardInfos.push_back(std::make_shared<RewardInfo>(reward));
    // Adding goes through MailsOf too, so expired mails are cleared out whenever a new one
    // arrives.
    MailsOf(receiver).push_back(std::make_shared<MailInfo>(std::move(mail)));
}

void MailUnclaimed(Caller& receiver, const std::string& title, const std::vector<RewardInfo>& rewards) {
    // Many steps pay the same, so the mail names their sum.
    std::vector<RewardInfo> sums;
    for (auto& reward : rewards) {
        // Both types must match for two rewards to be added up. Gold 100, diamonds 5 and gold 50
        // become gold 150 and diamonds 5, in the order in which each kind first appeared.
        auto sum = std::ranges::find_if(sums, [&](auto& other) {
            return other.main_type == reward.main_type && other.sub_type == reward.sub_type;
        });
        if (sum == sums.end()) {
            sums.push_back(reward);
        } else {
            sum->SetValue(sum->GetValue() + reward.GetValue());
        }
    }
    // With nothing unclaimed, no mail is sent at all.
    if (!sums.empty()) SendMail(receiver, title, "기간이 끝날 때까지 받지 않은 보상입니다.", sums);
}
