/*
 * Turns a 20-byte character record into a live character in one slot of the `gchr_*` arrays.
 * read_character() unpacks the bytes. gchr_Chara() converts cells to dots, resets what the slot
 * held and applies the common settings, then begin_kind() branches by kind and may override them.
 * Slot 0 has to be made first, because the other characters read its position and offset.
 * Placeholders note where their slots begin, and the two sub_*_make_ctrl() functions later fill or
 * empty those slots through renew().
 */
#include "field/actors/making.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "data/engine/actors.h"
#include "data/engine/treasure.h"
#include "effects/auras.h"
#include "field/actors/behaviour.h"
#include "field/actors/boxes.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/floating.h"
#include "field/actors/floors.h"
#include "field/actors/hits.h"
#include "field/actors/kept_objects.h"
#include "field/actors/land.h"
#include "field/actors/map_sprites.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/props.h"
#include "field/actors/rails.h"
#include "field/actors/rides.h"
#include "field/actors/vehicles.h"
#include "field/actors/warps.h"
#include "render/event_patterns.h"
#include "render/sprite_tables.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// `kMapPicture` is compared with a record's movement, the other two with its type.
constexpr int kMapPicture = 14, kPlaceholder = 13, kConverted = 5;
// A shift or opacity of exactly 100 is still an ordinary value; the special meaning starts at 101.
// `kLeastSize` is the lowest `turn` that is read as a size.
constexpr int kDrawnShift = 100, kNoShadow = 100, kLeastSize = 10;

/// The flags in `gchr_flg` and `gchr_flg2` that each trait sets.
struct Behaviour {
    // In a row of `kBehaviours` this is a single trait; in the result of behaviour() it holds all
    // bits of the record.
    int bearing = 0;
    std::uint32_t flags = 0, flags2 = 0;
};
// Jumping, shivering, floating and glowing also have to be started in begin_behaviour(), because
// the flags alone set no speeds or counters. Rows may share a flag, since behaviour() combines
// them with OR.
constexpr Behaviour kBehaviours[] = {
    {bearing::stares, flag::keeps_facing, flag2::turns_by_force},
    {bearing::jumps, flag::jumps},
    {bearing::shivers, flag::shivers},
    {bearing::glows, 0, flag2::glows},
    {bearing::floats, 0, flag2::floats},
    {bearing::above, 0, flag2::upper_pass},
    {bearing::mirrored, 0, flag2::mirrored},
    {bearing::beckons, flag::shows_notice},
    {bearing::frozen, flag::frozen},
    {bearing::blinks, flag::blinking},
    {bearing::rigid, flag::keeps_facing},
    {bearing::spins, flag::turns_forwards},
    {bearing::close_up, flag::fades_with_zoom},
    {bearing::shunned, 0, flag2::shunned},
};

// Example: a record with `stares` and `glows` gets `keeps_facing` in `flags`, and both
// `turns_by_force` and `glows` in `flags2`. Bits without a row add no flags.
Behaviour behaviour(const CharacterRecord& record) {
    Behaviour all{record.behaviour};
    for (const Behaviour& one : kBehaviours) {
        if (!(record.behaviour & one.bearing)) continue;
        all.flags |= one.flags;
        all.flags2 |= one.flags2;
    }
    return all;
}

/// Returns the offset that the script's positions have around a character (see "offset area" in
/// script/triggers.h), and stores it for the character. Afterwards, the current offset is that of
/// the party again.
Spot make_base(GameLib& app, int num, const CharacterRecord& record) {
    // A record at 0, 0 has no place of its own, so the party's stored offset is kept for it.
    const bool placed = record.x != 0 || record.y != 0;
    // The result arrives in `map_move_ofs_x` and `map_move_ofs_y`, which all characters share. It
    // has to be copied before the second call below overwrites it. Slot 0 makes neither call and
    // takes the offset as it stands.
    if (num != 0) chk_area_move(app, record.x * kCell, record.y * kCell);
    const Spot offset = {app.map_move_ofs_x, app.map_move_ofs_y};
    app.gchr_make_base_x[num] = num == 0 || placed ? app.map_move_ofs_x : app.gchr_make_base_x[0];
    app.gchr_make_base_y[num] = num == 0 || placed ? app.map_move_ofs_y : app.gchr_make_base_y[0];
    if (num != 0) chk_area_move(app, app.gchr_x[0], app.gchr_y[0]);
    return offset;
}

