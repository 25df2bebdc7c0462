/*
 * Runs the ContentBuilder over small folders of content and checks the bundles, the index files
 * and the messages. Write puts sources into mRoot/content, Build packs them into mRoot/out and
 * keeps the messages in mErrors, and Open and Output read the results back. The folder lasts for
 * the whole test, so a second Build meets what the first one left. Some tests also put code into
 * game or server beside the content, where the builder looks for names of templates and for texts.
 */
#include "tools/ContentBuilder.h"

#include <gmock/gmock.h>

#include "engine/asset/Archive.h"
#include "engine/asset/PageFile.h"
#include "engine/device/Bytes.h"
#include "engine/draw/Pixels.h"
#include "engine/ui/Text.h"
#include "game/tables/TableCipher.h"
#include "tests/support/TempFolder.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

// Content of its own in a fresh folder.
class ContentBuilderTest : public testing::Test {
protected:
    void Write(const std::string& path, std::string_view text) {
        // A stream makes no folders, so they have to exist before the file is written.
        fs::create_directories((mRoot / "content" / path).parent_path());
        TempFolder::Write(mRoot / "content" / path, text);
    }
    std::string Output(const std::string& name) { return TempFolder::Read(mRoot / "out" / name); }
    Archive Open(const std::string& bundle) { return Archive(mRoot / "out" / (bundle + ".bundle")); }
    // Returns the number of bundles packed. Each call has a new builder, so what it knows of
    // earlier builds can come only from the folders, and mErrors speaks of the last build alone.
    int Build(const std::string& only = "") {
        ContentBuilder builder(mRoot / "content", mRoot / "out");
        int packed = builder.Build(only);
        mErrors = builder.Errors();
        return packed;
    }

    TempFolder mRoot;
    std::vector<std::string> mErrors;
};

TEST_F(ContentBuilderTest, PacksEachFolderUnderTheNamesThatTheClientAsksFor) {
    Write("01_Contents/UI/Mail/RES/Bundle/MailPopup.xml",
          "<Object><Image sprite=\"01_Contents/Icons/coin\"/></Object>");
    Write("01_Contents/Icons/pictures.txt", "coin 32x16 slice 4,3,2,1 = 🪙");
    Write("builtin/Prefabs/Popup.xml", "<Object/>");
    Write("theme/pictures.txt", "panel = box");
    // Four source folders make three bundles, because theme is packed into builtin: its picture
    // appears there as "theme/panel".
    EXPECT_EQ(Build(), 3);

    EXPECT_THAT(Open("01_contents_ui_mail_res_bundle").Names(), ElementsAre("MailPopup.xml"));
    EXPECT_THAT(Open("01_contents_icons").Names(),
                ElementsAre("01_Contents_Icons.atlas", "01_Contents_Icons_0.page", "01_Contents_Icons_1.page"));
    // The four numbers of the slice are left, bottom, right and top. The picture stands on two
    // pages, at page 0 and again as its fine form at page 1, and at 1,1 on both, one pixel from
    // the edges.
    EXPECT_THAT(
        Open("01_contents_icons").ReadText("01_Contents_Icons.atlas"),
        HasSubstr(R"("coin":{"page":0,"x":1,"y":1,"w":32,"h":16,"pivotX":0.5,"pivotY":0.5,)"
                  R"("left":4,"bottom":3,"right":2,"top":1,"pixelsPerUnit":100,"finePage":1,"fineX":1,"fineY":1})"));
    EXPECT_THAT(Open("builtin").Names(),
                ElementsAre("Prefabs/Popup.xml", "builtin.atlas", "builtin_0.page", "builtin_1.page"));
    EXPECT_THAT(Open("builtin").ReadText("builtin.atlas"), HasSubstr("\"theme/panel\":"));

    // The checksum and the size are those of the bundle file itself as it lies in the output
    // folder.
    auto entry = [&](const std::string& name) {
        std::string bytes = Output(name + ".bundle");
        return fmt::format(R"({{"ABName":"{}","CRC":{},"UncompressedSize":{}}})", name, Crc32(bytes), bytes.size());
    };
    // The entries are sorted by name, and builtin is not among them.
    EXPECT_EQ(Output("BundleInfo.json"),
              "[" + entry("01_contents_icons") + ",\n" + entry("01_contents_ui_mail_res_bundle") + "]\n");
    // The popup shows a picture from the icons, so its bundle needs theirs.
    EXPECT_EQ(Output("DependenceInfo.bin"), "{\"01_contents_ui_mail_res_bundle\":[\"01_contents_icons\"]}\n");
}

