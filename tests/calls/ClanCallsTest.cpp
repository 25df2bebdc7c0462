/*
 * Plays the life of a clan through the client's calls against a server that the test can reach
 * into. Whoever is signed in is the state that everything depends on: Found() makes that player a
 * master, while Apply() signs in somebody else and leaves them signed in, so a test has to call
 * SignIn() before it acts as the founder again. The outcome is read from the replies, from what
 * UserDataManager keeps and, where needed, from the server's own realm. What the game would have
 * opened on the screen is collected in order in one list.
 */
#include "game/net/ClanCalls.h"

#include "game/core/app/GlobalEvent.h"
#include "game/net/NetLinks.h"
#include "game/net/QuestCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/tables/ClanTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Calls.h"
#include "server/social/Clans.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using eClanMemberGrade::master, eClanMemberGrade::sub_master, eClanMemberGrade::member;
using eClanRankType::clan_exp, eClanRankType::week_clan_exp, eClanRankType::clan_raid_prev;
using enum eSubTypeResource;
using testing::ElementsAre;

class ClanCallsTest : public SignedInFixture {
protected:
    void SetUp() override {
        SignedInFixture::SetUp();
        // These links would open windows or the chat. Here each leaves a word in shown, so that a
        // test can check what was opened and in which order. The subscriptions are tied to mScope.
        NetLinks::OpenMyClan.Add(mScope, [this](int tab) { shown.push_back("tab " + std::to_string(tab)); });
        NetLinks::OpenClanSearch.Add(mScope, [this] { shown.push_back("search"); });
        NetLinks::ShowClanInfo.Add(mScope, [this](auto& res) { shown.push_back(res.clan_info->clan_name); });
        NetLinks::ShowContentResult.Add(mScope, [this](auto&) { shown.push_back("result"); });
        GlobalEvent::ConnectClanChatEvent.Add(mScope, [this] { shown.push_back("chat"); });
        GlobalEvent::DisconnectClanChatEvent.Add(mScope, [this] { shown.push_back("no chat"); });
    }

    static UserDataManager& Data() { return UserDataManager::I(); }

    int64_t Found(const std::string& name, eClanState state = eClanState::open) {
        // Founding costs 1000 diamonds. The reply updates MyClanUid, so the uid below is that of
        // the new clan.
        EXPECT_TRUE(Do(SendClanCreate(name, "Hello", state, 1, 0)));
        return Data().MyClanUid;
    }
    // Signs in as somebody else, who asks to join. Tells the uid.
    int64_t Apply(const std::string& id, int64_t clan) {
        SignIn(id);
        // An open clan takes the player in at once; one with the state accept merely notes the
        // request until an officer answers it.
        EXPECT_TRUE(Do(SendClanRequestJoin(clan)));
        Settle();
        return User().uid;
    }
    void Raid(int score) {
        // The server refuses a score without an entry, so the two calls belong together and in
        // this order.
        ASSERT_TRUE(Do(SendEnterClanRaid()));
        ASSERT_TRUE(Do(SendLeaveClanRaid(Data().MyClanUid, score, 0)));
    }

    std::vector<std::string> shown;
    Scope mScope;
};

TEST_F(ClanCallsTest, AMemberWithADamagedAccountIsPassedOver) {
    // Declarations on one line are carried out from left to right, so clan is set by the time
    // Apply() uses it.
    int64_t clan = Found("Owls"), damaged = Apply("jun", clan);
    // The doubled brace is one brace for fmt, so the text stored is "[{", a list that breaks off.
    auto damage = fmt::format("UPDATE parts SET json = '[{{' WHERE uid = {} AND path = 'user.playerInfos'", damaged);
    SignIn("mina");
    server.With([&](Realm& realm) { realm.database.Execute(damage.c_str()); });
    // The damage is in the database alone. The restart makes the server read the accounts from
    // there again instead of using what it has in memory.
    server.Stop();
    server.Start();
    GetClanInfoReq request;
    request.session_id = User().session_id;
    request.target_clan_uid = clan;
    // The founder is still listed; the damaged member is left out and doesn't make the whole call
    // fail.
    EXPECT_EQ(server.Ask<GetClanInfoRes>(request).clanMemberInfos.size(), 1u);
}

