#include "battle/flow/phases.h"

#include <algorithm>
#include <utility>

#include "battle/actions/companions.h"
#include "battle/actions/damage_commit.h"
#include "battle/actions/damage_request_update.h"
#include "battle/actions/drain.h"
#include "battle/actions/isolation.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/turn_effects.h"
#include "battle/commands/item_skill_lists.h"
#include "battle/commands/menu.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/action_commit.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_events.h"
#include "battle/flow/escape.h"
#include "battle/flow/messages.h"
#include "battle/flow/outcome.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/turn_start.h"
#include "battle/formations.h"
#include "battle/keys.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "input/buttons.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kMaxWaitFrames = 300;  ///< after this time, the battle continues in any case

/// Whether the confirm key currently continues a text, so that it can't stop automatic battle.
bool is_text_waiting(const GameLib& app) {
    constexpr int kWaitingMessages = message_flag::speech | message_flag::stolen_item;
    const bool is_showing_thefts = app.btl_pha == battle_phase::after_action && app.moji_time &&
                                   app.steal_msg_idx != app.steal_msg_draw_idx;
    return (app.btl_moji_flg & kWaitingMessages) || is_showing_thefts ||
           app.btlPhaEndChk == after_action_step::chest_contents;
}

/// Stops automatic battle when the player presses the confirm key or the button for stopping it.
void stop_auto_battle(GameLib& app) {
    const bool is_automatic = app.btl_auto_flg_keep && app.battle_flg && !app.battle_end_flg;
    if (!is_automatic || is_text_waiting(app)) return;
    const std::int64_t button = key_bits(battle_key::stop_auto_battle);
    const bool is_requested = (app.joyTrg & kSelect) || (app.joyOldOffTrg & button) ||
                              IsButtonDownSoftKey(app, soft_key::stop_auto_battle);
    if (!is_requested) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.btl_auto_flg_keep = false;
}

/// Starts the first turn once the opening banner has disappeared. Enemies that cycle through their
/// skills start with a random one.
void start_first_turn(GameLib& app) {
    constexpr int kBannerFlags = message_flag::first_strike | message_flag::surprised;
    constexpr int kFirstSkills = 3;  // number of skills with which the cycle can start
    const bool is_retrying = app.btl_retry_flg || app.mayose_btl_retry_flg;
    if ((app.btl_moji_flg & kBannerFlags) && !is_retrying) return;
    if (app.normalBtlMode) {
        for (auto& skill_index : app.btl_emy_skl_tbl_no)
            skill_index = static_cast<std::int8_t>(srnd(app) % kFirstSkills);
    }
    app.btl_pha = battle_phase::turn_start;
}

void start_turn(GameLib& app) {
    if (!app.act_chr_flg || app.moji_time || app.chr_move_flg) return;
    BtlInitEveryTurn(app);
    const bool is_isolated_member = app.btl_kakuri_chk && IsBtlChrActionTurn(app);
    if (is_isolated_member) return;  // `BtlInitEveryTurn` has already ended its turn
    app.btl_pha = battle_phase::event_check;
}

/// Puts the cursor on the panel of the member who needs a command next.
void select_panel(GameLib& app) {
    const int actor = acting_battler(app);
    if (!IsBtlChr(app, actor) || (app.btl_chr_flg[actor] & battler_flag::skill_prepared)) return;
    app.TurnActChrIdx = BtlTairetuchrIdxGet(app, app.btl_chr_init_tairetu[actor]);
}

void check_status(GameLib& app) {
    BtlStatusChk(app);
    if (app.btl_pha == battle_phase::status_check &&
        app.btlStatusChkPha == status_step::start_command) {
        app.btl_pha = battle_phase::command;
    }
    if (app.btl_pha == battle_phase::command) select_panel(app);
}

