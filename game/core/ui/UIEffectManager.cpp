#include "game/core/ui/UIEffectManager.h"

#include "engine/ui/Input.h"
#include "game/core/assets/MonoPoolMgr.h"

void UIEffectManager::OnCreate() {
    RegistEffectPoolEvent.Add(
        this, [this](const Object& effect) { MonoPoolMgr::I().RegistPool(effect.name, effect, 10, &Host()); });
    RentEffectPoolEvent.Add(this, &UIEffectManager::RentEffectPool);
    DestroyFromPoolEvent.Add(this, [](const std::string& name) { MonoPoolMgr::I().DestroyFromPool(name); });
    for (auto& effect : registOnCreate) {
        if (effect) RegistEffectPoolEvent(*effect);
    }
}

// Takes a copy of the effect from the pool. If it is still playing, it is stopped first, so that it starts anew.
static Object* RentAnew(const std::string& name) {
    auto rent = [&] { return MonoPoolMgr::I().Rent(name, eMonoPoolGenType::useOldest); };
    Object* copy = rent();
    if (!copy || !copy->IsActiveSelf()) return copy;
    copy->SetActive(false);
    // The copy just released is the next one that the pool gives out.
    return rent();
}

Object* UIEffectManager::RentEffectPool(const std::string& name, Object* parent, float scale) {
    Object* effect = RentAnew(name);
    // Copies are destroyed together with the screen that they last played on, so a new one may be needed.
    if (!effect) effect = MonoPoolMgr::I().Rent(name, eMonoPoolGenType::autoGen);
    if (!effect) return nullptr;
    effect->SetParent(parent, false);
    effect->SetPosition({});
    effect->SetScale({scale, scale, scale});
    effect->SetActive(true);
    return effect;
}

// Shows a ripple at every place that is pressed.
class OnClickEffect : public Component {
    COMPONENT(OnClickEffect, targetCanvas)

    void OnShow() override {
        Input::I().pressed.Add(shown, [this](const PointerEvent& press) {
            if (press.id != 0) return;
            Object* effect = UIEffectManager::RentEffectPoolEvent("ClickEffectFX", &targetCanvas->Host(), 1);
            if (effect) effect->SetWorldPosition(targetCanvas->FromScreen(press.position));
        });
    }

    Ref<Canvas> targetCanvas;
};
