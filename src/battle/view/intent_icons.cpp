#include "battle/view/intent_icons.h"

#include <algorithm>

#include "battle/actions/companions.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/skills.h"
#include "render/patterns.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {

namespace {

/// Returns the icon for a skill that helps enemies. The icon depends on how the party should react
/// to the skill.
int support_icon(int skill) {
    using enum SkillCode;
    using namespace intent_icon;
    struct SupportIcon {
        SkillCode code;
        int icon;
    };
    constexpr SupportIcon kSupportIcons[]{
        {counter_stance, counterattack}, {counter_stance_after_skill, counterattack},
        {next_damage_bonus, charge},     {def_buff, defend},
        {def_and_mnd_buff, defend},      {def_and_mdef_buff, defend},
        {def_mdef_and_agl_buff, defend}, {side_def_and_mdef_buff, defend},
        {self_def_buff, defend}};
    for (const SupportIcon& entry : kSupportIcons) {
        if (IsSkillFlgSame(skill, entry.code)) return entry.icon;
    }
    const int type = skill_row(skill).type;
    return type == skill_type::heal || type == skill_type::heal_strike ? heal : buff;
}

const auto& planned_action(const GameLib& app, int idx) {
    return app.btl_emy_act_keep[idx - app.btl_ply_max];
}

/// Whether an enemy announces a skill before it uses it, according to its behaviour script.
bool is_announced(const GameLib& app, int idx, int skill) {
    const auto lines = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[idx - app.btl_ply_max]].entries;
    return std::ranges::any_of(lines, [&](const BehaviourEntry& line) {
        return line.condition == behaviour::before_skill && line.parameter == skill;
    });
}

/// Returns how hard a skill hits, in percent of a normal attack. More targets increase this value.
int skill_strength(const GameLib& app, int idx, int skill) {
    const SkillRow row = skill_row(skill);
    const int range = GetSkillTargetType(app, skill, idx);
    constexpr int kSideFactor = 3;
    int percent = row.power * std::max(row.hits, 1);
    if (range == range_code::side) {
        percent *= kSideFactor;
    } else if (range != range_code::single) {
        percent += percent / 2;
    }
    return percent;
}

/// Whether an enemy plans an attack that is announced, charged up or far stronger than a normal
/// attack. The result doesn't depend on the condition of the party, so that the icon doesn't change
/// before the attack, and equal plans have equal icons.
bool plans_strong_attack(const GameLib& app, int idx) {
    constexpr int kStrongPercent = 150;
    const auto& plan = planned_action(app, idx);
    const bool is_skill = plan[enemy_plan::action] == action::skill;
    const int skill = plan[enemy_plan::skill];
    const bool is_attack =
        is_skill ? IsDamageTypeSkill(skill) : plan[enemy_plan::action] == action::attack;
    if (!is_attack) return false;
    if (app.btl_chr_flg3[idx] & battler_flag3::next_damage_up) return true;
    return is_skill &&
           (is_announced(app, idx, skill) || skill_strength(app, idx, skill) >= kStrongPercent);
}

/// Returns the icon that replaces an attack's usual one if the attack is strong.
int strong_icon(int icon) {
    switch (icon) {
        case intent_icon::physical_hit:
        case intent_icon::physical_skill:
            return intent_icon::strong_physical_hit;
        case intent_icon::energy_skill:
            return intent_icon::strong_energy_skill;
        default:
            return icon;
    }
}

}  // namespace

int GetEmyActionIcon(int skill, int act) {
    using namespace intent_icon;
    if (act == action::attack) return physical_hit;
    if (act != action::skill) return other;
    const int type = skill_row(skill).type;
    if (type == skill_type::weaken || type == skill_type::weaken_strike) return debuff;
    if (IsSupportTypeSkill(skill)) return support_icon(skill);
    switch (BtlSkillModeGet(skill)) {
        case command::physical_skill:
            return physical_skill;
        case command::energy_skill:
            return energy_skill;
        default:
            return other;
    }
}

int GetEmySkillTargetTypeIcon(int range) {
    switch (range) {
        case range_code::column:
        case range_code::own_column:
        case range_code::outer_columns:
        case range_code::area_and_behind:
            return intent_icon::column;
        case range_code::side:
            return intent_icon::whole_side;
        default:
            return intent_icon::single_target;
    }
}

std::optional<Intent> enemy_intent(const GameLib& app, int idx) {
    const auto& plan = planned_action(app, idx);
    const bool is_chest = IsBtlEnemyTakarabako(app, idx) && app.btl_chr_agl[idx] == 0;
    if (!has_plan(app, idx) || is_chest || !BtlCanActChk(app, idx)) return std::nullopt;
    const int companion_skill_id = companion_skill(app, idx);
    const bool is_companion_skill = companion_skill_id >= 0;  // always used, whatever the plan is
    const int act = is_companion_skill ? int{action::skill} : plan[enemy_plan::action];
    const int skill = is_companion_skill ? companion_skill_id : plan[enemy_plan::skill];
    const int range =
        act == action::skill ? GetSkillTargetType(app, skill, idx) : range_code::single;
    const int icon = GetEmyActionIcon(skill, act);
    return Intent{
        plans_strong_attack(app, idx) ? strong_icon(icon) : icon,
        range == range_code::row ? intent_icon::whole_row : GetEmySkillTargetTypeIcon(range)};
}

void draw_intent(GameLib& app, int idx, int x, int y) {
    constexpr int kSize = 60, kHalf = 31;
    const auto intent = enemy_intent(app, idx);
    if (!intent) return;
    const auto left = static_cast<float>(x), top = static_cast<float>(y);
    draw_ptn_sub(app, intent->action_icon, left, top, kSize, kSize);
    draw_ptn_sub(app, intent->target_icon, left + kHalf, top, kSize, kSize);
}

}  // namespace seirinki
