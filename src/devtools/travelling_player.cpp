#include "devtools/travelling_player.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "activities/shop.h"
#include "activities/synthesis.h"
#include "activities/world_map.h"
#include "battle/flow/phases.h"
#include "data/engine/world.h"
#include "data/tables/auto_battle.h"
#include "devtools/play_pathfinding.h"
#include "devtools/simulated_input.h"
#include "devtools/start_point.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/terrain.h"
#include "field/actors/vehicles.h"
#include "field/map/encounters.h"
#include "field/map/ground.h"
#include "input/keys.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/tactics.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "script/choices.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

/// Buys the best weapon or armour in the open shop that the character can wear and the party can
/// afford, if it is better than the one being worn.
void buy_better_gear(GameLib& app, int character, GearKind kind) {
    const auto value_of = [&](const HaveItem& row) {
        return base_gear_value(kind, row.ItemId) + row.Level;
    };
    int best = gear_value_at(app, kind, equipped_position(app, kind, character));
    HaveItem choice;
    const ItemGroup group = kind == GearKind::weapon ? ItemGroup::weapon : ItemGroup::armour;
    for (const HaveItem& row : shop_rows(app, group)) {
        if (!CanSoubiChara(character, row.ItemId) || basket_room(app, row).count < 1) continue;
        if (value_of(row) <= best) continue;
        best = value_of(row);
        choice = row;
    }
    if (choice.Price == 0) return;
    SetShopBuyNum(app, choice, 1);
    trade_basket(app);
}

int find_item(const std::string& name) {
    for (int item = 0; item < item_count(); ++item) {
        if (GetItemName(item) == name) return item;
    }
    fail("there is no item called " + name);
}

/// Uses up the gear left in the bag to enhance the gear that the party members wear, one member
/// after the other.
void enhance_gear(GameLib& app) {
    const int members = leader_num_get(app);
    for (const GearKind kind : {GearKind::weapon, GearKind::armour}) {
        for (int i = 0; i < kBagSlots && gear_piece_at(app, kind, 0).item >= 0; ++i) {
            Synthesis synthesis{kind, equipped_position(app, kind, GetCharaID(app, i % members))};
            select_materials(app, synthesis, {0});  // the first piece in the bag
            if (synthesis.base >= 0 && !synthesis.materials.empty()) CustomAction(app, synthesis);
        }
    }
}

/// Buys items that restore HP, restore EP and revive. Of each group, buys the strongest item of
/// which the party can get at least three for a sixth of its gold.
void buy_supplies(GameLib& app) {
    constexpr int kTargetCount = 20, kMinCount = 3, kBudgetDivisor = 6;
    const int budget = get(app, saved::gold) / kBudgetDivisor;
    for (const List<int>* kinds :
         {&GDAT::hp_heal_item_tbl, &GDAT::sp_heal_item_tbl, &GDAT::revival_item_tbl}) {
        const auto rows = shop_rows(app, ItemGroup::consumable);
        for (int kind = kinds->size() - 1; kind >= 0; --kind) {
            const auto row = std::ranges::find(rows, (*kinds)[kind], &HaveItem::ItemId);
            if (row == rows.end()) continue;
            const int affordable_count = budget / std::max(1, row->Price);
            if (affordable_count < kMinCount) continue;
            const int count = std::min({affordable_count, kTargetCount - item_get(app, row->ItemId),
                                        basket_room(app, *row).count});
            if (count > 0) {
                SetShopBuyNum(app, *row, count);
                trade_basket(app);
            }
            break;
        }
    }
}

bool can_warp_to(const GameLib& app, int place) {
    return get(app, saved::open_warp_points[place]) != 0 &&
           ChkUseMapWorp(app) == WarpStatus::allowed && !IsTeniLockMap(app, place);
}

constexpr int kBoardingFrames = 120;

/// Returns how many cells the party can walk in a direction, up to `max_distance`, without leaving
/// the area with the same monsters.
int free_distance(GameLib& app, PixelPosition from, PixelPosition direction, int max_distance) {
    const int area = monster_group_get(app, from.x, from.y);
    const auto is_free = [&](int x, int y) {
        // A conveyor belt would keep carrying the party away.
        const bool has_belt = belt_direction(app, {x * kCellSize + kCellSize / 2,
                                                   y * kCellSize + kCellSize / 2}) >= 0;
        // If a cell weren't passable, the path might make a detour through a scene.
        return is_passable(app, map_hit_get(app, app.plyIdx, x, y)) &&
               monster_group_get(app, x, y) == area && !has_belt;
    };
    int distance = 0;
    while (distance < max_distance &&
           is_free(from.x + (distance + 1) * direction.x, from.y + (distance + 1) * direction.y))
        ++distance;
    return distance;
}

}  // namespace

