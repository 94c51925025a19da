// Whole battles by mouse, by keys and by pad alone. Each battle uses every command, goes back from
// every list and from choosing a target, and is won.

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "battle/actions/status_reset.h"
#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "common/random.h"
#include "devtools/start_point.h"
#include "party/formations.h"
#include "party/items.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"

using namespace seirinki;
namespace phase = battle_phase;

namespace {

/// A player with one device.
struct DevicePlayer {
    Game& game;
    GameLib& app = game.app;

    explicit DevicePlayer(Game& g) : game(g) {}
    virtual ~DevicePlayer() = default;
    virtual void choose_command(int choice) = 0;
    virtual void confirm() = 0;  ///< confirms the selection
    virtual void go_back() = 0;
    virtual void stop_auto_battle() { confirm(); }
};

struct TouchPlayer : DevicePlayer {
    using DevicePlayer::DevicePlayer;

    void choose_command(int choice) override {
        // The buttons from top to bottom, on the right and on the left of the battle.
        constexpr int kRight[] = {menu_command::attack,      menu_command::skill,
                                  menu_command::break_skill, menu_command::item,
                                  menu_command::formation,   menu_command::change_row,
                                  menu_command::defend};
        constexpr int kLeft[] = {menu_command::repeat, menu_command::auto_battle,
                                 menu_command::escape, menu_command::speed};
        for (int i = 0; i < std::ssize(kRight); ++i) {
            if (kRight[i] == choice) game.click(1036, 150 + 54 * i);
        }
        for (int i = 0; i < std::ssize(kLeft); ++i) {
            if (kLeft[i] == choice) game.click(82, 213 + 48 * i);
        }
    }
    void confirm() override {
        switch (app.btl_pha) {
            case phase::choose_enemy_target:
            case phase::choose_party_target: {
                const int battler = target();
                game.click(app.btl_chr_cen_x[battler], app.btl_chr_cen_y[battler]);
                return;
            }
            case phase::formation:
                game.click(400, 118);
                return;
            default:
                game.click(420, 110);  // the first row of a list; elsewhere any place will do
        }
    }
    void go_back() override { game.click(1082, 574); }
    void stop_auto_battle() override { game.click(45, 345); }

  private:
    int target() const {
        const bool enemies = app.btl_pha == phase::choose_enemy_target;
        for (int idx = enemies ? app.btl_ply_max : 0; idx < app.btl_chr_max; ++idx) {
            if (app.btl_chr_hp[idx] > 0) return idx;
        }
        return 0;
    }
};

/// Keys and pads, which move a cursor.
template <class Button>
struct ButtonPlayer : DevicePlayer {
    Button left, down, confirm_button, back_button;

    ButtonPlayer(Game& g, Button left_, Button down_, Button yes_, Button no_)
        : DevicePlayer(g), left(left_), down(down_), confirm_button(yes_), back_button(no_) {}

    void choose_command(int choice) override {
        constexpr int kRound = 8;  // after a whole column, moves to the one beside it
        const int wanted = GetBtlIdxChg(app, choice);
        for (int i = 1; i < 20 && app.BtlComCur != wanted; ++i)
            game.press(i % kRound ? down : left);
        EXPECT_EQ(app.BtlComCur, wanted);
        game.press(confirm_button);
    }
    void confirm() override { game.press(confirm_button); }
    void go_back() override { game.press(back_button); }
};

std::unique_ptr<DevicePlayer> make_player(Game& game, const std::string& device) {
    if (device == "finger") return std::make_unique<TouchPlayer>(game);
    using rt::Key, rt::PadButton;
    if (device == "keys") {
        return std::make_unique<ButtonPlayer<Key>>(game, Key::left, Key::down, Key::enter,
                                                   Key::escape);
    }
    return std::make_unique<ButtonPlayer<PadButton>>(game, PadButton::left, PadButton::down,
                                                     PadButton::south, PadButton::east);
}

struct Devices : testing::TestWithParam<std::string> {
    Game game;
    GameLib& app = game.app;
    std::unique_ptr<DevicePlayer> player = make_player(game, GetParam());
    std::set<int> cancelled_phases;  ///< phases that the player left with the back key

    bool run_until(const std::function<bool()>& condition, int frames = 1200) {
        while (frames-- > 0 && !condition()) game.run_frames();
        return condition();
    }
    bool run_until_phase(int wanted) {
        return run_until([&] { return app.btl_pha == wanted; }, 120);
    }

    /// Whether a party member is asked for a command and the menu is ready.
    bool is_command_menu_ready() {
        using XdGUI::Bridge::IsContainPrefab, XdGUI::Bridge::IsSleepLayer;
        return app.gamPha == kPhaseBattle && app.btl_pha == phase::command &&
               IsBtlChrActionTurn(app) && IsContainPrefab(app, XdGUI::EPrefab::Btl00_TOP) &&
               !IsSleepLayer(app, 0) && !app.isBtlCommandMove;
    }
    bool run_to_next_turn() {
        return run_until([&] { return is_command_menu_ready(); });
    }

