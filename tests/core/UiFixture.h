// A started game with its interface, built from the templates that players get.
#pragma once

#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/core/ui/UIManager.h"
#include "tests/support/AppFixture.h"

class UiFixture : public AppFixture {
protected:
    UiFixture() {
        for (const char* name :
             {"GlobalUICanvas.xml", "GlobalMsgPopup.xml", "GlobalFlowPopup.xml", "GlobalFlowPopup.anim"})
            AddContent("builtin/Prefabs/", name, "Prefabs/");
        AddContent("theme/", "theme.xml", "theme/");
        AddContent("00_BuildScenes/RES/Bundle/UIScene/", "UIScene.scene", "");
        builtin["First.scene"] =
            R"(<Scene><AppManager mGlobalMsgPopup="GlobalMsgPopup"><Object template="Prefabs/GlobalUICanvas"/></AppManager></Scene>)";
    }
    ~UiFixture() override { Text::translate = nullptr; }

    void AddContent(const std::string& folder, const std::string& file, const std::string& to) {
        builtin[to + file] = TempFolder::Read("content/" + folder + file);
    }
    void Start() {
        AppFixture::Start();
        World::I().LoadScene("UIScene", LoadMode::Additive);
        Steps(2);
    }

    AppManager& App() { return AppManager::I(); }
    // Opens a built-in screen.
    template <class T = UIBase>
    T* Open(const std::string& path, UIRootLayer layer = UIRootLayer::Middle) {
        return App().OpenUI<T>(path, true, layer);
    }
    void Back() {
        // A player sees first what has opened.
        Wait(0.4);
        Hand::Back();
        Steps(1);
    }
    void Wait(double seconds) { Steps(int(seconds * 60)); }
    // Plays what a hand does; false when it can't.
    bool Play(Task<bool> step) {
        std::optional<bool> done;
        mPlayer.Run(Store(std::move(step), &done));
        for (int i = 0; i < 600 && !done; ++i) Steps(1);
        return done.value_or(false);
    }
    // Touches what the next frame shows.
    bool Tap(const std::string& name) {
        Steps(1);
        return Play(Hand::Tap(name));
    }

private:
    static Task<> Store(Task<bool> task, std::optional<bool>* result) { *result = co_await task; }
    Scope mPlayer;
};
