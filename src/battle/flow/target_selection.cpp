#include "battle/flow/target_selection.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>
#include <utility>
#include <vector>

#include "battle/action.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/order_preview.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_effectiveness.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/keys.h"
#include "data/tables/skills.h"
#include "input/key_masks.h"
#include "messages/battle.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kIgnoredKeyFrames = 4;  ///< after a tap or a confirmed target

/// One of the two grids on which the cursor moves.
struct TargetSide {
    bool is_enemy_side;
    int first_area;    ///< its first area
    int width;         ///< areas per row
    int column_count;  ///< number of columns that the cursor can visit
    int first_key;     ///< key code of a tap on the first area
    int figures_key;   ///< key code of a tap on the battlers; selects the nearest one
};
TargetSide target_side(const GameLib& app) {
    using namespace battle_key;
    if (app.btl_pha == battle_phase::choose_enemy_target) {
        return {.is_enemy_side = true,
                .first_area = kFirstEnemyArea,
                .width = kEnemyColumns,
                .column_count = kEnemyColumns,
                .first_key = first_enemy_area,
                .figures_key = enemy_figures};
    }
    return {.is_enemy_side = false,
            .first_area = 0,
            .width = kPartyColumns,
            .column_count = party_column_count(app),
            .first_key = first_party_area,
            .figures_key = party_figures};
}

bool is_using_item(const GameLib& app) { return app.btl_com_dat == command::item; }

int item_under_cursor(const GameLib& app) { return app.have_item_list[std::max(0, app.itemIdx)]; }

int selected_range(const GameLib& app) {
    const int actor = acting_battler(app);
    if (IsBtlSkillUse(app)) return GetSkillTargetType(app, app.selectSkillIdx, actor);
    if (is_using_item(app)) return BtlGetItemTarget(app, actor, item_under_cursor(app));
    return app.btl_com_dat == command::attack ? int{BtlNormalAttackRangeGet(app, actor)}
                                              : range_code::single;
}

void play_sound(GameLib& app, int sound) { snd_req_sub(app, sound, kChannelEffect); }

/// Whether the party is fighting an enemy that covers all areas. Such an enemy always comes first.
bool is_enemy_huge(const GameLib& app) {
    const auto& first_enemy = app.monster_dat_tbl[0];
    return first_enemy[enemy_row::size] == enemy_size::all_areas;
}

/// Whether this range leaves no choice of target.
bool has_fixed_target(const GameLib& app, int range) {
    if (is_self_range(range)) return true;
    return range == range_code::neighbours && !get(app, saved::option_choose_targets);
}

void show_target_error(GameLib& app, const char* text, int frames = 70) {
    BtlMessageClear(app);
    BtlMessageReq(app, {}, text, frames);
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    app.btl_moji_flg |= message_flag::invalid_target;
    app.joyTrg = 0;
}

/// Runs one frame of showing the message about an invalid target, which stays until any key is
/// pressed. Returns false if there is no such message.
bool run_target_error(GameLib& app) {
    if (!(app.btl_moji_flg & message_flag::invalid_target)) return false;
    if (!app.joyTrg) return true;
    app.btlCountTime = 0;
    app.joyTrg = 0;
    app.moji_time = 1;
    app.btl_moji_flg &= ~message_flag::invalid_target;
    BtlMessageClear(app);
    return true;
}

void preview_turn_order(GameLib& app) {
    if (is_using_item(app)) return BtlActChgItemTempSet(app, item_under_cursor(app));
    if (IsBtlSkillUse(app)) return BtlActChgSkillTempSet(app, app.selectSkillIdx);
    BtlActChgNorAttackTempSet(app);
}

/// Returns to the command menu, to the list from which the player came, or to the choice of a
/// partner.
void BtlSelectChrCtrlRet(GameLib& app) {
    play_sound(app, sound::confirm);
    const int actor = acting_battler(app), partner = std::exchange(app.btl_renkei_target, -1);
    BtlActOrderTblSet(app);
    go_back(app);
    BtlMessageClear(app);
    if (partner == -1) {
        app.btl_chr_flg[actor] &= ~battler_flag::skill_prepared;
        app.selectSkillIdx = app.selUse = 0;
        BtlTargetReset(app);
        app.tap_key_select = false;
        return;
    }
    BtlFastTargetSet_2(app, BattleSide::party);
    app.selUse = partner;
    app.area_check = static_cast<std::int8_t>(app.btl_chr_area[partner]);
}

