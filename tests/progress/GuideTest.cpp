// The main quest up to the end of the guide, without a client and without fights: the test does what each step asks for
// by the server's calls. So it finds steps that a player can't do with what he has.
#include <gtest/gtest.h>

#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/CollectionCalls.h"
#include "game/records/calls/GearCalls.h"
#include "game/records/calls/HeroCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/records/calls/SummonCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/GuideTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/StatTables.h"
#include "server/Caller.h"
#include "server/Growth.h"
#include "server/Quests.h"
#include "server/Tables.h"
#include "tests/support/GameServer.h"

using enum eQuestActionType;

namespace {

// Included: both Walk and the count of the gifts go through this step.
constexpr int lastGuidedStep = 245;
// The order matters. Act picks the hero by the distance of the action type from 조피수련레벨달성, so this
// list has to run in the same order as the four training types, and those have to follow one
// another in the enum.
constexpr ePlayerType heroes[] = {ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora, ePlayerType::quillo};

// The test plays through the server's own calls. Try sends a request, and User and Quest fetch a
// fresh copy of what the account holds, so every decision rests on the server's state and not on a
// count kept here. Change reaches into the account directly, for things that no request does, such
// as counting monsters or taking resources away.
struct GuideTest : testing::Test {
    void SetUp() override {
        LoadTables("build/content");
        server.With([](Realm& realm) {
            // Fight moves the server's clock on without logging in again, and hundreds of waves
            // would outlast an ordinary session.
            realm.operation.sessionSeconds = INT_MAX;
            realm.CreateAccount(id);
        });
        SignIn();
    }
    // TableMgr is reached statically and so outlives the fixture; without this the tables would
    // stay filled for the tests that follow.
    void TearDown() override { TableMgr::Clear(); }

    void SignIn() { mSession = server.Ask<LoginRes<UserInfo>>(LoginReq{client, id}).user->session_id; }
    // Moves the server's clock and waits for nothing, so days pass at once. The jumps add up.
    void Pass(std::chrono::seconds time) {
        server.With([=](Realm& realm) { realm.operation.clockAhead += time.count(); });
    }
    // The jump has to come before the login, so that the server sees the player arrive on the
    // later day.
    void StayAway(int days) {
        Pass(std::chrono::days(days));
        SignIn();
    }
    // Returns false if the server refuses the call.
    bool Try(auto request) {
        // The request is a copy, so the caller can send it again with other values. It gets the
        // session here, and the client's version if its type has such a field. That is why the
        // requests below name neither.
        request.session_id = mSession;
        if constexpr (requires { request.clientVer; }) request.clientVer = client;
        // Whatever the call's own reply type is, just the result is read from it. Nothing but
        // success counts; the caller learns that a call was refused, but not why.
        return server.Ask<DefaultRes>(request).result == eResult::success;
    }
    // The account is changed through a Caller, under the server's lock on its realm as far as With
    // gives one, and Settle closes the change after the given function has run.
    void Change(const std::function<void(Caller&)>& change) {
        server.With([&](Realm& realm) {
            Caller caller(realm, *realm.FindAccount(id));
            change(caller);
            caller.Settle();
        });
    }
    UserInfo User() {
        UserInfo user;
        server.WithAccount(id, [&](Account& account) { user = *account.user; });
        return user;
    }
    QuestInfo Quest() {
        QuestInfo quest;
        server.WithAccount(
            id, [&](Account& account) { quest = *FindHeld<QuestInfo>(*account.user, Const::MAIN_QUEST_GROUP_ID); });
        return quest;
    }

    // ---- What a player can do for a step ----

