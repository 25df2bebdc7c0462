/*
 * Checks text on its way from UTF-8 bytes to pixels. Bytes become characters, tags become a format
 * for each character, a layout breaks and aligns the lines in a box, and a block draws them into a
 * hidden window whose pixels can be read. Positions in a layout count characters, not bytes, and y
 * grows upwards, so the first line has the highest y. Most checks work on the layout alone; those
 * on pixels compare two pictures or count exact colours.
 */
#include <gmock/gmock.h>

#include "engine/draw/Emoji.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/TextBlock.h"
#include "engine/draw/Utf8.h"

namespace {

std::shared_ptr<Font> TestFont() {
    // Created at the first use and then shared, so the font files aren't loaded anew for every
    // layout.
    static auto font = std::make_shared<Font>();
    return font;
}

constexpr float size = 20;

// Without a box nothing limits the lines, and they end only at breaks in the text itself.
TextLayout LayOut(std::string_view text, Vec2 box = {TextLayout::unbounded, TextLayout::unbounded},
                  TextFlow flow = {}) {
    return TextLayout(*TestFont(), RichText::WithTags(text, {.size = size}), flow, box);
}

// The lines as they show, without the blanks and breaks that end them.
std::vector<std::string> LinesOf(const TextLayout& layout) {
    std::vector<std::string> lines;
    for (auto& line : layout.Lines()) {
        // A line's range includes the blank or break that ends it, so the ranges can be cut
        // straight from the characters.
        auto shown = layout.Text().characters.substr(line.begin, line.end - line.begin);
        while (!shown.empty() && (shown.back() == ' ' || shown.back() == '\n')) shown.pop_back();
        lines.push_back(ToUtf8(shown));
    }
    return lines;
}

using Lines = std::vector<std::string>;

}  // namespace

TEST(TextTest, ReadsUtf8AndReplacesWhatIsBroken) {
    EXPECT_EQ(FromUtf8("a가骨😀"), U"a가骨😀");
    EXPECT_EQ(ToUtf8(U"a가骨😀"), "a가骨😀");
    // A sequence that is complete but not allowed becomes one replacement character, while two
    // bytes that can't start anything become two.
    const std::pair<std::string_view, std::u32string_view> broken[] = {
        {"a\x80z", U"a\uFFFDz"},          // goes on without a start
        {"a\xEA\xB0", U"a\uFFFD"},        // cut off at the end
        {"\xEA\xB0z", U"\uFFFDz"},        // cut off in the middle
        {"\xE0\x80\xAF", U"\uFFFD"},      // "/" written too long
        {"\xED\xA0\x80", U"\uFFFD"},      // half of a UTF-16 pair
        {"\xF4\x90\x80\x80", U"\uFFFD"},  // beyond the last character
        {"\xFF\xFE", U"\uFFFD\uFFFD"},
    };
    for (auto& [bytes, characters] : broken) {
        EXPECT_EQ(FromUtf8(bytes), characters);
        // The layout keeps one entry for each character, replaced ones included, so indices mean
        // the same in both.
        EXPECT_EQ(LayOut(bytes).Characters().size(), characters.size());
    }
}

TEST(TextTest, ShowsWhatTagsLeave) {
    // A tag that isn't known or has a value that makes no sense stays visible as text. A known
    // closing tag that has nothing to close just disappears.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"<color=green>녹색</color> 글", "녹색 글"},
        {"a<br>b\nc", "a\nb\nc"},
        {"1 < 2 > 1 <i>x</i> <", "1 < 2 > 1 <i>x</i> <"},
        {"<color=nocolor>x <size=-5>y <size=abc>z", "<color=nocolor>x <size=-5>y <size=abc>z"},
        {"</color></b>x", "x"},
        {"<b>a</b> <noparse><b>b</b></noparse> <b>c</b>", "a <b>b</b> c"},
        // A player who writes the closing tag himself doesn't get out of the part that shows as written.
        {"<noparse>x</noparse><size=900>y</noparse>", "x</noparse><size=900>y"},
    };
    for (auto& [text, shown] : cases) EXPECT_EQ(ToUtf8(RichText::WithTags(text, {}).characters), shown);
    // Nothing is read as a tag here, not even a break.
    EXPECT_EQ(ToUtf8(RichText::AsWritten("<b>x</b><br>", {}).characters), "<b>x</b><br>");
}