/// Uses the prepared skill. If there is none, asks the player for a command, or lets the enemy
/// choose its action.
void run_command(GameLib& app) {
    if (app.command_ini_wait_time >= 1) {
        --app.command_ini_wait_time;
        return;
    }
    if (app.btl_kakuri_end_flg) {
        BtlChrKakuriEndCtrl(app);
        return;
    }
    BtlHitogataSkillSet(app);
    if (app.btl_chr_flg[acting_battler(app)] & battler_flag::skill_prepared) {
        BtlSkillActionDataSet(app);
    } else if (IsBtlEmyActionTurn(app)) {
        BtlEmyCommandCtrl(app);
    } else {
        const auto override_function = app.sys->BtlPlyCommandCtrl;
        override_function ? override_function(app) : BtlPlyCommandCtrl(app);
    }
}

void BtlActionCtrl(GameLib& app) {
    switch (app.btlAction) {
        case action::party_attack:
        case action::attack:
            return BtlActionNorAttack(app);
        case action::item:
            return BtlActionItem(app);
        case action::drain:
            return BtlActionDrain(app);
        case action::flee:
            return BtlActionEscapeEmy(app);
        default:
            return BtlActionSkill(app);
    }
}

/// Waits until the damage at the start of a turn has been shown, then continues the turn.
void wait_for_status_damage(GameLib& app) {
    if (!IsBtlEffectDrawEnd(app) && app.efe_chk_cnt < kMaxWaitFrames) {
        ++app.efe_chk_cnt;
        return;
    }
    BtlDamageCommit(app, DamageCause::turn_start);
    const bool was_defeated = app.other_flg & action_flag::actor_is_gone;
    app.other_flg &= ~action_flag::turn_start;
    app.btlStatusChkPha = status_step::begin;
    app.btl_pha = was_defeated ? battle_phase::after_effects : battle_phase::status_check;
}

void finish_row_change(GameLib& app) {
    using namespace XdGUI;
    if (app.chr_move_flg) return;
    NowBtlJinkeiTypeSet(app);
    go_back(app);
    const bool is_blocked = !unavailable_reason(app, menu_command::change_row).empty();
    Bridge::SendCommand(app, ECommand::BtlKoyuuGrayDown, EPrefab::Btl00_TOP, is_blocked);
}

void run_phase(GameLib& app) {
    switch (app.btl_pha) {
        case battle_phase::opening:
            return start_first_turn(app);
        case battle_phase::turn_start:
            return start_turn(app);
        case battle_phase::event_check:
            return BtlEmyEventChk(app);
        case battle_phase::event:
            return BtlEmyEventSet(app);
        case battle_phase::status_check:
            return check_status(app);
        case battle_phase::command:
            return run_command(app);
        case battle_phase::action:
            return BtlActionCtrl(app);
        case battle_phase::after_effects:
            return run_after_effects(app);
        case battle_phase::commit:
            return commit_action(app);
        case battle_phase::after_action:
            return BtlPhaEnd(app);
        case battle_phase::status_damage:
            return wait_for_status_damage(app);
        case battle_phase::item_list:
        case battle_phase::skill_list:
            return BtlSelectItemAndSkillCtrl(app);
        case battle_phase::formation:
            return BtlJinkeiCtrl(app);
        case battle_phase::confirm_escape:
            return BtlPlyEscapeAskCtrl(app);
        case battle_phase::choose_party_target:
            return BtlChrSelectCtrl(app);
        case battle_phase::choose_enemy_target:
            return BtlEmySelectCtrl(app);
        case battle_phase::escape:
            return BtlPlyEscapeCtrl(app);
        case battle_phase::change_row:
            return finish_row_change(app);
        case battle_phase::victory:
            return run_victory(app);
        case battle_phase::battle_end:
            return end_battle(app);
        case battle_phase::result:
            return run_result(app);
        case battle_phase::leaving:
            return leave_battle(app);
        case battle_phase::defeat:
            return run_defeat(app);
        default:
            return;
    }
}

