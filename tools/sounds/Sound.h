// Sounds described in text. A definition (see SourceText) names layers that sound together, joined by +. Each layer is a
// wave, what shapes it, and the notes that it plays:
//
//     coin tempo 480 = bell fade 0.5 B5 E6*4
//     boss tempo 150 loop = saw low 900 A2 . A2 C3 repeat 8 + noise fade 0.05 low 8000 . C5 repeat 16
//
// options   tempo 120 (beats a minute)  loop (the end leads back to the start)  loud 0.8 (of the loudest there is)
// waves     sine  triangle  square  saw  string (plucked)  bell  noise
// notes     C4  F#3  Bb5  C4,E4,G4 (together)  . (silence); *2 behind a note is its length in beats
// order     step 0.5 (length of the notes that follow without one)  repeat 4 (all notes of the layer)
//           wait 2 (beats before it starts)  | (end of a bar, for the reader's eye)
// shape     attack 0.01 (seconds until it is loud)  fade 0.4 (seconds until it is nearly gone; without it a note sounds
//           on to its end)  release 0.1 (seconds after its end)  slide -12 (half tones that it moves on its way)
//           low 2000 (nothing brighter than this many hertz)  wide 8 (hundredths of a half tone between two voices)
//           tremble 5 (times a second)  loud 0.5  pan -0.3  room 0.3 (how much it echoes)
#pragma once

#include <string>
#include <vector>

#include "tools/SourceText.h"

struct Sound {
    static constexpr int Rate = 48000;  // the engine's sample rate
    // From -1 to 1.
    std::vector<float> left, right;
};

// Synthesises the sound that a definition describes; throws ContentError.
Sound PlaySound(Definition definition);

// An Ogg Vorbis file; equal sounds give equal bytes.
std::string EncodeOgg(const Sound& sound);