/// Returns the area of the party member whose panel was tapped in this frame, or -1 for none.
int area_of_tapped_panel(const GameLib& app, int column_count) {
    for (int column = 0; column < column_count; ++column) {
        if (!(app.joyOldOffTrg & key_bits(battle_key::first_party_panel + column))) continue;
        for (int area = column; area < kPartyAreas; area += kPartyColumns) {
            if (IsBtlPlayer(app, BtlAreaChrGet(app, area))) return area;
        }
    }
    return -1;
}

/// Returns the place whose cell or figure was tapped in this frame, counted from the side's first
/// area, or -1 for none.
int tapped_position(GameLib& app, const TargetSide& side) {
    const int areas = side.is_enemy_side ? kEnemyAreas : kPartyAreas;
    for (int position = 0; position < areas; ++position) {
        if (app.joyOldOffTrg & key_bits(side.first_key + position)) return position;
    }
    if (!side.is_enemy_side) {
        const int member_area = area_of_tapped_panel(app, side.column_count);
        if (member_area >= 0) return member_area;
    }
    if (!(app.joyOldOffTrg & key_bits(side.figures_key))) return -1;
    const int area = side.is_enemy_side ? GetTapNearEmyArea(app) : GetTapNearChrArea(app);
    return area < 0 ? -1 : area - side.first_area;
}

/// Returns the area that was tapped in this frame, or -1. For ranges that cover a row or column,
/// this is the first area of the tapped row or column.
int area_under_tap(GameLib& app, const TargetSide& side) {
    const int position = tapped_position(app, side);
    if (position < 0) return -1;
    switch (BtlAtkRangeTyepGet(app)) {
        case CursorKind::row:
            return side.first_area + position / side.width * side.width;
        case CursorKind::column:
            return side.first_area + position % side.width;
        default:
            return side.first_area + position;
    }
}

/// Moves the cursor to a tapped area. Returns true if the tap confirms the target instead, because
/// the cursor was already there or there is no other target.
bool handle_tap(GameLib& app, const TargetSide& side, BattleArea area, int old_area) {
    const bool had_target = is_target_selected(app);
    set_target_selected(app, true);
    app.joy_wait = kIgnoredKeyFrames;
    app.area_check = static_cast<std::int8_t>(area);
    const int idx = side.is_enemy_side ? BtlEmyAreaIdxGet(app, area) : BtlAreaChrGet(app, area);
    if (idx >= 0) app.selUse = idx;
    const bool is_huge =
        side.is_enemy_side && is_enemy_huge(app) && !IsTargetAreaTate(app, selected_range(app));
    const bool is_same_target = had_target && area == old_area;
    const bool is_on_fixed_area = IsBtlAtkAreaKoteiType(app);  // may move the cursor
    const bool has_no_choice = is_huge || is_on_fixed_area || IsBtlAtkRangeTypeZen(app);
    if (is_same_target || has_no_choice) {
        app.area_check = static_cast<std::int8_t>(old_area);
        return true;
    }
    play_sound(app, sound::cursor);
    return false;
}

/// Returns the battlers that the command would reach from an area, as a bit mask.
int reached_mask(const GameLib& app, BattleArea area, int range) {
    int reached = 0;
    for (const int idx : battlers_in_range(app, current_action(app), area, range))
        reached |= 1 << idx;
    return reached;
}

/// Returns the area that was tapped in this frame, or -1. Areas from which the command would reach
/// no battler are ignored, unless the command calls a companion.
int tapped_area(GameLib& app, const TargetSide& side) {
    const int area = area_under_tap(app, side);
    const bool is_valid =
        area >= 0 && (IsBtlShoukanAction(app) || reached_mask(app, area, selected_range(app)));
    return is_valid ? area : -1;
}

