// Shows a text in the rectangle of its element. What the game's own texts say is translated on the way to the screen;
// what players wrote is shown as written.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/observe/Event.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

class Font;
enum class HanStyle;
class TextBlock;
class TextLayout;
struct TextFlow;
struct TextStyle;

class Text : public Graphic, public PointerTarget {
    COMPONENT(Text, text, localize, asWritten, fontSize, bold, align, wrap, minScale, lineSpacing, outline,
              outlineColor, shadowColor, shadowOffset, shadowBlur, linkClick)

public:
    Text();
    ~Text() override;

    std::string text;
    // Whether `translate` may replace it.
    bool localize = true;
    // Tags are shown, not obeyed, and nothing is translated: for what players write.
    bool asWritten = false;

    float fontSize = 24;
    bool bold = false;
    Anchor align;
    // If false, the text stays on one line and ends in "..." where it doesn't fit.
    bool wrap = true;
    // Below 1, a text that doesn't fit shrinks down to this part of its size.
    float minScale = 1;
    float lineSpacing = 1;
    float outline = 0;
    Color outlineColor{0, 0, 0, 1};
    Color shadowColor{0, 0, 0, 0};
    Vec2 shadowOffset{0, -2};
    float shadowBlur = 2;

    // A click on <link="id"> raises the event and calls the named action, both with the id.
    Event<void(const std::string& id)> linkClicked;
    std::string linkClick;

    // Its lines and characters as they are shown, for carets.
    const TextLayout& Layout();

    // ---- For all texts ----

    // Gives the text in the player's language. The game sets it, and calls Retranslate when the language changes.
    static std::function<std::string(const std::string& text)> translate;
    static void Retranslate();
    // The forms of Chinese characters that the reader is used to.
    static void SetHanStyle(HanStyle style);
    // The font that all texts use.
    static const std::shared_ptr<Font>& CommonFont();

    void Paint(Painter& painter) override;
    float ContentWidth() override;
    float ContentHeight(float width) override;
    bool TakesPresses() const override { return linkClicked || !linkClick.empty(); }
    void OnPointerClick(const PointerEvent& event) override;

private:
    // The text in the player's language.
    const std::string& Shown();
    TextStyle Style() const;
    TextFlow Flow() const;
    void Update();

    std::string mSource, mTranslated;
    uint32_t mTranslation = 0;

    // What the text needs, measured without a box and for one width.
    struct Measure;
    std::unique_ptr<Measure> mMeasure;
    std::unique_ptr<TextBlock> mBlock;
    std::shared_ptr<Font> mFont;
};
