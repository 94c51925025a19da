#include "devtools/play_pathfinding.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <limits>
#include <string>

#include "data/engine/world.h"
#include "devtools/menu_navigator.h"
#include "field/actors/current_ride.h"
#include "field/actors/events.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "field/actors/warps.h"
#include "field/map/ground.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool is_open(const GameLib& app, int door) { return app.worp_flg[door] != 0; }

PixelPosition door_centre(const GameLib& app, int door) {
    return {app.worp_x[door] + (app.worp_atr_size_x[door] - kCellSize) / 2,
            app.worp_y[door] + (app.worp_atr_size_y[door] - kCellSize) / 2};
}

/// Whether there is a path from the party to a place, without going through doors.
bool has_path_to(GameLib& app, PixelPosition goal, const TapTarget& target) {
    if (!find_path(app, goal, target, HarmfulGround::cross)) return false;
    // A path to the ground may also end a few cells away, if the goal itself can't be reached.
    return target != kTappedGround || distance_between(path_end(app), goal) <= kCellSize;
}
bool has_path_to_door(GameLib& app, int door) {
    return has_path_to(app, door_centre(app, door), {.door = door});
}

/// Moves the party to another position during the lifetime of this object, to find out what it
/// could reach from there. Without a position, the party stays where it is.
class TemporaryPosition {
  public:
    TemporaryPosition(GameLib& app, std::optional<PixelPosition> at)
        : app_(app),
          original_position_(position_of(app, app.plyIdx)),
          original_level_(get(app, saved::crossing_level)),
          is_moved_(at) {
        constexpr int kNoCrossing = 0;
        if (at) place_party(*at, kNoCrossing);
    }
    ~TemporaryPosition() {
        if (is_moved_) place_party(original_position_, original_level_);
    }
    TemporaryPosition(const TemporaryPosition&) = delete;
    TemporaryPosition& operator=(const TemporaryPosition&) = delete;

    /// Returns all positions that the party can reach from here without going through a door.
    const std::vector<PixelPosition>& positions_in_reach() {
        if (!positions_in_reach_) positions_in_reach_ = reachable_positions(app_);
        return *positions_in_reach_;
    }
    /// Whether the party can get close to an area. This check is fast and avoids most pathfinding.
    bool can_get_near(const PixelRect& area, int cells = 1) {
        const int margin = cells * kCellSize;
        const PixelRect around{area.x - margin, area.y - margin, area.w + 2 * margin,
                               area.h + 2 * margin};
        return std::ranges::any_of(positions_in_reach(), [&](PixelPosition at) {
            return around.overlaps({at.x, at.y, kCellSize, kCellSize});
        });
    }
    bool can_reach_door(int door) {
        return can_get_near(warp_area(app_, door)) && has_path_to_door(app_, door);
    }

  private:
    /// `crossing_level` is the level of the party where paths cross above each other.
    void place_party(PixelPosition at, int crossing_level) {
        app_.gchr_x[app_.plyIdx] = at.x;
        app_.gchr_y[app_.plyIdx] = at.y;
        set(app_, saved::crossing_level, crossing_level);
    }

    GameLib& app_;
    PixelPosition original_position_;
    int original_level_;
    bool is_moved_;
    std::optional<std::vector<PixelPosition>> positions_in_reach_;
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
    std::vector<PixelPosition> known_positions;
    std::vector<SearchNode> nodes{{}};
    std::vector<bool> seen(app.worp_flg.size());
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        const std::vector<int> doors = nodes[i].doors;
        TemporaryPosition here(app, nodes[i].at);
        if (visit(here, doors)) break;
        std::ranges::copy(here.positions_in_reach(), std::back_inserter(known_positions));
        for (int door = 0; door < app.worp_chr_cnt; ++door) {
            if (seen[door] || !is_open(app, door)) continue;
            if (warp_exit_map(app, door) || !here.can_reach_door(door)) continue;
            seen[door] = true;
            // Skip doors that lead to positions already found.
            const PixelPosition exit = warp_exit(app, door);
            const bool is_known = std::ranges::any_of(known_positions, [&](PixelPosition at) {
                return distance_between(at, exit) < kCellSize / 2;
            });
            if (is_known) continue;
            nodes.push_back({exit, doors});
            nodes.back().doors.push_back(door);
        }
    }
    return known_positions;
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
    const Box confirm_button = app.sys->sys_button_key[screen_button::confirm].drawn_area;
    return is_on_screen(app, position) && !is_over_button(app, at) &&
           !(confirm_button.is_set() && confirm_button.contains(at));
}