TEST(TextTest, TagsNestAndCloseInAnyOrder) {
    // Each closing tag ends the last open one of its own kind: </size> comes while the blue is
    // still open, so e stays blue and only goes back to size 20. A percentage counts from the size
    // around it, so 150% of 20 gives 30.
    auto text =
        RichText::WithTags("a<color=#FF0000>b<size=150%>c<color=#0000FF80>d</size>e</color>f</color><b><size=30>g",
                           {.color = {1, 1, 1, 1}, .size = 20});
    // The last two hex digits of a colour are its alpha: 80 is 128 of 255.
    const Color white{1, 1, 1, 1}, red{1, 0, 0, 1}, blue{0, 0, 1, 128 / 255.f};
    const TextFormat expected[] = {{white, 20}, {red, 20}, {red, 30},        {blue, 30},
                                   {blue, 20},  {red, 20}, {white, 30, true}};
    ASSERT_EQ(text.characters, U"abcdefg");
    // Letter i has format i, so a failure names the letter where a tag began or ended at the wrong
    // place.
    for (size_t i = 0; i < std::size(expected); ++i) EXPECT_EQ(text.FormatOf(i), expected[i]) << i;
}

// Korean and Chinese characters are one size wide (Korean ones 0.92) and Latin ones about half of it.
TEST(TextTest, BreaksLinesAsEachScriptDoes) {
    // Korean breaks at blanks, and inside a word only if the word is longer than a line: three
    // syllables take 2.76 sizes, and a fourth would make 3.68. Chinese breaks between any two
    // characters, but a Latin word among them stays whole. An empty text still has one line.
    const struct {
        std::string_view text;
        float width;
        Lines lines;
    } cases[] = {
        {"모두 받기 완료", 5 * size, {"모두 받기", "완료"}},
        {"가나다라마바사", 3 * size, {"가나다", "라마바", "사"}},
        {"Claim all rewards", 5 * size, {"Claim all", "rewards"}},
        {"离线期间英雄战斗", 3 * size, {"离线期", "间英雄", "战斗"}},
        {"离线期，英雄", 3 * size, {"离线", "期，英", "雄"}},  // no comma at the start of a line
        {"全部Claim领取", 3.5f * size, {"全部", "Claim", "领取"}},
        {"a\n\nb", 100, {"a", "", "b"}},
        {"", 100, {""}},
    };
    for (auto& [text, width, lines] : cases) {
        EXPECT_EQ(LinesOf(LayOut(text, {width, TextLayout::unbounded})), lines) << text;
    }
}

TEST(TextTest, BoxOfTheMeasuredSizeHoldsTheText) {
    auto free = LayOut("Type AV 모두 받기\n全部领取");
    // Laid out again in exactly the measured box, the text must not break anew because of
    // rounding.
    auto boxed = LayOut("Type AV 모두 받기\n全部领取", free.Size());
    EXPECT_EQ(LinesOf(boxed), (Lines{"Type AV 모두 받기", "全部领取"}));
    EXPECT_TRUE(boxed.Fits());
    // A line is 1.25 times as high as the size: 25 for size 20, so 50 for two lines.
    EXPECT_FLOAT_EQ(free.Size().y, 2 * 1.25f * size);
}

TEST(TextTest, AlignsInItsBox) {
    auto text = LayOut("가", {100, 75}, {TextAlignX::right, TextAlignY::bottom});
    // Caret 1 stands behind the only character, so its x is the right edge of the text.
    EXPECT_NEAR(text.Caret(1).x, 100, 0.01f);
    // y grows upwards from the lower edge of the box, so 0 is the bottom.
    EXPECT_NEAR(text.Caret(0).y, 0, 0.01f);
    text = LayOut("가", {100, 75}, {TextAlignX::center, TextAlignY::middle});
    EXPECT_NEAR((text.Caret(0).x + text.Caret(1).x) / 2, 50, 0.01f);
    EXPECT_NEAR(text.Caret(0).Center().y, 37.5f, 0.01f);
    text = LayOut("가", {100, 75});
    EXPECT_NEAR(text.Caret(0).x, 0, 0.01f);
    // Without a flow the text starts at the top left: the upper end of the caret touches the top
    // of the box at 75.
    EXPECT_NEAR(text.Caret(0).y + text.Caret(0).h, 75, 0.01f);
}

