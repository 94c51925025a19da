#include "battle/view/intents.h"

#include <algorithm>

#include "battle/actions/companions.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/skills.h"
#include "render/patterns.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {

namespace {

/// Returns the icon for a skill that helps enemies. The icon depends on how the party should react
/// to the skill.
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

/// Whether an enemy announces a skill before it uses it, according to its behaviour script.
bool announces(const GameLib& app, int idx, int skill) {
    const auto lines = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[idx - app.btl_ply_max]].entries;
    return std::ranges::any_of(lines, [&](const BehaviourEntry& line) {
        return line.condition == behaviour::before_skill && line.parameter == skill;
    });
}

/// Returns how hard a skill hits, in percent of a normal attack. More targets increase this value.
int weight_of(const GameLib& app, int idx, int skill) {
    const SkillRow row = skill_row(skill);
    const int range = GetSkillTargetType(app, skill, idx);
    const int reached = range == range_code::one ? 2 : range == range_code::side ? 6 : 3;
    return row.power * std::max(row.hits, 1) * reached / 2;
}

/// Whether an enemy plans an attack that is announced, charged up or far stronger than a normal
/// attack. The result doesn't depend on the condition of the party, so that the icon doesn't change
/// before the attack, and equal plans have equal icons.
bool is_great(const GameLib& app, int idx) {
    constexpr int kMuch = 150;
    const auto& plan = kept_plan(app, idx);
    const bool uses_skill = plan[enemy_plan::action] == action::skill;
    const int skill = plan[enemy_plan::skill];
    if (uses_skill ? !IsDamageTypeSkill(skill) : plan[enemy_plan::action] != action::attack)
        return false;
    if (app.btl_chr_flg3[idx] & mark3::next_damage_up) return true;
    return uses_skill && (announces(app, idx, skill) || weight_of(app, idx, skill) >= kMuch);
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
    int act = plan[enemy_plan::action], skill = plan[enemy_plan::skill];
    if (const int own = companion_skill(app, idx); own >= 0) {
        act = action::skill;
        skill = own;
    }
    const int range = act == action::skill ? GetSkillTargetType(app, skill, idx) : 0;
    int sign = GetEmyActionIcon(skill, act);
    if (is_great(app, idx)) {
        if (sign == intent_sign::blow || sign == intent_sign::body) sign = intent_sign::great_blow;
        if (sign == intent_sign::energy) sign = intent_sign::great_energy;
    }
    return Intent{sign,
                  range == range_code::row ? intent_sign::rank : GetEmySkillTargetTypeIcon(range)};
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
