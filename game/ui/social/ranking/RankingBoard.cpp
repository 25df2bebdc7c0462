/*
 * Runs at most one request at a time and turns its reply into rows. Await replaces mRequest, which
 * drops the old callbacks and cover, and ShowRows ends the request before it fills the list.
 */
#include "game/ui/social/ranking/RankingBoard.h"

#include "game/core/app/GlobalEvent.h"

void RankingBoard::OnShow() {
    GlobalEvent::MidnightRefreshCallback.Add(shown, [this] {
        if (mAsk) mAsk();
    });
}

void RankingBoard::OnHide() {
    mAsk = nullptr;
    EndRequest();
}

void RankingBoard::Await(const Network::SentCall& call, Callback<> show) {
    EndRequest();
    mRequest = std::make_unique<Request>();
    Callback<> succeed(mRequest->life, [this, show] {
        EndRequest();
        show();
    });
    Callback<> fail(mRequest->life, [this] {
        EndRequest();
        // The flag is cleared before asking again, so a second failure goes on to blank the board.
        if (mAsk && std::exchange(mMayRetry, false)) return mAsk();
        for (Object* part : {&scrollView->Host(), myRankingSlot.Get(), obj_no_rank.Get()}) part->SetActive(false);
    });
    call.Then(succeed).Else(fail);
}

Object& RankingBoard::ShowRows(int count, bool hasOwn, std::function<void(Object&, int)> fill) {
    EndRequest();
    scrollView->row = row;
    scrollView->fill = std::move(fill);
    scrollView->ResetRows(count);
    scrollView->SetActive(true);
    scrollView->ScrollToItem(0);
    obj_no_rank->SetActive(count == 0);

    // The pinned row is cloned once and then reused.
    if (!mOwnRow) mOwnRow = &row->Clone(myRankingSlot.Get());
    myRankingSlot->SetActive(hasOwn);
    return *mOwnRow;
}
