/*
 * Keeps one figure as a child of the element and drives its animator. Play swaps the figure when
 * the card changes and starts the greeting, and OnUpdate moves on to the idle clip once the
 * greeting has run out. The clip names are built from mCard, so it is set before Greet is called.
 */
#include "game/ui/widgets/UIPlayerView.h"

#include "engine/draw/WorldDrawable.h"
#include "engine/reflect/Letters.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"

template <class Row>
static std::string ViewNameOf(int tid) {
    auto row = TableMgr::Get<Row>(tid);
    return row ? row->PATH : "";
}

bool UIPlayerView::Play(ePlayerType type, int tid) {
    // OnHide empties mCard, so the same card is built and greets again after the element was
    // hidden.
    if (std::exchange(mCard, {type, tid}) == std::pair(type, tid)) return false;
    if (auto before = std::exchange(mView, nullptr)) {
        before->SetActive(false);
        before->Host().Destroy();
    }
    auto name = type == ePlayerType::ruzaz ? ViewNameOf<tc_ruzaz>(tid) : ViewNameOf<tc_player>(tid);
    // The card stays remembered without a figure: asking for it again returns false, and Greet and
    // OnUpdate do nothing while mView is null.
    if (name.empty()) return true;
    auto original = ResourceMgr::I().Load<UnitView>(Player::FolderOf(type) + name);
    if (!original) return true;

    Object& figure = original->Host().Clone(&Host());
    figure.Add<SortingGroup>();
    figure.SetScale({unitScale, unitScale, 1});
    mView = figure.Get<UnitView>();
    mView->InitForScreen();
    Greet();
    return true;
}

std::string UIPlayerView::State(const char* clip) const {
    std::string owner = UpperCase(NameOf(mCard.first));
    return fmt::format("{}_{}_ANI", owner, clip);
}

void UIPlayerView::Greet() {
    if (mView) mView->GetAnimator().Play(State(mCard.first == ePlayerType::ruzaz ? "CALL" : "BUFF"));
}

void UIPlayerView::OnUpdate() {
    if (!mView || mCard.second == 0 || mView->GetAnimator().Progress() < 1) return;
    auto idle = State("IDLE");
    // A finished idle clip gets this far too; the comparison keeps it from being started again.
    if (mView->GetAnimator().StateName() != idle) mView->GetAnimator().Play(idle);
}
