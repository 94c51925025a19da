#include "workshop/play_way.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <limits>
#include <string>

#include "data/engine/world.h"
#include "field/actors/events.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "field/map/ground.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "workshop/play_menu.h"

namespace seirinki {
namespace {

constexpr int kHere = -1, kWorld = 0, kOtherDoor = -2;

bool is_open(const GameLib& app, int door) { return app.worp_flg[door] != 0; }

/// Returns the map behind a door, or `kHere` if the door leads to another part of this map.
int map_behind(const GameLib& app, int door) {
    constexpr int kOtherMapValues = 4;
    if (app.worp_para_cnt[door] != kOtherMapValues) return kHere;
    return app.worp_para[door][3] >> 2 & 63;
}

/// Returns the party's position after going through a door that leads to another part of this map.
Dot behind(const GameLib& app, int door) {
    constexpr int kOfMap = 8;
    const auto& to = app.worp_para[door];
    if (app.worp_flg[door] != kOfMap) return {to[0], to[1]};
    const int facing = to[2] & 3;
    const int size =
        facing % 2 ? app.worp_target_atr_size_y[door] : app.worp_target_atr_size_x[door];
    const int way = size > kCell ? (size + kCell) / 2 : kCell;
    const Step towards = step_towards(facing);
    return {to[0] + towards.x * way, to[1] + towards.y * way};
}

Dot middle_of(const GameLib& app, int door) {
    return {app.worp_x[door] + (app.worp_atr_size_x[door] - kCell) / 2,
            app.worp_y[door] + (app.worp_atr_size_y[door] - kCell) / 2};
}

/// Moves the party to another position during the lifetime of this object, to find out what it
/// could reach from there.
class Standpoint {
  public:
    Standpoint(GameLib& app, std::optional<Dot> at)
        : app_(app),
          was_{app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]},
          level_(get(app, place::crossing_level)),
          moved_(at) {
        if (at) stand(*at, 0);
    }
    ~Standpoint() {
        if (moved_) stand(was_, level_);
    }
    Standpoint(const Standpoint&) = delete;
    Standpoint& operator=(const Standpoint&) = delete;

    const std::vector<Dot>& ground() {
        if (!ground_) ground_ = ground_in_reach(app_);
        return *ground_;
    }
    /// Whether the party can get close to an area. This check is fast and avoids most pathfinding.
    bool gets_near(const Body& there, int cells = 1) {
        const int far = cells * kCell;
        const Body around{there.x - far, there.y - far, there.w + 2 * far, there.h + 2 * far};
        return std::ranges::any_of(ground(), [&](Dot at) {
            return around.overlaps({at.x, at.y, kCell, kCell});
        });
    }
    bool gets_to_door(int door) {
        return gets_near({app_.worp_x[door], app_.worp_y[door], app_.worp_atr_size_x[door],
                          app_.worp_atr_size_y[door]}) &&
               reaches({}, kTappedWarp + door);
    }

    bool reaches(Dot goal, int target) const {
        app_.sys->route_key_wait = 0;
        const Dot middle{goal.x + kCell / 2, goal.y + kCell / 2};
        if (!next_map_posi_get(app_, middle, target, BeforeHarm::walks_on)) return false;
        const auto& corners = app_.sys->route.corners;
        const Dot end{corners.front().x * kCell / 2, corners.front().y * kCell / 2};
        return target != kTappedGround || between(end, goal) <= kCell;
    }

  private:
    void stand(Dot at, int level) {
        app_.gchr_x[app_.plyIdx] = at.x;
        app_.gchr_y[app_.plyIdx] = at.y;
        set(app_, place::crossing_level, level);
    }

