// The new day, for a player who stays on over midnight. The server's clock asks for it.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/QuestCalls.h"

namespace Network {

Sent<MidnightRefreshRes> SendMidnightRefresh(int64_t cur_client_unixtime);

}  // namespace Network
