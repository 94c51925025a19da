/*
 * Passes a script's wish for how a map appears through saved values. checkMapInEveTyp turns the
 * wish into `enter_faded`, begin_covered turns that into `screen_fill`, and
 * SetDisableAutoEveFadeOutStart starts the uncovering if the cover was automatic and is still
 * black.
 */
#include "field/map/entry.h"

#include <utility>

#include "field/map/map_names.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kCovered = 1, kCoveredWhite = 3, kIrisWaits = 2;

/// Prevents the name of the next place from being shown, even if a script has already set it.
void hide_next_name(GameLib& app) {
    const int next = app.worp_name_bk != -1 ? app.worp_name_bk : get(app, place::place_name);
    // The cancel flag is set only if the next name differs from the one in `map_name_idx`.
    app.map_name_cancel = next != app.map_name_idx;
    MapNameEffectClear(app);
    MapNameReset(app);
}

void setMapInEveTyp(GameLib& app, EMapInEveTyp how) {
    const bool nameless = how == EMapInEveTyp::FadeOutHideName;
    if (how != EMapInEveTyp::FadeOut && !nameless) return;
    set(app, place::enter_faded, 1);
    app.efe_wait_pha = 0;
    if (nameless) hide_next_name(app);
}

}  // namespace

void checkMapInEveTyp(GameLib& app, MapNo map) {
    const Place asked = place::map_entry_kind[map];
    // Read and then cleared, so that a wish counts for one entry.
    const auto how = static_cast<EMapInEveTyp>(get(app, asked));
    set(app, asked, 0);
    setMapInEveTyp(app, how);
    app.sys->m_MapInEveTyp = how;
    // A cover that was asked for, here or earlier, isn't marked as automatic.
    if (get(app, place::enter_faded)) return;
    setMapInEveTyp(app, EMapInEveTyp::FadeOut);
    app.sys->m_IsEnableAutoEveFadeOutStart = true;
}

void SetDisableAutoEveFadeOutStart(GameLib& app) {
    const bool automatic = std::exchange(app.sys->m_IsEnableAutoEveFadeOutStart, false);
    if (automatic && get(app, place::screen_fill) == kCovered) app.efe_wait_pha = kIrisWaits;
}

void clearMapInEveTyp(GameLib& app) {
    const bool hidden =
        std::exchange(app.sys->m_MapInEveTyp, EMapInEveTyp::Null) == EMapInEveTyp::HidePlayer;
    auto& opacity = app.gchr_alpha[app.plyIdx];
    // Only full transparency is undone; another opacity set meanwhile stays.
    if (hidden && opacity == 0) opacity = 100;
}

void begin_covered(GameLib& app) {
    // 0 leaves the screen free, 1 covers it in black, other values in white.
    const int asked = get(app, place::enter_faded);
    set(app, place::screen_fill, asked == 0 ? 0 : asked == 1 ? kCovered : kCoveredWhite);
    set(app, place::enter_faded, 0);
}

}  // namespace seirinki
