#include <algorithm>
#include <deque>
#include <iterator>
#include <limits>
#include <optional>
#include <set>

#include "bake/map_compiler.h"

namespace bake {
namespace {

using Corner = std::pair<int, int>;  ///< upper left corner of a character, in half cells

constexpr Corner kSteps[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}};  ///< right, up, left, down

Corner spot(const Box& place) { return {2 * place.x, 2 * place.y}; }

/// Returns where a character arrives after going through a door: one cell beyond its other end.
Corner arrival(const Door& door, const Door& other_end) {
    const auto [x, y] = spot(other_end.place);
    return {x + 2 * kSteps[door.facing].first, y + 2 * kSteps[door.facing].second};
}

/// The level of stairs, from which every other level can be reached.
constexpr int kAnyLevel = -1;
constexpr int kNoFloor = 255;

class Ways {
  public:
    Ways(MapText& map, const Blocked& blocked, const CellMarks& stairs, const CellMarks& holes)
        : map_(map), blocked_(blocked), stairs_(stairs), holes_(holes) {
        levels_.assign(map.height(), std::vector<int>(map.width()));
        for (int y = 0; y < map.height(); ++y) {
            for (int x = 0; x < map.width(); ++x) levels_[y][x] = map.level(x, y);
        }
        // Moving floors carry the party over holes.
        for (const Spot& spot : map.spots) {
            if (spot.kind == Spot::floor) floors_.push_back(spot);
        }
        stood_.resize(std::size_t(4) * map.width() * map.height());
    }

    void check_doors() {
        for (const Door& door : map_.doors) check_ends(door);
    }

    /// Checks that the party can walk away from every place where a fall, a script or a warp takes
    /// it.
    void check_arrivals() {
        std::vector<Marked> ends = map_.arrivals;
        for (const Led& way : map_.led) ends.push_back({0, way.to, way.line});
        for (const Spot& hole : map_.spots) {
            if (hole.kind == Spot::fall)
                ends.push_back({0, {hole.to_x, hole.to_y, 1, 1}, hole.line});
        }
        for (const auto& [number, place, line] : ends) {
            if (!leads_on(spot(place)))
                complain(line, "this leaves the party at a place where it is stuck", place);
        }
    }

    std::vector<Trouble> out_of_reach() {
        std::vector<Trouble> missed;
        for (const Marked& exit : map_.exits) {
            if (&exit == map_.exits.data() || exit.number == 1) go(spot(exit.place), kAnyLevel);
        }
        explore();
        for (const Door& door : map_.doors) {
            if (!seen(spot(door.place)))
                missed.push_back({door.line, "the door " + door.name, door.place});
        }
        for (const Marked& exit : map_.exits) {
            if (!seen(spot(exit.place))) missed.push_back({exit.line, "the exit", exit.place});
        }
        for (const BoxText& box : map_.boxes) {
            const Box cell{box.x, box.y, 1, 1};
            const auto [x, y] = spot(cell);
            const bool reached = std::ranges::any_of(kSteps, [&](const Corner& step) {
                return seen({x + 2 * step.first, y + 2 * step.second});
            });
            if (!reached) missed.push_back({box.line, "the box", cell});
        }
        return missed;
    }

