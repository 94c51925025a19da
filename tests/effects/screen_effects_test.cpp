/*
 * Requests full-screen effects, steps them frame by frame and checks either the values on the
 * camera's components or the pixels of the rendered picture. Requests set a target and a duration,
 * and each ImageEffect::Draw moves the effect one step towards it. The vignette tests add the
 * map's own dark edges, which compete with those of a scene. The last tests cover the dissolve
 * that blends earlier frames into the current one when people appear or vanish, and the cases in
 * which it must stay out.
 */
#include "effects/screen_effects.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "effects/bloom.h"
#include "effects/fogs.h"
#include "effects/map_weather.h"
#include "field/actors/character_flags.h"
#include "field/map/views.h"
#include "render/shapes.h"
#include "script/scene_flags.h"
#include "support/reference_picture.h"
#include "support/screen.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

constexpr std::uint32_t kWhite = 0xffffffff, kBlack = 0xff000000;

// The camera of layer 1 is looked up after the base RenderedGame has been built and before the
// constructor's body runs. The reference is then shared by the tests.
struct ScreenEffects : testing::Test, RenderedGame {
    rt::Object& camera = *layer_camera(app, 1);
    ScreenEffects() { screen_effects_init(app); }

    // Switches on a component directly, without a request, and returns it for further settings.
    // The component must already be on the camera, as the pointer is used unchecked.
    template <class T>
    T& enable_effect() {
        T& effect = *camera.get<T>();
        effect.set_enabled(true);
        return effect;
    }
};

}  // namespace

TEST_F(ScreenEffects, ReachTheirStrengthInTimeAndStopAtZero) {
    Twirl& twirl = *camera.get<Twirl>();
    // A strength of 90 in 30 frames means 3 per frame, hence 30 after ten frames. The 25 frames
    // that follow go past the end, and the angle must stay at exactly 90.
    ImageEffect::Request(app, ScreenEffect::twirl, 1, 90, 30);
    for (int i = 0; i < 10; ++i) ImageEffect::Draw(app);
    EXPECT_FLOAT_EQ(twirl.angle, 30);
    for (int i = 0; i < 25; ++i) ImageEffect::Draw(app);
    EXPECT_EQ(twirl.angle, 90);
    EXPECT_TRUE(twirl.is_enabled());
    // Reaching a strength of zero also switches the component off, so it costs nothing more to
    // draw.
    ImageEffect::Request(app, ScreenEffect::twirl, 1, 0, 5);
    for (int i = 0; i < 6; ++i) ImageEffect::Draw(app);
    EXPECT_FALSE(twirl.is_enabled());
    // A request with no strength and no duration still switches sepia on, at once and without a
    // Draw. ResetVortex has to end it too, not just the vortex.
    ImageEffect::Request(app, ScreenEffect::sepia, 1, 0, 0);
    EXPECT_TRUE(camera.get<SepiaTone>()->is_enabled());
    ResetVortex(app);
    EXPECT_FALSE(camera.get<SepiaTone>()->is_enabled());
}

TEST(SplitView, KeepsTheSpeedOfScreenEffects) {
    Game game;
    game.go_to_village();
    show_views(game.app, 0, 1);
    // 60 in 60 frames is 1 per frame, so 30 frames give about 30. If every view advanced the
    // effect, two views would bring it to 60.
    ImageEffect::Request(game.app, ScreenEffect::twirl, 1, 60, 60);
    game.run_frames(30);
    EXPECT_NEAR(layer_camera(game.app, 1)->get<Twirl>()->angle, 30, 2);
}

