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
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "field/map/ground.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kHalfCell = kCellSize / 2, kKeyWaitFrames = 8, kMaxHalfCells = 600;
constexpr int kUnreachable = std::numeric_limits<int>::max();
constexpr int kMaxStepCost = 600;  ///< the cost of the longest step, which is a ride on a rail

// The costs of moving by a half cell, in frames. Diagonal steps are made at three quarters of the
// speed.
constexpr int kStraightCost = 3, kDiagonalCost = 4, kBeltCost = 30;
// The extra cost of harmful ground: if the route may cross it, and if the route has to avoid it.
constexpr int kHarmCost = 30, kAvoidedHarmCost = kMaxStepCost;

/// What the route map stores about a half cell. The cell's height level is stored above these bits.
enum : std::int16_t {
    kFree = 0,
    kBlocked = 1,
    kBelt = 2,
    kStairsFlag = 4,
    kCrossing = 8,
    kHarmful = 16
};
constexpr int kLevelBits = 5;

/// The half cells that each shape of wall blocks: top left, top right, bottom left, bottom right.
constexpr bool kBlockedQuarters[12][4] = {
    {1, 1, 0, 0}, {0, 0, 1, 1}, {1, 0, 1, 0}, {0, 1, 0, 1}, {1, 1, 1, 0}, {1, 1, 0, 1},
    {1, 0, 1, 1}, {0, 1, 1, 1}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1},
};

PixelPosition cell_position(RouteCell cell) { return {cell.x * kHalfCell, cell.y * kHalfCell}; }

/// Returns the next line between two cells in a direction along one axis, or rounds up to a line if
/// the direction is 0. Positions are in half cells.
int next_line(int position, int direction) {
    if (direction > 0) return (position / 2 + 1) * 2;
    const int nearest_line = (position + 1) / 2 * 2;
    return direction < 0 ? nearest_line - 2 : nearest_line;
}

void fill_route_cell(GameLib& app, int mx, int my) {
    const int level = std::max(0, map_dat_height_get(app, mx, my));
    const int terrain = map_hit_get(app, app.plyIdx, mx, my);
    const bool has_floor = level != kNoFloor, has_stairs = toti_kaidan_chk(app, terrain);
    const int shape = has_floor ? map_hit_grp_chk(app, terrain) : -1;
    const bool is_firm = !is_hole(app, terrain) || kotei_flo_chk(app, mx, my);
    const bool is_open = has_floor && (shape >= 0 || (is_passable(app, terrain) && is_firm));
    int flags = level << kLevelBits | (is_open ? kFree : kBlocked);
    const PixelPosition middle = {mx * kCellSize + kCellSize / 2, my * kCellSize + kCellSize / 2};
    if (is_open && belt_direction(app, middle) >= 0) flags |= kBelt;
    if (is_open && is_damaging_floor(app, middle)) flags |= kHarmful;
    if (has_stairs) flags |= kStairsFlag;
    if (IsOnMLCData(app, mx, my)) flags |= kCrossing;
    for (int quarter = 0; quarter < 4; ++quarter) {
        const bool is_wall = shape >= 0 && kBlockedQuarters[shape][quarter];
        app.sys->root_map[2 * mx + quarter % 2][2 * my + quarter / 2] =
            static_cast<std::int16_t>(is_wall ? flags | kBlocked : flags);
    }
}

/// Fills the route map with the land as it is for a party on foot or in its current vehicle. The
/// route map is kept until the map or the vehicle changes.
void update_route_map(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int map = get(app, saved::map), ride = get(app, saved::vehicle_state);
    if (sys.route_map_num == map && sys.map_ride_mode_old == ride) return;
    sys.route_map_num = map;
    sys.map_ride_mode_old = ride;
    for (int mx = 0; mx < app.map_size_x && mx < kMaxHalfCells / 2; ++mx) {
        for (int my = 0; my < app.map_size_y && my < kMaxHalfCells / 2; ++my)
            fill_route_cell(app, mx, my);
    }
}

bool is_avoided(const GameLib& app, int num) {
    return has_flags2(app, num, character_flag2::avoided);
}

