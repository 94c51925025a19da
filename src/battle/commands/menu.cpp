#include "battle/commands/menu.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "battle/actions/command_memory.h"
#include "battle/actions/living.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_use.h"
#include "battle/auto/auto_battle.h"
#include "battle/commands/lists.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "common/random.h"
#include "data/tables/battle_commands.h"
#include "input/keys.h"
#include "input/masks.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

using namespace XdGUI;

void play(GameLib& app, int number) { snd_req_sub(app, number, kChannelEffect); }

void refuse(GameLib& app, std::string_view reason) {
    constexpr int kFrames = 60;
    play(app, sound::confirm);
    BtlMessageReq(app, get_pname_chg(app, reason), {}, kFrames);
    app.btl_moji_flg |= message_mark::refusal;
    app.btlCountTime = kFrames;
}

/// Whether the reason for a refused command is being shown. It disappears after a short time, or
/// when a key is pressed.
bool reads_refusal(GameLib& app) {
    if (!(app.btl_moji_flg & message_mark::refusal)) return false;
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - speed_step(app)));
    if (app.joyTrg) {
        app.btlCountTime = 0;
        app.joyTrg = 0;
        app.moji_time = 1;
        BtlMessageClear(app);
    }
    if (!app.btlCountTime) app.btl_moji_flg &= ~message_mark::refusal;
    return true;
}