TEST(TextTest, ShrinksUntilItFitsButNotFurther) {
    TextFlow flow{.minScale = 0.5f};
    // Text that fits already isn't scaled at all.
    EXPECT_EQ(LayOut("받기", {100, 30}, flow).Scale(), 1);

    auto word = LayOut("Rewards", {60, 30}, flow);  // shrinks before it cuts a word
    EXPECT_TRUE(word.Fits());
    EXPECT_EQ(word.Lines().size(), 1u);
    EXPECT_LT(word.Scale(), 1);
    // Wider than 55 of the 60 available, so it was made no smaller than it had to be.
    EXPECT_GT(word.Size().x, 55);

    auto hopeless = LayOut("아주 긴 글이 작은 칸에 있습니다", {30, 30}, flow);
    EXPECT_FALSE(hopeless.Fits());
    // Even the smallest scale doesn't help here. The layout stops at that limit and reports that
    // it doesn't fit.
    EXPECT_EQ(hopeless.Scale(), 0.5f);
}

TEST(TextTest, OneLineEndsInDotsWhereItIsTooLong) {
    TextFlow flow{.oneLine = true};
    // A break in the text turns into a blank, as there is only one line.
    EXPECT_EQ(LinesOf(LayOut("길드\n이름", {100, 30}, flow)), (Lines{"길드 이름"}));
    auto cut = LayOut("아주 긴 길드 이름", {100, 30}, flow);
    EXPECT_EQ(LinesOf(cut), (Lines{"아주 긴 길..."}));
    // The dots count towards the width.
    EXPECT_LE(cut.Size().x, 100);
    // The dots appear even in a box that is too narrow for them.
    EXPECT_EQ(LinesOf(LayOut("가나", {1, 30}, flow)), (Lines{"..."}));
}

TEST(TextTest, CaretAndPointAgree) {
    auto text = LayOut("가나 다라\n마", {3 * size, 100});
    ASSERT_EQ(LinesOf(text), (Lines{"가나", "다라", "마"}));
    // There are seven characters and so eight places for the caret; the last one is behind the
    // end. The blank and the break that end a line have places of their own.
    for (size_t i = 0; i <= text.Characters().size(); ++i) EXPECT_EQ(text.IndexAt(text.Caret(i).Center()), i);
    // A point outside the text gives the nearest place: above it the start, below it the end.
    EXPECT_EQ(text.IndexAt({-50, 500}), 0u);
    EXPECT_EQ(text.IndexAt({500, 99}), 2u);  // behind the first line, before its blank
    EXPECT_EQ(text.IndexAt({500, -50}), 7u);
    // An index beyond the end is treated as the end.
    EXPECT_EQ(text.Caret(99), text.Caret(7));
    EXPECT_GT(LayOut("").Caret(0).h, 0);  // an empty input shows its caret
}

TEST(TextTest, FindsTheLinkUnderAPoint) {
    auto text = LayOut("님이 <link=\"ITEMTID:7\">전설의 검</link>을", {4 * size, 100});
    ASSERT_EQ(LinesOf(text), (Lines{"님이", "전설의", "검을"}));  // a link over two lines
    auto linkAt = [&](size_t character) {
        // A caret stands at the left edge of its character; two units to the right the point lies
        // within it.
        const std::string* link = text.LinkAt(text.Caret(character).Center() + Vec2{2, 0});
        return link ? *link : "";
    };
    EXPECT_EQ(linkAt(0), "");
    EXPECT_EQ(linkAt(3), "ITEMTID:7");
    // The characters of the link are 3 to 7. 7 stands on the next line, where 8 follows it and no
    // longer belongs to the link.
    EXPECT_EQ(linkAt(7), "ITEMTID:7");
    EXPECT_EQ(linkAt(8), "");
    // Unlike IndexAt, this doesn't look for the nearest character.
    EXPECT_EQ(text.LinkAt({2, -500}), nullptr);
}

TEST(TextTest, FallbackFacesFillTheGaps) {
    // The range also runs over the zero that ends the literal, which needs no glyph.
    for (char32_t c : U"가A骨직丿") EXPECT_TRUE(!c || TestFont()->HasGlyph(c, false));
    EXPECT_FALSE(TestFont()->HasGlyph(U'😀'));

    FontFiles files;
    // Put before the usual files, the emoji font is asked first and has no Korean letters.
    files.regular.insert(files.regular.begin(), "NotoColorEmoji.ttf");
    Font emojiFirst(HanStyle::korean, files);
    EXPECT_TRUE(emojiFirst.HasGlyph(U'😀', false));
    EXPECT_FALSE(emojiFirst.HasGlyph(U'가', false));
    EXPECT_TRUE(emojiFirst.HasGlyph(U'가'));
    // Faces count from 0 in the order of the files, so 1 is the first one behind the emoji font.
    EXPECT_EQ(emojiFirst.Find(U'가', false).face, 1);
}