/// Search data of the half cells. A search visits only a few cells of a large map, so nothing is
/// cleared between searches. Instead, each entry stores the number of its search, and entries of
/// earlier searches are ignored.
struct SearchData {
    struct Node {
        std::uint32_t search_id = 0;
        int cost = kUnreachable, previous = -1;
        std::int8_t level = -1;
        bool visited = false;
    };
    std::uint32_t search_id = 0;
    std::vector<Node> nodes;
    /// By half cell: the last search in which a character or door blocks it, in which a flat object
    /// covers it, and in which it is a place to avoid.
    std::vector<std::uint32_t> blocked;
    std::vector<std::uint32_t> covered;
    std::vector<std::uint32_t> avoided;
    std::array<std::vector<int>, kMaxStepCost + 1> queue;  ///< half cells to visit, by cost
};

/// Whether a route may lead into the doorway in which the tapped character stands.
enum class TargetDoorway { closed, open };

/// Searches for routes on the half cells of a map. Cells below a bridge exist twice: on the bridge
/// and below it.
class RouteSearch {
  public:
    RouteSearch(GameLib& game, const TapTarget& target, TargetDoorway doorway,
                bool avoid_harm = false)
        : app(game),
          avoids_harm(avoid_harm),
          width(std::min(game.map_size_x * 2, kMaxHalfCells)),
          height(std::min(game.map_size_y * 2, kMaxHalfCells)),
          cell_count(std::max(0, width * height)),
          is_on_foot(on_foot(game)),
          slides_on_ice(is_on_foot && slips_on_ice(game)) {
        const auto size = static_cast<std::size_t>(cell_count);
        if (search_data.blocked.size() < size) search_data.blocked.resize(size);
        if (search_data.covered.size() < size) search_data.covered.resize(size);
        if (search_data.avoided.size() < size) search_data.avoided.resize(size);
        if (search_data.nodes.size() < 2 * size) search_data.nodes.resize(2 * size);
        ++search_data.search_id;
        block_characters();
        block_doors(target, doorway);
        mark_flat_objects();
    }

    /// Visits the half cells in the order of their distance from the player. `end_cost` returns the
    /// cost of ending the route in a half cell, or `kUnreachable` if it can't end there. The search
    /// stops when no cheaper end is possible. Returns the corners of the cheapest route, the last
    /// one first. If the route leads through harmful ground that it should avoid, it ends in front
    /// of that ground; if the player is already there, there is no route.
    template <class EndCost>
    std::vector<RouteCell> search(EndCost end_cost) {
        start();
        int best = kUnreachable, end = kNoNode;
        // The queue has one list for each cost. If all of them were empty in a row, there are no
        // more half cells to visit.
        for (int cost = 0, empty_lists = 0; empty_lists <= kMaxStepCost && cost < best;
             ++cost, ++empty_lists) {
            std::vector<int>& candidates = search_data.queue[cost % search_data.queue.size()];
            for (std::size_t i = 0; i < candidates.size(); ++i) {
                const int at = candidates[i];
                SearchData::Node& node = node_data(at);
                const bool has_cheaper_route = node.cost != cost;
                if (has_cheaper_route || node.visited) continue;
                node.visited = true;
                empty_lists = 0;
                const int extra_cost = end_cost(cell(at));
                if (extra_cost != kUnreachable && cost + extra_cost < best) {
                    best = cost + extra_cost;
                    end = at;
                }
                expand(at);
            }
            candidates.clear();
        }
        const int last = end == kNoNode ? kNoNode : last_before_harm(end);
        if (last == kNoNode || (last != end && node_data(last).previous == kNoNode)) return {};
        app.sys->route.stops_before_harm = last != end;
        return route_corners(last);
    }

  private:
    static constexpr int kNoNode = -1;
    static constexpr int kStepAway = 2;            ///< half cells
    static constexpr std::uint32_t kNoSearch = 0;  ///< no search has this number
    static constexpr std::array<RouteCell, 8> kNeighbours{
        {{1, 0}, {0, -1}, {-1, 0}, {0, 1}, {1, -1}, {-1, -1}, {-1, 1}, {1, 1}}};

