// Points to a monster or an effect for as long as it stays on the field. Such things come from pools: a Ref would still
// hold when one has gone back and is somebody else's by now, while this tests false from the moment it was hidden.
#pragma once

#include "engine/time/Life.h"

template <class T>
class Lent {
public:
    Lent() = default;
    Lent(T* copy) : mCopy(copy) {
        if (copy && copy->IsActive()) mOut = copy->shown.GetLife();
    }

    explicit operator bool() const { return mOut.Goes(); }
    // The copy, or null.
    T* Get() const { return mOut.Goes() ? mCopy : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!mOut.Goes()) throw EmptyRef();
        return *mCopy;
    }

private:
    T* mCopy = nullptr;
    Life mOut;
};
