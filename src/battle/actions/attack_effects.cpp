/*
 * Applies what the attacker's equipment does to a target once a normal attack has dealt damage,
 * and carries out the flinching, turning and pushing involved. The effects run in a fixed order on
 * shared battler arrays in `GameLib`, and a successful knock-out ends the sequence early. A push
 * is first checked against the grid of enemy areas for each area the enemy covers, and the grid
 * and the stage change only after that check passes.
 */
#include "battle/actions/attack_effects.h"

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/poses.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/steal.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/target_cursor.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kPushFrames = 16;

/// Reads the effects of the attacker's equipment and rolls their chances.
struct AttackerGear {
    GameLib& app;
    int wearer;

    int value(GearEffect effect) const { return soubi_kouka_chk(app, wearer, effect); }
    // The remainder is at most 99, so the value acts as a percentage: 30 succeeds for remainders 0
    // to 29, and 100 or more always succeeds.
    bool roll(GearEffect effect) const { return srnd(app) % 100 < value(effect); }
};

/// Rolls whether the target dies at the end of the action. If it does, marks it as doomed, shows
/// its HP as 0 and returns true; no other effects are applied in that case.
bool try_knock_out(const AttackerGear& gear, int target) {
    GameLib& app = gear.app;
    // Rolled before the exclusions below are checked, so a random number is drawn even for a
    // target that can't be knocked out.
    const bool succeeded = gear.roll(GearEffect::instant_death_on_attack);
    const bool is_counterattack = app.other_flg & action_flag::counterattack;
    if (!succeeded || !app.normalBtlMode || is_metal(app, target) || is_counterattack) return false;
    // The real HP stays unchanged here; only the flag and the displayed HP change. The overkill
    // check below still needs the real value.
    app.btl_chr_flg2[target] |= battler_flag2::doomed;
    app.btl_chr_hp_write[target] = 0;
    // Count this as a hit that takes all HP. Earlier healing can make the total damage smaller.
    app.dam_keep_tbl[target] += app.btl_chr_hp[target];
    // With 80 HP and an earlier total of 20, the total becomes 100 and counts as an overkill. With
    // an earlier total of -30 it becomes 50 and doesn't.
    if (app.dam_keep_tbl[target] >= app.btl_chr_hp[target]) ++app.over_kill_num[target];
    app.dam_bar_write_flg[target] = true;
    BtlMessageReq(app, message::knocked_out, {}, 90);
    return true;
}

void inflict_ailments(const AttackerGear& gear, int target) {
    struct GearAilment {
        GearEffect effect;
        int ailment;
    };
    constexpr GearAilment kGearAilments[] = {
        {GearEffect::poison_on_attack, ailment_id::poison},
        {GearEffect::sleep_on_attack, ailment_id::sleep},
        {GearEffect::seal_on_attack, ailment_id::seal},
        {GearEffect::paralysis_on_attack, ailment_id::paralysis}};
    for (const GearAilment& entry : kGearAilments) {
        // Each ailment is tried independently with its own chance, so one attack can inflict
        // several. A value of 0 means that the equipment lacks the effect.
        if (const int chance = gear.value(entry.effect))
            BtlBadStatusSet(gear.app, target, entry.ailment,
                            {.chance = chance, .poisoner = gear.wearer});
    }
}

void weaken_target(const AttackerGear& gear, int target) {
    GameLib& app = gear.app;
    if (const int amount = gear.value(GearEffect::debuff_on_attack)) {
        const int stat = BtlRandomChgStatsGet(app, target, StatDirection::down);
        // The equipment stores the reduction as a positive amount, hence the sign change. A stat
        // of -1 means that there is none to lower.
        if (stat != -1) BtlStatusChangeCtrl(app, target, {.stat = stat, .amount = -amount});
    }
    if (gear.value(GearEffect::buff_removal_on_attack) &&
        (app.btl_chr_stat[target] & ailment::raised_stats)) {
        BtlStatUpDelete(app, target);
        BtlMessageReq2(app, message::raises_ended, 60);
    }
}

/// Returns the area to which an enemy in `area` is pushed, or -1 if that is outside the field.
int pushed_area(BattleArea area, PushDirection direction) {
    // Areas are numbered row by row. Row and column are checked separately, because a push to the
    // right from the last column would otherwise end up in the first column of the next row.
    const int cell = area - kFirstEnemyArea;
    int row = cell / kEnemyColumns, column = cell % kEnemyColumns;
    if (direction == PushDirection::back) ++row;
    if (direction == PushDirection::forward) --row;
    if (direction == PushDirection::right) ++column;
    if (direction == PushDirection::left) --column;
    const bool inside = row >= 0 && row < kAreaRows && column >= 0 && column < kEnemyColumns;
    return inside ? kFirstEnemyArea + row * kEnemyColumns + column : -1;
}

