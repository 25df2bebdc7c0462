#pragma once

#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"

// The music is silent for as long as one of these is shown, however it goes.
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
