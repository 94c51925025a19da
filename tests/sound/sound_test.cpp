/*
 * Runs the game's sound frame by frame and measures what reaches a mixer in memory, so that tests
 * can check timing, fades and volume. Requests such as bgm_req() take effect over the following
 * calls of run_frame(), which updates the requests and the driver and then mixes a sixtieth of a
 * second. Tests compare the loudness of such frames, or set one against a track played alone in a
 * second mixer.
 */
#include "platform/sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <vector>

#include "core/field_phases.h"
#include "runtime/audio/audio.h"
#include "runtime/resources.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

constexpr int kTitleMusic = 0, kBattleMusic = 1, kItemJingle = 14, kCursor = 26;

/// A game whose sound is mixed into memory, frame by frame.
class Sound : public testing::Test {
  protected:
    Sound() {
        game.sys.mem_path = (records / "").string();
        SndDrv::snd_init(game.app, mixer, resources);
        set(game.app, saved::option_music_volume, 100);
        set(game.app, saved::option_effect_volume, 100);
        snd_vol_chg(game.app);
    }

    /// Runs one frame of the game's sound and returns how loud it is.
    double run_frame() {
        // Requests are handled before the driver, and both before mixing, so that a change can
        // reach this frame. record() precedes advance(), so that the recording holds this frame
        // alone.
        bgm_req_ctrl(game.app);
        SndDrv::snd_drv_ctrl(game.app);
        mixer.record();
        mixer.advance(1.0 / 60);
        double power = 0;
        for (const float sample : mixer.recording()) power += sample * sample;
        return std::sqrt(power / static_cast<double>(mixer.recording().size()));
    }
    double run_frames(int count) {
        double sum = 0;
        for (int i = 0; i < count; ++i) sum += run_frame();
        return sum / count;
    }
    /// Compares the sound of the next frame with that of `track`, played alone for `frames` frames.
    /// Returns 0 if they are equal, otherwise how much they differ.
    double difference_from(const char* track, int frames) {
        // Runs the game for one frame, then copies its recording. The other mixer below skips the
        // given number of frames and records the one after them.
        const std::vector<float> heard = (run_frame(), mixer.recording());
        rt::Mixer other;
        rt::Player alone(other);
        alone.set_clip(rt::Clip::load(resources.find(track, ".ogg")));
        alone.set_volume(0.5F);
        alone.play(true);
        for (int i = 0; i < frames; ++i) other.advance(1.0 / 60);
        other.record();
        other.advance(1.0 / 60);
        double difference = 0, power = 0;
        for (std::size_t i = 0; i < std::min(heard.size(), other.recording().size()); ++i) {
            // Squared differences are set against the squared sound: if the game were twice as
            // loud as the lone track, each sample would differ by half of itself and the result
            // would be 0.25.
            difference += std::pow(heard[i] - other.recording()[i], 2);
            power += std::pow(heard[i], 2);
        }
        EXPECT_GT(power, 0);
        return difference / power;
    }

    // Declared first and so destroyed last: the folder outlives the game, which holds its path.
    const TemporaryFolder records;
    TestGame game;
    GameLib& app = game.app;
    rt::Resources resources{assets_folder()};
    rt::Mixer mixer;
};

