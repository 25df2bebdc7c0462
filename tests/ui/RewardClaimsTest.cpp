/*
 * Drives the mailbox, the popup of stage earnings, the ticket prompt and the idle reward by
 * tapping objects by name, then compares the texts on screen or the player's amounts. The tests
 * above the second divider play through BattleFixture, where a claim is answered by the server.
 * Those below it put mails, counts and rewards straight into the player's data. There a change
 * behind an open screen is announced with UserState::MarkChanged, and a few steps must pass before
 * the texts are read.
 */
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "game/core/app/IAdsManager.h"
#include "game/core/ui/UILinks.h"
#include "game/net/NetLinks.h"
#include "game/tables/AdTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "server/Mail.h"
#include "tests/support/BattleFixture.h"
#include "tests/ui/RewardScreens.h"

namespace {

using namespace testing;
using enum eSubTypeResource;
using ResourceInfoExtension::GetAmount;

constexpr const char* mailbox = "01_Contents/UI/Mail/RES/Bundle/MailPopup";

RewardInfo Some(eSubTypeResource type, int amount) {
    return {int(eRewardMainType::resource), int(type), amount};
}

// ---- With the server ----

class Mailbox : public BattleFixture {
protected:
    // This is a reference to the live records, so a later call sees what the server's answers have
    // added or removed.
    static const Records<MailInfo>& Mails() { return UserDataManager::I().userMailInfos; }
    // Taps, and lets the server answer and popups come or go.
    void Press(const std::string& name) {
        // A failed ASSERT leaves only Press, not the test that called it, so the name is put in
        // the message to tell which tap went wrong.
        ASSERT_TRUE(Tap(name)) << name;
        Wait(0.5);
    }
};

TEST_F(Mailbox, APlayerClaimsReadsAndDeletesHisMails) {
    OpenField();
    server.With([](Realm& realm) {
        Caller caller(realm, *realm.accounts.Find(UserDataManager::I().userInfo->uid));
        // Sent before the mailbox opens. The two tickets are needed further down, where one of
        // them pays for the daily reward.
        SendMail(caller, "second", "", {Some(ad_ticket, 2), Some(mileage, 7)});
    });
    BigInteger diamonds = GetAmount(diamond);
    AppManager::I().OpenUI(mailbox);
    ASSERT_TRUE(Until("btn_reward"));
    // The test sends only one mail; the other is already in the account and pays
    // welcome_mail_reward.
    ASSERT_EQ(Mails().size(), 2u);
    auto second = Find(Mails(), [](auto& mail) { return mail->title == "second"; });

    Press(fmt::format("mail_{}", second->uniqueID));
    // A mail whose reward is still unclaimed offers no removal.
    EXPECT_FALSE(Sees("btn_remove"));
    Press("btn_open");
    EXPECT_EQ(GetAmount(mileage), 7);
    // The diamonds haven't moved, so opening one mail has not claimed the other with it.
    EXPECT_EQ(GetAmount(diamond), diamonds);
    Press("obj_close");

    Press("btn_open_all");
    // The running total takes in the welcome mail, so the check of the daily reward below starts
    // from the right sum.
    diamonds += tc_const::Value("welcome_mail_reward");
    EXPECT_EQ(GetAmount(diamond), diamonds);
    Press("obj_close");
    EXPECT_FALSE(Sees("btn_reward"));

    Press("btn_ads");
    Press("btn_ticket");
    EXPECT_EQ(GetAmount(diamond), diamonds + tc_const::Value("daily_mail_reward"));
    // Two tickets came with the second mail and one was spent instead of watching, which leaves 1.
    EXPECT_EQ(GetAmount(ad_ticket), 1);
    Press("obj_close");

    Press("btn_remove_all");
    // Both mails have been claimed by now, so removing all of them leaves none.
    EXPECT_THAT(Mails(), IsEmpty());
}

using StageEarnings = BattleFixture;

TEST_F(StageEarnings, ThePopupFollowsTheTallyAndStartsItAnew) {
    OpenField();
    auto clearStage = [] {
        RewardResult result;
        // Made anew at each call, so the tally can't reach 200 by sharing one record between two
        // clears.
        result.addStackReward.resourceInfos = {New(ResourceInfo{gold, 100})};
        GlobalEvent::RefreshTotalClearStage();
        GlobalEvent::RefreshBasicStageTotalReward(result);
        GlobalEvent::RefreshTotalReward();
    };
    // One clear comes before the popup opens and one after it. The popup has to show both: 2
    // clears and 2 x 100 = 200 gold.
    clearStage();
    UIBase* popup = AppManager::I().OpenUI("01_Contents/UI/Reward/RES/Bundle/TotalStageRewardPopup");
    clearStage();
    Wait(0.5);
    EXPECT_THAT(TextsOf(popup->Host()), IsSupersetOf({"2", "200"}));

    ASSERT_TRUE(Tap("btn_reset"));
    // Half a second more than the three that are expected keeps the reading away from the moment
    // when the clock turns.
    Wait(3.5);
    EXPECT_THAT(TextsOf(popup->Host()), AllOf(IsSupersetOf({"0", "000:00:03"}), Not(Contains("200"))));
}

// ---- The screens alone ----

class RewardClaims : public RewardScreens {
protected:
    // The mailbox asks for its mails. While no answer comes, it shows those that the test gave the player.
    RewardClaims() {
        // A minute is far longer than the waits of these tests, so no answer replaces the mails
        // while a test looks at them.
        server.Spoil("", [](HttpServer::Reply& reply) { reply.delay = std::chrono::minutes(1); });
        NetworkMgr::Instance().SetServerURL(server.Address());
    }
    // Members are built before the constructor's body runs, so the server already has its address
    // there. Each test gets a fixture, and with it a server, of its own.
    GameServer server;

