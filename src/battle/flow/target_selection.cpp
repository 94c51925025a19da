#include "battle/flow/target_selection.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>
#include <utility>
#include <vector>

#include "battle/action.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/end_of_action.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/order_preview.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_effects.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/keys.h"
#include "data/tables/skills.h"
#include "input/masks.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// One of the two grids on which the cursor moves.
struct AimedSide {
    bool enemies;
    int first;      ///< its first area
    int width;      ///< areas per row
    int columns;    ///< number of columns that the cursor can visit
    int first_key;  ///< key code of a tap on the first area
    int figures;    ///< key code of a tap on the battlers; selects the nearest one
};
AimedSide side_of(const GameLib& app) {
    using namespace battle_key;
    if (app.btl_pha == battle_phase::choose_enemy)
        return {true, kPartyAreas, kEnemyColumns, kEnemyColumns, enemy_area, enemy_figures};
    return {false, 0, kPartyColumns, party_columns(app), party_area, party_figures};
}

bool is_item(const GameLib& app) { return app.btl_com_dat == command::item; }

int item_in_hand(const GameLib& app) { return app.have_item_list[std::max(0, app.itemIdx)]; }

int range_of_choice(const GameLib& app) {
    const int actor = acting_battler(app);
    if (IsBtlSkillUse(app)) return GetSkillTargetType(app, app.selectSkillIdx, actor);
    if (is_item(app)) return BtlGetItemTarget(app, actor, item_in_hand(app));
    return app.btl_com_dat == command::attack ? BtlNormalAttackRangeGet(app, actor) : 0;
}

void play(GameLib& app, int sound) { snd_req_sub(app, sound, kChannelEffect); }

bool is_giant(const GameLib& app) {
    return app.monster_dat_tbl[0][enemy_row::size] == enemy_size::whole;
}

/// Whether this range leaves no choice of target.
bool needs_no_choice(const GameLib& app, int range) {
    if (range == 1 || range == 2 || range == 17) return true;
    return range == range_code::neighbours && !get(app, place::option_choose_targets);
}

void tell(GameLib& app, const char* text, int frames = 70) {
    BtlMessageClear(app);
    BtlMessageReq(app, {}, text, frames);
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    app.btl_moji_flg |= message_mark::bad_aim;
    app.joyTrg = 0;
}

/// Whether a message about an invalid target is being shown. It stays until any key is pressed.
bool reads_message(GameLib& app) {
    if (!(app.btl_moji_flg & message_mark::bad_aim)) return false;
    if (!app.joyTrg) return true;
    app.btlCountTime = 0;
    app.joyTrg = 0;
    app.moji_time = 1;
    app.btl_moji_flg &= ~message_mark::bad_aim;
    BtlMessageClear(app);
    return true;
}

void preview(GameLib& app) {
    if (is_item(app)) return BtlActChgItemTempSet(app, item_in_hand(app));
    if (IsBtlSkillUse(app)) return BtlActChgSkillTempSet(app, app.selectSkillIdx);
    BtlActChgNorAttackTempSet(app);
}

/// Returns to the command menu, to the list from which the player came, or to the choice of a
/// partner.
void BtlSelectChrCtrlRet(GameLib& app) {
    play(app, sound::confirm);
    const int actor = acting_battler(app), partner = std::exchange(app.btl_renkei_target, -1);
    BtlActOrderTblSet(app);
    go_back(app);
    BtlMessageClear(app);
    if (partner == -1) {
        app.btl_chr_flg[actor] &= ~mark::prepared;
        app.selectSkillIdx = app.selUse = 0;
        BtlTargetReset(app);
        app.tap_key_select = false;
        return;
    }
    BtlFastTargetSet_2(app, false);
    app.selUse = partner;
    app.area_check = static_cast<std::int8_t>(app.btl_chr_area[partner]);
}

