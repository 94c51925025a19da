#include "workshop/play_travelling.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "battle/flow/phases.h"
#include "data/engine/world.h"
#include "data/tables/auto_battle.h"
#include "features/shop.h"
#include "features/synthesis.h"
#include "features/world_map.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/vehicles.h"
#include "field/map/encounters.h"
#include "field/map/ground.h"
#include "input/keys.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/tactics.h"
#include "party/worn.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "script/choices.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "workshop/play_hands.h"
#include "workshop/play_start.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

/// Buys the best weapon or armour in the open shop that the character can wear and the party can
/// afford, if it is better than the one being worn.
void buy_for(GameLib& app, int character, Gear gear) {
    const auto value_of = [&](const HaveItem& row) {
        return base_value(gear, row.ItemId) + row.Level;
    };
    int best = gear_value_at(app, gear, worn_position(app, gear, character));
    HaveItem wish;
    const ItemGroup group = gear == Gear::weapon ? ItemGroup::weapon : ItemGroup::armour;
    for (const HaveItem& row : shop_rows(app, group)) {
        if (!CanSoubiChara(character, row.ItemId) || room_for(app, row).count < 1) continue;
        if (value_of(row) <= best) continue;
        best = value_of(row);
        wish = row;
    }
    if (wish.Price == 0) return;
    SetShopBuyNum(app, wish, 1);
    trade_basket(app);
}

int thing_called(const std::string& name) {
    for (int item = 0; item < item_count(); ++item) {
        if (GetItemName(item) == name) return item;
    }
    fail("there is no item called " + name);
}

/// Uses up the gear left in the bag to enhance the gear that the party members wear, one member
/// after the other.
void forge(GameLib& app) {
    const int members = leader_num_get(app);
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        for (int i = 0; i < kBagPlaces && piece_at(app, gear, 0).item >= 0; ++i) {
            Synthesis synthesis{gear, worn_position(app, gear, GetCharaID(app, i % members))};
            choose_all(app, synthesis, {0});  // the first piece in the bag
            if (synthesis.base >= 0 && !synthesis.materials.empty()) CustomAction(app, synthesis);
        }
    }
}

/// Buys items that restore HP, restore EP and revive. Of each group, buys the strongest item of
/// which the party can get at least three for a sixth of its gold.
void buy_supplies(GameLib& app) {
    constexpr int kStock = 20, kFew = 3, kShare = 6;
    const int purse = get(app, place::gold) / kShare;
    for (const List<int>* kinds :
         {&GDAT::hp_heal_item_tbl, &GDAT::sp_heal_item_tbl, &GDAT::revival_item_tbl}) {
        const auto rows = shop_rows(app, ItemGroup::supply);
        for (int kind = kinds->size() - 1; kind >= 0; --kind) {
            const auto row = std::ranges::find(rows, (*kinds)[kind], &HaveItem::ItemId);
            if (row == rows.end() || purse / std::max(1, row->Price) < kFew) continue;
            const int count =
                std::min({purse / std::max(1, row->Price), kStock - item_get(app, row->ItemId),
                          room_for(app, *row).count});
            if (count > 0) {
                SetShopBuyNum(app, *row, count);
                trade_basket(app);
            }
            break;
        }
    }
}

constexpr int kMoment = 120;

}  // namespace

void PlayTravelling::train(int wanted) {
    roam([&] { return level() >= wanted; });
}

void PlayTravelling::hunt(const std::string& thing, int count) {
    const int item = thing_called(thing);
    roam([&] { return item_get(app_, item) >= count; });
}

/// Walks back and forth in an area with the same monsters until `enough` returns true. Doesn't go
/// through doors.
void PlayTravelling::roam(const std::function<bool()>& enough) {
    constexpr int kPatience = 600, kNear = 3;
    constexpr std::array<Dot, 4> kAround{{{1, 0}, {0, -1}, {-1, 0}, {0, 1}}};
    const auto cell = [&] {
        const Dot at = place_of(app_, app_.plyIdx);
        return Dot{at.x / kCell, at.y / kCell};
    };
    const auto area = [&](Dot at) { return monster_group_get(app_, at.x, at.y); };
    const auto read_on = [&] {
        hear_out();
        refresh();
    };
    read_on();
    if (!enough() && (area(cell()) < 0 || get(app_, place::encounters_off))) travel(0);
    const int map = get(app_, place::map);
    Dot ground = cell();
    diary_.trains = true;
    for (int quiet = 0, fights = diary_.battles(); !enough(); ++quiet) {
        if (std::exchange(fights, diary_.battles()) != diary_.battles()) quiet = 0;
        if (quiet == kPatience) fail("no monsters appear at " + this->cell());
        if (get(app_, place::map) != map) travel(map);  // a scene has led the party away
        if (area(ground) < 0) ground = cell();
        const Dot way = kAround[static_cast<std::size_t>(quiet) % kAround.size()];
        const auto at = [&](int far) {
            return Dot{ground.x + far * way.x, ground.y + far * way.y};
        };
        const auto carries = [&](Dot to) {  // a conveyor belt would keep carrying the party away
            return belt_at(app_, {to.x * kCell + kCell / 2, to.y * kCell + kCell / 2}) >= 0;
        };
        const auto open = [&](Dot to) {  // otherwise the path might make a detour through a scene
            return passable(app_, map_hit_get(app_, app_.plyIdx, to.x, to.y, false, -1)) &&
                   area(to) == area(ground) && !carries(to);
        };
        int far = 0;
        while (far < kNear && open(at(far + 1))) ++far;
        const Dot to = at(far);
        Way round{.goal = {to.x * kCell, to.y * kCell}, .map = map};
        walk(round);
        read_on();
    }
    diary_.trains = false;
    if (free()) approach(ground.x, ground.y);
}

