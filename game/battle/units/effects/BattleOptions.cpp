/*
 * Reads each switch from the device's settings once, then writes it back only when its value
 * really changes.
 */
#include "game/battle/units/effects/BattleOptions.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"

BattleOption::BattleOption(const char* setting)
    : mSetting(setting), mIsOn(Engine::I().settings->GetInt(setting, 1) != 0) {}

void BattleOption::Set(bool isOn) {
    if (std::exchange(mIsOn, isOn) != isOn) Engine::I().settings->SetInt(mSetting, isOn);
}
