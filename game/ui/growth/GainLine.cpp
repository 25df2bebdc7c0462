#include "game/ui/growth/GainLine.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/GearTables.h"
#include "game/ui/widgets/Tooltip.h"
#include "game/userdata/queries/UserInfoExtension.h"

using namespace UserInfoExtension;

Gain Gain::Of(StatGain now, StatGain next, std::string tag) {
    if (now.type == eUserStatType::none) return {.tag = std::move(tag), .name = "없음"};
    return {.tag = std::move(tag),
            .icon = GetStatIcon(now.type),
            .name = GetStatName(now.type),
            .now = "+" + GetStatValue(now.type, now.value),
            .next = next == now ? "" : GetStatValue(next.type, next.value)};
}

std::vector<Gain> GainsOf(const GearStats& gear, int level, int next) {
    std::vector gains{Gain::Of(gear.EquipStat(level), gear.EquipStat(next), "장착 효과"),
                      Gain::Of(gear.HaveStat(level), gear.HaveStat(next), "보유 효과")};
    for (size_t i = 0; i < gear.UNLOCK_LEVEL_STAT.size(); ++i) {
        StatGain stat{eUserStatType(gear.LEVEL_STAT_TYPE.at(i)), gear.LEVEL_STAT_VALUE.at(i)};
        if (stat.type == eUserStatType::none) continue;
        int needed = gear.UNLOCK_LEVEL_STAT[i];
        auto& gain = gains.emplace_back(Gain::Of(stat, fmt::format("Lv.{}", needed)));
        gain.isLocked = level < needed;
        gain.tip = LocalizeHelper::Format("+{0}강화 달성 시", needed) + "\n" + GetStatNameValue(stat.type, stat.value);
    }
    return gains;
}

void GainLine::SetInfo(const Gain& gain) {
    txt_tag->SetActive(!gain.tag.empty());
    txt_tag->text = gain.tag;
    img_icon->SetActive(gain.icon != nullptr);
    img_icon->sprite = gain.icon;
    txt_name->text = gain.name;
    txt_now->text = gain.now;
    txt_next->SetActive(!gain.next.empty());
    txt_next->text = "→ " + gain.next;
    obj_locked->SetActive(gain.isLocked);
    Host().Get<CanvasGroup>()->alpha = gain.isLocked ? 0.55f : 1;
    Host().Get<Tooltip>()->tipText = gain.tip;
}

void GainList::SetItems(const std::vector<Gain>& gains) {
    Show<GainLine>(gains, [](GainLine& line, const Gain& gain) { line.SetInfo(gain); });
}