    /// A position during the search: a half cell, its height level, and whether it is below a
    /// bridge.
    struct SearchPosition {
        RouteCell cell;
        int level = kAnyLevel;
        bool is_below_bridge = false;
    };

    int index(RouteCell c) const { return c.y * width + c.x; }
    // The nodes below bridges come after those of all half cells.
    int node_index(const SearchPosition& position) const {
        return index(position.cell) + (position.is_below_bridge ? cell_count : 0);
    }
    RouteCell cell(int node) const {
        return {node % cell_count % width, node % cell_count / width};
    }
    SearchPosition position_of_node(int node) const {
        const bool is_below_bridge = node >= cell_count;
        return {cell(node), node_data(node).level, is_below_bridge};
    }
    SearchData::Node& node_data(int node) const {
        SearchData::Node& found = search_data.nodes[node];
        if (found.search_id != search_data.search_id) found = {.search_id = search_data.search_id};
        return found;
    }
    /// Returns what the route map and this search know about a half cell.
    int cell_flags(RouteCell c) const {
        const bool is_blocked = search_data.blocked[index(c)] == search_data.search_id;
        const bool is_avoided = search_data.avoided[index(c)] == search_data.search_id;
        return app.sys->root_map[c.x][c.y] | (is_blocked ? kBlocked : kFree) |
               (is_avoided ? kHarmful : kFree);
    }

    void block(const PixelRect& area) {
        mark_cells(search_data.blocked, area, search_data.search_id);
    }
    void mark_cells(std::vector<std::uint32_t>& half_cells, const PixelRect& area,
                    std::uint32_t search_id) {
        const int right = std::min(width, (area.x + area.w + kHalfCell - 1) / kHalfCell);
        const int bottom = std::min(height, (area.y + area.h + kHalfCell - 1) / kHalfCell);
        for (int y = std::max(0, area.y / kHalfCell); y < bottom; ++y) {
            for (int x = std::max(0, area.x / kHalfCell); x < right; ++x)
                half_cells[index({x, y})] = search_id;
        }
    }
    /// Blocks all doors for the route, except a tapped door, the door in which the player stands
    /// and, if `doorway` is open, the one in which the tapped character stands.
    void block_doors(const TapTarget& target, TargetDoorway doorway) {
        const PixelPosition from = position_of(app, app.plyIdx);
        const int current_door = map_worp_chk(app, from.x, from.y);
        for (int i = 0; i < app.worp_chr_cnt; ++i) {
            if (!app.worp_flg[i] || i == current_door || target.door == i) continue;
            const PixelRect door = warp_area(app, i);
            const bool is_open =
                doorway == TargetDoorway::open && door.overlaps(body(app, *target.character));
            if (!is_open) block(door);
        }
    }
    /// Blocks the positions of all solid characters. Characters at the player's own position, such
    /// as a companion, don't trap the player. A carried character is above the leader's head and
    /// blocks nothing.
    void block_characters() {
        const PixelRect player_body = body(app, app.plyIdx);
        for (int num = 0; num < app.eveChrCnt; ++num) {
            const int type = app.gchr_char_type[num];
            const bool is_solid = num != app.plyIdx && num != app.ply_act_num &&
                                  is_present(app, num) && !is_flat_object(type) &&
                                  type != character_type::intangible &&
                                  !has_flags2(app, num, character_flag2::no_collision);
            if (!is_solid) continue;
            block(body(app, num));
            if (!player_body.overlaps(body(app, num))) nearby_bodies.push_back(body(app, num));
        }
        mark_cells(search_data.blocked, player_body, kNoSearch);
    }
    /// Whether the player, if moved to this position, would overlap a character that is now beside
    /// it. If the player leans against a closed door, the nearest corner of the grid may be behind
    /// that door.
    bool is_behind_character(PixelPosition at) const {
        const PixelRect moved_body = body_at(app, app.plyIdx, at.x, at.y);
        return std::ranges::any_of(nearby_bodies, [&](const PixelRect& other_body) {
            return other_body.overlaps(moved_body);
        });
    }
    void mark_flat_objects() {
        for (int num = 0; num < app.eveChrCnt; ++num) {
            const bool is_flat = is_flat_object(app.gchr_char_type[num]) && is_present(app, num);
            if (!is_flat) continue;
            mark_cells(is_avoided(app, num) ? search_data.avoided : search_data.covered,
                       body(app, num), search_data.search_id);
        }
    }