/// Returns the place whose cell or figure was tapped in this frame, counted from the side's first
/// area, or -1 for none.
int tapped_place(GameLib& app, const AimedSide& side) {
    const int areas = side.enemies ? kEnemyAreas : kPartyAreas;
    for (int place = 0; place < areas; ++place) {
        if (app.joyOldOffTrg & key_bits(side.first_key + place)) return place;
    }
    for (int column = 0; !side.enemies && column < side.columns; ++column) {
        if (!(app.joyOldOffTrg & key_bits(battle_key::party_panels + column))) continue;
        for (int place = column; place < kPartyAreas; place += kPartyColumns) {
            if (IsBtlPlayer(app, BtlAreaChrGet(app, place))) return place;
        }
    }
    if (!(app.joyOldOffTrg & key_bits(side.figures))) return -1;
    const int area = side.enemies ? GetTapNearEmyArea(app) : GetTapNearChrArea(app);
    return area < 0 ? -1 : area - side.first;
}

/// Returns the area that was tapped in this frame, or -1. For ranges that cover a row or column,
/// this is the first area of the tapped row or column.
int area_under_tap(GameLib& app, const AimedSide& side) {
    const int place = tapped_place(app, side);
    if (place < 0) return -1;
    switch (BtlAtkRangeTyepGet(app)) {
        case CursorKind::row:
            return side.first + place / side.width * side.width;
        case CursorKind::column:
            return side.first + place % side.width;
        default:
            return side.first + place;
    }
}

/// Moves the cursor to a tapped area. Returns true if the cursor was already there, so that the tap
/// confirms the target.
bool tap(GameLib& app, const AimedSide& side, AreaNo area, int old) {
    const bool marked = !aims_at_nobody(app);
    aim_at_nobody(app, false);
    app.joy_wait = 4;
    app.area_check = static_cast<std::int8_t>(area);
    const int idx = side.enemies ? BtlEmyAreaIdxGet(app, area) : BtlAreaChrGet(app, area);
    if (idx >= 0) app.selUse = idx;
    const bool giant =
        side.enemies && is_giant(app) && !IsTargetAreaTate(app, range_of_choice(app));
    if ((area == old && marked) || giant || IsBtlAtkRangeTypeZen(app) ||
        IsBtlAtkAreaKoteiType(app)) {
        app.area_check = static_cast<std::int8_t>(old);
        return true;
    }
    play(app, sound::cursor);
    return false;
}

/// Returns the battlers that the command would reach from an area, as a bit mask.
int reached_from(const GameLib& app, AreaNo area, int range) {
    int reached = 0;
    for (const int idx : reached_by(app, action_now(app), area, range)) reached |= 1 << idx;
    return reached;
}

/// Returns the area that was tapped in this frame, or -1. Areas from which the command would reach
/// no battler are ignored, unless the command calls a companion.
int tapped_area(GameLib& app, const AimedSide& side) {
    const int area = area_under_tap(app, side);
    const bool counts =
        area >= 0 && (IsBtlShoukanAction(app) || reached_from(app, area, range_of_choice(app)));
    return counts ? area : -1;
}

/// Returns the position of an area as seen on the screen: the areas of a row are arranged from top
/// to bottom, and back rows are further away from the middle.
Vec2 place_in_row(const AimedSide& side, AreaNo area) {
    const int place = area - side.first, row = place / side.width;
    return {side.enemies ? -row : row, place % side.width};
}

bool may_stand(const AimedSide& side, CursorKind kind, int place) {
    if (kind == CursorKind::row) return place % side.width == 0;
    if (kind == CursorKind::column) return place < side.columns;
    return place % side.width < side.columns;
}

/// A possible aim: an area, and a bit mask of the battlers that the command reaches from there.
struct Aim {
    int area, reached;
};

/// Lists the aims that reach different battlers, in the order in which they appear on the screen:
/// from top to bottom, and from left to right.
std::vector<Aim> aims_in_sight(GameLib& app, const AimedSide& side, int range) {
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    std::vector<Aim> aims;
    for (int place = 0; place < side.width * kAreaRows; ++place) {
        if (!may_stand(side, kind, place)) continue;
        const Aim aim{side.first + place, reached_from(app, side.first + place, range)};
        if (aim.reached && std::ranges::count(aims, aim.reached, &Aim::reached) == 0)
            aims.push_back(aim);
    }
    std::ranges::sort(aims, {}, [&](const Aim& aim) {
        const Vec2 place = place_in_row(side, aim.area);
        return std::pair(place.y, place.x);
    });
    return aims;
}

