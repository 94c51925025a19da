#include "field/actors/steps.h"

#include <algorithm>
#include <cstdlib>

#include "common/random.h"
#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/jumps.h"
#include "field/actors/land.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/walking.h"
#include "field/actors/warps.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMostBlockedFrames = 80, kPushSound = 24;
constexpr int kPatternLock = 6;

/// A step in progress.
struct Stride {
    int num, facing, size, speed;
    Dot target{};
    Arrival arrival = Arrival::plain;
    int rank = 0;            ///< land rank of what is in the way, such as a wall or a character
    int talker_facing = -1;  ///< facing towards a character that the player may speak to
};

bool is_player(const GameLib& app, int num) { return num == app.plyIdx; }

int round_up(int value, int unit) { return (value + unit - 1) / unit * unit; }

/// Rounds a step's size and speed to the grid of steps.
void fit_to_grid(const GameLib& app, Stride& walk, bool on_route) {
    const int unit = step_length(app);
    if (walk.speed == 0 || walk.size == 0 || unit == 0) {
        walk.speed = walk.size = 0;
        return;
    }
    if (walk.speed == walk.size) walk.speed = walk.size = round_up(walk.speed, unit);
    if (on_route) return;
    if (walk.speed % unit == 0) {
        walk.size = walk.speed;
        return;
    }
    walk.size = round_up(walk.speed, unit);
    walk.speed = walk.size / ((walk.size + walk.speed - 1) / walk.speed);
}

/// Rounds a coordinate to the grid, in the direction of the movement.
int snap(int from, int to, int unit) { return to > from ? round_up(to, unit) : on_grid(to, unit); }

void choose_target(const GameLib& app, Stride& walk, Dot start) {
    const Step way = step_towards(walk.facing);
    walk.target = {start.x + walk.size * way.x, start.y + walk.size * way.y};
    const int unit = step_length(app);
    if (has(app, walk.num, flag::on_grid | flag::knocked_back)) {
        walk.target = {snap(start.x, walk.target.x, unit), snap(start.y, walk.target.y, unit)};
    }
    if (walk.num < 2 && app.ply_spd_chg[walk.num] && walk.speed % unit != 0) {
        walk.target = {round_up(walk.target.x, unit), round_up(walk.target.y, unit)};
    }
}

bool slippery(const GameLib& app, int rank) {
    return rank > bound(app, kSea) && rank <= bound(app, kCounter);
}

/// Returns the land rank (the kind of land) of the position one unit ahead of a character.
int rank_one_unit_ahead(GameLib& app, int num, int facing) {
    const int unit = step_length(app);
    const Step way = step_towards(facing);
    return mov_hit_chk(app, num, on_grid(app.gchr_x[num] + way.x * unit, unit),
                       on_grid(app.gchr_y[num] + way.y * unit, unit), facing);
}

/// Whether a character walks straight up to another one. In that case it wants to speak to the
/// other character, and doesn't slide past.
bool walks_up_to_somebody(const GameLib& app, const Stride& walk, const Slide& slide) {
    constexpr int kPasses = 24;
    const int aside =
        walk.facing % 2 ? slide.to.x - app.gchr_x[walk.num] : slide.to.y - app.gchr_y[walk.num];
    return (walk.rank & kSomebody) && walk.facing < 4 && std::abs(aside) > kPasses;
}

