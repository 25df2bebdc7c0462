/*
 * Shows the puzzle boards, lets the player place pieces in their slots and offers to enchant,
 * break and dismantle those pieces. Place and the helpers around it look things up afresh when
 * called, so the widgets keep little more than the chosen board, slot and piece. A change of the
 * user's data reaches PuzzlePopup::Refresh, which redraws either the list or the open board; the
 * open board then redraws its slots and, if one is chosen, the panel for its pieces. Click
 * handlers that send requests leave the redrawing to that path.
 */
#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/ItemGauge.h"
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/growth/StickerStatPopup.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

// ---- What the player has ----

namespace {

constexpr auto notOwned = "보유하지 않은 달고나 조각입니다.";

// A slot on one of the boards.
struct Place {
    int board = 0, slot = 0;

    bool operator==(const Place&) const = default;

    // The piece in this slot of the active preset, or null.
    Shared<const tc_puzzle_piece> Piece() const {
        // Read on every call, so the answer follows a switch of the preset. A missing preset
        // record and an empty slot both give null.
        auto preset = FindHeld<EquipPuzzlePiecePresetInfo>(User(), int(User().userPuzzlePieceEquipInfo.activePresetID));
        if (!preset) return nullptr;
        auto placed = Find(preset->equipPuzzlePieceInfos, [&](auto& at) {
            // Both numbers have to match, because slot numbers start again at 0 on each board.
            return Place{at->puzzle_tid, at->slot} == *this;
        });
        return placed ? TableMgr::Get<tc_puzzle_piece>(placed->piecce_tid) : nullptr;
    }
    std::vector<Shared<const tc_puzzle_piece>> FittingPieces() const {
        std::vector<Shared<const tc_puzzle_piece>> pieces;
        for (auto& row : TableMgr::GetAllList<tc_puzzle_piece>()) {
            if (Place{row->PUZZLE_TID, row->SLOT} == *this) pieces.push_back(row);
        }
        return pieces;
    }
    // Whether the slot is empty although the player owns a fitting piece.
    bool CanBeFilled() const {
        auto isOwned = [](auto& piece) { return bool(FindHeld<PuzzlePieceInfo>(User(), piece->TID)); };
        return !Piece() && std::ranges::any_of(FittingPieces(), isOwned);
    }
};

std::vector<Place> PlacesOf(const tc_puzzle& board) {
    std::vector<Place> places;
    // Each icon of the board stands for one slot: 4 icons give slots 0 to 3.
    for (int slot = 0; slot < std::ssize(board.ICONS); ++slot) places.push_back({board.TID, slot});
    return places;
}

// Level 0 without copies if the player doesn't own the piece.
PuzzlePieceInfo Progress(const tc_puzzle_piece& piece) {
    auto owned = FindHeld<PuzzlePieceInfo>(User(), piece.TID);
    return owned ? *owned : PuzzlePieceInfo{};
}

// Pieces have more levels than stars can show, so the stars stand for the break limit.
Thing ThingOf(const tc_puzzle_piece& piece) {
    Thing thing = Thing::Of(piece);
    PuzzlePieceInfo progress = Progress(piece);
    thing.look.stars = progress.breaklimit;
    if (progress.enchant > 0) thing.look.label = fmt::format("Lv.{}", progress.enchant);
    return thing;
}

}  // namespace

// ---- Pieces ----

// Asks how many copies of a piece to exchange for stones.
class DecomposePiecePopup : public UIBase {
    COMPONENT(DecomposePiecePopup, slot, txt_name, gauge, rewardSlot)
    ACTIONS(DecomposePiecePopup, OnClickDecompose)

public:
    void SetInfo(const tc_puzzle_piece& piece);
    void OnClickDecompose();

private:
    void OnShow() override;
    void ShowYield();
    int Copies() const { return Progress(*TableMgr::Get<tc_puzzle_piece>(mTid)).count; }

    Ref<ThingSlot> slot;
    Ref<Text> txt_name;
    Ref<ItemGauge> gauge;
    Ref<RewardSlot> rewardSlot;
    int mTid = 0;
};

void DecomposePiecePopup::OnShow() {
    UIBase::OnShow();
    // The number of copies can change while the popup is open, so the gauge gets its new limit on
    // each change of the user's data.
    UserState::Changed.Add(shown, [this] { gauge->LimitTo(Copies()); });
}

