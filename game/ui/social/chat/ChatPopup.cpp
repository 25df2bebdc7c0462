/*
 * The chat screen, its rows and the popup for a single message. SignalR owns the channels and
 * signals changes; ChatPopup then fetches the visible lines of the open channel and passes them to
 * the list, touching only the rows that differ where it can. A message typed here is checked and
 * masked, then handed to SignalR, which may give it back through a callback.
 */
#include "engine/draw/Utf8.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListAdapter.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UtilHelper.h"
#include "game/net/MessageCalls.h"
#include "game/net/ProfileCalls.h"
#include "game/ui/social/chat/SignalR.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/PlayerIcon.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ChatAlarm.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/util/Const.h"

// ---- One line ----

// Opens for another player's message, with buttons to show the profile, report the message or block the sender.
class ChatSimplePopup : public UIBase {
    COMPONENT(ChatSimplePopup, playerIcon, txt_nick, txt_rank, txt_message)
    ACTIONS(ChatSimplePopup, OnClickUserInfo, OnClickChatReport, OnClickChatBlock)

public:
    void SetChatSimplePopup(const Shared<ChatInfo>& line) {
        info = line;
        playerIcon->SetPlayerIcon(info->client_info->uid, info->client_info->viewInfo);
        txt_nick->text = info->client_info->nick;
        txt_rank->text = RankInfoExtension::GetRankText(info->rank);
        txt_message->text = info->msg;
    }

    void OnClickUserInfo() {
        CloseUI();
        Network::SendTargetUserInfo(info->client_info->uid);
    }
    void OnClickChatReport() {
        CloseUI();
        Network::SendChatReport(info->client_info->uid, info->msg);
    }
    void OnClickChatBlock() {
        CloseUI();
        Network::SendSetChatBlockList(info->client_info->uid, true);
    }

private:
    Ref<PlayerIcon> playerIcon;
    Ref<Text> txt_nick, txt_rank, txt_message;
    Shared<ChatInfo> info;
};

// A player's message as a speech bubble, with the player's icon and name.
class ChatBubble : public Component {
    COMPONENT(ChatBubble, playerIcon, txt_rank, txt_nick, txt_message, txt_senddate)

public:
    void SetInfo(const ChatInfo& line) {
        playerIcon->SetPlayerIcon(line.client_info->uid, line.client_info->viewInfo);
        txt_rank->text = RankInfoExtension::GetRankText(line.rank);
        txt_nick->text = line.client_info->nick;
        txt_message->text = line.msg;
        DateTime date{std::chrono::seconds(line.send_date)};
        auto day = date.YearMonthDay();
        txt_senddate->text =
            TextPattern::Format("{0}/{1} {2:HH:mm:ss}", unsigned(day.month()), unsigned(day.day()), date);
    }

private:
    Ref<PlayerIcon> playerIcon;
    Ref<Text> txt_rank, txt_nick, txt_message, txt_senddate;
};

// A row of the chat: the player's own message, another player's, or an announcement.
class ChatSlot : public Component {
    COMPONENT(ChatSlot, ownBubble, otherBubble, obj_alarm, txt_alarm)
    ACTIONS(ChatSlot, OnClickEvent)

public:
    void SetInfo(const Shared<ChatInfo>& line);
    void OnClickEvent();

private:
    bool IsAlarm() const { return chatInfo->chat_type == eChatType::alarm; }
    bool IsOwn() const { return chatInfo->client_info->uid == User().uid; }

    Ref<ChatBubble> ownBubble, otherBubble;
    Ref<Object> obj_alarm;
    Ref<Text> txt_alarm;
    Shared<ChatInfo> chatInfo;
};

LIST_ADAPTER(ChatSlotListAdapter, Shared<ChatInfo>, ChatSlot);

void ChatSlot::SetInfo(const Shared<ChatInfo>& line) {
    // Must be set first, because IsAlarm and IsOwn read it.
    chatInfo = line;
    obj_alarm->SetActive(IsAlarm());
    ownBubble->SetActive(!IsAlarm() && IsOwn());
    otherBubble->SetActive(!IsAlarm() && !IsOwn());
    if (IsAlarm()) {
        // An announcement's msg isn't shown as it stands; ChatAlarm turns it into the text.
        txt_alarm->text = ChatAlarm::TextOf(line->msg, false);
    } else {
        (IsOwn() ? ownBubble : otherBubble)->SetInfo(*line);
    }
}

void ChatSlot::OnClickEvent() {
    // Announcements and lines with a negative sender uid don't react to a click.
    if (IsAlarm() || chatInfo->client_info->uid < 0) return;
    // The player's own message leads straight to the profile, since reporting or blocking is only
    // of use for others.
    if (IsOwn()) {
        Network::SendTargetUserInfo(chatInfo->client_info->uid);
    } else if (auto* popup =
                   AppManager::I().OpenUI<ChatSimplePopup>("01_Contents/UI/Chat/RES/Bundle/ChatSimplePopup")) {
        popup->SetChatSimplePopup(chatInfo);
    }
}

// ---- The screen ----

static std::string WithBadWordsMasked(const std::string& text) {
    // The filter's start and length are used as positions in characters, not bytes, so a Korean
    // syllable becomes one star.
    auto characters = FromUtf8(text);
    // Each round masks at least one character, so this ends. Only a forbidden word made of stars would repeat for ever
    // without the limit.
    for (size_t round = 0; round < characters.size(); ++round) {
        auto word = UtilHelper::BadWordFilter(ToUtf8(characters));
        if (word.start < 0) break;
        // As many stars go in as characters come out, so the text keeps its length and the bound
        // of the loop stays right.
        characters.replace(size_t(word.start), size_t(word.length), size_t(word.length), U'*');
    }
    return ToUtf8(characters);
}