/// Tests whether a step is possible, and slides around obstacles.
void find_way(GameLib& app, Stride& walk, int standing_rank) {
    const int num = walk.num, unit = step_length(app);
    if (walk.target.x % unit != 0 || walk.target.y % unit != 0) return;
    walk.rank = mov_hit_chk(app, num, walk.target.x, walk.target.y, walk.facing);
    if (walk.speed > unit && standing_rank > bound(app, kShipBound) && !blocked(app, walk.rank)) {
        walk.rank = blocked(app, rank_one_unit_ahead(app, num, walk.facing)) ? kSomebody : 0;
    }
    if (!blocked(app, walk.rank)) return;
    if (is_player(app, num) && app.ply_hit_mst) {
        app.ply_hit_mst = 0;
        return;
    }
    const Slide slide = chr_nuru_move_chk(app, num, walk.facing, walk.speed);
    if (slide.found == Slide::Found::no || walks_up_to_somebody(app, walk, slide)) return;
    if (slippery(app, standing_rank)) {
        walk.rank = kSomebody;
        return;
    }
    walk.target = slide.to;
    if (num < 2 && walk.speed > unit) walk.arrival = Arrival::on_the_dot;
    if (!has(app, num, flag::on_grid | flag::keeps_facing | flag::knocked_back)) {
        app.gchr_muki[num] = static_cast<std::int8_t>(slide.facing & 3);
    }
    walk.rank = 0;
    if (slide.found == Slide::Found::talker) {
        walk.rank = kSomebody;
        walk.talker_facing = slide.facing;
    }
}

