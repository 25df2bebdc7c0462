// Plays effects on screens by their names, whoever asks: "FxEnchantSuccess" over a sword, "ClickEffectFX" under a finger.
#pragma once

#include "engine/asset/Assets.h"
#include "game/core/app/Link.h"

class UIEffectManager : public Component {
    COMPONENT(UIEffectManager, registOnCreate)

public:
    // Makes an effect known by its object's name.
    static inline Event<void(const Object& effect)> RegistEffectPoolEvent;
    // Plays one in the middle of the parent; null when nobody knows it.
    static inline Link<Object*(const std::string& name, Object* parent, float scale)> RentEffectPoolEvent{
        "RentEffectPoolEvent"};
    // Destroys the copies of an effect. Nothing raises it yet.
    static inline Event<void(const std::string& name)> DestroyFromPoolEvent;

private:
    void OnCreate() override;
    Object* RentEffectPool(const std::string& name, Object* parent, float scale);

    std::vector<TemplatePtr> registOnCreate;
};