    // Tries the call on all things of a list, beginning with the one of the lowest level.
    template <class Record>
    bool RaiseLowest(const Records<Record>& list, int Record::*level, auto request) {
        // Sorts a copy by level and stops at the first call that the server accepts, so at most
        // one thing rises by one request. With levels 5, 2, 2 the first 2 is tried, then the other
        // one, then the 5; stable_sort keeps equal ones in the list's order. An empty list gives
        // false.
        auto sorted = std::vector(list.begin(), list.end());
        std::ranges::stable_sort(sorted, {}, [&](auto& thing) { return (*thing).*level; });
        return std::ranges::any_of(sorted, [&](auto& thing) { return Try(request(thing->tid)); });
    }
    bool RaiseGear(eEquipSlotType slot) {
        auto user = User();
        // User gave out a copy, so dropping the gear of other slots here takes nothing from the
        // player.
        std::erase_if(user.equipmentInfos, [&](auto& gear) { return Row<tc_equipment>(gear->tid).SLOT_TYPE != slot; });
        return RaiseLowest(user.equipmentInfos, &EquipmentInfo::enchant,
                           [](int tid) { return EnchantEquipmentReq{.tid = tid, .count = 1}; });
    }
    // All gear is offered, also what belongs to another slot or hero. The server's answer decides
    // what fits, so this can't drift away from its rules.
    bool Wear(eEquipSlotType slot, ePlayerType hero) {
        auto user = User();
        return Exists(user.equipmentInfos, [&](auto& gear) {
            return Try(EquipEquipmentReq{.tid = gear->tid, .slotType = slot, .playerType = hero});
        });
    }
    // The order in which the arrow leads to the buttons.
    bool Draw(eSummonType type) {
        auto buy = [&](int count, bool ticket, bool ad) {
            return Try(BuySummonReq{.type = type, .summonCount = count, .use_ticket = ticket, .use_ads = ad});
        };
        // Heroes and butlers are drawn one at a time unless an advertisement pays; the other kinds
        // come by tens first. The free draw of the tutorial exists for these two, which is why
        // `gift` is used just behind isSingle.
        bool isSingle = type == eSummonType::player || type == eSummonType::ruzaz;
        auto gift = type == eSummonType::player ? eTutorialType::summon_player : eTutorialType::summon_ruzaz;
        if (isSingle && Try(TutorialBuySummonReq{.type = gift})) return true;
        if (!isSingle && (buy(10, true, false) || buy(10, false, false) || buy(10, false, true))) return true;
        // What is left when ten can't be had. For weapons the whole order is: ten by ticket, ten
        // without one, ten by advertisement, then one by ticket, one without. For heroes it's the
        // tutorial's gift, one by ticket, one without, ten by advertisement.
        return buy(1, true, false) || buy(1, false, false) || buy(10, false, true);
    }
    // Plays the mode to which the arrow leads. The fight for its next level may be lost again and again, so the mode has to
    // be a race, or one that opens with this step.
    bool PlayMode(const tc_quest& step) {
        // Ties the name of a tab in the guide's path to its mode and to the row of tc_unlock that
        // opens it. A guide to another mode needs a row here, or PlayMode reports a failure.
        constexpr std::tuple<const char*, eContentType, eLimitContentsType> tabs[] = {
            {"tab_express", eContentType::ZazodaExpressStage, eLimitContentsType::contents_3},
            {"tab_zirev", eContentType::ZirevBigBossStage, eLimitContentsType::contents_4},
            {"tab_space_police", eContentType::SpacePoliceStage, eLimitContentsType::spacepolice},
            {"tab_puzzle", eContentType::PuzzleStage, eLimitContentsType::puzzle},
            {"tab_limit", eContentType::LimitDungeonZoffle, eLimitContentsType::limit_dungeon}};
        std::string path = tc_guide::PathOf(step.GUIDE);
        for (auto [tab, type, part] : tabs) {
            if (path.find(tab) == path.npos) continue;
            // The cheap ways come first: a sweep by ticket, then one by advertisement. Without
            // either, the mode has to be played.
            if (Try(SweepContentReq{.type = type, .count = 1})) return true;
            if (Try(SweepContentReq{.type = type, .count = 1, .use_ads = true})) return true;
            // A mode in which a score of 0 already reaches a level can't be lost, so it's a race.
            // It's then claimed with the score that its level 1 asks for.
            bool isRace = ModeLevel::ReachedBy(type, 0).has_value();
            if (isRace) return Try(RewardContentReq{.type = type, .value = ModeLevel::Find(type, 1)->score.ToString()});
            // A fight at level 1 is taken as won just where the mode opens with this very step,
            // since the player then can't be stuck at a higher level yet.
            EXPECT_EQ(Row<tc_unlock>(part).UNLOCK_VALUE, step.STEP);
            return Climb(type, 1);
        }
        ADD_FAILURE() << "step " << step.STEP << " leads into fights that a player may keep losing";
        return false;
    }
    // A level travels as text in the same field that takes the score of a race.
    bool Climb(eContentType type, int64_t level) {
        return Try(RewardContentReq{.type = type, .value = std::to_string(level)});
    }
    // Repeats the highest stage for its reward, or goes on to the next one. A wave takes a quarter of a minute.
    void Fight(bool goesOn) {
        auto progress = User().userStageInfo;
        // The condition adds 0 or 1. After clearing stage 7, fighting on repeats 7 and going on
        // enters 8. With nothing cleared yet both lead to stage 1, because there is no stage 0 to
        // repeat.
        int stage = progress.clear_stage_id + (goesOn || progress.clear_stage_id == 0);
        // Entering the stage in which the player already is would be a needless call. A refusal
        // isn't checked here; it would show in the reward below.
        if (stage != progress.cur_stage_id) Try(BasicStageEnterReq{.stage = stage});
        EXPECT_TRUE(Try(BasicStageRewardReq{.stage_tid = stage, .clear = true}));
        // No client is there to report the fallen monsters, so a wave's worth is counted by hand
        // for the quests that ask for them.
        Change([](Caller& caller) { caller.Count(몬스터처치하기, monstersOfAWave); });
        Pass(std::chrono::seconds(15));
        ClaimOtherQuests();
    }
    // Their rewards take the main quest's place in the lobby, so the arrow leads there too.
    void ClaimOtherQuests() { Try(QuestRewardAllReq{}); }