void accept(GameLib& app, const Stride& walk) {
    const int num = walk.num;
    app.gchr_old_move[num] = static_cast<std::int8_t>(walk.facing);
    app.gchr_object_x[num] = static_cast<std::int16_t>(walk.target.x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(walk.target.y);
    chr_height_set(app, num);
    gctrl_gchr_move_add_sub(app, num, walk.arrival);
}

void count_blocked(GameLib& app, int num) {
    app.gchr_stp_cnt[num] =
        static_cast<std::int8_t>(std::min(app.gchr_stp_cnt[num] + 1, kMostBlockedFrames));
}

void rest(GameLib& app, int num) {
    app.gchr_move_type[num] = movement::stands;
    app.gchr_hp[num] = 0;
    lower(app, num, flag::keeps_facing | 0x2000000);
}

/// Moves a character to the far end of its line: away from the wall, cell by cell, up to the edge
/// of the map.
void return_to_far_end(GameLib& app, int num) {
    const Step back = step_towards((app.gchr_move_muki[num] + 2) & 3);
    int x = app.gchr_object_x[num], y = app.gchr_object_y[num];
    const auto on_map = [&](int at_x, int at_y) {
        return at_x >= 0 && at_y >= 0 && at_x < app.map_size_x * kCell &&
               at_y < app.map_size_y * kCell;
    };
    while (on_map(x + back.x * kCell, y + back.y * kCell)) {
        x += back.x * kCell;
        y += back.y * kCell;
    }
    move_character(app, num, on_grid(x, kCell), on_grid(y, kCell));
}

void turn_back(GameLib& app, int num) {
    app.gchr_move_muki[num] = static_cast<std::int8_t>((app.gchr_move_muki[num] + 2) & 3);
}

/// Handles an obstacle in front of a character that walks straight ahead, depending on its
/// `movement` type.
void end_straight_way(GameLib& app, int num) {
    switch (app.gchr_move_type[num]) {
        case movement::returns:
            return return_to_far_end(app, num);
        case movement::paces:
            return turn_back(app, num);
        case movement::vanishes:
            return raise(app, num, flag::off);
        default:
            rest(app, num);
    }
}

/// Handles a player who is blocked by land. In the third frame against a ledge, the player jumps
/// down if there is a place to land.
void player_at_wall(GameLib& app, const Stride& walk) {
    app.movKey = 0;
    if (app.worpWalk != 0) {
        app.worpWalk = app.worpWalkOld = 1;
        app.player_walk_end_flg |= 4;
        return;
    }
    constexpr int kPatience = 2;
    if (app.ply_jmp_cnt < kPatience) {
        ++app.ply_jmp_cnt;
        return;
    }
    app.ply_jmp_cnt = 0;
    if (end_keeping_on(app)) return;
    jump_down(app, walk.target.x, walk.target.y);
}

void blocked_by_land(GameLib& app, const Stride& walk) {
    const int num = walk.num;
    if (movement::goes_straight_on(app.gchr_move_type[num])) return end_straight_way(app, num);
    count_blocked(app, num);
    if (is_player(app, num)) player_at_wall(app, walk);
}

/// Makes a character step aside if it is in the player's way and can't continue its own walk.
void give_way(GameLib& app, int other) {
    const bool stands = app.gchr_stp_cnt[other] == 0 || app.gchr_out_cnt[other] != 0;
    if (stands || app.gchr_move_type[other] == movement::holds_out) return;
    const int turn = srnd(app) % 2 ? 1 : 3;
    app.gchr_muki[other] = static_cast<std::int8_t>((app.gchr_muki[app.plyIdx] + turn) & 3);
    raise(app, other, flag::knocked_back);
    app.gchr_stp_cnt[other] = 0;
}

/// Pushes a block. The player and the block move together by a whole cell, if there is room for the
/// block at the end. The player doesn't run while pushing, because a short press would then move
/// the block by two cells.
void push_block(GameLib& app, const Stride& walk, int block) {
    const int num = walk.num, unit = step_length(app);
    const int speed = std::min({walk.speed, unit, kCell / pace::walks});
    const Step way = step_towards(walk.facing);
    const Dot stone = {app.gchr_x[block], app.gchr_y[block]};
    const Dot next = {stone.x + speed * way.x, stone.y + speed * way.y};
    const Dot end = {stone.x + kCell * way.x, stone.y + kCell * way.y};
    if (blocked(app, mov_hit_chk(app, block, next.x, next.y, walk.facing)) ||
        blocked(app, mov_hit_chk(app, block, end.x, end.y, walk.facing, Test::question)))
        return end_push(app);
    if (app.pshChr == -1) snd_req_sub(app, kPushSound, kChannelEffect);

    const bool across = way.x != 0;
    const Dot mine = {across ? app.gchr_x[num] + speed * way.x : next.x,
                      across ? stone.y : app.gchr_y[num] + speed * way.y};
    Dot goal = {app.gchr_x[num] + kCell * way.x, app.gchr_y[num] + kCell * way.y};
    if (across) {
        goal.y = stone.y;
    } else {
        goal.x = next.x;
        if (app.ply_next_pos_y >= 0) goal.y = on_grid(goal.y + unit, kCell);
    }
    const auto set_off = [&](int who, Dot at, Dot to) {
        move_character(app, who, at.x, at.y);
        app.gchr_object_x[who] = static_cast<std::int16_t>(to.x);
        app.gchr_object_y[who] = static_cast<std::int16_t>(to.y);
        app.gchr_old_move[who] = static_cast<std::int8_t>(walk.facing);
        app.gchr_think_cnt[who] = 1;
        app.gchr_spd[who] = static_cast<std::int16_t>(speed);
        chr_height_set(app, who);
    };
    set_off(num, mine, goal);
    set_off(block, next, end);
    app.player_walk_end_flg |= 2;
    app.pshChr = block;
    if (app.pshCnt < 0) app.pshCnt = speed > 0 ? kCell / speed : 1;
}

void player_meets_somebody(GameLib& app, const Stride& walk) {
    const int num = walk.num;
    app.movKey = 0;
    if (app.worpWalk) app.worpWalk = app.worpWalkOld = 0;
    const int facing = walk.talker_facing >= 0 ? walk.talker_facing : app.gchr_move_muki[num];
    const int other = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], facing, TalkTo::next);
    if (other < 0 || num != 0 || has(app, num, flag::frozen | flag::keeps_facing)) return;
    if (app.gchr_char_type[other] == kind::townsperson && app.gchr_hp[other] > 0) {
        if (!char_atr_chk(app, num, facing, other)) give_way(app, other);
        return;
    }
    const bool can_be_pushed = !carries(app) && app.gchr_char_type[other] == kind::push_block &&
                               app.gchr_muki[other] != 0 && walk.facing < 4;
    if (can_be_pushed && end_keeping_on(app)) return;
    if (can_be_pushed && (app.pshChr == -1 || app.pshChr == other)) {
        push_block(app, walk, other);
    } else if (can_be_pushed) {
        end_push(app);
    }
}

