#include "field/actors/collisions.h"

#include <algorithm>
#include <cstdlib>

#include "field/actors/behaviour.h"
#include "field/actors/current_ride.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "field/map/map_file.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kAnyFacing = 9999, kTalkReach = 8, kCollisionMargin = 120;

/// Whether every collision search ignores `other`, because it never blocks `num`.
bool is_excluded(const GameLib& app, int num, int other) {
    return other == num || other == app.ply_act_num || other == second_player(app) ||
           app.gchr_char_type[other] == character_type::intangible || !gchr_chk_life(app, other);
}

template <class Test>
int find_last_character(const GameLib& app, Test test) {
    for (int n = app.eveChrCnt - 1; n >= 0; --n) {
        if (test(n)) return n;
    }
    return -1;
}

bool is_box_or_switch(int image) {
    return image == image::fine_box || image == image::open_fine_box ||
           (image >= image::plain_box && image <= image::switch_on);
}

bool is_on_water(const GameLib& app, int num) {
    const int mx = app.gchr_x[num] / kCellSize, my = app.gchr_y[num] / kCellSize;
    const int terrain =
        app.map_data[std::clamp(mx, 0, kMaxMapSize - 1)][std::clamp(my, 0, kMaxMapSize - 1)] &
        kTerrainBits;
    return terrain >= terrain_bound(app, kWater) && terrain <= terrain_bound(app, kSea);
}

bool shares_a_level(const GameLib& app, int a, int b) {
    const auto& levels = app.gchr_height[b];
    return std::ranges::any_of(app.gchr_height[a], [&](int level) {
        return std::ranges::find(levels, level) != levels.end();
    });
}

/// Whether a character is on the same level as `num`, or has no level. Only compares the levels at
/// their upper left corners.
bool is_on_level_of(const GameLib& app, int other, int num) {
    constexpr int kUpperLeft = 0;
    const int level = app.gchr_height[other][kUpperLeft];
    return level == app.gchr_height[num][kUpperLeft] || level == kNoFloor;
}

bool ignores_character(const GameLib& app, int num, int other) {
    return has_flags(app, num, character_flag::ignores_character) && app.gchr_bur_chr[num] == other;
}

bool can_collide(const GameLib& app, int num, int other) {
    if (is_excluded(app, num, other) || ignores_character(app, num, other)) return false;
    if (num == second_player(app) && other == app.plyIdx) return false;
    return is_in_view(app, other, app.gchr_x[other], app.gchr_y[other], kCollisionMargin) &&
           !has_flags(app, other, character_flag::hidden) &&
           !has_flags2(app, other, character_flag2::no_collision);
}

/// Whether `num` collides with `other` at a point.
bool collides_at(const GameLib& app, int num, int other, PixelPosition at,
                 bool flat_blocks_townspeople) {
    if (!body(app, other).contains(at)) return false;
    const int type = app.gchr_char_type[other];
    if (is_flat_object(type)) {
        return flat_blocks_townspeople && app.gchr_char_type[num] == character_type::townsperson;
    }
    const bool by_level =
        (app.gchr_flg2[num] | app.gchr_flg2[other]) & character_flag2::collides_on_own_level;
    if (by_level && !shares_a_level(app, num, other)) return false;
    const bool blocks_anywhere = app.gchr_image_num[other] != 0 || type == character_type::solid ||
                                 type == character_type::airborne_obstacle;
    return blocks_anywhere || !is_on_water(app, other);  // others only block on land
}

/// Returns the part of the map that a view shows.
PixelRect view_area(const GameLib& app, int v) {
    return {app.v2_scr_x[v], app.v2_scr_y[v], app.v2_scr_put_dot_size_x[v],
            app.v2_scr_put_dot_size_y[v]};
}

/// Returns the part of the map that a view shows, enlarged by `margin` pixels, and by a cell more
/// to the left and at the top.
PixelRect enlarged_view_area(const GameLib& app, int v, int margin = 0) {
    const PixelRect area = view_area(app, v);
    const int upper_left_margin = margin + kCellSize;
    return {area.x - upper_left_margin, area.y - upper_left_margin,
            area.w + upper_left_margin + margin, area.h + upper_left_margin + margin};
}

