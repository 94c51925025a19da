#include "battle/flow/outcome.h"

#include <algorithm>
#include <utility>

#include "activities/arena.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/start.h"
#include "battle/keys.h"
#include "battle/motions.h"
#include "battle/result/formation_experience.h"
#include "battle/result/result_steps.h"
#include "battle/result/victory_rewards.h"
#include "common/clear.h"
#include "effects/requests.h"
#include "messages/battle.h"
#include "platform/sound.h"
#include "script/transitions.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/phase.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kDefeatFrames = 300;

/// Whether a victory gives no rewards. This is the case in the last battle, after which the story
/// continues immediately, and in the practice battle.
bool has_no_rewards(const GameLib& app) {
    return is_practice_battle(app) || get(app, saved::monster_group) == kFinalBattleGroup;
}

void mark_battle_ended(GameLib& app) {
    clear(app.sftKeyChg, app.sftKeyChg2, app.bcombo_ply_flg2, app.other_flg, app.battle_flg);
    efe_all_reset(app);
    app.sys->shared_data.effect_req_cnt = 0;
    app.battle_end_flg = true;
}

bool is_party_defeated(const GameLib& app) {
    return app.btl_ply_death + BtlPlyStatusRockCountGet(app) + BtlPlyHitogataCountGet(app) ==
           app.btl_ply_max;
}

/// Whether the game ends after a defeat. Some battles of the story may be lost.
bool is_game_over(const GameLib& app) {
    if (app.normalBtlMode) return true;
    const bool may_be_lost = NonZenmetuBtlChk(get(app, saved::monster_group));
    const bool is_story =
        get(app, saved::feature_request_state) && !is_story_battle(app, feature::final_battle);
    return is_story && !may_be_lost;
}

void start_defeat(GameLib& app) {
    constexpr int kDefeatMusic = 8;
    bgm_req(app, kDefeatMusic);
    // Companions and members who are isolated or turned to rock fall with the others, so that all
    // can be revived together.
    bring_back_isolated_members(app);
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0) BtlDeathSet(app, idx, DefeatReason::defeated);
    }
    mark_battle_ended(app);
    app.btl_auto_flg = app.btl_auto_flg_keep = false;
    set(app, saved::auto_battle, 0);
    app.btlWinFlg = false;
    app.btlCountTime = 0;
    app.btl_pha = battle_phase::defeat;
    const bool may_be_lost = is_story_battle(app, feature::losable_battle);
    app.zenmetu_flg = app.normalBtlMode || !may_be_lost;
    if (app.normalBtlMode || may_be_lost) set(app, saved::battle_lost, 1);
    BtlMessageClear(app);
}

/// Counts a battle of the chain as finished. Returns true if another one follows.
bool advance_chain(GameLib& app) {
    if (app.mayose_btl_num > 0) --app.mayose_btl_num;
    return app.mayose_btl_num > 0;
}

void clear_member_states(GameLib& app) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        clear(app.btl_chr_flg[idx], app.btl_chr_flg2[idx]);
        // This flag is kept, because it affects the rewards.
        app.btl_chr_flg3[idx] &= battler_flag3::formation_bonus_up;
    }
}

/// Makes the whole party cheer. Fallen members cheer, too, because their friends help them up.
void cheer(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        const bool is_living_companion = is_summoned(app, idx) && app.btl_chr_hp[idx] > 0;
        if (IsBtlPlayer(app, idx) || is_living_companion)
            app.sys->stage.animate_party(app, idx, party_motion::win);
    }
}

void start_victory_celebration(GameLib& app) {
    constexpr int kFanfare = 16, kResultMusic = 130;
    constexpr float kFadeSeconds = 2;
    app.btl_auto_flg = false;
    if (!get(app, saved::option_keep_auto_battle)) app.btl_auto_flg_keep = false;
    clear_member_states(app);
    if (is_quiet_battle(app)) return bgm_stop(app, kFadeSeconds);
    if (app.battle_kyousei_end_flg) return;
    cheer(app);
    if (has_no_rewards(app)) return;
    bgm_req(app, kResultMusic);  // starts playing when the fanfare is over
    snd_req_sub(app, kFanfare, kChannelJingle);
}

/// Returns for how many frames the victory is shown.
int victory_frames(const GameLib& app) {
    constexpr int kBriefFrames = 60, kQuietFrames = 180, kNormalFrames = 400;
    if (is_instant_win(app) || app.battle_kyousei_end_flg) return kBriefFrames;
    return is_quiet_battle(app) ? kQuietFrames : kNormalFrames;
}

void start_victory(GameLib& app) {
    bring_back_isolated_members(app);
    mark_battle_ended(app);
    clear(app.btlTotalDamage, app.addBtlTotalDamageReqIdx, app.addBtlTotalDamageWait);
    app.btlWinFlg = true;
    SetJinkeiExp(app);
    record_arena_win(app);
    app.btl_pha = battle_phase::victory;
    const bool is_chain_continuing = advance_chain(app);
    const int frames = is_chain_continuing ? 1 : victory_frames(app);
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    if (!is_chain_continuing) start_victory_celebration(app);
    set(app, saved::battle_lost, 0);
}

void report_victory(GameLib& app) {
    constexpr int kMaxRecordedLead = 20;
    app.btl_moji_flg = message_flag::victory;
    BtlMessageClear(app);
    if (app.battle_kyousei_end_flg || app.mayose_btl_num) return;
    const auto text = is_instant_win(app) ? message::won_at_once : message::won;
    if (!is_quiet_battle(app)) BtlMessageReq(app, text, {}, 1);  // requested again in each frame
    const bool records_difficulty = !get(app, saved::arena_battle) && !is_practice_battle(app) &&
                                    app.btl_short_cut_num_keep < kMaxRecordedLead;
    if (records_difficulty) set(app, saved::last_victory_difficulty, get(app, saved::difficulty));
}

