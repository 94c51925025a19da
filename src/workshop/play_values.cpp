/*
 * Registers named getters through which a play file reads the running game. Each name is paired
 * with a small function that looks the value up in the machine or the game state when it is
 * called, so nothing is copied at registration. Single values come first, then three counts that
 * share one helper, the screen layers, and finally indexed lists.
 */
#include "workshop/play_values.h"

#include <algorithm>
#include <span>

#include "battle/commands/way.h"
#include "core/host_work.h"
#include "party/roster.h"
#include "platform/purse.h"
#include "platform/sound_driver.h"
#include "runtime/machine.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "workshop/play_menu.h"
#include "workshop/play_names.h"

namespace seirinki {

// The getters keep references to `machine` and `app`, so both must outlive every use of them
// through `names`.
void name_play_values(PlayNames& names, const rt::Machine& machine, GameLib& app) {
    names.add("frame", [&] { return machine.scene.clock.frame; });
    names.add("phase", [&] { return app.gamPha; });
    names.add("mod", [&] { return app.gamMod; });
    names.add("cursor", [&] { return app.selNum; });
    names.add("no_data", [&] { return app.titleDataLoadErr; });
    names.add("fade", [&] { return app.fade_cnt; });
    names.add("map", [&] { return app.scr_hensu[460]; });
    // Adding half of 60 rounds to the nearest cell: position 149 gives 2, and 150 gives 3.
    names.add("x", [&] { return (app.gchr_x[0] + 30) / 60; });  // the party's cell
    names.add("y", [&] { return (app.gchr_y[0] + 30) / 60; });
    names.add("music", [&] { return app.sys->shared_data.bgm_no; });
    names.add("air", [&] { return SndDrv::now_air(app); });
    names.add("battle", [&] { return app.btl_pha; });
    names.add("formation", [&] { return app.btl_jinkei_type; });
    names.add("stones", [&] { return kakin_dat_get(app); });
    names.add("asked", [&] { return is_asked(app) && app.TurnActChrIdx >= 0; });
    const auto suffering = [&app](int ailment) {  // number of party members with this ailment
        const auto party = std::span(app.btl_chr_stat.begin(), kPartySlots);
        // Tests bits, so a member with several ailments from the mask still counts once.
        return std::ranges::count_if(party, [ailment](int now) { return (now & ailment) != 0; });
    };
    // `suffering` is a local variable, so it is captured by copy; a reference would dangle once
    // this function returns.
    names.add("marked", [suffering] { return suffering(ailment::any_target); });
    names.add("sealed", [suffering] { return suffering(ailment::seal); });
    names.add("confused", [suffering] { return suffering(ailment::confusion); });
    names.add("quit_dialog", [&] { return app.game_end_flg; });
    names.add("cursors", [&] { return cursors_shown(app); });
    for (int layer = 0; layer < 8; ++layer) {
        // `layer` is captured by value so that each getter keeps its own number, from screen0 to
        // screen7.
        names.add("screen" + std::to_string(layer), [&app, layer] {
            return static_cast<long>(XdGUI::Bridge::GetPrefab(app, layer));
        });
    }
    names.add_list("runs", kPhases, [&](int phase) { return app.sys->host->phase_runs[phase]; });
    // The size is fixed here, but elements are read on each call; S at index 460 is the same value
    // as "map".
    names.add_list("S", static_cast<int>(app.scr_hensu.size()),
                   [&](int i) { return app.scr_hensu[i]; });
    names.add_list("B", static_cast<int>(app.scr_flg.size()),
                   [&](int i) { return app.scr_flg[i]; });
    names.add_list("Y", static_cast<int>(app.sys_save.size()),
                   [&](int i) { return app.sys_save[i]; });
}

}  // namespace seirinki
