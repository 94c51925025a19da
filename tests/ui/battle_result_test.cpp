// The result screens of a won battle.

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/flow/phases.h"
#include "battle/result/result_steps.h"
#include "input/keys.h"
#include "party/gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "runtime/ui/text.h"
#include "state/save_layout.h"
#include "ui/framework/driver.h"
#include "ui/screen_stage.h"
#include "ui/screens/battle/phase_sync.h"
#include "ui/screens/screens.h"

namespace {

using namespace seirinki;
using namespace XdGUI;

// The result screen is opened directly, with no battle fought first, so the party's values and the
// rewards are written into the state by hand.
struct BattleResult : testing::Test {
    ScreenStage stage;
    GameLib& app = stage.app;

    BattleResult() { add_game_screens(app); }

    void open_result(int members) {
        stage.game.start_game(members);
        hen_player_reset(app);
        app.player_max = static_cast<std::int8_t>(members);
        app.btl_ply_max = members;
        app.battle_end_flg = app.btl_result_flg = true;
        for (int i = 0; i < members; ++i) {
            // HP equals its maximum, from 480 for the first member to 665 for the sixth (480 + 37
            // * 5), while SP stays below its maximum of 95.
            app.btl_chr_hp_write[i] = app.btl_chr_hp_max[i] = 480 + 37 * i;
            app.btl_chr_sp_write[i] = 60 + i;
            app.btl_chr_sp_max[i] = 95;
            app.btl_chr_bp_gauge_write[i] = 9 * i;
        }
        app.btl_get_gold = 1280;
        app.btl_get_exp = 45600;
        app.btl_get_exp_bonus = 4560;
        app.btl_get_skill_point = 24;
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Btl07_Result, .layer = 0});
        stage.run_frames(60);
    }
};

TEST_F(BattleResult, ShowsWhatWasEarned) {
    open_result(6);
    stage.write_screenshot("result");
    app.selPha = result_step::new_skills;
    // Character 0 gets two skills and character 3 one with its level-up mark set. get_skill_max
    // holds the number of entries filled in, so it has to agree with the two lists.
    app.sys->get_skill_list[0] = {0, 1};
    app.sys->get_skill_lvup[0] = {false, false};
    app.sys->get_skill_max[0] = 2;
    app.sys->get_skill_list[3] = {kFirstBreakSkill + 3 * kBreakSkillsPerCharacter};
    app.sys->get_skill_lvup[3] = {true};
    app.sys->get_skill_max[3] = 1;
    app.btl_get_exp = app.btl_get_exp_bonus = 0;
    app.ResultSkillWinMove = 135;
    stage.write_screenshot("result_skill_slides");
    app.ResultSkillWinMove = 0;
    stage.write_screenshot("result_skill");
}

TEST_F(BattleResult, ShowsSmallParties) {
    open_result(3);
    set(app, saved::level_index[0], 998);  // the last level: no more experience to earn
    set(app, saved::experience_needed[0], 0);
    // The screen has been open since open_result, so it needs a frame to take up the changed
    // level.
    stage.run_frames(1);
    stage.write_screenshot("result_small_party");
}

TEST_F(BattleResult, ShowsFormationsOneByOne) {
    open_result(6);
    app.selPha = result_step::new_formations;
    // With two new formations, the answer is next_formation after opening and after the first
    // command, then all_shown from the tap on.
    app.sys->get_jinkei_list[1] = {2, 3};
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl07_Result_Jinkei, .layer = 1});
    stage.run_frames(4);
    EXPECT_EQ(app.SyousaiSel, result_answer::next_formation);
    stage.write_screenshot("result_formation");
    // Clears the last answer before sending the command, because a leftover value would look like
    // a reply.
    const auto confirm = [&] {
        app.SyousaiSel = 0;
        Bridge::SendCommand(app, ECommand::BtlResulrJinkeiUpdate, EPrefab::Btl07_Result_Jinkei, 0);
        return app.SyousaiSel;
    };
    EXPECT_EQ(confirm(), result_answer::next_formation);
    app.SyousaiSel = 0;
    stage.tap(568, 320);
    EXPECT_EQ(app.SyousaiSel, result_answer::all_shown)
        << "a tap should continue, as a key press does";
    EXPECT_EQ(confirm(), result_answer::all_shown)
        << "pressing the key again shouldn't change anything";
}