    /// Returns the combined bits of the four half cells that the player covers.
    int ground_under(RouteCell c) const {
        return cell_flags(c) | cell_flags({c.x + 1, c.y}) | cell_flags({c.x, c.y + 1}) |
               cell_flags({c.x + 1, c.y + 1});
    }
    bool is_harmful(RouteCell c) const {
        if (!is_on_foot || !(ground_under(c) & kHarmful)) return false;
        constexpr std::array<RouteCell, 4> kQuarters{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};
        return std::ranges::any_of(kQuarters, [&](RouteCell quarter) {
            const RouteCell here = {c.x + quarter.x, c.y + quarter.y};
            return cell_flags(here) & kHarmful &&
                   search_data.covered[index(here)] != search_data.search_id;
        });
    }

    /// Tests whether there is room for the player. If so, sets the level on which the player stands
    /// there, and returns true.
    bool find_room_on_level(SearchPosition& position) const {
        const RouteCell c = position.cell;
        if (c.x < 0 || c.y < 0 || c.x + 1 >= width || c.y + 1 >= height) return false;
        bool has_stairs = false, has_bridge = false;
        int level = kAnyLevel;
        for (int quarter = 0; quarter < 4; ++quarter) {
            const int flags = cell_flags({c.x + quarter % 2, c.y + quarter / 2});
            const int cell_level = flags >> kLevelBits;
            const bool passes_below =
                position.is_below_bridge && flags & kCrossing && position.level < cell_level;
            if (passes_below) {  // whatever is on the bridge
                has_bridge = true;
                continue;
            }
            if (flags & kBlocked) return false;
            if (flags & kStairsFlag) {
                has_stairs = true;
                continue;
            }
            const bool is_between_levels = level != kAnyLevel && level != cell_level;
            if (is_on_foot && is_between_levels) return false;
            level = cell_level;
        }
        if (position.is_below_bridge && !has_bridge) return false;
        // Vehicles ignore levels, and stairs lead to all of them.
        if (!is_on_foot || has_stairs) {
            position.level = kAnyLevel;
            return true;
        }
        const bool is_whole_body_below_bridge = level == kAnyLevel;
        if (is_whole_body_below_bridge) return true;
        if (position.level != kAnyLevel && position.level != level) return false;
        position.level = level;
        return true;
    }
    /// Like `find_room_on_level`, but if there is no room at the position itself, also tries the
    /// place below a bridge that crosses it.
    bool find_room(SearchPosition& position) const {
        SearchPosition above{position.cell, position.level, false};
        if (find_room_on_level(above)) {
            position = above;
            return true;
        }
        position.is_below_bridge = position.level != kAnyLevel;
        return position.is_below_bridge && find_room_on_level(position);
    }

    void add_candidate(const SearchPosition& position, int cost, int from) {
        const int at = node_index(position);
        SearchData::Node& found = node_data(at);
        if (found.cost <= cost) return;
        found.cost = cost;
        found.previous = from;
        found.level = static_cast<std::int8_t>(position.level);
        search_data.queue[cost % search_data.queue.size()].push_back(at);
    }

    /// Starts the search at the corners of the grid around the player, who may be between them.
    void start() {
        for (auto& nodes : search_data.queue) nodes.clear();
        const PixelPosition from = position_of(app, app.plyIdx);
        if (app.rail >= 0) return start_on_rail(from);
        // A scene may have left the party against the corner of a table. In that case, the route
        // starts with a step away from it.
        if (!start_within(1, from)) start_within(kStepAway, from);
    }