    /// Restores the party's HP and everybody's EP, adds to the break gauge, and sets the HP of each
    /// enemy to `enemy_hp`.
    void restore_battlers(int enemy_hp) {
        for (int idx = 0; idx < app.btl_chr_max; ++idx) {
            if (app.btl_chr_hp[idx] < 1) continue;
            const int hp = IsBtlEnemy(app, idx) ? enemy_hp : app.btl_chr_hp_max[idx];
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = hp;
            if (IsBtlEnemy(app, idx)) app.btl_chr_hp_max[idx] = std::max(hp, 1);
            app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = app.btl_chr_sp_max[idx];
            if (!IsBtlEnemy(app, idx)) BtlBpAdd(app, idx, 42);
        }
    }

    /// Goes back from a step and then uses `again` to return to it.
    void go_back_and_return(int step, int before, const std::function<void()>& again) {
        SCOPED_TRACE("going back from phase " + std::to_string(step));
        game.run_frames(40);  // lists fade in
        player->go_back();
        ASSERT_TRUE(run_until_phase(before)) << "the game is in phase " << app.btl_pha;
        cancelled_phases.insert(step);
        game.run_frames(40);
        again();
        ASSERT_TRUE(run_until_phase(step)) << "the game is in phase " << app.btl_pha;
        game.run_frames(40);
    }

    /// Chooses the first row of a list. With keys, the cursor may be on the tabs at first.
    void choose_first_row(int list) {
        for (int i = 0; i < 3 && app.btl_pha == list; ++i) {
            player->confirm();
            game.run_frames(8);
        }
    }

    /// Gives a command completely, and goes back once from each of its steps.
    void give_command(int command) {
        SCOPED_TRACE("command " + std::to_string(command));
        const auto choose = [&] { player->choose_command(command); };
        choose();
        int list = -1;
        if (command == menu_command::item) list = phase::item_list;
        if (command == menu_command::skill || command == menu_command::break_skill)
            list = phase::skill_list;
        if (command == menu_command::formation) list = phase::formation;
        if (list >= 0) {
            ASSERT_TRUE(run_until_phase(list)) << "the game is in phase " << app.btl_pha;
            ASSERT_NO_FATAL_FAILURE(go_back_and_return(list, phase::command, choose));
            choose_first_row(list);
        }
        game.run_frames(4);
        const int target_phase = app.btl_pha;
        if (target_phase != phase::choose_enemy_target &&
            target_phase != phase::choose_party_target)
            return;
        // Going back from a repeated skill or item leads to its list and not to the commands.
        if (command != menu_command::repeat) {
            ASSERT_NO_FATAL_FAILURE(
                go_back_and_return(target_phase, list >= 0 ? list : phase::command,
                                   [&] { list >= 0 ? choose_first_row(list) : choose(); }));
        }
        for (int i = 0; i < 3 && app.btl_pha == target_phase; ++i) player->confirm();
        EXPECT_NE(app.btl_pha, target_phase) << "choosing a target should work";
    }
};

std::string name_of(const testing::TestParamInfo<std::string>& info) { return info.param; }

}  // namespace

INSTANTIATE_TEST_SUITE_P(By, Devices, testing::Values("finger", "keys", "pad"), name_of);

