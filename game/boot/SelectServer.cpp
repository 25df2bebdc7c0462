/*
 * Filters and sorts the servers, keeps one of them selected and hands it to the login scene on
 * connect. A touched row raises a static event that SelectServer listens to while shown. The
 * selection lives in the list, whose rows compare themselves with it when they are filled.
 */
#include "game/boot/SelectServer.h"

#include "game/boot/LoginSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

void ServerInfoSlot::SetServerInfoSlot(const Shared<ServerInfo>& server, bool isSelected) {
    data = server;
    txt_name->text = server->serverName;
    obj_select->SetActive(isSelected);
    obj_recommend->SetActive(server->state == eServerState::recommend);
}

// Players who use Korean don't see the global servers, and other players don't see the Korean ones.
static bool IsForOthers(const ServerInfo& server) {
    bool isKorean = LocalizeHelper::Locale() == eLocale::Korean;
    std::string count = isKorean ? "server_list_global" : "server_list_kr";
    std::string key = isKorean ? "server_global" : "server_kr";
    // Row 0 of the count key tells how many ids are listed; the ids follow under the other key,
    // from index 0. Without a count no server is hidden.
    auto rows = TableMgr::Get<tc_const>(count, 0);
    for (int i = 0; rows && i < rows->VALUE; ++i) {
        auto row = TableMgr::Get<tc_const>(key, i);
        if (row && row->VALUE == server.UID) return true;
    }
    return false;
}

bool SelectServer::SetSelectServer(Records<ServerInfo> serverInfos) {
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    auto& config = AppManager::I().ServerConfigInfo;
    if (!config || !config->isQA) std::erase_if(serverInfos, [](auto& server) { return IsForOthers(*server); });
    // Descending by the pair, so recommended servers lead and higher ids come first within each
    // group: of 1, 2 (recommended) and 3 the order is 2, 3, 1.
    std::ranges::stable_sort(serverInfos, std::greater(), [](auto& server) {
        return std::pair(server->state == eServerState::recommend, server->UID);
    });
    // Has to come before SetItems, which takes the records away and whose rows need the selection.
    scroller->selected = serverInfos.empty() ? nullptr : serverInfos.front();
    scroller->SetItems(std::move(serverInfos));
    return scroller->selected != nullptr;
}

void SelectServer::OnShow() {
    ServerInfoSlot::onClickEvent.Add(shown, [this](const Shared<ServerInfo>& target) { OnClickSlot(target); });
}

void SelectServer::OnClickSlot(const Shared<ServerInfo>& target) {
    scroller->selected = target;
    // The rows only show the new selection once they are filled again.
    scroller->Refill();
}

void SelectServer::OnClickConnect() {
    if (auto server = scroller->selected) LoginSceneManager::OnConnectServerEvent(*server);
}
