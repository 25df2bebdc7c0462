/*
 * Shows the player's artifacts, lets one be opened, equipped, taken off or locked, and dismantles
 * a selection of them. The page and the dismantling popup remember uids and look the artifacts up
 * again at every refresh, since an artifact may have changed or gone in the meantime. Their
 * buttons send requests and leave the user data alone; both screens redraw themselves when
 * UserState::Changed fires. The page passes its chosen uid on to the detail popup, which hides or
 * fills itself accordingly.
 */
#include "engine/ui/Button.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ArtifactInfoExtension.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Const.h"

// ---- What the player has ----

namespace {

// Callers take null as "not owned", which is also how a chosen uid of 0 ends up showing no
// details.
Shared<ArtifactInfo> Owned(int64_t uid) {
    return FindHeld<ArtifactInfo>(User(), uid);
}

// If the user data has no preset with the active ID, this gives an empty one, so that callers can
// walk through its list without a test for null.
EquipArtifactPresetInfo ActivePreset() {
    auto preset = FindHeld<EquipArtifactPresetInfo>(User(), int(User().userArtifactInfo.activePresetID));
    return preset ? *preset : EquipArtifactPresetInfo{};
}

bool Holds(const EquipArtifactPresetInfo& preset, int64_t uid) {
    return std::ranges::any_of(preset.artifactEquipInfos, [=](auto& worn) { return worn->artifact_uid == uid; });
}

// The count is what the calling screen lists: the page passes the artifacts that aren't worn, the
// dismantling popup those that can be dismantled. The limit is that of the whole artifact
// inventory in both cases.
std::string CountText(size_t count) {
    return fmt::format("{} {}/{}", LocalizeHelper::GetText("보유량"), count,
                       UserInfoExtension::GetLimitCount(User(), eLimitType::artifact_inventory));
}

}  // namespace

// ---- One artifact ----

// Shows an artifact's name and stats. While it is closed, a sign takes the place of the random stats.
class ArtifactCard : public Component {
    COMPONENT(ArtifactCard, slot, txt_name, default_ability, stat_slots, obj_stat_lock)

public:
    void SetInfo(const ArtifactInfo& artifact, bool showsLines);

private:
    Ref<ThingSlot> slot;
    Ref<Text> txt_name;
    Ref<AbilitySlot> default_ability;
    Ref<AbilityList> stat_slots;
    Ref<Object> obj_stat_lock;
};

void ArtifactCard::SetInfo(const ArtifactInfo& artifact, bool showsLines) {
    slot->SetInfo(Thing::Of(artifact).Plain());
    txt_name->text = Reward::Of(artifact).NameWithTier();
    auto row = TableMgr::Get<tc_artifact>(artifact.tid);
    // The slot is also set when the tid has no row, so that it doesn't keep the stat of the
    // artifact shown before.
    default_ability->SetInfo(row ? Ability(row->STAT_TYPE, row->STAT_VALUE) : Ability(""));

    std::vector<Ability> lines;
    for (auto& rolled : artifact.abilityInfos) {
        Ability& line = lines.emplace_back(rolled->statType, rolled->statValue);
        line.name = RewardInfoExtension::GetTierName(rolled->statTier, true) + " " + line.name;
    }
    stat_slots->SetItems(lines);
    // The two switches are separate on purpose of the opening animation: the artifact is open by
    // then, so the sign is gone, but showsLines is still false and the stats stay hidden as well.
    stat_slots->SetActive(showsLines);
    obj_stat_lock->SetActive(!artifact.open);
}

// The chosen artifact, with buttons to open, equip, take off and lock it.
class ArtifactDetailPopup : public Component {
    COMPONENT(ArtifactDetailPopup, card, ani_open, btn_open, btn_equip, btn_unequip, btn_close_detail, img_lock)
    ACTIONS(ArtifactDetailPopup, OnClickOpen, OnClickEquip, OnClickUnequip, OnClickLock)

public:
    // Hides itself if the player doesn't own this artifact.
    void SetArtifactDetailPopup(int64_t uid);
    void OnClickOpen();
    void OnClickEquip();
    void OnClickUnequip() { CloseAfter(Network::SendUnequipArtifact(mUid), SOUND::unequip); }
    // Nothing follows the call here; the icon is set by SetArtifactDetailPopup when the page
    // refreshes.
    void OnClickLock() { Network::SendLockArtifact(mUid); }

private:
    // If the animation stayed active, the stats of an open artifact would be hidden the next time
    // the popup is shown.
    void OnHide() override { ani_open->SetActive(false); }
    void CloseAfter(const Network::SentCall& call, SOUND sound);

