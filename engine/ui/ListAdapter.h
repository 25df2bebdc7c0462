// A list of items of one type, each shown by one widget class. If the widget has a `SetInfo` for the item, one line
// declares the list. For a grid, also set `columns` in the template:
//
//     LIST_ADAPTER(MailListAdapter, Shared<MailInfo>, MailSlot);
//
// Other lists derive from ListAdapter<Item, Widget> and say in `Fill` how a widget shows an item.
#pragma once

#include "engine/time/Task.h"
#include "engine/ui/ListView.h"

// The items of a list view. It holds them itself: a change of the list that they came from shows only when they are set
// again. `keepEnd` says which end of the content stays in place on the screen; a scroll in progress keeps its speed.
template <class Item>
class DataList {
public:
    explicit DataList(ListView& view) : mView(view) {}

    int Count() const { return int(mItems.size()); }
    const Item& operator[](int index) const { return mItems.at(size_t(index)); }

    void ResetItems(std::vector<Item> items, bool keepEnd = false) {
        mItems = std::move(items);
        mView.ResetRows(Count(), keepEnd);
    }
    void InsertItems(int index, const std::vector<Item>& items, bool keepEnd = false) {
        index = std::clamp(index, 0, Count());
        mItems.insert(mItems.begin() + index, items.begin(), items.end());
        mView.InsertRows(index, int(items.size()), keepEnd);
    }
    void InsertItemsAtEnd(const std::vector<Item>& items, bool keepEnd = false) {
        InsertItems(Count(), items, keepEnd);
    }
    void InsertOneAtEnd(const Item& item, bool keepEnd = false) { InsertItems(Count(), {item}, keepEnd); }
    void RemoveItems(int index, int count, bool keepEnd = false) {
        index = std::clamp(index, 0, Count());
        count = std::clamp(count, 0, Count() - index);
        mItems.erase(mItems.begin() + index, mItems.begin() + index + count);
        mView.RemoveRows(index, count, keepEnd);
    }

    // The items, in their order.
    std::vector<Item>& List() { return mItems; }

private:
    ListView& mView;
    std::vector<Item> mItems;
};

template <class Item, class Widget>
class ListAdapter : public ListView {
public:
    // Null until the list is started.
    std::unique_ptr<DataList<Item>> Data;

    // Starts the list; the other operations do it too.
    void InitAdapter() {
        if (!Data) Data = std::make_unique<DataList<Item>>(*this);
        Start();
    }
    void SetItems(std::vector<Item> items) { Started().ResetItems(std::move(items)); }
    void AddItemsAt(int index, const std::vector<Item>& items) { Started().InsertItems(index, items); }
    void RemoveItemsFrom(int index, int count) { Started().RemoveItems(index, count); }
    void AddOneAtEnd(const Item& item) { Started().InsertOneAtEnd(item); }
    void OnDataRetrieved(const std::vector<Item>& items) { Started().InsertItemsAtEnd(items); }
    // Appends `count` empty items after half a second.
    void RetrieveDataAndUpdate(int count) { life.Run(Retrieve(this, count)); }
    void RequestScrollToEnd() { ScrollToItem(Count() - 1); }

protected:
    // Shows the item in its widget.
    virtual void Fill(Widget& widget, const Item& item, int index) = 0;
    void FillRow(Object& object, int index) override {
        if (!Data || index >= Data->Count()) return;
        const Item& item = (*Data)[index];
        if constexpr (requires { item.get(); }) {
            if (!item) return;
        }
        auto* widget = object.GetBelow<Widget>(true);
        if (!widget) throw std::logic_error("the row has no widget of its class");
        Fill(*widget, item, index);
    }
    void GiveRow(Object& object, int index) override {
        if (Data && index < Data->Count()) mShown.Give(object, (*Data)[index]);
    }

private:
    ShownItems mShown;

    DataList<Item>& Started() {
        InitAdapter();
        return *Data;
    }
    static Task<> Retrieve(ListAdapter* self, int count) {
        co_await Delay(500);
        self->OnDataRetrieved(std::vector<Item>(size_t(std::max(count, 0))));
    }
};

template <class Item, class Widget>
class SlotListAdapter : public ListAdapter<Item, Widget> {
public:
    // Called after a row is filled, so that the screen can add to it, for example mark the selected row.
    std::function<void(Widget&, const Item&, int index)> onFill;

private:
    void Fill(Widget& widget, const Item& item, int index) override {
        widget.SetInfo(item);
        if (onFill) onFill(widget, item, index);
    }
};

#define LIST_ADAPTER(Name, Item, Widget)                \
    class Name : public SlotListAdapter<Item, Widget> { \
        COMPONENT(Name)                                 \
    }
