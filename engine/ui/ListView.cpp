/*
 * Scrolls through any number of items with only the row objects that the window needs. mSizes has
 * a size for each group of cells, guessed until the layout has measured it, and StartOf sums these
 * up to find where a group begins. ShowRows turns the scroll offset into a range of items and
 * fills rows for the missing ones; Measure then corrects the sizes, PlaceRows positions the rows,
 * and OnArranged fills again where the corrections brought more into sight. Code that changes a
 * size must clear mStarts, and code that changes the items sets mStale, so that the next ShowRows
 * refills all visible rows.
 */
#include "engine/ui/ListView.h"

#include "engine/Common.h"
#include "engine/device/Log.h"

// Of a row that doesn't name its size, until one was seen.
static constexpr float guessedSize = 60;

void ListView::Start() {
    if (mStarted) return;
    mStarted = true;
    // Comes before the content is made: without content the template is looked for among the
    // list's own children, where the new object would be the first.
    FindTemplate();
    if (!content) {
        Object& object = Object::New("Content", &Host());
        object.SetSiblingIndex(0);
        content = &object.Add<RectTransform>();
    }
    HoldContent();
    auto* rows = content->Host().Get<ListRows>();
    if (!rows) {
        rows = &content->Host().Add<ListRows>();
    } else {
        // The copy of a started list has rows that it doesn't know.
        auto& copied = content->Host().Children();
        for (size_t i = 0; i < copied.size(); ++i) {
            copied[i]->SetActive(false);
            copied[i]->Destroy();
        }
    }
    rows->list = this;
    mColumns = CountColumns();
    auto* rect = row ? row->Get<RectTransform>() : nullptr;
    float named = rect ? (vertical ? rect->height : rect->width) : RectTransform::automatic;
    // A template of height 80 with margins of 4 and 4 gives 88. One that names no size has -1 here
    // and gets the guess.
    mUsualSize = named < 0 ? guessedSize : named + (vertical ? rect->margin.Height() : rect->margin.Width());
}

void ListView::FindTemplate() {
    if (row) return;
    Object& parent = content ? content->Host() : Host();
    for (auto& child : parent.Children()) {
        if (bar && child.get() == &bar->Host()) continue;
        row = child->CloneTemplate();
        child->SetActive(false);
        child->Destroy();
        return;
    }
    Log::Error("{}: there is nothing to make rows from", Path());
}

void ListView::OnShow() {
    ScrollView::OnShow();
    mStale = true;
}

// ---- The number of rows ----

void ListView::ResetRows(int count, bool keepEnd) {
    Start();
    // Taken before the count changes, because CountChanged moves the content by the difference
    // between the two lengths.
    float before = Length();
    int countBefore = mCount;
    mCount = std::max(count, 0);
    // The sizes of the old rows are the best guess. Otherwise the lowest row in sight would be hidden for a moment, and
    // lose the press of a finger on it.
    mSizes.resize(size_t(Groups()), GroupSize{mUsualSize});
    // Measure keeps the view steady at a measured group, so sizes left from old rows must not pass
    // as measured.
    for (auto& known : mSizes) known.measured = false;
    mStarts.clear();
    CountChanged(before, countBefore, keepEnd);
}

void ListView::InsertRows(int at, int count, bool keepEnd) {
    Start();
    if (count <= 0) return;
    float before = Length();
    int countBefore = mCount;
    at = std::clamp(at, 0, mCount);
    mCount += count;
    // With one column a group is a row, and the other sizes stay valid. In a grid one new item
    // shifts the later ones into other groups, so the sizes are given up.
    if (Columns() == 1) {
        mSizes.insert(mSizes.begin() + at, size_t(count), GroupSize{mUsualSize});
        mStarts.clear();
    } else {
        ForgetSizes();
    }
    CountChanged(before, countBefore, keepEnd);
}

void ListView::RemoveRows(int at, int count, bool keepEnd) {
    Start();
    at = std::clamp(at, 0, mCount);
    // Of 10 rows, removing 5 from index 8 on takes away 2, and from index 10 on none.
    count = std::min(count, mCount - at);
    if (count <= 0) return;
    float before = Length();
    int countBefore = mCount;
    mCount -= count;
    if (Columns() == 1) {
        mSizes.erase(mSizes.begin() + at, mSizes.begin() + at + count);
        mStarts.clear();
    } else {
        ForgetSizes();
    }
    CountChanged(before, countBefore, keepEnd);
}

// mHoldsEnd outlives this call: Measure goes on holding the end while guessed sizes turn into real
// ones, until a press, the wheel, ScrollToGroup or the next change of the count.
void ListView::CountChanged(float lengthBefore, int countBefore, bool keepEnd) {
    mGoal = -1;
    // A list that was empty begins at its start.
    mHoldsEnd = keepEnd && countBefore > 0;
    for (auto& made : mRows) {
        if (made.index >= mCount) made.index = -1;
    }
    // When the length grows from 1000 to 1120 the offset grows by 120, which leaves the same
    // distance to the end.
    if (mHoldsEnd) Rebase(Along(Length() - lengthBefore));
    // What stands beyond the new end comes back at once, but a scroll in progress keeps its speed.
    if (!IsMoving()) Rebase(Bounded(Offset()) - Offset());
    mStale = true;
    // Before the first layout the window has no size, and mStale waits for a later ShowRows.
    if (IsActive() && At(ViewSize(), Axis()) > 0) ShowRows();
    Place();
}

