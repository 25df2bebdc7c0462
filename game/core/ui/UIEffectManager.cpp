#include "game/core/ui/UIEffectManager.h"

#include "game/core/ui/RentAnew.h"

void UIEffectManager::OnCreate() {
    RegistEffectPoolEvent.Add(
        this, [this](const Object& effect) { MonoPoolMgr::I().RegistPool(effect.name, effect, 10, &Host()); });
    RentEffectPoolEvent.Add(this, &UIEffectManager::RentEffectPool);
    DestroyFromPoolEvent.Add(this, [](const std::string& name) { MonoPoolMgr::I().DestroyFromPool(name); });
    for (auto& effect : registOnCreate) {
        if (effect) RegistEffectPoolEvent(*effect);
    }
}

Object* UIEffectManager::RentEffectPool(const std::string& name, Object* parent, float scale) {
    Object* effect = RentAnew(name);
    // Copies go with the screens on which they played last.
    if (!effect) effect = MonoPoolMgr::I().Rent(name, eMonoPoolGenType::autoGen);
    if (!effect) return nullptr;
    effect->SetParent(parent, false);
    effect->SetPosition({});
    effect->SetScale({scale, scale, scale});
    effect->SetActive(true);
    return effect;
}
