/*
 * Plays the growth screens as a signed-in player against the test's own server. The server's
 * account is the source of truth: a change to the player is written there, then a new sign-in
 * brings the client's records up to date, and Have reads those records. Touches run as coroutines
 * while the engine is stepped, and Settle then plays on until the calls have been answered. The
 * display is searched through the canvases that show.
 */
#include "tests/support/GrowthScreenFixture.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/Login.h"
#include "game/records/calls/AccountCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/util/Const.h"
#include "tests/support/NetFixture.h"
#include "tests/support/Seed.h"

// The account that Start creates, Change edits and SignIn signs in with.
static const std::string player = "mina";

void GrowthScreenFixture::SetUp() {
    Start();
    ReachMainQuest(241);
}

void GrowthScreenFixture::Start(int width, int height, eLocale locale) {
    NetworkMgr::firstConnectMasterServerURL = server.Address();
    NetworkMgr::Instance().SetMasterURL("");
    NetworkMgr::Instance().SetServerURL(server.Address());
    ScreenFixture::Start(width, height, locale);
    // Start has just built a new engine with a new clock, so the date must be set after each
    // restart, and before the sign-in.
    server.SetDateOf(mEngine->world.clock);
    server.With([](Realm& realm) {
        realm.dice.seed(TestSeed());
        // The longest session an int can hold, so that Pass can move the clock on by days and the
        // player stays signed in.
        realm.operation.sessionSeconds = INT_MAX;
        // Only the first Start creates the account. Later ones find it, which is how a restart
        // keeps the player's state.
        if (!realm.FindAccount(player)) realm.CreateAccount(player);
    });
    SignIn();
}

void GrowthScreenFixture::SignIn() {
    UserDataManager::I().user_id = player;
    // The callback only reports a failed login. Success shows in the client's records once Settle
    // has played until the reply came.
    Network::SendLogin(player, {}, [](const LoginReply*) { ADD_FAILURE() << "the login failed"; });
    Settle();
}

// ---- The player ----

BigInteger GrowthScreenFixture::Have(eSubTypeResource type) {
    return ResourceInfoExtension::GetAmount(type);
}

// Needs the account, so Start must have run. Each call costs a sign-in; several edits belong in
// one Change, as in OwnEverything.
void GrowthScreenFixture::Change(const std::function<void(Caller&)>& change) {
    server.With([&](Realm& realm) {
        Caller caller(realm, *realm.FindAccount(player));
        change(caller);
    });
    SignIn();
}

void GrowthScreenFixture::Set(eSubTypeResource type, const BigInteger& amount) {
    Change([&](Caller& caller) { caller.SetResource(type, amount); });
}

void GrowthScreenFixture::Give(eRewardMainType kind, int tid, int amount) {
    Change([&](Caller& caller) { caller.Grant(RewardInfo{int(kind), tid, amount}); });
}

void GrowthScreenFixture::ReachMainQuest(int step) {
    // Writes the step straight into the record. The quests before it aren't played, and nothing is
    // granted for them.
    Change([&](Caller& caller) { HeldOrNew<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = step; });
}

template <class Row>
static void GrantAll(Caller& caller, eRewardMainType kind) {
    // The amounts differ from row to row but are the same in every run, from 1 to 23: a TID of 10
    // gives 70 % 23 = 1, so 2 copies.
    for (auto& row : TableMgr::GetAllList<Row>()) caller.Grant(RewardInfo{int(kind), row->TID, 1 + row->TID * 7 % 23});
}

void GrowthScreenFixture::OwnEverything() {
    Change([](Caller& caller) {
        GrantAll<tc_player>(caller, eRewardMainType::player);
        GrantAll<tc_ruzaz>(caller, eRewardMainType::ruzaz);
        GrantAll<tc_equipment>(caller, eRewardMainType::equipment);
        GrantAll<tc_zirev>(caller, eRewardMainType::zirev);
        GrantAll<tc_ruzaz_equipment>(caller, eRewardMainType::ruzaz_equipment);
        GrantAll<tc_puzzle_piece>(caller, eRewardMainType::puzzle_piece);
        using enum eSubTypeResource;
        // Comes after the grants, so that these amounts stand whatever was granted before.
        for (auto type : {diamond, gold, player_stone, ruzaz_stone, equipment_stone, breaklimit_stone, title_stone,
                          puzzle_piece_stone})
            caller.SetResource(type, 98'765'432);
    });
}

