// While one of these lives, new players get straight to the fight: they have heard the story and steered a hero.
#pragma once

class SkippedOpening {
public:
    SkippedOpening();
    ~SkippedOpening();
    SkippedOpening(const SkippedOpening&) = delete;
};
