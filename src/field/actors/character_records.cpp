#include "field/actors/character_records.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "common/travel.h"
#include "data/engine/actors.h"
#include "data/engine/treasure.h"
#include "effects/auras.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/floating.h"
#include "field/actors/floors.h"
#include "field/actors/map_change.h"
#include "field/actors/map_sprites.h"
#include "field/actors/motions.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/props.h"
#include "field/actors/rails.h"
#include "field/actors/saved_objects.h"
#include "field/actors/terrain.h"
#include "field/actors/treasure_boxes.h"
#include "field/actors/vehicles.h"
#include "field/actors/warps.h"
#include "render/event_patterns.h"
#include "render/sprite_tables.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMapPictureMovement = 14;
constexpr int kPictureShiftOffset = 100, kNoShadowOffset = 100;

/// The flags in `gchr_flg` and `gchr_flg2` that each trait sets.
struct TraitFlags {
    int trait = 0;
    std::uint32_t flags = 0, flags2 = 0;
};
constexpr TraitFlags kTraitFlags[] = {
    {trait::keeps_facing, character_flag::keeps_facing, character_flag2::scripts_can_turn},
    {trait::jumps, character_flag::jumps},
    {trait::shivers, character_flag::shivers},
    {trait::glows, 0, character_flag2::glows},
    {trait::floats, 0, character_flag2::floats},
    {trait::above_map, 0, character_flag2::above_map},
    {trait::mirrored, 0, character_flag2::mirrored},
    {trait::shows_notice, character_flag::shows_notice},
    {trait::frozen, character_flag::frozen},
    {trait::blinks, character_flag::blinking},
    {trait::locks_facing, character_flag::keeps_facing},
    {trait::spins, character_flag::spins_forwards},
    {trait::fades_with_zoom, character_flag::fades_with_zoom},
    {trait::avoided, 0, character_flag2::avoided},
};

TraitFlags trait_flags(const CharacterRecord& record) {
    TraitFlags all{record.traits};
    for (const TraitFlags& entry : kTraitFlags) {
        if (!(record.traits & entry.trait)) continue;
        all.flags |= entry.flags;
        all.flags2 |= entry.flags2;
    }
    return all;
}

/// Returns the offset that the script's positions have around a character (see "offset area" in
/// script/triggers.h), and stores it for the character. Afterwards, the current offset is that of
/// the party again.
Position store_script_offset(GameLib& app, int num, const CharacterRecord& record) {
    constexpr int kParty = 0;
    const bool is_party = num == kParty, has_position = record.x != 0 || record.y != 0;
    if (!is_party) chk_area_move(app, record.x * kCellSize, record.y * kCellSize);
    const Position offset = {app.map_move_ofs_x, app.map_move_ofs_y};
    const bool has_own_offset = is_party || has_position;
    app.gchr_make_base_x[num] = has_own_offset ? offset.x : app.gchr_make_base_x[kParty];
    app.gchr_make_base_y[num] = has_own_offset ? offset.y : app.gchr_make_base_y[kParty];
    if (!is_party) chk_area_move(app, app.gchr_x[kParty], app.gchr_y[kParty]);
    return offset;
}

/// Finishes the arrival of the party through a warp. `at` is its position and `record_facing` the
/// facing in its record, which the warp may have changed.
void finish_arrival(GameLib& app, Position at, int record_facing) {
    set(app, saved::arrival_x, at.x);
    set(app, saved::arrival_y, at.y);
    set(app, saved::arrival_facing, record_facing);
    const auto entry = static_cast<MapEntry>(app.worpFlg);
    if (entry == MapEntry::appear || entry == MapEntry::appear_with_name) app.worpWalk = 0;
    app.worpFlg = 0;
}

/// Returns the position of a warp's destination, with the offset that the script's positions have
/// there. Stores that offset for the party.
Position warp_destination(GameLib& app, int num) {
    chk_area_move(app, app.worpPosX, app.worpPosY);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
    return {app.worpPosX + app.map_move_ofs_x, app.worpPosY + app.map_move_ofs_y};
}