TEST_F(Sound, EverySoundIsAudible) {
    for (const auto& [no, name] : std::map<int, std::string>{
             {-1, ""},
             {0, "bgm_01"},
             {13, "bgm_14"},
             {14, "jin_01"},
             {97, "se_80"},
             {98, ""},
             {104, "se2_01"},
             {119, "se2_16"},
             {120, "bgm2_01"},
             {160, "se3_01"},
         })
        EXPECT_EQ(sound_name(no), name) << no;
    std::vector<int> all;
    for (int no = 0; no < 256; ++no) {
        if (!sound_name(no).empty()) all.push_back(no);
    }
    for (const int no : all) {
        const auto clip = rt::Clip::load(resources.find("sounds/" + sound_name(no), ".ogg"));
        ASSERT_TRUE(clip) << sound_name(no);
        // Numbers 0 to 13 must last more than 40 seconds; the others need only have some length.
        EXPECT_GT(clip->seconds(), no < 14 ? 40 : 0) << sound_name(no);
        mixer.record();
        rt::Player player(mixer);
        player.play_once(clip);
        mixer.advance(0.5);
        // The span between the lowest and highest sample covers the first half second, so a sound
        // that begins with a longer silence fails.
        const auto [low, high] = std::ranges::minmax(mixer.recording());
        EXPECT_GT(high - low, 0.05) << sound_name(no) << " can hardly be heard";
    }
    const auto sounds = std::filesystem::directory_iterator(assets_folder() + "/sounds");
    // Every name has loaded by now, so if the names are distinct, equal counts mean that no file
    // lacks a number.
    EXPECT_EQ(std::ranges::count(sounds, ".ogg",
                                 [](const auto& file) { return file.path().extension(); }),
              std::ssize(all))
        << "sound_name() should return the name of every sound file";
}

TEST_F(Sound, JingleMutesTheMusicWhichFadesBackIn) {
    bgm_req(app, kTitleMusic);
    const double before = run_frames(60);
    ASSERT_GT(before, 0.01);
    snd_req_sub(app, kItemJingle, kChannelJingle);
    const auto jingle = rt::Clip::load(resources.find("sounds/jin_01", ".ogg"));
    // Stops four frames before the jingle ends, so that the next eight lie around its end: for 2
    // seconds, 116 frames pass and frames 117 to 124 are searched for the quietest.
    run_frames(static_cast<int>(jingle->seconds() * 60) - 4);
    double quietest = 1;
    for (int i = 0; i < 8; ++i) quietest = std::min(quietest, run_frame());
    EXPECT_LT(quietest, before / 20);
    // The first ten frames must be clearly quieter than the music half a second later, which shows
    // a fade and not a jump.
    const double returning = run_frames(10), restored = (run_frames(30), run_frames(60));
    EXPECT_LT(returning, restored * 0.6);
    EXPECT_GT(restored, before / 3);
}

TEST_F(Sound, StoppedJingleRestoresTheMusic) {
    bgm_req(app, kTitleMusic);
    run_frames(30);
    snd_req_sub(app, 16, kChannelJingle);
    run_frames(10);
    // The stop names the effect channel, although the jingle was requested on kChannelJingle.
    snd_stop(app, kChannelEffect);
    run_frames(32);
    EXPECT_GT(run_frames(60), 0.01);
}

TEST_F(Sound, MusicRequestedDuringAJingleWaits) {
    SndDrv::vol_set(app, 1, 0);  // mutes the jingle, so that only the music is measured
    snd_req_sub(app, kItemJingle, kChannelJingle);
    run_frames(30);
    bgm_req(app, kBattleMusic);
    EXPECT_EQ(SndDrv::now_bgm(app), kBattleMusic);
    // now_bgm() already names the new music while it is held back. It must be silent up to frame
    // 90 after the jingle's request and audible after frame 180.
    EXPECT_EQ(run_frames(60), 0);
    run_frames(90);
    EXPECT_GT(run_frames(30), 0.01);
}

TEST_F(Sound, MusicPausesWithoutFocus) {
    bgm_req(app, kTitleMusic);
    run_frames(30);
    for (int i = 0; i < 3; ++i) {
        SndDrv::snd_pause(app);
        // The second pause changes nothing: pauses aren't counted, so a single resume is enough.
        SndDrv::snd_pause(app);
        EXPECT_EQ(run_frames(10), 0);
        snd_req_sub(app, kCursor, kChannelEffect);
        SndDrv::snd_resume(app);
        EXPECT_GT(run_frames(10), 0.001);
    }
    SndDrv::snd_pause(app);
    bgm_req(app, kBattleMusic);
    SndDrv::snd_resume(app);
    EXPECT_EQ(SndDrv::now_bgm(app), kBattleMusic);
    EXPECT_GT(run_frames(30), 0.001);
}