void attack_somebody(GameLib& app, int target) {
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

/// Makes a battler attack without asking the player: in a follow-up attack, or if the battler is a
/// companion or out of control. Returns false if the player has to choose.
bool acts_unasked(GameLib& app, int actor) {
    if (std::exchange(app.isNorAtkTuigeki, false)) {
        const int enemies = app.btl_chr_max - app.btl_ply_max;
        const int anybody = app.btl_ply_max + srnd(app) % enemies;
        attack_somebody(app, BtlChangeDeathTarget(app, anybody, Instead::random));
        return true;
    }
    if (!IsBtlBerserkerMode(app, actor) && !is_summoned(app, actor)) return false;
    attack_somebody(app, BtlEmyFastAreaTargetGet(app));
    return true;
}

void change_speed(GameLib& app) {
    constexpr float kFastest = 3;
    gameSystem& sys = *app.sys;
    play(app, sound::confirm);
    sys.ply_speed = sys.ply_speed >= kFastest ? 1 : sys.ply_speed + 1;
    sys.old_ply_speed = sys.ply_speed;
    set(app, place::option_battle_speed, static_cast<int>(sys.ply_speed) - 1);
}

/// Returns the button that a direction key leads to. The buttons are numbered from bottom to top:
/// first the actions on the right, then the four on the left. Up and down wrap around within a
/// column, left and right switch to the other column.
int button_beside(int button, int buttons, std::int64_t keys, bool held) {
    constexpr int kOnTheLeft = 4;
    const int actions = buttons - kOnTheLeft;
    const bool left = button >= actions;
    if (!(keys & (kLeft | kRight))) {
        const int first = left ? actions : 0, rows = left ? kOnTheLeft : actions;
        return first + next_place(button - first, keys & kUp ? 1 : -1, rows, held);
    }
    if (held) return button;  // only two columns, so holding the key does nothing
    if (left) return actions - (buttons - button);
    return buttons - std::min(actions - button, kOnTheLeft);
}

/// Whether a command is carried out immediately, without another choice.
bool acts_at_once(const GameLib& app, int command) {
    if (command == choice::attack) return BtlLivingCountGet(app, Living::enemies) < 2;
    return command != choice::skill && command != choice::break_skill && command != choice::item;
}

/// Returns the command that was chosen by keyboard or gamepad, or -1. Arrow keys move a cursor over
/// the buttons, and the confirm key presses the selected one. The first key press shows the cursor
/// and also takes effect, unless it would use up the turn immediately.
int command_by_keys(GameLib& app) {
    const auto& buttons = command_buttons(app);
    app.BtlComCur = -1;
    const bool seen = Bridge::IsKeyInput(app);
    if (!seen && !(app.joyTrg & (kDirections | kSelect))) return -1;
    int button = std::max(0, GetBtlIdxChg(app, app.selBtlBk));
    const auto move = [&](std::int64_t keys, bool held) {
        const int beside = button_beside(button, buttons.size(), keys, held);
        if (std::exchange(button, beside) == beside) return;
        app.selBtlBk = buttons[button];
        play(app, sound::cursor);
    };
    for (const std::int64_t keys : std::exchange(app.early_directions, {})) move(keys, false);
    // Ignore a direction key that is still held down from earlier.
    if (!(app.joyOld & kDirections) || app.joyNowTrg & kDirections) app.commandWait = 0;
    if (!app.commandWait && app.joyCnt & kDirections) move(app.joyCnt, only_held(app));
    app.BtlComCur = button;
    const bool pressed = app.joyTrg & kSelect && (seen || !acts_at_once(app, buttons[button]));
    return pressed ? buttons[button] : -1;
}

/// Returns the command that was chosen in this frame, or -1.
int chosen_command(GameLib& app) {
    const int touched = std::exchange(app.BtlComSel, -1);
    return touched >= 0 ? touched : command_by_keys(app);
}

void aim_attack(GameLib& app) {
    go_on_to(app, battle_phase::choose_enemy);
    app.btl_com_dat = command::attack;
    app.area_check = 0;
    BtlFastTargetSet_2(app, true);
    app.btlTagRange = -1;
    const bool several = BtlLivingCountGet(app, Living::enemies) > 1;
    if (several || get(app, place::option_choose_targets)) app.tap_key_select = true;
}

void defend(GameLib& app, int actor) {
    BtlActionDefense(app);
    SemAutoDataSet(app, actor, {.command = choice::defend});
    app.btl_pha = battle_phase::action_over;
}

/// Repeats the member's last command: continues with choosing the target or, if the same skill or
/// item can't be used now, opens its list.
void repeat(GameLib& app, int actor) {
    const LastCommand last = last_command_of(app, actor);
    app.selBtl = last.command;
    switch (last.command) {
        case choice::defend:
            return defend(app, actor);
        case choice::item:
            go_on_to(app, battle_phase::item_list);
            return btl_use_item(app, last.choice);
        case choice::skill:
        case choice::break_skill:
            go_on_to(app, battle_phase::skill_list);
            // The skill may have come from a ring that another member is wearing now.
            if (!skill_usable(app, GetCharaID(app, actor), last.choice) ||
                is_dearer_now(app, actor, last.choice))
                return;
            return btl_use_skill(app, last.choice);
        default:
            return aim_attack(app);
    }
}

/// Returns false if a command needs a screen that the game doesn't have. Only the command for
/// formations opens a screen of its own.
bool is_there(GameLib& app, int command) {
    return command != choice::formation || Bridge::has_screen(app, EPrefab::Menu09_Jinkei);
}

void give_command(GameLib& app, int actor, int command) {
    if (command == choice::speed) return change_speed(app);
    const int meant = command == choice::repeat ? last_command_of(app, actor).command : command;
    if (const auto reason = reason_against(app, meant); !reason.empty()) {
        return refuse(app, reason);
    }
    play(app, sound::confirm);
    if (!is_there(app, command)) return;
    BtlMessageClear(app);
    app.btlCountTime = 0;
    app.selBtl = app.selBtlBk = command;
    app.SemiAutoFlg = command == choice::repeat;
    app.SelSkillItemNum = -1;
    switch (command) {
        case choice::attack:
            return aim_attack(app);
        case choice::item:
            return go_on_to(app, battle_phase::item_list);
        case choice::line_up:
            BtlTaireruChange(app, actor);
            return go_on_to(app, battle_phase::line_up);
        case choice::defend:
            return defend(app, actor);
        case choice::formation:
            keep_formation(app);
            return go_on_to(app, battle_phase::formation);
        case choice::escape:
            app.genFlg = 0;
            app.btl_com_dat = command::escape;
            return go_on_to(app, battle_phase::escape_question);
        case choice::automatic:
            app.btl_auto_flg_keep = true;
            app.selBtlBk = 0;
            return;
        case choice::repeat:
            return repeat(app, actor);
        default:
            return go_on_to(app, battle_phase::skill_list);
    }
}

/// Whether the menu has finished sliding in. Without screens, as in tests of the rules, there is
/// nothing to wait for.
bool menu_is_ready(GameLib& app) {
    if (!Bridge::IsActive(app)) return true;
    return Bridge::IsContainPrefab(app, EPrefab::Btl00_TOP) && !app.isBtlCommandMove;
}

}  // namespace

