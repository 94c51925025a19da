/*
 * Finds what a character touches or could touch at a place: other characters, boxes, flat objects
 * on the ground, warps, and the limits of the map or view. The searches share a few small filters
 * that drop the searcher itself, its partner, ghosts and dead entries, and then compare rectangles
 * in map pixels. Each search adds its own rules about height level, visibility and flat objects,
 * so two of them can give different answers for the same place. Most return a character number, or
 * -1 for nothing. Where several characters match, the scan direction decides which one wins.
 */
#include "field/actors/hits.h"

#include <algorithm>
#include <cstdlib>

#include "field/actors/behaviour.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/warps.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// `kAnyFacing` lies outside the facings 0 to 7 and makes `char_atr_chk` skip its range test.
// `kReach` is in pixels.
constexpr int kAnyFacing = 9999, kReach = 8, kScriptMargin = 120;

/// Whether every collision search ignores `other`, because it never blocks `num`.
bool left_out(const GameLib& app, int num, int other) {
    // `partner_of` returns -1 if there is no partner. That matches no character number, so the
    // comparison needs no extra check.
    return other == num || other == app.ply_act_num || other == partner_of(app) ||
           app.gchr_char_type[other] == kind::ghost || !gchr_chk_life(app, other);
}

// Scans from the highest number down and stops at the first match. Tests may therefore count their
// calls, as the border search in `gctrl_chr_idx_search_sub` does.
template <class Test>
int newest(const GameLib& app, Test test) {
    for (int n = app.eveChrCnt - 1; n >= 0; --n) {
        if (test(n)) return n;
    }
    return -1;
}

bool floats_on_water(const GameLib& app, int num) {
    const int mx = app.gchr_x[num] / kCell, my = app.gchr_y[num] / kCell;
    // The low 12 bits of a map cell hold its rank. Clamping to 0..299 keeps the lookup inside the
    // map array even if the character stands beyond the edge.
    const int rank = app.map_data[std::clamp(mx, 0, 299)][std::clamp(my, 0, 299)] & 0xfff;
    return rank >= bound(app, kWater) && rank <= bound(app, kSea);
}

// One common value is enough, at whichever position it occurs in the two height lists.
bool shares_a_level(const GameLib& app, int a, int b) {
    const auto& levels = app.gchr_height[b];
    return std::ranges::any_of(app.gchr_height[a], [&](int level) {
        return std::ranges::find(levels, level) != levels.end();
    });
}

// This works in one direction only: `other` can still collide with `num` unless it has the flag as
// well.
bool ignores(const GameLib& app, int num, int other) {
    return has(app, num, flag::ignores_one) && app.gchr_bur_chr[num] == other;
}

bool can_be_hit(const GameLib& app, int num, int other) {
    if (left_out(app, num, other) || ignores(app, num, other)) return false;
    // `left_out` already lets the player pass through the partner. This line does the same for the
    // partner, so that neither can block the other.
    if (num == partner_of(app) && other == app.plyIdx) return false;
    return in_view(app, other, app.gchr_x[other], app.gchr_y[other], kScriptMargin) &&
           !has(app, other, flag::hidden) && !(app.gchr_flg2[other] & flag2::no_collision);
}

/// Whether `num` collides with `other` at a point.
bool hit_at(const GameLib& app, int num, int other, Dot at, bool townsfolk_rules) {
    if (!body(app, other).holds(at)) return false;
    const int type = app.gchr_char_type[other];
    // Flat objects are decided here, before the level and water checks, so they stop only
    // townspeople, and only if the caller asks for those rules.
    if (lies_flat(type)) {
        return townsfolk_rules && app.gchr_char_type[num] == kind::townsperson;
    }
    // The flag on either of the two characters is enough to require a common level.
    const bool by_level = (app.gchr_flg2[num] | app.gchr_flg2[other]) & flag2::own_level_only;
    if (by_level && !shares_a_level(app, num, other)) return false;
    constexpr int kSolid = 3, kAirborne = 10;
    // A character without an image still blocks if it has one of these two types. With another
    // type, it blocks only while it isn't on water.
    return app.gchr_image_num[other] != 0 || type == kSolid || type == kAirborne ||
           !floats_on_water(app, other);
}

/// Returns the part of the map that a view shows.
Body view(const GameLib& app, int v) {
    return {app.v2_scr_x[v], app.v2_scr_y[v], app.v2_scr_put_dot_size_x[v],
            app.v2_scr_put_dot_size_y[v]};
}

