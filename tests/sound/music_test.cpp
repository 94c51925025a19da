/*
 * Decodes the tracks numbered below 200 whose names start with "bgm" and compares the 800 samples
 * at the end of each with the 800 before its loop start. The loop start comes from a tag in the
 * file. The test subtracts one stretch from the other and limits the loudness of what remains.
 */
#include <gtest/gtest.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>
#include <string_view>
#include <vector>

#include "platform/sound_driver.h"
#include "support/paths.h"

namespace {

constexpr int kCompared = 800;

/// Returns the samples of a piece from a position on, both channels added together.
std::vector<float> samples_at(OggVorbis_File& file, ogg_int64_t position) {
    std::vector<float> samples;
    ov_pcm_seek(&file, position);
    // One read may return fewer samples than asked for, so reading goes on until there are enough.
    // Below, a surplus is cut off and a shortage is filled with zeros.
    while (samples.size() < kCompared) {
        float** channels = nullptr;
        int section = 0;
        const long count = ov_read_float(&file, &channels, kCompared, &section);
        if (count <= 0) break;
        for (long i = 0; i < count; ++i) samples.push_back(channels[0][i] + channels[1][i]);
    }
    samples.resize(kCompared);
    return samples;
}

long loop_start(OggVorbis_File& file) {
    constexpr std::string_view kStart = "LOOPSTART=";
    const vorbis_comment& comments = *ov_comment(&file, -1);
    for (int i = 0; i < comments.comments; ++i) {
        const std::string comment = comments.user_comments[i];
        if (comment.starts_with(kStart)) return std::atol(comment.c_str() + kStart.size());
    }
    return 0;
}

double loudness(const std::vector<float>& samples) {
    double power = 0;
    for (const float sample : samples) power += sample * sample;
    return std::sqrt(power / static_cast<double>(samples.size()));
}

}  // namespace

/// At its end, each piece continues from a position within it. The end must sound like the moment
/// before that position, so that the jump isn't audible.
TEST(Music, EveryTrackLoopsSmoothly) {
    for (int no = 0; no < 200; ++no) {
        const std::string name = seirinki::sound_name(no);
        if (!name.starts_with("bgm")) continue;
        SCOPED_TRACE(name);
        OggVorbis_File file;
        ASSERT_EQ(
            ov_fopen((std::string(assets_folder() + "/sounds/") + name + ".ogg").c_str(), &file),
            0);
        const long start = loop_start(file);
        // Without a LOOPSTART tag the start is 0, which fails here. A start above 800 also keeps
        // the position sought below positive.
        ASSERT_GT(start, kCompared);
        const std::vector<float> end = samples_at(file, ov_pcm_total(&file, -1) - kCompared);
        std::vector<float> difference = samples_at(file, start - kCompared);
        for (int i = 0; i < kCompared; ++i) difference[i] -= end[i];
        // The limit is a fifth of the end's loudness, but at least 0.003 for quiet endings: 0.1
        // allows 0.02, while 0.01 allows 0.003.
        EXPECT_LT(loudness(difference), std::max(0.2 * loudness(end), 0.003));
        ov_clear(&file);
    }
}