    Ref<ArtifactCard> card;
    Ref<Object> ani_open, btn_open, btn_unequip;
    Ref<Button> btn_equip, btn_close_detail;
    Ref<Image> img_lock;
    int64_t mUid = 0;
};

void ArtifactDetailPopup::SetArtifactDetailPopup(int64_t uid) {
    // A refresh for the same artifact lets a running animation go on, while a change to another
    // artifact stops it. This has to come before the card is filled, which depends on whether the
    // animation is active.
    if (std::exchange(mUid, uid) != uid) ani_open->SetActive(false);
    auto artifact = Owned(uid);
    SetActive(bool(artifact));
    if (!artifact) return;
    bool isWorn = Holds(ActivePreset(), uid);
    // While the animation runs, the stats stay hidden although the artifact is already open.
    // ArtifactOpenAnimation::End refreshes the page, and this line then lets them appear.
    card->SetInfo(*artifact, artifact->open && !ani_open->IsActiveSelf());
    btn_open->SetActive(!artifact->open);
    btn_equip->SetActive(!isWorn);
    // For an unopened artifact the button is visible but not selected. A click still reaches
    // OnClickEquip, which tells the player why it is refused.
    btn_equip->selected = artifact->open;
    btn_unequip->SetActive(isWorn);
    img_lock->sprite = EquipmentInfoExtension::GetFavoriteSprite(artifact->Lock);
}

void ArtifactDetailPopup::OnClickOpen() {
    // The player may have chosen another artifact before the reply. The uid is therefore kept by
    // value: the sound is played either way, but the animation starts only if the same artifact is
    // still on display.
    auto reveal = [this, uid = mUid] {
        SoundManager::I().PlayUIOneShot(SOUND::stone_open);
        if (uid == mUid) ani_open->SetActive(true);
    };
    Network::SendOpenArtifact(mUid).Then({shown, reveal});
}

// Refuses what can be decided without the server. A full preset is reported first, even if the
// artifact is unopened too.
void ArtifactDetailPopup::OnClickEquip() {
    if (std::ssize(ActivePreset().artifactEquipInfos) >= Const::max_artifact_equip_count)
        return Refuse("빈 스톤 슬롯이 없습니다.");
    if (!Owned(mUid)->open) return Refuse("스톤의 스탯을 확인후 장착이 가능합니다.");
    CloseAfter(Network::SendEquipArtifact(mUid), SOUND::equip);
}

// Plays the sound and closes the details once the call has succeeded or been answered, as Then
// decides. Closing goes through the close button, so it takes the same path as a click by the
// player. If another artifact has been chosen meanwhile, its details stay open.
void ArtifactDetailPopup::CloseAfter(const Network::SentCall& call, SOUND sound) {
    auto close = [this, sound, uid = mUid] {
        SoundManager::I().PlayUIOneShot(sound);
        if (uid == mUid) btn_close_detail->Click();
    };
    call.Then({shown, close});
}

// ---- The page ----

// The artifact page of the inventory: the artifacts of the active preset with the sum of their stats, and all others in
// a grid. If one is chosen, its details replace the sum.
class ArtifactInfoPopup : public Component {
    COMPONENT(ArtifactInfoPopup, presets, equipSlots, totals, obj_equip, obj_none_worn, obj_detail, artifactScrollView,
              obj_empty, txt_have_count, sorts)
    ACTIONS(ArtifactInfoPopup, Choose, OnClickWorn, OnChangeSort, OnClickInfo, OnClickDecomposition)

public:
    void RefreshList();
    // 0 closes the details.
    void Choose(int64_t uid);
    void OnClickWorn(int place);
    void OnChangeSort(int order);
    void OnClickInfo() { AppManager::I().OpenUITop("01_Contents/UI/Inventory/RES/Bundle/ArtifactStatInfoPopup"); }
    void OnClickDecomposition() {
        AppManager::I().OpenUI("01_Contents/UI/Inventory/RES/Bundle/ArtifactDecompositionPopup");
    }

private:
    // The numbers matter: the button at position n of sorts belongs to Order(n), and OnChangeSort
    // casts the number it gets. A new order needs its button at the same position.
    enum class Order { Tier, Newest, Grade };

