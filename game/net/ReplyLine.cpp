/*
 * Queues a place for each request in Join, whose returned function files the reply there, while
 * TakeNext picks the place that HandOver delivers next.
 */
#include "game/net/ReplyLine.h"

#include "engine/time/Clock.h"

std::function<void(const HttpResult&)> ReplyLine::Join(Take take) {
    auto place = std::make_shared<Place>(std::move(take), Clock::I().RealNow());
    if (delay.most > 0) place->due += std::uniform_int_distribution(delay.least, delay.most)(mDice) / 1000.;
    mPlaces.push_back(place);
    return [this, place](const HttpResult& reply) {
        place->reply = reply;
        // Keeps a delay that hasn't run out: a reply arriving at 10.1 with `due` 10.3 stays due at
        // 10.3.
        place->due = std::max(place->due, Clock::I().RealNow());
        HandOver();
    };
}

void ReplyLine::HandOver() {
    // Handlers may send requests and end the session, so the search begins anew after each.
    while (auto place = TakeNext()) place->take(*place->reply, place->isOvertaken);
}

std::shared_ptr<ReplyLine::Place> ReplyLine::TakeNext() {
    double now = Clock::I().RealNow();
    bool isFirst = true;
    for (auto& place : mPlaces) {
        // Behind an unanswered request, a reply due at 10.0 goes out at 11.0. If all places before
        // it are overtaken, it goes out at 10.0.
        if (place->reply && now >= place->due + (isFirst ? 0 : patience)) {
            auto next = place;
            // Skipped places stay in line, so their replies are still delivered, but marked as
            // overtaken.
            for (auto before = mPlaces.begin(); *before != next; ++before) (*before)->isOvertaken = true;
            std::erase(mPlaces, next);
            return next;
        }
        isFirst = isFirst && place->isOvertaken;
    }
    return nullptr;
}
