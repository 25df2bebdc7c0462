#include "game/ui/social/chat/SignalR.h"

#include "engine/Engine.h"
#include "engine/draw/Utf8.h"
#include "engine/reflect/Letters.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetworkMgr.h"
#include "game/net/QuestCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/ShopCalls.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ChatAlarm.h"
#include "game/userdata/queries/RankInfoExtension.h"

namespace {

// The number of messages that can wait to be sent. Sending one more at once would count as spam.
constexpr size_t maxQueued = 5;
// Limits for messages from the hub. A longer message is dropped; a longer text or name is cut.
constexpr size_t maxLineBytes = 16 << 10, maxTextLength = 200, maxNickLength = 40;
constexpr int64_t lastDate = 253402300799;  // the end of the year 9999
constexpr const char* notSent = "메시지를 보내지 못했습니다. 잠시 후 다시 시도해 주세요.";

double Now() {
    return Clock::I().RealNow();
}

ChatClientInfo OwnInfo() {
    auto& user = User();
    return {user.uid, user.nick, LocalizeHelper::Locale(), user.viewInfo};
}

void AskToWait(double seconds) {
    // Rounding errors can make the time slightly longer than a whole second, which must not count as another second.
    int wholeSeconds = std::max(int(std::ceil(seconds - 0.001)), 1);
    Refuse(LocalizeHelper::Format("{0}초 후 다시 시도해 주세요.", wholeSeconds));
}

std::string OneLine(const std::string& text, size_t maxLength) {
    auto characters = FromUtf8(text).substr(0, maxLength);
    std::ranges::replace_if(
        characters, [](char32_t c) { return c < U' '; }, U' ');
    return ToUtf8(characters);
}

// Throws if the hub has sent anything but a chat message.
Shared<ChatInfo> ReadLine(const std::vector<JsonValue>& arguments) {
    if (arguments.size() != 1 || arguments[0].json.size() > maxLineBytes) throw JsonError("one short text expected");
    auto line = std::make_shared<ChatInfo>(FromJson<ChatInfo>(arguments[0].As<std::string>()));
    line->send_date = std::clamp<int64_t>(line->send_date, 0, lastDate);
    if (line->chat_type != eChatType::alarm) line->msg = OneLine(line->msg, maxTextLength);
    if (line->client_info) line->client_info->nick = OneLine(line->client_info->nick, maxNickLength);
    return line;
}

// Empty for an announcement that can't be read.
std::string PreviewOf(const ChatInfo& line) {
    if (line.chat_type == eChatType::alarm) return ChatAlarm::TextOf(line.msg, true);
    std::string rank = RankInfoExtension::GetRankText(line.rank, true);
    std::string nick = "[" + ChatAlarm::WithoutTags(line.client_info->nick) + "]";
    std::string words = "</color> <noparse>" + line.msg + "</noparse>";
    if (line.chat_type == eChatType::clan) return "<color=red>[" + LocalizeHelper::GetText("길드") + "]" + nick + words;
    if (line.chat_type == eChatType::global) return rank + "<color=green>" + nick + words;
    return "<color=yellow>[" + LocalizeHelper::GetText("지역") + "]" + rank + nick + words;
}

}  // namespace

// ---- The connection ----

void SignalR::OnCreate() {
    mInstance = this;
    GlobalEvent::RefreshConnectChatEvent.Add(this, &SignalR::ConnectChat);
    GlobalEvent::CheckReconnectChatEvent.Add(this, &SignalR::Initialize);
    GlobalEvent::ConnectClanChatEvent.Add(this, &SignalR::CheckAndConnectClanChat);
    GlobalEvent::DisconnectClanChatEvent.Add(this, [this] { LeaveClanChat("DisconnectClanChatAsync"); });
    GlobalEvent::RemoveClanChatEvent.Add(this, [this] { LeaveClanChat("RemovePastMessageAsync"); });
    GlobalEvent::SendAlarm.Add(this, &SignalR::SendAlarm);
    GlobalEvent::ShowChatPopup.Add(this, &SignalR::ShowChatManager);
    UserState::Changed.Add(this, &SignalR::FollowPlayer);
    // In the card event, which has no heroes, cards lie where the line would be.
    GlobalEvent::ShowPlayerUI.Add(this, [this](bool show) { btn_chat->SetActive(show); });
}

