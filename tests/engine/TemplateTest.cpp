/*
 * Builds trees of objects from XML templates and checks what their components hold afterwards.
 * Attributes set fields, ids connect child elements with fields of the components around them, and
 * a theme in the built-in archive adds styles and parts. Faults in what a template says go to the
 * log while the rest is still built, so most tests read the log as well as the tree; XML that is
 * broken or nested too deeply throws instead. A test that needs a theme or other templates has to
 * open its archive before it reads.
 */
#include "engine/asset/TemplateReader.h"

#include <gmock/gmock.h>

#include "engine/asset/Archive.h"
#include "engine/asset/Assets.h"
#include "engine/device/Log.h"
#include "tests/support/TempFolder.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class TestPlace : public Component {
    COMPONENT(TestPlace, position, width)
public:
    Vec2 position;
    float width = 0;
};

class TestLabel : public Component {
    COMPONENT(TestLabel, text, color)
public:
    std::string text;
    Color color;
};

class TestButton : public Component {
    // The fields listed here are the ones that templates can set by name.
    COMPONENT(TestButton, label, click, height)
public:
    Ref<TestLabel> label;
    std::string click;
    float height = 10;
};

class TestSafeArea : public Component {
    COMPONENT(TestSafeArea, edge)
public:
    int edge = 0;
};

enum class TestTab : int32_t { Gear, Skill };
// The argument only picks the overload for this enum. The names are what a key attribute in a
// template is matched against.
inline const EnumInfo& DescribeEnum(TestTab) {
    static const EnumInfo info{"TestTab", {{"Gear", 0}, {"Skill", 1}}};
    return info;
}

// Has a field for each way to hold references: one alone, a list, a map by key and an optional
// one.
class TestWindow : public Component {
    COMPONENT(TestWindow, title, text_empty, btn_all, slots, tabs, hint, label)
public:
    std::string title;
    Ref<TestLabel> text_empty;
    Ref<TestButton> btn_all;
    // Each element with the id "slots" adds one entry.
    std::vector<Ref<TestLabel>> slots;
    // Elements with the id "tabs" are told apart by their key attribute.
    std::map<TestTab, Ref<Object>> tabs;
    std::optional<Ref<TestLabel>> hint;
    // Named like the field of TestButton, so that the tests can tell which of the two an id
    // reaches.
    Ref<TestLabel> label;
};

// Inherits the fields and also the style of its base class.
class TestPopup : public TestWindow {
    COMPONENT(TestPopup, closes)
public:
    Ref<Object> closes;
};

class TemplateTest : public testing::Test {
protected:
    // Opens an archive with these files as the built-in one.
    void Builtin(const std::map<std::string, std::string>& files) {
        // Goes through a real file, since the assets open an archive by its path.
        ArchiveWriter archive;
        for (auto& [name, text] : files) archive.Add(name, text);
        TempFolder::Write(mFolder / "builtin.bundle", archive.Finish());
        mAssets.OpenBuiltin(mFolder / "builtin.bundle");
    }
    // "Test.xml" is the name that the messages about faults give as their place.
    std::unique_ptr<Object> Read(std::string xml) { return TemplateReader::Read("Test.xml", "Test", std::move(xml)); }
    std::vector<std::string> Faults() {
        std::vector<std::string> lines;
        for (auto& line : mLog.Lines()) lines.push_back(line.text);
        return lines;
    }

    // Members are destroyed in reverse order, so the assets go before the folder in which their
    // archive lies.
    TempFolder mFolder;
    Assets mAssets;
    LogCapture mLog;
};

}  // namespace