    /// Starts the search in all half cells that are less than `distance` half cells away from the
    /// player and have room for it. Returns false if there are none.
    bool start_within(int distance, PixelPosition from) {
        constexpr int kAwkwardCost = 30;
        const RouteCell upper_left = {from.x / kHalfCell + 1 - distance,
                                      from.y / kHalfCell + 1 - distance};
        bool has_started = false;
        const int size = 2 * distance;  // of the square of half cells around the player
        for (int i = 0; i < size * size; ++i) {
            SearchPosition position{{upper_left.x + i % size, upper_left.y + i / size}};
            if (app.sys->m_IsMultiLevelCrossing) position.level = app.sys->m_HeiMultiLevelCrossing;
            const PixelPosition at = cell_position(position.cell);
            const int dx = std::abs(at.x - from.x), dy = std::abs(at.y - from.y);
            if (std::max(dx, dy) >= distance * kHalfCell || !find_room(position)) continue;
            // A straight step away is preferred, because a diagonal one can't get the party out of
            // a wall.
            const bool is_diagonal_step_away = distance == kStepAway && dx && dy;
            const bool is_awkward = is_diagonal_step_away || is_behind_character(at);
            add_candidate(position,
                          (dx + dy) * kStraightCost / kHalfCell + (is_awkward ? kAwkwardCost : 0),
                          kNoNode);
            has_started = true;
        }
        return has_started;
    }

    /// Starts the search at the ends of a rail, because the party can only get off there.
    void start_on_rail(PixelPosition from) {
        const RailMoveData& rail = app.sys->RailMoveDataTbl[app.rail];
        for (const RouteCell end :
             {RouteCell{2 * rail.mapX, 2 * rail.mapY}, RouteCell{2 * rail.dstX, 2 * rail.dstY}}) {
            SearchPosition position{end};
            const int distance =
                std::abs(cell_position(end).x - from.x) + std::abs(cell_position(end).y - from.y);
            if (find_room(position))
                add_candidate(position,
                              std::min(distance * kStraightCost / kHalfCell, kMaxStepCost),
                              kNoNode);
        }
    }

    /// Whether a step from the beginning of a rail leads along the rail, so that the party would
    /// ride on it.
    bool starts_rail_ride(RouteCell at, RouteCell direction) const {
        return std::ranges::any_of(app.sys->RailMoveDataTbl, [&](const RailMoveData& rail) {
            if (at != RouteCell{2 * rail.mapX, 2 * rail.mapY}) return false;
            return direction.x * (rail.dstX - rail.mapX) > 0 ||
                   direction.y * (rail.dstY - rail.mapY) > 0;
        });
    }

    PixelPosition cell_centre(RouteCell c) const {
        return {cell_position(c).x + kHalfCell, cell_position(c).y + kHalfCell};
    }

    /// Moves `position` to the position to which ice or a belt carries a player who steps there.
    /// Returns the number of steps that this takes.
    int slide_along(SearchPosition& position, RouteCell direction) const {
        constexpr int kMaxSteps = 200;
        int steps = 0;
        for (; steps < kMaxSteps; ++steps) {
            const int belt = belt_direction(app, cell_centre(position.cell));
            if (belt < 0 && !(slides_on_ice && is_ice(app, cell_centre(position.cell)))) break;
            if (belt >= 0) direction = {direction_of(belt).x, direction_of(belt).y};
            // Ice and belts move the player to the next line between two cells.
            SearchPosition next{
                {next_line(position.cell.x, direction.x), next_line(position.cell.y, direction.y)},
                position.level,
                position.is_below_bridge};
            if (!find_room(next)) break;
            position = next;
        }
        return steps;
    }

    /// Adds the jump down from a ledge, or off the edge of a higher level.
    void add_jump(const SearchPosition& from, int node) {
        constexpr int kMaxJump = 2, kCostPerCell = 30;
        if (from.is_below_bridge || from.level == kAnyLevel || ground_under(from.cell) & kCrossing)
            return;
        for (int cells = 1; cells <= kMaxJump; ++cells) {
            SearchPosition to{{from.cell.x, (from.cell.y / 2 + cells) * 2}};
            if (!find_room_on_level(to)) continue;
            if (to.level != kAnyLevel && to.level < from.level)
                add_candidate(to, node_data(node).cost + kCostPerCell * cells, node);
            return;
        }
    }

