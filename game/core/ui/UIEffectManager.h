// Plays effects on screens by their names, whoever asks: "FxEnchantSuccess" over a sword, "ClickEffectFX" under a finger.
#pragma once

#include "engine/asset/Assets.h"
#include "engine/observe/Event.h"

class UIEffectManager : public Component {
    COMPONENT(UIEffectManager, registOnCreate)

public:
    // Makes an effect known by its object's name.
    static inline Event<void(const Object& effect)> RegistEffectPoolEvent;
    // Plays one in the middle of the parent; null when nobody knows it.
    static inline Event<Object*(const std::string& name, Object* parent, float scale)> RentEffectPoolEvent;
    static inline Event<void(const std::string& name)> DestroyFromPoolEvent;

private:
    void OnCreate() override;
    Object* RentEffectPool(const std::string& name, Object* parent, float scale);

    std::vector<TemplatePtr> registOnCreate;
};
