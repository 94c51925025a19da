#include <algorithm>
#include <deque>
#include <iterator>
#include <limits>
#include <optional>
#include <set>

#include "bake/map_compiler.h"

namespace bake {
namespace {

using CharacterPosition = std::pair<int, int>;  ///< upper left corner of a character, in half cells

constexpr CharacterPosition kDirections[] = {
    {1, 0}, {0, -1}, {-1, 0}, {0, 1}};  ///< right, up, left, down

CharacterPosition to_corner(const Box& place) { return {2 * place.x, 2 * place.y}; }

/// Returns where a character arrives after going through a door: one cell beyond its other end.
CharacterPosition exit_position(const Door& door, const Door& other_end) {
    const auto [x, y] = to_corner(other_end.bounds);
    return {x + 2 * kDirections[door.facing].first, y + 2 * kDirections[door.facing].second};
}

/// The level of stairs, from which every other level can be reached.
constexpr int kAnyLevel = -1;
constexpr int kNoFloor = 255;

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
        visited_levels_.resize(std::size_t(4) * map.width() * map.height());
    }

    void check_doors() {
        for (const Door& door : map_.doors) check_door(door);
    }

    /// Checks that the party can walk away from every place where a fall, a script or a warp takes
    /// it.
    void check_arrivals() {
        std::vector<NumberedArea> destinations = map_.arrivals;
        for (const ScriptedMove& move : map_.scripted_moves)
            destinations.push_back({0, move.to, move.line});
        for (const MapEffect& effect : map_.effects) {
            if (effect.kind == MapEffect::fall)
                destinations.push_back({0, {effect.to_x, effect.to_y, 1, 1}, effect.line});
        }
        for (const auto& [number, place, line] : destinations) {
            if (!can_walk_away(to_corner(place)))
                add_error(line, "this leaves the party at a place where it is stuck", place);
        }
    }

    /// Visits every place that the party can reach from the exits. Returns the doors, exits and
    /// boxes that it can't reach.
    std::vector<MapError> find_unreachable() {
        for (const NumberedArea& exit : map_.exits) {
            const bool is_first = &exit == map_.exits.data();
            if (is_first || exit.number == kEntrance) visit(to_corner(exit.bounds), kAnyLevel);
        }
        visit_reachable();
        std::vector<MapError> unreachable;
        for (const Door& door : map_.doors) {
            if (!was_visited(to_corner(door.bounds)))
                unreachable.push_back({door.line, "the door " + door.name, door.bounds});
        }
        for (const NumberedArea& exit : map_.exits) {
            if (!was_visited(to_corner(exit.bounds)))
                unreachable.push_back({exit.line, "the exit", exit.bounds});
        }
        for (const TreasureBox& box : map_.boxes) {
            const Box cell{box.x, box.y, 1, 1};
            const auto [x, y] = to_corner(cell);
            const bool reached =
                std::ranges::any_of(kDirections, [&](const CharacterPosition& step) {
                    return was_visited({x + 2 * step.first, y + 2 * step.second});
                });
            if (!reached) unreachable.push_back({box.line, "the box", cell});
        }
        return unreachable;
    }

    /// Returns the whole cells on which the party can stand.
    std::set<std::pair<int, int>> reached_cells() const {
        std::set<std::pair<int, int>> cells;
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                if (was_visited({2 * x, 2 * y})) cells.emplace(x, y);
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
            const bool is_horizontal = width > height;
            std::vector<CharacterPosition> before;
            for (int i = 0; i < std::max(width, height); ++i)
                before.push_back(
                    {2 * (is_horizontal ? x + i : x - 1), 2 * (is_horizontal ? y - 1 : y + i)});
            const Cells reachable =
                reachable_cells(before, {{2 * x, 2 * y, 2 * width, 2 * height}});
            const bool can_pass = std::ranges::any_of(before, [&](const CharacterPosition& at) {
                return reachable.contains(is_horizontal ? std::pair{at.first / 2, y + height}
                                                        : std::pair{x + width, at.second / 2});
            });
            if (can_pass)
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
        if (gate.next_bounds.width) return find_route_to_next(gate);
        std::vector<CharacterPosition> exits, doors;
        for (const NumberedArea& exit : map_.exits) exits.push_back(to_corner(exit.bounds));
        for (const Door& door : map_.doors) doors.push_back(to_corner(door.bounds));
        const auto bypass = find_bypass(gate, exits);
        return bypass ? *bypass : find_bypass(gate, doors).value_or("");
    }

  private:
    using Cells = std::set<std::pair<int, int>>;
    static constexpr const char* kUnknownGap = "another place";

