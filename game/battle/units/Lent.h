// A weak pointer to a pooled monster or effect. A Ref would stay valid after the object has returned to its pool and
// been reused; this tests false from the moment the object is hidden.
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
    // The object, or null once it has returned to its pool.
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
