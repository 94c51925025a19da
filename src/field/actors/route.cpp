#include "field/actors/route.h"

#include <algorithm>
#include <cstdlib>
#include <queue>
#include <vector>

#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/tap_walk.h"
#include "field/actors/warps.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kHalf = kCell / 2, kKeyWait = 8, kMostCells = 600;

/// What a half cell is to the walker.
enum : std::int16_t { kFree, kShut, kTaken };

/// Half cells that the part-cell walls leave shut: top left, top right, bottom left, bottom right.
constexpr bool kShapes[12][4] = {
    {1, 1, 0, 0}, {0, 0, 1, 1}, {1, 0, 1, 0}, {0, 1, 0, 1}, {1, 1, 1, 0}, {1, 1, 0, 1},
    {1, 0, 1, 1}, {0, 1, 1, 1}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1},
};

RouteCell half_cell(Dot at) { return {at.x / kHalf, at.y / kHalf}; }
Dot dot(RouteCell cell) { return {cell.x * kHalf, cell.y * kHalf}; }

int width(const GameLib& app) { return std::min(app.map_size_x * 2, kMostCells); }
int height(const GameLib& app) { return std::min(app.map_size_y * 2, kMostCells); }

bool inside(const GameLib& app, RouteCell c) {
    return c.x >= 0 && c.y >= 0 && c.x < width(app) && c.y < height(app);
}

void fill_cell(GameLib& app, int mx, int my, std::int16_t what) {
    for (int quarter = 0; quarter < 4; ++quarter) {
        app.sys->root_map[2 * mx + quarter % 2][2 * my + quarter / 2] = what;
    }
}

/// Marks the whole cells that an area touches.
void mark(GameLib& app, const Body& area, std::int16_t what) {
    const int right = std::min<int>(app.map_size_x, (area.x + area.w + kCell - 1) / kCell);
    const int bottom = std::min<int>(app.map_size_y, (area.y + area.h + kCell - 1) / kCell);
    for (int mx = std::max(0, area.x / kCell); mx < right; ++mx) {
        for (int my = std::max(0, area.y / kCell); my < bottom; ++my) {
            if (app.sys->root_map[2 * mx][2 * my] == kFree) fill_cell(app, mx, my, what);
        }
    }
}

void draw_land(GameLib& app, int level) {
    for (int mx = 0; mx < app.map_size_x && mx < kMostCells / 2; ++mx) {
        for (int my = 0; my < app.map_size_y && my < kMostCells / 2; ++my) {
            const bool floor = map_dat_height_get(app, mx, my, -1) != kNoFloor;
            const int rank = map_hit_get(app, 0, mx, my, false, level);
            fill_cell(app, mx, my, floor && passable(app, rank) ? kFree : kShut);
            const int shape = floor ? map_hit_grp_chk(app, rank) : -1;
            if (shape < 0) continue;
            for (int quarter = 0; quarter < 4; ++quarter) {
                app.sys->root_map[2 * mx + quarter % 2][2 * my + quarter / 2] =
                    kShapes[shape][quarter] ? kShut : kFree;
            }
        }
    }
}

/// Ways lead around warps, unless one was tapped or the player stands in it.
void draw_warps(GameLib& app, Dot from) {
    const int standing = map_worp_chk(app, on_grid(from.x, kCell), on_grid(from.y, kCell));
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        if (!app.worp_flg[i] || i == standing) continue;
        mark(app, {app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i], app.worp_atr_size_y[i]},
             kShut);
    }
}

void draw_people(GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const int type = app.gchr_char_type[num];
        const bool solid = gchr_chk_life(app, num) && !has(app, num, flag::hidden) &&
                           !lies_flat(type) && type != kind::ghost;
        if (solid) mark(app, {app.gchr_x[num], app.gchr_y[num], kCell, kCell}, kTaken);
    }
}

int level_of_player(const GameLib& app, Dot from) {
    const int kept = get_ply_height(app);
    return kept ? kept : map_dat_height_get(app, from.x / kCell, from.y / kCell, -1);
}