    // The reference is to the shared record and not to its place in the list, so it stays good
    // when more mails arrive. Callers use it to change a mail after it was added. Unless changed,
    // a mail expires a day from now, which is 86,400 seconds.
    static MailInfo& Receive(int64_t id, const std::string& title, bool isClaimed = false) {
        MailInfo mail{.uniqueID = id, .title = title, .reward_flag = isClaimed, .expire_date = now + 86'400};
        mail.rewardInfos = {New(Some(diamond, 300))};
        return *UserDataManager::I().userMailInfos.emplace_back(New(mail));
    }
    static void WatchAll(eAdRewardType type) {
        // With the count at the daily limit no advertisement is left, and the offers of one should
        // go.
        HeldOrNew<AdInfo>(User(), type)->count = TableMgr::Get<tc_ad_reward>(type)->DAILY_COUNT;
        UserState::MarkChanged();
    }
};

TEST_F(RewardClaims, MailsAreListedUnclaimedFirstAndStayWhereThePlayerScrolled) {
    Start();
    Receive(5, "five", true);
    Receive(9, "nine").expire_date = 2'524'608'000;  // the first second of 2050
    // One second decides the text: from 2050 on a mail counts as unlimited, while this one still
    // shows its date, 31 December 23:59.
    Receive(3, "three").expire_date = 2'524'607'999;
    AppManager::I().OpenUI(mailbox);
    Wait(0.4);
    auto* list = Top()->Host().GetBelow<ListView>();
    // The claimed mail came first and is listed last; "three" came last and is listed first.
    EXPECT_THAT(TextsOf(*list->RowOf(0)), IsSupersetOf({"three", "만료 시간 : 12월 31일 23:59", "보낸 사람: GM"}));
    EXPECT_THAT(TextsOf(*list->RowOf(1)), IsSupersetOf({"nine", "만료 시간 : 무제한"}));
    EXPECT_THAT(TextsOf(*list->RowOf(2)), IsSupersetOf({"five", "수령 완료"}));

    // Twenty more make 23 rows, enough to scroll down to the tenth.
    for (int id = 10; id < 30; ++id) Receive(id, "more");
    UserState::MarkChanged();
    Steps(2);
    list->ScrollToItem(10);
    Steps(2);
    ASSERT_THAT(Texts(), Contains("광고보기"));
    WatchAll(eAdRewardType::mail_reward);
    Steps(2);
    EXPECT_THAT(Texts(), Not(Contains("광고보기")));
    // The vanished offer proves that the list was filled again. That row 10 is still there proves
    // that it didn't jump back to the top.
    EXPECT_TRUE(list->RowOf(10));
}

TEST_F(RewardClaims, AMailFillsItsTextAndSurvivesOneThatDoesNotFitItsArguments) {
    Start();
    AppManager::I().OpenUI(mailbox);
    MailInfo& mail = Receive(1, "rank");
    mail.arguments = {"7", "Cats"};
    // The first text takes its arguments out of order. The second asks for a third argument where
    // there are two and leaves a brace open, so it is shown as it was written.
    for (auto [contents, shown] : {std::pair("{1} is #{0}", "Cats is #7"), std::pair("{2} {", "{2} {")}) {
        mail.contents = contents;
        UserState::MarkChanged();
        Steps(2);
        Top()->Host().GetBelow<ListView>()->RowOf(0)->Get<Button>()->Click();
        EXPECT_THAT(Texts(), Contains(shown));
        // Closes the opened mail, so that Top() is the mailbox again in the next round.
        Top()->CloseUI();
    }
}

TEST_F(RewardClaims, LeavingTheChoiceOfATicketCountsAsWatching) {
    Start();
    Own(ad_ticket, 3);
    Scope asker;
    std::vector<bool> choices;
    IAdsManager::AskForTicket(eAdRewardType::roulette, {asker, [&](bool ticket) { choices.push_back(ticket); }});
    EXPECT_THAT(Texts(), Contains("보유한 광고제거 티켓 : 3"));
    // Kept because Top() no longer gives this popup once it is closed.
    UIBase* popup = Top();
    AppManager::I().CloseUILast();
    popup->CloseUI();  // closed again by its path, it doesn't ask for a second advertisement
    // Exactly one answer, and it is false: no ticket is to be spent.
    EXPECT_THAT(choices, ElementsAre(false));
    EXPECT_EQ(Top(), nullptr);
}

TEST_F(RewardClaims, TheyFitInEveryLanguage) {
    for (auto& display : displays) {
        Start(display.width, display.height, display.locale);
        MailInfo& welcome = Receive(1, "모험을 환영합니다!");
        welcome.contents = "쿠뮬라들과 집사가 기다리고 있었어요. 첫 소환에 쓸 다이아몬드를 보내 드립니다.";
        // With the 300 diamonds from Receive that makes four rewards. The next two mails have none
        // and a claimed one, so rows of different shapes are measured.
        for (int i = 0; i < 3; ++i) welcome.rewardInfos.push_back(New(Some(gold, 50'000)));
        Receive(2, "길드 랭킹 보상").rewardInfos.clear();
        Receive(3, "출석 보상", true);
        AppManager::I().OpenUI(mailbox);
        Behold("mail-" + display.name);
        Top()->Host().GetBelow<ListView>()->RowOf(0)->Get<Button>()->Click();
        Behold("mail-detail-" + display.name);
        AppManager::I().CloseAllUI();

        IAdsManager::AskForTicket(eAdRewardType::roulette, {});
        Behold("ad-ticket-" + display.name);
        AppManager::I().CloseAllUI();

        AppManager::I().OpenUI("01_Contents/UI/Reward/RES/Bundle/TotalStageRewardPopup");
        Behold("totals-" + display.name);
        AppManager::I().CloseAllUI();

        // 100,000 seconds are 27 hours, 46 minutes and 40 seconds, the time that is expected
        // below.
        UserDataManager::I().idle_acc_second = 100'000;
        // The reference is to the player's own pointer, so filling it here fills what the popup
        // will show.
        auto& earned = UserDataManager::I().idleRewardResult = std::make_shared<RewardResult>();
        earned->addStackReward.resourceInfos = {New(ResourceInfo{gold, 912'400}), New(ResourceInfo{user_exp, 5400})};
        UILinks::ShowIdleReward();
        Behold("idle-" + display.name);
        EXPECT_THAT(Texts(), AllOf(Contains(EndsWith(" 27:46:40")), Contains("한 번 더 받기")));
        WatchAll(eAdRewardType::idle_reward);
        // Reaching the daily limit while the popup is open closes it. Opened again, it has no
        // second helping to offer.
        Steps(1);
        EXPECT_EQ(Top(), nullptr) << "the advertisement has paid";
        UILinks::ShowIdleReward();
        Steps(1);
        EXPECT_THAT(Texts(), Not(Contains("한 번 더 받기")));
        AppManager::I().CloseAllUI();
    }
}

}  // namespace