void PlayTravelling::grow_here() {
    constexpr int kWorthIt = 2;  // there will be stronger monsters later
    const Dot at = place_of(app_, app_.plyIdx);
    const int area = monster_group_get(app_, at.x / kCell, at.y / kCell);
    const int wanted = std::exchange(expected_, 0);  // don't train again on the way back
    const bool quiet = area < 0 || get(app_, place::encounters_off);
    if (!quiet && on_foot(app_) && EmyAreaLvGet(app_, area) + kWorthIt >= wanted) {
        const int map = get(app_, place::map);
        train(wanted);
        if (get(app_, place::map) != map) travel(map);
    }
    expected_ = wanted;
}

void PlayTravelling::shop(const std::string& keeper, const std::function<void()>& buy) {
    // Continue through scenes that start on the way.
    constexpr int kMostScenes = 5;
    for (int scenes = 0; !asked() && scenes < kMostScenes; ++scenes) {
        for (skip(); battle(); skip()) win();
        talk(keeper);
        skip();
    }
    answer("1");
    for (int left = kMinute; !XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't open");
        frame();
    }
    skip();
    buy();
    for (int left = kMinute; XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't close");
        press(rt::Key::escape);
    }
    for (skip(); asked(); skip()) answer(std::to_string(answer_count(app_)));
}

void PlayTravelling::outfit() {
    diary_.shopped();
    if (is_here("道具屋")) shop("道具屋", [&] { buy_supplies(app_); });
    shop("武器屋", [&] {
        for (int slot = 0; slot < leader_num_get(app_); ++slot) {
            for (const Gear gear : {Gear::weapon, Gear::armour})
                buy_for(app_, GetCharaID(app_, slot), gear);
        }
    });
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        const int who = GetCharaID(app_, slot);
        saikyou_soubi_set(app_, {&who, 1});
    }
    forge(app_);
}

void PlayTravelling::rest() {
    talk("宿屋");
    answer("1");
    for (skip(); asked(); skip()) answer(std::to_string(answer_count(app_)));
}

void PlayTravelling::cross_over(int map) {
    const int here = get(app_, place::map);
    // If there is no path to the world map, the place can only be left by warping or through a
    // scene.
    const int destination = place_on(app_, map == 0 ? here : map);
    if (on_foot(app_)) {
        const auto can_warp = [&](int to) {
            return get(app_, place::open_warp_points[to]) != 0 &&
                   ChkUseMapWorp(app_) == Warp::allowed && !IsTeniLockMap(app_, to);
        };
        if (can_warp(destination)) return warp(destination);
        if (here != 0) {  // warp out of a cave to its entrance, or anywhere else possible
            int out = place_on(app_, here);
            for (int i = 0; !can_warp(out); out = i++) {
                if (i == SYSDAT::map_escape_tbl.size())
                    fail("no path leads out of this map, and the party can't warp; it is at " +
                         cell());
            }
            return warp(out);
        }
        const bool flies = world_flg_ride_map_get(app_, Vehicle::airship);
        if (!flies && !world_flg_ride_map_get(app_, Vehicle::ship))
            fail("there is no path to map " + std::to_string(map) +
                 ", and the party has no ship or airship; it is at " + cell());
        board(flies ? Vehicle::airship : Vehicle::ship);
    }
    land_near(destination);
}

void PlayTravelling::warp(int destination) {
    menu.choose("世界地図");
    const std::vector<WorldPlace> places = GetWorldMapPlace(app_);
    const auto place = std::ranges::find(places, destination, &WorldPlace::destination);
    if (place == places.end())
        fail("the world map doesn't show place " + std::to_string(destination));
    menu.choose(place->name);
    menu.choose("はい");
    settle();
}

void PlayTravelling::press_button() {
    if (hands_.kind != Hand::finger) return press(rt::Key::enter);
    menu.shows(KEY_DIR_SELECT) ? tap(menu.pixel_of(KEY_DIR_SELECT)) : frame();
}

void PlayTravelling::board(Vehicle vehicle) {
    const int character = static_cast<int>(vehicle);
    // If the vehicle can't be reached on foot, warp: this brings it along.
    if (!doors_to(app_, place_of(app_, character), character))
        // `last_town` is 0 after the party has left a town on foot.
        warp(std::max(1, get(app_, place::last_town)) - 1);
    Way way{.goal = place_of(app_, character), .target = character, .map = 0};
    walk(way);
    for (int left = kMoment; on_foot(app_); --left) {
        if (left == 0) fail("the party can't board the ship or airship; it is at " + cell());
        const Dot at = place_of(app_, app_.plyIdx), there = place_of(app_, character);
        if (!taps_map() && at != there) press(key_towards(at, there));
        press_button();
        settle();
    }
}