/// Sets a character's opacity, and whether it has a shadow, from `CharacterRecord::opacity`.
void set_opacity_and_shadow(GameLib& app, int num, int opacity) {
    const bool has_shadow = opacity <= kNoShadowOffset;
    if (!has_shadow) set_flags(app, num, character_flag::no_shadow);
    const int percent = has_shadow ? opacity : opacity - kNoShadowOffset;
    constexpr int kInvisible = 1, kOpaque = 100;
    const auto displayed_percent = [&] {
        if (percent == kInvisible) return 0;
        return percent < kInvisible || percent > kOpaque ? kOpaque : percent;
    };
    app.gchr_alpha[num] = static_cast<std::int8_t>(displayed_percent());
}

/// Sets a character's size and rotation, and resets its colour.
void set_size_and_turn(GameLib& app, int num, const CharacterRecord& record) {
    const float size = static_cast<float>(record.size) / 100;
    app.gchr_scaleW[num] = app.gchr_make_scaleW[num] = size;
    app.gchr_scaleH[num] = app.gchr_make_scaleH[num] = size;
    app.gchr_color[num] = Colour(1);
    app.gchr_ang[num] = app.gchr_make_ang[num] = static_cast<std::int8_t>(record.turn);
}

/// Ends everything that a character may be doing: moves, turns, hops, fades and conversations.
void reset_actions(GameLib& app, int num) {
    app.gchr_ptn_cnt[num] = app.gchr_think_cnt[num] = app.gchr_act_cnt[num] = 0;
    app.gchr_stp_cnt[num] = 0;
    app.gchr_object_muki[num] = -1;
    app.gchr_spd[num] = kWalkSpeed;
    app.gchr_make_z[num] = app.gchr_old_z[num] = app.gchr_z[num] = 0;
    app.gchr_object_z[num] = app.gchr_bef_z[num] = app.gchr_add_z[num] = 0;
    app.gchr_ofy[num] = app.gchr_ofy_tim[num] = 0;  // it is no longer carried
    app.gchr_add_pru[num] = app.gchr_add_pru_cnt[num] = 0;
    app.gchr_rot_add[num] = app.gchr_rot_add_frame[num] = app.gchr_ang_idx[num] = 0;
    app.gchr_talk_flg[num] = -1;
    app.gchr_blend_add_cnt[num] = app.gchr_furu_cnt[num] = 0;
    app.gchr_scaleW_cnt[num] = app.gchr_scaleH_cnt[num] = app.gchr_color_cnt[num] = 0;
    app.gchr_kubifuri_cnt[num] = app.ground_direction[num] = 0;
    app.gchr_fuk[num] = -1;
    app.gchr_fuk_move_cnt[num] = 0;
    ResetGchrFloating(app, num);
    EvePtnCtrl::Free(app, num);
}

void start_traits(GameLib& app, int num, int traits) {
    if (traits & trait::jumps) {
        constexpr int kMiddleHop = 2;
        app.gchr_old_z[num] = hop_code(kMiddleHop, 1);
        app.gchr_make_z[num] = app.gchr_object_z[num] = SYSDAT::pyon_spd_tbl[kMiddleHop].speed;
        app.gchr_pyon_wait[num] = app.gchr_pyon_wait_add[num] = 2;
    }
    if (traits & trait::shivers) app.gchr_add_pru[num] = app.gchr_add_pru_cnt[num] = 1;
    if (traits & trait::floats) StartGchrFloating(app, num);
    if (traits & trait::glows) change_aura(app, num, {.opacity = 0.8f});
}

bool can_start_at(GameLib& app, int num, PixelPosition position) {
    const PixelPosition middle = {(position.x + kCellSize / 2) / kCellSize,
                                  (position.y + kCellSize / 2) / kCellSize};
    const int terrain = terrain_on_foot(app, num, middle.x, middle.y);
    const bool outside = middle.x >= app.map_size_x || middle.y >= app.map_size_y;
    const bool wall = !is_passable(app, terrain) && !isMapAtrHalf(app, terrain) && !app.map_hit_umi;
    const bool closed =
        is_passable(app, terrain) && map_dat_height_get(app, middle.x, middle.y) == kNoFloor;
    return !outside && !wall && !closed;
}

/// Returns the position at which the party of a loaded save starts. In a newer version of the map,
/// the saved position may be in a wall, or on ground that is now closed, such as the depths of a
/// forest. In that case, the party starts at the map's entrance. If a scene has left the party half
/// inside a wall, it starts beside that wall.
PixelPosition start_position(GameLib& app, int num) {
    const PixelPosition saved = {get(app, saved::player_x), get(app, saved::player_y)};
    if (on_world_map(app) || can_start_at(app, num, saved)) return saved;
    const PixelPosition beside = {saved.x / kCellSize * kCellSize, saved.y / kCellSize * kCellSize};
    return can_start_at(app, num, beside) ? beside : map_entrance(app, saved);
}

