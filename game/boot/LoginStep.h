// The steps of the patch scene, and the kinds of sign-in.
#pragma once

#include "engine/reflect/Enum.h"

// The terms, the sign-in, and then the checks and downloads.
ENUM(eLoginStep, step1, step2, step3)

// How a player signs in. Editor: with an account id that was typed; Max: none is remembered.
ENUM(AuthType, Editor, Google, Apple, Guest, Max)

// Which platform's accounts the device offers. Editor means none, as on a desktop.
ENUM(DeviceAuthType, Editor, AOS, iOS, Max)