void DecomposePiecePopup::SetInfo(const tc_puzzle_piece& piece) {
    // Has to come first, because Copies and ShowYield look the piece up by mTid.
    mTid = piece.TID;
    slot->SetInfo(ThingOf(piece));
    txt_name->text = Reward::Of(piece).NameWithTier();
    gauge->SetItemGauge(Copies(), 0, 1, false, "", {this, &DecomposePiecePopup::ShowYield});
}

void DecomposePiecePopup::ShowYield() {
    // Called by the gauge, so the reward shown follows the selected count, computed by the piece's
    // own table row.
    auto stones = TableMgr::Get<tc_puzzle_piece>(mTid)->DecompositionValue(gauge->GetCurrentValue());
    rewardSlot->SetInfo(Reward{eRewardMainType::resource, int(eSubTypeResource::puzzle_piece_stone), stones});
}

void DecomposePiecePopup::OnClickDecompose() {
    int count = gauge->GetCurrentValue();
    // A count of 0 is refused and the popup stays open; from 1 on the request is sent and the
    // popup closes without waiting for the reply.
    if (count < 1) return Refuse("달고나 조각 분해를 위해 최소 1개 이상의 수량을 입력해주세요.");
    Network::SendDecomposePuzzlePiece(mTid, count);
    CloseUI();
}

// The pieces for one slot, and the chosen one with buttons to equip, enchant, break its limit and dismantle it.
class PuzzleSlotPopup : public Component {
    COMPONENT(PuzzleSlotPopup, scrollView, slotInfo, txt_name, txt_lv, levels, gains, btn_equip, btn_enchant,
              btn_breaklimit, btn_decompose)
    ACTIONS(PuzzleSlotPopup, Refresh, Choose, OnClickEquip, OnClickBreakLimit, OnClickDecompose)

public:
    // Chooses the piece in the slot or, if the slot is empty, the best one that the player owns.
    void SetInfo(Place place);
    void Refresh();
    void Choose(int tid);
    void OnClickEquip();
    void OnClickBreakLimit();
    void OnClickDecompose();

private:
    bool IsOwned() const { return bool(FindHeld<PuzzlePieceInfo>(User(), tc->TID)); }
    void ShowLevel();

    Ref<ThingGrid> scrollView;
    Ref<ThingSlot> slotInfo;
    Ref<Text> txt_name, txt_lv;
    Ref<ProgressBar> levels;
    Ref<GainList> gains;
    Ref<Button> btn_equip, btn_decompose;
    Ref<LevelUpButton> btn_enchant;
    Ref<PriceButton> btn_breaklimit;

    Place mPlace;
    Shared<const tc_puzzle_piece> tc;
};

// Stores the choice without redrawing the details; the caller has to follow with Refresh, as
// PuzzleInfoPopup::OnClickSlot does through RefreshInfo.
void PuzzleSlotPopup::SetInfo(Place place) {
    mPlace = place;
    tc = place.Piece();
    if (!tc) tc = BestHeld<PuzzlePieceInfo>(User(), place.FittingPieces());
    scrollView->ScrollToChosen();
}

void PuzzleSlotPopup::Refresh() {
    std::vector<Thing> things;
    for (auto& piece : mPlace.FittingPieces()) things.push_back(ThingOf(*piece));
    scrollView->Show(std::move(things), tc->TID);
    slotInfo->SetInfo(ThingOf(*tc).Plain());
    txt_name->text = Reward::Of(*tc).NameWithTier();
    // Compares table rows by pointer, so it relies on TableMgr handing out the same row for the
    // same piece.
    bool isPlaced = mPlace.Piece() == tc;
    btn_equip->SetText(isPlaced ? "장착중" : "장착");
    btn_equip->selected = IsOwned() && !isPlaced;
    btn_decompose->selected = Progress(*tc).count > 0;
    ShowLevel();
}

