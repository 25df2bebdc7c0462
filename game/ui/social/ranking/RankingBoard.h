// Every ranking is shown on this board: a list, the player's own row pinned below it, and a mark when the list is empty.
//
//     <RankingBoard id="board" template="01_Contents/UI/Ranking/RES/Bundle/RankingBoard" grow="1"/>
//
//     board->Ask([] { return Network::SendRankListInfo(eRankType::stage, 0, RankingBoard::length); });
//
// Rows are players unless `row` names another template, whose class has a `SetInfo` for the reply's entries. A screen
// that ranks both clans and players has a board for each and shows one of them.
//
//     <RankingBoard id="clans" template="01_Contents/UI/Ranking/RES/Bundle/RankingBoard" row="ClanRankingSlot"/>
//
//     clans->Ask<ClanRankingSlot>([=] { return Network::SendClanRankList(type, 0, RankingBoard::length, false); });
#pragma once

#include "engine/ui/ListView.h"
#include "game/net/Sent.h"
#include "game/ui/social/ranking/RankingSlot.h"
#include "game/ui/widgets/LoadingCover.h"

// A board's recycled rows, whatever their class.
class RankingList : public ListView {
    COMPONENT(RankingList)

public:
    std::function<void(Object& row, int index)> fill;

private:
    void FillRow(Object& listed, int index) override { fill(listed, index); }
};

class RankingBoard : public Component {
    COMPONENT(RankingBoard, row, scrollView, myRankingSlot, obj_no_rank)

public:
    using Needs = RectTransform;
    // How many entries a board asks for; there is no paging.
    static constexpr int length = 100;

    // Covers the screen until the request ends, then shows the reply's `rankInfos` and `myRankInfo`. Until then the
    // board keeps what it shows. The reply is ignored if the board was hidden or asked again meanwhile, so the call
    // should be `unguarded`. After a failure `send` is called once more, and then the board is blank. While the board is
    // shown, it is also called on each new day, which may have begun another week.
    template <class Slot = RankingSlot>
    void Ask(auto send) {
        mAsk = [this, send] {
            auto call = send();
            Await(call, [this, call] {
                if constexpr (requires { call->myRankInfo; }) {
                    Show<Slot>(call->rankInfos, call->myRankInfo);
                } else {
                    Show<Slot>(call->rankInfos);
                }
            });
        };
        mMayRetry = true;
        mAsk();
    }
    // The same for a screen that does more with the reply: `show` runs on success and calls Show.
    void Await(const Network::SentCall& call, Callback<> show);

    // Lists the entries in their order, from the top. Without `own` no row is pinned.
    template <class Slot = RankingSlot, class Entry>
    void Show(Records<Entry> entries, const std::type_identity_t<Shared<Entry>>& own = nullptr) {
        Object& ownRow = ShowRows(int(entries.size()), own != nullptr, [entries](Object& listed, int index) {
            listed.GetBelow<Slot>(true)->SetInfo(entries.at(size_t(index)));
        });
        if (own) ownRow.GetBelow<Slot>(true)->SetInfo(own);
    }

private:
    void OnShow() override;
    void OnHide() override;
    void EndRequest() { mRequest.reset(); }
    // Returns the pinned row.
    Object& ShowRows(int count, bool hasOwn, std::function<void(Object& row, int index)> fill);

    TemplatePtr row;
    Ref<RankingList> scrollView;
    Ref<Object> myRankingSlot, obj_no_rank;

    Ref<Object> mOwnRow;
    std::function<void()> mAsk;
    bool mMayRetry = false;
    // The request under way; null while there is none.
    struct Request {
        Mortal life;  // owns the callbacks
        LoadingCover cover{LoadingUIChecker::ActiveLoadingGlobalUIEvent};
    };
    std::unique_ptr<Request> mRequest;
};
