// Values and lists that notify listeners when they change, so that screens, badges and stats stay up to date.
#pragma once

#include "engine/observe/Event.h"
#include "engine/reflect/Type.h"

// Holds one value. Assigning a different value notifies the listeners; assigning an equal one doesn't.
template <class T>
class Observable {
public:
    Observable() = default;
    Observable(T value) : mValue(std::move(value)) {}
    // Copying takes only the value. Listeners stay with the original.
    Observable(const Observable& other) : mValue(other.mValue) {}
    Observable& operator=(const Observable& other) {
        Set(other.mValue);
        return *this;
    }
    Observable& operator=(T value) {
        Set(std::move(value));
        return *this;
    }

    const T& Value() const { return mValue; }
    operator const T&() const { return mValue; }
    void Set(T value) {
        if (mValue == value) return;
        mValue = std::move(value);
        // A listener may assign again, so each notification carries its own copy of the value.
        T now = mValue;
        mChanged(now);
    }

    // Calls `follower` with the current value now, and again after every change.
    template <class O, class F>
    void Follow(O&& owner, F follower) const {
        follower(mValue);
        mChanged.Add(owner, std::move(follower));
    }

private:
    T mValue{};
    mutable Event<void(const T&)> mChanged;
};

// What happened to a list: one element came, went or was replaced, or everything changed.
enum class ListChange { Add, Replace, Remove, Reset };

// An ordered list that raises an event after every change.
template <class T>
class ObservableList {
public:
    ObservableList() = default;
    ObservableList(std::vector<T> items) : mItems(std::move(items)) {}
    // Copying takes only the elements. Listeners stay with the original.
    ObservableList(const ObservableList& other) : mItems(other.mItems) {}
    ObservableList& operator=(const ObservableList& other) {
        Reset(other.mItems);
        return *this;
    }

    size_t size() const { return mItems.size(); }
    bool empty() const { return mItems.empty(); }
    auto begin() const { return mItems.begin(); }
    auto end() const { return mItems.end(); }
    const T& operator[](size_t index) const { return mItems[index]; }
    const std::vector<T>& Items() const { return mItems; }

    void push_back(T item) {
        mItems.push_back(item);
        changed(ListChange::Add, int(mItems.size()) - 1, item);
    }
    void Replace(size_t index, T item) {
        mItems.at(index) = item;
        changed(ListChange::Replace, int(index), item);
    }
    void RemoveAt(size_t index) {
        T removed = mItems.at(index);
        mItems.erase(mItems.begin() + ptrdiff_t(index));
        changed(ListChange::Remove, int(index), removed);
    }
    void Reset(std::vector<T> items) {
        if (items.empty() && mItems.empty()) return;
        mItems = std::move(items);
        changed(ListChange::Reset, -1, T{});
    }
    void clear() { Reset({}); }

    // The change with the element's index and value; Reset comes with index -1 and an empty value.
    Event<void(ListChange, int, const T&)> changed;

private:
    std::vector<T> mItems;
};

template <class T>
struct TypeOf<Observable<T>> {
    static constexpr Type Describe() {
        Type type{.kind = Type::Kind::Holder, .followed = true};
        type.element = &typeOf<T>;
        type.held = [](const void* holder) -> const void* {
            return &static_cast<const Observable<T>*>(holder)->Value();
        };
        type.hold = [](void* holder, Visit fill) {
            auto& observable = *static_cast<Observable<T>*>(holder);
            T value = observable.Value();
            fill(&value);
            observable.Set(std::move(value));
        };
        type.clear = [](void* holder) { static_cast<Observable<T>*>(holder)->Set(T{}); };
        return type;
    }
};

template <class T>
struct TypeOf<ObservableList<T>> {
    static constexpr Type Describe() { return ListType<ObservableList<T>, T>(); }
};
