#include "battle/flow/after_action_phase.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/death_effects.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/revival.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/next_action.h"
#include "battle/flow/outcome.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "battle/keys.h"
#include "battle/result/chests.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Passed to `BtlRevivalSet`, so that a battler is revived with a percentage of its HP.
constexpr int kFullHpPercent = 100, kNoFixedHp = 0;
constexpr int kAllStepsDone = -1;  ///< returned by `run_step`

/// Passed to `skip_message` as `remaining_frames`.
constexpr int kEndNow = 0, kEndNextFrame = 1;

/// Lets the player shorten the message to `remaining_frames` by pressing a key, once fewer than
/// `skippable_frames` frames are left.
void skip_message(GameLib& app, int skippable_frames, int remaining_frames) {
    if (app.moji_time >= skippable_frames || !consume_continue_press(app)) return;
    app.moji_time = remaining_frames;
    snd_req_sub(app, sound::confirm, kChannelEffect);
}

/// Returns the number of remaining frames below which a message about a stolen item can be skipped.
int skippable_theft_frames(const GameLib& app) { return IsBtlEffectDrawOk(app) ? 100 : 40; }

/// Shows the message about the next stolen item when the time of the previous message is over.
void show_next_theft(GameLib& app) {
    skip_message(app, skippable_theft_frames(app), kEndNow);
    if (app.moji_time) return;
    // Every other call leaves a frame without a message before the next one is shown.
    app.steal_msg_flg = !app.steal_msg_flg;
    const bool is_pause = app.steal_msg_flg;
    if (is_pause) return;
    const int message_frames = IsBtlEffectDrawOk(app) ? 120 : 60;
    BtlMessageClear(app);
    BtlMessageReq2(app, app.steal_msg[app.steal_msg_draw_idx], message_frames);
    ++app.steal_msg_draw_idx;
    app.btl_moji_flg |= message_flag::stolen_item;
}

/// Shows a message for each stolen item, one after the other. Returns true when all have been
/// shown.
bool show_theft_messages(GameLib& app) {
    if (app.steal_msg_draw_idx != app.steal_msg_idx) {
        show_next_theft(app);
        return false;
    }
    const bool is_last_shown = app.btl_moji_flg & message_flag::stolen_item;
    if (!is_last_shown) return true;
    if (app.moji_time > kEndNextFrame)
        skip_message(app, skippable_theft_frames(app), kEndNextFrame);
    if (app.moji_time) return false;
    app.btl_moji_flg &= ~message_flag::stolen_item;
    return true;
}

/// Whether the current message explains why the acting battler can't act. Its flag is cleared when
/// its time is over.
bool explains_inability(const GameLib& app) {
    return app.btl_moji_flg & (message_flag::paralysed | message_flag::petrified);
}

/// Flags the acting battler as unable to act, and counts down the time that this takes.
void pass_turn(GameLib& app) {
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - battle_speed(app)));
    app.non_act_flg = true;
}

bool is_fading_out(const GameLib& app, int idx) {
    return app.btl_chr_flg[idx] & battler_flag::fading_out;
}

bool is_any_enemy_fading(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (is_fading_out(app, idx)) return true;
    }
    return false;
}

/// Fades out fallen enemies. Returns true when none is left to fade.
bool fade_out_defeated(GameLib& app) {
    constexpr float kUsualFrames = 70, kCoreEnemyFrames = 90;
    constexpr int kFactorWithoutEffects = 4;
    if (!is_any_enemy_fading(app)) return true;
    const int speed_factor = IsBtlEffectDrawOk(app) ? 1 : kFactorWithoutEffects;
    app.btldeathTime =
        static_cast<std::int16_t>(std::max(0, app.btldeathTime - speed_factor * battle_speed(app)));
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (!is_fading_out(app, idx) || defeated_enemies_stay(app)) continue;
        const float frames = is_core_enemy(enemy_kind(app, idx)) ? kCoreEnemyFrames : kUsualFrames;
        const float alpha = std::min(1.0f, static_cast<float>(app.btldeathTime) / frames);
        app.sys->stage.set_opacity(app, idx, alpha);
        if (!app.btldeathTime)
            app.btl_chr_flg[idx] &= ~(battler_flag::fading_out | battler_flag::merged);
    }
    return app.btldeathTime == 0;
}

