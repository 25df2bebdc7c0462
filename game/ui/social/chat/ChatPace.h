// How fast the player may chat: one text a second, and no more than five in twenty seconds. Times are in seconds.
#pragma once

#include <deque>
#include <string>

class ChatPace {
public:
    enum class Verdict { fine, tooMany, repeated };

    // The time that the next text must wait: GapLeft for the pause after each text, BlockLeft for the block after too
    // many.
    double GapLeft(double now) const { return std::max(next_sendable_date - now, 0.); }
    double BlockLeft(double now) const { return std::max(next_sendable_date_spam - now, 0.); }

    // Judges a text that is about to go out. `tooMany` begins a block of ten seconds; `repeated`, the sixth equal text,
    // is to be reported to the server.
    Verdict CheckSpamChat(const std::string& text, double now);
    void NoteSent(const std::string& text, double now);

private:
    struct SentText {
        std::string text;
        double time;
    };
    std::deque<SentText> lastchatlist;  // the oldest first
    double next_sendable_date = 0, next_sendable_date_spam = 0;
};
