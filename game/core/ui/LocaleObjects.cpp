/*
 * Each component applies the language at the one moment it is set to, or whenever ObjActvie is
 * called. The base class picks the language, and the subclasses switch their objects or load their
 * picture.
 */
#include "game/core/ui/LocaleObjects.h"

#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LocalizeHelper.h"

void LocaleSwitch::Look(LocaleTrrigerType now) {
    if (now == mLocaleTrrigerType) ObjActvie();
}

void LocaleSwitch::ObjActvie() {
    Apply(LocalizeHelper::Locale());
    if (mIsOnce) SetEnabled(false);
}

void LocaleSceneObject::Apply(eLocale locale) {
    eLocale chosen = Chosen(mTargetObjs, locale);
    // If the default language isn't listed either, all the objects are hidden.
    for (auto& [language, object] : mTargetObjs) {
        if (object) object->SetActive(language == chosen);
    }
}

void LocaleImg::Apply(eLocale locale) {
    auto path = mTargetImgs.find(Chosen(mTargetImgs, locale));
    // Without an entry even for the default, the picture stays as it is.
    if (path == mTargetImgs.end()) return;
    Host().Get<Image>()->sprite = ResourceMgr::I().Load<Sprite>(path->second, mIsBuiltin);
}