/// Moves the cursor to the nearest target in the direction of the pressed key. After the last
/// target, the cursor wraps around to the farthest one.
void move_aside(GameLib& app, const AimedSide& side, int range) {
    constexpr float kBehind = 100, kAsideCosts = 2;
    const std::int64_t keys = app.joyCnt;
    const Vec2 way = keys & kLeft    ? Vec2(-1, 0)
                     : keys & kRight ? Vec2(1, 0)
                     : keys & kUp    ? Vec2(0, -1)
                                     : Vec2(0, 1);
    const Vec2 here = place_in_row(side, app.area_check);
    const bool calls = IsBtlShoukanAction(app);
    const int old = app.area_check, now = reached_from(app, old, range);
    float least = 2 * kBehind;
    for (int place = 0; place < side.width * kAreaRows; ++place) {
        const int area = side.first + place;
        if (area == old || !may_stand(side, BtlAtkRangeTyepGet(app), place)) continue;
        const int reached = calls ? 1 : reached_from(app, area, range);
        if (reached == 0 || (!calls && reached == now)) continue;
        const Vec2 step = place_in_row(side, area) - here;
        const float along = step.x * way.x + step.y * way.y;
        if (along <= 0 && only_held(app)) continue;
        const float aside = std::abs(step.x * way.y) + std::abs(step.y * way.x);
        const float cost = (along > 0 ? along : kBehind + along) + kAsideCosts * aside;
        if (cost >= least) continue;
        least = cost;
        app.area_check = static_cast<std::int8_t>(area);
    }
}

/// Moves the cursor to the next target above or below, regardless of the target's row.
void move_on(GameLib& app, const AimedSide& side, int range) {
    const std::vector<Aim> aims = aims_in_sight(app, side, range);
    if (aims.empty()) return;
    const int now = reached_from(app, app.area_check, range), count = std::ssize(aims);
    const auto found = std::ranges::find(aims, now, &Aim::reached);
    const int step = app.joyCnt & (kUp | kLeft) ? -1 : 1, place = found - aims.begin();
    const int next = found == aims.end() ? 0 : next_place(place, step, count, only_held(app));
    app.area_check = static_cast<std::int8_t>(aims[next].area);
}

/// Moves the cursor by the pressed arrow key. Up and down go through all targets in order, and so
/// does any arrow key if the range covers whole rows or columns. A companion can be called to any
/// area.
void move_cursor(GameLib& app, const AimedSide& side, int range) {
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    const bool lines = kind == CursorKind::row || kind == CursorKind::column;
    const bool goes_on = !IsBtlShoukanAction(app) && (lines || app.joyCnt & (kUp | kDown));
    const int old = app.area_check;
    goes_on ? move_on(app, side, range) : move_aside(app, side, range);
    if (app.area_check != old) play(app, sound::cursor);
    BtlTargetCursorCtrl(app);
}

/// Whether there is more than one position for the cursor.
bool has_choice(const GameLib& app, const AimedSide& side, int range) {
    constexpr int kFixedForParty[] = {3, 4, 5, 6, 8, 13, 15, 18, 22, 23};
    if (!side.enemies) return std::ranges::count(kFixedForParty, range) == 0;
    return IsBtlCursorMoveEmy(range) && !is_giant(app);
}