/// Returns the party's positions along the path found last, in steps of half a cell. Also removes
/// the path, so that the party doesn't walk along it.
std::vector<PixelPosition> take_path(GameLib& app) {
    constexpr int kStepSize = kCellSize / 2;
    const std::vector<RouteCell> corners = app.sys->route.waypoints;  // in reverse order
    ply_next_pos_init(app);
    std::vector<PixelPosition> path;
    PixelPosition at = position_of(app, app.plyIdx);
    for (auto corner = corners.rbegin(); corner != corners.rend(); ++corner) {
        const PixelPosition to{corner->x * kCellSize / 2, corner->y * kCellSize / 2};
        while (at != to) {
            at.x += std::clamp(to.x - at.x, -kStepSize, kStepSize);
            at.y += std::clamp(to.y - at.y, -kStepSize, kStepSize);
            path.push_back(at);
        }
    }
    return path;
}

/// Returns where to tap to cross damaging ground, for when there is no path around it. A tap behind
/// the damaging ground would only take the party to its near edge. So returns the last point of the
/// path that is still on damaging ground.
std::optional<PixelPosition> find_tap_on_hazard(GameLib& app, PixelPosition goal,
                                                const TapTarget& target) {
    if (!find_path(app, goal, target, HarmfulGround::cross)) return std::nullopt;
    std::optional<PixelPosition> last;
    for (const PixelPosition at : take_path(app)) {
        const PixelPosition middle = middle_of_cell(at);
        const bool is_hazard = should_avoid(app, middle);
        if (last && !is_hazard) break;  // the path has crossed the damaging ground
        if (is_hazard && tap_target_at(app, middle) == kTappedGround && can_be_tapped(app, middle))
            last = at;
    }
    return last;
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

/// Whether to tap cells where a scene may start.
enum class SceneCells { avoid, allow };

/// Whether a tap on a cell makes the party walk there, or reach `goal_target`, and nothing else.
bool is_walking_tap(GameLib& app, PixelPosition cell, const std::optional<TapTarget>& goal_target,
                    SceneCells scene_cells) {
    const PixelPosition middle = middle_of_cell(cell);
    if (!can_be_tapped(app, middle)) return false;
    const TapTarget target = tap_target_at(app, middle);
    if (target == kTappedGround || target == kTappedWall || target == goal_target) return true;
    return target.character && is_flat_object(app.gchr_char_type[*target.character]) &&
           (scene_cells == SceneCells::allow ||
            !Scr_event_go_chk_sub(app, *target.character, EventMode::check_only));
}

/// Returns where to tap if the party walks straight to the tapped point. Follows the path one
/// straight section at a time, and returns `destination` when it is straight ahead. `goal_target`
/// is what a tap on `destination` refers to, or none if that would take the party elsewhere.
/// `tries` is the number of earlier taps from the same position. These have failed, for example
/// because the party slid past a corner, so each of them makes this function return the next best
/// point.
std::optional<PixelPosition> find_straight_tap(GameLib& app, PixelPosition destination,
                                               const std::optional<TapTarget>& goal_target,
                                               std::ptrdiff_t tries) {
    constexpr int kNear = kCellSize / 2, kSideDistance = 2 * kCellSize;
    constexpr std::size_t kMaxSlideSteps = 8;
    const PixelPosition from = position_of(app, app.plyIdx);
    std::vector<PixelPosition> path = take_path(app);
    path.insert(path.begin(), from);
    const std::size_t section_end = end_of_first_section(path);

    std::vector<PixelPosition> candidates;
    const auto add_candidate = [&](PixelPosition cell, SceneCells scene_cells = SceneCells::avoid) {
        if (is_walking_tap(app, cell, goal_target, scene_cells)) candidates.push_back(cell);
    };
    // Adds the whole cells of the straight section, from its end on, and then all positions at the
    // beginning of the path.
    const auto add_positions_on_path = [&](SceneCells scene_cells) {
        for (std::size_t i = section_end; i > 1; --i)
            if (path[i].x % kCellSize == 0 && path[i].y % kCellSize == 0)
                add_candidate(path[i], scene_cells);
        for (std::size_t i = std::min(kMaxSlideSteps, path.size()); i-- > 2;)
            add_candidate(path[i], scene_cells);
    };
    const bool is_straight_ahead = section_end + 1 == path.size();
    if (is_straight_ahead || distance_between(from, path.back()) <= kNear)
        add_candidate(destination);
    add_positions_on_path(SceneCells::avoid);
    if (candidates.empty()) add_positions_on_path(SceneCells::allow);
    for (const int facing : {facing::left, facing::up, facing::right, facing::down})
        add_candidate(from + kSideDistance * direction_of(facing));
    if (goal_target) candidates.push_back(destination);
    if (candidates.empty()) return std::nullopt;
    return candidates[static_cast<std::size_t>(tries) % candidates.size()];
}

/// Returns the last position on the path found last at which a tap makes the party walk there.
PixelPosition find_last_tap_on_path(GameLib& app) {
    PixelPosition last = position_of(app, app.plyIdx);
    for (const PixelPosition at : take_path(app)) {
        const PixelPosition middle = middle_of_cell(at);
        const TapTarget target = tap_target_at(app, middle);
        const bool starts_talk =
            target.character && !is_flat_object(app.gchr_char_type[*target.character]);
        // A tap has no effect if there is no path to it, as in the middle of a conveyor belt.
        if (can_be_tapped(app, middle) && !starts_talk && find_path(app, at, target)) last = at;
        if (!is_on_screen(app, middle)) break;
    }
    return last;
}

/// Returns the entrance of a map that the party can reach directly on the world map, or -1.
int find_direct_gate(GameLib& app, int map) {
    for (int gate = 0; gate < app.worp_chr_cnt; ++gate) {
        if (is_open(app, gate) && warp_exit_map(app, gate) == map && has_path_to_door(app, gate))
            return gate;
    }
    return -1;
}

/// Returns the other entrances of the cave behind a gate of the world map.
std::vector<int> other_gates_of_cave(const GameLib& app, int gate) {
    constexpr int kTwoCavesMap = 31;  // its entrances lead to two separate caves
    const std::optional<int> cave = warp_exit_map(app, gate);
    std::vector<int> gates;
    for (int other = 0; other < app.worp_chr_cnt && cave != kTwoCavesMap; ++other) {
        if (other != gate && is_open(app, other) && warp_exit_map(app, other) == cave)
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

bool find_path(GameLib& app, PixelPosition cell, const TapTarget& target, HarmfulGround harm) {
    app.sys->route_key_wait = 0;  // don't wait after the last search
    return next_map_posi_get(app, middle_of_cell(cell), target, harm);
}

PixelPosition path_end(const GameLib& app) {
    const RouteCell end = app.sys->route.waypoints.front();  // the corners are in reverse order
    return {end.x * kCellSize / 2, end.y * kCellSize / 2};
}

std::optional<PixelPosition> find_tap_position(GameLib& app, const Walk& walk) {
    const PixelPosition cell = walk.target.door ? door_centre(app, *walk.target.door) : walk.goal;
    reset_pathfinding(app);
    if (!find_path(app, cell, walk.target)) return find_tap_on_hazard(app, cell, walk.target);
    const PixelPosition middle = middle_of_cell(cell);
    const TapTarget tapped = walk.target.door ? walk.target : tap_target_at(app, middle);
    // A tap on a door makes the party go through it, so tap next to it if the goal is only the
    // ground there.
    const bool would_use_door = walk.target == kTappedGround && tapped.door;
    if (walks_straight_to_taps(app)) {
        const PixelPosition from = position_of(app, app.plyIdx);
        if (would_use_door && distance_between(from, cell) <= kCellSize) return std::nullopt;
        return find_straight_tap(app, cell, would_use_door ? std::nullopt : std::optional(tapped),
                                 std::ranges::count(walk.tapped_from, from));
    }
    const bool can_tap_goal = can_be_tapped(app, middle) && !would_use_door;
    const PixelPosition tap_position = can_tap_goal ? cell : find_last_tap_on_path(app);
    ply_next_pos_init(app);  // removes the path, so that the party doesn't walk along it
    return tap_position;
}

int world_place_index(const GameLib& app, int map) {
    const int goal = get(app, saved::next_destination);
    if (goal >= 0 && world_places[goal].map == map) return goal;
    for (int place = 0; place < world_places.size(); ++place) {
        if (world_places[place].map == map) return place;
    }
    fail("no place of the world map leads to map " + std::to_string(map));
}

std::optional<PixelPosition> entrance_on_world(const GameLib& app, int map) {
    if (map == kWorldMap) return std::nullopt;
    const WorldPointData gate = SYSDAT::world_point_table[world_place_index(app, map)];
    return PixelPosition{gate.PosX * kCellSize, gate.PosY * kCellSize};
}

std::optional<std::vector<int>> find_doors_to(GameLib& app, PixelPosition goal,
                                              const TapTarget& target) {
    if (target.door) goal = door_centre(app, *target.door);
    std::optional<std::vector<int>> found;
    search_through_doors(app, [&](TemporaryPosition& here, const std::vector<int>& doors) {
        // Behind doors, first check whether the party gets near the goal, because that is faster.
        constexpr int kMaxCells = 4;
        const bool may_have_path =
            doors.empty() || target.door ||
            here.can_get_near({goal.x, goal.y, kCellSize, kCellSize}, kMaxCells);
        if (may_have_path && has_path_to(app, goal, target)) found = doors;
        return found.has_value();
    });
    return found;
}

bool can_reach_ground(GameLib& app, PixelPosition cell) {
    return find_doors_to(app, cell, kTappedGround).has_value();
}
bool can_reach_character(GameLib& app, int character) {
    return find_doors_to(app, position_of(app, character), {.character = character}).has_value();
}
bool can_reach_door(GameLib& app, int door) {
    return find_doors_to(app, {}, {.door = door}).has_value();
}

std::vector<PixelPosition> reachable_ground(GameLib& app) {
    return search_through_doors(app,
                                [](TemporaryPosition&, const std::vector<int>&) { return false; });
}

std::vector<int> find_exit(GameLib& app, int map, std::optional<PixelPosition> preferred_exit) {
    std::vector<int> best;
    int min_detour = std::numeric_limits<int>::max();
    search_through_doors(app, [&](TemporaryPosition& here, const std::vector<int>& doors) {
        for (int door = 0; door < app.worp_chr_cnt; ++door) {
            const std::optional<int> exit_map = warp_exit_map(app, door);
            if (!is_open(app, door) || (exit_map != map && exit_map != kWorldMap)) continue;
            // Prefer a door to the map itself, and then one that leads close to the preferred exit.
            // If several do, prefer the one with the fewest doors on the way.
            int detour = 0;
            if (exit_map != map) {
                detour = 1 + static_cast<int>(doors.size());
                if (preferred_exit)
                    detour += distance_between(warp_exit(app, door), *preferred_exit);
            }
            if (detour >= min_detour || !here.can_reach_door(door)) continue;
            min_detour = detour;
            best = doors;
            best.push_back(door);
        }
        return min_detour == 0;
    });
    return best;
}

std::optional<LandRoute> find_land_route(GameLib& app, int map) {
    // In most cases, no cave is on the way. Check this first, because the search below is slow.
    if (const int gate = find_direct_gate(app, map); gate >= 0) return LandRoute{gate, {}};
    // Search breadth-first for a way through caves that have several entrances.
    struct SearchNode {
        std::optional<PixelPosition> at;
        std::optional<LandRoute> route;  ///< the beginning of the way there
    };
    std::vector<SearchNode> nodes{{}};
    std::vector<bool> seen(app.worp_flg.size());
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        const SearchNode from = nodes[i];
        const TemporaryPosition here(app, from.at);
        for (int gate = 0; gate < app.worp_chr_cnt; ++gate) {
            if (seen[gate] || !is_open(app, gate) || !has_path_to_door(app, gate)) continue;
            seen[gate] = true;
            if (warp_exit_map(app, gate) == map) return from.route.value_or(LandRoute{gate, {}});
            for (const int other : other_gates_of_cave(app, gate)) {
                if (seen[other]) continue;
                const PixelPosition entrance = door_centre(app, gate),
                                    exit = door_centre(app, other);
                const PixelPosition beyond_exit{exit.x + (exit.x - entrance.x),
                                                exit.y + (exit.y - entrance.y)};
                nodes.push_back({exit, from.route.value_or(LandRoute{gate, beyond_exit})});
            }
        }
    }
    return std::nullopt;
}

}  // namespace seirinki