    /// Returns the whole cells on which the party can stand.
    std::set<std::pair<int, int>> reached() const {
        std::set<std::pair<int, int>> cells;
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                if (seen({2 * x, 2 * y})) cells.emplace(x, y);
            }
        }
        return cells;
    }

    /// Returns the exits across a road that the party can walk around. It would then walk on behind
    /// the exit, without having left the map.
    std::vector<Trouble> walked_round() {
        std::vector<Trouble> round;
        for (const Marked& exit : map_.exits) {
            const auto& [x, y, width, height] = exit.place;
            if (width == height) continue;
            const bool lies = width > height;
            std::vector<Corner> before;
            for (int i = 0; i < std::max(width, height); ++i)
                before.push_back({2 * (lies ? x + i : x - 1), 2 * (lies ? y - 1 : y + i)});
            const Cells free = cells_from(before, {{2 * x, 2 * y, 2 * width, 2 * height}});
            const bool past = std::ranges::any_of(before, [&](const Corner& at) {
                return free.contains(lies ? std::pair{at.first / 2, y + height}
                                          : std::pair{x + width, at.second / 2});
            });
            if (past)
                round.push_back({exit.line,
                                 "the party can walk around this exit without leaving the map",
                                 exit.place});
        }
        return round;
    }

    /// Returns where the party, after entering the map, can get past a gate to everything behind
    /// it, or an empty string if it can't. If no exit leads to the gate, because scenes bring the
    /// party here, the search starts at the doors.
    std::string way_past(const Gate& gate) {
        if (gate.next.width) return way_to_next(gate);
        std::vector<Corner> exits, doors;
        for (const Marked& exit : map_.exits) exits.push_back(spot(exit.place));
        for (const Door& door : map_.doors) doors.push_back(spot(door.place));
        const auto past = way_past(gate, exits);
        return past ? *past : way_past(gate, doors).value_or("");
    }

  private:
    using Cells = std::set<std::pair<int, int>>;
    static constexpr const char* kNoGap = "another place";

    /// Whether a character at `at` triggers the scene of a place: the middle of the character has
    /// to be on it.
    static bool begins(const Box& place, const Corner& at) {
        return Box{place.x, place.y, place.width - 1, place.height - 1}.holds(at.first, at.second);
    }
    /// Whether a character at `at` triggers one of the scenes in `shut_`. This is also true between
    /// two adjacent places, because nobody can pass there without stepping onto one of them.
    bool is_shut(const Corner& at) const {
        const auto touches = [&](const Box& place) {
            return Box{place.x - 1, place.y - 1, place.width + 1, place.height + 1}.holds(
                at.first, at.second);
        };
        return std::ranges::any_of(shut_, [&](const Box& one) { return begins(one, at); }) ||
               std::ranges::count_if(shut_, touches) > 1;
    }
    static bool within(const Gate& gate, const std::pair<int, int>& cell) {
        return begins(gate.place, {2 * cell.first, 2 * cell.second});
    }

    Cells cells_from(const std::vector<Corner>& starts, const std::vector<Box>& shut) {
        shut_ = shut;
        std::ranges::fill(stood_, 0);
        for (const Corner& start : starts) go(start, kAnyLevel);
        explore();
        return reached();
    }

    /// Like the overload above, but starts from these places. Returns nothing if none of them leads
    /// to the gate.
    std::optional<std::string> way_past(const Gate& gate, const std::vector<Corner>& starts) {
        std::vector<Box> shut = gate.shut;
        shut.push_back(gate.place);
        std::optional<std::string> past;
        for (const Corner& start : starts) {
            const Cells open = cells_from({start}, gate.shut);
            if (std::ranges::none_of(open, [&](const auto& cell) { return within(gate, cell); }))
                continue;
            Cells rest = cells_from({start}, shut);
            const std::string gap = gap_beside(gate, rest);
            if (gap != kNoGap) rest = cells_from(with_sills(start, rest), shut);
            const auto behind = std::ranges::count_if(open, [&](const auto& cell) {
                return !rest.contains(cell) && !within(gate, cell);
            });
            constexpr int kDeeper = 6;  // cells; a smaller region is just a corner
            if (behind >= kDeeper) return "";
            past = gap;
        }
        return past;
    }

    /// Returns the start and all doors whose other end the party can reach. Such a door may open
    /// directly onto the gate. Because the door is included, the cells between this door and the
    /// gate aren't mistaken for an area behind the gate.
    std::vector<Corner> with_sills(const Corner& start, const Cells& reached) const {
        std::vector<Corner> starts{start};
        for (const Door& door : map_.doors) {
            const Door* other = other_end(door);
            if (other && reached.contains({other->place.x, other->place.y}))
                starts.push_back(spot(door.place));
        }
        return starts;
    }

    /// Returns where the party can reach the place that follows the gate without passing the gate,
    /// or an empty string if it can't.
    std::string way_to_next(const Gate& gate) {
        for (const Standing& one : gate.from) {
            std::vector<Corner> beside;
            for (const auto& [dx, dy] : kSteps) beside.push_back({one.x + 2 * dx, one.y + 2 * dy});
            for (const auto& [x, y] : cells_from(beside, {gate.place})) {
                if (begins(gate.next, {2 * x, 2 * y}))
                    return std::to_string(x) + " " + std::to_string(y) + ", coming from " +
                           one.name;
            }
        }
        return "";
    }

    /// Returns a free cell next to the gate: at one of its ends or, if both are blocked, on one of
    /// its long sides. Returns `kNoGap` if there is none.
    static std::string gap_beside(const Gate& gate, const Cells& free) {
        const Box at{gate.place.x / 2, gate.place.y / 2, (gate.place.width + 1) / 2,
                     (gate.place.height + 1) / 2};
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
        if (gap == beside.end()) return kNoGap;
        return std::to_string(gap->first) + " " + std::to_string(gap->second);
    }

    void complain(int line, const std::string& what, const Box& place) {
        map_.troubles.push_back({line, what, place});
    }

    const Door* other_end(const Door& door) const {
        for (const Door& other : map_.doors) {
            if (&other != &door && other.name == door.name) return &other;
        }
        return nullptr;
    }

    void check_ends(const Door& door) {
        const auto ends = std::ranges::count(map_.doors, door.name, &Door::name);
        const Door* other = other_end(door);
        if (ends != 2) {
            complain(door.line,
                     ends == 1 ? "the door " + door.name +
                                     " leads nowhere; give another door or a room the same name"
                               : "more than two doors are called " + door.name +
                                     ", but only two can be connected",
                     door.place);
            return;
        }
        const auto [x, y] = arrival(door, *other);
        if (blocked_.for_person(x, y))
            complain(other->line, "the cell behind the door " + door.name + " is blocked",
                     other->place);
    }

    /// Whether a character coming from `level` fits here. `level` is set to the character's new
    /// level.
    bool fits(const Corner& at, int& level) const {
        bool on_stairs = false;
        int lowest = 0, highest = kNoFloor;  // the range that all cells below the character allow
        for (int quarter = 0; quarter < 4; ++quarter) {
            const int half_x = at.first + quarter % 2, half_y = at.second + quarter / 2;
            const int x = half_x / 2, y = half_y / 2;
            if (half_x < 0 || half_y < 0 || x >= map_.width() || y >= map_.height()) return false;
            const bool under = map_.crossing(x, y) && level != kAnyLevel && level < levels_[y][x];
            const bool carried = std::ranges::any_of(floors_, [&](const Spot& floor) {
                return floor.place.holds(x, y) || (floor.to_x == x && floor.to_y == y);
            });
            if (blocked_.at(half_x, half_y) && !under && !carried) return false;
            if (under) continue;
            if (stairs_[y][x]) {
                on_stairs = true;
            } else {
                lowest = std::max(lowest, levels_[y][x]);
                highest = std::min(highest, levels_[y][x]);
            }
        }
        if (lowest == kNoFloor) return false;
        if (on_stairs) {
            level = kAnyLevel;
            return true;
        }
        if (lowest == 0) return true;  // under a bridge
        if (lowest != highest || (level != kAnyLevel && level != lowest)) return false;
        level = lowest;
        return true;
    }

    std::size_t index(const Corner& at) const {
        return std::size_t(at.second) * 2 * map_.width() + at.first;
    }
    bool seen(const Corner& at) const {
        const bool inside = at.first >= 0 && at.second >= 0 && at.first < 2 * map_.width() &&
                            at.second < 2 * map_.height();
        return inside && stood_[index(at)];
    }

    void go(const Corner& at, int level) {
        if (!fits(at, level)) return;
        if (is_shut(at)) return;
        const unsigned mark = 1u << (level + 1);
        unsigned& stood = stood_[index(at)];
        if (stood & mark) return;
        stood |= mark;
        next_.emplace_back(at, level);
    }

    /// Jumps down from a ledge or off the edge of a higher level.
    void jump(const Corner& from, int level) {
        constexpr int kLongest = 2;
        if (level == kAnyLevel || from.second % 2) return;
        if (map_.crossing(from.first / 2, from.second / 2)) return;
        for (int cells = 1; cells <= kLongest; ++cells) {
            const Corner to{from.first, from.second + 2 * cells};
            int there = kAnyLevel;
            if (fits(to, there)) {
                if (there != kAnyLevel && there < level) go(to, there);
                return;
            }
        }
    }

    /// Falls into a hole next to this place that leads further down.
    void fall(const Corner& from) {
        for (const auto& [dx, dy] : kSteps) {
            const int x = from.first / 2 + dx, y = from.second / 2 + dy;
            if (x < 0 || y < 0 || x >= map_.width() || y >= map_.height() || !holes_[y][x])
                continue;
            for (const Spot& spot : map_.spots) {
                if (spot.kind == Spot::fall && spot.place.holds(x, y))
                    go({2 * spot.to_x, 2 * spot.to_y}, kAnyLevel);
            }
        }
    }

    /// Rides a moving floor or a rail from one end to the other, and follows the routes on which
    /// scripts move characters.
    void ride(const Corner& from) {
        for (const Spot& way : map_.spots) {
            if (way.kind != Spot::floor && way.kind != Spot::rail) continue;
            const Corner start = spot(way.place), end{2 * way.to_x, 2 * way.to_y};
            if (from == start) go(end, kAnyLevel);
            if (from == end) go(start, kAnyLevel);
        }
        for (const Led& way : map_.led) {
            if (from == spot(way.from)) go(spot(way.to), kAnyLevel);
        }
    }

    bool leads_on(const Corner& from) {
        // If the party can reach only this many positions, in half cells, it is stuck. An area of 2
        // × 2 whole cells has more.
        constexpr int kCorner = 8;
        std::ranges::fill(stood_, 0);
        go(from, kAnyLevel);
        explore(kCorner);
        const bool more = !next_.empty();
        next_.clear();
        return more;
    }

    /// Visits all places that can be reached from the starting points, but at most `most` of them.
    void explore(int most = std::numeric_limits<int>::max()) {
        for (; !next_.empty() && most-- > 0; next_.pop_front()) {
            const auto [here, level] = next_.front();
            for (const auto& [dx, dy] : kSteps) go({here.first + dx, here.second + dy}, level);
            for (const Door& door : map_.doors) {
                const Door* other = other_end(door);
                if (other && spot(door.place) == here) go(arrival(door, *other), kAnyLevel);
            }
            jump(here, level);
            fall(here);
            ride(here);
        }
    }

    MapText& map_;
    const Blocked& blocked_;
    const CellMarks &stairs_, &holes_;
    std::vector<std::vector<int>> levels_;
    std::vector<Spot> floors_;
    std::vector<Box> shut_;  ///< places that can't be passed, in half cells
    /// For each half cell, a bit for every level on which a character can stand there.
    std::vector<unsigned> stood_;
    std::deque<std::pair<Corner, int>> next_;
};