/// Whether the confirmed target is valid. If not, shows a message that explains why.
bool accepts_target(GameLib& app, const AimedSide& side) {
    const bool calls = IsBtlShoukanAction(app);
    if (app.tag_set_idx_max == 0 && !calls) {
        const bool self = IsBtlSkillUse(app) && IsBtlNonMeUseSkill(app, app.selectSkillIdx);
        if (self) tell(app, say::not_on_yourself, 90);
        app.tap_key_select = true;
        return false;
    }
    if (app.btl_com_dat == command::attack) return true;
    const int enemy = side.enemies ? int{BtlEmyAreaIdxGet(app, app.area_check)} : -1;
    if (enemy >= 0 && !IsBtlEmySkillKoukaOk(app, enemy)) {
        app.tap_key_select = true;
        return false;
    }
    const int what = is_item(app) ? item_in_hand(app) : app.selectSkillIdx;
    const int idx =
        side.enemies ? BtlEmyAreaIdxGet(app, app.area_check) : BtlAreaChrGet(app, app.area_check);
    if (idx >= 0 && !IsBtlAllTargetKoukaEffective(app, what)) {
        tell(app, calls ? say::somebody_stands_there : say::no_effect);
        app.tap_key_select = true;
        return false;
    }
    const bool full = BtlLivingCountGet(app, Living::summoned) >= 2;
    if (calls && idx < 0 && full) tell(app, say::only_two_companions);
    return !calls || idx >= 0 || !full;
}

/// Selects the partner for a skill that two members use together, and continues with choosing its
/// target. Returns false if there is no partner to choose.
bool chooses_partner(GameLib& app, const AimedSide& side) {
    if (side.enemies || !IsBtlSkillUse(app) || app.btl_renkei_target != -1) return false;
    if (skill_row(app.selectSkillIdx).type != skill_type::combined) return false;
    app.btl_renkei_target = BtlAreaChrGet(app, app.area_check);
    app.tap_key_select = false;
    BtlSkillUseInit(app, app.selectSkillIdx);
    return true;
}

/// Stores the battler's command for this turn, and as the last command for later turns.
void keep_command(GameLib& app, int actor, int data) {
    const int character = GetCharaID(app, actor);
    BtlChrCommandKeep(app, actor, app.selBtl, data, app.area_check);
    set(app, place::last_command[character], app.selBtl);
    set(app, place::last_command_choice[character], data);
    set(app, place::last_command_tab[character], 0);
}

/// Returns the enemy on which the cursor starts for the next command, or -1. Usually, this is the
/// enemy under the cursor. A command for a whole row or column isn't aimed at a single enemy, so
/// the previous target is kept if the command reaches it. Otherwise, the first enemy that it
/// reaches is returned.
int enemy_aimed_at(GameLib& app) {
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    const bool line = kind == CursorKind::row || kind == CursorKind::column;
    const int under = BtlEmyAreaIdxGet(app, app.area_check);
    if (!line && is_battler(under) && IsBtlEnemy(app, under)) return under;
    const int before = app.com_set_selUse + app.btl_ply_max;
    if (app.com_set_selUse >= 0 && IsBtlTargetSetChr(app, before)) return before;
    const auto end = app.btl_tag_set_tbl.begin() + app.tag_set_idx_max;
    const auto first = std::find_if(app.btl_tag_set_tbl.begin(), end,
                                    [&](int idx) { return IsBtlEnemy(app, idx); });
    return first == end ? -1 : int{*first};
}

void take_target(GameLib& app) {
    const int actor = acting_battler(app);
    app.joy_wait = 4;
    app.btl_keep_hp = app.btl_chr_hp_write[actor];
    app.btl_keep_sp = app.btl_chr_sp_write[actor];
    app.btl_keep_bp = app.btl_chr_bp_gauge_write[actor];
    if (app.btl_pha == battle_phase::choose_enemy) {
        const int enemy = enemy_aimed_at(app);
        enemy < 0 ? forget_aim(app) : remember_aim(app, enemy, app.btl_chr_area[enemy]);
    }
    if (IsBtlSkillUse(app)) {
        keep_command(app, actor, app.btl_chr_skill[actor]);
        app.btl_chr_skill_tag[actor] = app.area_check;
        close_action(app);
    } else if (is_item(app)) {
        keep_command(app, actor, item_in_hand(app));
        BtlItemUseDataSet(app, app.itemIdx, app.area_check);
    } else {
        keep_command(app, actor, 0);
        BtlNormalAttackDataSet(app, actor, app.area_check);
    }
    forget_way(app);
}

