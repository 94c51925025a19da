#include "field/actors/steps.h"

#include <algorithm>
#include <cstdlib>

#include "common/random.h"
#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/floors.h"
#include "field/actors/jumps.h"
#include "field/actors/map_change.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "field/actors/walking.h"
#include "field/actors/warps.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMaxBlockedFrames = 80, kPushSound = 24;
constexpr int kPatternLockFrames = 6;

/// A step in progress.
struct StepPlan {
    int num, facing, size, speed;
    PixelPosition target{};
    Arrival arrival = Arrival::plain;
    int terrain = 0;         ///< terrain of what is in the way, such as a wall or a character
    int talker_facing = -1;  ///< facing towards a character that the player may speak to
};

bool is_player(const GameLib& app, int num) { return num == app.plyIdx; }

int round_up(int value, int unit) { return (value + unit - 1) / unit * unit; }

/// Rounds a step's size and speed to the grid of steps. A step on a route keeps its size, all
/// others become as short as the grid allows.
void fit_to_grid(const GameLib& app, StepPlan& step, bool on_route) {
    const int unit = step_length(app);
    if (step.speed == 0 || step.size == 0 || unit == 0) {
        step.speed = step.size = 0;
        return;
    }
    const bool is_single_frame = step.speed == step.size;
    if (is_single_frame) step.speed = step.size = round_up(step.speed, unit);
    if (on_route) return;
    step.size = round_up(step.speed, unit);
    const int frame_count = round_up(step.size, step.speed) / step.speed;
    step.speed = step.size / frame_count;  // the same distance in every frame
}

/// Rounds a coordinate to the grid, in the direction of the movement.
int round_in_direction(int from, int to, int unit) {
    return to > from ? round_up(to, unit) : round_down(to, unit);
}

void choose_target(const GameLib& app, StepPlan& step, PixelPosition start) {
    step.target = start + step.size * direction_of(step.facing);
    const int unit = step_length(app);
    if (has_flags(app, step.num, character_flag::on_grid | character_flag::knocked_back)) {
        step.target = {round_in_direction(start.x, step.target.x, unit),
                       round_in_direction(start.y, step.target.y, unit)};
    }
    if (is_player_slot(step.num) && app.ply_spd_chg[step.num] && step.speed % unit != 0) {
        step.target = {round_up(step.target.x, unit), round_up(step.target.y, unit)};
    }
}

/// Returns the terrain of the position one unit ahead of a character.
int terrain_one_unit_ahead(GameLib& app, int num, int facing) {
    const int unit = step_length(app);
    const PixelPosition ahead = position_of(app, num) + unit * direction_of(facing);
    return mov_hit_chk(app, num, round_down(ahead.x, unit), round_down(ahead.y, unit), facing);
}

/// Whether a character walks straight up to another one. In that case it wants to speak to the
/// other character, and doesn't slide past.
bool walks_up_to_somebody(const GameLib& app, const StepPlan& step, const SlideResult& slide) {
    constexpr int kSlidePastDistance = 24;
    const bool is_vertical = step.facing == facing::up || step.facing == facing::down;
    const int offset =
        is_vertical ? slide.target.x - app.gchr_x[step.num] : slide.target.y - app.gchr_y[step.num];
    return (step.terrain & kObstacleFlag) && !is_diagonal(step.facing) &&
           std::abs(offset) > kSlidePastDistance;
}

/// Changes a blocked step so that the character slides along the obstacle, if it can.
void slide_past_obstacle(GameLib& app, StepPlan& step, int standing_terrain) {
    const int num = step.num;
    const SlideResult slide = chr_nuru_move_chk(app, num, step.facing, step.speed);
    if (slide.found == SlideResult::Found::no || walks_up_to_somebody(app, step, slide)) return;
    if (is_slippery(app, standing_terrain)) {
        step.terrain = kObstacleFlag;
        return;
    }
    step.target = slide.target;
    if (is_player_slot(num) && step.speed > step_length(app)) step.arrival = Arrival::exact;
    if (!has_flags(app, num,
                   character_flag::on_grid | character_flag::keeps_facing |
                       character_flag::knocked_back)) {
        app.gchr_muki[num] = static_cast<std::int8_t>(straight_facing(slide.facing));
    }
    const bool has_found_talker = slide.found == SlideResult::Found::talker;
    step.terrain = has_found_talker ? kObstacleFlag : 0;
    if (has_found_talker) step.talker_facing = slide.facing;
}

