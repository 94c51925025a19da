/*
 * Plays the game with pseudo-random input and checks what must still hold afterwards.
 * RandomInputSender picks kinds of input by weight, holds them for some frames and lets the game
 * run on; the first test sends them from a random start and then reads the save slots. The second
 * test draws menu keys from a generator of its own and compares item counts whenever it finds the
 * menus closed. Seeds, runs and lengths can be set through environment variables.
 */
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <random>
#include <stdexcept>

#include "core/phases.h"
#include "devtools/menu_navigator.h"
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
class RandomInputSender {
  public:
    RandomInputSender(Game& game, unsigned seed) : game_(game), random_(seed) {}

    // The result lies between 0 and max, both included, so random_up_to(1) is a coin toss. A max
    // of -1 would make the divisor 0.
    int random_up_to(int max) {
        return static_cast<int>(random_() % static_cast<unsigned>(max + 1));
    }

    /// Sends random events in most frames and releases what is pressed a little later. Returns
    /// false if this has ended the game.
    bool send_input(int frames) {
        // The budget is checked only between two inputs, so the last one may run past it.
        while (frames > 0) {
            const int press_frames = random_up_to(12);
            // A weighted choice: a number from 0 to 11 is lowered by one weight after the other
            // until it falls below zero. From 4, the first weight of 3 leaves 1 and the next
            // weight of 2 leaves -1, so the second kind is sent.
            int choice = random_up_to(kTotalWeight - 1);
            for (const InputKind& kind : kInputKinds) {
                choice -= kind.weight;
                if (choice >= 0) continue;
                (this->*kind.send)(press_frames);
                break;
            }
            const int pause = random_up_to(20);
            // This is an estimate, as some senders choose their own length or run no frames at
            // all. The 1 makes the loop end even if both draws are 0.
            frames -= press_frames + pause + 1;
            if (!game_.run_frames(pause + 1)) return false;
        }
        return true;
    }

  private:
    using DeviceEvent = rt::DeviceEvent;
    using Kind = DeviceEvent::Kind;
    // Empty, plain and Japanese text, format and control characters, and a character of four bytes
    // in UTF-8.
    static constexpr const char* kTexts[] = {"", "a", "アルベ", "%s%n\n\t", "\xf0\x9f\x8e\x84"};

    struct InputKind {
        int weight;  ///< how often it is sent, compared with the other kinds
        // Every sender takes this parameter so that one pointer type fits all, even those whose
        // input has no length.
        void (RandomInputSender::*send)(int press_frames);
    };
    static const std::array<InputKind, 9> kInputKinds;
    // Must equal the sum of the weights in kInputKinds, 3 + 2 + 7 * 1. If it were larger, some
    // draws would send nothing; if it were smaller, the last kinds would come up less often or not
    // at all.
    static constexpr int kTotalWeight = 12;

    void send(DeviceEvent event) { game_.machine.inject_event(std::move(event)); }