/// Returns the position of an area as seen on the screen: the areas of a row are arranged from top
/// to bottom, and back rows are further away from the middle.
Vec2 screen_position(const TargetSide& side, BattleArea area) {
    const int position = area - side.first_area, row = position / side.width;
    return {side.is_enemy_side ? -row : row, position % side.width};
}

bool can_hold_cursor(const TargetSide& side, CursorKind kind, int position) {
    if (kind == CursorKind::row) return position % side.width == 0;
    if (kind == CursorKind::column) return position < side.column_count;
    return position % side.width < side.column_count;
}

/// A possible aim: an area, and a bit mask of the battlers that the command reaches from there.
struct CursorOption {
    int area, reached_mask;
};

/// Lists the aims that reach different battlers, in the order in which they appear on the screen:
/// from top to bottom, and from left to right.
std::vector<CursorOption> cursor_options(GameLib& app, const TargetSide& side, int range) {
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    std::vector<CursorOption> options;
    for (int position = 0; position < side.width * kAreaRows; ++position) {
        if (!can_hold_cursor(side, kind, position)) continue;
        const CursorOption option{side.first_area + position,
                                  reached_mask(app, side.first_area + position, range)};
        if (option.reached_mask &&
            std::ranges::count(options, option.reached_mask, &CursorOption::reached_mask) == 0)
            options.push_back(option);
    }
    std::ranges::sort(options, {}, [&](const CursorOption& option) {
        const Vec2 position = screen_position(side, option.area);
        return std::pair(position.y, position.x);
    });
    return options;
}

/// Returns the direction of the pressed arrow key on the screen.
Vec2 pressed_direction(const GameLib& app) {
    if (app.joyCnt & kLeft) return {-1, 0};
    if (app.joyCnt & kRight) return {1, 0};
    return {0, app.joyCnt & kUp ? -1 : 1};
}

constexpr float kBehindCost = 100;  ///< more than any distance between two areas

/// Returns how badly an area suits a move of the cursor. `step` is the way from the cursor to the
/// area on the screen. Nearby areas ahead of the cursor suit best. Areas behind it suit worst, the
/// farthest one least badly, so that the cursor wraps around to it.
float cursor_move_cost(const Vec2& step, const Vec2& direction) {
    constexpr float kSidewaysFactor = 2;
    const float forward_distance = glm::dot(step, direction);  // negative behind the cursor
    const float sideways_distance = std::abs(step.x * direction.y) + std::abs(step.y * direction.x);
    const float forward_cost =
        forward_distance > 0 ? forward_distance : kBehindCost + forward_distance;
    return forward_cost + kSidewaysFactor * sideways_distance;
}

/// Moves the cursor to the nearest target in the direction of the pressed key. After the last
/// target, the cursor wraps around to the farthest one.
void move_to_nearest_target(GameLib& app, const TargetSide& side, int range) {
    const Vec2 direction = pressed_direction(app);
    const Vec2 start = screen_position(side, app.area_check);
    const bool is_summoning = IsBtlShoukanAction(app);
    const int old_area = app.area_check, current = reached_mask(app, old_area, range);
    float min_cost = 2 * kBehindCost;
    for (int position = 0; position < side.width * kAreaRows; ++position) {
        const int area = side.first_area + position;
        if (area == old_area || !can_hold_cursor(side, BtlAtkRangeTyepGet(app), position)) continue;
        const int reached = reached_mask(app, area, range);
        const bool is_other_target = reached != 0 && reached != current;
        if (!is_summoning && !is_other_target) continue;
        const Vec2 step = screen_position(side, area) - start;
        const bool is_ahead = glm::dot(step, direction) > 0;
        if (!is_ahead && is_only_repeat(app)) continue;  // only a new key press wraps around
        const float cost = cursor_move_cost(step, direction);
        if (cost >= min_cost) continue;
        min_cost = cost;
        app.area_check = static_cast<std::int8_t>(area);
    }
}

