/*
 * Sends the configured count through UILinks on a click, and calls onSuccessEvent on the objects
 * above when the callback comes.
 */
#include "game/core/ui/ClientSideQuestUpdater.h"

#include "game/core/ui/UILinks.h"

void ClientSideQuestUpdater::OnClickSendClientSideQuestUpdate() {
    auto tell = [this] {
        if (!onSuccessEvent.empty()) Host().CallAbove(onSuccessEvent);
    };
    UILinks::SendClientSideQuestUpdate(actionType, target, value, {this, tell});
}
