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

// A copy that begins anew, also when it has to be taken away from where it still plays.
static Object* RentAnew(const std::string& name) {
    auto rent = [&] { return MonoPoolMgr::I().Rent(name, eMonoPoolGenType::useOldest); };
    Object* copy = rent();
    if (!copy || !copy->IsActiveSelf()) return copy;
    copy->SetActive(false);
    // It is the copy that came back last.
    return rent();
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

// Answers every press with a ripple under the finger, whatever lies there.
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