/// Places the party when it arrives through a warp: at the warp's destination, not at the position
/// in the record.
void place_arrival(GameLib& app, int num, Spot& at, int& facing) {
    set(app, place::arrival_facing, facing);
    // A negative `worpPosX` means that the warp names no position, so the record's position and
    // facing stay. Otherwise the offset stored by make_base() belongs to the wrong spot and is
    // replaced along with the position.
    if (app.worpPosX >= 0) {
        facing = app.worpMuki;
        chk_area_move(app, app.worpPosX, app.worpPosY);
        at = {app.worpPosX + app.map_move_ofs_x, app.worpPosY + app.map_move_ofs_y};
        app.gchr_make_base_x[num] = app.map_move_ofs_x;
        app.gchr_make_base_y[num] = app.map_move_ofs_y;
    }
    set(app, place::arrival_x, at.x);
    set(app, place::arrival_y, at.y);
    // walk_in() needs a `worpWalk` of at least 4, so 0 makes the party appear on the spot.
    // Clearing `worpFlg` afterwards lets a later making of the party use its record's position
    // again.
    if (app.worpFlg == 2 || app.worpFlg == 4) app.worpWalk = 0;
    app.worpFlg = 0;
}

// Examples: 0 gives 100 (full), 1 gives 0 (invisible), 60 stays 60, and 160 gives 60 without a
// shadow. After the subtraction, a value that is still above 100 counts as full.
void set_opacity(GameLib& app, int num, int opacity) {
    if (opacity > kNoShadow) {
        raise(app, num, flag::no_shadow);
        opacity -= kNoShadow;
    }
    const bool given = opacity >= 1 && opacity <= 100;
    app.gchr_alpha[num] = static_cast<std::int8_t>(!given ? 100 : opacity == 1 ? 0 : opacity);
}

// One number carries either a size or a turn, never both: 150 gives a scale of 1.5 and no turn,
// while 3 gives a scale of 1 and turn 3.
void set_size_and_colour(GameLib& app, int num, int percent) {
    const float size = percent >= kLeastSize ? static_cast<float>(percent) / 100 : 1;
    app.gchr_scaleW[num] = app.gchr_make_scaleW[num] = size;
    app.gchr_scaleH[num] = app.gchr_make_scaleH[num] = size;
    app.gchr_color[num] = Colour(1);
    const auto turn = static_cast<std::int8_t>(percent >= kLeastSize ? 0 : percent);
    app.gchr_ang[num] = app.gchr_make_ang[num] = turn;
}

/// Ends everything that a character may be doing: moves, turns, hops, fades and conversations.
void at_rest(GameLib& app, int num) {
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
    app.gchr_kubifuri_cnt[num] = app.ground_way[num] = 0;
    app.gchr_fuk[num] = -1;
    app.gchr_fuk_move_cnt[num] = 0;
    ResetGchrFloating(app, num);
    EvePtnCtrl::Free(app, num);
}

// Must run after at_rest(), which zeroes the hop and shiver values written here and resets
// floating. In the other order, a jumping character would stand still.
void begin_behaviour(GameLib& app, int num, int bearings) {
    if (bearings & bearing::jumps) {
        constexpr int kMiddleHop = 2, kForever = 21;
        app.gchr_old_z[num] = kForever;
        app.gchr_make_z[num] = app.gchr_object_z[num] = SYSDAT::pyon_spd_tbl[kMiddleHop].speed;
        app.gchr_pyon_wait[num] = app.gchr_pyon_wait_add[num] = 2;
    }
    if (bearings & bearing::shivers) app.gchr_add_pru[num] = app.gchr_add_pru_cnt[num] = 1;
    if (bearings & bearing::floats) StartGchrFloating(app, num);
    if (bearings & bearing::glows) change_aura(app, num, {.opacity = 0.8f});
}

