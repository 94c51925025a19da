/*
 * Plays real sound files through the mixer and judges the mixed samples by two numbers, the
 * loudest sample and the steepest step. Most tests advance the mixer by hand in frames of a
 * sixtieth of a second, which makes time independent of the machine. One test uses a sound device
 * instead, and the last one plays damaged files.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "runtime/audio/audio.h"
#include "support/paths.h"

namespace {

constexpr double kFrame = 1.0 / 60;
const std::filesystem::path kSounds = std::filesystem::path(assets_folder()) / "sounds";

/// Mixes this many seconds into memory and returns the samples.
std::vector<float> mix(rt::Mixer& mixer, double seconds) {
    // Each call starts a new recording, so the result holds only the samples of this call. The
    // time is rounded up to whole frames: `kFrame` itself gives exactly one.
    mixer.record();
    for (double elapsed = 0; elapsed < seconds; elapsed += kFrame) mixer.advance(kFrame);
    return mixer.recording();
}

float peak_volume(const std::vector<float>& samples) {
    float loudest = 0;
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    return loudest;
}

/// Returns the largest step between two samples of the same channel, which shows clicks.
float max_step(const std::vector<float>& samples) {
    float steepest = 0;
    // The samples of the two channels alternate, so the previous one of the same channel is two
    // places back. Fewer than three samples give 0.
    for (std::size_t i = 2; i < samples.size(); ++i) {
        steepest = std::max(steepest, std::abs(samples[i] - samples[i - 2]));
    }
    return steepest;
}

TEST(Mixer, ClipPlaysForItsFullLength) {
    rt::Mixer mixer;
    rt::Player player(mixer);
    const auto clip = rt::Clip::load(kSounds / "jin_01.ogg");
    ASSERT_TRUE(clip);
    player.play_once(clip);
    double lasted = 0;
    // The limit of 20 s ends the loop if the clip never stops. The time is counted in whole
    // frames, hence the tolerance of two frames below.
    for (; player.is_playing() && lasted < 20; lasted += kFrame) mixer.advance(kFrame);
    EXPECT_NEAR(lasted, clip->seconds(), 2 * kFrame);
    EXPECT_EQ(peak_volume(mix(mixer, 0.1)), 0);
}

TEST(Mixer, MusicRepeatsWithoutAGapOrClick) {
    rt::Mixer mixer;
    rt::Player player(mixer);
    player.set_clip(rt::Clip::load(kSounds / "bgm_09.ogg"));
    ASSERT_TRUE(player.clip());
    player.play(true);
    const double end = player.clip()->seconds();
    // Goes to about 1 s before the end. The next 0.9 s serve as the measure, and the 0.2 s after
    // them reach from about 0.1 s before the seam to 0.1 s after it.
    mix(mixer, end - 1);
    const std::vector<float> before = mix(mixer, 0.9), seam = mix(mixer, 0.2);
    EXPECT_GT(peak_volume(seam), peak_volume(before) / 8);
    EXPECT_LT(max_step(seam), 2 * max_step(before) + 0.01f);
    EXPECT_TRUE(player.is_playing());
}

TEST(Mixer, VolumeChangesGradually) {
    rt::Mixer mixer;
    rt::Player player(mixer);
    player.set_clip(rt::Clip::load(kSounds / "bgm_01.ogg"));
    player.play(true);
    // The second value reads the recording that the first one has just made, so their order
    // matters.
    const float full = peak_volume(mix(mixer, 1)), steps = max_step(mixer.recording());
    player.set_volume(0.25f);
    // A sudden change of volume would show as a steep step in the very next frame. The peak is
    // measured afterwards over a whole second, where a quarter of the volume has to stay below
    // half.
    EXPECT_LT(max_step(mix(mixer, kFrame)), steps * 1.5f);
    EXPECT_LT(peak_volume(mix(mixer, 1)), full / 2);
    player.stop();
    // Stopping fades out as well, so this frame may still hold sound, and silence is expected only
    // after it.
    EXPECT_LT(max_step(mix(mixer, kFrame)), steps * 1.5f);
    EXPECT_EQ(peak_volume(mix(mixer, 0.2)), 0);
}

/// With a sound device, sounds play in real time and not frame by frame, even if the device only
/// appeared while the game was paused.
TEST(Mixer, SoundDevicePlaysInRealTime) {
    // SDL has no driver of this name, so the device can't be opened at first. Its "dummy" driver
    // needs no hardware, and resuming after the pause has to try again.
    setenv("SDL_AUDIODRIVER", "none yet", 1);
    rt::Mixer mixer(rt::Mixer::Output::device);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    mixer.set_paused(true);
    mixer.set_paused(false);
    rt::Player player(mixer);
    player.play_once(rt::Clip::load(kSounds / "se_09.ogg"));
    EXPECT_TRUE(player.is_playing());
    // Nothing calls `advance` here, so the sound can end only through the device. The wait is
    // limited to about 5 s.
    for (int i = 0; i < 1000 && player.is_playing(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_FALSE(player.is_playing());
}

TEST(Mixer, DamagedSoundsAreRefusedOrEndQuietly) {
    EXPECT_FALSE(rt::Clip::load(kSounds / "none.ogg"));
    EXPECT_FALSE(rt::Clip::from_bytes({}, "empty"));
    const rt::Bytes whole = rt::read_file(kSounds / "se_27.ogg").bytes;
    ASSERT_FALSE(whole.empty());
    for (std::size_t at = 0; at < whole.size(); at += 97) {
        rt::Bytes damaged = whole;
        // The step of 97 is odd, so the two kinds of damage alternate: at 97 the file is cut to 97
        // bytes, at 194 one byte has all its bits inverted.
        if (at % 2) {
            damaged.resize(at);
        } else {
            damaged[at] ^= std::byte{0xff};
        }
        rt::Mixer mixer;
        rt::Player player(mixer);
        // The clip may be null if the bytes were refused, and the player has to cope with that as
        // well.
        player.play_once(rt::Clip::from_bytes(std::move(damaged), "damaged"));
        mix(mixer, 0.3);
    }
}

}  // namespace