/// Forgets the last line of dialogue once the player has given a command, because the player has
/// read the line by then. Choosing from lists and aiming are still part of giving a command.
void clear_read_line(GameLib& app) {
    const bool is_choosing = IsBtlChrActionTurn(app) && is_player_choosing(app) &&
                             !(app.btl_chr_flg[acting_battler(app)] & battler_flag::skill_prepared);
    const bool was_choosing = std::exchange(app.was_waiting_for_command, is_choosing);
    if (was_choosing && !is_choosing) app.speak_tbl_idx = -1;
}

/// Whether phase `to` runs in the same frame as phase `from`, which precedes it.
bool continues_in_same_frame(int from, int to) {
    namespace phase = battle_phase;
    constexpr std::pair<int, int> kContinuations[] = {
        {phase::opening, phase::turn_start},   {phase::turn_start, phase::event_check},
        {phase::event_check, phase::event},    {phase::event, phase::status_check},
        {phase::status_check, phase::command}, {phase::after_effects, phase::commit},
        {phase::commit, phase::after_action},  {phase::victory, phase::battle_end},
        {phase::battle_end, phase::leaving},
    };
    return std::ranges::count(kContinuations, std::pair{from, to}) > 0;
}

/// Lets the player speed up the battle with a key or a tap: everything runs fast until the player
/// has to give the next command, messages end, and fallen enemies fade immediately.
void update_fast_forward(GameLib& app) {
    constexpr int kReadableFrames = 50, kMaxFadeFrames = 15;
    constexpr float kFastSpeed = 3;
    gameSystem& sys = *app.sys;
    if (!is_player_watching(app)) {
        if (IsBtlChrActionTurn(app) || !app.battle_flg) sys.ply_speed = sys.old_ply_speed;
        return;
    }
    if (!is_continue_pressed(app)) return;
    sys.ply_speed = std::max(kFastSpeed, 2 * sys.old_ply_speed);
    if (app.moji_time < kReadableFrames) app.moji_time = std::min(app.moji_time, 1);
    app.btldeathTime = std::min<std::int16_t>(app.btldeathTime, kMaxFadeFrames);
}

/// Counts down how long a message still pauses the battle. If effects are turned off, the pause is
/// short.
void count_down_message(GameLib& app) {
    constexpr int kShortFrames = 8;
    if (!app.moji_time) return;
    app.moji_time = std::max(0, app.moji_time - message_speed(app));
    if (!app.moji_time) app.btl_moji_flg = 0;
    if (!IsBtlEffectDrawOk(app) && !app.kaiwa_flg)
        app.moji_time = std::min(app.moji_time, kShortFrames);
}

void update_displays(GameLib& app) {
    app.chr_move_flg = false;
    update_damage_requests(app);
    BtlMessageCtrl(app);
    count_down_message(app);
    BtlTimeCtrl(app);
    BtlCritiaclVibrationCtrl(app);
    BtlComboDrawControl(app);
    if (app.hitFadeTime) --app.hitFadeTime;
    if (app.tdamFadeTime) --app.tdamFadeTime;
    efe_control(app);
    BtlActIcomMoveTimeCtrl(app);
}

}  // namespace

bool is_player_watching(const GameLib& app) {
    return !app.btl_auto_flg && !app.battle_end_flg && app.battle_flg &&
           (app.btl_pha == battle_phase::opening || app.btl_pha == battle_phase::action ||
            app.btl_pha == battle_phase::after_effects ||
            app.btl_pha == battle_phase::after_action);
}

void btl_main_ctrl(GameLib& app) {
    stop_auto_battle(app);
    if (app.isBtlChartDraw) return;
    // Call this before the phase, so that the key press that gives a command doesn't speed up the
    // battle.
    update_fast_forward(app);
    for (;;) {
        clear_read_line(app);
        const int phase = app.btl_pha;
        run_phase(app);
        if (!continues_in_same_frame(phase, app.btl_pha)) break;
    }
    update_displays(app);
}

void start_after_action_phase(GameLib& app) {
    remove_looping_effects(app);
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = after_action_step::begin;
}

}  // namespace seirinki
