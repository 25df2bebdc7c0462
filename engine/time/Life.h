// Weak references. An object that can be destroyed while others refer to it has a Life. The others keep a Ref, which
// tests false after the destruction and throws, instead of crashing, if it is used anyway.
#pragma once

#include <stdexcept>
#include <utility>

// A shared flag that says whether an object is still alive, and outlives the object. Main thread only, so its reference
// count isn't atomic.
class Life {
public:
    Life() = default;
    Life(const Life& other) : mRecord(other.mRecord) { Hold(); }
    Life(Life&& other) noexcept : mRecord(std::exchange(other.mRecord, nullptr)) {}
    Life& operator=(Life other) noexcept {
        std::swap(mRecord, other.mRecord);
        return *this;
    }
    ~Life() {
        if (mRecord && --mRecord->holders == 0) delete mRecord;
    }

    static Life Begin() {
        Life life;
        life.mRecord = new Record{1, true};
        return life;
    }
    void End() {
        if (mRecord) mRecord->alive = false;
    }
    bool Goes() const { return mRecord && mRecord->alive; }
    // Whether it was ever attached to an object, alive or not.
    bool Known() const { return mRecord; }

private:
    struct Record {
        int holders;
        bool alive;
    };
    void Hold() const {
        if (mRecord) ++mRecord->holders;
    }
    Record* mRecord = nullptr;
};

// Base class of everything that a Ref can point to.
class Mortal {
public:
    Mortal() : mLife(Life::Begin()) {}
    Mortal(const Mortal&) = delete;
    Mortal& operator=(const Mortal&) = delete;
    virtual ~Mortal() { mLife.End(); }

    const Life& GetLife() const { return mLife; }

protected:
    // Ends the life before the destructor does. From then on every Ref tests false.
    void EndLife() { mLife.End(); }

private:
    Life mLife;
};

struct EmptyRef : std::logic_error {
    EmptyRef() : std::logic_error("nothing is there any more, or was never set") {}
};

// A non-owning pointer that tests false once its target is destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : mTarget(target) {
        if (target) mLife = target->GetLife();
    }
    template <class Other>
        requires std::is_convertible_v<Other*, T*>
    Ref(const Ref<Other>& other) : Ref(static_cast<T*>(other.Get())) {}

    explicit operator bool() const { return mLife.Goes(); }
    // The target, or null when it is gone.
    T* Get() const { return mLife.Goes() ? mTarget : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!mLife.Goes()) throw EmptyRef();
        return *mTarget;
    }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }

private:
    T* mTarget = nullptr;
    Life mLife;
};