TEST_P(Devices, WholeBattleWorksWithEveryCommandAndBackStep) {
    start_in_story(game.machine, app, {.level = 60, .monster_group = 1, .party = "all"},
                   assets_folder() + "/story/quests.txt");
    for (int item = 0; item < 5; ++item) item_add(app, item, 5);
    SetJinkeiMaster(app, 3);
    std::set<int> untested{
        menu_command::attack,      menu_command::skill,      menu_command::break_skill,
        menu_command::item,        menu_command::change_row, menu_command::defend,
        menu_command::formation,   menu_command::escape,     menu_command::speed,
        menu_command::auto_battle, menu_command::repeat};
    ASSERT_TRUE(run_to_next_turn());
    for (int turn = 0; turn < 60 && !untested.empty(); ++turn) {
        ASSERT_TRUE(run_to_next_turn()) << "phase " << app.btl_pha;
        game.run_frames(5);
        restore_battlers(100'000);
        const auto next = std::ranges::find_if(
            untested, [&](int command) { return unavailable_reason(app, command).empty(); });
        ASSERT_NE(next, untested.end());
        const int command = *next;
        // Only the leader can choose formations, and may get a turn later: the others attack until
        // then.
        untested.erase(next);
        if (command == menu_command::escape) {
            player->choose_command(command);
            ASSERT_TRUE(run_until_phase(phase::confirm_escape));
            game.run_frames(20);
            player->go_back();
            ASSERT_TRUE(run_until_phase(phase::command))
                << "the player should be able to stay in the battle";
        } else if (command == menu_command::speed) {
            const float before = app.sys->ply_speed;
            player->choose_command(command);
            EXPECT_NE(app.sys->ply_speed, before);
        } else if (command == menu_command::auto_battle) {
            player->choose_command(command);
            EXPECT_TRUE(run_until([&] { return app.btl_auto_flg; }));
            game.run_frames(60);
            player->stop_auto_battle();
            EXPECT_TRUE(run_until([&] { return !app.btl_auto_flg_keep; }, 10));
        } else {
            ASSERT_NO_FATAL_FAILURE(give_command(command));
        }
        if (untested == std::set<int>{menu_command::formation})
            untested.insert(menu_command::repeat);
    }
    EXPECT_TRUE(untested.empty()) << "each device should have been able to give every command";
    EXPECT_EQ(cancelled_phases,
              (std::set<int>{phase::choose_party_target, phase::choose_enemy_target,
                             phase::item_list, phase::skill_list, phase::formation}));

    for (int turn = 0; turn < 30 && app.btl_pha != phase::victory; ++turn) {
        if (!run_until([&] { return is_command_menu_ready() || app.btl_pha == phase::victory; }))
            break;
        restore_battlers(1);
        if (is_command_menu_ready()) give_command(menu_command::attack);
    }
    EXPECT_TRUE(run_until([&] { return app.btl_pha == phase::victory; }));
    for (int i = 0; i < 60 && app.gamPha != kPhaseField; ++i) {
        player->confirm();
        game.run_frames(20);
    }
    EXPECT_EQ(app.gamPha, kPhaseField)
        << "key presses alone should lead from the victory back to the map";
}

TEST_P(Devices, BattleShowsOneHelpPage) {
    using namespace XdGUI::Info::Chart;
    start_in_story(game.machine, app, {.quest = 3, .monster_group = 0},
                   assets_folder() + "/story/quests.txt");
    set(app, saved::battles_won, 7);
    for (const int chart : {CHART_BTL_START, CHART_BTMG, CHART_AUTO_BTL})
        set(app, saved::tutorials_seen[chart], 0);
    ASSERT_TRUE(run_until([&] { return app.isBtlChartDraw; }));
    game.run_frames(30);
    player->confirm();
    ASSERT_TRUE(run_until([&] { return !app.isBtlChartDraw && is_command_menu_ready(); }));
    game.run_frames(30);
    player->choose_command(menu_command::skill);
    ASSERT_TRUE(run_until_phase(phase::skill_list));
    game.run_frames(40);
    EXPECT_FALSE(app.isBtlChartDraw) << "the help for skills should wait for the next fight";
    EXPECT_TRUE(IsChartDraw(app, CHART_BTMG));
}

/// Players who know the menu press keys before it appears: the keys must count, and in their order.
/// With only one enemy, the command 攻撃 would attack at once.
TEST(EarlyKeys, AreHandledInOrder) {
    for (const int after : {0, 2, 4, 8, 16}) {
        Game game;
        GameLib& app = game.app;
        start_in_story(game.machine, app, {.quest = 18, .monster_group = 156},
                       assets_folder() + "/story/quests.txt");
        for (int i = 0; i < 600 && app.btl_pha != phase::command; ++i) {
            game.send_key(rt::Key::enter, i % 8 < 4);  // confirms the messages
            game.run_frames();
        }
        game.send_key(rt::Key::enter, false);
        game.run_frames(after);
        game.press(rt::Key::down);
        game.press(rt::Key::enter);
        game.run_frames(30);
        EXPECT_EQ(app.btl_pha, phase::skill_list) << after << " frames after the turn began";
    }
}

void restore_party_hp(GameLib& app) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (IsBtlEnemy(app, idx) || app.btl_chr_hp[idx] < 1) continue;
        app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx];
    }
}

/// Fights the battles of the game's first hour, region by region, only by attacking, with a key
/// press twice a second; at triple speed, four times a second. The party is healed all the time,
/// because only the duration matters here.
TEST(EarlyBattles, AreShort) {
    constexpr int kPress = 8, kFights = 8;
    constexpr struct { int quest, group; } kLands[] = {{3, 0}, {4, 1}, {5, 40}, {7, 2}, {8, 41}};
    for (const int speed : {1, 3}) {
        const int press_interval = speed == 1 ? 22 : 7, max_seconds = speed == 1 ? 25 : 10;
        for (const auto& [quest, group] : kLands) {
            Game game;
            GameLib& app = game.app;
            start_in_story(game.machine, app, {.quest = quest},
                           assets_folder() + "/story/quests.txt");
            set(app, saved::option_battle_speed, speed - 1);
            game.run_frames(60);
            int frames = 0;
            for (int fight = 0; fight < kFights; ++fight) {
                // Each battle uses its own random numbers, whatever came before.
                set_seed(app, RandomStream::game, fight);
                set(app, saved::monster_group, group);
                app.gamPha = kPhaseBattleStart;
                do {
                    game.press(rt::Key::enter);
                    game.run_frames(press_interval);
                    restore_party_hp(app);
                    frames += press_interval + kPress;
                } while (app.gamPha != kPhaseField && frames < 20'000);
                game.run_frames(60);
            }
            const float seconds = static_cast<float>(frames) / 60 / kFights;
            std::printf("a battle against monster group %d takes %.1f seconds at speed %d\n", group,
                        seconds, speed);
            EXPECT_LT(seconds, max_seconds) << "group " << group;
        }
    }
}
