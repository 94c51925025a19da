#include <gtest/gtest.h>

#include "field/actors/animation.h"
#include "field/actors/balloons.h"
#include "field/actors/character_flags.h"
#include "field/actors/character_records.h"
#include "field/actors/collisions.h"
#include "field/actors/motions.h"
#include "field/actors/move_slots.h"
#include "field/actors/script_interface.h"
#include "input/keys.h"
#include "script/message.h"
#include "script/text_pass.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/small_map.h"

using namespace seirinki;

namespace {

/// A room with a character in slot 1 who follows the movement commands of a message.
struct ScriptedMoves : testing::Test {
    ScriptedMoves() {
        move_chr_init(app);
        app.scr_msg_wait = kWaitForMoves;
    }
    void run_commands(std::string_view text) {
        _code_drawString(app, {.text = text, .mode = PassMode::run_commands});
    }
    int run_until_finished() {
        int frames = 0;
        while (app.move_chr_cnt > 0 && frames < 1000) map.run_frame(), ++frames;
        return frames;
    }
    PixelPosition position(int num) const { return {app.gchr_x[num], app.gchr_y[num]}; }

    SmallMap map{{"########", "#@.o...#", "#......#", "#......#", "########"}};
    GameLib& app = map.app;
};

TEST_F(ScriptedMoves, MoveThroughAllPositions) {
    run_commands("%m1(X5,Y1,S10)+(Y3,W5)");
    EXPECT_EQ(move_chr_chk(app, 1)->steps.size(), 2u);
    // 12 frames across, 12 down, the wait, and some frames to read the steps.
    EXPECT_NEAR(run_until_finished(), 31, 4);
    EXPECT_EQ(position(1), (PixelPosition{300, 180}));
    EXPECT_EQ(app.gchr_muki[1], 3);
}

TEST_F(ScriptedMoves, CanRiseGlowAndJumpWithoutMovingTheView) {
    run_commands("%m1(za5,AAC2,AAN50)+(X5,Y1,J)+(za-3,zs1)");
    EXPECT_LT(run_until_finished(), 60);
    EXPECT_EQ(app.gchr_z[1], 2 * kHeightUnit);
    EXPECT_EQ(app.gchr_blend_add_cnt[1], 2);
    EXPECT_EQ(app.gchr_blend_add_num[1], 50);
    EXPECT_EQ(position(1), (PixelPosition{300, 60}));
    EXPECT_EQ(get(app, saved::view_characters[0]), 0);
}

TEST_F(ScriptedMoves, JumpsEndWithTheMessage) {
    start_hops(app, app.plyIdx);
    app.gchr_z[app.plyIdx] = 12 * kHeightUnit;
    clean_up_after_message(app);
    EXPECT_EQ(app.gchr_z[app.plyIdx], 0);
    EXPECT_FALSE(is_animating(app, app.plyIdx));
}

TEST_F(ScriptedMoves, ShowBalloonsForTheGivenTime) {
    run_commands("%m1(f5,240)");
    run_until_finished();
    for (int i = 0; i < 200; ++i) fukidasi_ctrl(app, kBalloonTick);
    EXPECT_EQ(app.gchr_fuk[1], 5);
    for (int i = 0; i < 50; ++i) fukidasi_ctrl(app, kBalloonTick);
    EXPECT_EQ(app.gchr_fuk[1], -1);
}

TEST_F(ScriptedMoves, SkippingGivesTheSameResult) {
    const auto run_scene = [&](bool skips) {
        app.gchr_x[1] = app.gchr_object_x[1] = 180;
        app.gchr_y[1] = app.gchr_object_y[1] = 60;
        app.gchr_alpha[1] = 100;
        run_commands("%m1(R2,S8)+(D2,W30)+(AL0,AS20)+(P12,W3)+(L1,AL60,K1)");
        if (skips) chr_move_finish(app, 999);
        run_until_finished();
        return std::tuple(app.gchr_x[1], app.gchr_y[1], app.gchr_muki[1], app.gchr_alpha[1],
                          app.gchr_z[1]);
    };
    const auto watched = run_scene(false);
    EXPECT_EQ(watched, run_scene(true));
    EXPECT_EQ(std::get<3>(watched), 60);
}

TEST_F(ScriptedMoves, NewStepsAreAppended) {
    run_commands("%m1(R1)");
    run_commands("%m1(D1)");
    run_until_finished();
    EXPECT_EQ(position(1), (PixelPosition{240, 120}));
    run_commands("%m1(R2)");
    run_commands("%m1(X1,D1)");
    run_until_finished();
    EXPECT_EQ(position(1), (PixelPosition{60, 180}))
        << "X1 should mean column 1 of the map, wherever the character is";
}

TEST_F(ScriptedMoves, KeepTheFacingOfPushableBlocks) {
    for (const auto& [type, facing] :
         {std::pair{character_type::push_block, 3}, {character_type::person, 0}}) {
        app.gchr_char_type[1] = static_cast<std::int8_t>(type);
        app.gchr_muki[1] = 3;
        app.gchr_x[1] = app.gchr_object_x[1] = 180;
        run_commands("%m1(X5,S99)");
        run_until_finished();
        EXPECT_EQ(app.gchr_muki[1], facing)
            << "a person should turn to the right, and a block should keep its facing";
    }
}

TEST_F(ScriptedMoves, LoopsContinueUntilTheyAreRemoved) {
    run_commands("%m1(R1)+(L1)+L00");
    map.run_frames(300);
    ASSERT_TRUE(move_chr_chk(app, 1)) << "the character should still be walking";
    move_chr_kill(app, 1);
    EXPECT_EQ(app.move_chr_cnt, 0);
}

TEST_F(ScriptedMoves, PartyMovementEndsWithTheMessage) {
    run_commands("%m0(PR60)+M00");
    map.run_frames(5);
    app.scr_msg_wait = 0;
    map.run_frames(30, kRight);
    const PixelPosition position_before = position(0);
    ASSERT_GT(position_before.x, 60);
    app.scr_msg_wait = kWaitForMoves;
    run_commands("%m0(D)");
    EXPECT_LT(run_until_finished(), 10) << "the party's earlier movement should have ended";
    EXPECT_EQ(position(0), position_before);
}

TEST_F(ScriptedMoves, NodsAndChairsLeaveNoVerticalOffset) {
    nod(app, 1, 1);
    gchr_kubifuri_ctrl(app, 1);
    EXPECT_NE(app.gchr_ofs_y[1], 0);
    // When a player skips a scene, the next nod can begin before the first one is over.
    nod(app, 1, 2);
    for (int i = 0; i < 60; ++i) gchr_kubifuri_ctrl(app, 1);
    EXPECT_EQ(app.gchr_ofs_y[1], 0);
    nod(app, 1, 1);
    gchr_kubifuri_ctrl(app, 1);
    run_commands("%m1(X5,Y1,J)");  // jumps elsewhere before the head is up again
    run_until_finished();
    for (int i = 0; i < 60; ++i) gchr_kubifuri_ctrl(app, 1);
    EXPECT_EQ(app.gchr_ofs_y[1], 0);
    app.gchr_ofs_y[0] = -8;  // the character sits on a chair when the scene ends
    app.scr_msg_wait = 0;
    map.run_frames(2);
    EXPECT_EQ(app.gchr_ofs_y[0], 0);
}

TEST_F(ScriptedMoves, CarriedItemIsRemovedWhenTheSlotIsReused) {
    constexpr int kBoots = 163, kIceberg = 195;
    app.gchr_carried[1] = kBoots;
    CharacterRecord same{.x = 3, .y = 1, .image = app.gchr_image_num[1]};
    gchr_Chara(app, 1, same);
    EXPECT_EQ(app.gchr_carried[1], kBoots);
    gchr_Chara(app, 1, {.x = 3, .y = 1, .image = kIceberg});
    EXPECT_EQ(app.gchr_carried[1], 0);
}

TEST_F(ScriptedMoves, InvalidCommandsAreHarmless) {
    for (const char* text : {"%m", "%m1", "%m1(", "%m1(X", "%m999(X1)", "%m-5(X1)", "%m1(*E(1,2",
                             "%m1(X99999,Y-99999)+", "%m1((((,,,)+(+A", "%m1(MC=400)"})
        run_commands(text);
    for (int i = 0; i < 100; ++i) run_commands("%m1(R1)+(L1)");
    EXPECT_LE(move_chr_chk(app, 1)->steps.size(), 25u);
}

TEST_F(ScriptedMoves, WaitCommandDelaysTheMessage) {
    run_commands("%m(w60)");
    EXPECT_EQ(app.scr_msg_wait_time, 60);
}

}  // namespace
