/*
 * Lays the board out once, draws the player's position, counts and milestones on each refresh, and
 * plays a roll. A roll for a ticket and one for an ad both go through Play, so the base class
 * holds back redraws while Roll sends the call, turns the wheel and moves the pawn. During the
 * move mCurNodeIdx is counted up locally. The refresh after the show then sets it again from the
 * player's state, which also brings back the controls if the call failed.
 */
#include <cmath>

#include "engine/animate/Tweens.h"
#include "engine/time/Clock.h"
#include "engine/ui/UiSound.h"
#include "game/net/EventCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/RewardsAtEnd.h"
#include "game/tables/ConstTables.h"
#include "game/tables/EventTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/events/FixedTimeEventGroup.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/client/UserDataManager.h"

using MarbleRow = Shared<const tc_marble_event_reward>;
using MarbleKind = tc_marble_event_reward::Kind;

// Keeps the order of the table, which for squares is also their order on the board.
static std::vector<MarbleRow> RowsOf(MarbleKind kind) {
    std::vector<MarbleRow> rows;
    for (auto& row : TableMgr::GetAllList<tc_marble_event_reward>()) {
        if (row->GetKind() == kind) rows.push_back(row);
    }
    return rows;
}

// The reward for a number of laps or of throws.
class MarbleMilestoneSlot : public Component {
    COMPONENT(MarbleMilestoneSlot, mFinishTargetLabel, mRewardSlots)

public:
    void SetInfo(const MarbleRow& row);

private:
    Ref<Text> mFinishTargetLabel;
    Ref<Repeater> mRewardSlots;
};

LIST_ADAPTER(MarbleMilestoneListAdapter, MarbleRow, MarbleMilestoneSlot);

void MarbleMilestoneSlot::SetInfo(const MarbleRow& row) {
    auto& board = User().userFixedTimeEventInfo.marbleInfo;
    // Holds its own reference to the row, since it runs at a later tap. Laps and throws are
    // claimed through different calls.
    auto claim = [row] {
        if (row->GetKind() == MarbleKind::Laps) {
            Network::SendReceiveMarbleFinishReward(row->TID);
        } else {
            Network::SendReceiveUseMarbleDiceReward(row->TID);
        }
    };
    mFinishTargetLabel->text = LocalizeHelper::Format("{0}회", row->FINISH);
    // All slots of a milestone share the same claim, so a tap on one of its rewards claims the
    // whole row.
    mRewardSlots->Show<StepRewardSlot>(RewardsToShow(row->Rewards()), [&](StepRewardSlot& slot, const Reward& reward) {
        slot.Host().name = fmt::format("milestone_{}", row->TID);
        slot.SetStep(reward, StepStateOf(row->IsReached(board), row->IsReceived(board)), claim);
    });
}

// A square of the board, with its prize or a flag.
class MarbleNode : public Component {
    COMPONENT(MarbleNode, NodeReward, obj_no_prize)

public:
    void SetInfo(const tc_marble_event_reward& row) {
        auto prizes = row.Rewards();
        NodeReward->SetActive(!prizes.empty());
        obj_no_prize->SetActive(prizes.empty());
        // Only the first prize of a square is shown.
        if (!prizes.empty()) NodeReward->SetInfo(Reward::Of(prizes.front()));
    }

private:
    Ref<RewardSlot> NodeReward;
    Ref<Object> obj_no_prize;
};

// The board game. The wheel spins until the reply arrives and then stops at the number. The pawn moves there square by
// square, and only then are the prize and the new counts shown.
class FixedTimeEventGroupMarble : public FixedTimeEventGroup {
    COMPONENT(FixedTimeEventGroupMarble, mRewards, mMarblePlayer, mPawnFigure, mControls, mBtnRollDice, obj_ads,
              mRouletteAniObj, mRouletteTF, mFinishCntLabel, mUseDiceCntLabel, mFinishRewardNodes, mUseDiceRewardNodes,
              mPackageSlot, mRoulettePlayMinTime, mRouletteSpeed, mRouletteTargetRollTime, mRouletteResultShowTime,
              mTargetAngles, mMoveTime, mMoveNextNodeDelayFrame, mHopHeight)
    ACTIONS(FixedTimeEventGroupMarble, OnClickRoulette)

public:
    void OnClickRoulette();

private:
    void OnCreate() override;
    void OnShow() override;
    void RefreshGroup(const FixedTimeEventInfo& event) override;

    void SetPackageSlot();
    Vec2 CellOf(int node) const;
    void PlacePawn(Vec2 cell) { PlaceInGrid(*mMarblePlayer, cell, mColumns, mRows); }
    void ShowRoulette(bool isShown);

