/*
 * Applies what the ground does to those who stand on it: belts carry them, ice makes them slide,
 * and harmful floors cost the party HP. Everything starts from the tile patterns under a point,
 * which are compared with the pattern ranges of the current tile set. jidou_yuka_mov_chk moves
 * characters cell by cell and decides anew each time one has arrived. `ground_direction` holds the
 * state between calls: -1 is switched off, 0 is at rest, and higher values are a direction plus 1.
 * DamageYukaCtrl handles damage separately and remembers the last harmful cell.
 */
#include "field/map/ground.h"

#include <algorithm>

#include "data/engine/tiles.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_flags.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/field_damage.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/frame.h"
#include "field/actors/move_slots.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "input/key_masks.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Marks both a missing pattern and a missing belt direction.
constexpr int kNone = -1;

// Damaging floors.

bool contains_any(const PatternRange& range, const Array<int, 4>& patterns) {
    // A negative `first` marks an empty range. The test also keeps the filler value -1 in
    // `patterns` from ever matching.
    return range.first >= 0 && std::ranges::any_of(patterns, [&](int pattern) {
               return pattern >= range.first && pattern <= range.last;
           });
}

/// Whether an object covers the ground at this position and so protects from a damaging floor.
bool is_floor_covered(const GameLib& app, PixelPosition at) {
    // The player is left out, since otherwise the party's own body could count as cover for the
    // floor beneath it.
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (num == app.plyIdx || num == app.worp_chr_idx || !gchr_chk_life(app, num)) continue;
        if (!has_flags(app, num, character_flag::hidden) && body(app, num).contains(at))
            return true;
    }
    return false;
}

/// Returns the four points under a character that are checked for a damaging floor.
std::array<PixelPosition, 4> foot_points(PixelPosition at) {
    // The points are inset from the corners, so that touching a harmful cell with the edge of the
    // picture doesn't hurt. A character at (0, 0) is checked at (18, 20), (41, 20), (18, 40) and
    // (41, 40).
    const int left = at.x + 18, right = at.x + 41, top = at.y + 20, bottom = at.y + 40;
    return {{{left, top}, {right, top}, {left, bottom}, {right, bottom}}};
}

void reset_damage_cell(GameLib& app) {
    app.yuka_dam_ptn = app.yuka_dam_posx = app.yuka_dam_posy = -1;
}

void damage_party(GameLib& app, PixelPosition at) {
    constexpr int kDamagePercent = 20, kHurtSound = 19;
    // If nobody lost HP, there is no sound and no cell is recorded, so the next check tries again.
    if (party_dmg(app, kAllMembers, kDamagePercent) == 0) return;
    snd_req_sub(app, kHurtSound, kChannelEffect);
    app.yuka_dam_ptn = 1;
    app.yuka_dam_posx = static_cast<std::int16_t>(at.x / kCellSize);
    app.yuka_dam_posy = static_cast<std::int16_t>(at.y / kCellSize);
}

// Belts and ice. While the ground moves a character, `ground_direction` is the direction plus 1,
// and these flags stop the character's other actions.
constexpr std::uint32_t kOnBelt = character_flag::knocked_back | character_flag::frozen;
// Differs from `kOnBelt` in the `scripted` flag, by which jidou_yuka_mov_chk keeps belts from
// taking hold of a sliding character.
constexpr std::uint32_t kOnIce = character_flag::scripted | character_flag::frozen;
constexpr std::int8_t kGroundMovementOff = -1;

PixelPosition centre_of(const GameLib& app, int num) {
    return {app.gchr_x[num] + kCellSize / 2, app.gchr_y[num] + kCellSize / 2};
}

int belt_under(const GameLib& app, int num) { return belt_direction(app, centre_of(app, num)); }
bool on_ice(const GameLib& app, int num) { return is_ice(app, centre_of(app, num)); }

/// Whether the ground can move a character or object. False while something else is moving it.
bool can_ground_move(GameLib& app, int num) {
    const int type = app.gchr_char_type[num];
    // Requiring arrival means that a new direction is chosen only at the end of a move, never
    // halfway through a cell.
    return gchr_chk_life(app, num) && has_arrived(app, num) && !is_flat_object(type) &&
           app.ground_direction[num] != kGroundMovementOff && type != character_type::intangible &&
           num != app.worp_chr_idx && num != app.ply_act_num && num != app.pshChr &&
           !move_play_chk(app, num);
}

