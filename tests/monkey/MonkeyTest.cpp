// A monkey plays the whole game: it taps, holds and drags whatever can be touched and enters modes at any moment, while
// the server has its bad days. Afterwards a sensible player must find his way back to a running stage.
//
// To hunt with other seeds: MONKEY_SEED=7 MONKEY_STEPS=5000 tests --gtest_filter='*Monkey*'. MONKEY_TRACE tells each step,
// and with it the path of all that is touched. MONKEY_VISIT=btn_event keeps the monkey behind that button of the lobby.
// MONKEY_SLOW=500 lets every reply come 500 to 2000 ms late, in addition to the server's other troubles.
#include <atomic>
#include <deque>
#include <random>

#include "engine/draw/SoftwareRenderer.h"
#include "engine/math/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/Input.h"
#include "game/core/app/AppManager.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/EventCalls.h"
#include "game/net/PaidFight.h"
#include "game/net/RankCalls.h"
#include "game/net/ReplyLine.h"
#include "game/net/Session.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ResourceTables.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Const.h"
#include "server/social/Neighbours.h"
#include "tests/support/ImpatientFinger.h"
#include "tests/support/ModeFixture.h"
#include "tests/support/SignedInFixture.h"

namespace {

using namespace std::chrono_literals;
using enum eContentType;

enum class Means { New, Poor, Grown };
enum class Trouble {
    None,
    Mishaps,  // of all kinds, each for some seconds
    Phone,    // each reply comes 80 to 400 ms late, while the next calls are already sent
    BadLine,  // every few replies one is lost or garbled
    Gaps,     // replies lack some of their records, so the client can't know all that the server does
};
struct Outing {
    const char* name;
    Means means;
    Trouble trouble;
};
void PrintTo(const Outing& outing, std::ostream* out) {
    *out << outing.name;
}

int Setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

// Something that takes presses, and where.
struct Target {
    std::string path;
    Vec2 pixel;
};

bool TakesPresses(const Object& object) {
    return std::ranges::any_of(object.Components(), [](auto& component) {
        auto* target = dynamic_cast<PointerTarget*>(component.get());
        return target && component->IsEnabled() && target->TakesPresses();
    });
}

// Puts null in the place of one of the records or lists inside this JSON text.
void LeaveAGap(std::string& json, std::mt19937& dice) {
    std::vector<size_t> open;
    std::vector<std::pair<size_t, size_t>> members;
    bool isInText = false;
    for (size_t i = 0; i < json.size(); ++i) {
        char c = json[i];
        if (c == '\\') ++i;
        if (c == '"') isInText = !isInText;
        if (isInText) continue;
        if (c == '{' || c == '[') open.push_back(i);
        if (c != '}' && c != ']') continue;
        // Those at the top are few, and matter most.
        if (open.size() == 2 || (open.size() > 2 && dice() % 4 == 0)) members.emplace_back(open.back(), i + 1);
        open.pop_back();
    }
    if (members.empty()) return;
    auto [begin, end] = members[dice() % members.size()];
    json.replace(begin, end - begin, "null");
}

class MonkeyTest : public ModeFixture, public testing::WithParamInterface<Outing> {
protected:
    void SetUp() override;
    void TearDown() override {
        EndMishap();
        ReplyLine::delay = {};
        ModeFixture::TearDown();
    }

    // Does one thing, and lets a little time pass.
    void Step();
    // Ends every mishap, then plays as somebody who wants his stage back. False when he doesn't get there.
    bool FindsTheWayBack();
    // Whether one stage follows another.
    bool StagesGoOn();
    // Whether the guide's arrow leads a new player to the next step of the main quest.
    bool MainQuestGoesOn();
    static int MainStep() { return UserInfoExtension::GetMainQuestStep(MyTeam().User()); }
    void Restart();
    // Where the client's player differs from the server's, once the client has had time to catch up.
    std::string Differences();
    // The last steps, and a picture of where they led.
    std::string Story();

private:
    int Roll(int bound) { return int(mDice() % unsigned(bound)); }
    template <class T>
    T OneOf(std::initializer_list<T> choices) {
        return choices.begin()[Roll(int(choices.size()))];
    }
    Vec2 Anywhere() {
        Vec2 size = mEngine->renderer->Size();
        return {float(Roll(int(size.x))), float(Roll(int(size.y)))};
    }
    void Note(std::string step);
    void Frames(int count);
    static bool IsInGame() { return GameSceneManager::Find() && Scene().CurStageCtrl(); }

