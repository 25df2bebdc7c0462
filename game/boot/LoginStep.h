// The way into the game, as the patch scene leads the player along it.
#pragma once

#include "engine/reflect/Enum.h"

// The terms, the sign-in, and then the checks and downloads.
ENUM(eLoginStep, step1, step2, step3)

// How a player signs in. Editor: with an account id that was typed; Max: none is remembered.
ENUM(AuthType, Editor, Google, Apple, Guest, Max)

// Whose accounts the device offers. Editor: nobody's, as on a desktop.
ENUM(DeviceAuthType, Editor, AOS, iOS, Max)
