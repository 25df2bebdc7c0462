// The events that run for a limited time.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/EventCalls.h"

namespace Network {

// Fetches the events that run and how far the player is in each.
Sent<GetFixedTimeEventRes> SendGetFixedTimeEvent(bool background = false);
// Stores the list of running events from the timer's reply. That reply has no progress, so the progress is fetched if
// an event is new.
void TakeRunningEvents(const Records<FixedTimeEventInfo>& events);
// The same for the rate-up summons. One that has begun since starts with no points, even if the player has old ones.
void TakeRunningRateUps(const Records<RateUpSummonEventInfo>& events);

// Draws prizes of the lottery. The page shows them after its animation.
Sent<SummonRandomShopRes> SendSummonRandomShop(int buy_count);

// Spends letters on a word, or turns them into the event's coins.
Sent<AlphabetEventRewardRes> SendAlphabetReward(int tid);
Sent<DecomposeAlphabetRes> SendDecomposeAlphabet(eSubTypeResource type, int count);

// Rolls the dice. The board shows the prize once the pawn has arrived.
Sent<UseMarbleDiceRes> SendUseMarbleDice(bool use_ads, bool use_ticket);
// Claim the reward for a number of laps, and for a number of rolls.
Sent<ReceiveMarbleFinishRewardRes> SendReceiveMarbleFinishReward(int tid);
Sent<ReceiveUseMarbleDiceRewardRes> SendReceiveUseMarbleDiceReward(int tid);

// Opens a chest on the player's current `level`. The page shows the prize once the chest has opened.
Sent<OpenTreasureBoxRes> SendOpenTreasureBox(int level, int index);
Sent<NextTreasureLevelRes> SendNextTreasureLevel(int level);

// Pays for a run of the card stage, and starts it.
Sent<EnterEventZedadaRes> SendEnterEventZedada(bool use_ads);
// Reports the cards collected in that run. Whatever the outcome, the caller must return to the basic stage.
Sent<UseZedadaCoinRes> SendUseZedadaCoin(int normal, int flex);

}  // namespace Network