int nearest_cell(int at) { return (at + kCellSize / 2) / kCellSize * kCellSize; }
/// Returns the next cell boundary in the direction `direction`, or the nearest one if `direction`
/// is 0.
int next_cell(int at, int direction) {
    // A position exactly on a boundary moves on by a whole cell. If cells were 10 wide, 13 would
    // give 20 forwards and 10 backwards, and 20 would give 30 and 10.
    if (direction > 0) return (at / kCellSize + 1) * kCellSize;
    return direction < 0 ? (at + kCellSize - 1) / kCellSize * kCellSize - kCellSize
                         : nearest_cell(at);
}

void stop_ground_movement(GameLib& app, int num, std::uint32_t flags) {
    // Goes back to 0, not to `kGroundMovementOff`, so the ground can take hold of the character
    // again later.
    app.ground_direction[num] = 0;
    clear_flags(app, num, flags);
    if (app.gchr_char_type[num] == character_type::push_block) handle_stopped_block(app, num);
    if (num != app.plyIdx) return;
    if (app.fairy_narabi[0] != -1 && on_foot(app)) fairy_init(app);
    resume_route(app);
}

void start_ground_movement(GameLib& app, int num, PixelPosition to, int direction,
                           std::uint32_t flags) {
    app.gchr_move_muki[num] = static_cast<std::int8_t>(direction);
    set_target(app, num, to);
    app.gchr_spd[num] = static_cast<std::int16_t>(2 * step_length(app));
    // The offset of 1 keeps direction 0 apart from the value 0, which means no movement.
    app.ground_direction[num] = static_cast<std::int8_t>(direction + 1);
    set_flags(app, num, flags);
    if (num != app.plyIdx) return;
    app.sftKeyChg = app.sftKeyChg2 = soft_key_label::none;
    app.jidou_muki = -1;
}

/// Moves a character one cell along its belt. A character who enters from the side is first aligned
/// with the belt. A character whose path is blocked can walk off the belt.
void move_on_belt(GameLib& app, int num) {
    const bool is_moving = has_flags(app, num, kOnBelt) && app.ground_direction[num];
    const int direction = belt_under(app, num);
    if (direction == kNone) {
        if (is_moving) stop_ground_movement(app, num, kOnBelt);
        return;
    }
    const Direction ahead = direction_of(direction);
    // Keeps the coordinate along the belt and rounds the one across it. On a belt to the right, x
    // stays and y goes to the nearest cell.
    const PixelPosition aligned = {ahead.x ? app.gchr_x[num] : nearest_cell(app.gchr_x[num]),
                                   ahead.y ? app.gchr_y[num] : nearest_cell(app.gchr_y[num])};
    const PixelPosition to = {next_cell(aligned.x, ahead.x), next_cell(aligned.y, ahead.y)};
    // The test uses the cell beyond the aligned position, so a character isn't pulled into line on
    // a belt that can't carry it on.
    if (is_blocked(app, mov_hit_chk(app, num, to.x, to.y, direction, CollisionTest::check_only))) {
        if (is_moving) stop_ground_movement(app, num, kOnBelt);
        return;
    }
    // This call only sets the aligning move. The belt takes over in a later call, once the
    // character has arrived there.
    if (aligned != position_of(app, num)) {
        set_target(app, num, aligned);
        return;
    }
    start_ground_movement(app, num, to, direction, kOnBelt);
}

/// Whether the player has reached an object with an event. This stops the slide.
bool has_reached_event(GameLib& app, int num) {
    if (num != app.plyIdx) return false;
    const int object = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], app.gchr_move_muki[num],
                                TalkTarget::ground_events);
    // Floor plates are excepted, so a slide goes on across them.
    return object > 0 && app.gchr_move_type[object] != movement::floor_plate;
}

/// Makes a character slide from cell to cell until the ice ends or an obstacle is in the way.
void update_slide(GameLib& app, int num) {
    // Both parts are needed: the `scripted` flag alone doesn't show that the ice is what moves the
    // character.
    const bool is_sliding =
        has_flags(app, num, character_flag::scripted) && app.ground_direction[num];
    // Only the player starts to slide by walking. Others need push_onto_ice first, which makes
    // them count as sliding already.
    const bool has_walked_onto_ice = num == app.plyIdx && app.IsGchrPlyMove && on_foot(app);
    if (!is_sliding && !has_walked_onto_ice) return;
    if (!on_ice(app, num) || has_reached_event(app, num)) {
        if (is_sliding) stop_ground_movement(app, num, kOnIce);
        return;
    }
    const int move_direction = is_sliding ? app.ground_direction[num] - 1 : app.gchr_move_muki[num];
    const Direction slide_direction = direction_of(move_direction);
    // Nobody slides diagonally. A character who comes onto the ice diagonally slides to the left or
    // right or, if the way there is blocked, up or down.
    for (const Direction ahead :
         {Direction{slide_direction.x, 0}, Direction{0, slide_direction.y}}) {
        // For a straight slide, one of the two candidates is empty and is skipped, so there is no
        // turning aside at an obstacle.
        if (!ahead.x && !ahead.y) continue;
        const int direction = move_muki_get(0, 0, ahead.x, ahead.y);
        // The axis without movement is rounded to the nearest cell, which also brings the
        // character into line with the grid.
        const PixelPosition to = {next_cell(app.gchr_x[num], ahead.x),
                                  next_cell(app.gchr_y[num], ahead.y)};
        if (is_blocked(app,
                       mov_hit_chk(app, num, to.x, to.y, direction, CollisionTest::check_only)))
            continue;
        return start_ground_movement(app, num, to, direction, kOnIce);
    }
    // Every way is blocked. Clearing the flags gives the character back its own actions while it
    // still stands on the ice.
    if (is_sliding) stop_ground_movement(app, num, kOnIce);
}

}  // namespace

