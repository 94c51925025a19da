/*
 * Runs one frame of the party's turn in battle, as the current `btl_pha` demands: the command
 * menu, the item or skill list, the formation screen or the question about escaping. A command
 * arrives by touch or by keys, is checked for a reason against it, and then either acts at once or
 * opens a screen. Before a screen opens, the current phase is pushed on `ret_btl_pha`, and going
 * back pops it, so the two calls must stay paired. The menu sleeps behind a list and has to be
 * woken when the list closes. Berserk or summoned battlers, follow-ups and automatic battles skip
 * the menu.
 */
#include "core/party_commands.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "battle/actions/command_memory.h"
#include "battle/actions/isolation.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/auto/auto_battle.h"
#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/order_preview.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/battle_commands.h"
#include "input/keys.h"
#include "menu/battle_items.h"
#include "party/names.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/data/battle_commands.h"
#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"

namespace seirinki {
namespace {

using namespace XdGUI;

/// What the menu offers (`selBtl`), in the order of `btl_pha_tbl`.
namespace choice {
// The conversion tables, the touch menu (`BtlComSel`) and the memory of the last command deal in
// these same numbers, so an entry can't be moved here alone.
enum : int {
    attack,
    skill,
    break_skill,
    item,
    line_up,
    defend,
    formation,
    escape,
    automatic,
    repeat,
    speed,
};
}

constexpr int kRefusal = 0x1000000;  ///< in `btl_moji_flg`
constexpr int kCursorSound = 26, kConfirmSound = 27;

void play(GameLib& app, int sound) { snd_req_sub(app, sound, kChannelEffect); }

/// Leads back here when the player changes their mind.
void remember_phase(GameLib& app) {
    // `ret_btl_pha` is a stack of fixed size, and `ret_btl_pha_idx` is the next free slot. When it
    // is full, the newest entry is overwritten: with 4 slots and an index of 4, slot 3 is written
    // again and the index stays 4.
    auto& phases = app.ret_btl_pha;
    const int last = static_cast<int>(phases.size()) - 1;
    phases[std::min(app.ret_btl_pha_idx, last)] = app.btl_pha;
    app.ret_btl_pha_idx = std::min(app.ret_btl_pha_idx, last) + 1;
}
// Pops the phase that `remember_phase` pushed. At the bottom the index stays 0 and the first entry
// is used again. Both soft keys request label 0, and `not_flip_cnt` holds back the `sysTim` clock
// while it is set.
void go_back(GameLib& app) {
    app.ret_btl_pha_idx = std::max(0, app.ret_btl_pha_idx - 1);
    app.btl_pha = app.ret_btl_pha[app.ret_btl_pha_idx];
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.not_flip_cnt = 1;
}

/// The menu of commands makes room for a list, or comes back.
void hide_menu(GameLib& app) {
    // The menu is put to sleep, not ended, so that `show_menu` can wake the same one.
    Bridge::XdGUISleepPrefab(app, EPrefab::Btl00_TOP);
    Bridge::SendCommand(app, ECommand::BtlHeaderActive, EPrefab::Btl00_BASE, 0);
}
void show_menu(GameLib& app) {
    Bridge::XdGUIWakeupPrefab(app, EPrefab::Btl00_TOP);
    Bridge::SendCommand(app, ECommand::BtlHeaderActive, EPrefab::Btl00_BASE, 1);
}

/// Why a command can't be given now, or nothing.
std::string_view reason_against(const GameLib& app, int command) {
    const int actor = acting_battler(app);
    // The front row has the lowest area numbers on the party's side, so an area below
    // `kPartyColumns` is in front. Its last member can't step back.
    const bool in_front = app.btl_chr_area[actor] % kPartyAreas < kPartyColumns;
    switch (command) {
        case choice::line_up:
            return in_front && GetForwardChrValue(app) == 1
                       ? "前列のキャラが0人になるので使用できません"
                       : "";
        case choice::escape:
            return app.normalBtlMode ? "" : "今、逃げ出すわけにはいかない";
        case choice::formation:
            // Only character 0 may change the formation. The placeholder in the text is still raw
            // here; `refuse` passes it through `get_pname_chg`.
            if (GetCharaID(app, actor) != 0) return "%P0しか変更できません";
            return BtlPlyStatusRockCountGet(app) ? "隔離状態のキャラがいるため変更できません" : "";
        default:
            return "";
    }
}

// Starts a refusal that `reads_refusal` then counts down. The phase and the chosen command aren't
// touched, so the menu goes on as before once the message is gone.
void refuse(GameLib& app, std::string_view reason) {
    constexpr int kFrames = 60;
    play(app, kConfirmSound);
    BtlMessageReq(app, get_pname_chg(app, reason), {}, kFrames);
    app.btl_moji_flg |= kRefusal;
    app.btlCountTime = kFrames;
}

/// A refusal stands for a moment, or until a key is pressed.
bool reads_refusal(GameLib& app) {
    // Returns true even in the frame in which the refusal ends, and takes the key press away, so
    // that the key that closes the message doesn't also give a command. The countdown follows the
    // battle speed: 60 with a step of 2 lasts 30 calls.
    if (!(app.btl_moji_flg & kRefusal)) return false;
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - speed_step(app)));
    if (app.joyTrg) {
        app.btlCountTime = 0;
        app.joyTrg = 0;
        app.moji_time = 1;
        BtlMessageClear(app);
    }
    if (!app.btlCountTime) app.btl_moji_flg &= ~kRefusal;
    return true;
}