/// A cave has dark edges of its own. The dark edges of a scene replace them, and they come back
/// afterwards.
TEST_F(ScreenEffects, VignetteOfTheMapReturnsAfterAScene) {
    const Vignette& edges = *camera.get<Vignette>();
    // Lets the map and the scene settle their edges in each frame, then reports the visible
    // strength. Disabled edges count as 0, whatever intensity they still hold.
    const auto run_frames = [&](int count) {
        for (int i = 0; i < count; ++i) ImageEffectSet(app), ImageEffect::Draw(app);
        return edges.is_enabled() ? edges.intensity : 0;
    };
    MapAtmosphere::add_vignette(app, {0, 0, 0, 3000, 3000}, 1);
    // The map's edges are drawn only at high quality. At standard quality the same area yields
    // nothing.
    set_quality(GraphicsQuality::standard);
    EXPECT_EQ(run_frames(1), 0);
    set_quality(GraphicsQuality::high);
    EXPECT_FLOAT_EQ(run_frames(1), 0.35F);
    // Requests give the strength in hundredths, so 80 becomes 0.8. Twelve frames leave two to
    // spare after the ten of the change.
    ImageEffect::Request(app, ScreenEffect::vignette, 1, 80, 10);
    EXPECT_FLOAT_EQ(run_frames(12), 0.8F);
    // A scene's request for 0 leads back to the map's 0.35, not to a picture without edges.
    ImageEffect::Request(app, ScreenEffect::vignette, 1, 0, 10);
    EXPECT_FLOAT_EQ(run_frames(12), 0.35F);
    // The scene ends after 30 of the 240 frames. The 260 frames that follow would be enough for
    // the abandoned request to reach 0.75 if End had left it running.
    ImageEffect::Request(app, ScreenEffect::vignette, 1, 75, 240);
    run_frames(30);
    ImageEffect::End(app);
    EXPECT_FLOAT_EQ(run_frames(260), 0.35F)
        << "when the scene ends, the screen should have the place's own dark edges again";
    MapAtmosphere::clear(app);
    EXPECT_EQ(run_frames(1), 0);
    // This scene runs where the map has no edges, so there is nothing to return to when it ends.
    // The area added later must still take effect.
    ImageEffect::Request(app, ScreenEffect::vignette, 1, 80, 0);
    run_frames(2);
    ImageEffect::End(app);
    run_frames(5);
    MapAtmosphere::add_vignette(app, {0, 0, 0, 3000, 3000}, 1);
    EXPECT_FLOAT_EQ(run_frames(30), 0.35F)
        << "after a scene, the screen should have the dark edges of the next place";
}

/// Shows the same picture nine times, each time with a different effect.
TEST_F(ScreenEffects, MatchTheReferenceImage) {
    const std::function<void()> effects[] = {
        [&] { enable_effect<Twirl>().angle = 120; },
        [&] { enable_effect<Vortex>().angle = 40; },
        [&] { enable_effect<Vignette>().intensity = 0.35f, camera.get<Vignette>()->blur = 1; },
        [&] { enable_effect<SepiaTone>(); },
        [&] { enable_effect<InvertColor>(); },
        [&] { enable_effect<HeatFog>().power = 1; },
        [&] { enable_effect<WhiteFog>().FadeIn(0, 1); },
        [&] { enable_effect<WaveFog>().SetParamater(0x8040c0, 1.2f, 20, 0.005f); },
        [&] { enable_effect<FadeShader>().FadeIn(4); },
    };
    // Collects the nine pictures at a quarter of their width and height, three in a row. Picture 5
    // starts at x = 2 * 284 = 568 and y = 1 * 160 = 160.
    rt::Image all(3 * 284, 3 * 160);
    for (int i = 0; i < 9; ++i) {
        effects[i]();
        for (int y = 0; y < 10; ++y) {
            for (int x = 0; x < 16; ++x) {
                // The colour byte below alpha grows by 12 per column and the next one by 18 per
                // row. They reach at most 212 and 210, so neither carries over into its neighbour.
                const std::uint32_t colour = 0xff203060u + x * 0x0c0000u + y * 0x1200u;
                fillRectRGB(app, x * 71, y * 64, 66, 59, (x + y) % 3 ? colour : 0xffe0b050u);
            }
        }
        const rt::Image frame = render_frame();
        for (int y = 0; y < 160; ++y) {
            for (int x = 0; x < 284; ++x) {
                all.at(i % 3 * 284 + x, i / 3 * 160 + y) = frame.at(x * 4, y * 4);
            }
        }
        // Switches the effect off again, since the next picture must show its own effect alone.
        ResetVortex(app);
    }
    expect_reference_image("effects", "screen_effects", all);
}

