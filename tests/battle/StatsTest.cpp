#include <sstream>

#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/PowerInfoPopup.h"
#include "game/records/calls/HeroCalls.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/BattleFixture.h"
#include "tests/support/SignedInFixture.h"

namespace {

using enum ePlayerType;
using Source = eStatSource;
using Numbers = std::map<int, float>;

template <class Record>
Shared<Record> New(Record record) {
    return std::make_shared<Record>(std::move(record));
}

// Columns that the text leaves out are 0.
void Load(std::string_view name, const std::string& csv) {
    auto table = std::ranges::find(TableMgr::Tables(), name, &DesignTable::name);
    std::string named = "," + csv.substr(0, csv.find('\n')) + ",", header, zeros, whole;
    for (auto& field : table->row->fields) {
        if (named.find(fmt::format(",{},", field.name)) != named.npos) continue;
        header += fmt::format(",{}", field.name);
        zeros += field.type == &typeOf<bool> ? ",false" : ",0";
    }
    std::istringstream lines(csv);
    for (std::string line; std::getline(lines, line);) whole += line + (whole.empty() ? header : zeros) + "\n";
    if (auto fault = table->load(whole)) ADD_FAILURE() << name << ": " << fault->what();
}

Numbers NumbersOf(const StatTable& table) {
    Numbers numbers;
    for (auto [type, value] : table) numbers[int(type)] = value;
    return numbers;
}

// ---- The sources, with small tables and a player who has something of everything ----

const std::string gearColumns =
    "TID,EQUIP_STAT_TYPE,EQUIP_BASE_VALUE,EQUIP_ADD_VALUE,HAVE_STAT_TYPE,HAVE_BASE_VALUE,HAVE_ADD_VALUE,"
    "LEVEL_STAT_TYPE,LEVEL_STAT_VALUE,UNLOCK_LEVEL_STAT\n";

const std::pair<const char*, std::string> smallTables[] = {
    {"tc_stat", "STAT_TYPE,INIT_VALUE\n1,0\n2,100\n3,100\n"},
    {"tc_player",
     "TID,TYPE,HAVE_STAT_TYPE,HAVE_STAT_VALUE,HAVE_STAT_ADD_LEVELUP,HAVE_STAT_ADD_BREAKLIMIT,UNLOCK_HAVE_STAT,BASE_ATK,"
     "BASE_ATK_ADD_LEVELUP,BASE_ATK_ADD_BREAKLIMIT,BASE_HP,BASE_HP_ADD_LEVELUP,BASE_HP_ADD_BREAKLIMIT\n"
     "1,2,303;0;402,1;9;9,0.5;9;9,4;9;9,2;0;3,20,3,100,300,10,1000\n"
     "2,1,303,1,1,1,0,7,7,7,7,7,7\n"},
    {"tc_stat_enchant",
     "PLAYER_TYPE,UNLOCK_LV,MAX_LV,STAT_TYPE,INCREMENT\n"
     "1,0,10,1001;1006,1;0.5\n1,10,20,1001,2.9\n1,20,30,1001,50\n"},
    {"tc_stat_levelup", "TID,STAT_TYPE,INCREMENT\n1,300,2.5\n"},
    {"tc_user_break_limit",
     "BREAK_LIMIT,PLAYER_TYPE,STAT_TYPE,INCREMENT_VALUE,MAX_LV\n"
     "1,0,8;0,8;9,5\n2,1,1309,1,10\n3,1,1309,2,10\n4,1,1309,50,10\n2,2,2309,1,10\n"},
    {"tc_equipment", gearColumns + "1,1301,15,2,302,3,0.5,8;7,4;5,10;11\n2,1401,20,2,401,9,9,8,9,0\n"},
    {"tc_ruzaz_equipment", gearColumns + "1,306,6,1,0,9,9,7,2,5\n2,2,3,1,306,1,0.25,7,9,5\n"},
    {"tc_ruzaz",
     "TID,STAT_TYPE,STAT_VALUE,STAT_ADD_VALUE,BREAKLIMIT_STAT_TYPE,BREAKLIMIT_STAT_VALUE\n"
     "1,304,2,0.5,700;304;750,1;10;9\n"},
    {"tc_zirev", "TID,STAT_TYPE,BASE_VALUE,ADD_VALUE\n1,305,2,1.5\n2,404,0,1\n"},
    {"tc_title_stat_option", "TID,STAT_TYPE,STAT_VALUE\n1,307,3\n2,405,5\n"},
    {"tc_player_icon", "TID,HAVE_STAT_TYPE,HAVE_STAT_VALUE\n1,1;0;6,10;9;100\n"},
    {"tc_ad_buff", "BUFF_TID,STAT_TYPE,STAT_VALUE\n1,310,50\n2,700,50\n3,750,50\n"},
    {"tc_artifact", "TID,STAT_TYPE,STAT_VALUE\n1,308,4\n"},
    {"tc_buff", "TID,STAT_TYPE,STAT_VALUE\n1,310;2,30;20\n"},
    {"tc_promotion", "TIER,STAT_TYPE,STAT_VALUE\n1,307,20\n2,307;8,28;30\n"},
    {"tc_pvp_war_cry", "LEVEL,STAT_TYPE,STAT_VALUE\n3,350;450,6;12\n"},
    {"tc_sticker", "TID,STAT_TYPE,STAT_VALUE\n1,309,1\n2,309,2\n"},
    {"tc_sticker_collect", "TID,STICKER,STAT_TYPE,STAT_VALUE\n1,1;2,8,5\n2,1;2,7,9\n"},
    {"tc_space_police_stat", "STEP,STAT_TYPE,STAT_VALUE\n1,309;407,0.25;0.5\n"},
    {"tc_puzzle", "TID\n1\n2\n"},
    {"tc_puzzle_stat", "TID,TIER,STAT_TYPE,STAT_VALUE,STAT_ADD_VALUE\n1,1,5,9,9\n1,2,5,6,0.5\n2,1,5,9,9\n"},
    {"tc_puzzle_piece", "TID,STAT_TYPE,STAT_VALUE,STAT_ADD_VALUE\n1,407,2,0.25\n2,407,9,9\n3,407,9,9\n"},
    {"tc_limit_stat", "TYPE,INDEX,LEVEL,STAT_TYPE,STAT_VALUE\n4,1,1,4407,4\n4,1,2,4407,8\n"},
};

constexpr int64_t noon = 1000;

// The id 99 has no row anywhere.
constexpr auto grownPlayer = R"({
    "playerInfos": [{"tid": 1, "lv": 10, "breaklimit": 2}, {"tid": 99}],
    "userPlayerEquipInfo": {"activePresetID": 1,
        "presets": [{"idx": 0}, {"idx": 1, "equipInfo": {"zoffle": 2, "dorvik": 1, "quillo": 99}}]},
    "playerEnchantInfos": [{"type": 1, "lv": 13}],
    "userStatInfos": [{"tid": 1, "lv": 4}, {"tid": 99, "lv": 4}],
    "userBreakLimitInfo": {"user_break_limit": 3, "player_infos": [{"type": 1, "lv": 4}]},
    "equipmentInfos": [{"tid": 1, "enchant": 10}],
    "playerEquipmentInfos": [{"type": 1, "weapon": 1, "cherish": 2}, {"type": 2}],
    "ruzazEquipmentInfos": [{"tid": 1, "enchant": 5}, {"tid": 2, "enchant": 4}],
    "userRuzazEquipmentInfo": {"activePresetID": 1, "presets": [{"idx": 0}, {"idx": 1, "equipInfos": [{"tid": 1}]}]},
    "ruzazInfos": [{"tid": 1, "enchant": 6, "breaklimit": 2}],
    "zirevInfos": [{"tid": 1, "enchant": 2}, {"tid": 2}],
    "userTitleInfo": {"activePresetID": 1,
        "presets": [{"idx": 0}, {"idx": 1, "statInfos": [{"stat_tid": 1}, {"stat_tid": 1}, {"stat_tid": 99}]}]},
    "playerIconInfos": [{"tid": 1, "count": 3}],
    "adBuffInfos": [{"buff_tid": 1, "expire_date": 1001}, {"buff_tid": 2, "expire_date": 1000}],
    "artifactInfos": [{"artifact_uid": 7, "tid": 1, "abilityInfos": [{"statType": 308, "statValue": 1.5}]},
        {"artifact_uid": 8, "tid": 1}, {"artifact_uid": 9, "tid": 99, "abilityInfos": [{"statType": 8, "statValue": 9}]}],
    "userArtifactInfo": {"activePresetID": 1, "presets": [{"preset_idx": 0},
        {"preset_idx": 1, "artifactEquipInfos": [{"artifact_uid": 7}, {"artifact_uid": 9}, {"artifact_uid": 99}]}]},
    "user_tier": 2, "war_cry_lv": 3,
    "stickerCollectInfos": [{"tid": 1, "stickers": [1, 2]}, {"tid": 2, "stickers": [2, 99]}, {"tid": 99, "stickers": [1]}],
    "spacePoliceInfo": {"statInfos": [{"step": 1, "index": 1, "level": 6}, {"step": 1, "index": 2, "level": 6}]},
    "puzzleInfos": [{"tid": 1, "tier": 2, "lv": 4}],
    "puzzlePieceInfos": [{"tid": 1, "enchant": 8}, {"tid": 2}],
    "userPuzzlePieceEquipInfo": {"activePresetID": 1, "presets": [{"preset_idx": 0},
        {"preset_idx": 1, "equipPuzzlePieceInfos": [{"piecce_tid": 1}, {"piecce_tid": 3}]}]},
    "limitStatInfos": [{"type": 4, "index": 1, "level": 2}]})";

