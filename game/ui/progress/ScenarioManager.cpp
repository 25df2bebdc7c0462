#include "game/ui/progress/ScenarioManager.h"

#include "engine/animate/Animator.h"
#include "engine/ui/Text.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/HeroCalls.h"
#include "game/net/NetLinks.h"
#include "game/tables/TextTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/UserInfoExtension.h"

static constexpr int arenaIntroduction = 10'000'000;

// ---- Typing ----

// Writes its text letter by letter, in the player's language, whenever it is shown. "<#nick>" stands for his name.
class TypingEffectOnEnable : public Component {
    COMPONENT(TypingEffectOnEnable, txt_, start_delay, typing_time)

private:
    void OnShow() override;
    void OnHide() override { txt_->text = mSource; }
    Task<> Type(std::string text);

    Ref<Text> txt_;
    // In seconds; the second for each letter.
    float start_delay = 0, typing_time = 0.01f;
    std::string mSource;
};

static void Replace(std::string& text, std::string_view what, std::string_view with) {
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
}

// Where the letter or the tag ends that begins here.
static size_t EndOfLetter(const std::string& text, size_t at) {
    if (size_t close = text[at] == '<' ? text.find('>', at) : text.npos; close != text.npos) return close + 1;
    do ++at;
    while (at < text.size() && (text[at] & 0xC0) == 0x80);
    return at;
}

void TypingEffectOnEnable::OnShow() {
    mSource = std::exchange(txt_->text, "");
    txt_->localize = false;
    std::string text = LocalizeHelper::GetText(mSource);
    while (text.find("<br><br>") != text.npos) Replace(text, "<br><br>", "<br>");
    if (auto user = UserDataManager::I().userInfo) Replace(text, "<#nick>", "<noparse>" + user->nick + "</noparse>");
    shown.Run(Type(text));
}

Task<> TypingEffectOnEnable::Type(std::string text) {
    co_await Delay(start_delay * 1000);
    for (size_t end = 0; end < text.size();) {
        end = EndOfLetter(text, end);
        txt_->text = text.substr(0, end);
        co_await Delay(typing_time * 1000);
    }
}

// ---- The screens ----

// The music is silent for as long as one of these is shown, however it goes.
class StoryScreen : public UIBase {
    COMPONENT(StoryScreen)

protected:
    void OnShow() override {
        UIBase::OnShow();
        SoundManager::I().SetBGMVolume(-40);
        SoundManager::I().SetPossibleSkillVoice(false);
    }
    void OnHide() override {
        UIBase::OnHide();
        if (!SoundManager::Exists()) return;
        SoundManager::I().RestoreVolumes();
        SoundManager::I().SetPossibleSkillVoice(true);
    }
};

// A dialogue, line by line: who speaks, and what. A line can't be passed over in its first second.
class ScenarioPopup : public StoryScreen {
    COMPONENT(ScenarioPopup, obj_script, obj_next, ani_player, txt_name, txt_script)
    ACTIONS(ScenarioPopup, OnClickNext, OnClickSkip)

public:
    static void Play(int step);

    void OnClickNext();
    void OnClickSkip() { shown.Run(AskToSkip()); }
    // The back key.
    void CloseUI() override {
        if (obj_next->IsActive()) OnClickSkip();
    }

private:
    void SetInfo(const tc_scenario_script& tc);
    Task<> Reveal();
    Task<> AskToSkip();
    void EndScenario();

    Ref<Object> obj_script, obj_next;
    Ref<Animator> ani_player;
    Ref<Text> txt_name, txt_script;

    std::vector<Shared<const tc_scenario_script>> lst;
    size_t index = 0;
    Scope mReveal;
};

void ScenarioPopup::Play(int step) {
    auto lines = TableMgr::GetList<tc_scenario_script>(step);
    if (lines.empty()) return;
    auto* popup = AppManager::I().OpenUI<ScenarioPopup>("01_Contents/UI/Synopsis/RES/Bundle/ScenarioPopup", false,
                                                        UIRootLayer::Screen);
    if (!popup) return;
    popup->lst.assign(lines.begin(), lines.end());
    popup->index = 0;
    popup->SetInfo(*lines.front());
}

