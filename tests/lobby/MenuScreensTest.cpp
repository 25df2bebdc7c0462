/*
 * Tests the menu's screens by opening them, pressing their buttons by name and reading back the
 * texts, the player's data and the requests that reached the test server. Where a test needs a
 * certain player, it changes him on the server's side and then looks at what the screen makes of
 * it. Some replies are lost, delayed or altered on purpose, to see what a screen does when it
 * can't know the truth. The last two tests lead through the screens of a new and of a grown player
 * and check how they look.
 */
#include "engine/ui/InputField.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/net/MessageCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/CollectionCalls.h"
#include "game/records/calls/MessageCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/PipmarkManager.h"
#include "game/userdata/client/UserState.h"
#include "server/Mail.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::HasSubstr;

namespace {

const std::string notices = "Notice/RES/Bundle/InGameNoticePopup", attendance = "Attendance/RES/Bundle/AttendancePopup",
                  expedition = "Expedition/RES/Bundle/ExpeditionPopup", stickers = "Sticker/RES/Bundle/StickerPopup",
                  mailbox = "Mail/RES/Bundle/MailPopup", settings = "Setting/RES/Bundle/SettingPopup",
                  review = "MainUI/RES/Bundle/Prefab/ReviewPopup", profile = "MainUI/RES/Bundle/Prefab/UserInfoPopup";
constexpr const char *yes = "mBtn1", *no = "mBtn2";

class MenuScreens : public GrowthScreenFixture {
protected:
    // The object may already be inactive when it is returned, if the screen closed itself within
    // the pause; one test relies on that.
    Object& OpenScreen(const std::string& path) {
        Object& screen = Open("01_Contents/UI/" + path);
        Wait(0.3);
        return screen;
    }
    void PressAll(const std::vector<std::string>& names) {
        for (auto& name : names) Press(name);
    }
    // The tap only shows a note with this text.
    void ExpectRefusal(const std::string& name, const std::string& text) {
        // The wait at the end lets the note go away, so the next refusal isn't judged by this
        // one's text.
        Press(name);
        EXPECT_THAT(TextOf(), HasSubstr(text)) << name;
        Wait(1.5);
    }
    // Opens a screen, taps on, and checks the result in all languages and shapes.
    void Look(const std::string& name, const std::string& path, const std::vector<std::string>& taps = {},
              const std::string& popup = "") {
        LookAt(name, [&]() -> Object& {
            Object& screen = OpenScreen(path);
            PressAll(taps);
            return popup.empty() ? screen : *Shown(popup);
        });
    }
    bool IsLit(ePipmarkType badge) { return PipmarkManager::I().GetPipmarkState(badge); }
    bool HasOpened(const std::string& address) {
        return Exists(mLog.Lines(), [&](auto& line) { return line.text == "opening " + address; });
    }
    // An expedition that began so many seconds ago; one that has ended if that is negative.
    void SetExpedition(int area, std::vector<int> butlers, int64_t seconds) {
        // The sign only decides whether it still runs: 500 began 500 seconds ago and runs, -100
        // began 100 seconds ago and has ended, and 0 runs from this moment. A record that the area
        // had is replaced as a whole.
        Change([&](Caller& caller) {
            *HeldOrNew<ExpeditionInfo>(caller.user, area) = {.tid = area,
                                                             .ruzazInfos = butlers,
                                                             .start_date = caller.realm.Now() - std::abs(seconds),
                                                             .start = seconds >= 0};
        });
    }
    void ClearStage(int stage) {
        Change([&](Caller& caller) { caller.user.userStageInfo.clear_stage_id = stage; });
    }
};

}  // namespace

// ---- The mailbox ----

TEST_F(MenuScreens, TheMailboxIsCalledEmptyOnlyOnceThatIsKnown) {
    Network::SendOpenMail(0, true);
    Network::SendRemoveMail(0, true);
    Settle();
    for (auto [isLost, text] : {std::pair(false, "우편함이 비어 있습니다."), {true, "우편함을 불러오지 못했습니다."}}) {
        AppManager::I().CloseAllUI();
        Wait(0.3);
        // The server's reply waits on this until the test has looked at the screen, which fixes
        // the moment at which the client has asked but doesn't know yet.
        std::atomic<bool> isHeld = true;
        server.Spoil(GetMailInfoReq::path, [&, isLost](HttpServer::Reply& reply) {
            isHeld.wait(true);
            reply.hangUp = isLost;
        });
        AppManager::I().OpenUI("01_Contents/UI/" + mailbox);
        Steps(2);
        EXPECT_FALSE(Shown("obj_empty"));
        // The value must change before the waiting thread is woken, or it would go back to sleep.
        isHeld = false;
        isHeld.notify_all();
        Settle();
        // The spoiler refers to isHeld, which ends with this round, so it must be taken away here.
        server.Spoil(GetMailInfoReq::path, {});
        EXPECT_EQ(TextOf("obj_empty"), text);
    }
    Wait(0.3);
    Photograph("mailbox-lost");
}