// `target` is the number of a battler, which is kept as it is in `Attack_Target`, while the attack
// data gets the area where that battler stands.
void attack_somebody(GameLib& app, int target) {
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

/// Follow-ups, companions and whoever is out of control aren't asked.
bool acts_unasked(GameLib& app, int actor) {
    // The flag is taken, so a follow-up happens once per request. Enemies are numbered from
    // `btl_ply_max`: with 5 party slots and a `btl_chr_max` of 8, the remainder 0 to 2 gives
    // battler 5 to 7. There must be at least one enemy slot, or the remainder would divide by
    // zero. A dead pick is then exchanged for another.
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

// Goes through 1, 2, 3 and back to 1, and keeps the former speed in `old_ply_speed`. It doesn't
// use up the turn: the phase stays, and the player can still give a command.
void change_speed(GameLib& app) {
    constexpr float kFastest = 3;
    gameSystem& sys = *app.sys;
    play(app, kConfirmSound);
    sys.old_ply_speed = sys.ply_speed;
    sys.ply_speed = sys.ply_speed >= kFastest ? 1 : sys.ply_speed + 1;
}

/// With keys and pads a cursor goes through the buttons; the confirm key presses one.
int command_by_keys(GameLib& app) {
    const auto& buttons =
        app.IsBtlUseJinkei ? GDAT::BtlCommandConvertTable2 : GDAT::BtlCommandConvertTable;
    // Without key input no button is marked, so the cursor stays at -1.
    app.BtlComCur = -1;
    if (!Bridge::IsKeyInput(app)) return -1;
    int button = std::max(0, GetBtlIdxChg(app, app.selBtlBk));
    // A direction still held from walking doesn't count.
    if (!(app.joyOld & kDirections)) app.commandWait = 0;
    if (!app.commandWait && app.joyTrg & kDirections) {
        const int step = app.joyTrg & (kUp | kLeft) ? 1 : -1;  // the table lists them upwards
        // The size is added before the remainder so that a step down from the first button wraps
        // around: with 10 buttons, (0 - 1 + 10) % 10 = 9.
        button = (button + step + buttons.size()) % buttons.size();
        app.selBtlBk = buttons[button];
        play(app, kCursorSound);
    }
    app.BtlComCur = button;
    // The cursor moves before the confirm key is looked at, so pressing both in one frame gives
    // the command that the cursor has just reached.
    return app.joyTrg & kSelect ? buttons[button] : -1;
}

/// The command that was chosen in this frame, or -1.
int chosen_command(GameLib& app) {
    // A touch is taken out of `BtlComSel`, so it counts once, and it wins over the keys, which
    // aren't read in that frame.
    const int touched = std::exchange(app.BtlComSel, -1);
    return touched >= 0 ? touched : command_by_keys(app);
}

void aim_attack(GameLib& app) {
    app.btl_com_dat = command::attack;
    app.area_check = 0;
    Bridge::XdGUISleepPrefab(app, EPrefab::Btl00_TOP);
    BtlFastTargetSet_2(app, true);
    app.btlTagRange = -1;
    const bool several = BtlLivingCountGet(app, Living::enemies) > 1;
    // The flag is only ever raised here. With one living enemy and the option off, it keeps its
    // value.
    if (several || get(app, place::option_choose_targets)) app.tap_key_select = true;
    app.btl_pha = battle_phase::choose_enemy;
}

// Clears the last choice before the list opens. The tab goes on layer 2 and the list on layer 1,
// the two layers that `leave_list` ends.
void open_items(GameLib& app) {
    app.SelSkillItemNum = -1;
    hide_menu(app);
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab, .layer = 2, .phase = 1001});
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu01_item,
                           .layer = 1,
                           .phase = ComposePhase(ItemPhase{.type = EItemView::Battle}),
                           .trans = ETransition::FadeLayer,
                           .cname = "BattleItems"});
    app.btl_pha = battle_phase::item_list;
}