struct StatsTest : testing::Test {
    ~StatsTest() override { TableMgr::Clear(); }

    static void LoadSmallTables() {
        for (auto& [name, csv] : smallTables) Load(name, csv);
    }
    static Shared<UserInfoClient> GrownPlayer() {
        auto user = New(FromJson<UserInfoClient>(grownPlayer));
        user->buffInfos.push_back(New(BuffInfo{1, 5}));
        return user;
    }
    // A player who has these stats and no others.
    static AttributeController With(const Numbers& stats) {
        tc_player_icon icon;
        for (auto [type, value] : stats) {
            icon.HAVE_STAT_TYPE.push_back(type);
            icon.HAVE_STAT_VALUE.push_back(value);
        }
        TableMgr::Put<tc_player_icon>({icon});
        return {UserInfo{.playerIconInfos = {New(PlayerIconInfo())}}, noon};
    }

    World world;
};

TEST_F(StatsTest, EverySourceGivesWhatItsRowsSayOnClientAndServer) {
    LoadSmallTables();
    const std::map<Source, Numbers> expected{
        {Source::BaseValues, {{2, 100}, {3, 100}}},
        {Source::OwnedCards, {{303, 14}}},
        {Source::SelectedCards, {{2001, 250}, {2006, 2400}}},
        {Source::Training, {{1001, 16}, {1006, 0}}},
        {Source::StatLevels, {{300, 10}}},
        {Source::Fitness, {{8, 8}, {1309, 18}}},
        {Source::OwnedGear, {{302, 8}, {8, 4}}},
        {Source::WornGear, {{1301, 35}, {1401, 20}}},
        {Source::OwnedAccessories, {{7, 2}, {306, 2}}},
        {Source::WornAccessories, {{306, 11}}},
        {Source::Butlers, {{304, 15}, {700, 1}}},
        {Source::Ornaments, {{305, 5}}},
        {Source::Titles, {{307, 6}}},
        {Source::Icons, {{1, 10}, {6, 100}}},
        {Source::AdBuffs, {{310, 50}}},
        {Source::Artifacts, {{308, 5.5}}},
        {Source::TimedBuffs, {{310, 30}, {2, 20}}},
        {Source::Promotion, {{307, 28}, {8, 30}}},
        {Source::WarCry, {{350, 6}, {450, 12}}},
        {Source::Stickers, {{309, 5}, {8, 5}}},
        {Source::SpacePolice, {{407, 3}}},
        {Source::Puzzles, {{407, 4}, {5, 8}}},
        {Source::LimitStats, {{4407, 8}}},
    };
    AttributeController client(*GrownPlayer(), noon), server(FromJson<UserInfo>(grownPlayer), noon);
    for (auto& [source, numbers] : expected) {
        SCOPED_TRACE(int(source));
        EXPECT_EQ(NumbersOf(client.Attrs(source)), numbers);
        EXPECT_EQ(NumbersOf(server.Attrs(source)), source == Source::TimedBuffs ? Numbers() : numbers);
    }
    EXPECT_EQ(client.GetStatTypeSum(eUserStatType::pierce, false), 47);
    EXPECT_EQ(client.GetStatTypeSum(eUserStatType::attack_k, false), 80);
    EXPECT_EQ(client.GetStatTypeSum(eUserStatType::attack_k, true), 50);
    EXPECT_EQ(client.GetStatTypeSum(quillo, eUserStatType::hp_h, true), 15);
    EXPECT_EQ(client.TotalPower(), server.TotalPower());
}