void TravellingPlayer::train_to_level(int target_level) {
    fight_until([&] { return party_level() >= target_level; });
}

void TravellingPlayer::hunt_item(const std::string& name, int count) {
    const int item = find_item(name);
    fight_until([&] { return item_get(app_, item) >= count; });
}

/// Walks back and forth in an area with the same monsters until `is_done` returns true. Doesn't go
/// through doors.
void TravellingPlayer::fight_until(const std::function<bool()>& is_done) {
    constexpr int kMaxWalks = 600, kMaxDistance = 3;
    constexpr std::array<PixelPosition, 4> kDirections{{{1, 0}, {0, -1}, {-1, 0}, {0, 1}}};
    const auto cell = [&] {
        const PixelPosition at = position_of(app_, app_.plyIdx);
        return PixelPosition{at.x / kCellSize, at.y / kCellSize};
    };
    const auto area = [&](PixelPosition at) { return monster_group_get(app_, at.x, at.y); };
    const auto continue_and_heal = [&] {
        finish_conversation();
        heal_party();
    };
    continue_and_heal();
    if (!is_done() && (area(cell()) < 0 || get(app_, saved::encounters_off))) travel_to_map(0);
    const int map = get(app_, saved::map);
    PixelPosition ground = cell();
    statistics_.is_training = true;
    for (int walks_without_battle = 0, previous_battles = statistics_.battles(); !is_done();
         ++walks_without_battle) {
        if (statistics_.battles() != previous_battles) walks_without_battle = 0;
        previous_battles = statistics_.battles();
        if (walks_without_battle == kMaxWalks)
            fail("no monsters appear at " + this->describe_position());
        if (get(app_, saved::map) != map) travel_to_map(map);  // a scene has led the party away
        if (area(ground) < 0) ground = cell();
        const PixelPosition direction =
            kDirections[static_cast<std::size_t>(walks_without_battle) % kDirections.size()];
        const int distance = free_distance(app_, ground, direction, kMaxDistance);
        Walk walk{.goal = {(ground.x + distance * direction.x) * kCellSize,
                           (ground.y + distance * direction.y) * kCellSize},
                  .map = map};
        finish_walk(walk);
        continue_and_heal();
    }
    statistics_.is_training = false;
    if (can_act()) approach(ground.x, ground.y);
}

void TravellingPlayer::train_here() {
    constexpr int kLevelMargin = 2;  // there will be stronger monsters later
    const PixelPosition at = position_of(app_, app_.plyIdx);
    const int area = monster_group_get(app_, at.x / kCellSize, at.y / kCellSize);
    const int target_level =
        std::exchange(expected_level_, 0);  // don't train again on the way back
    const bool has_no_monsters = area < 0 || get(app_, saved::encounters_off);
    if (!has_no_monsters && on_foot(app_) &&
        EmyAreaLvGet(app_, area) + kLevelMargin >= target_level) {
        const int map = get(app_, saved::map);
        train_to_level(target_level);
        if (get(app_, saved::map) != map) travel_to_map(map);
    }
    expected_level_ = target_level;
}

void TravellingPlayer::visit_shop(const std::string& keeper, const std::function<void()>& buy) {
    // Continue through scenes that start on the way.
    constexpr int kMaxScenes = 5;
    for (int scenes = 0; !is_question_open() && scenes < kMaxScenes; ++scenes) {
        for (skip_messages(); in_battle(); skip_messages()) win_battle();
        talk_to_named(keeper);
        skip_messages();
    }
    answer_question("1");
    for (int left = kFramesPerMinute; !XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't open");
        run_frame();
    }
    skip_messages();
    buy();
    for (int left = kFramesPerMinute; XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't close");
        press(rt::Key::escape);
    }
    for (skip_messages(); is_question_open(); skip_messages())
        answer_question(std::to_string(answer_count(app_)));
}

void TravellingPlayer::outfit_party() {
    statistics_.count_shopping();
    if (is_on_map("道具屋")) visit_shop("道具屋", [&] { buy_supplies(app_); });
    visit_shop("武器屋", [&] {
        for (int slot = 0; slot < leader_num_get(app_); ++slot) {
            for (const GearKind kind : {GearKind::weapon, GearKind::armour})
                buy_better_gear(app_, GetCharaID(app_, slot), kind);
        }
    });
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        const int character = GetCharaID(app_, slot);
        saikyou_soubi_set(app_, {&character, 1});
    }
    enhance_gear(app_);
}