/// Tests whether a step is possible, and slides around obstacles.
void resolve_step(GameLib& app, StepPlan& step, int standing_terrain) {
    const int num = step.num, unit = step_length(app);
    if (step.target.x % unit != 0 || step.target.y % unit != 0) return;
    step.terrain = mov_hit_chk(app, num, step.target.x, step.target.y, step.facing);
    if (step.speed > unit && standing_terrain > terrain_bound(app, kUnshapedTerrain) &&
        !is_blocked(app, step.terrain)) {
        step.terrain =
            is_blocked(app, terrain_one_unit_ahead(app, num, step.facing)) ? kObstacleFlag : 0;
    }
    if (!is_blocked(app, step.terrain)) return;
    if (is_player(app, num) && app.ply_hit_mst) {
        app.ply_hit_mst = 0;
        return;
    }
    slide_past_obstacle(app, step, standing_terrain);
}

void start_step(GameLib& app, const StepPlan& step) {
    const int num = step.num;
    app.gchr_old_move[num] = static_cast<std::int8_t>(step.facing);
    set_target(app, num, step.target);
    chr_height_set(app, num);
    gctrl_gchr_move_add_sub(app, num, step.arrival);
}

void count_blocked(GameLib& app, int num) {
    app.gchr_stp_cnt[num] =
        static_cast<std::int8_t>(std::min(app.gchr_stp_cnt[num] + 1, kMaxBlockedFrames));
}

void stop_character(GameLib& app, int num) {
    app.gchr_move_type[num] = movement::stationary;
    app.gchr_hp[num] = 0;  // no longer active (see `is_active`)
    clear_flags(app, num, character_flag::keeps_facing | character_flag::stops_when_blocked);
}

/// Moves a character to the far end of its line: away from the wall, cell by cell, up to the edge
/// of the map.
void restart_from_map_edge(GameLib& app, int num) {
    const Direction back = direction_of(opposite_facing(app.gchr_move_muki[num]));
    const PixelRect map = {0, 0, app.map_size_x * kCellSize, app.map_size_y * kCellSize};
    PixelPosition to = target_of(app, num);
    while (map.contains(to + kCellSize * back)) to = to + kCellSize * back;
    set_character_position(app, num, round_down(to.x, kCellSize), round_down(to.y, kCellSize));
}

void turn_back(GameLib& app, int num) {
    app.gchr_move_muki[num] = static_cast<std::int8_t>(opposite_facing(app.gchr_move_muki[num]));
}

/// Handles an obstacle in front of a character that walks straight ahead, depending on its
/// `movement` type.
void handle_blocked_straight_walk(GameLib& app, int num) {
    switch (app.gchr_move_type[num]) {
        case movement::restarts_at_edge:
            return restart_from_map_edge(app, num);
        case movement::turns_around:
            return turn_back(app, num);
        case movement::vanishes:
            return set_flags(app, num, character_flag::off_map);
        default:
            stop_character(app, num);
    }
}

/// Handles a player who is blocked by land. In the third frame against a ledge, the player jumps
/// down if there is a place to land.
void handle_player_at_wall(GameLib& app, const StepPlan& step) {
    app.movKey = 0;
    if (app.worpWalk != 0) {  // it walks out of a warp: the wall ends this walk
        app.worpWalk = app.worpWalkOld = kLastForcedStep;
        app.player_walk_end_flg |= walk_flag::arrived;
        return;
    }
    constexpr int kFramesBeforeJump = 2;
    if (app.ply_jmp_cnt < kFramesBeforeJump) {
        ++app.ply_jmp_cnt;
        return;
    }
    app.ply_jmp_cnt = 0;
    if (stop_automatic_walk(app)) return;
    try_jump_down(app, step.target.x, step.target.y);
}

void handle_land_obstacle(GameLib& app, const StepPlan& step) {
    const int num = step.num;
    if (movement::walks_straight(app.gchr_move_type[num]))
        return handle_blocked_straight_walk(app, num);
    count_blocked(app, num);
    if (is_player(app, num)) handle_player_at_wall(app, step);
}

/// Makes a character step aside if it is in the player's way and can't continue its own walk.
void knock_aside(GameLib& app, int character) {
    const bool is_standing = app.gchr_stp_cnt[character] == 0 || app.gchr_out_cnt[character] != 0;
    if (is_standing || app.gchr_move_type[character] == movement::never_steps_aside) return;
    const int quarter_turns = srnd(app) % 2 ? 1 : 3;  // to the left or to the right
    app.gchr_muki[character] =
        static_cast<std::int8_t>(turned_facing(app.gchr_muki[app.plyIdx], quarter_turns));
    set_flags(app, character, character_flag::knocked_back);
    app.gchr_stp_cnt[character] = 0;
}