/// Searches half cells for the shortest way of a walker who takes up two by two of them.
class RouteSearch {
  public:
    explicit RouteSearch(const GameLib& game) : app(game), goal(game.sys->route.goal) {}

    /// The first corner on the way to a cell.
    std::optional<RouteCell> first_corner(RouteCell start, RouteCell end) {
        if (!inside(app, start) || !inside(app, end)) return std::nullopt;
        if (start == end) return start;
        return search(start, end) ? corner_after(start, end) : std::nullopt;
    }

    /// Whether the walker has room at a cell.
    bool room(RouteCell c) const {
        return free({c.x, c.y}) && free({c.x, c.y + 1}) && free({c.x + 1, c.y}) &&
               free({c.x + 1, c.y + 1});
    }

  private:
    struct Entry {
        int cost, number;
        RouteCell cell;
        bool operator<(const Entry& other) const {
            return cost != other.cost ? cost > other.cost : number > other.number;
        }
    };
    static constexpr int kUnseen = -1;

    int index(RouteCell c) const { return c.y * width(app) + c.x; }
    RouteCell cell(int i) const { return {i % width(app), i / width(app)}; }

    bool free(RouteCell c) const {
        if (!inside(app, c)) return false;
        const RouteCell who = app.sys->route.character;
        const bool tapped =
            who.x >= 0 && c.x >= who.x && c.x <= who.x + 1 && c.y >= who.y && c.y <= who.y + 1;
        const int what = tapped ? static_cast<int>(kTaken) : app.sys->root_map[c.x][c.y];
        const bool near_goal = std::abs(c.x - goal.x) <= 1 && std::abs(c.y - goal.y) <= 1;
        return what == kFree || (what == kTaken && near_goal);
    }

    bool search(RouteCell start, RouteCell end) {
        constexpr RouteCell ways[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
        const std::size_t cells = static_cast<std::size_t>(width(app)) * height(app);
        came_from.assign(cells, kUnseen);
        std::vector<int> steps(cells, kUnseen);
        std::priority_queue<Entry> open;
        const auto left = [&](RouteCell c) {
            return std::abs(c.x - end.x) + std::abs(c.y - end.y);
        };
        int number = 0;
        steps[index(start)] = 0;
        open.push({left(start), number++, start});
        while (!open.empty()) {
            const RouteCell now = open.top().cell;
            open.pop();
            if (now == end) return true;
            for (const RouteCell way : ways) {
                const RouteCell next = {now.x + way.x, now.y + way.y};
                if (!inside(app, next) || steps[index(next)] != kUnseen || !room(next)) continue;
                steps[index(next)] = steps[index(now)] + 1;
                came_from[index(next)] = index(now);
                open.push({steps[index(next)] + left(next), number++, next});
            }
        }
        return false;
    }

    /// Corners are where the way turns; one right behind the start doesn't count.
    std::optional<RouteCell> corner_after(RouteCell start, RouteCell end) const {
        std::vector<RouteCell> way{end};
        while (way.back() != start) way.push_back(cell(came_from[index(way.back())]));
        for (int i = static_cast<int>(way.size()) - 3; i > 0; --i) {
            const bool across_before = way[i + 1].y == way[i].y,
                       across_after = way[i].y == way[i - 1].y;
            if (across_before != across_after) return way[i];
        }
        return end;
    }

    const GameLib& app;
    const RouteCell goal;
    std::vector<int> came_from;
};

/// The next corner. When nothing leads to the goal, the way to a cell beside it; else straight on.
RouteCell next_corner(const GameLib& app, RouteCell from) {
    const RouteWork& route = app.sys->route;
    RouteSearch search(app);
    if (const auto corner = search.first_corner(from, route.goal)) return *corner;
    if (const auto corner = search.first_corner(route.old, route.goal)) return *corner;
    const RouteCell goal = route.goal;
    const int side = from.x < goal.x ? -2 : 2, above = from.y < goal.y ? -2 : 2;
    for (const RouteCell beside : {RouteCell{goal.x + side, goal.y}, {goal.x, goal.y + above}}) {
        if (!search.room(beside)) continue;
        if (const auto corner = search.first_corner(from, beside)) return *corner;
    }
    return goal;
}

bool may_stand(const GameLib& app, RouteCell c) {
    const auto free = [&](int dx, int dy) {
        const RouteCell at = {c.x + dx, c.y + dy};
        return inside(app, at) && app.sys->root_map[at.x][at.y] == kFree;
    };
    return free(0, 0) && free(1, 0) && free(0, 1) && free(1, 1);
}

bool taken(const GameLib& app, RouteCell c) {
    return inside(app, c) && app.sys->root_map[c.x][c.y] == kTaken;
}

void draw_map(GameLib& app, Dot from, int level, bool to_warp) {
    app.sys->make_height = level == -1 ? level_of_player(app, from) : level;
    draw_land(app, app.sys->make_height);
    if (!to_warp) draw_warps(app, from);
    draw_people(app);
}

}  // namespace