TEST_F(MenuScreens, AMailThatExpiresLeavesTheOpenMailbox) {
    Change([](Caller& caller) { SendMail(caller, "soon", "", {}, 60); });
    OpenScreen(mailbox);
    EXPECT_THAT(TextOf("scrollView"), HasSubstr("soon"));
    auto soon = Find(UserDataManager::I().userMailInfos, [](auto& mail) { return mail->title == "soon"; });
    Press(fmt::format("mail_{}", soon->uniqueID));
    EXPECT_TRUE(Shown("MailDetailPopup"));
    // The clock jumps to the time of expiry instead of a minute being played, and the open details
    // must go along with the entry in the list.
    TimeManager::I().Correct(soon->expire_date);
    Wait(1.5);
    EXPECT_FALSE(Shown("MailDetailPopup"));
    EXPECT_THAT(TextOf("scrollView"), testing::Not(HasSubstr("soon")));
}

TEST_F(MenuScreens, AMailThatTheServerListsIsShownWhateverItsDate) {
    Change([](Caller& caller) { SendMail(caller, "undated", "", {}, 60); });
    server.Spoil(GetMailInfoReq::path, [](auto& reply) {
        auto listed = FromJson<GetMailInfoRes>(reply.body);
        // A date of 0 lies far in the past, yet the client must not sort the mail out by itself
        // when the server lists it.
        for (auto& mail : listed.mailInfos) mail->expire_date = 0;
        reply.body = ToJson(listed);
    });
    OpenScreen(mailbox);
    EXPECT_THAT(TextOf("scrollView"), HasSubstr("undated"));
}

// ---- Notices and attendance ----

TEST_F(MenuScreens, ANoticeIsReadOnceAndAPresentClaimedOnce) {
    PipmarkManager::I().AskForNotices();
    OpenScreen(notices);
    EXPECT_TRUE(IsLit(ePipmarkType::ingame_notice));
    PressAll({"notice_1", "btn_link", "btn_ok", "notice_1", "btn_ok"});
    EXPECT_TRUE(HasOpened("https://example.com/guide"));
    EXPECT_EQ(server.Count(InGameNoticeRewardReq::path), 1);
    EXPECT_TRUE(CanTouch("notice_1/obj_read"));

    BigInteger before = Have(eSubTypeResource::diamond);
    Press("tab_events");
    EXPECT_FALSE(Shown("notice_1"));
    Press("obj_reward");
    EXPECT_FALSE(Shown("btn_link") || Shown("btn_ok"));
    PressAll({"btn_reward", "obj_close"});
    EXPECT_GT(Have(eSubTypeResource::diamond), before);
    EXPECT_TRUE(Shown("btn_received") && !Shown("btn_reward"));
    EXPECT_FALSE(IsLit(ePipmarkType::ingame_notice_all));
}

TEST_F(MenuScreens, OpenNoticesFollowTheNewDay) {
    OpenScreen(notices);
    int asked = server.Count(InGameNoticeInfoReq::path);
    Pass(std::chrono::hours(13));
    EXPECT_EQ(server.Count(InGameNoticeInfoReq::path), asked + 1);
}

TEST_F(MenuScreens, AScreenWhoseRequestFailsCloses) {
    for (auto [path, call] :
         {std::pair(notices, InGameNoticeInfoReq::path), {attendance, GetAttendanceInfoReq::path}}) {
        // A lone brace isn't valid JSON, so the client can't read the reply. The screen must be
        // gone by the end of OpenScreen's pause.
        server.Spoil(call, [](HttpServer::Reply& reply) { reply.body = "{"; });
        EXPECT_FALSE(OpenScreen(path).IsActive()) << path;
    }
}