/// Moves a character of a push to `at` at once, and makes `to` its target.
void start_pushed_move(GameLib& app, int num, PixelPosition at, PixelPosition to, int facing,
                       int speed) {
    set_character_position(app, num, at.x, at.y);
    set_target(app, num, to);
    app.gchr_old_move[num] = static_cast<std::int8_t>(facing);
    app.gchr_think_cnt[num] = 1;  // it has already moved in this frame (see `skip_pushed_frame`)
    app.gchr_spd[num] = static_cast<std::int16_t>(speed);
    chr_height_set(app, num);
}

/// Pushes a block. The player and the block move together by a whole cell, if there is room for the
/// block at the end. The player doesn't run while pushing, because a short press would then move
/// the block by two cells.
void push_block(GameLib& app, const StepPlan& step, int block) {
    const int num = step.num, unit = step_length(app);
    const int speed = std::min({step.speed, unit, kCellSize / frames_per_cell::walking});
    const Direction direction = direction_of(step.facing);
    const PixelPosition block_position = position_of(app, block);
    const PixelPosition next = block_position + speed * direction;
    const PixelPosition end = block_position + kCellSize * direction;
    if (is_blocked(app, mov_hit_chk(app, block, next.x, next.y, step.facing)) ||
        is_blocked(app,
                   mov_hit_chk(app, block, end.x, end.y, step.facing, CollisionTest::check_only)))
        return end_push(app);
    if (app.pshChr == -1) snd_req_sub(app, kPushSound, kChannelEffect);

    // The player is first lined up with the block, and then moves like the block.
    const bool is_horizontal = direction.x != 0;
    PixelPosition start = position_of(app, num);
    if (is_horizontal) {
        start.y = block_position.y;
    } else {
        start.x = block_position.x;
    }
    PixelPosition goal = start + kCellSize * direction;
    const bool is_vertical_on_route = !is_horizontal && app.ply_next_pos_y >= 0;
    if (is_vertical_on_route) goal.y = round_down(goal.y + unit, kCellSize);  // routes end on cells
    start_pushed_move(app, num, start + speed * direction, goal, step.facing, speed);
    start_pushed_move(app, block, next, end, step.facing, speed);
    app.player_walk_end_flg |= walk_flag::pushed_or_scripted;
    app.pshChr = block;
    const bool is_first_frame = app.pshCnt < 0;
    if (is_first_frame) app.pshCnt = speed > 0 ? kCellSize / speed : 1;
}

void handle_player_at_character(GameLib& app, const StepPlan& step) {
    const int num = step.num;
    app.movKey = 0;
    if (app.worpWalk) app.worpWalk = app.worpWalkOld = 0;
    const int facing = step.talker_facing >= 0 ? step.talker_facing : app.gchr_move_muki[num];
    const int other =
        talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], facing, TalkTarget::characters);
    constexpr int kFirstPlayer = 0;
    if (other < 0 || num != kFirstPlayer ||
        has_flags(app, num, character_flag::frozen | character_flag::keeps_facing))
        return;
    if (app.gchr_char_type[other] == character_type::townsperson && is_active(app, other)) {
        if (!char_atr_chk(app, num, facing, other)) knock_aside(app, other);
        return;
    }
    const bool can_be_pushed = !is_carrying(app) &&
                               app.gchr_char_type[other] == character_type::push_block &&
                               app.gchr_muki[other] != kNotPushable && !is_diagonal(step.facing);
    if (!can_be_pushed || stop_automatic_walk(app)) return;
    const bool is_pushing_other = app.pshChr != -1 && app.pshChr != other;
    if (is_pushing_other) return end_push(app);
    push_block(app, step, other);
}

