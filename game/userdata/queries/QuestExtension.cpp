/*
 * Works out what a quest shows: the place it leads to, the coloured name of its category, and its
 * sentence. GetMoveLink first handles the actions whose link depends on the target, and finds the
 * others in moveLinks. For the sentence, WordingOf chooses the text, TargetName turns the target
 * into words according to the action, and GetQuestDesc puts both together with the goal. A new
 * action type may therefore need an entry in moveLinks and a case in TargetName.
 */
#include "game/userdata/queries/QuestExtension.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/QuestTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/Reward.h"
#include "game/userdata/queries/StringExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Extensions.h"

namespace {

using Place = eLimitContentsType;
using enum eQuestActionType;

// Several actions can share one place. The shortcut stays -1 where an entry names nothing more
// exact than the place.
struct MoveLink {
    std::vector<eQuestActionType> actions;
    Place place;
    int shortcut = -1;
};

// Searched from the top, so if an action stood in two entries, the first would win.
const MoveLink moveLinks[] = {
    {{특정쿠무수련하기, 아무캐릭터수련하기, 조피수련레벨달성, 도빅수련레벨달성, 펠모라수련레벨달성, 퀼리수련레벨달성},
     Place::growth,
     0},
    {{특정등급집사획득}, Place::summon_ruzaz},
    {{게임센터특정층클리어하기}, Place::contents_5, 3},
    {{칭호재설정}, Place::title},
    {{특정단계승급하기}, Place::promotion},
    {{결투장도전하기}, Place::pvp},
    {{계정레벨스탯레벨업하기, 계정레벨업하기}, Place::level_growth},
    {{피트니스플레이어레벨업하기, 피트니스레벨업하기}, Place::fitness},
    {{무기강화하기, 무기합성하기, 무기혹은애장품합성하기}, Place::inventory, 0},
    {{애장품강화하기, 애장품합성하기}, Place::inventory, 1},
    {{그루트강화하기}, Place::zirev},
    {{집사장신구착용하기, 집사장신구해제하기, 집사장신구강화하기, 집사장신구합성하기}, Place::ruzaz_equipment},
    {{캐릭터장착하기, 캐릭터강화하기, 캐릭터초월하기, 특정캐릭터초월하기, 특정캐릭터100레벨달성하기}, Place::player, 0},
    {{퍼즐조각강화하기, 퍼즐조각초월하기, 퍼즐조각분해하기}, Place::inventory, 5},
    {{집사장착하기, 집사레벨업하기, 집사합성하기, 특정집사100레벨달성하기}, Place::ruzaz, 4},
    {{특정스테이지클리어하기}, Place::auto_enter_stage},
    {{원석장착하기, 원석획득하기, 원석분해하기}, Place::artifact},
    {{갑부은행특정층클리어하기, 갑부은행입장권소모하기}, Place::contents_1, 0},
    {{JJ제약특정층클리어하기, JJ제약입장권소모하기}, Place::contents_2, 1},
    {{덕배익스프레스특정층클리어하기, 덕배익스프레스입장권소모하기}, Place::contents_3, 2},
    {{구루트전특정층클리어하기, 구루트전입장권소모하기}, Place::contents_4, 4},
    {{보스습격특정층클리어하기, 보스습격입장권소모하기}, Place::season_rank},
    {{특정카테고리퀘스트클리어하기}, Place::none},
    {{콘텐츠도전하기}, Place::contents, 0},
    {{탐험보내기}, Place::expedition},
    {{광고보기}, Place::daily_shop},
    {{길드던전보상받기}, Place::clan_dungeon},
    {{상점구매하기}, Place::special_shop},
    {{우주경찰서입장권소모하기}, Place::spacepolice, 5},
    {{채팅하기}, Place::chat},
};

// In the order of eSummonType.
constexpr std::pair<Place, int> summonLinks[] = {{Place::summon_weapon, 1},          {Place::summon_cherish, 2},
                                                 {Place::summon_zirev, 3},           {Place::summon_ruzaz, 4},
                                                 {Place::summon_ruzaz_equipment, 5}, {Place::summon, 0}};

// What TARGET means depends on the action: a hero, a resource, a stage, a kind of summon, the tid
// of a card, or simply an amount. The amount is the default, so an action whose target is a key
// needs its own case, or the bare number appears in the sentence.
std::string TargetName(const tc_quest& quest) {
    int target = int(quest.TARGET);
    switch (quest.ACTION_TYPE) {
        case 특정쿠무무기착용하기:
        case 특정쿠무애장품착용하기:
        case 특정쿠무수련하기:
            return UserInfoExtension::GetPlayerName(ePlayerType(target));
        case 재화획득하기:
            return ResourceInfoExtension::GetResourceName(eSubTypeResource(target));
        case 특정스테이지클리어하기: {
            auto stage = TableMgr::Get<tc_stage>(target);
            // Chapter 3 and stage 12 give "3-12 STAGE"; an unknown stage leaves the name empty.
            return stage ? LocalizeHelper::Format("{0}-{1} STAGE", stage->CHAPTER_ID, stage->STAGE_ID) : "";
        }
        case 특정타입소환하기:
            // This target counts from 0, unlike the enums that are shifted by 1 before NameAt. The
            // names follow the order of summonLinks, so 3 is the butler here and in GetMoveLink.
            return StringExtension::NameAt({"무기", "애장품", "구루트 장식", "집사", "장신구", "쿠뮬라"}, target);
        case 특정캐릭터100레벨달성하기:
            return Reward{eRewardMainType::player, target}.Name();
        case 특정집사100레벨달성하기:
            return Reward{eRewardMainType::ruzaz, target}.Name();
        default:
            return UICommonMethod::GetThousandCommaText(quest.TARGET);
    }
}

// For a goal of 1, some languages need a different text: "Summon once" instead of "Summon 1 times". The localization
// table contains it under the quest's text with 1 in place of the goal.
std::string WordingOf(const tc_quest& quest) {
    constexpr std::string_view goal = "{1}";
    size_t at = quest.DESC.find(goal);
    // Other goals, and texts that don't mention the goal, need no special form.
    if (quest.GOAL != 1 || at == std::string::npos) return quest.DESC;
    // Works on a copy, since the row belongs to the table and the original text may still be
    // needed as the result.
    std::string singular = std::string(quest.DESC).replace(at, goal.size(), "1");
    // The special text is used only if the localization has it. Otherwise the original stays, and
    // its {1} is filled with the goal as usual.
    return TableMgr::Get<tc_localization>(singular) ? singular : quest.DESC;
}

}  // namespace

