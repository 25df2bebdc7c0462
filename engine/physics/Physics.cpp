/*
 * Keeps the shown colliders and bodies in two lists and turns them into trigger events once a
 * step. A step moves the bodies first, then places the colliders anew, searches for overlaps and
 * last calls the handlers. Records of overlaps outlive the step and carry the number of the step
 * that last found them, so a beginning is a pair without a record and an end is a record with an
 * old number. Showing and hiding a component enters it in the lists and takes it out again.
 */
#include "engine/physics/Physics.h"

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Outline.h"
#include "engine/physics/RigidBody.h"

// A shown collider with its outline and what it overlaps.
struct PlacedCollider {
    // An overlap that ends before its beginning was told ends in silence, so handlers hear of an
    // exit only after the entry.
    struct Overlap {
        PlacedCollider* other;
        uint32_t step;      // the last one that found it
        bool told = false;  // its beginning
    };

    Collider& collider;
    const uint32_t number;  // of two that overlap, the lower one keeps the record
    std::vector<Overlap> overlaps;

    Outline outline;
    const RigidBody* body = nullptr;  // only to compare: it may be gone

    PlacedCollider(Collider& collider, uint32_t number) : collider(collider), number(number) {}

    // Nothing refreshes the outline or the body when an object moves or gets another parent, so
    // this must run before either is used.
    void Place() {
        const Object& host = collider.Host();
        body = collider.Body();
        if (auto* circle = dynamic_cast<CircleCollider*>(&collider)) {
            outline = Outline::Circle(host.WorldPlace(), circle->offset, circle->radius);
        } else if (auto* box = dynamic_cast<BoxCollider*>(&collider)) {
            outline = Outline::Box(host.WorldPlace(), box->offset, box->size);
        }
    }
    // Whether the two care for each other at all.
    bool Notices(const PlacedCollider& other) const {
        // Solid colliders raise no events between themselves; Move is what keeps them apart.
        if (collider.solid && other.collider.solid) return false;
        // Parts of one body ignore each other, and without a body so do colliders on the same
        // object.
        return body ? body != other.body : &collider.Host() != &other.collider.Host();
    }
};

namespace {

std::vector<std::unique_ptr<PlacedCollider>> placed;
std::vector<RigidBody*> shownBodies;
uint32_t lastNumber = 0, currentStep = 0;

struct Pair {
    Ref<Collider> first, second;
};

// Keeps the record of two that overlap in this step; true when they didn't before.
bool Record(PlacedCollider& one, PlacedCollider& other) {
    // The sorting can hand over the same pair in either order from step to step. Choosing by
    // number finds the one record both times: of 3 and 7, it lies with 3 and points to 7.
    PlacedCollider &keeper = one.number < other.number ? one : other, &kept = &keeper == &one ? other : one;
    for (auto& overlap : keeper.overlaps) {
        if (overlap.other != &kept) continue;
        // The fresh number is what saves the record from TakeEndedOverlaps.
        overlap.step = currentStep;
        return false;
    }
    keeper.overlaps.push_back({&kept, currentStep});
    return true;
}

// Sorts all by their left edges and compares each only with those that begin before it ends.
std::vector<Pair> FindNewOverlaps() {
    struct Span {
        float left, right;
        PlacedCollider* collider;
    };
    // Static only to keep its memory between steps; its pointers mean nothing after the call.
    static std::vector<Span> spans;
    spans.clear();
    for (auto& collider : placed) {
        collider->Place();
        const b2AABB& bounds = collider->outline.Bounds();
        // An object that broken numbers have moved nowhere can't be sorted.
        if (!bounds.IsValid()) continue;
        spans.push_back({bounds.lowerBound.x, bounds.upperBound.x, collider.get()});
    }
    std::sort(spans.begin(), spans.end(), [](auto& a, auto& b) { return a.left < b.left; });

    std::vector<Pair> began;
    for (size_t i = 0; i < spans.size(); ++i) {
        PlacedCollider& first = *spans[i].collider;
        // The order by left edges lets the inner loop stop at the first gap. With spans 0 to 4, 3
        // to 5 and 6 to 8, the first is compared with the second, as 3 <= 4, and stops at the
        // third, as 6 > 4.
        for (size_t j = i + 1; j < spans.size() && spans[j].left <= spans[i].right; ++j) {
            PlacedCollider& second = *spans[j].collider;
            if (!first.Notices(second) || !first.outline.Overlaps(second.outline)) continue;
            // The new record is still untold here; Step marks it just before the handlers run.
            if (Record(first, second)) began.push_back({&first.collider, &second.collider});
        }
    }
    return began;
}

// Drops the records that this step didn't find again.
std::vector<Pair> TakeEndedOverlaps() {
    std::vector<Pair> ended;
    for (auto& collider : placed) {
        std::erase_if(collider->overlaps, [&](auto& overlap) {
            if (overlap.step == currentStep) return false;
            if (overlap.told) ended.push_back({&collider->collider, &overlap.other->collider});
            return true;
        });
    }
    return ended;
}

// Notes that the two hear of their overlap now; false when it ended meanwhile.
bool MarkTold(PlacedCollider* one, PlacedCollider* other) {
    // A collider hidden by an earlier handler has lost its entry.
    if (!one || !other) return false;
    PlacedCollider &keeper = one->number < other->number ? *one : *other, &kept = &keeper == one ? *other : *one;
    for (auto& overlap : keeper.overlaps) {
        // The exchange gives back the old mark, so just the first call for a record returns true.
        if (overlap.other == &kept) return !std::exchange(overlap.told, true);
    }
    // The record is missing if one of the two was hidden and shown again meanwhile; the next step
    // finds them afresh.
    return false;
}

}  // namespace

