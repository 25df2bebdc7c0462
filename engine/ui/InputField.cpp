/*
 * Turns typed text, keys and clicks into edits of a single line and draws the caret and selection
 * over it. Typing, pasting, deleting and finished syllables pass through Insert, which replaces
 * the selected range, keeps to the limits and reports a change; SetText goes round it. `text` is
 * UTF-8, but caret and anchor are indexes into its UTF-32 characters, so it is converted before
 * positions are used. OnLateUpdate refreshes the label each frame before it scrolls the label to
 * the caret.
 */
#include "engine/ui/InputField.h"

#include "engine/Common.h"
#include "engine/device/Device.h"
#include "engine/draw/Emoji.h"
#include "engine/draw/TextLayout.h"
#include "engine/draw/Utf8.h"
#include "engine/time/Clock.h"

void InputField::OnCreate() {
    if (!label) return;
    // The label keeps to the left and moves when the caret would leave the field.
    RectTransform& line = label->Element();
    line.anchor = {{0, 0}, {0, 1}, {0, 0.5f}};
    label->asWritten = true;
    label->wrap = false;
}

void InputField::OnShow() {
    ShowText();
}

void InputField::OnHide() {
    Control::OnHide();
    if (mFocused) Input::I().SetFocus(nullptr);
}

int InputField::Length() const {
    return int(FromUtf8(text).size());
}

// Filters first and counts afterwards, so dropped characters use no room: in a number field,
// "1a2b3" with room for 2 becomes "12". Control characters go too, which keeps pasted line breaks
// out of the line.
std::u32string InputField::Allowed(std::u32string_view typed, size_t room) const {
    std::u32string allowed;
    for (char32_t c : typed) {
        bool digit = c >= '0' && c <= '9';
        if (c < ' ' || c == 0x7F || (content == TextContent::number && !digit)) continue;
        allowed += c;
    }
    // An emoji of several characters fits as a whole or not at all.
    return allowed.substr(0, SignBegin(allowed, room));
}

void InputField::SetText(std::string_view value) {
    text = ToUtf8(Allowed(FromUtf8(value), maxLength > 0 ? size_t(maxLength) : std::u32string::npos));
    mCaret = mAnchor = size_t(Length());
    ShowText();
}

void InputField::Focus() {
    if (!interactable) return;
    Input::I().SetFocus(this);
    // OnFocus puts the caret at the end and drops the selection, so selecting everything has to
    // come after it.
    if (selectOnFocus) OnKey(EditKey::SelectAll, false);
}

void InputField::OnFocus(bool has) {
    mFocused = has;
    // The last syllable is often still being put together when a player is done: it stays as it shows.
    if (auto composed = std::exchange(mComposed, {}); !composed.empty()) Insert(composed);
    mCaret = mAnchor = size_t(Length());
    mCaretMoved = Clock::I().RealNow();
    ShowText();
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (!interactable) return;
    constexpr double pause = 0.5;   // seconds
    constexpr float distance = 30;  // in units of the canvas; a finger doesn't tap twice at quite the same place
    double now = Clock::I().RealNow();
    // Each click is compared with the one before, not with the first: clicks at 0, 0.4 and 0.8
    // seconds at one place count 1, 2, 3.
    bool goesOn = now - mClickedWhen < pause && (event.point - mClickedAt).Length() < distance;
    mClicks = goesOn ? mClicks + 1 : 1;
    mClickedWhen = now, mClickedAt = event.point;

    if (!mFocused) return Focus();
    // While composing, the label holds characters that `text` doesn't, and an index from its
    // layout would not fit.
    if (!label || !mComposed.empty()) return;
    Rect area = label->Element().Area();
    size_t at = label->Layout().IndexAt(event.On(label->Host()) - Vec2{area.x, area.y});
    if (mClicks == 1) return MoveCaret(at, false);
    if (mClicks > 2) return OnKey(EditKey::SelectAll, false);
    std::u32string characters = FromUtf8(text);
    // In "good old days" a click at 6 finds the spaces at 4 and 8 and selects 5 to 8, "old".
    // Without a space behind it, `find` gives npos, which MoveCaret cuts to the length.
    size_t space = at > 0 ? characters.rfind(U' ', at - 1) : characters.npos;
    MoveCaret(space + 1, false);  // 0 without a space
    MoveCaret(characters.find(U' ', at), true);
}

// ---- Writing ----

void InputField::Insert(std::u32string_view typed) {
    std::u32string characters = FromUtf8(text);
    size_t begin = std::min(SelectionBegin(), characters.size()), end = std::min(SelectionEnd(), characters.size());
    std::u32string rest = characters.substr(end);
    characters.resize(begin);
    size_t used = begin + rest.size();
    // With a limit of 10 and 3 of 8 characters selected, 5 remain and 5 more fit. The inner
    // minimum keeps the unsigned difference from wrapping when the text is already longer than the
    // limit.
    size_t room = maxLength <= 0 ? std::u32string::npos : size_t(maxLength) - std::min(used, size_t(maxLength));
    characters += Allowed(typed, room);
    mCaret = mAnchor = characters.size();
    std::string result = ToUtf8(characters + rest);
    bool differs = result != text;
    text = std::move(result);
    mCaretMoved = Clock::I().RealNow();
    ShowText();
    if (!differs) return;
    // A handler may destroy this field or change `text`: the reference tells whether the field
    // still exists, and both calls get the same copy.
    Ref<InputField> self = this;
    std::string now = text;
    changed(now);
    if (self) CallAction(change, now);
}

void InputField::OnType(const std::string& typed) {
    // Cleared first, since Insert shows the text and would put the unfinished letters beside the
    // finished ones.
    mComposed.clear();
    Insert(FromUtf8(typed));
}

