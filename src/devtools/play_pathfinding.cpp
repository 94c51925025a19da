#include "devtools/play_pathfinding.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <limits>
#include <string>

#include "data/engine/world.h"
#include "devtools/menu_navigator.h"
#include "field/actors/events.h"
#include "field/actors/map_change.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "field/map/ground.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kThisMap = -1, kWorldMap = 0, kOtherDoor = -2;

bool is_open(const GameLib& app, int door) { return app.worp_flg[door] != 0; }

/// Returns the map behind a door, or `kThisMap` if the door leads to another part of this map.
int door_target_map(const GameLib& app, int door) {
    constexpr int kParametersWithMap = 4;  // x, y, facing and map
    if (app.worp_para_cnt[door] != kParametersWithMap) return kThisMap;
    return map_from_code(app.worp_para[door][kParametersWithMap - 1]);
}

/// Returns the party's position after going through a door that leads to another part of this map.
PixelPosition position_behind(const GameLib& app, int door) {
    constexpr int kMapDoor = 8;
    const auto& target = app.worp_para[door];
    const int x = target[0], y = target[1], facing = target[2] & 3;
    if (app.worp_flg[door] != kMapDoor) return {x, y};
    const int size =
        facing % 2 ? app.worp_target_atr_size_y[door] : app.worp_target_atr_size_x[door];
    const int distance = size > kCellSize ? (size + kCellSize) / 2 : kCellSize;
    const Direction towards = direction_of(facing);
    return {x + towards.x * distance, y + towards.y * distance};
}

PixelPosition door_centre(const GameLib& app, int door) {
    return {app.worp_x[door] + (app.worp_atr_size_x[door] - kCellSize) / 2,
            app.worp_y[door] + (app.worp_atr_size_y[door] - kCellSize) / 2};
}

/// Moves the party to another position during the lifetime of this object, to find out what it
/// could reach from there.
class TemporaryPosition {
  public:
    TemporaryPosition(GameLib& app, std::optional<PixelPosition> at)
        : app_(app),
          original_position_{app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]},
          original_level_(get(app, saved::crossing_level)),
          is_moved_(at) {
        if (at) place_party(*at, 0);
    }
    ~TemporaryPosition() {
        if (is_moved_) place_party(original_position_, original_level_);
    }
    TemporaryPosition(const TemporaryPosition&) = delete;
    TemporaryPosition& operator=(const TemporaryPosition&) = delete;

    const std::vector<PixelPosition>& ground() {
        if (!ground_) ground_ = reachable_positions(app_);
        return *ground_;
    }
    /// Whether the party can get close to an area. This check is fast and avoids most pathfinding.
    bool is_near(const PixelRect& area, int cells = 1) {
        const int margin = cells * kCellSize;
        const PixelRect around{area.x - margin, area.y - margin, area.w + 2 * margin,
                               area.h + 2 * margin};
        return std::ranges::any_of(ground(), [&](PixelPosition at) {
            return around.overlaps({at.x, at.y, kCellSize, kCellSize});
        });
    }
    bool can_reach_door(int door) {
        return is_near({app_.worp_x[door], app_.worp_y[door], app_.worp_atr_size_x[door],
                        app_.worp_atr_size_y[door]}) &&
               can_reach({}, kTappedWarp + door);
    }

    bool can_reach(PixelPosition goal, int target) const {
        app_.sys->route_key_wait = 0;
        const PixelPosition middle{goal.x + kCellSize / 2, goal.y + kCellSize / 2};
        if (!next_map_posi_get(app_, middle, target, HarmfulGround::cross)) return false;
        const auto& corners = app_.sys->route.waypoints;  // in half cells; the first is the end
        const PixelPosition end{corners.front().x * kCellSize / 2,
                                corners.front().y * kCellSize / 2};
        return target != kTappedGround || distance_between(end, goal) <= kCellSize;
    }

  private:
    void place_party(PixelPosition at, int level) {
        app_.gchr_x[app_.plyIdx] = at.x;
        app_.gchr_y[app_.plyIdx] = at.y;
        set(app_, saved::crossing_level, level);
    }

    GameLib& app_;
    PixelPosition original_position_;
    int original_level_;
    bool is_moved_;
    std::optional<std::vector<PixelPosition>> ground_;
};

