#include "game/ui/widgets/Tooltip.h"

#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "game/core/assets/ResourceMgr.h"

// The speech bubble, which has a canvas of its own.
class TooltipBubble : public Component, public Arranged {
    COMPONENT(TooltipBubble, widestText, gap, bubble, tail, txt_title, txt_tip)

public:
    using Needs = Canvas;
    static constexpr const char* path = "Prefabs/TooltipBubble";

    void Open(RectTransform& element, const std::string& text, const std::string& title);
    void Close();
    bool OnArranged() override;

private:
    void OnLateUpdate() override;
    // The area of the element, relative to the middle of this canvas.
    Rect ElementArea() const;

    // The widest line of text, and the distance between the bubble and its element or the edge of the screen.
    float widestText = 400, gap = 14;
    Ref<RectTransform> bubble, tail;
    Ref<Text> txt_title, txt_tip;

    Ref<RectTransform> mElement;
    Life mShowing;  // ends when the element is hidden
    Vec2 mElementPlace;
};

void TooltipBubble::Open(RectTransform& element, const std::string& text, const std::string& title) {
    mElement = &element;
    mShowing = element.shown.GetLife();
    mElementPlace = element.Host().WorldPosition();
    txt_title->text = title;
    txt_title->SetActive(!title.empty());
    txt_tip->text = text;
    for (auto& label : {txt_title, txt_tip}) label->Element().width = std::min(label->ContentWidth(), widestText);
    Input::I().pressed.Add(shown, [this](const PointerEvent&) { Close(); });
}

void TooltipBubble::Close() {
    SetActive(false);
    Host().Destroy();
}

void TooltipBubble::OnLateUpdate() {
    if (!mShowing.Goes() || (mElement->Host().WorldPosition() - mElementPlace).Length() > gap) Close();
}

Rect TooltipBubble::ElementArea() const {
    auto &own = *Host().Get<Canvas>(), &other = *mElement->Host().GetAbove<Canvas>();
    auto here = [&](Vec2 point) {
        return own.FromScreen(other.ToScreen(mElement->Host().WorldPlace() * point)) - Host().WorldPosition();
    };
    Rect area = mElement->Area();
    Vec2 low = here({area.x, area.y}), high = here({area.x + area.w, area.y + area.h});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The bubble stands above the element, where the finger doesn't hide it. If there is no room, it stands below.
bool TooltipBubble::OnArranged() {
    if (!mElement) return false;
    Rect area = ElementArea();
    Vec2 half = bubble->Size() / 2, room = Host().Get<Canvas>()->Size() / 2 - half - Vec2{gap, gap};
    auto within = [](float value, float most) { return most > 0 ? std::clamp(value, -most, most) : 0; };
    float above = area.y + area.h + gap + half.y, below = area.y - gap - half.y;
    bool isAbove = above <= room.y;
    Vec2 place{within(area.Center().x, room.x), within(isAbove ? above : below, room.y)};
    tail->position = {within(area.Center().x - place.x, half.x - tail->width), isAbove ? -half.y : half.y};
    tail->Host().SetScale({1, isAbove ? 1.f : -1.f, 1});
    return std::exchange(bubble->position, place) != place;
}

void Tooltip::Show(Object& beside, const std::string& text, const std::string& title) {
    static Ref<TooltipBubble> open;
    if (open) open->Close();
    auto* element = beside.Get<RectTransform>();
    auto original = ResourceMgr::I().Load<Object>(TooltipBubble::path, true);
    if (!original || !element || !beside.IsActive() || !beside.GetAbove<Canvas>()) return;
    open = original->Clone().Get<TooltipBubble>();
    open->Open(*element, text, title);
}
