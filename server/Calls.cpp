/*
 * Finds the function for a path, runs it, and either stores all its changes or undoes them. For a
 * signed-in player, the registered AnswerWith calls Identify, then the function, then Complete,
 * which fills the reply's fields by name and type. Answer saves once the reply is finished; an
 * exception from any of these steps leads to Restore and a reply with just a result code.
 */
#include "server/Calls.h"

#include "server/shop/Offers.h"

std::map<std::string, Calls::Call>& Calls::All() {
    static std::map<std::string, Call> all;
    return all;
}

std::vector<std::string> Calls::Paths() {
    std::vector<std::string> paths;
    for (auto& [path, call] : All()) {
        // Paths without this prefix can still be answered but aren't listed.
        if (path.starts_with("api/")) paths.push_back(path);
    }
    return paths;
}

std::optional<std::string> Calls::Answer(Realm& realm, const std::string& path, std::string_view request) {
    auto found = All().find(path);
    if (found == All().end()) return std::nullopt;
    eResult result;
    try {
        std::string reply = found->second.answer(found->second.function, realm, request);
        // Comes after the reply has been written as JSON, so that a failure in writing it still
        // undoes the call. If saving itself fails, the handlers below take over.
        realm.database.Save();
        return reply;
    } catch (const Refusal& refusal) {
        // A refusal is an expected answer, so it isn't logged.
        result = refusal.result;
    } catch (const JsonError& error) {
        Log::Warning("a request to {} can't be read: {}", path, error.what());
        result = eResult::invalid_request;
    } catch (const std::exception& error) {
        Log::Error("{} failed: {}", path, error.what());
        result = eResult::unknown_error;
    }
    realm.database.Restore();
    return ToJson(DefaultRes{result});
}

Caller Calls::Identify(Realm& realm, std::string_view session) {
    auto* account = Require(realm.FindSession(session), eResult::expired_session_id);
    realm.BeginDay(*account);
    return {realm, *account};
}

void Calls::CheckClient(const Realm& realm, const ClientVersionInfo& client) {
    realm.CheckVersion(client);
    realm.CheckResources(client);
}

namespace {

// Gives access to the fields of a reply of any class by name.
struct AnyReply {
    const ClassInfo& description;
    void* record;

    // The field of this name; null if there is none or it has another type.
    template <class T>
    T* Get(std::string_view name) const {
        auto* field = description.Find(name);
        // Comparing addresses is enough to know the type, and only this makes the cast valid.
        return field && field->type == &typeOf<T> ? static_cast<T*>(field->In(record)) : nullptr;
    }
    // Sets the field of this name, whether it is a plain value or a shared pointer. Returns false if there is none.
    template <class T>
    bool Fill(std::string_view name, const T& value) const {
        auto* plain = Get<T>(name);
        if (plain) *plain = value;
        auto* shared = Get<Shared<T>>(name);
        // A pointer that the call has set is kept, whereas a plain field is overwritten. Both
        // count as filled.
        if (shared && !*shared) *shared = std::make_shared<T>(value);
        return plain || shared;
    }
};

}  // namespace

void Calls::Complete(Caller& caller, const ClassInfo& description, void* record) {
    // Has to come first, because hooks may still change what is reported below.
    caller.Settle();
    AnyReply reply{description, record};
    auto untold = caller.totals;
    if (!caller.paid.empty()) {
        auto& first = *caller.paid.front();
        // Spent is tried only if the field isn't a ResourceInfo. Once either fits, the first
        // resource is told and needn't appear again.
        if (reply.Fill("resourceInfo", ResourceInfo{first.sub_type, caller.Have(first.sub_type)}) ||
            reply.Fill("resourceInfo", Spent{first.sub_type, first.GetValue()})) {
            std::erase_if(untold, [&](auto& total) { return total->sub_type == first.sub_type; });
        }
    }
    if (auto* totals = reply.Get<Records<ResourceInfo>>("resourceInfos")) {
        // Emptying untold keeps these totals from being repeated in the rewards.
        for (auto& total : std::exchange(untold, {})) Mention(*totals, total);
    }
    if (caller.adInfo) reply.Fill("adInfo", *caller.adInfo);
    // A single field opens one offer at most, a list opens all that are due, and a reply without
    // newBV opens none.
    if (auto* offer = reply.Get<Shared<BillingView>>("newBV")) *offer = Offers::OpenNext(caller);
    if (auto* offers = reply.Get<Records<BillingView>>("newBV")) {
        while (auto offer = Offers::OpenNext(caller)) offers->push_back(offer);
    }

    // Data for which the reply has no field is sent as part of its rewards.
    auto& rewards = caller.rewardResult;
    for (auto& total : untold) Mention(rewards.curStackReward.resourceInfos, total);
    if (!reply.Fill("questUpdateInfo", caller.questUpdateInfo)) rewards.questUpdateInfo = caller.questUpdateInfo;
    // Comes last because Fill copies the rewards, which must already hold the totals and quests.
    reply.Fill("rewardResult", rewards);
}
