/*
 * Runs the treasure hunt page: a map of chests, the list of level rewards, a popup of possible
 * prizes and the hunt's quests. RefreshGroup redraws the map and the list from the player's
 * treasureInfo and the table row of the current level. A click on a chest goes to OpenChest, which
 * sends the request, animates that one slot and then redraws it from the updated progress.
 * ShowChests must have filled mPlaces before a chest can be opened, because OpenChest finds its
 * slot there.
 */
#include <cmath>
#include <numbers>

#include "engine/animate/Tweens.h"
#include "engine/draw/Particles.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/EventCalls.h"
#include "game/net/RewardsAtEnd.h"
#include "game/tables/EventTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/QuestViewer.h"
#include "game/ui/shop/events/FixedTimeEventGroup.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

using TreasureLevel = Shared<const tc_treasure_event_reward>;

// A place on the map: empty, a closed chest, an opened chest with its prize, or the treasure.
class TreasureSlot : public Component {
    COMPONENT(TreasureSlot, obj_close, obj_open, obj_treasure, rewardSlot, btn_next, sparks)

public:
    void SetInfo(const tc_treasure_event_reward& level, const FixedTimeEventTreasureInfo& hunt, int place);

    Ref<Button> obj_close;
    Ref<Particles> sparks;

private:
    Ref<Object> obj_open, obj_treasure, btn_next;
    Ref<RewardSlot> rewardSlot;
};

// The position of a place in open_list is also the position of its prize in reward_list. With
// open_list {4, 7} and reward_list {2, 0}, place 7 is at position 1 and holds prize 0, the first
// reward of the level. A place that is not in open_list gets prize -1, and so does an opened one
// whose prize is not listed.
void TreasureSlot::SetInfo(const tc_treasure_event_reward& level, const FixedTimeEventTreasureInfo& hunt, int place) {
    Host().name = fmt::format("place_{}", place);
    auto opened = size_t(std::ranges::find(hunt.open_list, place) - hunt.open_list.begin());
    bool isOpen = opened < hunt.open_list.size();
    int prize = isOpen && opened < hunt.reward_list.size() ? hunt.reward_list[opened] : -1;
    bool isTreasure = prize == tc_treasure_event_reward::TREASURE_PRIZE;

    // Only places named in TREASURE have a chest. A place that is neither named there nor opened
    // shows nothing.
    obj_close->SetActive(!isOpen && std::ranges::count(level.TREASURE, place));
    obj_close->argument = std::to_string(place);
    // OpenChest tilts the chest and shrinks the slot, so a redraw puts both back to rest.
    obj_close->Host().SetAngles({});
    Host().SetScale({1, 1, 1});
    obj_treasure->SetActive(isTreasure);
    btn_next->SetActive(TableMgr::Get<tc_treasure_event_reward>(level.LEVEL + 1) != nullptr);
    obj_open->SetActive(isOpen && !isTreasure);

    auto prizes = level.Rewards();
    // The treasure mark and -1 are not positions in the reward list. The range check hides the
    // slot for any such value instead of reading outside the list.
    bool isKnown = prize >= 0 && prize < std::ssize(prizes);
    rewardSlot->SetActive(isKnown);
    if (isKnown) rewardSlot->SetInfo(Reward::Of(prizes[size_t(prize)]));
}

// The reward for finding the treasure of a level. It is marked after the player has received it.
class TreasureLevelRewardSlot : public Component {
    COMPONENT(TreasureLevelRewardSlot, txt_level, slots, obj_current)

public:
    // The reward_level is the highest level whose reward was received, so a value of 3 marks the
    // rows of levels 1 to 3 as received.
    void SetInfo(const TreasureLevel& row) {
        auto& hunt = User().userFixedTimeEventInfo.treasureInfo;
        txt_level->text = LocalizeHelper::Format("{0}단계", row->LEVEL);
        obj_current->SetActive(row->LEVEL == hunt.cur_level);
        slots->Show<StepRewardSlot>(RewardsToShow(row->LevelRewards()), [&](StepRewardSlot& slot, auto& reward) {
            slot.SetStep(reward, StepStateOf(false, hunt.reward_level >= row->LEVEL));
        });
    }

private:
    Ref<Text> txt_level;
    Ref<Repeater> slots;
    Ref<Object> obj_current;
};

