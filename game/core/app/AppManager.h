// The root of the application. It stands in the first scene and outlives every other one: it prepares the program,
// starts the platform's services behind the splash, loads the patch scene and from then on registers and starts the
// manager of each scene that arrives. Screens and messages are opened through it from anywhere, in every scene.
//
// Its parts lie in files of their own: AppScreens.cpp opens screens and messages, AppAttribution.cpp tells the marketing
// service what players reach.
#pragma once

#include <map>

#include "engine/observe/Callback.h"
#include "game/core/app/MonoSingleton.h"
#include "game/core/ui/GlobalMsg.h"
#include "game/core/ui/ScreenLine.h"
#include "game/core/ui/UIRootLayer.h"

class GlobalMsgPopup;
class IAdsManager;
class SceneManagerBase;
class UIBase;
class UIManager;
enum class eAdRewardType : int32_t;
enum class eContentType : int32_t;
enum class eSummonType : int32_t;
struct AdInfo;
struct BuildSettingInfo;
struct ContentInfo;
struct ServerConfigInfo;

class AppManager : public MonoSingleton<AppManager> {
    COMPONENT(AppManager, mGlobalMsgPopup, mTargetWidth, mTargetHeight, mDontDestroyObjs, IsDev)

public:
    // ---- Start ----

    // Runs everything between the splash and the patch scene: consent, the sign-in services and the scene change.
    Task<> StartProcess();
    // Brings the player's consent to advertisements up to date.
    Task<> CheckCMP();

    // A build for developers: guests may sign in, and the settings offer tests.
    bool IsDev = false;
    // The settings recorded at build time. Never null.
    Shared<::BuildSettingInfo> BuildSettingInfo;
    // What the master server allows this client; null until the patch scene asked.
    Shared<::ServerConfigInfo> ServerConfigInfo;
    // The address below which the bundles of this build lie.
    const std::string& CdnRootUrl() const { return mCdnRootUrl; }
    // The device's language when the game first ran here, by its English name.
    const std::string& FirstRunLanguage() const { return mFirstRunLanguage; }

    // ---- Scenes ----

    // The manager of this class while its scene is loaded, or null.
    template <class T>
    T* GetSceneMgr() const {
        return static_cast<T*>(GetSceneMgr(T::Describe()));
    }
    // Unregisters a scene manager that is being destroyed.
    void RemoveSceneMgr(const SceneManagerBase& manager);
    void DeleteAllSceneManager();
    // The manager of the interface; null in the first scenes, which have none.
    UIManager* mUIManager() const;

    // Pause game time, and resume it at its previous time scale.
    void GamePause();
    void GameResume();

    // ---- Screens, by the asset paths of their templates ----

    // Opens a screen and returns it; null if it can't be loaded or there is no UI scene yet.
    template <class T = UIBase>
    T* OpenUI(const std::string& path, bool isBuiltin = false, UIRootLayer rootType = UIRootLayer::Middle,
              bool openTop = true, bool closeOther = false) {
        return dynamic_cast<T*>(OpenScreen(path, isBuiltin, rootType, openTop, closeOther));
    }
    void OpenUIBot(const std::string& path);
    void OpenUITop(const std::string& path);
    // Opens a screen that no tap asks for, such as the notices of a new day: once the basic stage runs and no other screen
    // is open. `open` should open the screen of this path. A new call takes the place of one that still waits.
    void OpenLater(const std::string& path, ScreenLine::Open open) {
        line.Add(path, std::move(open), ScreenLine::Kind::Later);
    }
    void OpenLater(const std::string& path, UIRootLayer layer = UIRootLayer::Middle);
    // The same, but before all that wait already: for the screen from which the player has entered a fight.
    void OpenNext(const std::string& path, ScreenLine::Open open) {
        line.Add(path, std::move(open), ScreenLine::Kind::Next);
    }
    // Opens what a tap has brought, such as rewards: over other screens, but after a fight, and once the player has read
    // the results before it.
    void OpenResult(const std::string& path, ScreenLine::Open open) {
        line.Add(path, std::move(open), ScreenLine::Kind::Result);
    }
    ScreenLine line;
    // Ends when the player goes elsewhere: when he uses the back key, and when another screen or mode opens. It owns what a
    // late reply opens or closes only if he still waits for it:
    //
    //     sent.Then({AppManager::I().here, [sent] { ShowClanInfo(*sent); }});
    Scope here;
    // Opens a screen in place of all others, or closes it when it is open.
    void OpenUICloseOtherUI(const std::string& path, UIRootLayer layer = UIRootLayer::Middle);
    // The screen that was opened by this path and is still kept, shown or hidden; or null.
    template <class T = UIBase>
    T* GetOpenUI(const std::string& path) const {
        return dynamic_cast<T*>(FindScreen(path));
    }
    void CloseUI(const std::string& path);
    void CloseAllUI();
    // Closes all screens, even those that the back key may not close, because the player goes elsewhere.
    void LeaveAllUI();
    // Closes all screens because a fight begins. What the player hasn't read opens again afterwards.
    void InterruptAllUI();
    // Closes the uppermost screen. If the back key may not close it, or `mayClose` is false, calls its RefuseBack instead.
    void CloseUILast(bool mayClose = true);
    // Called by every screen when it is shown and hidden, to maintain the stack of open screens.
    void PushOpenStack(UIBase& ui);
    void PopOpenStack(UIBase& ui);
    int GetActiveUICount() const;
    // Destroys all screens before another main scene comes.
    void ResetUICanvas();

