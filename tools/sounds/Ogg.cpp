/*
 * Encodes a stereo sound as an Ogg Vorbis file held in a string. Samples go into the analysis
 * state in steps, come out as blocks, become packets and are gathered into pages, which `append`
 * adds to the file. The header packets have to come before any sound.
 */
#include <vorbis/vorbisenc.h>

#include "engine/Common.h"
#include "tools/sounds/Sound.h"

static constexpr float Quality = 0.25f;  // of -0.1 to 1

std::string EncodeOgg(const Sound& sound) {
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, Sound::Rate, Quality)) throw std::runtime_error("can't encode a sound");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    // The number of a stream is usually random; a fixed one keeps the bytes equal.
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    std::string file;
    ogg_page page;
    auto append = [&] {
        file.append(reinterpret_cast<char*>(page.header), page.header_len);
        file.append(reinterpret_cast<char*>(page.body), page.body_len);
    };
    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    // Flushing after the three headers ends their page, since Vorbis wants the sound to begin on a
    // fresh one.
    for (auto& packet : packets) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page)) append();

    constexpr size_t Step = 4096;
    // The <= gives the end its own round when no samples are left over: 8192 samples take rounds
    // at 0 and 4096, then an empty one at 8192 that only closes the stream. An empty sound is
    // closed in the same way.
    for (size_t at = 0; at <= sound.left.size(); at += Step) {
        size_t count = std::min(Step, sound.left.size() - at);
        if (count > 0) {
            float** buffer = vorbis_analysis_buffer(&state, int(count));
            std::copy_n(&sound.left[at], count, buffer[0]);
            std::copy_n(&sound.right[at], count, buffer[1]);
            vorbis_analysis_wrote(&state, int(count));
        }
        // Nothing more to come: the encoder closes the stream.
        if (at + Step > sound.left.size()) vorbis_analysis_wrote(&state, 0);
        // Takes out every block that is ready before more samples go in.
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) append();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) append();

    // Cleared in reverse order, since the state refers to `info`.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}
