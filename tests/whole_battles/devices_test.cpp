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
struct Hand {
    Game& game;
    GameLib& app = game.app;

    explicit Hand(Game& g) : game(g) {}
    virtual ~Hand() = default;
    virtual void command(int choice) = 0;
    virtual void confirm() = 0;  ///< confirms the selection
    virtual void back() = 0;
    virtual void stop_auto() { confirm(); }
};

struct Finger : Hand {
    using Hand::Hand;

    void command(int choice) override {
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
                const int who = target();
                game.click(app.btl_chr_cen_x[who], app.btl_chr_cen_y[who]);
                return;
            }
            case phase::formation:
                game.click(400, 118);
                return;
            default:
                game.click(420, 110);  // the first row of a list; elsewhere any place will do
        }
    }
    void back() override { game.click(1082, 574); }
    void stop_auto() override { game.click(45, 345); }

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
struct Buttons : Hand {
    Button left, down, yes, no;

    Buttons(Game& g, Button left_, Button down_, Button yes_, Button no_)
        : Hand(g), left(left_), down(down_), yes(yes_), no(no_) {}

    void command(int choice) override {
        constexpr int kRound = 8;  // after a whole column, moves to the one beside it
        const int wanted = GetBtlIdxChg(app, choice);
        for (int i = 1; i < 20 && app.BtlComCur != wanted; ++i)
            game.press(i % kRound ? down : left);
        EXPECT_EQ(app.BtlComCur, wanted);
        game.press(yes);
    }
    void confirm() override { game.press(yes); }
    void back() override { game.press(no); }
};

std::unique_ptr<Hand> hand_of(Game& game, const std::string& device) {
    if (device == "finger") return std::make_unique<Finger>(game);
    using rt::Key, rt::PadButton;
    if (device == "keys") {
        return std::make_unique<Buttons<Key>>(game, Key::left, Key::down, Key::enter, Key::escape);
    }
    return std::make_unique<Buttons<PadButton>>(game, PadButton::left, PadButton::down,
                                                PadButton::south, PadButton::east);
}

struct Devices : testing::TestWithParam<std::string> {
    Game game;
    GameLib& app = game.app;
    std::unique_ptr<Hand> hand = hand_of(game, GetParam());
    std::set<int> backed_out;  ///< phases that the player left with the back key

    bool until(const std::function<bool()>& there, int frames = 1200) {
        while (frames-- > 0 && !there()) game.frames();
        return there();
    }
    bool in(int wanted) {
        return until([&] { return app.btl_pha == wanted; }, 120);
    }

    /// Whether a party member is asked for a command and the menu is ready.
    bool asked() {
        using XdGUI::Bridge::IsContainPrefab, XdGUI::Bridge::IsSleepLayer;
        return app.gamPha == kPhaseBattle && app.btl_pha == phase::command &&
               IsBtlChrActionTurn(app) && IsContainPrefab(app, XdGUI::EPrefab::Btl00_TOP) &&
               !IsSleepLayer(app, 0) && !app.isBtlCommandMove;
    }
    bool next_turn() {
        return until([&] { return asked(); });
    }