void stand(Blocked& blocked, int x, int y) {
    for (int quarter = 0; quarter < 4; ++quarter)
        blocked.set(x + quarter % 2, y + quarter / 2, true);
}

/// Finds the people who block the path to a door, an exit, a box or an area that is large enough
/// that players will want to go there. The people are placed one after the other, because two
/// people may block a path together.
void find_who_shuts(MapText& map, Blocked blocked, const CellMarks& stairs, const CellMarks& holes,
                    std::size_t missed) {
    constexpr std::size_t kCorner = 6;  // cells; a larger region counts as open ground
    Blocked crowded = blocked;
    for (const Standing& one : map.people) stand(crowded, one.x, one.y);
    Ways among(map, crowded, stairs, holes);
    std::set<std::pair<int, int>> open = map.reached;
    if (among.out_of_reach().size() == missed &&
        among.reached().size() + map.people.size() + kCorner >= open.size())
        return;
    for (Standing& one : map.people) {
        stand(blocked, one.x, one.y);
        Ways ways(map, blocked, stairs, holes);
        const std::vector<Trouble> now = ways.out_of_reach();
        std::set<std::pair<int, int>> left = ways.reached(), lost;
        std::ranges::set_difference(open, left, std::inserter(lost, lost.end()));
        if (now.size() > missed)
            one.shuts = now[0].what + " (cell " + std::to_string(now[0].place.x) + " " +
                        std::to_string(now[0].place.y) + ")";
        else if (lost.size() > kCorner)
            one.shuts = "the open ground around " + std::to_string(lost.begin()->first) + " " +
                        std::to_string(lost.begin()->second);
        missed = now.size();
        open = std::move(left);
    }
}

}  // namespace

void check_ways(MapText& map, Blocked blocked, const CellMarks& stairs, const CellMarks& holes) {
    for (const BoxText& box : map.boxes) {
        const Box cell{box.x, box.y, 1, 1};
        if (blocked.for_person(2 * box.x, 2 * box.y))
            map.troubles.push_back({box.line, "this box is inside a wall or a thing", cell});
        stand(blocked, 2 * box.x, 2 * box.y);
    }
    Ways ways(map, blocked, stairs, holes);
    ways.check_doors();
    Ways(map, blocked, stairs, holes).check_arrivals();
    const std::vector<Trouble> missed = ways.out_of_reach();
    map.reached = ways.reached();
    for (const auto& [line, what, place] : missed)
        map.troubles.push_back({line, "the party can't reach " + what, place});
    std::ranges::copy(ways.walked_round(), std::back_inserter(map.troubles));
    if (!map.people.empty()) find_who_shuts(map, blocked, stairs, holes, missed.size());
    for (Gate& gate : map.gates) {
        Blocked crowded = blocked;
        for (const Standing& one : gate.people) stand(crowded, one.x, one.y);
        gate.past = Ways(map, crowded, stairs, holes).way_past(gate);
    }
}

}  // namespace bake