LIST_ADAPTER(TreasureLevelRewardListAdapter, TreasureLevel, TreasureLevelRewardSlot);

// Lists the prizes in the chests of a level, which are all equally likely.
class TreasureInfoPopup : public UIBase {
    COMPONENT(TreasureInfoPopup, infoSlots)

public:
    // The chance is 100 divided by the number of prizes listed: 8 prizes show 12.50% each, and 3
    // show 33.33%.
    void SetInfo(const tc_treasure_event_reward& level) {
        auto prizes = RewardsToShow(level.Rewards());
        infoSlots->Show<RectTransform>(prizes, [&](RectTransform& cell, const Reward& prize) {
            cell.Host().GetBelow<RewardSlot>(true)->SetInfo(prize);
            cell.Host().Find("txt_prob")->Get<Text>()->text = fmt::format("{:.2f}%", 100.0 / double(prizes.size()));
        });
    }

private:
    Ref<Repeater> infoSlots;
};

// The quests of the current treasure hunt, which pay its keys.
class TreasureQuestViewer : public QuestViewer {
    COMPONENT(TreasureQuestViewer)

private:
    void OnShow() override {
        // Set before QuestViewer::OnShow runs, so that the base class already finds the category
        // of the current hunt.
        category = HuntCategory();
        // Another treasure hunt may begin while the list is open.
        UserState::Changed.Add(shown, [this] {
            // The exchange stores the new category and returns the old one, so the list is rebuilt
            // only when the two differ.
            if (std::exchange(category, HuntCategory()) != HuntCategory())
                scrollView->SetItems(QuestGroupsOf(category));
        });
        QuestViewer::OnShow();
    }
    // Each hunt has its own quest category, offset by its shop_category: a value of 3 gives
    // treasure_quest + 3. Without a hunt the offset is 0.
    static eQuestCategory HuntCategory() {
        auto event = FindFixedTimeEvent(eFixedTimeEventType::treasure);
        return eQuestCategory(int(eQuestCategory::treasure_quest) + (event ? event->shop_category : 0));
    }
};

// The treasure hunt. Each chest costs a key, and finding the treasure opens the next level.
class FixedTimeEventGroupTreasure : public FixedTimeEventGroup {
    COMPONENT(FixedTimeEventGroupTreasure, txt_treasure_info, slots, scrollView, obj_finished)
    ACTIONS(FixedTimeEventGroupTreasure, OnClickTreasure, OnClickNext, OnClickInfoPopup)

public:
    void OnClickTreasure(int place) { Play(OpenChest(place)); }
    void OnClickNext();
    void OnClickInfoPopup();

private:
    void OnShow() override;
    void RefreshGroup(const FixedTimeEventInfo& event) override;
    void ShowChests(const tc_treasure_event_reward& level);
    Task<> OpenChest(int place);

    static const FixedTimeEventTreasureInfo& Hunt() { return Progress().treasureInfo; }
    // Null if the table has no row for the player's level; callers check this before they use it.
    static TreasureLevel Level() { return TableMgr::Get<tc_treasure_event_reward>(Hunt().cur_level); }

    Ref<Text> txt_treasure_info;
    Ref<Repeater> slots;
    Ref<TreasureLevelRewardListAdapter> scrollView;
    Ref<Object> obj_finished;

    // The index is the place number, because ShowChests adds the slots in the order of the places.
    std::vector<Ref<TreasureSlot>> mPlaces;
    // The level to which the list of rewards was last scrolled. Redrawing keeps the scroll position unless the level
    // changes.
    std::optional<int> mScrolledTo;
};

void FixedTimeEventGroupTreasure::OnShow() {
    // An empty value differs from every level, so the first refresh after opening scrolls even if
    // the level is the same as last time. It has to be cleared before the base class shows the
    // page.
    mScrolledTo.reset();
    FixedTimeEventGroup::OnShow();
}