    /// Restores the party's HP and everybody's EP, adds to the break gauge, and sets the HP of each
    /// enemy to `enemy_hp`.
    void keep_everybody_up(int enemy_hp) {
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
    void back_and_again(int step, int before, const std::function<void()>& again) {
        SCOPED_TRACE("going back from phase " + std::to_string(step));
        game.frames(40);  // lists fade in
        hand->back();
        ASSERT_TRUE(in(before)) << "the game is in phase " << app.btl_pha;
        backed_out.insert(step);
        game.frames(40);
        again();
        ASSERT_TRUE(in(step)) << "the game is in phase " << app.btl_pha;
        game.frames(40);
    }

    /// Chooses the first row of a list. With keys, the cursor may be on the tabs at first.
    void take_from(int list) {
        for (int i = 0; i < 3 && app.btl_pha == list; ++i) {
            hand->confirm();
            game.frames(8);
        }
    }

    /// Gives a command completely, and goes back once from each of its steps.
    void give(int command) {
        SCOPED_TRACE("command " + std::to_string(command));
        const auto choose = [&] { hand->command(command); };
        choose();
        int list = -1;
        if (command == menu_command::item) list = phase::item_list;
        if (command == menu_command::skill || command == menu_command::break_skill)
            list = phase::skill_list;
        if (command == menu_command::formation) list = phase::formation;
        if (list >= 0) {
            ASSERT_TRUE(in(list)) << "the game is in phase " << app.btl_pha;
            ASSERT_NO_FATAL_FAILURE(back_and_again(list, phase::command, choose));
            take_from(list);
        }
        game.frames(4);
        const int aims = app.btl_pha;
        if (aims != phase::choose_enemy_target && aims != phase::choose_party_target) return;
        // Going back from a repeated skill or item leads to its list and not to the commands.
        if (command != menu_command::repeat) {
            ASSERT_NO_FATAL_FAILURE(back_and_again(aims, list >= 0 ? list : phase::command, [&] {
                list >= 0 ? take_from(list) : choose();
            }));
        }
        for (int i = 0; i < 3 && app.btl_pha == aims; ++i) hand->confirm();
        EXPECT_NE(app.btl_pha, aims) << "choosing a target should work";
    }
};

std::string name_of(const testing::TestParamInfo<std::string>& info) { return info.param; }

}  // namespace

INSTANTIATE_TEST_SUITE_P(By, Devices, testing::Values("finger", "keys", "pad"), name_of);

TEST_P(Devices, AWholeBattleIsFoughtWithEveryCommandAndEveryWayBack) {
    start_in_story(game.machine, app, {.level = 60, .monster_group = 1, .party = "all"},
                   baked_files() + "/story/quests.txt");
    for (int item = 0; item < 5; ++item) item_add(app, item, 5);
    SetJinkeiMaster(app, 3);
    std::set<int> open{
        menu_command::attack,      menu_command::skill,      menu_command::break_skill,
        menu_command::item,        menu_command::change_row, menu_command::defend,
        menu_command::formation,   menu_command::escape,     menu_command::speed,
        menu_command::auto_battle, menu_command::repeat};
    ASSERT_TRUE(next_turn());
    for (int turn = 0; turn < 60 && !open.empty(); ++turn) {
        ASSERT_TRUE(next_turn()) << "phase " << app.btl_pha;
        game.frames(5);
        keep_everybody_up(100'000);
        const auto next = std::ranges::find_if(
            open, [&](int command) { return unavailable_reason(app, command).empty(); });
        ASSERT_NE(next, open.end());
        const int command = *next;
        // Only the leader can choose formations, and may get a turn later: the others attack until
        // then.
        open.erase(next);
        if (command == menu_command::escape) {
            hand->command(command);
            ASSERT_TRUE(in(phase::confirm_escape));
            game.frames(20);
            hand->back();
            ASSERT_TRUE(in(phase::command)) << "the player should be able to stay in the battle";
        } else if (command == menu_command::speed) {
            const float before = app.sys->ply_speed;
            hand->command(command);
            EXPECT_NE(app.sys->ply_speed, before);
        } else if (command == menu_command::auto_battle) {
            hand->command(command);
            EXPECT_TRUE(until([&] { return app.btl_auto_flg; }));
            game.frames(60);
            hand->stop_auto();
            EXPECT_TRUE(until([&] { return !app.btl_auto_flg_keep; }, 10));
        } else {
            ASSERT_NO_FATAL_FAILURE(give(command));
        }
        if (open == std::set<int>{menu_command::formation}) open.insert(menu_command::repeat);
    }
    EXPECT_TRUE(open.empty()) << "each device should have been able to give every command";
    EXPECT_EQ(backed_out, (std::set<int>{phase::choose_party_target, phase::choose_enemy_target,
                                         phase::item_list, phase::skill_list, phase::formation}));

    for (int turn = 0; turn < 30 && app.btl_pha != phase::victory; ++turn) {
        if (!until([&] { return asked() || app.btl_pha == phase::victory; })) break;
        keep_everybody_up(1);
        if (asked()) give(menu_command::attack);
    }
    EXPECT_TRUE(until([&] { return app.btl_pha == phase::victory; }));
    for (int i = 0; i < 60 && app.gamPha != kPhaseField; ++i) {
        hand->confirm();
        game.frames(20);
    }
    EXPECT_EQ(app.gamPha, kPhaseField)
        << "key presses alone should lead from the victory back to the map";
}

TEST_P(Devices, AFightExplainsOneThing) {
    using namespace XdGUI::Info::Chart;
    start_in_story(game.machine, app, {.quest = 3, .monster_group = 0},
                   baked_files() + "/story/quests.txt");
    set(app, saved::battles_won, 7);
    for (const int chart : {CHART_BTL_START, CHART_BTMG, CHART_AUTO_BTL})
        set(app, saved::tutorials_seen[chart], 0);
    ASSERT_TRUE(until([&] { return app.isBtlChartDraw; }));
    game.frames(30);
    hand->confirm();
    ASSERT_TRUE(until([&] { return !app.isBtlChartDraw && asked(); }));
    game.frames(30);
    hand->command(menu_command::skill);
    ASSERT_TRUE(in(phase::skill_list));
    game.frames(40);
    EXPECT_FALSE(app.isBtlChartDraw) << "the help for skills should wait for the next fight";
    EXPECT_TRUE(IsChartDraw(app, CHART_BTMG));
}

/// Players who know the menu press keys before it appears: the keys must count, and in their order.
/// With only one enemy, the command 攻撃 would attack at once.
TEST(EarlyKeys, CountInTheirOrder) {
    for (const int after : {0, 2, 4, 8, 16}) {
        Game game;
        GameLib& app = game.app;
        start_in_story(game.machine, app, {.quest = 18, .monster_group = 156},
                       baked_files() + "/story/quests.txt");
        for (int i = 0; i < 600 && app.btl_pha != phase::command; ++i) {
            game.key(rt::Key::enter, i % 8 < 4);  // confirms the messages
            game.frames();
        }
        game.key(rt::Key::enter, false);
        game.frames(after);
        game.press(rt::Key::down);
        game.press(rt::Key::enter);
        game.frames(30);
        EXPECT_EQ(app.btl_pha, phase::skill_list) << after << " frames after the turn began";
    }
}

void heal_party(GameLib& app) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (IsBtlEnemy(app, idx) || app.btl_chr_hp[idx] < 1) continue;
        app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx];
    }
}

