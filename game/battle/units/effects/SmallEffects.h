// Short visual effects of a fight. Each plays its clip and ends on the clip's last event.
#pragma once

#include "engine/ui/Text.h"
#include "game/util/Enums.h"

// The number that flies off a hit or a heal. Numbers never cover each other: a new one takes a free line above its
// place, or else ends the oldest numbers there. Of one attacker's blows on a unit, only the latest has a number.
class DamageHud : public Component {
    COMPONENT(DamageHud, damageNumber, spot)
    ACTIONS(DamageHud, End)

public:
    // The outline takes the colour of the attacker's skill buttons.
    void SetInfo(eDamageType type, std::string text, ePlayerType attacker = ePlayerType::none);
    void End() { SetActive(false); }

private:
    void TakeLine();

    Ref<Text> damageNumber;
    Ref<Object> spot;  // carries the number to its line, and enlarges it when the camera is far away
    std::pair<ePlayerType, bool> mSource;  // the attacker, and whether it is a heal
    Rect mArea;                            // the area that the number covers, in world units

    // From the oldest to the newest.
    static inline std::vector<Ref<DamageHud>> mShown;
};

// The spark on a monster that is struck.
class HitEffect : public Component {
    COMPONENT(HitEffect)
    ACTIONS(HitEffect, End)

public:
    void Play(eDamageType type);
    void End() { SetActive(false); }
};

// The burst of a dying monster, out of which its drop falls.
class DeathEffect : public Component {
    COMPONENT(DeathEffect)
    ACTIONS(DeathEffect, DropItem, End)

public:
    void DropItem();
    void End() { SetActive(false); }
};

// The effect of a buff arriving on a hero. It is followed by the lasting buff marker.
class BuffEffect : public Component {
    COMPONENT(BuffEffect, buffing)
    ACTIONS(BuffEffect, End)

public:
    void End();

private:
    Ref<Object> buffing;
};

// The effect of a hero being healed.
class HealEffect : public Component {
    COMPONENT(HealEffect)
    ACTIONS(HealEffect, End)

public:
    void End() { SetActive(false); }
};