/// Moves the cursor to the next target above or below, regardless of the target's row.
void move_to_next_target(GameLib& app, const TargetSide& side, int range) {
    const std::vector<CursorOption> options = cursor_options(app, side, range);
    if (options.empty()) return;
    const int current = reached_mask(app, app.area_check, range);
    const auto found = std::ranges::find(options, current, &CursorOption::reached_mask);
    int next = 0;
    if (found != options.end()) {
        const int index = found - options.begin();
        const int step = app.joyCnt & (kUp | kLeft) ? -1 : 1;
        next = next_index(index, step, std::ssize(options), is_only_repeat(app));
    }
    app.area_check = static_cast<std::int8_t>(options[next].area);
}

/// Moves the cursor by the pressed arrow key. Up and down go through all targets in order, and so
/// does any arrow key if the range covers whole rows or columns. A companion can be called to any
/// area.
void move_cursor(GameLib& app, const TargetSide& side, int range) {
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    const bool covers_line = kind == CursorKind::row || kind == CursorKind::column;
    const bool moves_in_order =
        !IsBtlShoukanAction(app) && (covers_line || app.joyCnt & (kUp | kDown));
    const int old = app.area_check;
    moves_in_order ? move_to_next_target(app, side, range)
                   : move_to_nearest_target(app, side, range);
    if (app.area_check != old) play_sound(app, sound::cursor);
    BtlTargetCursorCtrl(app);
}

/// Whether a range always covers the same areas of the party, at least for the same user.
bool covers_fixed_areas(int range) {
    using namespace range_code;
    constexpr int kFixedRanges[] = {front_row,   two_front_rows, back_row,   middle_row, own_column,
                                    outer_pairs, fixed_cross,    neighbours, own_row,    side};
    return std::ranges::count(kFixedRanges, range) > 0;
}

/// Whether there is more than one position for the cursor.
bool can_move_cursor(const GameLib& app, const TargetSide& side, int range) {
    if (!side.is_enemy_side) return !covers_fixed_areas(range);
    return IsBtlCursorMoveEmy(range) && !is_enemy_huge(app);
}

/// Whether the confirmed target is valid. If not, shows a message that explains why.
bool validate_target(GameLib& app, const TargetSide& side) {
    const bool is_summoning = IsBtlShoukanAction(app);
    const auto choose_again = [&] {
        app.tap_key_select = true;
        return false;
    };
    if (app.tag_set_idx_max == 0 && !is_summoning) {
        const bool is_self = IsBtlSkillUse(app) && IsBtlNonMeUseSkill(app, app.selectSkillIdx);
        if (is_self) show_target_error(app, message::not_on_yourself, 90);
        return choose_again();
    }
    if (app.btl_com_dat == command::attack) return true;
    const int idx = side.is_enemy_side ? BtlEmyAreaIdxGet(app, app.area_check)
                                       : BtlAreaChrGet(app, app.area_check);
    if (side.is_enemy_side && idx >= 0 && !IsBtlEmySkillKoukaOk(app, idx)) return choose_again();
    const int skill_or_item = is_using_item(app) ? item_under_cursor(app) : app.selectSkillIdx;
    if (idx >= 0 && !IsBtlAllTargetKoukaEffective(app, skill_or_item)) {
        show_target_error(app, is_summoning ? message::somebody_stands_there : message::no_effect);
        return choose_again();
    }
    if (!is_summoning || idx >= 0 || has_room_for_companion(app)) return true;
    show_target_error(app, message::only_two_companions);
    return false;
}

/// Selects the partner for a skill that two members use together, and continues with choosing its
/// target. Returns false if there is no partner to choose.
bool try_select_partner(GameLib& app, const TargetSide& side) {
    if (side.is_enemy_side || !IsBtlSkillUse(app) || app.btl_renkei_target != -1) return false;
    if (skill_row(app.selectSkillIdx).type != skill_type::combined) return false;
    app.btl_renkei_target = BtlAreaChrGet(app, app.area_check);
    app.tap_key_select = false;
    BtlSkillUseInit(app, app.selectSkillIdx);
    return true;
}

