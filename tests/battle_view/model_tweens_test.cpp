// Models that move, turn, grow and change their colour over time.

#include <gtest/gtest.h>

#include "battle/auto/auto_battle.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/model_tweens.h"
#include "battle_view/arena.h"
#include "render/models.h"

using namespace seirinki;

namespace {

struct Changes : testing::Test, Arena {
    void step(int frames) {
        for (int i = 0; i < frames; ++i) update_object_changes(app);
    }
    int opacity(int idx) const { return static_cast<int>(app.btl_chr_alpha_now[idx] * 100 + 0.5f); }
};

}  // namespace

TEST_F(Changes, AFadeOfFortyFramesEndsAtNothing) {
    BtlObjAlphaChangeReq(app, kFirstEnemy, 0, 40, 2);
    step(2);
    EXPECT_EQ(opacity(kFirstEnemy), 100);
    for (const int expected : {100, 98, 95, 93}) {
        step(1);
        EXPECT_EQ(opacity(kFirstEnemy), expected);
    }
    step(36);
    EXPECT_EQ(opacity(kFirstEnemy), 3);
    step(1);
    EXPECT_EQ(opacity(kFirstEnemy), 0);
    EXPECT_EQ(app.btl_chr_alpha[kFirstEnemy], 0);
}

TEST_F(Changes, RunFasterInFasterBattles) {
    sys.ply_speed = 2;
    BtlObjColorChangeReq(app, 0, 255, 0, 0, 30, 0);
    step(15);
    EXPECT_GT(app.btl_chr_col[0][1], 0);
    step(1);
    EXPECT_EQ(app.btl_chr_col[0], (std::array<float, 3>{1, 0, 0}));
}

TEST_F(Changes, MovesTurnsAndSizesArrive) {
    const int slot = BtlChrObjIdxGet(app, 0);
    BtlObjPositionChgReq(app, 0, {1, 2, 3}, 10);
    BtlObjRotationChgReq(app, 0, Vec3(0, 90, 0), 10, 0);
    BtlObjScaleChgReq(app, 0, {2, 3, 1}, 10, 0);
    step(9);
    // The movement reaches its end a frame before the rotation and the change of size.
    EXPECT_EQ(model_object(app, slot)->position(), Vec3(1, 2, 3));
    EXPECT_LT(model_object(app, slot)->rotation().y, 0.6f);
    EXPECT_TRUE(app.chr_move_flg);
    step(2);
    EXPECT_NEAR(model_object(app, slot)->rotation().y, 0.7071f, 1e-4);
    EXPECT_EQ(model_object(app, slot)->scale(), Vec3(2, 3, 1));
    EXPECT_EQ(app.btl_chr_scale[0], (std::array<float, 3>{2, 3, 1}));
    step(1);
    EXPECT_FALSE(app.chr_move_flg);
}

TEST_F(Changes, WithoutTimeTheyAreThereAtOnce) {
    BtlObjPositionChgReq(app, kCameraTarget, {0, 5, 40}, 0, 0, Ease::out, 20);
    BtlObjAlphaChangeReq(app, 1, 30, 0, 0);
    step(1);
    EXPECT_EQ(sys._cam, Vec3(0, 5, 40));
    EXPECT_EQ(sys.field_of_view, 20);
    EXPECT_EQ(opacity(1), 30);
}

TEST_F(Changes, AFullListLeavesTheRestOut) {
    for (int i = 0; i < 31; ++i) BtlObjColorChangeReq(app, i == 30 ? 1 : 0, 0, 0, 0, 1, 0);
    step(2);
    EXPECT_EQ(app.btl_chr_col[0][0], 0);
    EXPECT_EQ(app.btl_chr_col[1][0], 1);
}

TEST_F(Changes, MotionsBeginAfterTheirWaitAndStatesLast) {
    sys.ply_speed = 3;
    BtlPlyAnimationReq(app, 0, party_motion::death, 3);
    play(3);
    EXPECT_EQ(motion(0), "Idle");
    play(1);
    EXPECT_EQ(motion(0), "Death");
    play(60);
    EXPECT_EQ(motion(0), "Death");
    BtlObjAnimationStopReq(app, party_motion::death, BtlChrObjIdxGet(app, 0), 0);
    play(1);
    EXPECT_EQ(motion(0), "Idle");
}

TEST_F(Changes, WhoeverIsStruckFromBehindTumblesForward) {
    const auto struck_by = [&](int actor) {
        app.btl_act_que_tbl[0] = static_cast<std::int8_t>(actor);
        BtlPlyAnimationSet(app, 0, party_motion::damage);
        play(2);
        return motion(0);
    };
    EXPECT_EQ(struck_by(5), "Shoved");  // struck by a friend in the row behind
    play(60);
    EXPECT_EQ(struck_by(kFirstEnemy), "Damage");
}

TEST_F(Changes, EnemiesHaveMotionsOfTheirOwn) {
    BtlEmyAnimationSet(app, 0, enemy_motion::attack);
    BtlObjAnimationSet(app, 9, "Win");  // enemies don't have this animation
    BtlObjAnimationSet(app, 10, "Attack");
    BtlObjAnimationStop(app, 10, "Attack");
    play(1);
    EXPECT_EQ(motion(kFirstEnemy), "Attack");
    EXPECT_EQ(motion(kFirstEnemy + 1), "Reset");
    EXPECT_EQ(motion(kFirstEnemy + 2), "Reset");
}

TEST_F(Changes, AutomaticBattlesShowItWhenEffectsAreOff) {
    app.btl_auto_flg_keep = true;  // no effects are shown in automatic battles
    EXPECT_TRUE(BtlAutoChangeChk(app));
    EXPECT_FALSE(BtlAutoChangeChk(app));
    play(1);
    EXPECT_EQ(motion(0), "Auto");
    EXPECT_EQ(motion(kFirstEnemy), "Auto");
    app.btl_auto_flg_keep = false;
    BtlAutoChangeChk(app);
    play(1);
    EXPECT_EQ(motion(0), "Idle");
}