TEST_F(ContentBuilderTest, PacksOnlyWhatChanged) {
    Write("A/pictures.txt", "star = ⭐ glow 8 #fc0");
    Write("B/table.csv", "id\n1\n");
    EXPECT_EQ(Build(), 2);
    std::string before = Output("a.bundle");
    EXPECT_EQ(Build(), 0);

    Write("B/table.csv", "id\n2\n");
    // The changed table is in B, so a build of A alone packs nothing and must not take the change
    // for done: the full build after it still finds it.
    EXPECT_EQ(Build("A"), 0);
    EXPECT_EQ(Build(), 1);
    EXPECT_EQ(Open("b").ReadText("table.csv"), "id\n2\n");

    // A bundle that is gone is packed again although its sources are the same.
    fs::remove(mRoot / "out/a.bundle");
    EXPECT_EQ(Build(), 1);
    EXPECT_EQ(Output("a.bundle"), before) << "equal content gives equal bytes";

    // Without its sources a bundle disappears from the output folder and from the index.
    fs::remove_all(mRoot / "content/B");
    Build();
    EXPECT_FALSE(fs::exists(mRoot / "out/b.bundle"));
    EXPECT_THAT(Output("BundleInfo.json"), testing::Not(HasSubstr("\"b\"")));
}

TEST_F(ContentBuilderTest, NamesTheLineOfEveryFaultAndWritesNothing) {
    Write("A/pictures.txt",
          "# remark\n"
          "fine = 🪙\n"
          "none = coin\n"
          "more = 🪙\n"
          "    + ⭐ at here\n"
          "slim 20x20 slice 10 = box\n"
          "hue = box fill #12\n"
          "glued = 🪙 ⭐\n"
          "half = 🪙 +\n");
    Write("B/pictures.txt", "one = 🪙\none = ⭐\n");
    Write("C/broken.png", "no picture");
    // The folders D_E and D/E would both become the bundle d_e, as slashes turn into underscores.
    // The hyphen in E-F is refused for itself.
    Write("D_E/a.csv", "");
    Write("D/E/a.csv", "");
    Write("E-F/a.csv", "");
    EXPECT_EQ(Build(), 0);
    // Sorted, so that the order in which the folders are gone through doesn't matter here.
    std::ranges::sort(mErrors);
    EXPECT_THAT(
        mErrors,
        ElementsAre(HasSubstr("A/pictures.txt:3: \"coin\" is neither"), HasSubstr("A/pictures.txt:4: at should be"),
                    HasSubstr("A/pictures.txt:6: slice leaves no middle"),
                    HasSubstr("A/pictures.txt:7: \"#12\" is no colour"),
                    HasSubstr("A/pictures.txt:8: \"⭐\" can't be done"),
                    HasSubstr("A/pictures.txt:9: a sign or a form is missing"),
                    HasSubstr("B/pictures.txt:2: \"one\" is defined twice"), HasSubstr("C/broken.png: "),
                    HasSubstr("D_E/a.csv: its folder"), HasSubstr("E-F/a.csv: the names")));
    // The sound line "fine" doesn't save the bundle: one fault in a folder keeps all of it from
    // being packed.
    EXPECT_FALSE(fs::exists(mRoot / "out/a.bundle"));
}

namespace {
// A screen for the templates below. Only title must be there: the list may stay empty and hint is
// optional, so neither is missed in B/Bare.xml.
class TestScreen : public Component {
    COMPONENT(TestScreen, title, list, hint)
    ACTIONS(TestScreen, OnClickAll)
public:
    Ref<Text> title;
    std::vector<Ref<Object>> list;
    std::optional<Ref<Object>> hint;
    void OnClickAll() {}
};
}  // namespace

