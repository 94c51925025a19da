#include "battle/commands/menu.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "battle/actions/command_memory.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_use.h"
#include "battle/auto/auto_battle.h"
#include "battle/commands/item_skill_lists.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "common/random.h"
#include "data/tables/battle_commands.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "messages/battle.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

using namespace XdGUI;

void play_sound(GameLib& app, int sound_id) { snd_req_sub(app, sound_id, kChannelEffect); }

void show_refusal(GameLib& app, std::string_view reason) {
    constexpr int kFrames = 60;
    play_sound(app, sound::confirm);
    BtlMessageReq(app, get_pname_chg(app, reason), {}, kFrames);
    app.btl_moji_flg |= message_flag::command_refused;
    app.btlCountTime = kFrames;
}

/// Runs one frame of showing why a command was refused. The reason disappears after a short time,
/// or when a key is pressed. Returns false if there is none.
bool run_refusal(GameLib& app) {
    if (!(app.btl_moji_flg & message_flag::command_refused)) return false;
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - battle_speed(app)));
    if (app.joyTrg) {
        app.btlCountTime = 0;
        app.joyTrg = 0;
        app.moji_time = 1;
        BtlMessageClear(app);
    }
    if (!app.btlCountTime) app.btl_moji_flg &= ~message_flag::command_refused;
    return true;
}

