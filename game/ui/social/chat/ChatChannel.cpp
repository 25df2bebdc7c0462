/*
 * Keeps a channel's lines in order of date and within the limit, and filters out blocked senders
 * only on reading.
 */
#include "game/ui/social/chat/ChatChannel.h"

#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"

void ChatChannel::Add(Shared<ChatInfo> line) {
    chatInfos.push_back(std::move(line));
    Trim();
}

void ChatChannel::AddPast(Shared<ChatInfo> line) {
    // Lines are compared by date, sender and text, so one that arrived live isn't repeated by the
    // backlog.
    auto isSame = [&](auto& kept) {
        return kept->send_date == line->send_date && kept->client_info->uid == line->client_info->uid &&
               kept->msg == line->msg;
    };
    if (std::ranges::any_of(chatInfos, isSame)) return;
    auto place = chatInfos.end();
    while (place != chatInfos.begin() && (*std::prev(place))->send_date > line->send_date) --place;
    chatInfos.insert(place, std::move(line));
    Trim();
}

void ChatChannel::Trim() {
    // One is enough, as each call follows a single insertion. In a full channel that can be the
    // backlog line just added.
    if (chatInfos.size() > Const::chat_max_count) chatInfos.erase(chatInfos.begin());
}

Records<ChatInfo> ChatChannel::NonBlocked() const {
    Records<ChatInfo> lines;
    auto& data = UserDataManager::I();
    for (auto& line : chatInfos) {
        if (!data.IsChatBlockUser(line->client_info->uid)) lines.push_back(line);
    }
    return lines;
}