/// Runs the current screen effect. Returns true when it has ended.
bool update_screen_effect(GameLib& app) {
    if (app.efe_draw_flg) disp_efe_ctrl(app);
    return app.efe_draw_flg & kEffectEnded;
}

/// Whether the battle has a result to show: the party has won, there are rewards, and the battle
/// belongs neither to the arena nor to a chain that continues.
bool has_result(const GameLib& app) {
    const bool escaped = app.btl_chr_flg[acting_battler(app)] & battler_flag::escaped;
    return app.btlWinFlg && !escaped && !has_no_rewards(app) && !app.battle_kyousei_end_flg &&
           !NonResultBtlChk(get(app, saved::monster_group)) && !app.mayose_btl_num &&
           !get(app, saved::arena_battle);
}

/// Sets the monster group for the next battle of a chain: the next group of an arena series, or a
/// group that is found at the party's location on the map.
void choose_next_group(GameLib& app) {
    const int group = next_chain_group(app);
    if (group < 0) return;
    set(app, saved::monster_group, group);
    set(app, saved::chain_group, group);
}

/// Moves the battlers back to their places, and brightens the scene again after a skill.
void restore_scene_after_action(GameLib& app) {
    constexpr int kLightFrames = 20;
    if (!std::exchange(app.btlNonPositionResetFlg, false)) app.sys->stage.reset_positions(app);
    if (std::exchange(app.skl_effect_on, false)) app.ambient_light_chg_tim = kLightFrames;
}

void leave_defeat(GameLib& app) {
    app.gamPha = is_game_over(app) ? kPhaseGameOverEntry : kPhaseBattleEnd;
    app.not_flip_cnt = 2;
    app.efe_draw_flg = 0;
    set(app, saved::screen_fill, 0);
}

void fade_out_battle(GameLib& app) {
    constexpr int kFadeTime = 10;
    efe_set(app, kFadeOut, kFadeTime);
    app.btl_pha = battle_phase::leaving;
}

}  // namespace

bool start_outcome_if_decided(GameLib& app) {
    restore_scene_after_action(app);
    if (is_party_defeated(app)) {
        start_defeat(app);
        return true;
    }
    if (!BtlWinChk(app)) return false;
    // `BtlWinChk` relies on counters. If they were wrong, `IsBtlEmyZenmetu` corrects them, and the
    // outcome is checked again in the next frame.
    if (IsBtlEmyZenmetu(app) || app.battle_kyousei_end_flg) start_victory(app);
    return true;
}

void run_victory(GameLib& app) {
    constexpr int kSkippableFrames = 379;
    constexpr int kTop = 64;  // the player can tap anywhere below
    if (app.battle_kyousei_end_flg && app.efe_draw_flg && !update_screen_effect(app)) return;
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - battle_speed(app)));
    if (!app.btlWinFlg || app.btlCountTime < 1) {
        app.btl_pha = battle_phase::battle_end;
        return;
    }
    report_victory(app);
    if (app.joyTrg && app.btlCountTime <= kSkippableFrames) {
        app.btlCountTime = 1;
        app.moji_time = 1;
    }
    const gameSystem& sys = *app.sys;
    sys_key_req(app, battle_key::tap_after_battle, -sys.screen_ofx, kTop - sys.screen_ofy,
                sys.screen_width, sys.screen_height - kTop);
}

void run_defeat(GameLib& app) {
    constexpr int kMessageFrame = 30, kMaxFrames = 240;
    constexpr int kBlindsTime = 30, kBlindsSpeed = 2;
    if (app.efe_draw_flg) {
        const bool has_faded = update_screen_effect(app);
        if (has_faded) leave_defeat(app);
        return;
    }
    ++app.btlCountTime;
    if (app.btlCountTime < kMessageFrame) return;
    if (app.btlCountTime == kMessageFrame) {
        return BtlMessageReq(app, message::all_have_fallen, {}, kDefeatFrames);
    }
    if (consume_continue_press(app) || app.btlCountTime > kMaxFrames)
        efe_set(app, kBlinds, kBlindsTime, kBlindsSpeed);
}

void end_battle(GameLib& app) {
    app.battle_flg = false;
    app.battle_end_flg = true;
    if (has_result(app)) {
        BtlResultInit(app);
        if (start_result(app)) {
            app.btl_pha = battle_phase::result;
            return;
        }
        apply_result(app);
    }
    fade_out_battle(app);
}

void run_result(GameLib& app) {
    if (BtlResultCtrl(app)) fade_out_battle(app);
}

void leave_battle(GameLib& app) {
    efe_all_reset(app);
    if (!update_screen_effect(app)) return;
    BtlChrHpHensuuKousin(app);
    app.efe_draw_flg = 0;
    set(app, saved::screen_fill, 0);
    app.btl_chr_flg[acting_battler(app)] &= ~battler_flag::escaped;
    app.btl_pha = battle_phase::opening;
    const bool is_chain_continuing = app.mayose_btl_num != 0;
    if (!is_chain_continuing) {
        app.gamPha = kPhaseBattleEnd;
        app.result_start_flg = true;
        return;
    }
    app.btl_mayose_next_btl_flg = 1;
    app.gamPha = kPhaseBattleRetry;
    choose_next_group(app);
}

}  // namespace seirinki
