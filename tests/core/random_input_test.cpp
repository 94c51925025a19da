#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <random>
#include <stdexcept>

#include "core/phases.h"
#include "devtools/play_menu.h"
#include "devtools/start_point.h"
#include "party/gear.h"
#include "party/items.h"
#include "platform/saves.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

/// Sends random input: keys, taps, text, sticks, unplugged devices and changes of the window.
class Blind {
  public:
    Blind(Game& game, unsigned seed) : game_(game), random_(seed) {}

    int up_to(int most) { return static_cast<int>(random_() % static_cast<unsigned>(most + 1)); }

    /// Sends random events in most frames and releases what is pressed a little later. Returns
    /// false if this has ended the game.
    bool play(int frames) {
        while (frames > 0) {
            const int x = up_to(1400) - 130, y = up_to(800) - 80, slot = up_to(2), held = up_to(12);
            switch (up_to(11)) {
                case 0:
                case 1:
                case 2:
                    press_often();
                    break;
                case 3:
                    key(rt::Key(up_to(static_cast<int>(rt::Key::count) - 1)), held);
                    break;
                case 4:
                case 5:
                    game_.mouse(true, x, y);
                    game_.frames(held);
                    game_.mouse(false, x, y);
                    break;
                case 6:
                    game_.finger(slot, rt::TouchPhase::began, x, y);
                    game_.frames(held);
                    if (up_to(1))
                        game_.finger(slot, rt::TouchPhase::moved, up_to(1136), up_to(640));
                    game_.frames(up_to(5));
                    game_.finger(slot, rt::TouchPhase(3 + up_to(1)), x, y);
                    break;
                case 7:
                    pad(rt::PadButton(up_to(static_cast<int>(rt::PadButton::count) - 1)), held);
                    break;
                case 8:
                    send({.kind = Kind::stick,
                          .position = {up_to(20) / 10.0F - 1, up_to(2) - 1.0F}});
                    send({.kind = Kind::wheel, .position = {0, up_to(6) - 3.0F}});
                    break;
                case 9:
                    send({.kind = up_to(1) ? Kind::text : Kind::composing,
                          .text = kTexts[up_to(4)]});
                    break;
                case 10:
                    if (up_to(9) == 0) interrupt();
                    break;
                default:
                    if (up_to(9) == 0) game_.plug(DeviceEvent::Device(up_to(3)), up_to(2) > 0);
            }
            const int pause = up_to(20);
            frames -= held + pause + 1;
            if (!game_.frames(pause + 1)) return false;
        }
        return true;
    }

  private:
    using DeviceEvent = rt::DeviceEvent;
    using Kind = DeviceEvent::Kind;
    static constexpr const char* kTexts[] = {"", "a", "アルベ", "%s%n\n\t", "\xf0\x9f\x8e\x84"};

    void send(DeviceEvent event) { game_.machine.send(std::move(event)); }

    void key(rt::Key key, int held) {
        game_.key(key, true);
        game_.frames(held);
        game_.key(key, false);
    }
    void pad(rt::PadButton button, int held) {
        game_.pad(button, true);
        game_.frames(held);
        game_.pad(button, false);
    }
    void press_often() {
        constexpr rt::Key kOften[] = {rt::Key::enter, rt::Key::enter, rt::Key::enter,
                                      rt::Key::left,  rt::Key::right, rt::Key::up,
                                      rt::Key::down,  rt::Key::m,     rt::Key::c};
        key(kOften[up_to(8)], up_to(1) ? 2 : up_to(60));
    }
    void interrupt() {
        const rt::Host& host = game_.machine.host;
        if (up_to(1)) host.on_focus(false);
        if (up_to(1)) host.on_pause(true);
        if (up_to(1)) game_.machine.set_resolution(16 + up_to(600), 16 + up_to(300), up_to(3) == 0);
        game_.frames(up_to(8));
        host.on_pause(false);
        host.on_focus(true);
    }

    Game& game_;
    std::mt19937 random_;
};

