#include <algorithm>
#include <deque>
#include <iterator>
#include <limits>
#include <optional>
#include <set>

#include "bake/map_compiler.h"
#include "bake/map_units.h"

namespace bake {
namespace {

/// The position of a character, which is as large as a cell: its upper left corner in half cells.
struct CharacterPosition {
    int x = 0, y = 0;
    bool operator==(const CharacterPosition&) const = default;
};

CharacterPosition on_cell(int x, int y) { return {to_half_cells(x), to_half_cells(y)}; }
/// Returns the position of a character on the upper left cell of a place.
CharacterPosition on_cell(const Box& place) { return on_cell(place.x, place.y); }

struct Direction {
    int dx, dy;
};
constexpr Direction kDirections[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}};  ///< by `Facing`

/// Returns where a character arrives after going through a door: one cell beyond its other end.
CharacterPosition exit_position(const Door& door, const Door& other_end) {
    const auto [dx, dy] = kDirections[door.facing];
    return on_cell(other_end.bounds.x + dx, other_end.bounds.y + dy);
}

using Cell = std::pair<int, int>;  ///< X and Y
using Cells = std::set<Cell>;

std::string to_text(const Cell& cell) {
    return std::to_string(cell.first) + " " + std::to_string(cell.second);
}

/// The level of stairs, from which every other level can be reached.
constexpr int kAnyLevel = -1;
constexpr int kNoFloor = 255;

/// Finds the places that characters can reach on foot.
class PathFinder {
  public:
    PathFinder(MapText& map, const BlockedCells& blocked, const CellFlags& stairs,
               const CellFlags& holes)
        : map_(map), blocked_(blocked), stairs_(stairs), holes_(holes) {
        levels_.assign(map.height(), std::vector<int>(map.width()));
        for (int y = 0; y < map.height(); ++y) {
            for (int x = 0; x < map.width(); ++x) levels_[y][x] = map.level_at(x, y);
        }
        // Moving floors carry the party over holes.
        for (const MapEffect& effect : map.effects) {
            if (effect.kind == MapEffect::floor) moving_floors_.push_back(effect);
        }
    }

    void check_doors() {
        for (const Door& door : map_.doors) check_door(door);
    }

    /// Checks that the party can walk away from every place where a warp, a script or a fall takes
    /// it.
    void check_arrivals() {
        std::vector<Arrival> arrivals = map_.warp_arrivals;
        for (const ScriptedMove& move : map_.scripted_moves)
            arrivals.push_back({move.to, move.line});
        for (const MapEffect& effect : map_.effects) {
            if (effect.kind == MapEffect::fall)
                arrivals.push_back({{effect.to_x, effect.to_y, 1, 1}, effect.line});
        }
        for (const auto& [cell, line] : arrivals) {
            if (!can_walk_away(on_cell(cell)))
                add_error(line, "this leaves the party at a place where it is stuck", cell);
        }
    }

    /// Visits every place that the party can reach from the exits. Returns the doors, exits and
    /// boxes that it can't reach.
    std::vector<MapError> find_unreachable() {
        std::vector<CharacterPosition> starts;
        for (const NumberedArea& exit : map_.exits) {
            const bool is_first = &exit == map_.exits.data();
            if (is_first || exit.number == kEntrance) starts.push_back(on_cell(exit.bounds));
        }
        visit_reachable(starts);
        std::vector<MapError> unreachable;
        for (const Door& door : map_.doors) {
            if (!was_visited(on_cell(door.bounds)))
                unreachable.push_back({door.line, "the door " + door.name, door.bounds});
        }
        for (const NumberedArea& exit : map_.exits) {
            if (!was_visited(on_cell(exit.bounds)))
                unreachable.push_back({exit.line, "the exit", exit.bounds});
        }
        for (const TreasureBox& box : map_.boxes) {
            const bool is_reachable = std::ranges::any_of(kDirections, [&](const Direction& side) {
                return was_visited(on_cell(box.x + side.dx, box.y + side.dy));
            });
            if (!is_reachable) unreachable.push_back({box.line, "the box", {box.x, box.y, 1, 1}});
        }
        return unreachable;
    }

