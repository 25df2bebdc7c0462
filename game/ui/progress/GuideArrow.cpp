#include "game/ui/progress/GuideArrow.h"

#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FreePlace.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/ThingSlot.h"

namespace {

// Seconds between two searches for the target, for a new screen to come to rest, and until a player who leaves the
// guided way is shown the arrow again.
constexpr double lookInterval = 0.1, settling = 0.35, patience = 6;
constexpr float scrollTime = 0.25f;

// To take an offer that has opened by itself, and fetch it from the mailbox.
constexpr auto wayToOffer = "Announcement/btn_buy > GlobalMsgPopup/mBtn1 > MailPopup/btn_open_all";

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

}  // namespace

void GuideArrow::OnCreate() {
    mOffer = GuidePath(wayToOffer);
    Button::clicked.Add(this, [this](Button& button) {
        Path().NoteClick(button.Host());
        mOffer.NoteClick(button.Host());
    });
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
    if (mTarget && !GuidePath::IsTouchable(*mTarget)) mTarget = nullptr;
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
    mOffer = GuidePath(wayToOffer);
    if (!GuidePath::IsOfUse(*element)) return PointAt(SmallerBatch(*element));
    PointAt(element, step->gesture);
}

void GuideArrow::Stray(const GuidePath::Step* missing) {
    double now = Clock::I().RealNow(), lastOnPath = mLastOnPath;
    bool helps = now - lastOnPath > settling && (mIsFollowed || now - mLastPress > patience);
    if (helps && missing && std::ranges::any_of(missing->names, ScrollTo)) return PointAt(nullptr);
    Object* gift = FreeOffer();
    PointAt(!helps ? nullptr : gift ? gift : WayOut());
    mLastOnPath = lastOnPath;
}

Object* GuideArrow::FreeOffer() {
    Object* element = mOffer.IsWalked() ? nullptr : mOffer.Find().element;
    auto* offer = element ? element->Get<BuyButton>() : nullptr;
    bool helps = element && GuidePath::IsOfUse(*element) && (!offer || offer->IsFree());
    return helps ? element : nullptr;
}

void GuideArrow::PointAt(Object* element, const std::string& gesture) {
    if (mTarget != element) mSide = {0, 1};
    mTarget = element;
    mLastOnPath = Clock::I().RealNow();
    mark->name = "guide_" + gesture;
    for (auto& [hinted, hint] : hints) hint->SetActive(hinted == gesture);
    if (element) ChooseSide(*element);
}

// From the middle of the target to the arrow's tip. The tip reaches a little into the target.
float GuideArrow::Distance(const Object& target, Vec2 side) {
    constexpr float depth = 12, mostDistance = 60;  // in canvas units
    Vec2 half = target.Get<RectTransform>()->Size() / 2;
    return side.x != 0 ? half.x : std::min(half.y - depth, mostDistance);
}

void GuideArrow::ChooseSide(const Object& target) {
    constexpr float length = 56, width = 48;  // of the moving arrow, in canvas units
    auto& canvas = *Host().GetAbove<Canvas>();
    Vec2 middle = MiddleOf(target), screen = canvas.Screen();
    auto lines = ReadableLines();
    bool isHinted = std::ranges::any_of(hints, [](auto& hint) { return hint.second->IsActiveSelf(); });
    auto hidden = [&](Vec2 side) {
        // There stands the hint.
        if (isHinted && side.y < 0) return std::numeric_limits<float>::max();
        Vec2 center = middle + side * ((Distance(target, side) + length / 2) * canvas.PixelsPerUnit());
        Vec2 size = (side.x != 0 ? Vec2{length, width} : Vec2{width, length}) * canvas.PixelsPerUnit();
        Rect arrow{center.x - size.x / 2, center.y - size.y / 2, size.x, size.y},
            seen = arrow.Overlap({0, 0, screen.x, screen.y});
        // What lies outside of the screen counts twice, so that the arrow itself can be seen.
        return Covered(lines, arrow) + 2 * (arrow.w * arrow.h - seen.w * seen.h);
    };
    float least = hidden(mSide);
    for (Vec2 side : {Vec2{0, 1}, {0, -1}, {-1, 0}, {1, 0}}) {
        if (float here = hidden(side); here < least) least = here, mSide = side;
    }
}

void GuideArrow::Draw() {
    // In canvas units.
    constexpr float bounce = 5, sweep = 70, dragRing = 46, ringGap = 34, ringGrowth = 18;
    auto& canvas = *Host().GetAbove<Canvas>();
    mark->SetWorldPosition(canvas.FromScreen(MiddleOf(*mTarget)));
    bool isDrag = mark->name == "guide_drag";

    float beat = float(std::fmod(Clock::I().RealNow(), 1.0)), swing = std::sin(beat * 2 * std::numbers::pi_v<float>);
    // Around the target, never over its words. What is dragged is the whole battlefield.
    Vec2 size = isDrag ? Vec2{dragRing, dragRing} : mTarget->Get<RectTransform>()->Size();
    float gap = ringGap + beat * ringGrowth;
    ring->Get<RectTransform>()->SetSize(size + Vec2{gap, gap});
    ring->Get<CanvasGroup>()->alpha = 1 - beat * beat;

    Vec2 motion = isDrag ? Vec2{swing * sweep, 0} : mSide * (std::abs(swing) * bounce);
    pointer->Get<RectTransform>()->position = mSide * Distance(*mTarget, mSide) + motion;
    pointer->SetAngles({0, 0, mSide.x != 0 ? mSide.x * -90.f : mSide.y > 0 ? 0.f : 180.f});
}