    // Does something for this step; false if the player lacks what it takes.
    bool Act(const tc_quest& step) {
        // Fetched before anything is done for the step. The lists in it show what the player held
        // at that moment, so Act has to be called again to see what a draw or a merge has brought.
        auto user = User();
        switch (step.ACTION_TYPE) {
            case 특정쿠무무기착용하기:
                return Wear(eEquipSlotType::weapon, ePlayerType(step.TARGET));
            case 특정쿠무애장품착용하기:
                return Wear(eEquipSlotType::cherish, ePlayerType(step.TARGET));
            case 캐릭터장착하기:
                return Try(EquipPlayerReq{
                    .playerEquipInfo = std::make_shared<PlayerEquipInfo>(PlayerEquipInfo{1001, 2000, 3000, 4000, 1})});
            case 집사장착하기:
                return Try(EquipPlayerReq{
                    .playerEquipInfo = std::make_shared<PlayerEquipInfo>(PlayerEquipInfo{1000, 2000, 3000, 4000, 2})});
            case 원석장착하기:
                return Exists(user.artifactInfos, [&](auto& artifact) {
                    // Opening may be refused, for instance when it has been done before, so its
                    // answer is left aside and the equipping alone decides.
                    Try(OpenArtifactReq{.artifact_uid = artifact->artifact_uid});
                    return Try(EquipArtifactReq{.artifact_uid = artifact->artifact_uid});
                });
            case 집사장신구착용하기:
                return Try(EquipRuzazEquipmentReq{.tid = 1001});
            case 조피수련레벨달성:
            case 도빅수련레벨달성:
            case 펠모라수련레벨달성:
            case 퀼리수련레벨달성:
                // The distance from the first training type is the index into `heroes`: 0 for
                // 조피수련레벨달성 gives zoffle, 3 gives quillo.
                return Try(EnchantPlayerStatReq{.player_type = heroes[int(step.ACTION_TYPE) - int(조피수련레벨달성)],
                                                .count = 1});
            case 계정레벨업하기:
                return Try(LevelUpUserReq{});
            case 계정레벨스탯레벨업하기:
                return Try(LevelUpUserStatReq{.tid = TableMgr::GetAllList<tc_stat_levelup>()[0]->TID, .count = 1});
            case 무기강화하기:
                return RaiseGear(eEquipSlotType::weapon);
            case 애장품강화하기:
                return RaiseGear(eEquipSlotType::cherish);
            case 캐릭터강화하기:
                return RaiseLowest(user.playerInfos, &PlayerInfo::lv,
                                   [](int tid) { return LevelUpPlayerReq{.tid = tid, .count = 1}; });
            case 집사레벨업하기:
                return RaiseLowest(user.ruzazInfos, &RuzazInfo::enchant,
                                   [](int tid) { return EnchantRuzazReq{.tid = tid, .count = 1}; });
            case 그루트강화하기:
                return RaiseLowest(user.zirevInfos, &ZirevInfo::enchant,
                                   [](int tid) { return EnchantZirevReq{.tid = tid, .count = 1}; });
            case 퍼즐조각강화하기:
                return RaiseLowest(user.puzzlePieceInfos, &PuzzlePieceInfo::enchant,
                                   [](int tid) { return EnchantPuzzlePieceReq{.tid = tid, .count = 1}; });
            case 피트니스플레이어레벨업하기:
                return std::ranges::any_of(heroes,
                                           [&](auto hero) { return Try(UserBreakLimitLevelUpReq{.type = hero}); });
            case 칭호재설정:
                return Try(RandomTitleStatReq{});
            case 무기합성하기:
            case 무기혹은애장품합성하기:
                // Goes through the heroes until one has weapons to merge. Weapons are used also
                // where the step would accept keepsakes.
                return std::ranges::any_of(heroes, [&](auto hero) {
                    return Try(CombineEquipmentAllReq{.slotType = eEquipSlotType::weapon, .playerType = hero});
                });
            case 특정타입소환하기:
                return Draw(eSummonType(step.TARGET));
            case 아무거나소환하기:
                // Any draw would do for the step, but the player follows the arrow, so the guide's
                // number chooses the kind. Guides without a case of their own lead to weapons.
                return Draw(step.GUIDE == 16   ? eSummonType::cherish
                            : step.GUIDE == 21 ? eSummonType::zirev
                            : step.GUIDE == 26 ? eSummonType::ruzaz_equipment
                                               : eSummonType::weapon);
            // The three towers are climbed straight to the floor that the step names, without the
            // floors below it. Whether the server takes that is its decision; a refusal sends the
            // player back to fighting.
            case 갑부은행특정층클리어하기:
                return Climb(eContentType::RazizBankStage, step.TARGET);
            case JJ제약특정층클리어하기:
                return Climb(eContentType::JJMedicineStage, step.TARGET);
            case 게임센터특정층클리어하기:
                return Climb(eContentType::GameCenterStage, step.TARGET);
            case 덕배익스프레스입장권소모하기:
            case 구루트전입장권소모하기:
            case 콘텐츠도전하기:
                return PlayMode(step);
            case 특정스테이지클리어하기:
                // Says true whether or not the stage was the one asked for. Walk looks at the
                // quest's own count and calls again until it's reached.
                Fight(true);
                return true;
            case 특정단계승급하기:
                return Try(ClearPromotionReq{.tier = int(step.TARGET)});
            // Takes every action type that has no case above and counts the whole goal at once, at
            // no cost. A new kind of step that uses something up needs its own case, or this test
            // would pass it without noticing that players lack the means.
            default:
                // Looks at screens and fallen monsters use nothing up.
                Change([&](Caller& caller) { caller.Count(step.ACTION_TYPE, step.GOAL, step.TARGET); });
                return true;
        }
    }

