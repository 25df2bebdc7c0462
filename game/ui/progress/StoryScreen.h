#pragma once

#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"

// Base class of the story screens. Music and battle sounds are muted for as long as one is shown.
class StoryScreen : public UIBase {
    COMPONENT(StoryScreen)

protected:
    void OnShow() override {
        UIBase::OnShow();
        SoundManager::I().SetBGMVolume(-40);
        SoundManager::I().SetPossibleSkillVoice(false);
    }
    void OnHide() override {
        UIBase::OnHide();
        if (!SoundManager::Exists()) return;
        SoundManager::I().RestoreVolumes();
        SoundManager::I().SetPossibleSkillVoice(true);
    }
};
