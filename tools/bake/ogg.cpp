/*
 * Turns interleaved stereo samples into a complete Ogg Vorbis file in memory. Samples go through
 * the encoder in chunks and come out as blocks, then packets, then pages, whose bytes collect in
 * one string. The headers have to come first and an empty chunk last, since that tells the library
 * that the stream ends.
 */
#include "bake/ogg.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <stdexcept>

namespace bake {
namespace {

/// The encoder's state, released in the correct order.
struct Encoder {
    // The block points to the state and the state to the info, so an encoder must not be copied or
    // moved.
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    std::string bytes;
    enum class Pages { full, all };

    Encoder(int channels, double quality, std::optional<std::size_t> loop_start) {
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, channels, kSoundRate, static_cast<float>(quality)) != 0) {
            throw std::runtime_error("cannot encode");
        }
        vorbis_comment_init(&comment);
        if (loop_start) {
            vorbis_comment_add_tag(&comment, "LOOPSTART", std::to_string(*loop_start).c_str());
        }
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        // The serial number is fixed, because a random one would change the bytes in each run.
        ogg_stream_init(&stream, 1);
        ogg_packet heads[3];
        vorbis_analysis_headerout(&state, &comment, &heads[0], &heads[1], &heads[2]);
        for (ogg_packet& head : heads) ogg_stream_packetin(&stream, &head);
        write_pages(Pages::all);  // the audio has to begin on a new page
    }
    // Goes backwards through the constructor, because the later structures use the earlier ones.
    ~Encoder() {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }

    // A flush also writes a partly filled page, while pageout waits until enough data has
    // gathered.
    void write_pages(Pages which) {
        ogg_page page;
        while (which == Pages::all ? ogg_stream_flush(&stream, &page)
                                   : ogg_stream_pageout(&stream, &page)) {
            bytes.append(reinterpret_cast<char*>(page.header), page.header_len);
            bytes.append(reinterpret_cast<char*>(page.body), page.body_len);
        }
    }
    /// Encodes the samples in the buffer. 0 frames end the file.
    void encode(int frames) {
        vorbis_analysis_wrote(&state, frames);
        // The encoder looks ahead, so one chunk can give no block or several.
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                write_pages(Pages::full);
            }
        }
    }
};

}  // namespace

std::string encode_ogg(const Sound& sound, int channels, double quality,
                       std::optional<std::size_t> loop_start) {
    Encoder encoder(channels, quality, loop_start);
    constexpr std::size_t kChunk = 4096;
    for (std::size_t at = 0; at < sound.frames(); at += kChunk) {
        const std::size_t count = std::min(kChunk, sound.frames() - at);
        // The library lends a buffer for each chunk, with one array per channel.
        float** buffer = vorbis_analysis_buffer(&encoder.state, static_cast<int>(count));
        for (std::size_t i = 0; i < count; ++i) {
            const float left = sound.samples[2 * (at + i)], right = sound.samples[2 * (at + i) + 1];
            buffer[0][i] = channels == 1 ? (left + right) / 2 : left;
            if (channels == 2) buffer[1][i] = right;
        }
        encoder.encode(static_cast<int>(count));
    }
    encoder.encode(0);
    encoder.write_pages(Encoder::Pages::all);
    // A member isn't moved on return by itself. Without std::move, the whole file would be copied.
    return std::move(encoder.bytes);
}

}  // namespace bake