void PlayTravelling::land_near(int destination) {
    const WarpDestination there = SYSDAT::map_escape_tbl[destination];
    const Spot cell = in_airship(app_) ? there.air_ship_jump_pos : there.ship_jump_pos;
    land_at(cell.x, cell.y);
}

/// Flies to a place on the world map that can't be reached on foot. Needed for shores without a
/// town to warp to.
void PlayTravelling::cross_to_shore(int x, int y) {
    const bool walks = get(app_, place::map) == 0 && on_foot(app_);
    if (!walks || doors_to(app_, {x * kCell, y * kCell}, kTappedGround)) return;
    if (!world_flg_ride_map_get(app_, Vehicle::airship)) return;
    board(Vehicle::airship);
    land_at(x, y);
}

void PlayTravelling::land_at(int x, int y) {
    constexpr int kCanLand = 1;  // state of the button when the party can land
    constexpr int kMostStops = 20;
    constexpr std::array kWays{"right", "up", "left", "down"};
    const bool flies = in_airship(app_);
    int stops = 0;  // interruptions by battles, after which the journey continues
    for (std::size_t i = 0; !on_foot(app_);) {
        if (i == kWays.size())
            fail("the party can't leave the ship or airship; it is at " + cell());
        Way way{.goal = {x * kCell, y * kCell}, .map = 0};
        walk(way);
        if (!free()) {  // a scene has started on the way
            hear_out();
            continue;
        }
        if (place_of(app_, app_.plyIdx) != way.goal && stops++ < kMostStops) continue;
        steer(kWays[i++], flies || taps_map() ? kMoment / 10 : 1);
        settle();
        if (app_.ship_btn_ctrl_typ != kCanLand) continue;
        press_button();
        for (int left = kMoment; left > 0 && !on_foot(app_); --left) frame();
        settle();
    }
}

void PlayTravelling::visit(int map, int x, int y) {
    if (!sets_out()) return;
    travel(map);
    cross_to_shore(x, y);
    // Continue through scenes that start on the way.
    constexpr int kMostScenes = 30, kNear = 8 * kCell, kFarTooWeak = 8, kMoment = 40;
    for (int scenes = 0; scenes < kMostScenes; ++scenes) {
        for (skip(); battle(); skip()) win();
        if (get(app_, place::map) != map) return;  // the story has taken the party elsewhere
        const int away = between(place_of(app_, app_.plyIdx), {x * kCell, y * kCell});
        // Stop if a question is asked: the play file that starts here may begin by answering it.
        const bool begun = asked() && (scenes == 0 || away < kNear);
        if (begun) return;
        // Train here if the party couldn't get strong enough on the way.
        if (away <= kCell) return level() + kFarTooWeak <= expected_ ? grow_here() : void();
        hear_out();
        // If a guard has seen the party, wait until the guard looks away.
        for (int wait = 0; wait < scenes * kMoment && free(); ++wait) frame();
        approach(x, y);
    }
    fail("scenes keep interrupting the party on its way; it is at " + cell());
}

bool PlayTravelling::sets_out() {
    const auto by_chance = [&] { return battle() && !get(app_, place::feature_state); };
    for (settle(); by_chance(); settle()) win();
    return free();
}

void PlayTravelling::visit() {
    if (!sets_out()) return;
    const int goal = get(app_, place::next_destination);
    if (goal >= 0) travel(SYSDAT::map_escape_tbl[goal].map);
}

void PlayTravelling::travel(int map) {
    constexpr int kMostMaps = 30, kMostRefusals = 3;
    std::optional<Dot> out;  // where the path continues on the world map
    Dot turned_back{-1, -1};
    int refusals = 0;
    for (int maps = 0; get(app_, place::map) != map; ++maps) {
        hear_out();
        if (get(app_, place::map) == map) break;
        if (maps == (hasty ? kMostMaps / 3 : kMostMaps))
            fail("the party walks on and on without arriving; it is at " + cell());
        const int here = get(app_, place::map);
        const Dot at = place_of(app_, app_.plyIdx);
        refusals = at == turned_back ? refusals + 1 : 0;
        turned_back = at;
        if (refusals == kMostRefusals) fail("the party is always turned back at " + cell());
        const std::vector<int> doors = here == 0 && on_foot(app_)
                                           ? way_over_land(app_, map, out)
                                           : way_out(app_, map, out ? out : gate_of(app_, map));
        if (doors.empty()) {
            cross_over(map);
            continue;
        }
        if (here == 0) grow_here();
        if (get(app_, place::map) != here) continue;
        for (const int door : doors) {
            if (!enter(door) || get(app_, place::map) != here) break;
            hear_out();
        }
    }
    settle();
    if (map != 0 && free()) grow_here();
}

}  // namespace seirinki
