/*
 * Decides where the target cursor of a command starts and which areas it may rest on.
 * BtlFastTargetSet() resets the targets, turns the command's range into a CursorKind, aims at one
 * side of the field and then marks the targets. area_check holds the cursor's area, with the
 * enemies' areas starting at kFirstEnemyArea. selUse holds the selected battler, as a plain index
 * on the party's side but counted from btl_ply_max on the enemies' side. The acting battler,
 * btl_com_dat and selectSkillIdx have to be set beforehand, because the range is derived from
 * them.
 */
#include "battle/flow/target_cursor.h"

#include <algorithm>

#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/target_effectiveness.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// First areas of the party's rows, which are also used as offsets on the enemies' side.
constexpr int kMiddleRow = kPartyColumns, kBackRow = 2 * kPartyColumns;
/// Offsets of the central area on the party's and on the enemies' side.
constexpr int kPartyCentre = 7, kEnemyCentre = enemy_area::centre - kFirstEnemyArea;
constexpr int kNoTarget = -100;  ///< value of `selUse` while no target is selected

/// Returns the range of the command that is being prepared.
int command_range(GameLib& app) {
    // A skill takes precedence over btl_com_dat. Commands that are neither a skill, an item nor an
    // attack reach a single area.
    const int actor = BtlAttackChrIdxGet(app);
    if (IsBtlSkillUse(app)) return GetSkillTargetType(app, app.selectSkillIdx, actor);
    // While enemies plan their actions, `btl_com_dat` may still be the command of a party member.
    if (app.btl_com_dat == command::item) {
        // An enemy that plans while an item command is still set gets a single area, and not the
        // range of the item that the player has selected.
        return IsBtlEnemy(app, actor) ? range_code::single
                                      : BtlGetItemTarget(app, actor, selected_item(app));
    }
    return app.btl_com_dat == command::attack ? BtlNormalAttackRangeGet(app, actor)
                                              : range_code::single;
}

// Groups ranges by where their cursor starts and how it is aligned, not by what they cover. That
// is why diagonal_cross shares a kind with middle_row. Ranges that aren't listed let the cursor
// rest on any area.
CursorKind cursor_kind(int range) {
    switch (range) {
        case range_code::front_row:
        case range_code::two_front_rows:
        case range_code::outer_columns:
        case range_code::outer_pairs:
        case range_code::side:
            return CursorKind::side;
        case range_code::back_row:
            return CursorKind::back_row;
        case range_code::middle_row:
        case range_code::diagonal_cross:
            return CursorKind::middle_row;
        case range_code::column:
        case range_code::two_columns:
            return CursorKind::column;
        case range_code::own_column:
            return CursorKind::own_column;
        case range_code::row:
        case range_code::two_rows:
            return CursorKind::row;
        case range_code::fixed_cross:
            return CursorKind::cross;
        case range_code::own_row:
            return CursorKind::own_row;
        default:
            return CursorKind::any_area;
    }
}

int own_area(const GameLib& app) { return app.btl_chr_area[BtlAttackChrIdxGet(app)]; }
// Counted from 0 within the party's rows. The result is also used as an offset on the enemies'
// side, where it picks the column with the same number.
int actor_column(const GameLib& app) { return own_area(app) % kPartyColumns; }
/// Returns the first area of the acting battler's row, on the party's side.
int own_row_start(const GameLib& app) { return own_area(app) / kPartyColumns * kPartyColumns; }

/// Returns the cursor position for ranges that have a fixed one, otherwise -1. Positions are
/// counted from the first area of the side.
int fixed_position(const GameLib& app, CursorKind kind) {
    // Kinds without a case here, such as row and column, give -1. Their cursor follows the battler
    // that is aimed at, and snap_cursor() aligns it afterwards.
    switch (kind) {
        case CursorKind::side:
            return 0;
        case CursorKind::own_column:
            return actor_column(app);
        case CursorKind::back_row:
            return kBackRow;
        case CursorKind::middle_row:
            return kMiddleRow;
        case CursorKind::cross:
            return kEnemyCentre;
        case CursorKind::own_row:
            return own_row_start(app);
        default:
            return -1;
    }
}

