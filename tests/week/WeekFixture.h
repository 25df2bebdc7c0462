// Somebody who plays without screens and gets nothing for free. He decides by what the client knows, takes what the game
// offers, and wins the fights that his heroes are strong enough for. Much of what he tries is refused, as a player's taps
// are; nothing may break.
#pragma once

#include "tests/support/SignedInFixture.h"

struct tc_quest;

class WeekFixture : public SignedInFixture {
protected:
    // Fights a stage a minute, and looks after everything else before, in between and afterwards.
    void Play(int minutes);

    // Waits for the end of each of his calls; `line` is where it was made.
    virtual void Finish(const Network::SentCall& call, int line) = 0;

    int MainStep();
    int ClearedStage();

private:
    template <class Res>
    Network::Sent<Res> Try(Network::Sent<Res> call, int line = __builtin_LINE()) {
        Finish(call, line);
        return call;
    }

    bool IsOpen(eLimitContentsType contents);
    // The highest stage that the heroes would win.
    int Strength();
    int Level(eContentType mode);
    int Affordable(const class LevelPrice& price, int level, int shares = 1);

    void Fight();
    void FightModes();
    void FollowMainQuest();
    void Attempt(const tc_quest& step);
    void Collect();
    void Shop();
    void JoinEvents();
    void MeetOthers();
    void Summon();
    void Train();
    void GrowParty();
    void GrowGear();
    void GrowCollections();
    void Grow();
};
