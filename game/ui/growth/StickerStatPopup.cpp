/*
 * Shows a list of stats through a reading function that the popup keeps and calls again on every
 * change of state.
 */
#include "game/ui/growth/StickerStatPopup.h"

#include "game/battle/stats/StatSources.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

void StickerStatPopup::Open(const std::string& title, std::function<std::vector<Ability>()> read) {
    auto* popup = AppManager::I().OpenUI<StickerStatPopup>("01_Contents/UI/Sticker/RES/Bundle/StickerStatPopup");
    if (!popup) return;
    popup->txt_title->text = title;
    // Must be set before Refresh, which calls it without a test.
    popup->mRead = std::move(read);
    popup->Refresh();
    UserState::Changed.Add(popup->shown, [popup] { popup->Refresh(); });
}

void StickerStatPopup::Refresh() {
    auto lines = mRead();
    stats->SetItems(lines);
    // The sign for an empty list follows from the same reading as the lines.
    obj_empty->SetActive(lines.empty());
}

void StickerStatPopup::Open(const std::string& title, eStatSource source) {
    Open(title, [=] {
        // Read anew, because a running fight may use other presets than the active ones.
        auto stats = ReadStatSource(source, User(), TimeManager::I().GetUnixServerTime());
        std::vector<Ability> lines;
        // A source without a result counts as an empty table, so the popup shows its empty sign.
        for (auto [type, value] : stats.value_or(StatTable())) lines.emplace_back(type, value);
        return lines;
    });
}