/// Moves the cursor to the first area of its row or column.
void snap_cursor(GameLib& app, CursorKind kind, int first_area, int width) {
    // The width has to be that of the side that first_area belongs to. With a width of 3, position
    // 5 becomes 5 / 3 * 3 = 3 for a row and 5 % 3 = 2 for a column. Other kinds leave the cursor
    // where it is.
    const int position = app.area_check - first_area;
    if (kind == CursorKind::row) {
        app.area_check = static_cast<std::int8_t>(first_area + position / width * width);
    } else if (kind == CursorKind::column) {
        app.area_check = static_cast<std::int8_t>(first_area + position % width);
    }
}

/// Aims at the area for a new companion: a free one or, if there are already two companions, the
/// area of one of them.
void aim_at_companion_area(GameLib& app) {
    const bool has_room = has_room_for_companion(app);
    // The cursor may be on an empty area, so selUse only says that something is selected and
    // doesn't name the battler there.
    app.selUse = 0;
    for (int area = 0; area < kPartyAreas; ++area) {
        const int idx = BtlAreaChrGet(app, area);
        // Takes the first match in the order of the areas. If none matches, the cursor stays on
        // area 0, where BtlFastTargetSet() has put it.
        const bool is_suitable = has_room ? idx == kNoBattler : is_summoned(app, idx);
        if (!is_suitable) continue;
        app.area_check = static_cast<std::int8_t>(area);
        return;
    }
}

/// Returns the area of the first battler of the party that the command helps or, if it heals, of
/// the one that needs healing most. Returns -1 if the command helps nobody.
int find_area_to_help(const GameLib& app) {
    const int skill_or_item =
        app.btl_com_dat == command::item ? selected_item(app) : app.selectSkillIdx;
    const bool is_healing = is_healing_command(app);
    int found = -1;
    float min_hp_fraction = 0;
    for (int area = 0; area < kPartyAreas; ++area) {
        const int idx = BtlAreaChrGet(app, area);
        if (idx < 0 || !IsBtlOneTargetKoukaEffective(app, skill_or_item, idx)) continue;
        if (!is_healing) return area;
        // Compares shares of the maximum and not points: 80 of 400 HP (0.2) comes before 30 of 100
        // (0.3). The lower limit of 1 prevents a division by zero.
        const float hp_fraction = static_cast<float>(app.btl_chr_hp[idx]) /
                                  static_cast<float>(std::max(1, int{app.btl_chr_hp_max[idx]}));
        // The first candidate always passes, because min_hp_fraction is still 0 then. Of two equal
        // shares, the one in the earlier area is kept.
        if (found != -1 && hp_fraction >= min_hp_fraction) continue;
        found = area;
        min_hp_fraction = hp_fraction;
    }
    return found;
}

void aim_at_party_member(GameLib& app) {
    const int area = find_area_to_help(app);
    if (area != -1) {
        app.selUse = BtlAreaChrGet(app, area);
        app.area_check = static_cast<std::int8_t>(area);
        return;
    }
    // The command helps nobody, so the cursor starts on the previous battler.
    const int previous_area = is_battler(app.selUse) ? app.btl_chr_area[app.selUse] : 0;
    // A battler without a place has the area -1, which becomes the first area here. selUse itself
    // stays as it was.
    app.area_check = static_cast<std::int8_t>(std::max(0, previous_area));
}

/// Whether the command affects only the battler under the cursor, regardless of its range.
bool affects_single_target(const GameLib& app) {
    if (app.btl_com_dat != command::item) {
        // selectSkillIdx is looked up only if a skill is really being used.
        return IsBtlSkillUse(app) && skill_row(app.selectSkillIdx).effect1 == SkillCode::revival;
    }
    const int effect = GDAT::item_dat_tbl[selected_item(app)].effect;
    return effect == item_effect::revives || effect == item_effect::refreshes;
}