TEST_F(MenuScreens, OneDayIsClaimedOnEachBoardAndTheDailyOneOffersAnAdvertisement) {
    OpenScreen(attendance);
    EXPECT_TRUE(Shown("day_14") && !Shown("obj_date") && !Shown("tab_board_3"));
    BigInteger before = Have(eSubTypeResource::diamond);
    PressAll({"day_1/btn_claim", "obj_close"});
    EXPECT_EQ(Have(eSubTypeResource::diamond), before + 200);
    EXPECT_TRUE(CanTouch("day_1/btn_ad"));
    // Once day 1 is claimed nothing more can be claimed on this board today, and day 2 doesn't
    // offer the advertisement yet.
    EXPECT_FALSE(Shown("btn_claim") || CanTouch("day_2/btn_ad"));

    for (auto* board : {"tab_board_1", "tab_board_2"}) {
        // After the claim the same board has to stay chosen: these have seven days, so day_7
        // without day_8 tells them from the daily one.
        PressAll({board, "day_1/rewardSlot", "obj_close"});
        EXPECT_TRUE(Shown("day_7") && !Shown("day_8") && !Shown("btn_ad")) << "the claim keeps " << board;
    }
    EXPECT_THAT(TextOf("obj_date"), HasSubstr("남음"));
    EXPECT_FALSE(IsLit(ePipmarkType::attendance));
}

TEST_F(MenuScreens, ADayOfAttendanceShowsAllDigits) {
    // The table is replaced by a single reward with a long number, which the day's place must show
    // in full without running out of it.
    TableMgr::Put<tc_attendance_reward>(
        {{0, 1, 1, {int(eRewardMainType::resource)}, {int(eSubTypeResource::gold)}, {12'345'678}}});
    Object& screen = OpenScreen(attendance);
    EXPECT_THAT(TextOf("day_1"), HasSubstr("12,345,678"));
    EXPECT_THAT(Misfits(screen), testing::IsEmpty());
}

// ---- Review and nickname ----

TEST_F(MenuScreens, AnIdleRewardThatWasPaidTwiceIsOfferedNoMoreWhateverTheReply) {
    auto lose = [](HttpServer::Reply& reply) { reply.hangUp = true; };
    auto countNoAdvertisement = [](HttpServer::Reply& reply) {
        // Changed after the server has paid, so the client alone is misled: the reply no longer
        // tells that the advertisement was used.
        auto claimed = FromJson<IdleRewardRes>(reply.body);
        claimed.adInfo = nullptr;
        reply.body = ToJson(claimed);
    };
    for (auto& spoil : std::vector<std::function<void(HttpServer::Reply&)>>{countNoAdvertisement, lose}) {
        Change([](Caller& caller) {
            caller.user.userStageInfo.clear_stage_id = 1;
            // An hour since the last reward is what makes one due again in the second round.
            caller.user.userStageInfo.basic_stage_reward_last = caller.user.last_login_date = caller.realm.Now() - 3600;
        });
        UILinks::ShowIdleReward();
        server.Spoil(IdleRewardReq::path, spoil);
        BigInteger gold = Have(eSubTypeResource::gold);
        Press("obj_ad");
        Wait(2);
        Settle();
        // The gold arrives even when the reply was lost, so the client must have fetched it from
        // the server afterwards.
        EXPECT_GT(Have(eSubTypeResource::gold), gold);
        EXPECT_FALSE(Shown("IdleRewardPopup"));
        AppManager::I().CloseAllUI();
    }
}

TEST_F(MenuScreens, EveryWayOutOfTheReviewPromptTellsTheServerOnce) {
    int answers = 0;
    // The empty list stands for closing the prompt from outside, without pressing any of its
    // buttons.
    for (auto& taps :
         std::vector<std::vector<std::string>>{{"btn_review"}, {"btn_not_really", "btn_feedback"}, {"btn_close"}, {}}) {
        Object& prompt = OpenScreen(review);
        PressAll(taps);
        if (taps.empty()) AppManager::I().CloseUILast();
        Settle();
        EXPECT_FALSE(prompt.IsActive());
        EXPECT_EQ(server.Count(ReviewReq::path), ++answers);
    }
    EXPECT_TRUE(User().review);
    EXPECT_TRUE(HasOpened("mailto:support@example.com"));
}