void FixedTimeEventGroupTreasure::RefreshGroup(const FixedTimeEventInfo& event) {
    ShowCurrencies({event.GetResourceTypeByEventType(), eSubTypeResource::fixed_time_event_treasure_treasure});
    auto level = Level();
    if (!level) return;
    txt_treasure_info->text = LocalizeHelper::Format("{0}단계", level->LEVEL);
    // The hunt is finished when the reward of the current level has been received and the table
    // has no further level.
    obj_finished->SetActive(Hunt().reward_level >= level->LEVEL &&
                            !TableMgr::Get<tc_treasure_event_reward>(level->LEVEL + 1));
    ShowChests(*level);

    auto levels = TableMgr::GetAllList<tc_treasure_event_reward>();
    scrollView->SetItems({levels.begin(), levels.end()});
    // The exchange remembers the new level and compares the old one with it. The list starts at
    // item 0, so a reward_level of 4 scrolls to item 3; the max keeps a reward_level of 0 at the
    // first item.
    if (std::exchange(mScrolledTo, Hunt().reward_level) != Hunt().reward_level)
        scrollView->ScrollToItem(std::max(Hunt().reward_level - 1, 0));
}

// The map has three rows. The highest position on the level decides the number of columns.
void FixedTimeEventGroupTreasure::ShowChests(const tc_treasure_event_reward& level) {
    constexpr int rows = 3;
    int columns = 3;
    // Gives the fewest columns, but at least 3, whose three rows still hold the highest place. If
    // that is 11, then 11 / 3 + 1 = 4 columns hold places 0 to 11. Places then run along the rows:
    // with 4 columns, place 5 is in column 1 of row 1, counted from 0.
    for (int place : level.TREASURE) columns = std::max(columns, place / rows + 1);
    std::vector<int> places;
    for (int place = 0; place < columns * rows; ++place) places.push_back(place);
    mPlaces.clear();
    slots->Show<TreasureSlot>(places, [&](TreasureSlot& slot, int place) {
        slot.SetInfo(level, Hunt(), place);
        PlaceInGrid(slot.Host(), {float(place % columns), float(place / columns)}, columns, rows);
        mPlaces.emplace_back(&slot);
    });
}

// The chest shakes until the reply arrives, and then opens.
Task<> FixedTimeEventGroupTreasure::OpenChest(int place) {
    // The slot and the level are kept in locals because a refresh during the wait can rebuild
    // mPlaces and the player's level can change. A place outside the map makes at() throw.
    Ref<TreasureSlot> slot = mPlaces.at(size_t(place));
    auto level = Level();
    if (!level) co_return;
    auto call = Network::SendOpenTreasureBox(level->LEVEL, place);
    RewardsAtEnd prize(call);
    // Four swings that widen up to 14. The sine is 0 at the start and at the end, so rounds join
    // without a jump.
    auto rattle = [slot](float done) {
        slot->obj_close->Host().SetAngles({0, 0, 14 * done * std::sin(done * 8 * std::numbers::pi_v<float>)});
    };
    // Shakes in whole rounds of 0.6 seconds and at least once. A reply after 0.7 seconds opens the
    // chest at the end of the second round, at 1.2 seconds.
    do {
        co_await Tweens::Value(0, 1, 0.6f, rattle, {.easing = Easing::Linear});
    } while (!call.IsOver());
    if (!call) co_return;

    // Hunt() is read again here, after the reply, while the level is still the one for which the
    // chest was opened.
    slot->SetInfo(*level, Hunt(), place);
    slot->sparks->Play();
    SoundManager::I().PlayUIOneShot(SOUND::summon);
    // This must follow SetInfo, which sets the scale back to 1.
    slot->Host().SetScale({0.6f, 0.6f, 1});
    co_await Tweens::Scale(&slot->Host(), 1, 0.3f, {.easing = Easing::OutBack});
    co_await Delay(400);
}

void FixedTimeEventGroupTreasure::OnClickNext() {
    // The level is copied into the callback, so the request names the level about which the player
    // was asked, even if the progress changes before the answer.
    int level = Hunt().cur_level;
    if (!TableMgr::Get<tc_treasure_event_reward>(level + 1)) return;
    AskFirst("다음 단계로 이동할까요? 열지 않은 상자는 사라집니다.",
             [level] { Network::SendNextTreasureLevel(level); });
}

void FixedTimeEventGroupTreasure::OnClickInfoPopup() {
    auto level = Level();
    if (!level) return;
    auto* popup =
        AppManager::I().OpenUI<TreasureInfoPopup>("01_Contents/UI/FixedTimeEvent/RES/Bundle/TreasureInfoPopup");
    if (popup) popup->SetInfo(*level);
}
