// The daily reset for a player who stays online past midnight. TimeManager requests it.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/QuestCalls.h"

namespace Network {

Sent<MidnightRefreshRes> SendMidnightRefresh(int64_t cur_client_unixtime);

}  // namespace Network
