/*
 * Estimates attacks before anyone makes them, for comparing a battler's options and for foreseeing
 * charged-up enemies. Each estimate builds a short-lived attack object, which first works out whom
 * the attack reaches and then gives the damage per target. The rating adds up these results over
 * the enemies, while the search for a charged-up attack turns them into a percentage of one
 * battler's HP. The battle state is only read through const references.
 */
#include "battle/auto/reckoning.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/action.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_rows.h"
#include "battle/auto/skill_choice.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// An attack that a battler could start now. It uses the same random numbers every time, so that
/// estimates can be compared.
class Attack {
    const GameLib& app_;
    Action action_;
    std::vector<int> targets_;
    Seed luck_ = seed_of(1);

  public:
    Attack(const GameLib& app, int actor, int skill, int area)
        : app_(app), action_{actor, command::attack, 0} {
        int range = 0;
        if (skill == kUsualBlow) {
            range = BtlNormalAttackRangeGet(app, actor);
        } else {
            action_ = {actor, BtlSkillModeGet(skill), skill};
            range = GetSkillTargetType(app, skill, actor);
        }
        // The action must be complete before this call, which receives it. The number of targets
        // can be filled in only afterwards, and `damage_to` needs it for random skills.
        targets_ = reached_by(app, action_, area, range);
        action_.targets = static_cast<int>(targets_.size());
    }

    const std::vector<int>& targets() const { return targets_; }

    /// Returns the total damage of all hits on one battler.
    double damage_to(int target) {
        const int actor = action_.actor, skill = action_.skill;
        const bool energy = action_.command == command::energy_skill;
        const int blows = action_.uses_skill() ? 1 : BtlNormalAttackKaisuuGet(app_, actor, luck_);
        const auto damage = damage_of(app_, {action_, actor, target, energy}, luck_).amount;
        if (!action_.uses_skill()) return static_cast<double>(damage) * blows;
        // A random skill spreads its hits, so each target is expected to get an equal part. With
        // 80 damage, an expected power of 300 and three targets, that is 80 * 3 / 3 = 80 each; any
        // other skill would do 240 to each.
        const int shared = IsBtlRandomSkill(skill) ? action_.targets : 1;
        return static_cast<double>(damage) * expected_power(app_, skill, actor) / 100 /
               std::max(shared, 1);
    }

    /// Returns the weight of the damage to a target: 1 normally, 0.5 if the target counterattacks,
    /// 0 if it ignores the attack, and -1 if the attack heals it.
    double share_that_hurts(int target) const {
        const int marks3 = app_.btl_chr_flg3[target];
        const bool energy = action_.command == command::energy_skill;
        // Normal attacks carry no element here, so the absorbing marks can't apply to them.
        const int carried =
            action_.uses_skill() ? BtlSkillZokuGet(app_, action_.actor, action_.skill) : 0;
        const auto feeds = [&](int mark, int element) {
            return (marks3 & mark) && (carried & element);
        };
        // The order of these tests sets the priority: healing outweighs immunity, and both
        // outweigh a counterattack.
        if ((app_.btl_chr_flg2[target] & mark2::damage_heals) ||
            feeds(mark3::absorbs_fire, elements::fire) ||
            feeds(mark3::absorbs_water, elements::water) ||
            feeds(mark3::absorbs_wind, elements::wind))
            return -1;
        if (energy && ((marks3 & (mark3::no_energy | mark3::no_energy_once)) ||
                       (app_.btl_chr_flg[target] & mark::blocks_energy)))
            return 0;
        const int returns = mark::counters | mark::thorns;
        return !energy && (app_.btl_chr_flg[target] & returns) ? 0.5 : 1;
    }
};

/// Returns how hard an enemy hits, including the bonus if it has charged up.
double threat_of(const GameLib& app, int idx) {
    const bool breath = app.btl_chr_flg3[idx] & mark3::next_damage_up;
    // The bonus is a percentage and counts only while the mark is set. An attack of 200, a
    // `btl_chr_mnd` of 150 and a bonus of 50 give 200 * 150 / 100 = 300.
    const int more = breath ? app.BtlNextDamUpValue[idx] : 0;
    return std::max(app.btl_chr_atk[idx], app.btl_chr_mnd[idx]) * (100 + more) / 100.0;
}

}  // namespace

double reckoned_worth(const GameLib& app, int idx, int skill, int area) {
    Attack attack(app, idx, skill, area);
    double worth = 0;
    for (const int target : attack.targets()) {
        // Skipping the fallen also keeps the division below from dividing by zero.
        if (!IsBtlEnemy(app, target) || app.btl_chr_hp[target] < 1) continue;
        // Damage beyond the remaining HP earns nothing extra. Taking half the HP of an enemy with
        // threat 300 and all HP of one with threat 100 gives 150 + 100 = 250. With a skill's wait
        // of 25, the result is 250 / 125 = 2.
        const double part = std::min(1.0, attack.damage_to(target) / app.btl_chr_hp[target]);
        worth += part * threat_of(app, target) * attack.share_that_hurts(target);
    }
    return worth / (100 + (skill == kUsualBlow ? 0 : skill_row(skill).wait));
}

double reckoned_share(const GameLib& app, int idx, int skill, int target) {
    Attack attack(app, idx, skill, app.btl_chr_area[target]);
    // This is the plain damage, without the weights of `share_that_hurts`. A target with no HP is
    // treated as having 1, to avoid a division by zero.
    return std::min(1.0, attack.damage_to(target) / std::max(app.btl_chr_hp[target], 1));
}

GreatBlow awaited_blow(const GameLib& app, int idx) {
    GreatBlow greatest;
    bool asked = false;
    for (const int next : app.btl_act_order_tbl) {
        // The first entry of `idx` is passed over and the second ends the search, so enemies
        // listed between two of its turns are included. If it is listed only once, the whole order
        // is searched.
        if (next == idx && std::exchange(asked, true)) break;
        if (!IsBtlEnemy(app, next) || app.btl_chr_hp[next] < 1) continue;
        if (!(app.btl_chr_flg3[next] & mark3::next_damage_up)) continue;
        // Enemies follow the party in the battler arrays, but their plans are counted from 0.
        const auto& plan = app.btl_emy_act_keep[next - app.btl_ply_max];
        const int skill =
            plan[enemy_plan::action] == action::skill ? plan[enemy_plan::skill] : kUsualBlow;
        if (skill != kUsualBlow && !IsDamageTypeSkill(skill)) continue;
        const int loss = static_cast<int>(100 * reckoned_share(app, next, skill, idx));
        // The earlier enemy wins a tie, and a loss that rounds down to 0 leaves the result at no
        // enemy.
        if (loss > greatest.loss) greatest = {next, loss};
    }
    return greatest;
}

}  // namespace seirinki
