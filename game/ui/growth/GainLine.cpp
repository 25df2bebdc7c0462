/*
 * Turns stats into display text and fills list rows with it; a list hands each Gain to one line,
 * whose SetInfo writes every widget, so a reused row keeps nothing of its earlier content.
 */
#include "game/ui/growth/GainLine.h"

#include "game/ui/widgets/Tooltip.h"
#include "game/userdata/queries/UserInfoExtension.h"

using namespace UserInfoExtension;

Gain Gain::Of(StatGain now, StatGain next, std::string tag) {
    // The next stat is ignored here: the line has only its tag and this word, without values or an
    // arrow.
    if (now.type == eUserStatType::none) return {.tag = std::move(tag), .name = "없음"};
    return {.tag = std::move(tag),
            .icon = GetStatIcon(now.type),
            .name = GetStatName(now.type),
            .now = "+" + GetStatValue(now.type, now.value),
            .next = next == now ? "" : GetStatValue(next.type, next.value)};
}

void GainLine::SetInfo(const Gain& gain) {
    txt_tag->SetActive(!gain.tag.empty());
    txt_tag->text = gain.tag;
    img_icon->SetActive(gain.icon != nullptr);
    img_icon->sprite = gain.icon;
    txt_name->text = gain.name;
    txt_now->text = gain.now;
    // The arrow is written even when there is no next value, so the text must be hidden here.
    txt_next->SetActive(!gain.next.empty());
    txt_next->text = "→ " + gain.next;
    obj_locked->SetActive(gain.isLocked);
    Host().Get<CanvasGroup>()->alpha = gain.isLocked ? 0.7f : 1;
    Host().Get<Tooltip>()->tipText = gain.tip;
}

void GainList::SetItems(const std::vector<Gain>& gains) {
    Show<GainLine>(gains, [](GainLine& line, const Gain& gain) { line.SetInfo(gain); });
}