/// Starts somewhere in the story, in a battle or at the title, and returns where.
std::string begin(Game& game, Blind& player) {
    StartPoint start;
    const int kind = player.up_to(5);
    if (kind == 0) return game.go_to_title(), "title";
    for (int tries = 0; tries < 20; ++tries) {
        start = {};
        if (kind == 1)
            start.monster_group = player.up_to(300);
        else
            start.quest = player.up_to(80);
        if (kind == 2) start.party = "all";
        try {
            start_in_story(game.machine, game.app, start, baked_files() + "/story/quests.txt");
            return (kind == 1 ? "group " : "quest ") +
                   std::to_string(kind == 1 ? *start.monster_group : *start.quest);
        } catch (const std::runtime_error&) {  // there is no such quest or group: try another one
        }
    }
    return "nowhere";
}

int asked(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

/// Random input must not crash the game or corrupt its saves. RUNS=50 and FRAMES=2000 test longer,
/// and SEED=7 sets the first seed.
TEST(RandomInput, EndsNoGameAndLeavesWholeSaves) {
    const int first = asked("SEED", 1), runs = asked("RUNS", 2), frames = asked("FRAMES", 600);
    for (int seed = first; seed < first + runs; ++seed) {
        Game game;
        Blind player(game, static_cast<unsigned>(seed));
        const std::string where = begin(game, player);
        if (runs > 2) std::cout << "seed " << seed << ", " << where << std::endl;
        player.play(frames);
        SavedGame saved;
        for (const int slot : {0, 1, 2, 3, 4, kAutoSlot})
            EXPECT_NE(read_slot(game.app, slot, saved), SlotState::damaged) << seed << where;
    }
}

/// Random input in the menus (wearing, using, sorting, forging, the pot) never increases the number
/// of any item, except of the energy elements that the pot makes.
TEST(RandomInput, InMenusMultipliesNothing) {
    // Items beyond this number are the pot's elements and the contents of the purse.
    constexpr int kItems = 321;
    const int first = asked("SEED", 1), runs = asked("RUNS", 1), steps = asked("STEPS", 150);
    for (int seed = first; seed < first + runs; ++seed) {
        Game game;
        GameLib& app = game.app;
        start_in_story(game.machine, app, {.cell = {{1, 20, 13}}, .quest = 46, .party = "all"},
                       baked_files() + "/story/quests.txt");
        game.frames(200);
        for (int item = 0; item < 60; ++item) item_set(app, item, 5);
        const auto held = [&] {
            std::vector<int> all{get(app, saved::gold)};
            for (int item = 0; item < kItems; ++item) {
                const bool piece = IsWeapon(item) || IsArmor(item);
                all.push_back(piece ? get_have_gear_num(app, gear_kind(item), item, true)
                                    : get_have_item_num(app, item));
            }
            return all;
        };
        std::mt19937 random(static_cast<unsigned>(seed));
        std::vector<int> before = held();
        std::string way;
        bool given = false;  // whether shops, draws, missions or a loaded game gave something
        for (int step = 0; step < steps; ++step) {
            for (int i = 0; step % 40 == 0 && i < 12 && XdGUI::Bridge::IsActive(app); ++i) {
                game.press(rt::Key::escape);
                game.frames(15);
            }
            if (!XdGUI::Bridge::IsActive(app)) {
                game.frames(30);  // a game may have been loaded
                for (int i = 0; i < 40 && app.gamPha != kPhaseField; ++i) game.frames(30);
                if (app.gamPha != kPhaseField) break;  // the player has gone back to the title
                std::vector<int> now = held();
                for (std::size_t i = 0; !given && i < now.size(); ++i)
                    ASSERT_LE(now[i], before[i]) << "seed " << seed << ", step " << step
                                                 << ", thing " << static_cast<int>(i) - 1 << way;
                way.clear();
                before = std::move(now);
                given = false;
                game.press(rt::Key::m);
                game.frames(30);
            }
            constexpr rt::Key kKeys[] = {
                rt::Key::enter, rt::Key::enter, rt::Key::enter, rt::Key::left, rt::Key::right,
                rt::Key::up,    rt::Key::down,  rt::Key::c,     rt::Key::x,    rt::Key::escape};
            game.press(kKeys[random() % 10]);
            game.frames(static_cast<int>(random() % 25));
            const std::string screens = open_screens(app);
            if (!way.ends_with(screens)) way += "\n" + screens;
            for (const char* giver : {"Menu11", "Trophy", "BtlPass", "save_load"})
                given = given || screens.find(giver) != screens.npos;
        }
        if (runs > 1) std::cout << "seed " << seed << ": " << open_screens(app) << std::endl;
    }
}

}  // namespace
}  // namespace seirinki
