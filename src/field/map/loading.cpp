#include "field/map/loading.h"

#include <algorithm>

#include "common/random.h"
#include "effects/bloom.h"
#include "field/actors/character_table.h"
#include "field/actors/current_ride.h"
#include "field/actors/map_change.h"
#include "field/actors/saved_objects.h"
#include "field/actors/vehicles.h"
#include "field/map/clouds.h"
#include "field/map/layers.h"
#include "field/map/map_effects.h"
#include "field/map/map_entry.h"
#include "field/map/map_file.h"
#include "field/map/map_names.h"
#include "field/map/tiles.h"
#include "field/map/views.h"
#include "menu/cockpit.h"
#include "script/script_image.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFlyingHeight = 96, kGroundTiles = 50;

/// Loads the tile types, sprite sheets and encounter areas of a map. Does nothing if the party
/// returns to the same map, for example after a battle. Returns whether the map has changed.
bool load_map_resources(GameLib& app, MapId map, int part) {
    if (map == app.fldNum && part == app.plaNum) return false;
    app.map_cel_line_x =
        static_cast<std::int16_t>((app.sys->screen_width + kCellSize - 1) / kCellSize);
    map_chr_img_set(app);
    gctrl_map_png_set(app, map);
    map_emy_tbl_get(app, map);
    app.fldNum = static_cast<std::int16_t>(map);
    app.plaNum = static_cast<std::int16_t>(part);
    return true;
}

void place_vehicles(GameLib& app) {
    constexpr int kFrames = 8;
    app.air_ship_ofy = 0;
    app.air_ship_addy = 0;
    if (!on_world_map(app)) return;
    if (get(app, saved::arrive_by_airship)) {
        set(app, saved::arrive_by_airship, 0);
        set(app, saved::vehicle_state, static_cast<int>(Ride::airship));
        if (get(app, saved::warp_kind) == warp_kind::iris_around_airship) {
            efe_set(app, kIrisOpen, kFrames, kCentreX, kCentreY);
            set(app, saved::warp_kind, warp_kind::none);
        }
    }
    const Ride ride = current_ride(app);
    if (ride == Ride::ship) world_flg_ride_map_set(app, Vehicle::ship, kNotParked);
    if (ride == Ride::none || ride == Ride::ship) return;
    world_flg_ride_map_set(app, Vehicle::airship, kNotParked);
    app.air_ship_ofy = kFlyingHeight;
}

/// Restores the state of a map visit after loading a save. If an encounter is about to happen, the
/// party gets 1 to 4 steps without encounters.
void continue_visit(GameLib& app) {
    if (get(app, saved::map_entry_fill)) app.map_name_cancel = 1;
    // A negative countdown means that the encounter has already happened.
    const int countdown = get(app, saved::encounter_countdown);
    constexpr int kNearCountdown = 3, kMaxGraceSteps = 4;
    const bool is_near = countdown >= 0 && countdown <= kNearCountdown;
    if (is_near && !get(app, saved::encounter_grace_steps) && !get(app, saved::repel_steps))
        set(app, saved::encounter_grace_steps, srnd(app) % kMaxGraceSteps + 1);
}

/// Resets the saved values that are only valid for one visit to a map. Not called after loading a
/// save.
void clear_visit_values(GameLib& app) {
    constexpr int kKeptValues = 2;  // the first ones, which `niku_reset_cancel_flg` protects
    const int first = app.niku_reset_cancel_flg ? kKeptValues : 0;
    for (int i = first; i < saved::map_visit_values.count; ++i)
        set(app, saved::map_visit_values[i], 0);
    app.encounter_init_flg = 1;
    sp_chr_init(app);
}

void load_layers(GameLib& app, MapId map) {
    gctrl_map_ptn_tbl_get(app, map);
    map_ex_ptn_tbl_get(app, map);
    gctrl_map_height_get(app, map);
    gctrl_map_stop_get(app, map);
    gctrl_map_worp_get(app, map);
    read_box_cells(app, map);
    set_up_map_effects(app, map);
}

void show_map(GameLib& app) {
    constexpr int kFrames = 8;
    apply_map_entry_fill(app);
    MapNameEffectClear(app);
    map_name_ctrl(app);
    if (get(app, saved::warp_kind) >= warp_kind::iris) {
        efe_set(app, kIrisOpen, kFrames, kCentreX, kCentreY);
        set(app, saved::warp_kind, warp_kind::none);
    }
    app.niku_reset_cancel_flg = 0;
    cock_half_wait_init(app);
    map_top_obj_init(app);
    for (const SavedValue remaining_steps :
         {saved::repel_steps, saved::passage_steps, saved::treasure_sight_steps})
        set(app, remaining_steps, std::max(0, get(app, remaining_steps)));
    ImageEffectRset(app);
}

}  // namespace

rt::Routine map_res_read_task(GameLib& app) {
    co_await rt::next_frame();
    const int map = get(app, saved::map), part = get(app, saved::map_part);
    const bool map_changed = load_map_resources(app, map, part);
    app.map_cel_size = kCellSize;
    app.mapNum = map_code(map, part);
    gctrl_gchr_init(app);
    constexpr int kFinished = 0, kLoadingLayers = 2, kIgnoredInputFrames = 8;
    app.sys->host_load_pha = kLoadingLayers;
    const bool is_loading_save = app.continue_flg;
    clear_scene_effects(app, is_loading_save);
    place_vehicles(app);
    if (is_loading_save)
        continue_visit(app);
    else
        clear_visit_values(app);
    app.encounter_transition_mode = 0;
    app.joy_wait = kIgnoredInputFrames;
    load_layers(app, map);
    if (map_changed) load_tile_sheets(app, map);
    // A map whose script or ground tiles are missing isn't shown.
    const bool has_tiles = app.sys->shared_data.all_img[kGroundTiles] != -1;
    if (!load_map_script(app) || !has_tiles) app.map_size_x = app.map_size_y = 0;
    co_await rt::next_frame();

    CelMoveCntSet(app);
    set_up_views(app);
    show_map(app);
    app.sys->host_load_pha = kFinished;
}

}  // namespace seirinki