/// Stores the battler's command for this turn, and as the last command for later turns.
void store_command(GameLib& app, int actor, int choice) {
    const int character = GetCharaID(app, actor);
    BtlChrCommandKeep(app, actor, app.selBtl, choice, app.area_check);
    set(app, saved::last_command[character], app.selBtl);
    set(app, saved::last_command_choice[character], choice);
    constexpr int kFirstTab = 0;
    set(app, saved::last_command_tab[character], kFirstTab);
}

/// Returns the enemy on which the cursor starts for the next command, or -1. Usually, this is the
/// enemy under the cursor. A command for a whole row or column isn't aimed at a single enemy, so
/// the previous target is kept if the command reaches it. Otherwise, the first enemy that it
/// reaches is returned.
int next_initial_target(GameLib& app) {
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    const bool covers_line = kind == CursorKind::row || kind == CursorKind::column;
    const int enemy = BtlEmyAreaIdxGet(app, app.area_check);
    if (!covers_line && is_battler(enemy) && IsBtlEnemy(app, enemy)) return enemy;
    const int previous = app.com_set_selUse + app.btl_ply_max;
    if (app.com_set_selUse >= 0 && IsBtlTargetSetChr(app, previous)) return previous;
    const auto end = app.btl_tag_set_tbl.begin() + app.tag_set_idx_max;
    const auto first = std::find_if(app.btl_tag_set_tbl.begin(), end,
                                    [&](int idx) { return IsBtlEnemy(app, idx); });
    return first == end ? -1 : int{*first};
}

void confirm_target(GameLib& app) {
    const int actor = acting_battler(app);
    app.joy_wait = kIgnoredKeyFrames;
    app.btl_keep_hp = app.btl_chr_hp_write[actor];
    app.btl_keep_sp = app.btl_chr_sp_write[actor];
    app.btl_keep_bp = app.btl_chr_bp_gauge_write[actor];
    if (app.btl_pha == battle_phase::choose_enemy_target) {
        const int enemy = next_initial_target(app);
        enemy < 0 ? forget_target(app) : remember_target(app, enemy, app.btl_chr_area[enemy]);
    }
    if (IsBtlSkillUse(app)) {
        store_command(app, actor, app.btl_chr_skill[actor]);
        app.btl_chr_skill_tag[actor] = app.area_check;
        start_after_action_phase(app);  // the skill starts after this phase
    } else if (is_using_item(app)) {
        store_command(app, actor, item_under_cursor(app));
        BtlItemUseDataSet(app, app.itemIdx, app.area_check);
    } else {
        constexpr int kNoChoice = 0;
        store_command(app, actor, kNoChoice);
        BtlNormalAttackDataSet(app, actor, app.area_check);
    }
    clear_phase_history(app);
}

/// Shows the cursor if it is still hidden. Returns true if a key press has done this, in which case
/// the key does nothing else. If a command leaves no choice, the cursor is shown from the start.
bool reveal_cursor(GameLib& app, const TargetSide& side, int range) {
    const bool is_summoning = IsBtlShoukanAction(app);
    const bool has_options = app.tap_key_select && can_move_cursor(app, side, range) &&
                             (is_summoning || cursor_options(app, side, range).size() > 1);
    const bool is_key_pressed = app.joyTrg & (kDirections | kSelect);
    set_target_selected(app, !has_options || is_key_pressed || get(app, saved::is_using_buttons));
    BtlTargetCursorCtrl(app);
    return has_options && is_key_pressed;
}

enum class TapResult { none, cursor_moved, target_confirmed };

/// Handles a tap, unless a key is pressed as well.
TapResult handle_taps(GameLib& app, const TargetSide& side, int old_area) {
    if (app.joyCnt & (kDirections | kSelect)) return TapResult::none;
    TapResult result = TapResult::none;
    if (const int area = tapped_area(app, side); area >= 0) {
        result = handle_tap(app, side, area, old_area) ? TapResult::target_confirmed
                                                       : TapResult::cursor_moved;
    }
    BtlTargetCursorCtrl(app);
    return result;
}

