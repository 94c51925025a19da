#include "battle/flow/outcome.h"

#include <algorithm>
#include <utility>

#include "battle/actions/isolation.h"
#include "battle/actions/living.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/defeat.h"
#include "battle/flow/end_of_action.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/keys.h"
#include "battle/motions.h"
#include "battle/result/formation_experience.h"
#include "battle/result/result_steps.h"
#include "battle/result/spoils.h"
#include "common/clear.h"
#include "effects/requests.h"
#include "features/arena.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "script/transitions.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"
#include "state/phase.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kVictoryFrames = 400, kQuietFrames = 180, kDefeatFrames = 300;
constexpr int kStoryDefeat = 2, kNoReturn = 18;  // kinds of battles that the story starts

bool is_story(const GameLib& app, int kind) {
    return get(app, place::feature_state) && get(app, place::feature_kind) == kind;
}

/// Whether a victory gives no rewards. This is the case in the last battle, after which the story
/// continues immediately, and in the practice battle.
bool has_no_spoils(const GameLib& app) {
    return is_practice(app) || get(app, place::monster_group) == kLastBattle;
}

void stop_counting(GameLib& app) {
    clear(app.sftKeyChg, app.sftKeyChg2, app.bcombo_ply_flg2, app.other_flg, app.battle_flg);
    efe_all_reset(app);
    app.sys->shared_data.effect_req_cnt = 0;
    app.battle_end_flg = true;
}

bool is_party_down(const GameLib& app) {
    return app.btl_ply_death + BtlPlyStatusRockCountGet(app) + BtlPlyHitogataCountGet(app) ==
           app.btl_ply_max;
}

void lose(GameLib& app) {
    constexpr int kDirge = 8;
    bgm_req(app, kDirge);
    // Companions and members who are isolated or turned to rock fall with the others, so that all
    // can be revived together.
    bring_back_isolated(app);
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0) BtlDeathSet(app, idx, Defeat::fallen);
    }
    stop_counting(app);
    app.btl_auto_flg = app.btl_auto_flg_keep = false;
    set(app, place::auto_battle, 0);
    app.btlWinFlg = false;
    app.btlCountTime = 0;
    app.btl_pha = battle_phase::lost;
    const bool story = is_story(app, kStoryDefeat);
    app.zenmetu_flg = app.normalBtlMode || !story;
    if (app.normalBtlMode || story) set(app, place::battle_lost, 1);
    BtlMessageClear(app);
}

/// Counts a battle of the chain as finished. Returns true if another one follows.
bool has_next_battle(GameLib& app) { return app.mayose_btl_num > 0 && --app.mayose_btl_num > 0; }

/// Makes the whole party cheer. Fallen members cheer, too, because their friends help them up.
void cheer(GameLib& app) {
    constexpr int kFanfare = 16, kResults = 130;
    const bool quiet = is_quiet_battle(app);
    app.btl_auto_flg = false;
    if (!get(app, place::option_keep_auto_battle)) app.btl_auto_flg_keep = false;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (IsBtlPlayer(app, idx)) {
            clear(app.btl_chr_flg[idx], app.btl_chr_flg2[idx]);
            app.btl_chr_flg3[idx] &= mark3::formation_up;  // kept, because it affects the rewards
        } else if (!is_summoned(app, idx) || app.btl_chr_hp[idx] < 1) {
            continue;
        }
        if (!quiet && !app.battle_kyousei_end_flg) {
            app.sys->stage.animate_party(app, idx, party_motion::win);
        }
    }
    if (quiet) return bgm_stop(app, 2);
    if (has_no_spoils(app) || app.battle_kyousei_end_flg) return;
    bgm_req(app, kResults);  // starts playing when the fanfare is over
    snd_req_sub(app, kFanfare, kChannelJingle);
}

void win(GameLib& app) {
    constexpr int kBriefFrames = 60;
    bring_back_isolated(app);
    stop_counting(app);
    clear(app.btlTotalDamage, app.addBtlTotalDamageReqIdx, app.addBtlTotalDamageWait);
    app.btlWinFlg = true;
    SetJinkeiExp(app);
    count_arena_win(app);
    app.btl_pha = battle_phase::won;
    const bool brief = is_won_at_once(app) || app.battle_kyousei_end_flg;
    int frames = brief ? kBriefFrames : is_quiet_battle(app) ? kQuietFrames : kVictoryFrames;
    const bool goes_on = has_next_battle(app);
    if (goes_on) frames = 1;
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    if (!goes_on) cheer(app);
    set(app, place::battle_lost, 0);
}

void say_victory(GameLib& app) {
    constexpr int kOverwhelming = 20;
    app.btl_moji_flg = message_mark::victory;
    BtlMessageClear(app);
    if (app.battle_kyousei_end_flg || app.mayose_btl_num) return;
    const auto text = is_won_at_once(app) ? say::won_at_once : say::won;
    if (!is_quiet_battle(app)) BtlMessageReq(app, text, {}, 1);
    const bool counts = !get(app, place::arena_battle) && !is_practice(app) &&
                        app.btl_short_cut_num_keep < kOverwhelming;
    if (counts) set(app, place::won_difficulty, get(app, place::difficulty));
}