TEST_F(BattleResult, ListsWhatWasFound) {
    constexpr int kSword = 70;
    open_result(6);
    add_new_gear(app, GearKind::weapon, kSword, std::array{7});
    const int kept = add_new_gear(app, GearKind::weapon, kSword, std::array{7});
    const auto show_items = [&](int count, const char* picture) {
        app.get_item_cnt = static_cast<std::int16_t>(count);
        for (int i = 0; i < count; ++i) {
            // The first three entries are items 70, 71 and 70, so the same sword is found twice
            // with another item between. From the fourth on the numbers are 9, 12 and so on, up to
            // 54 in the long list.
            app.getItem[i] = static_cast<std::int16_t>(i < 3 ? kSword + i % 2 : 3 * i);
            app.getItemCount[i] = i + 1;
            // -1 links an entry to no piece of gear. Entries 0 and 2 then get the two swords made
            // above, the earlier of which is taken to have the index just before kept.
            app.getWepSetIdx[i] = app.getAmrSetIdx[i] = -1;
        }
        app.getWepSetIdx[0] = static_cast<std::int16_t>(kept);
        app.getWepSetIdx[2] = static_cast<std::int16_t>(kept - 1);
        Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl07_Result01, .layer = 1});
        stage.run_frames(60);
        stage.write_screenshot(picture);
        const auto texts = Driver::layer(app, 1)->Obj->all<rt::ui::Text>(false);
        // Whole texts are compared, so ×12 in the long list doesn't count as ×2, the amount of the
        // second entry.
        for (const char* text : {"ファルシオン＋７", "×2", "所持上限に達しています"})
            EXPECT_EQ(std::ranges::count(texts, text, &rt::ui::Text::text), 1) << text;
        stage.tap(20, 20);
        EXPECT_EQ(app.SyousaiSel, result_answer::close)
            << "a tap beside the window should close it";
        // The layer has to be gone before show_items opens the same one again for the longer list.
        Bridge::XdGUIEndLayer(app, 1);
        stage.run_frames(4);
    };
    show_items(3, "result_items");
    show_items(19, "result_many_items");
}

/// Shows experience, skills, a formation and a found item, and confirms each by key alone.
TEST_F(BattleResult, CanBeReadWithTheConfirmKeyAlone) {
    open_result(6);
    app.btl_get_skill_point = 400;
    app.get_item_cnt = 1;
    ASSERT_TRUE(start_result(app));
    app.gamPha = kPhaseBattle;
    app.btl_pha = battle_phase::result;
    std::vector<int> steps{result_step::rewards};
    bool is_finished = false;
    // The limit ends the loop if a step never finishes. is_finished then stays false, which fails
    // the test below.
    for (int frame = 0; frame < 3000 && !is_finished; ++frame) {
        stage.run_frames();
        // The key is down in one frame out of 20 (0, 20, 40 and so on), so two presses are never
        // taken for one that is held.
        app.joyTrg = frame % 20 == 0 ? kSelect : 0;
        is_finished = BtlResultCtrl(app);
        update_battle_screens(app);
        if (app.selPha == steps.back()) continue;
        steps.push_back(app.selPha);
        // The formations are put in on reaching levelled, two steps ahead of new_formations, so
        // that this step has something to show.
        if (app.selPha == result_step::levelled) {
            app.sys->get_jinkei_list[1] = {2, 3};
            app.get_jinkei_cnt = 2;
        }
    }
    EXPECT_TRUE(is_finished);
    using namespace result_step;
    // The whole path is compared, so a step that is skipped, revisited or out of order fails the
    // test.
    EXPECT_EQ(steps, (std::vector<int>{rewards, levelling, levelled, new_skills, new_formations,
                                       found_items, finished}));
    EXPECT_GT(get(app, saved::level_index[0]), 0);
    EXPECT_GT(app.sys->get_skill_max[0], 0);
    EXPECT_EQ(app.btl_get_exp, 0);
}

}  // namespace