void run_target_selection(GameLib& app) {
    const TargetSide side = target_side(app);
    const int old_area = app.area_check, range = selected_range(app);
    if (run_target_error(app)) return;
    if (is_back_pressed(app)) return BtlSelectChrCtrlRet(app);
    if (!is_target_selected(app) && reveal_cursor(app, side, range)) return;
    const TapResult tap = handle_taps(app, side, old_area);
    const bool is_confirmed =
        tap == TapResult::target_confirmed || (tap == TapResult::none && (app.joyTrg & kSelect));
    const bool has_no_choice = !side.is_enemy_side && has_fixed_target(app, range);
    const bool needs_no_confirmation = !app.tap_key_select && !app.bcombo_ply_flg2;
    const bool is_target_final = is_confirmed || has_no_choice || needs_no_confirmation;
    if (is_target_final) {
        // Some skills then still need a partner. The player keeps selecting until all is valid.
        if (validate_target(app, side) && !try_select_partner(app, side)) {
            if (is_confirmed) play_sound(app, sound::confirm);
            return confirm_target(app);
        }
    } else if ((app.joyCnt & kDirections) && can_move_cursor(app, side, range)) {
        move_cursor(app, side, range);
    }
    if (app.area_check != old_area) preview_turn_order(app);
    if (!is_target_selected(app)) BtlTargetReset(app);  // so that no battler is marked yet
}

/// Whether a tap is close enough to a battler's figure. A tap on the ground away from all figures
/// selects no battler.
bool is_near(const GameLib& app, BattlerIndex idx, Point tap) {
    constexpr int kMargin = 24;
    Box figure = figure_bounds(app, idx);
    figure = {figure.x - kMargin, figure.y - kMargin, figure.width + 2 * kMargin,
              figure.height + 2 * kMargin};
    return figure.contains(tap);
}

int nearest_area(const GameLib& app, std::span<const Vec2> points, std::span<const int> areas) {
    const Point tap{app.sys->last_tap_x, app.sys->last_tap_y};
    float min_distance = std::numeric_limits<float>::max();
    int found = -1;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const BattlerIndex idx = areas[i] < kFirstEnemyArea ? BtlAreaChrGet(app, areas[i])
                                                            : BtlEmyAreaIdxGet(app, areas[i]);
        const float distance = glm::distance(points[i], Vec2(tap.x, tap.y));
        if (distance >= min_distance || !is_near(app, idx, tap)) continue;
        min_distance = distance;
        found = areas[i];
    }
    return found;
}

/// Returns how many battlers of a side the chosen skill could target.
int possible_target_count(const GameLib& app, bool targets_party) {
    if (!targets_party) return BtlLivingCountGet(app, BattlerGroup::enemies);
    if (IsRevivalUseOk(app, current_action(app))) return BtlChrDeadCountGet(app);
    return BtlLivingCountGet(app, BattlerGroup::party);
}

/// Whether the player has to choose the target of the chosen skill.
bool needs_target_choice(const GameLib& app, int range, bool targets_party) {
    if (get(app, saved::option_choose_targets)) return true;
    const bool needs_aim = is_aimed_range(range) || (app.joyTrg & kSelect);
    if (needs_aim && possible_target_count(app, targets_party) > 1) return true;
    return targets_party && IsBtlShoukanAction(app);
}

}  // namespace

void BtlChrSelectCtrl(GameLib& app) { run_target_selection(app); }
void BtlEmySelectCtrl(GameLib& app) { run_target_selection(app); }

void BtlTargetCursorCtrl(GameLib& app) {
    BtlTargetReset(app);
    BtlTargetSetRange(app, app.area_check, selected_range(app));
    if (app.btl_pha != battle_phase::choose_party_target || app.moji_time ||
        !IsBtlShoukanAction(app))
        return;
    constexpr int kMessageFrames = 1;  // requested again until a place is chosen
    BtlMessageReq(app,
                  has_room_for_companion(app) ? message::choose_place_for_companion
                                              : message::choose_companion_to_replace,
                  {}, kMessageFrames);
}