/// Shows the cursor if it is still hidden. Returns true if a key press has done this, in which case
/// the key does nothing else. If a command leaves no choice, the cursor is shown from the start.
bool shows_cursor(GameLib& app, const AimedSide& side, int range) {
    const bool calls = IsBtlShoukanAction(app);
    const bool choice = app.tap_key_select && has_choice(app, side, range) &&
                        (calls || aims_in_sight(app, side, range).size() > 1);
    const bool key = app.joyTrg & (kDirections | kSelect);
    aim_at_nobody(app, choice && !key && !get(app, place::keys_in_use));
    BtlTargetCursorCtrl(app);
    return choice && key;
}

void aim(GameLib& app) {
    const AimedSide side = side_of(app);
    const int old = app.area_check, range = range_of_choice(app);
    if (reads_message(app)) return;
    if (asks_back(app)) return BtlSelectChrCtrlRet(app);
    if (aims_at_nobody(app) && shows_cursor(app, side, range)) return;
    bool taken = app.joyTrg & kSelect, moved = false;
    if (!(app.joyCnt & (kDirections | kSelect))) {
        const int area = tapped_area(app, side);
        if (area >= 0) {
            taken = tap(app, side, area, old);
            moved = !taken;
        }
        BtlTargetCursorCtrl(app);
    }
    const bool obvious = (!side.enemies && needs_no_choice(app, range)) ||
                         (!app.tap_key_select && !app.bcombo_ply_flg2);
    if (taken || obvious) {
        if (accepts_target(app, side) && !chooses_partner(app, side)) {
            if (taken) play(app, sound::confirm);
            return take_target(app);
        }
    } else if (!moved && app.joyCnt & kDirections && has_choice(app, side, range)) {
        move_cursor(app, side, range);
    }
    if (app.area_check != old) preview(app);
    if (aims_at_nobody(app)) BtlTargetReset(app);
}

/// Whether a tap is close enough to a battler's figure. A tap on the ground away from all figures
/// selects no battler.
bool is_near(const GameLib& app, BattlerNo idx, Point tap) {
    constexpr int kBeside = 24;
    Box figure = figure_of(app, idx);
    figure = {figure.x - kBeside, figure.y - kBeside, figure.width + 2 * kBeside,
              figure.height + 2 * kBeside};
    return figure.holds(tap);
}

int nearest(const GameLib& app, std::span<const Vec2> points, std::span<const int> areas) {
    const Point tap{app.sys->last_tap_x, app.sys->last_tap_y};
    float least = std::numeric_limits<float>::max();
    int found = -1;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const BattlerNo idx =
            areas[i] < kPartyAreas ? BtlAreaChrGet(app, areas[i]) : BtlEmyAreaIdxGet(app, areas[i]);
        const float distance = glm::distance(points[i], Vec2(tap.x, tap.y));
        if (distance >= least || !is_near(app, idx, tap)) continue;
        least = distance;
        found = areas[i];
    }
    return found;
}

}  // namespace

void BtlChrSelectCtrl(GameLib& app) { aim(app); }
void BtlEmySelectCtrl(GameLib& app) { aim(app); }

void BtlTargetCursorCtrl(GameLib& app) {
    BtlTargetReset(app);
    BtlTargetSetRange(app, app.area_check, range_of_choice(app));
    if (app.btl_pha != battle_phase::choose_of_party || app.moji_time || !IsBtlShoukanAction(app))
        return;
    const bool room = BtlLivingCountGet(app, Living::summoned) < 2;
    BtlMessageReq(app, room ? say::choose_place_for_companion : say::choose_companion_to_replace,
                  {}, 1);
}