/// Keeps the position to which the party returns after a fall, if the game was saved on a floor
/// over a hole. The party's own position can't be used for that, because there is a hole below it.
void store_entry_position(GameLib& app, int num, PixelPosition entry) {
    const auto is_hole_at = [&](PixelPosition at) {
        const int x = (at.x + kCellSize / 2) / kCellSize, y = (at.y + kCellSize / 2) / kCellSize;
        return is_hole(app, map_hit_get(app, num, x, y));
    };
    const bool is_valid = entry.x > 0 && entry.y > 0;
    if (!is_valid || is_hole_at(entry) || !is_hole_at(position_of(app, num))) return;
    set(app, saved::pair_entry_x[num], entry.x);
    set(app, saved::pair_entry_y[num], entry.y);
}

/// Places the party where a loaded save continues.
void restore_party_position(GameLib& app, int num) {
    const auto [x, y] = start_position(app, num);
    app.continue_flg = 0;
    app.gchr_ang[num] = app.gchr_make_ang[num] = 0;
    chk_area_move(app, x, y);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
    set_character_position(app, num, x, y);
    app.gchr_make_x[num] = static_cast<std::int16_t>(get(app, saved::player_start_x));
    app.gchr_make_y[num] = static_cast<std::int16_t>(get(app, saved::player_start_y));
    set_facing(app, num, get(app, saved::player_start_facing));
}

/// Lets the party walk into the map: it starts one cell further back and walks to its position.
void start_walk_in(GameLib& app, int num) {
    if (app.worpWalk < kForcedSteps) return;
    app.worpWalk = kLastForcedStep;
    const PixelPosition goal = position_of(app, num);
    const Direction ahead = direction_of(straight_facing(app.gchr_muki[num]));
    set_character_position(app, num, goal.x - ahead.x * kCellSize, goal.y - ahead.y * kCellSize);
    set_target(app, num, goal);
}

/// Places a vehicle where the party left it.
void set_up_vehicle(GameLib& app, int num) {
    const ParkingPlace place = world_ride_pos_get(app, static_cast<Vehicle>(num));
    set_position_and_home(app, num, place.x, place.y);
    set_facing(app, num, place.facing);
    app.gchr_make_muki[num] = app.gchr_muki[num];
    app.gchr_ang[num] = app.gchr_make_ang[num] = 0;
    if (app.gchr_image_num[num] == image::airship) set_flags(app, num, character_flag::frozen);
}

/// Stores where the party is now. A save that is loaded later continues there.
void store_party_position(GameLib& app, int num) {
    const int start_x = app.gchr_make_x[num], start_y = app.gchr_make_y[num];
    set(app, saved::player_x, app.gchr_x[num]);
    set(app, saved::player_y, app.gchr_y[num]);
    set(app, saved::player_start_x, start_x);
    set(app, saved::player_start_y, start_y);
    set(app, saved::player_start_facing, app.gchr_muki[num]);
    set(app, saved::player_facing, app.gchr_muki[num]);
}

void set_up_party(GameLib& app, int num) {
    const bool is_loading_save = app.continue_flg;
    // Read now, because the calls below overwrite the saved values.
    const PixelPosition entry = {get(app, saved::pair_entry_x[num]),
                                 get(app, saved::pair_entry_y[num])};
    if (is_loading_save) restore_party_position(app, num);
    if (on_world_map(app)) {
        set(app, saved::map_marker_x, app.gchr_x[num]);
        set(app, saved::map_marker_y, app.gchr_y[num]);
    }
    app.gchr_hp[num] = 1;
    store_party_position(app, num);
    chara_worp(app, app.gchr_object_x[num], app.gchr_object_y[num], app.gchr_muki[num]);
    if (std::exchange(app.sys->statAirShipWorp2Char, false)) changeCharAirShipWorp2Char(app);
    set_flags(app, num, character_flag::always_visible | character_flag::player);
    gctrl_play_make(app, num);
    if (is_loading_save) store_entry_position(app, num, entry);
    // The event under the party doesn't start by itself, unless it was about to when the game was
    // saved.
    app.ply_atr_now_eve_set_flg = !is_loading_save || get(app, saved::next_step_starts_scene) != 1;
    if (is_loading_save)
        LoadRailMode(app);
    else
        start_walk_in(app, num);
    if (app.sys->m_MapInEveTyp == EMapInEveTyp::HidePlayer) app.gchr_alpha[num] = 0;
}