void PuzzleSlotPopup::ShowLevel() {
    // Copied for the buy callback, which then keeps paying for this piece even if another one is
    // chosen meanwhile.
    int tid = tc->TID;
    PuzzlePieceInfo progress = Progress(*tc);
    auto price = tc->Price(progress.breaklimit);
    int top = price.Top();
    // Offer returns the level to display. Label, bar and stat use it, while the break limit below
    // goes by progress.enchant, the level in the user's data.
    int level = btn_enchant->Offer({.key = tid,
                                    .price = price,
                                    .level = progress.enchant,
                                    .refusal = IsOwned() ? "" : notOwned,
                                    .buy = [tid](int count) { return Network::SendEnchantPuzzlePiece(tid, count); }});
    txt_lv->text = fmt::format("Lv.{}/{}", level, top);
    levels->SetValue(level, top, tid);
    // The next level is capped at the top: with a top of 30, level 29 is compared with 30 and
    // level 30 with itself.
    gains->SetItems({Gain::Of(tc->Stat(level), tc->Stat(std::min(level + 1, top)), "장착 효과")});

    auto copies = tc->BreakLimitCopies(progress.breaklimit);
    // Breaking takes the place of enchanting only when the top is reached and the table gives a
    // number of copies. With a top of 30 and 3 copies needed, enchant 30 swaps the buttons;
    // without such a number the enchant button stays even at 30.
    bool isAtLimit = progress.enchant >= top && copies;
    btn_enchant->SetActive(!isAtLimit);
    btn_breaklimit->SetActive(isAtLimit);
    if (isAtLimit) btn_breaklimit->SetPriceText(CopiesText(progress.count, int(*copies)), Thing::Of(*tc).look.icon);
}

void PuzzleSlotPopup::Choose(int tid) {
    tc = TableMgr::Get<tc_puzzle_piece>(tid);
    Refresh();
}

void PuzzleSlotPopup::OnClickEquip() {
    if (!IsOwned()) return Refuse(notOwned);
    // Nothing is redrawn here; the marks follow when the changed user data reaches
    // PuzzlePopup::Refresh.
    Network::SendEquipPuzzlePiece(mPlace.board, mPlace.slot, tc->TID).Then([] {
        SoundManager::I().PlayUIOneShot(SOUND::equip);
    });
}

void PuzzleSlotPopup::OnClickBreakLimit() {
    // Remembers the piece asked for, so that the effect doesn't play on another piece chosen
    // before the reply.
    auto celebrate = [this, asked = tc] {
        if (asked == tc) PlayEffect(GrowthEffect::FxPlayerBreakLimit, slotInfo->Host(), SOUND::breaklimit);
    };
    Network::SendBreakLimitPuzzlePiece(tc->TID).Then({shown, celebrate});
}

void PuzzleSlotPopup::OnClickDecompose() {
    if (!IsOwned()) return Refuse(notOwned);
    auto* popup = AppManager::I().OpenUI<DecomposePiecePopup>("01_Contents/UI/Puzzle/RES/Bundle/DecomposePiecePopup");
    if (popup) popup->SetInfo(*tc);
}

// ---- Boards ----

// A board with its pieces, the background of its tier, and the stat of the complete board.
class PuzzleSlot : public Component {
    COMPONENT(PuzzleSlot, txt_name, imgTier, imgPuzzlePiece, txt_stat, objPipmark)

public:
    void SetInfo(const Shared<const tc_puzzle>& row);

private:
    Ref<Text> txt_name, txt_stat;
    Ref<Image> imgTier;
    Ref<Repeater> imgPuzzlePiece;
    std::optional<Ref<Object>> objPipmark;
};

LIST_ADAPTER(PuzzleSlotGridAdapter, Shared<const tc_puzzle>, PuzzleSlot);

static std::string SetStatText(const Shared<PuzzleInfo>& board) {
    // Looked up by board and tier together. An unowned board and a tier without a row both end in
    // the text for none.
    auto row = board ? TableMgr::Get<tc_puzzle_stat>(board->tid, board->tier) : nullptr;
    if (!row) return LocalizeHelper::GetText("없음");
    StatGain stat = row->Stat(board->lv);
    return RewardInfoExtension::GetTierName(board->tier, true) + " " +
           UserInfoExtension::GetStatNameValue(stat.type, stat.value);
}

