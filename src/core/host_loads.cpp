#include "core/host_loads.h"

#include "core/host_work.h"
#include "field/map/loading.h"
#include "platform/download.h"
#include "runtime/machine.h"
#include "state/game_system.h"

namespace seirinki {

void host_load_start(GameLib& app) {
    rt::Routines& routines = app.sys->host->machine->scene.routines;
    int8_t& wanted = app.sys->host_load_req;
    switch (wanted) {
        case 1:
        case 2:
            routines.start(map_res_read_task(app));
            break;
        case 3:
            routines.start(data_download_task(app));
            break;
        case 4:
            routines.start(data_chk_task(app));
            break;
        case 5:
            routines.start(ver_download_task(app));
            break;
        default:
            return;  // nothing wanted, or nothing that this host can load
    }
    wanted = 0;
}

}  // namespace seirinki
