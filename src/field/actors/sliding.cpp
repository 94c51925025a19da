#include "data/tables/movement.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/steps.h"
#include "field/actors/warps.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the positions to try when a character slides along a wall. Each step length has its own
/// list.
const Table<SlideProbe>& slide_table(const GameLib& app) {
    constexpr int kRunning = 6, kOnWorldMap = 12;
    const int frames = app.sys->cel_move_cnt;
    return frames == kRunning      ? GDAT::nuru_chk_tbl_dash
           : frames == kOnWorldMap ? GDAT::nuru_chk_tbl_world
                                   : GDAT::nuru_chk_tbl_base;
}

constexpr bool is_mark(const SlideProbe& probe) { return probe.x == -1; }
constexpr bool ends_first_try(const SlideProbe& probe) { return probe.y == -2; }
constexpr bool ends_row(const SlideProbe& probe) { return probe.y == -1; }

bool may_slide(GameLib& app, int num, int facing) {
    if (app.sys->m_IsLockNuruMoveCheck) {
        app.sys->m_IsLockNuruMoveCheck = false;
        if (facing < 4) return false;
    }
    const bool follows_route = get(app, place::option_move_mode) == 0 && app.ply_next_pos_x != -1;
    return !follows_route && app.gchr_char_type[num] == kind::somebody &&
           !has(app, num, flag::knocked_back | flag::through_land) && app.worpWalkOld <= 0;
}

enum class Beside { shut, free, ends_search, ends_at_talker };

/// Whether the character can continue from a position beside the wall.
Beside try_spot(GameLib& app, int num, const Slide& slide) {
    const int facing = app.gchr_move_muki[num], unit = step_length(app);
    const Step ahead = facing < 4 ? step_towards(facing) : Step{0, 0};
    const Dot at = {slide.to.x + ahead.x * unit, slide.to.y + ahead.y * unit};
    if (!land_hit_chk(app, num, at.x, at.y, slide.facing)) return Beside::shut;
    const int other = squ_hit_chk(app, num, at.x, at.y);
    if (other < 0) return held_by_warp(app, num, at.x, at.y) ? Beside::ends_search : Beside::free;
    if (app.gchr_char_type[other] == kind::push_block || get(app, place::no_save_area)) {
        return Beside::ends_search;
    }
    if (app.gchr_image_num[other] != 1) return Beside::shut;
    const bool talker = app.gchr_char_type[other] == kind::townsperson &&
                        char_atr_chk(app, app.plyIdx, slide.facing, other);
    return talker ? Beside::ends_at_talker : Beside::ends_search;
}

}  // namespace

Slide chr_nuru_move_chk(GameLib& app, int num, int facing, int speed) {
    const int unit = step_length(app);
    if (unit == 0 || !may_slide(app, num, facing)) return {};
    const auto row = slide_table(app)[facing];
    const bool fast = speed > unit;
    Slide slide;
    bool free = false;
    // A fast character first tries to continue by a single unit.
    for (int i = fast ? 0 : 2; i + 1 < row.size(); ++i) {
        const SlideProbe probe = row[i], next = row[i + 1];
        if (!free) {
            slide.to = {on_grid(app.gchr_x[num] + probe.x, unit),
                        on_grid(app.gchr_y[num] + probe.y, unit)};
            slide.facing = probe.direction;
        }
        if (!free && i > 0) {
            const Beside spot = try_spot(app, num, slide);
            if (spot == Beside::ends_search) return {};
            if (spot == Beside::ends_at_talker) {
                slide.found = Slide::Found::talker;
                return slide;
            }
            free = spot == Beside::free;
        }
        if (!is_mark(next)) continue;
        if (ends_first_try(next)) {
            free = !blocked(app, mov_hit_chk(app, num, slide.to.x, slide.to.y, facing));
        }
        if (free) {
            slide.found = Slide::Found::yes;
            return slide;
        }
        if (ends_row(next)) return {};
        ++i;
    }
    return {};
}

}  // namespace seirinki
