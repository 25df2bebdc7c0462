// What shows for a moment where something happened in a fight. Each plays its clip and ends by its last event.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/util/Enums.h"

// The number that flies off a hit or a heal.
class DamageHud : public Component {
    COMPONENT(DamageHud, damageNumber, zoomed)
    ACTIONS(DamageHud, End)

public:
    void SetInfo(eDamageType type, std::string text);
    void End() { SetActive(false); }

private:
    Ref<Text> damageNumber;
    Ref<Object> zoomed;  // grows when the camera is far away, so that the number can still be read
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

// A buff arrives on a hero, and leads over to the mark that lasts.
class BuffEffect : public Component {
    COMPONENT(BuffEffect, buffing)
    ACTIONS(BuffEffect, End)

public:
    void End();

private:
    Ref<Object> buffing;
};

// A hero is healed.
class HealEffect : public Component {
    COMPONENT(HealEffect)
    ACTIONS(HealEffect, End)

public:
    void End() { SetActive(false); }
};