    /// Whether a character at `at` triggers the scene of a place: the middle of the character has
    /// to be on it.
    static bool triggers(const Box& bounds, const CharacterPosition& at) {
        return Box{bounds.x, bounds.y, bounds.width - 1, bounds.height - 1}.contains(at.first,
                                                                                     at.second);
    }
    /// Whether a character at `at` triggers one of the scenes in `blocked_areas_`. This is also
    /// true between two adjacent places, because nobody can pass there without stepping onto one of
    /// them.
    bool is_blocked(const CharacterPosition& at) const {
        const auto touches = [&](const Box& bounds) {
            return Box{bounds.x - 1, bounds.y - 1, bounds.width + 1, bounds.height + 1}.contains(
                at.first, at.second);
        };
        return std::ranges::any_of(blocked_areas_,
                                   [&](const Box& area) { return triggers(area, at); }) ||
               std::ranges::count_if(blocked_areas_, touches) > 1;
    }
    static bool is_on_gate(const Gate& gate, const std::pair<int, int>& cell) {
        return triggers(gate.bounds, {2 * cell.first, 2 * cell.second});
    }

    Cells reachable_cells(const std::vector<CharacterPosition>& starts,
                          const std::vector<Box>& blocked_areas) {
        blocked_areas_ = blocked_areas;
        std::ranges::fill(visited_levels_, 0);
        for (const CharacterPosition& start : starts) visit(start, kAnyLevel);
        visit_reachable();
        return reached_cells();
    }

    /// Like the overload above, but starts from these places. Returns nothing if none of them leads
    /// to the gate, and an empty string if the party can't get past it.
    std::optional<std::string> find_bypass(const Gate& gate,
                                           const std::vector<CharacterPosition>& starts) {
        std::vector<Box> blocked_areas = gate.blocked_areas;
        blocked_areas.push_back(gate.bounds);
        std::optional<std::string> bypass;
        for (const CharacterPosition& start : starts) {
            const Cells open = reachable_cells({start}, gate.blocked_areas);
            if (std::ranges::none_of(open,
                                     [&](const auto& cell) { return is_on_gate(gate, cell); }))
                continue;
            Cells reachable = reachable_cells({start}, blocked_areas);
            const std::string gap = find_gap_beside(gate, reachable);
            if (gap != kUnknownGap)
                reachable = reachable_cells(with_open_doors(start, reachable), blocked_areas);
            const auto cells_behind = std::ranges::count_if(open, [&](const auto& cell) {
                return !reachable.contains(cell) && !is_on_gate(gate, cell);
            });
            constexpr int kMinRegionSize = 6;  // cells; a smaller region is just a corner
            if (cells_behind >= kMinRegionSize) return "";
            bypass = gap;
        }
        return bypass;
    }

    /// Returns the start and all doors whose other end the party can reach. Such a door may open
    /// directly onto the gate. Because the door is included, the cells between this door and the
    /// gate aren't mistaken for an area behind the gate.
    std::vector<CharacterPosition> with_open_doors(const CharacterPosition& start,
                                                   const Cells& reached) const {
        std::vector<CharacterPosition> starts{start};
        for (const Door& door : map_.doors) {
            const Door* other = other_end(door);
            if (other && reached.contains({other->bounds.x, other->bounds.y}))
                starts.push_back(to_corner(door.bounds));
        }
        return starts;
    }

    /// Returns where the party can reach the place that follows the gate without passing the gate,
    /// or an empty string if it can't.
    std::string find_route_to_next(const Gate& gate) {
        for (const Obstacle& sender : gate.senders) {
            std::vector<CharacterPosition> beside;
            for (const auto& [dx, dy] : kDirections)
                beside.push_back({sender.x + 2 * dx, sender.y + 2 * dy});
            for (const auto& [x, y] : reachable_cells(beside, {gate.bounds})) {
                if (triggers(gate.next_bounds, {2 * x, 2 * y}))
                    return std::to_string(x) + " " + std::to_string(y) + ", coming from " +
                           sender.name;
            }
        }
        return "";
    }