void handle_character_obstacle(GameLib& app, const StepPlan& step) {
    const int num = step.num, movement_type = app.gchr_move_type[num];
    if (!is_active(app, num)) return;
    count_blocked(app, num);
    if (is_player(app, num)) return handle_player_at_character(app, step);
    if (!movement::walks_straight(movement_type)) return;
    const int other = gctrl_chr_idx_search_sub(app, num, step.target.x, step.target.y,
                                               {.lowest_number_first = true});
    if (other < 0 || other >= kFieldCharacters) return;
    if (app.gchr_char_type[other] == character_type::push_block) return stop_character(app, num);
    const bool is_other_active = is_active(app, other);
    // A character that walks back and forth beside the party speaks to it once, and not each time
    // it turns.
    const bool has_spoken = app.last_talked_to == num;
    const bool can_speak =
        !is_player(app, other) || (!has_spoken && !is_jumping(app) && !app.fall_frame[other]);
    if (is_other_active && can_speak) {
        set(app, saved::event_initiator, other);
        if (Scr_event_go_chk_sub(app, num, EventMode::start)) app.last_talked_to = num;
    }
    // End the walk. Otherwise the character would speak to `other` over and over.
    if (is_other_active || movement_type == movement::stops) handle_blocked_straight_walk(app, num);
}

/// Returns the start of a step on a route. The step leads to the next line of the grid, even if the
/// character starts between two lines.
PixelPosition route_step_start(PixelPosition from, int facing, int cell) {
    const Direction direction = direction_of(facing);
    return {round_down(direction.x < 0 ? from.x + cell - 1 : from.x, cell),
            round_down(direction.y < 0 ? from.y + cell - 1 : from.y, cell)};
}

/// Whether townspeople don't go to a position, because there is a warp or a flat object.
bool is_closed_to_townspeople(GameLib& app, int num, PixelPosition at) {
    const int touched = gctrl_chr_idx_search_sub(app, num, at.x, at.y);
    if (touched == kForbiddenWarp) return true;
    return touched >= 0 && touched < kFieldCharacters &&
           is_flat_object(app.gchr_char_type[touched]);
}

void start_step_or_handle_obstacle(GameLib& app, StepPlan& step) {
    const int num = step.num, type = app.gchr_char_type[num];
    const bool is_obstacle_ahead = step.terrain & kObstacleFlag;
    if (type == character_type::townsperson && !is_obstacle_ahead &&
        is_closed_to_townspeople(app, num, step.target)) {
        const int first_blocking_terrain = terrain_bound(app, kPassable);
        step.terrain = first_blocking_terrain;
    }
    const bool character_ahead = is_obstacle_ahead && !is_flat_object(type);
    if (character_ahead) return handle_character_obstacle(app, step);
    const bool ignores_obstacle = has_flags(app, num, character_flag::ignores_land) ||
                                  app.gchr_move_type[num] == movement::ignores_land;
    if (is_blocked(app, step.terrain) && !ignores_obstacle) return handle_land_obstacle(app, step);
    start_step(app, step);
}

/// Returns the terrain on which a character stands. Also stores whether it is on stairs, and
/// whether the player is in front of a warp that doesn't let it in.
int update_standing_terrain(GameLib& app, int num, PixelPosition at) {
    const int mx = (at.x + kCellSize / 2) / kCellSize, my = (at.y + kCellSize / 2) / kCellSize;
    const int terrain = map_hit_get(app, num, mx, my);
    app.sys->m_IsOnStairs = IsTotiKaidan(app, terrain, num, mx, my);
    app.now_worp_hit = 0;
    if (is_player(app, num)) app.now_worp_hit = is_blocked_by_warp(app, num, at.x, at.y);
    return terrain;
}

}  // namespace

void end_push(GameLib& app) { app.pshChr = app.pshCnt = -1; }

void gctrl_gchr_move(GameLib& app, int num, int facing, int size, int speed) {
    if (is_player_slot(num) && app.chr_ptn_lock_wait[num] == -1)
        app.chr_ptn_lock_wait[num] = kPatternLockFrames;
    StepPlan step{num, facing, size, speed};
    PixelPosition start = position_of(app, num);
    const bool on_route = touch_mov_cel_chk(app, num);
    if (on_route) {
        step.size = route_cell_size(app);
        start = route_step_start(start, facing, step.size);
    }
    app.gchr_move_muki[num] = static_cast<std::int8_t>(facing);
    const int standing_terrain = update_standing_terrain(app, num, start);
    fit_to_grid(app, step, on_route);
    app.gchr_spd[num] = static_cast<std::int16_t>(step.speed);
    if (is_player_slot(num)) app.ply_fmov_muki[num] = static_cast<std::int8_t>(facing);
    if (!has_flags(app, num, character_flag::keeps_facing))
        app.gchr_muki[num] = static_cast<std::int8_t>(facing);
    if (step.speed == 0) return;
    choose_target(app, step, start);
    resolve_step(app, step, standing_terrain);
    start_step_or_handle_obstacle(app, step);
}

}  // namespace seirinki