TEST_F(TemplateTest, FillsFieldsAndReferences) {
    // An id fills the field of that name in the nearest component around the element that has one,
    // however deep it stands: text_empty lies inside Body and still reaches the popup. The
    // attribute closes works the other way round and names the object it wants. TestButton.height
    // says which component an attribute is for.
    auto root = Read(R"(
        <TestPopup title="우편함" with="TestSafeArea" edge="3" closes="Body" scale="2" turn="0 180 0">
            <Object name="Body" active="false" position="10 -5">
                <TestLabel id="text_empty" color="red">받을 수 있는 보상이 없습니다.</TestLabel>
                <TestLabel id="slots" text="1"/>
                <TestButton id="btn_all" TestButton.height="80" click="OnClickAll"><TestLabel id="label"/></TestButton>
            </Object>
            <TestLabel id="slots" text="2"/>
            <Object id="tabs" key="Skill"/>
            <Object id="tabs" key="Gear"/>
            <TestLabel id="hint"/>
        </TestPopup>)");
    EXPECT_THAT(Faults(), ElementsAre());
    // What is kept and cloned leads to the same places.
    root = root->CloneTemplate();

    // From here on root is the clone and the first tree is gone, so a reference that still led
    // into the old one would be found by the comparisons with Children.
    auto* popup = root->Get<TestPopup>();
    EXPECT_EQ(popup->title, "우편함");
    EXPECT_EQ(root->Get<TestSafeArea>()->edge, 3);
    // A single number scales x and y and leaves z at 1.
    EXPECT_EQ(root->Scale(), Vec3(2, 2, 1));
    EXPECT_EQ(root->Angles(), Vec3(0, 180, 0));
    EXPECT_EQ(popup->text_empty->text, "받을 수 있는 보상이 없습니다.");
    // The list follows the order of the document: first the label inside Body, then the one
    // directly below the popup.
    ASSERT_EQ(popup->slots.size(), 2u);
    EXPECT_EQ(popup->slots[1]->text, "2");
    ASSERT_EQ(popup->tabs.size(), 2u);
    // The children are Body, the second slot, Skill, Gear and the hint, so index 2 is Skill. It is
    // found by its key, though it is written before Gear.
    EXPECT_EQ(popup->tabs[TestTab::Skill].Get(), root->Children()[2].get());
    ASSERT_TRUE(popup->hint);
    EXPECT_EQ(popup->hint->Get(), root->Children()[4]->Get<TestLabel>());
    EXPECT_EQ(popup->btn_all->height, 80);
    EXPECT_TRUE(popup->btn_all->label) << "the nearest component with such a field takes it";
    EXPECT_FALSE(popup->label);
    EXPECT_EQ(popup->closes->Position(), Vec3(10, -5, 0));
    EXPECT_FALSE(popup->closes->IsActiveSelf());
}

TEST_F(TemplateTest, StylesSayHowElementsLook) {
    // The parts of a style are put into the element, and its own children go where Content stands.
    // A name in braces is replaced by the attribute of that name on the element.
    Builtin({{"theme/theme.xml", R"(
        <theme below="TestPlace">
            <style name="TestWindow" with="TestPlace" width="900">
                <TestLabel text="{title}" color="yellow"/>
                <Object name="Body"><Content/></Object>
            </style>
            <style name="TestButton" height="60">
                <TestLabel id="label" text="{text}"/>
                <TestLabel name="Icon" text="{icon}"/>
            </style>
            <style name="big" height="90"/>
            <style name="bigger" base="big" width="300"/>
        </theme>)"},
             {"Parts/Row.xml", "<Object><TestButton text=\"받기 {0}\" height=\"7\"/></Object>"}});
    // The button gets a height from three places: 60 from the style of its class, 90 from "big",
    // the base of "bigger", and none from itself. The named style wins, so 90 is expected.
    auto root = Read(R"(
        <TestPopup title="우편함">
            <TestButton id="btn_all" style="bigger" text="모두"/>
            <Object template="Parts/Row" id="row" position="3 4"/>
        </TestPopup>)");
    EXPECT_THAT(Faults(), ElementsAre());

    EXPECT_EQ(root->Get<TestPlace>()->width, 900) << "the style of a base class";
    EXPECT_EQ(root->Children()[0]->Get<TestLabel>()->text, "우편함");
    Object* body = root->Find("Body");
    ASSERT_TRUE(body);
    // The button and the row, which were written directly below the popup, now stand in Body.
    ASSERT_EQ(body->Children().size(), 2u);
    auto* popup = root->Get<TestPopup>();
    EXPECT_FALSE(popup->label) << "the parts of a style fill nothing beyond their element";
    ASSERT_TRUE(popup->btn_all);
    EXPECT_EQ(popup->btn_all->height, 90);
    EXPECT_EQ(popup->btn_all->label->text, "모두");
    // The button doesn't ask for a TestPlace, yet has one to take the width; the theme names that
    // component in its attribute below.
    EXPECT_EQ(popup->btn_all->Host().Get<TestPlace>()->width, 300);
    EXPECT_FALSE(popup->btn_all->Host().Find("Icon")) << "nobody said which icon";

    // The window has no field "row". The id is no fault then, and the object is found by it as by
    // a name.
    Object* row = body->Find("row");
    ASSERT_TRUE(row);
    EXPECT_EQ(row->Get<TestPlace>()->position, (Vec2{3, 4}));
    // Braces in an ordinary attribute are no placeholder and stay as they are.
    EXPECT_EQ(row->GetBelow<TestButton>(true)->label->text, "받기 {0}");
    // What an element says itself, 7, goes before the 60 of its style.
    EXPECT_EQ(row->GetBelow<TestButton>(true)->height, 7);
}

