#include "battle/flow/phases.h"

#include <algorithm>
#include <utility>

#include "battle/actions/companions.h"
#include "battle/actions/damage_commit.h"
#include "battle/actions/damage_run.h"
#include "battle/actions/drain.h"
#include "battle/actions/isolation.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/turn_effects.h"
#include "battle/commands/lists.h"
#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/after_action.h"
#include "battle/flow/battlers.h"
#include "battle/flow/end_of_action.h"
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
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kLongestWait = 300;  ///< in frames; after this time, the battle continues in any case
constexpr int kStatusDone = 8;

/// Stops automatic battle when the player presses the confirm key or the button for stopping it.
void stop_auto_battle(GameLib& app) {
    constexpr int kHeld = message_mark::speech | message_mark::theft, kVictoryStep = 4;
    if ((app.btl_moji_flg & kHeld) || !app.battle_flg || app.battle_end_flg) return;
    if (app.btlPhaEndChk == kVictoryStep || !app.btl_auto_flg_keep) return;
    const std::int64_t button = key_bits(battle_key::stop_auto_battle);
    const bool asked = (app.joyTrg & kSelect) || (app.joyOldOffTrg & button) ||
                       IsButtonDownSoftKey(app, soft_key::stop_auto_battle);
    const bool tells_thefts = app.btl_pha == battle_phase::turn_over && app.moji_time &&
                              app.steal_msg_idx != app.steal_msg_draw_idx;
    if (!asked || tells_thefts) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.btl_auto_flg_keep = false;
}

/// Starts the first turn once the opening banner has disappeared. Enemies that cycle through their
/// skills start with a random one.
void open_battle(GameLib& app) {
    constexpr int kBanners = message_mark::first_strike | message_mark::surprised;
    const bool again = app.btl_retry_flg || app.mayose_btl_retry_flg;
    if ((app.btl_moji_flg & kBanners) && !again) return;
    if (app.normalBtlMode) {
        for (auto& place : app.btl_emy_skl_tbl_no) place = static_cast<std::int8_t>(srnd(app) % 3);
    }
    app.btl_pha = battle_phase::turn_start;
}

void start_turn(GameLib& app) {
    if (!app.act_chr_flg || app.moji_time || app.chr_move_flg) return;
    BtlInitEveryTurn(app);
    if (app.dam_req_idx_max_kp) {
        app.dam_req_idx_max = std::exchange(app.dam_req_idx_max_kp, std::int16_t{0});
    }
    if (app.btl_kakuri_chk && IsBtlChrActionTurn(app)) return;
    app.btl_pha = battle_phase::event_check;
}

/// Puts the cursor on the panel of the member who needs a command next.
void mark_panel(GameLib& app) {
    const int actor = acting_battler(app);
    if (!IsBtlChr(app, actor) || (app.btl_chr_flg[actor] & mark::prepared)) return;
    app.TurnActChrIdx = BtlTairetuchrIdxGet(app, app.btl_chr_init_tairetu[actor]);
}

void check_status(GameLib& app) {
    BtlStatusChk(app);
    if (app.btl_pha == battle_phase::status_check && app.btlStatusChkPha == kStatusDone) {
        app.btl_pha = battle_phase::command;
    }
    if (app.btl_pha == battle_phase::command) mark_panel(app);
}

