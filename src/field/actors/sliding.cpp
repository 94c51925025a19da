/*
 * Finds a place beside an obstacle to which a blocked character can move instead. The step length
 * and the facing select a list of offsets, each offset becomes a target on the grid, and the first
 * target that is free or leads to a talker ends the search. The character itself isn't moved here:
 * the caller gets the target and the new facing, and applies them.
 */
#include <utility>

#include "data/tables/movement.h"
#include "field/actors/collisions.h"
#include "field/actors/followers.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "field/map/views.h"
#include "menu/walk_mode.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the positions to try when a character slides along a wall. Each step length has its own
/// list.
const Table<SlideProbe>& slide_table(const GameLib& app) {
    switch (app.sys->cel_move_cnt) {
        case frames_per_cell::running:
            return GDAT::nuru_chk_tbl_dash;
        case frames_per_cell::on_world_map:
            return GDAT::nuru_chk_tbl_world;
        default:
            return GDAT::nuru_chk_tbl_base;
    }
}

/// Whether an entry of the list is the special entry after a group of positions.
constexpr bool ends_group(const SlideProbe& probe) { return probe.x == -1; }

bool can_slide(const GameLib& app, int num) {
    const bool follows_route = taps_find_routes(app) && app.ply_next_pos_x != -1;
    return !follows_route && app.gchr_char_type[num] == character_type::person &&
           !has_flags(app, num, character_flag::knocked_back | character_flag::ignores_land) &&
           app.worpWalkOld <= 0;
}

// `blocked` rules out a single position and lets the search go on, while `ends_search` gives up
// the slide even if a later position would be free.
enum class SlideTest { blocked, free, ends_search, ends_at_talker };

/// Whether the character can continue from a position beside the wall.
SlideTest test_slide_position(GameLib& app, int num, const SlideResult& slide) {
    const int facing = app.gchr_move_muki[num], unit = step_length(app);
    // On a straight facing, the test looks one unit beyond the target, so a slide needs room to
    // walk on afterwards. With a unit of 4 and a character facing right, a target at x = 96 is
    // tested at x = 100. On diagonals the target itself is tested.
    const Direction ahead = is_diagonal(facing) ? Direction{0, 0} : direction_of(facing);
    const PixelPosition at = slide.target + unit * ahead;
    if (!land_hit_chk(app, num, at.x, at.y, slide.facing)) return SlideTest::blocked;
    const int other = squ_hit_chk(app, num, at.x, at.y);
    if (other < 0)
        return is_blocked_by_warp(app, num, at.x, at.y) ? SlideTest::ends_search : SlideTest::free;
    if (app.gchr_char_type[other] == character_type::push_block || get(app, saved::no_save_area)) {
        return SlideTest::ends_search;
    }
    if (app.gchr_image_num[other] != kLeaderImage) return SlideTest::blocked;
    const bool is_talker = app.gchr_char_type[other] == character_type::townsperson &&
                           char_atr_chk(app, app.plyIdx, slide.facing, other);
    return is_talker ? SlideTest::ends_at_talker : SlideTest::ends_search;
}

}  // namespace

SlideResult chr_nuru_move_chk(GameLib& app, int num, int facing, int speed) {
    const int unit = step_length(app);
    if (unit == 0) return {};
    // The collision test has set this if only characters that walk diagonally can slide here.
    const bool needs_diagonal = std::exchange(app.sys->m_IsLockNuruMoveCheck, false);
    // The flag is already cleared here, even if this line returns, so it doesn't carry over to the
    // next attempt.
    if ((needs_diagonal && !is_diagonal(facing)) || !can_slide(app, num)) return {};
    const auto slide_to = [&](const SlideProbe& probe) {
        // Rounding goes towards smaller coordinates on both sides. From x = 100 with a unit of 4,
        // an offset of 6 gives 104, but an offset of -6 gives 92.
        return SlideResult{.found = SlideResult::Found::yes,
                           .target = {round_down(app.gchr_x[num] + probe.x, unit),
                                      round_down(app.gchr_y[num] + probe.y, unit)},
                           .facing = probe.direction};
    };
    const auto probes = slide_table(app)[facing];
    if (speed > unit) {  // a fast character first tries to continue by a single unit
        constexpr int kStraightAhead = 0;
        const SlideResult ahead = slide_to(probes[kStraightAhead]);
        if (!is_blocked(app, mov_hit_chk(app, num, ahead.target.x, ahead.target.y, facing)))
            return ahead;
    }
    constexpr int kFirstPositionBesideWall = 2;
    // Entry 0 is used only for the test straight ahead, and entry 1 isn't tried at all.
    for (int i = kFirstPositionBesideWall; i < probes.size(); ++i) {
        // An x of -1 marks the end of a group, so no real position can have that offset.
        if (ends_group(probes[i])) continue;
        SlideResult slide = slide_to(probes[i]);
        switch (test_slide_position(app, num, slide)) {
            case SlideTest::free:
                return slide;
            case SlideTest::ends_at_talker:
                // The caller treats this as an obstacle and uses the slide's facing to look for
                // somebody to speak to.
                slide.found = SlideResult::Found::talker;
                return slide;
            case SlideTest::ends_search:
                return {};
            case SlideTest::blocked:
                break;
        }
    }
    return {};
}

}  // namespace seirinki