void BtlSkillUseInit(GameLib& app, int skill) {
    const int actor = acting_battler(app), range = skill_row(skill).range;
    app.selectSkillIdx = skill;
    app.btl_chr_flg[actor] |= battler_flag::skill_prepared;
    app.btl_chr_skill[actor] = static_cast<std::int16_t>(skill);
    app.selUse = 0;
    app.btlTagRange = -1;
    app.btl_com_dat = command::energy_skill;
    const bool needs_no_target = range == range_code::everyone || range == range_code::front_rows;
    const bool needs_partner =
        skill_row(skill).type == skill_type::combined && app.btl_renkei_target == -1;
    const bool targets_party = (IsSupportTypeSkill(skill) && !needs_no_target) || needs_partner;
    enter_phase(
        app, targets_party ? battle_phase::choose_party_target : battle_phase::choose_enemy_target);
    BtlFastTargetSet_2(app, targets_party ? BattleSide::party : BattleSide::enemies);
    if (needs_target_choice(app, range, targets_party)) app.tap_key_select = true;
    if (app.tap_key_select) {
        BtlActChgSkillTempSet(app, skill);
        BtlActTblCopy(app);
    }
}

bool IsBtlCursorMoveEmy(int range) {
    // The enemies' side has only three columns, so there is only one place for these three ranges.
    const bool fills_side = range == range_code::outer_columns || range == range_code::ring ||
                            range == range_code::diagonal_cross;
    return !fills_side && !covers_fixed_areas(range);
}

bool IsBtlEmySkillKoukaOk(const GameLib& app, int idx) {
    if (is_using_item(app)) return IsBtlOneTargetKoukaEffective(app, item_under_cursor(app), idx);
    if (!IsBtlSkillUse(app)) return true;
    const SkillCode effect = skill_row(app.selectSkillIdx).effect1;
    if (effect == SkillCode::debuff_spread)
        return BtlStatusUpDownCountGet(app, idx, StatDirection::down) > 0;
    if (effect == SkillCode::ailment_spread)
        return (app.btl_chr_stat[idx] & ailment::common_ailments) != 0;
    const bool is_for_everyone =
        effect != SkillCode::element_spread && effect != SkillCode::companion_exclusion;
    return is_for_everyone || !is_summoned(app, idx);
}

int party_column_count(const GameLib& app) {
    int columns = std::max<int>(1, app.player_max);
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        columns = std::max(columns, app.btl_chr_area[idx] % kPartyColumns + 1);
    }
    return columns;
}

int BtlChrSelectGetRGB(const GameLib& app, int idx) {
    const int skill_or_item = is_using_item(app) ? item_under_cursor(app) : app.selectSkillIdx;
    const bool summons_companion =
        !is_using_item(app) && IsBtlShoukanAction(app) && IsBtlPlayer(app, idx);
    const bool has_effect = IsBtlOneTargetKoukaEffective(app, skill_or_item, idx) &&
                            IsBtlTargetSetOk(app, current_action(app), idx);
    return has_effect && !summons_companion ? kNormalBrightness : kGreyedOutBrightness;
}

bool IsKyouseiKeyOn(const GameLib& app, int idx) {
    const int range = selected_range(app);
    const bool covers_several_areas = range > range_code::self;
    return idx >= 0 && covers_several_areas && reached_mask(app, app.btl_chr_area[idx], range);
}

Box figure_bounds(const GameLib& app, BattlerIndex idx) {
    constexpr int kMinWidth = 76, kMinHeight = 104, kFeetMargin = 6;
    const int width = std::max<int>(kMinWidth, app.btl_chr_width[idx]);
    const int height = std::max<int>(kMinHeight, app.btl_chr_height[idx]);
    return {app.btl_chr_down_x[idx] - width / 2, app.btl_chr_down_y[idx] - height + kFeetMargin,
            width, height};
}

int GetTapNearChrArea(const GameLib& app) {
    const auto count = static_cast<std::size_t>(app.btlChrTapAreaDataMax);
    return nearest_area(app, {app.btlChrTapPosData.data(), count},
                        {app.btlChrTapAreaData.data(), count});
}

int GetTapNearEmyArea(const GameLib& app) {
    const auto count = static_cast<std::size_t>(app.btlEmyTapAreaDataMax);
    return nearest_area(app, {app.btlEmyTapPosData.data(), count},
                        {app.btlEmyTapAreaData.data(), count});
}

}  // namespace seirinki
