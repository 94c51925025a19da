/*
 * Tests requests that wait in saved values or shared fields until a handler picks them up: story
 * battles, the return to the title, offers to share a milestone, and the quit dialog. Each test
 * sets the phase and the request by hand, calls the handler directly and reads the resulting
 * phase. Handlers that need several frames are called in a loop with an upper limit, so a stuck
 * one fails the test instead of hanging it.
 */
#include "core/feature_requests.h"

#include <gtest/gtest.h>

#include "activities/milestones.h"
#include "common/counted_actions.h"
#include "core/milestone_sharing.h"
#include "core/quit_dialog.h"
#include "core/screen_commands.h"
#include "input/keys.h"
#include "platform/purse.h"
#include "state/features.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

struct ActivityRequests : testing::Test {
    TestGame game;
    // Has to stay below the game, because members are initialised in order and this one starts it.
    GameLib& app = game.start_game().app;

    void request(int kind, int parameter = 0) {
        set(app, saved::feature_request_state, feature_state::requested);
        set(app, saved::requested_feature, kind);
        set(app, saved::monster_group, parameter);
    }
    int state() const { return get(game.app, saved::feature_request_state); }
};

TEST_F(ActivityRequests, StoryBattleStartsAndCanBeResumed) {
    app.gamPha = kPhaseField;
    request(feature::losable_battle);
    for (int i = 0; i < 100 && app.gamPha == kPhaseField; ++i) EXPECT_TRUE(msg_game_ctrl(app));
    EXPECT_EQ(app.gamPha, kPhaseBattleStart);

    // A retry carries no battle kind of its own. The handler puts the earlier kind back as the
    // requested feature, here the losable battle.
    app.gamPha = kPhaseField;
    request(feature::retry_battle);
    EXPECT_FALSE(msg_game_ctrl(app));
    EXPECT_EQ(get(app, saved::requested_feature), feature::losable_battle);
}

TEST_F(ActivityRequests, ReturnToTitleFadesOutFirst) {
    app.gamPha = kPhaseField;
    game.sys.wk.gui_command = GCOM::GUICOM_TITLE_RET;
    // The first parameter is the phase to enter once the fade is over.
    game.sys.wk.gui_command_param[0] = kPhaseTitleSetUp;
    int frames = 0;
    for (; frames < 100 && app.gamPha == kPhaseField; ++frames) GuiCommandProc(app);
    EXPECT_EQ(app.gamPha, kPhaseTitleSetUp);
    EXPECT_GT(frames, 15);
    EXPECT_EQ(game.sys.wk.gui_command, GCOM::GUICOM_NONE);
}

TEST_F(ActivityRequests, RecordDamageCanBeSharedOnTheField) {
    const auto deal_damage = [&](std::int64_t damage) {
        set(app, saved::max_damage_dealt, damage);
        count_action(app, CountedAction::dealt_record_damage);
    };
    set(app, saved::option_sharing, 1);
    set(app, saved::milestones_paid[0], 1);
    // The record is set during a battle. The offer must survive two calls that may not show it
    // yet, one in battle and one on the field without a loaded map.
    app.gamPha = kPhaseBattle;
    deal_damage(2'000'000);
    share_post_req(app);
    EXPECT_EQ(app.gamPha, kPhaseBattle);
    app.gamPha = kPhaseField;
    share_post_req(app);
    EXPECT_EQ(app.gamPha, kPhaseField)
        << "the offer to share a milestone should wait until the map is loaded";
    app.eveChrCnt = 1;
    share_post_req(app);
    EXPECT_EQ(app.gamPha, kPhaseSharing);
    // Milestone 0 is marked as paid above, so the offer is number 1.
    EXPECT_EQ(app.genCnt, 1)
        << "a milestone whose reward was already paid shouldn't be offered again";

    share_milestone(app, 1);
    EXPECT_EQ(kakin_dat_get(app), 10);
    decline_milestone(app, 2);
    app.gamPha = kPhaseField;
    deal_damage(1'100'000);
    share_post_req(app);
    EXPECT_EQ(app.gamPha, kPhaseField)
        << "a milestone that was shared or declined shouldn't be offered again";
    deal_damage(2'100'000);
    set(app, saved::option_sharing, 0);
    share_post_req(app);
    EXPECT_EQ(app.gamPha, kPhaseField);
}

TEST_F(ActivityRequests, LeavingABattleStillChargesStarStones) {
    kakin_dat_set(app, 500, false);
    app.battle_flg = true;
    app.btl_shouhi_agp_num = -120;
    app.gamPha = kPhaseBattle;
    app.game_end_flg = kQuitOpening;
    draw_end_dialog(app);
    EXPECT_EQ(app.game_end_flg, kQuitDialogOpen);
    // The cursor starts on the harmless choice, yet the key bit sent below in touch mode leaves
    // for the title.
    EXPECT_EQ(app.end_idx, 1) << "the cursor should be on the button that leads back into the game";
    game.sys.touch_mode = 1;
    app.joyOldOffTrg = key_bits(KEY_DIR_0);
    draw_end_dialog(app);
    // The 120 stones spent in battle are taken from the 500 as soon as leaving is chosen, before
    // the fade to the title has run.
    EXPECT_EQ(kakin_dat_get(app), 380);
    EXPECT_EQ(app.game_end_flg, kLeavingToTitle);
    for (int i = 0; i < 60 && app.game_end_flg == kLeavingToTitle; ++i) draw_end_dialog(app);
    EXPECT_EQ(app.gamPha, kPhaseTitleSetUp);
}

}  // namespace
}  // namespace seirinki
