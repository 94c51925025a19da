// Tests how effects change the rendering of a battle, and that they leave nothing behind.

#include <gtest/gtest.h>

#include <cmath>

#include "battle/actions/damage_request_update.h"
#include "battle/actions/damage_requests.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/entrances.h"
#include "battle/view/models.h"
#include "battle/view/run_up.h"
#include "battle/view/scene.h"
#include "battle_view/arena.h"
#include "effects/battle_effects.h"
#include "effects/battle_view.h"
#include "effects/effect_state.h"
#include "effects/picture_effects.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "effects/skill_visuals.h"
#include "render/layers.h"
#include "render/models.h"
#include "runtime/particles.h"
#include "state/model_slots.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {

// Battlers and models are numbered separately: requests and damage take a battler's index, while
// model_object takes a model slot. Both constants stand for the first enemy.
constexpr int kEnemy = RenderedBattle::kFirstEnemy, kEnemySlot = model_slot::enemies;

struct BattleEffectView : testing::Test, RenderedBattle {
    BattleEffectView() {
        sys.game_btl_flg = true;
        BtlEffectRequestInit(app, 0);
    }

    int request_effect(const char* name, bool misses = false) {
        return effect_request_sub(
            app,
            {.effect_id = sys.effects->library->id_of(name), .battler = kEnemy, .is_miss = misses});
    }
    // Picks the last of the running effects in the scene's list, so a test that needs a certain
    // effect should have only that one running. Null means that no effect is left, which the tests
    // use to detect the end.
    EffectPlayer* current_effect() {
        const auto all = machine.scene.running_components<EffectPlayer>();
        return all.empty() ? nullptr : all.back();
    }
    /// Runs frames until the condition holds and returns their number; -1 if it never does.
    template <class Condition>
    int run_until(Condition condition) {
        // The condition is checked before the first frame, so 0 means that it already held. A test
        // that expects more than 0 therefore also proves that the state changed, while one that
        // expects at least 0 proves only that it occurred. Conditions may have side effects, as
        // they run once per frame.
        for (int frame = 0; frame < 300; ++frame, run_frames()) {
            if (condition()) return frame;
        }
        return -1;
    }
};

}  // namespace

TEST_F(BattleEffectView, HitPausesTimeAndReportsItsEnd) {
    app.battle_efe_idx = static_cast<std::int16_t>(request_effect("slash"));
    const float& scale = machine.scene.clock.scale;
    EXPECT_GT(run_until([&] { return scale == 0; }), 0);
    EXPECT_TRUE(IsBtlEffectDrawEnd(app));
    EXPECT_GT(sys.req_efe_idx, 0) << "the effect should still be running while it fades out";
    EXPECT_GT(run_until([&] { return scale == 1; }), 1);
    EXPECT_GT(run_until([&] { return sys.req_efe_idx == 0; }), 0);
    EXPECT_FALSE(current_effect());
}

TEST_F(BattleEffectView, MissShowsNoHitEffects) {
    request_effect("strike", true);
    run_frames(2);
    // The wanted result is -1: the clock kept its normal speed for all 300 frames. The effect has
    // had the same time to end, which the next line relies on.
    EXPECT_EQ(run_until([&] { return machine.scene.clock.scale != 1; }), -1);
    EXPECT_FALSE(current_effect());
}

TEST_F(BattleEffectView, ProjectilesFlyFromActorToTarget) {
    request_effect("fire-1");
    run_frames(2);
    rt::Object* ball = current_effect()->object().find("ball");
    const Vec3 actor = model_object(app, 0)->position();
    const Vec3 target = model_object(app, kEnemySlot)->position();
    EXPECT_LT(glm::distance(ball->world_position(), actor), 2);
    run_frames(25);
    EXPECT_LT(glm::distance(ball->world_position(), target), 2);
}

TEST_F(BattleEffectView, InterruptedEffectsRestoreEverything) {
    const rt::Object& target = *model_object(app, kEnemySlot);
    // This is a copy, because `target` refers to the live model, which the effects move.
    const Vec3 home = target.position();
    request_effect("great-blow");
    request_effect("overkill");
    request_effect("water-2");  // tints its target
    // Both waits come before the battle is left, so that a shake and a displacement have really
    // begun and leaving has something to undo.
    EXPECT_GE(run_until([&] { return sys.cam_shake_flg; }), 0);
    EXPECT_GE(run_until([&] { return target.position() != home; }), 0);
    leave_battle_scene(app);
    machine.run_frame();
    EXPECT_EQ(machine.scene.clock.scale, 1);
    EXPECT_FALSE(sys.cam_shake_flg);
    EXPECT_FALSE(layer_camera(app, 1)->get<InvertColor>()->is_enabled());
    EXPECT_FALSE(current_effect());
    EXPECT_TRUE(machine.scene.running_components<rt::Particles>().empty());
    EXPECT_TRUE(machine.scene.running_components<rt::Light>().empty());
}

