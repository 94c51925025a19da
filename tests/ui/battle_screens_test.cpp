// The screens of a battle: panels, commands and the order of turns.

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "battle/commands/menu.h"
#include "battle/flow/enemy_groups.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/start.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/download_state.h"
#include "runtime/ui/box.h"
#include "state/battler_flags.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "ui/framework/driver.h"
#include "ui/framework/item_phase.h"
#include "ui/screen_stage.h"
#include "ui/screens/screens.h"

namespace {

using namespace seirinki;
using namespace XdGUI;

// The fight is built by the battle's own start routines, without running its main loop. A test
// then sets the phase or a battler's state by hand and looks at what the screens make of it.
struct BattleScreens : testing::Test {
    ScreenStage stage;
    GameLib& app = stage.app;
    rt::Resources files{assets_folder()};

    BattleScreens() {
        add_game_screens(app);
        stage.game.sys.download = std::make_shared<DownloadState>(DownloadState{files, ""});
    }

    /// Taps on a command of the menu, counted from the top.
    void tap_command(int row) { stage.tap(1030, 490 - 54 * static_cast<float>(row)); }

    // Creates the players, the enemies, their positions and the queue of turns, in this order,
    // before Btl00_BASE opens on layer 3. The screen thus finds a complete battle in its first
    // frame.
    void start_battle(int members) {
        stage.game.start_game(members);
        hen_player_reset(app);
        app.player_max = static_cast<std::int8_t>(members);
        set(app, saved::monster_group, 5);
        BtlInit(app);
        PhaBtlInitPlyMake(app);
        PhaBtlInitEmyMake(app);
        BtlChrPosSet(app);
        BtlActQueInit(app);
        BtlActQueCtrl(app);
        BtlActOrderTblSet(app);
        BtlActTblCopy(app);
        app.battle_flg = true;
        app.normalBtlMode = true;
        // -1 means that no command was chosen yet. Tests compare with it to see that a tap had no
        // effect.
        app.BtlComSel = app.BtlComCur = -1;
        app.TurnActChrIdx = 0;
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Btl00_BASE, .layer = 3});
        stage.run_frames(4);
    }
    // Kept apart from start_battle, so that a test can open the menu late or not at all. The 50
    // frames let the menu settle before it is tapped.
    void open_commands() {
        Bridge::XdGUIAdd(
            app,
            {.screen = EPrefab::Btl00_TOP, .layer = 0, .phase = GetBtlTopMakeData(app, 0, true)});
        stage.run_frames(50);
    }
};

TEST_F(BattleScreens, ShowTheFight) {
    start_battle(6);
    // Gives the panels different cases to draw at once: battler 1 has two flags and two ailments,
    // battler 2 is down to 20 HP and battler 4 has none left.
    app.btl_chr_flg[1] = battler_flag::blocks_damage | battler_flag::counterattacks;
    app.btl_chr_stat[1] = ailment::poison | ailment::sleep;
    app.btl_chr_hp_write[2] = 20;
    app.btl_chr_hp_write[4] = 0;
    app.btl_pha = battle_phase::action;
    BtlTargetSet(app, app.btl_ply_max);
    app.BtlMessageDisp = {true, false};
    app.BtlMessage[0] = "スライムがあらわれた！";
    app.BtlMessageColor[0] = 0xffffff;
    app.ComboNumData = {12, 0};
    app.TDamageNumData = {34567, 0};
    stage.write_screenshot("battle_hud");
    open_commands();
    stage.write_screenshot("battle_commands");
}

TEST_F(BattleScreens, TheFirstCommandCounts) {
    start_battle(4);
    open_commands();
    tap_command(0);
    EXPECT_EQ(app.BtlComSel, menu_command::attack);
    // The second row lies 54 lower than the first, at a height of 436. The choice made by the
    // first tap has to survive this one.
    tap_command(1);
    EXPECT_EQ(app.BtlComSel, menu_command::attack);
    stage.write_screenshot("battle_small_party");
}

TEST_F(BattleScreens, CommandsCanBeOnTheLeft) {
    set(app, saved::option_commands_left, 1);
    // The option is already set when the screens open, so the menu is laid out on the left from
    // the start.
    start_battle(4);
    open_commands();
    tap_command(0);  // nothing is there now
    EXPECT_EQ(app.BtlComSel, -1);
    // The same height as row 0, but at x = 100 instead of 1030.
    stage.tap(100, 490);
    EXPECT_EQ(app.BtlComSel, menu_command::attack);
    stage.write_screenshot("battle_commands_left");
}

TEST_F(BattleScreens, FacesBesideAListShowTheTurnOrder) {
    start_battle(4);
    app.btl_pha = battle_phase::item_list;
    stage.run_frames(60);
    std::vector<std::pair<float, int>> visible_faces;  // from left to right
    const Mapper queue = Mapper(*Driver::layer(app, 3)->Obj).child("btl_queue");
    int battler = -1;  // the first object is the template from which the others are copied
    for (rt::Object* plate : queue.root()->children()) {
        // The number goes up for hidden plates too, because a battler is identified by the
        // position of its plate: the second child is battler 0, the third battler 1.
        if (plate->active()) visible_faces.emplace_back(rt::ui::box_of(*plate).position.x, battler);
        ++battler;
    }
    // Pairs are compared by their first part, so this orders the faces by x.
    std::ranges::sort(visible_faces);
    ASSERT_EQ(std::ssize(visible_faces), app.btl_chr_max - app.btl_chr_death);
    const auto turn_of = [&](const auto& one) {
        // The battler's place in the order of turns. One that isn't in the table gets the table's
        // size and so counts as last.
        return std::ranges::find(app.btl_act_order_tbl, one.second) - app.btl_act_order_tbl.begin();
    };
    // If battlers 2, 0 and 5 act first, the faces from left to right must give the turns 0, 1, 2.
    // A falling number means a face in the wrong place.
    EXPECT_TRUE(std::ranges::is_sorted(visible_faces, {}, turn_of));
    stage.write_screenshot("battle_faces");
}

TEST_F(BattleScreens, ASkillIsChosenByASecondTap) {
    start_battle(4);
    for (const int skill : {0, 1, 2, 17, kFirstCompoundSkill}) SetCharaSkill(app, 0, skill, true);
    app.btl_act_que_tbl[0] = 0;
    app.SelSkillItemNum = -1;
    app.btl_pha = battle_phase::skill_list;
    // A stacked screen waits for the next request, so the tabs on layer 2 and the list on layer 1
    // open together.
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab, .layer = 2, .cname = "Btl_SkillTab"});
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu02_skill,
                           .layer = 1,
                           .phase = ComposePhase(SkillPhase{.charId = 0, .isBattle = true}),
                           .cname = "Btl_Skill"});
    stage.run_frames(30);
    stage.write_screenshot("battle_skills");
    const rt::Object* hint =
        Mapper(*Driver::layer(app, 1)->Obj).object("item_waku_base/empty_txt/TEXT1");
    EXPECT_TRUE(hint->active()) << "the hint on how to choose should be visible";
    // Both taps hit the same spot. The first marks the skill and hides the hint, and the second
    // changes SelSkillItemNum from -1 to 0.
    const auto tap_first_skill = [&] { stage.tap(400, 540); };
    tap_first_skill();
    EXPECT_EQ(app.SelSkillItemNum, -1) << "the first tap should only mark the skill";
    EXPECT_FALSE(hint->active());
    tap_first_skill();
    EXPECT_EQ(app.SelSkillItemNum, 0);
}

}  // namespace
