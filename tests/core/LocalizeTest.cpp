/*
 * Checks how a Korean source text, which is also its key, becomes the text of the chosen language.
 * Each test puts rows into the static TableMgr, and Start stores a language code and lets
 * LocalizeHelper read it again. GetText, Format, QuestExtension and Text labels then look up the
 * same rows. Table and translation hook are static, so the fixture resets both after each test.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "engine/ui/Text.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/userdata/queries/QuestExtension.h"
#include "tests/support/TempFolder.h"

namespace {

struct LocalizeTest : testing::Test {
    TempFolder folder;
    Engine engine{{.data = folder.Path(), .window = false}};

    LocalizeTest() {
        // The texts of a row stand in the order Korean, English, simplified and traditional
        // Chinese.
        TableMgr::Put<tc_localization>({{"확인", {"확인", "OK", "确认", "確認"}}, {"개", {"개", "", "个", "個"}}});
    }
    ~LocalizeTest() override {
        TableMgr::Clear();
        Text::translate = nullptr;
    }
    eLocale Start(const char* stored) {
        // The code has to be stored first, since RefreshLocale takes the language from the
        // settings.
        engine.settings->SetString("LocalLanguageCode", stored);
        LocalizeHelper::RefreshLocale();
        return LocalizeHelper::Locale();
    }
};

}  // namespace

TEST_F(LocalizeTest, SpeaksTheLanguageThatThePlayerChoseOrElseEnglish) {
    EXPECT_EQ(Start("ChineseTraditional"), eLocale::ChineseTraditional);
    EXPECT_EQ(Start("Korean"), eLocale::Korean);
    // "none" is the name of an eLocale value, yet it is refused like an unknown word, and English
    // is written back over it.
    for (const char* other : {"French", "none", "max", "?"}) {
        EXPECT_EQ(Start(other), eLocale::English) << other;
        EXPECT_EQ(engine.settings->GetString("LocalLanguageCode"), "English") << other;
    }
}

TEST_F(LocalizeTest, GivesTheTextInThisLanguageOrTheKoreanOne) {
    Start("English");
    EXPECT_EQ(LocalizeHelper::GetText("확인"), "OK");
    EXPECT_EQ(LocalizeHelper::GetText("개"), "") << "some words have no counterpart";
    // A key without a row comes back unchanged.
    EXPECT_EQ(LocalizeHelper::GetText("없는 글"), "없는 글");
    LocalizeHelper::SetLocale(eLocale::ChineseSimplified);
    EXPECT_EQ(LocalizeHelper::GetText("확인"), "确认");
    EXPECT_EQ(engine.settings->GetString("LocalLanguageCode"), "ChineseSimplified");
}

TEST_F(LocalizeTest, FillsTheTranslationOrTheKoreanTextWhereThatIsBroken) {
    // Two arguments are given below, so {2} in the simplified text has no value, and the
    // traditional one has a brace that never closes.
    TableMgr::Put<tc_localization>({{"{0}의 {1:00}", {"{0}의 {1:00}", "{1:00} of {0}", "{0}的{2}", "{0的{1}"}}});
    Start("English");
    // An inserted argument isn't searched for placeholders again, and {1:00} pads 5 to 05.
    EXPECT_EQ(LocalizeHelper::Format("{0}의 {1:00}", "{1}", 5), "05 of {1}") << "a name is no pattern";
    for (eLocale broken : {eLocale::ChineseSimplified, eLocale::ChineseTraditional}) {
        LocalizeHelper::SetLocale(broken);
        EXPECT_EQ(LocalizeHelper::Format("{0}의 {1:00}", "Anna", 5), "Anna의 05");
    }
    // Here the Korean text can't be filled either, as {1} has no argument, so it is shown as it
    // stands.
    EXPECT_EQ(LocalizeHelper::Format("{0} {1}", 1), "{0} {1}");
}

TEST_F(LocalizeTest, AQuestWithAGoalOfOneTakesItsOwnWordingIfThereIsOne) {
    // For a goal of 1 the number is put into the Korean text first and the result is tried as a
    // key: "뽑기 1회" has a row, "레벨 1" has none and falls back to the pattern.
    TableMgr::Put<tc_localization>({{"뽑기 {1}회", {"뽑기 {1}회", "Summon {1} times"}},
                                    {"뽑기 1회", {"뽑기 1회", "Summon once"}},
                                    {"레벨 {1}", {"레벨 {1}", "Reach level {1}"}}});
    Start("English");
    EXPECT_EQ(QuestExtension::GetQuestDesc({.GOAL = 1, .DESC = "뽑기 {1}회"}), "Summon once");
    EXPECT_EQ(QuestExtension::GetQuestDesc({.GOAL = 10, .DESC = "뽑기 {1}회"}), "Summon 10 times");
    EXPECT_EQ(QuestExtension::GetQuestDesc({.GOAL = 1, .DESC = "레벨 {1}"}), "Reach level 1");
}

TEST_F(LocalizeTest, LabelsFollowTheTablesThatWereDownloaded) {
    Start("English");
    auto& label = Object::New("Label").Add<Text>();
    label.text = "확인";
    float before = label.ContentWidth();
    LogCapture otherTablesAreMissing;
    TableMgr::Initialize([](const std::string& path) -> std::optional<std::string> {
        if (!path.ends_with("tc_localization")) return std::nullopt;
        return "KEY,KOREAN,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n확인,확인,Very well then,确认,確認\n";
    });
    // The label's own text was not touched in between, so a width that it had remembered from "OK"
    // would fail here.
    EXPECT_GT(label.ContentWidth(), 3 * before);
}
