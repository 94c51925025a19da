/*
 * Ties the dialogue in the enemies' scripts to the actions they have planned. has_warning asks
 * whether a warning fits a plan, begin_warning then marks the matching enemies in
 * btl_emy_act_keep, and standing_warning and standing_line later work out from these marks and
 * from btl_emy_ev_cnt what still holds. The order matters: once a living enemy is marked,
 * has_warning answers false. Apart from begin_warning, the functions leave the game state
 * unchanged and derive their answer anew at each call.
 */
#include "battle/flow/warnings.h"

#include <string>
#include <string_view>

#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "data/tables/enemy_behaviour.h"
#include "data/texts/battle.h"
#include "party/names.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

bool is_told(const GameLib& app, int idx) {
    return app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::told];
}

/// Whether the next action of an enemy is the one that a line of dialogue warns of: a skill of the
/// line's owner, or an attack by any enemy that has charged up.
bool comes_next(const GameLib& app, int idx, int owner, const BehaviourEntry& entry) {
    // Needs an enemy's index, as a party index would give a negative row. With three party
    // battlers, index 4 reads row 1.
    const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
    if (app.btl_chr_hp[idx] < 1 || !plan[enemy_plan::luck] || !BtlCanActChk(app, idx)) return false;
    const int act = plan[enemy_plan::action], skill = plan[enemy_plan::skill];
    // A skill warning is tied to its owner, so another enemy that plans the same skill doesn't
    // match.
    if (entry.condition == behaviour::before_skill)
        return idx == owner && act == action::skill && skill == entry.parameter;
    const bool strikes =
        act == action::attack || (act == action::skill && IsDamageTypeSkill(skill));
    // Conditions other than before_skill end up here. Without the charge, even a planned attack
    // doesn't match.
    return strikes && (app.btl_chr_flg3[idx] & mark3::next_damage_up);
}

/// Whether a warning that was shown is still true, or true again.
bool still_warns(const GameLib& app, int owner, const BehaviourEntry& entry) {
    const int speaker = speaker_of(app, owner, entry.argument);
    if (!can_be_heard(app, speaker)) return false;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // A line without a speaker holds whenever its action is next, even for an unmarked enemy.
        // A spoken line also needs the mark from begin_warning, so the same plan in an unmarked
        // enemy doesn't bring it back.
        if ((speaker < 0 || is_told(app, idx)) && comes_next(app, idx, owner, entry)) return true;
    }
    return false;
}

/// Returns the last script entry that has happened and for which `holds` is true, or null.
template <typename Holds>
const BehaviourEntry* last_said(const GameLib& app, Holds holds) {
    // Last means position, not time: entry 0 of enemy 1 replaces entry 5 of enemy 0.
    const BehaviourEntry* last = nullptr;
    for (int number = 0; number < app.btl_emy_all_max; ++number) {
        const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].entries;
        const auto& said = app.btl_emy_ev_cnt[number];
        for (std::size_t i = 0; i < entries.size() && i < said.size(); ++i) {
            const BehaviourEntry& entry = entries.begin()[i];
            if (said[i] && holds(app.btl_ply_max + number, entry)) last = &entry;
        }
    }
    return last;
}

/// Whether any enemy still has to carry out an action that the party was warned of.
bool is_one_ahead(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // The check of HP keeps the mark of a fallen enemy from holding back further warnings.
        if (app.btl_chr_hp[idx] > 0 && is_told(app, idx)) return true;
    }
    return false;
}

}  // namespace

bool is_speech(int event) {
    return event == behaviour::speak || event == behaviour::speak_in_turn ||
           event == behaviour::speak_of_battle;
}

int speaker_of(const GameLib& app, int owner, int line) {
    constexpr std::string_view kQuote = "「";
    const std::string text = get_pname_chg(app, GDAT::btl_msg_tbl[line]);
    const std::size_t at = text.find(kQuote);
    if (at == std::string::npos) return kNoBattler;
    const std::string_view name = std::string_view(text).substr(0, at);
    // Check the owner first, because other battlers may have the same name.
    if (name == app.btl_emy_name[owner - app.btl_ply_max]) return owner;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        // Party members are found even when fallen, so that can_be_heard can then silence their
        // line. Others with the same name count only while alive.
        const bool there = idx < BtlPlayerMaxGet(app) || app.btl_chr_hp[idx] > 0;
        if (there && name == BtlChrNameGet(app, idx, false)) return idx;
    }
    return owner;
}

bool can_be_heard(const GameLib& app, int speaker) {
    return speaker < 0 || app.btl_chr_hp[speaker] > 0;
}

bool is_warning(const BehaviourEntry& entry) {
    return entry.condition == behaviour::before_skill ||
           entry.condition == behaviour::before_great_blow;
}

bool has_warning(const GameLib& app, int owner, const BehaviourEntry& entry) {
    if (is_one_ahead(app)) return false;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (comes_next(app, idx, owner, entry)) return true;
    }
    return false;
}

void begin_warning(GameLib& app, int owner, const BehaviourEntry& entry) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // One warning can mark several enemies, for example two that have both charged up.
        if (comes_next(app, idx, owner, entry))
            app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::told] = 1;
    }
}

int standing_warning(const GameLib& app) {
    const BehaviourEntry* warning = last_said(app, [&](int owner, const BehaviourEntry& entry) {
        return is_warning(entry) && still_warns(app, owner, entry);
    });
    return warning ? warning->argument : -1;
}

int standing_line(const GameLib& app) {
    const int warning = standing_warning(app), line = app.speak_tbl_idx;
    // Without a recorded line this returns -1, because no warning stands either or the warning
    // itself is the answer.
    if (warning >= 0 || line < 0) return warning;
    const bool heard = last_said(app, [&](int owner, const BehaviourEntry& entry) {
        // Only speak entries are compared with the line's number; the other two kinds of speech
        // qualify with any argument.
        return is_speech(entry.action) &&
               (entry.action != behaviour::speak || entry.argument == line) &&
               can_be_heard(app, speaker_of(app, owner, line));
    });
    return heard ? line : -1;
}

}  // namespace seirinki