/// Turns a prepared revival into one that happens now. Returns false if there is none.
bool schedule_revival(GameLib& app, int idx) {
    if (app.btl_chr_flg3[idx] & battler_flag3::will_revive_with_full_hp_and_ep) {
        app.btl_chr_flg3[idx] &= ~battler_flag3::will_revive_with_full_hp_and_ep;
        app.btl_chr_flg2[idx] |= battler_flag2::reviving_with_full_hp_and_ep;
    } else if (app.btl_chr_flg[idx] & battler_flag::will_revive_partly) {
        app.btl_chr_flg[idx] &= ~battler_flag::will_revive_partly;
        app.btl_chr_flg2[idx] |= battler_flag2::reviving_partly;
        if (std::exchange(app.BtlLinkReraysFlg, false)) {
            BtlMessageReq(app, message::shared_soul_revives, {}, 90);
        }
    } else if (app.btl_chr_flg3[idx] & battler_flag3::will_revive_with_full_hp) {
        app.btl_chr_flg3[idx] &= ~battler_flag3::will_revive_with_full_hp;
        app.btl_chr_flg3[idx] |= battler_flag3::reviving_with_full_hp;
    } else {
        return false;
    }
    return true;
}

void schedule_revivals(GameLib& app) {
    constexpr int kStaggerFrames = 5, kRevivalFlags = battler_flag2::reviving_partly |
                                                      battler_flag2::reviving_with_full_hp_and_ep;
    std::int16_t wait = 0;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool is_already_scheduled =
            (app.btl_chr_flg2[idx] & kRevivalFlags) ||
            (app.btl_chr_flg3[idx] & battler_flag3::reviving_with_full_hp);
        if (is_already_scheduled) continue;
        app.btl_chr_hp_write[idx] = app.btl_chr_hp[idx];
        const bool is_petrified =
            (app.btl_chr_stat[idx] & ailment::petrified) &&
            (app.btl_chr_flg3[idx] & battler_flag3::will_revive_with_full_hp_and_ep);
        const bool needs_revival = !IsBtlAliveChr(app, idx) || is_petrified;
        if (!needs_revival || !schedule_revival(app, idx)) continue;
        app.battle_efe_idx =
            static_cast<std::int16_t>(show_battler_effect(app, kEffectRevival, idx));
        app.efe_chk_cnt = 0;
        app.btl_req_wait_time[idx] = wait;
        wait += kStaggerFrames;
    }
    if (wait) NowBtlJinkeiTypeSet(app);
}

/// Runs one frame of waiting for effects, messages and the icons of the turn order. Returns true
/// when all of them have finished.
bool wait_for_displays(GameLib& app) {
    constexpr int kMaxWaitFrames = 201;
    if (!IsBtlEffectDrawEnd(app) || app.moji_time) {
        ++app.efe_chk_cnt;
        if (app.efe_chk_cnt < kMaxWaitFrames) return false;
        // Stop waiting for an effect that doesn't end.
        app.battle_efe_idx = -1;
        app.moji_time = 0;
        return false;
    }
    if (app.btl_auto_flg) BtlActTblCopy(app);  // automatic battle doesn't wait for the icons
    return !IsBtlActIconMove(app);
}

/// Revives a battler with full HP and EP, and lets it act immediately.
void revive_fully(GameLib& app, int idx) {
    if (IsBtlPlayer(app, idx)) {
        const int character = GetCharaID(app, idx);
        app.btl_chr_hp_max[idx] = chr_para_get(app, character, StatValue::max_hp);
        set(app, saved::ep[character], app.btl_chr_sp_max[idx]);
    }
    BtlRevivalSet(app, idx, kFullHpPercent, kNoFixedHp);
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = app.btl_chr_sp_max[idx];
    app.isHitogataShoukan = {};  // all kinds of companions can be called again
    app.btl_act_que_time_cnt[idx] = 0;
}