/// Uses the prepared skill. If there is none, asks the player for a command, or lets the enemy
/// choose its action.
void take_command(GameLib& app) {
    if (app.command_ini_wait_time >= 1) {
        --app.command_ini_wait_time;
        return;
    }
    if (app.btl_kakuri_end_flg) {
        BtlChrKakuriEndCtrl(app);
        return;
    }
    BtlHitogataSkillSet(app);
    if (app.btl_chr_flg[acting_battler(app)] & mark::prepared) {
        BtlSkillActionDataSet(app);
    } else if (IsBtlEmyActionTurn(app)) {
        BtlEmyCommandCtrl(app);
    } else {
        const auto other = app.sys->BtlPlyCommandCtrl;
        other ? other(app) : BtlPlyCommandCtrl(app);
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
void wait_for_status(GameLib& app) {
    if (!IsBtlEffectDrawEnd(app) && app.efe_chk_cnt < kLongestWait) {
        ++app.efe_chk_cnt;
        return;
    }
    BtlDamageCommit(app, true);
    const bool fallen = app.other_flg & action_mark::no_wait_change;
    app.other_flg &= ~action_mark::turn_start;
    app.btlStatusChkPha = 0;
    app.btl_pha = fallen ? battle_phase::action_over : battle_phase::status_check;
}

void finish_line_up(GameLib& app) {
    using namespace XdGUI;
    if (app.chr_move_flg) return;
    NowBtlJinkeiTypeSet(app);
    go_back(app);
    const bool stuck = !reason_against(app, choice::line_up).empty();
    Bridge::SendCommand(app, ECommand::BtlKoyuuGrayDown, EPrefab::Btl00_TOP, stuck);
}

void run_phase(GameLib& app) {
    switch (app.btl_pha) {
        case battle_phase::opening:
            return open_battle(app);
        case battle_phase::turn_start:
            return start_turn(app);
        case battle_phase::event_check:
            return BtlEmyEventChk(app);
        case battle_phase::event:
            return BtlEmyEventSet(app);
        case battle_phase::status_check:
            return check_status(app);
        case battle_phase::command:
            return take_command(app);
        case battle_phase::action:
            return BtlActionCtrl(app);
        case battle_phase::action_over:
            return show_after_effects(app);
        case battle_phase::commit:
            return commit_action(app);
        case battle_phase::turn_over:
            return BtlPhaEnd(app);
        case battle_phase::wait_for_effects:
            return wait_for_status(app);
        case battle_phase::item_list:
        case battle_phase::skill_list:
            return BtlSelectItemAndSkillCtrl(app);
        case battle_phase::formation:
            return BtlJinkeiCtrl(app);
        case battle_phase::escape_question:
            return BtlPlyEscapeAskCtrl(app);
        case battle_phase::choose_of_party:
            return BtlChrSelectCtrl(app);
        case battle_phase::choose_enemy:
            return BtlEmySelectCtrl(app);
        case battle_phase::escape:
            return BtlPlyEscapeCtrl(app);
        case battle_phase::line_up:
            return finish_line_up(app);
        case battle_phase::won:
            return celebrate(app);
        case battle_phase::over:
            return end_battle(app);
        case battle_phase::result:
            return show_result(app);
        case battle_phase::leaving:
            return leave_battle(app);
        case battle_phase::lost:
            return mourn(app);
        default:
            return;
    }
}

/// Forgets the last line of dialogue once the player has given a command, because the player has
/// read the line by then. Choosing from lists and aiming are still part of giving a command.
void forget_read_line(GameLib& app) {
    const bool asked = IsBtlChrActionTurn(app) && is_asked(app) &&
                       !(app.btl_chr_flg[acting_battler(app)] & mark::prepared);
    if (std::exchange(app.was_asked, asked) && !asked) app.speak_tbl_idx = -1;
}

/// Whether phase `to` runs in the same frame as phase `from`, which precedes it.
bool runs_on(int from, int to) {
    namespace phase = battle_phase;
    constexpr std::pair<int, int> kRunsOn[] = {
        {phase::opening, phase::turn_start},   {phase::turn_start, phase::event_check},
        {phase::event_check, phase::event},    {phase::event, phase::status_check},
        {phase::status_check, phase::command}, {phase::action_over, phase::commit},
        {phase::commit, phase::turn_over},     {phase::won, phase::over},
        {phase::over, phase::leaving},
    };
    return std::ranges::count(kRunsOn, std::pair{from, to}) > 0;
}

/// Lets the player speed up the battle with a key or a tap: everything runs fast until the player
/// has to give the next command, messages end, and fallen enemies fade immediately.
void hurry(GameLib& app) {
    constexpr int kReadable = 50, kFaded = 15;
    constexpr float kFast = 3;
    gameSystem& sys = *app.sys;
    const bool watched = is_only_watched(app);
    if (!watched && (IsBtlChrActionTurn(app) || !app.battle_flg)) sys.ply_speed = sys.old_ply_speed;
    if (!watched || !asks_on(app)) return;
    sys.ply_speed = std::max(kFast, 2 * sys.old_ply_speed);
    if (app.moji_time < kReadable) app.moji_time = std::min(app.moji_time, 1);
    app.btldeathTime = std::min<std::int16_t>(app.btldeathTime, kFaded);
}

/// Counts down how long a message still pauses the battle. If effects are turned off, the pause is
/// short.
void count_message(GameLib& app) {
    constexpr int kMoment = 8;
    if (!app.moji_time) return;
    app.moji_time = std::max(0, app.moji_time - reading_step(app));
    if (!app.moji_time) app.btl_moji_flg = 0;
    if (!IsBtlEffectDrawOk(app) && !app.kaiwa_flg) app.moji_time = std::min(app.moji_time, kMoment);
}

void run_services(GameLib& app) {
    app.chr_move_flg = false;
    run_damage_requests(app);
    BtlMessageCtrl(app);
    count_message(app);
    BtlTimeCtrl(app);
    BtlCritiaclVibrationCtrl(app);
    BtlComboDrawControl(app);
    if (app.hitFadeTime) --app.hitFadeTime;
    if (app.tdamFadeTime) --app.tdamFadeTime;
    efe_control(app);
    BtlActIcomMoveTimeCtrl(app);
}

}  // namespace

bool is_only_watched(const GameLib& app) {
    return !app.btl_auto_flg && !app.battle_end_flg && app.battle_flg &&
           (app.btl_pha == battle_phase::opening || app.btl_pha == battle_phase::action ||
            app.btl_pha == battle_phase::action_over || app.btl_pha == battle_phase::turn_over);
}

void btl_main_ctrl(GameLib& app) {
    stop_auto_battle(app);
    if (app.isBtlChartDraw) return;
    // Call this before the phase, so that the key press that gives a command doesn't speed up the
    // battle.
    hurry(app);
    for (;;) {
        forget_read_line(app);
        const int phase = app.btl_pha;
        run_phase(app);
        if (!runs_on(phase, app.btl_pha)) break;
    }
    run_services(app);
}

void close_action(GameLib& app) {
    remove_marks(app);
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
}

}  // namespace seirinki