void PuzzleSlot::SetInfo(const Shared<const tc_puzzle>& row) {
    auto board = FindHeld<PuzzleInfo>(User(), row->TID);
    auto places = PlacesOf(*row);
    txt_name->text = fmt::format("Lv.{} {}", board ? board->lv : 0, LocalizeHelper::GetText(row->NAME));
    // The stat counts only what the board record holds, so a null board is passed on as it is and
    // handled there.
    txt_stat->text = SetStatText(board);
    imgTier->sprite =
        LoadPicture("01_Contents/UI/Puzzle/RES/Bundle/Textures/puzzle_tier_", std::max(board ? board->tier : 0, 1));
    imgPuzzlePiece->Show<Image>(places, [&](Image& quarter, Place place) {
        auto piece = place.Piece();
        quarter.sprite =
            EquipmentInfoExtension::GetPuzzlePieceIconSprite(piece ? piece->ICON : row->ICONS[size_t(place.slot)]);
        // Set in both cases, since a reused image would otherwise keep the dark tint of an empty
        // slot.
        quarter.color = piece ? Color{} : Color{0.1f, 0.08f, 0.2f, 0.55f};
    });
    if (objPipmark) (*objPipmark)->SetActive(std::ranges::any_of(places, &Place::CanBeFilled));
}

// One slot in the list beside the board, with the stat of its piece.
class PuzzlePieceStatSlot : public Component {
    COMPONENT(PuzzlePieceStatSlot, img_slot, statSlot, obj_disable, obj_pipmark)

public:
    void SetInfo(Place place, bool isChosen);

private:
    Ref<Image> img_slot;
    Ref<GainLine> statSlot;
    Ref<Object> obj_disable, obj_pipmark;
};

void PuzzlePieceStatSlot::SetInfo(Place place, bool isChosen) {
    auto piece = place.Piece();
    Host().name = fmt::format("slot_{}", place.slot);
    Host().Get<Button>()->argument = std::to_string(place.slot);
    Host().Get<Button>()->selected = isChosen;
    img_slot->sprite = LoadPicture("01_Contents/UI/Puzzle/RES/Bundle/Textures/slot", place.slot);
    obj_disable->SetActive(!piece);
    obj_pipmark->SetActive(place.CanBeFilled());
    // Hidden for an empty slot, which would otherwise keep the stat of the piece it held before.
    statSlot->SetActive(bool(piece));
    if (piece) statSlot->SetInfo(Gain::Of(piece->Stat(Progress(*piece).enchant)));
}

// One board with its slots, and the pieces for the chosen slot. Arrows lead to the other boards.
class PuzzleInfoPopup : public Component {
    COMPONENT(PuzzleInfoPopup, puzzleSlot, statSlots, puzzleSlotPopup, obj_no_slot)
    ACTIONS(PuzzleInfoPopup, OnClickSlot, OnClickPrevPuzzle, OnClickNextPuzzle, OnClickSetStat)

public:
    void SetInfo(Shared<const tc_puzzle> row);
    void RefreshInfo();
    void OnClickSlot(int slot);
    void OnClickPrevPuzzle() { Turn(-1); }
    void OnClickNextPuzzle() { Turn(1); }
    // Opens the list of the board's stats at each tier.
    void OnClickSetStat();

private:
    void Turn(int step);

    Ref<PuzzleSlot> puzzleSlot;
    Ref<Repeater> statSlots;
    Ref<PuzzleSlotPopup> puzzleSlotPopup;
    Ref<Object> obj_no_slot;

    Shared<const tc_puzzle> tc;
    // Empty while no slot is chosen; 0 can't stand for that because it is a real slot.
    std::optional<int> mSlot;
};

void PuzzleInfoPopup::SetInfo(Shared<const tc_puzzle> row) {
    tc = std::move(row);
    // Cleared before drawing: a slot chosen on the previous board would bring back the panel with
    // that board's piece.
    mSlot.reset();
    RefreshInfo();
}

void PuzzleInfoPopup::RefreshInfo() {
    puzzleSlot->SetInfo(tc);
    // An empty mSlot equals no slot number, so no line is marked then.
    statSlots->Show<PuzzlePieceStatSlot>(PlacesOf(*tc),
                                         [this](auto& line, Place place) { line.SetInfo(place, place.slot == mSlot); });
    obj_no_slot->SetActive(!mSlot);
    puzzleSlotPopup->SetActive(mSlot.has_value());
    if (mSlot) puzzleSlotPopup->Refresh();
}

