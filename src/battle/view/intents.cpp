#include "battle/view/intents.h"

#include <utility>
#include <vector>

#include "battle/actions/skill_rows.h"
#include "battle/auto/reckoning.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "battle/positions.h"
#include "data/tables/skills.h"
#include "render/models.h"
#include "render/patterns.h"
#include "runtime/scene.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {

namespace {

/// Help and stances, by what the party should do about them.
int icon_of_support(int skill) {
    using enum SkillCode;
    using namespace intent_sign;
    struct Known {
        SkillCode code;
        int icon;
    };
    constexpr Known kKnown[]{{counters, strikes_back},
                             {counters_afterwards, strikes_back},
                             {next_damage, gathers},
                             {raises_def, shields},
                             {raises_def_and_mnd, shields},
                             {raises_defences, shields},
                             {raises_defences_and_agl, shields},
                             {raises_defences_of_side, shields},
                             {raises_own_def, shields}};
    for (const Known& one : kKnown) {
        if (IsSkillFlgSame(skill, one.code)) return one.icon;
    }
    const int type = skill_row(skill).type;
    return type == skill_type::heal || type == skill_type::heal_strike ? heals : strengthens;
}

const auto& kept_plan(const GameLib& app, int idx) {
    return app.btl_emy_act_keep[idx - app.btl_ply_max];
}

/// Whether an enemy's plan is a great blow; with its model it comes and goes.
class Weight : public rt::Component {
  public:
    std::vector<int> counted;  ///< everything that it follows from
    bool great = false;
};

Weight* weight_of(const GameLib& app, int idx) {
    rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    if (!model) return nullptr;
    Weight* weight = model->get<Weight>();
    return weight ? weight : &model->add<Weight>();
}

/// The plan, the strength of whoever has it, and how the party stands.
std::vector<int> what_counts(const GameLib& app, int idx) {
    const auto& plan = kept_plan(app, idx);
    std::vector<int> sum(plan.begin(), plan.end());
    sum.insert(sum.end(), {app.btl_chr_stat[idx], app.btl_chr_flg2[idx], app.btl_chr_flg3[idx]});
    for (int member = 0; member < app.btl_ply_max; ++member) {
        sum.insert(sum.end(), {app.btl_chr_hp[member], app.btl_chr_stat[member],
                               app.btl_chr_flg[member], app.btl_chr_area[member]});
    }
    return sum;
}

/// Whether somebody whom it may strike would lose a third of what they have left, if they don't
/// guard.
bool takes_much(GameLib& app, int idx) {
    constexpr double kMuch = 1.0 / 3;
    const auto plan = kept_plan(app, idx);
    const bool uses_skill = plan[enemy_plan::action] == action::skill;
    const int skill = uses_skill ? plan[enemy_plan::skill] : kUsualBlow;
    if (uses_skill ? !IsDamageTypeSkill(skill) : plan[enemy_plan::action] != action::attack)
        return false;
    const int aimed = plan[enemy_plan::target];
    for (int member = 0; member < app.btl_ply_max; ++member) {
        if (app.btl_chr_hp[member] < 1 || (aimed < app.btl_ply_max && aimed != member)) continue;
        const int marks = app.btl_chr_flg[member];
        app.btl_chr_flg[member] &= ~mark::guards;
        const double share = reckoned_share(app, idx, skill, member);
        app.btl_chr_flg[member] = marks;
        if (share >= kMuch) return true;
    }
    return false;
}

}  // namespace

int GetEmyActionIcon(int skill, int act) {
    using namespace intent_sign;
    if (act == action::attack) return blow;
    if (act != action::skill) return other;
    const int type = skill_row(skill).type;
    if (type == skill_type::weaken || type == skill_type::weaken_strike) return weakens;
    if (IsSupportTypeSkill(skill)) return icon_of_support(skill);
    const int mode = BtlSkillModeGet(skill);
    return mode == command::body_skill ? body : mode == command::energy_skill ? energy : other;
}

int GetEmySkillTargetTypeIcon(int range) {
    constexpr int kLastAcross = 10;
    if (range >= range_code::column && range <= kLastAcross) return intent_sign::across;
    return range == range_code::side ? intent_sign::all : intent_sign::one;
}

std::optional<Intent> intent_of(const GameLib& app, int idx) {
    const auto& plan = kept_plan(app, idx);
    const bool stays = IsBtlEnemyTakarabako(app, idx) && app.btl_chr_agl[idx] == 0;
    if (!plan[enemy_plan::luck] || stays || !BtlCanActChk(app, idx)) return std::nullopt;
    const int act = plan[enemy_plan::action], skill = plan[enemy_plan::skill];
    const int range = act == action::skill ? GetSkillTargetType(app, skill, idx) : 0;
    int sign = GetEmyActionIcon(skill, act);
    const Weight* weight = weight_of(app, idx);
    if (weight && weight->great) {
        if (sign == intent_sign::blow || sign == intent_sign::body) sign = intent_sign::great_blow;
        if (sign == intent_sign::energy) sign = intent_sign::great_energy;
    }
    return Intent{sign,
                  range == range_code::row ? intent_sign::rank : GetEmySkillTargetTypeIcon(range)};
}

void weigh_intents(GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        Weight* weight = weight_of(app, idx);
        if (!weight || app.btl_chr_hp[idx] < 1) continue;
        std::vector<int> now = what_counts(app, idx);
        if (weight->counted == now) continue;
        weight->counted = std::move(now);
        weight->great = takes_much(app, idx);
    }
}

bool draw_intent(GameLib& app, int idx, int x, int y) {
    constexpr int kSize = 60, kHalf = 31;
    const auto intent = intent_of(app, idx);
    if (!intent) return false;
    const auto left = static_cast<float>(x), top = static_cast<float>(y);
    draw_ptn_sub(app, intent->action, left, top, kSize, kSize);
    draw_ptn_sub(app, intent->reach, left + kHalf, top, kSize, kSize);
    return true;
}

}  // namespace seirinki