TEST_F(BattleEffectView, ReducedEffectsNeitherShakeNorFlicker) {
    const auto is_shaking = [&] {
        return sys.cam_shake_flg || sys.effects->camera.jolt_frames > 0 ||
               layer_camera(app, 1)->get<InvertColor>()->is_enabled();
    };
    // Option 1 must show a shake or a flicker, at which run_until stops early. With option 2, it
    // must return -1 after all 300 frames.
    for (const int option : {1, 2}) {
        set(app, saved::option_battle_effects, option);
        request_effect("elements");
        EXPECT_EQ(run_until(is_shaking) >= 0, option == 1);
        // With option 1, the wait ends in the middle of the effect, which could otherwise carry
        // its shaking into the next round.
        remove_battle_effects(app);
        run_frames();
    }
}

TEST_F(BattleEffectView, CameraZoomsWithoutShowingBeyondTheStage) {
    // Distance at which the corners of the picture are compared. It matters when the zooming
    // camera also moves, because a sideways shift counts for less of the view on a distant plane
    // than on a near one.
    constexpr float kFar = 50;
    const float wide = static_cast<float>(sys.screen_width) / static_cast<float>(sys.screen_height);
    const float half = std::tan(glm::radians(sys.field_of_view) / 2);
    float max_view_offset =
        0;  // how far the camera sees from the middle of its usual view; 1 = to its edge
    // Besides returning the camera, each call records how far its corners reach, so the waits
    // below gather the maximum while they run.
    const auto look = [&] {
        const BattleCamera view = update_battle_camera(app);
        for (const Vec2 corner : {Vec2(1, 1), Vec2(1, -1), Vec2(-1, 1), Vec2(-1, -1)}) {
            const float edge = kFar * std::tan(glm::radians(view.field_of_view) / 2);
            const Vec3 corner_position =
                view.position + view.rotation * Vec3(corner * Vec2(wide, 1) * edge, kFar);
            // The conjugate of a unit rotation is its inverse, so this expresses the corner in the
            // space of the usual camera, with z as its depth.
            const Vec3 seen = glm::conjugate(sys._rot) * (corner_position - sys._cam);
            // Dividing by the depth and by the usual half extent gives 1 at the usual edge. If
            // `half` is 0.2 and an unmoved camera zooms to a tangent of 0.1, `edge` is 50 * 0.1 =
            // 5, and the corner counts as 5 / 50 / 0.2 = 0.5.
            max_view_offset = std::max({max_view_offset, std::abs(seen.x) / seen.z / half / wide,
                                        std::abs(seen.y) / seen.z / half});
        }
        return view;
    };
    const auto is_usual = [&] {
        const BattleCamera view = look();
        return view.field_of_view == sys.field_of_view && view.position == sys._cam &&
               view.rotation == sys._rot;
    };
    for (const float speed : {1.0f, 3.0f}) {
        for (const char* name : {"last-blow", "charge-great"}) {
            for (const bool cut_short : {false, true}) {
                sys.ply_speed = speed;
                request_effect(name);
                EXPECT_GE(
                    run_until([&] { return look().field_of_view < sys.field_of_view * 0.9f; }), 0);
                // Destroying the effect during its zoom must not leave the camera or the clock
                // stuck in their changed state.
                if (cut_short) current_effect()->object().destroy();
                EXPECT_GE(run_until(is_usual), 0) << name << " at speed " << speed;
                EXPECT_GE(run_until([&] { return machine.scene.clock.scale == 1; }), 0);
                // The result doesn't matter here; the wait only keeps this effect out of the next
                // round.
                run_until([&] { return !current_effect(); });
            }
        }
    }
    EXPECT_LT(max_view_offset, 1.001f);
}