/// Whether an enemy can be pushed by one area: each area that it would cover must be free.
bool can_push(const GameLib& app, int idx, PushDirection direction) {
    for (int area = kFirstEnemyArea; area < kAreas; ++area) {
        if (BtlEmyAreaIdxGet(app, area) != idx) continue;
        const int next = pushed_area(area, direction);
        if (next == -1) return false;
        // An area that the enemy itself covers counts as free, since it moves away. If it covers
        // two neighbouring areas in a row and is pushed right, only the area beyond the second one
        // must be free.
        if (BtlEmyAreaIdxGet(app, next) != idx && !IsBtlEmyAreaFree(app, next)) return false;
    }
    return true;
}

}  // namespace

void BtlNormalAttackKoukaChk(GameLib& app, int attacker, int target) {
    const AttackerGear gear{app, attacker};
    if (app.btl_damage_point < 1) return;  // the attack dealt no damage
    if (IsBtlPlayer(app, attacker) && gear.roll(GearEffect::steal_on_attack))
        steal_one_item(app, target);
    // This value is a direction from 1 to 4 rather than a chance, so the push is attempted without
    // a roll.
    if (const int direction = gear.value(GearEffect::push_on_attack)) {
        BtlEmyPostionMove(app, target, static_cast<PushDirection>(direction));
    }
    const bool is_enemy_in_story_battle = !IsBtlChr(app, target) && !app.normalBtlMode;
    if (!is_enemy_in_story_battle && gear.value(GearEffect::turnaround_on_attack) &&
        gear.roll(GearEffect::turnaround_on_attack))
        turn_around(app, target);
    // Stealing, pushing and turning have already happened by now. A knocked-out target skips
    // everything below, including the chance of a repeated attack.
    if (try_knock_out(gear, target)) return;
    if (gear.roll(GearEffect::flinch_on_attack)) {
        app.attack_hit_flg = true;
        constexpr int kNoDelay = 0;
        HirumuSet(app, target, kNoDelay);
    }
    inflict_ailments(gear, target);
    // Separate from the delay at the end of this function: a critical hit can cause both.
    const int critical_delay = app.atk_critical_flg ? gear.value(GearEffect::delay_on_critical) : 0;
    if (critical_delay) BtlSoubiKouchokuSet(app, target, critical_delay);
    weaken_target(gear, target);
    if (gear.roll(GearEffect::attack_repeat_chance))  // the attacker immediately attacks again
        app.two_active_flg_renzoku = app.isNorAtkTuigeki = true;
    if (const int percent = gear.value(GearEffect::delay_on_attack))
        BtlSoubiKouchokuSet(app, target, percent);
}

void HirumuSet(GameLib& app, int target, int wait) {
    constexpr int kFlinchEffect = 475;
    // The flag and the counter are set even if the target is about to be defeated. Only the
    // message, the effect and the animation are skipped then.
    app.btl_chr_flg3[target] |= battler_flag3::flinched;
    app.attack_hit_flg = true;
    BtlStatusCounterSet(app, target, counter::flinched, kThroughNextTurn, kThroughNextTurn);
    if (will_be_defeated(app, target)) return;  // the target is about to die anyway
    BtlMessageReq(app, message::flinched_by_shock, {}, 60);
    // The flag is read before it is set below, so the first flinch gets the primary effect and
    // later ones are secondary for as long as the flag stays set.
    show_battler_effect(app, kFlinchEffect, target,
                        {.wait = wait, .is_secondary = app.hirumiEfeReqFlg});
    app.hirumiEfeReqFlg = true;
    if (IsBtlChr(app, target)) app.sys->stage.animate_party(app, target, party_motion::damage);
}

void turn_around(GameLib& app, int idx) {
    app.btl_chr_flg[idx] |= battler_flag::turned_round;
    // A battler that already faces the other way keeps its direction, so a second call doesn't
    // turn it back.
    if (app.btl_chr_vector[idx]) return;
    app.btl_chr_vector[idx] = 1;
    app.sys->stage.update_direction(app, idx);
}

void BtlEmyPostionMove(GameLib& app, int idx, PushDirection direction) {
    // The caller casts a raw equipment value to the enum, so numbers outside 1 to 4 can arrive
    // here and are ignored.
    const bool is_valid = direction >= PushDirection::left && direction <= PushDirection::back;
    if (!is_valid || !IsBtlEnemy(app, idx)) return;
    const int size = app.btl_chr_size[idx];
    const bool sideways = direction == PushDirection::left || direction == PushDirection::right;
    // An enemy that covers a whole row or column can't be pushed along it.
    const int unmovable_size = sideways ? enemy_size::row : enemy_size::column;
    if (size == enemy_size::all_areas || size == unmovable_size) return;
    if (!can_push(app, idx, direction)) return;
    const int area = pushed_area(app.btl_chr_area[idx], direction);
    // The old areas are cleared before the new ones are entered, because the two sets can overlap
    // and the deletion is told only which enemy to remove, not which areas.
    BtlEmyAreaDataDelete(app, idx);
    app.btl_chr_area[idx] = static_cast<std::int16_t>(area);
    BtlEmyAreaDataSet(app, area, idx, size);
    app.sys->stage.move_battler(app, idx, BtlEmyPositionDataGet(app, idx, area), kPushFrames);
    forget_target(app, idx);
}

}  // namespace seirinki
