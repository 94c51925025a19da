#include "battle/flow/dialogue.h"

#include <string>
#include <string_view>

#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "data/tables/enemy_behaviour.h"
#include "data/texts/battle.h"
#include "party/names.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

bool is_announced(const GameLib& app, int idx) {
    return app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::is_announced];
}

/// Whether an enemy is about to do what a warning says. A warning is about a skill of the enemy
/// whose script contains it (`script_owner`), or about an attack by any enemy that has charged up.
bool plan_matches_warning(const GameLib& app, int idx, int script_owner,
                          const BehaviourEntry& entry) {
    const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
    if (app.btl_chr_hp[idx] < 1 || !has_plan(app, idx) || !BtlCanActChk(app, idx)) return false;
    const int next_action = plan[enemy_plan::action], skill = plan[enemy_plan::skill];
    if (entry.condition == behaviour::before_skill)
        return idx == script_owner && next_action == action::skill && skill == entry.parameter;
    const bool is_attacking =
        next_action == action::attack || (next_action == action::skill && IsDamageTypeSkill(skill));
    return is_attacking && (app.btl_chr_flg3[idx] & battler_flag3::next_damage_up);
}

/// Whether a warning that was shown is still true, or true again.
bool is_warning_valid(const GameLib& app, int script_owner, const BehaviourEntry& entry) {
    const int speaker = speaker_of(app, script_owner, entry.argument);
    if (!is_speaker_alive(app, speaker)) return false;
    // A warning without a speaker describes what the party sees, so it applies to every enemy with
    // such a plan. A spoken one only applies to the enemies that had the plan when it was shown.
    const bool describes_every_enemy = speaker < 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if ((describes_every_enemy || is_announced(app, idx)) &&
            plan_matches_warning(app, idx, script_owner, entry))
            return true;
    }
    return false;
}

/// Returns the last script entry that has happened and for which `matches` is true, or null.
template <typename Predicate>
const BehaviourEntry* last_shown_entry(const GameLib& app, Predicate matches) {
    const BehaviourEntry* last = nullptr;
    for (int enemy_index = 0; enemy_index < app.btl_emy_all_max; ++enemy_index) {
        const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].entries;
        const auto& shown_counts = app.btl_emy_ev_cnt[enemy_index];
        for (std::size_t i = 0; i < entries.size() && i < shown_counts.size(); ++i) {
            const BehaviourEntry& entry = entries.begin()[i];
            if (shown_counts[i] && matches(app.btl_ply_max + enemy_index, entry)) last = &entry;
        }
    }
    return last;
}

/// Whether any enemy still has to carry out an action that the party was warned of.
bool has_pending_warning(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && is_announced(app, idx)) return true;
    }
    return false;
}

}  // namespace

bool is_speech(int event) {
    return event == behaviour::speak || event == behaviour::speak_in_turn ||
           event == behaviour::speak_of_battle;
}

int speaker_of(const GameLib& app, int script_owner, int line) {
    constexpr std::string_view kQuote = "「";
    const std::string text = get_pname_chg(app, GDAT::btl_msg_tbl[line]);
    const std::size_t at = text.find(kQuote);
    if (at == std::string::npos) return kNoBattler;
    const std::string_view name = std::string_view(text).substr(0, at);
    // Check the owner of the script first, because other battlers may have the same name.
    if (name == app.btl_emy_name[script_owner - app.btl_ply_max]) return script_owner;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool is_present = idx < BtlPlayerMaxGet(app) || app.btl_chr_hp[idx] > 0;
        if (is_present && name == BtlChrNameGet(app, idx)) return idx;
    }
    return script_owner;
}

bool is_speaker_alive(const GameLib& app, int speaker) {
    return speaker < 0 || app.btl_chr_hp[speaker] > 0;
}

bool is_warning(const BehaviourEntry& entry) {
    return entry.condition == behaviour::before_skill ||
           entry.condition == behaviour::before_great_blow;
}

bool should_warn(const GameLib& app, int script_owner, const BehaviourEntry& entry) {
    if (has_pending_warning(app)) return false;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (plan_matches_warning(app, idx, script_owner, entry)) return true;
    }
    return false;
}

void mark_enemies_warned_of(GameLib& app, int script_owner, const BehaviourEntry& entry) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (plan_matches_warning(app, idx, script_owner, entry))
            app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::is_announced] = 1;
    }
}

int active_warning(const GameLib& app) {
    const BehaviourEntry* warning =
        last_shown_entry(app, [&](int script_owner, const BehaviourEntry& entry) {
            return is_warning(entry) && is_warning_valid(app, script_owner, entry);
        });
    return warning ? warning->argument : -1;
}

int displayed_line(const GameLib& app) {
    const int warning = active_warning(app);
    if (warning >= 0) return warning;
    const int line = app.speak_tbl_idx;
    if (line < 0) return -1;
    const auto is_speech_of_living_enemy = [&](int script_owner, const BehaviourEntry& entry) {
        // Only `speak` contains the number of its line. Other speeches take their lines from
        // tables.
        const bool is_other_line = entry.action == behaviour::speak && entry.argument != line;
        return is_speech(entry.action) && !is_other_line &&
               is_speaker_alive(app, speaker_of(app, script_owner, line));
    };
    const bool is_line_valid = last_shown_entry(app, is_speech_of_living_enemy) != nullptr;
    return is_line_valid ? line : -1;
}

}  // namespace seirinki
