/*
 * Checks when the first layer's camera shows bloom and fogs. `ImageEffectSet` works out the bloom
 * again from the quality, the map and the saved row, so the tests change one of these and call it
 * before they look. A battle's bloom takes effect without that call and lasts until the next one.
 */
#include "effects/bloom.h"

#include <gtest/gtest.h>

#include "effects/fogs.h"
#include "effects/picture_effects.h"
#include "effects/screen_effects.h"
#include "render/layers.h"
#include "runtime/scene.h"
#include "state/save_layout.h"
#include "support/screen.h"

using namespace seirinki;

TEST(Bloom, FollowsMapScriptBattleAndQuality) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    // The camera has its bloom only after `screen_effects_init`, so the reference is taken after
    // that call.
    const Bloom& bloom = *layer_camera(app, 1)->get<Bloom>();

    screen.set_quality(GraphicsQuality::low);
    ImageEffectSet(app);
    EXPECT_FALSE(bloom.is_enabled());

    screen.set_quality(GraphicsQuality::standard);
    set(app, saved::map, 1);
    ImageEffectSet(app);
    EXPECT_TRUE(bloom.is_enabled());
    EXPECT_FLOAT_EQ(bloom.strength, 0.32f);

    MapBloomOff(app);
    ImageEffectSet(app);
    EXPECT_FALSE(bloom.is_enabled())
        << "bloom that was switched off should stay off while the map doesn't change it";
    set(app, saved::bloom_row, 11);
    // A row set in the saved state switches the bloom on again after `MapBloomOff`.
    ImageEffectSet(app);
    EXPECT_TRUE(bloom.is_enabled());
    EXPECT_FLOAT_EQ(bloom.tint.g, 28.0f / 255);
    constexpr int kInvalidRow = 99;
    set(app, saved::bloom_row, kInvalidRow);
    ImageEffectSet(app);
    // A row that doesn't exist isn't an error: the strength is the one that map 1 had before.
    EXPECT_FLOAT_EQ(bloom.strength, 0.32f);

    BtlBloomOn(app, 3);
    EXPECT_FLOAT_EQ(bloom.saturation, 1.2f);
    ImageEffectSet(app);
    EXPECT_FLOAT_EQ(bloom.saturation, 1)
        << "the map should have its own bloom again after the battle";
}

TEST(Bloom, FogsAreRemovedOnMapChangesButNotByLoading) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    const rt::Object& camera = *layer_camera(app, 1);
    const auto fogs = [&] {
        // Adds two truth values, so the result is the number of active fogs, from 0 to 2.
        return camera.get<WhiteFog>()->is_enabled() + camera.get<WaveFog>()->is_enabled();
    };
    for (const bool loaded : {true, false}) {
        // Both fogs are started anew in each pass, so the passes don't depend on each other.
        set_white_fog(app, 50, 0);
        start_wave_fog(app, 1, 100, 20, 5);
        ASSERT_EQ(fogs(), 2);
        clear_scene_effects(app, loaded);
        EXPECT_EQ(fogs(), loaded ? 2 : 0);
    }
}
