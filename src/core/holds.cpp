/*
 * Reports passes of work that take too long, with the phase, map and open screens at that time.
 */
#include "core/holds.h"

#include <cmath>
#include <ostream>
#include <utility>

#include "core/host_work.h"
#include "core/play_menu.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

void tell_holds(rt::Machine& machine, GameLib& app, double limit, std::ostream& out) {
    // The callback keeps references to `machine`, `app` and `out`, so they must outlive it.
    machine.host.measured = [&, limit, loading = false, phase = 0](double work) mutable {
        // Both exchanges come before the limit check, so short calls also update the remembered
        // values.
        const int before = std::exchange(phase, app.gamPha);
        const bool told = std::exchange(loading, app.sys->host->loading);
        if (work < limit) return;
        out << "hold " << std::lround(work) << " ms" << (told ? ", loading" : "") << ": frame "
            << machine.scene.clock.frame << ", phase " << before << " to " << phase << ", map "
            << get(app, place::map) << ", " << open_screens(app) << std::endl;
    };
}

}  // namespace seirinki