TEST_F(MenuScreens, ANicknameIsCleanedAndCheckedBeforeItIsSent) {
    OpenScreen(profile);
    Press("btn_nick");
    EXPECT_THAT(TextOf("btn_change"), HasSubstr("무료"));
    auto type = [&](const char* name) { Shown("input_nick")->Get<InputField>()->SetText(name); };
    constexpr const char *unfit = "부적절한", *length = "두글자 이상";
    // Blanks and the zero-width space don't count, which leaves one letter of the first name and
    // makes it too short. The direction mark in the second is refused instead. Length is judged
    // before words: 운영자abcdef has 9 letters and gets the note on length, 운영자a has 4 and gets the
    // one on unfit names, as do a lone consonant and an emoji.
    for (auto [name, why] : {std::pair("a \u200B", length),
                             {"a\u200Fb", unfit},
                             {"운영자abcdef", length},
                             {"운영자a", unfit},
                             {"abㅋ", unfit},
                             {"ab🚀", unfit}}) {
        type(name);
        ExpectRefusal("btn_change", why);
    }
    EXPECT_EQ(server.Count(ChangeNickReq::path), 0);

    type("Mi na");
    Press("btn_change");
    EXPECT_EQ(std::string(User().nick), "Mina");
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 0);

    // One diamond short of the price of 500, so the press must change nothing and the input stays
    // open for another try.
    Set(eSubTypeResource::diamond, 499);
    OpenScreen(profile);
    Press("btn_nick");
    EXPECT_THAT(TextOf("btn_change"), HasSubstr("500"));
    type("Anna");
    Press("btn_change");
    EXPECT_EQ(std::string(User().nick), "Mina");
    EXPECT_TRUE(Shown("input_nick"));
}

TEST_F(MenuScreens, TheFreeNicknameIsUsedUpEvenIfItsReplyWasLost) {
    OpenScreen(profile);
    Press("btn_nick");
    Shown("input_nick")->Get<InputField>()->SetText("Mina");
    // The server has renamed the player, only its answer is lost. The price of 500 shows that the
    // client learned of it and offers no second free change.
    server.Spoil(ChangeNickReq::path, [](auto& reply) { reply.hangUp = true; });
    Press("btn_change");
    Wait(2);
    EXPECT_THAT(TextOf("btn_change"), HasSubstr("500"));
}

// ---- Expeditions ----

TEST_F(MenuScreens, PickedButlersOutliveARedrawAndSetOut) {
    ClearStage(60);
    // Butler 1 isn't given, since the player has it from the start; 3 stays missing for the
    // refusal.
    Give(eRewardMainType::ruzaz, 2);
    Give(eRewardMainType::ruzaz, 5);
    OpenScreen(expedition);
    ExpectRefusal("butler_3", "보유하지 않은");
    PressAll({"butler_1", "tab_area_3"});
    EXPECT_THAT(TextOf("tab_area_1"), HasSubstr("(0/1)")) << "another area empties the picks";
    Press("butler_5");
    // Area 3 takes two butlers: one is too few to set out, and a third is refused.
    ExpectRefusal("btn_start_short", "집사가 부족");
    Press("butler_2");
    ExpectRefusal("butler_1", "더 이상");
    // Redraws the screen; the bonus still at 20% shows that both picks are kept.
    UserState::Changed();
    EXPECT_EQ(TextOf("txt_bonus_rate"), "집사 보너스 : 20%");
    Press("btn_start");
    EXPECT_THAT(FindHeld<ExpeditionInfo>(User(), 3)->ruzazInfos, testing::ElementsAre(5, 2));
    EXPECT_EQ(TextOf("txt_expedition_time"), "0시간/8시간");
    // For a butler who is away the note names the butler; for a free one it names the area, since
    // area 3 is under way already.
    ExpectRefusal("butler_2", "이미 탐험중인 집사");
    ExpectRefusal("butler_1", "이미 탐험중인 지역");

    Press("tab_group_2");
    for (auto* locked : {"tab_area_5", "butler_1", "btn_start_short"}) {
        Press(locked);
        EXPECT_THAT(TextOf("GlobalFlowPopup"), HasSubstr("도달시")) << locked;
        Wait(1.5);
    }
    EXPECT_EQ(server.Count(StartExpeditionReq::path), 1);
}