    /// Whether there is room on both sides of a diagonal step. The player can't squeeze past a
    /// corner.
    bool has_room_beside(const SearchPosition& here, RouteCell next) const {
        SearchPosition horizontal{{next.x, here.cell.y}, here.level, here.is_below_bridge};
        SearchPosition vertical{{here.cell.x, next.y}, here.level, here.is_below_bridge};
        return find_room(horizontal) && find_room(vertical);
    }

    /// Adds the rides on the rails that begin in a half cell.
    void add_rail_rides(RouteCell here, int node) {
        for (const RailMoveData& rail : app.sys->RailMoveDataTbl) {
            SearchPosition end{{2 * rail.dstX, 2 * rail.dstY}};
            if (here != RouteCell{2 * rail.mapX, 2 * rail.mapY} || !find_room(end)) continue;
            const int cost = static_cast<int>(rail.dist) * kStraightCost / kHalfCell;
            add_candidate(end, node_data(node).cost + std::min(cost, kMaxStepCost), node);
        }
    }

    /// Adds everything that the player can reach from a visited half cell with one step.
    void expand(int at) {
        const int cost_so_far = node_data(at).cost;
        const SearchPosition here = position_of_node(at);
        for (const RouteCell direction : kNeighbours) {
            if (starts_rail_ride(here.cell, direction)) continue;
            const bool diagonal = direction.x && direction.y;
            SearchPosition next{{here.cell.x + direction.x, here.cell.y + direction.y},
                                here.level,
                                here.is_below_bridge};
            if (!find_room(next)) {
                if (is_on_foot && direction.x == 0 && direction.y == 1) add_jump(here, at);
                continue;
            }
            if (diagonal && !has_room_beside(here, next.cell)) continue;
            int cost = diagonal ? kDiagonalCost : kStraightCost;
            const int ground = ground_under(next.cell), belt = ground & kBelt;
            if (is_on_foot && (slides_on_ice || belt)) {
                const int carried_steps = slide_along(next, direction);
                if (carried_steps && diagonal) continue;
                cost += 2 * carried_steps * kStraightCost;
            }
            if (belt) cost += kBeltCost;
            if (ground & kHarmful && is_harmful(next.cell))
                cost += avoids_harm ? kAvoidedHarmCost : kHarmCost;
            add_candidate(next, cost_so_far + std::min(cost, kMaxStepCost), at);
        }
        add_rail_rides(here.cell, at);
    }

    /// Returns the half cell onto which the player steps if ice or a belt then carries the player
    /// to `end`. Returns no value if the player walks there.
    std::optional<RouteCell> ride_entry(int from, RouteCell end) const {
        const RouteCell here = cell(from);
        const int dx = end.x - here.x, dy = end.y - here.y;
        const bool is_neighbour = std::max(std::abs(dx), std::abs(dy)) == 1;
        const bool is_straight_ahead = dx == 0 || dy == 0;  // then a ride needs no extra corner
        if (!is_on_foot || is_neighbour || is_straight_ahead) return std::nullopt;
        for (const RouteCell direction : kNeighbours) {
            const RouteCell entry = {here.x + direction.x, here.y + direction.y};
            SearchPosition ride = position_of_node(from);
            ride.cell = entry;
            if ((direction.x && direction.y) || !find_room(ride)) continue;
            if (slide_along(ride, direction) && ride.cell == end) return entry;
        }
        return std::nullopt;
    }

    /// Returns the last position of a route before it leads into harmful ground. A player who is
    /// already on harmful ground is led out of it.
    int last_before_harm(int end) const {
        int last = end;
        if (!avoids_harm) return last;
        // The loop goes back to the start, so the first entry into harmful ground wins.
        for (int at = end, from = node_data(at).previous; from != kNoNode;
             at = from, from = node_data(at).previous) {
            const bool enters_harmful_ground = is_harmful(cell(at)) && !is_harmful(cell(from));
            if (enters_harmful_ground) last = from;
        }
        return last;
    }