    Task<> Roll(bool use_ads, bool use_ticket);
    Task<> PlayRoulette(Network::SentCall roll);
    Task<> PlayRouletteTargetAngle(int diceResult);
    Task<> PlayerMove(int diceResult);

    Ref<Repeater> mRewards;
    Ref<Object> mMarblePlayer, mControls, mRouletteAniObj, mRouletteTF;
    Ref<RectTransform> mPawnFigure;
    Ref<PriceButton> mBtnRollDice;
    Ref<AdButton> obj_ads;
    Ref<Text> mFinishCntLabel, mUseDiceCntLabel;
    Ref<MarbleMilestoneListAdapter> mFinishRewardNodes, mUseDiceRewardNodes;
    std::vector<Ref<PackageSlot>> mPackageSlot;

    // Times in seconds, angles in degrees. The angles for the numbers are above 360, so that the wheel never turns
    // back.
    float mRoulettePlayMinTime = 2, mRouletteSpeed = 300, mRouletteTargetRollTime = 1, mRouletteResultShowTime = 1;
    std::vector<float> mTargetAngles;
    float mMoveTime = 0.22f, mHopHeight = 28;
    int mMoveNextNodeDelayFrame = 5;

    // The squares are the edge of a grid.
    int mNodeCount = 1, mColumns = 2, mRows = 2;
    // Can run past the last square during a move, as CellOf wraps it around.
    int mCurNodeIdx = 0;  // the square on which the pawn is drawn
};

void FixedTimeEventGroupMarble::OnCreate() {
    auto squares = RowsOf(MarbleKind::Square);
    // At least 1, because CellOf divides by this number.
    mNodeCount = std::max(int(squares.size()), 1);
    // The edge of a grid has 2 * (columns + rows) - 4 squares, which is solved here for the sum,
    // rounding up. 20 squares give 12, split into 5 rows and 7 columns, whose edge is 20 again. 19
    // squares give the same grid with one place left empty. The lower limits keep the grid at 2 by
    // 2 or more.
    int columnsAndRows = std::max((mNodeCount + 1) / 2 + 2, 4);
    mRows = std::max(columnsAndRows * 5 / 12, 2);
    mColumns = columnsAndRows - mRows;
    int index = 0;
    mRewards->Show<MarbleNode>(squares, [&](MarbleNode& node, const MarbleRow& row) {
        node.SetInfo(*row);
        PlaceInGrid(node.Host(), CellOf(index++), mColumns, mRows);
    });
}

// Squares are numbered clockwise from the upper left corner.
Vec2 FixedTimeEventGroupMarble::CellOf(int node) const {
    // Walks along the top, right, bottom and left side, subtracting the length of each side that
    // is passed. With 7 columns and 5 rows, across is 6 and down is 4. Square 8 has 2 left after
    // the top, so it lies at {6, 2}. Square 18 has 12 left after the top and 8 after the right
    // side, which is 2 more than the bottom holds, so it lies at {0, 2}. Square 20 of 20 wraps to
    // the start.
    float across = float(mColumns - 1), down = float(mRows - 1), way = float(node % mNodeCount);
    if (way <= across) return {way, 0};
    if ((way -= across) <= down) return {across, way};
    if ((way -= down) <= across) return {across - way, down};
    return {0, down - (way - across)};
}

void FixedTimeEventGroupMarble::OnShow() {
    FixedTimeEventGroup::OnShow();
    // A roll paid for with an ad arrives here instead of at OnClickRoulette, so it skips the check
    // of the tickets.
    NetLinks::RollMarbleForAd.Add(shown, [this](bool use_ticket) { Play(Roll(true, use_ticket)); });
}

void FixedTimeEventGroupMarble::RefreshGroup(const FixedTimeEventInfo& event) {
    auto& board = Progress().marbleInfo;
    ShowCurrencies({event.GetResourceTypeByEventType()});
    ShowRoulette(false);
    // A stored position outside the squares of the table is moved to the nearest valid one.
    mCurNodeIdx = std::clamp(board.curNodeIdx, 0, mNodeCount - 1);
    PlacePawn(CellOf(mCurNodeIdx));
    // A hop that was interrupted would otherwise leave the pawn in the air.
    mPawnFigure->position.y = 0;

    mFinishCntLabel->text = LocalizeHelper::Format("현재 완주 {0}회", board.finishCnt);
    mUseDiceCntLabel->text = LocalizeHelper::Format("현재 사용 {0}회", board.useDiceCnt);
    mFinishRewardNodes->SetItems(RowsOf(MarbleKind::Laps));
    mUseDiceRewardNodes->SetItems(RowsOf(MarbleKind::Rolls));

    mBtnRollDice->SetCost(event.GetResourceTypeByEventType(), tc_const::Value("fixed_time_event_marble_cost"));
    // The cost must be set before IsAffordable is asked. SetOffer stands first so that it runs on
    // each refresh, even when the ad stays hidden because the player can pay.
    obj_ads->SetActive(obj_ads->SetOffer(eAdRewardType::event_marble) && !mBtnRollDice->IsAffordable());
    SetPackageSlot();
}

