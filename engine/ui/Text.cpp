/*
 * Turns the component's fields into a style and a flow, measures the text with them for the layout
 * and paints it through a TextBlock. The font, the Han style and the translation counter are
 * shared by all texts. Nobody tells the texts when these change: each one compares them with what
 * it used last, when it is next measured or painted.
 */
#include "engine/ui/Text.h"

#include "engine/Common.h"
#include "engine/draw/TextBlock.h"

namespace {
std::shared_ptr<Font> commonFont;
HanStyle hanStyle = HanStyle::korean;
// Starts above the 0 that a new text holds in mTranslation, so that its first lookup always
// translates.
uint32_t translation = 1;
}  // namespace

std::function<std::string(const std::string&)> Text::translate;

void Text::Retranslate() {
    ++translation;
}

void Text::SetHanStyle(HanStyle style) {
    if (style == hanStyle) return;
    hanStyle = style;
    // Only the shared pointer is dropped. Texts keep the old font alive through mFont and mMeasure
    // until they next ask for CommonFont.
    commonFont = nullptr;
    ++translation;
}

const std::shared_ptr<Font>& Text::CommonFont() {
    if (!commonFont) commonFont = std::make_shared<Font>(hanStyle);
    return commonFont;
}

struct Text::Measure {
    std::string text;
    TextStyle style;
    TextFlow flow;
    bool asWritten = false;
    std::shared_ptr<Font> font;

    Vec2 free;                     // without a box
    float width = -1, height = 0;  // in a box of this width

    Vec2 In(float boxWidth) const {
        RichText rich = asWritten ? RichText::AsWritten(text, style.letters) : RichText::WithTags(text, style.letters);
        return TextLayout(*font, std::move(rich), flow, {boxWidth, TextLayout::unbounded}).Size();
    }
};

Text::Text() {
    hittable = false;
}
Text::~Text() = default;

const std::string& Text::Shown() {
    if (asWritten || !localize || !translate) return text;
    // The counter notices another language, the comparison a changed text. Otherwise the last
    // translation is returned without calling `translate` again.
    if (mTranslation != translation || mSource != text) {
        mSource = text;
        mTranslated = text.empty() ? text : translate(text);
        mTranslation = translation;
    }
    return mTranslated;
}

TextStyle Text::Style() const {
    // Larger letters and wider borders than any screen needs would only take all memory and time.
    constexpr float largestSize = 1000, widest = 32;
    TextStyle style;
    // The alpha stays 1 here and is applied as a tint in Paint. So a fade doesn't change the
    // style, and what was measured with it stays valid.
    style.letters = {{color.r, color.g, color.b, 1}, std::clamp(fontSize, 0.f, largestSize), bold};
    style.outline = std::clamp(outline, 0.f, widest);
    style.outlineColor = outlineColor;
    style.shadowOffset = shadowOffset;
    style.shadowBlur = std::clamp(shadowBlur, 0.f, widest);
    style.shadowColor = shadowColor;
    return style;
}

TextFlow Text::Flow() const {
    TextFlow flow;
    // A pivot below 0.25 gives 0, one above 0.75 gives 2 and the rest 1. The vertical pivot counts
    // upwards, so it is turned around: a pivot of 1, at the top, becomes 0.
    auto side = [](float at) { return at < 0.25f ? 0 : at > 0.75f ? 2 : 1; };
    flow.alignX = TextAlignX(side(align.pivot.x));
    flow.alignY = TextAlignY(2 - side(align.pivot.y));
    flow.lineSpacing = lineSpacing;
    flow.minScale = minScale;
    flow.wrap = wrap;
    flow.oneLine = !wrap;
    return flow;
}

float Text::ContentWidth() {
    const std::string& shown = Shown();
    TextStyle style = Style();
    TextFlow flow = Flow();
    // Measured at full size. Otherwise a text that may shrink could ask for less room than it
    // needs.
    flow.minScale = 1;
    auto& font = CommonFont();
    bool same = mMeasure && mMeasure->text == shown && mMeasure->style == style && mMeasure->flow == flow &&
                mMeasure->asWritten == asWritten && mMeasure->font == font;
    if (!same) {
        mMeasure.reset(new Measure{shown, style, flow, asWritten, font});
        mMeasure->free = mMeasure->In(TextLayout::unbounded);
    }
    // A hair more, so that rounding doesn't break the line.
    return std::ceil(mMeasure->free.x + 0.01f);
}

float Text::ContentHeight(float width) {
    // ContentWidth has to run first: it creates or renews mMeasure, which the rest reads. A
    // renewed one has the width -1, so a height from an older text is never reused.
    if (ContentWidth() <= width) return std::ceil(mMeasure->free.y);
    if (mMeasure->width != width) {
        mMeasure->width = width;
        mMeasure->height = mMeasure->In(width).y;
    }
    return std::ceil(mMeasure->height);
}

void Text::Update() {
    auto& font = CommonFont();
    // A block belongs to one font, so another font needs a new block.
    if (mFont != font) {
        mFont = font;
        mBlock = std::make_unique<TextBlock>(font);
    }
    mBlock->Set(Shown(), Style(), Flow(), Element().Size(), asWritten);
}

const TextLayout& Text::Layout() {
    Update();
    return mBlock->Layout();
}

void Text::Paint(Painter& painter) {
    if (text.empty() || color.a <= 0) return;
    Update();
    Rect area = Element().Area();
    // Applied from right to left: from the corner of the area to the object's origin, then to the
    // canvas, then to the painter's view.
    Affine place = painter.view * Host().WorldPlace() * Affine{1, 0, 0, 1, area.x, area.y};
    mBlock->Draw(painter.renderer, place, Color{1, 1, 1, color.a} * painter.tint, painter.pixelsPerUnit,
                 {0, painter.grey, painter.additive});
}

void Text::OnPointerClick(const PointerEvent& event) {
    Rect area = Element().Area();
    Vec2 point = event.On(Host());
    const std::string* link = Layout().LinkAt({point.x - area.x, point.y - area.y});
    if (!link) return;
    // Copied, because the link lies in the layout, which a listener may replace by changing the
    // text.
    std::string id = *link;
    linkClicked(id);
    if (!linkClick.empty()) Host().CallAbove(linkClick, id);
}
