/*
 * Advances the animations of field characters, whose counters lie in arrays of `GameLib` indexed
 * by `num`. For walking, `gchr_cnt_ctrl` decides whether the frame counts and `gchr_ptn_add` moves
 * the counter, while `pattern_offsets` tells which rows of pictures belong to standing and
 * diagonal facings. Nodding, hopping, shivering, scaling, colour and spinning each have a function
 * that counts down its own delay and then changes the value to draw. The delays are counted in
 * calls, so a second call in the same frame would speed up an animation.
 */
#include "field/actors/animation.h"

#include <algorithm>

#include "data/engine/actors.h"
#include "data/engine/tiles.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/drawing.h"
#include "field/actors/followers.h"
#include "field/actors/motions.h"
#include "field/actors/shoes.h"
#include "field/actors/terrain.h"
#include "render/pattern_tables.h"
#include "render/sprite_tables.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// A cycle has 10 * 4 = 40 counts, so the counter runs from 0 to 39. A count of 25 shows picture 25
// / 10 = 2.
constexpr int kCountsPerCycle = kCountsPerPicture * kPicturesPerFacing, kNoPicture = -1;
constexpr int kNodDepth = 4;  ///< pixels by which a nodding head moves down and up again

bool is_odd_frame(const GameLib& app) { return app.sysTim % 2 != 0; }

// Needs a pattern set of at least 0, which `gchr_ptn_add` checks first. With a straight facing of
// 2 and a count of 25, the index is 2 * 4 + 2 = 10. A list that ends before the index counts as a
// missing picture too.
bool is_picture_missing(const GameLib& app, int num) {
    const int set = pattern_set(app, app.gchr_image_num[num]);
    const auto pictures = pattern_lists(app).table("chr_ptn_tbl")[set];
    const std::size_t at = straight_facing(app.gchr_muki[num]) * kPicturesPerFacing +
                           app.gchr_ptn_cnt[num] / kCountsPerPicture;
    return at >= pictures.size() || pictures[at] == kNoPicture;
}

/// Adds one step to an animated value. `count` is the number of steps that are left.
template <class T>
void add_animation_step(T& value, int& count, const T& increment) {
    if (count <= 0) return;
    value += increment;
    --count;
}

}  // namespace

void gchr_cnt_ctrl(GameLib& app, int num) {
    if (has_flags(app, num, character_flag::hidden) || app.menuBackDrawFlg || is_odd_frame(app))
        return;
    // One count on every second frame shows each picture for 20 frames at normal speed.
    gchr_ptn_add(app, num, 1);
}

// The factors multiply: a fast character that also runs gets 6 counts for 1, and a counter at 38
// then wraps to 44 % 40 = 4.
void gchr_ptn_add(GameLib& app, int num, int counts) {
    const int image = app.gchr_image_num[num];
    const bool is_paused =
        has_flags(app, num, character_flag::frozen) || get(app, saved::animation_halted);
    if (pattern_set(app, image) < 0 || is_paused) return;
    if (has_flags(app, num, character_flag::animates_fast)) counts *= 2;
    const bool is_party_running =
        IsDashShoesOn(app) && !is_scene_running(app) && !in_airship(app) && !IsIdling(app, num);
    if (IsChrVec8(image) && is_party_running) counts *= 3;
    app.gchr_ptn_cnt[num] =
        static_cast<std::int8_t>((app.gchr_ptn_cnt[num] + counts) % kCountsPerCycle);
    // This lets a facing have fewer than four pictures. If picture 2 is missing, the counter
    // returns to 0 on reaching 20, and the walk alternates between pictures 0 and 1.
    if (is_picture_missing(app, num)) app.gchr_ptn_cnt[num] = 0;
}

bool IsIdling(const GameLib& app, int num) {
    // This comes first so that riding on a rail overrides even the flags tested below.
    if (num == app.plyIdx && app.is_moving_on_rail) return false;
    // The leader only counts as standing some frames after its last step.
    const bool settled = app.gchr_image_num[num] != kLeaderImage || app.mini_map_wait == 0;
    return (has_arrived(app, num) && settled) ||
           has_flags(app, num, character_flag::frozen | character_flag::scripted);
}

bool is_additional_person(int image) {
    // The rows of "chr_ptn_tbl" before this one are walking people.
    constexpr int kWalkingPatternCount = 16;
    return image > seirinki::image::airship && character_sprite(image).ptn < kWalkingPatternCount;
}

// The order of the tests matters: 0, 14 and 15 also lie in the range up to `kLastPerson` and would
// get its offsets if that test came first. For an image with eight facings whose straight walk is
// in row r, standing is in r + 12, walking diagonally in r + 24 and standing diagonally in r + 36.
PatternOffsets pattern_offsets(int image) {
    constexpr int kLastPerson = 38;
    if (image == 0) return {1, 24, 1};
    if (image == 14 || image == 15) return {0, 16, 16};  // these two walk on the spot
    if (IsChrVec8(image)) return {12, 24, 36};
    if (image == image::ship || image == image::airship) return {0, 1, 0};
    if (image <= kLastPerson || is_additional_person(image)) return {16, 0, 16};
    return {};
}

int gchr_idling_ofs_get(int image, int facing) {
    const PatternOffsets offsets = pattern_offsets(image);
    return is_diagonal(facing) ? offsets.standing_diagonally : offsets.standing;
}

void nod(GameLib& app, int num, int times) {
    std::int16_t& remaining_moves = app.gchr_kubifuri_cnt[num];
    const bool is_head_down = remaining_moves % 2 != 0;
    // An odd number of moves means that the head is still lowered. The new count is even and
    // starts with a move down, so without this correction the head would stay 4 pixels too low
    // after the nod.
    if (is_head_down)
        app.gchr_ofs_y[num] = static_cast<std::int8_t>(app.gchr_ofs_y[num] - kNodDepth);
    remaining_moves = static_cast<std::int16_t>(2 * times);
    app.gchr_kubifuri_wait[num] = 0;
}

