/*
 * Hands the requested load to the scene's scheduler as a routine, and clears the request once it
 * has started.
 */
#include "core/host_loads.h"

#include "core/host_state.h"
#include "field/map/loading.h"
#include "platform/download.h"
#include "runtime/machine.h"
#include "state/game_system.h"

namespace seirinki {

void host_load_start(GameLib& app) {
    rt::RoutineScheduler& routines = app.sys->host->machine->scene.routines;
    // A reference, so the reset below changes the shared field.
    int8_t& request = app.sys->host_load_req;
    switch (request) {
        case kLoadMap:
            routines.start(map_res_read_task(app));
            break;
        case kFetchBundle:
            routines.start(data_download_task(app));
            break;
        case kFetchDigest:
            routines.start(data_chk_task(app));
            break;
        case kFetchText:
            routines.start(ver_download_task(app));
            break;
        default:
            // Unlisted values start nothing and stay in the field.
            return;
    }
    // Otherwise the next call would start the same load again.
    request = kLoadNothing;
}

}  // namespace seirinki