void TravellingPlayer::rest_at_inn() {
    talk_to_named("宿屋");
    answer_question("1");
    for (skip_messages(); is_question_open(); skip_messages())
        answer_question(std::to_string(answer_count(app_)));
}

void TravellingPlayer::warp_out_of_map(int map) {
    const int entrance = world_place_index(app_, map);
    if (can_warp_to(app_, entrance)) return warp_to_place(entrance);
    for (int place = 0; place < SYSDAT::map_escape_tbl.size(); ++place) {
        if (can_warp_to(app_, place)) return warp_to_place(place);
    }
    fail("no path leads out of this map, and the party can't warp; it is at " +
         describe_position());
}

void TravellingPlayer::travel_by_warp_or_vehicle(int map) {
    const int current = get(app_, saved::map);
    // If there is no path to the world map, the place can only be left by warping or through a
    // scene.
    const int destination = world_place_index(app_, map == 0 ? current : map);
    if (on_foot(app_)) {
        if (can_warp_to(app_, destination)) return warp_to_place(destination);
        if (current != 0) return warp_out_of_map(current);
        const bool has_airship = world_flg_ride_map_get(app_, Vehicle::airship);
        if (!has_airship && !world_flg_ride_map_get(app_, Vehicle::ship))
            fail("there is no path to map " + std::to_string(map) +
                 ", and the party has no ship or airship; it is at " + describe_position());
        board_vehicle(has_airship ? Vehicle::airship : Vehicle::ship);
    }
    land_near(destination);
}

void TravellingPlayer::warp_to_place(int destination) {
    menu.press_button("世界地図");
    const std::vector<WorldMapRow> places = GetWorldMapPlace(app_);
    const auto place = std::ranges::find(places, destination, &WorldMapRow::destination);
    if (place == places.end())
        fail("the world map doesn't show place " + std::to_string(destination));
    menu.press_button(place->name);
    menu.press_button("はい");
    wait_until_ready();
}

void TravellingPlayer::press_vehicle_button() {
    if (input_.device != InputDevice::touch) return press(rt::Key::enter);
    menu.is_key_visible(KEY_DIR_SELECT) ? tap(menu.key_position(KEY_DIR_SELECT)) : run_frame();
}

void TravellingPlayer::board_vehicle(Vehicle vehicle) {
    const int character = static_cast<int>(vehicle);
    // If the vehicle can't be reached on foot, warp: this brings it along.
    if (!find_doors_to(app_, position_of(app_, character), character))
        // `last_town` is 0 after the party has left a town on foot.
        warp_to_place(std::max(1, get(app_, saved::last_town)) - 1);
    Walk walk{.goal = position_of(app_, character), .target = character, .map = 0};
    finish_walk(walk);
    for (int left = kBoardingFrames; on_foot(app_); --left) {
        if (left == 0)
            fail("the party can't board the ship or airship; it is at " + describe_position());
        const PixelPosition at = position_of(app_, app_.plyIdx),
                            vehicle_position = position_of(app_, character);
        if (!moves_by_tapping() && at != vehicle_position) press(key_towards(at, vehicle_position));
        press_vehicle_button();
        wait_until_ready();
    }
}

void TravellingPlayer::land_near(int destination) {
    const WarpDestination entrance = SYSDAT::map_escape_tbl[destination];
    const Position cell = in_airship(app_) ? entrance.air_ship_jump_pos : entrance.ship_jump_pos;
    land_at(cell.x, cell.y);
}

/// Flies to a place on the world map that can't be reached on foot. Needed for shores without a
/// town to warp to.
void TravellingPlayer::fly_to_shore(int x, int y) {
    if (!on_world_map(app_) || !on_foot(app_)) return;
    const bool can_walk_there =
        find_doors_to(app_, {x * kCellSize, y * kCellSize}, kTappedGround).has_value();
    if (can_walk_there) return;
    if (!world_flg_ride_map_get(app_, Vehicle::airship)) return;
    board_vehicle(Vehicle::airship);
    land_at(x, y);
}

