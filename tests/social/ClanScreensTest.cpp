/*
 * Plays the clan screens as the player "mina" against a server populated with neighbours' clans.
 * Tests tap elements by name, let the resulting calls finish, and then compare the screen, the
 * client's data and the number of calls sent. Much depends on who knows of a change: Join goes
 * through Change and reaches the client, whereas Secretly alters the server alone and the client
 * has to find out. Likewise Pass moves the server's clock and Wait the game's. The classes at the
 * end reuse the same helpers for pictures.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/net/ReplyLine.h"
#include "game/tables/ClanTables.h"
#include "game/tables/TextTables.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::HasSubstr;
using testing::Not;
using enum eClanMemberGrade;

namespace {

constexpr auto diamond = eSubTypeResource::diamond;
// The neighbours' clans: the first takes requests, the second anybody.
constexpr int64_t starlight = 1, wildfire = 2;

class ClanScreens : public GrowthScreenFixture {
protected:
    // The 5000 diamonds are the base for later sums: founding a clan costs 1000, so 4000 remain.
    void SetUp() override {
        GrowthScreenFixture::SetUp();
        server.With(GrowNeighbours);
        Set(diamond, 5000);
    }

    static UserDataManager& Data() { return UserDataManager::I(); }
    // Counts from the start of the test, so a later check includes earlier calls of the same name.
    int Sent(const std::string& call) { return server.Count("api/v1/Clan/" + call); }

    // Takes the way of the lobby's button and of the shortcuts.
    Object& OpenClan(eLimitContentsType place = eLimitContentsType::clan) {
        ContentsManager::MoveContents(place, 0);
        Rest();
        // A member gets his own clan's screen and anybody else the search. One of the two must be
        // showing, since the second is dereferenced unchecked.
        Object* screen = Shown("MyClanPopup");
        return screen ? *screen : *Shown("ClanPopup");
    }
    // Waits for chains of calls, and for screens to fade.
    void Rest() {
        // A reply can set off another call, and that one a third, so one Settle isn't enough. The
        // three waits add up to 0.45 seconds for fading.
        for (int link = 0; link < 3; ++link) {
            Settle();
            Wait(0.15);
        }
    }
    // Rests after the tap. Where a short notice has to be read, the tests use Press instead,
    // because the notice could be gone after the rest.
    void Do(const std::string& name) {
        Press(name);
        Rest();
    }
    void SayYes() { Do("mBtn1"); }
    void Type(const std::string& field, const std::string& text) { Shown(field)->Get<InputField>()->SetText(text); }
    // Moves the server's clock without running the game, so weeks can pass at once.
    void Pass(int seconds) {
        server.With([&](Realm& realm) { realm.operation.clockAhead += seconds; });
    }

    void Join(int64_t clan, eClanMemberGrade grade = member) {
        Change([&](Caller& caller) {
            Clans::Admit(caller.realm, caller.realm.Kept<Clan>().Get(clan), caller.user.uid, grade);
        });
    }
    // Founds a clan that takes requests, and opens it.
    void Found() {
        Network::SendClanCreate("Owls", "<b>Hoot</b>", eClanState::accept, 8, 103);
        Settle();
        OpenClan();
    }
    // The reply is filled in while Settle runs, so it can't be read before. The results are the
    // names of the rows on the screen, ready for Do and Shown.
    std::vector<std::string> Applicants() {
        auto asked = Network::SendGetClanJoinRequestMembers();
        Settle();
        std::vector<std::string> rows;
        for (auto& applicant : asked->clanMemberInfos) rows.push_back(fmt::format("member_{}", applicant->user_uid));
        return rows;
    }
    // Changes the player's place in the clans behind the client's back.
    void Secretly(const std::function<void(Realm&, int64_t uid)>& change) {
        server.With([&](Realm& realm) { change(realm, User().uid); });
    }
    // Overwrites the reply's body, so the client sees a failure that the server's own rules
    // wouldn't give.
    void Refuse(const std::string& call) {
        server.Spoil("api/v1/Clan/" + call,
                     [](auto& reply) { reply.body = ToJson(DefaultRes{eResult::invalid_clan}); });
    }
};

}  // namespace

// ---- Without a clan ----

TEST_F(ClanScreens, AnOpenClanIsFoundJoinedAndLeft) {
    OpenClan();
    EXPECT_THAT(TextOf("clans"), HasSubstr("TeaHouse"));
    // The clan is called Wildfire; the capitals show that the search ignores case and takes a part
    // of the name.
    Type("input_search", "WILD");
    Do("btn_search");
    EXPECT_THAT(TextOf("clans"), Not(HasSubstr("TeaHouse")));
    Do("clan_2");
    EXPECT_THAT(TextOf("header"), HasSubstr("Everybody is welcome"));
    EXPECT_FALSE(Shown("obj_contribution")) << "contributions are for members to see";
    Do("btn_join");
    EXPECT_EQ(Data().MyClanUid, wildfire);
    EXPECT_FALSE(Shown("ClanPopup") || Shown("ClanInfoPopup"));
    EXPECT_TRUE(Shown("obj_contribution"));
    EXPECT_FALSE(Shown("tab_requests"));

    // For an ordinary member the button offers leaving, but not the settings of the clan.
    Do("btn_clan_setting");
    EXPECT_FALSE(Shown("ClanSettingPopup"));
    Do("btn_leave");
    SayYes();
    EXPECT_EQ(Data().MyClanUid, 0);
    EXPECT_FALSE(Shown("MyClanPopup"));

    Pass(60);
    OpenClan();
    Do("btn_quick_join");
    EXPECT_TRUE(Shown("MyClanPopup"));
}

TEST_F(ClanScreens, ARequestCanBeWithdrawnOrIsAcceptedAfterAMinute) {
    OpenClan();
    // The count must read 1 of 5 on each use, which also shows that the earlier request is really
    // gone.
    auto apply = [&] {
        Do("clans/clan_1");
        Do("btn_join");
        EXPECT_EQ(TextOf("txt_requests"), "가입 신청 목록 1 / 5");
    };
    apply();
    Do("btn_cancel");
    EXPECT_TRUE(Shown("obj_no_request"));
    apply();
    // The clan has refused him meanwhile.
    server.With([](Realm& realm) {
        Caller caller(realm, *realm.FindAccount("mina"));
        caller.Own<Membership>().requests.clear();
    });
    // The client still shows the request that the server no longer has. Withdrawing it must count
    // as done instead of raising an error.
    Do("btn_cancel");
    EXPECT_FALSE(Shown("GlobalMsgPopup"));
    EXPECT_TRUE(Shown("obj_no_request"));
    apply();
    // The minute is split into 30 + 30 seconds: a refresh after the first half changes nothing.
    // After the second half, coming back to the tab is enough to learn of the acceptance.
    Pass(30);
    Do("btn_refresh");
    EXPECT_EQ(Data().MyClanUid, 0);
    Do("tab_ranking");
    Pass(30);
    Do("tab_join");
    EXPECT_EQ(Data().MyClanUid, starlight);
    EXPECT_TRUE(CanTouch("tab_members"));
    EXPECT_FALSE(Shown("ClanPopup"));
}

TEST_F(ClanScreens, ANeighbourWhomSomebodyPlaysAnswersRequestsHimself) {
    // The session marks the neighbour's account as played by somebody. After the same minute as in
    // the test before, the request is therefore still open.
    server.With([](Realm& realm) { realm.StartSession(*realm.FindAccount(NeighbourId(1))); });
    Network::SendClanRequestJoin(starlight);
    Settle();
    Pass(60);
    OpenClan();
    EXPECT_EQ(Data().MyClanUid, 0);
    EXPECT_TRUE(Shown("btn_cancel"));
}

TEST_F(ClanScreens, TheFoundingChecksWhatWasTypedBeforeItIsSent) {
    std::string badWord = TableMgr::GetAllList<tc_bad_word>().front()->BAD_WORD;
    OpenClan();
    Do("tab_create");
    // A name needs two to eight characters. "a " has one once the space is gone, and "NineChars"
    // has nine; both get the same message. The third name hides an invisible direction mark, and
    // the last case has a good name but a bad word in the notice.
    struct {
        std::string name, notice, refusal;
    } cases[] = {{"a ", "", "두글자 이상"},      {"NineChars", "", "두글자 이상"}, {"Ow\u200Fls", "", "부적절한 이름"},
                 {"Owl🦉", "", "부적절한 이름"}, {"Owls!", "", "부적절한 이름"},   {"Owls", badWord, "부적절한 단어"}};
    for (auto& [name, notice, refusal] : cases) {
        Type("input_clan_name", name);
        Type("input_clan_notice", notice);
        Press("btn_create");
        EXPECT_THAT(TextOf(), HasSubstr(refusal)) << name;
        // Lets the notice disappear. Several cases expect the same words, and an old notice would
        // satisfy the next check.
        Wait(2);
    }
    EXPECT_EQ(Sent("ClanCreate"), 0);

    // Ten characters as typed, but eight without the two spaces, and that is what counts. The clan
    // is stored under the name without spaces.
    Type("input_clan_name", "여덟 글자의 길드명");
    Type("input_clan_notice", "Hello");
    for (auto* choice : {"state_accept", "mark_3", "tab_frames", "mark_102", "btn_create"}) Do(choice);
    ASSERT_TRUE(Data().myClanInfo);
    auto& clan = *Data().myClanInfo;
    EXPECT_EQ(std::tie(clan.clan_name, clan.clan_state, clan.clan_icon, clan.clan_frame),
              std::tuple("여덟글자의길드명", eClanState::accept, 3, 102));
    EXPECT_EQ(Have(diamond), 4000);
    EXPECT_EQ(TextOf("joinCount"), "2");
}

TEST_F(ClanScreens, AClanWhoseFoundingGotNoReplyOpensOnceTheClientKnowsOfIt) {
    OpenClan();
    Do("tab_create");
    Type("input_clan_name", "Owls");
    // The connection breaks off instead of giving a reply. The client has to find out by itself
    // that the clan exists, and the 4000 diamonds show that it was paid for once.
    server.Spoil("api/v1/Clan/ClanCreate", [](auto& reply) { reply.hangUp = true; });
    Do("btn_create");
    Wait(2);
    Rest();
    EXPECT_FALSE(Shown("ClanPopup"));
    EXPECT_THAT(TextOf("MyClanPopup"), HasSubstr("Owls"));
    EXPECT_EQ(Have(diamond), 4000);
}

TEST_F(ClanScreens, ANewClanOpensEvenIfTheReplyDoesNotDescribeIt) {
    OpenClan();
    Do("tab_create");
    Type("input_clan_name", "Owls");
    // Reports success but says nothing about the clan, so the client must fetch the description
    // before it can open the screen.
    server.Spoil("api/v1/Clan/ClanCreate", [](auto& reply) { reply.body = R"({"result":0})"; });
    Do("btn_create");
    Rest();
    EXPECT_THAT(TextOf("MyClanPopup"), HasSubstr("Owls"));
}

// ---- Leading ----

TEST_F(ClanScreens, QuickAnswersToApplicantsEachCountOnce) {
    Found();
    auto rows = Applicants();
    // A newly founded clan that takes requests has two neighbours applying.
    ASSERT_EQ(rows.size(), 2u);
    Do("tab_requests");
    // The handlers are called with no frame in between, the first row's twice. Two calls may
    // result, and the master with two new members makes 3 of 15.
    for (auto& row : {rows[0], rows[0], rows[1]}) Shown(row)->Call("OnClickAccept");
    Rest();
    EXPECT_EQ(Sent("ClanRequestJoinResponse"), 2);
    EXPECT_TRUE(Shown("obj_no_request"));
    EXPECT_EQ(TextOf("txt_member"), "길드 인원 3/15");

    Do("tab_members");
    Do(rows[0]);
    Do("btn_kick");
    SayYes();
    EXPECT_FALSE(Shown(rows[0]));
    Do(rows[1]);
    Do("btn_change_grade_master");
    SayYes();
    // Handing over the clan brings up a second dialog with the same button. Afterwards the player
    // is no longer master, and the requests tab disappears.
    Do("mBtn1");
    EXPECT_THAT(TextOf(rows[1]), HasSubstr("길드장"));
    EXPECT_FALSE(Shown("tab_requests"));
}

TEST_F(ClanScreens, SettingsShowWhatTheServerConfirmed) {
    Found();
    Do("btn_clan_setting");
    // A master can dissolve the clan but not leave it.
    EXPECT_FALSE(Shown("btn_clan_leave"));
    Do("state_close");
    Do("mark_5");
    // Choosing the mark that is already set sends nothing, so the count stays at one.
    Do("mark_5");
    EXPECT_EQ(Sent("ClanMarkChange"), 1);
    EXPECT_EQ(Data().myClanInfo->clan_icon, 5);

    // The toggle has moved by the time the refusal arrives, so it must go back to the state
    // confirmed last, which is closed.
    Refuse("ClanStateChange");
    Do("state_open");
    // The refusal may have opened a message that covers the settings; it is put away if so.
    if (CanTouch("mBtn1")) Do("mBtn1");
    EXPECT_TRUE(Shown("state_close")->Get<Toggle>()->on);
    EXPECT_FALSE(Shown("state_open")->Get<Toggle>()->on);

    Do("btn_edit_notice");
    EXPECT_TRUE(Input::I().Focus()) << "the player can write at once";
    Type("inputField_notice", TableMgr::GetAllList<tc_bad_word>().front()->BAD_WORD);
    Do("btn_save_notice");
    // The bad word is caught in the client, before a call is made.
    EXPECT_EQ(Sent("ChangeClanNotice"), 0);
    Type("inputField_notice", "Raid tonight");
    Do("btn_save_notice");
    EXPECT_THAT(TextOf("header"), testing::AllOf(HasSubstr("Raid tonight"), HasSubstr("가입거부")));

    Do("btn_clan_dissolution");
    SayYes();
    EXPECT_EQ(Data().MyClanUid, 0);
    EXPECT_FALSE(Shown("ClanSettingPopup") || Shown("MyClanPopup"));
}

// ---- The lobby ----

TEST_F(ClanScreens, TheLobbyFollowsWhatOthersDidToThePlayer) {
    Join(wildfire);
    OpenClan();
    Do("tab_quests");
    // The client still takes the player for an ordinary member. Returning to the lobby tab has to
    // load his grade again.
    Secretly([](Realm& realm, int64_t uid) { realm.Owned<Membership>().Get(uid).grade = sub_master; });
    Do("tab_lobby");
    Do("btn_clan_setting");
    // The second in rank gets the settings, with leaving in them but not dissolving.
    EXPECT_TRUE(Shown("btn_clan_leave"));
    EXPECT_FALSE(Shown("btn_clan_dissolution"));
    AppManager::I().CloseUILast();
    Rest();

    Scope listener;
    int chatsLeft = 0;
    GlobalEvent::DisconnectClanChatEvent.Add(listener, [&] { ++chatsLeft; });
    Do("tab_quests");
    Secretly([](Realm& realm, int64_t uid) { Clans::Dismiss(realm, realm.Kept<Clan>().Get(wildfire), uid); });
    Do("tab_lobby");
    EXPECT_FALSE(Shown("MyClanPopup"));
    EXPECT_TRUE(CanTouch("btn_quick_join"));
    // The expulsion must end the clan's chat exactly once, though both the reply and the closing
    // screen could give cause for it.
    EXPECT_EQ(chatsLeft, 1);
}

TEST_F(ClanScreens, NoneOfThemOpensOverAnotherThatIsBeingRead) {
    auto read = [this] {
        AppManager::I().OpenUI("01_Contents/UI/Setting/RES/Bundle/SettingPopup");
        Rest();
    };
    OpenClan();
    read();
    // The clan search lies under the settings when the news arrives. It is out of date now, but
    // its successor must not push in front of what the player reads.
    Join(wildfire);
    Rest();
    EXPECT_FALSE(Shown("ClanPopup") || Shown("MyClanPopup")) << "a clan has accepted the player";

    AppManager::I().CloseAllUI();
    OpenClan();
    Secretly([](Realm& realm, int64_t uid) { Clans::Dismiss(realm, realm.Kept<Clan>().Get(wildfire), uid); });
    // Holds replies back, so that the settings open between the call and its answer. Two steps let
    // the call go out first.
    ReplyLine::delay = {300, 300};
    GlobalEvent::RefreshClanMembers();
    Steps(2);
    read();
    // The delay is static and would otherwise slow down the tests that follow.
    ReplyLine::delay = {};
    EXPECT_FALSE(Shown("ClanPopup") || Shown("MyClanPopup")) << "it has expelled him";
    EXPECT_TRUE(Shown("SettingPopup"));
}

TEST_F(ClanScreens, AClanThatCantBeLoadedClosesItsScreenAndTheCover) {
    Join(wildfire);
    Scope listener;
    std::vector<bool> covers;
    LoadingUIChecker::ActiveLoadingBlurUIEvent.Add(listener, [&](bool isOn) { covers.push_back(isOn); });
    Refuse("GetClanInfo");
    Network::OpenOwnClan();
    Rest();
    EXPECT_FALSE(Shown("MyClanPopup"));
    // Without this check the next one would have no element to look at if the cover had not been
    // switched at all.
    ASSERT_THAT(covers, testing::Contains(true));
    EXPECT_FALSE(covers.back());
}

TEST_F(ClanScreens, MembersShowWhenTheyLastMadeACall) {
    Join(wildfire);
    int64_t fellow = 0;
    // Times are rounded down: 90 minutes are one hour, and 3000 minutes, or 50 hours, are two
    // days. The 20 seconds added below keep each case clear of the full minute.
    for (auto [minutes, text] : {std::pair(4, "접속중"), {59, "59분 전"}, {90, "1시간 전"}, {3000, "2일 전"}}) {
        server.With([&, ago = minutes * 60](Realm& realm) {
            fellow = realm.Kept<Clan>().Look(wildfire)->info.member_uids.front();
            realm.accounts.Get(fellow).user->last_login_date = realm.Now() - ago - 20;
        });
        OpenClan();
        EXPECT_THAT(TextOf(fmt::format("member_{}", fellow)), HasSubstr(text));
    }

    Pass(3600);
    OpenClan();
    server.With([&](Realm& realm) {
        // The calls made by opening the screen count as activity, so the time must be near the
        // present and not an hour old.
        EXPECT_NEAR(Clans::MemberInfo(realm, User().uid)->last_login_date, realm.Now(), 60)
            << "he signed in an hour ago";
    });
}

TEST_F(ClanScreens, TheHeaderShowsTheExperienceWithinTheLevel) {
    Join(wildfire);
    // The header subtracts what the lower levels took: 6200 - 5000 = 1200 of the 15,000 for level
    // 2. At level 30 there is no next level, so the surplus isn't shown.
    for (auto [exp, level, text] :
         {std::tuple(4999, "Lv.1", "4,999/5,000"), {6200, "Lv.2", "1,200/15,000"}, {2'000'000'000, "Lv.30", "MAX"}}) {
        server.With([exp = exp](Realm& realm) { realm.Kept<Clan>().Get(wildfire).exp = exp; });
        OpenClan();
        EXPECT_EQ(TextOf("txt_level"), level);
        EXPECT_EQ(TextOf("txt_exp"), text);
    }
}

TEST_F(ClanScreens, BothWeeklyRankingsPayOnceAlsoFiveWeeksLater) {
    // The empty Change brings the client up to date after the clock has moved. With 0 weeks it
    // just closes the screens and does that.
    auto passWeeks = [&](int weeks) {
        AppManager::I().CloseAllUI();
        Pass(weeks * 7 * 24 * 3600);
        Change([](Caller&) {});
    };
    Join(starlight);
    for (int time = 1; time <= 2; ++time) {
        SCOPED_TRACE(time);
        // The player's week puts the clan first in both rankings, and him first within it.
        Change([](Caller& caller) { caller.Grant(RewardInfo{int(eRewardMainType::clan_point), 0, 100'000}); });
        // The raid has to be entered before its score can be handed in. The fight is skipped by
        // sending the result directly to the server.
        Network::SendEnterClanRaid();
        Settle();
        // A one with a hundred zeros is beyond the built-in integers, which is why the score
        // travels as text.
        LeaveClanRaidReq raid{.clan_uid = starlight, .score = "1" + std::string(100, '0')};
        raid.session_id = User().session_id;
        ASSERT_EQ(server.Ask<LeaveClanRaidRes>(raid).result, eResult::success);
        passWeeks(1);

        OpenClan();
        // The player keeps what the first round paid, so the gain is measured and not the total.
        BigInteger before = Have(diamond);
        Do("btn_weekly");
        EXPECT_EQ(Have(diamond) - before, 1000);
        OpenClan();
        // The second claim is refused by the client: the number of calls stays at one per round.
        Press("btn_weekly");
        EXPECT_THAT(TextOf(), HasSubstr("이미 주간 랭킹 보상을"));
        EXPECT_EQ(Sent("RewardClanRank"), time);

        passWeeks(0);
        Open("01_Contents/UI/Mail/RES/Bundle/MailPopup");
        EXPECT_THAT(TextOf("scrollView"), HasSubstr("길드 레이드 보상"));
        Do("btn_open_all");
        // The first place's, and those for one raid, which he hadn't claimed.
        EXPECT_EQ(Have(eSubTypeResource::clan_raid_point), time * (1000 + 100));
        EXPECT_EQ(Have(eSubTypeResource::clan_coin), time * (800 + 400));
        // The second round starts five weeks later, with the old standings still behind it. They
        // must neither block the new reward nor pay again.
        passWeeks(5);
    }
}

// ---- The other tabs ----

TEST_F(ClanScreens, TheDungeonPaysItsBestLevelOnceADay) {
    Join(wildfire);
    OpenClan(eLimitContentsType::clan_dungeon);
    EXPECT_EQ(Sent("GetClanInfo"), 0) << "the lobby was passed over";
    // Nothing is cleared yet, so there is no level to pay for, and going back from level 1 stays
    // there.
    Press("btn_daily");
    EXPECT_THAT(TextOf(), HasSubstr("먼저 한 단계를"));
    Press("btn_prev");
    EXPECT_EQ(TextOf("text_cur_stage"), "1단계");

    // With level 30 cleared the dungeon is finished. The player can look back at that level, but
    // entering tells him to wait for more.
    Change([](Caller& caller) { HeldOrNew<ContentInfo>(caller.user, eContentType::ClanDungeonStage)->level = 30; });
    OpenClan(eLimitContentsType::clan_dungeon);
    EXPECT_TRUE(Shown("obj_clear"));
    Press("btn_prev");
    EXPECT_EQ(TextOf("text_enter"), "30단계 입장");
    Press("btn_enter");
    EXPECT_THAT(TextOf(), HasSubstr("업데이트를 기다려"));
    Do("btn_daily");
    SayYes();
    EXPECT_EQ(Have(eSubTypeResource::clan_coin), 390);
    OpenClan(eLimitContentsType::clan_dungeon);
    Press("btn_daily");
    EXPECT_THAT(TextOf(), HasSubstr("일일 보상을 이미"));
}

TEST_F(ClanScreens, RaidRewardsAreClaimedInOrder) {
    Join(wildfire);
    // Two raids earn the first two rewards, but one at a time is ready: the second follows after
    // the first is claimed.
    Change([](Caller& caller) { caller.user.userClanRaidInfo.playCount = 2; });
    auto claimable = [&] {
        OpenClan(eLimitContentsType::clan_raid);
        std::vector<int> steps;
        for (int step : {1, 2, 3}) {
            if (!Hand::Shown(fmt::format("play_reward_{}/obj_ready", step)).empty()) steps.push_back(step);
        }
        return steps;
    };
    for (int step : {1, 2}) {
        EXPECT_EQ(claimable(), std::vector{step});
        Do(fmt::format("play_reward_{}/rewardSlot", step));
    }
    EXPECT_THAT(claimable(), testing::IsEmpty());
    // The first raid's reward is 100 points and the second's 150. Of three entries two are used,
    // so one remains.
    EXPECT_EQ(Have(eSubTypeResource::clan_raid_point), 250);
    EXPECT_EQ(TextOf("txt_remain_count"), "참여 가능 횟수 : 1");
}

TEST_F(ClanScreens, EachRankingShowsItsOwnBoardAndWeek) {
    Join(wildfire);
    Change([](Caller& caller) {
        int week = ThisWeek(caller.realm);
        // Four different numbers identify board and week in a row: 111 and 222 are contributions
        // of this and last week, 333 and 444 the raid scores.
        Clans::Own(caller).ShareOf(caller.user.uid, week) = {week, caller.user.uid, 111, 333};
        Clans::Own(caller).ShareOf(caller.user.uid, week - 1) = {week - 1, caller.user.uid, 222, 444};
    });
    OpenClan();
    Do("tab_ranking");
    EXPECT_THAT(TextOf("myRankingSlot"), HasSubstr("Wildfire"));
    EXPECT_FALSE(Shown("obj_week"));
    auto ownRowAfter = [&](const char* tab) {
        Do(tab);
        return TextOf("myRankingSlot");
    };
    // The space before the number makes sure that the whole value is compared and not its last
    // digits.
    EXPECT_THAT(ownRowAfter("tab_member_rank"), testing::EndsWith(" 111"));
    EXPECT_THAT(ownRowAfter("obj_prev"), testing::EndsWith(" 222"));
    std::string thisWeek = ownRowAfter("tab_raid_rank");
    EXPECT_EQ(TextOf("txt_week"), "이번주 순위");
    std::string lastWeek = ownRowAfter("obj_prev");

    // The raid tab has its own copy of the clans' board, which must show the same rows as the
    // ranking tab for both weeks.
    EXPECT_EQ(ownRowAfter("tab_raid"), thisWeek);
    EXPECT_EQ(ownRowAfter("tab_clans_last"), lastWeek);
    EXPECT_THAT(ownRowAfter("tab_members_now"), testing::EndsWith(" 333"));
    EXPECT_THAT(ownRowAfter("tab_members_last"), testing::EndsWith(" 444"));
}

// ---- Looks ----

class ClanLooks : public ClanScreens {
protected:
    // Opens the clan screen, taps these elements, and checks the screen of this name.
    void Look(const std::string& picture, std::vector<std::string> taps, const std::string& screen) {
        // The way is walked inside the function, so each time LookAt calls it, it starts again
        // from the clan screen.
        LookAt("clan-" + picture, [&]() -> Object& {
            OpenClan();
            for (auto& tap : taps) Do(tap);
            return *Shown(screen);
        });
    }
};

TEST_F(ClanLooks, WithoutAClan) {
    Look("create", {"tab_create", "tab_frames"}, "ClanPopup");
    Look("info", {"clan_2"}, "ClanInfoPopup");
    // The request comes after the first two pictures, so that the search is drawn with a request
    // pending.
    Network::SendClanRequestJoin(starlight);
    Settle();
    Look("search", {}, "ClanPopup");
}

TEST_F(ClanLooks, AsMaster) {
    Found();
    Look("applicants", {"tab_requests"}, "MyClanPopup");
    Look("settings", {"btn_clan_setting"}, "ClanSettingPopup");
    Look("rank-rewards", {"btn_reward_info"}, "ClanRankRewardPopup");
    Look("raid-rewards", {"tab_raid", "btn_rank_reward"}, "ClanRaidRewardPopup");
}

TEST_F(ClanLooks, AsMember) {
    Join(wildfire);
    // For a member this button opens a menu within the clan screen, so that is the screen to
    // check, unlike the master's settings above.
    Look("lobby", {"btn_clan_setting"}, "MyClanPopup");
    Look("dungeon", {"tab_dungeon"}, "MyClanPopup");
    Look("quests", {"tab_quests"}, "MyClanPopup");
    Look("ranking", {"tab_ranking", "tab_week_rank"}, "MyClanPopup");
    Look("raid-skills", {"tab_raid", "btn_skills"}, "SeasonRankSkillInfoPopup");
    Look("raid", {"tab_raid", "tab_members_now"}, "MyClanPopup");
}