TEST_F(StatsTest, GroupsMultiplyAndOnlyTheEndIsRounded) {
    const std::pair<Numbers, int64_t> attacks[] = {
        {{{1, 1000}, {300, 10}}, 1100},
        {{{1, 1000}, {300, 10}, {310, 10}}, 1210},
        {{{1, 1000}, {300, 10}, {2300, 10}, {1300, 50}}, 1200},
        {{{1, 1000}, {2001, 5.9f}, {1001, 50}}, 1005},
        {{{1, 10'000'000}, {300, 10.0004f}}, 11'000'000},
        {{{1, 1}, {300, 50}, {301, 50}}, 2},
        {{{1, 1000}, {305, -100}}, 0},
    };
    for (auto& [stats, attack] : attacks) EXPECT_EQ(With(stats).StatOf(dorvik, false).attack, attack);

    Numbers tenfold{{6, 1e12f}};
    for (int group = 400; group <= 407; ++group) tenfold[group] = 900;
    EXPECT_EQ(With(tenfold).StatOf(dorvik, false).maxHp.ToString(), "99999999590400000000");
}

TEST_F(StatsTest, BonusesReachTheirPlacesInAHerosRecord) {
    auto stats = With({{500, 1}, {1505, 2}, {1504, 4}, {4357, 8}, {359, 16}, {107, 3}, {1207, 5}, {350, 6}, {1450, 7}});
    UnitStat first = stats.StatOf(zoffle, false), last = stats.StatOf(quillo, false);
    EXPECT_THAT(first.addDamage_bodyType, testing::ElementsAre(1, 0, 0, 0, 4, 3, 0, 0, 0, 0));
    EXPECT_THAT(last.addDamage_bodyType, testing::ElementsAre(1, 0, 0, 0, 0, 1, 0, 0, 0, 0));
    EXPECT_THAT(first.addDamage_content, testing::ElementsAre(0, 0, 0, 0, 0, 16));
    EXPECT_THAT(last.addDamage_content, testing::ElementsAre(0, 0, 0, 8, 0, 16));
    EXPECT_EQ(first.criticalProb[7], 3);
    EXPECT_EQ(first.criticalDamage[7], 5);
    EXPECT_EQ(first.attackContent[eContentType::PvpStage], 6);
    EXPECT_EQ(first.hpContent[eContentType::PvpStage], 7);
}