bool can_begin(GameLib& app, int num, Dot place) {
    // Adding half a cell before dividing picks the nearest cell: 2.25 cells gives cell 2, 2.75
    // cells gives cell 3.
    const Dot middle = {(place.x + kCell / 2) / kCell, (place.y + kCell / 2) / kCell};
    // The land is tested as for walking, even if the party is in a vehicle, and -1 leaves out the
    // comparison of height levels.
    const int rank = map_hit_get(app, num, middle.x, middle.y, true, -1);
    const bool outside = middle.x >= app.map_size_x || middle.y >= app.map_size_y;
    // Sea and walls that fill only part of a cell don't rule a place out. `map_hit_umi` describes
    // a looked-up cell, so it is read after the lookup above.
    const bool wall = !passable(app, rank) && !isMapAtrHalf(app, rank) && !app.map_hit_umi;
    const bool closed =
        passable(app, rank) && map_dat_height_get(app, middle.x, middle.y, -1) == kNoFloor;
    return !outside && !wall && !closed;
}

/// Returns the position at which the party of a loaded save starts. In a newer version of the map,
/// the saved position may be in a wall, or on ground that is now closed, such as the depths of a
/// forest. In that case, the party starts at the map's entrance. If a scene has left the party half
/// inside a wall, it starts beside that wall.
Dot saved_place(GameLib& app, int num) {
    const Dot saved = {get(app, place::player_x), get(app, place::player_y)};
    if (on_world_map(app) || can_begin(app, num, saved)) return saved;
    // Dividing and multiplying again drops the part within a cell. A party at 2.75 cells was
    // tested in cell 3 and is now tried in cell 2. At 2.25 cells, the test gives cell 2 both
    // times, so the entrance is used.
    const Dot beside = {saved.x / kCell * kCell, saved.y / kCell * kCell};
    return can_begin(app, num, beside) ? beside : map_entrance(app, saved);
}

/// Keeps the position to which the party returns after a fall, if the game was saved on a floor
/// over a hole. The party's own position can't be used for that, because there is a hole below it.
void keep_entry(GameLib& app, int num, Dot entry) {
    const auto hole = [&](Dot at) {
        const int x = (at.x + kCell / 2) / kCell, y = (at.y + kCell / 2) / kCell;
        return is_hole(app, map_hit_get(app, num, x, y, false, -1));
    };
    const bool known = entry.x > 0 && entry.y > 0;
    // The entry is stored only if it is known, is not over a hole itself, and the party now stands
    // over one. An entry over a hole would let the party fall again after its return.
    if (!known || hole(entry) || !hole({app.gchr_x[num], app.gchr_y[num]})) return;
    set(app, place::pair_entry_x[num], entry.x);
    set(app, place::pair_entry_y[num], entry.y);
}

/// Places the party where a loaded save continues.
void continue_party(GameLib& app, int num) {
    const auto [x, y] = saved_place(app, num);
    app.continue_flg = 0;
    app.gchr_ang[num] = app.gchr_make_ang[num] = 0;
    // The offset has to be that of the resumed position, so the area is looked up before the two
    // values are copied.
    chk_area_move(app, x, y);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
    move_character(app, num, x, y);
    // The start position comes from the save and not from the resumed position, so it still tells
    // where the party began on this map.
    app.gchr_make_x[num] = static_cast<std::int16_t>(get(app, place::player_start_x));
    app.gchr_make_y[num] = static_cast<std::int16_t>(get(app, place::player_start_y));
    face(app, num, get(app, place::player_start_facing));
}