/// Searches the parts of this map that are connected by doors, breadth-first. Calls `visit` at the
/// party's position and then behind each door, with the list of doors on the way there, until it
/// returns true. Returns all positions that were in reach.
std::vector<PixelPosition> search_through_doors(
    GameLib& app,
    const std::function<bool(TemporaryPosition& here, const std::vector<int>& doors)>& visit) {
    reset_pathfinding(app);
    struct SearchNode {
        std::optional<PixelPosition> at;
        std::vector<int> doors;
    };
    std::vector<PixelPosition> ground;
    std::vector<SearchNode> nodes{{}};
    std::vector<bool> seen(app.worp_flg.size());
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        const std::vector<int> doors = nodes[i].doors;
        TemporaryPosition here(app, nodes[i].at);
        if (visit(here, doors)) break;
        std::ranges::copy(here.ground(), std::back_inserter(ground));
        for (int door = 0; door < app.worp_chr_cnt; ++door) {
            if (seen[door] || !is_open(app, door)) continue;
            if (door_target_map(app, door) != kThisMap || !here.can_reach_door(door)) continue;
            seen[door] = true;
            // Skip doors that lead to positions already found.
            const PixelPosition exit = position_behind(app, door);
            const bool is_known = std::ranges::any_of(ground, [&](PixelPosition at) {
                return distance_between(at, exit) < kCellSize / 2;
            });
            if (is_known) continue;
            nodes.push_back({exit, doors});
            nodes.back().doors.push_back(door);
        }
    }
    return ground;
}

/// Returns the screen position of a position on the map.
Point canvas_position(const GameLib& app, PixelPosition position) {
    const gameSystem& sys = *app.sys;
    const auto zoom_around_centre = [&](int at, int margin, int size) {
        const float middle = static_cast<float>(margin) + static_cast<float>(size) / 2;
        return static_cast<int>((static_cast<float>(at) - middle) * sys.layer_zoom[kMapLayer] +
                                middle);
    };
    return {zoom_around_centre(position.x - app.scr_x, sys.screen_ofx, kCanvasWidth),
            zoom_around_centre(position.y - app.scr_y, sys.screen_ofy, kCanvasHeight)};
}

bool is_on_screen(const GameLib& app, PixelPosition position) {
    constexpr int kMargin = 10;
    const Point at = canvas_position(app, position);
    return at.x >= kMargin && at.x < app.sys->screen_width - kMargin && at.y >= kMargin &&
           at.y < kCanvasHeight - kMargin;
}

/// Whether a position on the map is on the screen and not covered by a button.
bool can_be_tapped(const GameLib& app, PixelPosition position) {
    const Point at = canvas_position(app, position);
    const Box confirm_button = app.sys->sys_button_key[KEY_DIR_SELECT].drawn_area;
    return is_on_screen(app, position) && !is_over_button(app, at) &&
           !(confirm_button.is_set() && confirm_button.contains(at));
}

/// Follows the last path found in steps of half a cell, as long as `visit` returns true.
/// `visit` receives the party's position at each step and the middle of the cell at this
/// position.
void for_each_path_position(
    GameLib& app, const std::function<bool(PixelPosition at, PixelPosition middle)>& visit) {
    const std::vector<RouteCell> corners = app.sys->route.waypoints;
    ply_next_pos_init(app);
    PixelPosition at = position_of(app, app.plyIdx);
    for (auto corner = corners.rbegin(); corner != corners.rend(); ++corner) {
        const PixelPosition to{corner->x * kCellSize / 2, corner->y * kCellSize / 2};
        while (at != to) {
            constexpr int kStepSize = kCellSize / 2;
            at.x += std::clamp(to.x - at.x, -kStepSize, kStepSize);
            at.y += std::clamp(to.y - at.y, -kStepSize, kStepSize);
            if (!visit(at, {at.x + kCellSize / 2, at.y + kCellSize / 2})) return;
        }
    }
}

