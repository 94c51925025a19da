/*
 * Decides what covers the screen while a map is entered and when that cover is removed.
 * checkMapInEveTyp consumes the map's saved request and may set map_entry_fill, which
 * apply_map_entry_fill then turns into screen_fill and resets. SetDisableAutoEveFadeOutStart later
 * opens the screen, but only if the cover was added automatically.
 */
#include "field/map/map_entry.h"

#include <utility>

#include "field/map/map_names.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Values of `saved::map_entry_fill`. All others request white.
constexpr int kNoFill = 0, kBlackRequested = 1;

/// Prevents the name of the next place from being shown, even if a script has already set it.
void hide_next_name(GameLib& app) {
    // Cancels only if the place changes. The flag is cleared in map_name_chk, which isn't called
    // while place and floor stay the same, so it would otherwise suppress a later name.
    const int next = app.worp_name_bk != -1 ? app.worp_name_bk : get(app, saved::location);
    app.map_name_cancel = next != app.map_name_idx;
    MapNameEffectClear(app);
    MapNameReset(app);
}

void setMapInEveTyp(GameLib& app, EMapInEveTyp type) {
    const bool hides_name = type == EMapInEveTyp::FadeOutHideName;
    if (type != EMapInEveTyp::FadeOut && !hides_name) return;
    set(app, saved::map_entry_fill, kBlackRequested);
    app.efe_wait_pha = iris_step::none;
    if (hides_name) hide_next_name(app);
}

}  // namespace

void checkMapInEveTyp(GameLib& app, MapId map) {
    const SavedValue requested = saved::map_entry_kind[map];
    const auto type = static_cast<EMapInEveTyp>(get(app, requested));
    set(app, requested, 0);
    setMapInEveTyp(app, type);
    app.sys->m_MapInEveTyp = type;
    // A fill that was already set, such as white, also counts as a request and prevents the
    // automatic cover.
    if (get(app, saved::map_entry_fill)) return;
    setMapInEveTyp(app, EMapInEveTyp::FadeOut);
    app.sys->m_IsEnableAutoEveFadeOutStart = true;
}

void SetDisableAutoEveFadeOutStart(GameLib& app) {
    const bool automatic = std::exchange(app.sys->m_IsEnableAutoEveFadeOutStart, false);
    if (automatic && get(app, saved::screen_fill) == fill::black)
        app.efe_wait_pha = iris_step::closed;
}

void clearMapInEveTyp(GameLib& app) {
    const bool was_hidden =
        std::exchange(app.sys->m_MapInEveTyp, EMapInEveTyp::Null) == EMapInEveTyp::HidePlayer;
    auto& opacity = app.gchr_alpha[app.plyIdx];
    // Any opacity other than 0 is kept.
    if (was_hidden && opacity == 0) opacity = 100;
}

void apply_map_entry_fill(GameLib& app) {
    const int requested = get(app, saved::map_entry_fill);
    int colour = fill::white;
    if (requested == kNoFill) colour = fill::none;
    if (requested == kBlackRequested) colour = fill::black;
    set(app, saved::screen_fill, colour);
    set(app, saved::map_entry_fill, kNoFill);
}

}  // namespace seirinki