void InputField::OnCompose(const std::string& composed) {
    // Kept apart from `text`: it shows at the caret, but is filtered and cut to length only when
    // it is inserted.
    mComposed = FromUtf8(composed);
    // What was selected gives way to what is being written.
    if (!mComposed.empty() && mCaret != mAnchor) Insert({});
    ShowText();
}

void InputField::MoveCaret(size_t to, bool select) {
    mCaret = std::min(to, size_t(Length()));
    if (!select) mAnchor = mCaret;
    mCaretMoved = Clock::I().RealNow();
}

void InputField::OnKey(EditKey key, bool select) {
    // While a syllable is put together, keys belong to the input method.
    if (!mComposed.empty()) return;
    auto selected = [&] { return ToUtf8(FromUtf8(text).substr(SelectionBegin(), SelectionEnd() - SelectionBegin())); };
    Device* device = Input::I().device;
    std::u32string characters = FromUtf8(text);
    size_t length = characters.size();
    // Steps cover a whole sign: with an emoji made of the characters 1 and 2, the caret goes from
    // 3 back to 1. At 0 nothing is subtracted, as the unsigned index would wrap.
    size_t before = SignBegin(characters, mCaret - (mCaret > 0)),
           behind = SignEnd(characters, SignBegin(characters, mCaret));
    switch (key) {
        case EditKey::Left:
            return MoveCaret(mCaret != mAnchor && !select ? SelectionBegin() : before, select);
        case EditKey::Right:
            return MoveCaret(mCaret != mAnchor && !select ? SelectionEnd() : behind, select);
        case EditKey::Home:
            return MoveCaret(0, select);
        case EditKey::End:
            return MoveCaret(length, select);
        case EditKey::SelectAll:
            mAnchor = 0;
            return MoveCaret(length, true);
        case EditKey::Backspace:
            if (mCaret == mAnchor) mAnchor = before;
            return Insert({});
        case EditKey::Delete:
            if (mCaret == mAnchor) mAnchor = behind;
            return Insert({});
        case EditKey::Copy:
        case EditKey::Cut:
            if (!device || content == TextContent::password || mCaret == mAnchor) return;
            device->SetClipboard(selected());
            if (key == EditKey::Cut) Insert({});
            return;
        case EditKey::Paste:
            if (device) Insert(FromUtf8(device->Clipboard()));
            return;
        case EditKey::Enter: {
            Ref<InputField> self = this;
            std::string now = text;
            Input::I().SetFocus(nullptr);
            submitted(now);
            if (self) CallAction(submit, now);
            return;
        }
    }
}

// ---- Showing ----

void InputField::ShowText() {
    std::u32string shown = FromUtf8(text);
    // Must precede the insertion, which throws for a position beyond the end; code that assigns a
    // shorter `text` directly can leave the caret there.
    mCaret = std::min(mCaret, shown.size()), mAnchor = std::min(mAnchor, shown.size());
    shown.insert(mCaret, mComposed);
    // One dot for each character, so that the indexes of caret and clicks still fit.
    if (content == TextContent::password) shown.assign(shown.size(), U'●');
    if (label) label->text = ToUtf8(shown);
    if (placeholder) placeholder->SetActive(shown.empty());
}

RectTransform* InputField::Window() const {
    return label ? label->Host().Parent()->Get<RectTransform>() : nullptr;
}

void InputField::OnLateUpdate() {
    ShowText();
    RectTransform* window = Window();
    if (!window) return;
    RectTransform& line = label->Element();
    float room = window->Size().x - line.margin.Width();
    // A field that gets the focus as it opens has no size yet.
    if (room < 2) return;
    // At least as wide as the room, so the lower bound of the last clamp can't exceed 0. The 2
    // extra units hold the caret at the end.
    line.width = std::max(room, label->ContentWidth() + 2);
    float caret = label->Layout().Caret(mCaret + mComposed.size()).x;
    // Moves no further than the caret needs: with room 100 and the caret at 150, x goes from 0 to
    // -52 and the caret stands at 98. Without the focus, the beginning shows.
    float x = mFocused ? std::clamp(line.position.x, -caret, room - 2 - caret) : 0;
    line.position.x = std::clamp(x, room - line.width, 0.f);
}

Look InputField::Dress() {
    selected = mFocused;
    Look look = Control::Dress();
    look.scale = 1;
    return look;
}

void InputField::Paint(Painter& painter) {
    RectTransform* window = Window();
    if (!mFocused || !window) return;
    painter.PushClip(window->Area(), window->Host().WorldPlace());
    PaintMarks(painter);
    painter.PopClip();
}

void InputField::PaintMarks(const Painter& painter) const {
    const TextLayout& layout = label->Layout();
    Rect area = label->Element().Area();
    Affine place = label->Host().WorldPlace() * Affine{1, 0, 0, 1, area.x, area.y};
    size_t end = mCaret + mComposed.size();
    Rect caret = layout.Caret(end);
    auto stripe = [&](size_t from, size_t to, float height, Color color) {
        Rect left = layout.Caret(from), right = layout.Caret(to);
        painter.Fill({left.x, left.y, right.x - left.x, height}, place, color);
    };
    if (mCaret != mAnchor) stripe(SelectionBegin(), SelectionEnd(), caret.h, {0.3f, 0.55f, 1, 0.5f});
    if (!mComposed.empty()) stripe(mCaret, end, 2, label->color);
    // Visible for the first 0.6 of each second since the last move: after 1.7 seconds the
    // remainder is 0.7 and the caret is hidden.
    bool shown = std::fmod(Clock::I().RealNow() - mCaretMoved, 1) < 0.6;
    if (shown) painter.Fill({caret.x, caret.y, 2, caret.h}, place, label->color);
}
