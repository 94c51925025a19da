#include "battle/auto/action_estimates.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/action.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_properties.h"
#include "battle/auto/skill_choice.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// An attack that a battler could start now. It uses the same random numbers every time, so that
/// estimates can be compared.
class AttackEstimate {
    const GameLib& app_;
    Action action_;
    std::vector<int> targets_;
    Seed seed_ = initial_seed(1);

  public:
    AttackEstimate(const GameLib& app, int actor, int skill, int area)
        : app_(app), action_{actor, command::attack, 0} {
        int range = 0;
        if (skill == kNormalAttack) {
            range = BtlNormalAttackRangeGet(app, actor);
        } else {
            action_ = {actor, BtlSkillModeGet(skill), skill};
            range = GetSkillTargetType(app, skill, actor);
        }
        targets_ = battlers_in_range(app, action_, area, range);
        action_.target_count = static_cast<int>(targets_.size());
    }

    const std::vector<int>& targets() const { return targets_; }

    /// Returns the total damage of all hits on one battler.
    double damage_to(int target) {
        const int actor = action_.actor, skill = action_.skill;
        const bool is_energy = action_.command == command::energy_skill;
        const auto hit_damage = [&] {
            const Hit hit{action_, actor, target, is_energy};
            return static_cast<double>(calculate_damage(app_, hit, seed_).amount);
        };
        if (!action_.uses_skill()) {
            const int hits = BtlNormalAttackKaisuuGet(app_, actor, seed_);
            return hit_damage() * hits;
        }
        // `calculate_damage` doesn't include the power of a skill. The hits of some skills are
        // spread over all targets at random.
        const int split_count = IsBtlRandomSkill(skill) ? std::max(action_.target_count, 1) : 1;
        return hit_damage() * expected_power(app_, skill, actor) / 100 / split_count;
    }

    /// Returns the weight of the damage to a target: 1 normally, 0.5 if the target counterattacks,
    /// 0 if it ignores the attack, and -1 if the attack heals it.
    double damage_weight(int target) const {
        const int flags3 = app_.btl_chr_flg3[target];
        const bool is_energy = action_.command == command::energy_skill;
        const int attack_elements =
            action_.uses_skill() ? BtlSkillZokuGet(app_, action_.actor, action_.skill) : 0;
        const auto is_absorbed = [&](int flag, int element) {
            return (flags3 & flag) && (attack_elements & element);
        };
        if ((app_.btl_chr_flg2[target] & battler_flag2::damage_heals) ||
            is_absorbed(battler_flag3::absorbs_fire, elements::fire) ||
            is_absorbed(battler_flag3::absorbs_water, elements::water) ||
            is_absorbed(battler_flag3::absorbs_wind, elements::wind))
            return -1;
        if (is_energy &&
            ((flags3 & (battler_flag3::energy_immune | battler_flag3::energy_immune_once)) ||
             (app_.btl_chr_flg[target] & battler_flag::blocks_energy)))
            return 0;
        const int retaliation_flags = battler_flag::counterattacks | battler_flag::thorns;
        return !is_energy && (app_.btl_chr_flg[target] & retaliation_flags) ? 0.5 : 1;
    }
};

/// Returns how hard an enemy hits, including the bonus if it has charged up.
double threat(const GameLib& app, int idx) {
    const bool is_charged = app.btl_chr_flg3[idx] & battler_flag3::next_damage_up;
    const int bonus = is_charged ? app.BtlNextDamUpValue[idx] : 0;
    return std::max(app.btl_chr_atk[idx], app.btl_chr_mnd[idx]) * (100 + bonus) / 100.0;
}

}  // namespace

double attack_rating(const GameLib& app, int idx, int skill, int area) {
    AttackEstimate attack(app, idx, skill, area);
    double rating = 0;
    for (const int target : attack.targets()) {
        if (!IsBtlEnemy(app, target) || app.btl_chr_hp[target] < 1) continue;
        const double hp_fraction = std::min(1.0, attack.damage_to(target) / app.btl_chr_hp[target]);
        rating += hp_fraction * threat(app, target) * attack.damage_weight(target);
    }
    // A skill delays the battler's next turn, by a percentage of the usual time.
    const int delay_percent = skill == kNormalAttack ? 0 : skill_row(skill).wait;
    return rating / (100 + delay_percent);
}

double hp_loss_fraction(const GameLib& app, int idx, int skill, int target) {
    AttackEstimate attack(app, idx, skill, app.btl_chr_area[target]);
    return std::min(1.0, attack.damage_to(target) / std::max(app.btl_chr_hp[target], 1));
}

ChargedAttack expected_charged_attack(const GameLib& app, int idx) {
    ChargedAttack worst_attack;
    int own_turns = 0;
    for (const int battler : app.btl_act_order_tbl) {
        if (battler == idx) ++own_turns;
        if (own_turns == 2) break;  // the list starts with the current turn
        if (!IsBtlEnemy(app, battler) || app.btl_chr_hp[battler] < 1) continue;
        if (!(app.btl_chr_flg3[battler] & battler_flag3::next_damage_up)) continue;
        const auto& plan = app.btl_emy_act_keep[battler - app.btl_ply_max];
        const int skill =
            plan[enemy_plan::action] == action::skill ? plan[enemy_plan::skill] : kNormalAttack;
        if (skill != kNormalAttack && !IsDamageTypeSkill(skill)) continue;
        const int loss = static_cast<int>(100 * hp_loss_fraction(app, battler, skill, idx));
        if (loss > worst_attack.hp_loss_percent) worst_attack = {battler, loss};
    }
    return worst_attack;
}

}  // namespace seirinki