TEST_F(StatsTest, ThePowerWeighsAttackAndHitPoints) {
    const std::pair<Numbers, int> powers[] = {
        {{}, 6000},
        {{{2, 0}}, 5000},
        {{{3, 0}}, 1000},
        {{{2, 200}, {5, 50}, {8, 2500}}, 3750 + 5000},
        {{{3, 50}, {7, 10000}}, 1000 + 5000},
        {{{100, 50}, {200, 200}, {103, 25}, {203, 500}}, 3000 + 5000},
        {{{104, 100}, {204, 500}, {350, 50}, {354, 50}, {500, 50}, {9, 50}}, 6000},
    };
    for (auto [stats, power] : powers) {
        stats.insert({{1, 1000}, {6, 5000}, {2, 100}, {3, 100}});
        EXPECT_EQ(With(stats).PowerOf(pelmora), power);
        EXPECT_EQ(With(stats).TotalPower(), 4 * power);
    }
}

TEST_F(StatsTest, TheHeroesFollowEveryKindOfRecordAtOnce) {
    using User = UserInfoClient;
    LoadSmallTables();
    std::vector<std::function<void(User&)>> changes{
        [](User& user) { user.userBreakLimitInfo = New(UserBreakLimitInfo()); },
        [](User& user) { user.user_tier = 1; },
        [](User& user) { user.war_cry_lv = 0; },
        [](User& user) { user.spacePoliceInfo.statInfos.clear(); },
        [](User& user) {
            Hold(user, New(ArtifactInfo{7, 1}));
        },
        [](User& user) {
            Hold(user, New(EquipmentInfo{2, 3}));
        },
        [](User& user) { Hold(user, New(PlayerEquipPreset{1})); },
        [](User& user) { Hold(user, New(RuzazEquipmentPreset{1})); },
        [](User& user) { Hold(user, New(TitlePreset{1})); },
        [](User& user) { Hold(user, New(EquipArtifactPresetInfo{1})); },
        [](User& user) { Hold(user, New(EquipPuzzlePiecePresetInfo{1})); },
    };
    auto losesFirstOf = [&](auto... lists) {
        (changes.push_back([=](User& user) { (user.*lists).RemoveAt(0); }), ...);
    };
    losesFirstOf(&User::playerInfos, &User::playerEnchantInfos, &User::userStatInfos, &User::equipmentInfos,
                 &User::playerEquipmentInfos, &User::ruzazEquipmentInfos, &User::ruzazInfos, &User::zirevInfos,
                 &User::playerIconInfos, &User::artifactInfos, &User::buffInfos, &User::stickerCollectInfos,
                 &User::puzzleInfos, &User::puzzlePieceInfos, &User::limitStatInfos);
    auto switches = [&](auto... kinds) {
        (changes.push_back([=](User& user) { (user.*kinds).activePresetID = 0; }), ...);
    };
    switches(&User::userPlayerEquipInfo, &User::userRuzazEquipmentInfo, &User::userTitleInfo, &User::userArtifactInfo,
             &User::userPuzzlePieceEquipInfo);

    auto sourcesOf = [](const AttributeController& stats) {
        std::vector<Numbers> all;
        for (int i = 0; i < int(Source::Count); ++i) all.push_back(NumbersOf(stats.Attrs(Source(i))));
        return all;
    };
    for (size_t i = 0; i < changes.size(); ++i) {
        SCOPED_TRACE(i);
        auto user = GrownPlayer();
        PlayerAttributeController stats(user);
        auto before = sourcesOf(stats);
        auto held = stats.unitStats.at(dorvik);
        held->curHp = held->viewMaxHp = 7;
        changes[i](*user);

        AttributeController anew(*user, TimeManager::I().GetUnixServerTime());
        EXPECT_NE(sourcesOf(stats), before);
        EXPECT_EQ(sourcesOf(stats), sourcesOf(anew));
        EXPECT_EQ(held->attack, anew.StatOf(dorvik, false).attack);
        EXPECT_EQ(held->totalPower, anew.PowerOf(dorvik));
        EXPECT_EQ(held->curHp + held->viewMaxHp, 14);
    }
}

