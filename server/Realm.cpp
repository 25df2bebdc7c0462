#include "server/Realm.h"

#include "engine/device/Bytes.h"

int64_t Realm::Now() const {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(now).count() + operation.clockAhead;
}

Account* Realm::FindAccount(std::string_view id) {
    for (auto& [uid, account] : accounts.All()) {
        if (account.id != id) continue;
        if (!account.deletion || Today() < account.deletion->endDate) return accounts.Find(uid);
        accounts.Remove(uid);
        break;
    }
    return nullptr;
}

Account& Realm::CreateAccount(const std::string& id) {
    return accounts.Add({.id = id, .user = MakeNewUser(accounts.NewUid(), Now())});
}

void Realm::StartSession(Account& account) {
    account.user->session_id = ToHex(RandomBytes(16));
    mLastCalls[account.Uid()] = Now();
}

Account* Realm::FindSession(std::string_view session) {
    if (session.empty()) return nullptr;
    for (auto& [uid, account] : accounts.All()) {
        if (account.user->session_id != session) continue;
        int64_t& last = mLastCalls.try_emplace(uid, Now()).first->second;
        if (Now() - last >= operation.sessionSeconds) return nullptr;
        last = Now();
        return accounts.Find(uid);
    }
    return nullptr;
}

const std::string& Realm::ResourceVersion(eAppBuildType build) const {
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