/// Returns the view that shows a character, or -1.
int view_showing(const GameLib& app, int num) {
    const Body who = body(app, num);
    for (int v = 0; v <= get(app, place::split_view) && v < 2; ++v) {
        const Body area = view(app, v);
        // The area grows by one cell at the left and top only. The added width and height just
        // make up for the shifted corner, so the right and bottom edges stay where they are.
        if (Body{area.x - kCell, area.y - kCell, area.w + kCell, area.h + kCell}.overlaps(who)) {
            return v;
        }
    }
    return -1;
}

Dot middle(const Body& b) { return {b.x + b.w / 2, b.y + b.h / 2}; }

/// Whether a character that touches a flat object on the ground is close enough to use it. For the
/// player, only the inner part of the object counts.
bool reaches_flat_thing(const GameLib& app, int num, int other) {
    const Body thing = body(app, other);
    const Dot probe = {app.gchr_x[num] + kCell / 2, app.gchr_y[num] + kCell / 2};
    // Numbers 0 and 1 are the player and a possible partner. Other characters only need their
    // middle inside the object.
    if (num > 1) return thing.holds(probe);
    const Dot centre = middle(thing);
    // The parked airship can also be boarded from the cells around it.
    constexpr int kReach = 45;
    const bool ship = app.gchr_image_num[other] == image::airship;
    const int wide = ship ? kReach : thing.w / 2, high = ship ? kReach : thing.h / 2;
    // The strict comparison leaves out the edge itself: with a width of 40, a distance of 19
    // counts and 20 doesn't. `on_edge_of_flat_thing` covers the case of exactly 20.
    return std::abs(probe.x - centre.x) < wide && std::abs(probe.y - centre.y) < high;
}

/// Whether the player's middle is exactly on the edge of a flat object on the ground. This closes
/// the gap between two objects that are side by side.
bool on_edge_of_flat_thing(const GameLib& app, int num, int other) {
    const Body thing = body(app, other);
    const Dot centre = middle(thing);
    const int dx = std::abs(app.gchr_x[num] + kCell / 2 - centre.x);
    const int dy = std::abs(app.gchr_y[num] + kCell / 2 - centre.y);
    return (dx == thing.w / 2 && dy <= thing.h / 2) || (dy == thing.h / 2 && dx <= thing.w / 2);
}

}  // namespace

// Only numbers 0 and 1 can form a pair, and the partner is the one that the player doesn't control
// at the moment.
int partner_of(const GameLib& app) {
    const int other = app.ply_sub_num;
    return (other == 0 || other == 1) && other != app.plyIdx ? other : -1;
}

int chr_hit_chk_sub(const GameLib& app, int num, Dot at, const PointSearch& how) {
    if (app.gchr_flg2[num] & flag2::no_collision) return -1;
    // A character that paces is tested only against numbers 0 and 1, so it walks through the
    // others.
    const int first = 0, end = app.gchr_move_type[num] == movement::paces ? 2 : app.eveChrCnt;
    int found = -1;
    for (int n = first; n < end && found < 0; ++n) {
        if (n == how.ignored || !can_be_hit(app, num, n)) continue;
        if (hit_at(app, num, n, at, how.townsfolk_rules)) found = n;
    }
    if (found < 0) return -1;
    // The level and airship rules apply only to the lowest-numbered hit. If they reject it, the
    // result is -1 and the search doesn't go on to the next character. A character on `kNoFloor`
    // counts on every level.
    const int level = app.gchr_height[found][0];
    if (how.own_level && level != app.gchr_height[num][0] && level != kNoFloor) return -1;
    constexpr int kAirborne = 10;
    const bool flies = num == app.plyIdx && in_airship(app) && app.air_ship_ofy > 0;
    return flies && app.gchr_char_type[found] != kAirborne ? -1 : found;
}

// Compares whole bodies, with `num` placed at the given position. Unlike `chr_hit_chk_sub`, it
// checks neither levels, nor the view, nor the `no_collision` flag.
int chr_hit_chk2(GameLib& app, int num, int x, int y) {
    const Body mine = body_at(app, num, x, y);
    return newest(app, [&](int n) {
        return !left_out(app, num, n) && !has(app, n, flag::hidden) &&
               !lies_flat(app.gchr_char_type[n]) && mine.overlaps(body(app, n));
    });
}

