#include "game/ui/growth/StickerStatPopup.h"

#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/app/AppManager.h"
#include "game/userdata/client/UserDataManager.h"

void StickerStatPopup::Open(const std::string& title, const std::vector<Ability>& lines) {
    auto* popup = AppManager::I().OpenUI<StickerStatPopup>("01_Contents/UI/Sticker/RES/Bundle/StickerStatPopup");
    if (!popup) return;
    popup->txt_title->text = title;
    popup->stats->SetItems(lines);
    popup->obj_empty->SetActive(lines.empty());
}

void StickerStatPopup::Open(const std::string& title, eStatSource source) {
    std::vector<Ability> lines;
    for (auto [type, value] : UserDataManager::I().playerAttribute->Attrs(source)) lines.emplace_back(type, value);
    Open(title, lines);
}
