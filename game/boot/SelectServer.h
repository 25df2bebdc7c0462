// The list from which the player picks a game server.
#pragma once

#include "engine/ui/ListAdapter.h"
#include "engine/ui/Text.h"
#include "game/records/Servers.h"

class ServerInfoSlot : public Component {
    COMPONENT(ServerInfoSlot, txt_name, obj_select, obj_recommend)
    ACTIONS(ServerInfoSlot, OnClickSlot)

public:
    // The player touched the row of a server.
    static inline Event<void(const Shared<ServerInfo>& target)> onClickEvent;

    void SetServerInfoSlot(const Shared<ServerInfo>& server, bool isSelected);
    void OnClickSlot() { onClickEvent(data); }

private:
    Ref<Text> txt_name;
    Ref<Object> obj_select, obj_recommend;
    Shared<ServerInfo> data;
};

class ServerInfoList : public ListAdapter<Shared<ServerInfo>, ServerInfoSlot> {
    COMPONENT(ServerInfoList)

public:
    Shared<ServerInfo> selected;

protected:
    void Fill(ServerInfoSlot& slot, const Shared<ServerInfo>& server, int) override {
        slot.SetServerInfoSlot(server, server == selected);
    }
};

class SelectServer : public Component {
    COMPONENT(SelectServer, scroller)
    ACTIONS(SelectServer, OnClickConnect)

public:
    // Shows the servers for the player's language, recommended ones first. Returns false if there are none.
    bool SetSelectServer(Records<ServerInfo> serverInfos);
    void OnClickConnect();

private:
    void OnShow() override;
    void OnClickSlot(const Shared<ServerInfo>& target);

    Ref<ServerInfoList> scroller;
};