/// Lets the party walk into the map: it starts one cell further back and walks to its position.
void walk_in(GameLib& app, int num) {
    // Below 4, no walk is due and the party stays where it was placed.
    if (app.worpWalk < 4) return;
    app.worpWalk = 1;
    const int x = app.gchr_x[num], y = app.gchr_y[num];
    // The step is subtracted for the start, and the original position becomes the target. With a
    // step of 1 in x, the party starts at x - `kCell` and walks to x.
    const Step ahead = step_towards(app.gchr_muki[num] & 3);
    move_character(app, num, x - ahead.x * kCell, y - ahead.y * kCell);
    app.gchr_object_x[num] = static_cast<std::int16_t>(x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(y);
}

/// Places a vehicle where the party left it.
void begin_vehicle(GameLib& app, int num) {
    // The ship in slot 1 is vehicle 0, and the airship in slot 2 is vehicle 1. The stored position
    // and facing replace those of the record.
    const int vehicle = num - 1;
    place_character(app, num, world_ride_pos_get(app, vehicle, 0),
                    world_ride_pos_get(app, vehicle, 1));
    face(app, num, world_ride_pos_get(app, vehicle, 2));
    app.gchr_make_muki[num] = app.gchr_muki[num];
    app.gchr_ang[num] = app.gchr_make_ang[num] = 0;
    if (app.gchr_image_num[num] == image::airship) raise(app, num, flag::frozen);
}

void begin_party(GameLib& app, int num) {
    // continue_party() clears `continue_flg`, but the steps further down still depend on it.
    const bool continues = app.continue_flg;
    // Read before the party is placed, so that keep_entry() can put back what the save held,
    // whatever the steps in between store there.
    const Dot entry = {get(app, place::pair_entry_x[num]), get(app, place::pair_entry_y[num])};
    if (continues) continue_party(app, num);
    if (on_world_map(app)) {
        set(app, place::map_marker_x, app.gchr_x[num]);
        set(app, place::map_marker_y, app.gchr_y[num]);
    }
    app.gchr_hp[num] = 1;
    // After a load, these are the values that continue_party() has just read from the same saved
    // fields, so storing them again keeps them.
    const int made_x = app.gchr_make_x[num], made_y = app.gchr_make_y[num];
    set(app, place::player_x, app.gchr_x[num]);
    set(app, place::player_y, app.gchr_y[num]);
    set(app, place::player_start_x, made_x);
    set(app, place::player_start_y, made_y);
    set(app, place::player_start_facing, app.gchr_muki[num]);
    set(app, place::player_facing, app.gchr_muki[num]);
    chara_worp(app, app.gchr_object_x[num], app.gchr_object_y[num], app.gchr_muki[num]);
    // The exchange clears the request, so that the change happens for one arrival only.
    if (std::exchange(app.sys->statAirShipWorp2Char, false)) changeCharAirShipWorp2Char(app);
    raise(app, num, flag::always_seen | flag::player);
    gctrl_play_make(app, num);
    if (continues) keep_entry(app, num, entry);
    app.ply_atr_now_eve_set_flg = !continues || get(app, place::next_scene_underfoot) != 1;
    if (continues)
        LoadRailMode(app);
    else
        walk_in(app, num);
    if (app.sys->m_MapInEveTyp == EMapInEveTyp::HidePlayer) app.gchr_alpha[num] = 0;
}

void begin_box(GameLib& app, int num, int box_place) {
    // The first box made fixes the base, and the others are numbered by their distance from it:
    // with the first in slot 40, slot 43 is box 3. Boxes therefore need consecutive slots, in the
    // order of the table of boxes.
    if (app.tboxIdx == -1) app.tboxIdx = num;
    const int box = num - app.tboxIdx, map = get(app, place::map);
    const int content = map_box(map, box).content;
    // A result of 0 keeps the picture from the record.
    if (const int image = closed_picture(content)) {
        app.gchr_image_num[num] = static_cast<std::int16_t>(image);
    }
    if (tbox_open_chk(app, map, box)) tbx_open_set(app, num);
    // `box_place` counts from 1, the function's argument from 0.
    map_item_max_add(app, box_place - 1, box);
}

void begin_placeholder(GameLib& app, int num, int purpose) {
    enum { for_warps, for_monsters, for_objects };
    // Assigned and not added, so the trait flags that gchr_Chara() has just stored are dropped.
    // renew() recognises a free slot by this flag.
    app.gchr_flg2[num] = flag2::placeholder;
    if (purpose > for_objects) return;
    // The lowest slot wins, whatever the order: placeholders in slots 30, 31 and 32 leave 30,
    // where renew() starts. For warps, the placeholder made last counts.
    if (purpose == for_objects) app.obj_chr_idx = std::min(app.obj_chr_idx, num);
    if (purpose == for_monsters) app.mst_chr_idx = std::min(app.mst_chr_idx, num);
    if (purpose == for_warps) app.worp_chr_idx = num;
    raise(app, num, flag::off);
    app.gchr_char_type[num] = kind::floor_thing;
    app.gchr_move_type[num] = movement::stands;
}

/// Sets up what only certain kinds of characters need.
void begin_kind(GameLib& app, int num, const CharacterRecord& record) {
    // The movement is read from the slot and not from the record, because set_kind() may have
    // changed it.
    const int image = record.image, way = app.gchr_move_type[num];
    if (num == app.plyIdx) return begin_party(app, num);
    // The picture is tested as well as the slot, so another character in slot 1 or 2 is set up
    // like the rest.
    if ((num == 1 && image == image::ship) || (num == 2 && image == image::airship))
        return begin_vehicle(app, num);
    if (image == image::fine_box || image == image::plain_box)
        return begin_box(app, num, record.box_place);
    if (app.gchr_char_type[num] == kind::push_block) return block_comes(app, num);
    if (record.type == kPlaceholder) return begin_placeholder(app, num, way);
    if (way == movement::travels) return kotei_flo_req(app, num);
    if (way == movement::follows) {
        // Companions never collide, starting with the first frame. Otherwise they would block the
        // path in a narrow passage.
        app.gchr_flg2[num] |= flag2::no_collision;
        move_character(app, num, app.gchr_x[0], app.gchr_y[0]);
    }
    const bool known = sp_chr_recall(app, num);
    if (record.special == kPartner) partner_comes(app, num, known);
    carried_comes(app, num);
    if (movement::goes_straight_on(way)) {
        constexpr int kSlow = 6;
        app.gchr_hp[num] = 1;
        app.gchr_spd[num] = kSlow;
    }
}

// Returns false in both cases, which tells the caller that no slot is taken. A record with 0 in x
// or y draws nothing. The shift is added in full here, without the special meaning that shift()
// gives to values above 100.
bool make_map_picture(GameLib& app, int num, const CharacterRecord& record) {
    if (record.x == 0 || record.y == 0) return false;
    const Behaviour way = behaviour(record);
    raise(app, num, way.flags);
    ChrSpr picture;
    picture.x = record.shift_x + record.x * kCell + on_grid(app.map_move_ofs_x, kCell);
    picture.y = record.shift_y + record.y * kCell + on_grid(app.map_move_ofs_y, kCell);
    picture.sprno = record.image;
    picture.muki = record.facing;
    picture.alpha = record.opacity ? record.opacity : 100;
    picture.type = record.type;
    picture.layer = way.flags2 & flag2::upper_pass ? 1 : 0;
    char_map_spr_req(app, picture);
    return false;
}

void set_kind(GameLib& app, int num, const CharacterRecord& record) {
    int type = record.type, way = record.movement;
    app.gchr_spc[num] = -1;
    // For this type, the movement number is a special kind, kept in `gchr_spc`. Kinds 5 and 6
    // become push blocks that stand still, which begin_kind() then passes to block_comes(). Other
    // kinds keep type and movement.
    if (type == kConverted) {
        app.gchr_spc[num] = static_cast<std::int8_t>(way);
        if (way == 5 || way == 6) {
            type = kind::push_block;
            way = movement::stands;
        }
    }
    app.gchr_char_type[num] = static_cast<std::int8_t>(type);
    app.gchr_move_type[num] = static_cast<std::int8_t>(way);
}

/// Applies the record's shift. Small values move the character, larger values only its picture.
void shift(GameLib& app, int num, const CharacterRecord& record, Spot& at) {
    // A plain box uses `special` as its number, and ignores the shift and `lower`.
    const bool box = record.image == image::plain_box;
    app.gchr_ofs_x[num] = app.gchr_ofs_y[num] = 0;
    app.gchr_para1[num] = box ? record.special : 0;
    if (box) return;
    // Example: 30 moves the character itself by 30 dots, while 130 leaves it in place and draws
    // its picture 30 dots further on. x and y are decided separately.
    const auto apply = [](int dots, int& place, std::int8_t& drawn) {
        if (dots <= kDrawnShift) {
            place += dots;
        } else {
            drawn = static_cast<std::int8_t>(dots - kDrawnShift);
        }
    };
    apply(record.shift_x, at.x, app.gchr_ofs_x[num]);
    apply(record.shift_y, at.y, app.gchr_ofs_y[num]);
    app.gchr_ofs_y[num] = static_cast<std::int8_t>(app.gchr_ofs_y[num] + record.lower);
}

/// Creates or removes the characters of `count` placeholders, starting with the slot `first`. A
/// record of 0 removes a character.
void renew(GameLib& app, int first, int count, const int* records) {
    for (int i = 0; i < count && first + i < kFieldCharacters; ++i) {
        const int num = first + i;
        // A removed character becomes a placeholder again, so its slot can be filled later.
        const bool empty = !has(app, num, flag::in_use) ||
                           (app.gchr_flg2[num] & static_cast<int>(flag2::placeholder));
        // An occupied slot with a record other than 0 is left alone, even if the record has
        // changed. To replace a character, its slot must first be emptied by a 0.
        if (empty && records[i] != 0) {
            // gchr_Chara() resets `gchr_flg2` but not `gchr_flg`, so without this the
            // placeholder's `off` flag would stay set on the new character.
            app.gchr_flg[num] = app.gchr_flg2[num] = 0;
            CharacterRecord record = read_character(app, records[i]);
            // These characters appear with full opacity, normal size and no event, whatever their
            // record says in these bytes.
            record.opacity = record.turn = 0;
            record.event = 255;
            gchr_Chara(app, num, record);
        } else if (!empty && records[i] == 0) {
            app.gchr_flg[num] = flag::in_use | flag::off;
            app.gchr_flg2[num] = flag2::placeholder;
            app.gchr_char_type[num] = kind::floor_thing;
        }
    }
}

}  // namespace