    // Walks to the end of the guide. `live` is what this player does each time before he claims a step. Returns the longest
    // time, in minutes, that he had to fight on until he could do a step.
    int Walk(const std::function<void(int step)>& live) {
        // The longest wait over the steps and not their sum: a player should nowhere be stuck for
        // long, however long the whole guide takes.
        int longest = 0;
        for (QuestInfo quest = Quest(); quest.step <= lastGuidedStep; quest = Quest()) {
            auto& step = Row<tc_quest>(quest.group_id, quest.step);
            // A wave is a quarter of a minute, so 4 * 60 = 240 waves make an hour of play a day.
            // Five such days are 1200 waves, or 300 minutes, and then the step counts as
            // impossible.
            constexpr int mostActs = 300, wavesOfADay = 4 * 60, mostDays = 5;
            int acts = 0, waves = 0;
            while (!step.IsComplete(Quest().currentValue)) {
                // While acting works, nothing is fought for. A refused act falls through to a
                // wave, whose rewards may pay for the next try. After 299 acts the loop just
                // fights, so a step whose acts succeed without moving its count still comes to an
                // end.
                if (++acts < mostActs && Act(step)) continue;
                Fight(false);
                // Once the day's hour is used up the player comes back on the next day, so
                // whatever a new day brings can help with the step.
                if (++waves % wavesOfADay == 0) StayAway(1);
                if (waves < wavesOfADay * mostDays) continue;
                ADD_FAILURE() << "step " << step.STEP << " can't be done";
                return longest;
            }
            // Whole minutes, rounded down: 23 waves are 5 minutes and still within a limit of 5,
            // while 24 are 6.
            longest = std::max(longest, waves / 4);
            // The habit strikes between doing the step and claiming it. What the claim brings is
            // therefore still there when the next step begins, also for a player who has just
            // thrown away all diamonds.
            live(step.STEP);
            if (!Try(QuestRewardReq{.quest_groupid = quest.group_id, .step = quest.step})) {
                ADD_FAILURE() << "step " << step.STEP << " can't be claimed";
                return longest;
            }
            ClaimOtherQuests();
        }
        return longest;
    }

