#include "field/actors/route.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <utility>
#include <vector>

#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/crossings.h"
#include "field/actors/floors.h"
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

constexpr int kHalfCell = kCell / 2, kKeyWait = 8, kMostCells = 600;
constexpr int kNever = std::numeric_limits<int>::max();
constexpr int kLongest = 600;  ///< the cost of the longest step, which is a ride on a rail

// The costs of moving by a half cell, in frames. Diagonal steps are made at three quarters of the
// speed.
constexpr int kStraight = 3, kDiagonal = 4, kOntoBelt = 30;
// The extra cost of harmful ground: if the route may cross it, and if the route has to avoid it.
constexpr int kThroughHarm = 30, kAroundHarm = kLongest;

/// What the route map stores about a half cell. The cell's height level is stored above these bits.
enum : std::int16_t {
    kFree = 0,
    kShut = 1,
    kBelt = 2,
    kStairsHere = 4,
    kCrossing = 8,
    kHurts = 16
};
constexpr int kLevelBits = 5;
/// The level of stairs, which connect all levels.
constexpr int kAnyLevel = -1;

/// The half cells that each shape of wall blocks: top left, top right, bottom left, bottom right.
constexpr bool kShapes[12][4] = {
    {1, 1, 0, 0}, {0, 0, 1, 1}, {1, 0, 1, 0}, {0, 1, 0, 1}, {1, 1, 1, 0}, {1, 1, 0, 1},
    {1, 0, 1, 1}, {0, 1, 1, 1}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1},
};

Dot dot(RouteCell cell) { return {cell.x * kHalfCell, cell.y * kHalfCell}; }

void draw_cell(GameLib& app, int mx, int my) {
    const int level = std::max(0, map_dat_height_get(app, mx, my, -1));
    const int rank = map_hit_get(app, app.plyIdx, mx, my, false, -1);
    const bool floor = level != kNoFloor, stairs = toti_kaidan_chk(app, rank);
    const int shape = floor ? map_hit_grp_chk(app, rank) : -1;
    const bool firm = !is_hole(app, rank) || kotei_flo_chk(app, mx, my);
    const bool open = floor && (shape >= 0 || (passable(app, rank) && firm));
    int ground = level << kLevelBits | (open ? kFree : kShut);
    const Dot middle = {mx * kCell + kCell / 2, my * kCell + kCell / 2};
    if (open && belt_at(app, middle) >= 0) ground |= kBelt;
    if (open && hurting_ground(app, middle)) ground |= kHurts;
    if (stairs) ground |= kStairsHere;
    if (IsOnMLCData(app, mx, my)) ground |= kCrossing;
    for (int quarter = 0; quarter < 4; ++quarter) {
        const bool wall = shape >= 0 && kShapes[shape][quarter];
        app.sys->root_map[2 * mx + quarter % 2][2 * my + quarter / 2] =
            static_cast<std::int16_t>(wall ? ground | kShut : ground);
    }
}

/// Fills the route map with the land as it is for a party on foot or in its current vehicle. The
/// route map is kept until the map or the vehicle changes.
void draw_land(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int map = get(app, place::map), ride = get(app, place::ride_state);
    if (sys.route_map_num == map && sys.map_ride_mode_old == ride) return;
    sys.route_map_num = map;
    sys.map_ride_mode_old = ride;
    for (int mx = 0; mx < app.map_size_x && mx < kMostCells / 2; ++mx) {
        for (int my = 0; my < app.map_size_y && my < kMostCells / 2; ++my) draw_cell(app, mx, my);
    }
}

bool is_shunned(const GameLib& app, int num) {
    return static_cast<std::uint32_t>(app.gchr_flg2[num]) & flag2::shunned;
}

/// Search data of the half cells. A search visits only a few cells of a large map, so nothing is
/// cleared between searches. Instead, each entry stores the number of its search, and entries of
/// earlier searches are ignored.
struct Notes {
    struct Node {
        std::uint32_t search = 0;
        int cost = kNever, from = -1;
        std::int8_t level = -1;
        bool done = false;
    };
    std::uint32_t search = 0;
    std::vector<Node> nodes;
    /// By half cell: the last search in which a character or door blocks it, in which a flat object
    /// covers it, and in which it is a place to avoid.
    std::vector<std::uint32_t> shut;
    std::vector<std::uint32_t> covered;
    std::vector<std::uint32_t> shunned;
    std::array<std::vector<int>, kLongest + 1> waiting;  ///< half cells to visit, by cost
};