    /// Returns the whole cells on which the party can stand.
    Cells visited_cells() const {
        Cells cells;
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                if (was_visited(on_cell(x, y))) cells.emplace(x, y);
            }
        }
        return cells;
    }

    /// Returns the exits across a road that the party can walk around. It would then walk on behind
    /// the exit, without having left the map.
    std::vector<MapError> find_avoidable_exits() {
        std::vector<MapError> avoidable;
        for (const NumberedArea& exit : map_.exits) {
            const auto& [x, y, width, height] = exit.bounds;
            if (width == height) continue;  // not across a road
            std::vector<CharacterPosition> in_front;
            std::vector<Cell> behind;
            if (width > height) {
                for (int i = 0; i < width; ++i) {
                    in_front.push_back(on_cell(x + i, y - 1));
                    behind.emplace_back(x + i, y + height);
                }
            } else {
                for (int i = 0; i < height; ++i) {
                    in_front.push_back(on_cell(x - 1, y + i));
                    behind.emplace_back(x + width, y + i);
                }
            }
            const Cells reachable = reachable_cells(in_front, {to_half_cells(exit.bounds)});
            if (std::ranges::any_of(behind,
                                    [&](const Cell& cell) { return reachable.contains(cell); }))
                avoidable.push_back({exit.line,
                                     "the party can walk around this exit without leaving the map",
                                     exit.bounds});
        }
        return avoidable;
    }

    /// Returns where the party, after entering the map, can get past a gate to everything behind
    /// it, or an empty string if it can't. If no exit leads to the gate, because scenes bring the
    /// party here, the search starts at the doors.
    std::string find_bypass(const Gate& gate) {
        const bool has_next_scene = gate.next_bounds.width > 0;
        if (has_next_scene) return find_route_to_next_scene(gate);
        std::vector<CharacterPosition> exits, doors;
        for (const NumberedArea& exit : map_.exits) exits.push_back(on_cell(exit.bounds));
        for (const Door& door : map_.doors) doors.push_back(on_cell(door.bounds));
        for (const auto& starts : {exits, doors}) {
            std::string bypass;  // stays empty if no start leads to the gate
            for (const CharacterPosition& start : starts) {
                const Cells cells_with_open_gate = reachable_cells({start}, gate.blocked_areas);
                const bool leads_to_gate = std::ranges::any_of(
                    cells_with_open_gate, [&](const Cell& cell) { return is_on_gate(gate, cell); });
                if (!leads_to_gate) continue;
                bypass = find_bypass_from(start, gate, cells_with_open_gate);
                if (bypass.empty()) return "";
            }
            if (!bypass.empty()) return bypass;
        }
        return "";
    }

  private:
    /// Whether a character triggers the scene of a place, in half cells: the middle of the
    /// character has to be inside it.
    static bool triggers(const Box& place, const CharacterPosition& at) {
        const int middle_x = at.x + 1, middle_y = at.y + 1;
        return middle_x > place.x && middle_x < place.x + place.width && middle_y > place.y &&
               middle_y < place.y + place.height;
    }
    /// Whether the middle of a character is inside a place or on its edge.
    static bool touches(const Box& place, const CharacterPosition& at) {
        const int middle_x = at.x + 1, middle_y = at.y + 1;
        return middle_x >= place.x && middle_x <= place.x + place.width && middle_y >= place.y &&
               middle_y <= place.y + place.height;
    }
    /// Whether a character at `at` triggers one of the scenes in `blocked_areas_`. This is also
    /// true between two adjacent places, because nobody can pass there without stepping onto one of
    /// them.
    bool is_blocked(const CharacterPosition& at) const {
        const auto is_triggered = [&](const Box& area) { return triggers(area, at); };
        const auto is_touched = [&](const Box& area) { return touches(area, at); };
        return std::ranges::any_of(blocked_areas_, is_triggered) ||
               std::ranges::count_if(blocked_areas_, is_touched) >= 2;
    }
    static bool is_on_gate(const Gate& gate, const Cell& cell) {
        return triggers(gate.bounds, on_cell(cell.first, cell.second));
    }

    Cells reachable_cells(const std::vector<CharacterPosition>& starts,
                          const std::vector<Box>& blocked_areas) {
        blocked_areas_ = blocked_areas;
        visit_reachable(starts);
        return visited_cells();
    }

    /// Returns where a party that starts here can get past the gate, or an empty string if there is
    /// a region that it can only reach through the gate.
    std::string find_bypass_from(const CharacterPosition& start, const Gate& gate,
                                 const Cells& cells_with_open_gate) {
        std::vector<Box> blocked_areas = gate.blocked_areas;
        blocked_areas.push_back(gate.bounds);
        Cells reachable = reachable_cells({start}, blocked_areas);
        const std::optional<Cell> gap = find_gap_beside(gate, reachable);
        if (gap) reachable = reachable_cells(start_and_doors_to(reachable, start), blocked_areas);
        const auto cells_behind = std::ranges::count_if(
            cells_with_open_gate,
            [&](const Cell& cell) { return !reachable.contains(cell) && !is_on_gate(gate, cell); });
        constexpr int kMinRegionSize = 6;  // cells; a smaller region is just a corner
        if (cells_behind >= kMinRegionSize) return "";
        return gap ? to_text(*gap) : "another place";
    }

    /// Returns the start and all doors whose other end the party can reach. Such a door may open
    /// directly onto the gate. Because the door is included, the cells between this door and the
    /// gate aren't mistaken for an area behind the gate.
    std::vector<CharacterPosition> start_and_doors_to(const Cells& reachable,
                                                      const CharacterPosition& start) const {
        std::vector<CharacterPosition> starts{start};
        for (const Door& door : map_.doors) {
            const Door* other = other_end(door);
            if (other && reachable.contains({other->bounds.x, other->bounds.y}))
                starts.push_back(on_cell(door.bounds));
        }
        return starts;
    }

    /// Returns where a party that comes from the people who send it to the gate can reach the next
    /// scene without passing the gate, or an empty string if it can't.
    std::string find_route_to_next_scene(const Gate& gate) {
        for (const Obstacle& sender : gate.senders) {
            std::vector<CharacterPosition> beside;
            for (const auto& [dx, dy] : kDirections)
                beside.push_back({sender.x + to_half_cells(dx), sender.y + to_half_cells(dy)});
            for (const Cell& cell : reachable_cells(beside, {gate.bounds})) {
                if (triggers(gate.next_bounds, on_cell(cell.first, cell.second)))
                    return to_text(cell) + ", coming from " + sender.name;
            }
        }
        return "";
    }

    /// Returns a free cell next to the gate, if there is one: at one of its ends or, if both are
    /// blocked, on one of its long sides.
    static std::optional<Cell> find_gap_beside(const Gate& gate, const Cells& free) {
        // Half covered cells at the right and lower edge count as part of the gate.
        const Box cells{to_cell(gate.bounds.x), to_cell(gate.bounds.y),
                        to_cell(gate.bounds.width + 1), to_cell(gate.bounds.height + 1)};
        std::vector<Cell> ends, long_sides;
        for (int y = cells.y; y < cells.y + cells.height; ++y)
            ends.insert(ends.end(), {{cells.x - 1, y}, {cells.x + cells.width, y}});
        for (int x = cells.x; x < cells.x + cells.width; ++x)
            long_sides.insert(long_sides.end(), {{x, cells.y - 1}, {x, cells.y + cells.height}});
        if (cells.height > cells.width) std::swap(ends, long_sides);
        for (const auto& beside : {ends, long_sides}) {
            for (const Cell& cell : beside) {
                if (free.contains(cell)) return cell;
            }
        }
        return std::nullopt;
    }

    void add_error(int line, const std::string& message, const Box& bounds) {
        map_.errors.push_back({line, message, bounds});
    }

    const Door* other_end(const Door& door) const {
        for (const Door& other : map_.doors) {
            if (&other != &door && other.name == door.name) return &other;
        }
        return nullptr;
    }

    void check_door(const Door& door) {
        const auto ends = std::ranges::count(map_.doors, door.name, &Door::name);
        const Door* other = other_end(door);
        if (ends != 2) {
            add_error(door.line,
                      ends == 1 ? "the door " + door.name +
                                      " leads nowhere; give another door or a room the same name"
                                : "more than two doors are called " + door.name +
                                      ", but only two can be connected",
                      door.bounds);
            return;
        }
        const CharacterPosition behind = exit_position(door, *other);
        if (blocked_.is_blocked_for_character(behind.x, behind.y))
            add_error(other->line, "the cell behind the door " + door.name + " is blocked",
                      other->bounds);
    }

    /// Returns the new level of a character that comes here from `level`, or nothing if it doesn't
    /// fit here.
    std::optional<int> level_after_step(const CharacterPosition& at, int level) const {
        bool is_on_stairs = false, is_even = true;
        std::optional<int> ground_level;  // of the cells below the character, except for stairs
        for (const Quarter& quarter : kQuarters) {
            const int half_x = at.x + quarter.right, half_y = at.y + quarter.low;
            const int x = to_cell(half_x), y = to_cell(half_y);
            if (half_x < 0 || half_y < 0 || x >= map_.width() || y >= map_.height())
                return std::nullopt;
            const int cell_level = levels_[y][x];
            const bool is_under_bridge =
                map_.is_crossing(x, y) && level != kAnyLevel && level < cell_level;
            if (is_under_bridge) continue;
            const bool is_on_moving_floor =
                std::ranges::any_of(moving_floors_, [&](const MapEffect& floor) {
                    return floor.bounds.contains(x, y) || (floor.to_x == x && floor.to_y == y);
                });
            if (blocked_.is_blocked(half_x, half_y) && !is_on_moving_floor) return std::nullopt;
            if (stairs_[y][x]) {
                is_on_stairs = true;
                continue;
            }
            if (cell_level == kNoFloor) return std::nullopt;
            is_even = is_even && ground_level.value_or(cell_level) == cell_level;
            ground_level = cell_level;
        }
        if (is_on_stairs) return kAnyLevel;
        const bool is_all_under_bridge = !ground_level;
        if (is_all_under_bridge) return level;
        const bool is_same_level = level == kAnyLevel || level == *ground_level;
        return is_even && is_same_level ? ground_level : std::nullopt;
    }

    std::size_t index(const CharacterPosition& at) const {
        return std::size_t(at.y) * to_half_cells(map_.width()) + at.x;
    }
    bool was_visited(const CharacterPosition& at) const {
        const bool is_inside = at.x >= 0 && at.y >= 0 && at.x < to_half_cells(map_.width()) &&
                               at.y < to_half_cells(map_.height());
        return is_inside && visited_levels_[index(at)];
    }

    /// Adds a position to the queue if a character can stand there and hasn't been there on the
    /// same level.
    void visit(const CharacterPosition& at, int old_level) {
        const std::optional<int> level = level_after_step(at, old_level);
        if (!level || is_blocked(at)) return;
        const unsigned level_bit = 1u << (*level - kAnyLevel);
        unsigned& levels = visited_levels_[index(at)];
        if (levels & level_bit) return;
        levels |= level_bit;
        queue_.emplace_back(at, *level);
    }

    /// Jumps down from a ledge or off the edge of a higher level.
    void jump_down(const CharacterPosition& from, int level) {
        constexpr int kMaxJump = 2;  // cells
        const bool is_between_rows = from.y % 2 != 0;
        if (level == kAnyLevel || is_between_rows ||
            map_.is_crossing(to_cell(from.x), to_cell(from.y)))
            return;
        for (int distance = 1; distance <= kMaxJump; ++distance) {
            const CharacterPosition to{from.x, from.y + to_half_cells(distance)};
            const std::optional<int> new_level = level_after_step(to, kAnyLevel);
            if (!new_level) continue;
            if (*new_level != kAnyLevel && *new_level < level) visit(to, *new_level);
            return;
        }
    }

    /// Falls into a hole next to this place that leads further down.
    void fall_into_holes(const CharacterPosition& from) {
        for (const auto& [dx, dy] : kDirections) {
            const int x = to_cell(from.x) + dx, y = to_cell(from.y) + dy;
            if (x < 0 || y < 0 || x >= map_.width() || y >= map_.height() || !holes_[y][x])
                continue;
            for (const MapEffect& effect : map_.effects) {
                if (effect.kind == MapEffect::fall && effect.bounds.contains(x, y))
                    visit(on_cell(effect.to_x, effect.to_y), kAnyLevel);
            }
        }
    }

    /// Rides a moving floor or a rail from one end to the other, and follows the routes on which
    /// scripts move characters.
    void follow_rides(const CharacterPosition& from) {
        for (const MapEffect& route : map_.effects) {
            if (route.kind != MapEffect::floor && route.kind != MapEffect::rail) continue;
            const CharacterPosition start = on_cell(route.bounds),
                                    end = on_cell(route.to_x, route.to_y);
            if (from == start) visit(end, kAnyLevel);
            if (from == end) visit(start, kAnyLevel);
        }
        for (const ScriptedMove& route : map_.scripted_moves) {
            if (from == on_cell(route.from)) visit(on_cell(route.to), kAnyLevel);
        }
    }

    bool can_walk_away(const CharacterPosition& from) {
        // If the party can reach only this many positions, in half cells, it is stuck. An area of 2
        // × 2 whole cells has more.
        constexpr int kMaxStuckPositions = 8;
        visit_reachable({from}, kMaxStuckPositions);
        return !queue_.empty();
    }

    /// Starts a new search: visits the positions that can be reached from these, but at most
    /// `max_count`. Further positions stay in the queue.
    void visit_reachable(const std::vector<CharacterPosition>& starts,
                         int max_count = std::numeric_limits<int>::max()) {
        visited_levels_.assign(
            std::size_t(to_half_cells(map_.width())) * to_half_cells(map_.height()), 0);
        queue_.clear();
        for (const CharacterPosition& start : starts) visit(start, kAnyLevel);
        for (int count = 0; !queue_.empty() && count < max_count; ++count) {
            const auto [position, level] = queue_.front();
            queue_.pop_front();
            for (const auto& [dx, dy] : kDirections)
                visit({position.x + dx, position.y + dy}, level);
            for (const Door& door : map_.doors) {
                const Door* other = other_end(door);
                if (other && on_cell(door.bounds) == position)
                    visit(exit_position(door, *other), kAnyLevel);
            }
            jump_down(position, level);
            fall_into_holes(position);
            follow_rides(position);
        }
    }

    MapText& map_;
    const BlockedCells& blocked_;
    const CellFlags &stairs_, &holes_;
    std::vector<std::vector<int>> levels_;
    std::vector<MapEffect> moving_floors_;
    std::vector<Box> blocked_areas_;  ///< places that can't be passed, in half cells
    /// For each half cell, a bit for every level on which a character can stand there.
    std::vector<unsigned> visited_levels_;
    std::deque<std::pair<CharacterPosition, int>> queue_;
};