    // ---- Habits ----

    bool IsOpen(eLimitContentsType part) { return tc_unlock::IsOpen(part, User()); }
    void Lose(eSubTypeResource resource) {
        Change([=](Caller& caller) { caller.SetResource(resource, 0); });
    }
    void WasteDiamonds() { Lose(eSubTypeResource::diamond); }
    // Writes the highest levels straight into the records, so it costs nothing. The limits are
    // those at the present break limit, and a later gift or break limit leaves room that the next
    // round fills.
    void RaiseAll() {
        Change([](Caller& caller) {
            auto& user = caller.user;
            for (auto& gear : user.equipmentInfos) gear->enchant = Row<tc_equipment>(gear->tid).Price().Top();
            for (auto& card : user.playerInfos) card->lv = Row<tc_player>(card->tid).Price(card->breaklimit).Top();
            for (auto& butler : user.ruzazInfos) butler->enchant = Row<tc_ruzaz>(butler->tid).Price().Top();
            for (auto& ornament : user.zirevInfos) ornament->enchant = Row<tc_zirev>(ornament->tid).MAX_LEVEL;
            for (auto& piece : user.puzzlePieceInfos)
                piece->enchant = Row<tc_puzzle_piece>(piece->tid).Price(piece->breaklimit).Top();
            auto& gym = user.userBreakLimitInfo;
            for (auto& hero : gym.player_infos)
                hero->lv = Row<tc_user_break_limit>(gym.user_break_limit, hero->type).MAX_LV;
        });
    }
    void PutAllIntoOne() {
        auto buyAll = [&](auto request) {
            // Spends as much as possible with few calls: a success tries the same count again, a
            // refusal halves it, and a refused 1 becomes 0 and ends the loop. If exactly 100
            // levels can be paid, 64 is taken, then refused; 32 makes 96; 16 and 8 are refused; 4
            // makes 100; then 4, 2 and 1 are refused.
            for (request.count = 64; request.count > 0;) request.count /= Try(request) ? 1 : 2;
        };
        if (IsOpen(eLimitContentsType::inventory)) buyAll(EnchantEquipmentReq{.tid = 1001});
        if (IsOpen(eLimitContentsType::player)) buyAll(LevelUpPlayerReq{.tid = 1000});
        if (IsOpen(eLimitContentsType::ruzaz)) buyAll(EnchantRuzazReq{.tid = 1});
        // This request has no count, so the levels are bought one by one until the server refuses.
        while (IsOpen(eLimitContentsType::fitness) && Try(UserBreakLimitLevelUpReq{.type = ePlayerType::zoffle})) {
        }
    }
    void DrawHeroes() {
        if (!IsOpen(eLimitContentsType::summon)) return;
        // Neither ticket nor advertisement is named, so each draw costs what a plain one costs,
        // and the loop ends when the player can't pay any more.
        while (Try(BuySummonReq{.type = eSummonType::player, .summonCount = 1})) {
        }
    }
    void UseTickets() {
        using enum eSubTypeResource;
        // Pairs each mode with the ticket that it uses up, for the modes from contents_1 to
        // limit_dungeon.
        constexpr std::pair<eLimitContentsType, eSubTypeResource> tickets[] = {
            {eLimitContentsType::contents_1, ticket_content_type1},
            {eLimitContentsType::contents_2, ticket_content_type2},
            {eLimitContentsType::contents_3, ticket_content_type3},
            {eLimitContentsType::contents_4, ticket_content_type4},
            {eLimitContentsType::spacepolice, ticket_content_type5},
            {eLimitContentsType::puzzle, ticket_content_type6},
            {eLimitContentsType::limit_dungeon, ticket_content_type7}};
        for (auto [mode, ticket] : tickets) {
            // Tickets of a mode that is still closed stay, since no player could have spent them
            // yet.
            if (IsOpen(mode)) Lose(ticket);
        }
    }

