#include "game/ui/social/ranking/RankingBoard.h"

#include "game/core/ui/LoadingUIChecker.h"

void RankingBoard::Await(const Network::SentCall& call, Callback<> show) {
    scrollView->SetActive(false);
    myRankingSlot->SetActive(false);
    obj_no_rank->SetActive(false);

    mRequest = std::make_unique<Mortal>();
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
    Callback<> succeed(*mRequest, [this, show] {
        EndRequest();
        show();
    });
    Callback<> fail(*mRequest, [this] { EndRequest(); });
    call.Then(succeed).Else(fail);
}

void RankingBoard::EndRequest() {
    if (std::exchange(mRequest, nullptr)) LoadingUIChecker::ActiveLoadingGlobalUIEvent(false);
}

Object& RankingBoard::ShowRows(int count, bool hasOwn, std::function<void(Object&, int)> fill) {
    EndRequest();
    scrollView->row = row;
    scrollView->fill = std::move(fill);
    scrollView->ResetRows(count);
    scrollView->SetActive(true);
    scrollView->ScrollToItem(0);
    obj_no_rank->SetActive(count == 0);

    if (!mOwnRow) mOwnRow = &row->Clone(myRankingSlot.Get());
    myRankingSlot->SetActive(hasOwn);
    return *mOwnRow;
}