TEST_F(StatsTest, APresetThatIsNotThereYetLeavesTheLastOneInForce) {
    LoadSmallTables();
    auto user = GrownPlayer();
    PlayerAttributeController stats(user);
    user->userTitleInfo.activePresetID = 4;
    EXPECT_EQ(NumbersOf(stats.Attrs(Source::Titles)), (Numbers{{307, 6}}));
    Hold(*user, New(TitlePreset{4, {New(TitleStatInfo{.stat_tid = 2})}}));
    EXPECT_EQ(NumbersOf(stats.Attrs(Source::Titles)), (Numbers{{405, 5}}));
}

// ---- The signed-in player and his power ----

// A hero has 20 attack, and one more for each level of training.
struct PowerTest : SignedInFixture {
    void SetUp() override {
        SignedInFixture::SetUp();
        TableMgr::Put<tc_ruzaz>({});
        Load("tc_stat_enchant", "PLAYER_TYPE,MAX_LV,STAT_TYPE,INCREMENT\n1,10,1001,1\n2,10,2001,1\n");
        SignIn("mina");
    }
    UnitStat& Zoffle() { return *UserDataManager::I().playerAttribute->unitStats.at(zoffle); }
    void Train(ePlayerType hero, int level) { Merge(New(PlayerEnchantInfo{hero, level})); }
    int Reports() {
        Settle();
        return server.Count(UserTotalPowerReq::path);
    }
    BigInteger OnServer() {
        BigInteger power;
        server.WithAccount(signedIn, [&](Account& account) { power = account.user->total_power; });
        return power;
    }
};

