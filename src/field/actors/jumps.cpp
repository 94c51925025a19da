#include "field/actors/jumps.h"

#include <algorithm>

#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/followers.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kJumpAction = 6, kJumpSound = 31;
constexpr int kLowerLeft = 2, kLowerRight = 3;  // corners of a body (see `PixelRect::corner`)
constexpr int kUpSpeed = 5, kDownSpeed = 10, kHorizontalSpeed = 16, kMaxJumpFrames = 40;

int ground_level(const GameLib& app, int mx, int my) { return map_dat_height_get(app, mx, my); }

/// References to the values in `GameLib` that describe the player's jump.
struct JumpReferences {
    std::int16_t &goal_x, &goal_y;
    std::int16_t& peak_y;  ///< the highest point, or `kNoPeak` once the player is falling
    static constexpr int kNoPeak = 0;
};
JumpReferences stored_jump(GameLib& app) {
    const int slot = 2 * (app.plyIdx + 1);  // pairs of x and y; the first pair isn't used
    return {app.ply_act_mov_pos[slot], app.ply_act_mov_pos[slot + 1],
            app.ply_act_mov_sub[slot + 1]};
}

/// The ledge in front of a corner of the player's body.
struct Ledge {
    enum Kind { none, rim, lower } kind = none;
    int cells = 0;  ///< cells down to the landing
};

/// Returns the row of cells in which the player stands, rounded, because a player who pushes
/// against a ledge may not have reached it completely.
int player_row(const GameLib& app) {
    return (app.gchr_object_y[app.plyIdx] + kCellSize / 2) / kCellSize;
}

/// Returns the number of cells from a ledge down to the landing beyond a wall (1 or 2), or 0 if
/// there is none.
int landing_distance(GameLib& app, int mx, int my, int level) {
    constexpr int kMaxCells = 2;
    for (int cells = 1; cells <= kMaxCells; ++cells) {
        if (map_over_chk(app, app.plyIdx, mx, my + cells)) return 0;
        const int terrain = map_data_get(app, mx, my + cells);
        if (is_passable(app, terrain)) return ground_level(app, mx, my + cells) < level ? cells : 0;
        if (terrain > terrain_bound(app, kWall)) return 0;
    }
    return 0;
}

Ledge ledge_at(GameLib& app, PixelPosition at, int corner) {
    const int player = app.plyIdx, mx = at.x / kCellSize, my = at.y / kCellSize;
    if (at.x < 0 || at.y < 0 || map_over_chk(app, player, mx, my)) return {};
    const int level = app.gchr_height[player][corner], ground = ground_level(app, mx, my);
    const int terrain = map_hit_get(app, player, mx, my);
    if (terrain > terrain_bound(app, kWall)) return {};
    if (is_passable(app, terrain)) return level > ground ? Ledge{Ledge::lower, 1} : Ledge{};
    if (level == ground) return {};
    const int cells = landing_distance(app, mx, player_row(app), level);
    return {cells ? Ledge::rim : Ledge::none, cells};
}

/// Whether there is a character where a corner of the player's body would land.
bool is_landing_occupied(const GameLib& app, PixelPosition cell) {
    const int step = std::max(1, step_length(app));
    for (int y = 0; y < kCellSize; y += step) {
        if (chr_hit_chk_sub(app, app.plyIdx, {cell.x, cell.y + y}) >= 0) return true;
    }
    return false;
}

void land_on_ground(GameLib& app, PixelPosition at) {
    const int player = app.plyIdx;
    set_character_position(app, player, at.x, at.y);
    app.ply_act_flg = -1;
    clear_flags(app, player, character_flag::frozen);
    chr_height_set(app, player);
    snd_req_sub(app, sound::landing, kChannelEffect);
    fairy_init(app);
    resume_route(app);
}

}  // namespace

int ply_jump_chk_sub(GameLib& app, int x, int y, int facing) {
    if (facing != facing::down || GetMLCData(app, x, y)) return 0;
    const int player = app.plyIdx;
    const PixelRect feet = body_at(app, player, x, y);
    const Ledge right = ledge_at(app, feet.corner(kLowerRight), kLowerRight),
                left = ledge_at(app, feet.corner(kLowerLeft), kLowerLeft);
    if (right.kind == Ledge::none || right.kind != left.kind) return 0;
    const auto& levels = app.gchr_height[player];
    if (levels[kLowerLeft] != levels[kLowerRight]) return 0;
    const int cells = std::max(left.cells, right.cells);
    const int landing_y = kCellSize * (player_row(app) + cells);
    for (const int corner : {kLowerLeft, kLowerRight}) {
        if (is_landing_occupied(app, {feet.corner(corner).x, landing_y})) return 0;
    }
    return cells;
}

void try_jump_down(GameLib& app, int x, int y) {
    const int player = app.plyIdx, facing = straight_facing(app.gchr_muki[player]);
    if (is_jumping(app) || !is_player_slot(player) || !is_active(app, player)) return;
    const int cells = ply_jump_chk_sub(app, x, y, facing);
    if (cells == 0) return;
    const JumpReferences jump = stored_jump(app);
    jump.goal_x = app.gchr_object_x[player];
    jump.goal_y = static_cast<std::int16_t>(kCellSize * (player_row(app) + cells));
    jump.peak_y = static_cast<std::int16_t>(app.gchr_y[player] - step_length(app));
    app.gchr_spd_y[player] = -kUpSpeed;
    app.gchr_muki[player] = static_cast<std::int8_t>(facing);
    app.ply_act_flg = kJumpAction;
    app.ply_act_time_out = 0;
    set_flags(app, player, character_flag::frozen);
    snd_req_sub(app, kJumpSound, kChannelEffect);
}

bool is_jumping(const GameLib& app) { return app.ply_act_flg == kJumpAction; }

bool is_off_ground(const GameLib& app) {
    return is_jumping(app) || app.top_chg_flg || app.fall_frame[app.plyIdx];
}

void update_jump(GameLib& app) {
    const int player = app.plyIdx;
    const JumpReferences jump = stored_jump(app);
    const bool is_rising = jump.peak_y != JumpReferences::kNoPeak;
    ++app.ply_act_time_out;
    const bool is_overdue = app.ply_act_time_out > kMaxJumpFrames;
    int x = app.gchr_x[player], y = app.gchr_y[player] + app.gchr_spd_y[player];
    x += std::clamp(jump.goal_x - x, -kHorizontalSpeed, kHorizontalSpeed);
    if (is_rising && (is_overdue || y <= jump.peak_y)) {
        y = jump.peak_y;
        jump.peak_y = JumpReferences::kNoPeak;
        app.gchr_spd_y[player] = kDownSpeed;
    } else if (!is_rising && (is_overdue || y >= jump.goal_y)) {
        return land_on_ground(app, {jump.goal_x, jump.goal_y});
    }
    set_character_position(app, player, x, y);
}

}  // namespace seirinki