void ScenarioPopup::SetInfo(const tc_scenario_script& tc) {
    obj_next->SetActive(false);
    obj_script->SetActive(false);
    txt_script->text = tc.SCRIPT;
    auto speaker = ePlayerType(tc.ANI);
    txt_name->text = speaker == ePlayerType::ruzaz ? "집사" : UserInfoExtension::GetPlayerName(speaker);
    ani_player->Play(fmt::format("PLAYER_FACE_{}", tc.ANI));
    if (tc.SOUND > 0) SoundManager::I().PlayVOICEOneShot(tc.SOUND);
    mReveal.End();
    mReveal.Run(Reveal());
}

Task<> ScenarioPopup::Reveal() {
    co_await Delay(200);
    obj_script->SetActive(true);
    co_await Delay(800);
    obj_next->SetActive(true);
}

void ScenarioPopup::OnClickNext() {
    if (!obj_next->IsActive()) return;
    if (++index < lst.size()) return SetInfo(*lst[index]);
    EndScenario();
}

Task<> ScenarioPopup::AskToSkip() {
    bool skips = co_await AppManager::I().Confirm(LocalizeHelper::GetText("시나리오를 건너뛰겠습니까?"),
                                                  LocalizeHelper::GetText("예"), LocalizeHelper::GetText("아니오"));
    if (skips) EndScenario();
}

void ScenarioPopup::EndScenario() {
    if (int step = lst.front()->MAIN_QUEST_STEP; step < arenaIntroduction) Network::SendEndScenario(step);
    SetActive(false);
}

// A page of the synopsis.
class SynopsisStepSub : public Component {
    COMPONENT(SynopsisStepSub, completeWaitDelaySecond)

public:
    // Until it can be turned.
    int completeWaitDelaySecond = 0;
};

// How it all began, in pages that the player turns.
class SynopsisStepManager : public StoryScreen {
    COMPONENT(SynopsisStepManager, Step, img_arrow)
    ACTIONS(SynopsisStepManager, OnClickNext)

public:
    void SetCompleteCallback(Callback<> callback) { _completeCallback = std::move(callback); }
    void OnClickNext();

private:
    void OnShow() override {
        StoryScreen::OnShow();
        shown.Run(OnStep(0));
    }
    Task<> OnStep(size_t idx);

    std::vector<Ref<SynopsisStepSub>> Step;
    Ref<Object> img_arrow;
    size_t targetIdx = 0;
    Callback<> _completeCallback;
};

Task<> SynopsisStepManager::OnStep(size_t idx) {
    targetIdx = idx;
    for (size_t i = 0; i < Step.size(); ++i) Step[i]->SetActive(i == idx);
    img_arrow->SetActive(false);
    SoundManager::I().PlayVOICEOneShot(int(SOUND::synopsis_1) + int(idx));
    co_await Delay(Step[idx]->completeWaitDelaySecond * 1000);
    img_arrow->SetActive(true);
}

void SynopsisStepManager::OnClickNext() {
    if (!img_arrow->IsActive()) return;
    if (targetIdx + 1 < Step.size()) return shown.Run(OnStep(targetIdx + 1));
    SetActive(false);
    std::exchange(_completeCallback, nullptr)();
    Network::SendSysnopsis();
}

// ---- When they are told ----

void ScenarioManager::OnCreate() {
    GameSceneManager::WorldBuilt.Add(this, &ScenarioManager::Begin);
    NetLinks::QuestClaimed.Add(this, PlayScenario);
}

void ScenarioManager::Begin() {
    auto user = UserDataManager::I().userInfo;
    if (!user) return;
    auto* synopsis = user->synopsis
                         ? nullptr
                         : AppManager::I().OpenUI<SynopsisStepManager>(
                               "01_Contents/UI/Synopsis/RES/Bundle/SynopsisPopup", false, UIRootLayer::Screen);
    if (!synopsis) return PlayScenario();
    synopsis->SetCompleteCallback({this, [] { PlayScenario(); }});
}

void ScenarioManager::PlayScenario() {
    auto& user = *UserDataManager::I().userInfo;
    if (int step = UserInfoExtension::GetMainQuestStep(user); user.scenario < step) ScenarioPopup::Play(step);
}

void ScenarioManager::PlayPvpScenario() {
    ScenarioPopup::Play(arenaIntroduction);
}