    /// Returns the positions where the route turns, and its end. The last one comes first.
    std::vector<RouteCell> route_corners(int end) const {
        std::vector<RouteCell> corners{cell(end)};
        RouteCell last_direction{};
        for (int at = end, from = node_data(at).previous; from != kNoNode;
             at = from, from = node_data(at).previous) {
            const RouteCell direction = {cell(at).x - cell(from).x, cell(at).y - cell(from).y};
            if (at != end && direction != last_direction) corners.push_back(cell(at));
            last_direction = direction;
            if (const auto entry = ride_entry(from, cell(at))) {
                corners.push_back(*entry);
                last_direction = {entry->x - cell(from).x, entry->y - cell(from).y};
            }
            if (node_data(from).previous == kNoNode) corners.push_back(cell(from));
        }
        return corners;
    }

    GameLib& app;
    const bool avoids_harm;  ///< whether the route avoids harmful ground
    static inline thread_local SearchData search_data;
    const int width, height, cell_count;
    const bool is_on_foot, slides_on_ice;
    std::vector<PixelRect>
        nearby_bodies;  ///< solid characters, except those at the player's own position
};

/// Returns the route to a position as close as possible to the tapped one. A position a little
/// further away is better than a long detour.
std::vector<RouteCell> route_to_ground(const GameLib& app, RouteSearch& search, PixelPosition to) {
    constexpr int kMaxOffset = 4, kMaxOffsetOnIce = 24, kMaxDetour = 15;  // half cells
    // On ice, the player can rarely stop exactly at the intended position, so positions further
    // away count, too.
    const int max_offset =
        on_foot(app) && slips_on_ice(app) && is_ice(app, to) ? kMaxOffsetOnIce : kMaxOffset;
    const RouteCell wanted_cell = {(to.x - kHalfCell / 2) / kHalfCell,
                                   (to.y - kHalfCell / 2) / kHalfCell};
    return search.search([&](RouteCell c) {
        const int dx = std::abs(c.x - wanted_cell.x), dy = std::abs(c.y - wanted_cell.y);
        if (dx > max_offset || dy > max_offset) return kUnreachable;
        return static_cast<int>(std::hypot(dx, dy) * kMaxDetour * kStraightCost);
    });
}

std::vector<RouteCell> route_into(RouteSearch& search, const PixelRect& area) {
    return search.search([&](RouteCell c) {
        const PixelPosition at = cell_position(c);
        const bool inside = at.x >= area.x && at.y >= area.y &&
                            at.x + kCellSize <= area.x + area.w &&
                            at.y + kCellSize <= area.y + area.h;
        return inside ? 0 : kUnreachable;
    });
}

/// Whether a character is a shopkeeper: customers speak to it across a counter, with no other
/// character between.
bool is_behind_counter(GameLib& app, int character) {
    constexpr int kCounterDistance = 20, kMaxDistance = 3 * kCellSize;
    const PixelRect keeper = body(app, character);
    const PixelRect between = {keeper.x, keeper.y + keeper.h, keeper.w, kMaxDistance - keeper.h};
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool is_other =
            num != character && is_present(app, num) &&
            !has_flags2(app, num, character_flag2::no_collision);  // such as companions
        if (is_other && body(app, num).overlaps(between)) return false;
    }
    for (int distance = kCellSize; distance <= kMaxDistance; distance += kHalfCell) {
        const PixelPosition customer_position{keeper.x, keeper.y + distance};
        if (talking_distance(app, customer_position, facing::up, character) >= kCounterDistance)
            return true;
    }
    return false;
}

/// Returns the route to a position from which the player can speak to a character. Customers stay
/// in front of the counter.
std::vector<RouteCell> route_to_character(GameLib& app, RouteSearch& search, int character) {
    constexpr int kBehindCounterCost = 100;
    const bool is_shopkeeper =
        app.gchr_image_num[character] > 0 && is_behind_counter(app, character);
    return search.search([&](RouteCell c) {
        int nearest = kUnreachable;
        for (const int facing : kStraightFacings) {
            const int distance = talking_distance(app, cell_position(c), facing, character);
            if (distance >= 0) nearest = std::min(nearest, distance);
        }
        const bool is_behind_shopkeeper =
            is_shopkeeper && cell_position(c).y < app.gchr_y[character] + kCellSize;
        return is_behind_shopkeeper && nearest != kUnreachable ? nearest + kBehindCounterCost
                                                               : nearest;
    });
}