TEST_F(MenuScreens, OnlyAnExpeditionThatHasEarnedNothingIsAskedAbout) {
    ClearStage(60);
    // After 500 seconds there is nothing to collect yet, so each button asks first, and a no sends
    // no request.
    SetExpedition(1, {1}, 500);
    OpenScreen(expedition);
    PressAll({"btn_reward", no, "btn_reward_all", no});
    EXPECT_EQ(server.Count(RewardExpeditionReq::path) + server.Count(RewardExpeditionAllReq::path), 0);
    PressAll({"btn_reward", yes});
    EXPECT_FALSE(Shown("btn_reward_all"));

    // The short one of area 1 has ended, and doesn't count.
    SetExpedition(2, {1}, 9 * 3600);
    Wait(1.5);
    Press("tab_area_2");
    EXPECT_EQ(TextOf("txt_expedition_time"), "<color=green>8시간/8시간[MAX]</color>");
    EXPECT_TRUE(Shown("obj_pipmark_reward"));
    Press("btn_reward_all");
    EXPECT_TRUE(CanTouch("btn_adReward"));
}

TEST_F(MenuScreens, StartingAllJudgesEachAreaAlone) {
    ClearStage(60);
    Give(eRewardMainType::ruzaz, 2);
    SetExpedition(1, {1}, 0);
    // Area 3 has ended but needs butler 1, who is away in area 1, so nothing can start again.
    SetExpedition(3, {1, 2}, -100);
    OpenScreen(expedition);
    ExpectRefusal("btn_restart_all", "할 수 있는 지역이 없");

    // The later one of area 3 can't go again, but this one can.
    SetExpedition(2, {2}, -5000);
    Press("btn_restart_all");
    EXPECT_TRUE(FindHeld<ExpeditionInfo>(User(), 2)->start);
    // Butlers 1 and 2 are both away now, so there is no one to send until 3 and 4 are given.
    ExpectRefusal("btn_auto_start", "집사가 부족");
    for (int butler : {3, 4}) Give(eRewardMainType::ruzaz, butler);
    Press("btn_auto_start");
    ExpectRefusal("btn_auto_start", "할 수 있는 지역이 없");
    EXPECT_EQ(server.Count(AutoStartExpeditionAllReq::path), 1);
    EXPECT_EQ(server.Count(StartExpeditionAllReq::path), 1);
}

// ---- Space police and stickers ----

TEST_F(MenuScreens, ASpacePoliceStatRisesToItsTopAndIsReset) {
    constexpr auto points = eSubTypeResource::space_police_point;
    // The first step's levels cost 10, 12, 14 and so on: 190 for ten.
    Set(points, 190);
    Set(eSubTypeResource::diamond, 500);
    OpenScreen("Growth/RES/Bundle/GrowthPopup");
    Press("tab_space_police");
    Press("police_2_0");
    EXPECT_FALSE(Shown("btn_levelup")) << "the step is locked";
    Wait(1.5);
    Press("police_1_1");
    // Holding the button raises just one level; nine more presses make ten, which use up the 190
    // points exactly.
    Hold("btn_levelup", 2);
    EXPECT_THAT(TextOf("police_1_1"), HasSubstr("Lv.1/10")) << "each level takes a press of its own";
    for (int level = 1; level < 10; ++level) Press("btn_levelup");
    EXPECT_FALSE(Shown("btn_levelup")) << "the last level closes the popup";
    EXPECT_EQ(Have(points), 0);

    Press("police_1_1");
    EXPECT_THAT(TextOf("btn_levelup"), HasSubstr("MAX"));
    PressAll({"btn_close", "police_1_0"});
    // The other stat is still at level 0, but the step counts the ten levels already bought: 10 +
    // 2 * 10 = 30.
    EXPECT_THAT(TextOf("btn_levelup"), HasSubstr("30")) << "the price follows the step's level";
    PressAll({"btn_close", "btn_effects"});
    EXPECT_THAT(TextOf("stats"), HasSubstr("+5"));
    AppManager::I().CloseUILast();
    Wait(0.4);
    PressAll({"btn_reset", yes});
    EXPECT_EQ(Have(points), 190);
    EXPECT_THAT(TextOf("police_1_1"), HasSubstr("Lv.0/10"));
}

