#include "field/actors/route.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <vector>

#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/warps.h"
#include "field/map/ground.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kHalf = kCell / 2, kKeyWait = 8, kMostCells = 600;
constexpr int kNever = std::numeric_limits<int>::max();

// Frames for a half cell: diagonals are walked at three quarters of the speed.
constexpr int kStraight = 3, kDiagonal = 4, kUnpleasantStep = 30;

/// What a half cell is to the walker.
enum : std::int16_t { kFree, kShut, kUnpleasant };

/// Half cells that the part-cell walls leave shut: top left, top right, bottom left, bottom right.
constexpr bool kShapes[12][4] = {
    {1, 1, 0, 0}, {0, 0, 1, 1}, {1, 0, 1, 0}, {0, 1, 0, 1}, {1, 1, 1, 0}, {1, 1, 0, 1},
    {1, 0, 1, 1}, {0, 1, 1, 1}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1},
};

Dot dot(RouteCell cell) { return {cell.x * kHalf, cell.y * kHalf}; }

void draw_cell(GameLib& app, int mx, int my, int level) {
    const auto fill = [&](int quarter, std::int16_t what) {
        app.sys->root_map[2 * mx + quarter % 2][2 * my + quarter / 2] = what;
    };
    const bool floor = map_dat_height_get(app, mx, my, -1) != kNoFloor;
    const int rank = map_hit_get(app, app.plyIdx, mx, my, false, level);
    const int shape = floor ? map_hit_grp_chk(app, rank) : -1;
    const bool open = floor && passable(app, rank) && !is_hole(app, rank);
    const std::int16_t ground = !open                            ? kShut
                                : unpleasant_ground(app, mx, my) ? kUnpleasant
                                                                 : kFree;
    for (int quarter = 0; quarter < 4; ++quarter) {
        if (shape < 0) {
            fill(quarter, ground);
        } else {
            fill(quarter, kShapes[shape][quarter] ? kShut : kFree);
        }
    }
}

/// The land as it is for somebody on this level. It holds until level, map or vehicle change.
void draw_land(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const int kept = get_ply_height(app), map = get(app, place::map);
    const int level = kept ? kept : map_dat_height_get(app, x / kCell, y / kCell, -1);
    const int ride = get(app, place::ride_state);
    if (sys.route_map_num == map && sys.make_height == level && sys.map_ride_mode_old == ride)
        return;
    sys.route_map_num = map;
    sys.make_height = level;
    sys.map_ride_mode_old = ride;
    for (int mx = 0; mx < app.map_size_x && mx < kMostCells / 2; ++mx) {
        for (int my = 0; my < app.map_size_y && my < kMostCells / 2; ++my) {
            draw_cell(app, mx, my, level);
        }
    }
}