    GameLib& app_;
    Dot was_;
    int level_;
    bool moved_;
    std::optional<std::vector<Dot>> ground_;
};

/// Searches the parts of this map that are connected by doors, breadth-first. Calls `look` at the
/// party's position and then behind each door, with the list of doors on the way there, until it
/// returns true. Returns all positions that were in reach.
std::vector<Dot> look_through_doors(
    GameLib& app,
    const std::function<bool(Standpoint& here, const std::vector<int>& doors)>& look) {
    forget_land(app);
    struct Stand {
        std::optional<Dot> at;
        std::vector<int> doors;
    };
    std::vector<Dot> ground;
    std::vector<Stand> stands{{}};
    std::vector<bool> seen(app.worp_flg.size());
    for (std::size_t i = 0; i < stands.size(); ++i) {
        const std::vector<int> doors = stands[i].doors;
        Standpoint here(app, stands[i].at);
        if (look(here, doors)) break;
        std::ranges::copy(here.ground(), std::back_inserter(ground));
        for (int door = 0; door < app.worp_chr_cnt; ++door) {
            if (seen[door] || !is_open(app, door)) continue;
            if (map_behind(app, door) != kHere || !here.gets_to_door(door)) continue;
            seen[door] = true;
            // Skip doors that lead to positions already found.
            const Dot there = behind(app, door);
            const bool known =
                std::ranges::any_of(ground, [&](Dot at) { return between(at, there) < kCell / 2; });
            if (known) continue;
            stands.push_back({there, doors});
            stands.back().doors.push_back(door);
        }
    }
    return ground;
}

/// Returns the screen position of a position on the map.
Point on_screen(const GameLib& app, Dot dot) {
    const gameSystem& sys = *app.sys;
    const auto zoomed = [&](int at, int margin, int size) {
        const float middle = static_cast<float>(margin) + static_cast<float>(size) / 2;
        return static_cast<int>((static_cast<float>(at) - middle) * sys.layer_zoom[1] + middle);
    };
    return {zoomed(dot.x - app.scr_x, sys.screen_ofx, kPictureWidth),
            zoomed(dot.y - app.scr_y, sys.screen_ofy, kPictureHeight)};
}

bool is_seen(const GameLib& app, Dot dot) {
    constexpr int kEdge = 10;
    const Point at = on_screen(app, dot);
    return at.x >= kEdge && at.x < app.sys->screen_width - kEdge && at.y >= kEdge &&
           at.y < kPictureHeight - kEdge;
}

/// Whether a position on the map is on the screen and not covered by a button.
bool can_be_tapped(const GameLib& app, Dot dot) {
    const Point at = on_screen(app, dot);
    const Box confirms = app.sys->sys_button_key[KEY_DIR_SELECT].registered;
    return is_seen(app, dot) && !on_a_button(app, at) && !(confirms.there() && confirms.holds(at));
}

/// Follows the last path found in steps of half a cell, as long as `goes_on` returns true.
/// `goes_on` receives the party's position at each step and the middle of the cell at this
/// position.
void go_along(GameLib& app, const std::function<bool(Dot at, Dot middle)>& goes_on) {
    const std::vector<RouteCell> corners = app.sys->route.corners;
    ply_next_pos_init(app);
    Dot at = place_of(app, app.plyIdx);
    for (auto corner = corners.rbegin(); corner != corners.rend(); ++corner) {
        const Dot to{corner->x * kCell / 2, corner->y * kCell / 2};
        while (at != to) {
            constexpr int kStep = kCell / 2;
            at.x += std::clamp(to.x - at.x, -kStep, kStep);
            at.y += std::clamp(to.y - at.y, -kStep, kStep);
            if (!goes_on(at, {at.x + kCell / 2, at.y + kCell / 2})) return;
        }
    }
}

/// Returns where to tap to cross damaging ground, for when there is no path around it. A tap behind
/// the damaging ground would only take the party to its near edge. So returns the last point of the
/// path that is still on damaging ground.
std::optional<Dot> dot_in_harm(GameLib& app, Dot goal, int target) {
    if (!next_map_posi_get(app, goal, target, BeforeHarm::walks_on)) return std::nullopt;
    std::optional<Dot> last;
    go_along(app, [&](Dot at, Dot middle) {
        const bool hurts = shunned_at(app, middle);
        const bool meant = what_is_at(app, middle) == kTappedGround;
        if (hurts && meant && can_be_tapped(app, middle)) last = at;
        return hurts || !last;
    });
    return last;
}

/// Returns where to tap if the party walks straight to the tapped point. Follows the path one
/// straight section at a time, and returns `meant` when it is straight ahead. `tried` is the number
/// of earlier taps from the same position. These have failed, for example because the party slid
/// past a corner, so each of them makes this function return the next best point.
std::optional<Dot> straight_to(GameLib& app, Dot meant, int goal, std::ptrdiff_t tried) {
    constexpr int kNear = kCell / 2, kAside = 2 * kCell;
    constexpr std::size_t kSlides = 8;
    const Dot from = place_of(app, app.plyIdx);
    std::vector<Dot> way{from};
    go_along(app, [&](Dot at, Dot) {
        way.push_back(at);
        return true;
    });
    const auto step = [&](std::size_t i) {
        return Dot{way[i].x - way[i - 1].x, way[i].y - way[i - 1].y};
    };
    std::size_t leg = std::min<std::size_t>(1, way.size() - 1);
    while (leg + 1 < way.size() && step(leg + 1) == step(leg)) ++leg;

    std::vector<Dot> cells;
    const auto add = [&](Dot cell, bool into_scene = false) {
        const Dot middle{cell.x + kCell / 2, cell.y + kCell / 2};
        const int there = what_is_at(app, middle);
        const bool silent = there > 0 && there < kTappedWarp &&
                            lies_flat(app.gchr_char_type[there]) &&
                            (into_scene || !Scr_event_go_chk_sub(app, there, EventStart::ask));
        const bool floor = there <= 0 || there == kTappedWall || there == goal || silent;
        if (floor && can_be_tapped(app, middle)) cells.push_back(cell);
    };
    if (leg + 1 == way.size() || between(from, way.back()) <= kNear) add(meant);
    for (const bool into_scene : {false, true}) {  // only start a scene if there is no other point
        if (into_scene && !cells.empty()) break;
        for (std::size_t i = leg; i > 1; --i)
            if (way[i].x % kCell == 0 && way[i].y % kCell == 0) add(way[i], into_scene);
        for (std::size_t i = std::min(kSlides, way.size()); i-- > 2;) add(way[i], into_scene);
    }
    for (const Dot aside : {Dot{-kAside, 0}, Dot{0, -kAside}, Dot{kAside, 0}, Dot{0, kAside}})
        add({from.x + aside.x, from.y + aside.y});
    if (goal != kOtherDoor) cells.push_back(meant);
    if (cells.empty()) return std::nullopt;
    return cells[static_cast<std::size_t>(tried) % cells.size()];
}

}  // namespace

