/*
 * Queues effect requests and steps battle frames to see when effects start, end and give back what
 * they changed. The fixture prepares a rendered game, and its frame helper advances the requests
 * and then the scene, where a running effect can be found by name. The tests of waiting times,
 * item drops and positions call their functions directly and need no frames. Auras are driven by
 * the scene's own frames.
 */
#include "effects/requests.h"

#include <gtest/gtest.h>

#include "battle/flow/enemy_areas.h"
#include "battle/positions.h"
#include "effects/auras.h"
#include "effects/battle_effects.h"
#include "effects/effect_book.h"
#include "effects/screen_effects.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/save_layout.h"
#include "support/screen.h"

using namespace seirinki;

namespace {

// With btl_ply_max at 6, battler numbers from 6 upwards are enemies, as the tests below use them.
struct EffectRequests : testing::Test, RenderedGame {
    EffectRequests() {
        screen_effects_init(app);
        efe_all_reset(app);
        app.btl_ply_max = 6;
        set(app, saved::option_battle_effects, 1);
    }
    /// Runs one frame of a battle's effects.
    void run_effects_frame() {
        efe_control(app);
        draw_req_effect(app);
        machine.run_frame();
    }
    bool is_visible(const char* name) { return machine.scene.find(name) != nullptr; }
};

}  // namespace

TEST_F(EffectRequests, StartAfterTheirDelayAndAreCountedUntilFinished) {
    app.battle_efe_idx =
        static_cast<std::int16_t>(effect_request_sub(app, {.effect_id = 0, .wait = 3}));
    // A wait of 3 uses up three frames, so the object appears in the fourth.
    for (int i = 0; i < 3; ++i) run_effects_frame();
    EXPECT_FALSE(is_visible("effect 0"));
    run_effects_frame();
    EXPECT_TRUE(is_visible("effect 0"));
    EXPECT_EQ(sys.req_efe_idx, 1);
    EXPECT_FALSE(IsBtlEffectDrawEnd(app));
    for (int i = 0; i < 60; ++i) run_effects_frame();
    EXPECT_FALSE(is_visible("effect 0"));
    // Once the effect has run out, both the running count and the number of held requests must be
    // back at zero.
    EXPECT_EQ(sys.req_efe_idx, 0);
    EXPECT_TRUE(IsBtlEffectDrawEnd(app));
    EXPECT_EQ(sys.shared_data.effect_req_cnt, 0);
}

TEST_F(EffectRequests, RunFasterInFasterBattles) {
    // At speed 3 a wait of 9 is over after 9 / 3 = 3 frames, and the fourth shows the effect.
    sys.ply_speed = 3;
    effect_request_sub(app, {.effect_id = 5, .wait = 9});
    for (int i = 0; i < 4; ++i) run_effects_frame();
    EXPECT_TRUE(is_visible("effect 5"));
    for (int i = 0; i < 24; ++i) run_effects_frame();
    EXPECT_FALSE(is_visible("effect 5"));
}

TEST_F(EffectRequests, ResetRequestsAreNotCounted) {
    effect_request_sub(app, {.effect_id = 0});
    run_effects_frame();
    efe_all_reset(app);
    effect_request_sub(app, {.effect_id = 787});  // this effect lasts longer than 50 frames
    for (int i = 0; i < 50; ++i) run_effects_frame();
    // Only the request made after the reset may count. The one that was running before it must not
    // raise this to 2.
    EXPECT_EQ(sys.req_efe_idx, 1);
}

TEST_F(EffectRequests, OverlappingEffectsRestoreTheirTargets) {
    constexpr int kEnemies[]{6, 7};
    sys.game_btl_flg = true;
    for (const int enemy : kEnemies) {
        model_data_read(app, BtlChrObjIdxGet(app, enemy), "mon/mon01");
        ASSERT_TRUE(model_object(app, BtlChrObjIdxGet(app, enemy)));
    }
    // Both enemies use the same model, so the size of the first, taken before any effect, serves
    // for both.
    const Vec3 size = model_object(app, BtlChrObjIdxGet(app, kEnemies[0]))->scale();
    const int shrinking_effect = effect_library(app)->id_of("dark-2");
    // After 40 frames the first effects are still shrinking the enemies when the second pair is
    // requested. If a new effect took the shrunken size for the original, the enemies would stay
    // small after the 300 frames of the second round.
    for (const int frames : {40, 300}) {
        for (const int enemy : kEnemies) {
            effect_request_sub(app, {.effect_id = shrinking_effect, .battler = enemy});
        }
        for (int i = 0; i < frames; ++i) run_effects_frame();
        for (const int enemy : kEnemies) {
            const Vec3 now = model_object(app, BtlChrObjIdxGet(app, enemy))->scale();
            EXPECT_EQ(now == size, frames == 300) << enemy;
        }
    }
}

