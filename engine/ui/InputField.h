// A single-line text field for names, numbers, chat. It counts characters, never bytes, and shows what an input method
// is still putting together (the letters of a Korean syllable) in its place in the text.
#pragma once

#include <string>

#include "engine/observe/Event.h"
#include "engine/ui/Control.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"

// What may be written, and how it shows.
ENUM(TextContent, any, number, password)

class InputField : public Control, public Drawable, public TextTarget {
    COMPONENT(InputField, text, maxLength, content, selectOnFocus, change, submit, label, placeholder)

public:
    std::string text;
    // In characters; 0: any length.
    int maxLength = 0;
    TextContent content = TextContent::any;
    // Whether typing replaces the text that stands there when the player taps the field. Switched off for messages, which
    // he rather goes on with.
    bool selectOnFocus = true;
    // Actions that receive the text: `change` after every edit, `submit` when the player presses Enter.
    std::string change, submit;
    Event<void(const std::string& text)> changed, submitted;
    // The Text that shows the content, and the one that is shown while the field is empty.
    Ref<Text> label, placeholder;

    // Replaces the text, cut to what is allowed, without raising events or calling actions.
    void SetText(std::string_view value);
    // Gives the field the keyboard focus, as a tap does.
    void Focus();
    bool HasFocus() const { return mFocused; }
    // The length of the text in characters.
    int Length() const;

    Look Dress() override;
    void Paint(Painter& painter) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnType(const std::string& typed) override;
    void OnCompose(const std::string& text) override;
    void OnKey(EditKey key, bool select) override;
    void OnFocus(bool has) override;

protected:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

private:
    void OnLateUpdate() override;
    // Cuts off what is not allowed or no longer fits.
    std::u32string Allowed(std::u32string_view typed, size_t room) const;
    void Insert(std::u32string_view typed);
    void MoveCaret(size_t to, bool select);
    size_t SelectionBegin() const { return std::min(mCaret, mAnchor); }
    size_t SelectionEnd() const { return std::max(mCaret, mAnchor); }
    void ShowText();
    // The element that clips a text that is too long: the label's parent.
    RectTransform* Window() const;
    // Draws the selection, the caret and the input method's unfinished text.
    void PaintMarks(const Painter& painter) const;

    bool mFocused = false;
    size_t mCaret = 0, mAnchor = 0;  // in characters; what lies between them is selected
    std::u32string mComposed;
    double mCaretMoved = 0;  // when the caret last moved; it doesn't blink just after that

    int mClicks = 0;  // in quick succession at one place: the second selects a word, the third everything
    double mClickedWhen = 0;
    Vec2 mClickedAt;
};
