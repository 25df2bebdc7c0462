#include "game/core/ui/GlobalUICanvas.h"

#include "engine/ui/Button.h"
#include "game/core/assets/SoundManager.h"

void GlobalUICanvas::Init() {
    Button::clicked.Add(this, [](Button&) { SoundManager::I().PlayClickButton(); });
}
