/*
 * Plays a sound and a pooled effect over an element, and neither if the element is inactive.
 */
#include "game/ui/widgets/GrowthEffect.h"

#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIEffectManager.h"

void PlayEffect(GrowthEffect effect, Object& over, SOUND sound, float scale) {
    if (!over.IsActive()) return;
    if (sound != SOUND::None) SoundManager::I().PlayUIOneShot(sound);
    // Comes after the sound, so that a call can ask for the sound alone.
    if (effect == GrowthEffect::none) return;
    std::string name(NameOf(effect));
    // The effect's name is both its key in the pool and its file name; its template is loaded only
    // while the pool lacks it.
    if (!MonoPoolMgr::I().ContainsKey(name)) {
        auto original = ResourceMgr::I().Load<Object>("01_Contents/UI/Effect/RES/Bundle/" + name);
        if (original) UIEffectManager::RegistEffectPoolEvent(*original);
    }
    UIEffectManager::RentEffectPoolEvent(name, &over, scale);
}
