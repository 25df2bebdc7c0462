/*
 * Drives the pages of the growth popup (training, account level and stats, promotion, titles,
 * fitness, limit stats) and checks prices, locks, messages and the number of requests sent. A test
 * sets resources and progress first, then opens a page by its tab, because opening closes whatever
 * was up and builds the popup from the current data. Amounts are mostly chosen to run out at a
 * known step, so that a wrong price or one request too many shows up. A derived fixture adds the
 * automatic roll of title options, which runs on over many frames and replies.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserState.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::HasSubstr;
using enum eSubTypeResource;
using ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora, ePlayerType::quillo;

namespace {

const std::string trainCall = "api/v1/User/EnchantPlayerStat", statCall = "api/v1/User/LevelUpUserStat",
                  rollCall = "api/v1/Item/RandomTitleStat", fitnessCall = "api/v1/User/UserBreakLimitLevelUp";

class GrowthScreen : public GrowthScreenFixture {
protected:
    // Closes everything first and gives that time to finish, so a test can call this again after
    // changing the account and gets a freshly opened popup. The tab is pressed like any other
    // button, so a locked one answers with its message and the page before it stays.
    Object& OpenAt(const std::string& tab) {
        AppManager::I().CloseAllUI();
        Wait(0.4);
        Object& screen = Open("01_Contents/UI/Growth/RES/Bundle/GrowthPopup");
        Press(tab);
        return screen;
    }
    // Looks at pictures at any depth below the named object, as the dot is known only by its
    // object's name.
    bool HasDot(const std::string& name) {
        auto pictures = Shown(name)->GetAllBelow<Image>();
        return std::ranges::any_of(pictures, [](Image* image) { return image->Host().name == "obj_pipmark"; });
    }
    // The back key means no.
    void Answer(bool yes) {
        // ASSERT leaves only this helper when there is no question to answer; the calling test
        // runs on.
        ASSERT_TRUE(CanTouch("mBtn1"));
        if (yes) return Press("mBtn1");
        Hand::Back();
        Wait(0.4);
        EXPECT_FALSE(Shown("mBtn1"));
    }

    // HeldOrNew, so that a hero who was never trained has a record to read too.
    int Trained(ePlayerType hero) { return HeldOrNew<PlayerEnchantInfo>(User(), hero)->lv; }
    int StatLevel(int tid) { return HeldOrNew<UserStatInfo>(User(), tid)->lv; }
    void SetStatLevel(int tid, int level) {
        Change([&](Caller& caller) { HeldOrNew<UserStatInfo>(caller.user, tid)->lv = level; });
    }
    // Gives the titles 1, 2, ... with these options in the active preset; 0 for one that wasn't rolled yet.
    void OwnTitles(const std::vector<int>& options) {
        Change([&](Caller& caller) {
            auto preset = HeldOrNew<TitlePreset>(caller.user, 0);
            preset->statInfos.clear();
            // Titles are numbered by position and all become owned, but an option of 0 stores no
            // stat. {501, 0} gives titles 1 and 2 and a single stat, 501 for title 1.
            for (int tid = 0; int option : options) {
                HeldOrNew<TitleInfo>(caller.user, ++tid);
                if (option != 0) preset->statInfos.push_back(std::make_shared<TitleStatInfo>(tid, option));
            }
        });
    }
    // Counts stored stats, not titles: a title without an option takes up no line. Throws if the
    // line doesn't exist.
    int Rolled(size_t line) { return FindHeld<TitlePreset>(User(), 0)->statInfos.at(line)->stat_tid; }
    void SetFitness(int step, int level) {
        Change([&](Caller& caller) {
            // The assignment replaces the whole record, which drops earlier hero levels; all four
            // heroes then get the same level.
            auto& fitness = caller.user.userBreakLimitInfo = {step};
            for (auto hero : {zoffle, dorvik, pelmora, quillo})
                fitness.player_infos.push_back(std::make_shared<UserBreakLimitPlayerLevelInfo>(hero, level));
        });
    }
};

}  // namespace

TEST_F(GrowthScreen, ANewPlayerFindsTrainingOpenAndTheRestLocked) {
    ReachMainQuest(1);
    OpenAt("tab_title");
    // The title tab is refused with the quest it needs, and the training page is there to be used
    // in its place.
    EXPECT_THAT(TextOf(), HasSubstr("메인퀘스트 82번"));
    EXPECT_TRUE(CanTouch("btn_train_zoffle"));
}

// ---- Training ----

TEST_F(GrowthScreen, TrainingBuysWholeBatchesAndWhatIsLeftBelowTheTop) {
    auto price = tc_stat_enchant::Price(dorvik);
    // Pays for exactly 30 levels. The first press takes one and leaves the means for 29.
    Set(gold, price.Cost(0, 30));
    OpenAt("tab_training");
    EXPECT_TRUE(HasDot("training_dorvik"));
    Press("btn_train_dorvik");
    EXPECT_THAT(TextOf("training_dorvik"), HasSubstr("Lv.1 "));

    // Batches of ten from here. The hold buys two of them, from 1 to 21, and the gold for the nine
    // levels left is not enough for a third.
    Press("count_1");
    Hold("btn_train_dorvik", 1);
    EXPECT_EQ(Trained(dorvik), 21) << "means for 29 levels buy 20";
    // One request for the single level and one for everything the hold bought.
    EXPECT_EQ(server.Count(trainCall), 2);
    // The dot follows the chosen batch: there is still gold for single levels, but not for ten.
    EXPECT_FALSE(HasDot("training_dorvik"));
    Press("btn_train_dorvik");
    EXPECT_THAT(TextOf(), HasSubstr("재화가 부족합니다."));
    EXPECT_EQ(server.Count(trainCall), 2);

    // Three levels below the top with the gold for just those three. One press has to take them
    // all, so a batch larger than what is left is cut down instead of refused.
    Change([&](Caller& caller) { HeldOrNew<PlayerEnchantInfo>(caller.user, dorvik)->lv = price.Top() - 3; });
    Set(gold, price.Cost(price.Top() - 3, 3));
    OpenAt("tab_training");
    Press("btn_train_dorvik");
    EXPECT_EQ(Trained(dorvik), price.Top());
    EXPECT_THAT(TextOf("btn_train_dorvik"), HasSubstr("MAX"));
}

TEST_F(GrowthScreen, HeroesTrainedOneRightAfterTheOtherAllRise) {
    Set(gold, 100'000);
    OpenAt("tab_training");
    // Called without a Settle between, so the second and third purchase start while the first is
    // unanswered. A late answer must not undo the others or make them be dropped.
    for (auto* button : {"btn_train_zoffle", "btn_train_dorvik", "btn_train_pelmora"}) Shown(button)->Call("BuyOnce");
    Settle();
    for (auto hero : {zoffle, dorvik, pelmora}) EXPECT_EQ(Trained(hero), 1) << NameOf(hero);
}

TEST_F(GrowthScreen, AHeldButtonStepsTwentyTimesASecond) {
    // Gold for 200 levels, far more than the 80 or so expected, so that time alone limits the
    // hold.
    Set(gold, tc_stat_enchant::Price(dorvik).Cost(0, 200));
    OpenAt("tab_training");
    Scope hand;
    // A quarter of a second passes before the steps begin, then four seconds at twenty a second
    // make 80. The hold runs as a task beside the frames stepped by hand below. Its lambda
    // captures nothing, as the lambda object is gone once this statement ends.
    hand.Run([]() -> Task<> { co_await Hand::Hold("btn_train_dorvik", 0.25f + 4); }());
    // No display's frames last exactly a sixtieth of a second: three of these end just before a step is due.
    for (int frame = 0; frame < 5 * 61; ++frame) mEngine->Step(1 / 61.);
    Settle();
    // One step either way is allowed for the frames at the edges of the hold. Losing the remainder
    // of every step to the next frame would fall short by far more.
    EXPECT_NEAR(Trained(dorvik), 80, 1);
}

// ---- The account's level ----

TEST_F(GrowthScreen, ExperienceIsTakenLevelByLevel) {
    // Levels 2, 3 and 4 take 100, 420 and 1010.
    Set(user_exp, 100 + 420 + 505);
    OpenAt("tab_level");
    // 1025 points at level 1 cover levels 2 and 3 and half of level 4: 100% + 100% + 505 of 1010.
    // Each level taken removes 100%. The third press finds only 50%, so it gets the message and
    // sends nothing, which leaves two requests.
    for (auto label : {"250%", "150%", "50%"}) {
        EXPECT_EQ(TextOf("txt_exp"), label);
        Press("btn_levelup");
    }
    EXPECT_THAT(TextOf(), HasSubstr("경험치가 부족합니다."));
    EXPECT_EQ(server.Count("api/v1/User/LevelUpUser"), 2);
    Wait(2);
    EXPECT_EQ(TextOf("txt_user_lv"), "Lv.3");
    EXPECT_EQ(Have(stat_point), 2);

    // The total needed for level 8, so the hold starting at level 3 has to end right there.
    Set(user_exp, TableMgr::Get<tc_account_exp>(8)->ACCUMULATED_EXP);
    Hold("btn_levelup", 2);
    EXPECT_EQ(User().user_lv, 8) << "a hold goes on as far as the experience reaches";

    auto top = TableMgr::GetAllList<tc_account_exp>().back();
    Change([&](Caller& caller) { caller.user.user_lv = top->LEVEL; });
    // Experience beyond the last level has nothing left to buy, so the label must say MAX and not
    // a percentage.
    Set(user_exp, top->ACCUMULATED_EXP * 2);
    OpenAt("tab_level");
    EXPECT_EQ(TextOf("txt_exp"), "MAX");
}

TEST_F(GrowthScreen, StatsThatCanBeRaisedStandFirst) {
    // These are at their top of 50, so they sink below the ones that can still rise, and stat_3 is
    // out of sight when the page opens.
    for (int tid : {3, 4, 5, 6}) SetStatLevel(tid, 50);
    Set(stat_point, 60);
    OpenAt("tab_level");
    EXPECT_FALSE(CanTouch("btn_stat_7"));
    EXPECT_THAT(TextOf("stat_7"), HasSubstr("레벨 30 달성 필요"));
    EXPECT_FALSE(Shown("stat_3"));

    Press("count_2");
    // The large batch takes 50 of the 60 points at once. That fills stat 1, which drops out of
    // sight, and also fulfils the condition that kept stat 7 locked.
    Press("btn_stat_1");
    EXPECT_EQ(StatLevel(1), 50);
    EXPECT_FALSE(Shown("stat_1"));
    // The 10 points left don't pay for another large batch. In single steps the hold then uses
    // them up, again as one request, so two in all.
    Press("btn_stat_7");
    EXPECT_THAT(TextOf(), HasSubstr("스탯포인트가 부족합니다."));
    Press("count_0");
    Hold("btn_stat_7", 1.5f);
    EXPECT_EQ(StatLevel(7), 10);
    EXPECT_EQ(server.Count(statCall), 2);
}

TEST_F(GrowthScreen, TheGuidedPointGoesToAttack) {
    // At this quest the guide asks for attack. The press on stat 2 must be refused without using
    // the one point, or stat 1 could not be raised afterwards.
    ReachMainQuest(7);
    Set(stat_point, 1);
    OpenAt("tab_level");
    Press("btn_stat_2");
    EXPECT_THAT(TextOf(), HasSubstr("공격력을 올려야합니땅!"));
    Press("btn_stat_1");
    EXPECT_EQ(StatLevel(1), 1);
}

TEST_F(GrowthScreen, AResetAsksFirstAndGivesThePointsBack) {
    // The price of one reset. The declined question must not spend it, or the accepted one that
    // follows couldn't be paid.
    Set(diamond, 300);
    OpenAt("tab_level");
    Press("btn_reset");
    EXPECT_THAT(TextOf(), HasSubstr("사용한 스탯 포인트가 없습니다."));

    SetStatLevel(2, 7);
    OpenAt("tab_level");
    for (bool yes : {false, true}) {
        Press("btn_reset");
        EXPECT_THAT(TextOf(), HasSubstr("300개가 소모됩니다."));
        Answer(yes);
        // Every level of the stat returns one point: 7 levels give 7, and nothing comes back after
        // a no.
        EXPECT_EQ(Have(stat_point), yes ? 7 : 0);
    }
    EXPECT_THAT(TextOf("stat_2"), HasSubstr("Lv.0 "));
}

// ---- Promotion ----

TEST_F(GrowthScreen, OnlyTheNextPromotionIsFoughtAndOnlyOnceItsStageIsCleared) {
    std::vector<int> fought;
    // Declared after the vector its handler writes to, so it is destroyed before that vector.
    Scope listening;
    GlobalEvent::ChangeContent.Add(listening, [&](eContentType type, int tier, bool, bool) {
        if (type == eContentType::PromotionBigBossStage) fought.push_back(tier);
    });
    Change([](Caller& caller) { caller.user.user_tier = 5; });
    Object& screen = OpenAt("tab_promotion");
    EXPECT_THAT(TextOf("promotion_6"), HasSubstr("스테이지 클리어 시 도전 가능"));
    Press("btn_promotion_5");
    EXPECT_THAT(TextOf(), HasSubstr("이미 완료한 승급전입니다."));

    // The stage that promotion 7 asks for, which opens 6 too. 7 stays shut all the same, because 6
    // has not been won. The edit is made directly in the user data, so the screen has to be told
    // and given two frames.
    User().userStageInfo.clear_stage_id = TableMgr::Get<tc_promotion>(7)->UNLOCK;
    UserState::MarkChanged();
    Steps(2);
    EXPECT_THAT(TextOf("promotion_7"), HasSubstr("이전 단계의 승급전"));
    EXPECT_FALSE(CanTouch("btn_promotion_7"));
    Press("btn_promotion_6");
    EXPECT_EQ(fought, std::vector{6});
    EXPECT_FALSE(screen.IsActive());
}

// ---- Titles ----

TEST_F(GrowthScreen, ALockedTitleKeepsItsStatAndRaisesThePrice) {
    OwnTitles({501, 0});
    Set(title_stone, 100);
    OpenAt("tab_title");
    EXPECT_THAT(TextOf("title_2"), HasSubstr("옵션 변경 필요"));
    EXPECT_THAT(TextOf("title_3"), HasSubstr("도달시"));
    // Title 1 has an option of tier 5, too good to lose unasked, so the roll stops for a question
    // and a no sends nothing.
    Press("btn_roll");
    EXPECT_THAT(TextOf(), HasSubstr("5티어 이상의 옵션"));
    Answer(false);
    EXPECT_EQ(server.Count(rollCall), 0);

    // With its good option locked there is nothing to warn about, but the roll now costs 20: 100
    // stones become 80 and 501 stays.
    Press("title_1/btn_lock");
    EXPECT_EQ(TextOf("btn_roll"), "옵션 변경 20");
    Press("btn_roll");
    EXPECT_EQ(Rolled(0), 501);
    EXPECT_EQ(Have(title_stone), 80);

    // With both titles locked there is nothing to roll, so the press gives a message and the count
    // remains 1.
    Press("title_2/btn_lock");
    Press("btn_roll");
    EXPECT_THAT(TextOf(), HasSubstr("훈장이 모두 잠겨있어"));
    Press("preset_1");
    // Options belong to a preset: the title is still owned in this one but has no option yet.
    EXPECT_THAT(TextOf("title_1"), HasSubstr("옵션 변경 필요"));
    EXPECT_EQ(server.Count(rollCall), 1);
}

TEST_F(GrowthScreen, TitlesLockedOneRightAfterTheOtherAllKeepTheirStats) {
    OwnTitles({101, 102, 103});
    OpenAt("tab_title");
    // The handler takes the title from its argument, so one cell can serve for all three. The
    // calls don't wait for each other's answers, and each lock must still be there at the end.
    for (auto* title : {"1", "2", "3"}) Shown("title_1")->CallAbove("OnClickStatLock", title);
    Settle();
    for (int title : {1, 2, 3}) EXPECT_THAT(TextOf(fmt::format("title_{}", title)), HasSubstr("잠금 중"));
}

class AutomaticRoll : public GrowthScreen {
protected:
    // Starts the roll with one title and attack as the goal. Five presses take the wished tier to
    // one end of the range: the low end when a hit is wanted, the high end when the roll should go
    // on until something else ends it.
    void Begin(int stones, bool wantsAttack) {
        OwnTitles({102});
        Set(title_stone, stones);
        OpenAt("tab_title");
        Press("btn_auto_setting");
        // The lowest tier comes soon, the highest hardly ever.
        for (int i = 0; i < 5; ++i) Press(wantsAttack ? "btn_prev" : "btn_next");
        auto goal = fmt::format("target_{}", int(eUserStatType::attack_h));
        // A press flips the toggle, so a goal that is already on must be left alone.
        if (!Shown(goal)->Get<Toggle>()->on) Press(goal);
        Press("btn_auto_roll");
        Answer(true);
    }
    // Frames and Settle take turns, so replies come in and the next roll can start. The bound of
    // 1000 rounds turns a roll that doesn't end into a failed test instead of a hang.
    bool Stops() {
        for (int i = 0; i < 1000 && Shown("btn_stop"); ++i) {
            Steps(12);
            Settle();
        }
        return !Shown("btn_stop");
    }
};

TEST_F(AutomaticRoll, StopsAtAHitAndNeverRollsItAway) {
    Begin(10'000, true);
    ASSERT_TRUE(Stops());
    EXPECT_THAT(TextOf(), HasSubstr("설정한 스탯 옵션을 획득하였습니다."));
    // The attack option of each tier. With the lowest tier wished for, any of them is a hit.
    EXPECT_THAT(Rolled(0), testing::AnyOf(101, 201, 301, 401, 501, 601, 701));
    int rolls = server.Count(rollCall);

    AppManager::I().CloseGlobalMsg();
    Wait(0.4);
    // Started again on an option that already fulfils the goal: it has to stop before the first
    // roll, so the count may not move.
    Press("btn_auto_roll");
    Answer(true);
    ASSERT_TRUE(Stops());
    EXPECT_EQ(server.Count(rollCall), rolls);
}

TEST_F(AutomaticRoll, NeedsAGoal) {
    OwnTitles({102});
    Set(title_stone, 10'000);
    OpenAt("tab_title");
    Press("btn_auto_setting");
    Press("btn_auto_roll");
    // Without a goal not even the question may appear.
    EXPECT_FALSE(Shown("mBtn1"));
    Wait(1);
    EXPECT_EQ(server.Count(rollCall), 0);
}

TEST_F(AutomaticRoll, EndsWithTheStones) {
    Begin(45, false);
    ASSERT_TRUE(Stops());
    // 45 stones pay for four rolls and leave too few for a fifth, which must not be sent.
    EXPECT_EQ(server.Count(rollCall), 4);
}

TEST_F(AutomaticRoll, EndsWhenAnAnswerIsLost) {
    // An unfinished piece of JSON, so no answer can be read from it. The roll has to give up after
    // this one request instead of trying on.
    server.Spoil(rollCall, [](HttpServer::Reply& reply) { reply.body = "{"; });
    Begin(10'000, false);
    ASSERT_TRUE(Stops());
    EXPECT_EQ(server.Count(rollCall), 1);
}

TEST_F(AutomaticRoll, EndsWithItsButtonAndWithItsPage) {
    for (auto way : {"btn_stop", "tab_training"}) {
        Begin(10'000, false);
        Press(way);
        // Read after the press, so rolls made before it don't matter; none may follow in the two
        // seconds after.
        int rolls = server.Count(rollCall);
        Wait(2);
        Settle();
        EXPECT_EQ(server.Count(rollCall), rolls) << way;
    }
    // Leaving the page ended the roll, so on return the ordinary button has to be usable again.
    Press("tab_title");
    EXPECT_TRUE(CanTouch("btn_roll"));
}

TEST_F(GrowthScreen, BackClosesTheTitleOptionsFirstButClosingAllClosesBoth) {
    OpenAt("tab_title");
    Press("btn_auto_setting");
    Hand::Back();
    Wait(0.4);
    EXPECT_FALSE(Shown("btn_auto_roll"));
    Press("btn_auto_setting");
    AppManager::I().CloseAllUI();
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 0);
}

TEST_F(GrowthScreen, TheOddsGiveEachStatOfATierOnce) {
    constexpr auto attack = eUserStatType::attack_h, hp = eUserStatType::hp_f;
    // The last number of a row is its weight. Tier 1 has 2 + 2 + 2 + 1 = 7 of 8, or 87.5%, and
    // tier 2 has 1 of 8, or 12.5%. The three attack rows with 1, 3 and 2 have to merge into one
    // line, 1% ~ 3%, while the single hp row shows +5% without a range.
    TableMgr::Put<tc_title_stat_option>(
        {{1, 1, attack, 1, 2}, {2, 1, attack, 3, 2}, {3, 1, hp, 5, 2}, {4, 1, attack, 2, 1}, {5, 2, hp, 9, 1}});
    OpenAt("tab_title");
    Press("btn_odds");
    EXPECT_THAT(TextOf("TitleStatInfoPopup"), testing::ContainsRegex("87.5%.*1% ~ 3%<.*\\+5%<"));
    Press("btn_next");
    // Tier 2 is the last, so the second press must stay there and say so.
    Press("btn_next");
    EXPECT_THAT(TextOf("text_tier"), HasSubstr("12.5%"));
    EXPECT_THAT(TextOf(), HasSubstr("마지막 등급입니다."));
}

// ---- Fitness and limit stats ----

TEST_F(GrowthScreen, AHeldWorkoutTriesOneByOneWhileItCanPay) {
    auto cost = TableMgr::Get<tc_user_break_limit>(0, pelmora)->Price().Cost(0);
    // Pays for one try, whose chance is 100%, so the outcome is certain. The rest of the hold
    // finds no stones and must send nothing.
    Set(breaklimit_stone, cost);
    OpenAt("tab_fitness");
    EXPECT_FALSE(CanTouch("btn_fitness"));
    EXPECT_TRUE(HasDot("fitness_pelmora"));
    Press("fitness_pelmora");
    EXPECT_EQ(TextOf("txt_levelup_prob"), "레벨업 성공 확률 100%");
    Hold("btn_fitness", 1.5f);
    EXPECT_EQ(server.Count(fitnessCall), 1);
    EXPECT_EQ(TextOf("txt_levelup_prob"), "레벨업 성공 확률 95%");
    // Forty is ten levels for each of the four heroes; transcending stays shut until all are
    // reached.
    EXPECT_EQ(TextOf("img_need_level"), "1 / 40");
    EXPECT_FALSE(CanTouch("btn_transcend"));
}

TEST_F(GrowthScreen, TranscendingCostsTheNextStepsPrice) {
    int64_t cost = TableMgr::Get<tc_user_break_limit>(2, ePlayerType::none)->INIT_COST;
    SetFitness(1, 10);
    // One stone short, then the exact price, which belongs to step 2 as the player stands at 1.
    // The comparison gives 0 or 1, the number of requests expected by then.
    for (int64_t owned : {cost - 1, cost}) {
        Set(breaklimit_stone, owned);
        OpenAt("tab_fitness");
        Press("btn_transcend");
        EXPECT_EQ(server.Count("api/v1/User/UserBreakLimitTranscend"), owned == cost);
    }
    EXPECT_EQ(TextOf("txt_breaklimit_cur"), "줄넘기 달인");
    EXPECT_EQ(TextOf("img_need_level"), "0 / 40");

    // Two steps of 8 pierce; ten levels of 0.5% and ten of 0.75% attack.
    Press("btn_stat_info");
    EXPECT_THAT(TextOf("UserBreakLimitStatPopup"), testing::ContainsRegex("관통 <color=green>\\+16.*\\+12.5%"));
}

TEST_F(GrowthScreen, EachHeroPaysForLimitStatsInHisOwnCurrency) {
    // The sum of the first two levels' prices, in pelmora's currency alone, so zoffle gets no dot
    // and the hold stops after two requests.
    Set(limit_stat_pelmora, *tc_limit_stat_levelup::Cost(0) + *tc_limit_stat_levelup::Cost(1));
    OpenAt("tab_limit");
    EXPECT_FALSE(HasDot("limit_zoffle"));
    EXPECT_TRUE(HasDot("limit_pelmora"));
    Press("limit_pelmora");
    Hold("btn_limit", 2.5f);
    EXPECT_EQ(server.Count("api/v1/User/LimitStatLevelUp"), 2);
    EXPECT_EQ(TextOf("limit_pelmora"), "펠모라 Lv.2");
    // The slot that rises isn't fixed: two levels may land in the same one, giving 2 / 25, or in
    // two, giving 1 / 25 each.
    EXPECT_THAT(TextOf("limitStatSlots"), testing::ContainsRegex("[12] / 25"));
    EXPECT_FALSE(HasDot("limit_pelmora"));
}

// ---- Looks ----

TEST_F(GrowthScreen, EveryPageFitsWhenNew) {
    for (std::string tab : {"training", "level", "promotion", "title", "fitness", "limit"})
        LookAt("growth-new-" + tab, [&]() -> Object& { return OpenAt("tab_" + tab); });
}

TEST_F(GrowthScreen, EveryPageFitsWhenFarGrown) {
    OwnEverything();
    // Options from several tiers, and a fifth title that is owned but not rolled yet, so both
    // kinds of line are on the page.
    OwnTitles({703, 604, 505, 206, 0});
    SetFitness(6, 10);
    Change([](Caller& caller) {
        caller.user.user_lv = 120;
        caller.user.user_tier = 7;
        caller.user.userStageInfo.clear_stage_id = TableMgr::Get<tc_promotion>(9)->UNLOCK;
        caller.SetResource(user_exp, TableMgr::Get<tc_account_exp>(122)->ACCUMULATED_EXP + 1'000'000);
        caller.SetResource(stat_point, 12);
        for (auto [hero, level] : {std::pair(zoffle, 1200), {dorvik, 480}, {pelmora, 350}, {quillo, 1199}})
            HeldOrNew<PlayerEnchantInfo>(caller.user, hero)->lv = level;
        // Gives 50, 46, 42 and 38: the first stat is at its top and the others a little below. The
        // limit slots in the next line do the same with 25, 24, 23 and 22.
        for (int tid : {1, 2, 3, 4}) HeldOrNew<UserStatInfo>(caller.user, tid)->lv = 54 - tid * 4;
        for (int line : {0, 1, 2, 3}) HeldOrNew<LimitStatInfo>(caller.user, zoffle, line)->level = 25 - line;
    });
    for (auto taps : std::vector<std::vector<std::string>>{{"tab_training"},
                                                           {"tab_level"},
                                                           {"tab_promotion"},
                                                           {"tab_title", "btn_auto_setting", "title_1/btn_lock"},
                                                           {"tab_title", "btn_odds"},
                                                           {"tab_fitness", "fitness_quillo"},
                                                           {"tab_fitness", "btn_stat_info"},
                                                           {"tab_limit"}}) {
        // The comparison serves as an index: 1 if there is a second tap, otherwise 0. The tap on
        // btn_odds thus names its picture growth-grown-btn_odds, and a page without further taps
        // is named after its tab.
        LookAt("growth-grown-" + taps[taps.size() > 1], [&]() -> Object& {
            Object& screen = OpenAt(taps[0]);
            for (size_t i = 1; i < taps.size(); ++i) Press(taps[i]);
            // Two levels up, so that popups opened over the page are looked at together with it.
            return *screen.Parent()->Parent();
        });
    }
}
