#include "field/actors/rails.h"

#include <algorithm>
#include <cmath>

#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kNoRail = -1;
constexpr float kRailScale = 10'000;  ///< saves contain the progress as a multiple of this

const std::vector<RailMoveData>& rails(const GameLib& app) { return app.sys->RailMoveDataTbl; }

/// Returns the rail that begins at the player's position, or `kNoRail`.
int GetOnRailMoveData(const GameLib& app) {
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx], tolerance = step_length(app);
    if (x % kCellSize != 0 || y % kCellSize > tolerance) return kNoRail;
    const auto found = std::ranges::find_if(rails(app), [&](const RailMoveData& rail) {
        return rail.IsOn(x / kCellSize, y / kCellSize);
    });
    return found == rails(app).end() ? kNoRail : static_cast<int>(found - rails(app).begin());
}

/// Returns the direction keys that the player holds, or else those towards a tapped place.
std::int64_t requested_keys(GameLib& app) {
    return app.joy & kDirections ? app.joy & kDirections : ply_next_pos_key_get(app);
}

Vec2 rail_position(const GameLib& app) {
    const RailMoveData& rail = rails(app)[app.rail];
    return rail.src + (rail.dst - rail.src) * app.rail_progress;
}

/// Whether the party is no longer on its rail, because a scene or a warp has moved it.
bool is_off_rail(const GameLib& app) {
    constexpr float kMaxDistance = kCellSize / 2;
    const Vec2 at = rail_position(app);
    return std::abs(at.x - static_cast<float>(app.gchr_x[app.plyIdx])) > kMaxDistance ||
           std::abs(at.y - static_cast<float>(app.gchr_y[app.plyIdx])) > kMaxDistance;
}

/// Moves the party to its place on the rail.
void SetPosRailMove(GameLib& app) {
    const Vec2 at = rail_position(app);
    set_character_position(app, app.plyIdx, static_cast<int>(at.x), static_cast<int>(at.y));
}

void store_rail(GameLib& app) {
    set(app, saved::rail_id, app.rail + 1);
    set(app, saved::rail_progress, static_cast<int>(std::lround(app.rail_progress * kRailScale)));
}

enum class RailDirection { forward, back };

void glide_on_rail(GameLib& app, RailDirection direction) {
    constexpr float kSpeedFactor = 1.5F;  // faster than walking
    const RailMoveData& rail = rails(app)[app.rail];
    const bool is_forward = direction == RailDirection::forward;
    const float step =
        rail.dist > 0 ? kSpeedFactor * static_cast<float>(step_length(app)) / rail.dist : 1;
    app.rail_progress = std::clamp(app.rail_progress + (is_forward ? step : -step), 0.0F, 1.0F);
    SetPosRailMove(app);
    const int facing = is_forward ? rail.vecF : rail.vecB;
    if (is_facing(facing)) set_facing(app, app.plyIdx, facing);
    app.is_moving_on_rail = true;
    store_rail(app);
}

void get_off_rail(GameLib& app) {
    app.rail = kNoRail;
    app.rail_progress = 0;
    chr_height_set(app, app.plyIdx);
    store_rail(app);
}

}  // namespace

bool UpdateRailMove(GameLib& app) {
    if (rails(app).empty()) return false;
    const std::int64_t keys = requested_keys(app);
    const int rail_here = GetOnRailMoveData(app);
    const auto wants_forward = [&](int rail) { return (keys & rails(app)[rail].keyF) != 0; };
    const auto wants_back = [&](int rail) { return (keys & rails(app)[rail].keyB) != 0; };
    if (rail_here != kNoRail && wants_forward(rail_here)) {
        app.rail = rail_here;
        app.rail_progress = 0;
        glide_on_rail(app, RailDirection::forward);
        return true;
    }
    if (app.rail != kNoRail && is_off_rail(app)) get_off_rail(app);
    if (app.rail == kNoRail) return false;
    // Where a rail begins, the party gets off by moving in any direction other than the rail's.
    if (rail_here != kNoRail && keys) {
        get_off_rail(app);
        return false;
    }
    if (wants_forward(app.rail)) glide_on_rail(app, RailDirection::forward);
    if (wants_back(app.rail)) glide_on_rail(app, RailDirection::back);
    return true;
}

void LoadRailMode(GameLib& app) {
    const int rail = get(app, saved::rail_id) - 1;
    if (rail < 0 || rail >= std::ssize(rails(app))) return get_off_rail(app);
    app.rail = rail;
    app.rail_progress =
        std::clamp(static_cast<float>(get(app, saved::rail_progress)) / kRailScale, 0.0F, 1.0F);
    if (is_off_rail(app)) return get_off_rail(app);
    SetPosRailMove(app);
}

}  // namespace seirinki