    void key(rt::Key key, int press_frames) {
        game_.send_key(key, true);
        game_.run_frames(press_frames);
        game_.send_key(key, false);
    }
    void pad(rt::PadButton button, int press_frames) {
        game_.send_pad_button(button, true);
        game_.run_frames(press_frames);
        game_.send_pad_button(button, false);
    }
    // x runs from -130 to 1270 and y from -80 to 720, so some positions lie outside the 1136 by
    // 640 area in which touches move.
    std::pair<int, int> random_position() {
        return {random_up_to(1400) - 130, random_up_to(800) - 80};
    }
    void press_any_key(int press_frames) {
        key(rt::Key(random_up_to(static_cast<int>(rt::Key::count) - 1)), press_frames);
    }
    void press_pad_button(int press_frames) {
        pad(rt::PadButton(random_up_to(static_cast<int>(rt::PadButton::count) - 1)), press_frames);
    }
    void click(int press_frames) {
        const auto [x, y] = random_position();
        game_.send_mouse(true, x, y);
        game_.run_frames(press_frames);
        game_.send_mouse(false, x, y);
    }
    void touch_screen(int press_frames) {
        const int slot = random_up_to(2);
        const auto [x, y] = random_position();
        game_.send_touch(slot, rt::TouchPhase::began, x, y);
        game_.run_frames(press_frames);
        if (random_up_to(1))
            game_.send_touch(slot, rt::TouchPhase::moved, random_up_to(1136), random_up_to(640));
        game_.run_frames(random_up_to(5));
        // The touch ends where it began, even if it has moved in between.
        game_.send_touch(slot, random_up_to(1) ? rt::TouchPhase::cancelled : rt::TouchPhase::ended,
                         x, y);
    }
    void move_stick_and_wheel(int) {
        // The stick's x goes from -1 to 1 in steps of 0.1 and its y is -1, 0 or 1. The wheel turns
        // by -3 to 3.
        send({.kind = Kind::stick,
              .position = {random_up_to(20) / 10.0F - 1, random_up_to(2) - 1.0F}});
        send({.kind = Kind::wheel, .position = {0, random_up_to(6) - 3.0F}});
    }
    void type_text(int) {
        send({.kind = random_up_to(1) ? Kind::text : Kind::composing,
              .text = kTexts[random_up_to(4)]});
    }
    void press_common_key(int) {
        // Enter fills three of the nine places, so a third of the draws confirm something. The
        // length is drawn here too: half of the presses last 2 frames, the others up to 60, which
        // also tries held keys.
        constexpr rt::Key kOften[] = {rt::Key::enter, rt::Key::enter, rt::Key::enter,
                                      rt::Key::left,  rt::Key::right, rt::Key::up,
                                      rt::Key::down,  rt::Key::m,     rt::Key::c};
        key(kOften[random_up_to(8)], random_up_to(1) ? 2 : random_up_to(60));
    }
    void plug_or_unplug_device(int) {
        // One call in ten changes something, and two of three such changes connect the device
        // rather than unplug it.
        if (random_up_to(9) == 0)
            game_.set_connected(DeviceEvent::Device(random_up_to(3)), random_up_to(2) > 0);
    }
    void interrupt_window(int) {
        // Only one call in ten interrupts. Losing the focus, pausing and resizing are then drawn
        // separately, so they occur alone, together or not at all.
        if (random_up_to(9) != 0) return;
        const rt::Host& host = game_.machine.host;
        if (random_up_to(1)) host.on_focus(false);
        if (random_up_to(1)) host.on_pause(true);
        if (random_up_to(1))
            game_.machine.set_resolution(16 + random_up_to(600), 16 + random_up_to(300),
                                         random_up_to(3) == 0);
        game_.run_frames(random_up_to(8));
        // Both are restored even if they weren't taken away, so that no interruption lasts beyond
        // this call.
        host.on_pause(false);
        host.on_focus(true);
    }

    // Not owned: the game must outlive the sender.
    Game& game_;
    std::mt19937 random_;
};

// The order of the rows is part of what a seed means: if they are moved, the same draws send other
// input.
const std::array<RandomInputSender::InputKind, 9> RandomInputSender::kInputKinds{
    {{3, &RandomInputSender::press_common_key},
     {2, &RandomInputSender::click},
     {1, &RandomInputSender::press_any_key},
     {1, &RandomInputSender::touch_screen},
     {1, &RandomInputSender::press_pad_button},
     {1, &RandomInputSender::move_stick_and_wheel},
     {1, &RandomInputSender::type_text},
     {1, &RandomInputSender::interrupt_window},
     {1, &RandomInputSender::plug_or_unplug_device}}};

/// Starts somewhere in the story, in a battle or at the title, and returns where.
std::string start_somewhere(Game& game, RandomInputSender& player) {
    StartPoint start;
    // Draws of 3, 4 and 5 all start a quest without naming a party, so half of the starts are of
    // that kind.
    enum { kTitle, kBattle, kWholeParty, kLast = 5 };
    const int kind = player.random_up_to(kLast);
    if (kind == kTitle) return game.go_to_title(), "title";
    // If 20 draws find nothing that exists, the caller goes on with the game as it is.
    for (int tries = 0; tries < 20; ++tries) {
        // Clears what the failed try has set.
        start = {};
        if (kind == kBattle)
            start.monster_group = player.random_up_to(300);
        else
            start.quest = player.random_up_to(80);
        if (kind == kWholeParty) start.party = "all";
        try {
            start_in_story(game.machine, game.app, start, assets_folder() + "/story/quests.txt");
            return (kind == kBattle ? "group " : "quest ") +
                   std::to_string(kind == kBattle ? *start.monster_group : *start.quest);
        } catch (const std::runtime_error&) {  // there is no such quest or group: try another one
        }
    }
    return "nowhere";
}

// Text that is no number gives 0, so RUNS=x means no runs at all.
int environment_number(const char* name, int default_value) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : default_value;
}

