// How a screen refuses a tap, or asks before it acts.
#pragma once

#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"

// Shows a toast that says why a tap does nothing.
inline void Refuse(const std::string& reason) {
    AppManager::I().OpenGlobalFlowUI(reason, 0.5f);
}

// Asks for confirmation before an action that can't be undone. The back key counts as no.
inline void AskFirst(const std::string& question, Callback<> deed) {
    AppManager::I().OpenGlobalMsg(
        {.desc = question,
         .btns = {{.label = "예", .action = std::move(deed), .closes = true}, {.label = "아니오", .closes = true}}});
}

// A price in copies of an item: "3 / 5", red if there aren't enough.
inline std::string CopiesText(int64_t owned, int needed) {
    auto text = TextPattern::Format("{0:#,##0} / {1}", owned, needed);
    return owned < needed ? "<color=#FF6A5E>" + text + "</color>" : text;
}