CharacterRecord read_character(const GameLib& app, int at) {
    // Bytes outside the script data read as 0. A negative position becomes a huge unsigned index
    // and is caught by the same comparison.
    const auto byte = [&](int offset) -> int {
        const std::size_t index = static_cast<std::size_t>(at + offset);
        return index < app.scr_data.size() ? static_cast<std::uint8_t>(app.scr_data[index]) : 0;
    };
    CharacterRecord record;
    // Bits 5 and 6 of byte 13 extend the picture number to 10 bits: 44 in byte 1 and 0x20 in byte
    // 13 give 256 + 44 = 300.
    record.image = byte(1) | (byte(13) >> 5 & 3) << 8;
    record.facing = byte(2);
    record.type = byte(3) >> 4;
    // Bit 0 of byte 11 is the fifth bit of the movement: 0x42 in byte 3 and 1 in byte 11 give type
    // 4 and movement 2 + 16 = 18.
    record.movement = (byte(3) & 15) | (byte(11) & 1) << 4;
    record.x = byte(4) | byte(5) << 8;
    record.y = byte(6) | byte(7) << 8;
    record.special = byte(8);
    record.width = byte(9);
    record.height = byte(10);
    constexpr int kSits = 8, kSitsHigh = 16;
    // If both bits are set, `kSits` wins. A negative value raises the picture.
    record.lower = byte(13) & kSits ? 10 : byte(13) & kSitsHigh ? -8 : 0;
    record.shift_x = byte(12);
    record.stands_apart = byte(13) & 1;
    record.shift_y = byte(14);
    // The upper seven bits of byte 11 become bits 8 to 14, since its lowest bit belongs to the
    // movement: 5 in byte 11 adds 2 << 8 = 512.
    record.behaviour = byte(15) | byte(11) >> 1 << 8;
    record.box_place = byte(16);
    record.event = byte(17);
    record.opacity = byte(18);
    record.turn = byte(19);
    return record;
}

