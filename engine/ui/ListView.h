// A list or grid of any length that has objects only for what is in sight: a row that scrolls out is filled anew for the
// item that scrolls in. A class that derives from it fills the rows; ListAdapter.h does so for one type of items.
//
// Rows take the height that they name, or else what their content needs, which may differ from row to row.
#pragma once

#include "engine/asset/Assets.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/ShownItems.h"

class ListView : public ScrollView {
    COMPONENT(ListView, row, columns, spacing, padding)

public:
    // What each row is made from: a template, or else the first child.
    TemplatePtr row;
    // Cells side by side, which make up one group. 0: as many as fit.
    int columns = 1;
    float spacing = 0;
    Edges padding;

    // Initialises the list; a second call does nothing. Changing the number of rows calls it too.
    void Start();

    // ---- What it shows ----

    int Count() const { return mCount; }
    // All rows are new. With `keepEnd` the end of the content stays where it is on the screen, else its start does.
    void ResetRows(int count, bool keepEnd = false);
    void InsertRows(int at, int count, bool keepEnd = false);
    void RemoveRows(int at, int count, bool keepEnd = false);
    // Fills the visible rows again.
    void Refill();
    // The object that shows this item now, or null.
    Object* RowOf(int index) const;
    // The group (line of cells) that contains this item.
    int GroupOf(int index) const { return index / Columns(); }

    // ---- Where it stands ----

    // Brings an item, or a group of cells, to the start of the window; as far as the content reaches.
    void ScrollToItem(int index, float seconds = 0);
    void ScrollToGroup(int group, float seconds = 0);
    // 1 at the start of the content and 0 at its end.
    float NormalizedPosition() const;

    bool OnArranged() override;
    void OnPressInside(const PointerEvent& event) override;
    bool OnScroll(const PointerEvent& event) override;

protected:
    // Shows the item in the row's object, which may still show another one.
    virtual void FillRow(Object& object, int index) = 0;
    // Called before FillRow, to reset a row that gets another item; see ShownItems.
    virtual void GiveRow(Object& object, int /*index*/) { ShownItems::Vacate(object); }

    void OnCreate() override {}
    void OnShow() override;
    void OnLateUpdate() override;
    Vec2 ContentSize() const override;

private:
    friend class ListRows;
    // An object made from the template `row`.
    struct Row {
        Ref<Object> object;
        RectTransform* rect;
        int index;  // the item shown; -1 for a spare row
    };
    struct GroupSize {
        float size;
        bool measured = false;
    };

    int Axis() const { return vertical ? 1 : 0; }
    static float At(Vec2 v, int axis) { return axis == 0 ? v.x : v.y; }
    Vec2 Along(float length) const { return vertical ? Vec2{0, length} : Vec2{length, 0}; }
    int Columns() const { return std::max(1, mColumns); }
    int Groups() const { return (mCount + Columns() - 1) / Columns(); }
    int CountColumns() const;
    float Before() const { return vertical ? padding.top : padding.left; }
    float After() const { return vertical ? padding.bottom : padding.right; }
    float StartOf(int group) const;
    float Length() const;

    void FindTemplate();
    void ForgetSizes();
    void CountChanged(float lengthBefore, int countBefore, bool keepEnd);
    // Assigns rows to the visible items. Returns true if any row was filled.
    bool ShowRows();
    Row& TakeRow();
    void Fill(Row& made, int index);
    void FollowGoal();

    // Called by ListRows, the layout group on the content.
    float Measure(int axis, std::span<const LayoutGroup::Item> items);
    void PlaceRows(int axis, std::span<LayoutGroup::Item> items, float size);
    const Row* Find(const RectTransform* rect) const;

    bool mStarted = false, mShowing = false, mStale = false;
    int mCount = 0;
    int mColumns = 1;
    std::vector<Row> mRows;

    // The size of each group along the scroll axis. Groups not yet seen are estimated from the last one that was.
    std::vector<GroupSize> mSizes;
    float mUsualSize = 0;
    mutable std::vector<float> mStarts;  // one more than there are groups; rebuilt when empty

    int mGoal = -1;  // the target group of the last ScrollTo... call, until the list is moved otherwise
    bool mHoldsEnd = false;
};

// Places the rows of a list on its content.
class ListRows : public LayoutGroup {
    COMPONENT(ListRows)

public:
    Ref<ListView> list;
    float Measure(int axis, std::span<const Item> items) override { return list ? list->Measure(axis, items) : 0; }
    void Place(int axis, std::span<Item> items, float size) override {
        if (list) list->PlaceRows(axis, items, size);
    }
};
