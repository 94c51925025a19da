#include "battle/flow/enemy_events.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "battle/actions/turn_effects.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/dialogue.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_conditions.h"
#include "battle/flow/enemy_skill_targets.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/keys.h"
#include "battle/motions.h"
#include "data/tables/battle_cast.h"
#include "data/tables/enemy_behaviour.h"
#include "data/texts/battle.h"
#include "party/names.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kLineFrames = 240, kShortLineFrames = 180;

/// Events that no script uses yet, which is why they have no names in the scripts.
enum : int { kFleeEvent = 102, kEndBattleEvent = 110 };

const BehaviourEntry& running_event(const GameLib& app) {
    return GDAT::btl_emy_thk_tbl[app.btl_emy_thk[app.emyThinkChr]].entries.begin()[app.emyThinkNo];
}

/// Whether an event has to wait. Everything except speech waits for the enemy's own turn, because
/// otherwise the battler whose turn it is would carry it out. Two ailments at the same time also
/// delay an event: paralysis together with sleep or petrification delays speech, and paralysis
/// together with a seal or petrification delays a skill that is used out of turn.
bool IsBtlEmyEventErr(const GameLib& app, int idx, int event) {
    constexpr int kSpeechBlockers = ailment::petrified | ailment::sleep,
                  kSkillBlockers = ailment::petrified | ailment::seal;
    const int stat = app.btl_chr_stat[idx];
    const bool is_paralysed = (stat & ailment::paralysis) && !app.IsBtlNotMahiKouka;
    if (is_speech(event)) return is_paralysed && (stat & kSpeechBlockers);
    if (!IsBtlActiveChr(app, idx)) return true;
    return event == behaviour::cast_now && is_paralysed && (stat & kSkillBlockers);
}

bool is_immediate_event(int event) {
    return is_speech(event) || event == behaviour::cast_now || event == behaviour::double_action;
}

/// Animates the battler who speaks a line of dialogue. If the line has no speaker, animates the
/// enemy whose event shows the line.
void animate_speaker(GameLib& app, int speaker) {
    if (IsBtlPlayer(app, speaker))
        return app.sys->stage.animate_party(app, speaker, party_motion::hop);
    const int enemy = speaker < 0 ? app.emyThinkChr : speaker - app.btl_ply_max;
    app.sys->stage.animate_enemy(app, enemy, enemy_motion::special);
}

void BtlEmyMessageSet(GameLib& app, int line) {
    const int frames = app.normalBtlMode ? kShortLineFrames : kLineFrames;
    app.speak_tbl_idx = static_cast<std::int16_t>(line);
    app.kaiwa_flg = true;
    BtlMessageReq(app, get_pname_chg(app, GDAT::btl_msg_tbl[line]), {}, frames);
    animate_speaker(app, speaker_of(app, app.btl_ply_max + app.emyThinkChr, line));
    app.btl_moji_flg |= message_flag::speech;
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    app.startBtlCountTime = kLineFrames;
}

/// Returns the line of dialogue that a monster has in this battle, or 0 for none.
int GetBtlTblSpeakIdx(const GameLib& app, int enemy) {
    const int group = get(app, saved::monster_group);
    for (const EnemySpeech& speech : GDAT::msg_tbl_idx_tbl) {
        if (speech.monster == enemy && speech.group == group) return speech.speech;
    }
    return 0;
}

/// Shows the effect with the number `effect`, which belongs to a line of dialogue, on the enemy. If
/// `effect` is negative, shows effect -`effect` on each living party member instead.
void show_speech_effect(GameLib& app, int effect) {
    if (effect == 0) return;
    const bool is_shown_on_party = effect < 0;
    if (!is_shown_on_party) {
        show_battler_effect(app, effect, app.btl_ply_max + app.emyThinkChr,
                            {.blocks_battle = false});
        return;
    }
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp[idx] > 0)
            show_battler_effect(app, -effect, idx, {.blocks_battle = false});
    }
}

void speak(GameLib& app, const BehaviourEntry& event) {
    if (app.startBtlCountTime) return;  // the line is already being shown
    if (is_warning(event)) mark_enemies_warned_of(app, app.btl_ply_max + app.emyThinkChr, event);
    const int enemy = app.btl_emy_no[app.emyThinkChr];
    const bool is_battle_line = event.action == behaviour::speak_of_battle;
    BtlEmyMessageSet(app, is_battle_line ? GetBtlTblSpeakIdx(app, enemy) : event.argument);
    show_speech_effect(app, event.shows);
    app.Attack_Target = kNoBattler;  // a speech has no target
}

/// Shows the lines of dialogue that open a battle, one after the other.
void speak_opening_lines(GameLib& app) {
    const int group = get(app, saved::monster_group);
    const auto lines = std::ranges::find(GDAT::fast_msg_tbl, group, &BattleSpeech::group);
    if (lines == GDAT::fast_msg_tbl.end()) return;
    if (!app.startBtlCountTime) return BtlEmyMessageSet(app, lines->speech1);
    if (!app.btlCountTime && app.speak_tbl_idx < lines->speech2)
        BtlEmyMessageSet(app, app.speak_tbl_idx + 1);
}

/// Makes the acting battler use the skill of an event immediately.
void cast_event_skill(GameLib& app, const BehaviourEntry& event) {
    const int actor = acting_battler(app);
    app.btl_chr_skill[actor] = static_cast<std::int16_t>(event.argument);
    app.Attack_Target = GetBtlEmyEventSkillTarget(app, event.argument);
    app.btl_chr_flg[actor] |= battler_flag::skill_prepared;
    app.btlCountTime = 0;
    app.eventSkillSetFlg = true;
    BtlComboResetChk(app);
    app.act_chr_idx = static_cast<std::int16_t>(actor);
    BtlEmyEventEndSet(app, app.emyThinkChr);
    app.btl_pha = battle_phase::status_check;
    app.btlStatusChkPha = status_step::begin;
}

