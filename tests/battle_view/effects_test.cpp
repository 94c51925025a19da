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
#include "state/save_layout.h"

using namespace seirinki;

namespace {

constexpr int kEnemy = Arena::kFirstEnemy, kEnemySlot = 8;

struct ShownEffects : testing::Test, Arena {
    ShownEffects() {
        sys.game_btl_flg = true;
        BtlEffectRequestInit(app, 0);
    }

    int ask(const char* name, bool misses = false) {
        return effect_request_sub(
            app,
            {.effect_id = sys.effects->library->id_of(name), .battler = kEnemy, .is_miss = misses});
    }
    EffectPlayer* shown() {
        const auto all = machine.scene.running<EffectPlayer>();
        return all.empty() ? nullptr : all.back();
    }
    /// Runs frames until the condition holds and returns their number; -1 if it never does.
    template <class Condition>
    int frames_until(Condition condition) {
        for (int frame = 0; frame < 300; ++frame, play()) {
            if (condition()) return frame;
        }
        return -1;
    }
};

}  // namespace

TEST_F(ShownEffects, ABlowStopsTheClockAndTellsThatItLanded) {
    app.battle_efe_idx = static_cast<std::int16_t>(ask("slash"));
    const float& scale = machine.scene.clock.scale;
    EXPECT_GT(frames_until([&] { return scale == 0; }), 0);
    EXPECT_TRUE(IsBtlEffectDrawEnd(app));
    EXPECT_GT(sys.req_efe_idx, 0) << "the effect should still be running while it fades out";
    EXPECT_GT(frames_until([&] { return scale == 1; }), 1);
    EXPECT_GT(frames_until([&] { return sys.req_efe_idx == 0; }), 0);
    EXPECT_FALSE(shown());
}

TEST_F(ShownEffects, AMissShowsNothingOfTheHit) {
    ask("strike", true);
    play(2);
    EXPECT_EQ(frames_until([&] { return machine.scene.clock.scale != 1; }), -1);
    EXPECT_FALSE(shown());
}

TEST_F(ShownEffects, ShotsFlyFromWhoeverActsToTheTarget) {
    ask("fire-1");
    play(2);
    rt::Object* ball = shown()->object().find("ball");
    const Vec3 actor = model_object(app, 0)->position();
    const Vec3 target = model_object(app, kEnemySlot)->position();
    EXPECT_LT(glm::distance(ball->world_position(), actor), 2);
    play(25);
    EXPECT_LT(glm::distance(ball->world_position(), target), 2);
}

TEST_F(ShownEffects, WhatIsCutShortGivesEverythingBack) {
    const rt::Object& target = *model_object(app, kEnemySlot);
    const Vec3 home = target.position();
    ask("great-blow");
    ask("overkill");
    ask("water-2");  // tints its target
    EXPECT_GE(frames_until([&] { return sys.cam_shake_flg; }), 0);
    EXPECT_GE(frames_until([&] { return target.position() != home; }), 0);
    leave_battle_scene(app);
    machine.run_frame();
    EXPECT_EQ(machine.scene.clock.scale, 1);
    EXPECT_FALSE(sys.cam_shake_flg);
    EXPECT_FALSE(layer_camera(app, 1)->get<InvertColor>()->is_enabled());
    EXPECT_FALSE(shown());
    EXPECT_TRUE(machine.scene.running<rt::Particles>().empty());
    EXPECT_TRUE(machine.scene.running<rt::Light>().empty());
}

TEST_F(ShownEffects, LightOnesNeitherShakeNorFlicker) {
    const auto restless = [&] {
        return sys.cam_shake_flg || sys.effects->camera.jolt_frames > 0 ||
               layer_camera(app, 1)->get<InvertColor>()->is_enabled();
    };
    for (const int option : {1, 2}) {
        set(app, saved::option_battle_effects, option);
        ask("elements");
        EXPECT_EQ(frames_until(restless) >= 0, option == 1);
        remove_battle_effects(app);
        play();
    }
}

