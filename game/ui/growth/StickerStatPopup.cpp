#include "game/ui/growth/StickerStatPopup.h"

#include "game/battle/stats/StatSources.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/userdata/client/UserDataManager.h"

void StickerStatPopup::Open(const std::string& title, const std::vector<Ability>& lines) {
    auto* popup = AppManager::I().OpenUI<StickerStatPopup>("01_Contents/UI/Sticker/RES/Bundle/StickerStatPopup");
    if (!popup) return;
    popup->txt_title->text = title;
    popup->stats->SetItems(lines);
    popup->obj_empty->SetActive(lines.empty());
}

void StickerStatPopup::Open(const std::string& title, eStatSource source) {
    // Read anew, because a running fight may use other presets than the active ones.
    auto stats = ReadStatSource(source, User(), TimeManager::I().GetUnixServerTime());
    std::vector<Ability> lines;
    for (auto [type, value] : stats.value_or(StatTable())) lines.emplace_back(type, value);
    Open(title, lines);
}