void SignalR::OnShow() {
    HubConnection::Options options{.address = [this] { return mAddress = NetworkMgr::Instance().ChatServerURL; },
                                   .mayUse = [](auto& address) { return NetworkMgr::Instance().MayUse(address); }};
    hub = std::make_unique<HubConnection>(*Engine::I().http, std::move(options));
    hub->On("BroadcastMessage", [this](auto& arguments) { OnBroadcastMessage(arguments); });
    hub->On("BroadcastPastMessage", [this](auto& arguments) { OnBroadcastPastMessage(arguments); });
    hub->connected.Add(this, [this] {
        mJoinedClan = 0;
        Clear(eChatType::clan);
        ConnectChat();
        CheckAndConnectClanChat();
    });
    hub->disconnected.Add(this, [this] { mHasChanged = true; });
    Initialize();
    shown.Run(SendQueued());
}

void SignalR::OnHide() {
    hub = nullptr;
}

void SignalR::OnUpdate() {
    if (IsConnected() && mLocale != LocalizeHelper::Locale()) ConnectChat();
    mAlarms.Process();
    if (!std::exchange(mHasChanged, false)) return;
    SetLastChatMsg();
    changed();
}

void SignalR::Initialize() {
    if (hub && UserDataManager::I().userInfo) hub->Start();
}

// After signing in again, the address, the clan or the list of blocked players may be different.
void SignalR::FollowPlayer() {
    if (mAddress != NetworkMgr::Instance().ChatServerURL) Initialize();
    CheckAndConnectClanChat();
    mHasChanged = true;
}

// The hub replies with the latest messages of both channels.
void SignalR::ConnectChat() {
    if (!IsConnected() || !UserDataManager::I().userInfo) return;
    Clear(eChatType::global);
    Clear(eChatType::locale);
    mLocale = LocalizeHelper::Locale();
    hub->Invoke("OnConnectedAsync", {JsonValue::Of(OwnInfo())});
}

void SignalR::CheckAndConnectClanChat() {
    int64_t clan_uid = std::max<int64_t>(UserDataManager::I().MyClanUid, 0);
    if (clan_uid == mJoinedClan) return;
    LeaveClanChat("DisconnectClanChatAsync");
    if (clan_uid == 0 || !IsConnected()) return;
    mJoinedClan = clan_uid;
    hub->Invoke("OnConnectedClanAsync", {JsonValue::Of(clan_uid)});
}

void SignalR::LeaveClanChat(const std::string& method) {
    if (std::exchange(mJoinedClan, 0) == 0) return;
    Clear(eChatType::clan);
    // Messages of the old clan may still arrive until the hub confirms, so the channel is emptied again then. Messages
    // of a new clan only come after that.
    if (IsConnected()) hub->Invoke(method, {}, {this, [this](auto&) { Clear(eChatType::clan); }});
}

void SignalR::ShowChatManager() {
    Initialize();
    AppManager::I().OpenUI("01_Contents/UI/Chat/RES/Bundle/ChatPopup");
}

// ---- Receiving ----

void SignalR::OnBroadcastMessage(const std::vector<JsonValue>& arguments) {
    auto line = ReadLine(arguments);
    if (line->chat_type == eChatType::gmRollingMsg) {
        return AppManager::I().OpenRollingMsgUI(TextFor(LocalizeHelper::Locale(), line->localeRollingMsgs));
    }
    ChatChannel* channel = ChannelFor(*line);
    if (!channel) return;
    if (line->chat_type == eChatType::alarm) {
        std::string text = ChatAlarm::TextOf(line->msg, true);
        if (text.empty()) return;
        mAlarms.AddAlram(line->client_info->uid, std::move(text));
    }
    channel->Add(line);
    if (!mLastArrived || line->send_date >= mLastArrived->send_date) mLastArrived = line;
    mHasChanged = true;
}

void SignalR::OnBroadcastPastMessage(const std::vector<JsonValue>& arguments) {
    auto line = ReadLine(arguments);
    if (ChatChannel* channel = ChannelFor(*line)) channel->AddPast(line);
    mHasChanged = true;
}

// Null if the message has no sender, or if no channel shows this type.
ChatChannel* SignalR::ChannelFor(const ChatInfo& line) {
    auto found = mChannels.find(line.chat_type == eChatType::alarm ? eChatType::global : line.chat_type);
    return line.client_info && found != mChannels.end() ? &found->second : nullptr;
}

void SignalR::Clear(eChatType type) {
    mChannels.at(type).Clear();
    mHasChanged = true;
}

