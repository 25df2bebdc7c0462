// Sound files made on the spot.
#pragma once

#include <string>
#include <vector>

// A tone with a peak of `loudness`, one channel.
std::vector<float> Tone(double seconds, int rate, float loudness = 0.5f);

// 16-bit WAV file.
std::string MakeWav(const std::vector<float>& samples, int rate, int channels = 1);

// OGG Vorbis file with one channel.
std::string MakeOgg(const std::vector<float>& samples, int rate);