/// Random input must not crash the game or corrupt its saves. RUNS=50 and FRAMES=2000 test longer,
/// and SEED=7 sets the first seed.
TEST(RandomInput, EndsNoGameAndLeavesWholeSaves) {
    const int first = environment_number("SEED", 1), runs = environment_number("RUNS", 2),
              frames = environment_number("FRAMES", 600);
    for (int seed = first; seed < first + runs; ++seed) {
        Game game;
        RandomInputSender player(game, static_cast<unsigned>(seed));
        // The sender draws the start as well, so that the seed decides both the place and the
        // input.
        const std::string where = start_somewhere(game, player);
        if (runs > 2) std::cout << "seed " << seed << ", " << where << std::endl;
        // The result isn't needed: the saves must be whole whether or not the input has ended the
        // game.
        player.send_input(frames);
        SavedGame saved;
        // Only a damaged slot fails, so slots that were never used pass.
        for (const int slot : {0, 1, 2, 3, 4, kAutoSlot})
            EXPECT_NE(read_slot(game.app, slot, saved), SlotState::damaged) << seed << where;
    }
}

/// Random input in the menus (wearing, using, sorting, forging, the pot) never increases the number
/// of any item, except of the energy elements that the pot makes.
TEST(RandomInput, InMenusDuplicatesNoItems) {
    // Items beyond this number are the pot's elements and the contents of the purse.
    constexpr int kItems = 321;
    const int first = environment_number("SEED", 1), runs = environment_number("RUNS", 1),
              steps = environment_number("STEPS", 150);
    for (int seed = first; seed < first + runs; ++seed) {
        Game game;
        GameLib& app = game.app;
        start_in_story(game.machine, app, {.cell = {{1, 20, 13}}, .quest = 46, .party = "all"},
                       assets_folder() + "/story/quests.txt");
        game.run_frames(200);
        for (int item = 0; item < 60; ++item) item_set(app, item, 5);
        // Gold comes first and item n stands at index n + 1, so the failure message subtracts 1
        // and calls gold thing -1. Gear in the bag and gear being worn are counted together, since
        // putting a piece on must not look like a loss or a gain.
        const auto count_items = [&] {
            std::vector<int> all{get(app, saved::gold)};
            for (int item = 0; item < kItems; ++item) {
                const bool piece = IsWeapon(item) || IsArmor(item);
                all.push_back(piece ? get_have_gear_num(app, gear_kind(item), item,
                                                        CountedGear::in_bag_and_equipped)
                                    : get_have_item_num(app, item));
            }
            return all;
        };
        std::mt19937 random(static_cast<unsigned>(seed));
        std::vector<int> before = count_items();
        std::string screen_history;
        bool may_gain_items =
            false;  // whether shops, draws, missions or a loaded game gave something
        for (int step = 0; step < steps; ++step) {
            // Every 40 steps, up to 12 presses of escape lead out of the menus. Random keys alone
            // might stay inside for the whole run and never reach the comparison.
            for (int i = 0; step % 40 == 0 && i < 12 && XdGUI::Bridge::IsActive(app); ++i) {
                game.press(rt::Key::escape);
                game.run_frames(15);
            }
            if (!XdGUI::Bridge::IsActive(app)) {
                game.run_frames(30);  // a game may have been loaded
                for (int i = 0; i < 40 && app.gamPha != kPhaseField; ++i) game.run_frames(30);
                if (app.gamPha != kPhaseField) break;  // the player has gone back to the title
                // The comparison is with the last time the menus were closed, so a gain must come
                // from the screens listed in screen_history.
                std::vector<int> now = count_items();
                for (std::size_t i = 0; !may_gain_items && i < now.size(); ++i)
                    ASSERT_LE(now[i], before[i])
                        << "seed " << seed << ", step " << step << ", thing "
                        << static_cast<int>(i) - 1 << screen_history;
                screen_history.clear();
                // The new counts become the reference even if gains were allowed this time.
                // Otherwise items from a shop would be reported at the next comparison.
                before = std::move(now);
                may_gain_items = false;
                game.press(rt::Key::m);
                game.run_frames(30);
            }
            constexpr rt::Key kKeys[] = {
                rt::Key::enter, rt::Key::enter, rt::Key::enter, rt::Key::left, rt::Key::right,
                rt::Key::up,    rt::Key::down,  rt::Key::c,     rt::Key::x,    rt::Key::escape};
            game.press(kKeys[random() % 10]);
            game.run_frames(static_cast<int>(random() % 25));
            const std::string screens = describe_open_screens(app);
            // A screen that stays open over several steps is listed once.
            if (!screen_history.ends_with(screens)) screen_history += "\n" + screens;
            // Once set, the flag holds until the next comparison, even if that screen has closed
            // long before.
            for (const char* giver : {"Menu11", "Trophy", "BtlPass", "save_load"})
                may_gain_items = may_gain_items || screens.find(giver) != screens.npos;
        }
        if (runs > 1)
            std::cout << "seed " << seed << ": " << describe_open_screens(app) << std::endl;
    }
}

}  // namespace
}  // namespace seirinki