    static constexpr int monstersOfAWave = 8;
    static constexpr auto id = "mina";
    // Sent with the login and, by Try, with the requests that ask for a version.
    const ClientVersionInfo client{eAppBuildType::DEV_AOS, "1.0", "0"};
    GameServer server;
    std::string mSession;
};

struct Habit {
    const char* name;
    // A pointer to a method of the fixture, so that the list of habits can be written down before
    // any fixture exists. Null stands for a player who does nothing beyond the steps.
    void (GuideTest::*live)();
    int daysAway = 0;  // after every twelfth step
    int minutes = 5;   // the longest wait
};

// GoogleTest finds this by its name and argument and prints the habit's name with a failure, where
// it would otherwise print the bytes of the struct.
void PrintTo(const Habit& habit, std::ostream* out) {
    *out << habit.name;
}

struct HabitTest : GuideTest, testing::WithParamInterface<Habit> {};

TEST_P(HabitTest, GetsToTheEndOfTheGuide) {
    auto& habit = GetParam();
    int wait = Walk([&](int step) {
        // After steps 12, 24, 36 and so on. The absence comes before the habit, so what the new
        // day brings is spent at once as well.
        if (habit.daysAway > 0 && step % 12 == 0) StayAway(habit.daysAway);
        if (habit.live) (this->*habit.live)();
    });
    EXPECT_LE(wait, habit.minutes);
}

// The names become parts of the tests' names, so they have to differ from one another and may hold
// letters and digits but no spaces.
INSTANTIATE_TEST_SUITE_P(Each, HabitTest,
                         testing::Values(Habit{"FollowsTheArrow", nullptr},
                                         Habit{"RaisesAllToTheTop", &GuideTest::RaiseAll},
                                         Habit{"PutsAllIntoOne", &GuideTest::PutAllIntoOne},
                                         Habit{"UsesAllTickets", &GuideTest::UseTickets},
                                         Habit{"DrawsHeroesForAllDiamonds", &GuideTest::DrawHeroes},
                                         Habit{"ComesBackAfterADay", &GuideTest::PutAllIntoOne, 1},
                                         Habit{"ComesBackAfterAWeek", &GuideTest::PutAllIntoOne, 7},
                                         Habit{"ComesBackAfterAMonth", &GuideTest::PutAllIntoOne, 30},
                                         // He draws only what tickets and advertisements pay.
                                         Habit{"WastesAllDiamonds", &GuideTest::WasteDiamonds, 0, 60}),
                         [](auto& test) { return std::string(test.param.name); });

// Players of earlier versions got no ticket with the step before.
TEST_F(GuideTest, AnyModeCanBePlayedWithoutTicketsAndAdvertisements) {
    // Closes both sweeps that PlayMode tries first: there are no tickets left, and the
    // advertisements count as watched 99 times. What remains is to play the mode itself.
    Change([](Caller& caller) {
        caller.SetResource(eSubTypeResource::ticket_content_type3, 0);
        caller.SetResource(eSubTypeResource::ticket_content_type4, 0);
        for (auto ad : {eAdRewardType::sweep_zedazed, eAdRewardType::sweep_zirev})
            HeldOrNew<AdInfo>(caller.user, ad)->count = 99;
    });
    // The quest is set to each of these steps directly, without walking there. They have to be
    // steps whose act counts once, as the check for a currentValue of 1 shows.
    for (int number : {110, 113, 125, 162, 165, 202, 213, 229, 237, 238}) {
        Change([=](Caller& caller) {
            *FindHeld<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID) = {Const::MAIN_QUEST_GROUP_ID, number};
        });
        EXPECT_TRUE(Act(Row<tc_quest>(Const::MAIN_QUEST_GROUP_ID, number)));
        EXPECT_EQ(Quest().currentValue, 1) << "step " << number;
    }
}