TEST_F(MenuScreens, AStickerIsStuckOnceAndItsSpareCopiesAreExchanged) {
    // One copy goes into the book, and the five spare ones bring 100 points, 20 each, just the
    // price of one exchange.
    Give(eRewardMainType::sticker, 1, 6);
    OpenScreen(stickers);
    Press("btn_exchange");
    Press("btn_decompose");
    EXPECT_EQ(server.Count(DecompositionStickerReq::path), 0) << "the book still has a place for it";
    AppManager::I().CloseUILast();
    Wait(1.5);

    Press("tab_category_1");
    ExpectRefusal("place_1_2/slot", "보유하지 않은");
    PressAll({"place_1_1/btn_stick", yes});
    EXPECT_THAT(TextOf("tab_category_1"), HasSubstr("8%"));
    EXPECT_FALSE(Shown("btn_stick") || IsLit(ePipmarkType::sticker));
    Press("place_1_1/slot");
    EXPECT_FALSE(CanTouch(yes));
    AppManager::I().CloseUILast();
    Wait(0.4);

    Press("btn_exchange");
    EXPECT_FALSE(Shown("obj_none"));
    PressAll({"btn_decompose", "mBtn1"});
    EXPECT_TRUE(Shown("obj_none"));
    EXPECT_EQ(Have(eSubTypeResource::sticker_point), 100);
    PressAll({"btn_change", "obj_close"});
    EXPECT_THAT(TextOf("ChangeStickerPopup"), HasSubstr("<color=red>0</color> / 100"));
}

// ---- How they look ----

TEST_F(MenuScreens, TheScreensOfANewPlayerFit) {
    Look("notices", notices);
    Look("notice", notices, {"notice_1"}, "InGameNoticeDetailPopup");
    Look("notice-present", notices, {"tab_events", "obj_reward"}, "InGameNoticeDetailPopup");
    Look("attendance-month", attendance, {"tab_board_2"});
    Look("settings", settings);
    Look("language", settings, {"btn_language"}, "ChangeLanguage");
    Look("delete-account", settings, {"btn_delete_account"}, "DeleteAccountPopup");
    Look("review", review);
    Look("review-mail", review, {"btn_not_really"});
    Look("nickname", profile, {"btn_nick"}, "ChangeNickPopup");
    Look("expedition-empty", expedition);
    Look("stickers-empty", stickers);
    Look("sticker-exchange-empty", stickers, {"btn_exchange"}, "ChangeStickerPopup");
    // From here on the server lists no notices, so this must come after the pictures that need
    // some.
    server.Spoil(InGameNoticeInfoReq::path,
                 [](HttpServer::Reply& reply) { reply.body = R"({"result":0,"infos":[]})"; });
    Look("notices-empty", notices);
}

TEST_F(MenuScreens, TheScreensOfAGrownPlayerFit) {
    OwnEverything();
    ClearStage(150);
    SetExpedition(1, {1}, 9 * 3600);
    SetExpedition(2, {7}, 5400);
    Change([](Caller& caller) {
        FindHeld<UserAttendanceInfo>(caller.user, 0)->reward_step = 8;
        caller.SetResource(eSubTypeResource::space_police_point, 5000);
        // The step's level is the sum of its stats, so 30 has to go with three stats at level 10.
        HeldOrNew<SpacePoliceStepInfo>(caller.user, 1)->level = 30;
        for (int index : {0, 1, 2}) HeldOrNew<SpacePoliceStatInfo>(caller.user, 1, index)->level = 10;
        // The number of a sticker is also its count, from one copy of the first up to twenty of
        // the last, so the screens show small and large counts.
        for (int tid = 1; tid <= 20; ++tid) caller.Grant(RewardInfo{int(eRewardMainType::sticker), tid, tid});
        HeldOrNew<StickerCollectInfo>(caller.user, 1)->stickers = {1, 2, 3};
        HeldOrNew<StickerCollectInfo>(caller.user, 2)->stickers = {5};
    });
    const std::string growth = "Growth/RES/Bundle/GrowthPopup";
    Look("attendance", attendance);
    Look("expedition", expedition, {"tab_area_3", "butler_5", "butler_2"});
    Look("expedition-running", expedition, {"tab_area_2"});
    Look("space-police", growth, {"tab_space_police"});
    Look("space-police-level", growth, {"tab_space_police", "police_2_3"}, "SpacePoliceLevelUpPopup");
    Look("stickers", stickers);
    Look("sticker-collections", stickers, {"tab_category_1"});
    Look("sticker-exchange", stickers, {"btn_exchange"}, "ChangeStickerPopup");
    Look("sticker-effects", stickers, {"btn_effects"}, "StickerStatPopup");
}