/// Returns where to tap to cross damaging ground, for when there is no path around it. A tap behind
/// the damaging ground would only take the party to its near edge. So returns the last point of the
/// path that is still on damaging ground.
std::optional<PixelPosition> find_tap_on_hazard(GameLib& app, PixelPosition goal, int target) {
    if (!next_map_posi_get(app, goal, target, HarmfulGround::cross)) return std::nullopt;
    std::optional<PixelPosition> last;
    for_each_path_position(app, [&](PixelPosition at, PixelPosition middle) {
        const bool is_hazard = should_avoid(app, middle);
        const bool is_ground = tap_target_at(app, middle) == kTappedGround;
        if (is_hazard && is_ground && can_be_tapped(app, middle)) last = at;
        return is_hazard || !last;
    });
    return last;
}

/// Returns the party's positions along the last path found, in steps of half a cell.
std::vector<PixelPosition> positions_on_path(GameLib& app) {
    std::vector<PixelPosition> path{position_of(app, app.plyIdx)};
    for_each_path_position(app, [&](PixelPosition at, PixelPosition) {
        path.push_back(at);
        return true;
    });
    return path;
}

/// Returns the index of the last position in the first straight section of a path.
std::size_t end_of_first_section(const std::vector<PixelPosition>& path) {
    const auto step = [&](std::size_t i) {
        return PixelPosition{path[i].x - path[i - 1].x, path[i].y - path[i - 1].y};
    };
    std::size_t end = std::min<std::size_t>(1, path.size() - 1);
    while (end + 1 < path.size() && step(end + 1) == step(end)) ++end;
    return end;
}

/// Whether a tap on a cell only makes the party walk there. `goal_target` is what the party wants
/// to reach. If `may_start_scene` is set, cells with a scene count, too.
bool is_walking_tap(GameLib& app, PixelPosition cell, int goal_target, bool may_start_scene) {
    const PixelPosition middle{cell.x + kCellSize / 2, cell.y + kCellSize / 2};
    if (!can_be_tapped(app, middle)) return false;
    const int target = tap_target_at(app, middle);
    if (target <= 0 || target == kTappedWall || target == goal_target) return true;
    return target < kTappedWarp && is_flat_object(app.gchr_char_type[target]) &&
           (may_start_scene || !Scr_event_go_chk_sub(app, target, EventMode::check_only));
}

/// Returns where to tap if the party walks straight to the tapped point. Follows the path one
/// straight section at a time, and returns `destination` when it is straight ahead. `tries` is the
/// number of earlier taps from the same position. These have failed, for example because the party
/// slid past a corner, so each of them makes this function return the next best point.
std::optional<PixelPosition> find_straight_tap(GameLib& app, PixelPosition destination,
                                               int goal_target, std::ptrdiff_t tries) {
    constexpr int kNear = kCellSize / 2, kSideDistance = 2 * kCellSize;
    constexpr std::size_t kMaxSlideSteps = 8;
    const std::vector<PixelPosition> path = positions_on_path(app);
    const PixelPosition from = path.front();
    const std::size_t section_end = end_of_first_section(path);

    std::vector<PixelPosition> candidates;
    const auto add_candidate = [&](PixelPosition cell, bool may_start_scene = false) {
        if (is_walking_tap(app, cell, goal_target, may_start_scene)) candidates.push_back(cell);
    };
    if (section_end + 1 == path.size() || distance_between(from, path.back()) <= kNear)
        add_candidate(destination);
    for (const bool may_start_scene : {false, true}) {
        if (may_start_scene && !candidates.empty()) break;  // there are better points
        for (std::size_t i = section_end; i > 1; --i)
            if (path[i].x % kCellSize == 0 && path[i].y % kCellSize == 0)
                add_candidate(path[i], may_start_scene);
        for (std::size_t i = std::min(kMaxSlideSteps, path.size()); i-- > 2;)
            add_candidate(path[i], may_start_scene);
    }
    for (const PixelPosition offset :
         {PixelPosition{-kSideDistance, 0}, PixelPosition{0, -kSideDistance},
          PixelPosition{kSideDistance, 0}, PixelPosition{0, kSideDistance}})
        add_candidate({from.x + offset.x, from.y + offset.y});
    if (goal_target != kOtherDoor) candidates.push_back(destination);
    if (candidates.empty()) return std::nullopt;
    return candidates[static_cast<std::size_t>(tries) % candidates.size()];
}