void forget_land(GameLib& app) {
    if (get(app, place::map) != kWorld) app.sys->route_map_num = -1;
}

Vec2 place_on_picture(const GameLib& app, Dot dot) {
    const gameSystem& sys = *app.sys;
    const Point at = on_screen(app, dot);
    return Vec2(at.x, at.y) * sys.view_scale + Vec2(sys.view_x, sys.view_y);
}

std::optional<Dot> dot_to_tap(GameLib& app, const Way& way) {
    const int door = way.target - kTappedWarp;
    const Dot cell = door >= 0 && way.target != kTappedWall ? middle_of(app, door) : way.goal;
    const Dot goal{cell.x + kCell / 2, cell.y + kCell / 2};
    app.sys->route_key_wait = 0;
    forget_land(app);
    if (!next_map_posi_get(app, goal, way.target)) return dot_in_harm(app, goal, way.target);
    // A tap on a door makes the party go through it, so tap next to it if the goal is only the
    // ground there.
    const int there = door >= 0 ? way.target : what_is_at(app, goal);
    const bool other_door =
        way.target == kTappedGround && there >= kTappedWarp && there != kTappedWall;
    if (get(app, place::option_move_mode) == 1) {
        const Dot from = place_of(app, app.plyIdx);
        if (other_door && between(from, cell) <= kCell) return std::nullopt;
        return straight_to(app, cell, other_door ? kOtherDoor : there,
                           std::ranges::count(way.tapped_from, from));
    }
    Dot last = cell;
    if (!can_be_tapped(app, goal) || other_door) {
        last = place_of(app, app.plyIdx);
        go_along(app, [&](Dot at, Dot middle) {
            const int there = what_is_at(app, middle);
            const bool somebody =  // a tap would make the party talk to this character
                there > 0 && there < kTappedWarp && !lies_flat(app.gchr_char_type[there]);
            // Taps in the middle of a conveyor belt have no effect.
            if (can_be_tapped(app, middle) && !somebody && next_map_posi_get(app, middle, there))
                last = at;
            return is_seen(app, middle);
        });
    }
    ply_next_pos_init(app);
    return last;
}