int number_of_views(const GameLib& app) { return get(app, saved::split_view) ? 2 : 1; }

/// Returns the view that shows a character, or -1.
int view_showing(const GameLib& app, int num) {
    for (int v = 0; v < number_of_views(app); ++v) {
        if (enlarged_view_area(app, v).overlaps(body(app, num))) return v;
    }
    return -1;
}

/// Whether a character that touches a flat object on the ground is close enough to use it. For the
/// player, only the inner part of the object counts.
bool reaches_flat_object(const GameLib& app, int num, int other) {
    const PixelRect object = body(app, other);
    const PixelPosition probe = {app.gchr_x[num] + kCellSize / 2, app.gchr_y[num] + kCellSize / 2};
    if (!is_player_slot(num)) return object.contains(probe);
    const PixelPosition centre = object.centre();
    // The parked airship can also be boarded from the cells around it.
    constexpr int kReach = 45;
    const bool is_airship = app.gchr_image_num[other] == image::airship;
    const int half_width = is_airship ? kReach : object.w / 2,
              half_height = is_airship ? kReach : object.h / 2;
    return std::abs(probe.x - centre.x) < half_width && std::abs(probe.y - centre.y) < half_height;
}

/// Whether the player's middle is exactly on the edge of a flat object on the ground. This closes
/// the gap between two objects that are side by side.
bool is_on_edge_of_flat_object(const GameLib& app, int num, int other) {
    const PixelRect object = body(app, other);
    const PixelPosition centre = object.centre();
    const int dx = std::abs(app.gchr_x[num] + kCellSize / 2 - centre.x);
    const int dy = std::abs(app.gchr_y[num] + kCellSize / 2 - centre.y);
    return (dx == object.w / 2 && dy <= object.h / 2) || (dy == object.h / 2 && dx <= object.w / 2);
}

}  // namespace

int second_player(const GameLib& app) {
    const int other = app.ply_sub_num;
    return (other == 0 || other == 1) && other != app.plyIdx ? other : -1;
}

int chr_hit_chk_sub(const GameLib& app, int num, PixelPosition at, const PointHitOptions& options) {
    if (has_flags2(app, num, character_flag2::no_collision)) return -1;
    // A character that turns around at obstacles only collides with the party.
    const int end =
        app.gchr_move_type[num] == movement::turns_around ? kPlayerSlots : app.eveChrCnt;
    int found = -1;
    for (int n = 0; n < end && found < 0; ++n) {
        if (n == options.ignored_character || !can_collide(app, num, n)) continue;
        if (collides_at(app, num, n, at, options.flat_blocks_townspeople)) found = n;
    }
    if (found < 0) return -1;
    if (options.same_level_only && !is_on_level_of(app, found, num)) return -1;
    const bool flies = num == app.plyIdx && in_airship(app) && app.air_ship_ofy > 0;
    const bool flies_over = flies && app.gchr_char_type[found] != character_type::airborne_obstacle;
    return flies_over ? -1 : found;
}

int chr_hit_chk2(GameLib& app, int num, int x, int y) {
    const PixelRect own_body = body_at(app, num, x, y);
    return find_last_character(app, [&](int n) {
        return !is_excluded(app, num, n) && !has_flags(app, n, character_flag::hidden) &&
               !is_flat_object(app.gchr_char_type[n]) && own_body.overlaps(body(app, n));
    });
}

int chr_hit_chk3(GameLib& app, int num, int x, int y) {
    const PixelRect cell = {x, y, kCellSize, kCellSize};
    return find_last_character(app, [&](int n) {
        return !is_excluded(app, num, n) && !has_flags(app, n, character_flag::hidden) &&
               !is_flat_object(app.gchr_char_type[n]) &&
               cell.overlaps({app.gchr_x[n], app.gchr_y[n], kCellSize, kCellSize});
    });
}