/// The half cells of a map, each with the room that a walker finds there.
class RouteSearch {
  public:
    RouteSearch(const GameLib& game, int target)
        : app(game),
          width(std::min(game.map_size_x * 2, kMostCells)),
          height(std::min(game.map_size_y * 2, kMostCells)),
          land(static_cast<std::size_t>(std::max(0, width * height))) {
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) land[index({x, y})] = app.sys->root_map[x][y];
        }
        shut_doors(target);
        shut_people();
    }

    /// Every half cell in the order of its distance from the player, until `price`, which is added
    /// to the way, promises nothing cheaper. The corners of the cheapest way, the last one first.
    template <class Price>
    std::vector<RouteCell> search(Price price) {
        start();
        int best = kNever, end = kUnseen;
        for (int cost = 0, idle = 0; idle <= kLongest && cost < best; ++cost, ++idle) {
            std::vector<int>& now = waiting[cost % waiting.size()];
            for (std::size_t i = 0; i < now.size(); ++i) {
                const int at = now[i];
                if (costs[at] != cost || done[at]) continue;
                done[at] = true;
                idle = 0;
                const int more = price(cell(at));
                if (more != kNever && cost + more < best) {
                    best = cost + more;
                    end = at;
                }
                go_on(at);
            }
            now.clear();
        }
        return end == kUnseen ? std::vector<RouteCell>{} : corners(end);
    }

  private:
    static constexpr int kUnseen = -1, kLongest = 600;  ///< the longest step is a ride on a rail
    static constexpr std::array<RouteCell, 8> kWays{
        {{1, 0}, {0, -1}, {-1, 0}, {0, 1}, {1, -1}, {-1, -1}, {-1, 1}, {1, 1}}};

    int index(RouteCell c) const { return c.y * width + c.x; }
    RouteCell cell(int i) const { return {i % width, i / width}; }

    void shut(const Body& area) {
        const int right = std::min(width, (area.x + area.w + kHalf - 1) / kHalf);
        const int bottom = std::min(height, (area.y + area.h + kHalf - 1) / kHalf);
        for (int y = std::max(0, area.y / kHalf); y < bottom; ++y) {
            for (int x = std::max(0, area.x / kHalf); x < right; ++x) land[index({x, y})] = kShut;
        }
    }
    /// Ways lead around doors, unless one was tapped or the player stands in it.
    void shut_doors(int target) {
        const Dot from = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
        const int standing = map_worp_chk(app, from.x, from.y);
        for (int i = 0; i < app.worp_chr_cnt; ++i) {
            if (!app.worp_flg[i] || i == standing || target == kTappedWarp + i) continue;
            shut({app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i], app.worp_atr_size_y[i]});
        }
    }
    void shut_people() {
        for (int num = 0; num < app.eveChrCnt; ++num) {
            const int type = app.gchr_char_type[num];
            const bool solid = num != app.plyIdx && gchr_chk_life(app, num) &&
                               !has(app, num, flag::hidden) && !lies_flat(type) &&
                               type != kind::ghost && !(app.gchr_flg2[num] & flag2::no_collision);
            if (solid) shut(body(app, num));
        }
    }

    bool room(RouteCell c) const {
        if (c.x < 0 || c.y < 0 || c.x + 1 >= width || c.y + 1 >= height) return false;
        const int at = index(c);
        return land[at] != kShut && land[at + 1] != kShut && land[at + width] != kShut &&
               land[at + width + 1] != kShut;
    }

    void reach(int at, int cost, int from) {
        if (costs[at] <= cost) return;
        costs[at] = cost;
        came_from[at] = from;
        waiting[cost % waiting.size()].push_back(at);
    }

    /// The corners of the grid around the player, who may stand between them.
    void start() {
        costs.assign(land.size(), kNever);
        came_from.assign(land.size(), kUnseen);
        done.assign(land.size(), false);
        for (auto& cells : waiting) cells.clear();
        const Dot from = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
        const RouteCell low = {from.x / kHalf, from.y / kHalf};
        for (int corner = 0; corner < 4; ++corner) {
            const RouteCell c = {low.x + corner % 2, low.y + corner / 2};
            const Dot way = {std::abs(dot(c).x - from.x), std::abs(dot(c).y - from.y)};
            if (way.x >= kHalf || way.y >= kHalf || !room(c)) continue;
            reach(index(c), (way.x + way.y) * kStraight / kHalf, kUnseen);
        }
    }

    void go_on(int at) {
        const RouteCell here = cell(at);
        for (const RouteCell way : kWays) {
            const RouteCell next = {here.x + way.x, here.y + way.y};
            const bool diagonal = way.x && way.y;
            if (!room(next)) continue;
            if (diagonal && !(room({next.x, here.y}) && room({here.x, next.y}))) continue;
            int cost = diagonal ? kDiagonal : kStraight;
            if (land[index(next)] == kUnpleasant) cost += kUnpleasantStep;
            reach(index(next), costs[at] + cost, at);
        }
        for (const RailMoveData& rail : app.sys->RailMoveDataTbl) {
            const RouteCell end = {2 * rail.dstX, 2 * rail.dstY};
            if (here != RouteCell{2 * rail.mapX, 2 * rail.mapY} || !room(end)) continue;
            const int cost = static_cast<int>(rail.dist) * kStraight / kHalf;
            reach(index(end), costs[at] + std::min(cost, kLongest), at);
        }
    }

    /// Where the way turns, and its end.
    std::vector<RouteCell> corners(int end) const {
        std::vector<RouteCell> found{cell(end)};
        RouteCell last{};
        for (int at = end, from = came_from[at]; from != kUnseen; at = from, from = came_from[at]) {
            const RouteCell way = {cell(at).x - cell(from).x, cell(at).y - cell(from).y};
            if (at != end && way != last) found.push_back(cell(at));
            last = way;
            if (came_from[from] == kUnseen) found.push_back(cell(from));
        }
        return found;
    }

    const GameLib& app;
    const int width, height;
    std::vector<std::int16_t> land;
    std::vector<int> costs, came_from;
    std::vector<bool> done;
    std::array<std::vector<int>, kLongest + 1> waiting;
};

