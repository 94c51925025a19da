/*
 * Decides from the state of the battle whether a line of an enemy's script applies.
 * `evaluate_turn_condition` serves the enemy's choice of action, and `is_event_condition_met`
 * serves events, which can be checked in anybody's turn, so many of its cases also require that
 * the enemy is acting. `BtlEmyAdditionalConditionCheck` narrows the result with a second
 * condition. Apart from the counter behind `odd_turn_count`, nothing here changes the battle.
 * Tables of battlers hold the party first and the enemies from `btl_ply_max` on.
 */
#include "battle/flow/enemy_conditions.h"

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/dialogue.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "data/tables/enemy_behaviour.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kAnyKind = -1;  ///< passed to `able_enemy_count`
constexpr int kDisablingAilments = ailment::paralysis | ailment::petrified;

int living_enemy_count(const GameLib& app) { return BtlLivingCountGet(app, BattlerGroup::enemies); }

bool hp_at_most(const GameLib& app, int idx, int percent) {
    return BtlHpCalc(app.btl_chr_hp_max[idx], percent) >= app.btl_chr_hp[idx];
}

/// Whether the enemy had at most `percent` percent of its HP when it made its plan. What the enemy
/// says in its turn has to match its action, which was planned before the last hit.
bool hp_at_most_when_planned(const GameLib& app, int idx, int percent) {
    // Plans are indexed by enemy, not by battler, so `idx` has to be an enemy. If the limit is 50
    // HP and the enemy planned at 60, the result is false even when a hit has since left it with
    // 40.
    const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
    const int hp = has_plan(app, idx) ? plan[enemy_plan::hp] : app.btl_chr_hp[idx];
    return BtlHpCalc(app.btl_chr_hp_max[idx], percent) >= hp;
}

bool is_multiple(int turns, int divisor) {
    // A remainder by 0 is undefined, so a divisor of 0 matches only turn 0. Turn 0 is also a
    // multiple of every other divisor: 3 matches turns 0, 3 and 6.
    return divisor == 0 ? turns == 0 : turns % divisor == 0;
}

bool is_any_enemy_defeated_for(const GameLib& app, int turns) {
    const auto death_turns = app.btl_chr_death_turn.begin();
    return std::any_of(death_turns, death_turns + app.btl_emy_all_max,
                       [&](int count) { return count >= turns; });
}

/// Returns how many living enemies of a kind have none of these ailments.
int able_enemy_count(const GameLib& app, int kind, int ailments) {
    int count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1 || (app.btl_chr_stat[idx] & ailments)) continue;
        count += kind == kAnyKind || enemy_kind(app, idx) == kind;
    }
    return count;
}

/// Counts the odd turns of a battler. Returns true on every `interval`th of them.
bool count_odd_turn(GameLib& app, int idx, int interval) {
    // Even turns leave the counter alone. With an interval of 2, turn 1 counts to 1, and turn 3
    // counts to 2, returns true and resets the counter, so the next match is turn 7. The counter
    // belongs to the battler, so several script lines with this condition advance the same one.
    if (app.btl_chr_turn[idx] % 2 == 0) return false;
    auto& odd_turn_count = app.btl_chr_kisuu_turn_cnt[idx];
    ++odd_turn_count;
    if (odd_turn_count != interval) return false;
    odd_turn_count = 0;
    return true;
}

bool is_any_member_defeated(const GameLib& app) {
    const auto hp = app.btl_chr_hp.begin();
    return std::any_of(hp, hp + BtlPlayerMaxGet(app), [](int member_hp) { return member_hp < 1; });
}

bool is_in_party(const GameLib& app, CharacterId character) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (GetCharaID(app, idx) == character) return true;
    }
    return false;
}

int reflecting_member_count(const GameLib& app) {
    constexpr int kReflectFlags =
        battler_flag::reflects_energy | battler_flag::reflects_physical_hit;
    int count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        count += app.btl_chr_hp[idx] > 0 && (app.btl_chr_flg[idx] & kReflectFlags);
    }
    return count;
}

bool has_party_ailment(const GameLib& app, int ailments) {
    const auto stat = app.btl_chr_stat.begin();
    return std::any_of(stat, stat + app.btl_ply_max, [&](int status) { return status & ailments; });
}

/// Whether any member's maximum HP can still be lowered, which means that it isn't 1 yet.
bool can_lower_party_max_hp(const GameLib& app) {
    const auto max_hp = app.btl_chr_hp_max.begin();
    return std::any_of(max_hp, max_hp + BtlPlayerMaxGet(app), [](int hp) { return hp != 1; });
}

bool enemies_need_cure(const GameLib& app) {
    // Includes the enemy that asks. A single ailment or lowered stat is enough.
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (GetIjyouAllNum(app, idx) || GetStatusDownAllNum(app, idx)) return true;
    }
    return false;
}

bool is_weakened(const GameLib& app, int idx) {
    // Each stat is tested by itself, so a raised one doesn't make up for a lowered one. Ailments
    // outside this mask, such as paralysis, don't count.
    constexpr int kWeakeningAilments =
        ailment::any_mark | ailment::any_poison | ailment::rampage | ailment::darkness;
    return app.btl_chr_add_agl[idx] < 0 || app.btl_chr_add_str[idx] < 0 ||
           app.btl_chr_add_def[idx] < 0 || app.btl_chr_add_mnd[idx] < 0 ||
           (app.btl_chr_stat[idx] & kWeakeningAilments);
}

}  // namespace