TEST_F(ShownEffects, TheCameraComesCloseAndBackAndNeverSeesBeyondTheStage) {
    constexpr float kFar = 50;
    const float wide = static_cast<float>(sys.screen_width) / static_cast<float>(sys.screen_height);
    const float half = std::tan(glm::radians(sys.field_of_view) / 2);
    float beyond = 0;  // how far the camera sees from the middle of its usual view; 1 = to its edge
    const auto look = [&] {
        const BattleCamera view = update_battle_camera(app);
        for (const Vec2 corner : {Vec2(1, 1), Vec2(1, -1), Vec2(-1, 1), Vec2(-1, -1)}) {
            const float edge = kFar * std::tan(glm::radians(view.field_of_view) / 2);
            const Vec3 there =
                view.position + view.rotation * Vec3(corner * Vec2(wide, 1) * edge, kFar);
            const Vec3 seen = glm::conjugate(sys._rot) * (there - sys._cam);
            beyond = std::max({beyond, std::abs(seen.x) / seen.z / half / wide,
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
                ask(name);
                EXPECT_GE(
                    frames_until([&] { return look().field_of_view < sys.field_of_view * 0.9f; }),
                    0);
                if (cut_short) shown()->object().destroy();
                EXPECT_GE(frames_until(is_usual), 0) << name << " at speed " << speed;
                EXPECT_GE(frames_until([&] { return machine.scene.clock.scale == 1; }), 0);
                frames_until([&] { return !shown(); });
            }
        }
    }
    EXPECT_LT(beyond, 1.001f);
}

TEST_F(ShownEffects, WhoeverWasPushedStandsAtItsTargetWhenItsOwnBlowStrikes) {
    constexpr int kMember = 1;
    const rt::Object& member = *model_object(app, BtlChrObjIdxGet(app, kMember));
    const Vec3 home = member.position();
    effect_request_sub(
        app, {.effect_id = sys.effects->library->id_of("great-blow"), .battler = kMember});
    EXPECT_GE(frames_until([&] { return member.position() != home; }), 0);
    play(20);
    ASSERT_TRUE(shown()) << "the effect should still be running, because its dust is visible";
    run_to_target(app, kMember, kEnemy, 20, false);
    BtlDamageReq(app, kEnemy, {.amount = -300, .wait = 90, .source = kMember});
    EXPECT_GT(frames_until([&] {
                  delay_returns(app);
                  update_damage_requests(app);
                  return app.btl_chr_hp_write[kEnemy] < 1000;
              }),
              60);
    EXPECT_FALSE(shown());
    EXPECT_GT(glm::distance(member.position(), home), 1);
    EXPECT_GT(frames_until([&] { return member.position() == home; }), 0);
}

TEST_F(ShownEffects, TintsComeAndGo) {
    const auto colour = [&] {
        const auto* renderer = model_object(app, kEnemySlot)->first<rt::MeshRenderer>();
        return renderer->overrides.colour("_Color",
                                          renderer->materials[0]->parameters.colour("_Color"));
    };
    const rt::Colour usual = colour();
    ask("water-2");
    EXPECT_GT(frames_until([&] { return colour().r < 0.8f; }), 0);
    EXPECT_GT(frames_until([&] { return !shown(); }), 0);
    EXPECT_EQ(colour(), usual);
}

TEST_F(ShownEffects, SkillsHitTheirTargetsOneAfterTheOther) {
    const int targets[] = {kEnemy, kEnemy + 1, kEnemy + 2};
    app.btl_req_wait_time[kEnemy + 1] = 10;
    app.btl_req_wait_time[kEnemy + 2] = 20;
    constexpr int kBurning = 13;
    start_skill_effects(app, kBurning, targets);
    EXPECT_EQ(sys.req_efe_idx, 1 + 3)
        << "there should be one effect for the whole side and one for each target";
    const std::string lit = "effect " + std::to_string(effect_library(app)->id_of("lit"));
    const auto thrown = [&] {  // the effects that fly; light on the ground isn't one of them
        return std::ranges::count_if(machine.scene.running<EffectPlayer>(),
                                     [&](auto* one) { return one->object().name != lit; });
    };
    play(2);
    EXPECT_EQ(thrown(), 2);
    play(20);
    EXPECT_EQ(thrown(), 4);
    EXPECT_GT(frames_to_damage(app, kBurning, 0), 20);
}

TEST_F(ShownEffects, CalledEnemiesComeFromOutsideAndUnitedOnesGrow) {
    const Vec3 home = model_object(app, kEnemySlot)->position();
    move_enemy_in(app, kEnemy, -1, 16);
    play();
    EXPECT_GT(model_object(app, kEnemySlot)->position().x, home.x + 8);
    play(18);
    EXPECT_EQ(model_object(app, kEnemySlot)->position(), home);
    grow_enemy(app, kEnemy + 1, 5);
    play(3);
    EXPECT_EQ(model_object(app, kEnemySlot + 1)->scale().y, 0);
    play(30);
    EXPECT_EQ(model_object(app, kEnemySlot + 1)->scale().y, 4);
}

TEST_F(ShownEffects, MotionsShowWhatBelongsToThem) {
    BtlPlyObjLoad(app, 0);
    BtlPlyAnimationSet(app, 0, party_motion::dying);
    play(3);
    ASSERT_TRUE(shown());
    EXPECT_EQ(shown()->target, 0);
    EXPECT_EQ(shown()->object().layer(), model_object(app, 0)->layer())
        << "the camera that shows the member should also show the effect";
    BtlPlyAnimationStop(app, 0, party_motion::dying);
    EXPECT_GT(frames_until([&] { return !shown(); }), 0);
}
