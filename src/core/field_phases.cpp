/*
 * Takes the game from a new start or a loaded save to walking on a map. `start_new_game` resets
 * the data and picks the arrival point, `start_map_load` asks the host for the map, `run_map_load`
 * waits until the host has cleared its request, and `run_field` then runs once per pass. The
 * phases are linked only through `gamPha` and the saved map values, so the map and the arrival
 * must be set before loading begins.
 */
#include "core/field_phases.h"

#include <string>
#include <utility>

#include "common/travel.h"
#include "core/field_frame.h"
#include "core/loading_sign.h"
#include "core/menu_frame.h"
#include "core/phases.h"
#include "core/title_background.h"
#include "field/actors/character_table.h"
#include "field/actors/field_buttons.h"
#include "field/actors/frame.h"
#include "field/map/map_music.h"
#include "field/map/map_names.h"
#include "field/map/views.h"
#include "input/key_masks.h"
#include "menu/message_box.h"
#include "messages/system.h"
#include "party/gear.h"
#include "party/new_game.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "render/images.h"
#include "render/layers.h"
#include "runtime/log.h"
#include "runtime/memory.h"
#include "script/field_lock.h"
#include "script/portraits.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kCameraFrames = 5;
/// Image slots for the ground and objects of the map, for people, and for the menu background.
constexpr int kPreloadedImages[] = {50, 51, 1, 12, 13, 18, 19, 9, 17, 33, 61};
constexpr int kFirstTown = 1, kFirstX = 20, kFirstY = 13;

void set_map_camera(GameLib& app) {
    app.sys->layer_zoom[kMapLayer] = GetMapCameraZoom(app);
    cameraReset(app);
    // Set again in every loading frame, so the count doesn't run out while the map is still being
    // read.
    app.sys->camResetCount = kCameraFrames;
}

/// Sets up the party of a new game: アルベ is alone on the first evening. The others also get their
/// first levels, because they gain experience even before they join.
void create_first_party(GameLib& app) {
    // `level_index` counts from zero, so level 2 is stored as 1. It has to be stored before
    // `lvup_dat_set` is called for the character.
    constexpr int kLevel = 2;
    hen_player_reset(app);
    for (int character = 0; character < kCharacters; ++character) {
        set(app, saved::level_index[character], kLevel - 1);
        lvup_dat_set(app, character, NextExp::set);
    }
}

// The sign appears only for colour 0, on black. Colour 2 fills the screen with white and any other
// value with black, both without the sign.
void show_loading(GameLib& app) {
    fill_between_maps(app);
    if (!get(app, saved::map_change_colour)) draw_now_loading(app, app.sysTim, 100);
}

/// Returns to the title if the ground of a map can't be read. The saves stay unchanged.
int leave_broken_map(GameLib& app) {
    rt::log("map " + std::to_string(get(app, saved::map)) +
            " can't be read, so the game returns to the title screen");
    app.diaSubStr = message::back_to_title;
    dialog(app, message::no_map);
    app.continue_flg = 0;
    app.gamPha = kPhaseTitleSetUp;
    return kNoNextPhase;
}

}  // namespace

int start_new_game(GameLib& app) {
    bgm_stop(app);
    SndDrv::clear_resume_positions(app);
    set(app, saved::title_variant, 0);
    store_system_record(app);
    game_data_init(app);
    set(app, saved::difficulty, get(app, saved::option_difficulty));
    create_first_party(app);
    constexpr int kFacingDown = 3;
    set(app, saved::map, kFirstTown);
    set(app, saved::location, kFirstTown);
    set_arrival(app, {kFirstX * kCellSize, kFirstY * kCellSize}, kFacingDown, MapEntry::walk_in);
    app.gamPha = kPhaseMapChange;
    return kPhaseMapChange;
}

int start_map_load(GameLib& app) {
    delete_title_pictures(app);  // they are still loaded if the player comes from the title
    MapNameEffectClear(app);
    // Starts with a closed iris, which `run_iris` opens on the field after it has placed the view
    // and the companions around the party.
    if (app.continue_flg && !get(app, saved::map_entry_fill)) {
        app.worpWalk = 0;
        app.efe_wait_pha = iris_step::closed;
    }
    app.sftKeyChg = 0;
    app.niku_reset_cancel_flg = 0;
    app.game_load_flg = false;
    set_map_camera(app);
    clearKeyData(app);
    show_loading(app);
    // This only leaves a request. `Host::run_frame` calls `host_load_start` after the passes of
    // the frame, when the loading picture has been drawn.
    app.sys->host_load_req = kLoadMap;
    constexpr int kMapLoadRequested = 1;
    app.sys->host_load_pha = kMapLoadRequested;
    app.gamPha = kPhaseMapLoad;
    return kNoNextPhase;
}

int run_map_load(GameLib& app) {
    constexpr int kInitialSteps = 16;
    // Read once, so that the preloading and the change of phase happen in the same frame.
    const bool is_loading = app.sys->host_load_req || app.sys->host_load_pha;
    set_map_camera(app);
    if (!is_loading) preload_images(app, kPreloadedImages);
    show_loading(app);
    if (is_loading) return kNoNextPhase;
    // A width of 0 after loading means that the map has no usable ground, so this must be checked
    // before the field phase is set.
    if (app.map_size_x == 0) return leave_broken_map(app);
    rt::release_free_memory();
    cancel_tap_walk(app);
    app.gamPha = kPhaseField;
    set(app, saved::steps_outside_areas, kInitialSteps);
    set(app, saved::free_scroll, 0);
    CelMoveCntSet(app);
    map_bgm_req_set(app);
    wep_work_err_chk(app);
    clearKeyData(app);
    return kNoNextPhase;
}

int run_field(GameLib& app) {
    if (!app.rireki_disp_flg) run_scr(app);
    // If a game was loaded during this frame, the rest is skipped, so that nothing below acts on
    // the replaced state. The exchange clears the flag for the next pass.
    if (std::exchange(app.game_load_flg, false)) return kNoNextPhase;
    // This does more than draw: through `msg_game_ctrl` it also starts and advances the features
    // requested by events.
    paint_scr(app);
    draw_menu_with_background(app);
    if (!app.mnuFlg) story_notify_ctrl(app);
    FieldBtnDraw(app);
    // Comes last because it may fill the whole screen and set the next phase; anything drawn later
    // would cover the fill.
    game_end_chk(app);
    return kNoNextPhase;
}

}  // namespace seirinki
