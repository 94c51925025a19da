/*
 * Carries out the party's escape, from the question to the fade-out, and takes an enemy that flees
 * out of the battle. `BtlPlyEscapeAskCtrl` waits for the answer and then switches `btl_pha` to the
 * escape phase. There, `BtlPlyEscapeCtrl` runs repeatedly: its first call decides the outcome and
 * records it as a flag of the acting member, and later calls count `btlCountTime` down and finally
 * choose the next phase. Enemies go through `BtlActionEscapeEmy` instead, which involves no roll.
 */
#include "battle/flow/escape.h"

#include <algorithm>

#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/commands/item_skill_lists.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/timeline.h"
#include "battle/keys.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "battle/result/formation_experience.h"
#include "common/clear.h"
#include "common/random.h"
#include "effects/requests.h"
#include "menu/question.h"
#include "messages/battle.h"
#include "party/names.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// `escape_battle` starts the countdown with this value and `fade_out_party` measures its progress
// against it, so both have to use the same number for the fade to start at full opacity.
constexpr int kFadeFrames = 48;

int escape_speed(const GameLib& app, int idx) {
    return app.btl_chr_agl[idx] + app.btl_chr_add_agl[idx];
}

/// Decides at random whether the party escapes, based on the speed of the acting member and the
/// average speed of the living enemies.
bool roll_escape(GameLib& app) {
    int enemy_speed = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // Fallen enemies add nothing to the sum.
        if (IsBtlAliveChr(app, idx)) enemy_speed += escape_speed(app, idx);
    }
    if (app.btl_emy_max) enemy_speed /= app.btl_emy_max;
    // With an average enemy speed of 20, `max_roll` is 20 + 10 + 10 = 40. A member with speed 25
    // then escapes on rolls from 1 to 24, which is 60 percent, and one with speed 41 or more
    // always does. The lower limit of 1 keeps the divisor positive if the speeds add up to a
    // negative number.
    const int max_roll = std::max(1, enemy_speed + enemy_speed / 2 + 10);
    const int roll = srnd(app) % max_roll + 1;
    const bool is_fast_enough = roll < escape_speed(app, acting_battler(app));
    // `SupportEscapeFlg` replaces a lucky roll, but not the condition that the battle is in
    // `normalBtlMode`.
    return app.normalBtlMode && (is_fast_enough || app.SupportEscapeFlg);
}

/// Whether the battler in a slot escapes with the party. Members and living companions do, empty
/// slots don't.
bool escapes_with_party(const GameLib& app, int idx) {
    return IsBtlPlayer(app, idx) || (is_summoned(app, idx) && app.btl_chr_hp[idx] > 0);
}

/// Turns a battler of the party around and makes it run off to the right.
void run_off(GameLib& app, int idx) {
    constexpr Vec3 kDistance{-12, 0, 0};  // x decreases to the right
    constexpr int kFrames = 40;
    // Fallen members stay where they lie and only fade out.
    if (app.btl_chr_hp[idx] < 1 || !escapes_with_party(app, idx)) return;
    app.btl_chr_vector[idx] = 1;
    app.sys->stage.move_battler(app, idx, home_position(app, idx) + kDistance, kFrames);
    app.sys->stage.animate_party(app, idx, party_motion::hop);
}

void show_escape_message(GameLib& app) {
    const bool is_alone = app.btl_ply_max - app.btl_ply_kara_num == 1;
    const std::string name = get_chr_name(app, GetCharaID(app, acting_battler(app)));
    BtlMessageReq(app, (is_alone ? message::ran_away : message::all_ran_away)(name), {}, 60);
}

void escape_battle(GameLib& app) {
    constexpr int kPreservedFlags = battler_flag2::explodes_on_death | battler_flag2::metal_body |
                                    battler_flag2::summoned | battler_flag2::large_variant |
                                    battler_flag2::rapid_variant;
    // Clears the totals as well, so experience, gold and skill points from enemies that have
    // already fallen are lost by escaping.
    clear(app.btl_emy_max, app.get_item_cnt, app.get_jinkei_cnt, app.mayose_btl_num,
          app.btl_get_exp, app.btl_get_gold, app.btl_get_skill_point, app.btl_get_skill_point_bonus,
          app.btl_get_gold_bonus, app.btl_get_exp_bonus, app.battle_flg);
    bring_back_isolated_members(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        app.btl_chr_flg[idx] = 0;
        app.btl_chr_flg2[idx] &= kPreservedFlags;
    }
    for (int idx = 0; idx < app.btl_ply_max; ++idx) run_off(app, idx);
    show_escape_message(app);
    snd_req_sub(app, sound::running_away, kChannelEffect);
    BtlEscapeJinkeiExpReset(app);
    efe_all_reset(app);
    app.battle_end_flg = true;
    // Has to come after the loop that clears `btl_chr_flg`. Without this flag, the next call of
    // `BtlPlyEscapeCtrl` would roll again.
    app.btl_chr_flg[acting_battler(app)] |= battler_flag::escaped;
    app.btlCountTime = kFadeFrames;
    app.moji_time = kFadeFrames;
}

void fail_escape(GameLib& app) {
    app.btl_chr_flg[acting_battler(app)] |= battler_flag::escape_failed;
    // The pause is 9 frames longer than the message, so the battle doesn't go on while the text is
    // still due to be shown.
    constexpr int kMessageFrames = 60, kPauseFrames = 69;
    BtlMessageReq(app, {}, message::way_is_barred, kMessageFrames);
    app.btlCountTime = kPauseFrames;
    app.moji_time = kPauseFrames;
}

