// A line that the player writes: names, numbers, chat. It counts characters, never bytes, and shows what an input method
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
    COMPONENT(InputField, text, maxLength, content, change, submit, label, placeholder)

public:
    std::string text;
    // In characters; 0: any length.
    int maxLength = 0;
    TextContent content = TextContent::any;
    // Actions above that are given the text: after every change, and when the player is done with Enter.
    std::string change, submit;
    Event<void(const std::string& text)> changed, submitted;
    // What shows the text, and what shows while there is none.
    Ref<Text> label, placeholder;

    // Replaces the text, cut to what is allowed, without telling anybody.
    void SetText(std::string_view value);
    // Lets the player write, as a tap on it does.
    void Focus();
    bool HasFocus() const { return mFocused; }
    // How many characters stand there.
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
    // What the text moves behind when it is too long: this element, or one inside that leaves its border free.
    RectTransform* Window() const;
    // The selection, the caret and what is being put together.
    void PaintMarks(const Painter& painter) const;

    bool mFocused = false;
    size_t mCaret = 0, mAnchor = 0;  // in characters; what lies between them is selected
    std::u32string mComposed;
    double mCaretMoved = 0;  // it doesn't blink just after that
};
