// The time that is left until a time of the server. The template says how that is written:
//
//     <Countdown id="txt_left" daysForm="{0}일 {1}시간 남음" hoursForm="{0}시간 {1}분 남음" finish="OnSaleOver"/>
#pragma once

#include "engine/ui/Text.h"
#include "game/util/DateTime.h"

class Countdown : public Text {
    COMPONENT(Countdown, daysForm, hoursForm, minutesForm, overText, finish)

public:
    Countdown() { localize = false; }

    // The formats for a day or more, for an hour or more, and for less. {0} is the format's own unit, and the smaller
    // units follow down to seconds. An empty format falls back to hoursForm.
    std::string daysForm, hoursForm = "{0:00}:{1:00}:{2:00}", minutesForm;
    // In place of the zeros when the time has come; may be empty.
    std::string overText;
    // The action that is called once when the time runs out, or at the next showing if the countdown was hidden then.
    // It isn't called for a time that had already passed when it was set.
    std::string finish;

    void SetEnd(DateTime end);
    // The same in the server's seconds since 1970.
    void SetEnd(int64_t unixTime);
    // Stops the countdown and clears its text.
    void Clear();

private:
    void OnShow() override;
    void Tick();
    int64_t SecondsLeft() const;
    std::string Written(int64_t seconds) const;

    std::optional<DateTime> mEnd;
    bool mRuns = false;
};