void blocked_by_somebody(GameLib& app, const Stride& walk) {
    const int num = walk.num, way = app.gchr_move_type[num];
    if (app.gchr_hp[num] < 1) return;
    count_blocked(app, num);
    if (is_player(app, num)) return player_meets_somebody(app, walk);
    if (!movement::goes_straight_on(way)) return;
    const int other =
        gctrl_chr_idx_search_sub(app, num, walk.target.x, walk.target.y, {.oldest_first = true});
    if (other < 0 || other >= kFieldCharacters) return;
    if (app.gchr_char_type[other] == kind::push_block) return rest(app, num);
    const bool alive = app.gchr_hp[other] > 0;
    // A character that walks back and forth beside the party speaks to it once, and not each time
    // it turns.
    const bool told =
        is_player(app, other) && (app.heard_id == num || jumping(app) || app.fall_frame[other]);
    if (alive && !told) {
        set(app, place::event_causer, other);
        if (Scr_event_go_chk_sub(app, num, EventStart::go)) app.heard_id = num;
    }
    // End the walk. Otherwise the character would speak to `other` over and over.
    if (alive || way == movement::settles) end_straight_way(app, num);
}

}  // namespace

void end_push(GameLib& app) { app.pshChr = app.pshCnt = -1; }

void gctrl_gchr_move(GameLib& app, int num, int facing, int size, int speed) {
    if (num < 2 && app.chr_ptn_lock_wait[num] == -1) app.chr_ptn_lock_wait[num] = kPatternLock;
    Stride walk{num, facing, size, speed};
    Dot start = {app.gchr_x[num], app.gchr_y[num]};
    const bool on_route = touch_mov_cel_chk(app, num);
    if (on_route) {
        // The step leads to the next line of the grid, even if the character starts between two
        // lines.
        const int cell = route_cell(app);
        const Step way = step_towards(facing);
        start = {on_grid(way.x < 0 ? start.x + cell - 1 : start.x, cell),
                 on_grid(way.y < 0 ? start.y + cell - 1 : start.y, cell)};
        walk.size = cell;
    }
    app.gchr_spd[num] = static_cast<std::int16_t>(speed);
    app.gchr_move_muki[num] = static_cast<std::int8_t>(facing);

    const int mx = (start.x + kCell / 2) / kCell, my = (start.y + kCell / 2) / kCell;
    const int standing = map_hit_get(app, num, mx, my, false, -1);
    app.sys->m_IsOnStairs = IsTotiKaidan(app, standing, num, mx, my);
    app.now_worp_hit = 0;
    if (is_player(app, num)) app.now_worp_hit = held_by_warp(app, num, start.x, start.y);

    fit_to_grid(app, walk, on_route);
    app.gchr_spd[num] = static_cast<std::int16_t>(walk.speed);
    if (num < 2) app.ply_fmov_muki[num] = static_cast<std::int8_t>(facing);
    if (!has(app, num, flag::keeps_facing)) app.gchr_muki[num] = static_cast<std::int8_t>(facing);
    if (walk.speed == 0) return;
    choose_target(app, walk, start);
    find_way(app, walk, standing);

    const int type = app.gchr_char_type[num];
    if (type == kind::townsperson && !(walk.rank & kSomebody)) {
        const int there = gctrl_chr_idx_search_sub(app, num, walk.target.x, walk.target.y);
        const bool thing =
            there >= 0 && there < kFieldCharacters && lies_flat(app.gchr_char_type[there]);
        if (there == kOffLimits || thing) walk.rank = bound(app, kPassable);
    }
    const bool somebody = (walk.rank & kSomebody) && !lies_flat(type);
    if (somebody) return blocked_by_somebody(app, walk);
    const bool goes_anyway =
        has(app, num, flag::through_land) || app.gchr_move_type[num] == movement::passes_all;
    if (!blocked(app, walk.rank) || goes_anyway) return accept(app, walk);
    blocked_by_land(app, walk);
}

}  // namespace seirinki