TEST_F(BattleEffectView, PushedMemberReachesItsTargetBeforeItsHit) {
    constexpr int kMember = 1;
    const rt::Object& member = *model_object(app, BtlChrObjIdxGet(app, kMember));
    const Vec3 home = member.position();
    // Here the member is the effect's target and gets pushed from home. It is sent to attack 20
    // frames after that movement is first seen.
    effect_request_sub(
        app, {.effect_id = sys.effects->library->id_of("great-blow"), .battler = kMember});
    EXPECT_GE(run_until([&] { return member.position() != home; }), 0);
    run_frames(20);
    ASSERT_TRUE(current_effect())
        << "the effect should still be running, because its dust is visible";
    run_and_hit(app, kMember, kEnemy, 20, false);
    BtlDamageReq(app, kEnemy, {.amount = -300, .wait = 90, .source = kMember});
    // The condition also drives the damage: once per frame, it first delays returns and then
    // advances the requests. The request has a wait of 90, so a hit within the first 60 frames
    // would be too early.
    EXPECT_GT(run_until([&] {
                  delay_attacker_returns(app);
                  update_damage_requests(app);
                  return app.btl_chr_hp_write[kEnemy] < 1000;
              }),
              60);
    EXPECT_FALSE(current_effect());
    // At the moment of the hit, the member must be away from home, and afterwards it must come
    // back to exactly that place.
    EXPECT_GT(glm::distance(member.position(), home), 1);
    EXPECT_GT(run_until([&] { return member.position() == home; }), 0);
}

TEST_F(BattleEffectView, TintsComeAndGo) {
    const auto colour = [&] {
        const auto* renderer = model_object(app, kEnemySlot)->first<rt::MeshRenderer>();
        return renderer->overrides.colour("_Color",
                                          renderer->materials[0]->parameters.colour("_Color"));
    };
    const rt::Colour usual = colour();
    request_effect("water-2");
    EXPECT_GT(run_until([&] { return colour().r < 0.8f; }), 0);
    EXPECT_GT(run_until([&] { return !current_effect(); }), 0);
    EXPECT_EQ(colour(), usual);
}

TEST_F(BattleEffectView, SkillsHitTheirTargetsOneAfterTheOther) {
    const int targets[] = {kEnemy, kEnemy + 1, kEnemy + 2};
    // The second and third targets wait 10 and 20 frames. After 2 frames neither wait is over and
    // two effects fly; after 22 frames both are over, which makes four.
    app.btl_req_wait_time[kEnemy + 1] = 10;
    app.btl_req_wait_time[kEnemy + 2] = 20;
    constexpr int kBurning = 13;
    start_skill_effects(app, kBurning, targets);
    EXPECT_EQ(sys.req_efe_idx, 1 + 3)
        << "there should be one effect for the whole side and one for each target";
    const std::string lit = "effect " + std::to_string(effect_library(app)->id_of("lit"));
    const auto count_projectiles =
        [&] {  // the effects that fly; light on the ground isn't one of them
            return std::ranges::count_if(machine.scene.running_components<EffectPlayer>(),
                                         [&](auto* one) { return one->object().name != lit; });
        };
    run_frames(2);
    EXPECT_EQ(count_projectiles(), 2);
    run_frames(20);
    EXPECT_EQ(count_projectiles(), 4);
    EXPECT_GT(frames_to_damage(app, kBurning, 0), 20);
}

TEST_F(BattleEffectView, CalledEnemiesEnterFromOutsideAndMergedOnesGrow) {
    const Vec3 home = model_object(app, kEnemySlot)->position();
    move_enemy_in(app, kEnemy, -1, 16);
    run_frames();
    EXPECT_GT(model_object(app, kEnemySlot)->position().x, home.x + 8);
    run_frames(18);
    EXPECT_EQ(model_object(app, kEnemySlot)->position(), home);
    grow_enemy(app, kEnemy + 1, 5);
    run_frames(3);
    // The second enemy still has no height after 3 frames and reaches a height of 4 within 33.
    EXPECT_EQ(model_object(app, kEnemySlot + 1)->scale().y, 0);
    run_frames(30);
    EXPECT_EQ(model_object(app, kEnemySlot + 1)->scale().y, 4);
}

TEST_F(BattleEffectView, AnimationsStartTheirEffects) {
    BtlPlyObjLoad(app, 0);
    BtlPlyAnimationSet(app, 0, party_motion::weak);
    run_frames(3);
    // Ends the test here if no effect has started, because the next lines dereference it.
    ASSERT_TRUE(current_effect());
    EXPECT_EQ(current_effect()->target, 0);
    EXPECT_EQ(current_effect()->object().layer(), model_object(app, 0)->layer())
        << "the camera that shows the member should also show the effect";
    BtlPlyAnimationStop(app, 0, party_motion::weak);
    EXPECT_GT(run_until([&] { return !current_effect(); }), 0);
}