// Whoever has raised all that he got is ahead of the steps that ask for more levels.
TEST_F(GuideTest, ItsGiftsHaveAsManyLevelsAsItsStepsAskFor) {
    // The keys of `given` choose what is compared: a step whose action type isn't among them is
    // passed over. So every type that is to be checked has to start here with its 0.
    std::map<eQuestActionType, int64_t> asked, given{{무기강화하기, 0},
                                                     {애장품강화하기, 0},
                                                     {캐릭터강화하기, 0},
                                                     {집사레벨업하기, 0},
                                                     {그루트강화하기, 0},
                                                     {퍼즐조각강화하기, 0},
                                                     {피트니스플레이어레벨업하기, 0}};
    std::set<std::pair<int, int>> owned;
    auto own = [&](eRewardMainType kind, int tid) {
        // A second copy of the same thing brings no further levels, so each pair of kind and tid
        // is counted once.
        if (!owned.emplace(int(kind), tid).second) return;
        if (kind == eRewardMainType::player) given[캐릭터강화하기] += Row<tc_player>(tid).Price(0).Top();
        if (kind == eRewardMainType::ruzaz) given[집사레벨업하기] += Row<tc_ruzaz>(tid).Price().Top();
        if (kind == eRewardMainType::zirev) given[그루트강화하기] += Row<tc_zirev>(tid).MAX_LEVEL;
        // The top is taken without any break limit, which is the least that a piece can be raised
        // to.
        if (kind == eRewardMainType::puzzle_piece) given[퍼즐조각강화하기] += Row<tc_puzzle_piece>(tid).Price(0).Top();
        if (kind != eRewardMainType::equipment) return;
        auto& gear = Row<tc_equipment>(tid);
        // Everything that isn't a weapon is booked as a keepsake.
        given[gear.SLOT_TYPE == eEquipSlotType::weapon ? 무기강화하기 : 애장품강화하기] += gear.Price().Top();
    };
    for (int tid : CardsOf(firstParty)) own(eRewardMainType::player, tid);
    own(eRewardMainType::ruzaz, firstParty.ruzaz);
    // No reward adds to these: they are the levels of all four heroes at break limit 0, there from
    // the beginning.
    for (auto hero : heroes) given[피트니스플레이어레벨업하기] += Row<tc_user_break_limit>(0, hero).MAX_LV;

    for (int number = 1; number <= lastGuidedStep; ++number) {
        auto& step = Row<tc_quest>(Const::MAIN_QUEST_GROUP_ID, number);
        if (given.contains(step.ACTION_TYPE)) {
            // The sum grows inside the check. If two steps ask for 5 and then 10 levels, the
            // second needs 15 among the gifts so far, since a player who raised everything early
            // has used up the first 5 too.
            EXPECT_LE(asked[step.ACTION_TYPE] += step.GOAL, given[step.ACTION_TYPE]) << "step " << number;
        }
        // A step's own rewards come after its check, because the player gets them when the step is
        // done and can't use them for it.
        for (auto& reward : step.Rewards()) own(eRewardMainType(reward.main_type), reward.sub_type);
    }
}

}  // namespace