    void OnShow() override;
    void ShowWorn();
    Records<ArtifactInfo> SortedSpares() const;

    Ref<PresetBar> presets;
    // The position of a slot in this list is the equip_index that it shows, counted from 0.
    std::vector<Ref<ThingSlot>> equipSlots;
    Ref<AbilityList> totals;
    Ref<Object> obj_equip, obj_none_worn, obj_empty;
    Ref<ArtifactDetailPopup> obj_detail;
    Ref<ThingGrid> artifactScrollView;
    Ref<Text> txt_have_count;
    std::vector<Ref<Button>> sorts;

    Order mOrder = Order::Tier;
    // The uid of the chosen artifact, or 0 for none. It may outlive the artifact; RefreshList then
    // shows the sum again.
    int64_t mChosen = 0;
};

// Null for an empty place, and also when the preset names an artifact that the player doesn't
// hold.
static Shared<ArtifactInfo> WornAt(int place) {
    for (auto& worn : ActivePreset().artifactEquipInfos) {
        if (worn->equip_index == place) return Owned(worn->artifact_uid);
    }
    return nullptr;
}

// One line for each stat, in the order in which they first appear.
static std::vector<Ability> TotalsOf(const Records<ArtifactInfo>& artifacts) {
    StatGains sums;
    for (auto& artifact : artifacts) {
        // An artifact whose tid has no row still adds its random stats.
        if (auto row = TableMgr::Get<tc_artifact>(artifact->tid)) AddGain(sums, row->Stat());
        for (auto& line : artifact->abilityInfos) AddGain(sums, {line->statType, line->statValue});
    }
    return AbilitiesOf(sums);
}

void ArtifactInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { RefreshList(); });
    // Starts without details, and draws the page for the first time through RefreshList.
    Choose(0);
}

void ArtifactInfoPopup::RefreshList() {
    auto spares = SortedSpares();
    presets->Offer(User().userArtifactInfo, Network::SendSetArtifactPreset);
    artifactScrollView->Show(Thing::OfAll(spares), mChosen);
    obj_empty->SetActive(spares.empty());
    txt_have_count->text = CountText(spares.size());
    // Button 0 is compared with Order::Tier, button 1 with Newest and button 2 with Grade, so one
    // button at most is selected.
    for (int order = 0; auto& button : sorts) button->selected = Order(order++) == mOrder;
    ShowWorn();
    obj_detail->SetArtifactDetailPopup(mChosen);
    // Uses the same look-up as the detail popup, so that exactly one of the two is visible, also
    // when the chosen artifact no longer exists.
    obj_equip->SetActive(!Owned(mChosen));
}

void ArtifactInfoPopup::ShowWorn() {
    Records<ArtifactInfo> worn;
    for (int place = 0; auto& slot : equipSlots) {
        auto artifact = WornAt(place++);
        Thing thing = artifact ? Thing::Of(*artifact) : Thing{};
        // Tests the artifact first, so that an empty place isn't marked as chosen while mChosen is
        // 0, whatever key an empty Thing has.
        thing.look.isChosen = artifact && thing.key == mChosen;
        slot->SetInfo(thing);
        if (artifact) worn.push_back(artifact);
    }
    totals->SetItems(TotalsOf(worn));
    obj_none_worn->SetActive(worn.empty());
}