    /// Returns a free cell next to the gate: at one of its ends or, if both are blocked, on one of
    /// its long sides. Returns `kUnknownGap` if there is none.
    static std::string find_gap_beside(const Gate& gate, const Cells& free) {
        const Box at{gate.bounds.x / 2, gate.bounds.y / 2, (gate.bounds.width + 1) / 2,
                     (gate.bounds.height + 1) / 2};
        std::vector<std::pair<int, int>> beside;
        const auto sides = [&] {
            for (int y = at.y; y < at.y + at.height; ++y)
                beside.insert(beside.end(), {{at.x - 1, y}, {at.x + at.width, y}});
        };
        if (at.width >= at.height) sides();
        for (int x = at.x; x < at.x + at.width; ++x)
            beside.insert(beside.end(), {{x, at.y - 1}, {x, at.y + at.height}});
        if (at.width < at.height) sides();
        const auto gap =
            std::ranges::find_if(beside, [&](const auto& cell) { return free.contains(cell); });
        if (gap == beside.end()) return kUnknownGap;
        return std::to_string(gap->first) + " " + std::to_string(gap->second);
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
        const auto [x, y] = exit_position(door, *other);
        if (blocked_.is_blocked_for_character(x, y))
            add_error(other->line, "the cell behind the door " + door.name + " is blocked",
                      other->bounds);
    }

    /// Returns the new level of a character that comes here from `level`, or nothing if it doesn't
    /// fit here.
    std::optional<int> level_after_step(const CharacterPosition& at, int level) const {
        bool on_stairs = false;
        int lowest = 0, highest = kNoFloor;  // the range that all cells below the character allow
        for (int quarter = 0; quarter < 4; ++quarter) {
            const int half_x = at.first + quarter % 2, half_y = at.second + quarter / 2;
            const int x = half_x / 2, y = half_y / 2;
            if (half_x < 0 || half_y < 0 || x >= map_.width() || y >= map_.height())
                return std::nullopt;
            const bool is_under_bridge =
                map_.is_crossing(x, y) && level != kAnyLevel && level < levels_[y][x];
            const bool is_on_moving_floor =
                std::ranges::any_of(moving_floors_, [&](const MapEffect& floor) {
                    return floor.bounds.contains(x, y) || (floor.to_x == x && floor.to_y == y);
                });
            if (blocked_.is_blocked(half_x, half_y) && !is_under_bridge && !is_on_moving_floor)
                return std::nullopt;
            if (is_under_bridge) continue;
            if (stairs_[y][x]) {
                on_stairs = true;
            } else {
                lowest = std::max(lowest, levels_[y][x]);
                highest = std::min(highest, levels_[y][x]);
            }
        }
        if (lowest == kNoFloor) return std::nullopt;
        if (on_stairs) return kAnyLevel;
        if (lowest == 0) return level;  // under a bridge
        const bool is_even = lowest == highest;
        if (!is_even || (level != kAnyLevel && level != lowest)) return std::nullopt;
        return lowest;
    }

    std::size_t index(const CharacterPosition& at) const {
        return std::size_t(at.second) * 2 * map_.width() + at.first;
    }
    bool was_visited(const CharacterPosition& at) const {
        const bool inside = at.first >= 0 && at.second >= 0 && at.first < 2 * map_.width() &&
                            at.second < 2 * map_.height();
        return inside && visited_levels_[index(at)];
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
        constexpr int kMaxJump = 2;
        if (level == kAnyLevel || from.second % 2) return;
        if (map_.is_crossing(from.first / 2, from.second / 2)) return;
        for (int cells = 1; cells <= kMaxJump; ++cells) {
            const CharacterPosition to{from.first, from.second + 2 * cells};
            const std::optional<int> new_level = level_after_step(to, kAnyLevel);
            if (!new_level) continue;
            if (*new_level != kAnyLevel && *new_level < level) visit(to, *new_level);
            return;
        }
    }

    /// Falls into a hole next to this place that leads further down.
    void fall_into_holes(const CharacterPosition& from) {
        for (const auto& [dx, dy] : kDirections) {
            const int x = from.first / 2 + dx, y = from.second / 2 + dy;
            if (x < 0 || y < 0 || x >= map_.width() || y >= map_.height() || !holes_[y][x])
                continue;
            for (const MapEffect& effect : map_.effects) {
                if (effect.kind == MapEffect::fall && effect.bounds.contains(x, y))
                    visit({2 * effect.to_x, 2 * effect.to_y}, kAnyLevel);
            }
        }
    }

    /// Rides a moving floor or a rail from one end to the other, and follows the routes on which
    /// scripts move characters.
    void follow_rides(const CharacterPosition& from) {
        for (const MapEffect& route : map_.effects) {
            if (route.kind != MapEffect::floor && route.kind != MapEffect::rail) continue;
            const CharacterPosition start = to_corner(route.bounds),
                                    end{2 * route.to_x, 2 * route.to_y};
            if (from == start) visit(end, kAnyLevel);
            if (from == end) visit(start, kAnyLevel);
        }
        for (const ScriptedMove& route : map_.scripted_moves) {
            if (from == to_corner(route.from)) visit(to_corner(route.to), kAnyLevel);
        }
    }