TEST(TextTest, ChineseReadersGetTheirOwnForms) {
    Font chinese(HanStyle::simplifiedChinese);
    // Both languages share this code point but write it differently, so the font has to pick
    // another glyph for it.
    EXPECT_NE(chinese.Find(U'骨', false).index, TestFont()->Find(U'骨', false).index);
}

TEST(TextTest, MissingFontIsNamed) {
    FontFiles files;
    files.regular = {"NoSuchFont.ttf"};
    try {
        Font font(HanStyle::korean, files);
        FAIL() << "opened a font that doesn't exist";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("NoSuchFont.ttf"));
    }
}

namespace {

// What a text looks like on a black screen.
Pixels Picture(std::string_view text, const TextStyle& style, const Affine& place = {}, float pixelsPerUnit = 1) {
    auto renderer = Renderer::OpenHidden(200, 100);
    renderer->Begin({0, 0, 0, 1});
    TextBlock block(TestFont());
    block.Set(text, style);
    block.Draw(*renderer, place, {}, pixelsPerUnit);
    renderer->End();
    return renderer->Capture();
}

int Count(const Pixels& pixels, std::array<uint8_t, 3> rgb) {
    int count = 0;
    // Four bytes a pixel, of which alpha is ignored. Only exact matches count, so the blended
    // pixels at the edges of letters are left out.
    for (size_t i = 0; i < pixels.rgba.size(); i += 4) count += std::equal(rgb.begin(), rgb.end(), &pixels.rgba[i]);
    return count;
}

}  // namespace

TEST(TextTest, DrawsLettersOverOutlineOverShadow) {
    // White letters, red outline and blue shadow: each layer has a pure colour that can be counted
    // by itself.
    TextStyle style{.letters = {.size = 40, .bold = true}, .outline = 3, .outlineColor = {1, 0, 0, 1}};
    style.shadowColor = {0, 0, 1, 1};
    style.shadowOffset = {0, -12};
    Pixels picture = Picture("가 A 骨", style, {1, 0, 0, 1, 10, 30});
    TextStyle lettersOnly{.letters = style.letters};
    Pixels letters = Picture("가 A 骨", lettersOnly, {1, 0, 0, 1, 10, 30});
    EXPECT_GT(Count(letters, {255, 255, 255}), 500);
    // Exactly as many white pixels as without the effects: neither the outline nor the shadow
    // covers any part of a letter.
    EXPECT_EQ(Count(picture, {255, 255, 255}), Count(letters, {255, 255, 255}));
    EXPECT_GT(Count(picture, {255, 0, 0}), 500);
    EXPECT_GT(Count(picture, {0, 0, 255}), 100);

    // Letters that are there only to keep their room leave no outline behind.
    Pixels hidden = Picture("<color=#00000000>가</color>", style);
    // Every pixel is black, so fully transparent letters drop their outline and their shadow too.
    EXPECT_EQ(Count(hidden, {0, 0, 0}), hidden.width * hidden.height);
}

