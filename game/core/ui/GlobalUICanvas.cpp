/*
 * Hands every button click and every UI sound that falls due to SoundManager, through one
 * subscription to each static event.
 */
#include "game/core/ui/GlobalUICanvas.h"

#include "engine/ui/Button.h"
#include "engine/ui/UiSound.h"
#include "game/core/assets/SoundManager.h"

void GlobalUICanvas::Init() {
    Button::clicked.Add(this, [](Button&) { SoundManager::I().PlayClickButton(); });
    UiSound::due.Add(this, [](const std::string& path) { SoundManager::I().PlayUISound(path); });
}