bool evaluate_turn_condition(GameLib& app, int idx, const BehaviourEntry& entry) {
    const int value = entry.parameter, turn = app.btl_chr_turn[idx];
    switch (entry.condition) {
        case behaviour::always:
            return true;
        case behaviour::hp_below:
        case behaviour::hp_below_turn:
            return hp_at_most(app, idx, value);
        case behaviour::every_turns:
            return is_multiple(turn, value);
        case behaviour::allies_at_most:
            return living_enemy_count(app) <= value;
        case behaviour::same_kind:
            // The enemy counts itself unless it is disabled, so a value of 2 needs another of its
            // kind.
            return able_enemy_count(app, enemy_kind(app, idx), kDisablingAilments) >= value;
        case behaviour::turn_is:
            return turn == value;
        case behaviour::fallen_for:
            return is_any_enemy_defeated_for(app, value);
        case behaviour::allies_at_least:
            return living_enemy_count(app) >= value;
        case behaviour::somebody_able:
            // 0 switches the check off. Any other value asks for at least one able enemy and isn't
            // a minimum: 3 also needs only one.
            return value == 0 || able_enemy_count(app, kAnyKind, kDisablingAilments) > 0;
        case behaviour::skill_count:
            return app.skl_count[idx] == value;
        case behaviour::odd_turn:
            return turn % 2 != 0;
        case behaviour::stock_at_least:
            return app.btl_ply_enazi[idx] >= value;
        case behaviour::odd_turn_count:
            return count_odd_turn(app, idx, value);
        // Conditions that only events use, such as `battle_turn`, end up here, so their lines
        // don't apply.
        default:
            return false;
    }
}

bool is_event_condition_met(const GameLib& app, int idx, const BehaviourEntry& entry) {
    constexpr int kWholeParty = 6;  // value of `member_fallen`
    const int value = entry.parameter, turn = app.btl_chr_turn[idx];
    // Events are checked in every battler's turn, so conditions about the enemy's own turn need
    // this to keep them from holding while somebody else acts.
    const bool is_acting = IsBtlActiveChr(app, idx);
    switch (entry.condition) {
        case behaviour::hp_below:
            return hp_at_most(app, idx, value);
        // Unlike `hp_below`, which reacts to the current HP in anybody's turn, this waits for the
        // enemy's own turn and uses the HP from its plan.
        case behaviour::hp_below_turn:
            return is_acting && hp_at_most_when_planned(app, idx, value);
        case behaviour::every_turns:
            return is_acting && is_multiple(turn, value);
        case behaviour::allies_at_most:
            return is_acting && living_enemy_count(app) <= value;
        case behaviour::member_fallen:
            // The number of fallen members is compared with the actual party size, so 6 means
            // everybody even in a party of four. Any other value asks for one fallen member, not
            // for that many.
            return value == kWholeParty ? app.btl_ply_death == BtlPlayerMaxGet(app)
                                        : is_any_member_defeated(app);
        case behaviour::member_present:
            return is_in_party(app, value);
        case behaviour::turn_is:
            return is_acting && turn == value;
        case behaviour::fallen_for:
            return is_acting && is_any_enemy_defeated_for(app, value);
        case behaviour::mirrors_at_least:
            return is_acting && reflecting_member_count(app) >= value;
        case behaviour::somebody_able:
            // A seal counts as disabling here, unlike in `evaluate_turn_condition`. If the last
            // enemy is only sealed, a value of 1 holds there but not here.
            return value == 0 ||
                   able_enemy_count(app, kAnyKind, kDisablingAilments | ailment::seal) > 0;
        case behaviour::skill_count:
            return is_acting && app.skl_count[idx] == value;
        case behaviour::battle_turn:
            return app.btl_all_trun == value;
        case behaviour::odd_turn:
            return is_acting && turn % 2 != 0;
        case behaviour::stock_at_least:
            return app.btl_ply_enazi[idx] >= value;
        case behaviour::before_skill:
        case behaviour::before_great_blow:
            // Warn only during the party's turns, when the party can still react to the enemies'
            // plans.
            return IsBtlChr(app, acting_battler(app)) && should_warn(app, idx, entry);
        default:
            return false;
    }
}

bool BtlEmyAdditionalConditionCheck(const GameLib& app, int idx, int condition,
                                    bool is_out_of_turn) {
    switch (condition) {
        case behaviour::weakened:
            return is_weakened(app, idx);
        case behaviour::party_max_hp_above_1:
            return can_lower_party_max_hp(app);
        case behaviour::friends_need_cure:
            return enemies_need_cure(app);
        case behaviour::skill_out_of_turn:
            return is_out_of_turn;
        case behaviour::ailing:
            return BtlIjouFlgChk(app, idx);
        case behaviour::unlinked:
            return app.BtlHpLinkIdx[idx] == kNoBattler;
        case behaviour::party_marked:
            return has_party_ailment(app, ailment::any_mark);
        case behaviour::even_turn:
            return app.btl_chr_turn[idx] % 2 == 0;
        default:
            // A line without a known second condition isn't restricted any further, whereas an
            // unknown first condition rejects the line.
            return true;
    }
}

}  // namespace seirinki