/// Returns the route to the nearest position from which the player can push a block, directly
/// beside the block.
std::vector<RouteCell> route_to_block(RouteSearch& search, PixelPosition block) {
    return search.search([&](RouteCell c) {
        const int dx = std::abs(cell_position(c).x - block.x),
                  dy = std::abs(cell_position(c).y - block.y);
        return dx + dy == kCellSize && (dx == 0 || dy == 0) ? 0 : kUnreachable;
    });
}

/// Returns the route to what was tapped at `position`.
std::vector<RouteCell> route_to_target(GameLib& app, PixelPosition position,
                                       const TapTarget& target, bool avoids_harm) {
    RouteSearch search(app, target, TargetDoorway::closed, avoids_harm);
    if (target.door && *target.door < app.worp_chr_cnt)
        return route_into(search, warp_area(app, *target.door));
    if (!target.character) return route_to_ground(app, search, position);
    const int character = *target.character, type = app.gchr_char_type[character];
    const bool puts_object_on_plate =
        app.gchr_move_type[character] == movement::floor_plate && is_carrying(app);
    if (puts_object_on_plate || type == character_type::push_block)
        return route_to_block(search, position_of(app, character));
    if (is_flat_object(type)) return route_into(search, body(app, character));
    std::vector<RouteCell> route = route_to_character(app, search, character);
    if (!route.empty()) return route;
    RouteSearch into_doorway(app, target, TargetDoorway::open, avoids_harm);
    return route_to_character(app, into_doorway, character);
}

}  // namespace

bool next_map_posi_get(GameLib& app, PixelPosition position, const TapTarget& target,
                       HarmfulGround harm) {
    if (app.sys->route_key_wait > 0) return false;
    update_route_map(app);
    const bool harm_is_target = target.character ? is_avoided(app, *target.character)
                                                 : !target.door && is_harmful(app, position);
    const bool avoids_harm = !harm_is_target && harm == HarmfulGround::avoid;
    std::vector<RouteCell> route = route_to_target(app, position, target, avoids_harm);
    if (route.empty()) return false;
    app.sys->route.waypoints = std::move(route);
    return true;
}

std::optional<PixelPosition> next_map_posi_ctrl(GameLib& app) {
    std::vector<RouteCell>& corners = app.sys->route.waypoints;
    if (corners.empty()) return std::nullopt;
    const PixelPosition next = cell_position(corners.back());
    corners.pop_back();
    return next;
}

bool is_walkable_ground(GameLib& app, PixelPosition position) {
    update_route_map(app);
    const int x = position.x / kHalfCell, y = position.y / kHalfCell;
    if (position.x < 0 || position.y < 0 || x >= 2 * app.map_size_x || y >= 2 * app.map_size_y)
        return false;
    return x < kMaxHalfCells && y < kMaxHalfCells && !(app.sys->root_map[x][y] & kBlocked);
}

std::vector<PixelPosition> reachable_positions(GameLib& app) {
    update_route_map(app);
    std::vector<PixelPosition> ground;
    RouteSearch(app, kTappedGround, TargetDoorway::closed).search([&](RouteCell c) {
        ground.push_back(cell_position(c));
        return kUnreachable;  // no route ends here, so the search visits everything
    });
    return ground;
}

void route_ctrl_init(GameLib& app, RouteReset reset) {
    app.sys->route.waypoints.clear();
    if (reset == RouteReset::route) return;
    app.sys->buffered_input.buttons = 0;
    discard_route_map(app);
    app.sys->route_key_wait = kKeyWaitFrames;
}

void discard_route_map(GameLib& app) { app.sys->route_map_num = -1; }

void route_ctrl_exec(GameLib& app) {
    if (app.sys->route_key_wait > 0) --app.sys->route_key_wait;
    if (app.sys->route.unreachable_marker_frames > 0) --app.sys->route.unreachable_marker_frames;
}

}  // namespace seirinki