void ListView::Refill() {
    mStale = true;
    if (IsActive()) ShowRows();
}

void ListView::ForgetSizes() {
    mSizes.assign(size_t(Groups()), GroupSize{mUsualSize});
    mStarts.clear();
}

// ---- Sizes ----

int ListView::CountColumns() const {
    if (columns > 0) return columns;
    auto* rect = row ? row->Get<RectTransform>() : nullptr;
    float cell = rect ? (vertical ? rect->width + rect->margin.Width() : rect->height + rect->margin.Height()) : 0;
    float room = At(ViewSize(), 1 - Axis()) - Gutter() - (vertical ? padding.Width() : padding.Height());
    // A room of 320 with cells of 100 and spacing 10 gives 330 / 110, so 3 columns: the last cell
    // needs no spacing after it. The 0.01 keeps rounding from losing a column that just fits.
    return cell > 0 ? std::max(1, int((room + spacing + 0.01f) / (cell + spacing))) : 1;
}

// Sizes 60 and 80 with spacing 10 and no padding give the starts 0, 70 and 160. The last is where
// a further group would begin, so Length takes one spacing off.
float ListView::StartOf(int group) const {
    if (mStarts.empty()) {
        float at = Before();
        for (auto& known : mSizes) {
            mStarts.push_back(at);
            at += known.size + spacing;
        }
        mStarts.push_back(at);
    }
    return mStarts[size_t(std::clamp(group, 0, int(mSizes.size())))];
}

float ListView::Length() const {
    return mSizes.empty() ? Before() + After() : StartOf(int(mSizes.size())) - spacing + After();
}

Vec2 ListView::ContentSize() const {
    return vertical ? Vec2{ViewSize().x, Length()} : Vec2{Length(), ViewSize().y};
}

const ListView::Row* ListView::Find(const RectTransform* rect) const {
    for (auto& made : mRows) {
        if (made.rect == rect) return &made;
    }
    return nullptr;
}

float ListView::Measure(int axis, std::span<const LayoutGroup::Item> items) {
    if (axis != Axis()) return -1;
    // A group is as large as its largest cell.
    std::map<int, float> seen;
    for (auto& item : items) {
        const Row* made = Find(item.rect);
        if (made && made->index >= 0 && item.wanted >= 0) {
            float& size = seen[made->index / Columns()];
            size = std::max(size, item.wanted);
        }
    }
    // What the player looks at stays where it is: the first group in sight whose size was known already.
    float moved = 0, top = At(Offset(), axis);
    int still = -1;
    for (auto& [group, size] : seen) {
        const GroupSize& known = mSizes[size_t(group)];
        // StartOf still answers from the old sizes here, since mStarts is cleared only after both
        // loops.
        if (known.measured && StartOf(group) + known.size > top && still < 0) still = group;
    }
    for (auto& [group, size] : seen) {
        GroupSize& known = mSizes[size_t(group)];
        // If a group above the steady one turns out 80 instead of 60, the offset grows by 20 as
        // well and the picture doesn't jump. When the end is held, each change counts.
        if (mHoldsEnd || group < still) moved += size - known.size;
        known = {size, true};
        mUsualSize = size;
    }
    if (!seen.empty()) mStarts.clear();
    if (moved != 0) Rebase(Along(moved));
    return Length();
}

void ListView::PlaceRows(int axis, std::span<LayoutGroup::Item> items, float size) {
    bool along = axis == Axis();
    float start = axis == 0 ? padding.left : padding.top;
    float room = size - (axis == 0 ? padding.Width() : padding.Height());
    // A room of 320 for three columns with spacing 10 gives cells of 330 / 3 - 10 = 100, at 0, 110
    // and 220.
    float share = (room + spacing) / float(Columns()) - spacing;
    for (auto& item : items) {
        const Row* made = Find(item.rect);
        if (!made || made->index < 0) continue;
        int place = along ? made->index / Columns() : made->index % Columns();
        float cell = along ? mSizes[size_t(place)].size : share;
        item.at = (along ? StartOf(place) : start + float(place) * (share + spacing)) + item.before;
        item.size = cell - item.before - item.after;
        // Cells that name their width stand in the middle of their share.
        float named = item.wanted - item.before - item.after;
        if (!along && item.fixed && named < item.size) {
            item.at += (item.size - named) / 2;
            item.size = named;
        }
    }
}

// ---- Rows ----

Object* ListView::RowOf(int index) const {
    for (auto& made : mRows) {
        // The check of the index keeps -1 from finding a spare row.
        if (made.index == index && index >= 0) return made.object.Get();
    }
    return nullptr;
}

