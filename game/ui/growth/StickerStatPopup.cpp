#include "game/ui/growth/StickerStatPopup.h"

#include "game/core/app/AppManager.h"

void StickerStatPopup::Open(const std::string& title, const std::vector<Ability>& lines) {
    auto* popup = AppManager::I().OpenUI<StickerStatPopup>("01_Contents/UI/Sticker/RES/Bundle/StickerStatPopup");
    if (!popup) return;
    popup->txt_title->text = title;
    popup->stats->SetItems(lines);
    popup->obj_empty->SetActive(lines.empty());
}