void open_skills(GameLib& app, bool break_skills) {
    constexpr int kBreakTab = 6;
    const int character = GetCharaID(app, acting_battler(app));
    // `choose_skill` takes any number from 0 up as a choice, so a leftover one would be used as
    // soon as the list opened.
    app.SelSkillItemNum = app.SelectSkillNum = -1;
    hide_menu(app);
    if (!break_skills) {
        Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                                 .layer = 2,
                                 .phase = Tab::ComTab2Int({}),
                                 .cname = "Btl_SkillTab"});
    }
    Bridge::XdGUIAdd(
        app, {.screen = EPrefab::Menu02_skill,
              .layer = 1,
              .phase = ComposePhase(SkillPhase{
                  .charId = character, .type = break_skills ? kBreakTab : 0, .isBattle = true}),
              .cname = "Btl_Skill"});
    app.btl_pha = battle_phase::skill_list;
}

void open_formations(GameLib& app) {
    hide_menu(app);
    // Areas and rows are copied before the screen can change them, because `cancel_formation` puts
    // them back. The formation type isn't copied: it must keep its old value in `btl_jinkei_type`
    // until the new one is confirmed.
    app.btl_chr_keep_area = app.btl_chr_area;
    app.btl_chr_tairetu_keep = app.btl_chr_tairetu;
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu09_Jinkei,
                           .layer = 1,
                           .param = {app.btl_jinkei_type},
                           .cname = "Btl_Jinkei"});
    app.btl_pha = battle_phase::formation;
}

// Needs neither a target nor a list, so no phase is remembered and the action is over at once. The
// command is recorded so that `repeat` can find it.
void defend(GameLib& app, int actor) {
    BtlActionDefense(app);
    SemAutoDataSet(app, actor, {.command = choice::defend});
    app.btl_pha = battle_phase::action_over;
}

/// The same as last time, as far as that is possible.
void repeat(GameLib& app, int actor) {
    // `selBtl` gets the command that is really repeated instead of `choice::repeat`. A skill that
    // can be used starts without its list, and one that can't opens the list. An item has to be
    // chosen anew, and whatever is left becomes an attack. Except for defending, the phase is
    // remembered first, since the player can still go back.
    const LastCommand last = last_command_of(app, actor);
    app.selBtl = last.command;
    if (last.command == choice::defend) return defend(app, actor);
    const bool skill = last.command == choice::skill || last.command == choice::break_skill;
    if (skill && IsBtlSelectSkillUse(app, last.choice)) {
        remember_phase(app);
        hide_menu(app);
        return BtlSkillUseInit(app, last.choice);
    }
    remember_phase(app);
    if (skill) return open_skills(app, last.command == choice::break_skill);
    if (last.command == choice::item) return open_items(app);
    aim_attack(app);
}