TEST_F(PowerTest, OfSeveralChangesInAFrameTheLastTotalIsSentOnce) {
    BigInteger atLogin = User().total_power;
    EXPECT_GT(atLogin, 0);
    EXPECT_EQ(Reports(), 0);

    Train(zoffle, 5);
    EXPECT_EQ(Zoffle().attack, 25);
    Train(dorvik, 5);
    EXPECT_EQ(Reports(), 1);
    EXPECT_GT(OnServer(), atLogin);
    EXPECT_EQ(OnServer(), UserDataManager::I().playerAttribute->TotalPower());

    Train(dorvik, 6);
    Train(dorvik, 5);
    EXPECT_EQ(Reports(), 1);
}

TEST_F(PowerTest, BuffsAndOpponentsAreNotReported) {
    BigInteger atLogin = User().total_power;
    Load("tc_buff", "TID,STAT_TYPE,STAT_VALUE\n1,310,100\n");
    Hold(User(), New(BuffInfo{1, 5}));
    EXPECT_EQ(Zoffle().attack, 40);

    auto opponent = New(User());
    PlayerAttributeController theirs(opponent);
    Hold(*opponent, New(PlayerEnchantInfo{zoffle, 9}));
    EXPECT_EQ(theirs.unitStats.at(zoffle)->attack, 58);
    EXPECT_EQ(Zoffle().attack, 40);

    EXPECT_EQ(Reports(), 0);
    EXPECT_EQ(User().total_power, atLogin);
    EXPECT_EQ(opponent->total_power, atLogin);
}

TEST_F(PowerTest, AFightWithOtherPresetsDoesNotCount) {
    Load("tc_title_stat_option", "TID,STAT_TYPE,STAT_VALUE\n1,307,100\n");
    Hold(User(), New(TitlePreset{1, {New(TitleStatInfo{1, 1})}}));
    auto& stats = *UserDataManager::I().playerAttribute;
    PlayerEquipInfo party = User().userPlayerEquipInfo.presets[0]->equipInfo;
    stats.FightWith({party, {New(PresetInfo{ePresetType::title, 1})}});
    EXPECT_EQ(Zoffle().attack, 40);
    EXPECT_EQ(Reports(), 0);

    Train(zoffle, 5);
    EXPECT_EQ(Zoffle().attack, 50);
    EXPECT_EQ(Reports(), 1);
    stats.FightWith({party});
    EXPECT_EQ(Zoffle().attack, 25);
    EXPECT_EQ(Reports(), 1) << "growth is reported during the fight";
    EXPECT_EQ(OnServer(), stats.TotalPower());
}

TEST_F(PowerTest, AnAdvertisementsBuffCountsUntilItRunsOut) {
    Merge(New(AdBuffInfo{1, TimeManager::I().GetUnixServerTime() + 60}));
    EXPECT_EQ(Zoffle().attack, 30);
    Pass(std::chrono::seconds(60));
    EXPECT_EQ(Zoffle().attack, 20);
    EXPECT_EQ(Reports(), 2);
}

// ---- The balance of the game's own tables ----

struct BalanceTest : BattleFixture {
    static UserInfoClient& User() { return MyTeam().User(); }

    template <class Row>
    static auto& Last() {
        return *TableMgr::GetAllList<Row>().back();
    }