int chr_box_hit_chk(GameLib& app, int num, int x, int y) {
    const PixelRect cell = {x, y, kCellSize, kCellSize};
    return find_last_character(app, [&](int n) {
        return is_box_or_switch(app.gchr_image_num[n]) && !is_excluded(app, num, n) &&
               cell.overlaps({app.gchr_x[n], app.gchr_y[n], kCellSize, kCellSize});
    });
}

int squ_hit_chk(GameLib& app, int num, int x, int y, bool include_flat) {
    const PixelRect own_body = body_at(app, num, x, y);
    // An overlap of one pixel on any side doesn't count.
    const PixelRect inner_body = {own_body.x + 1, own_body.y + 1, own_body.w - 2, own_body.h - 2};
    const auto is_overlapped = [&](int n) {
        const bool is_flat = is_flat_object(app.gchr_char_type[n]);
        const bool can_be_found =
            !is_excluded(app, num, n) && !has_flags(app, n, character_flag::hidden) &&
            !has_flags2(app, n, character_flag2::no_collision) && (include_flat || !is_flat);
        if (!can_be_found || !is_in_view(app, n, app.gchr_x[n], app.gchr_y[n])) return false;
        const PixelRect other =
            is_flat ? PixelRect{app.gchr_x[n], app.gchr_y[n], kCellSize, kCellSize} : body(app, n);
        return is_on_level_of(app, n, num) && inner_body.overlaps(other);
    };
    app.squ_hit_cnt = 0;
    for (int n = 0; include_flat && n < app.eveChrCnt; ++n) app.squ_hit_cnt += is_overlapped(n);
    return find_last_character(app, is_overlapped);
}

bool chr_wid_range_chk(const GameLib& app, int num, int other, int facing, int size) {
    const Direction towards = direction_of(facing);
    const bool all_sides = !is_facing(facing);
    const auto reach = [&](bool is_ahead) { return all_sides || is_ahead ? size : 0; };
    const PixelRect own_body = body(app, num), target_body = body(app, other);
    const int left = own_body.x - reach(towards.x < 0);
    const int right = own_body.x + own_body.w - 1 + reach(towards.x > 0);
    const int top = own_body.y - reach(towards.y < 0);
    const int bottom = own_body.y + own_body.h - 1 + reach(towards.y > 0);
    return left < target_body.x + target_body.w - 1 && target_body.x < right &&
           top < target_body.y + target_body.h - 1 && target_body.y < bottom;
}

bool char_atr_chk(const GameLib& app, int num, int facing, int other) {
    if (app.gchr_act_cnt[num]) return false;
    // Compare the levels at one corner of each character: the one with the number of its facing.
    const int own_level = app.gchr_height[num][straight_facing(app.gchr_muki[num])];
    const int other_level = app.gchr_height[other][straight_facing(app.gchr_muki[other])];
    return own_level == other_level &&
           (facing == kAnyFacing || chr_wid_range_chk(app, num, other, facing, kTalkReach));
}

int rinsetu_chk(const GameLib& app, int num, int size) {
    const int dx = std::abs(app.gchr_x[app.plyIdx] - app.gchr_x[num]);
    const int dy = std::abs(app.gchr_y[app.plyIdx] - app.gchr_y[num]);
    return dx <= size && dy <= size ? num : 0;
}

int character_across_table(const GameLib& app) {
    const auto talks_across_table = [&](int num) {  // see `CharacterRecord::special`
        return app.gchr_spc_type[num] == 1 || app.gchr_spc_type[num] == 2;
    };
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (talks_across_table(num) && gchr_chk_life(app, num) && rinsetu_chk(app, num, kCellSize))
            return num;
    }
    return -1;
}

bool map_over_chk(const GameLib& app, int num, int mx, int my) {
    const int v = view_showing(app, num);
    if (v < 0) return mx < 0 || my < 0 || mx >= app.map_size_x || my >= app.map_size_y;
    return mx < app.v2_scr_min_x[v] / kCellSize || mx >= app.v2_scr_max_x[v] / kCellSize ||
           my < app.v2_scr_min_y[v] / kCellSize || my >= app.v2_scr_max_y[v] / kCellSize;
}