// Returns up to four patterns for the cell at a pixel position; unused places hold -1. Outside the
// map all four are -1, so callers need no bounds check of their own.
Array<int, 4> ground_patterns(const GameLib& app, int x, int y) {
    Array<int, 4> found{kNone, kNone, kNone, kNone};
    const int mx = x / kCellSize, my = y / kCellSize;
    // The pixel values are tested for being negative because integer division rounds towards zero:
    // -5 would otherwise land in cell 0.
    if (x < 0 || y < 0 || mx >= app.map_size_x || my >= app.map_size_y) return found;
    constexpr int kPatternBits = 0xffff;
    // Only the low 16 bits of a cell are the pattern number, so the rest must be masked off before
    // it is compared or used as an index.
    const int pattern = app.map_data_put[mx][my] & kPatternBits;
    if (!app.map_convert_flg) {  // the cells of this map aren't divided into quarter tiles
        found[0] = pattern;
    } else if (pattern < std::ssize(app.map_dat_put_parts)) {
        std::ranges::copy(app.map_dat_put_parts[pattern], found.begin());
    }
    return found;
}

int belt_direction(const GameLib& app, PixelPosition at) {
    if (app.map_png_idx < 0 || get(app, saved::map) < 1) return kNone;
    // The first range in the table that contains one of the four patterns decides. If a belt
    // starts at pattern 40, pattern 42 is its third tile and leads left.
    for (const PatternRange& belt : SYSDAT::MyukaTbl[app.map_png_idx]) {
        for (const int pattern : ground_patterns(app, at.x, at.y)) {
            // The tiles of a belt are in the order of the facings: right, up, left, down.
            if (pattern >= belt.first && pattern <= belt.last)
                return straight_facing(pattern - belt.first);
        }
    }
    return kNone;
}

bool is_ice(const GameLib& app, PixelPosition at) {
    // Without a tile set there is no row to look up, and -1 must not be used as an index.
    if (app.map_png_idx < 0 || get(app, saved::map) < 1) return false;
    const auto ice = SYSDAT::KyukaTbl[app.map_png_idx];
    const Array<int, 4> here = ground_patterns(app, at.x, at.y);
    return std::ranges::any_of(
        ice, [&](const PatternRange& range) { return contains_any(range, here); });
}

// Asks about the party as a whole: gear against slipping on one member is enough for everyone. It
// is also false where the tile set has no ice.
bool slips_on_ice(const GameLib& app) {
    constexpr int kAnyMember = -1;
    return app.map_png_idx >= 0 && get(app, saved::map) > 0 &&
           SYSDAT::KyukaTbl[app.map_png_idx].size() > 0 &&
           soubi_kouka_chk(app, kAnyMember, GearEffect::no_slipping_on_ice) == 0;
}

bool is_damaging_floor(const GameLib& app, PixelPosition at) {
    return app.map_png_idx >= 0 &&
           contains_any(SYSDAT::map_dmg_ptn_tbl[app.map_png_idx], ground_patterns(app, at.x, at.y));
}
// The test for actual damage. Unlike should_avoid, it ignores characters with the `avoided` flag.
bool is_harmful(const GameLib& app, PixelPosition at) {
    return is_damaging_floor(app, at) && !is_floor_covered(app, at);
}

bool should_avoid(const GameLib& app, PixelPosition at) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool is_avoided = has_flags2(app, num, character_flag2::avoided);
        // Comes before the floor test, so such a character is avoided even where the floor is
        // harmless or covered.
        if (is_avoided && gchr_chk_life(app, num) && body(app, num).contains(at)) return true;
    }
    return is_harmful(app, at);
}