// The first matching rule wins: a fixed position of the range, then the actor's own area, then the
// area for a companion, and last the member whom the command helps.
void aim_at_party(GameLib& app, int range, CursorKind kind) {
    const int fixed = fixed_position(app, kind);
    if (fixed >= 0) {
        app.area_check = static_cast<std::int8_t>(fixed);
        app.selUse = BtlAreaChrGet(app, fixed);
    } else if (is_centred_on_actor(range)) {
        app.selUse = BtlAttackChrIdxGet(app);
        app.area_check = static_cast<std::int8_t>(own_area(app));
    } else if (IsBtlShoukanAction(app)) {
        // Returns without marking targets, since the chosen area may be empty.
        return aim_at_companion_area(app);
    } else {
        aim_at_party_member(app);
    }
    snap_cursor(app, kind, 0, kPartyColumns);
    if (affects_single_target(app)) {
        BtlTargetSet(app, app.selUse);
    } else {
        BtlTargetSetRange(app, app.area_check, range);
    }
}

void aim_at_first_enemy(GameLib& app) {
    // For ranges that cover whole rows, the cursor starts on the enemy's first area.
    const bool starts_in_middle = !IsTargetAreaTate(
        app, GetSkillTargetType(app, app.selectSkillIdx, BtlAttackChrIdxGet(app)));
    const auto& first_enemy = app.monster_dat_tbl[0];
    const bool covers_all_areas = first_enemy[enemy_row::size] == enemy_size::all_areas;
    // A single enemy that fills the whole side is found through the area under the cursor, so a
    // remembered target plays no part here.
    if (covers_all_areas && starts_in_middle) {
        app.area_check = enemy_area::middle_of_front_row;
        app.selUse = BtlEmyAreaIdxGet(app, app.area_check) - app.btl_ply_max;
        return;
    }
    const int idx = initial_enemy_target(app);
    // Stored relative to the first enemy, as elsewhere on this side. The index is checked only
    // afterwards, so without a valid battler the cursor is not moved.
    app.selUse = idx - app.btl_ply_max;
    if (!is_battler(idx)) return;
    const int size = app.btl_chr_size[idx], first_area = app.btl_chr_area[idx];
    const bool is_wide =
        size == enemy_size::block || size == enemy_size::all_areas || size == enemy_size::row;
    // A wide enemy's second area is used so that the cursor doesn't sit on its edge: if its first
    // area is 12, the cursor goes to 13. Ranges that start at the beginning of a row keep 12.
    const int area = starts_in_middle && is_wide ? first_area + 1 : first_area;
    app.area_check = static_cast<std::int8_t>(area);
}

void aim_at_enemies(GameLib& app, int range, CursorKind kind) {
    const int fixed = fixed_position(app, kind);
    if (fixed >= 0) {
        // Fixed positions count from the start of a side, so the enemies' first area has to be
        // added.
        app.area_check = static_cast<std::int8_t>(kFirstEnemyArea + fixed);
        app.selUse = BtlEmyAreaIdxGet(app, app.area_check) - app.btl_ply_max;
    } else {
        aim_at_first_enemy(app);
        snap_cursor(app, kind, kFirstEnemyArea, kEnemyColumns);
    }
    BtlTargetSetRange(app, app.area_check, range);
}

}  // namespace

bool is_healing_command(const GameLib& app) {
    // Any command that isn't an item is judged by selectSkillIdx. Skills that strike and heal
    // count as healing too.
    if (app.btl_com_dat == command::item) {
        return GDAT::btlItemDataTbl[selected_item(app)].effects & battle_item_effect::restores_hp;
    }
    const int type = skill_row(app.selectSkillIdx).type;
    return type == skill_type::heal || type == skill_type::heal_strike;
}

bool is_target_selected(const GameLib& app) { return app.selUse != kNoTarget; }

void set_target_selected(GameLib& app, bool is_selected) {
    // Writes only on a change, so selecting again keeps the battler: 3 stays 3, while -100 becomes
    // 0. Deselecting overwrites the index, and it can't be recovered from selUse.
    if (is_selected != is_target_selected(app)) app.selUse = is_selected ? 0 : kNoTarget;
}

