#include "battle/flow/warnings.h"

#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "data/tables/enemy_behaviour.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

bool is_told(const GameLib& app, int idx) {
    return app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::told];
}

/// Whether the next action of an enemy is what a line speaks of: a skill of the speaker, or a blow
/// of anybody who has gathered strength.
bool comes_next(const GameLib& app, int idx, int speaker, const BehaviourEntry& entry) {
    const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
    if (app.btl_chr_hp[idx] < 1 || !plan[enemy_plan::luck] || !BtlCanActChk(app, idx)) return false;
    const int act = plan[enemy_plan::action], skill = plan[enemy_plan::skill];
    if (entry.condition == behaviour::before_skill)
        return idx == speaker && act == action::skill && skill == entry.parameter;
    const bool strikes =
        act == action::attack || (act == action::skill && IsDamageTypeSkill(skill));
    return strikes && (app.btl_chr_flg3[idx] & mark3::next_damage_up);
}

int warned_of(const GameLib& app, int speaker, const BehaviourEntry& entry, bool told) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if ((told || !is_told(app, idx)) && comes_next(app, idx, speaker, entry)) return idx;
    }
    return kNoBattler;
}

/// Somebody who has been warned of has yet to act.
bool is_one_ahead(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && is_told(app, idx)) return true;
    }
    return false;
}

}  // namespace

bool is_warning(const BehaviourEntry& entry) {
    return entry.condition == behaviour::before_skill ||
           entry.condition == behaviour::before_great_blow;
}

bool has_warning(const GameLib& app, int speaker, const BehaviourEntry& entry) {
    return !is_one_ahead(app) && warned_of(app, speaker, entry, false) != kNoBattler;
}

void begin_warning(GameLib& app, int speaker, const BehaviourEntry& entry) {
    const int idx = warned_of(app, speaker, entry, false);
    if (idx != kNoBattler) app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::told] = 1;
}

int standing_warning(const GameLib& app) {
    int line = -1;
    for (int number = 0; number < app.btl_emy_all_max; ++number) {
        const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].entries;
        const auto& said = app.btl_emy_ev_cnt[number];
        for (std::size_t i = 0; i < entries.size() && i < said.size(); ++i) {
            const BehaviourEntry& entry = entries.begin()[i];
            if (!said[i] || !is_warning(entry)) continue;
            if (warned_of(app, app.btl_ply_max + number, entry, true) != kNoBattler)
                line = entry.argument;
        }
    }
    return line;
}

}  // namespace seirinki