void set_up_box(GameLib& app, int num, int box_location) {
    if (app.tboxIdx == -1) app.tboxIdx = num;
    const int box = num - app.tboxIdx, map = get(app, saved::map);
    const int content = map_box(map, box).content;
    if (const int image = closed_box_image(content)) {
        app.gchr_image_num[num] = static_cast<std::int16_t>(image);
    }
    if (tbox_open_chk(app, map, box)) tbx_open_set(app, num);
    map_item_max_add(app, box_location - 1, box);
}

void set_up_placeholder(GameLib& app, int num, int purpose) {
    enum { for_warps, for_monsters, for_objects };
    app.gchr_flg2[num] = character_flag2::placeholder;
    if (purpose > for_objects) return;
    if (purpose == for_objects) app.obj_chr_idx = std::min(app.obj_chr_idx, num);
    if (purpose == for_monsters) app.mst_chr_idx = std::min(app.mst_chr_idx, num);
    if (purpose == for_warps) app.worp_chr_idx = num;
    set_flags(app, num, character_flag::off_map);
    app.gchr_char_type[num] = character_type::floor_object;
    app.gchr_move_type[num] = movement::stationary;
}

/// Sets up what only certain kinds of characters need.
void set_up_by_type(GameLib& app, int num, const CharacterRecord& record) {
    const int image = record.image, movement_type = app.gchr_move_type[num];
    if (num == app.plyIdx) return set_up_party(app, num);
    if ((num == kShipCharacter && image == image::ship) ||
        (num == kAirshipCharacter && image == image::airship))
        return set_up_vehicle(app, num);
    if (image == image::fine_box || image == image::plain_box)
        return set_up_box(app, num, record.box_location);
    if (app.gchr_char_type[num] == character_type::push_block) return set_up_block(app, num);
    if (record.type == character_type::placeholder)
        return set_up_placeholder(app, num, movement_type);
    if (movement_type == movement::floor) return kotei_flo_req(app, num);
    if (movement_type == movement::companion) {
        // Companions never collide, starting with the first frame. Otherwise they would block the
        // path in a narrow passage.
        set_flags2(app, num, character_flag2::no_collision);
        set_character_position(app, num, app.gchr_x[0], app.gchr_y[0]);
    }
    const bool was_restored = sp_chr_recall(app, num);
    if (record.special == kPartnerType) set_up_partner(app, num, was_restored);
    restore_carried(app, num);
    if (movement::walks_straight(movement_type)) {
        constexpr int kSlowSpeed = 6;
        app.gchr_hp[num] = 1;
        app.gchr_spd[num] = kSlowSpeed;
    }
}

void add_map_picture(GameLib& app, int num, const CharacterRecord& record) {
    if (record.x == 0 || record.y == 0) return;
    const TraitFlags traits = trait_flags(record);
    set_flags(app, num, traits.flags);
    ChrSpr picture;
    picture.x = record.shift_x + record.x * kCellSize + round_down(app.map_move_ofs_x, kCellSize);
    picture.y = record.shift_y + record.y * kCellSize + round_down(app.map_move_ofs_y, kCellSize);
    picture.sprno = record.image;
    picture.muki = record.facing;
    picture.alpha = record.opacity ? record.opacity : 100;
    picture.type = record.type;
    picture.layer =
        traits.flags2 & character_flag2::above_map ? kAboveUpperLayer : kBelowUpperLayer;
    char_map_spr_req(app, picture);
}

/// Sets a character's type and movement. In a record of the type `special`, the number of the
/// movement is the kind of a special object instead, such as a block or a gate.
void set_types(GameLib& app, int num, const CharacterRecord& record) {
    constexpr int kNotSpecial = -1, kFirstBlock = 5, kLastBlock = 6;  // values of `gchr_spc`
    const int kind = record.type == character_type::special ? record.movement : kNotSpecial;
    const bool is_block = kind >= kFirstBlock && kind <= kLastBlock;
    const int type = is_block ? character_type::push_block : record.type;
    const int movement_type = is_block ? movement::stationary : record.movement;
    app.gchr_spc[num] = static_cast<std::int8_t>(kind);
    app.gchr_char_type[num] = static_cast<std::int8_t>(type);
    app.gchr_move_type[num] = static_cast<std::int8_t>(movement_type);
}

