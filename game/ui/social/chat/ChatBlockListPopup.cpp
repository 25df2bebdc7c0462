/*
 * Shows the blocked players and lets each be unblocked. A click only sends the request; the list
 * is rebuilt from UserDataManager whenever UserState::Changed fires.
 */
#include "engine/ui/ListAdapter.h"
#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"
#include "game/net/MessageCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// A blocked player, with a button to unblock him.
class ChatBlockSlot : public Component {
    COMPONENT(ChatBlockSlot, txt_nick)
    ACTIONS(ChatBlockSlot, OnClickSetChatBlockList)

public:
    void SetInfo(const Shared<ChatBlockInfo>& blocked) {
        info = blocked;
        txt_nick->text = info->nick;
    }
    // The row isn't removed here. It goes when a later Refresh no longer finds the player in
    // chatBlockList.
    void OnClickSetChatBlockList() { Network::SendSetChatBlockList(info->uid, false); }

private:
    Ref<Text> txt_nick;
    Shared<ChatBlockInfo> info;
};

LIST_ADAPTER(ChatBlockListAdapter, Shared<ChatBlockInfo>, ChatBlockSlot);

// The players whose messages are hidden, sorted by name.
class ChatBlockListPopup : public UIBase {
    COMPONENT(ChatBlockListPopup, scrollRect, obj_empty)

private:
    void OnShow() override {
        UIBase::OnShow();
        Refresh();
        UserState::Changed.Add(shown, [this] { Refresh(); });
    }

    void Refresh() {
        Records<ChatBlockInfo> blocked;
        for (auto& [uid, info] : UserDataManager::I().chatBlockList) blocked.push_back(info);
        // The uid decides between equal names, so they keep the same order at each refresh.
        std::ranges::sort(blocked, {}, [](auto& info) { return std::tie(info->nick, info->uid); });
        // Has to come before the list is moved away in the next step.
        obj_empty->SetActive(blocked.empty());
        scrollRect->SetItems(std::move(blocked));
    }

    Ref<ChatBlockListAdapter> scrollRect;
    Ref<Object> obj_empty;
};