/// Returns the last position on the path found last at which a tap makes the party walk there.
PixelPosition find_last_tap_on_path(GameLib& app) {
    PixelPosition last = position_of(app, app.plyIdx);
    for_each_path_position(app, [&](PixelPosition at, PixelPosition middle) {
        const int target = tap_target_at(app, middle);
        const bool is_character =  // a tap would make the party talk to this character
            target > 0 && target < kTappedWarp && !is_flat_object(app.gchr_char_type[target]);
        // Taps in the middle of a conveyor belt have no effect.
        if (can_be_tapped(app, middle) && !is_character && next_map_posi_get(app, middle, target))
            last = at;
        return is_on_screen(app, middle);
    });
    return last;
}

/// Returns the entrance of a map that the party can reach directly on the world map, or -1.
int find_direct_gate(GameLib& app, int map) {
    const TemporaryPosition party(app, std::nullopt);
    for (int gate = 0; gate < app.worp_chr_cnt; ++gate) {
        if (!is_open(app, gate) || door_target_map(app, gate) != map) continue;
        if (party.can_reach({}, kTappedWarp + gate)) return gate;
    }
    return -1;
}

/// Returns the other entrances of the cave behind a gate of the world map.
std::vector<int> other_gates_of_cave(const GameLib& app, int gate) {
    constexpr int kTwoCavesMap = 31;  // its entrances lead to two separate caves
    const int cave = door_target_map(app, gate);
    std::vector<int> gates;
    for (int other = 0; other < app.worp_chr_cnt && cave != kTwoCavesMap; ++other) {
        if (other != gate && is_open(app, other) && door_target_map(app, other) == cave)
            gates.push_back(other);
    }
    return gates;
}

}  // namespace

void reset_pathfinding(GameLib& app) {
    if (get(app, saved::map) != kWorldMap) app.sys->route_map_num = -1;
}

Vec2 window_position(const GameLib& app, PixelPosition position) {
    const gameSystem& sys = *app.sys;
    const Point at = canvas_position(app, position);
    return Vec2(at.x, at.y) * sys.view_scale + Vec2(sys.view_x, sys.view_y);
}

std::optional<PixelPosition> find_tap_position(GameLib& app, const Walk& walk) {
    const int door = walk.target - kTappedWarp;
    const PixelPosition cell =
        door >= 0 && walk.target != kTappedWall ? door_centre(app, door) : walk.goal;
    const PixelPosition goal{cell.x + kCellSize / 2, cell.y + kCellSize / 2};
    app.sys->route_key_wait = 0;
    reset_pathfinding(app);
    if (!next_map_posi_get(app, goal, walk.target))
        return find_tap_on_hazard(app, goal, walk.target);
    // A tap on a door makes the party go through it, so tap next to it if the goal is only the
    // ground there.
    const int target = door >= 0 ? walk.target : tap_target_at(app, goal);
    const bool other_door =
        walk.target == kTappedGround && target >= kTappedWarp && target != kTappedWall;
    if (walks_straight_to_taps(app)) {
        const PixelPosition from = position_of(app, app.plyIdx);
        if (other_door && distance_between(from, cell) <= kCellSize) return std::nullopt;
        return find_straight_tap(app, cell, other_door ? kOtherDoor : target,
                                 std::ranges::count(walk.tapped_from, from));
    }
    const bool can_tap_goal = can_be_tapped(app, goal) && !other_door;
    const PixelPosition tap_position = can_tap_goal ? cell : find_last_tap_on_path(app);
    ply_next_pos_init(app);
    return tap_position;
}