void FixedTimeEventGroupMarble::SetPackageSlot() {
    for (int index = 0; auto& slot : mPackageSlot) {
        // The index advances for each slot, so a missing entry empties its own slot and doesn't
        // shift the others.
        auto id = TableMgr::Get<tc_const_string>("marble_event_package", index++);
        slot->SetInfo(id ? TableMgr::Get<tc_shop_billing>(id->VALUE) : nullptr);
    }
}

void FixedTimeEventGroupMarble::ShowRoulette(bool isShown) {
    mRouletteAniObj->SetActive(isShown);
    mControls->SetActive(!isShown);
}

// ---- A roll ----

void FixedTimeEventGroupMarble::OnClickRoulette() {
    if (!mBtnRollDice->IsAffordable()) return Refuse("입장티켓이 부족합니다.");
    Play(Roll(false, false));
}

Task<> FixedTimeEventGroupMarble::Roll(bool use_ads, bool use_ticket) {
    auto roll = Network::SendUseMarbleDice(use_ads, use_ticket);
    // Created before the first wait and kept until the coroutine ends, also by the early
    // co_return, because the prize mustn't appear before the pawn has arrived.
    RewardsAtEnd prize(roll);
    ShowRoulette(true);
    co_await PlayRoulette(roll);
    // There is no number to show after a failed call. The refresh at the end of the show hides the
    // wheel.
    if (!roll) co_return;
    co_await PlayRouletteTargetAngle(roll->diceResult);
    // ShowRoulette(false) would bring the controls back too early. They stay hidden until the pawn
    // has arrived and the page is refreshed.
    mRouletteAniObj->SetActive(false);
    co_await PlayerMove(roll->diceResult);
}

// Spins until the reply has arrived and the minimum time has passed, or until the call fails.
Task<> FixedTimeEventGroupMarble::PlayRoulette(Network::SentCall roll) {
    // With a minimum of 2 seconds, a reply after 0.5 seconds still spins until 2, and one after 3
    // seconds stops the wheel at once. A failure stops it without regard to the minimum.
    for (float passed = 0; !roll.IsOver() || (roll && passed < mRoulettePlayMinTime); passed += Clock::I().Delta()) {
        // Keeping the angle below 360 ensures that the target angles lie ahead: 350 degrees plus a
        // step of 15 becomes 5.
        mRouletteTF->SetAngles({0, 0, std::fmod(mRouletteTF->Angles().z + mRouletteSpeed * Clock::I().Delta(), 360.f)});
        co_await NextFrame();
    }
}

Task<> FixedTimeEventGroupMarble::PlayRouletteTargetAngle(int diceResult) {
    // A number without an angle skips the stop of the wheel, but the pawn still moves.
    if (diceResult < 1 || diceResult > std::ssize(mTargetAngles)) co_return;
    auto turn = [this](float angle) { mRouletteTF->SetAngles({0, 0, angle}); };
    // From 200 degrees to a target of 450, the wheel turns on by 250 and rests at 90.
    co_await Tweens::Value(mRouletteTF->Angles().z, mTargetAngles[size_t(diceResult - 1)], mRouletteTargetRollTime,
                           turn);
    UiSound::Play("theme/open");
    co_await Delay(mRouletteResultShowTime * 1000);
}

Task<> FixedTimeEventGroupMarble::PlayerMove(int diceResult) {
    // The walk is limited to one lap, and a result of zero or less doesn't move the pawn.
    for (int step = 0; step < std::min(diceResult, mNodeCount); ++step) {
        // The start is read before the index is raised. On a board of 20, a step from 19 leads to
        // index 20, which CellOf places on the first square.
        Vec2 from = CellOf(mCurNodeIdx), to = CellOf(++mCurNodeIdx);
        auto hop = [=, this](float done) {
            PlacePawn(from + (to - from) * done);
            // A parabola that is 0 at both ends and reaches mHopHeight halfway: 28 * 4 * 0.5 * 0.5
            // = 28. Linear easing keeps this arc even over time.
            mPawnFigure->position.y = mHopHeight * 4 * done * (1 - done);
        };
        co_await Tweens::Value(0, 1, mMoveTime, hop, {.easing = Easing::Linear});
        UiSound::Play("theme/tick");
        for (int frame = 0; frame < mMoveNextNodeDelayFrame; ++frame) co_await NextFrame();
    }
}