    // Every level that can be bought, without the things that are rolled or collected.
    static void GrowToTheTop() {
        UserInfoClient& user = User();
        constexpr int breaks = 5;
        for (auto& row : TableMgr::GetAllList<tc_player>())
            Hold(user, New(PlayerInfo{row->TYPE, row->TID, row->Price(breaks).Top(), breaks}));
        for (auto& row : TableMgr::GetAllList<tc_ruzaz>())
            Hold(user, New(RuzazInfo{row->TID, row->Price().Top(), breaks}));
        for (auto& row : TableMgr::GetAllList<tc_equipment>())
            Hold(user, New(EquipmentInfo{row->TID, row->Price().Top()}));
        for (auto& row : TableMgr::GetAllList<tc_ruzaz_equipment>())
            Hold(user, New(RuzazEquipmentInfo{row->TID, Last<tc_ruzaz_equipment_enchant>().ENCHANT}));
        for (auto& row : TableMgr::GetAllList<tc_zirev>()) Hold(user, New(ZirevInfo{row->TID, row->MAX_LEVEL}));
        for (auto& row : TableMgr::GetAllList<tc_stat_levelup>()) Hold(user, New(UserStatInfo{row->TID, row->MAX_LV}));
        for (auto& row : TableMgr::GetAllList<tc_limit_stat>())
            Hold(user, New(LimitStatInfo{row->TYPE, row->INDEX, row->LEVEL}));

        UserBreakLimitInfo fitness{Last<tc_user_break_limit>().BREAK_LIMIT};
        for (ePlayerType hero : AttributeController::heroes) {
            Hold(user, New(PlayerEnchantInfo{hero, tc_stat_enchant::Price(hero).Top()}));
            Hold(user, New(PlayerEquipmentInfo{hero, int(hero) * 1000 + 14, int(hero) * 1000 + 114}));
            fitness.player_infos.push_back(
                New(UserBreakLimitPlayerLevelInfo{hero, Last<tc_user_break_limit>().MAX_LV}));
        }
        user.userBreakLimitInfo = New(fitness);
        user.user_tier = Last<tc_promotion>().TIER;
        Hold(user, New(PlayerEquipPreset{0, {1005, 2005, 3005, 4005, 1}}));
    }
};

TEST_F(BalanceTest, ANewTeamHasTheStrengthThatTheFirstStagesAssume) {
    for (ePlayerType hero : AttributeController::heroes) {
        EXPECT_EQ(Stat(hero).attack, 20);
        EXPECT_EQ(Stat(hero).maxHp, 300);
        EXPECT_EQ(Stat(hero).pierce, 10);
        EXPECT_EQ(Stat(hero).defence, 10);
        // Pierce and defence add a thousandth, which is rounded away.
        EXPECT_EQ(Stat(hero).totalPower, 320);
    }
}

TEST_F(BalanceTest, TheButlerDoesNotKeepABuffThatRanWhileTheTeamGrew) {
    Load("tc_buff", "TID,STAT_TYPE,STAT_VALUE\n1,310,100\n");
    MyTeam().AddBuff(1, 5);
    Hold(User(), New(PlayerEnchantInfo{zoffle, 10}));
    MyTeam().ClearBuff();
    EXPECT_EQ(Stat(ruzaz).attack, (Stat(zoffle).attack + 3 * Stat(dorvik).attack) / 4);
}

TEST_F(BalanceTest, AGrownTeamWinsTheLastStage) {
    const tc_stage& last = Last<tc_stage>();
    GrowToTheTop();
    Frame();
    EXPECT_TRUE(World::I().Find<PowerInfoPopup>());
    EXPECT_EQ(Stat(ruzaz).attack, Stat(zoffle).attack);
    EXPECT_GE(Stat(zoffle).pierce, last.NEED_PIERCE);
    EXPECT_GE(Stat(zoffle).defence, last.NEED_DEFENCE);

    int kills = 0, all = std::accumulate(last.WAVE.begin(), last.WAVE.end(), 1);
    GlobalEvent::MonsterKillEvent.Add(listener, [&](int count) { kills += count; });
    bool lost = false;
    GlobalEvent::OpenStageFailedUI.Add(listener, [&](bool open) { lost |= open; });
    autoSkill = true;
    Scene().MoveStage(last.TID);
    EXPECT_TRUE(PlayUntil([&] { return lost || kills == all; }, 120));
    EXPECT_FALSE(lost);
}

}  // namespace