namespace QuestExtension {

std::pair<Place, int> GetMoveLink(eQuestActionType actionType, int64_t target) {
    if (actionType == 특정쿠무무기착용하기 || actionType == 특정쿠무애장품착용하기) {
        // The shortcut carries both the kind of gear and the hero: weapons start at 1000 and
        // cherished items at 2000. Target 3 gives 1002 for a weapon and 2002 for a cherished item.
        // A target outside 1 to 4 still leads to the inventory, but with -1.
        int firstHero = actionType == 특정쿠무무기착용하기 ? 1000 : 2000;
        return {Place::inventory, target >= 1 && target <= 4 ? firstHero + int(target) - 1 : -1};
    }
    // Here the target is an index into summonLinks: 0 leads to the weapons with shortcut 1. The
    // range is checked first, because the target comes from outside; a wrong one leads to the
    // general summon place.
    if (actionType == 특정타입소환하기 || actionType == 아무거나소환하기)
        return IsValidIndex(summonLinks, target) ? summonLinks[target] : std::pair(Place::summon, -1);
    for (auto& link : moveLinks) {
        if (std::ranges::count(link.actions, actionType)) return {link.place, link.shortcut};
    }
    // Place::max marks an action that has no link. It differs from Place::none, which an entry of
    // the table gives on purpose.
    return {Place::max, -1};
}

std::string GetQuestCategoryName(eQuestCategory category) {
    // The colours stand in the same order as the names below, so a new category needs one of each.
    static constexpr const char* colors[] = {"#C2FF25", "green", "#00FFDA", "yellow"};
    int index = int(category) - 1;
    auto name = StringExtension::NameAt({"메인퀘스트", "일일퀘스트", "반복퀘스트", "업적퀘스트"}, index);
    // An unknown category has an empty name, and testing that first keeps the index within the
    // colours.
    return name.empty() ? "" : fmt::format("<color={}>{}</color>", colors[index], name);
}

std::string GetQuestDesc(const tc_quest& tc) {
    // In the text, {0} is the target's name and {1} the goal. If WordingOf chose the form for a
    // goal of 1, that {1} is already replaced and the last argument goes unused there.
    return LocalizeHelper::Format(WordingOf(tc), TargetName(tc), UICommonMethod::GetThousandCommaText(tc.GOAL));
}

}  // namespace QuestExtension
