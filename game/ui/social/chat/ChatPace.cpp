/*
 * Judges a new text by the times and contents of the last five sent.
 */
#include "game/ui/social/chat/ChatPace.h"

static constexpr size_t remembered = 5;
static constexpr double gapSeconds = 1, spamSeconds = 20, blockSeconds = 10, forgottenSeconds = 300;

ChatPace::Verdict ChatPace::CheckSpamChat(const std::string& text, double now) {
    if (lastchatlist.size() < remembered) return Verdict::fine;
    // The age of the oldest of the five. With texts at 0, 3, 6, 9 and 12 seconds, a sixth at 15 is
    // too many and blocks until 25.
    double age = now - lastchatlist.front().time;
    if (age > forgottenSeconds) lastchatlist.clear();
    if (age >= spamSeconds) return Verdict::fine;
    if (std::ranges::all_of(lastchatlist, [&](auto& sent) { return sent.text == text; })) {
        // Counting starts afresh after a report.
        lastchatlist.clear();
        return Verdict::repeated;
    }
    next_sendable_date_spam = now + blockSeconds;
    return Verdict::tooMany;
}

void ChatPace::NoteSent(const std::string& text, double now) {
    next_sendable_date = now + gapSeconds;
    if (lastchatlist.size() >= remembered) lastchatlist.pop_front();
    lastchatlist.push_back({text, now});
}
