#include "field/actors/falls.h"

#include <algorithm>

#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "field/map/ground.h"
#include "party/equipped_gear.h"
#include "platform/sound.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFallFrames = 24;

/// Whether a character falls, which requires both its middle and its feet to be over the hole.
bool map_fal_chk(GameLib& app, int num) {
    const PixelRect own_body = body(app, num);
    const auto is_over_hole = [&](int y) {
        const int x = own_body.x + own_body.w / 2;
        return is_hole(app, map_hit_get(app, num, x / kCellSize, y / kCellSize));
    };
    const int middle = own_body.y + own_body.h / 2, feet = own_body.y + own_body.h * 3 / 4;
    return is_over_hole(middle) && is_over_hole(feet);
}

/// Makes a falling character smaller and more transparent the further it has fallen. If the party
/// is carrying a character, that character falls with it.
void apply_fall_depth(GameLib& app, int num, int frame) {
    const float size = 1 - static_cast<float>(frame) / kFallFrames;
    const bool carries_character = num == app.plyIdx && is_carrying(app);
    const int other = carries_character ? app.ply_act_num : num;
    for (const int character : {num, other}) {
        app.gchr_scaleW[character] = app.gchr_scaleH[character] = std::max(0.0F, size);
        app.gchr_alpha[character] = static_cast<std::int8_t>(100 * size);
    }
}

/// Moves the party back to where it entered the map, which costs HP.
void return_to_entry(GameLib& app, int num) {
    constexpr int kDamagePercent = 5, kHurtSound = 19;
    party_dmg(app, kAllMembers, kDamagePercent);
    snd_req_sub(app, kHurtSound, kChannelEffect);
    PixelPosition entry = {get(app, saved::pair_entry_x[num]), get(app, saved::pair_entry_y[num])};
    // In an older save, the position where the party entered the map may be over a hole that was
    // added to the map later.
    const int terrain = map_hit_get(app, num, entry.x / kCellSize, entry.y / kCellSize);
    if (is_hole(app, terrain)) entry = map_entrance(app, entry);
    chara_worp(app, entry.x, entry.y, app.gchr_muki[num]);
}

/// Moves the party to the place below the hole or, if there is none, back to where it entered the
/// map.
void land_below(GameLib& app, int num) {
    const PixelPosition cell = {(app.gchr_x[num] + kCellSize / 2) / kCellSize,
                                (app.gchr_y[num] + kCellSize / 2) / kCellSize};
    const auto found_pit = std::ranges::find_if(app.pits, [&](const Pit& pit) {
        return PixelRect{pit.x, pit.y, pit.width, pit.height}.contains(cell);
    });
    efe_wait_set(app, iris_step::closing);
    if (found_pit == app.pits.end()) return return_to_entry(app, num);
    chara_worp(app, found_pit->to_x * kCellSize, found_pit->to_y * kCellSize, facing::down);
}

}  // namespace

bool update_player_fall(GameLib& app) {
    constexpr int kFallSound = 31;
    const int num = app.plyIdx;
    std::int8_t& frame = app.fall_frame[num];
    if (frame == 0) {
        const bool is_busy = app.ply_act_flg >= 1 || app.rail >= 0;  // jumping or on a rail
        const bool falls = on_foot(app) && !on_world_map(app) && !is_busy &&
                           mov_flo_dis_chk(app, num) < 0 && map_fal_chk(app, num);
        if (!falls) return false;
        set_character_position(app, num, app.gchr_x[num], app.gchr_y[num]);  // ends its step
        snd_req_sub(app, kFallSound, kChannelEffect);
    }
    ++frame;
    if (frame <= kFallFrames) {
        apply_fall_depth(app, num, frame);
    } else if (frame == kFallFrames + 1) {
        land_below(app, num);  // the fall ends when the screen has closed and the party is moved
    }
    return true;
}

void end_fall(GameLib& app, int num) {
    if (!app.fall_frame[num]) return;
    app.fall_frame[num] = 0;
    apply_fall_depth(app, num, 0);
}

}  // namespace seirinki