/// Fades out the party: fallen members immediately, the others later, so that the player sees them
/// running.
void fade_out_party(GameLib& app) {
    // Fallen members fade while this goes from 0 to 1, the others while it goes from 1 to 2.
    const float progress = 2 * static_cast<float>(kFadeFrames - app.btlCountTime) / kFadeFrames;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        // A fallen companion is skipped too, so the branch for fallen battlers below applies to
        // members only.
        if (!escapes_with_party(app, idx)) continue;
        // With 36 of 48 frames left, `progress` is 0.5: fallen members are at half opacity, and
        // the others are at 1.5, which is limited to 1. With 12 left, it is 1.5: the fallen are
        // gone, and the others are at half.
        const float alpha = app.btl_chr_hp[idx] < 1 ? 1 - progress : 2 - progress;
        app.sys->stage.set_opacity(app, idx, std::clamp(alpha, 0.0f, 1.0f));
    }
}

void remove_escaped_enemy(GameLib& app, int idx) {
    constexpr int kPreservedFlags =
        battler_flag2::metal_body | battler_flag2::large_variant | battler_flag2::rapid_variant;
    forget_target(app, idx);
    BtlEmyAreaDataDelete(app, idx);
    // With its HP at 0, the enemy no longer counts as living, but none of its rewards are added
    // here.
    clear(app.btl_chr_hp[idx], app.btl_chr_hp_write[idx], app.btl_chr_flg[idx],
          app.btl_chr_flg3[idx], app.btl_chr_stat[idx], app.btl_chr_alpha[idx],
          app.dam_bar_write_flg[idx]);
    app.btl_chr_flg2[idx] &= kPreservedFlags;
    app.sys->stage.set_opacity(app, idx, 0);
    BtlActQueTblIdxDelete(app, idx);
    // These counters change with each call, so the method may run only once per enemy. The caller
    // ensures this by checking the HP, which is 0 afterwards.
    --app.btl_emy_max;
    ++app.btl_chr_death;
}

// `stays` and `flees` are also the cursor positions 0 and 1, so a cursor can be returned as the
// answer without conversion.
enum EscapeAnswer { no_answer = -1, stays, flees };

/// Lets the player choose between the two answers. Returns the chosen one, or `no_answer` if the
/// player hasn't confirmed it yet.
int update_escape_answer(GameLib& app) {
    constexpr int kAnswers = 2;
    // `genFlg` keeps the cursor between calls and is written back at the end.
    int cursor = app.genFlg;  // on one of the two answers
    int answer = chosen_answer(app, kAnswers, cursor, battle_key::first_escape_answer);
    // With two answers, left and right both just switch to the other one. A direction pressed
    // together with the confirm key takes precedence, and nothing is confirmed.
    if (app.joyTrg & (kLeft | kRight)) {
        snd_req_sub(app, sound::cursor, kChannelEffect);
        cursor = cursor == stays ? flees : stays;
    } else if (answer == no_answer && ((app.joyTrg & kSelect) || is_back_pressed(app))) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        // Going back means staying, wherever the cursor is.
        answer = app.joyTrg & kSelect ? cursor : stays;
    }
    app.genFlg = static_cast<decltype(app.genFlg)>(cursor);
    return answer;
}

}  // namespace

void BtlPlyEscapeAskCtrl(GameLib& app) {
    const int answer = update_escape_answer(app);
    if (answer == stays) {
        // Clear the confirm key. Otherwise, the list that opens again would handle the same key
        // press.
        app.joyCnt &= ~kSelect;
        go_back(app);
    } else if (answer == flees) {
        // If the question was opened from the skill list, the escape is a skill and goes through
        // `use_escape_skill` instead of the escape phase.
        if (came_through_phase(app, battle_phase::skill_list)) return use_escape_skill(app);
        app.btl_pha = battle_phase::escape;
    }
}

void BtlPlyEscapeCtrl(GameLib& app) {
    const int actor = acting_battler(app);
    int& flags = app.btl_chr_flg[actor];
    // Neither flag is set on the first call, which makes the decision; the calls after it skip
    // this block.
    if (!(flags & (battler_flag::escaped | battler_flag::escape_failed))) {
        return roll_escape(app) ? escape_battle(app) : fail_escape(app);
    }
    // Stops at exactly 0, which the check below relies on. At a battle speed of 2, the 69 frames
    // of a failed escape end with 1 and then 0 instead of -1.
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - battle_speed(app)));
    // Comes before the check of the countdown, so that the last step, at 0, still sets the opacity
    // to 0.
    if (flags & battler_flag::escaped) fade_out_party(app);
    if (app.btlCountTime) return;
    if (flags & battler_flag::escaped) {
        app.btl_pha = battle_phase::battle_end;
    } else {
        // If `escape_failed` stayed set, this member's next attempt would skip the roll.
        flags &= ~(battler_flag::escape_failed | battler_flag::skill_prepared);
        start_after_action_phase(app);
    }
}

void BtlActionEscapeEmy(GameLib& app) {
    if (app.btlCountTime) return;
    const int actor = acting_battler(app);
    if (app.btl_chr_hp[actor] > 0) remove_escaped_enemy(app, actor);
    // Compared after the removal, because `remove_escaped_enemy` has just lowered `btl_emy_max`.
    const bool only_chests_left = app.btl_emy_max == app.takara_num && IsBtlEmyZenmetu(app);
    if (only_chests_left) {
        start_after_action_phase(app);
        app.renzoku_koudou_cnt = 0;
        app.other_flg |= action_flag::actor_is_gone;
    } else {
        app.btl_pha = battle_phase::turn_start;
        app.act_chr_flg = false;
    }
    BtlActQueCtrl(app);
    BtlActOrderTblSet(app);
}

}  // namespace seirinki
