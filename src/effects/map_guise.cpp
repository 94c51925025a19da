#include "effects/map_guise.h"

#include <cstdlib>

#include "data/engine/map_rules.h"
#include "effects/effect_work.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki::MapGuise {
namespace {

/// Returns how many pixels an object has moved down on the waves. `number` gives neighbouring
/// objects different phases.
float sunk(const GameLib& app, int number) {
    if (get(app, place::animation_halted) || get(app, place::tile_animation_off)) return 0;
    constexpr int kApart = 4;
    const List<int> wave = SYSDAT::moveAnimationTbl[0];
    const int steps = wave.size() - 1;
    return static_cast<float>(wave[1 + (app.sysTim / wave[0] + kApart * number) % steps]);
}

/// Whether the party is at least partly in a cell. In such cells, a secret passage shows its real
/// ground.
bool below_party(const GameLib& app, int x, int y) {
    constexpr int kCell = 60;
    const int leader = app.plyIdx;
    return std::abs(app.gchr_x[leader] - x * kCell) < kCell &&
           std::abs(app.gchr_y[leader] - y * kCell) < kCell;
}

}  // namespace

void add(GameLib& app, const Guise& guise) {
    if (app.sys->effects) app.sys->effects->guises.push_back(guise);
}

void clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->guises.clear();
}

bool any(const GameLib& app) { return app.sys->effects && !app.sys->effects->guises.empty(); }

Seen seen(const GameLib& app, int x, int y) {
    Seen cell{x, y};
    int number = 0;
    for (const Guise& guise : app.sys->effects->guises) {
        ++number;
        const MapLightCtrl::Spot& at = guise.cells;
        if (x < at.x || y < at.y || x >= at.x + at.w || y >= at.y + at.h) continue;
        switch (guise.kind) {
            case Guise::hidden:
                cell.things = cell.things && get(app, place::save_byte(guise.flag)) == 0;
                break;
            case Guise::secret:
                if (get(app, place::passage_steps) > 0 || below_party(app, x, y)) break;
                cell.x = guise.like_x + x - at.x;
                cell.y = guise.like_y + y - at.y;
                break;
            case Guise::bobs:
                cell.lower = sunk(app, number);
        }
    }
    return cell;
}

}  // namespace seirinki::MapGuise
