// What the tests of rewards and of the lobby's popups ask of a screen.
#pragma once

#include "game/core/app/AppManager.h"
#include "game/core/ui/UIManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/ScreenFixture.h"

template <class Record>
Shared<Record> New(Record record) {
    return std::make_shared<Record>(std::move(record));
}

// All that can be read below an object, before it is translated.
inline std::vector<std::string> TextsOf(const Object& screen) {
    std::vector<std::string> texts;
    for (Text* text : screen.GetAllBelow<Text>()) {
        if (!text->text.empty()) texts.push_back(text->text);
    }
    return texts;
}

class RewardScreens : public ScreenFixture {
protected:
    struct Display {
        int width, height;
        eLocale locale;
        std::string name;
    };
    static inline const Display displays[] = {{1280, 720, eLocale::Korean, "ko"},
                                              {1024, 768, eLocale::English, "en"},
                                              {1680, 720, eLocale::ChineseSimplified, "zh"}};

    // The screen that the back key would close.
    static UIBase* Top() { return AppManager::I().mUIManager()->GetLastOpenedUI(); }
    static std::string TopName() { return Top() ? std::string(Top()->Class().name) : ""; }
    static std::vector<std::string> Texts() { return TextsOf(Top()->Host()); }
    // Lets the uppermost screen come, sees that its texts fit, and takes its picture.
    void Behold(const std::string& picture) {
        Wait(0.4);
        ASSERT_TRUE(Top()) << picture;
        EXPECT_THAT(Misfits(Top()->Host()), testing::IsEmpty()) << picture;
        Photograph(picture);
    }
};