TEST_F(TemplateTest, NamesTheLineOfEveryFaultAndBuildsTheRest) {
    // Two endless cases: a style whose part uses the same style, and a template that contains
    // itself. Both have to end with a message instead of recursing on.
    Builtin({{"theme/theme.xml",
              "<theme>\n<style name=\"endless\"><Object style=\"endless\"/></style>\n"
              "<style name=\"tall\" height=\"9\"/></theme>"},
             {"Loop.xml", "<Object>\n<Object template=\"Loop\"/></Object>"}});
    auto root = Read(
        "<TestWindow>\n"
        "  <Butten style=\"tall\" text=\"모두\"/>\n"
        "  <TestButton heigth=\"3\"/>\n"
        "  <TestButton\n"
        "      height=\"high\"/>\n"
        "  <Object id=\"btn_all\"/>\n"
        "  <Object with=\"Nothing\" style=\"none\"/>\n"
        "  <TestButton label=\"nobody\"/>\n"
        "  <Object template=\"Loop\"/>\n"
        "  <Object style=\"endless\"/>\n"
        "  <TestLabel id=\"text_empty\"/>\n"
        "  <Object style=\"tall\"/>\n"
        "</TestWindow>");
    // The order of the messages is left open. An unknown class gives one message only: nothing is
    // said about the style and text of Butten. A fault that comes from a style names both the
    // element and the place in the theme.
    EXPECT_THAT(Faults(),
                testing::UnorderedElementsAre(
                    "Test.xml:2: there is no class Butten", "Test.xml:3: TestButton has no \"heigth\"",
                    "Test.xml:5: height can't be \"high\"", "Test.xml:6: TestWindow.btn_all can't refer to this Object",
                    "Test.xml:7: there is no class Nothing", "Test.xml:7: there is no style \"none\"",
                    "Test.xml:8: there is no \"nobody\" here",
                    "Test.xml:12: Object has no \"height\", which its style sets in builtin/theme/theme.xml:3",
                    "builtin/Loop.xml: contains itself", "builtin/Loop.xml:2: there is no template \"Loop\"",
                    "builtin/theme/theme.xml:2: the parts of its style contain that style again"));
    EXPECT_TRUE(root->Get<TestWindow>()->text_empty);
    std::string open, close;
    // So many levels would exhaust the stack of a reader that recurses freely; it has to refuse
    // them with an exception.
    for (int i = 0; i < 100'000; ++i) open += "<Object>", close += "</Object>";
    EXPECT_THROW(Read(open + close), std::runtime_error);
}

TEST_F(TemplateTest, NamesTheTagThatIsBroken) {
    // The first case has a ">" inside an attribute and a closing tag inside a comment. Neither
    // counts as a tag, so <Text> is still open when </Row> comes.
    const std::pair<const char*, const char*> cases[] = {
        {"<Row>\n<Text text=\"a > b\">\n<!-- </Text> -->\n<Image/>\n</Row>",
         "Test.xml:2: <Text> isn't closed before the </Row> in line 5"},
        {"<Row>\n<Text/>", "Test.xml:1: <Row> is never closed"},
        {"<Row>\n</Row>\n</Text>", "Test.xml:3: </Text> closes nothing"},
        {"<Row>\n<Text\n</Row>", "Test.xml:2: <Text>: Error parsing start element tag"},
    };
    for (auto [text, message] : cases) {
        try {
            Read(text);
            // Notes the failure and goes on with the next case, where FAIL would leave the test.
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}