bool has_room_for_companion(const GameLib& app) {
    constexpr int kMaxCompanions = 2;
    // Only living companions count, so a fallen one doesn't take up a place.
    return BtlLivingCountGet(app, BattlerGroup::summoned) < kMaxCompanions;
}

CursorKind BtlAtkRangeTyepGet(GameLib& app) {
    const int range = command_range(app);
    // Normal attacks have a mapping of their own. It yields the kind block, which cursor_kind()
    // never returns, and it treats ranges other than these three as free.
    if (app.btl_com_dat != command::attack) return cursor_kind(range);
    switch (range) {
        case range_code::column:
            return CursorKind::column;
        case range_code::row:
            return CursorKind::row;
        case range_code::block:
            return CursorKind::block;
        default:
            return CursorKind::any_area;
    }
}

bool IsTargetAreaTate(GameLib& app, int range) {
    // For an item, the argument is ignored and the item's own range is used.
    const int code = app.btl_com_dat == command::item ? command_range(app) : range;
    // Relies on the order of the range codes: a new code between row and outer_pairs would be
    // included as well.
    return code >= range_code::row && code <= range_code::outer_pairs;
}

bool IsBtlAtkRangeTypeZen(GameLib& app) {
    const int range = command_range(app);
    // For skills, all codes from side to front_rows count, so this too depends on their order. For
    // other commands, only side itself does.
    if (IsBtlSkillUse(app)) return range >= range_code::side && range <= range_code::front_rows;
    return range == range_code::side;
}

// The kind of cursor comes from the current command, while the marked areas come from the range
// argument, so both should describe the same action.
void BtlFastTargetSet(GameLib& app, BattleSide side, int range) {
    const bool is_enemy_side = side == BattleSide::enemies;
    // Old marks have to go first, because aiming below sets the new ones.
    BtlTargetReset(app);
    app.area_check = 0;
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    is_enemy_side ? aim_at_enemies(app, range, kind) : aim_at_party(app, range, kind);
    // With buttons, a target is selected at once. With touch, that happens only for an enemy that
    // was tapped. Otherwise selUse becomes -100, while area_check and the marks stay, so the
    // cursor still has a starting point.
    set_target_selected(app,
                        get(app, saved::is_using_buttons) || (is_enemy_side && app.target_tapped));
}

void BtlFastTargetSet_2(GameLib& app, BattleSide side) {
    const int skill = app.selectSkillIdx;
    // Commands other than skills mark a single area here, whatever their own range is.
    const int range = IsBtlSkillUse(app) ? GetSkillTargetType(app, skill, BtlAttackChrIdxGet(app))
                                         : int{range_code::single};
    BtlFastTargetSet(app, side, range);
}

// Returns the area that stands for the whole range of the selected skill when the given area is
// chosen. Areas of the same row or column give the same result for ranges that cover rows or
// columns. Neither the cursor nor the targets change.
int BtlSkillTargetChk(const GameLib& app, BattleArea area) {
    const int first_area = first_area_of_side(area), position = area - first_area;
    switch (GetSkillTargetType(app, app.selectSkillIdx, BtlAttackChrIdxGet(app))) {
        case range_code::front_row:
        case range_code::two_front_rows:
        case range_code::outer_columns:
        case range_code::outer_pairs:
        case range_code::side:
        case range_code::ring:
            return first_area;
        case range_code::back_row:
            return first_area + kBackRow;
        case range_code::middle_row:
            return first_area + kMiddleRow;
        case range_code::column:
        case range_code::two_columns:
            return first_area + position % kPartyColumns;
        case range_code::own_column:
            return first_area + actor_column(app);
        case range_code::row:
        case range_code::two_rows:
            // Subtracting the column leaves the first area of the row: with 3 columns, position 5
            // becomes 5 - 2 = 3.
            return first_area + position - position % kPartyColumns;
        case range_code::fixed_cross:
        case range_code::diagonal_cross:
            return first_area + kPartyCentre;
        case range_code::own_row:
            return first_area + own_row_start(app);
        default:
            return area;
    }
}