void GrowthScreenFixture::Pass(std::chrono::seconds time) {
    int64_t serverTime = 0;
    server.With([&](Realm& realm) {
        realm.operation.clockAhead += time.count();
        // Read in the same visit as the shift, so the client is set to the server's time with
        // `clockAhead` already counted.
        serverTime = realm.Now();
    });
    TimeManager::I().Correct(serverTime);
    // Several rounds, since the client first has to notice the new time, and an answer can lead it
    // to further calls.
    for (int i = 0; i < 3; ++i) {
        Wait(0.6);
        Settle();
    }
}

// ---- The hand ----

Object& GrowthScreenFixture::Open(const std::string& path) {
    auto* screen = AppManager::I().OpenUI(path);
    // The function returns a reference and so has no way to say "none"; a wrong path ends the test
    // here.
    if (!screen) throw std::runtime_error("there is no screen " + path);
    Wait(0.4);
    Settle();
    return screen->Host();
}

void GrowthScreenFixture::Press(const std::string& name) {
    // 0.05 s is three frames of 1/60 s, a short tap.
    Hold(name, 0.05f);
}

// The name is taken by value because the coroutine outlives the expression that started it.
// `isOver` may point to a local of Hold, which doesn't return before it is set.
static Task<> HoldAndLetGo(std::string name, float seconds, bool* isOver) {
    co_await Hand::Hold(std::move(name), seconds);
    *isOver = true;
}

void GrowthScreenFixture::Hold(const std::string& name, float seconds) {
    // Lets an element that has just appeared be laid out before it is looked for.
    Steps(1);
    // A failed ASSERT leaves only this function. The test is marked as failed, but its next lines
    // still run.
    ASSERT_TRUE(CanTouch(name)) << name << " can't be touched; the display reads: " << TextOf();
    Scope hand;
    bool isOver = false;
    hand.Run(HoldAndLetGo(name, seconds, &isOver));
    while (!isOver) mEngine->RunStepped(1 / 60.);
    Settle();
    // What has opened or closed meanwhile is through with fading.
    Wait(0.25);
}

void GrowthScreenFixture::Settle() {
    SettleCalls(*mEngine);
}

// ---- The eye ----

bool GrowthScreenFixture::CanTouch(const std::string& name) {
    return Hand::Find(name).has_value();
}

// Goes through the canvases from last to first, so of two elements with one name the one in the
// later canvas is found. It needn't be touchable, unlike with CanTouch.
Object* GrowthScreenFixture::Shown(const std::string& name) {
    auto canvases = Canvas::Shown();
    for (size_t i = canvases.size(); i-- > 0;) {
        for (auto* rect : canvases[i]->Host().GetAllBelow<RectTransform>()) {
            if (rect->Host().name == name) return &rect->Host();
        }
    }
    return nullptr;
}

// A name that isn't shown gives an empty string, just like an element without texts.
std::string GrowthScreenFixture::TextOf(const std::string& name) {
    std::string all;
    auto read = [&](const Object& element) {
        // Empty texts count too: "a", "" and "b" are joined with two spaces between a and b.
        for (Text* text : element.GetAllBelow<Text>()) all += (all.empty() ? "" : " ") + text->text;
    };
    if (name.empty()) {
        for (Canvas* canvas : Canvas::Shown()) read(canvas->Host());
    } else if (auto* element = Shown(name)) {
        read(*element);
    }
    return all;
}

// Each round restarts the client, so `show` must bring the screen up from nothing, and references
// from an earlier round are dead. Each language is paired with one shape, which makes three rounds
// and not nine.
void GrowthScreenFixture::LookAt(const std::string& name, const std::function<Object&()>& show) {
    for (auto [width, height, locale] : {std::tuple(1280, 720, eLocale::English),
                                         {1024, 768, eLocale::Korean},
                                         {1680, 720, eLocale::ChineseSimplified}}) {
        Start(width, height, locale);
        Object& screen = show();
        Wait(0.4);
        Photograph(fmt::format("{}-{}", name, NameOf(locale)));
        EXPECT_THAT(Misfits(screen), testing::IsEmpty()) << name << " in " << NameOf(locale);
    }
    // Checked once at the end, for the log of all three rounds together.
    EXPECT_THAT(Complaints(), testing::IsEmpty());
}
