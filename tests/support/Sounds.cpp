/*
 * Reckons a sine tone as samples between -1 and 1, and packs such samples into the bytes of a WAV
 * or an OGG file, all in memory. The result of Tone fits both packers; they must get the same
 * rate, or the tone changes its pitch and length.
 */
#include "tests/support/Sounds.h"

#include <vorbis/vorbisenc.h>

#include <cmath>
#include <cstdint>
#include <cstring>
#include <numbers>

// The length is rounded to whole samples: 0.5 seconds at 22050 make 11025. The tone has 440 Hz and
// starts at zero.
std::vector<float> Tone(double seconds, int rate, float loudness) {
    std::vector<float> samples(static_cast<std::size_t>(std::lround(seconds * rate)));
    for (std::size_t i = 0; i < samples.size(); i++) {
        samples[i] =
            loudness * static_cast<float>(std::sin(2 * std::numbers::pi * 440 * static_cast<double>(i) / rate));
    }
    return samples;
}

std::string MakeWav(const std::vector<float>& samples, int rate, int channels) {
    std::string wav;
    // Appends the lowest bytes of the value, which come first in memory on a little-endian
    // machine, the order that WAV asks for.
    auto number = [&](std::uint32_t value, int bytes) { wav.append(reinterpret_cast<const char*>(&value), bytes); };
    // Two bytes a sample. The size after "RIFF" counts all that follows it, 36 bytes of header and
    // the data: 100 samples give 200 and 236.
    auto size = static_cast<std::uint32_t>(samples.size() * 2);
    wav += "RIFF", number(36 + size, 4), wav += "WAVEfmt ", number(16, 4);
    // PCM, then the bytes of a second and of one sample in all channels: 176400 and 4 for two
    // channels at 44100.
    number(1, 2), number(channels, 2), number(rate, 4), number(rate * channels * 2, 4), number(channels * 2, 2);
    number(16, 2), wav += "data", number(size, 4);
    // The samples must lie within -1 and 1 to fit 16 bits. -0.5 becomes -16384, stored as 49152,
    // its two's complement.
    for (float sample : samples) number(static_cast<std::uint16_t>(std::lround(sample * 32767)), 2);
    return wav;
}

std::string MakeOgg(const std::vector<float>& samples, int rate) {
    std::string file;
    ogg_stream_state stream;
    ogg_page page;
    auto addPage = [&] {
        file.append(reinterpret_cast<char*>(page.header), page.header_len);
        file.append(reinterpret_cast<char*>(page.body), page.body_len);
    };
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state encoder;
    vorbis_block block;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 1, rate, 0.4f);
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&encoder, &info);
    vorbis_block_init(&encoder, &block);
    ogg_stream_init(&stream, 1);

    ogg_packet headers[3];
    vorbis_analysis_headerout(&encoder, &comment, &headers[0], &headers[1], &headers[2]);
    // The flush below closes the page after the three headers, as Vorbis wants its sound to begin
    // on a fresh one.
    for (auto& header : headers) ogg_stream_packetin(&stream, &header);
    while (ogg_stream_flush(&stream, &page)) addPage();

    // The last, empty piece ends the stream.
    for (std::size_t next = 0, count = 1; count > 0; next += count) {
        // 2500 samples go in as 1024, 1024, 452 and 0. Without samples the first piece is already
        // the empty one.
        count = std::min<std::size_t>(1024, samples.size() - next);
        if (count) {
            std::memcpy(vorbis_analysis_buffer(&encoder, 1024)[0], samples.data() + next, count * sizeof(float));
        }
        vorbis_analysis_wrote(&encoder, static_cast<int>(count));
        // The encoder holds samples back until it has a block, so one piece may yield no block or
        // several.
        while (vorbis_analysis_blockout(&encoder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&encoder, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) addPage();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) addPage();

    // The info goes last, since the encoder refers to it until it is cleared.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}