// Tells whether the cursor is on an area that suits the selected skill, and moves it to a fallback
// area if it isn't. The result is false in three cases: after such a move, for commands that
// aren't skills, and for ranges without a restriction. In the last two, the cursor stays where it
// is, so false alone doesn't mean that it has moved.
bool IsBtlAtkAreaKoteiType(GameLib& app) {
    if (!IsBtlSkillUse(app)) return false;
    const int area = app.area_check, first_area = first_area_of_side(area);
    const int position = area - first_area, actor_area = own_area(app);
    const auto keep_or_move_cursor = [&](bool is_valid, int fallback_area) {
        if (!is_valid) app.area_check = static_cast<std::int8_t>(fallback_area);
        return is_valid;
    };
    switch (GetSkillTargetType(app, app.selectSkillIdx, BtlAttackChrIdxGet(app))) {
        case range_code::front_row:
            // The limit comes from the side that the cursor is on, as the length of a row is asked
            // for by area.
            return keep_or_move_cursor(position < GetAreaYMax(area), first_area);
        case range_code::two_front_rows:
            return keep_or_move_cursor(position < 2 * GetAreaYMax(area), first_area);
        case range_code::back_row:
            return keep_or_move_cursor(position >= kBackRow, first_area + kBackRow);
        case range_code::middle_row:  // unlike all others, falls back to areas that aren't covered
            return keep_or_move_cursor(position >= kMiddleRow && position < kBackRow,
                                       first_area + kBackRow);
        case range_code::own_column:
            return keep_or_move_cursor(area % kPartyColumns == actor_column(app),
                                       first_area + actor_column(app));
        case range_code::outer_columns:
            return keep_or_move_cursor(position % kEnemyColumns == 0, first_area);
        case range_code::outer_pairs:
            return keep_or_move_cursor(position < kMiddleRow || position >= kBackRow, first_area);
        case range_code::fixed_cross:
            // The cross consists of the middle row and of the areas whose position leaves 1 when
            // divided by the number of columns. The fallback is its centre.
            return keep_or_move_cursor(
                (position >= kMiddleRow && position < kBackRow) || position % kPartyColumns == 1,
                first_area + kEnemyCentre);
        case range_code::neighbours:
            // The actor's own area is allowed too, and it is the fallback.
            return keep_or_move_cursor(area == actor_area || IsBtlAreaRinsetu(actor_area, area),
                                       actor_area);
        case range_code::own_row:
            return keep_or_move_cursor(area / kPartyColumns == actor_area / kPartyColumns,
                                       first_area + own_row_start(app));
        case range_code::ring:
            // The ring is everything except the centre, so the first area of the side is always a
            // valid fallback.
            return keep_or_move_cursor(position != kEnemyCentre, first_area);
        case range_code::diagonal_cross:  // covers every second area of the enemies' side
            return keep_or_move_cursor(area % 2 == 0, first_area + kEnemyCentre);
        default:
            return false;
    }
}

BattlerIndex initial_enemy_target(const GameLib& app) {
    // Without a remembered enemy, the choice is left to BtlEmyFastAreaTargetGet(). Otherwise the
    // stored number becomes a battler index again: with a btl_ply_max of 5, a stored 2 means
    // battler 7.
    if (app.com_set_selUse == -1) return BtlEmyFastAreaTargetGet(app);
    return app.com_set_selUse + app.btl_ply_max;
}

void remember_target(GameLib& app, BattlerIndex enemy, BattleArea area) {
    // The battler has to be an enemy. The last index of the party would be stored as -1, which
    // means that nothing is remembered.
    app.com_set_selUse = enemy - app.btl_ply_max;
    app.com_set_area_check = static_cast<std::int8_t>(area);
}

void forget_target(GameLib& app) { app.com_set_selUse = app.com_set_area_check = -1; }
void forget_target(GameLib& app, BattlerIndex enemy) {
    // Another enemy that is remembered stays so. Only if this one was the target does the next
    // choice start afresh.
    if (app.com_set_selUse == enemy - app.btl_ply_max) forget_target(app);
}

}  // namespace seirinki