void Physics::Step() {
    for (RigidBody* body : shownBodies) {
        if (!(body->velocity == Vec2())) Move(*body, body->Position() + body->velocity * float(World::physicsStep));
    }
    // Must rise before the search, or the records of the last step would pass for current ones.
    ++currentStep;
    // The order counts: the search renews the records that still hold, and only then can the rest
    // be dropped. Both lists are complete before the first handler runs.
    std::vector<Pair> began = FindNewOverlaps(), ended = TakeEndedOverlaps();
    // Handlers may move, hide and doom whatever they like: each call looks again at what it speaks of.
    for (auto& [first, second] : ended) {
        // The record is already gone, so a handler that hides one of the two doesn't make Leave
        // report this end again.
        if (first && second) Tell(*first, *second, false);
    }
    for (auto& [first, second] : began) {
        // Marked before the telling, so that if a handler hides one of the two, Leave knows that
        // it owes them an exit.
        if (first && second && MarkTold(first->mPlaced, second->mPlaced)) Tell(*first, *second, true);
    }
}

void Physics::Tell(Collider& first, Collider& second, bool begins) {
    TellOne(first, second, begins);
    TellOne(second, first, begins);
}

void Physics::TellOne(Collider& self, Collider& other, bool begins) {
    RigidBody* body = self.Body();
    // The collider's own object hears first, then that of its body. The second stays null if both
    // are the same object, which would otherwise hear twice.
    Object* hosts[] = {&self.Host(), body && &body->Host() != &self.Host() ? &body->Host() : nullptr};
    for (Object* host : hosts) {
        // Counts by index and asks for the size each time, because a handler may change the list
        // of components.
        for (size_t i = 0; host && i < host->Components().size(); ++i) {
            Component& component = *host->Components()[i];
            if (begins) {
                component.Guard("OnTriggerEnter", [&] { component.OnTriggerEnter(other); });
            } else {
                component.Guard("OnTriggerExit", [&] { component.OnTriggerExit(other); });
            }
        }
    }
}

std::vector<Collider*> Physics::Within(Vec2 center, float radius) {
    Outline circle = Outline::Circle({}, center, radius);
    std::vector<Collider*> found;
    for (auto& collider : placed) {
        // Objects may have moved since the last step, so the outlines are made anew. The records
        // of overlaps stay untouched.
        collider->Place();
        if (collider->outline.Overlaps(circle)) found.push_back(&collider->collider);
    }
    return found;
}

// ---- Colliders ----

void Physics::Enter(Collider& collider) {
    // Held by pointer so that the entry keeps its address while the list grows: mPlaced and the
    // records of other colliders point to it.
    placed.push_back(std::make_unique<PlacedCollider>(collider, ++lastNumber));
    collider.mPlaced = placed.back().get();
}