/// As near as possible to a tapped spot. A little further away is better than a long way around.
std::vector<RouteCell> way_to_ground(RouteSearch& search, Dot to) {
    constexpr int kNear = 4, kDetour = 15;  // half cells
    const RouteCell wish = {(to.x - kHalf / 2) / kHalf, (to.y - kHalf / 2) / kHalf};
    return search.search([&](RouteCell c) {
        const int dx = std::abs(c.x - wish.x), dy = std::abs(c.y - wish.y);
        if (dx > kNear || dy > kNear) return kNever;
        return static_cast<int>(std::hypot(dx, dy) * kDetour * kStraight);
    });
}

std::vector<RouteCell> way_into(RouteSearch& search, const Body& area) {
    return search.search([&](RouteCell c) {
        const Dot at = dot(c);
        const bool inside = at.x >= area.x && at.y >= area.y && at.x + kCell <= area.x + area.w &&
                            at.y + kCell <= area.y + area.h;
        return inside ? 0 : kNever;
    });
}

/// To where somebody can be spoken to.
std::vector<RouteCell> way_to_person(GameLib& app, RouteSearch& search, int other) {
    return search.search([&](RouteCell c) {
        int nearest = kNever;
        for (int facing = 0; facing < 4; ++facing) {
            const int way = hearing_distance(app, dot(c), facing, other);
            if (way >= 0) nearest = std::min(nearest, way);
        }
        return nearest;
    });
}

}  // namespace

bool next_map_posi_get(GameLib& app, Dot to, int target) {
    if (app.sys->route_key_wait > 0) return false;
    draw_land(app);
    RouteSearch search(app, target);
    std::vector<RouteCell> way;
    const bool character = target > 0 && target < kFieldCharacters;
    if (target >= kTappedWarp && target < kTappedWarp + app.worp_chr_cnt) {
        const int i = target - kTappedWarp;
        way = way_into(
            search, {app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i], app.worp_atr_size_y[i]});
    } else if (character && lies_flat(app.gchr_char_type[target])) {
        way = way_into(search, body(app, target));
    } else if (character) {
        way = way_to_person(app, search, target);
    } else {
        way = way_to_ground(search, to);
    }
    if (way.empty()) return false;
    app.sys->route.corners = std::move(way);
    return true;
}

std::optional<Dot> next_map_posi_ctrl(GameLib& app) {
    std::vector<RouteCell>& corners = app.sys->route.corners;
    if (corners.empty()) return std::nullopt;
    const Dot next = dot(corners.back());
    corners.pop_back();
    return next;
}

void route_ctrl_init(GameLib& app, Forget what) {
    app.sys->route.corners.clear();
    if (what == Forget::way) return;
    app.sys->route_map_num = -1;
    app.sys->route_key_wait = kKeyWait;
}

void route_ctrl_exec(GameLib& app) {
    if (app.sys->route_key_wait > 0) --app.sys->route_key_wait;
    if (app.sys->route.refused_for > 0) --app.sys->route.refused_for;
}

}  // namespace seirinki
