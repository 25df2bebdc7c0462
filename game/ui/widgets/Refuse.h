// How a screen refuses a tap, or asks before it acts.
#pragma once

#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"

// Tells in a short note why a tap does nothing.
inline void Refuse(const std::string& reason) {
    AppManager::I().OpenGlobalFlowUI(reason, 0.5f);
}

// Asks before what can't be undone; the back key is a no.
inline void AskFirst(const std::string& question, Callback<> deed) {
    AppManager::I().OpenGlobalMsg(
        {.desc = question,
         .btns = {{.label = "예", .action = std::move(deed), .closes = true}, {.label = "아니오", .closes = true}}});
}

// The price of what is paid in copies: "3 / 5", red while they don't suffice.
inline std::string CopiesText(int64_t owned, int needed) {
    auto text = TextPattern::Format("{0:#,##0} / {1}", owned, needed);
    return owned < needed ? "<color=#FF6A5E>" + text + "</color>" : text;
}