/// Whether the screen that the command leads to exists.
bool is_there(GameLib& app, int command) {
    return command != choice::formation || Bridge::has_screen(app, EPrefab::Menu09_Jinkei);
}

void give_command(GameLib& app, int actor, int command) {
    // Changing the speed and refusing come before anything is stored, so that neither moves the
    // cursor nor replaces the last choice.
    if (command == choice::speed) return change_speed(app);
    if (const auto reason = reason_against(app, command); !reason.empty()) {
        return refuse(app, reason);
    }
    play(app, kConfirmSound);
    if (!is_there(app, command)) return;
    BtlMessageClear(app);
    app.btlCountTime = 0;
    app.selBtl = app.selBtlBk = command;
    // Also switches the flag off again when any other command is given.
    app.SemiAutoFlg = command == choice::repeat;
    switch (command) {
        case choice::line_up:
            BtlTaireruChange(app, actor);
            app.btl_pha = battle_phase::line_up;
            return;
        case choice::defend:
            return defend(app, actor);
        case choice::automatic:
            // Takes effect in the next frame, when `ask_for_command` copies this flag to
            // `btl_auto_flg` and ends the menu. The cursor returns to the attack button.
            app.btl_auto_flg_keep = true;
            app.selBtlBk = 0;
            return;
        case choice::repeat:
            return repeat(app, actor);
        default:
            break;
    }
    // The commands handled above either can't be taken back or, like `repeat`, remember the phase
    // themselves. Remembering it earlier would push it twice.
    remember_phase(app);
    switch (command) {
        case choice::attack:
            return aim_attack(app);
        case choice::item:
            return open_items(app);
        case choice::formation:
            return open_formations(app);
        case choice::escape:
            app.genFlg = 0;
            app.btl_com_dat = command::escape;
            app.btl_pha = battle_phase::escape_question;
            return;
        default:
            return open_skills(app, command == choice::break_skill);
    }
}

// The order matters: a refusal is read to its end first, then those who can't be asked act, then
// the automatic battle chooses, and only then is the menu built or read.
void ask_for_command(GameLib& app) {
    constexpr int kOfLastAction = 0xd963f, kAsked = 8;
    const int actor = acting_battler(app);
    if (app.btl_kakuri_end_flg) BtlChrKakuriEndCtrl(app, actor);
    if (reads_refusal(app)) return;
    app.btl_com_dat = kAsked;
    app.btl_chr_flg[actor] &= ~kOfLastAction;
    if (acts_unasked(app, actor)) return;
    app.btl_auto_flg = app.btl_auto_flg_keep;
    if (app.btl_auto_flg) {
        Bridge::XdGUIEndPrefab(app, EPrefab::Btl00_TOP);
        return auto_brain_set(app, actor);
    }
    if (!Bridge::IsContainPrefab(app, EPrefab::Btl00_TOP)) {
        // The menu is built in one frame and read in a later one, once `isBtlCommandMove` has been
        // cleared. `commandWait` makes the cursor ignore a direction until all directions have
        // been let go.
        app.isBtlCommandMove = true;
        app.commandWait = 1;
        Bridge::SendCommand(app, ECommand::BtlHeaderActive, EPrefab::Btl00_BASE, 1);
        Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl00_TOP,
                               .layer = 0,
                               .phase = GetBtlTopMakeData(app, actor, true)});
        return;
    }
    if (app.isBtlCommandMove) return;
    const int command = chosen_command(app);
    if (command >= 0) give_command(app, actor, command);
}

/// Closes a list without a choice.
void leave_list(GameLib& app) {
    // Rebuilds the order of turns and takes back the actor's prepared mark before the phase is
    // popped, so that the menu starts from the state before the list.
    play(app, kConfirmSound);
    for (const int layer : {2, 1}) Bridge::XdGUIEndLayer(app, layer);
    show_menu(app);
    BtlActOrderTblSet(app, true);
    BtlActTblCopy(app);
    app.btl_chr_flg[acting_battler(app)] &= ~mark::prepared;
    app.selectSkillIdx = 0;
    go_back(app);
}

bool asks_back(const GameLib& app) { return app.joyOldOffTrg & (kSoft1 | kSoft2); }