TEST_F(ScreenEffects, TrailRotatesEarlierFrames) {
    Trail& trail = enable_effect<Trail>();
    trail.strength = 0.8F;
    trail.rotation = 90;
    const auto draw_square = [&](std::uint32_t colour) {
        fillRectRGB(app, 0, 0, 1136, 640, kBlack);
        // The square's centre is at (768, 320), 200 to the right of the middle of the screen. Half
        // a turn takes it to (368, 320), where the trail is looked for.
        fillRectRGB(app, 748, 300, 40, 40, colour);
        return render_frame();
    };
    draw_square(kWhite);
    const rt::Image later = draw_square(kBlack);
    EXPECT_EQ(later.at(768, 320).r, 0);
    EXPECT_GT(later.at(368, 320).r, 100)
        << "the earlier white square should have left a trail here, turned by 90 degrees in each "
           "of the two frames that `show` draws";
    ResetVortex(app);
    // This black frame is drawn with the trail off. Any light found after switching it on again
    // could only come from before the reset.
    draw_square(kBlack);
    trail.set_enabled(true);
    const rt::Image anew = draw_square(kBlack);
    EXPECT_EQ(anew.at(368, 320).r, 0) << "`ResetVortex` should have removed the earlier trail";
}

/// When a scene ends, its people fade out instead of vanishing from one frame to the next.
TEST_F(ScreenEffects, SceneCharactersFadeOut) {
    // Draws one frame filled with a single colour and reads one pixel of it. Any value other than
    // the colour's own comes from blending with earlier frames.
    const auto brightness = [&](std::uint32_t colour) {
        fillRectRGB(app, 0, 0, 1136, 640, colour);
        ImageEffect::Draw(app);
        return render_frame().at(500, 300).r;
    };
    app.sys->layer_zoom[1] = 1;
    app.scr_msg_idx = 0;
    set(app, scene_cast_id, 3);
    brightness(kWhite);
    EXPECT_EQ(brightness(kWhite), 255);
    set(app, scene_cast_id, 0);
    // The two values are computed in this order, so the second belongs to the following frame and
    // must already be darker.
    const int at_first = brightness(kBlack), later = brightness(kBlack);
    EXPECT_GT(at_first, 200);
    EXPECT_LT(later, at_first);
    for (int i = 0; i < 15; ++i) brightness(kBlack);
    EXPECT_EQ(brightness(kBlack), 0);
    // If the screen is filled with a colour or has just shown a battle, people appear and vanish
    // without a fade. Otherwise the filled screen or the battle would be blended into the next
    // frames.
    set(app, saved::screen_fill, 1);
    set(app, scene_cast_id, 3);
    // The frames before were black. Full white at once proves that nothing of them was blended in.
    EXPECT_EQ(brightness(kWhite), 255);
    set(app, saved::screen_fill, 0);
    // With this count running, the white frame before must not show through, although the cast
    // changes just as it did above.
    app.after_battle_fade_frames = 24;
    set(app, scene_cast_id, 0);
    EXPECT_EQ(brightness(kBlack), 0)
        << "the picture from before the battle shouldn't be blended in";
}

