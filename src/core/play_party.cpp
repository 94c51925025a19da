/*
 * Plays the game by key presses and calls into its state, so that the party reaches a wanted
 * level, collects things and wears better gear. `roam` is the loop beneath `train` and `hunt`: it
 * walks about, leaves each battle to `win`, and stops when the caller's condition holds.
 * `grow_here` puts `train` behind checks of the area and of `expected_`. `fight_fairly` adds to
 * `battles_`, which `diary` reports. `outfit` buys through `buy_for` and afterwards dresses the
 * party.
 */
#include <array>
#include <stdexcept>
#include <utility>

#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/phases.h"
#include "core/play_game.h"
#include "core/play_way.h"
#include "features/shop.h"
#include "field/actors/rides.h"
#include "field/map/encounters.h"
#include "party/equip.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/worn.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"

// How a play's party gets stronger: by its own battles, and with what shops sell.

namespace seirinki {
namespace {

constexpr int kMinute = 3600;  ///< frames

/// The best piece of the open shop that a character can wear and the party can pay, if it is better
/// than what they wear.
void buy_for(GameLib& app, int character, Gear gear) {
    // A negative id means that nothing is worn. The bar is then 0, so any piece with a positive
    // base value beats it.
    const int worn = GetNowUseSoubiID(app, character, static_cast<int>(gear));
    int best = worn < 0 ? 0 : base_value(gear, worn);
    HaveItem wish;
    const ItemGroup group = gear == Gear::weapon ? ItemGroup::weapon : ItemGroup::armour;
    for (const HaveItem& row : shop_rows(app, group)) {
        if (!CanSoubiChara(character, row.ItemId) || room_for(app, row).count < 1) continue;
        // Equal values don't count as better, so the first of several equal rows wins. With 10
        // worn and rows of 12, 15 and 15, the second row is taken.
        if (base_value(gear, row.ItemId) <= best) continue;
        best = base_value(gear, row.ItemId);
        wish = row;
    }
    // A price of 0 stands for "nothing found", so a row that costs nothing isn't bought either.
    if (wish.Price == 0) return;
    put_into_basket(app, wish, 1);
    trade_basket(app);
}

int thing_called(const std::string& name) {
    for (int item = 0; item < kItems; ++item) {
        if (GetItemName(item) == name) return item;
    }
    fail("there is no thing called " + name);
}

}  // namespace

// The average level of the party, rounded down, or 0 for an empty party. Saved indices start at 0,
// hence the + 1: indices 9, 10 and 12 give 34 / 3 = 11.
int PlayGame::level() const {
    int sum = 0, members = 0;
    for (int slot = 0; slot < leader_num_get(app_); ++slot, ++members)
        sum += get(app_, place::level_index[GetCharaID(app_, slot)]) + 1;
    return members ? sum / members : 0;
}

void PlayGame::train(int wanted) {
    roam([&] { return level() >= wanted; });
}

void PlayGame::hunt(const std::string& thing, int count) {
    const int item = thing_called(thing);
    const auto cell = [&] {
        const Dot at = place_of(app_, app_.plyIdx);
        return Dot{at.x / kCell, at.y / kCell};
    };
    const Dot ground = cell();
    const int area = monster_group_get(app_, ground.x, ground.y);
    roam([&] {
        const Dot at = cell();
        // The condition also steers: if the walk has strayed into another monster area, it leads
        // back to the starting cell before it counts.
        if (free() && monster_group_get(app_, at.x, at.y) != area) go(ground.x, ground.y);
        return item_get(app_, item) >= count;
    });
}

void PlayGame::roam(const std::function<bool()>& enough) {
    constexpr int kSteps = 60;
    // Away from the gate first, and not beyond it on the way back.
    constexpr std::array kOutside{rt::Key::left, rt::Key::right, rt::Key::down, rt::Key::up};
    constexpr std::array kInside{rt::Key::left, rt::Key::right, rt::Key::up, rt::Key::down};
    const auto lives_here = [&] {
        const Dot at = place_of(app_, app_.plyIdx);
        return monster_group_get(app_, at.x / kCell, at.y / kCell) >= 0;
    };
    for (int i = 0; !enough(); ++i) {
        // A scene can lead to a battle and a battle to a scene, so this repeats until neither is
        // left.
        for (skip(); battle(); skip()) win();
        // The battles just won may have met the goal, which saves another walk.
        if (enough()) break;
        if (!lives_here()) travel(0);
        // Chosen after `travel`, because that may have changed the map.
        const auto& keys = get(app_, place::map) == 0 ? kOutside : kInside;
        press(keys[static_cast<std::size_t>(i) % keys.size()], kSteps);
    }
}

void PlayGame::grow_here() {
    constexpr int kWorthIt = 20;
    const Dot at = place_of(app_, app_.plyIdx);
    const int area = monster_group_get(app_, at.x / kCell, at.y / kCell);
    // While this is 0, a nested call trains for level 0, which `roam` finds fulfilled at once.
    const int wanted = std::exchange(expected_, 0);  // not again on the way back
    const bool quiet = area < 0 || get(app_, place::encounters_off);
    // `quiet` comes first, so that a negative area is never looked up. For a wanted level of 35,
    // an area of level 15 is still worth it, but one of 14 isn't.
    if (!quiet && on_foot(app_) && EmyAreaLvGet(app_, area) + kWorthIt >= wanted) {
        const int map = get(app_, place::map);
        train(wanted);
        // `roam` goes to map 0 if no monsters live here, so the party may have to come back.
        if (get(app_, place::map) != map) travel(map);
    }
    expected_ = wanted;
}

void PlayGame::fight_fairly() {
    skip();
    ++battles_;
    for (int left = 600; !battle(); --left) {
        if (left == 0) fail("there is no battle");
        frame();
    }
    // Counts rounds of this loop, at most 20 * 3600 = 72000.
    for (int left = 20 * kMinute; battle(); --left) {
        if (left == 0) fail("the battle doesn't end");
        const bool running = app_.gamPha == kPhaseBattle;
        if (running && app_.btl_pha == battle_phase::lost)
            fail("the party of level " + std::to_string(level()) + " has lost against group " +
                 std::to_string(get(app_, place::monster_group)));
        const bool over = app_.btl_pha == battle_phase::won || app_.btl_pha == battle_phase::result;
        if (running && (over || app_.isBtlChartDraw)) {
            press(rt::Key::enter);
        } else if (running && is_asked(app_) && !app_.btl_auto_flg_keep) {
            // Moves the cursor down until it is on the automatic command, then confirms it. Once
            // `btl_auto_flg_keep` is set, the loop just lets frames pass.
            press(app_.selBtlBk == choice::automatic ? rt::Key::enter : rt::Key::down);
        } else {
            frame();
        }
    }
}

void PlayGame::outfit() {
    // Somebody may have something to say on the way.
    constexpr int kMostScenes = 5;
    // A talk may start a scene or a battle instead of the shop's question, so it is tried up to
    // five times.
    for (int scenes = 0; !asked() && scenes < kMostScenes; ++scenes) {
        for (skip(); battle(); skip()) win();
        talk("武器屋");
        skip();
    }
    answer("1");
    for (int left = kMinute; !XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't open");
        frame();
    }
    skip();
    // Each purchase is paid before the next is chosen, so members at the front have first call on
    // the gold.
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        for (const Gear gear : {Gear::weapon, Gear::armour})
            buy_for(app_, GetCharaID(app_, slot), gear);
    }
    for (int left = kMinute; XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't close");
        press(rt::Key::escape);
    }
    // Picks the last answer of each question until none is left.
    for (skip(); asked(); skip()) answer(std::to_string(answer_count(app_)));
    for (int slot = 0; slot < leader_num_get(app_); ++slot)
        saikyou_soubi_set(app_, GetCharaID(app_, slot));
}

// Returns 0 for a quest that isn't listed. If a quest is listed twice, the later line counts.
int PlayGame::expected_level(int quest) const {
    int level = 0;
    const rt::FileContent content = rt::read_file(names_ / "quests.txt");
    rt::each_line(rt::as_text(content.bytes), "quests.txt", [&](rt::Words words, int) {
        if (words[0] == std::to_string(quest)) level = std::stoi(words[1]);
    });
    return level;
}

std::string PlayGame::diary() const {
    const long minutes = machine_.scene.clock.frame / kMinute;
    return std::to_string(minutes) + " minutes, " + std::to_string(battles_) + " battles, level " +
           std::to_string(level()) + ", " + std::to_string(get(app_, place::gold)) + " gold";
}

}  // namespace seirinki