// Treats both characters as exactly one cell, whatever the size of their bodies.
int chr_hit_chk3(GameLib& app, int num, int x, int y) {
    const Body cell = {x, y, kCell, kCell};
    return newest(app, [&](int n) {
        return !left_out(app, num, n) && !has(app, n, flag::hidden) &&
               !lies_flat(app.gchr_char_type[n]) &&
               cell.overlaps({app.gchr_x[n], app.gchr_y[n], kCell, kCell});
    });
}

int chr_box_hit_chk(GameLib& app, int num, int x, int y) {
    const Body cell = {x, y, kCell, kCell};
    return newest(app, [&](int n) {
        const int image = app.gchr_image_num[n];
        const bool box = image == 49 || image == 50 || (image >= 53 && image <= 56);
        // There is no test for `hidden` here, so hidden boxes are found too.
        return box && !left_out(app, num, n) &&
               cell.overlaps({app.gchr_x[n], app.gchr_y[n], kCell, kCell});
    });
}

// Returns the highest-numbered hit. Only with `flat_too` does the loop run to the end and count
// the hits in `squ_hit_cnt`; otherwise it returns at the first hit and the count stays 0.
int squ_hit_chk(GameLib& app, int num, int x, int y, bool flat_too) {
    app.squ_hit_cnt = 0;
    const Body mine = body_at(app, num, x, y);
    int found = -1;
    for (int n = app.eveChrCnt - 1; n >= 0; --n) {
        const bool flat = lies_flat(app.gchr_char_type[n]);
        if (left_out(app, num, n) || has(app, n, flag::hidden) || (flat && !flat_too)) continue;
        if (app.gchr_flg2[n] & flag2::no_collision) continue;  // such as companions
        if (!in_view(app, n, app.gchr_x[n], app.gchr_y[n])) continue;
        const int level = app.gchr_height[n][0];
        if (level != app.gchr_height[num][0] && level != kNoFloor) continue;
        // A flat object takes up a full cell here, even if its own body has another size.
        const Body other = flat ? Body{app.gchr_x[n], app.gchr_y[n], kCell, kCell} : body(app, n);
        // An overlap of one pixel on any side doesn't count.
        if (!Body{mine.x + 1, mine.y + 1, mine.w - 2, mine.h - 2}.overlaps(other)) continue;
        if (found < 0) found = n;
        if (!flat_too) return found;
        ++app.squ_hit_cnt;
    }
    return found;
}

// Extends the body of `num` by `size` pixels towards `facing`, or to all sides if `facing` isn't 0
// to 7. Example: a body at x 100 with width 30 and size 8, extended to the right, ends at 137. A
// target that starts at 136 is in range, one at 137 isn't.
bool chr_wid_range_chk(const GameLib& app, int num, int other, int facing, int size) {
    const Step towards = step_towards(facing);
    const bool all = facing < 0 || facing > 7;
    const Body mine = body(app, num), trg = body(app, other);
    const int left = mine.x - (all || towards.x < 0 ? size : 0);
    const int right = mine.x + mine.w - 1 + (all || towards.x > 0 ? size : 0);
    const int top = mine.y - (all || towards.y < 0 ? size : 0);
    const int bottom = mine.y + mine.h - 1 + (all || towards.y > 0 ? size : 0);
    return left < trg.x + trg.w - 1 && trg.x < right && top < trg.y + trg.h - 1 && trg.y < bottom;
}

bool char_atr_chk(const GameLib& app, int num, int facing, int other) {
    if (app.gchr_act_cnt[num]) return false;
    // The height list has an entry for each of four directions, so facings 4 to 7 reuse entries 0
    // to 3: facing 5 reads entry 1. Each character is looked up by its own facing.
    const int mine = app.gchr_height[num][app.gchr_muki[num] & 3];
    const int theirs = app.gchr_height[other][app.gchr_muki[other] & 3];
    return mine == theirs &&
           (facing == kAnyFacing || chr_wid_range_chk(app, num, other, facing, kReach));
}

// Returns the number of the character if it is near and 0 if not, so a result of 0 never means
// "near".
int rinsetu_chk(const GameLib& app, int num, int size) {
    const int dx = std::abs(app.gchr_x[app.plyIdx] - app.gchr_x[num]);
    const int dy = std::abs(app.gchr_y[app.plyIdx] - app.gchr_y[num]);
    return dx <= size && dy <= size ? num : 0;
}