TEST_F(ContentBuilderTest, RefusesTemplatesThatTheClientCouldNotUse) {
    Write("A/pictures.txt", "coin = 🪙\n");
    Write("A/Screen.xml",
          "<TestScreen>\n"
          "  <Text id=\"title\" linkClick=\"OnClickAll\"/>\n"
          "  <Image sprite=\"A/coin\"/><Image sprite=\"A/coyn\"/>\n"
          "  <Object template=\"B/Part\"/>\n"
          "  <Text linkClick=\"OnClickAl\"/>\n"
          "  <Txt/>\n"
          "</TestScreen>");
    // This file has no class with that action, but Screen.xml places it inside a TestScreen, and
    // so it draws no message.
    Write("B/Part.xml", "<Text linkClick=\"OnClickAll\"/>");
    Write("B/Bare.xml", "<Object>\n<TestScreen/></Object>");
    Write("B/Moves.anim", "state IDLE length -1\n");
    Build();
    EXPECT_THAT(
        mErrors,
        ElementsAre("A/Screen.xml:3: there is no asset \"A/coyn\"", "A/Screen.xml:6: there is no class Txt",
                    "A/Screen.xml:5: no class around has the action OnClickAl",
                    "B/Bare.xml:2: TestScreen needs an element with id=\"title\"", HasSubstr("B/Moves.anim:1: ")));
}

TEST_F(ContentBuilderTest, MissesTheScreensThatOpenOnlyWithATap) {
    Write("01_Contents/UI/Mail/RES/Bundle/MailPopup.xml", "<Object/>");
    Write("A/Lobby.xml",
          "<Object>\n"
          "<LobbyButton screen=\"Mail/RES/Bundle/MailPopup\"/><LobbyButton screen=\"Mail/RES/Bundle/MailPopop\"/>\n"
          "<PageTab page=\"01_Contents/UI/Mail/RES/Bundle/MailPopup\"><Image id=\"obj_lock\"/></PageTab>\n"
          "<PageTab page=\"Mail/RES/Bundle/MailPopup\"><Image id=\"obj_lock\"/></PageTab></Object>");
    Build();
    EXPECT_THAT(mErrors, ElementsAre("A/Lobby.xml:2: there is no template \"01_Contents/UI/Mail/RES/Bundle/MailPopop\"",
                                     "A/Lobby.xml:4: there is no template \"Mail/RES/Bundle/MailPopup\""));
}

TEST_F(ContentBuilderTest, MissesTheTemplatesThatOnlyTheCodeAsksFor) {
    // The code lies beside the content folder, which is why the messages begin with "../".
    fs::create_directories(mRoot / "game/ui");
    TempFolder::Write(mRoot / "game/ui/Mail.cpp",
                      "Open(\"01_Contents/UI/Mail/RES/Bundle/MailPopup\");\n"
                      "Open(\"01_Contents/UI/Mail/RES/Bundle/MailDetailPopup\");\n"
                      "Load(\"01_Contents/UI/Mail/RES/Bundle/Mail_\" + kind);\n"
                      "    COMPONENT(SettingPopup, list)\n");
    Write("01_Contents/UI/Mail/RES/Bundle/MailPopup.xml", "<Object/>");
    Build();
    EXPECT_THAT(
        mErrors,
        ElementsAre("../game/ui/Mail.cpp:2: there is no template \"01_Contents/UI/Mail/RES/Bundle/MailDetailPopup\"",
                    "../game/ui/Mail.cpp:4: no template has the screen SettingPopup"));
}

TEST_F(ContentBuilderTest, RefusesTextsWithoutATranslation) {
    Write("builtin/TableKey.txt", "0123456789abcdef");
    Write("03_Datas/Datas/RES/Bundle/tc_localization.csv",
          "KEY,KOREAN,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n확인,확인,OK,确认,確認\n");
    Write("theme/theme.xml", R"(<theme><style name="tab"><Text text="{title}"/></style></theme>)");
    Write("A/Screen.xml",
          "<Object>\n<Text text=\"확인\"/><Text text=\"1 / 2\"/><Text text=\"용사\" asWritten=\"true\"/>\n"
          "<Text text=\"취소\"/>\n<Object style=\"tab\" title=\"상점\"/>\n<Countdown daysForm=\"{0}일\"/></Object>");
    Build();
    EXPECT_THAT(mErrors, ElementsAre("A/Screen.xml:3: tc_localization has no line for \"취소\"",
                                     "A/Screen.xml:4: tc_localization has no line for \"상점\"",
                                     "A/Screen.xml:5: tc_localization has no line for \"{0}일\""));
}