TEST_F(ClanCallsTest, AClanIsFoundedChangedAndDissolved) {
    ASSERT_TRUE(Do(OpenOwnClan(5)));
    BigInteger before = Have(diamond);
    int64_t clan = Found("Owls");
    EXPECT_EQ(Have(diamond), before - 1000);
    // The same call opened the search while the player had no clan. Now it opens the clan on the
    // tab asked for.
    ASSERT_TRUE(Do(OpenOwnClan(5)));
    EXPECT_EQ(Data().myClanMemberInfo->member_grade, master);
    // "oWL" finds "Owls": part of the name is enough, and capitals don't matter.
    EXPECT_EQ(Do(SendClanList("oWL"))->clan_infos.at(0)->clan_level, 1);

    Give(diamond, 500);
    ASSERT_TRUE(Do(SendGetMyClanInfo()));
    EXPECT_TRUE(Do(SendClanStateChange(eClanState::close)));
    EXPECT_TRUE(Do(SendClanMarkChange(0, 3)));
    EXPECT_TRUE(Do(SendClanMarkChange(5, 102)));
    // Mark 102 was accepted together with 5 but isn't with 0, so the two numbers are checked as a
    // pair.
    EXPECT_EQ(Do(SendClanMarkChange(0, 102)).Result(), eResult::invalid_data);
    EXPECT_TRUE(Do(SendChangeClanNotice("Raid tonight")));
    // The client changes its own copy after each call. It has to match the server's, also after
    // the mark that was refused.
    EXPECT_EQ(ToJson(Data().myClanInfo), ToJson(Do(SendGetClanInfo(clan))->clan_info));
    EXPECT_TRUE(Do(SendChangeClanName("Larks")));
    EXPECT_TRUE(Do(SendClanList(""))->clan_infos.empty()) << "a closed clan is found only by its name";
    EXPECT_TRUE(Do(ShowClan(clan)));

    // A master can't just leave, even as the last member; the clan has to be dissolved.
    EXPECT_EQ(Do(SendClanLeave()).Result(), eResult::not_leave_clan_master);
    ASSERT_TRUE(Do(SendClanDissolution()));
    EXPECT_EQ(Data().MyClanUid, 0);
    EXPECT_EQ(Do(SendGetClanInfo(clan)).Result(), eResult::invalid_clan);
    // Opening without a clan gives "search", founding gives "chat" and "tab 0", opening again
    // gives "tab 5", ShowClan gives the new name and dissolving gives "no chat".
    EXPECT_THAT(shown, ElementsAre("search", "chat", "tab 0", "tab 5", "Larks", "no chat"));
    EXPECT_EQ(Differences(), "");
}

TEST_F(ClanCallsTest, AFoundingThatIsRefusedLeavesNothing) {
    Found("Owls");
    EXPECT_EQ(Do(SendClanCreate("Larks", "", eClanState::open, 1, 0)).Result(), eResult::already_join_clan);
    SignIn("jun");
    // One diamond short of the price. The other cases still get their own results, so the price is
    // checked after the name, the notice, the state and the icon.
    Change([](Caller& caller) { caller.SetResource(diamond, 999); });
    // Each case has one thing wrong: a name that is taken, nine characters, an invisible direction
    // mark, a notice of 201 characters, a state and an icon that aren't allowed. The last is in
    // order except for the diamonds.
    struct {
        std::string name, notice;
        int state, icon;
        eResult result;
    } cases[] = {{"Owls", "", 1, 1, eResult::exist_clan_name},
                 {"NineChars", "", 1, 1, eResult::clan_name_length_over},
                 {"Ow\u200Fls", "", 1, 1, eResult::cant_use_nick},
                 {"Larks", std::string(201, 'x'), 1, 1, eResult::clan_notice_length_over},
                 {"Larks", "", 0, 1, eResult::invalid_request},
                 {"Larks", "", 1, 77, eResult::invalid_data},
                 {"Larks", "", 1, 1, eResult::not_enough_diamond}};
    for (auto& [name, notice, state, icon, result] : cases) {
        EXPECT_EQ(Do(SendClanCreate(name, notice, eClanState(state), icon, 0)).Result(), result) << name;
    }
    EXPECT_FALSE(Do(SendGetMyClanInfo())->clan_info);
    // "Owls" is still the one clan, so none of the refused attempts left a clan behind.
    EXPECT_EQ(Do(SendClanList(""))->clan_infos.size(), 1u);
}