void Physics::Leave(Collider& collider) {
    // Cleared first, so that MarkTold sees at once that the collider is gone.
    PlacedCollider* leaving = std::exchange(collider.mPlaced, nullptr);
    std::vector<Ref<Collider>> left;
    for (auto& overlap : leaving->overlaps) {
        if (overlap.told) left.push_back(&overlap.other->collider);
    }
    // Partners with lower numbers keep the record on their side, and it must go before the entry
    // does, or it would point to freed memory.
    for (auto& other : placed) {
        std::erase_if(other->overlaps, [&](auto& overlap) {
            if (overlap.other != leaving) return false;
            if (overlap.told) left.push_back(&other->collider);
            return true;
        });
    }
    std::erase_if(placed, [&](auto& other) { return other.get() == leaving; });
    // Told only when the lists are consistent again, since handlers may search or hide colliders
    // themselves. A partner that is gone by then is passed over.
    for (auto& other : left) {
        if (other) Tell(collider, *other, false);
    }
}

void Collider::OnShow() {
    Physics::Enter(*this);
}
void Collider::OnHide() {
    Physics::Leave(*this);
}

// Finds the nearest body, starting at the collider's own object and going up through its parents.
// Comparing the class alone is enough because RigidBody is final.
RigidBody* Collider::Body() const {
    for (const Object* object = &Host(); object; object = object->Parent()) {
        for (auto& component : object->Components()) {
            if (&component->Class() == &RigidBody::Describe()) return static_cast<RigidBody*>(component.get());
        }
    }
    return nullptr;
}

// ---- Bodies ----

void RigidBody::OnShow() {
    shownBodies.push_back(this);
}
void RigidBody::OnHide() {
    std::erase(shownBodies, this);
}
void RigidBody::MovePosition(Vec2 position) {
    Physics::Move(*this, position);
}

void Physics::Move(RigidBody& body, Vec2 position) {
    Vec2 start = body.Position();
    b2Vec2 way{position.x - start.x, position.y - start.y};
    // A target that isn't finite leaves the body where it is.
    if (!way.IsValid()) return;
    std::vector<PlacedCollider*> fences, solids;
    // Steps so short that no collider gets past the middle of a fence.
    float stride = way.Length();
    for (auto& collider : placed) {
        if (!collider->collider.solid) continue;
        collider->Place();
        if (collider->outline.IsEmpty()) continue;
        // Solid colliders without a body are the fences. Those of other bodies land in neither
        // list, so bodies pass through each other.
        if (!collider->body) fences.push_back(collider.get());
        if (collider->body != &body) continue;
        solids.push_back(collider.get());
        b2Vec2 half = collider->outline.Bounds().GetExtents();
        // Half of the smaller half extent: a box of 2 by 1 gives 0.25, so a way of 1 takes 4
        // strides. The lower bound keeps tiny shapes from needing countless strides.
        stride = std::min(stride, std::max(0.05f, std::min(half.x, half.y) / 2));
    }
    // Leaves only fences that touch the bounds of some solid stretched along the whole way. A body
    // without solid colliders loses them all here and moves freely.
    std::erase_if(fences, [&](PlacedCollider* fence) {
        return std::none_of(solids.begin(), solids.end(), [&](PlacedCollider* solid) {
            b2AABB swept = solid->outline.Bounds();
            swept.Combine({swept.lowerBound + way, swept.upperBound + way});
            return b2TestOverlap(swept, fence->outline.Bounds());
        });
    });
    if (fences.empty()) return body.Host().SetWorldPosition(position);

    // The stride is 0 only if the way is, which would otherwise divide 0 by 0.
    int strides = stride > 0 ? int(std::ceil(way.Length() / stride)) : 0;
    b2Vec2 pushed{0, 0};
    for (int i = 1; i <= strides; ++i) {
        // Measured from the start, while the pushes add up separately. A fence that takes back the
        // part of the way leading into it leaves the part along it, and so the body slides.
        b2Vec2 gone = float(i) / float(strides) * way;
        for (auto* solid : solids) {
            // The outlines stay where they were placed at the start; the shift alone carries them.
            // Each fence already sees the pushes of those before it.
            for (auto* fence : fences) pushed += fence->outline.WayOut(solid->outline, gone + pushed);
        }
    }
    body.Host().SetWorldPosition({position.x + pushed.x, position.y + pushed.y});
}