TEST_F(ContentBuilderTest, RefusesTextsOfTheCodeWithoutATranslation) {
    Write("builtin/TableKey.txt", "0123456789abcdef");
    Write("03_Datas/Datas/RES/Bundle/tc_localization.csv",
          "KEY,KOREAN,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n우편함이 비어 있습니다.,,Empty,空,空\n");
    auto writeCode = [&](const std::string& path, std::string_view text) {
        fs::create_directories((mRoot / path).parent_path());
        TempFolder::Write(mRoot / path, text);
    };
    writeCode("game/ui/Mail.cpp",
              "Show(\"우편함이 \"  // \"비어 있음\"\n"
              "     \"비어 있습니다.\");\n"
              "Log::Error(\"우편 {0}\",\n"
              "           \"없음\");\n"
              "Count(eQuestActionType::출석하기, \"mail\");\n"
              "Show(\"우편함이 \"\n"
              "     \"\\\"가득\\\" 찼습니다.\", \"삭제\");\n");
    writeCode("server/calls/MailCalls.cpp", "Send(\"선물\");\n");
    // Of the server's two files only the one in server/calls is reported; this one passes although
    // its text has no line either.
    writeCode("server/social/Neighbours.cpp", "{\"도토리\", 12}\n");
    Build();
    EXPECT_THAT(mErrors,
                ElementsAre("../game/ui/Mail.cpp:6: tc_localization has no line for \"우편함이 \"가득\" 찼습니다.\"",
                            "../game/ui/Mail.cpp:7: tc_localization has no line for \"삭제\"",
                            "../server/calls/MailCalls.cpp:1: tc_localization has no line for \"선물\""));
}

TEST_F(ContentBuilderTest, PacksTablesAsTheGameLoadsThem) {
    const std::string folder = "03_Datas/Datas/RES/Bundle/", bundle = "03_datas_datas_res_bundle";
    const std::string numbers = "KEY,INDEX,VALUE\nspeed,0,2\n", texts = "KEY,INDEX,VALUE\nclan_point,0,x\n";
    // The text is longer than a key and ends with a line break; the key that opens the table below
    // is its first 16 characters.
    Write("builtin/TableKey.txt", "0123456789abcdefghij\n");
    Write(folder + "tc_const.csv", numbers);
    Write(folder + "tc_const_string.csv", texts);
    Build();
    ASSERT_THAT(mErrors, ElementsAre());
    CryptoMgr::SetPrivateKey("0123456789abcdef");
    EXPECT_EQ(CryptoMgr::Decrypt(Open(bundle).ReadText("tc_const.csv")), numbers);
    // Three tables go into builtin under their full paths, two of them without being written by
    // this test. tc_const_string can be read there without a key.
    EXPECT_THAT(Open("builtin").Names(), ElementsAre("03_Datas/Datas/RES/Bundle/tc_const_string.csv",
                                                     "03_Datas/Datas/RES/Bundle/tc_localization.csv",
                                                     "03_Datas/Datas/RES/Bundle/tc_sound.csv", "TableKey.txt"));
    EXPECT_EQ(Open("builtin").ReadText(folder + "tc_const_string.csv"), texts);

    // The table itself stays the same, so only the new key can make the builder pack it again.
    Write("builtin/TableKey.txt", "another key text");
    Build();
    CryptoMgr::SetPrivateKey("another key text");
    EXPECT_EQ(CryptoMgr::Decrypt(Open(bundle).ReadText("tc_const.csv")), numbers) << "a new key packs the tables again";

    Write(folder + "tc_const.csv", "KEY,INDEX,VALUE\nspeed,0,fast\n");
    Write(folder + "tc_const_string.csv", texts + texts.substr(16));
    // No table of the game has this name.
    Write(folder + "tc_nothing.csv", "A\n1\n");
    Build();
    EXPECT_THAT(mErrors,
                ElementsAre(HasSubstr("tc_nothing.csv: "), HasSubstr("tc_const.csv:2: column VALUE can't be \"fast\""),
                            HasSubstr("tc_const_string.csv:3: an earlier line")));
}

