/*
 * Splits the id of a clicked link at its first colon into a kind and its numbers, and passes the
 * numbers to the matching function of UILinks. An unknown kind or unreadable numbers do nothing.
 */
#include "game/core/ui/UIHyperLink.h"

#include "engine/reflect/Text.h"
#include "game/core/ui/UILinks.h"

// Reads numbers separated by colons, as in "12:3". Returns false for any other text.
template <class... Numbers>
static bool ReadNumbers(std::string_view text, Numbers&... numbers) {
    size_t left = sizeof...(numbers);
    auto read = [&](auto& number) {
        // Every number but the last needs a colon behind it. The last takes all that is left.
        size_t end = --left ? text.find(':') : text.size();
        if (end == text.npos || !ReadText(text.substr(0, end), number)) return false;
        // No colon follows the last number, so the step is capped at the end of the text.
        text.remove_prefix(std::min(end + 1, text.size()));
        return true;
    };
    return (read(numbers) && ...);
}

static void Open(const std::string& id) {
    size_t end = std::min(id.find(':'), id.size());
    std::string_view kind(id.data(), end), arguments = std::string_view(id).substr(std::min(end + 1, id.size()));
    int64_t uid;
    int tid, mainType, subType;
    if (kind == "USERUID" && ReadNumbers(arguments, uid)) {
        UILinks::SendTargetUserInfo(uid);
    } else if (kind == "ITEMTID" && ReadNumbers(arguments, tid)) {
        UILinks::ShowItemInfo(tid);
    } else if (kind == "REWARD" && ReadNumbers(arguments, mainType, subType)) {
        UILinks::ShowRewardInfo(mainType, subType);
    }
}

void UIHyperLink::OnCreate() {
    Host().Get<Text>()->linkClicked.Add(this, Open);
}