/// Fights the battles of the game's first hour, region by region, only by attacking, with a key
/// press twice a second; at triple speed, four times a second. The party is healed all the time,
/// because only the duration matters here.
TEST(EarlyFights, AreOverSoon) {
    constexpr int kPress = 8, kFights = 8;
    constexpr struct { int quest, group; } kLands[] = {{3, 0}, {4, 1}, {5, 40}, {7, 2}, {8, 41}};
    for (const int speed : {1, 3}) {
        const int between = speed == 1 ? 22 : 7, longest = speed == 1 ? 25 : 10;
        for (const auto& [quest, group] : kLands) {
            Game game;
            GameLib& app = game.app;
            start_in_story(game.machine, app, {.quest = quest},
                           baked_files() + "/story/quests.txt");
            set(app, saved::option_battle_speed, speed - 1);
            game.frames(60);
            int frames = 0;
            for (int fight = 0; fight < kFights; ++fight) {
                // Each battle uses its own random numbers, whatever came before.
                set_seed(app, RandomStream::game, fight);
                set(app, saved::monster_group, group);
                app.gamPha = kPhaseBattleStart;
                do {
                    game.press(rt::Key::enter);
                    game.frames(between);
                    heal_party(app);
                    frames += between + kPress;
                } while (app.gamPha != kPhaseField && frames < 20'000);
                game.frames(60);
            }
            const float seconds = static_cast<float>(frames) / 60 / kFights;
            std::printf("a battle against monster group %d takes %.1f seconds at speed %d\n", group,
                        seconds, speed);
            EXPECT_LT(seconds, longest) << "group " << group;
        }
    }
}