/// Blocks the place of a person or thing that is as large as a cell.
void block(BlockedCells& blocked, const CharacterPosition& at) {
    for (const Quarter& quarter : kQuarters)
        blocked.set(at.x + quarter.right, at.y + quarter.low, true);
}

BlockedCells with_people(BlockedCells blocked, const std::vector<Obstacle>& people) {
    for (const Obstacle& person : people) block(blocked, {person.x, person.y});
    return blocked;
}

/// Finds the people who block the path to a door, an exit, a box or an area that is large enough
/// that players will want to go there. The people are placed one after the other, because two
/// people may block a path together.
void find_blocking_people(MapText& map, BlockedCells blocked, const CellFlags& stairs,
                          const CellFlags& holes, std::size_t unreachable_count) {
    constexpr std::ptrdiff_t kMaxIgnoredCells = 6;  // a larger region counts as open ground
    const BlockedCells blocked_by_all = with_people(blocked, map.people);
    PathFinder all_people(map, blocked_by_all, stairs, holes);
    Cells open = map.reachable_cells;
    const bool are_same_places_reachable =
        all_people.find_unreachable().size() == unreachable_count;
    const auto lost_count = std::ssize(open) - std::ssize(all_people.visited_cells());
    // Everybody also takes up a cell.
    if (are_same_places_reachable && lost_count <= kMaxIgnoredCells + std::ssize(map.people))
        return;
    for (Obstacle& person : map.people) {
        block(blocked, {person.x, person.y});
        PathFinder finder(map, blocked, stairs, holes);
        const std::vector<MapError> unreachable = finder.find_unreachable();
        Cells reachable = finder.visited_cells(), lost_cells;
        std::ranges::set_difference(open, reachable, std::inserter(lost_cells, lost_cells.end()));
        if (unreachable.size() > unreachable_count) {
            const auto& [line, name, place] = unreachable[0];
            person.blocked_place = name + " (cell " + to_text({place.x, place.y}) + ")";
        } else if (std::ssize(lost_cells) > kMaxIgnoredCells) {
            person.blocked_place = "the open ground around " + to_text(*lost_cells.begin());
        }
        unreachable_count = unreachable.size();
        open = std::move(reachable);
    }
}

}  // namespace

void check_reachability(MapText& map, BlockedCells blocked, const CellFlags& stairs,
                        const CellFlags& holes) {
    for (const TreasureBox& box : map.boxes) {
        const CharacterPosition at = on_cell(box.x, box.y);
        if (blocked.is_blocked_for_character(at.x, at.y))
            map.errors.push_back(
                {box.line, "this box is inside a wall or a thing", {box.x, box.y, 1, 1}});
        block(blocked, at);
    }
    PathFinder finder(map, blocked, stairs, holes);
    finder.check_doors();
    finder.check_arrivals();
    const std::vector<MapError> unreachable = finder.find_unreachable();
    map.reachable_cells = finder.visited_cells();
    for (const auto& [line, name, place] : unreachable)
        map.errors.push_back({line, "the party can't reach " + name, place});
    std::ranges::copy(finder.find_avoidable_exits(), std::back_inserter(map.errors));
    if (!map.people.empty()) find_blocking_people(map, blocked, stairs, holes, unreachable.size());
    for (Gate& gate : map.gates) {
        const BlockedCells blocked_by_people = with_people(blocked, gate.people);
        gate.bypass = PathFinder(map, blocked_by_people, stairs, holes).find_bypass(gate);
    }
}

}  // namespace bake