// Clones the template only when no spare row is left. Adding to mRows can move its elements, so a
// Row reference from before this call may no longer be valid.
ListView::Row& ListView::TakeRow() {
    for (auto& made : mRows) {
        if (made.index < 0 && made.object) return made;
    }
    Object& object = row->Clone(&content->Host());
    auto* rect = object.Get<RectTransform>();
    if (!rect) rect = &object.Add<RectTransform>();
    mRows.push_back({&object, rect, -1});
    return mRows.back();
}

void ListView::Fill(Row& made, int index) {
    // Set before the filling, so that a row whose filling fails isn't tried again each frame. The
    // exception must end here, or mShowing would stay set in ShowRows and the list would never
    // fill again.
    made.index = index;
    Object& object = *made.object;
    try {
        GiveRow(object, index);
        object.SetActive(true);
        FillRow(object, index);
    } catch (...) {
        LogFailure(Path() + ".FillRow");
    }
}

bool ListView::ShowRows() {
    // A row that changes the list while it is filled is heard, but later.
    if (!mStarted || mShowing || !row) return false;
    mShowing = true;
    // The flag is cleared before the filling, so that a change made by FillRow sets it for the
    // next call.
    bool refill = std::exchange(mStale, false), changed = false;
    float top = At(Offset(), Axis()), bottom = top + At(ViewSize(), Axis());
    int first = 0, last = -1;
    if (Groups() > 0 && bottom > top) {
        // Builds mStarts if it is empty, because groupAt reads it directly.
        StartOf(0);
        auto groupAt = [&](float place) {
            // With starts 0, 70, 140 and 210, place 75 finds 140 and goes one back, to group 1. A
            // place outside the content, as in an elastic drag, is clamped to the first or last
            // group.
            auto after = std::upper_bound(mStarts.begin(), mStarts.end(), place);
            return std::clamp(int(after - mStarts.begin()) - 1, 0, Groups() - 1);
        };
        first = groupAt(top) * Columns();
        last = std::min(mCount, (groupAt(bottom) + 1) * Columns()) - 1;
    }
    std::vector<bool> hasRow(size_t(last - first + 1));
    for (auto& made : mRows) {
        if (!made.object) made.index = -1;
        if (made.index < first || made.index > last) made.index = -1;
        if (made.index >= 0) hasRow[size_t(made.index - first)] = true;
    }
    auto fill = [&](Row& made, int index) {
        Fill(made, index);
        changed = true;
    };
    if (refill) {
        for (size_t i = 0; i < mRows.size(); ++i) {
            // An earlier fill may have shortened the list and freed this row.
            if (mRows[i].index >= 0) fill(mRows[i], mRows[i].index);
        }
    }
    for (int index = first; index <= last; ++index) {
        if (!hasRow[size_t(index - first)]) fill(TakeRow(), index);
    }
    for (auto& made : mRows) {
        // Comes last, so that a row taken up again isn't switched off in between.
        if (made.index < 0 && made.object) made.object->SetActive(false);
    }
    mShowing = false;
    return changed;
}

void ListView::OnLateUpdate() {
    ScrollView::OnLateUpdate();
    if (mStarted) ShowRows();
}

bool ListView::OnArranged() {
    if (!mStarted) return false;
    bool narrowed = ScrollView::OnArranged();
    // Counted after the base has updated the bar, whose gutter takes room from the cells.
    int across = CountColumns();
    if (across != mColumns) {
        mColumns = across;
        ForgetSizes();
        mStale = true;
    }
    Vec2 before = Offset();
    FollowGoal();
    if (!IsMoving()) Rebase(Bounded(Offset()) - Offset());
    bool moved = Offset() != before;
    if (moved) Place();
    return ShowRows() || moved || narrowed;
}

// ---- Scrolling ----

void ListView::ScrollToItem(int index, float seconds) {
    ScrollToGroup(index / Columns(), seconds);
}

void ListView::ScrollToGroup(int group, float seconds) {
    if (!mStarted || mCount == 0) return;
    mGoal = std::clamp(group, 0, Groups() - 1);
    mHoldsEnd = false;
    // The padding is subtracted so that group 0 means offset 0, with the padding in sight.
    ScrollTo(Along(StartOf(mGoal) - Before()), seconds);
    if (IsActive()) ShowRows();
}

// The sizes of rows that were never seen are guesses: the goal is known better once they are there.
void ListView::FollowGoal() {
    if (mGoal >= 0) Aim(Along(StartOf(mGoal) - Before()));
}

float ListView::NormalizedPosition() const {
    float hidden = At(Hidden(), Axis());
    // With 400 hidden, offset 100 gives 0.75.
    return hidden > 0 ? 1 - At(Offset(), Axis()) / hidden : 1;
}

// Once the player takes over, neither the goal nor the held end may pull the content back.
void ListView::OnPressInside(const PointerEvent& event) {
    ScrollView::OnPressInside(event);
    mGoal = -1;
    mHoldsEnd = false;
}

bool ListView::OnScroll(const PointerEvent& event) {
    mGoal = -1;
    mHoldsEnd = false;
    return ScrollView::OnScroll(event);
}
