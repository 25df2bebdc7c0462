// How the program's heap takes memory from the system and gives it back. Pictures are unpacked and freed all the time, and
// the system takes longer to hand out a fresh megabyte than we take to fill it.
#pragma once

#include "engine/time/Task.h"

namespace Heap {

// Large blocks go back to the system as soon as they are freed. Smaller ones are kept to be used again.
void Tune();

// Takes the memory for the next pictures ahead of time, a little in each frame, so that no screen has to wait for it.
Task<> Reserve();

}  // namespace Heap
