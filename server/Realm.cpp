#include "server/Realm.h"

#include "engine/device/Bytes.h"
#include "engine/reflect/Json.h"
#include "game/util/UtiltyHelper.h"
#include "server/Caller.h"

using std::chrono::seconds, std::chrono::system_clock;

Realm::Realm(const std::filesystem::path& folder, Operation how)
    : operation(std::move(how)),
      database(folder / "realm.db"),
      accounts(Owned<Account>()),
      mClockLeads(Kept<ClockLead>()) {
    seconds utc(MachineTime());
    mTimeZone = (DateTime::Local(system_clock::time_point(utc)) - DateTime(utc)) / seconds(1);
}

int64_t Realm::MachineTime() const {
    int64_t utc = operation.playedTime.value_or(system_clock::now().time_since_epoch() / seconds(1));
    return utc + mTimeZone + operation.clockAhead;
}

static constexpr int64_t day = 24 * 60 * 60;

static int64_t SecondsOf(const auto* lead) {
    return lead ? lead->seconds : 0;
}

int64_t Realm::Now() const {
    return MachineTime() + SecondsOf(mClockLeads.Look(1));
}

// Whether somebody has signed in to this account, as nobody does to the computer-made ones. Who has asked for its deletion
// has no session any more.
static bool WasVisited(const Account& account) {
    return !account.user->session_id.empty() || account.deletion;
}

void Realm::SetClock() {
    int64_t latest = 0, lastVisit = 0;
    for (auto& [uid, account] : accounts.All()) {
        int64_t date = std::max(account.dayBegan, LastSeenOf(*account.user));
        latest = std::max(latest, date);
        if (WasVisited(account)) lastVisit = std::max(lastVisit, date);
    }
    SetLead(latest);
    JudgeDate(lastVisit);
}

void Realm::SetLead(int64_t latest) {
    int64_t machine = MachineTime(), before = SecondsOf(mClockLeads.Look(1)), lead = before;
    // How far the machine's clock is behind the latest date; and how long ago that was, if the clock is still as wrong as
    // it was then.
    int64_t missing = latest - machine, pause = lead - missing;
    bool isNextDay = machine / day > latest / day, isStart = !std::exchange(mHasStarted, true);
    if (missing <= 0 && (lead >= day || isNextDay)) {
        // Nothing is missing: the clock was put right.
        lead = 0;
    } else if (isStart && lead < day) {
        // Nobody has signed in since the start, so the clock can be put back without confusing a client. It goes no further
        // than to this day's beginning, because players have already had the gifts of the day before.
        int64_t startOfDay = (machine + lead) / day * day;
        lead = std::max<int64_t>({missing, startOfDay - machine, 0});
    }
    // Less is missing than the pause would be long: the clock was put almost right.
    if (missing > 0 && pause > std::max(2 * day, missing)) lead = 0;
    // The server's clock never goes back.
    lead = std::max(lead, missing);

    if (lead == before) return;
    mClockLeads.Get(1).seconds = lead;
    database.Save();
}

void Realm::JudgeDate(int64_t lastVisit) {
    // A wrong clock is mostly off by a month or by years, but hardly anybody stays away for so long.
    constexpr int64_t longAbsence = 3 * 7 * day;
    if (!operation.asksForDate || lastVisit == 0 || Now() - lastVisit <= longAbsence) {
        mDate = Date::certain;
        mAskedOn.clear();
    } else if (mDate == Date::certain) {
        mDate = Date::doubtful;
    }
}

bool Realm::AsksForDate(const std::string& id) {
    if (mDate != Date::doubtful) return false;
    DateTime today = Today().Date();
    if (std::exchange(mAskedOn[id], today) == today) mDate = Date::confirmed;
    return mDate == Date::doubtful;
}

bool Realm::IsDamaged(std::string_view id) const {
    return accounts.HasDamaged("id", ToJson(std::string(id)));
}

Account* Realm::FindAccount(std::string_view id) {
    Require(!IsDamaged(id), eResult::unknown_db_error);
    Require(mDate != Date::doubtful, eResult::server_maintenance);
    for (auto& [uid, entry] : accounts.All()) {
        if (entry.id != id) continue;
        auto& account = accounts.Get(uid);
        if (!account.deletion || Today() < account.deletion->endDate) return &account;
        Caller caller(*this, account);
        Hook<Leaving>::Raise(caller, {});
        database.RemoveEverywhere(ownedPrefix, int64_t(uid));
        break;
    }
    return nullptr;
}

Account& Realm::CreateAccount(const std::string& id) {
    int64_t uid = accounts.NewUid(Const::userStartAID);
    Caller caller(*this, accounts.Get(uid) = {.id = id, .user = MakeNewUser(uid, Now())});
    Hook<Created>::Raise(caller, {});
    BeginDay(caller.account);
    return caller.account;
}

void Realm::BeginDay(Account& account) {
    DateTime last{std::chrono::seconds(account.dayBegan)}, today = Today();
    if (last.Date() >= today.Date()) return;
    auto monthOf = [](DateTime date) { return date.YearMonthDay().year() / date.YearMonthDay().month(); };
    NewDay day{account.dayBegan, UtiltyHelper::SelectWeeks(last) != UtiltyHelper::SelectWeeks(today),
               monthOf(last) != monthOf(today)};
    account.dayBegan = Now();
    Caller caller(*this, account);
    Hook<NewDay>::Raise(caller, day);
    caller.Settle();
}

void Realm::StartSession(Account& account) {
    account.user->session_id = ToHex(RandomBytes(16));
    mLastCalls[account.Uid()] = Now();
}

Account* Realm::FindSession(std::string_view session) {
    if (session.empty() || mDate == Date::doubtful) return nullptr;
    for (auto& [uid, account] : accounts.All()) {
        if (account.user->session_id != session) continue;
        int64_t& last = mLastCalls.try_emplace(uid, Now()).first->second;
        if (Now() - last >= operation.sessionSeconds) return nullptr;
        last = Now();
        if (Now() - LastSeenOf(*account.user) >= 60) Owned<LastSeen>().Get(uid).date = Now();
        return accounts.Find(uid);
    }
    return nullptr;
}

int64_t Realm::LastSeenOf(const UserInfo& user) {
    auto* seen = Owned<LastSeen>().Look(user.uid);
    return std::max(user.last_login_date, seen ? seen->date : 0);
}

const std::string& Realm::ResourceVersion(eAppBuildType build) const {
    Require(build != eAppBuildType::none && !NameOf(build).empty(), eResult::invalid_request);
    return ConstExtension::IsAOS(build) ? operation.versions.resourceVer_AOS : operation.versions.resourceVer_IOS;
}

void Realm::CheckVersion(const ClientVersionInfo& client) const {
    auto& allowed = operation.versions.allowVersion;
    if (!allowed.empty() && std::ranges::find(allowed, client.lastestVer) == allowed.end()) {
        throw Refusal{eResult::missmatch_client_version};
    }
}

void Realm::CheckResources(const ClientVersionInfo& client) const {
    auto& needed = ResourceVersion(client.buildType);
    if (needed != "0" && needed != client.resourceVer) throw Refusal{eResult::missmatch_resource_version};
}