bool is_step_into_harm(const GameLib& app, PixelPosition from, PixelPosition to) {
    const auto hurts = [&](PixelPosition at) {
        return std::ranges::any_of(foot_points(at),
                                   [&](PixelPosition foot) { return should_avoid(app, foot); });
    };
    // A step counts only when it leads from harmless to harmful ground. Someone who already stands
    // in harm can therefore move on through it and get out.
    return hurts(to) && !hurts(from);
}

void DamageYukaCtrl(GameLib& app) {
    // An open menu leaves the request pending, so the check is made up for once the menu has
    // closed.
    if (!app.dmg_yuka_chk || app.mnuFlg) return;
    app.dmg_yuka_chk = 0;
    if (app.map_png_idx < 0) return reset_damage_cell(app);
    const std::array<PixelPosition, 4> feet = foot_points(position_of(app, app.plyIdx));
    // Takes the first harmful point in the order of foot_points, and its cell is the one that
    // damage_party records.
    const auto* harmful_point =
        std::ranges::find_if(feet, [&](PixelPosition at) { return is_harmful(app, at); });
    if (harmful_point == feet.end()) return reset_damage_cell(app);
    // -1 means that no cell is recorded, so this contact is new and hurts. Afterwards the party
    // can stay in that cell without further loss.
    if (app.yuka_dam_ptn == -1) return damage_party(app, *harmful_point);
    const bool same_cell = std::ranges::any_of(feet, [&](PixelPosition at) {
        return at.x / kCellSize == app.yuka_dam_posx && at.y / kCellSize == app.yuka_dam_posy;
    });
    // Once no foot is in the recorded cell, the record is dropped, but damage comes only with the
    // next request. Crossing a wide harmful floor thus hurts repeatedly.
    if (!same_cell) reset_damage_cell(app);
}

// Takes a percentage of maximum HP from one character or from all in the line-up, and returns how
// many were hurt. Nobody is defeated by it, since HP stops at 1.
int party_dmg(GameLib& app, int character, int percent) {
    int hurt_count = 0, displayed_loss = 0;
    for (int i = 0; i < saved::line_up.count; ++i) {
        const int member = GetCharaID(app, i);
        if (member < 0 || (character != kAllMembers && member != character)) continue;
        // With 250 maximum HP and 20 percent the loss is 50; someone with 30 HP left keeps 1. With
        // 4 maximum HP the division gives 0, which is raised to 1.
        const int loss = std::max(1, chr_para_get(app, member, StatValue::max_hp) * percent / 100);
        const int before = get(app, saved::hp[member]);
        if (before <= 0) continue;  // otherwise the minimum of 1 HP would revive defeated members
        set(app, saved::hp[member], std::max(1, before - loss));
        const bool is_first = hurt_count == 0;
        // One number stands for the whole party: the leader's loss, or that of the first member
        // hurt if the leader wasn't. It is the calculated loss, even if fewer HP were left to
        // take.
        if (is_first || member == get(app, saved::leader)) displayed_loss = loss;
        ++hurt_count;
    }
    if (hurt_count > 0) show_field_damage(app, displayed_loss);
    return hurt_count;
}

void set_ground_movement(GameLib& app, int num, bool enabled) {
    // Returning early when nothing changes matters for enabling, because writing 0 would erase the
    // direction of a movement in progress.
    if (enabled == (app.ground_direction[num] != kGroundMovementOff)) return;
    // Must come before the assignment below, since stopping sets the direction to 0 and would undo
    // the switching off.
    if (mov_yuka_chk(app, num)) stop_ground_movement(app, num, kOnBelt | kOnIce);
    app.ground_direction[num] = enabled ? 0 : kGroundMovementOff;
}
bool mov_yuka_chk(const GameLib& app, int num) { return app.ground_direction[num] > 0; }

// Only marks the object as sliding in the direction of the push. The next jidou_yuka_mov_chk that
// finds it at rest chooses the target cell.
void push_onto_ice(GameLib& app, int num, int direction) {
    if (get(app, saved::map) < 1 || app.map_png_idx < 0 || !on_ice(app, num)) return;
    app.ground_direction[num] = static_cast<std::int8_t>(direction + 1);
    set_flags(app, num, kOnIce);
}

void jidou_yuka_mov_chk(GameLib& app) {
    if (get(app, saved::map) < 1 || app.map_png_idx < 0) return;
    const bool party_slips = slips_on_ice(app);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!can_ground_move(app, num)) continue;
        // Belts go first, and sliding characters are passed over because they carry the `scripted`
        // flag.
        if (!has_flags(app, num, character_flag::scripted)) move_on_belt(app, num);
        const bool can_slide = num != app.plyIdx || party_slips;
        // Arrival is tested again because move_on_belt may just have set a new target, which a
        // slide must not replace.
        if (has_arrived(app, num) && can_slide) update_slide(app, num);
    }
}

}  // namespace seirinki
