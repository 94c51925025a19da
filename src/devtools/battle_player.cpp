/*
 * Drives battles for the automatic player, either by bending them towards a fixed result or by
 * playing them out through input and the game's automatic mode. Forced battles and requested
 * skills work by swapping the game's command handler, `BtlPlyCommandCtrl`, for a function from the
 * anonymous namespace and putting the old one back afterwards. Fair battles leave that handler
 * alone: `fight_fairly` repeats `choose_tactics` and `act_in_battle`, and deals with defeats in
 * between. The waiting loops advance the game and count down to a limit, and `fail` reports most
 * of the limits that run out. The remaining functions bring the game back to the map after a
 * battle or conversation, and heal the party there.
 */
#include "devtools/battle_player.h"

#include <string>
#include <utility>

#include "activities/shop.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/status_reset.h"
#include "battle/auto/auto_battle.h"
#include "battle/auto/party_needs.h"
#include "battle/commands/menu.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "data/tables/auto_battle.h"
#include "data/tables/battle_items.h"
#include "devtools/play_pathfinding.h"
#include "devtools/simulated_input.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "effects/skill_visuals.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/tactics.h"
#include "platform/saves.h"
#include "render/render_state.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "ui/data/item_use.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

BattlerIndex first_enemy(const GameLib& app) { return BtlEmyFastAreaTargetGet(app); }

bool is_tutorial_open(const GameLib& app) { return app.isBtlChartDraw; }

void close_command_menu(GameLib& app) {
    XdGUI::Bridge::XdGUIEndPrefab(app, XdGUI::EPrefab::Btl00_TOP);
}

/// Makes the acting party member attack the first enemy.
void attack_first_enemy(GameLib& app) {
    const int target = first_enemy(app);
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

// Passes the turn without hurting anyone, so that a forced defeat isn't delayed by the party's own
// attacks. It moves `btl_pha` on itself, because it stands in for the handler that would otherwise
// react to the player's choice.
void only_defend(GameLib& app) {
    BtlActionDefense(app);
    app.btl_pha = battle_phase::after_effects;
}

/// The skill or item that the next party member uses.
struct RequestedAction {
    bool is_item = false;
    int id = -1;
};
// The command handler receives nothing but the `GameLib`, so `use_skill_or_item` passes the action
// on through this variable. It must be set before `use_requested_action` is installed.
RequestedAction requested_action;

// Compares the name with the names that the game displays, so the spelling must match exactly.
// Skills are searched first: if a skill and an item share a name, the skill is returned.
RequestedAction find_action(const std::string& name) {
    for (int skill = 0; skill < GDAT::skill_data_tbl.size(); ++skill) {
        if (GetSkillName(skill) == name) return {.is_item = false, .id = skill};
    }
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        if (GetItemName(item) == name) return {.is_item = true, .id = item};
    }
    fail("there is no skill or item called " + name);
}

/// Uses the skill or item in `requested_action`. If the rules don't allow it, nothing happens in
/// this turn.
void use_requested_action(GameLib& app) {
    const auto [is_item, id] = requested_action;
    // Support actions are aimed at the acting member itself, and attacks at the first enemy. The
    // two tests have opposite senses: one recognises attack items, the other support skills, hence
    // the negation for items.
    const bool is_support = is_item ? !IsBtlAtkItem(id) : IsSupportTypeSkill(id);
    app.Attack_Target = is_support ? acting_battler(app) : first_enemy(app);
    const int area = app.btl_chr_area[static_cast<std::size_t>(app.Attack_Target)];
    constexpr int kListIndex = 0;  // the list only needs to contain the requested action
    // Both functions below expect a position in this list instead of an id, and skills use the
    // same list as items. The entry must therefore be written before either call.
    app.have_item_list[kListIndex] = static_cast<std::int16_t>(id);
    if (is_item) return BtlItemUseDataSet(app, kListIndex, area);
    BtlSkillUseDataSet(app, kListIndex, area);
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = 0;
}

/// Restores the HP of one side and sets the HP of the other side to 1.
void force_advantage(GameLib& app, bool party_wins) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        int& hp = app.btl_chr_hp[idx];
        // Battlers with 0 HP are left alone, so nobody is revived and the losing side keeps
        // shrinking. For a victory, an enemy gives true == true and drops to 1 HP, while a member
        // gives false == true and gets the maximum. For a defeat, `party_wins` is false and the
        // two cases swap.
        if (hp > 0) hp = IsBtlEnemy(app, idx) == party_wins ? 1 : app.btl_chr_hp_max[idx];
        app.btl_chr_hp_write[idx] = hp;  // the displayed HP
    }
}

}  // namespace