void gchr_kubifuri_ctrl(GameLib& app, int num) {
    constexpr int kFrames = 8;
    std::int16_t& remaining_moves = app.gchr_kubifuri_cnt[num];
    // The delay is only counted while moves remain. `nod` sets it to 0, so the first move happens
    // at the next call, and later ones follow every 8 calls. A single nod goes down at call 1 and
    // up at call 9.
    if (remaining_moves < 1 || --app.gchr_kubifuri_wait[num] > 0) return;
    const int offset = remaining_moves % 2 == 0 ? kNodDepth : -kNodDepth;
    // The offset is changed, not set, so any other shift stored in it is kept.
    app.gchr_ofs_y[num] = static_cast<std::int8_t>(app.gchr_ofs_y[num] + offset);
    app.gchr_kubifuri_wait[num] = kFrames;
    --remaining_moves;
}

void gchr_endless_jump_ctrl(GameLib& app, int num) {
    if (!has_flags(app, num, character_flag::jumps)) return;
    if (app.gchr_pyon_wait[num] > 0) {
        --app.gchr_pyon_wait[num];
        return;
    }
    if (is_odd_frame(app)) return;
    // During hops, these fields hold the hop's code, the current speed and the height, whatever
    // their names suggest.
    int &code = app.gchr_old_z[num], &speed = app.gchr_object_z[num], &height = app.gchr_z[num];
    const int start_speed = app.gchr_make_z[num];
    // Gravity acts before the move. With a start speed of 5 and a gravity of 1, the height changes
    // by 4, 3, 2, 1, 0, -1, -2, -3 and -4, so the character lands on the ninth step.
    speed -= SYSDAT::pyon_spd_tbl[hop_kind(code)].gravity;
    height += speed;
    if (height < 1) {
        height = 0;
        if (hops_left(code) == 0) {
            code = app.gchr_rot_add_frame_add[num] = 0;
        } else {
            speed = start_speed;  // the hops aren't counted here, so they never end
        }
    }
    // This delay follows each step of a hop, also in the air, so a larger value slows the whole
    // jump.
    app.gchr_pyon_wait[num] = app.gchr_pyon_wait_add[num];
}

void gchr_endless_puru_ctrl(GameLib& app, int num) {
    if (!has_flags(app, num, character_flag::shivers) || is_odd_frame(app)) return;
    app.gchr_add_pru[num] = app.gchr_add_pru[num] ? 0 : kShiverOffset;
}

void gchr_scale_wait_ctrl(GameLib& app, int num) {
    if (app.gchr_scale_wait_cnt[num] > 0) {
        --app.gchr_scale_wait_cnt[num];
        return;
    }
    // Width and height have separate step counts, so one can finish before the other. Neither has
    // a target value: the result is the start value plus the steps taken.
    add_animation_step(app.gchr_scaleW[num], app.gchr_scaleW_cnt[num], app.gchr_scaleW_add[num]);
    add_animation_step(app.gchr_scaleH[num], app.gchr_scaleH_cnt[num], app.gchr_scaleH_add[num]);
}

void gchr_color_wait_ctrl(GameLib& app, int num) {
    if (app.gchr_color_wait_cnt[num] > 0) {
        --app.gchr_color_wait_cnt[num];
        return;
    }
    add_animation_step(app.gchr_color[num], app.gchr_color_cnt[num], app.gchr_color_add[num]);
}

int gchr_endless_rotate_ctrl(GameLib& app, int num, int facing) {
    const bool is_forwards = has_flags(app, num, character_flag::spins_forwards);
    if (!is_forwards && !has_flags(app, num, character_flag::spins_backwards)) return facing;
    // The delay runs on every frame, but turns happen only on even ones. Delays of 2 and 3
    // therefore both give a turn every 4 frames.
    if (app.gchr_muki_cnt[num] > 0) {
        --app.gchr_muki_cnt[num];
    } else if (!is_odd_frame(app)) {
        app.gchr_muki[num] = static_cast<std::int8_t>(
            GetMukiHokan(app, num, app.gchr_muki[num], is_forwards ? 1 : -1));
        app.gchr_muki_cnt[num] = app.gchr_muki_add[num];
    }
    return app.gchr_muki[num];
}

bool IsOnLadder(const GameLib& app, int x, int y) {
    const int mx = x / kCellSize, my = y / kCellSize;
    // This test must come before the layers are read at the same cell.
    if (map_dat_height_get(app, mx, my) < 0) return false;
    const List<int> ladders = SYSDAT::ladderTbl[app.map_png_idx];
    // On converted maps, a pattern is an index into a table of quarter tiles, and one ladder
    // quarter is enough to make the whole cell a ladder. On other maps, the pattern itself is
    // looked up. Each layer has to be paired with its own table.
    const auto has_ladder = [&](int pattern, const auto& patterns) {
        if (!app.map_convert_flg) return pattern >= 0 && ladders.contains(pattern);
        if (pattern < 0 || pattern >= std::ssize(patterns)) return false;
        return std::ranges::any_of(patterns[pattern], [&](int quarter_tile) {
            return quarter_tile != -1 && ladders.contains(quarter_tile);
        });
    };
    // A ladder on a wall is stored in the layer above the wall.
    return has_ladder(app.map_ex_data[mx][my], app.map_dat_put_k_parts) ||
           has_ladder(app.map_ex_data2[mx][my], app.map_dat_put_k3_parts);
}

}  // namespace seirinki
