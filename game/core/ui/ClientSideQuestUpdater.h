// Stands on a button and counts its clicks for a quest that only this client can count. No template has one yet.
#pragma once

#include "engine/object/Object.h"
#include "engine/observe/Callback.h"

class ClientSideQuestUpdater : public Component {
    COMPONENT(ClientSideQuestUpdater, actionType, target, value, onSuccessEvent)
    ACTIONS(ClientSideQuestUpdater, OnClickSendClientSideQuestUpdate)

public:
    // What is counted (an eQuestActionType), for what, and how much a click is worth.
    int actionType = 0, target = 0, value = 0;
    // The action to call once the server has counted the click; may be empty.
    std::string onSuccessEvent;

    void OnClickSendClientSideQuestUpdate();
};
