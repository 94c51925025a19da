// Models that move, turn, grow and change their colour over time.

#include <gtest/gtest.h>

#include "battle/auto/auto_battle.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/model_tweens.h"
#include "battle_view/arena.h"
#include "render/models.h"
#include "state/model_slots.h"

using namespace seirinki;

namespace {

struct ModelTweens : testing::Test, RenderedBattle {
    // Advances only the tweens, without running frames of the scene, so that the tests can count
    // single steps.
    void update(int frames) {
        for (int i = 0; i < frames; ++i) update_model_tweens(app);
    }
    // Rounds to whole percent: 0.95 becomes 95.
    int opacity(int idx) const { return static_cast<int>(app.btl_chr_alpha_now[idx] * 100 + 0.5f); }
};

}  // namespace

TEST_F(ModelTweens, FortyFrameFadeEndsAtZero) {
    BtlObjAlphaChangeReq(app, kFirstEnemy, 0, 40, 2);
    update(2);
    EXPECT_EQ(opacity(kFirstEnemy), 100);
    // The first update after the delay of 2 still shows the starting value. Each later one takes
    // away 1/40, so the opacity goes 1, 0.975, 0.95, 0.925. After 36 more updates 0.025 is left,
    // and the next one reaches 0.
    for (const int expected : {100, 98, 95, 93}) {
        update(1);
        EXPECT_EQ(opacity(kFirstEnemy), expected);
    }
    update(36);
    EXPECT_EQ(opacity(kFirstEnemy), 3);
    update(1);
    EXPECT_EQ(opacity(kFirstEnemy), 0);
    EXPECT_EQ(app.btl_chr_alpha[kFirstEnemy], 0);
}

TEST_F(ModelTweens, RunFasterInFasterBattles) {
    sys.ply_speed = 2;
    BtlObjColorChangeReq(app, 0, 255, 0, 0, 30, 0);
    // At speed 2, the 30 frames need 15 steps. The first update only shows the starting colour, so
    // the change is complete after 16 updates, not 15.
    update(15);
    EXPECT_GT(app.btl_chr_col[0][1], 0);
    update(1);
    EXPECT_EQ(app.btl_chr_col[0], (std::array<float, 3>{1, 0, 0}));
}

TEST_F(ModelTweens, MovesRotationsAndScalesReachTheirTargets) {
    const int slot = BtlChrObjIdxGet(app, 0);
    BtlObjPositionChgReq(app, 0, {1, 2, 3}, 10);
    BtlObjRotationChgReq(app, 0, Vec3(0, 90, 0), 10, 0);
    BtlObjScaleChgReq(app, 0, {2, 3, 1}, 10, 0);
    update(9);
    // The movement reaches its end a frame before the rotation and the change of size.
    EXPECT_EQ(model_object(app, slot)->position(), Vec3(1, 2, 3));
    // This is a component of a quaternion, not an angle. A turn of 90 degrees about y gives
    // sin(45°) = 0.7071, and a value below 0.6 means that the model has turned by less than about
    // 74 degrees.
    EXPECT_LT(model_object(app, slot)->rotation().y, 0.6f);
    // The flag is still set although the position has reached its target, so code that waits for
    // it waits longer than the movement itself.
    EXPECT_TRUE(app.chr_move_flg);
    update(2);
    EXPECT_NEAR(model_object(app, slot)->rotation().y, 0.7071f, 1e-4);
    EXPECT_EQ(model_object(app, slot)->scale(), Vec3(2, 3, 1));
    EXPECT_EQ(app.btl_chr_scale[0], (std::array<float, 3>{2, 3, 1}));
    update(1);
    EXPECT_FALSE(app.chr_move_flg);
}

TEST_F(ModelTweens, ZeroDurationAppliesImmediately) {
    // With kCameraTarget in place of a battler, the request moves the camera, and its last
    // argument becomes the field of view.
    BtlObjPositionChgReq(app, kCameraTarget, {0, 5, 40}, 0, 0, Ease::out, 20);
    BtlObjAlphaChangeReq(app, 1, 30, 0, 0);
    update(1);
    EXPECT_EQ(sys._cam, Vec3(0, 5, 40));
    EXPECT_EQ(sys.field_of_view, 20);
    EXPECT_EQ(opacity(1), 30);
}

TEST_F(ModelTweens, RequestsBeyondTheLimitAreIgnored) {
    // The first 30 requests go to battler 0 and fill the list. The 31st is the only one for
    // battler 1, whose colour must therefore stay at 1.
    for (int i = 0; i < 31; ++i) BtlObjColorChangeReq(app, i == 30 ? 1 : 0, 0, 0, 0, 1, 0);
    update(2);
    EXPECT_EQ(app.btl_chr_col[0][0], 0);
    EXPECT_EQ(app.btl_chr_col[1][0], 1);
}

TEST_F(ModelTweens, AnimationsStartAfterTheirDelay) {
    sys.ply_speed = 3;
    BtlPlyAnimationReq(app, 0, party_motion::death, 3);
    // The delay of 3 lasts three whole frames even at speed 3, so the battle speed doesn't shorten
    // it.
    run_frames(3);
    EXPECT_EQ(animation_name(0), "Idle");
    run_frames(1);
    EXPECT_EQ(animation_name(0), "Death");
    run_frames(60);
    EXPECT_EQ(animation_name(0), "Death");
    BtlObjAnimationStopReq(app, party_motion::death, BtlChrObjIdxGet(app, 0), 0);
    run_frames(1);
    EXPECT_EQ(animation_name(0), "Idle");
}

TEST_F(ModelTweens, HitFromBehindPushesForward) {
    const auto animation_when_hit_by = [&](int actor) {
        app.btl_act_que_tbl[0] = static_cast<std::int8_t>(actor);
        BtlPlyAnimationSet(app, 0, party_motion::damage);
        run_frames(2);
        return animation_name(0);
    };
    EXPECT_EQ(animation_when_hit_by(5), "Shoved");  // struck by a friend in the row behind
    run_frames(60);
    EXPECT_EQ(animation_when_hit_by(kFirstEnemy), "Damage");
}

TEST_F(ModelTweens, EnemiesPlayOnlyTheirOwnAnimations) {
    BtlEmyAnimationSet(app, 0, enemy_motion::attack);
    // The second and third enemies must both end up in "Reset": one is asked for an animation that
    // it lacks, the other is stopped before a frame has run.
    BtlObjAnimationSet(app, model_slot::enemies + 1, "Win");  // enemies don't have this animation
    BtlObjAnimationSet(app, model_slot::enemies + 2, "Attack");
    BtlObjAnimationStop(app, model_slot::enemies + 2, "Attack");
    run_frames(1);
    EXPECT_EQ(animation_name(kFirstEnemy), "Attack");
    EXPECT_EQ(animation_name(kFirstEnemy + 1), "Reset");
    EXPECT_EQ(animation_name(kFirstEnemy + 2), "Reset");
}

TEST_F(ModelTweens, AutoBattlePoseIsShownWithoutEffects) {
    app.btl_auto_flg_keep = true;  // no effects are shown in automatic battles
    EXPECT_TRUE(BtlAutoChangeChk(app));
    // Only a change of the mode returns true, so the second call with the same flag reports
    // nothing.
    EXPECT_FALSE(BtlAutoChangeChk(app));
    run_frames(1);
    EXPECT_EQ(animation_name(0), "Auto");
    EXPECT_EQ(animation_name(kFirstEnemy), "Auto");
    app.btl_auto_flg_keep = false;
    BtlAutoChangeChk(app);
    run_frames(1);
    EXPECT_EQ(animation_name(0), "Idle");
}