void SignalR::SetLastChatMsg() {
    // Dates are in whole seconds. If two messages have the same date, the one that arrived last is the newer.
    auto recency = [this](auto& line) { return std::pair(line->send_date, line == mLastArrived); };
    Shared<ChatInfo> newest;
    for (auto& [type, channel] : mChannels) {
        auto lines = channel.NonBlocked();
        for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
            if ((!newest || recency(*line) > recency(newest)) && !PreviewOf(**line).empty()) newest = *line;
        }
    }
    lastest_message->text = newest ? PreviewOf(*newest) : LocalizeHelper::GetText("채팅");
}

// ---- Sending ----

std::optional<std::string> SignalR::CouponIn(const std::string& text) {
    constexpr std::string_view prefix = "/coupon ";
    bool isCoupon = std::ranges::equal(std::string_view(text).substr(0, prefix.size()), prefix, {}, LowerLetter);
    // Phones add a blank after a word.
    return isCoupon ? std::optional(std::string(Trimmed(text.substr(prefix.size())))) : std::nullopt;
}

void SignalR::Send(eChatType chatType, const std::string& message, Callback<> refused) {
    if (auto code = CouponIn(message)) {
        Network::SendUseCoupon(*code).Else(refused);
        return;
    }
    Initialize();
    if (double wait = std::max(mPace.GapLeft(Now()), mPace.BlockLeft(Now())); wait > 0) {
        AskToWait(wait);
        return refused();
    }
    if (mQueue.size() >= maxQueued) {
        Refuse(notSent);
        return refused();
    }
    mQueue.push_back({chatType, message, std::move(refused)});
    if (!IsConnected()) Refuse("연결되면 메시지를 보냅니다.");
}

Task<> SignalR::SendQueued() {
    while (true) {
        co_await Until([this] {
            return !mQueue.empty() && IsConnected() && mPace.GapLeft(Now()) == 0 && mPace.BlockLeft(Now()) == 0;
        });
        Outgoing outgoing = std::move(mQueue.front());
        mQueue.pop_front();
        if (!co_await Deliver(outgoing)) outgoing.refused();
    }
}

// Returns false if the message was refused. The player has then been told why.
Task<bool> SignalR::Deliver(Outgoing outgoing) {
    Answer<bool> mayChat;
    co_await Network::SendCheckChatBannedUser([mayChat] { mayChat.Set(true); });
    if (!mayChat.IsSet() || CheckSpamChat(outgoing.text)) co_return false;

    auto ranked = co_await Network::SendGetTargetUserRankInfo(eRankType::stage, OwnInfo().uid);
    if (!ranked) {
        Refuse(notSent);
        co_return false;
    }
    if (!IsConnected()) {
        mQueue.push_front(std::move(outgoing));
        co_return true;
    }
    int rank = ranked->myRankInfo ? int(ranked->myRankInfo->rank) : 0;
    Answer<std::optional<std::string>> completion;
    mPace.NoteSent(outgoing.text, Now());
    hub->Invoke("SendMessageToGroupAsync",
                {JsonValue::Of(outgoing.type), JsonValue::Of(outgoing.text), JsonValue::Of(rank)},
                [completion](auto& error) { completion.Set(error); });
    auto error = co_await completion.Get();
    if (!error) {
        Network::SendClientSideQuestUpdate(eQuestActionType::채팅하기, 0, 1);
        co_return true;
    }
    // If there is no translation, the reason is meant for developers, and the player sees a general message.
    Refuse(TableMgr::Get<tc_localization>(*error) ? *error : notSent);
    if (outgoing.type == eChatType::clan && IsConnected()) {
        // The player may have been expelled from the clan. If not, the channel is joined again when the reply with the
        // clan arrives.
        LeaveClanChat("DisconnectClanChatAsync");
        Network::SendGetMyClanInfo();
    }
    co_return false;
}

bool SignalR::CheckSpamChat(const std::string& text) {
    auto verdict = mPace.CheckSpamChat(text, Now());
    if (verdict == ChatPace::Verdict::tooMany) AskToWait(mPace.BlockLeft(Now()));
    if (verdict == ChatPace::Verdict::repeated) {
        // This call shows the player how long the new ban lasts.
        Network::SendChatBannedUser().Then([] { Network::SendCheckChatBannedUser({}); });
    }
    return verdict != ChatPace::Verdict::fine;
}

void SignalR::SendAlarm(eAlarmType type, int value) {
    if (!IsConnected()) return;
    auto alarm = ChatAlarm::Make(type, value, OwnInfo());
    if (!alarm) return;
    hub->Invoke("SendMessageToGroupAsync",
                {JsonValue::Of(eChatType::alarm), JsonValue::Of(ToJson(*alarm)), JsonValue::Of(0)});
}
