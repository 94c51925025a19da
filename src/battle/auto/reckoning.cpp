#include "battle/auto/reckoning.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/actions/attack_elements.h"
#include "battle/actions/damage.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_rows.h"
#include "battle/auto/skill_choice.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Lets somebody act as if it were its turn, and puts everything back.
class Trial {
    const Unchanged<BattlerPlaces, BattlerStats, BattleTargets, OneAction, OneTurn, OneBattle>
        kept_;
    const UnchangedFields<decltype(GameLib::BtlNextDamUpFlg), decltype(GameLib::NextStatDeleteFlg)>
        used_up_;  ///< what a real blow would have cost
    GameLib& app_;
    const Seed luck_;
    const int actor_, skill_;

  public:
    Trial(GameLib& app, int actor, int skill, int area)
        : kept_(app),
          used_up_(app.BtlNextDamUpFlg, app.NextStatDeleteFlg),
          app_(app),
          luck_(get_seed(app)),
          actor_(actor),
          skill_(skill) {
        set_seed(app, Stream::game, 1);
        app.btl_act_que_tbl[0] = static_cast<std::int16_t>(actor);
        app.selectSkillIdx = std::max(skill, 0);
        app.btl_com_dat = skill == kUsualBlow ? int{command::attack} : BtlSkillModeGet(skill);
        app.attack_hit_flg = true;
        app.atk_critical_flg = false;
        BtlTargetReset(app);
        BtlTargetSetRange(app, area,
                          skill == kUsualBlow ? BtlNormalAttackRangeGet(app, actor)
                                              : GetSkillTargetType(app, skill, actor));
    }
    ~Trial() { set_seed(app_, Stream::game, luck_); }
    Trial(const Trial&) = delete;
    Trial& operator=(const Trial&) = delete;

    /// All hits on one battler together.
    double damage_to(int target) const {
        constexpr int kOfSeveral = -1;
        if (skill_ == kUsualBlow) {
            const int blows = BtlNormalAttackKaisuuGet(app_, actor_);
            return static_cast<double>(BtlBaceDamageGet(app_, actor_, target, false, kOfSeveral)) *
                   blows;
        }
        const bool energy = IsSkillTypeMagic(skill_);
        const int shared = IsBtlRandomSkill(skill_) ? BtlTargetCountGet(app_) : 1;
        return static_cast<double>(BtlBaceDamageGet(app_, actor_, target, energy, kOfSeveral)) *
               expected_power(app_, skill_, actor_) / 100 / std::max(shared, 1);
    }

    /// 1 for whom it hurts, less for who strikes back, nothing for who ignores it; whoever takes
    /// strength from it counts against it.
    double share_that_hurts(int target) const {
        const int marks3 = app_.btl_chr_flg3[target];
        const bool energy = skill_ != kUsualBlow && IsSkillTypeMagic(skill_);
        const int carried = skill_ == kUsualBlow ? 0 : BtlSkillZokuGet(app_, actor_, skill_);
        const auto feeds = [&](int mark, int element) {
            return (marks3 & mark) && (carried & element);
        };
        if ((app_.btl_chr_flg2[target] & mark2::damage_heals) ||
            feeds(mark3::absorbs_fire, elements::fire) ||
            feeds(mark3::absorbs_water, elements::water) ||
            feeds(mark3::absorbs_wind, elements::wind))
            return -1;
        if (energy && (marks3 & (mark3::no_energy | mark3::no_energy_once))) return 0;
        const int returns = mark::counters | mark::thorns;
        return !energy && (app_.btl_chr_flg[target] & returns) ? 0.5 : 1;
    }
};

/// How hard an enemy hits: harder after a breath.
double threat_of(const GameLib& app, int idx) {
    const bool breath = app.btl_chr_flg3[idx] & mark3::next_damage_up;
    const int more = breath ? app.BtlNextDamUpValue[idx] : 0;
    return std::max(app.btl_chr_atk[idx], app.btl_chr_mnd[idx]) * (100 + more) / 100.0;
}

}  // namespace

double reckoned_worth(GameLib& app, int idx, int skill, int area) {
    const Trial trial(app, idx, skill, area);
    double worth = 0;
    for (const int target : targets_of(app)) {
        if (!IsBtlEnemy(app, target) || app.btl_chr_hp[target] < 1) continue;
        const double part = std::min(1.0, trial.damage_to(target) / app.btl_chr_hp[target]);
        worth += part * threat_of(app, target) * trial.share_that_hurts(target);
    }
    return worth / (100 + (skill == kUsualBlow ? 0 : skill_row(skill).wait));
}

double reckoned_share(GameLib& app, int idx, int skill, int target) {
    const Trial trial(app, idx, skill, app.btl_chr_area[target]);
    return std::min(1.0, trial.damage_to(target) / std::max(app.btl_chr_hp[target], 1));
}

GreatBlow awaited_blow(GameLib& app, int idx) {
    GreatBlow greatest;
    bool asked = false;
    for (const int next : app.btl_act_order_tbl) {
        if (next == idx && std::exchange(asked, true)) break;
        if (!IsBtlEnemy(app, next) || app.btl_chr_hp[next] < 1) continue;
        if (!(app.btl_chr_flg3[next] & mark3::next_damage_up)) continue;
        const auto& plan = app.btl_emy_act_keep[next - app.btl_ply_max];
        const int skill =
            plan[enemy_plan::action] == action::skill ? plan[enemy_plan::skill] : kUsualBlow;
        if (skill != kUsualBlow && !IsDamageTypeSkill(skill)) continue;
        const int loss = static_cast<int>(100 * reckoned_share(app, next, skill, idx));
        if (loss > greatest.loss) greatest = {next, loss};
    }
    return greatest;
}

}  // namespace seirinki
