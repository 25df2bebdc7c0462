// Calls before the login: the list of servers, maintenance, and whether an account exists.
#include "game/records/calls/MasterCalls.h"

#include "game/tables/TextTables.h"
#include "game/util/TextPattern.h"
#include "server/Calls.h"

static GetMasterServerURLRes GetMasterServerURL(Realm& realm, const GetMasterServerURLReq&) {
    return {.masterServerURL = realm.address};
}

static GetServerConfigRes GetServerConfig(Realm& realm, const GetServerConfigReq&) {
    return {.configInfo = realm.operation.config};
}

static Shared<ServerMaintenanceInfo> QuestionForDate(DateTime today) {
    auto& text = Row<tc_localization>(
        "오늘 날짜: {0}<br>마지막 접속에서 몇 주가 지났습니다.<br>날짜가 맞으면 재연결을 눌러 주세요.<br><br>"
        "틀리면 먼저 이 컴퓨터의 날짜를 맞춰 주세요.<br>그대로 접속하면 출석과 패스, 이벤트의 기간이 끝납니다.");
    auto question = std::make_shared<ServerMaintenanceInfo>();
    for (int locale = int(eLocale::Korean); locale < int(eLocale::max); ++locale) {
        std::string filled = TextPattern::Format(*text.LOCALIZED_TEXT.Find(eLocale(locale)),
                                                 TextPattern::Format("{0:yyyy-MM-dd}", today));
        question->localeMessages.push_back(std::make_shared<LocaleStringInfo>(eLocale(locale), filled));
    }
    return question;
}

// The question for the date is put as a maintenance because that is what every client shows, with a button to try again.
static CheckServerMaintenanceRes CheckServerMaintenance(Realm& realm, const CheckServerMaintenanceReq& request) {
    auto maintenance = realm.operation.maintenance;
    if (!maintenance && realm.AsksForDate(request.id)) maintenance = QuestionForDate(realm.Today());
    return {{maintenance ? eResult::server_maintenance : eResult::success}, maintenance};
}

static VersionRes Version(Realm& realm, const SelectVersionReq& request) {
    realm.CheckVersion(request.versionInfo);
    auto& recommended = realm.operation.versions.recommendVersion;
    bool isRecommended =
        recommended.empty() || std::ranges::find(recommended, request.versionInfo.lastestVer) != recommended.end();
    return {{isRecommended ? eResult::success : eResult::not_lastest_client_version},
            realm.ResourceVersion(request.versionInfo.buildType)};
}

// This server is the only entry.
static ServerListRes ServerList(Realm& realm, const ServerListReq&) {
    ServerInfo server{.UID = 1, .state = eServerState::recommend, .serverURL = realm.address, .serverName = "서버 1"};
    return {.serverInfos = {std::make_shared<ServerInfo>(std::move(server))}};
}

static CheckHaveIDRes CheckHaveID(Realm& realm, const CheckHaveIDReq& request) {
    if (request.id.empty()) throw Refusal{eResult::invalid_id};
    // A damaged account counts as existing. The login then reports the damage.
    bool exists = realm.IsDamaged(request.id) || realm.FindAccount(request.id);
    return {{exists ? eResult::success : eResult::create_id}, realm.address};
}

static const Calls calls{GetMasterServerURL, GetServerConfig, CheckServerMaintenance, Version, ServerList, CheckHaveID};