    bool can_walk_away(const CharacterPosition& from) {
        // If the party can reach only this many positions, in half cells, it is stuck. An area of 2
        // × 2 whole cells has more.
        constexpr int kMaxStuckPositions = 8;
        std::ranges::fill(visited_levels_, 0);
        visit(from, kAnyLevel);
        visit_reachable(kMaxStuckPositions);
        const bool has_more = !queue_.empty();
        queue_.clear();
        return has_more;
    }

    /// Visits all places that can be reached from the starting points, but at most `max_count` of
    /// them.
    void visit_reachable(int max_count = std::numeric_limits<int>::max()) {
        for (int count = 0; !queue_.empty() && count < max_count; ++count) {
            const auto [position, level] = queue_.front();
            queue_.pop_front();
            for (const auto& [dx, dy] : kDirections)
                visit({position.first + dx, position.second + dy}, level);
            for (const Door& door : map_.doors) {
                const Door* other = other_end(door);
                if (other && to_corner(door.bounds) == position)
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

void block_cell(BlockedCells& blocked, int x, int y) {
    for (int quarter = 0; quarter < 4; ++quarter)
        blocked.set(x + quarter % 2, y + quarter / 2, true);
}

/// Finds the people who block the path to a door, an exit, a box or an area that is large enough
/// that players will want to go there. The people are placed one after the other, because two
/// people may block a path together.
void find_blocking_people(MapText& map, BlockedCells blocked, const CellFlags& stairs,
                          const CellFlags& holes, std::size_t unreachable_count) {
    constexpr std::size_t kMaxIgnoredCells = 6;  // cells; a larger region counts as open ground
    BlockedCells blocked_by_people = blocked;
    for (const Obstacle& person : map.people) block_cell(blocked_by_people, person.x, person.y);
    PathFinder all_people(map, blocked_by_people, stairs, holes);
    std::set<std::pair<int, int>> open = map.reachable_cells;
    if (all_people.find_unreachable().size() == unreachable_count &&
        all_people.reached_cells().size() + map.people.size() + kMaxIgnoredCells >= open.size())
        return;
    for (Obstacle& person : map.people) {
        block_cell(blocked, person.x, person.y);
        PathFinder finder(map, blocked, stairs, holes);
        const std::vector<MapError> unreachable = finder.find_unreachable();
        std::set<std::pair<int, int>> reachable = finder.reached_cells(), lost_cells;
        std::ranges::set_difference(open, reachable, std::inserter(lost_cells, lost_cells.end()));
        if (unreachable.size() > unreachable_count)
            person.blocked_place = unreachable[0].message + " (cell " +
                                   std::to_string(unreachable[0].bounds.x) + " " +
                                   std::to_string(unreachable[0].bounds.y) + ")";
        else if (lost_cells.size() > kMaxIgnoredCells)
            person.blocked_place = "the open ground around " +
                                   std::to_string(lost_cells.begin()->first) + " " +
                                   std::to_string(lost_cells.begin()->second);
        unreachable_count = unreachable.size();
        open = std::move(reachable);
    }
}

}  // namespace

void check_reachability(MapText& map, BlockedCells blocked, const CellFlags& stairs,
                        const CellFlags& holes) {
    for (const TreasureBox& box : map.boxes) {
        const Box cell{box.x, box.y, 1, 1};
        if (blocked.is_blocked_for_character(2 * box.x, 2 * box.y))
            map.errors.push_back({box.line, "this box is inside a wall or a thing", cell});
        block_cell(blocked, 2 * box.x, 2 * box.y);
    }
    PathFinder finder(map, blocked, stairs, holes);
    finder.check_doors();
    // With a path finder of its own, because this check visits places.
    PathFinder(map, blocked, stairs, holes).check_arrivals();
    const std::vector<MapError> unreachable = finder.find_unreachable();
    map.reachable_cells = finder.reached_cells();
    for (const auto& [line, what, place] : unreachable)
        map.errors.push_back({line, "the party can't reach " + what, place});
    std::ranges::copy(finder.find_avoidable_exits(), std::back_inserter(map.errors));
    if (!map.people.empty()) find_blocking_people(map, blocked, stairs, holes, unreachable.size());
    for (Gate& gate : map.gates) {
        BlockedCells blocked_by_people = blocked;
        for (const Obstacle& person : gate.people)
            block_cell(blocked_by_people, person.x, person.y);
        gate.bypass = PathFinder(map, blocked_by_people, stairs, holes).find_bypass(gate);
    }
}

}  // namespace bake
