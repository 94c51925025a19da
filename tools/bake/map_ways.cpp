#include <deque>
#include <set>
#include <stdexcept>

#include "bake/map_compiler.h"

namespace bake {
namespace {

using Spot = std::pair<int, int>;  ///< upper left corner of somebody, in half cells

constexpr Spot kSteps[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}};  ///< right, up, left, down

Spot spot(const Box& place) { return {2 * place.x, 2 * place.y}; }

/// The other end of a door.
const Door& partner(const MapText& map, const Door& door) {
    const Door* found = nullptr;
    for (const Door& other : map.doors) {
        if (&other == &door || other.name != door.name) continue;
        if (found) fail_at(other.place.x, other.place.y, "a third door " + door.name);
        found = &other;
    }
    if (!found) fail_at(door.place.x, door.place.y, "the door " + door.name + " leads nowhere");
    return *found;
}

/// Where one stands who went through a door: beside its other end, a cell further on.
Spot arrival(const MapText& map, const Door& door) {
    const auto [x, y] = spot(partner(map, door).place);
    return {x + 2 * kSteps[door.facing].first, y + 2 * kSteps[door.facing].second};
}

/// Every place that can be reached from the ways into the map.
std::set<Spot> reached(const MapText& map, const Blocked& blocked) {
    std::set<Spot> seen;
    std::deque<Spot> next;
    const auto go = [&](Spot at) {
        if (!blocked.for_person(at.first, at.second) && seen.insert(at).second) next.push_back(at);
    };
    if (!map.exits.empty()) go(spot(map.exits[0]));
    for (; !next.empty(); next.pop_front()) {
        const Spot here = next.front();
        for (const auto& [dx, dy] : kSteps) go({here.first + dx, here.second + dy});
        for (const Door& door : map.doors) {
            if (spot(door.place) == here) go(arrival(map, door));
        }
    }
    return seen;
}

}  // namespace

void check_ways(const MapText& map, const Blocked& blocked) {
    for (const Door& door : map.doors) {
        const auto [x, y] = arrival(map, door);
        if (blocked.for_person(x, y))
            fail_at(x / 2, y / 2, "behind the door " + door.name + " is no room");
    }
    const std::set<Spot> seen = reached(map, blocked);
    for (const Door& door : map.doors) {
        if (!seen.contains(spot(door.place))) {
            fail_at(door.place.x, door.place.y, "nobody can reach the door " + door.name);
        }
    }
    for (const Box& exit : map.exits) {
        if (!seen.contains(spot(exit))) fail_at(exit.x, exit.y, "nobody can reach this exit");
    }
}

}  // namespace bake