void PuzzleInfoPopup::OnClickSlot(int slot) {
    Place place{tc->TID, slot};
    // The panel needs a piece to show, so a slot that no piece fits is ignored and the earlier
    // choice stays.
    if (place.FittingPieces().empty()) return;
    mSlot = slot;
    // Has to precede RefreshInfo, which redraws the panel from the place and piece stored here.
    puzzleSlotPopup->SetInfo(place);
    RefreshInfo();
}

void PuzzleInfoPopup::Turn(int step) {
    auto all = TableMgr::GetAllList<tc_puzzle>();
    // Neighbours are found by number, which takes board numbers without gaps. With rows 1 to 5 in
    // order, a step on from 5 finds no 6 and goes to the first row, and a step back from 1 goes to
    // the last.
    auto next = TableMgr::Get<tc_puzzle>(tc->TID + step);
    SetInfo(next ? next : all[step < 0 ? all.size() - 1 : 0]);
}

void PuzzleInfoPopup::OnClickSetStat() {
    std::vector<Ability> lines;
    for (auto& row : TableMgr::GetAllList<tc_puzzle_stat>()) {
        if (row->TID != tc->TID) continue;
        // One line per tier: the value from the row, then in brackets what each level adds.
        lines.emplace_back(fmt::format("{} {} [{} +{}]", RewardInfoExtension::GetTierName(row->TIER, true),
                                       UserInfoExtension::GetStatNameValue(row->STAT_TYPE, row->STAT_VALUE),
                                       LocalizeHelper::GetText("레벨당"),
                                       UserInfoExtension::GetStatValue(row->STAT_TYPE, row->STAT_ADD_VALUE)));
    }
    // The lines are copied into the callback, which can outlive this method.
    StickerStatPopup::Open("완성 효과", [lines] { return lines; });
}

// The puzzle page of the inventory. It shows all boards of the active preset, or a single one that the player has
// opened.
class PuzzlePopup : public Component {
    COMPONENT(PuzzlePopup, obj_boards, scrollView, presets, puzzleInfoPopup)
    ACTIONS(PuzzlePopup, ShowInfoPopup, OnClickStatList)

public:
    // 0 returns to the list of boards.
    void ShowInfoPopup(int tid);
    void OnClickStatList();

private:
    void OnCreate() override;
    void OnShow() override;
    void Refresh();

    Ref<Object> obj_boards;
    Ref<PuzzleSlotGridAdapter> scrollView;
    Ref<PresetBar> presets;
    Ref<PuzzleInfoPopup> puzzleInfoPopup;
};

void PuzzlePopup::OnCreate() {
    scrollView->onFill = [](PuzzleSlot& slot, auto& row, int) {
        slot.Host().name = fmt::format("puzzle_{}", row->TID);
        // Carries the board's number for ShowInfoPopup, so that a click opens this board.
        slot.Host().Get<Button>()->argument = std::to_string(row->TID);
    };
}

void PuzzlePopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Each showing starts from the list, even if a board was open when the page was last hidden.
    ShowInfoPopup(0);
}

void PuzzlePopup::Refresh() {
    // With a board open, the hidden list is left alone; ShowInfoPopup(0) comes through here again
    // and brings it up to date.
    if (puzzleInfoPopup->IsActive()) return puzzleInfoPopup->RefreshInfo();
    auto all = TableMgr::GetAllList<tc_puzzle>();
    scrollView->SetItems({all.begin(), all.end()});
    presets->Offer(User().userPuzzlePieceEquipInfo, Network::SendSetPuzzlePreset);
}

void PuzzlePopup::ShowInfoPopup(int tid) {
    auto board = TableMgr::Get<tc_puzzle>(tid);
    obj_boards->SetActive(!board);
    // Has to be set before Refresh, which checks it to decide between the board and the list.
    puzzleInfoPopup->SetActive(bool(board));
    board ? puzzleInfoPopup->SetInfo(board) : Refresh();
}

void PuzzlePopup::OnClickStatList() {
    StickerStatPopup::Open("달고나 효과", eStatSource::Puzzles);
}