TEST_F(EffectRequests, AreLimitedToTwoHundred) {
    for (int i = 0; i < 200; ++i) EXPECT_EQ(effect_request_sub(app, {.effect_id = 0}), i);
    // The indices 0 to 199 are handed out in order. A full table answers with -1 and its count
    // stays at 200.
    EXPECT_EQ(effect_request_sub(app, {.effect_id = 0}), -1);
    EXPECT_EQ(sys.shared_data.effect_req_cnt, 200);
}

TEST_F(EffectRequests, TargetsAreHitOneAfterTheOther) {
    // Target 3 comes twice and -1 names nobody. Only a new target adds 10 to the wait, so 3 gets
    // 0, 1 gets 10 and 0 gets 20.
    const int targets[] = {3, 1, 3, -1, 0};
    std::copy(std::begin(targets), std::end(targets), app.btl_tag_set_tbl.begin());
    app.tag_set_idx_max = 5;
    BtlEffectWaitSet(app);
    EXPECT_EQ(app.btl_req_wait_time[3], 0);
    EXPECT_EQ(app.btl_req_wait_time[1], 10);
    EXPECT_EQ(app.btl_req_wait_time[0], 20);
}

TEST_F(EffectRequests, ItemDropsHaveEffectsByRarity) {
    EXPECT_EQ(BtlDropItemEffectNoGet(88, 2), 402);
    EXPECT_EQ(BtlDropItemEffectNoGet(89, 0), 451);
    EXPECT_EQ(BtlDropItemEffectNoGet(330, 1), 481);
}

TEST_F(EffectRequests, AttackersStopOneStepInFrontOfTheTarget) {
    app.btl_chr_width.fill(40);
    // With 0 as the last argument the place lies 0.71 to the right of the given x, y becomes 0 and
    // z is kept. From x = 9 this would give 9.71, but the result is 7.
    EXPECT_EQ(btl_chr_ippo_temae_get(app, {2, 1, 9}, 0), Vec3(2.71f, 0, 9));
    EXPECT_EQ(btl_chr_ippo_temae_get(app, {9, 1, 9}, 0), Vec3(7, 0, 9));
    EXPECT_EQ(btl_chr_ippo_temae_get(app, {2, 1, 9}, 6), Vec3(2 - 1.21f, 0, 9));
    app.btl_chr_size[6] = enemy_size::giant;
    // For a giant, x starts from 1.76 instead of 2 before the same 1.21 is taken off, and z moves
    // from 9 to 11.5.
    EXPECT_EQ(btl_chr_ippo_temae_get(app, {2, 1, 9}, 6), Vec3(1.76f - 1.21f, 0, 11.5f));
}

TEST_F(EffectRequests, AurasAreVisibleWhileTheirCharacterIsDrawn) {
    constexpr int kMapLayer = 1, kBearer = 4;
    // A camera layer other than the map's shows that the aura's layer doesn't follow this value.
    sys.cam_layer = 3;
    change_aura(app, kBearer, {});
    const rt::Object* aura = machine.scene.find(app.gchr_efe_obj[kBearer]);
    ASSERT_TRUE(aura);
    EXPECT_EQ(aura->layer(), kMapLayer);
    for (const bool drawn : {true, false, true}) {
        // An aura stays active only in frames for which it was moved. The round without a move
        // hides it, and the next move brings the same object back.
        if (drawn) move_aura(app, kBearer, {300, 200});
        machine.run_frame();
        EXPECT_EQ(aura->active(), drawn);
    }
    remove_auras(app);
    machine.run_frame();
    EXPECT_EQ(app.gchr_efe_obj[kBearer], ObjectRef{});
}