TEST_F(ClanCallsTest, RequestsWaitForAnOfficerAndForRoom) {
    // Room for two: the master and one more.
    TableMgr::Put<tc_clan_exp>({{.LEVEL = 1, .EXP = 100, .ACCUMULATED_EXP = 100, .MEMBER_COUNT = 2}});
    int64_t clan = Found("Owls", eClanState::accept);
    int64_t jun = Apply("jun", clan), ada = Apply("ada", clan), kim = Apply("kim", clan);
    // Apply() left kim signed in, so these calls are hers, down to the one that takes her request
    // back.
    EXPECT_EQ(Do(SendClanRequestJoin(clan)).Result(), eResult::already_join_request);
    // The recommended way in needs a clan that admits players at once, and the one clan here wants
    // to be asked.
    EXPECT_EQ(Do(SendRecommendClanJoin()).Result(), eResult::unabletojoin_clan);
    EXPECT_EQ(Do(SendGetClanRequestJoinList())->clan_infos.size(), 1u);
    EXPECT_EQ(Do(SendClanRequestJoinResponse(kim, true)).Result(), eResult::not_clan_member);
    ASSERT_TRUE(Do(SendClanRequestJoinCancel(clan)));

    SignIn("mina");
    // jun and ada are left, since kim has cancelled.
    EXPECT_EQ(Do(SendGetClanJoinRequestMembers())->clanMemberInfos.size(), 2u);
    EXPECT_EQ(Do(SendClanRequestJoinResponse(kim, true)).Result(), eResult::not_join_request_member);
    EXPECT_TRUE(Do(SendClanRequestJoinResponse(jun, true)));
    // jun has taken the last place. ada's request isn't lost by this: it still counts as one until
    // it is declined.
    EXPECT_EQ(Do(SendClanRequestJoinResponse(ada, true)).Result(), eResult::max_member);
    EXPECT_EQ(Do(SendGetClanInfo(clan))->joinRequestMemberCount, 1);
    EXPECT_TRUE(Do(SendClanRequestJoinResponse(ada, false)));
    EXPECT_EQ(Do(SendGetClanInfo(clan))->joinRequestMemberCount, 0);
    // jun is a member by now, and a clan with other members can't be dissolved.
    EXPECT_EQ(Do(SendClanDissolution()).Result(), eResult::member_still_exist);

    SignIn("jun");
    EXPECT_EQ(Data().MyClanUid, clan);
    ASSERT_TRUE(Do(SendClanLeave()));
    // Who has left must wait before asking the same clan again; a minute is enough.
    EXPECT_EQ(Do(SendClanRequestJoin(clan)).Result(), eResult::unabletojoin_clan);
    Pass(1min);
    EXPECT_TRUE(Do(SendClanRequestJoin(clan)));
}