// Lists the artifacts that the active preset doesn't hold. The map does the sorting, in ascending
// order of its keys, so values that should come first when they are high are entered as negative
// numbers.
Records<ArtifactInfo> ArtifactInfoPopup::SortedSpares() const {
    auto preset = ActivePreset();
    // Sorting by a computed key avoids looking up the tables for every comparison.
    std::map<std::tuple<bool, std::pair<int, int>, int64_t>, Shared<ArtifactInfo>> sorted;
    for (auto& artifact : User().artifactInfos) {
        if (Holds(preset, artifact->artifact_uid)) continue;
        int tier = ArtifactInfoExtension::GetTier(*artifact);
        // Stays the same for all artifacts under Order::Newest, so that only the lock and the uid
        // decide there.
        std::pair rank{0, 0};
        // Tiers 5 and 3 give -5 and -3, which puts tier 5 first. Equal tiers are ordered by tid.
        if (mOrder == Order::Tier) rank = {-tier, artifact->tid};
        // The lower grade number comes first, and within a grade the higher tier.
        if (mOrder == Order::Grade) rank = {ArtifactInfoExtension::GetGrade(*artifact), -tier};
        // Locked artifacts come first, because !Lock is false for them and false sorts before
        // true. The uid at the end puts the higher one first among equals, and it keeps artifacts
        // of the same rank apart: without it they would share a key and overwrite each other.
        sorted[{!artifact->Lock, rank, -artifact->artifact_uid}] = artifact;
    }
    Records<ArtifactInfo> spares;
    for (auto& [place, artifact] : sorted) spares.push_back(artifact);
    return spares;
}

// Takes the uid of a worn artifact as well as one from the grid. A uid that the player doesn't own
// closes the details just as 0 does.
void ArtifactInfoPopup::Choose(int64_t uid) {
    mChosen = uid;
    RefreshList();
}

void ArtifactInfoPopup::OnClickWorn(int place) {
    // A click on an empty place changes nothing, so details that are open stay open.
    if (auto artifact = WornAt(place)) Choose(artifact->artifact_uid);
}

void ArtifactInfoPopup::OnChangeSort(int order) {
    // The number must be one of Order's values, 0 to 2.
    mOrder = Order(order);
    RefreshList();
    artifactScrollView->ScrollToItem(0);
}

// The animation of opening an artifact: a stone covers the random stats and breaks.
class ArtifactOpenAnimation : public Component {
    COMPONENT(ArtifactOpenAnimation)
    ACTIONS(ArtifactOpenAnimation, End)

public:
    void End() {
        // Comes before the refresh, because the detail popup hides the random stats as long as its
        // animation is active.
        SetActive(false);
        Host().GetAbove<ArtifactInfoPopup>()->RefreshList();
    }
};

// Lists the lowest and the highest value of each random stat.
class ArtifactStatInfoPopup : public UIBase {
    COMPONENT(ArtifactStatInfoPopup, ranges)

private:
    void OnCreate() override;

    Ref<GainList> ranges;
};

// Merges the rows of each stat into one line, in the order in which the stats first appear. This
// happens once, when the popup is created, and reads nothing but the tables.
void ArtifactStatInfoPopup::OnCreate() {
    std::vector<tc_artifact_option_value> totals;
    for (auto& row : TableMgr::GetAllList<tc_artifact_option_value>()) {
        auto total = std::ranges::find(totals, row->STAT_TYPE, &tc_artifact_option_value::STAT_TYPE);
        // The new entry starts as a copy of the row, so its own limits are the first to be
        // compared. Rows of 5 to 10 and 3 to 8 for one stat end as 3 to 10.
        if (total == totals.end()) total = totals.insert(total, *row);
        total->MIN_VALUE = std::min(total->MIN_VALUE, row->MIN_VALUE);
        total->MAX_VALUE = std::max(total->MAX_VALUE, row->MAX_VALUE);
    }
    std::vector<Gain> lines;
    for (auto& total : totals) {
        lines.push_back(Gain::Of({total.STAT_TYPE, 0}));
        // Replaces the text for the value 0, which only served to build the line.
        lines.back().now = UserInfoExtension::GetStatValue(total.STAT_TYPE, total.MIN_VALUE) + " ~ " +
                           UserInfoExtension::GetStatValue(total.STAT_TYPE, total.MAX_VALUE);
    }
    ranges->SetItems(lines);
}

// ---- Dismantling ----