/// What a number in `CharacterRecord::shift_x` or `shift_y` moves: the character, or only its
/// picture.
struct Shift {
    int character, picture;
};
constexpr Shift shift_from(int recorded) {
    if (recorded > kPictureShiftOffset) return {0, recorded - kPictureShiftOffset};
    return {recorded, 0};
}

/// Applies the record's shift to a character at position `at`. Returns the character's new
/// position.
Position apply_shift(GameLib& app, int num, const CharacterRecord& record, Position at) {
    const Shift x = shift_from(record.shift_x), y = shift_from(record.shift_y);
    app.gchr_ofs_x[num] = static_cast<std::int8_t>(x.picture);
    app.gchr_ofs_y[num] = static_cast<std::int8_t>(y.picture + record.picture_drop);
    return {at.x + x.character, at.y + y.character};
}

/// Ends what the previous character with this number has started. The new one must not continue its
/// path, or keep its props or its glow.
void end_previous_character(GameLib& app, int num, const CharacterRecord& record) {
    const bool is_new_character = num != app.plyIdx && app.gchr_image_num[num] != record.image;
    const bool stops_glowing = has_flags2(app, num, character_flag2::glows) &&
                               !(trait_flags(record).flags2 & character_flag2::glows);
    if (is_new_character || stops_glowing) remove_aura(app, num);
    if (!is_new_character) return;
    move_chr_kill(app, num);
    clear_props(app, num);
}

struct Placement {
    Position at;
    int facing;
};

/// Determines where a new character appears. For a party that has come through a warp, this is the
/// warp's destination, and the arrival is finished here.
Placement determine_placement(GameLib& app, int num, const CharacterRecord& record) {
    const Position offset = store_script_offset(app, num, record);
    const bool has_position = record.x != 0 && record.y != 0;
    const Position cell_offset =
        has_position ? Position{round_down(offset.x, kCellSize), round_down(offset.y, kCellSize)}
                     : Position{0, 0};
    const bool always_faces_down = record.facing == CharacterRecord::kAlwaysFacesDown;
    const Placement recorded = {
        {record.x * kCellSize + cell_offset.x, record.y * kCellSize + cell_offset.y},
        always_faces_down ? facing::down : record.facing};
    if (num != app.plyIdx || !app.worpFlg) return recorded;
    const bool has_destination = app.worpPosX >= 0;
    const Placement arrival =
        has_destination ? Placement{warp_destination(app, num), app.worpMuki} : recorded;
    finish_arrival(app, arrival.at, recorded.facing);
    return arrival;
}

/// Creates or removes the characters of `count` placeholders, starting with the slot `first`. A
/// record of 0 removes a character.
void update_placeholders(GameLib& app, int first, int count, const int* records) {
    for (int i = 0; i < count && first + i < kFieldCharacters; ++i) {
        const int num = first + i;
        const bool empty = !has_flags(app, num, character_flag::in_use) ||
                           has_flags2(app, num, character_flag2::placeholder);
        if (empty && records[i] != 0) {
            app.gchr_flg[num] = app.gchr_flg2[num] = 0;
            CharacterRecord record = read_character(app, records[i]);
            constexpr CharacterRecord kDefault;
            record.opacity = kDefault.opacity;
            record.turn = kDefault.turn;
            record.size = kDefault.size;
            record.event = kDefault.event;
            gchr_Chara(app, num, record);
        } else if (!empty && records[i] == 0) {
            app.gchr_flg[num] = character_flag::in_use | character_flag::off_map;
            app.gchr_flg2[num] = character_flag2::placeholder;
            app.gchr_char_type[num] = character_type::floor_object;
        }
    }
}

}  // namespace

