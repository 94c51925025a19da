#include "core/interrupted_way.h"

#include <cstdlib>

#include "core/host_work.h"
#include "field/actors/frame.h"
#include "field/actors/presses.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "script/message.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

int departures(const GameLib& app) {
    const auto& runs = app.sys->host->phase_runs;
    return runs[kPhaseMapLoad] + runs[kPhaseBattleStart];
}

Dot middle_of_leader(const GameLib& app) {
    return {app.gchr_x[app.plyIdx] + kCell / 2, app.gchr_y[app.plyIdx] + kCell / 2};
}

/// Whether the party is still where the scene stopped it, or a few steps further along its route. A
/// party that the scene has sent back must not walk on, because it would only trigger the same
/// scene again.
bool still_on_way(const GameLib& app, const InterruptedWay& way) {
    constexpr int kFewSteps = 4 * kCell, kPartOfStep = kCell / 4;
    const auto steps = [](int x, int y) { return std::abs(x) + std::abs(y); };
    const Dot at = middle_of_leader(app);
    const int moved = steps(at.x - way.from_x, at.y - way.from_y);
    const int before = steps(way.wish_x - way.from_x, way.wish_y - way.from_y);
    const int left = steps(way.wish_x - at.x, way.wish_y - at.y);
    return moved <= kFewSteps && moved + left <= before + kPartOfStep && left > kCell;
}

/// Whether the character or object that was clicked is the one that speaks now. An object that lies
/// on the ground, such as a plate, only counts once the leader has reached it, because it may also
/// speak when a companion steps on it.
bool has_answered(const GameLib& app, int target) {
    const bool lies =
        target > 0 && target < kFieldCharacters && lies_flat(app.gchr_char_type[target]);
    const bool reached = !lies || body(app, target).overlaps(body(app, app.plyIdx));
    return target == get(app, place::event_target) && reached;
}

}  // namespace

void interrupt_way(GameLib& app) {
    InterruptedWay& way = app.sys->host->way;
    const int target = app.ply_next_talk_id;
    const bool clicked = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (clicked && !has_answered(app, target)) {
        const RouteWork& route = app.sys->route;
        const Dot from = middle_of_leader(app);
        way = {target,         route.wish_x, route.wish_y,
               from.x,         from.y,       get(app, place::guide_step),
               departures(app)};
    }
    const bool acts = app.scr_msg_wait == kForChoice || app.scr_msg_wait == kForFeature;
    if (acts || app.joy & kDirections || !still_on_way(app, way)) way = {};
    // A new touch now advances the text. It doesn't start a walk, however long the finger stays
    // down.
    if (app.sys->came_down().there()) app.sys->nowTapMoveCancelArea = true;
    forget_tap(app);
}

void take_up_way(GameLib& app) {
    InterruptedWay& way = app.sys->host->way;
    if (way.target == 0) return;
    const bool reads = app.joy & kSelect || app.sys->nowTapMoveCancelArea;
    const bool taps = app.sys->came_down().there() && !reads;
    const bool acts = (app.joy | app.joyTrg) & ~kSelect || taps;
    if (acts || departures(app) != way.departures || get(app, place::guide_step) != way.advice) {
        way = {};
        return;
    }
    if (reads || refuses_taps(app) || !arrived(app, app.plyIdx)) return;
    walk_on_to(app, {way.wish_x, way.wish_y}, way.target);
    way = {};
}

}  // namespace seirinki