bool is_in_view(const GameLib& app, int num, int x, int y, int margin) {
    if (has_flags(app, num, character_flag::always_visible) || num == app.ply_act_num) return true;
    if (is_player_slot(num) && get(app, saved::no_save_area)) return true;
    PixelRect character_body = body_at(app, num, x, y);
    if (character_body.w < 1) character_body.w = character_body.h = kCellSize;
    for (int v = 0; v < number_of_views(app); ++v) {
        if (enlarged_view_area(app, v, margin).overlaps(character_body)) return true;
    }
    return false;
}

namespace {

/// Searches for what a character touches at a position.
class TouchSearch {
  public:
    TouchSearch(const GameLib& game, int character, int x, int y, bool point_only)
        : app(game), num(character), mover(body_at(game, character, x, y)) {
        if (point_only) mover.w = mover.h = 1;
    }

    int find_touched(bool lowest_number_first) const {
        const auto touches = [&](int n) { return is_touched(n); };
        if (!lowest_number_first) return find_last_character(app, touches);
        for (int n = 0; n < app.eveChrCnt; ++n) {
            if (is_touched(n)) return n;
        }
        return -1;
    }

    /// Returns the second of two flat objects if the character is on the border between them, or
    /// -1.
    int find_at_border() const {
        bool has_first = false;
        for (int n = app.eveChrCnt - 1; n >= 0; --n) {
            if (!is_flat_candidate(n) || !is_on_edge_of_flat_object(app, num, n)) continue;
            if (has_first) return n;
            has_first = true;
        }
        return -1;
    }

    /// Returns a flat object that covers a whole warp, or -1.
    int find_over_warp(int warp_character) const {
        return find_last_character(app, [&](int n) {
            return is_flat_candidate(n) && body(app, n).covers(body(app, warp_character));
        });
    }

  private:
    bool is_candidate(int n) const {
        return n != num && n != app.ply_act_num && n != app.worp_chr_idx && is_present(app, n) &&
               app.gchr_char_type[n] != character_type::intangible;
    }
    bool is_flat_candidate(int n) const {
        return is_candidate(n) && is_flat_object(app.gchr_char_type[n]);
    }
    bool is_touched(int n) const {
        if (!is_candidate(n)) return false;
        if (app.gchr_move_type[n] == movement::floor)
            return body(app, n).contains(body(app, num).centre());
        if (is_flat_object(app.gchr_char_type[n])) return reaches_flat_object(app, num, n);
        return mover.overlaps(body(app, n));
    }

    const GameLib& app;
    const int num;
    PixelRect mover;
};

/// Returns the warp character if `num` touches a warp, `kForbiddenWarp` for townspeople, or -1 if
/// there is no warp.
int touched_warp(GameLib& app, int num, int x, int y) {
    const int warp = gctrl_worp_hit_chk(app, num, x, y);
    if (warp < 0) return -1;
    return app.gchr_char_type[num] == character_type::townsperson ? kForbiddenWarp : warp;
}

}  // namespace

int gctrl_chr_idx_search_sub(GameLib& app, int num, int x, int y, const TouchOptions& options) {
    const int warp = options.ignores_warps ? -1 : touched_warp(app, num, x, y);
    const bool has_warp = warp != -1;
    if (has_warp && isAirShipWorpType(app)) return warp;
    const TouchSearch search(app, num, x, y, options.point_only);
    int found = search.find_touched(options.lowest_number_first);
    if (found < 0 && is_player_slot(num)) found = search.find_at_border();
    // If a flat object covers a whole warp, the object is found instead of the warp, even at the
    // edges of the warp.
    if (found < 0 && has_warp && warp != kForbiddenWarp) found = search.find_over_warp(warp);
    if (found >= 0) return found;
    if (has_warp) app.worp_ret = 1;  // the result is a warp (see `ground_object_responds`)
    return warp;
}

}  // namespace seirinki