int across_table(const GameLib& app) {
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const int special = app.gchr_spc_type[num];
        if ((special == 1 || special == 2) && gchr_chk_life(app, num) &&
            rinsetu_chk(app, num, kCell))
            return num;
    }
    return -1;
}

bool map_over_chk(const GameLib& app, int num, int mx, int my) {
    // If a view shows the character, the scroll range of that view is the limit instead of the map
    // size. The maximum is exclusive in both cases.
    const int v = view_showing(app, num);
    if (v < 0) return mx < 0 || my < 0 || mx >= app.map_size_x || my >= app.map_size_y;
    return mx < app.v2_scr_min_x[v] / kCell || mx >= app.v2_scr_max_x[v] / kCell ||
           my < app.v2_scr_min_y[v] / kCell || my >= app.v2_scr_max_y[v] / kCell;
}

bool in_view(const GameLib& app, int num, int x, int y, int margin) {
    if (has(app, num, flag::always_seen) || num == app.ply_act_num) return true;
    if (num < 2 && get(app, place::no_save_area)) return true;
    Body who = body_at(app, num, x, y);
    // A body without width would overlap nothing, so it is treated as one cell.
    if (who.w < 1) who.w = who.h = kCell;
    const int m = margin + kCell;
    for (int v = 0; v <= get(app, place::split_view) && v < 2; ++v) {
        const Body area = view(app, v);
        // The left and top edges move out by the margin plus one cell, the right and bottom edges
        // by the margin alone.
        if (Body{area.x - m, area.y - m, area.w + margin + m, area.h + margin + m}.overlaps(who)) {
            return true;
        }
    }
    return false;
}

int gctrl_chr_idx_search_sub(GameLib& app, int num, int x, int y, const BlockSearch& how) {
    int warp = how.no_warps ? -1 : gctrl_worp_hit_chk(app, num, x, y);
    if (warp >= 0) {
        if (app.gchr_char_type[num] == kind::townsperson) warp = kOffLimits;
        // This kind of warp wins over every character, so the search below is skipped and
        // `worp_ret` isn't set.
        if (isAirShipWorpType(app)) return warp;
    }
    Body mover = body_at(app, num, x, y);
    if (how.point_only) mover.w = mover.h = 1;
    // The middle comes from where the character stands now, not from `x` and `y`. Travelling
    // floors and flat objects are thus judged by the current position, other characters by the
    // requested one.
    const Dot centre = middle(body(app, num));
    const auto candidate = [&](int n) {
        return n != num && n != app.ply_act_num && n != app.worp_chr_idx && gchr_chk_life(app, n) &&
               !has(app, n, flag::hidden) && app.gchr_char_type[n] != kind::ghost;
    };
    const auto hit = [&](int n) {
        if (!candidate(n)) return false;
        if (app.gchr_move_type[n] == movement::travels) return body(app, n).holds(centre);
        if (lies_flat(app.gchr_char_type[n])) return reaches_flat_thing(app, num, n);
        return mover.overlaps(body(app, n));
    };
    int found = -1;
    if (how.oldest_first) {
        for (int n = 0; n < app.eveChrCnt && found < 0; ++n) found = hit(n) ? n : -1;
    } else {
        found = newest(app, hit);
    }
    if (found < 0 && num < 2) {
        // On the border between two objects, the second one that is found counts.
        int edges = 0;
        // The counter only advances for objects that pass the other tests. If just one object has
        // the player on its edge, nothing is found.
        const int last = newest(app, [&](int n) {
            return candidate(n) && lies_flat(app.gchr_char_type[n]) &&
                   on_edge_of_flat_thing(app, num, n) && ++edges == 2;
        });
        found = last;
    }
    // If a flat object covers a whole warp, the object is found instead of the warp, even at the
    // edges of the warp.
    if (found < 0 && warp >= 0 && warp == app.worp_chr_idx) {
        found = newest(app, [&](int n) {
            return candidate(n) && lies_flat(app.gchr_char_type[n]) &&
                   body(app, n).covers(body(app, warp));
        });
    }
    // A character or object takes precedence over the warp. `worp_ret` is set only if the warp
    // itself is the result.
    if (found >= 0) return found;
    if (warp != -1) app.worp_ret = 1;
    return warp;
}

}  // namespace seirinki
