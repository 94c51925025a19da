#include "effects/map_overrides.h"

#include <cstdlib>

#include "data/engine/map_rules.h"
#include "effects/effect_state.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki::MapOverrides {
namespace {

/// Returns how many pixels an object has moved down on the waves. `index` gives neighbouring
/// objects different phases.
float floating_offset(const GameLib& app, int index) {
    if (get(app, saved::animation_halted) || get(app, saved::tile_animation_off)) return 0;
    constexpr int kPhaseShift = 4;
    // The list contains the duration of a step in frames, and then the offset for each step.
    const List<int> wave = SYSDAT::moveAnimationTbl[0];
    const int frames_per_step = wave[0], step_count = wave.size() - 1;
    const int step = (app.sysTim / frames_per_step + kPhaseShift * index) % step_count;
    return static_cast<float>(wave[1 + step]);
}

/// Whether the party is at least partly in a cell. In such cells, a secret passage shows its real
/// ground.
bool is_under_party(const GameLib& app, int x, int y) {
    constexpr int kCell = 60;
    const int leader = app.plyIdx;
    return std::abs(app.gchr_x[leader] - x * kCell) < kCell &&
           std::abs(app.gchr_y[leader] - y * kCell) < kCell;
}

}  // namespace

void add(GameLib& app, const Override& override_area) {
    if (app.sys->effects) app.sys->effects->map_overrides.push_back(override_area);
}

void clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->map_overrides.clear();
}

bool has_overrides(const GameLib& app) {
    return app.sys->effects && !app.sys->effects->map_overrides.empty();
}

DisplayedCell displayed_cell(const GameLib& app, int x, int y) {
    DisplayedCell cell{x, y};
    int index = 0;
    for (const Override& override_area : app.sys->effects->map_overrides) {
        ++index;
        const MapLightCtrl::Zone& at = override_area.cells;
        if (x < at.x || y < at.y || x >= at.x + at.w || y >= at.y + at.h) continue;
        switch (override_area.kind) {
            case Override::hidden:
                cell.has_objects =
                    cell.has_objects && get(app, saved::save_byte(override_area.flag)) == 0;
                break;
            case Override::secret_passage:
                if (get(app, saved::passage_steps) > 0 || is_under_party(app, x, y)) break;
                cell.x = override_area.source_x + x - at.x;
                cell.y = override_area.source_y + y - at.y;
                break;
            case Override::floating:
                cell.objects_y_offset = floating_offset(app, index);
        }
    }
    return cell;
}

}  // namespace seirinki::MapOverrides