// Brings the battle to the given result by adjusting everyone's HP before each frame, while the
// replaced handler makes the party attack or defend. The battle still runs through its normal
// phases, and the function returns once `in_battle` is false.
void BattlePlayer::force_result(BattleResult result) {
    const bool party_wins = result == BattleResult::victory;

    skip_messages();
    constexpr bool kIsForced = true;
    statistics_.count_battle(kIsForced);
    wait_for_battle();
    // Close the tutorial first, because it can't be closed later.
    for (int left = kFramesPerMinute; is_tutorial_open(app_); --left) {
        if (left == 0) fail("the battle's tutorial page can't be closed");
        confirm();
    }
    auto& command = app_.sys->BtlPlyCommandCtrl;
    const auto before = std::exchange(command, party_wins ? attack_first_enemy : only_defend);
    // The replacement handlers decide without the menu, so one that is already open has to be
    // closed here.
    close_command_menu(app_);
    for (int left = 5 * kFramesPerMinute; in_battle(); --left) {
        const bool running = app_.gamPha == kPhaseBattle;
        const bool is_over = app_.btl_pha == battle_phase::victory ||
                             app_.btl_pha == battle_phase::defeat ||
                             app_.btl_pha == battle_phase::result;
        if (left == 0) {
            // `fail` throws, so the old handler must be put back first. Otherwise the replacement
            // would go on choosing the party's commands after the error.
            command = before;
            fail("the battle is still running after five minutes");
        }
        // Once the result is decided, HP is no longer adjusted and the remaining pages are
        // confirmed instead. Each confirmation also uses up one step of the limit.
        if (running && is_over) {
            confirm();
            continue;
        }
        if (running) force_advantage(app_, party_wins);
        run_frame();
    }
    command = before;
}

// Makes the next party member who gets a turn use the named skill or item. An unknown name fails
// at once, before any frame has run.
void BattlePlayer::use_skill_or_item(const std::string& name) {
    constexpr int kFullGauge = 100;
    requested_action = find_action(name);
    const auto is_ready = [&] { return app_.gamPha == kPhaseBattle && IsBtlChrActionTurn(app_); };
    for (int left = kFramesPerMinute; !is_ready() || app_.btl_pha != battle_phase::command;
         --left) {
        if (left == 0) fail("no party member had a turn within a minute; is a battle running?");
        run_frame();
    }
    // Fills up the EP of all battlers and adds to the gauge of the party members, so that the
    // action isn't refused for lack of either.
    for (int idx = 0; idx < app_.btl_chr_max; ++idx) {
        app_.btl_chr_sp[idx] = app_.btl_chr_sp_max[idx];
        app_.btl_chr_sp_write[idx] = app_.btl_chr_sp[idx];  // the displayed EP
        if (IsBtlPlayer(app_, idx)) BtlBpAdd(app_, idx, kFullGauge);
    }
    close_command_menu(app_);
    auto& command = app_.sys->BtlPlyCommandCtrl;
    const auto before = std::exchange(command, use_requested_action);
    // Waits until the action has begun, then gives the following turns back to the normal handler.
    // Running out of time isn't an error here, because the rules may have refused the action.
    for (int left = kFramesPerMinute;
         left > 0 && app_.btlAction != action::skill && app_.btlAction != action::item; --left) {
        run_frame();
    }
    command = before;
}

// Plays one effect during a battle without carrying out an action. It waits for the command phase
// and checks that the effect's file exists before asking the library for its id.
void BattlePlayer::show_effect(const std::string& name, bool on_party) {
    for (int left = kFramesPerMinute;
         app_.gamPha != kPhaseBattle || app_.btl_pha != battle_phase::command; --left) {
        if (left == 0)
            fail("no battle has begun within a minute; --fight starts the game with one");
        run_frame();
    }
    if (machine_.resources.find("effects/" + name, ".effect").empty()) {
        fail("there is no effect called " + name);
    }
    constexpr int kFirstMember = 0;
    // Caster and target are on opposite sides: with `on_party`, the first enemy casts on member 0,
    // otherwise member 0 casts on the first enemy.
    const int enemy = first_enemy(app_), caster = on_party ? enemy : kFirstMember,
              target = on_party ? kFirstMember : enemy;
    BtlEffectRequestInit(app_, caster);
    request_effect_on(app_, target, {.effect_id = effect_library(app_)->id_of(name)});
}

// A waiting page of dialogue also ends the wait, because a scene may start as soon as the map
// appears and `can_act` would then stay false.
void BattlePlayer::wait_for_map() {
    for (int left = kFramesPerMinute; !can_act() && !is_page_waiting(); --left) {
        if (left == 0) fail("the map still hasn't appeared after a minute");
        run_frame();
    }
    wait_until_ready();
}