void TravellingPlayer::land_at(int x, int y) {
    constexpr int kMaxStops = 20;
    constexpr std::array kDirectionNames{"right", "up", "left", "down"};
    const bool is_flying = in_airship(app_);
    int stops = 0;  // interruptions by battles, after which the journey continues
    for (std::size_t i = 0; !on_foot(app_);) {
        if (i == kDirectionNames.size())
            fail("the party can't leave the ship or airship; it is at " + describe_position());
        Walk walk{.goal = {x * kCellSize, y * kCellSize}, .map = 0};
        finish_walk(walk);
        if (!can_act()) {  // a scene has started on the way
            finish_conversation();
            continue;
        }
        const bool was_stopped = position_of(app_, app_.plyIdx) != walk.goal;
        if (was_stopped && stops < kMaxStops) {
            ++stops;
            continue;
        }
        constexpr int kLongSteerFrames = 12, kShortSteerFrames = 1;
        const bool steers_long = is_flying || moves_by_tapping();
        walk_towards(kDirectionNames[i], steers_long ? kLongSteerFrames : kShortSteerFrames);
        ++i;
        wait_until_ready();
        if (app_.ship_btn_ctrl_typ != static_cast<int>(VehicleAction::leave)) continue;
        press_vehicle_button();
        for (int left = kBoardingFrames; left > 0 && !on_foot(app_); --left) run_frame();
        wait_until_ready();
    }
}

void TravellingPlayer::travel_to_cell(int map, int x, int y) {
    if (!prepare_to_walk()) return;
    travel_to_map(map);
    fly_to_shore(x, y);
    // Continue through scenes that start on the way.
    constexpr int kMaxScenes = 30, kNear = 8 * kCellSize, kMaxLevelGap = 8, kGuardFrames = 40;
    for (int scenes = 0; scenes < kMaxScenes; ++scenes) {
        for (skip_messages(); in_battle(); skip_messages()) win_battle();
        if (get(app_, saved::map) != map) return;  // the story has taken the party elsewhere
        const int distance =
            distance_between(position_of(app_, app_.plyIdx), {x * kCellSize, y * kCellSize});
        // Stop if a question is asked: the play file that starts here may begin by answering it.
        const bool is_at_start = is_question_open() && (scenes == 0 || distance < kNear);
        if (is_at_start) return;
        if (distance <= kCellSize) {
            // Train here if the party couldn't get strong enough on the way.
            if (party_level() + kMaxLevelGap <= expected_level_) train_here();
            return;
        }
        finish_conversation();
        // If a guard has seen the party, wait until the guard looks away.
        for (int wait = 0; wait < scenes * kGuardFrames && can_act(); ++wait) run_frame();
        approach(x, y);
    }
    fail("scenes keep interrupting the party on its way; it is at " + describe_position());
}

bool TravellingPlayer::prepare_to_walk() {
    const auto is_random_battle = [&] {
        return in_battle() && !get(app_, saved::feature_request_state);
    };
    for (wait_until_ready(); is_random_battle(); wait_until_ready()) win_battle();
    return can_act();
}

void TravellingPlayer::travel_to_goal() {
    if (!prepare_to_walk()) return;
    const int goal = get(app_, saved::next_destination);
    if (goal >= 0) travel_to_map(SYSDAT::map_escape_tbl[goal].map);
}

void TravellingPlayer::travel_to_map(int map) {
    constexpr int kMaxMaps = 30, kMaxRefusals = 3;
    std::optional<PixelPosition> exit;  // where the path continues on the world map
    PixelPosition last_position{-1, -1};
    int refusals = 0;
    for (int maps = 0; get(app_, saved::map) != map; ++maps) {
        finish_conversation();
        if (get(app_, saved::map) == map) break;
        if (maps == (gives_up_early ? kMaxMaps / 3 : kMaxMaps))
            fail("the party walks on and on without arriving; it is at " + describe_position());
        const int current = get(app_, saved::map);
        const PixelPosition at = position_of(app_, app_.plyIdx);
        refusals = at == last_position ? refusals + 1 : 0;
        last_position = at;
        if (refusals == kMaxRefusals)
            fail("the party is always turned back at " + describe_position());
        const std::vector<int> doors =
            current == 0 && on_foot(app_)
                ? find_land_route(app_, map, exit)
                : find_exit(app_, map, exit ? exit : entrance_on_world(app_, map));
        if (doors.empty()) {
            travel_by_warp_or_vehicle(map);
            continue;
        }
        if (current == 0) train_here();
        if (get(app_, saved::map) != current) continue;
        for (const int door : doors) {
            if (!enter_door(door) || get(app_, saved::map) != current) break;
            finish_conversation();
        }
    }
    wait_until_ready();
    if (map != 0 && can_act()) train_here();
}

}  // namespace seirinki