/// Searches for routes on the half cells of a map. Cells below a bridge exist twice: on the bridge
/// and below it.
class RouteSearch {
  public:
    RouteSearch(GameLib& game, int target, bool into_doorway, bool shuns_harm = false)
        : app(game),
          shuns(shuns_harm),
          width(std::min(game.map_size_x * 2, kMostCells)),
          height(std::min(game.map_size_y * 2, kMostCells)),
          cells(std::max(0, width * height)),
          walks(on_foot(game)),
          slips(walks && slips_on_ice(game)) {
        const auto size = static_cast<std::size_t>(cells);
        if (notes.shut.size() < size) notes.shut.resize(size);
        if (notes.covered.size() < size) notes.covered.resize(size);
        if (notes.shunned.size() < size) notes.shunned.resize(size);
        if (notes.nodes.size() < 2 * size) notes.nodes.resize(2 * size);
        ++notes.search;
        shut_people();
        shut_doors(target, into_doorway);
        cover_harm();
    }

    /// Visits the half cells in the order of their distance from the player. `price` returns the
    /// cost of ending the route in a half cell, or `kNever` if it can't end there. The search stops
    /// when no cheaper end is possible. Returns the corners of the cheapest route, the last one
    /// first. If the route leads through harmful ground that it should avoid, it ends in front of
    /// that ground; if the player is already there, there is no route.
    template <class Price>
    std::vector<RouteCell> search(Price price) {
        start();
        int best = kNever, end = kUnseen;
        for (int cost = 0, idle = 0; idle <= kLongest && cost < best; ++cost, ++idle) {
            std::vector<int>& now = notes.waiting[cost % notes.waiting.size()];
            for (std::size_t i = 0; i < now.size(); ++i) {
                const int at = now[i];
                if (note(at).cost != cost || std::exchange(note(at).done, true)) continue;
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
        const int last = end == kUnseen ? kUnseen : before_harm(end);
        if (last == kUnseen || (last != end && note(last).from == kUnseen)) return {};
        app.sys->route.stops_short = last != end;
        return corners(last);
    }

  private:
    static constexpr int kUnseen = -1;
    static constexpr std::uint32_t kOpen = 0;  ///< no search has this number
    static constexpr std::array<RouteCell, 8> kWays{
        {{1, 0}, {0, -1}, {-1, 0}, {0, 1}, {1, -1}, {-1, -1}, {-1, 1}, {1, 1}}};

    /// A position during the search: a half cell, its height level, and whether it is below a
    /// bridge.
    struct Stand {
        RouteCell at;
        int level = kAnyLevel;
        bool below = false;
    };

    int index(RouteCell c) const { return c.y * width + c.x; }
    int node(const Stand& stand) const { return index(stand.at) + (stand.below ? cells : 0); }
    RouteCell cell(int node) const { return {node % cells % width, node % cells / width}; }
    Notes::Node& note(int node) const {
        Notes::Node& found = notes.nodes[node];
        if (found.search != notes.search) found = {.search = notes.search};
        return found;
    }
    /// Returns what the route map and this search know about a half cell.
    int land(RouteCell c) const {
        const bool is_shut = notes.shut[index(c)] == notes.search;
        const bool is_shunned = notes.shunned[index(c)] == notes.search;
        return app.sys->root_map[c.x][c.y] | (is_shut ? kShut : kFree) |
               (is_shunned ? kHurts : kFree);
    }

    void shut(const Body& area) { mark(notes.shut, area, notes.search); }
    void mark(std::vector<std::uint32_t>& half_cells, const Body& area, std::uint32_t search) {
        const int right = std::min(width, (area.x + area.w + kHalfCell - 1) / kHalfCell);
        const int bottom = std::min(height, (area.y + area.h + kHalfCell - 1) / kHalfCell);
        for (int y = std::max(0, area.y / kHalfCell); y < bottom; ++y) {
            for (int x = std::max(0, area.x / kHalfCell); x < right; ++x)
                half_cells[index({x, y})] = search;
        }
    }
    /// Blocks all doors for the route, except a tapped door, the door in which the tapped character
    /// stands, and the door in which the player stands.
    void shut_doors(int target, bool into_doorway) {
        const Dot from = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
        const int standing = map_worp_chk(app, from.x, from.y);
        for (int i = 0; i < app.worp_chr_cnt; ++i) {
            if (!app.worp_flg[i] || i == standing || target == kTappedWarp + i) continue;
            const Body door = {app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i],
                               app.worp_atr_size_y[i]};
            if (!into_doorway || !door.overlaps(body(app, target))) shut(door);
        }
    }
    /// Blocks the positions of all solid characters. Characters at the player's own position, such
    /// as a companion, don't trap the player. A carried character is above the leader's head and
    /// blocks nothing.
    void shut_people() {
        const Body here = body(app, app.plyIdx);
        for (int num = 0; num < app.eveChrCnt; ++num) {
            const int type = app.gchr_char_type[num];
            const bool solid = num != app.plyIdx && num != app.ply_act_num &&
                               gchr_chk_life(app, num) && !has(app, num, flag::hidden) &&
                               !lies_flat(type) && type != kind::ghost &&
                               !(app.gchr_flg2[num] & flag2::no_collision);
            if (!solid) continue;
            shut(body(app, num));
            if (!here.overlaps(body(app, num))) beside.push_back(body(app, num));
        }
        mark(notes.shut, here, kOpen);
    }
    /// Whether the player, if moved to this position, would overlap a character that is now beside
    /// it. If the player leans against a closed door, the nearest corner of the grid may be behind
    /// that door.
    bool is_behind_somebody(Dot at) const {
        const Body there = body_at(app, app.plyIdx, at.x, at.y);
        return std::ranges::any_of(beside, [&](const Body& one) { return one.overlaps(there); });
    }
    void cover_harm() {
        for (int num = 0; num < app.eveChrCnt; ++num) {
            const bool lies = lies_flat(app.gchr_char_type[num]) && gchr_chk_life(app, num) &&
                              !has(app, num, flag::hidden);
            if (!lies) continue;
            mark(is_shunned(app, num) ? notes.shunned : notes.covered, body(app, num),
                 notes.search);
        }
    }

    /// Returns the combined bits of the four half cells that the player covers.
    int ground_under(RouteCell c) const {
        return land(c) | land({c.x + 1, c.y}) | land({c.x, c.y + 1}) | land({c.x + 1, c.y + 1});
    }
    bool hurts(RouteCell c) const {
        if (!walks || !(ground_under(c) & kHurts)) return false;
        constexpr std::array<RouteCell, 4> kQuarters{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};
        return std::ranges::any_of(kQuarters, [&](RouteCell quarter) {
            const RouteCell here = {c.x + quarter.x, c.y + quarter.y};
            return land(here) & kHurts && notes.covered[index(here)] != notes.search;
        });
    }

    /// Whether there is room for the player. If so, also sets the level on which the player stands.
    bool room(Stand& stand) const {
        const RouteCell c = stand.at;
        if (c.x < 0 || c.y < 0 || c.x + 1 >= width || c.y + 1 >= height) return false;
        bool stairs = false, bridge = false;
        int level = kAnyLevel;
        for (int quarter = 0; quarter < 4; ++quarter) {
            const int here = land({c.x + quarter % 2, c.y + quarter / 2});
            const int high = here >> kLevelBits;
            if (stand.below && here & kCrossing && stand.level < high) {
                bridge = true;
                continue;
            }
            if (here & kShut) return false;
            if (here & kStairsHere) {
                stairs = true;
            } else if (level != kAnyLevel && level != high) {
                if (walks) return false;
            } else {
                level = high;
            }
        }
        if (stand.below && !bridge) return false;
        if (!walks || stairs) {
            stand.level = kAnyLevel;
            return true;
        }
        if (level == kAnyLevel) return true;
        if (stand.level != kAnyLevel && stand.level != level) return false;
        stand.level = level;
        return true;
    }
    /// Whether there is room for the player, either at the position itself or below a bridge that
    /// crosses it.
    bool fits(Stand& stand) const {
        Stand above{stand.at, stand.level, false};
        if (room(above)) {
            stand = above;
            return true;
        }
        stand.below = stand.level != kAnyLevel;
        return stand.below && room(stand);
    }

    void reach(const Stand& stand, int cost, int from) {
        const int at = node(stand);
        Notes::Node& found = note(at);
        if (found.cost <= cost) return;
        found.cost = cost;
        found.from = from;
        found.level = static_cast<std::int8_t>(stand.level);
        notes.waiting[cost % notes.waiting.size()].push_back(at);
    }

    /// Starts the search at the corners of the grid around the player, who may be between them.
    void start() {
        for (auto& nodes : notes.waiting) nodes.clear();
        const Dot from = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
        const RouteCell low = {from.x / kHalfCell, from.y / kHalfCell};
        if (app.rail >= 0) return start_on_rail(from);
        const bool below = app.sys->m_IsMultiLevelCrossing;
        // A scene may have left the party against the corner of a table. In that case, the route
        // starts with a step away from it. A straight step is preferred, because a diagonal step
        // can't get the party out of a wall.
        constexpr int kStepAway = 2, kAskew = 30;
        bool begun = false;
        for (int step = 1; step <= kStepAway && !begun; ++step) {
            for (int i = 0; i < 4 * step * step; ++i) {
                Stand stand{{low.x + 1 - step + i % (2 * step), low.y + 1 - step + i / (2 * step)}};
                if (below) stand.level = app.sys->m_HeiMultiLevelCrossing;
                const Dot way = {std::abs(dot(stand.at).x - from.x),
                                 std::abs(dot(stand.at).y - from.y)};
                if (std::max(way.x, way.y) >= step * kHalfCell || !fits(stand)) continue;
                const bool askew = step == kStepAway && way.x && way.y;
                const bool held = askew || is_behind_somebody(dot(stand.at));
                reach(stand, (way.x + way.y) * kStraight / kHalfCell + (held ? kAskew : 0),
                      kUnseen);
                begun = true;
            }
        }
    }

    /// Starts the search at the ends of a rail, because the party can only get off there.
    void start_on_rail(Dot from) {
        const RailMoveData& rail = app.sys->RailMoveDataTbl[app.rail];
        for (const RouteCell end :
             {RouteCell{2 * rail.mapX, 2 * rail.mapY}, RouteCell{2 * rail.dstX, 2 * rail.dstY}}) {
            Stand stand{end};
            const int way = std::abs(dot(end).x - from.x) + std::abs(dot(end).y - from.y);
            if (fits(stand)) reach(stand, std::min(way * kStraight / kHalfCell, kLongest), kUnseen);
        }
    }

    /// Whether a step from the beginning of a rail leads along the rail, so that the party would
    /// ride on it.
    bool rides_off(RouteCell at, RouteCell way) const {
        return std::ranges::any_of(app.sys->RailMoveDataTbl, [&](const RailMoveData& rail) {
            if (at != RouteCell{2 * rail.mapX, 2 * rail.mapY}) return false;
            return way.x * (rail.dstX - rail.mapX) > 0 || way.y * (rail.dstY - rail.mapY) > 0;
        });
    }

    Dot middle(RouteCell c) const { return {dot(c).x + kHalfCell, dot(c).y + kHalfCell}; }

    /// Moves `stand` to the position to which ice or a belt carries a player who steps there.
    /// Returns the number of steps that this takes.
    int carried_on(Stand& stand, RouteCell way) const {
        constexpr int kMostSteps = 200;
        int steps = 0;
        for (; steps < kMostSteps; ++steps) {
            const int belt = belt_at(app, middle(stand.at));
            if (belt < 0 && !(slips && ice_at(app, middle(stand.at)))) break;
            if (belt >= 0) way = {step_towards(belt).x, step_towards(belt).y};
            const auto next_line = [](int at, int by) {
                return by > 0 ? (at / 2 + 1) * 2 : by < 0 ? (at + 1) / 2 * 2 - 2 : (at + 1) / 2 * 2;
            };
            Stand next{{next_line(stand.at.x, way.x), next_line(stand.at.y, way.y)},
                       stand.level,
                       stand.below};
            if (!fits(next)) break;
            stand = next;
        }
        return steps;
    }

    /// Adds the jump down from a ledge, or off the edge of a higher level.
    void jump(const Stand& from, int node) {
        constexpr int kLongestJump = 2, kFrames = 30;
        if (from.below || from.level == kAnyLevel || ground_under(from.at) & kCrossing) return;
        for (int cells = 1; cells <= kLongestJump; ++cells) {
            Stand to{{from.at.x, (from.at.y / 2 + cells) * 2}};
            if (!room(to)) continue;
            if (to.level != kAnyLevel && to.level < from.level)
                reach(to, note(node).cost + kFrames * cells, node);
            return;
        }
    }

    void go_on(int at) {
        const int so_far = note(at).cost;
        const Stand here{cell(at), note(at).level, at >= cells};
        for (const RouteCell way : kWays) {
            if (rides_off(here.at, way)) continue;
            const bool diagonal = way.x && way.y;
            Stand next{{here.at.x + way.x, here.at.y + way.y}, here.level, here.below};
            if (!fits(next)) {
                if (walks && way.x == 0 && way.y == 1) jump(here, at);
                continue;
            }
            if (diagonal) {
                Stand across{{next.at.x, here.at.y}, here.level, here.below};
                Stand along{{here.at.x, next.at.y}, here.level, here.below};
                if (!fits(across) || !fits(along)) continue;
            }
            int cost = diagonal ? kDiagonal : kStraight;
            const int ground = ground_under(next.at), belt = ground & kBelt;
            if (walks && (slips || belt)) {
                const int ride = carried_on(next, way);
                if (ride && diagonal) continue;
                cost += 2 * ride * kStraight;
            }
            if (belt) cost += kOntoBelt;
            if (ground & kHurts && hurts(next.at)) cost += shuns ? kAroundHarm : kThroughHarm;
            reach(next, so_far + std::min(cost, kLongest), at);
        }
        for (const RailMoveData& rail : app.sys->RailMoveDataTbl) {
            Stand end{{2 * rail.dstX, 2 * rail.dstY}};
            if (here.at != RouteCell{2 * rail.mapX, 2 * rail.mapY} || !fits(end)) continue;
            const int cost = static_cast<int>(rail.dist) * kStraight / kHalfCell;
            reach(end, so_far + std::min(cost, kLongest), at);
        }
    }

    /// Returns the half cell onto which the player steps if ice or a belt then carries the player
    /// to `end`. Returns no value if the player walks there.
    std::optional<RouteCell> onto_ride(int from, RouteCell end) const {
        const RouteCell here = cell(from);
        const int dx = end.x - here.x, dy = end.y - here.y;
        if (!walks || dx == 0 || dy == 0 || std::max(std::abs(dx), std::abs(dy)) == 1)
            return std::nullopt;
        for (const RouteCell way : kWays) {
            const RouteCell entry = {here.x + way.x, here.y + way.y};
            Stand ride{entry, note(from).level, from >= cells};
            if ((way.x && way.y) || !fits(ride)) continue;
            if (carried_on(ride, way) && ride.at == end) return entry;
        }
        return std::nullopt;
    }

    /// Returns the last position of a route before it leads into harmful ground. A player who is
    /// already on harmful ground is led out of it.
    int before_harm(int end) const {
        int last = end;
        if (!shuns) return last;
        for (int at = end, from = note(at).from; from != kUnseen; at = from, from = note(at).from) {
            if (hurts(cell(at)) && !hurts(cell(from))) last = from;
        }
        return last;
    }

    /// Returns the positions where the route turns, and its end. The last one comes first.
    std::vector<RouteCell> corners(int end) const {
        std::vector<RouteCell> found{cell(end)};
        RouteCell last{};
        for (int at = end, from = note(at).from; from != kUnseen; at = from, from = note(at).from) {
            const RouteCell way = {cell(at).x - cell(from).x, cell(at).y - cell(from).y};
            if (at != end && way != last) found.push_back(cell(at));
            last = way;
            if (const auto entry = onto_ride(from, cell(at))) {
                found.push_back(*entry);
                last = {entry->x - cell(from).x, entry->y - cell(from).y};
            }
            if (note(from).from == kUnseen) found.push_back(cell(from));
        }
        return found;
    }

    GameLib& app;
    const bool shuns;  ///< whether the route avoids harmful ground
    static inline thread_local Notes notes;
    const int width, height, cells;
    const bool walks, slips;
    std::vector<Body> beside;  ///< solid characters, except those at the player's own position
};

/// Returns the route to a position as close as possible to the tapped one. A position a little
/// further away is better than a long detour.
std::vector<RouteCell> way_to_ground(const GameLib& app, RouteSearch& search, Dot to) {
    constexpr int kNear = 4, kOnIce = 24, kDetour = 15;  // half cells
    // On ice, the player can rarely stop exactly at the intended position, so positions further
    // away count, too.
    const int near = on_foot(app) && slips_on_ice(app) && ice_at(app, to) ? kOnIce : kNear;
    const RouteCell wish = {(to.x - kHalfCell / 2) / kHalfCell, (to.y - kHalfCell / 2) / kHalfCell};
    return search.search([&](RouteCell c) {
        const int dx = std::abs(c.x - wish.x), dy = std::abs(c.y - wish.y);
        if (dx > near || dy > near) return kNever;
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

/// Whether a character is a shopkeeper: customers speak to it across a counter, with no other
/// character between.
bool behind_counter(GameLib& app, int other) {
    constexpr int kUp = 1, kCounter = 20, kFar = 3 * kCell;
    const Body keeper = body(app, other);
    const Body between = {keeper.x, keeper.y + keeper.h, keeper.w, kFar - keeper.h};
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool there = num != other && gchr_chk_life(app, num) &&
                           !has(app, num, flag::hidden) &&
                           !(app.gchr_flg2[num] & flag2::no_collision);  // such as companions
        if (there && body(app, num).overlaps(between)) return false;
    }
    for (int below = kCell; below <= kFar; below += kHalfCell) {
        const Dot before{keeper.x, keeper.y + below};
        if (hearing_distance(app, before, kUp, other) >= kCounter) return true;
    }
    return false;
}

/// Returns the route to a position from which the player can speak to a character. Customers stay
/// in front of the counter.
std::vector<RouteCell> way_to_person(GameLib& app, RouteSearch& search, int other) {
    constexpr int kBehind = 100;
    const bool keeps = app.gchr_image_num[other] > 0 && behind_counter(app, other);
    return search.search([&](RouteCell c) {
        int nearest = kNever;
        for (int facing = 0; facing < 4; ++facing) {
            const int way = hearing_distance(app, dot(c), facing, other);
            if (way >= 0) nearest = std::min(nearest, way);
        }
        const bool intrudes = keeps && dot(c).y < app.gchr_y[other] + kCell;
        return intrudes && nearest != kNever ? nearest + kBehind : nearest;
    });
}

/// Returns the route to the nearest position from which the player can push a block, directly
/// beside the block.
std::vector<RouteCell> way_to_block(RouteSearch& search, Dot block) {
    return search.search([&](RouteCell c) {
        const int dx = std::abs(dot(c).x - block.x), dy = std::abs(dot(c).y - block.y);
        return dx + dy == kCell && (dx == 0 || dy == 0) ? 0 : kNever;
    });
}

}  // namespace

bool next_map_posi_get(GameLib& app, Dot to, int target, BeforeHarm harm) {
    if (app.sys->route_key_wait > 0) return false;
    draw_land(app);
    const bool character = target > 0 && target < kFieldCharacters;
    const bool sought = character ? is_shunned(app, target)
                                  : (target <= 0 || target == kTappedWall) && harm_at(app, to);
    const bool shuns = !sought && harm == BeforeHarm::stops;
    RouteSearch search(app, target, false, shuns);
    std::vector<RouteCell> way;
    if (target >= kTappedWarp && target < kTappedWarp + app.worp_chr_cnt) {
        const int i = target - kTappedWarp;
        way = way_into(
            search, {app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i], app.worp_atr_size_y[i]});
    } else if (character && app.gchr_move_type[target] == movement::plate && carries(app)) {
        way = way_to_block(search, {app.gchr_x[target], app.gchr_y[target]});
    } else if (character && lies_flat(app.gchr_char_type[target])) {
        way = way_into(search, body(app, target));
    } else if (character && app.gchr_char_type[target] == kind::push_block) {
        way = way_to_block(search, {app.gchr_x[target], app.gchr_y[target]});
    } else if (character) {
        way = way_to_person(app, search, target);
        if (way.empty()) {
            RouteSearch into_doorway(app, target, true, shuns);
            way = way_to_person(app, into_doorway, target);
        }
    } else {
        way = way_to_ground(app, search, to);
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

bool can_stand_at(GameLib& app, Dot at) {
    draw_land(app);
    const int x = at.x / kHalfCell, y = at.y / kHalfCell;
    if (at.x < 0 || at.y < 0 || x >= 2 * app.map_size_x || y >= 2 * app.map_size_y) return false;
    return x < kMostCells && y < kMostCells && !(app.sys->root_map[x][y] & kShut);
}

std::vector<Dot> ground_in_reach(GameLib& app) {
    draw_land(app);
    std::vector<Dot> ground;
    RouteSearch(app, kTappedGround, false).search([&](RouteCell c) {
        ground.push_back(dot(c));
        return kNever;
    });
    return ground;
}

void route_ctrl_init(GameLib& app, Forget what) {
    app.sys->route.corners.clear();
    if (what == Forget::way) return;
    app.sys->presses.buttons = 0;
    app.sys->route_map_num = -1;
    app.sys->route_key_wait = kKeyWait;
}

void route_ctrl_exec(GameLib& app) {
    if (app.sys->route_key_wait > 0) --app.sys->route_key_wait;
    if (app.sys->route.refused_for > 0) --app.sys->route.refused_for;
}

}  // namespace seirinki
