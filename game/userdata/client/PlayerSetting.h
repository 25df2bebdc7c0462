// A setting that this device stores separately for each player.
#pragma once

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/userdata/client/UserDataManager.h"

struct PlayerSetting {
    std::string_view name;
    int fallback = 0;

    int Get() const { return int(Engine::I().settings->GetInt(Key(), fallback)); }
    void Set(int value) const { Engine::I().settings->SetInt(Key(), value); }

private:
    std::string Key() const { return fmt::format("{}_{}", name, User().uid); }
};