void BtlSkillUseInit(GameLib& app, int skill) {
    const int actor = acting_battler(app), range = skill_row(skill).range;
    app.selectSkillIdx = skill;
    app.btl_chr_flg[actor] |= mark::prepared;
    app.btl_chr_skill[actor] = static_cast<std::int16_t>(skill);
    app.selUse = 0;
    app.btlTagRange = -1;
    app.btl_com_dat = command::energy_skill;
    const bool anywhere = range == range_code::everybody || range == range_code::front;
    const bool partner =
        skill_row(skill).type == skill_type::combined && app.btl_renkei_target == -1;
    const bool party = (IsSupportTypeSkill(skill) && !anywhere) || partner;
    go_on_to(app, party ? battle_phase::choose_of_party : battle_phase::choose_enemy);
    BtlFastTargetSet_2(app, !party);
    const bool one_of_many = range == 0 || (range >= 7 && range <= 21) || (app.joyTrg & kSelect);
    const int others =
        party ? (IsRevivalUseOk(app, action_now(app)) ? BtlChrDeadCountGet(app)
                                                      : BtlLivingCountGet(app, Living::party))
              : BtlLivingCountGet(app, Living::enemies);
    if (get(app, place::option_choose_targets) || (one_of_many && others > 1) ||
        (party && IsBtlShoukanAction(app)))
        app.tap_key_select = true;
    if (app.tap_key_select) {
        BtlActChgSkillTempSet(app, skill);
        BtlActTblCopy(app);
    }
}

bool IsBtlCursorMoveEmy(int range) {
    constexpr int kFixed[] = {3, 4, 5, 6, 8, 9, 13, 15, 18, 22, 23, 26, 27};
    return std::ranges::count(kFixed, range) == 0;
}

bool IsBtlEmySkillKoukaOk(const GameLib& app, int idx) {
    if (is_item(app)) return IsBtlOneTargetKoukaEffective(app, item_in_hand(app), idx);
    if (!IsBtlSkillUse(app)) return true;
    const SkillCode effect = skill_row(app.selectSkillIdx).effect1;
    if (effect == SkillCode::spreads_lowerings) return BtlStatusUpDownCountGet(app, idx, true) > 0;
    if (effect == SkillCode::spreads_ailments)
        return (app.btl_chr_stat[idx] & ailment::weak_pose) != 0;
    const bool for_all =
        effect != SkillCode::shares_element && effect != SkillCode::not_for_companions;
    return for_all || !is_summoned(app, idx);
}

int party_columns(const GameLib& app) {
    int columns = std::max<int>(1, app.player_max);
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        columns = std::max(columns, app.btl_chr_area[idx] % kPartyColumns + 1);
    }
    return columns;
}

int BtlChrSelectGetRGB(const GameLib& app, int idx) {
    const int what = is_item(app) ? item_in_hand(app) : app.selectSkillIdx;
    const bool for_companions = !is_item(app) && IsBtlShoukanAction(app) && IsBtlPlayer(app, idx);
    const bool works =
        IsBtlOneTargetKoukaEffective(app, what, idx) && IsBtlTargetSetOk(app, action_now(app), idx);
    return works && !for_companions ? 100 : 25;
}

bool IsKyouseiKeyOn(const GameLib& app, int idx) {
    constexpr int kSeveral = 3;  // range codes from this one on cover more than one area
    const int range = range_of_choice(app);
    return idx >= 0 && range >= kSeveral && reached_from(app, app.btl_chr_area[idx], range);
}

Box figure_of(const GameLib& app, BattlerNo idx) {
    constexpr int kWide = 76, kHigh = 104, kOverFeet = 6;
    const int width = std::max<int>(kWide, app.btl_chr_width[idx]);
    const int height = std::max<int>(kHigh, app.btl_chr_height[idx]);
    return {app.btl_chr_down_x[idx] - width / 2, app.btl_chr_down_y[idx] - height + kOverFeet,
            width, height};
}

int GetTapNearChrArea(const GameLib& app) {
    const auto count = static_cast<std::size_t>(app.btlChrTapAreaDataMax);
    return nearest(app, {app.btlChrTapPosData.data(), count},
                   {app.btlChrTapAreaData.data(), count});
}

int GetTapNearEmyArea(const GameLib& app) {
    const auto count = static_cast<std::size_t>(app.btlEmyTapAreaDataMax);
    return nearest(app, {app.btlEmyTapPosData.data(), count},
                   {app.btlEmyTapAreaData.data(), count});
}

}  // namespace seirinki