/// Ends a speech, and prevents other enemies of the same kind from repeating it.
void end_speech(GameLib& app) {
    app.kaiwa_flg = false;
    BtlMessageClear(app);
    const int speaker = app.btl_emy_no[app.emyThinkChr];
    for (int enemy_index = 0; enemy_index < app.btl_emy_all_max; ++enemy_index) {
        if (app.btl_emy_no[enemy_index] == speaker) BtlEmyEventEndSet(app, enemy_index);
    }
}

void finish_event(GameLib& app, const BehaviourEntry& event) {
    app.btl_pha = battle_phase::event_check;
    if (is_speech(event.action)) return end_speech(app);
    BtlEmyEventEndSet(app, app.emyThinkChr);
}

/// Whether an enemy's event that hasn't happened yet can happen now. While a warning is active, no
/// other line may replace it.
bool can_happen(const GameLib& app, int idx, const BehaviourEntry& event, bool has_active_warning,
                bool is_out_of_turn) {
    if (!is_immediate_event(event.action)) return false;
    if (has_active_warning && is_speech(event.action) && !is_warning(event)) return false;
    if (!is_event_condition_met(app, idx, event)) return false;
    if (!BtlEmyAdditionalConditionCheck(app, idx, event.condition2, is_out_of_turn)) return false;
    if (IsBtlEmyEventErr(app, idx, event.action)) return false;
    return event.action != behaviour::speak ||
           is_speaker_alive(app, speaker_of(app, idx, event.argument));
}

/// Lets the player end a speech with a key after a short time. Arrow keys count as well, because a
/// player who presses one wants to use the menu.
void skip_speech(GameLib& app) {
    constexpr int kMinFrames = 45;
    if (!(app.btl_moji_flg & message_flag::speech) ||
        app.moji_time >= app.startBtlCountTime - kMinFrames)
        return;
    const bool is_direction_pressed = app.joyTrg & kDirections;
    const bool is_confirmed = consume_continue_press(app);
    if (!is_confirmed && !is_direction_pressed) return;
    app.moji_time = app.btlCountTime = 1;
    snd_req_sub(app, sound::confirm, kChannelEffect);
}

/// Lets an enemy act twice in each of its turns from now on.
void give_more_turns(GameLib& app, int idx) {
    app.btl_chr_flg2[idx] |= battler_flag2::two_actions;
    app.btl_chr_turn[idx] = 0;
}

void run_event(GameLib& app, const BehaviourEntry& event) {
    const int idx = app.btl_ply_max + app.emyThinkChr;
    switch (event.action) {
        case behaviour::speak:
        case behaviour::speak_of_battle:
            return speak(app, event);
        case behaviour::speak_in_turn:
            return speak_opening_lines(app);
        case kFleeEvent:
            app.btl_ranaway_flg = true;
            return;
        case behaviour::more_turns:
            return give_more_turns(app, idx);
        case behaviour::more_turns_hard:
            if (get(app, saved::difficulty) >= kHard) give_more_turns(app, idx);
            return;
        case behaviour::double_action:
            app.two_active_flg = true;
            return;
        case kEndBattleEvent:
            app.isBtlKyouseiEnd = true;
            return;
        default:
            return;
    }
}

}  // namespace

const BehaviourEntry* BtlEmyEventChk_2(GameLib& app, int enemy_index, bool is_out_of_turn) {
    const int idx = app.btl_ply_max + enemy_index;
    if (app.btl_chr_hp[idx] < 1 || is_summoned(app, idx)) return nullptr;
    const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].entries;
    const auto& finished_events = app.btl_emy_ev_chk[enemy_index];
    const bool has_active_warning = active_warning(app) >= 0;
    for (std::size_t i = 0; i < entries.size() && i < finished_events.size(); ++i) {
        const BehaviourEntry& entry = entries.begin()[i];
        if (finished_events[i]) continue;
        if (!can_happen(app, idx, entry, has_active_warning, is_out_of_turn)) continue;
        app.emyThinkNo = static_cast<std::int16_t>(i);
        return &entry;
    }
    return nullptr;
}

void BtlEmyEventEndSet(GameLib& app, int enemy_index) {
    app.btl_emy_ev_chk[enemy_index][app.emyThinkNo] = true;
    ++app.btl_emy_ev_cnt[enemy_index][app.emyThinkNo];
}

void BtlEmyEventChk(GameLib& app) {
    app.startBtlCountTime = 0;
    app.btlAction = action::none;
    for (int enemy_index = 0; enemy_index < app.btl_emy_all_max; ++enemy_index) {
        app.emyThinkChr = static_cast<std::int8_t>(enemy_index);
        if (!BtlEmyEventChk_2(app, enemy_index)) continue;
        app.btl_pha = battle_phase::event;
        return;
    }
    if (app.btl_ply_death == app.btl_ply_max) return start_after_action_phase(app);
    app.btl_pha = battle_phase::status_check;
    app.btlStatusChkPha = status_step::begin;
}

void BtlEmyEventSet(GameLib& app) {
    const BehaviourEntry event = running_event(app);
    if (event.action == behaviour::cast_now) {
        cast_event_skill(app, event);
    } else {
        run_event(app, event);
        app.btlCountTime == 0 ? finish_event(app, event) : skip_speech(app);
    }
    const bool ends_battle = app.isBtlKyouseiEnd;
    if (!ends_battle) return;
    start_after_action_phase(app);
    app.btlPhaEndChk = after_action_step::outcome;
}

}  // namespace seirinki
