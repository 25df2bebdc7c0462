// While one of these exists, new players start straight in the fight: the story and the steering tutorial count as
// done.
#pragma once

class SkippedOpening {
public:
    SkippedOpening();
    ~SkippedOpening();
    SkippedOpening(const SkippedOpening&) = delete;
};