TEST_F(ContentBuilderTest, ShortensSeriesAndRepeatedWords) {
    Write("theme/palette.txt", "let red = #ff0000");
    // "dot" is a word with two parameters. The range makes dot_08, dot_09 and dot_10, keeping the
    // leading zero, and each takes its own colour from the braces. "every" gives 4x4 to the lines
    // that name no size, as the last two.
    Write("A/pictures.txt",
          "let dot SIZE COLOR = box SIZE fill COLOR\n"
          "every 4x4\n"
          "dot_{08..10} = dot 4x4 {red|red*50|#0000ff}\n"
          "ring = box + box 2x2 cut\n"
          "finer slice 1 = box\n");
    Pixels green(8, 8);
    // Full green and full opacity for every pixel; the four bytes are red, green, blue and alpha.
    for (size_t i = 0; i < green.rgba.size(); i += 4) green.rgba[i + 1] = green.rgba[i + 3] = 255;
    auto png = EncodePng(green);
    Write("A/finer.png", {reinterpret_cast<char*>(png.data()), png.size()});
    Build();
    ASSERT_THAT(mErrors, ElementsAre());

    Archive bundle = Open("a");
    std::string index = bundle.ReadText("A.atlas");
    Pixels page = DecodePage(bundle.ReadText("A_0.page"));
    // Finds a picture's place in the index and reads one pixel of it from the page. A missing name
    // fails the test and returns an empty text, so that nothing is read from a wrong place.
    auto colorOf = [&](const std::string& name) {
        int x = -1, y = -1;
        size_t at = index.find("\"" + name + "\"");
        EXPECT_NE(at, std::string::npos) << name;
        if (at == std::string::npos) return std::string();
        // Skips the name and its two quotes to reach the numbers.
        sscanf(index.c_str() + at + name.size() + 2, ":{\"page\":0,\"x\":%d,\"y\":%d", &x, &y);
        // The point 2,2 lies in the middle of a 4x4 picture, and for "ring" within the 2x2 hole.
        const uint8_t* c = page.At(x + 2, y + 2);
        return fmt::format("{},{},{},{}", c[0], c[1], c[2], c[3]);
    };
    EXPECT_EQ(colorOf("dot_08"), "255,0,0,255");
    // Half of 255 is 127.5, which is rounded up.
    EXPECT_EQ(colorOf("dot_09"), "128,0,0,255");
    EXPECT_EQ(colorOf("dot_10"), "0,0,255,255");
    EXPECT_EQ(colorOf("ring"), "0,0,0,0");
    EXPECT_EQ(colorOf("finer"), "0,255,0,255") << "a PNG takes the place of the line";
    // The PNG has 8 pixels where the line says 4, so the slice of 1 becomes 2 and the pixels per
    // unit double from 100 to 200.
    EXPECT_THAT(index, HasSubstr("\"left\":2,\"bottom\":2,\"right\":2,\"top\":2,\"pixelsPerUnit\":200"));
}

TEST_F(ContentBuilderTest, RefusesTranslationsWithOtherPlaceholders) {
    Write("builtin/TableKey.txt", "0123456789abcdef");
    Write("03_Datas/Datas/RES/Bundle/tc_localization.csv",
          "KEY,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n"
          "{0}의 {1:00},{1:00} of {0},{0}的{1:00},{0}{0}的{1:00}\n"
          "{0:00}개,{0},个,{0:00個\n");
    Build();
    EXPECT_THAT(mErrors, ElementsAre(HasSubstr("csv:3: ENGLISH: its placeholders"),
                                     HasSubstr("csv:3: CHINESESIMPLIFIED: its placeholders"),
                                     HasSubstr("csv:3: CHINESETRADITIONAL: a placeholder is broken")));
}
