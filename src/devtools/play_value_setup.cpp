/*
 * Registers named getters with a `GameValues` object, so that the state of the game can be looked
 * up by name. Nothing is read during registration except the sizes of the saved arrays; the
 * lambdas fetch the other values when they are called, so they follow the running game. Single
 * values get a plain name, and arrays are added as lists with a length and a getter that takes an
 * index.
 */
#include "devtools/play_value_setup.h"

#include <algorithm>
#include <span>
#include <string>
#include <utility>

#include "battle/commands/phase_history.h"
#include "core/host_state.h"
#include "devtools/game_values.h"
#include "devtools/menu_navigator.h"
#include "party/roster.h"
#include "platform/purse.h"
#include "platform/sound_driver.h"
#include "runtime/machine.h"
#include "state/battler_flags.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {

// The lambdas keep references to `machine` and `app`, so both must outlive the last lookup through
// `values`.
void add_play_values(GameValues& values, const rt::Machine& machine, GameLib& app) {
    values.add("frame", [&] { return machine.scene.clock.frame; });
    values.add("phase", [&] { return app.gamPha; });
    values.add("mod", [&] { return app.gamMod; });
    values.add("cursor", [&] { return app.selNum; });
    values.add("no_data", [&] { return app.titleDataLoadErr; });
    values.add("fade", [&] { return app.fade_cnt; });
    values.add("map", [&] { return get(app, saved::map); });
    // Adding half a cell rounds to the nearest cell instead of down. If cells were 16 pixels wide,
    // 39 would give 2 and 40 would give 3.
    values.add("x", [&] { return (app.gchr_x[0] + kCellSize / 2) / kCellSize; });
    values.add("y", [&] { return (app.gchr_y[0] + kCellSize / 2) / kCellSize; });
    values.add("music", [&] { return app.sys->shared_data.bgm_no; });
    values.add("air", [&] { return SndDrv::current_ambience(app); });
    values.add("battle", [&] { return app.btl_pha; });
    values.add("formation", [&] { return app.btl_jinkei_type; });
    values.add("stones", [&] { return kakin_dat_get(app); });
    values.add("asked", [&] { return is_player_choosing(app) && app.TurnActChrIdx >= 0; });
    const auto add_ailment = [&](std::string name, int ailment) {
        // `ailment` is captured by copy because the parameter is gone by the time the getter runs.
        values.add(std::move(name), [&app, ailment] {  // the number of party members who have it
            const auto party = std::span(app.btl_chr_stat.begin(), kPartySlots);
            return std::ranges::count_if(party,
                                         [&](int ailments) { return (ailments & ailment) != 0; });
        });
    };
    // A member with several bits of this mask still counts once.
    add_ailment("marked", ailment::any_mark);
    add_ailment("sealed", ailment::seal);
    add_ailment("confused", ailment::confusion);
    values.add("quit_dialog", [&] { return app.game_end_flg; });
    values.add("cursors", [&] { return count_cursors(app); });
    for (int layer = 0; layer < 8; ++layer) {
        // Copies `layer`, since the loop variable changes and then ends before any lookup.
        values.add("screen" + std::to_string(layer), [&app, layer] {
            return static_cast<long>(XdGUI::Bridge::GetPrefab(app, layer));
        });
    }
    values.add_list("runs", kPhaseCount,
                    [&](int phase) { return app.sys->host->phase_run_counts[phase]; });
    // The saved data as scripts number it: values, flags, and the data that all saves share.
    values.add_list("S", static_cast<int>(app.scr_hensu.size()),
                    [&](int i) { return app.scr_hensu[i]; });
    // For example, `B[401]` reads `scr_flg[401]`.
    values.add_list("B", static_cast<int>(app.scr_flg.size()),
                    [&](int i) { return app.scr_flg[i]; });
    values.add_list("Y", static_cast<int>(app.sys_save.size()),
                    [&](int i) { return app.sys_save[i]; });
}

}  // namespace seirinki