int place_on(const GameLib& app, int map) {
    const int goal = get(app, place::next_destination);
    if (goal >= 0 && SYSDAT::map_escape_tbl[goal].map == map) return goal;
    for (int place = 0; place < SYSDAT::map_escape_tbl.size(); ++place) {
        if (SYSDAT::map_escape_tbl[place].map == map) return place;
    }
    fail("no place of the world map leads to map " + std::to_string(map));
}

std::optional<Dot> gate_of(const GameLib& app, int map) {
    if (map == kWorld) return std::nullopt;
    const WorldPointData gate = SYSDAT::world_point_table[place_on(app, map)];
    return Dot{gate.PosX * kCell, gate.PosY * kCell};
}

std::optional<std::vector<int>> doors_to(GameLib& app, Dot goal, int target) {
    std::optional<std::vector<int>> way;
    look_through_doors(app, [&](Standpoint& here, const std::vector<int>& doors) {
        constexpr int kEarshot = 4;
        const bool near = doors.empty() || target >= kTappedWarp ||
                          here.gets_near({goal.x, goal.y, kCell, kCell}, kEarshot);
        if (near && here.reaches(goal, target)) way = doors;
        return way.has_value();
    });
    return way;
}

std::vector<Dot> ground_through_doors(GameLib& app) {
    return look_through_doors(app, [](Standpoint&, const std::vector<int>&) { return false; });
}

std::vector<int> way_out(GameLib& app, int map, std::optional<Dot> out) {
    std::vector<int> best;
    int least = std::numeric_limits<int>::max();
    look_through_doors(app, [&](Standpoint& here, const std::vector<int>& doors) {
        for (int door = 0; door < app.worp_chr_cnt; ++door) {
            const int there = map_behind(app, door);
            if (!is_open(app, door) || (there != map && there != kWorld)) continue;
            constexpr int kDoor = 1000;
            int price = there == map ? 0 : (static_cast<int>(doors.size()) + 1) * kDoor;
            if (price > 0 && out) price += between(behind(app, door), *out) * kDoor;
            if (price >= least || !here.gets_to_door(door)) continue;
            least = price;
            best = doors;
            best.push_back(door);
        }
        return least == 0;
    });
    return best;
}

std::vector<int> way_over_land(GameLib& app, int map, std::optional<Dot>& out) {
    struct Stand {
        std::optional<Dot> at;
        int gate = -1;
        std::optional<Dot> out;
    };
    // First check whether the map's entrance can be reached directly, which is the most common
    // case.
    const Standpoint party(app, std::nullopt);
    for (int gate = 0; gate < app.worp_chr_cnt; ++gate) {
        if (!is_open(app, gate) || map_behind(app, gate) != map) continue;
        if (!party.reaches({}, kTappedWarp + gate)) continue;
        out = std::nullopt;
        return {gate};
    }
    std::vector<Stand> stands{{}};
    std::vector<bool> seen(app.worp_flg.size());
    for (std::size_t i = 0; i < stands.size(); ++i) {
        const Stand from = stands[i];
        const Standpoint here(app, from.at);
        for (int gate = 0; gate < app.worp_chr_cnt; ++gate) {
            if (seen[gate] || !is_open(app, gate)) continue;
            if (!here.reaches({}, kTappedWarp + gate)) continue;
            seen[gate] = true;
            const int first = from.gate < 0 ? gate : from.gate;
            if (map_behind(app, gate) == map) {
                out = from.out;
                return {first};
            }
            for (int other = 0; other < app.worp_chr_cnt; ++other) {
                constexpr int kTwoCaves = 31;  // its entrances lead to two separate caves
                const bool mouth = other != gate && is_open(app, other) &&
                                   map_behind(app, gate) != kTwoCaves &&
                                   map_behind(app, other) == map_behind(app, gate) && !seen[other];
                if (!mouth) continue;
                const Dot near = middle_of(app, gate), there = middle_of(app, other);
                const Dot beyond{2 * there.x - near.x, 2 * there.y - near.y};
                stands.push_back({there, first, from.out ? from.out : beyond});
            }
        }
    }
    return {};
}

}  // namespace seirinki
