// What a clock that was ahead leaves behind. Once it has been corrected, the dates that it gave would hold a player up
// until it has caught up with them: no step on the attendance board, no spin, an expedition that hasn't begun.
#pragma once

class Caller;

// Bounds all dates of a player with which the clock is compared. What has happened counts as happening now, and what
// lies ahead does so by no more than it can. What was taken while the clock was ahead was taken in the current day or
// week, and the next one begins when it is due.
void BoundDates(Caller& caller);