    static bool IsInBasicStage() {
        return IsInGame() && Scene().CurContent() == BasicStage && !Scene().IsChangeContent();
    }
    std::string DifferencesNow();

    Target Pick();
    // Taps a button that closes its screen. False when none can be touched.
    bool CloseAScreen();
    void Explore();
    void Touch(int frames);
    void TapTwice();
    void TapOnAndOn();
    void Drag();
    void TwoFingers();
    void FollowTheArrow();
    void VisitAScreen();
    // Taps an element of this name, if there is one, without waiting for a reply.
    static void TapOn(const std::string& name);
    void Write();
    void Resize();
    void EnterAMode();
    Task<> EnterAsItsScreenDoes(eContentType type);
    void Decide();

    void Mishap();
    void SpoilReplies(std::string how, std::function<void(HttpServer::Reply&)> spoil);
    void PassMidnight();
    void SpoilSomeReplies();
    // Ends the mishap that is going on.
    void EndMishap();

    std::mt19937 mDice{unsigned(Setting("MONKEY_SEED", 1))};
    std::map<std::string, int> mTouches;
    int mTouchesOfLastPick = 0;
    std::deque<std::string> mStory;
    int mSteps = 0;

    int mMishapFrames = 0;
    bool mIsServerDown = false;
    std::atomic<bool> mHoldsReplies = false;
    // The server's threads roll these, one at a time.
    std::mt19937 mServerDice{unsigned(Setting("MONKEY_SEED", 1))};
};

void MonkeyTest::SetUp() {
    if (GetParam().means == Means::New) skippedOpening.reset();
    ModeFixture::SetUp();
    // The lobby's own switches count.
    listener.End();
    Means means = GetParam().means;
    if (HasFatalFailure() || means == Means::New) return;

    server.With(GrowNeighbours);
    if (means == Means::Grown) {
        mEngine->settings->SetString("vg_GuestUid", NeighbourId(1));
        Restart();
    }
    OnServer([means](Caller& caller) {
        HeldOrNew<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = 241;
        if (means == Means::Poor) return;
        for (auto& row : TableMgr::GetAllList<tc_resource_icon>()) caller.SetResource(row->SUB_TYPE, 5'000'000);
    });
    Restart();
}

void MonkeyTest::Restart() {
    EndMishap();
    // The server works with the client's tables, which go with it.
    while (mEngine->http->Pending()) Frame();
    listener.End();
    Frame();
    // The monkey may have asked for the end of its account.
    server.With([](Realm& realm) {
        for (auto& [uid, account] : realm.accounts.All()) {
            if (account.deletion) realm.accounts.Find(uid)->deletion = nullptr;
        }
    });
    Start();
    GetIn();
}

std::string MonkeyTest::DifferencesNow() {
    while (mEngine->http->Pending()) Frame();
    auto& data = UserDataManager::I();
    // The season's screen asks for its own record. The quests' counts are compared below.
    std::set<std::string> except{"userQuestInfo.questInfos.currentValue", "userSeasonRankInfo"};
    // The client learns of an expired session only with its next call.
    server.WithAccount(data.user_id, [&](Account& account) {
        if (account.user->session_id.empty()) except.insert("session_id");
    });
    std::string text = DifferencesFrom(server, data.user_id, except);
    server.WithAccount(data.user_id, [&](Account& account) {
        for (auto& truth : account.user->userQuestInfo.questInfos) {
            auto row = tc_quest::Of(*truth);
            auto known = FindHeld<QuestInfo>(*data.userInfo, truth->group_id);
            if (!row || !known || known->currentValue == truth->currentValue) continue;
            // The client counts monsters and seconds, and tells the server later.
            if (row->IsClientSide() && known->currentValue > truth->currentValue) continue;
            text += fmt::format("client: {}\nserver: {}\n", ToJson(*known), ToJson(*truth));
        }
    });
    return text;
}

std::string MonkeyTest::Differences() {
    // Calls that have queued up would take too long.
    ReplyLine::delay = {};
    // The daily refresh is asked for every ten seconds.
    for (int second = 0; second < 15 && DifferencesNow() != ""; ++second) Frames(60);
    return DifferencesNow();
}

void MonkeyTest::Note(std::string step) {
    step = fmt::format("{} at {:.2f}: {}", mSteps, Clock::I().RealNow(), step);
    if (Setting("MONKEY_TRACE", 0)) std::cerr << step << '\n';
    mStory.push_back(std::move(step));
    if (mStory.size() > 12) mStory.pop_front();
}

std::string MonkeyTest::Story() {
    std::string picture = fmt::format("monkey-{}-{}", GetParam().name, Setting("MONKEY_SEED", 1)), story;
    Photograph(picture);
    for (auto& step : mStory) story += "\n  " + step;
    return story + "\n  see build/pictures/" + picture + ".png";
}

// Game time waits for the server, unless its replies are held back.
void MonkeyTest::Frames(int count) {
    while (count-- > 0) {
        mHoldsReplies ? mEngine->Step(1 / 60.) : Frame();
        if (mMishapFrames > 0 && --mMishapFrames == 0) EndMishap();
    }
}

void MonkeyTest::Step() {
    ++mSteps;
    LogCapture log;
    SpoilSomeReplies();
    const std::pair<int, std::function<void()>> deeds[] = {
        {600, [&] { Explore(); }},
        {40, [&] { Touch(20 + Roll(120)); }},
        {40, [&] { TapTwice(); }},
        {20, [&] { TapOnAndOn(); }},
        {60, [&] { FollowTheArrow(); }},
        {std::getenv("MONKEY_VISIT") ? 80 : 8, [&] { VisitAScreen(); }},
        {60, [&] { Drag(); }},
        {50, [&] { TwoFingers(); }},
        {50, [&] { Note("back"), Hand::Back(); }},
        {15, [&] { Note("wait"), Frames(60 * Roll(12)); }},
        {8, [&] { Resize(); }},
        {8, [&] { Note("look"), mEngine->Picture(); }},
        {10, [&] { EnterAMode(); }},
        {20, [&] { Decide(); }},
        {GetParam().trouble == Trouble::Mishaps ? 40 : 0, [&] { Mishap(); }},
    };
    int total = 0;
    for (auto& [weight, deed] : deeds) total += weight;
    int roll = Roll(total);
    std::ranges::find_if(deeds, [&](auto& deed) { return (roll -= deed.first) < 0; })->second();
    if (Input::I().Focus() && Roll(4)) Write();
    Frames(OneOf({0, 1, 2, 8, 15, 15, 30}));
    if (mEngine->HasQuit()) Note("start again"), Restart();
    for (auto& line : log.Lines()) {
        // A mishap spoils downloads too, and the game is right to call that an error.
        bool isExpected = GetParam().trouble != Trouble::None && line.text.starts_with("the patch failed");
        EXPECT_TRUE(line.level != LogLevel::Error || isExpected) << line.text << Story();
    }
}

// ---- The hand ----

// Screens are full of pictures of rewards that all open the same popup. They count as one thing, unless they are claimed.
std::string KindOf(const RectTransform& rect) {
    bool isPicture = rect.Host().Get<RewardSlot>() && !rect.Host().GetAbove<StepRewardSlot>();
    return isPicture ? "a reward" : rect.Path();
}

// What was seldom touched comes first, so that the monkey gets deep into the screens.
Target MonkeyTest::Pick() {
    std::multimap<int, std::pair<Canvas*, RectTransform*>> choices;
    for (Canvas* canvas : Canvas::Shown()) {
        for (auto* rect : canvas->Host().GetAllBelow<RectTransform>()) {
            if (!TakesPresses(rect->Host())) continue;
            int touches = mTouches[KindOf(*rect)];
            choices.insert({(1 + Roll(100)) * (1 + touches), {canvas, rect}});
        }
    }
    for (auto& [order, choice] : choices) {
        auto [canvas, rect] = choice;
        Rect area = rect->Area();
        Vec2 point{area.x + area.w * float(10 + Roll(80)) / 100, area.y + area.h * float(10 + Roll(80)) / 100};
        Vec2 pixel = canvas->ToScreen(rect->Host().WorldPlace() * point);
        Object* hit = Hand::At(pixel);
        if (!hit || !hit->IsWithin(rect->Host())) continue;
        mTouchesOfLastPick = mTouches[KindOf(*rect)]++;
        return {rect->Path(), pixel};
    }
    return {"nothing", Anywhere()};
}

bool MonkeyTest::CloseAScreen() {
    for (Canvas* canvas : Canvas::Shown()) {
        for (auto* button : canvas->Host().GetAllBelow<Button>()) {
            if (button->click != "CloseUI" && button->Host().name != "btn_close") continue;
            Vec2 pixel =
                canvas->ToScreen(button->Host().WorldPlace() * button->Host().Get<RectTransform>()->Area().Center());
            Object* hit = Hand::At(pixel);
            if (!hit || !hit->IsWithin(button->Host())) continue;
            Note("close " + button->Path());
            Input::I().Press(0, pixel);
            Input::I().Release(0, pixel);
            return true;
        }
    }
    return false;
}

// Taps something. Where it has been often, the monkey soon loses interest and goes elsewhere.
void MonkeyTest::Explore() {
    if (std::getenv("MONKEY_VISIT") && IsInBasicStage() && Sees("btn_menu")) return VisitAScreen();
    if (mTouchesOfLastPick < 2 || Roll(2)) return Touch(OneOf({0, 1, 3}));
    mTouchesOfLastPick = 0;
    if (Sees("mUnlock")) return Drag();
    if (AppManager::I().GetActiveUICount()) return Note("back"), Hand::Back();
    if (!CloseAScreen()) VisitAScreen();
}

void MonkeyTest::Touch(int frames) {
    Target target = Pick();
    Note(fmt::format("press for {} frames {}", frames, target.path));
    Input::I().Press(0, target.pixel);
    Frames(frames);
    Input::I().Release(0, target.pixel);
}

void MonkeyTest::TapTwice() {
    Target target = Pick();
    Note("tap twice " + target.path);
    for (int i = 0; i < 2; ++i) {
        Input::I().Press(0, target.pixel);
        Input::I().Release(0, target.pixel);
        Frames(Roll(4));
    }
}

// Taps one thing, or follows the arrow, 3 to 8 times a second.
void MonkeyTest::TapOnAndOn() {
    Target target = Pick();
    bool follows = Roll(2);
    Note("tap on and on " + (follows ? "where the arrow points" : target.path));
    ImpatientFinger finger(3 + Roll(6),
                           [&] { return follows ? ImpatientFinger::Arrow() : ImpatientFinger::Tap(target.pixel); });
    for (int frames = 60 + Roll(180); frames > 0; --frames) Frames(1), finger.Play();
}

void MonkeyTest::Drag() {
    Target target = Pick();
    Note("drag " + target.path);
    // The way out of sleep is a long drag to the right.
    Vec2 by = Roll(2) ? Vec2{600, 0} : Anywhere() - target.pixel;
    Input::I().Press(0, target.pixel);
    for (int i = 1; i <= 6; ++i) {
        Input::I().Move(0, target.pixel + by * (float(i) / 6));
        Frames(1);
    }
    Roll(8) ? Input::I().Release(0, target.pixel + by) : Input::I().CancelAll();
}

// One finger stays down while the other taps, or while the back key is pressed.
void MonkeyTest::TwoFingers() {
    Target first = Pick(), second = Pick();
    Note(fmt::format("two fingers on {} and {}", first.path, second.path));
    Input::I().Press(0, first.pixel);
    Frames(OneOf({0, 2, 40}));
    Input::I().Press(1, second.pixel);
    if (!Roll(5)) Hand::Back();
    Input::I().Release(1, second.pixel);
    Frames(OneOf({0, 0, 2, 40}));
    Input::I().Release(0, first.pixel);
}

void MonkeyTest::FollowTheArrow() {
    for (auto [mark, by] : {std::pair{"guide_tap", Vec2{}}, {"guide_hold", {}}, {"guide_drag", {120, 0}}}) {
        auto marks = Hand::Shown(mark);
        if (marks.empty()) continue;
        Note("follow the arrow");
        listener.Run(Hand::Touch(marks[0]->GetAbove<Canvas>()->ToScreen(marks[0]->WorldPosition()), 0.6f, by));
        return Frames(40);
    }
}

// Touches alone seldom get back to the lobby and through its menu.
void MonkeyTest::VisitAScreen() {
    if (!IsInBasicStage()) return;
    for (int screens = 0; screens < 5 && AppManager::I().GetActiveUICount(); ++screens) Hand::Back(), Frames(2);
    if (!Sees("btn_setting")) TapOn("btn_menu"), Frames(20);
    std::vector<std::string> ways{"btn_chat"};
    for (Canvas* canvas : Canvas::Shown()) {
        for (auto* button : canvas->Host().GetAllBelow<LobbyButton>()) ways.push_back(button->Host().name);
    }
    std::string way = ways[size_t(Roll(int(ways.size())))];
    if (const char* chosen = std::getenv("MONKEY_VISIT")) way = chosen;
    Note("visit " + way);
    if (!Sees(way) && Sees("btn_setting")) Hand::Back(), Frames(2);
    TapOn(way);
}

void MonkeyTest::TapOn(const std::string& name) {
    if (auto pixel = Hand::Find(name)) Input::I().Press(0, *pixel), Input::I().Release(0, *pixel);
}

void MonkeyTest::Write() {
    std::string text = OneOf({"", " ", "mina", "/coupon WELCOME", "바나나", "<b>{0}</color>",
                              "👨‍👩‍👧 '\"\\", "-1", "99999999999999999999"});
    Note("write " + text);
    if (Roll(3)) Input::I().Key(EditKey::SelectAll);
    Input::I().Type(text);
    if (Roll(2)) Input::I().Key(EditKey::Enter);
}

void MonkeyTest::Resize() {
    auto [width, height] =
        OneOf<std::pair<int, int>>({{1280, 720}, {1024, 768}, {1680, 720}, {1920, 1080}, {400, 900}, {64, 48}});
    Note(fmt::format("resize to {}x{}", width, height));
    dynamic_cast<SoftwareRenderer&>(*mEngine->renderer).Resize(width, height);
}

// ---- The battle ----

void MonkeyTest::EnterAMode() {
    if (!IsInGame() || Scene().CurContent() != BasicStage) return;
    eContentType type =
        OneOf({RazizBankStage, JJMedicineStage, ZazodaExpressStage, SpacePoliceStage, GameCenterStage, PuzzleStage,
               ClanDungeonStage, LimitDungeonZoffle, LimitDungeonQuillo, ZirevBigBossStage, PromotionBigBossStage,
               SeasonRankBigBossStage, ClanRaidBigBossStage, PvpStage, EventZedadaCardStage});
    Note(fmt::format("enter {}", NameOf(type)));
    listener.Run(EnterAsItsScreenDoes(type));
}

Task<> MonkeyTest::EnterAsItsScreenDoes(eContentType type) {
    if (type == EventZedadaCardStage) {
        Network::SendEnterEventZedada(false);
        co_return;
    }
    // What a fight that is paid for needs once the battlefield is free.
    std::function<bool()> prepare;
    if (type == SeasonRankBigBossStage) {
        if (!co_await Network::SendGetMySeasonRankInfo()) co_return;
        auto entry = co_await Network::SendEnterSeasonRankStage(false, false);
        if (!entry) co_return;
        prepare = [entry] {
            Scene().RankBossTid = entry->targetBossTid;
            Scene().RankBossBgTid = entry->targetBossBgTid;
            return true;
        };
    }
    if (type == ClanRaidBigBossStage || type == ClanDungeonStage) {
        if (!co_await Network::SendGetMyClanInfo()) co_return;
    }
    if (type == ClanRaidBigBossStage) {
        if (!co_await Network::SendEnterClanRaid()) co_return;
        prepare = [] { return true; };
    }
    if (type == PvpStage) {
        if (!co_await Network::SendEnterPvp(false, 0)) co_return;
        prepare = [] { return Scene().enemyInfo != nullptr; };
    }
    bool takesLevel = type == ClanDungeonStage || type == PromotionBigBossStage;
    int tid = takesLevel ? 1 : int(type);
    prepare ? StartPaidFight(type, tid, prepare) : GlobalEvent::ChangeContent(type, tid, true, true);
    AppManager::I().CloseAllUI();
}

// Fights would seldom come to their ends otherwise.
void MonkeyTest::Decide() {
    // Nobody can be hurt in the card event.
    auto isFought = [] { return IsInGame() && Scene().CurContent() != EventZedadaCardStage; };
    if (!isFought()) return;
    if (Roll(4) == 0 && Scene().monsters.AnyStands()) {
        Note("the heroes fall");
        for (Player* hero : MyTeam().Heroes()) {
            if (!hero->IsDead()) hero->TakeDamage(hero->GetUnitStat().curHp);
        }
        return;
    }
    Note("the monsters fall");
    for (int round = 0; round < 20 && isFought() && !Scene().CurStageCtrl()->IsOver(); ++round) {
        for (Monster* monster : Scene().monsters.GetAllMonsters()) {
            if (monster->IsTarget && !monster->IsDead()) monster->TakeDamage(monster->GetUnitStat().curHp);
        }
        Frames(20);
    }
}

// ---- The server's bad days ----

void MonkeyTest::Mishap() {
    EndMishap();
    // Some mishaps end with a new sign-in, which would cover up what the earlier ones have left.
    if (Roll(2) && IsInBasicStage() && !Session::I().isDisconnect && !Sees("mBtn1")) {
        std::string differences = Differences();
        // A mode has presets of its own.
        if (IsInBasicStage() && !Sees("mBtn1")) EXPECT_EQ(differences, "") << Story();
    }
    mMishapFrames = OneOf({20, 60, 200, 600});
    switch (Roll(16)) {
        case 0:
        case 1:
        case 2: {
            using enum eResult;
            eResult result = OneOf({invalid_request, invalid_request, not_enough_resource, tran_error_retry,
                                    invalid_request_not_show_popup, missmatch_resource_version});
            Note(fmt::format("the server says {} for {} frames", NameOf(result), mMishapFrames));
            return server.RefuseAll(result);
        }
        case 3:
            return SpoilReplies("garbles", [](auto& reply) { reply.body.resize(reply.body.size() / 2); });
        case 4:
            return SpoilReplies("hangs up", [](auto& reply) { reply.hangUp = true; });
        case 5:
            Note("the sessions expire");
            return server.ExpireSessions();
        case 6:
            Note("the server is down");
            mIsServerDown = true;
            return server.Stop();
        case 7:
            return PassMidnight();
        case 8:
            if (Roll(3) == 0) Note("the game is closed and started again"), Restart();
            return;
        default:
            mHoldsReplies = true;
            return SpoilReplies("is late", [this](auto&) { mHoldsReplies.wait(true); });
    }
}

void MonkeyTest::SpoilReplies(std::string how, std::function<void(HttpServer::Reply&)> spoil) {
    Note(fmt::format("the server {} for {} frames", how, mMishapFrames));
    server.Spoil("", std::move(spoil));
}

void MonkeyTest::SpoilSomeReplies() {
    if (GetParam().trouble == Trouble::Phone) ReplyLine::delay = {80, 400};
    if (int slow = Setting("MONKEY_SLOW", 0)) ReplyLine::delay = {slow, slow * 4};
    if (GetParam().trouble == Trouble::BadLine) {
        server.Spoil("", [this](auto& reply) {
            auto roll = mServerDice() % 12;
            if (roll == 0) reply.body.resize(reply.body.size() / 2);
            reply.hangUp = roll == 1 || roll == 2;
        });
    }
    if (GetParam().trouble == Trouble::Gaps) {
        server.Spoil("", [this](auto& reply) {
            // A player without his heroes is nobody to play with.
            bool isLogin = reply.body.find("chat_server_url") != std::string::npos;
            if (reply.body.starts_with(R"({"result":)") && !isLogin && mServerDice() % 2)
                LeaveAGap(reply.body, mServerDice);
        });
    }
}

// The device sleeps until a moment before midnight.
void MonkeyTest::PassMidnight() {
    Note("midnight comes");
    std::chrono::seconds time;
    server.With([&](Realm& realm) {
        time = 1s * ((realm.Today().Date() + std::chrono::days(OneOf({1, 1, 6})) - realm.Today()) / 1s);
        realm.operation.sessionSeconds = INT_MAX;
    });
    // The server's clock follows with the next call.
    Clock::I().SetDate(Clock::I().Date() + time);
}

void MonkeyTest::EndMishap() {
    mMishapFrames = 0;
    mHoldsReplies = false;
    mHoldsReplies.notify_all();
    if (std::exchange(mIsServerDown, false)) server.Start();
    while (mEngine && mEngine->http->Pending()) mEngine->http->Poll(1ms);
    server.Spoil("", nullptr);
    server.RefuseAll(eResult::success);
}

// ---- The sensible player ----

bool MonkeyTest::FindsTheWayBack() {
    EndMishap();
    dynamic_cast<SoftwareRenderer&>(*mEngine->renderer).Resize(1280, 720);
    for (int second = 0; second < 400; ++second) {
        Frames(60);
        if (mEngine->HasQuit()) Restart();
        if (IsInBasicStage() && Sees("btn_menu") && Sees("btn_growth") && !AppManager::I().GetActiveUICount())
            return true;
        auto ways = {"mBtn2",    "mBtn1",     "btn_cancel_delete", "btn_reconnect",   "btn_connect",
                     "btnGuest", "btn_story", "btn_show_ui",       "obj_content_exit"};
        auto way = std::ranges::find_if(ways, Sees);
        if (Sees("mUnlock")) {
            Play(Hand::Drag("mUnlock", {600, 0}));
        } else if (second % 4 == 1) {
            Hand::Back();
        } else if (second % 16 == 15) {
            Touch(1);
        } else if (way == ways.end()) {
            CloseAScreen();
        } else {
            // A question is answered with no, and if it comes again with yes.
            Play(Hand::Tap(second % 4 && Sees("mBtn1") ? "mBtn1" : *way));
        }
    }
    return false;
}

bool MonkeyTest::StagesGoOn() {
    bool hasBegun = false;
    Scope watch;
    GlobalEvent::RefreshStageInfoUI.Add(watch, [&](eContentType type, int) { hasBegun = type == BasicStage; });
    for (int second = 0; second < 300 && !hasBegun; ++second) {
        // The first stage waits until a new player has steered a hero.
        if (IsInGame() && FindHeld<QuestInfo>(MyTeam().User(), Const::MAIN_QUEST_GROUP_ID)->step < 3) FollowTheArrow();
        // What was under way may still ask something.
        if (second % 20 == 19 && !FindsTheWayBack()) return false;
        Frames(60);
    }
    return hasBegun;
}

bool MonkeyTest::MainQuestGoesOn() {
    int step = MainStep();
    for (double end = Clock::I().RealNow() + 1200; Clock::I().RealNow() < end; Frames(20)) {
        if (MainStep() > step) return true;
        // The arrow doesn't lead out of messages and sleep.
        if ((Sees("mBtn1") || Sees("mUnlock")) && Hand::Shown("guide_tap").empty() && !FindsTheWayBack()) break;
        // Nor does it point at a price that can't be paid, as that of a hundred levels at once.
        if (Sees("count_0") && Hand::Shown("guide_tap").empty() && Hand::Shown("guide_hold").empty())
            Play(Hand::Tap("count_0"));
        FollowTheArrow();
    }
    return false;
}

TEST_P(MonkeyTest, LeavesTheGameAlive) {
    constexpr int stretch = 250;
    for (int left = Setting("MONKEY_STEPS", stretch); left > 0 && !HasFailure(); left -= stretch) {
        for (int i = 0; i < stretch && !HasFailure(); ++i) Step();
        ASSERT_TRUE(FindsTheWayBack()) << Story();
        ASSERT_TRUE(StagesGoOn()) << Story();
        if (GetParam().trouble != Trouble::Gaps) EXPECT_EQ(Differences(), "") << Story();
        if (GetParam().means == Means::New) ASSERT_TRUE(MainQuestGoesOn()) << "step " << MainStep() << Story();
    }
    Restart();
    EXPECT_EQ(Differences(), "");
}

INSTANTIATE_TEST_SUITE_P(
    , MonkeyTest,
    testing::Values(Outing{"New", Means::New, Trouble::Mishaps}, Outing{"Poor", Means::Poor, Trouble::Mishaps},
                    Outing{"Grown", Means::Grown, Trouble::Mishaps}, Outing{"Calm", Means::Grown, Trouble::None},
                    Outing{"Phone", Means::Grown, Trouble::Phone}, Outing{"BadLine", Means::Grown, Trouble::BadLine},
                    Outing{"Gaps", Means::Grown, Trouble::Gaps}),
    [](auto& info) { return info.param.name; });

}  // namespace