    // ---- The one message box, which works in every scene ----

    // Each of these returns a handle that closes, changes or replaces only this message.
    MsgHandle OpenGlobalMsg(GlobalMsg msg);
    // A message with one button. Without an action the button closes the message.
    MsgHandle OpenGlobalUI_BtnMsg1(const std::string& desc, const std::string& btnLabel, Callback<> btnAction = {},
                                   bool isTop = true, bool isPossibleBackBtnEvent = true);
    MsgHandle OpenGlobalUI_BtnMsg2(const std::string& desc, const std::string& btnLabel1, Callback<> btnAction1,
                                   const std::string& btnLabel2, Callback<> btnAction2, bool isTop = true,
                                   bool isPossibleBackBtnEvent = true);
    // A message that "확인" closes.
    MsgHandle OpenMsgBox(const std::string& desc);
    // A message without buttons, shown while the player waits for something.
    MsgHandle OpenGlobalUI_Pending(const std::string& desc, bool isTop = true, bool isPossibleBackBtnEvent = true);
    // Shows an error that only its button can close; the button then calls `way`. If several callers report the same
    // error, it is shown once and all their callbacks are called.
    MsgHandle OfferWayOn(const std::string& desc, const std::string& btnLabel, Callback<> way);
    // Waits for an answer by a button: true for the first one. False at once while the same question is open.
    Task<bool> Confirm(std::string desc, std::string yes = "확인", std::string no = "취소");

    // Takes the buttons away from the message that is shown.
    void OpenGlobalUI_BtnMsg0(const std::string& desc, bool isPossibleBackBtnEvent = true);
    // Inside a button's action, these two apply to that button's message; elsewhere to the last one opened. Code that
    // runs later, after a reply or a timer, should use the handle.
    void GlobalUIBtnMsg_RefleshDesc(const std::string& desc);
    void CloseGlobalMsg();
    // Closes the box and forgets the messages that wait.
    void ClearGlobalMsgs();
    // The message box, or null if the first scene has none.
    GlobalMsgPopup* MsgPopup() const;

    // ---- Notes that go by themselves ----

    // Shows a text for this many seconds.
    void OpenGlobalFlowUI(const std::string& desc, float delay);
    void OpenMsgFlow(const std::string& desc);
    void OpenRollingMsgUI(const std::string& desc);
    // Shows the heroes' power and how much it changed.
    void OpenPowerInfoFlowUI(const std::string& power, const std::string& diff, bool up);
    void CompleteMainQuest();
    // Closes the stage-failed display when the battle moves on.
    void OnCloseStageUI();
    void OnClickLink(const std::string& url);

    // ---- What players reach, for the marketing service ----

    using EventParameter = std::pair<std::string, std::string>;
    void SendAppsFlyerEvent(const std::string& event_name, std::initializer_list<EventParameter> parameters);
    // Like SendAppsFlyerEvent, but skipped for players who paid to remove ads.
    void SendAppsFlyerAdsEvent(const std::string& event_name, std::initializer_list<EventParameter> parameters);
    void SendAppsFlyerLoginEvent();
    void SendAppsFlyerMarketEvent();
    // The player reached a new level of a content mode. Call it before the record is merged into the user's.
    void SendAppsFlyerContentEvent(const ContentInfo& info);
    // Reports that a sweep or a summon was paid for by watching an ad.
    void SendAppsFlyerSweepContentEvent(eContentType type, const AdInfo& adInfo);
    void SendAppsFlyerSummonAdsEvent(eSummonType type);
    void SetCustomerUserId(const std::string& nick);

    // ---- Advertisements and the review ----

    Task<> InitAds();
    // Shows an advertisement for a reward; `tid` says which one of its kind.
    void RewardAd(eAdRewardType type, int tid);
    void OpenAdInspector();
    // Lets the player rate the game.
    Task<> OpenAppReview();

    // The aspect ratio in lowest terms, such as "16 : 9".
    static std::string GetResolutionRatio(int width, int height);

private:
    void Init() override;
    void OnStart() override;
    void OnUpdate() override { line.Advance(); }
    void OnLateUpdate() override;

    void PrepareProcess();
    void ReadFirstRunLanguage();
    void SetCdnUrl();
    void CreateAdsManager();
    void LoadBuiltinTables();
    Task<> StartSignIn();
    void SceneLoadFinish(Scene& scene, LoadMode mode);

    SceneManagerBase* GetSceneMgr(const ComponentClass& type) const;

    UIBase* OpenScreen(const std::string& path, bool isBuiltin, UIRootLayer rootType, bool openTop, bool closeOther);
    UIBase* FindScreen(const std::string& path) const;

    // The object of the message box; it stands beside the root and lives as long.
    Ref<Object> mGlobalMsgPopup;
    // The aspect ratio of the picture; the rest of the screen stays dark.
    float mTargetWidth = 16, mTargetHeight = 9;
    // Objects that survive scene loads together with this one.
    std::vector<Ref<Object>> mDontDestroyObjs;

    std::string mCdnRootUrl;
    std::string mFirstRunLanguage = "Korean";
    std::map<const ClassInfo*, Ref<SceneManagerBase>> mSceneMgrs;
    Ref<IAdsManager> mIAdsManager;
    // The time scale before GamePause; no value while the game runs.
    std::optional<float> mOldTimeScale;
};
