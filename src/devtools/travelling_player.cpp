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
    int best_value = gear_value_at(app, kind, equipped_position(app, kind, character));
    std::optional<HaveItem> best;
    const ItemGroup group = kind == GearKind::weapon ? ItemGroup::weapon : ItemGroup::armour;
    for (const HaveItem& item : shop_rows(app, group)) {
        const bool can_wear = CanSoubiChara(character, item.ItemId);
        const bool can_afford = basket_room(app, item).count > 0;
        const int value = base_gear_value(kind, item.ItemId) + item.Level;
        if (!can_wear || !can_afford || value <= best_value) continue;
        best_value = value;
        best = item;
    }
    if (!best) return;
    SetShopBuyNum(app, *best, 1);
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
void enhance_gear(GameLib& app, const std::vector<int>& members) {
    for (const GearKind kind : {GearKind::weapon, GearKind::armour}) {
        constexpr int kFirstPiece = 0;  // in the bag
        for (std::size_t i = 0; i < kBagSlots && gear_piece_at(app, kind, kFirstPiece).item >= 0;
             ++i) {
            const int character = members[i % members.size()];
            Synthesis synthesis{kind, equipped_position(app, kind, character)};
            select_materials(app, synthesis, {kFirstPiece});
            const bool can_enhance = synthesis.base >= 0 && !synthesis.materials.empty();
            if (can_enhance) CustomAction(app, synthesis);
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

/// Returns the area with its own monsters to which a cell belongs, or a negative number if the cell
/// has no monsters.
EncounterAreaId encounter_area_at(const GameLib& app, Position cell) {
    return monster_group_get(app, cell.x, cell.y);
}

/// Returns how many cells the party can walk in a direction, up to `max_distance`, without leaving
/// the encounter area.
int free_distance(GameLib& app, Position from, Direction direction, int max_distance) {
    const auto is_free = [&](Position cell) {
        // A conveyor belt would keep carrying the party away.
        const bool has_belt = belt_direction(app, middle_of_cell(position_of_cell(cell))) >= 0;
        // If a cell weren't passable, the path might make a detour through a scene.
        return is_passable(app, map_hit_get(app, app.plyIdx, cell.x, cell.y)) &&
               encounter_area_at(app, cell) == encounter_area_at(app, from) && !has_belt;
    };
    for (int distance = 1; distance <= max_distance; ++distance) {
        if (!is_free({from.x + distance * direction.x, from.y + distance * direction.y}))
            return distance - 1;
    }
    return max_distance;
}

}  // namespace

void TravellingPlayer::train_to_level(int target_level) {
    fight_until([&] { return party_level() >= target_level; });
}

void TravellingPlayer::hunt_item(const std::string& name, int count) {
    const int item = find_item(name);
    fight_until([&] { return item_get(app_, item) >= count; });
}

/// Walks back and forth in an encounter area until `is_done` returns true. Doesn't go through
/// doors.
void TravellingPlayer::fight_until(const std::function<bool()>& is_done) {
    constexpr int kMaxWalks = 600, kMaxDistance = 3;
    const auto party_cell = [&] { return cell_at(position_of(app_, app_.plyIdx)); };
    const auto continue_and_heal = [&] {
        finish_conversation();
        heal_party();
    };
    continue_and_heal();
    if (!is_done() && !has_random_encounters()) travel_to_map(kWorldMap);
    const int map = get(app_, saved::map);
    Position centre = party_cell();
    statistics_.is_training = true;
    int walks_without_battle = 0, previous_battles = statistics_.battles();
    while (!is_done()) {
        const int battles = statistics_.battles();
        if (std::exchange(previous_battles, battles) != battles) walks_without_battle = 0;
        if (walks_without_battle == kMaxWalks)
            fail("no monsters appear at " + this->describe_position());
        if (get(app_, saved::map) != map) travel_to_map(map);  // a scene has led the party away
        if (encounter_area_at(app_, centre) < 0) centre = party_cell();
        const Direction direction =
            direction_of(kStraightFacings[walks_without_battle % kStraightFacings.size()]);
        const int distance = free_distance(app_, centre, direction, kMaxDistance);
        Walk walk{.goal = position_of_cell(centre) + distance * kCellSize * direction, .map = map};
        finish_walk(walk);
        continue_and_heal();
        ++walks_without_battle;
    }
    statistics_.is_training = false;
    if (can_act()) approach(centre);
}

bool TravellingPlayer::has_random_encounters() const {
    const Position cell = cell_at(position_of(app_, app_.plyIdx));
    return encounter_area_at(app_, cell) >= 0 && !get(app_, saved::encounters_off);
}

void TravellingPlayer::train_here() {
    constexpr int kLevelMargin = 2;  // there will be stronger monsters later
    if (!has_random_encounters() || !on_foot(app_)) return;
    const Position cell = cell_at(position_of(app_, app_.plyIdx));
    const int monster_level = EmyAreaLvGet(app_, encounter_area_at(app_, cell));
    if (monster_level + kLevelMargin < expected_level_) return;
    // The party may have to travel back after the training. It doesn't train again on the way.
    const int target_level = std::exchange(expected_level_, kNoTraining);
    const int map = get(app_, saved::map);
    train_to_level(target_level);
    if (get(app_, saved::map) != map) travel_to_map(map);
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
    answer_question("1");  // opens the shop
    for (int left = kFramesPerMinute; !is_screen_open(); --left) {
        if (left == 0) fail("the shop doesn't open");
        run_frame();
    }
    skip_messages();
    buy();
    for (int left = kFramesPerMinute; is_screen_open(); --left) {
        if (left == 0) fail("the shop doesn't close");
        press(rt::Key::escape);
    }
    decline_questions();
}

void TravellingPlayer::outfit_party() {
    statistics_.count_shopping();
    if (is_on_map("道具屋")) visit_shop("道具屋", [&] { buy_supplies(app_); });
    visit_shop("武器屋", [&] {
        for (const int character : party_members()) {
            for (const GearKind kind : {GearKind::weapon, GearKind::armour})
                buy_better_gear(app_, character, kind);
        }
    });
    for (const int character : party_members())
        saikyou_soubi_set(app_, {&character, 1});  // equips the best gear
    enhance_gear(app_, party_members());
}

void TravellingPlayer::rest_at_inn() {
    talk_to_named("宿屋");
    answer_question("1");  // stays for the night
    decline_questions();
}

void TravellingPlayer::warp_out_of_map(int map) {
    const int entrance = world_place_index(app_, map);
    if (can_warp_to(app_, entrance)) return warp_to_place(entrance);
    for (int place = 0; place < world_places.size(); ++place) {
        if (can_warp_to(app_, place)) return warp_to_place(place);
    }
    fail("no path leads out of this map, and the party can't warp; it is at " +
         describe_position());
}

void TravellingPlayer::travel_by_warp_or_vehicle(int map) {
    const int current = get(app_, saved::map);
    // To get to the world map from a map without an exit, warp to that map's own entrance.
    const int destination = world_place_index(app_, map == kWorldMap ? current : map);
    if (on_foot(app_)) {
        if (can_warp_to(app_, destination)) return warp_to_place(destination);
        if (!on_world_map(app_)) return warp_out_of_map(current);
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
    if (!menu.is_button_visible(screen_button::confirm)) return run_frame();
    tap(menu.button_position(screen_button::confirm));
}

void TravellingPlayer::board_vehicle(Vehicle vehicle) {
    const int character = static_cast<int>(vehicle);
    if (!can_reach_character(app_, character)) {
        // Warp to the last town, because this brings the vehicle along. Saved places are counted
        // from 1. After the party has left a town on foot, the value is 0.
        const int last_town = std::max(1, get(app_, saved::last_town));
        warp_to_place(last_town - 1);
    }
    Walk walk{
        .goal = position_of(app_, character), .target = {.character = character}, .map = kWorldMap};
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
    const WarpDestination place = world_places[destination];
    land_at(in_airship(app_) ? place.air_ship_jump_pos : place.ship_jump_pos);
}

void TravellingPlayer::fly_to_shore(Position cell) {
    if (!on_world_map(app_) || !on_foot(app_)) return;
    if (can_reach_ground(app_, position_of_cell(cell))) return;
    const bool has_airship = world_flg_ride_map_get(app_, Vehicle::airship);
    if (!has_airship) return;
    board_vehicle(Vehicle::airship);
    land_at(cell);
}

void TravellingPlayer::land_at(Position cell) {
    constexpr int kMaxInterruptions = 20, kLongSteerFrames = 12, kShortSteerFrames = 1;
    const bool is_flying = in_airship(app_);
    const PixelPosition goal = position_of_cell(cell);
    int interruptions = 0;  // by battles
    const auto steer_to_goal = [&] {
        while (!on_foot(app_)) {
            Walk walk{.goal = goal, .map = kWorldMap};
            finish_walk(walk);
            if (!can_act()) {  // a scene has started on the way
                finish_conversation();
                continue;
            }
            const bool has_arrived = position_of(app_, app_.plyIdx) == goal;
            if (has_arrived || interruptions == kMaxInterruptions) return;
            ++interruptions;
        }
    };
    // Try to go ashore in each direction.
    for (const std::string direction : kFacingNames) {
        steer_to_goal();
        if (on_foot(app_)) return;
        const bool steers_long = is_flying || moves_by_tapping();
        walk_towards(direction, steers_long ? kLongSteerFrames : kShortSteerFrames);
        wait_until_ready();
        const bool can_leave = app_.ship_btn_ctrl_typ == static_cast<int>(VehicleAction::leave);
        if (!can_leave) continue;
        press_vehicle_button();
        for (int left = kBoardingFrames; left > 0 && !on_foot(app_); --left) run_frame();
        wait_until_ready();
    }
    if (!on_foot(app_))
        fail("the party can't leave the ship or airship; it is at " + describe_position());
}

void TravellingPlayer::travel_to_cell(int map, int x, int y) {
    if (!prepare_to_walk()) return;
    const Position cell{x, y};
    travel_to_map(map);
    fly_to_shore(cell);
    constexpr int kMaxScenes = 30, kNear = 8 * kCellSize, kMaxLevelGap = 8, kGuardFrames = 40;
    // Continue through scenes that start on the way.
    for (int scenes = 0; scenes < kMaxScenes; ++scenes) {
        for (skip_messages(); in_battle(); skip_messages()) win_battle();
        if (get(app_, saved::map) != map) return;  // the story has taken the party elsewhere
        const int distance =
            distance_between(position_of(app_, app_.plyIdx), position_of_cell(cell));
        // Stop if a question is asked: the play file that starts here may begin by answering it.
        const bool was_interrupted_on_way = scenes > 0 && distance >= kNear;
        if (is_question_open() && !was_interrupted_on_way) return;
        if (distance <= kCellSize) {
            // Train here if the party couldn't get strong enough on the way.
            if (party_level() + kMaxLevelGap <= expected_level_) train_here();
            return;
        }
        finish_conversation();
        // A guard may have seen the party. Wait until the guard looks away, longer each time.
        for (int left = scenes * kGuardFrames; left > 0 && can_act(); --left) run_frame();
        approach(cell);
    }
    fail("scenes keep interrupting the party on its way; it is at " + describe_position());
}

bool TravellingPlayer::prepare_to_walk() {
    for (wait_until_ready(); in_battle() && !in_story_battle(); wait_until_ready()) win_battle();
    return can_act();
}

void TravellingPlayer::travel_to_goal() {
    if (!prepare_to_walk()) return;
    const int goal = get(app_, saved::next_destination);
    if (goal >= 0) travel_to_map(world_places[goal].map);
}

void TravellingPlayer::travel_to_map(int map) {
    constexpr int kMaxRefusals = 3;
    const int max_maps = gives_up_early ? 10 : 30;
    /// If the way leads through a cave: a position on the world map beyond the exit to take.
    std::optional<PixelPosition> cave_exit;
    PixelPosition last_position{-1, -1};
    int refusals = 0;
    for (int maps = 0; get(app_, saved::map) != map; ++maps) {
        finish_conversation();
        const int current = get(app_, saved::map);
        if (current == map) break;
        if (maps == max_maps)
            fail("the party walks on and on without arriving; it is at " + describe_position());
        const PixelPosition at = position_of(app_, app_.plyIdx);
        refusals = at == last_position ? refusals + 1 : 0;
        last_position = at;
        if (refusals == kMaxRefusals)
            fail("the party is always turned back at " + describe_position());
        std::vector<int> doors;
        if (!on_world_map(app_) || !on_foot(app_)) {
            doors = find_exit(app_, map, cave_exit ? cave_exit : entrance_on_world(app_, map));
        } else if (const std::optional<LandRoute> route = find_land_route(app_, map)) {
            doors = {route->gate};
            cave_exit = route->exit;
        }
        if (doors.empty()) {
            travel_by_warp_or_vehicle(map);
            continue;
        }
        if (on_world_map(app_)) train_here();
        if (get(app_, saved::map) != current) continue;
        for (const int door : doors) {
            if (!enter_door(door) || get(app_, saved::map) != current) break;
            finish_conversation();
        }
    }
    wait_until_ready();
    if (map != kWorldMap && can_act()) train_here();
}

}  // namespace seirinki