void BtlPlyCommandCtrl(GameLib& app) {
    constexpr int kAsked = 8;
    const int actor = acting_battler(app);
    if (reads_refusal(app)) return;
    app.btl_com_dat = kAsked;
    app.btl_chr_flg[actor] &= ~mark::of_last_action;
    if (app.com_set_selUse == -1) {
        const int first = BtlEmyFastAreaTargetGet(app);
        if (IsBtlEnemy(app, first)) remember_aim(app, first, app.btl_chr_area[first]);
    }
    if (acts_unasked(app, actor)) return;
    app.btl_auto_flg = app.btl_auto_flg_keep;
    if (app.btl_auto_flg) return auto_brain_set(app, actor);
    if (!menu_is_ready(app)) {
        // Players who know the menu can already use it with keys while the buttons are sliding in.
        const bool slides = Bridge::IsContainPrefab(app, EPrefab::Btl00_TOP);
        if (slides && app.BtlComSel < 0) app.BtlComSel = command_by_keys(app);
        return;
    }
    const int command = chosen_command(app);
    if (command >= 0) give_command(app, actor, command);
}

void keep_early_directions(GameLib& app) {
    constexpr int kFrames = 30;
    if (app.early_frames && --app.early_frames == 0) app.early_directions.clear();
    const bool menu_takes_keys = app.btl_pha == battle_phase::command && app.BtlComCur >= 0;
    const std::int64_t pressed = app.joyNowTrg & kDirections;
    if (!pressed || menu_takes_keys || (is_asked(app) && app.btl_pha != battle_phase::command))
        return;
    app.early_directions.push_back(pressed);
    app.early_frames = kFrames;
}

bool IsBtlCommandDraw(const GameLib& app) {
    const int actor = acting_battler(app);
    return IsBtlPlayer(app, actor) && !IsBtlBerserkerMode(app, actor) && !app.bcombo_ply_flg2 &&
           !(app.btl_chr_flg[actor] & mark::prepared);
}

std::string_view reason_against(GameLib& app, int command) {
    const int actor = acting_battler(app);
    const bool in_front = app.btl_chr_area[actor] % kPartyAreas < kPartyColumns;
    switch (command) {
        case choice::line_up:
            return in_front && GetForwardChrValue(app) == 1 ? say::front_row_needs_somebody : "";
        case choice::skill:
        case choice::break_skill:
        case choice::item:
            return IsBtlSkillLock(app, actor) ? say::sealed : "";
        case choice::escape:
            return app.normalBtlMode ? "" : say::no_running_away_now;
        case choice::formation:
            if (GetCharaID(app, actor) != 0) return say::only_leader_changes_formation;
            return BtlPlyStatusRockCountGet(app) ? say::isolated_friends_stay : "";
        default:
            return "";
    }
}

int GetBtlTopMakeData(GameLib& app, int idx, bool turn_init) {
    constexpr std::pair<int, int> kLocks[] = {
        {choice::line_up, command_menu::no_line_up},      {choice::skill, command_menu::no_skills},
        {choice::item, command_menu::no_items},           {choice::escape, command_menu::no_escape},
        {choice::formation, command_menu::no_formations},
    };
    int phase = GetCharaID(app, idx) & 0xf;
    if (turn_init) phase |= command_menu::slides_in;
    for (const auto& [command, lock] : kLocks) {
        if (!reason_against(app, command).empty()) phase |= lock;
    }
    return phase;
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
