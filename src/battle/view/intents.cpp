#include "battle/view/intents.h"

#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/targets.h"
#include "data/tables/skills.h"
#include "render/patterns.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {

namespace {

/// Help and stances, by what the party should do about them.
int icon_of_support(int skill) {
    using enum SkillCode;
    constexpr int kStrengthens = 477, kShields = 479, kGathers = 480, kStrikesBack = 481,
                  kHeals = 482;
    struct Known {
        SkillCode code;
        int icon;
    };
    constexpr Known kKnown[]{{counters, kStrikesBack},
                             {counters_afterwards, kStrikesBack},
                             {next_damage, kGathers},
                             {raises_def, kShields},
                             {raises_def_and_mnd, kShields},
                             {raises_defences, kShields},
                             {raises_defences_and_agl, kShields},
                             {raises_defences_of_side, kShields},
                             {raises_own_def, kShields}};
    for (const Known& one : kKnown) {
        if (IsSkillFlgSame(skill, one.code)) return one.icon;
    }
    return skill_row(skill).type == skill_type::heal ? kHeals : kStrengthens;
}

}  // namespace

int GetEmyActionIcon(int skill, int act) {
    constexpr int kBlow = 473, kEnergy = 474, kWeakens = 478, kOther = 485, kBody = 488;
    if (act == action::attack) return kBlow;
    if (act != action::skill) return kOther;
    const int type = skill_row(skill).type;
    if (type == skill_type::weaken || type == skill_type::weaken_strike) return kWeakens;
    if (IsSupportTypeSkill(skill)) return icon_of_support(skill);
    const int mode = BtlSkillModeGet(skill);
    return mode == command::body_skill ? kBody : mode == command::energy_skill ? kEnergy : kOther;
}

int GetEmySkillTargetTypeIcon(int range) {
    constexpr int kAll = 475, kOne = 476, kAcross = 484, kLastAcross = 10;
    if (range >= range_code::column && range <= kLastAcross) return kAcross;
    return range == range_code::side ? kAll : kOne;
}

std::optional<Intent> intent_of(const GameLib& app, int idx) {
    constexpr int kWholeRank = 483;
    const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
    const bool stays = IsBtlEnemyTakarabako(app, idx) && app.btl_chr_agl[idx] == 0;
    if (!plan[enemy_plan::luck] || stays || !BtlCanActChk(app, idx)) return std::nullopt;
    const int act = plan[enemy_plan::action], skill = plan[enemy_plan::skill];
    const int range = act == action::skill ? GetSkillTargetType(app, skill, idx) : 0;
    return Intent{GetEmyActionIcon(skill, act),
                  range == range_code::row ? kWholeRank : GetEmySkillTargetTypeIcon(range)};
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