// Handles one obstacle per round, then looks again, since a battle or an answer can lead to more
// dialogue. It returns when nothing is left to handle or the staff roll begins, and gives up after
// 100 rounds.
void BattlePlayer::finish_conversation() {
    for (int left = 100;; --left) {
        if (left == 0) fail("the conversation never ends; its last page is:\n" + message_text());
        skip_messages();
        if (app_.gamPha == kPhaseStaffRoll) return;
        if (in_battle()) {
            win_battle();
        } else if (is_question_open()) {
            // Chooses the answer at the bottom: with three answers, this passes "3". The first
            // answer may only lead back to the same question.
            answer_question(std::to_string(answer_count(app_)));
        } else if (is_screen_open()) {
            press(rt::Key::escape);
        } else {
            return;
        }
    }
}

/// Sets the acting member's tactic before each turn, to imitate a player who chooses attacks by
/// hand. The healer heals; if a member is close to defeat, everyone also uses items. Otherwise the
/// members save their EP, unless `aggressive`.
void BattlePlayer::choose_tactics(bool aggressive) {
    constexpr int kHealer = 1, kHurtPercent = 50, kCriticalPercent = 40;
    constexpr int kOften = 0, kSeldom = 2;
    const int actor = acting_battler(app_);
    if (!IsBtlPlayer(app_, actor)) return;
    const int character = GetCharaID(app_, actor);
    // With a member at 45 percent of their HP, only the healer changes behaviour. At 35 percent,
    // or when someone is defeated, everyone may use items and the healer heals as well.
    const bool needs_items =
        find_defeated_member(app_) >= 0 || find_lowest_hp(app_, kCriticalPercent) >= 0;
    const bool needs_healing =
        character == kHealer && (needs_items || find_lowest_hp(app_, kHurtPercent) >= 0);
    const bool helps = needs_healing || needs_items;
    seirinki::set(app_, saved::tactics_type[character], kCustomTactic);
    const auto rate = [&](int kind, int rating) {
        seirinki::set(app_, saved::custom_tactics(kind, character), rating);
    };
    // If nobody needs help, exactly one kind of attack is rated `kOften`: the normal one when
    // saving EP, the energy attack when `aggressive`. While the actor helps, both are rated
    // `kSeldom`, so that healing and items come first.
    rate(tactic_action::attack, helps || aggressive ? kSeldom : kOften);
    rate(tactic_action::energy_attack, !helps && aggressive ? kOften : kSeldom);
    rate(tactic_action::energy_support, needs_healing ? kOften : kNeverRating);
    rate(tactic_action::item, needs_items ? kOften : kNeverRating);
}

// A story battle may already have been fought while an earlier step was carried out, in which case
// `fight_fairly` has set `skips_next_battle_step_`. This step then waits 60 frames for another
// battle and does nothing if none starts. Without the flag, it goes straight to `win_battle`.
void BattlePlayer::win_next_battle() {
    constexpr int kWaitFrames = 60;
    skip_messages();
    for (int i = 0; i < kWaitFrames && skips_next_battle_step_ && !in_battle(); ++i) run_frame();
    if (in_battle() || !skips_next_battle_step_) win_battle();
    // Cleared after the fight, not before it, so that a flag set during this step's own battle
    // doesn't make the next step skip one.
    skips_next_battle_step_ = false;
}

// Does one small thing per call, a key press or a frame, so that `fight_fairly` can check for
// defeat and update the tactics in between.
void BattlePlayer::act_in_battle(bool wants_to_escape) {
    if (app_.gamPha != kPhaseBattle) return run_frame();
    const bool is_over =
        app_.btl_pha == battle_phase::victory || app_.btl_pha == battle_phase::result;
    if (is_over || is_tutorial_open(app_)) return press(rt::Key::enter);
    if (app_.btl_pha == battle_phase::confirm_escape) {
        // If the cursor is still on "no", this call only moves it, and a later call confirms.
        const bool is_on_yes = app_.genFlg;  // the cursor starts on "no"
        return press(is_on_yes ? rt::Key::enter : rt::Key::right);
    }
    if (is_player_choosing(app_) && !app_.btl_auto_flg_keep) {
        // If the rules forbid escaping at the moment, `unavailable_reason` returns a text, and the
        // party fights on automatically instead.
        const bool escapes =
            wants_to_escape && unavailable_reason(app_, menu_command::escape).empty();
        // This has the same effect as a tap on the command.
        app_.BtlComSel = escapes ? menu_command::escape : menu_command::auto_battle;
    }
    run_frame();
}