void choose_item(GameLib& app) {
    static constexpr BattleItemRules kRules{
        .IsBtlItemUseOK = IsBtlItemUseOK,
        .BtlGetItemTarget = BtlGetItemTarget,
        .BtlFastTargetSet = [](GameLib& game, int side,
                               int range) { BtlFastTargetSet(game, side != 0, range); },
        .TargetAreaEfectRset = [](GameLib&, int) {},
        .living_enemies =
            [](const GameLib& game) { return BtlLivingCountGet(game, Living::enemies); },
        .BtlActChgItemTempSet = BtlActChgItemTempSet,
    };
    // Requested anew in each frame, because the request is reset to -1 once the label has been
    // updated.
    app.sftKeyChg = 2;
    if (asks_back(app)) return leave_list(app);
    menu_item_ctrl(app, kRules);
}

void choose_skill(GameLib& app) {
    app.sftKeyChg = 2;
    if (asks_back(app)) return leave_list(app);
    // Takes the choice, so that a skill is tried once. If it can't be used, the error code is kept
    // and the list stays open.
    const int skill = std::exchange(app.SelSkillItemNum, -1);
    if (skill < 0) return;
    if (!IsBtlSelectSkillUse(app, skill)) {
        app.skl_use_err_code_keep = app.skl_use_err_code;
        return;
    }
    play(app, kConfirmSound);
    BtlSkillCursorSave(app, acting_battler(app), skill);
    // The lists sleep here instead of being ended as in `leave_list`.
    for (const int layer : {2, 1}) Bridge::XdGUISleep(app, layer);
    BtlSkillUseInit(app, skill);
}

/// Everybody goes back to where they stood.
void cancel_formation(GameLib& app) {
    play(app, kConfirmSound);
    const int before = app.btl_jinkei_type;
    BtlJinkeiChange(app, before);
    // Rows and areas are written after `BtlJinkeiChange`, so that the kept ones have the last word
    // over any places it assigns. The position is the row: with 3 columns, area 4 gives 4 / 3 = 1.
    app.btl_chr_tairetu = app.btl_chr_tairetu_keep;
    for (int slot = 0; slot < kPartyBattlers; ++slot) {
        app.btl_chr_area[slot] = app.btl_chr_keep_area[slot];
        app.btl_chr_pos[slot] =
            static_cast<std::int16_t>(app.btl_chr_keep_area[slot] / kPartyColumns);
    }
    Bridge::XdGUIEndLayer(app, 1);
    show_menu(app);
    go_back(app);
}

/// No stands first.
void ask_to_escape(GameLib& app) {
    constexpr int kNo = 4, kYes = 5;
    app.sftKeyChg = 2;
    const auto touched = [&](int key) { return app.joyOldOffTrg & key_bits(KEY_DIR_0 + key); };
    const bool confirms = app.joyTrg & kSelect;
    // `genFlg` is the cursor, with 0 for no. A touch on yes counts wherever the cursor is, while
    // the confirm key needs it on yes and otherwise declines. With two answers, left and right
    // both just flip it.
    if (touched(kYes) || (confirms && app.genFlg)) {
        play(app, kConfirmSound);
        app.sftKeyChg = app.sftKeyChg2 = 0;
        app.btl_pha = battle_phase::escape;
    } else if (touched(kNo) || confirms || (app.joyTrg & (kSoft1 | kSoft2))) {
        play(app, kConfirmSound);
        go_back(app);
    } else if (app.joyTrg & (kLeft | kRight)) {
        play(app, kCursorSound);
        app.genFlg = !app.genFlg;
    }
}

}  // namespace

void ask_party(GameLib& app) {
    switch (app.btl_pha) {
        case battle_phase::item_list:
            return choose_item(app);
        case battle_phase::skill_list:
            return choose_skill(app);
        case battle_phase::formation:
            app.sftKeyChg = 2;
            // Only going back is handled here; without it the phase stays as it is.
            return asks_back(app) ? cancel_formation(app) : void();
        case battle_phase::escape_question:
            return ask_to_escape(app);
        default:
            return ask_for_command(app);
    }
}

}  // namespace seirinki