TEST_F(ClanCallsTest, GradesDecideWhoMayDoWhat) {
    int64_t clan = Found("Owls"), mina = User().uid;
    int64_t jun = Apply("jun", clan), ada = Apply("ada", clan), kim = Apply("kim", clan);
    // kim, a plain member, makes these calls. They are all sent while the list is built, from left
    // to right; the loop just compares their results.
    for (SentCall call : std::initializer_list<SentCall>{
             Do(SendKickMember(ada)), Do(SendClanStateChange(eClanState::close)), Do(SendChangeClanNotice("Mine")),
             Do(SendClanMarkChange(0, 2)), Do(SendGetClanJoinRequestMembers())}) {
        EXPECT_EQ(call.Result(), eResult::lack_of_authority);
    }

    SignIn("mina");
    EXPECT_TRUE(Do(SendChangeMemberGrade(jun, sub_master)));
    EXPECT_TRUE(Do(SendChangeMemberGrade(ada, sub_master)));
    // A clan of this level has two sub-masters at most, and jun and ada are those.
    EXPECT_EQ(Do(SendChangeMemberGrade(kim, sub_master)).Result(), eResult::sub_master_is_max);
    EXPECT_EQ(Do(SendKickMember(mina)).Result(), eResult::invalid_clan_member);

    SignIn("jun");
    // A sub-master can't remove the master or another sub-master, nor hand out grades, rename the
    // clan or dissolve it. Removing a plain member is allowed, as the kick of kim below shows.
    for (SentCall call : std::initializer_list<SentCall>{Do(SendKickMember(ada)), Do(SendKickMember(mina)),
                                                         Do(SendChangeMemberGrade(kim, master)),
                                                         Do(SendChangeClanName("Mine")), Do(SendClanDissolution())}) {
        EXPECT_EQ(call.Result(), eResult::lack_of_authority);
    }
    EXPECT_TRUE(Do(SendKickMember(kim)));
    EXPECT_FALSE(Do(SendGetMyClanInfo(kim))->clan_info);
    // The answer about kim says that she has no clan. It must not overwrite the clan of the player
    // who asked.
    EXPECT_EQ(Data().MyClanUid, clan) << "another player's clan isn't kept";

    SignIn("mina");
    EXPECT_EQ(Do(SendChangeMemberGrade(kim, master)).Result(), eResult::invalid_clan_member);
    // Making somebody else the master turns the old one into a plain member in the same step, so
    // there is one master throughout and mina may leave afterwards.
    ASSERT_TRUE(Do(SendChangeMemberGrade(ada, master)));
    EXPECT_EQ(Data().myClanMemberInfo->member_grade, member);
    EXPECT_TRUE(Do(SendClanLeave()));
    EXPECT_EQ(Do(SendGetClanInfo(clan))->clanMemberInfos.at(0)->user_uid, ada);
}

TEST_F(ClanCallsTest, MembersCantDeleteTheirAccountsAndOneThatGoesAnywayHasAnHeir) {
    int64_t clan = Found("Owls"), jun = Apply("jun", clan);
    server.With([&](Realm& realm) {
        RegistDeleteAccountReq request;
        request.session_id = User().session_id;
        // Answered directly on the realm that With() provides, in the name of jun, who is signed
        // in after Apply().
        auto reply = FromJson<DefaultRes>(*Calls::Answer(realm, request.path, ToJson(request)));
        EXPECT_EQ(reply.result, eResult::delete_account_clan_joined);

        // The deletion is due right away, so FindAccount no longer finds the account although its
        // owner never left the clan.
        realm.FindAccount("mina")->deletion = std::make_shared<DeleteAccountInfo>(realm.Today(), realm.Today());
        EXPECT_FALSE(realm.FindAccount("mina"));
    });
    auto left = Do(SendGetClanInfo(clan));
    EXPECT_THAT(left->clan_info->member_uids, ElementsAre(jun));
    // jun was a plain member and has inherited the clan.
    EXPECT_EQ(left->clanMemberInfos.at(0)->member_grade, master);
}

