#include "game/ui/progress/GuideArrow.h"

#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/ThingSlot.h"

namespace {

// Seconds between two searches for the target, for a new screen to come to rest, and until a player who leaves the
// guided way is shown the arrow again.
constexpr double lookInterval = 0.1, settling = 0.35, patience = 6;
constexpr float scrollTime = 0.25f;

// Whether a touch would have an effect. Disabled buttons and those that the player can't afford are left out.
bool IsOfUse(const Object& element) {
    auto* control = element.Get<Control>();
    auto* price = element.Get<PriceButton>();
    return (!control || control->interactable) && (!price || price->IsAffordable());
}

// The button for single levels, when a whole batch is too dear but one level is not.
Object* SmallerBatch(const Object& element) {
    auto* levels = element.Get<LevelUpButton>();
    return levels && levels->CanPayOnlySmallerBatch() ? GuidePath::Touchable("count_0") : nullptr;
}

template <class T>
std::vector<T*> AllShown() {
    std::vector<T*> all;
    for (Canvas* canvas : Canvas::Shown()) std::ranges::copy(canvas->Host().GetAllBelow<T>(), std::back_inserter(all));
    return all;
}

// Scrolls to an element of this name. Returns false if no visible list contains one.
bool ScrollTo(const std::string& name) {
    for (Object* element : Hand::Shown(name)) {
        auto* list = element->GetAbove<ScrollView>();
        if (!list || !GuidePath::IsTouchable(list->Host())) continue;
        Vec2 away = (MiddleOf(*element) - MiddleOf(list->Host())) / element->GetAbove<Canvas>()->PixelsPerUnit();
        if (!list->IsMoving()) list->ScrollTo(list->Offset() + Vec2{away.x, -away.y}, scrollTime);
        return true;
    }
    // Grids only create the cells in view, so their data must be searched.
    for (auto* grid : AllShown<ThingGrid>()) {
        if (!grid->Data || !GuidePath::IsTouchable(grid->Host())) continue;
        auto& things = grid->Data->List();
        auto thing = std::ranges::find(things, name.substr(name.rfind('/') + 1), &Thing::name);
        if (thing == things.end()) continue;
        if (!grid->IsMoving()) grid->ScrollToItem(int(thing - things.begin()), scrollTime);
        return true;
    }
    return false;
}

bool ClosesScreen(const Object& element) {
    auto* button = element.Get<Button>();
    return button && (button->click == "CloseUI" || element.name == "btn_close");
}

Object* WayOut() {
    for (auto* button : AllShown<Button>()) {
        Object& element = button->Host();
        if (ClosesScreen(element) && button->interactable && GuidePath::IsTouchable(element)) return &element;
    }
    // The lobby's open menu covers what lies below it. The button that opened it also closes it.
    return Hand::Shown("mMainMenu").empty() ? nullptr : GuidePath::Touchable("btn_menu");
}

// Whether the target is a wide panel with several lines of text.
bool IsPanel(const Object& target) {
    Vec2 size = target.Get<RectTransform>()->Size();
    return size.y > 80 && size.x > size.y * 2;
}

// The side of the target on which the arrow stands, as a direction. That is above or, without room there, below. The
// arrow stands to the left of a button that closes a result popup, because the rewards are right above that button, and to
// the left of a panel, because its text must stay readable.
Vec2 SideOf(const Object& target, const Canvas& canvas) {
    constexpr float roomNeeded = 150;  // in canvas units
    Vec2 middle = MiddleOf(target) / canvas.PixelsPerUnit();
    if (canvas.Screen().y / canvas.PixelsPerUnit() - middle.y <= roomNeeded) return {0, -1};
    float left = middle.x - target.Get<RectTransform>()->Size().x / 2;
    if ((ClosesScreen(target) && middle.x > roomNeeded) || (IsPanel(target) && left > roomNeeded)) return {-1, 0};
    return {0, 1};
}

}  // namespace