void attack_target(GameLib& app, int target) {
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

/// Makes a battler attack without asking the player: in a follow-up attack, or if the battler is a
/// companion or out of control. Returns false if the player has to choose.
bool try_automatic_attack(GameLib& app, int actor) {
    if (std::exchange(app.isNorAtkTuigeki, false)) {
        const int enemies = app.btl_chr_max - app.btl_ply_max;
        const int random_enemy = app.btl_ply_max + srnd(app) % enemies;
        attack_target(app, BtlChangeDeathTarget(app, random_enemy, TargetReplacement::random));
        return true;
    }
    if (!IsBtlBerserkerMode(app, actor) && !is_summoned(app, actor)) return false;
    attack_target(app, BtlEmyFastAreaTargetGet(app));
    return true;
}

void cycle_battle_speed(GameLib& app) {
    constexpr float kFastest = 3;
    gameSystem& sys = *app.sys;
    play_sound(app, sound::confirm);
    sys.ply_speed = sys.ply_speed >= kFastest ? 1 : sys.ply_speed + 1;
    sys.old_ply_speed = sys.ply_speed;
    set(app, saved::option_battle_speed, static_cast<int>(sys.ply_speed) - 1);
}

/// Returns the button that a direction key leads to. The buttons are numbered from bottom to top:
/// first the actions on the right, then the four on the left. Up and down wrap around within a
/// column, left and right switch to the other column.
int next_button(int button, int button_count, std::int64_t keys, bool is_held) {
    constexpr int kLeftButtonCount = 4;
    const int right_button_count = button_count - kLeftButtonCount;
    const bool is_left = button >= right_button_count;
    if (!(keys & (kLeft | kRight))) {
        const int first = is_left ? right_button_count : 0,
                  row_count = is_left ? kLeftButtonCount : right_button_count;
        return first + next_index(button - first, keys & kUp ? 1 : -1, row_count, is_held);
    }
    if (is_held) return button;  // only two columns, so holding the key does nothing
    // Both columns start at the top, so stay at the same distance from there.
    const int distance_from_top = (is_left ? button_count : right_button_count) - button;
    if (is_left) return right_button_count - distance_from_top;
    return button_count - std::min(distance_from_top, kLeftButtonCount);
}

/// Whether a command is carried out immediately, without another choice.
bool is_immediate(const GameLib& app, int command) {
    if (command == menu_command::attack) return BtlLivingCountGet(app, BattlerGroup::enemies) < 2;
    return command != menu_command::skill && command != menu_command::break_skill &&
           command != menu_command::item;
}

/// Returns the command that was chosen by keyboard or gamepad, or -1. Arrow keys move a cursor over
/// the buttons, and the confirm key presses the selected one. The first key press shows the cursor
/// and also takes effect, unless it would use up the turn immediately.
int command_from_keys(GameLib& app) {
    constexpr bool kNewPress = false;
    const auto& buttons = command_buttons(app);
    app.BtlComCur = -1;
    const bool is_cursor_visible = Bridge::IsKeyInput(app);
    if (!is_cursor_visible && !(app.joyTrg & (kDirections | kSelect))) return -1;
    int button = std::max(0, GetBtlIdxChg(app, app.selBtlBk));
    const auto move = [&](std::int64_t keys, bool is_held) {
        const int next = next_button(button, buttons.size(), keys, is_held);
        if (next == button) return;
        button = next;
        app.selBtlBk = buttons[button];
        play_sound(app, sound::cursor);
    };
    for (const std::int64_t keys : std::exchange(app.buffered_directions, {}))
        move(keys, kNewPress);
    // Ignore a direction key that is still held down from earlier.
    const bool is_held_from_earlier = (app.joyOld & kDirections) && !(app.joyNowTrg & kDirections);
    if (!is_held_from_earlier) app.commandWait = 0;
    if (!app.commandWait && app.joyCnt & kDirections) move(app.joyCnt, is_only_repeat(app));
    app.BtlComCur = button;
    const bool is_pressed =
        app.joyTrg & kSelect && (is_cursor_visible || !is_immediate(app, buttons[button]));
    return is_pressed ? buttons[button] : -1;
}

/// Returns the command that was chosen in this frame, or -1.
int selected_command(GameLib& app) {
    const int tapped_command = std::exchange(app.BtlComSel, -1);
    return tapped_command >= 0 ? tapped_command : command_from_keys(app);
}

void start_attack_targeting(GameLib& app) {
    enter_phase(app, battle_phase::choose_enemy_target);
    app.btl_com_dat = command::attack;
    app.area_check = 0;
    BtlFastTargetSet_2(app, BattleSide::enemies);
    app.btlTagRange = -1;
    const bool has_several = BtlLivingCountGet(app, BattlerGroup::enemies) > 1;
    if (has_several || get(app, saved::option_choose_targets)) app.tap_key_select = true;
}

void defend(GameLib& app, int actor) {
    BtlActionDefense(app);
    SemAutoDataSet(app, actor, {.command = menu_command::defend});
    app.btl_pha = battle_phase::after_effects;
}

/// Repeats the member's last command: continues with choosing the target or, if the same skill or
/// item can't be used now, opens its list.
void repeat_last_command(GameLib& app, int actor) {
    const LastCommand last = last_command_of(app, actor);
    app.selBtl = last.command;
    switch (last.command) {
        case menu_command::defend:
            return defend(app, actor);
        case menu_command::item:
            enter_phase(app, battle_phase::item_list);
            return btl_use_item(app, last.choice);
        case menu_command::skill:
        case menu_command::break_skill:
            enter_phase(app, battle_phase::skill_list);
            // Leave the list open if the member can't use the skill now. The skill may have come
            // from a ring that another member is wearing.
            if (!meets_skill_requirements(app, GetCharaID(app, actor), last.choice) ||
                is_cost_raised_by_confusion(app, actor, last.choice))
                return;
            return btl_use_skill(app, last.choice);
        default:
            return start_attack_targeting(app);
    }
}

/// Returns false if a command needs a screen that the game doesn't have. Only the command for
/// formations opens a screen of its own.
bool has_required_screen(GameLib& app, int command) {
    return command != menu_command::formation || Bridge::has_screen(app, EPrefab::Menu09_Jinkei);
}

void run_command(GameLib& app, int actor, int command) {
    if (command == menu_command::speed) return cycle_battle_speed(app);
    const int actual_command =
        command == menu_command::repeat ? last_command_of(app, actor).command : command;
    if (const auto reason = unavailable_reason(app, actual_command); !reason.empty()) {
        return show_refusal(app, reason);
    }
    play_sound(app, sound::confirm);
    if (!has_required_screen(app, command)) return;
    BtlMessageClear(app);
    app.btlCountTime = 0;
    app.selBtl = app.selBtlBk = command;
    app.SemiAutoFlg = command == menu_command::repeat;
    app.SelSkillItemNum = -1;
    switch (command) {
        case menu_command::attack:
            return start_attack_targeting(app);
        case menu_command::item:
            return enter_phase(app, battle_phase::item_list);
        case menu_command::change_row:
            BtlTaireruChange(app, actor);
            return enter_phase(app, battle_phase::change_row);
        case menu_command::defend:
            return defend(app, actor);
        case menu_command::formation:
            save_party_positions(app);
            return enter_phase(app, battle_phase::formation);
        case menu_command::escape:
            app.genFlg = 0;  // the cursor starts on "no"
            app.btl_com_dat = command::escape;
            return enter_phase(app, battle_phase::confirm_escape);
        case menu_command::auto_battle:
            app.btl_auto_flg_keep = true;
            app.selBtlBk = 0;
            return;
        case menu_command::repeat:
            return repeat_last_command(app, actor);
        default:
            return enter_phase(app, battle_phase::skill_list);
    }
}

/// Whether the menu has finished sliding in. Without screens, as in tests of the rules, there is
/// nothing to wait for.
bool is_menu_ready(GameLib& app) {
    if (!Bridge::IsActive(app)) return true;
    return Bridge::IsContainPrefab(app, EPrefab::Btl00_TOP) && !app.isBtlCommandMove;
}

/// Puts the cursor for the next target on the first enemy, unless it already is on one.
void ensure_remembered_target(GameLib& app) {
    const bool has_remembered_target = app.com_set_selUse != -1;
    if (has_remembered_target) return;
    const int first = BtlEmyFastAreaTargetGet(app);
    if (IsBtlEnemy(app, first)) remember_target(app, first, app.btl_chr_area[first]);
}

}  // namespace