Goal next_map_posi_get(GameLib& app, Dot from, Dot to, int target, int level) {
    gameSystem& sys = *app.sys;
    if (from == to || sys.route_key_wait > 0) return {};
    sys.map_goal_hit_place = sys.next_goal_pos_init = 0;
    RouteWork& route = sys.route;
    route.goal = half_cell(to);
    const int ride = get(app, place::ride_state), map = get(app, place::map);
    if (ride != sys.map_ride_mode_old) sys.route_map_num = -1;
    sys.map_ride_mode_old = ride;

    const bool to_warp = map_worp_chk(app, dot(route.goal).x, dot(route.goal).y) != -1;
    if (level != -1 || map != sys.route_map_num || to_warp) draw_map(app, from, level, to_warp);
    // A map without the tapped warp in the way is good for this one goal.
    sys.route_map_num = to_warp ? -1 : map;
    if (to.x < 0 || to.y < 0 || !on_foot(app)) {
        route.set = false;
        const Dot beyond = {dot(route.goal).x + (to.x < 0 ? app.map_size_x * kCell : 0),
                            dot(route.goal).y + (to.y < 0 ? app.map_size_y * kCell : 0)};
        route.goal = half_cell(beyond);
        return {Goal::Kind::set, beyond};
    }
    if (target == kTappedGround && !taken(app, route.goal) && !may_stand(app, route.goal)) {
        sys.map_goal_hit_place = 1;
        return {Goal::Kind::blocked, dot(route.goal)};
    }
    route.next = route.old = half_cell(from);
    const bool somebody = target >= 0 && target < kFieldCharacters;
    route.character = somebody ? half_cell({app.gchr_x[target], app.gchr_y[target]}) : RouteCell{};
    route.set = true;
    return {Goal::Kind::set, dot(route.goal)};
}

std::optional<Dot> next_map_posi_ctrl(GameLib& app, Dot from) {
    gameSystem& sys = *app.sys;
    RouteWork& route = sys.route;
    if (sys.next_goal_pos_init) route.goal = {};
    if (route.goal.x == -1) return std::nullopt;
    const RouteCell here = half_cell(from);
    route.old = route.next;
    const bool near = std::abs(route.goal.x - here.x) <= 2 && std::abs(route.goal.y - here.y) <= 2;
    const bool straight = !route.set || !on_foot(app) || sys.map_goal_hit_place;
    const bool last = straight || (near && taken(app, route.goal));
    route.next = last ? route.goal : next_corner(app, here);
    if (last || route.next == route.goal) sys.next_goal_pos_init = 1;
    return dot(route.next);
}

void route_ctrl_init(GameLib& app, Forget what) {
    gameSystem& sys = *app.sys;
    sys.route.set = false;
    sys.map_goal_hit_place = 0;
    if (what == Forget::way) return;
    sys.route_map_num = -1;
    sys.route.goal = {};
    sys.next_goal_pos_init = 0;
    sys.route_key_wait = kKeyWait;
}

void route_ctrl_exec(GameLib& app) {
    if (app.sys->route_key_wait > 0) --app.sys->route_key_wait;
}

}  // namespace seirinki