void GuideArrow::OnCreate() {
    Button::clicked.Add(this, [this](Button& button) { Path().NoteClick(button.Host()); });
    Input::I().pressed.Add(this, [this](const PointerEvent& press) {
        Object* hit = Hand::At(press.position);
        if (mTarget) mIsFollowed = hit && hit->IsWithin(*mTarget);
        mLastPress = Clock::I().RealNow();
    });
}

void GuideArrow::Lead(const std::string& path, const std::string& detour, Callback<> walked) {
    mDetour = detour;
    mWalked = std::move(walked);
    if (path == mQuest.Text()) return;
    mQuest = GuidePath(path);
    mNextLook = 0;
}

void GuideArrow::Introduce(const std::string& path, Callback<> done) {
    mIntroduction.emplace(path);
    mIntroduced = std::move(done);
    mNextLook = 0;
}

void GuideArrow::OnLateUpdate() {
    if (mTarget && !mTarget->IsActive()) mTarget = nullptr;
    if (double now = Clock::I().RealNow(); now >= mNextLook) {
        mNextLook = now + lookInterval;
        Look();
    }
    mark->SetActive(IsPointing());
    if (mTarget) Draw();
}

void GuideArrow::Look() {
    if (mIntroduction && (mIntroduction->IsWalked() || mIntroduction->IsSwitchedOn())) {
        mIntroduction.reset();
        std::exchange(mIntroduced, nullptr)();
    }
    if (mWalked && mQuest.IsWalked()) {
        mQuest = GuidePath(mQuest.Text());
        mWalked();
    }
    if (!mIntroduction && !mDetour.empty()) {
        if (Object* detour = GuidePath::Touchable(mDetour)) return PointAt(detour);
    }
    if (Path().Text().empty() || Path().IsSwitchedOn()) return PointAt(nullptr);
    auto [step, element] = Path().Find();
    if (!element) return Stray(step);
    if (!IsOfUse(*element)) return PointAt(SmallerBatch(*element));
    PointAt(element, step->gesture);
}

void GuideArrow::Stray(const GuidePath::Step* missing) {
    double now = Clock::I().RealNow(), lastOnPath = mLastOnPath;
    bool helps = now - lastOnPath > settling && (mIsFollowed || now - mLastPress > patience);
    if (helps && missing && std::ranges::any_of(missing->names, ScrollTo)) return PointAt(nullptr);
    PointAt(helps ? WayOut() : nullptr);
    mLastOnPath = lastOnPath;
}

void GuideArrow::PointAt(Object* element, const std::string& gesture) {
    mTarget = element;
    mLastOnPath = Clock::I().RealNow();
    mark->name = "guide_" + gesture;
    for (auto& [hinted, hint] : hints) hint->SetActive(hinted == gesture);
}

void GuideArrow::Draw() {
    // In canvas units.
    constexpr float mostDistance = 42, bounce = 8, sweep = 70;
    auto& canvas = *Host().GetAbove<Canvas>();
    Vec2 middle = MiddleOf(*mTarget);
    mark->SetWorldPosition(canvas.FromScreen(middle));

    float beat = float(std::fmod(Clock::I().RealNow(), 1.0)), swing = std::sin(beat * 2 * std::numbers::pi_v<float>);
    ring->SetScale({0.5f + beat * 0.7f, 0.5f + beat * 0.7f, 1});
    ring->Get<CanvasGroup>()->alpha = 1 - beat * beat;

    Vec2 side = SideOf(*mTarget, canvas), half = mTarget->Get<RectTransform>()->Size() / 2;
    float distance = side.x != 0 ? half.x : std::min(half.y, mostDistance);
    Vec2 motion = mark->name == "guide_drag" ? Vec2{swing * sweep, 0} : side * (std::abs(swing) * bounce);
    pointer->Get<RectTransform>()->position = side * distance + motion;
    pointer->SetAngles({0, 0, side.x != 0 ? 90.f : side.y > 0 ? 0.f : 180.f});
}
