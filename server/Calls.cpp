#include "server/Calls.h"

std::map<std::string, Calls::Function>& Calls::All() {
    static std::map<std::string, Function> all;
    return all;
}

std::optional<std::string> Calls::Answer(Realm& realm, const std::string& path, std::string_view request) {
    auto found = All().find(path);
    if (found == All().end()) return std::nullopt;
    return found->second(realm, request);
}

Caller Calls::Identify(Realm& realm, std::string_view session) {
    auto* account = realm.FindSession(session);
    if (!account) throw Refusal{eResult::expired_session_id};
    return {realm, *account, *account->user};
}

eResult Calls::Run(Realm& realm, const std::function<eResult()>& call) {
    eResult result;
    try {
        result = call();
        if (result == eResult::success) realm.accounts.Save();
    } catch (const Refusal& refusal) {
        result = refusal.result;
    } catch (const JsonError& error) {
        Log::Warning("a request can't be read: {}", error.what());
        result = eResult::invalid_request;
    } catch (const std::exception& error) {
        Log::Error("a call failed: {}", error.what());
        result = eResult::unknown_error;
    }
    if (result != eResult::success) realm.accounts.Restore();
    return result;
}
