// What the player wants to see of a fight. Each option is on until it is switched off, and is kept on the device.
#pragma once

class BattleOption {
public:
    // Reads the setting of this name.
    explicit BattleOption(const char* setting);
    operator bool() const { return mIsOn; }
    void Set(bool isOn);

private:
    const char* mSetting;
    bool mIsOn;
};

struct BattleOptions {
    BattleOption IsShowHitEffect{"IsShowHitEffect"};
    BattleOption IsShowEnemyDamage{"IsShowEnemyDamage"}, IsShowTeamDamage{"IsShowTeamDamage"};
    BattleOption IsShowEnemyHpBar{"IsShowEnemyHpBar"}, IsShowTeamHpBar{"IsShowTeamHpBar"};
    BattleOption IsShakeCam{"IsShakeCam"};
    BattleOption IsAutoSleep{"OptIsAutoSleep"};
};
