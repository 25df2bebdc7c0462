// What differs from language to language beyond texts: whole objects, and pictures with writing in them. Each knows its
// languages; in another one the default's shows.
#pragma once

#include "engine/ui/Image.h"
#include "game/core/util/Enums.h"

// When a component looks at the language.
ENUM(LocaleTrrigerType, OnCreate, OnShow, OnStart)

class LocaleSwitch : public Component {
    COMPONENT(LocaleSwitch, mDefaultLocale, mLocaleTrrigerType, mIsOnce)

public:
    eLocale mDefaultLocale = eLocale::English;
    LocaleTrrigerType mLocaleTrrigerType = LocaleTrrigerType::OnCreate;
    // Looks only once, and never again.
    bool mIsOnce = true;

    // Shows what belongs to the player's language.
    void ObjActvie();

protected:
    virtual void Apply(eLocale locale) = 0;
    // The language of which there is something: the player's, or else the default.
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
