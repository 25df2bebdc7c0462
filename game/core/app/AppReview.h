// Lets the player rate the game in the store's own dialog, over the running game.
#pragma once

#include "engine/time/Task.h"

struct AppReview {
    // Ends when the player is back in the game. What goes wrong is only logged: the game goes on either way.
    static Task<> ShowInappReviewAsync();
};