// The chat, with a tab for each channel and a field for the player's own messages. The list scrolls to new messages,
// unless the player has scrolled up to read older ones.
class ChatPopup : public UIBase {
    COMPONENT(ChatPopup, chatSlotScrollView, input_chat, obj_chat_box, obj_lock_clan, obj_empty, obj_offline)
    ACTIONS(ChatPopup, OpenChannel, SendMessage, OnSubmit, OnClickBlockList, OnClickFindClan)

public:
    void OpenChannel(eChatType type);
    void SendMessage();
    void OnSubmit(std::string) {
        SendMessage();
        // Lets the player type the next message without selecting the field again.
        input_chat->Focus();
    }
    void OnClickBlockList() { AppManager::I().OpenUI("01_Contents/UI/Chat/RES/Bundle/ChatBlockListPopup"); }
    void OnClickFindClan() { ContentsManager::MoveContents(eLimitContentsType::clan, 0); }

private:
    void OnShow() override;
    void Refresh();
    void ShowLines(Records<ChatInfo> lines);

    Ref<ChatSlotListAdapter> chatSlotScrollView;
    Ref<InputField> input_chat;
    Ref<Object> obj_chat_box, obj_lock_clan, obj_empty, obj_offline;

    eChatType chatType = eChatType::global;
    // The lines now in the list, against which ShowLines compares the new ones.
    Records<ChatInfo> mListed;
};

void ChatPopup::OnShow() {
    UIBase::OnShow();
    // Without a SignalR object the popup still opens, but shows no lines and gets no updates.
    if (auto* signalR = SignalR::Find()) signalR->changed.Add(shown, [this] { Refresh(); });
    OpenChannel(eChatType::global);
}

void ChatPopup::OpenChannel(eChatType type) {
    chatType = type;
    Refresh();
    // Refresh follows the end only if the last row was in view, but a newly opened channel should
    // start at its latest message.
    chatSlotScrollView->RequestScrollToEnd();
}

void ChatPopup::Refresh() {
    auto* signalR = SignalR::Find();
    // A clan uid of 0 or less means that the player has no clan.
    bool isClan = chatType == eChatType::clan, lacksClan = isClan && UserDataManager::I().MyClanUid <= 0;
    ShowLines(signalR ? signalR->Channel(chatType).NonBlocked() : Records<ChatInfo>());
    obj_lock_clan->SetActive(lacksClan);
    // Without a clan the lock is shown instead of the notice for an empty channel.
    obj_empty->SetActive(mListed.empty() && !lacksClan);
    // The clan channel needs only a clan, while the others need the chat to be unlocked.
    obj_chat_box->SetActive(isClan ? !lacksClan : ContentsManager::CheckContentsOpen(eLimitContentsType::chat));
    obj_offline->SetActive(!signalR || !signalR->IsConnected());
}

void ChatPopup::ShowLines(Records<ChatInfo> lines) {
    auto& list = *chatSlotScrollView;
    list.InitAdapter();
    if (lines == mListed) return;
    // Has to be asked before the rows change, as new lines would put another row at the end.
    bool follows = mListed.empty() || list.RowOf(list.Count() - 1);
    // Usually only old messages were removed and new ones added. Then the other rows are kept.
    auto firstKept = lines.empty() ? mListed.end() : std::ranges::find(mListed, lines.front());
    // With A B C D listed and C D E to show, the kept part starts at C and reaches the old end,
    // and firstNew is E. So A and B are removed and E is added.
    auto [keptEnd, firstNew] = std::mismatch(firstKept, mListed.end(), lines.begin(), lines.end());
    // If a line is gone from the middle, as after blocking its sender, the match breaks off before
    // the old end and the whole list is set anew.
    if (firstKept != mListed.end() && keptEnd == mListed.end()) {
        if (firstKept != mListed.begin()) list.Data->RemoveItems(0, int(firstKept - mListed.begin()), true);
        list.Data->InsertItemsAtEnd({firstNew, lines.end()});
    } else {
        list.SetItems(lines);
    }
    if (follows) list.RequestScrollToEnd();
    // Comes last, because firstKept and firstNew point into the two lists until then.
    mListed = std::move(lines);
}

void ChatPopup::SendMessage() {
    auto* signalR = SignalR::Find();
    if (!signalR) return;
    if (!UtilHelper::IsValidateStr(*input_chat->label)) return Refuse("지원하지 않는 언어입니다.");
    // A coupon command is left as typed, since a star in it would spoil the code.
    if (!SignalR::CouponIn(input_chat->text)) input_chat->SetText(WithBadWordsMasked(input_chat->text));
    // Copied after masking, so the masked text is what is sent and what may come back.
    std::string text = input_chat->text;
    if (text.empty()) return;
    // The text stays in the field when it is too long, so the player can shorten it.
    if (input_chat->Length() > Const::CHAT_MAX_LENGTH) {
        return Refuse(LocalizeHelper::Format("채팅은 {0}자를 초과할 수 없습니다.", Const::CHAT_MAX_LENGTH));
    }
    // The field must be emptied before Send, which can refuse at once. The callback fills only an
    // empty field, so the message would otherwise be lost on clearing.
    input_chat->SetText("");
    chatSlotScrollView->RequestScrollToEnd();
    // A refused message returns to the field, unless the player has already begun another.
    auto putBack = [this, text] {
        if (input_chat->text.empty()) input_chat->SetText(text);
    };
    // The channel is fixed now, so changing the tab while the message waits doesn't redirect it.
    signalR->Send(chatType, text, {this, putBack});
}