TEST(TextTest, AnEmojiIsOneSignOfHoweverManyCharacters) {
    const float one = LayOut("😀").Size().x;
    // From one character up to seven: with a skin tone, a variation selector, a key cap, a pair of
    // letters for a flag, joined people and a flag spelled in tags.
    for (std::string sign : {"😀", "👍🏽", "❤️", "1️⃣", "🇰🇷", "👨‍👩‍👧‍👦", "🏳️‍🌈",
                             "🏴\U000E0067\U000E0062\U000E0073\U000E0063\U000E0074\U000E007F"}) {
        SCOPED_TRACE(sign);
        size_t length = FromUtf8(sign).size();
        // Starts at the last character of the second sign and must get back to its first. For a
        // thumb with a skin tone the length is 2, so index 3 leads to 2.
        EXPECT_EQ(SignBegin(FromUtf8(sign + sign), 2 * length - 1), length);
        TextLayout two = LayOut(sign + sign);
        EXPECT_FLOAT_EQ(two.Size().x, 2 * one);
        EXPECT_TRUE(two.Characters()[length].glyph.emoji);
        // This point is past the middle of the first sign, so the caret goes behind the whole sign
        // and never between its characters.
        EXPECT_EQ(two.IndexAt({one * 0.7f, 5}), length);
        // The box is narrower than one sign, which still isn't cut: each gets a line to itself.
        EXPECT_EQ(LinesOf(LayOut(sign + sign, {one / 2, 500})), (Lines{sign, sign}));
        // Three signs don't fit in the room of two. Whole signs are dropped until the dots fit as
        // well, which leaves one.
        EXPECT_EQ(LinesOf(LayOut(sign + sign + sign, {one * 2, 500}, {.oneLine = true})), Lines{sign + "..."});
    }
    // What the font can't join shows side by side, and signs of texts stay letters.
    EXPECT_FLOAT_EQ(LayOut("🍎‍🐶").Size().x, 2 * one);
    // The layout is declared in the loop head so that it lives as long as the loop runs over its
    // characters.
    for (TextLayout letters = LayOut("1#©♥★"); auto& c : letters.Characters()) EXPECT_FALSE(c.glyph.emoji);
}

TEST(TextTest, EmojiKeepTheirColours) {
    // The text colour is red. If it tinted the picture, the blue square would lose its blue and
    // come out dark.
    Pixels picture = Picture("🟦", {.letters = {.color = {1, 0, 0, 1}, .size = 40}}, {1, 0, 0, 1, 0, 50});
    const uint8_t* middle = picture.At(24, 25);
    EXPECT_LT(middle[0], 60);
    EXPECT_GT(middle[2], 180);
}

TEST(TextTest, StaysSharpAtTheScaleOfTheScreen) {
    // Drawn twice as large with two pixels for a unit, the text has to match size 40 pixel by
    // pixel. That works only if the glyphs are made for their size on the screen and not
    // stretched.
    Pixels scaled = Picture("가A骨", {.letters = {.size = 20}}, {2, 0, 0, 2, 10, 20}, 2);
    Pixels large = Picture("가A骨", {.letters = {.size = 40}}, {1, 0, 0, 1, 10, 20});
    EXPECT_EQ(scaled.rgba, large.rgba);
}

TEST(TextTest, LongTextLooksTheSameWhereverItIsScrolled) {
    std::string lines;
    for (int i = 0; i < 200; ++i) lines += "가나다\n";
    TextStyle style{.letters = {.size = 20}};  // 25 pixels a line
    // The window is 100 pixels high and shows four of the 200 lines. All offsets are multiples of
    // 25, so lines fall on the same rows and the pictures can be compared exactly.
    Pixels top = Picture(lines, style, {1, 0, 0, 1, 10, -1000});
    // Makes sure that there is text to see, since empty pictures would be equal as well.
    EXPECT_GT(Count(top, {255, 255, 255}), 50);
    for (int scrolled : {1025, 1500, 2000, 4000}) {
        EXPECT_EQ(Picture(lines, style, {1, 0, 0, 1, 10, float(-scrolled)}).rgba, top.rgba) << scrolled;
    }
}

TEST(TextTest, ATextThatLostItsPictureToOthersLooksAsBefore) {
    auto renderer = Renderer::OpenHidden(400, 400);
    auto font = std::make_shared<Font>();
    auto pictureOf = [&](TextBlock& text) {
        renderer->Begin({0, 0, 0, 1});
        text.Draw(*renderer, {});
        return renderer->Capture().rgba;
    };
    // Together their pictures are several times as large as the limit for all texts.
    std::deque<TextBlock> texts;
    while (texts.size() < 150) texts.emplace_back(font).Set("가", {.letters = {.color = {1, 1, 1, 1}, .size = 250}});
    const auto first = pictureOf(texts.front());
    // The alpha of each pixel is 255 already, which makes 160,000. The 10,000 beyond that can only
    // come from the white of the letter.
    ASSERT_GT(std::ranges::count(first, 255), 400 * 400 + 10'000);
    // The second round returns to texts whose pictures had to make room for those of the others in
    // the first.
    for (int round = 0; round < 2; ++round) {
        // Compared inside ASSERT_TRUE so that a failure doesn't print two pictures of 640,000
        // bytes each.
        for (TextBlock& text : texts) ASSERT_TRUE(pictureOf(text) == first);
    }
}
