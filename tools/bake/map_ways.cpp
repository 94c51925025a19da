#include <algorithm>
#include <deque>
#include <set>

#include "bake/map_compiler.h"

namespace bake {
namespace {

using Corner = std::pair<int, int>;  ///< upper left corner of somebody, in half cells

constexpr Corner kSteps[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}};  ///< right, up, left, down

Corner spot(const Box& place) { return {2 * place.x, 2 * place.y}; }

/// Where one stands who went through a door: beside its other end, a cell further on.
Corner arrival(const Door& door, const Door& other_end) {
    const auto [x, y] = spot(other_end.place);
    return {x + 2 * kSteps[door.facing].first, y + 2 * kSteps[door.facing].second};
}

class Ways {
  public:
    Ways(MapText& map, const Blocked& blocked) : map_(map), blocked_(blocked) {}

    void check() {
        for (const Door& door : map_.doors) check_ends(door);
        explore();
        for (const Door& door : map_.doors) {
            if (!seen_.contains(spot(door.place)))
                complain(door.line, "nobody can reach the door " + door.name, door.place);
        }
        for (const Marked& exit : map_.exits) {
            if (!seen_.contains(spot(exit.place)))
                complain(exit.line, "nobody can reach this exit", exit.place);
        }
        for (const BoxText& box : map_.boxes) {
            const Box cell{box.x, box.y, 1, 1};
            const auto [x, y] = spot(cell);
            const bool reached = std::ranges::any_of(kSteps, [&](const Corner& step) {
                return seen_.contains({x + 2 * step.first, y + 2 * step.second});
            });
            if (!reached) complain(box.line, "nobody can reach this box", cell);
        }
    }

  private:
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
                     ends == 1
                         ? "the door " + door.name +
                               " leads nowhere: give its other end, or a room, this name"
                         : "three doors are called " + door.name + ", but doors have two ends",
                     door.place);
            return;
        }
        const auto [x, y] = arrival(door, *other);
        if (blocked_.for_person(x, y))
            complain(other->line, "behind the door " + door.name + " is no room", other->place);
    }

    /// Every place that can be reached from the ways into the map.
    void explore() {
        std::deque<Corner> next;
        const auto go = [&](Corner at) {
            if (!blocked_.for_person(at.first, at.second) && seen_.insert(at).second)
                next.push_back(at);
        };
        for (const Marked& exit : map_.exits) {
            if (&exit == map_.exits.data() || exit.number == 1) go(spot(exit.place));
        }
        for (; !next.empty(); next.pop_front()) {
            const Corner here = next.front();
            for (const auto& [dx, dy] : kSteps) go({here.first + dx, here.second + dy});
            for (const Door& door : map_.doors) {
                const Door* other = other_end(door);
                if (other && spot(door.place) == here) go(arrival(door, *other));
            }
        }
    }

    MapText& map_;
    const Blocked& blocked_;
    std::set<Corner> seen_;
};

}  // namespace

void check_ways(MapText& map, Blocked blocked) {
    for (const BoxText& box : map.boxes) {
        const Box cell{box.x, box.y, 1, 1};
        if (blocked.for_person(2 * box.x, 2 * box.y))
            map.troubles.push_back({box.line, "this box stands in a wall", cell});
        for (int q = 0; q < 4; ++q) blocked.set(2 * box.x + q % 2, 2 * box.y + q / 2, true);
    }
    Ways(map, blocked).check();
}

}  // namespace bake
