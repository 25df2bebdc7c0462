// The game's one connection to the chat hub. It stands in the lobby as the line that previews the newest message, keeps
// what arrives in each channel, and sends the player's texts and announcements. The chat screen only shows its channels.
#pragma once

#include "engine/net/HubConnection.h"
#include "engine/ui/Text.h"
#include "game/ui/social/chat/AlarmChatManager.h"
#include "game/ui/social/chat/ChatChannel.h"
#include "game/ui/social/chat/ChatPace.h"

class SignalR : public Component {
    COMPONENT(SignalR, btn_chat, lastest_message)
    ACTIONS(SignalR, ShowChatManager)

public:
    // The lobby's; null in a scene without one.
    static SignalR* Find() { return mInstance.Get(); }
    // The code of a text that begins with "/coupon ", in any case.
    static std::optional<std::string> CouponIn(const std::string& text);

    // Sends a text or redeems its coupon. Without a connection the text waits for the next one. When it is refused, now or
    // later, the player is told why and `refused` is called.
    void Send(eChatType chatType, const std::string& message, Callback<> refused);
    void ShowChatManager();

    bool IsConnected() const { return hub && hub->IsConnected(); }
    const ChatChannel& Channel(eChatType type) const { return mChannels.at(type); }
    // The lines, the block list or the connection have changed. Raised at most once a frame, however busy the chat is.
    Event<void()> changed;

private:
    struct Outgoing {
        eChatType type;
        std::string text;
        Callback<> refused;
    };

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OnUpdate() override;

    void Initialize();
    void FollowPlayer();
    void ConnectChat();
    void CheckAndConnectClanChat();
    void LeaveClanChat(const std::string& method);

    void OnBroadcastMessage(const std::vector<JsonValue>& arguments);
    void OnBroadcastPastMessage(const std::vector<JsonValue>& arguments);
    ChatChannel* ChannelFor(const ChatInfo& line);
    void Clear(eChatType type);
    void SetLastChatMsg();

    Task<> SendQueued();
    Task<bool> Deliver(Outgoing outgoing);
    bool CheckSpamChat(const std::string& text);
    void SendAlarm(eAlarmType type, int value);

    static inline Ref<SignalR> mInstance;
    Ref<Object> btn_chat;
    Ref<Text> lastest_message;

    // The connection, and what it was last told.
    std::unique_ptr<HubConnection> hub;
    std::string mAddress;
    eLocale mLocale{};
    int64_t mJoinedClan = 0;

    // What has arrived.
    std::map<eChatType, ChatChannel> mChannels{{eChatType::global, {}}, {eChatType::clan, {}}, {eChatType::locale, {}}};
    Shared<ChatInfo> mLastArrived;  // the last to arrive among the lines with the latest date
    AlarmChatManager mAlarms;
    bool mHasChanged = true;

    // What goes out.
    std::deque<Outgoing> mQueue;
    ChatPace mPace;
};