// A number outside the table also returns true, although nothing is made: false is kept for map
// pictures.
bool gchr_Chara(GameLib& app, int num, const CharacterRecord& record) {
    if (num < 0 || num >= kFieldCharacters) return true;
    const bool player = num == app.plyIdx, box = record.image == image::plain_box;
    if (record.movement == kMapPicture) return make_map_picture(app, num, record);

    // If another character takes over this number, it must not continue the path of the previous
    // one, or keep its props or its glow.
    const Behaviour way = behaviour(record);
    // Compares with the slot's old picture, so it has to come before the new number is stored. The
    // glow also goes if the picture stays the same but the new record lacks that trait; this needs
    // the old `gchr_flg2`, which is cleared further down.
    const bool another = !player && app.gchr_image_num[num] != record.image;
    if (another || (app.gchr_flg2[num] & ~way.flags2 & flag2::glows)) remove_aura(app, num);
    if (another) {
        move_chr_kill(app, num);
        end_props(app, num);
    }
    const Spot offset = make_base(app, num, record);
    // With 0 in x or y, the position isn't tied to an area, so no offset is added.
    const bool in_area = record.x != 0 && record.y != 0;
    Spot at = {record.x * kCell + (in_area ? on_grid(offset.x, kCell) : 0),
               record.y * kCell + (in_area ? on_grid(offset.y, kCell) : 0)};
    app.gchr_flg2[num] = 0;
    const bool frontal = record.facing == CharacterRecord::kFrontal;
    if (frontal || drawn_as(record.image).isVecChr) app.gchr_flg2[num] |= flag2::never_turns;
    int facing = frontal ? 3 : record.facing;
    // Must follow make_base(), whose stored offset it may replace, and precede place_character(),
    // which uses the changed position.
    if (player && app.worpFlg) place_arrival(app, num, at, facing);

    set_kind(app, num, record);
    // 255, for no event, becomes -1 in the signed byte.
    app.gchr_eve[num] = static_cast<std::int8_t>(record.event);
    raise(app, num, flag::in_use);
    app.gchr_image_num[num] = static_cast<std::int16_t>(record.image);
    at_rest(app, num);
    shift(app, num, record, at);
    set_size_and_colour(app, num, record.turn);
    place_character(app, num, at.x, at.y);
    face(app, num, facing);
    app.gchr_make_muki[num] = app.gchr_muki[num];
    app.gchr_atr_size_x[num] = box ? kCell : record.width * kCell;
    app.gchr_atr_size_y[num] = box ? kCell : record.height * kCell;
    if (player) ResetAtrSizePlayer(app);
    raise(app, num, way.flags);
    app.gchr_flg2[num] |= static_cast<int>(way.flags2);
    set_opacity(app, num, record.opacity);
    app.gchr_spc_type[num] = static_cast<std::int8_t>(box ? 0 : record.special);
    // 1 for a plain box and 0 for others; begin_kind() raises it to 1 for the party and for
    // characters that go straight on.
    app.gchr_hp[num] = box;
    begin_behaviour(app, num, record.behaviour);
    begin_kind(app, num, record);
    // Comes last because begin_kind() may have moved the character, for example a vehicle or a
    // companion.
    gchr_hig_get(app, num, app.gchr_x[num], app.gchr_y[num]);
    return true;
}

// Record i belongs to slot `mst_chr_idx` + i, so the placeholders must be consecutive. With index
// 30 and the records 400, 0 and 520, slots 30 and 32 are filled if free, and slot 31 is emptied.
// The clamp keeps the count within the list.
void sub_mst_make_ctrl(GameLib& app) {
    app.mst_chr_cnt = std::clamp<int>(app.makMstCnt, 0, app.makMstIdx.size());
    renew(app, app.mst_chr_idx, app.mst_chr_cnt, app.makMstIdx.data());
}

// Works like sub_mst_make_ctrl(), with the slots that the placeholders for objects have noted in
// `obj_chr_idx`.
void sub_obj_make_ctrl(GameLib& app) {
    app.obj_chr_cnt = std::clamp<int>(app.makObjCnt, 0, app.makObjIdx.size());
    renew(app, app.obj_chr_idx, app.obj_chr_cnt, app.makObjIdx.data());
}

}  // namespace seirinki