TEST_F(Sound, MutedMusicIsStillRemembered) {
    set(app, saved::option_music_volume, 0);
    bgm_req(app, kBattleMusic);
    // The request is remembered although, at volume 0, no music is playing.
    EXPECT_EQ(game.sys.shared_data.bgm_no, kBattleMusic);
    EXPECT_EQ(SndDrv::now_bgm(app), -1);
    set(app, saved::option_music_volume, 50);
    set(app, saved::sound_muted, 1);
    bgm_req(app, kBattleMusic);
    snd_req_sub(app, kCursor, kChannelEffect);
    EXPECT_EQ(run_frames(5), 0);
}

TEST_F(Sound, MapMusicContinuesAfterABattle) {
    constexpr int kVillage = 4;
    resume_bgm(app, kVillage);
    run_frames(600);
    bgm_req(app, kBattleMusic);
    run_frames(100);
    resume_bgm(app, kVillage);
    run_frames(60);
    // 600 frames before the battle and 60 after it make 660. The 100 battle frames don't count,
    // because the map's music stands still meanwhile.
    EXPECT_LT(difference_from("sounds/bgm_05", 660), 0.25)
        << "the music should continue from the place where it was interrupted";
    bgm_stop(app);
    EXPECT_GT(run_frames(5), 0.001);
    run_frames(40);
    EXPECT_EQ(run_frame(), 0);
}

TEST_F(Sound, NewGameRestartsEveryTrack) {
    bgm_req(app, kTitleMusic);
    run_frames(600);
    start_new_game(app);
    run_frames(60);
    resume_bgm(app, kTitleMusic);  // the world map has the same music
    run_frames(60);
    EXPECT_LT(difference_from("sounds/bgm_01", 60), 0.25)
        << "the music should begin again from its start";
}

TEST_F(Sound, SilentSceneStopsNewMapMusicQuickly) {
    constexpr int kVillage = 4, kScenesFirstWords = 11;
    constexpr float kSoftly = 1.5F;
    resume_bgm(app, kVillage);
    // After 11 frames the music is still faint, so the stop must silence it within five frames.
    // Later, after 120 frames, the same stop must leave it audible for more than 30.
    const double before = run_frames(kScenesFirstWords);
    bgm_stop(app, kSoftly);
    run_frames(5);
    EXPECT_EQ(run_frame(), 0);
    resume_bgm(app, kVillage);
    EXPECT_GT((run_frames(90), run_frames(30)), 5 * before);
    bgm_stop(app, kSoftly);
    run_frames(30);
    EXPECT_GT(run_frame(), 0) << "music that was already audible should fade out slowly";
}

TEST_F(Sound, DelayedMusicStartsOnTime) {
    bgm_req(app, kTitleMusic);
    bgm_req(app, kBattleMusic, 3);
    bgm_req(app, kBattleMusic, 9);  // ignored, because this music is already waiting
    // The delay of 3 counts from the first request: two frames change nothing, the third switches.
    run_frames(2);
    EXPECT_EQ(SndDrv::now_bgm(app), kTitleMusic);
    run_frame();
    EXPECT_EQ(SndDrv::now_bgm(app), kBattleMusic);
    bgm_req(app, kTitleMusic, 5);
    bgm_req(app, kBattleMusic);  // at once: the delayed one is cancelled
    run_frames(8);
    EXPECT_EQ(SndDrv::now_bgm(app), kBattleMusic);
    bgm_stop(app);
    EXPECT_EQ(game.sys.shared_data.bgm_no, -1);
    EXPECT_EQ(SndDrv::last_snd_no(app), kBattleMusic);
}

}  // namespace