CharacterRecord read_character(const GameLib& app, int record_offset) {
    const auto byte = [&](int offset) -> int {
        const std::size_t index = static_cast<std::size_t>(record_offset + offset);
        return index < app.scr_data.size() ? static_cast<std::uint8_t>(app.scr_data[index]) : 0;
    };
    const auto number = [&](int offset) { return byte(offset) | byte(offset + 1) << 8; };
    // These bytes contain several values each.
    const int types = byte(3), more_traits = byte(11), options = byte(13), turn_or_size = byte(19);
    constexpr int kAlwaysOnMapFlag = 1, kSitsFlag = 8, kSitsHighFlag = 16;
    constexpr int kSittingDrop = 10, kHighSeatDrop = -8, kMinSize = 10;
    const auto bits = [](int value, int first, int count) {
        return value >> first & ((1 << count) - 1);
    };

    CharacterRecord record;
    record.image = byte(1) | bits(options, 5, 2) << 8;
    record.facing = byte(2);
    record.type = bits(types, 4, 4);
    record.movement = bits(types, 0, 4) | bits(more_traits, 0, 1) << 4;
    record.x = number(4);
    record.y = number(6);
    record.special = byte(8);
    record.width = byte(9);
    record.height = byte(10);
    record.shift_x = byte(12);
    record.is_always_on_map = options & kAlwaysOnMapFlag;
    if (options & kSitsFlag) {
        record.picture_drop = kSittingDrop;
    } else if (options & kSitsHighFlag) {
        record.picture_drop = kHighSeatDrop;
    }
    record.shift_y = byte(14);
    record.traits = byte(15) | bits(more_traits, 1, 7) << 8;
    record.box_location = byte(16);
    record.event = byte(17);
    record.opacity = byte(18);
    if (turn_or_size >= kMinSize) {
        record.size = turn_or_size;
    } else {
        record.turn = turn_or_size;
    }
    return record;
}

bool gchr_Chara(GameLib& app, int num, const CharacterRecord& record) {
    if (num < 0 || num >= kFieldCharacters) return true;
    const bool is_player = num == app.plyIdx, is_box = record.image == image::plain_box;
    if (record.movement == kMapPictureMovement) {
        add_map_picture(app, num, record);
        return false;
    }

    end_previous_character(app, num, record);
    const Placement placement = determine_placement(app, num, record);
    app.gchr_flg2[num] = 0;
    if (record.facing == CharacterRecord::kAlwaysFacesDown ||
        character_sprite(record.image).isVecChr)
        set_flags2(app, num, character_flag2::never_turns);
    set_types(app, num, record);
    app.gchr_eve[num] = static_cast<std::int8_t>(record.event);
    set_flags(app, num, character_flag::in_use);
    app.gchr_image_num[num] = static_cast<std::int16_t>(record.image);
    reset_actions(app, num);
    app.gchr_ofs_x[num] = app.gchr_ofs_y[num] = 0;
    const Position at = is_box ? placement.at : apply_shift(app, num, record, placement.at);
    set_size_and_turn(app, num, record);
    set_position_and_home(app, num, at.x, at.y);
    set_facing(app, num, placement.facing);
    app.gchr_make_muki[num] = app.gchr_muki[num];
    app.gchr_atr_size_x[num] = is_box ? kCellSize : record.width * kCellSize;
    app.gchr_atr_size_y[num] = is_box ? kCellSize : record.height * kCellSize;
    if (is_player) ResetAtrSizePlayer(app);
    const TraitFlags traits = trait_flags(record);
    set_flags(app, num, traits.flags);
    app.gchr_flg2[num] |= static_cast<int>(traits.flags2);
    set_opacity_and_shadow(app, num, record.opacity);
    // For a box, `special` isn't a kind of character, but the box's row in `tbox_data`.
    app.gchr_para1[num] = is_box ? record.special : 0;
    app.gchr_spc_type[num] = static_cast<std::int8_t>(is_box ? 0 : record.special);
    app.gchr_hp[num] = is_box;  // see `is_active`
    start_traits(app, num, record.traits);
    set_up_by_type(app, num, record);
    gchr_hig_get(app, num, app.gchr_x[num], app.gchr_y[num]);
    return true;
}

void sub_mst_make_ctrl(GameLib& app) {
    app.mst_chr_cnt = std::clamp<int>(app.makMstCnt, 0, app.makMstIdx.size());
    update_placeholders(app, app.mst_chr_idx, app.mst_chr_cnt, app.makMstIdx.data());
}

void sub_obj_make_ctrl(GameLib& app) {
    app.obj_chr_cnt = std::clamp<int>(app.makObjCnt, 0, app.makObjIdx.size());
    update_placeholders(app, app.obj_chr_idx, app.obj_chr_cnt, app.makObjIdx.data());
}

}  // namespace seirinki