/// Runs the current screen effect. Returns true when it has ended.
bool effect_ended(GameLib& app) {
    if (app.efe_draw_flg) disp_efe_ctrl(app);
    return app.efe_draw_flg & kEffectEnded;
}

/// Whether the battle has a result to show: the party has won, there are rewards, and the battle
/// belongs neither to the arena nor to a chain that continues.
bool has_result(const GameLib& app) {
    const bool escaped = app.btl_chr_flg[acting_battler(app)] & mark::escaped;
    return app.btlWinFlg && !escaped && !has_no_spoils(app) && !app.battle_kyousei_end_flg &&
           !NonResultBtlChk(get(app, place::monster_group)) && !app.mayose_btl_num &&
           !get(app, place::arena_battle);
}

/// Sets the monster group for the next battle of a chain: the next group of an arena series, or a
/// group that is found at the party's location on the map.
void choose_next_group(GameLib& app) {
    const int group = next_group_of_chain(app);
    if (group < 0) return;
    set(app, place::monster_group, group);
    set(app, place::chain_group, group);
}

void start_leaving(GameLib& app) {
    efe_set(app, kFadeOut, 10);
    app.btl_pha = battle_phase::leaving;
}

}  // namespace

bool decide_outcome(GameLib& app) {
    constexpr int kLightFrames = 20;
    if (!std::exchange(app.btlNonPositionResetFlg, false)) app.sys->stage.put_back(app);
    // Brighten the scene again after a skill.
    if (std::exchange(app.skl_effect_on, false)) app.ambient_light_chg_tim = kLightFrames;
    if (is_party_down(app)) {
        lose(app);
        return true;
    }
    if (!BtlWinChk(app)) return false;
    if (IsBtlEmyZenmetu(app) || app.battle_kyousei_end_flg) win(app);
    return true;
}

void celebrate(GameLib& app) {
    constexpr int kSkippable = 379;
    if (app.battle_kyousei_end_flg && app.efe_draw_flg && !effect_ended(app)) return;
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - speed_step(app)));
    if (!app.btlWinFlg || app.btlCountTime < 1) {
        app.btl_pha = battle_phase::over;
        return;
    }
    say_victory(app);
    if (app.joyTrg && app.btlCountTime <= kSkippable) {
        app.btlCountTime = 1;
        app.moji_time = 1;
    }
    sys_key_req(app, battle_key::after_battle, -app.sys->screen_ofx, 64 - app.sys->screen_ofy,
                app.sys->screen_width, app.sys->screen_height - 64);
}

void mourn(GameLib& app) {
    constexpr int kLastFall = 30, kLongest = 240;
    if (app.efe_draw_flg) {
        if (!effect_ended(app)) return;
        const bool may_be_lost = NonZenmetuBtlChk(get(app, place::monster_group));
        const bool story = get(app, place::feature_state) && !is_story(app, kNoReturn);
        const bool over = app.normalBtlMode || (!may_be_lost && story);
        app.gamPha = over ? kPhaseGameOverEntry : kPhaseBattleEnd;
        app.not_flip_cnt = 2;
        app.efe_draw_flg = 0;
        set(app, place::screen_fill, 0);
        return;
    }
    if (++app.btlCountTime < kLastFall) return;
    if (app.btlCountTime == kLastFall) {
        return BtlMessageReq(app, say::all_have_fallen, {}, kDefeatFrames);
    }
    if (takes_asking_on(app) || app.btlCountTime > kLongest) efe_set(app, kBlinds, 30, 2);
}

void end_battle(GameLib& app) {
    app.battle_flg = false;
    app.battle_end_flg = true;
    if (has_result(app)) {
        BtlResultInit(app);
        if (begin_result(app)) {
            app.btl_pha = battle_phase::result;
            return;
        }
        settle_result(app);
    }
    start_leaving(app);
}

void show_result(GameLib& app) {
    if (BtlResultCtrl(app)) start_leaving(app);
}

void leave_battle(GameLib& app) {
    efe_all_reset(app);
    if (!effect_ended(app)) return;
    BtlChrHpHensuuKousin(app);
    app.efe_draw_flg = 0;
    set(app, place::screen_fill, 0);
    app.btl_chr_flg[acting_battler(app)] &= ~mark::escaped;
    app.btl_pha = battle_phase::opening;
    if (!app.mayose_btl_num) {
        app.gamPha = kPhaseBattleEnd;
        app.result_start_flg = true;
        return;
    }
    app.btl_mayose_next_btl_flg = 1;
    app.gamPha = kPhaseBattleAgain;
    choose_next_group(app);
}

}  // namespace seirinki