// Dismantles the artifacts that the player chooses. Locked ones and those in any preset aren't listed.
class ArtifactDecompositionPopup : public UIBase {
    COMPONENT(ArtifactDecompositionPopup, gridAdapter, txt_have_count, card, obj_deactive_lastest, rewardSlots,
              btn_decompose)
    ACTIONS(ArtifactDecompositionPopup, Choose, OnClickDecomposition)

public:
    // Selects an artifact, or removes it from the selection.
    void Choose(int64_t uid);
    // The selection isn't cleared here. Refresh removes the dismantled artifacts from it once the
    // user data no longer has them.
    void OnClickDecomposition() { Network::SendDecompositionArtifact(targetInfos); }

private:
    void OnShow() override;
    void Refresh();
    std::vector<Reward> Yield() const;

    Ref<ThingGrid> gridAdapter;
    Ref<Text> txt_have_count;
    Ref<ArtifactCard> card;
    Ref<Object> obj_deactive_lastest;
    Ref<RewardRow> rewardSlots;
    Ref<Button> btn_decompose;

    // In the order of selection.
    std::vector<int64_t> targetInfos;
    // Its details are on the card. It stays set when the artifact is taken out of the selection
    // again, so the card remains; 0 until the first choice.
    int64_t mLastPicked = 0;
};

// Null is allowed and gives false: the test stands first, so that neither the lock nor wearsIt is
// reached without an artifact. All presets count here, not just the active one.
static bool CanDecompose(const Shared<ArtifactInfo>& artifact) {
    auto wearsIt = [&](auto& preset) { return Holds(*preset, artifact->artifact_uid); };
    return artifact && !artifact->Lock && std::ranges::none_of(User().userArtifactInfo.presets, wearsIt);
}

void ArtifactDecompositionPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // The popup may be shown again with an old selection, so both values are reset before Refresh
    // draws from them.
    targetInfos.clear();
    mLastPicked = 0;
    Refresh();
}

void ArtifactDecompositionPopup::Refresh() {
    // Has to be the first step. An artifact may have been dismantled, locked or put into a preset
    // since it was selected, and Yield relies on every uid in the list being owned.
    std::erase_if(targetInfos, [](int64_t uid) { return !CanDecompose(Owned(uid)); });
    std::vector<Thing> things;
    for (auto& artifact : User().artifactInfos) {
        if (!CanDecompose(artifact)) continue;
        Thing& thing = things.emplace_back(Thing::Of(*artifact).Plain());
        thing.look.isChosen = thing.look.isWorn = std::ranges::count(targetInfos, thing.key) > 0;
    }
    txt_have_count->text = CountText(things.size());
    gridAdapter->Show(std::move(things));
    rewardSlots->SetItems(Yield());
    btn_decompose->selected = !targetInfos.empty();

    // The card follows the last pick and not the selection, so it can show an artifact that is no
    // longer selected.
    auto last = Owned(mLastPicked);
    obj_deactive_lastest->SetActive(!last);
    card->SetActive(bool(last));
    // There is no opening animation in this popup, so the stats of an open artifact are shown at
    // once.
    if (last) card->SetInfo(*last, last->open);
}

// Adds up what the selected artifacts give, with one entry for each pair of kind and id, in order
// of first appearance. Every selected uid must be owned, which Refresh ensures before it calls
// this. An artifact without a table row adds nothing.
std::vector<Reward> ArtifactDecompositionPopup::Yield() const {
    std::vector<Reward> sums;
    for (int64_t uid : targetInfos) {
        auto row = TableMgr::Get<tc_artifact>(Owned(uid)->tid);
        if (!row) continue;
        for (const Reward& part : RewardsToShow(row->DecompositionRewards())) {
            auto sum = std::ranges::find_if(sums, [&](auto& s) { return s.kind == part.kind && s.id == part.id; });
            if (sum == sums.end()) sum = sums.insert(sum, {part.kind, part.id});
            sum->amount += part.amount;
        }
    }
    return sums;
}

void ArtifactDecompositionPopup::Choose(int64_t uid) {
    // The number of erased entries tells the two cases apart: 0 means that the artifact wasn't
    // selected yet, so it is added now.
    if (std::erase(targetInfos, uid) == 0) {
        targetInfos.push_back(uid);
        mLastPicked = uid;
    }
    Refresh();
}
