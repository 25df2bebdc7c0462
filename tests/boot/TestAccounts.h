// The accounts of a phone, as a test wants them.
#pragma once

#include "engine/device/Services.h"

struct TestAccounts : SignInService {
    // Who is signed in, and who the player says to be next: empty for nobody, "broken" when that fails.
    std::string user, next;
    bool isPushed = false;
    int signIns = 0, signOuts = 0;

    Task<std::string> Start() override { co_return "Available"; }
    std::string UserId() const override { return user; }
    Task<std::string> SignIn(Account) override {
        ++signIns;
        if (next == "broken") throw std::runtime_error("no network");
        if (!next.empty()) user = next;
        co_return next;
    }
    Task<> SignOut() override {
        ++signOuts;
        user.clear();
        co_return;
    }
    bool IsPushEnabled() const override { return isPushed; }
    void EnablePush(bool isEnabled) override { isPushed = isEnabled; }
};