int world_place_index(const GameLib& app, int map) {
    const int goal = get(app, saved::next_destination);
    if (goal >= 0 && SYSDAT::map_escape_tbl[goal].map == map) return goal;
    for (int place = 0; place < SYSDAT::map_escape_tbl.size(); ++place) {
        if (SYSDAT::map_escape_tbl[place].map == map) return place;
    }
    fail("no place of the world map leads to map " + std::to_string(map));
}

std::optional<PixelPosition> entrance_on_world(const GameLib& app, int map) {
    if (map == kWorldMap) return std::nullopt;
    const WorldPointData gate = SYSDAT::world_point_table[world_place_index(app, map)];
    return PixelPosition{gate.PosX * kCellSize, gate.PosY * kCellSize};
}

std::optional<std::vector<int>> find_doors_to(GameLib& app, PixelPosition goal, int target) {
    std::optional<std::vector<int>> found;
    search_through_doors(app, [&](TemporaryPosition& here, const std::vector<int>& doors) {
        constexpr int kMaxCells = 4;
        const bool is_near = doors.empty() || target >= kTappedWarp ||
                             here.is_near({goal.x, goal.y, kCellSize, kCellSize}, kMaxCells);
        if (is_near && here.can_reach(goal, target)) found = doors;
        return found.has_value();
    });
    return found;
}

std::vector<PixelPosition> reachable_ground(GameLib& app) {
    return search_through_doors(app,
                                [](TemporaryPosition&, const std::vector<int>&) { return false; });
}

std::vector<int> find_exit(GameLib& app, int map, std::optional<PixelPosition> preferred_exit) {
    std::vector<int> best;
    int min_cost = std::numeric_limits<int>::max();
    search_through_doors(app, [&](TemporaryPosition& here, const std::vector<int>& doors) {
        for (int door = 0; door < app.worp_chr_cnt; ++door) {
            const int target_map = door_target_map(app, door);
            if (!is_open(app, door) || (target_map != map && target_map != kWorldMap)) continue;
            constexpr int kDoorCost = 1000;
            int cost = target_map == map ? 0 : (static_cast<int>(doors.size()) + 1) * kDoorCost;
            if (cost > 0 && preferred_exit)
                cost += distance_between(position_behind(app, door), *preferred_exit) * kDoorCost;
            if (cost >= min_cost || !here.can_reach_door(door)) continue;
            min_cost = cost;
            best = doors;
            best.push_back(door);
        }
        return min_cost == 0;
    });
    return best;
}

std::vector<int> find_land_route(GameLib& app, int map, std::optional<PixelPosition>& exit) {
    struct RouteNode {
        std::optional<PixelPosition> at;
        int gate = -1;
        std::optional<PixelPosition> exit;
    };
    if (const int gate = find_direct_gate(app, map); gate >= 0) {  // the most common case
        exit = std::nullopt;
        return {gate};
    }
    std::vector<RouteNode> nodes{{}};
    std::vector<bool> seen(app.worp_flg.size());
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        const RouteNode from = nodes[i];
        const TemporaryPosition here(app, from.at);
        for (int gate = 0; gate < app.worp_chr_cnt; ++gate) {
            if (seen[gate] || !is_open(app, gate)) continue;
            if (!here.can_reach({}, kTappedWarp + gate)) continue;
            seen[gate] = true;
            const int first = from.gate < 0 ? gate : from.gate;
            if (door_target_map(app, gate) == map) {
                exit = from.exit;
                return {first};
            }
            for (const int other : other_gates_of_cave(app, gate)) {
                if (seen[other]) continue;
                const PixelPosition near = door_centre(app, gate),
                                    other_entrance = door_centre(app, other);
                const PixelPosition beyond{2 * other_entrance.x - near.x,
                                           2 * other_entrance.y - near.y};
                nodes.push_back({other_entrance, first, from.exit ? from.exit : beyond});
            }
        }
    }
    return {};
}

}  // namespace seirinki
