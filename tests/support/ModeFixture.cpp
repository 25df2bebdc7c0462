/*
 * Takes the player through content modes in the running game. Give and SetCleared write a value
 * twice, to the account on the server and into the client's records, so both sides agree without a
 * call; Have and HaveOnServer then read one side each. The methods of the run play frames until
 * the stage controller reaches the wanted state, and return false when it doesn't in time. Spoiled
 * replies and a search through the active objects serve the checks on errors and screens.
 */
#include "tests/support/ModeFixture.h"

#include "engine/draw/Pixels.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "server/Caller.h"

// ---- The player ----

void ModeFixture::OnServer(const std::function<void(Caller&)>& change) {
    // The account is found by the uid that the client's team carries, so the player must be in the
    // game already.
    int64_t uid = MyTeam().User().uid;
    server.With([&](Realm& realm) {
        Caller caller(realm, *realm.accounts.Find(uid));
        change(caller);
    });
}

void ModeFixture::Give(eSubTypeResource type, const BigInteger& amount) {
    OnServer([&](Caller& caller) { caller.SetResource(type, amount); });
    Merge(std::make_shared<ResourceInfo>(ResourceInfo{type, amount}));
}

void ModeFixture::SetCleared(eContentType type, int level) {
    OnServer([&](Caller& caller) { HeldOrNew<ContentInfo>(caller.user, type)->level = level; });
    Merge(std::make_shared<ContentInfo>(ContentInfo{type, level}));
}

void ModeFixture::BeginNextDay() {
    int64_t tomorrow = 0;
    server.With([&](Realm& realm) {
        // Set before the clock jumps, so that the day that passes doesn't end the session. It
        // stays so for the rest of the test.
        realm.operation.sessionSeconds = INT_MAX;
        realm.operation.clockAhead += 24 * 3600;
        // Read after the shift, so the client lands on the same time of day, 86,400 s later.
        tomorrow = realm.Now();
    });
    TimeManager::I().Correct(tomorrow);
}

BigInteger ModeFixture::Have(eSubTypeResource type) {
    return ResourceInfoExtension::GetAmount(type);
}

BigInteger ModeFixture::HaveOnServer(eSubTypeResource type) {
    BigInteger amount;
    OnServer([&](Caller& caller) { amount = caller.Have(type); });
    return amount;
}

int ModeFixture::Cleared(eContentType type) {
    return ContentInfoExtension::GetClearedLevel(type);
}

// ---- The run ----

bool ModeFixture::Enter(eContentType type, std::optional<int> tid) {
    // A change of content that is still under way has to end first, or this one would run into it.
    if (!PlayUntil([] { return !Scene().IsChangeContent(); })) return false;
    // Without a tid the number of the mode itself serves as one.
    GlobalEvent::ChangeContent(type, tid.value_or(int(type)), true, true);
    AppManager::I().CloseAllUI();
    return Fights(type);
}

bool ModeFixture::Fights(eContentType type) {
    return PlayUntil([type] {
        auto* run = Scene().CurStageCtrl();
        // The content is compared too, so a fight that still runs in the mode being left doesn't
        // count. Between two stages there may be no controller at all.
        return Scene().CurContent() == type && run && run->IsFighting() && !run->IsOver();
    });
}

void ModeFixture::Slay() {
    for (Monster* monster : Scene().monsters.GetAllMonsters()) {
        // A blow of exactly the hit points that are left. It goes through TakeDamage, so the game
        // itself deals with the death.
        if (monster->IsTarget && !monster->IsDead()) monster->TakeDamage(monster->GetUnitStat().curHp);
    }
    Frame();
}

bool ModeFixture::SlayUntilOver(double seconds) {
    // A stage whose controller is already gone counts as over too.
    auto isOver = [] { return !Scene().CurStageCtrl() || Scene().CurStageCtrl()->IsOver(); };
    // Slay is the loop's step and plays a frame, which moves the time on and lets new monsters
    // appear for the next round. A run that is already over returns true without a blow.
    for (double end = Clock::I().RealNow() + seconds; !isOver(); Slay()) {
        if (Clock::I().RealNow() > end) return false;
    }
    return true;
}

void ModeFixture::Protect() {
    listener.Run(KeepHeroesWhole());
}

// Stats are reckoned anew with every buff, so once is not enough.
Task<> ModeFixture::KeepHeroesWhole() {
    // 10 to the power of 30 is far beyond 64 bits, so it is parsed from text.
    const BigInteger plenty = *BigInteger::Parse("1" + std::string(30, '0'));
    for (;; co_await NextFrame()) {
        for (Player* hero : MyTeam().Heroes()) {
            UnitStat& stat = hero->GetUnitStat();
            // The dead are left as they are, so Protect must be called before a hero falls.
            // Current and maximum points are set together, which keeps the hero at full health.
            if (!hero->IsDead()) stat.curHp = stat.viewMaxHp = stat.maxHp = plenty;
        }
    }
}

bool ModeFixture::ComesBack(double seconds) {
    return PlayUntil(
        [this] {
            // The condition also acts: each time it is asked, it confirms a message that can be
            // touched.
            if (Sees("mBtn1")) Tap("mBtn1");
            return Scene().CurContent() == eContentType::BasicStage && Scene().CurStageCtrl() &&
                   !Scene().IsChangeContent();
        },
        seconds);
}

// ---- The server ----

void ModeFixture::Refuse(const std::string& path) {
    // The whole body is replaced, so nothing but the result reaches the client. The doubled braces
    // are fmt's way to write single ones: the body reads {"result":N}.
    server.Spoil(path,
                 [](auto& reply) { reply.body = fmt::format(R"({{"result":{}}})", int(eResult::invalid_request)); });
}

void ModeFixture::Silence(const std::string& path) {
    // A reply still arrives, but its body isn't JSON, so the client can't read a result from it.
    server.Spoil(path, [](auto& reply) { reply.body = "<html>"; });
}

// ---- Screens ----

static Object* Search(Object& object, std::string_view path) {
    // An inactive object hides all that is below it.
    if (!object.IsActive()) return nullptr;
    size_t slash = path.find('/');
    // A match uses up the first part of the path, and the rest may lie at any depth below: after
    // "Popup" in "Popup/txt_name", any active "txt_name" under it will do. The path is a copy, so
    // when this branch fails, the caller goes on to the siblings with its own part unchanged.
    if (object.name == path.substr(0, slash)) {
        if (slash == path.npos) return &object;
        path.remove_prefix(slash + 1);
    }
    for (auto& child : object.Children()) {
        if (Object* found = Search(*child, path)) return found;
    }
    return nullptr;
}

Object* ModeFixture::FindShown(std::string_view path) {
    for (auto* scene : World::I().Scenes()) {
        for (auto& root : scene->Roots()) {
            if (Object* found = Search(*root, path)) return found;
        }
    }
    return nullptr;
}

bool ModeFixture::Shows(std::string_view path, double seconds) {
    return PlayUntil([path] { return IsShown(path); }, seconds);
}

// Gives an empty string when the element isn't shown or has no text, so a test that expects ""
// should also check IsShown.
std::string ModeFixture::TextOf(std::string_view path) {
    Object* element = FindShown(path);
    Text* text = element ? element->GetBelow<Text>() : nullptr;
    return text ? text->text : "";
}

void ModeFixture::Photograph(const std::string& name) {
    auto file = EncodePng(mEngine->Picture());
    std::filesystem::create_directories("build/pictures");
    TempFolder::Write("build/pictures/" + name + ".png", std::string(file.begin(), file.end()));
}