/// In a window of another shape, the black bars beside the view aren't blended into it when the
/// view widens.
TEST(Dissolving, IgnoresTheBarsBesideTheView) {
    RenderedGame screen(1024, 768);
    screen_effects_init(screen.app);
    // Returns the darkest pixel of the middle column, as a single dark row is enough to betray a
    // blended bar. Rows 100 to 667 leave out the top and bottom 100 of the window's 768.
    const auto darkest_brightness = [&](int people, float zoom) {
        set(screen.app, scene_cast_id, people);
        screen.sys.layer_zoom[1] = zoom;
        fillRectRGB(screen.app, 0, 0, 1136, 640, kWhite);
        ImageEffect::Draw(screen.app);
        const rt::Image frame = screen.render_frame();
        int min_brightness = 255;
        for (int y = 100; y < 668; ++y)
            min_brightness = std::min<int>(min_brightness, frame.at(512, y).r);
        return min_brightness;
    };
    screen.app.scr_msg_idx = 0;
    darkest_brightness(3, 1.5F);
    EXPECT_EQ(darkest_brightness(3, 1.5F), 255);
    // The people leave and the zoom falls in the same frame, so the blended earlier picture was
    // taken at another zoom.
    EXPECT_EQ(darkest_brightness(0, 1.2F), 255);
    // Without this check the test would also pass if no blending had taken place at all.
    EXPECT_GT(layer_camera(screen.app, 1)->get<Dissolve>()->previous_opacity, 0);
}

/// When an invisible place (a cell that only reacts to the party) is switched off, nothing fades
/// out. Otherwise a character who walks meanwhile would be seen twice.
TEST_F(ScreenEffects, RemovingInvisibleCharactersCausesNoFade) {
    constexpr int kCharacter = 5, kPerson = 3, kPlace = 0;
    // Shows the character over white for twenty frames, removes it and returns the brightness of
    // the first black frame. A high value means that the white frame is fading out, 0 that no fade
    // began.
    const auto remaining_brightness = [&](int image) {
        const auto brightness = [&](std::uint32_t colour) {
            fillRectRGB(app, 0, 0, 1136, 640, colour);
            ImageEffect::Draw(app);
            return render_frame().at(500, 300).r;
        };
        app.gchr_image_num[kCharacter] = static_cast<std::int16_t>(image);
        app.gchr_alpha[kCharacter] = 100;
        set_flags(app, kCharacter, character_flag::in_use);
        for (int i = 0; i < 20; ++i) brightness(kWhite);
        app.gchr_flg[kCharacter] = 0;
        return brightness(kBlack);
    };
    app.sys->layer_zoom[1] = 1;
    app.scr_msg_idx = 0;
    app.eveChrCnt = kCharacter + 1;
    EXPECT_GT(remaining_brightness(kPerson), 200);
    EXPECT_EQ(remaining_brightness(kPlace), 0);
}

/// While people fade, the area around the leader is left out of the blending only if the leader
/// walks. If the leader stands still, this area would cut off parts of people nearby, such as their
/// heads.
TEST_F(ScreenEffects, OnlyAWalkingLeaderIsExcludedFromTheFade) {
    const int leader = app.plyIdx = 0;
    app.eveChrCnt = 1;
    app.gchr_alpha[leader] = 100;
    set_flags(app, leader, character_flag::in_use);
    app.sys->layer_zoom[1] = 1;
    app.scr_msg_idx = 0;
    // This frame without a cast comes first, so that the cast set next counts as a change and
    // starts a fade.
    ImageEffect::Draw(app);
    set(app, scene_cast_id, 3);
    ImageEffect::Draw(app);
    const Dissolve& dissolve = *camera.get<Dissolve>();
    // The area would also be empty if nothing were fading, so the fade itself has to be certain
    // first.
    ASSERT_GT(dissolve.previous_opacity, 0);
    EXPECT_EQ(dissolve.leader_half_size.x, 0);
    // A changed position between two Draws is what makes the leader count as walking.
    app.gchr_x[leader] += 8;
    ImageEffect::Draw(app);
    EXPECT_GT(dissolve.leader_half_size.x, 0);
}