/// Revives a battler if that is scheduled. Otherwise, returns false.
bool revive_if_scheduled(GameLib& app, int idx) {
    if (app.btl_chr_flg2[idx] & battler_flag2::reviving_partly) {
        BtlRevivalSet(app, idx, app.btl_chr_rerays_value[idx], kNoFixedHp);
        app.btl_chr_rerays_value[idx] = 0;
    } else if (app.btl_chr_flg2[idx] & battler_flag2::reviving_with_full_hp_and_ep) {
        revive_fully(app, idx);
    } else if (app.btl_chr_flg3[idx] & battler_flag3::reviving_with_full_hp) {
        BtlRevivalSet(app, idx, kFullHpPercent, kNoFixedHp);
        app.btl_act_que_time_cnt[idx] = 0;
    } else {
        return false;
    }
    return true;
}

void run_revivals(GameLib& app) {
    bool is_any_revived = false;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        // Petrified battlers still have HP, but a full revival works on them, too.
        const bool revives_from_stone =
            (app.btl_chr_stat[idx] & ailment::petrified) &&
            (app.btl_chr_flg2[idx] & battler_flag2::reviving_with_full_hp_and_ep);
        if (app.btl_chr_hp[idx] > 0 && !revives_from_stone) continue;
        if (revive_if_scheduled(app, idx)) is_any_revived = true;
    }
    if (!is_any_revived) return;
    BtlActOrderTblSet(app);
    BtlActTblCopy(app);
}

void reset_action(GameLib& app) {
    app.btlAction = action::none;
    BtlTargetReset(app);
    if (IsBtlEffectDrawEnd(app)) BtlEffectWaitClear(app);
}

/// Runs one step. Returns the next step, the same step if it needs more frames, or `kAllStepsDone`.
int run_step(GameLib& app) {
    namespace step = after_action_step;
    const int current_step = app.btlPhaEndChk;
    const auto next_if = [&](bool is_done, int next) { return is_done ? next : current_step; };
    switch (current_step) {
        case step::begin:
            reset_action(app);
            return step::thefts;
        case step::thefts:
            return next_if(show_theft_messages(app), step::message);
        case step::message:
            if (explains_inability(app)) {
                pass_turn(app);
                return current_step;
            }
            return next_if(app.moji_time == 0, step::death_effects);
        case step::death_effects:
            if (trigger_death_effects(app)) return kAllStepsDone;
            return start_chest_display(app) ? step::chest_contents : step::fade_out;
        case step::chest_contents:
            return next_if(update_chest_display(app), step::fade_out);
        case step::fade_out:
            return next_if(fade_out_defeated(app), step::schedule_revivals);
        case step::schedule_revivals:
            schedule_revivals(app);
            return step::waiting;
        case step::waiting:
            return next_if(wait_for_displays(app), step::revivals);
        case step::revivals:
            run_revivals(app);
            return step::outcome;
        case step::outcome:
            return start_outcome_if_decided(app) ? kAllStepsDone : step::next_turn;
        default:
            start_next_action(app);
            return kAllStepsDone;
    }
}

}  // namespace

void BtlPhaEnd(GameLib& app) {
    for (;;) {
        const int next = run_step(app);
        if (next == kAllStepsDone || next == app.btlPhaEndChk) return;
        app.btlPhaEndChk = next;
    }
}

void BtlChrHpHensuuKousin(GameLib& app) {
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        const int character = GetCharaID(app, slot);
        const int lost = app.btl_chr_hp_max[slot] - app.btl_chr_hp[slot];
        set(app, saved::hp[character], chr_para_get(app, character, StatValue::max_hp) - lost);
        set(app, saved::ep[character], app.btl_chr_sp[slot]);
    }
}

void BtlChrCommandKeep(GameLib& app, int idx, int command, int choice, BattleArea area) {
    const auto to_int16 = [](int value) { return static_cast<std::int16_t>(value); };
    app.main_koudou_data[app.actOverSetIdx] = {to_int16(idx), to_int16(command), to_int16(area),
                                               to_int16(choice)};
}

void BtlChrCommandKeepReset(GameLib& app) { app.main_koudou_data = {}; }

}  // namespace seirinki
