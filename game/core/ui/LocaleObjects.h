// Components that switch whole objects, or pictures with writing in them, by language. For a language that a component
// doesn't list, it shows the default language's version. No template has any yet.
#pragma once

#include "engine/ui/Image.h"
#include "game/util/Enums.h"

// When a component applies the language.
ENUM(LocaleTrrigerType, OnCreate, OnShow, OnStart)

class LocaleSwitch : public Component {
    COMPONENT(LocaleSwitch, mDefaultLocale, mLocaleTrrigerType, mIsOnce)

public:
    eLocale mDefaultLocale = eLocale::English;
    LocaleTrrigerType mLocaleTrrigerType = LocaleTrrigerType::OnCreate;
    // Applies the language only the first time.
    bool mIsOnce = true;

    // Shows what belongs to the player's language.
    void ObjActvie();

protected:
    virtual void Apply(eLocale locale) = 0;
    // The player's language if `targets` has an entry for it, otherwise the default.
    template <class T>
    eLocale Chosen(const std::map<eLocale, T>& targets, eLocale locale) const {
        return targets.contains(locale) ? locale : mDefaultLocale;
    }

private:
    void OnCreate() override { Look(LocaleTrrigerType::OnCreate); }
    void OnShow() override { Look(LocaleTrrigerType::OnShow); }
    void OnStart() override { Look(LocaleTrrigerType::OnStart); }
    void Look(LocaleTrrigerType now);
};

// Shows one of several objects.
class LocaleSceneObject : public LocaleSwitch {
    COMPONENT(LocaleSceneObject, mTargetObjs)

public:
    std::map<eLocale, Ref<Object>> mTargetObjs;

private:
    void Apply(eLocale locale) override;
};

// Shows one of several pictures.
class LocaleImg : public LocaleSwitch {
    COMPONENT(LocaleImg, mTargetImgs, mIsBuiltin)

public:
    using Needs = Image;
    // Their asset paths, and whether they ship with the program.
    std::map<eLocale, std::string> mTargetImgs;
    bool mIsBuiltin = false;

private:
    void Apply(eLocale locale) override;
};
