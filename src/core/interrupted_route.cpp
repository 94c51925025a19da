#include "core/interrupted_route.h"

#include <cstdlib>

#include "core/host_state.h"
#include "field/actors/frame.h"
#include "field/actors/press_buffer.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "script/message.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

int departure_count(const GameLib& app) {
    const auto& runs = app.sys->host->phase_run_counts;
    return runs[kPhaseMapLoad] + runs[kPhaseBattleStart];
}

PixelPosition leader_centre(const GameLib& app) {
    return {app.gchr_x[app.plyIdx] + kCellSize / 2, app.gchr_y[app.plyIdx] + kCellSize / 2};
}

/// Whether the party is still where the scene stopped it, or a few steps further along its route. A
/// party that the scene has sent back must not walk on, because it would only trigger the same
/// scene again.
bool is_still_on_route(const GameLib& app, const InterruptedRoute& route) {
    constexpr int kMaxDistance = 4 * kCellSize, kTolerance = kCellSize / 4;
    const auto distance = [](int x, int y) { return std::abs(x) + std::abs(y); };
    const PixelPosition position = leader_centre(app);
    const int moved_distance = distance(position.x - route.stop_x, position.y - route.stop_y);
    const int planned_distance = distance(route.goal_x - route.stop_x, route.goal_y - route.stop_y);
    const int remaining_distance = distance(route.goal_x - position.x, route.goal_y - position.y);
    return moved_distance <= kMaxDistance &&
           moved_distance + remaining_distance <= planned_distance + kTolerance &&
           remaining_distance > kCellSize;
}

/// Whether the character or object that was clicked is the one that speaks now. An object that lies
/// on the ground, such as a plate, only counts once the leader has reached it, because it may also
/// speak when a companion steps on it.
bool is_target_speaking(const GameLib& app, const TapTarget& target) {
    const int speaker = get(app, saved::event_target);
    return target.character == speaker && (!is_flat_object(app.gchr_char_type[speaker]) ||
                                           body(app, speaker).overlaps(body(app, app.plyIdx)));
}

}  // namespace

void interrupt_route(GameLib& app) {
    InterruptedRoute& interrupted = app.sys->host->interrupted_route;
    const TapTarget target = walk_target(app);
    const bool clicked = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (clicked && !is_target_speaking(app, target)) {
        const RouteWork& route = app.sys->route;
        const PixelPosition from = leader_centre(app);
        interrupted = {.target = target,
                       .goal_x = route.target_x,
                       .goal_y = route.target_y,
                       .stop_x = from.x,
                       .stop_y = from.y,
                       .guide_step = get(app, saved::guide_step),
                       .departure_count = departure_count(app)};
    }
    const bool needs_player =
        app.scr_msg_wait == kWaitForChoice || app.scr_msg_wait == kWaitForFeature;
    if (needs_player || app.joy & kDirections || !is_still_on_route(app, interrupted))
        interrupted = {};
    // A new touch now advances the text. It doesn't start a walk, however long the finger stays
    // down.
    if (app.sys->touch_start().is_set()) app.sys->nowTapMoveCancelArea = true;
    cancel_tap_walk(app);
}

void resume_interrupted_route(GameLib& app) {
    InterruptedRoute& route = app.sys->host->interrupted_route;
    if (!route.target) return;
    const bool advances_text = app.joy & kSelect || app.sys->nowTapMoveCancelArea;
    const bool taps = app.sys->touch_start().is_set() && !advances_text;
    const bool has_other_input = (app.joy | app.joyTrg) & ~kSelect || taps;
    if (has_other_input || departure_count(app) != route.departure_count ||
        get(app, saved::guide_step) != route.guide_step) {
        route = {};
        return;
    }
    if (advances_text || ignores_taps(app) || !has_arrived(app, app.plyIdx)) return;
    restart_tap_walk(app, {route.goal_x, route.goal_y}, *route.target);
    route = {};
}

}  // namespace seirinki