// Fights with the party's real strength and changes its approach after each defeat. The first
// defeat leads to a retry with aggressive tactics, the second to a retry that also tries to escape
// unless it is a story battle, and the third to `give_up`. The limit of twenty minutes covers all
// attempts together.
void BattlePlayer::fight_fairly() {
    skip_messages();
    constexpr bool kIsForced = false;
    statistics_.count_battle(kIsForced);
    const bool is_story_battle = in_story_battle();
    if (is_story_battle) skips_next_battle_step_ = true;
    wait_for_battle();
    constexpr int kMaxDefeats = 3, kDefeatsBeforeEscape = 2;
    int defeats = 0;
    for (int left = 20 * kFramesPerMinute; in_battle() || app_.gamPha == kPhaseGameOver; --left) {
        if (left == 0) fail("the battle is still running after twenty minutes");
        if (app_.gamPha == kPhaseGameOver) {
            statistics_.count_defeat();
            ++defeats;
            if (defeats == kMaxDefeats) return give_up();
            choose_after_defeat(game_over_choice::retry);
            // The loop ends as soon as the game is neither in battle nor at the game over phase,
            // so the retried battle must have started before the condition is checked again.
            wait_for_battle();
        }
        if (app_.gamPha == kPhaseBattle) choose_tactics(is_story_battle || defeats > 0);
        const bool wants_to_escape = !is_story_battle && defeats >= kDefeatsBeforeEscape;
        act_in_battle(wants_to_escape);
    }
}

void BattlePlayer::give_up() {
    // Composed before the choice is made, because giving up may change the saved monster group and
    // the party's level.
    const std::string defeat = "the party lost against monster group " +
                               std::to_string(get(app_, saved::monster_group)) + " at level " +
                               std::to_string(party_level());
    choose_after_defeat(game_over_choice::give_up);
    for (int left = kFramesPerMinute; app_.gamPha == kPhaseGameOver; --left) {
        if (left == 0)
            fail("the party gave up after a defeat, but the game over screen doesn't close");
        run_frame();
    }
    // Battles that the party is allowed to lose end normally.
    if (in_battle()) return;
    wait_for_map();
    // Thrown only after the map or a page of dialogue has appeared, so whoever catches it can
    // continue playing or load a save.
    throw PartyDefeated(defeat);
}

// Returns at once if a battle is already running. The limit of 600 frames matches the ten seconds
// in the message at 60 frames per second.
void BattlePlayer::wait_for_battle() {
    constexpr int kMaxFrames = 600;
    for (int left = kMaxFrames; !in_battle(); --left) {
        if (left == 0) fail("no battle has started within ten seconds");
        run_frame();
    }
}

void BattlePlayer::choose_after_defeat(int choice) {
    // The phase changes before the menu opens, so both conditions are needed.
    const auto is_menu_open = [&] { return app_.gamPha == kPhaseGameOver && is_screen_open(); };
    for (int left = kFramesPerMinute; !is_menu_open(); --left) {
        if (left == 0)
            fail(
                "the game over menu hasn't appeared within a minute; has the party lost a battle?");
        run_frame();
    }
    constexpr int kFadeInFrames = 60;  // frames until the screen has faded in and accepts taps
    for (int i = 0; i < kFadeInFrames; ++i) run_frame();
    // `choice` is used as an index into the button texts, so the values of `game_over_choice` must
    // follow the order of the buttons.
    menu.press_button(std::string(GetGameOverButtonText(app_)[static_cast<std::size_t>(choice)]));
    // Either choice is followed by a question, which this answers with "yes".
    menu.press_button("はい");
}

void BattlePlayer::retry_battle() {
    choose_after_defeat(game_over_choice::retry);
    wait_for_battle();
}

// Uses up the party's own healing items between battles, first for HP and then for EP, member by
// member. Earlier members are therefore served first when items run short. Nothing happens if
// victories are forced or the party can't act.
void BattlePlayer::heal_party() {
    if (forces_victories_ || !can_act()) return;
    const std::vector<int> members = party_members();
    const auto use_items = [&](int slot, StatValue current, StatValue max, const List<int>& items) {
        // Stats are looked up by character id, but items are used on a position in the party, so
        // both numbers are needed.
        const int character = members[slot];
        const auto is_low = [&] {  // less than two thirds of the maximum
            // Multiplying avoids the rounding of an integer division. With a maximum of 100, a
            // value of 66 is low (198 < 200), but 67 isn't (201).
            return chr_para_get(app_, character, current) * 3 <
                   chr_para_get(app_, character, max) * 2;
        };
        for (int i = items.size() - 1; i >= 0; --i) {  // the strongest item first
            while (item_get(app_, items[i]) > 0 && is_low()) itemUse(app_, slot, items[i]);
        }
    };
    for (int slot = 0; slot < std::ssize(members); ++slot) {
        use_items(slot, StatValue::hp, StatValue::max_hp, GDAT::hp_heal_item_tbl);
        use_items(slot, StatValue::ep, StatValue::max_ep, GDAT::sp_heal_item_tbl);
    }
}

}  // namespace seirinki