TEST_F(ClanCallsTest, QuestsAndTheDungeonGrowTheClanWhoseRankPaysNextWeek) {
    constexpr int attendanceQuest = 201;
    EXPECT_EQ(Do(SendQuestReward(attendanceQuest, 1, false, false)).Result(), eResult::not_clan_member);
    EXPECT_EQ(Do(SendClearClanDungeon(1)).Result(), eResult::not_clan_member);
    int64_t clan = Found("Owls"), mina = User().uid;
    ASSERT_TRUE(Do(SendQuestReward(attendanceQuest, 1, false, false)));
    EXPECT_EQ(Do(SendRewardClanDungeon()).Result(), eResult::not_have_clandungeon_reward);
    // The second stage isn't open before the first is cleared.
    EXPECT_EQ(Do(SendClearClanDungeon(2)).Result(), eResult::not_clear_content);
    ASSERT_TRUE(Do(SendClearClanDungeon(1)));
    EXPECT_EQ(Do(SendRewardClanDungeon())->rewardResult->addStackReward.clanPointInfos.at(0)->count, 50);
    EXPECT_EQ(Do(SendRewardClanDungeon()).Result(), eResult::already_receive_clandungeon_reward);
    // What the quest and the dungeon have brought the clan together.
    EXPECT_EQ(Do(SendClanRankList(clan_exp, 0, 100, false))->myRankInfo->point, 70);
    // The reward belongs to the week before, when mina wasn't in the clan yet.
    EXPECT_EQ(Do(SendRewardClanRank(week_clan_exp, clan, mina)).Result(), eResult::clan_conents_not_allow_by_join_date);

    Pass(7 * 24h);
    // The last argument asks for the week before: it has the 70 points, and the new week begins at
    // 0.
    EXPECT_EQ(Do(SendMyClanRankList(clan, week_clan_exp, 0, 100, true))->myRankInfo->point, 70);
    EXPECT_EQ(Do(SendMyClanRankList(clan, week_clan_exp, 0, 100, false))->myRankInfo->point, 0);
    // The stage cleared last week pays again on a new day without another clear.
    EXPECT_TRUE(Do(SendRewardClanDungeon()));
    BigInteger before = Have(diamond);
    ASSERT_TRUE(Do(SendRewardClanRank(week_clan_exp, clan, mina)));
    EXPECT_EQ(Have(diamond), before + 1000);
    EXPECT_EQ(Do(SendRewardClanRank(week_clan_exp, clan, mina)).Result(), eResult::already_reward_clan_rank);
    EXPECT_EQ(Differences(), "");

    SignIn("jun");
    ASSERT_TRUE(Do(SendRecommendClanJoin()));
    // jun joined after the week that is being paid, so he gets nothing for it although the clan
    // has earned it.
    EXPECT_EQ(Do(SendRewardClanRank(week_clan_exp, clan, User().uid)).Result(),
              eResult::clan_conents_not_allow_by_join_date);
}

TEST_F(ClanCallsTest, RaidsAddUpForAWeekAndArePaidByMail) {
    int64_t clan = Found("Owls");
    EXPECT_EQ(Do(SendLeaveClanRaid(clan, 5, 0)).Result(), eResult::invalid_request) << "none was entered";
    EXPECT_EQ(Do(SendClanRaidPlayReward()).Result(), eResult::not_have_reward);
    Raid(100);
    Apply("jun", clan);
    // Three raids are allowed, so the fourth entry below is refused.
    for (int score : {30, 50, 40}) Raid(score);
    EXPECT_EQ(shown.back(), "result");
    EXPECT_EQ(User().userClanRaidInfo.best_score, 50);
    EXPECT_EQ(Do(SendEnterClanRaid()).Result(), eResult::max_play_clan_raid);
    ASSERT_TRUE(Do(SendClanRaidPlayReward()));
    EXPECT_EQ(Have(clan_raid_point), 100);
    // jun has 30 + 50 + 40 = 120 against mina's 100. His best single score is 50, so first place
    // shows that members are ranked by their sum.
    EXPECT_EQ(Do(SendClanMemberRankList(eRankDateType::current))->myRankInfo->rank, 1);

    int week = User().userClanRaidInfo.week;
    Pass(6 * 24h);
    // mina's 100 and jun's 120 make the clan's 220, now found under the previous week.
    EXPECT_EQ(Do(SendClanRankList(clan_raid_prev, 0, 100, false))->myRankInfo->point, 220);
    // The weeks are numbered from 1 to 4 and then start over: 1 becomes 2, and 4 becomes 1.
    EXPECT_EQ(User().userClanRaidInfo.week, week % 4 + 1);
    EXPECT_TRUE(User().userClanRaidInfo.weekly_clan_raid_reward_flag);
    EXPECT_EQ(Differences(), "");
    // Several calls have been made since the week turned, yet the reward was sent a single time.
    EXPECT_THAT(MailTitles(), testing::Contains("길드 레이드 보상").Times(1));
    // The new week lets a player in again who had used up his raids.
    Raid(1);
}