void BtlPlyCommandCtrl(GameLib& app) {
    const int actor = acting_battler(app);
    if (run_refusal(app)) return;
    app.btl_com_dat = command::undecided;
    app.btl_chr_flg[actor] &= ~battler_flag::last_action_flags;
    ensure_remembered_target(app);
    if (try_automatic_attack(app, actor)) return;
    app.btl_auto_flg = app.btl_auto_flg_keep;
    if (app.btl_auto_flg) return auto_brain_set(app, actor);
    if (!is_menu_ready(app)) {
        // Players who know the menu can already use it with keys while the buttons are sliding in.
        const bool is_sliding_in = Bridge::IsContainPrefab(app, EPrefab::Btl00_TOP);
        if (is_sliding_in && app.BtlComSel < 0) app.BtlComSel = command_from_keys(app);
        return;
    }
    const int command = selected_command(app);
    if (command >= 0) run_command(app, actor, command);
}

void buffer_early_directions(GameLib& app) {
    constexpr int kFrames = 30;
    if (app.buffered_direction_frames > 0) {
        --app.buffered_direction_frames;
        if (app.buffered_direction_frames == 0) app.buffered_directions.clear();
    }
    const bool has_key_focus = app.btl_pha == battle_phase::command && app.BtlComCur >= 0;
    const bool is_choosing_details =
        is_player_choosing(app) && app.btl_pha != battle_phase::command;
    const std::int64_t pressed = app.joyNowTrg & kDirections;
    if (!pressed || has_key_focus || is_choosing_details) return;
    app.buffered_directions.push_back(pressed);
    app.buffered_direction_frames = kFrames;
}

bool IsBtlCommandDraw(const GameLib& app) {
    const int actor = acting_battler(app);
    return IsBtlPlayer(app, actor) && !IsBtlBerserkerMode(app, actor) && !app.bcombo_ply_flg2 &&
           !(app.btl_chr_flg[actor] & battler_flag::skill_prepared);
}

std::string_view unavailable_reason(GameLib& app, int command) {
    const int actor = acting_battler(app);
    const bool is_in_front = app.btl_chr_area[actor] % kPartyAreas < kPartyColumns;
    switch (command) {
        case menu_command::change_row:
            return is_in_front && GetForwardChrValue(app) == 1 ? message::front_row_needs_somebody
                                                               : "";
        case menu_command::skill:
        case menu_command::break_skill:
        case menu_command::item:
            return IsBtlSkillLock(app, actor) ? message::sealed : "";
        case menu_command::escape:
            return app.normalBtlMode ? "" : message::no_running_away_now;
        case menu_command::formation:
            if (GetCharaID(app, actor) != 0) return message::only_leader_changes_formation;
            return BtlPlyStatusRockCountGet(app) ? message::isolated_friends_stay : "";
        default:
            return "";
    }
}

int GetBtlTopMakeData(GameLib& app, int idx, bool turn_init) {
    constexpr std::pair<int, int> kUnavailableFlags[] = {
        {menu_command::change_row, menu_flag::no_row_change},
        {menu_command::skill, menu_flag::no_skills},
        {menu_command::item, menu_flag::no_items},
        {menu_command::escape, menu_flag::no_escape},
        {menu_command::formation, menu_flag::no_formations},
    };
    constexpr int kCharacterBits = 0xf;
    const int character = GetCharaID(app, idx) & kCharacterBits;
    int flags = turn_init ? menu_flag::slides_in : 0;
    for (const auto& [command, flag] : kUnavailableFlags) {
        if (!unavailable_reason(app, command).empty()) flags |= flag;
    }
    return character | flags;
}

const List<int>& command_buttons(const GameLib& app) {
    return app.IsBtlUseJinkei ? GDAT::BtlCommandConvertTable2 : GDAT::BtlCommandConvertTable;
}

int GetBtlIdxChg(const GameLib& app, int command) {
    const auto& commands = command_buttons(app);
    const auto* found = std::ranges::find(commands, command);
    return found == commands.end() ? -1 : static_cast<int>(found - commands.begin());
}

}  // namespace seirinki
