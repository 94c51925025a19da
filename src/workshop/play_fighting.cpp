/*
 * Plays battles for a scripted play by stepping the game until a battle starts, steering it and
 * waiting for its end. Forced fights swap the game's player command handler for one of the small
 * functions below and overwrite HP before each frame, while fair fights leave HP alone, set
 * tactics and let the automatic battle choose. The handlers receive only the game state, so the
 * chosen skill or item reaches them through the shared `wanted`. Waiting loops count down, so a
 * stuck game can't hold the play forever. The flag `ahead_` links a fair story fight to a later
 * call that would otherwise wait for the same battle again.
 */
#include "workshop/play_fighting.h"

#include <string>
#include <utility>

#include "battle/actions/changes.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_rows.h"
#include "battle/auto/auto_battle.h"
#include "battle/auto/needs.h"
#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "data/tables/auto_battle.h"
#include "data/tables/battle_items.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "effects/skill_looks.h"
#include "features/shop.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/tactics.h"
#include "platform/saves.h"
#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/data/item_use.h"
#include "ui/framework/bridge.h"
#include "workshop/play_hands.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

/// Makes the acting party member attack the first enemy.
void attack_first(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

// Moves straight to the end of the action after defending, so the member deals no damage while a
// defeat is being forced.
void only_defend(GameLib& app) {
    BtlActionDefense(app);
    app.btl_pha = battle_phase::action_over;
}

// Must be set before `use_wanted` is installed as the handler, which has no parameter for it.
int wanted = -1;  ///< what the next member uses: a skill id, or `kSkillWorks` + an item id

// Skills are searched first, so a name shared by a skill and an item means the skill. An item
// comes back with `kSkillWorks` added, for example item 5 as `kSkillWorks + 5`, and `use_wanted`
// subtracts it again.
int number_of(const std::string& name) {
    for (int skill = 0; skill < GDAT::skill_data_tbl.size(); ++skill) {
        if (GetSkillName(skill) == name) return skill;
    }
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        if (GetItemName(item) == name) return kSkillWorks + item;
    }
    fail("there is no skill or item called " + name);
}

/// Uses the skill or item in `wanted`. If the rules don't allow it, nothing happens in this turn.
void use_wanted(GameLib& app) {
    const int actor = acting_battler(app), enemy = BtlEmyFastAreaTargetGet(app);
    const bool item = wanted >= kSkillWorks;
    // Items that aren't attack items and support skills go to the user, the rest to the first
    // enemy.
    const bool helps = item ? !IsBtlAtkItem(wanted - kSkillWorks) : IsSupportTypeSkill(wanted);
    app.Attack_Target = helps ? actor : enemy;
    const int area = app.btl_chr_area[static_cast<std::size_t>(app.Attack_Target)];
    // The calls below are given 0 and not the id, so the id has to be in entry 0 before them.
    app.have_item_list[0] = static_cast<std::int16_t>(item ? wanted - kSkillWorks : wanted);
    if (item) return BtlItemUseDataSet(app, 0, area);
    BtlSkillUseDataSet(app, 0, area);
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
}

/// Restores the HP of one side and sets the HP of the other side to 1.
void favour(GameLib& app, bool party) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        int& hp = app.btl_chr_hp[idx];
        // Battlers at 0 HP are left alone, so nobody who has been defeated is revived. With
        // `party` true, an enemy gets 1 and a member gets the maximum; with false it is the other
        // way round.
        if (hp > 0) hp = IsBtlEnemy(app, idx) == party ? 1 : app.btl_chr_hp_max[idx];
        app.btl_chr_hp_write[idx] = hp;
    }
}

}  // namespace

void PlayFighting::fight(bool win) {
    skip();
    diary_.won(true);
    await_battle();
    // Close the tutorial first, because it can't be closed later.
    for (int left = kMinute; app_.isBtlChartDraw; --left) {
        if (left == 0) fail("the battle's tutorial page can't be closed");
        confirm();
    }
    auto& command = app_.sys->BtlPlyCommandCtrl;
    // The handler belongs to the game system and outlives this fight, so the old one is kept and
    // put back on the normal way out and before the timeout failure.
    const auto before = std::exchange(command, win ? attack_first : only_defend);
    XdGUI::Bridge::XdGUIEndPrefab(app_, XdGUI::EPrefab::Btl00_TOP);
    for (int left = 5 * kMinute; battle(); --left) {
        const bool running = app_.gamPha == kPhaseBattle;
        const bool over = app_.btl_pha == battle_phase::won || app_.btl_pha == battle_phase::lost ||
                          app_.btl_pha == battle_phase::result;
        if (left == 0) {
            command = before;
            fail("the battle is still running after five minutes");
        }
        // Checked before `favour`, so HP is no longer changed once the battle has been decided and
        // only its closing pages need confirming.
        if (running && over) {
            confirm();
            continue;
        }
        // Repeated before each frame, because one action could otherwise undo the advantage: a
        // member is healed again, and an enemy that has recovered drops back to 1 HP.
        if (running) favour(app_, win);
        frame();
    }
    command = before;
}

void PlayFighting::use(const std::string& name) {
    constexpr int kFullGauge = 100;
    wanted = number_of(name);
    const auto ready = [&] { return app_.gamPha == kPhaseBattle && IsBtlChrActionTurn(app_); };
    // Waits for a member's turn in the command phase, because the handler is replaced below and
    // has to act on that turn.
    for (int left = kMinute; !ready() || app_.btl_pha != battle_phase::command; --left) {
        if (left == 0) fail("no party member had a turn within a minute; is a battle running?");
        frame();
    }
    // Fills the SP of everybody in the battle, along with the written copy, but the second gauge
    // only for party members, so that a shortage doesn't prevent the wanted skill.
    for (int idx = 0; idx < app_.btl_chr_max; ++idx) {
        app_.btl_chr_sp_write[idx] = app_.btl_chr_sp[idx] = app_.btl_chr_sp_max[idx];
        if (IsBtlPlayer(app_, idx)) BtlBpAdd(app_, idx, kFullGauge);
    }
    XdGUI::Bridge::XdGUIEndPrefab(app_, XdGUI::EPrefab::Btl00_TOP);
    auto& command = app_.sys->BtlPlyCommandCtrl;
    const auto before = std::exchange(command, use_wanted);
    for (int left = kMinute;
         left > 0 && app_.btlAction != action::skill && app_.btlAction != action::item; --left) {
        frame();
    }
    command = before;
}

void PlayFighting::effect(const std::string& name, bool on_party) {
    for (int left = kMinute; app_.gamPha != kPhaseBattle || app_.btl_pha != battle_phase::command;
         --left) {
        if (left == 0)
            fail("no battle has begun within a minute; --fight starts the game with one");
        frame();
    }
    // Checks the file first, so a misspelt name stops with a clear message before anything is
    // requested.
    if (machine_.resources.find("effects/" + name, ".effect").empty()) {
        fail("there is no effect called " + name);
    }
    // The enemy is looked up in both cases, because it is the target or, with `on_party`, the
    // caster. Battler 0 takes the other role.
    const int enemy = BtlEmyFastAreaTargetGet(app_), target = on_party ? 0 : enemy;
    BtlEffectRequestInit(app_, on_party ? enemy : 0);
    request_effect_on(app_, target, {.number = effect_book(app_)->number_of(name)});
}

// A dialogue page also counts as arrival, since a scene can start before the party is free to
// move.
void PlayFighting::arrive() {
    for (int left = kMinute; !free() && !page_stands(); --left) {
        if (left == 0) fail("the map still hasn't appeared after a minute");
        frame();
    }
    settle();
}

// Each round skips the dialogue and then clears one obstacle: a battle is fought, a question gets
// its last answer (with three answers, "3"), and an open menu gets Escape. It returns when none of
// these is left or the staff roll begins.
void PlayFighting::hear_out() {
    for (int left = 100;; --left) {
        if (left == 0) fail("the conversation never ends; its last page is:\n" + text());
        skip();
        if (app_.gamPha == kPhaseStaffRoll) return;
        if (battle()) {
            win();
        } else if (asked()) {
            answer(std::to_string(answer_count(app_)));
        } else if (XdGUI::Bridge::IsActive(app_)) {
            press(rt::Key::escape);
        } else {
            return;
        }
    }
}

/// Sets the acting member's tactic before each turn, to imitate a player who chooses attacks by
/// hand. The healer heals; if a member is close to defeat, everyone also uses items. Otherwise the
/// members save their EP, unless `boldly`.
void PlayFighting::advise(bool boldly) {
    // For the ratings, a lower number means more often. If somebody is found at the limit of 50
    // but nobody at 40, only the healer changes: support often, attacks seldom, items never. At 40
    // the others also switch to items.
    constexpr int kHealer = 1, kHurt = 50, kInNeed = 40;
    constexpr int kOften = 0, kSeldom = 2;
    const int actor = acting_battler(app_);
    if (!IsBtlPlayer(app_, actor)) return;
    const int character = GetCharaID(app_, actor);
    const bool need = lowest_hp(app_, 0) >= 0 || lowest_hp(app_, kInNeed) >= 0;
    const bool heals = character == kHealer && (need || lowest_hp(app_, kHurt) >= 0);
    const bool helps = heals || need;
    seirinki::set(app_, place::tactics_type[character], kOwnTactic);
    const auto rate = [&](int kind, int rating) {
        seirinki::set(app_, place::custom_tactics(kind, character), rating);
    };
    rate(tactic_action::attack, helps || boldly ? kSeldom : kOften);
    rate(tactic_action::energy_attack, !helps && boldly ? kOften : kSeldom);
    rate(tactic_action::energy_support, heals ? kOften : kNeverDone);
    rate(tactic_action::item, need ? kOften : kNeverDone);
}

void PlayFighting::win_next() {
    constexpr int kMoment = 60;
    skip();
    // After a fight marked by `ahead_`, a battle gets 60 frames to begin. If none does, it was
    // already fought and only the mark is cleared.
    for (int i = 0; i < kMoment && ahead_ && !battle(); ++i) frame();
    if (!ahead_ || battle()) win();
    // Has to follow `win`, because a fair story fight sets the mark itself.
    ahead_ = false;
}

void PlayFighting::fight_fairly() {
    skip();
    diary_.won(false);
    const bool story = get(app_, place::feature_state) != 0;
    // An earlier mark is kept, so a fight outside the story can't erase it.
    ahead_ = ahead_ || story;
    await_battle();
    constexpr int kMostDefeats = 3, kRunsAway = 2;
    int defeats = 0;
    // The game over phase is part of the condition, so that a defeat is handled here instead of
    // ending the loop.
    for (int left = 20 * kMinute; battle() || app_.gamPha == kPhaseGameOver; --left) {
        if (left == 0) fail("the battle is still running after twenty minutes");
        if (app_.gamPha == kPhaseGameOver) {
            diary_.lost();
            // The first and second defeats lead to a retry, the third gives up. Outside the story,
            // the attempt after the second defeat therefore tries to escape if nothing speaks
            // against it.
            if (++defeats == kMostDefeats) return give_up();
            choose_after_defeat(after_defeat::retry);
            await_battle();
        }
        const bool running = app_.gamPha == kPhaseBattle;
        const bool over = app_.btl_pha == battle_phase::won || app_.btl_pha == battle_phase::result;
        // Runs before the command is chosen below, so the automatic battle finds the ratings for
        // the current HP.
        if (running) advise(story || defeats > 0);
        if (running && (over || app_.isBtlChartDraw)) {
            press(rt::Key::enter);
        } else if (running && app_.btl_pha == battle_phase::escape_question) {
            press(app_.genFlg ? rt::Key::enter : rt::Key::right);  // the cursor starts on "no"
        } else if (running && is_asked(app_) && !app_.btl_auto_flg_keep) {
            const bool runs =
                !story && defeats >= kRunsAway && reason_against(app_, choice::escape).empty();
            // This has the same effect as a tap on the command.
            app_.BtlComSel = runs ? choice::escape : choice::automatic;
            frame();
        } else {
            frame();
        }
    }
}

/// Gives up after a defeat. The game then returns to the last save, or continues if the story
/// allows a defeat.
void PlayFighting::give_up() {
    // Put together before giving up, because returning to a save can change both the level and the
    // monster group.
    const std::string beaten = "the party lost against monster group " +
                               std::to_string(get(app_, place::monster_group)) + " at level " +
                               std::to_string(level());
    choose_after_defeat(after_defeat::give_up);
    for (int left = kMinute; app_.gamPha == kPhaseGameOver; --left) {
        if (left == 0)
            fail("the party gave up after a defeat, but the game over screen doesn't close");
        frame();
    }
    // If a battle is running again, the play goes on without the exception.
    if (battle()) return;
    arrive();
    throw Beaten(beaten);
}

void PlayFighting::await_battle() {
    // At 60 frames a second, 600 frames are the ten seconds in the message.
    for (int left = 600; !battle(); --left) {
        if (left == 0) fail("no battle has started within ten seconds");
        frame();
    }
}

void PlayFighting::choose_after_defeat(int choice) {
    const auto asked = [&] {
        return app_.gamPha == kPhaseGameOver && XdGUI::Bridge::IsActive(app_);
    };
    for (int left = kMinute; !asked(); --left) {
        if (left == 0)
            fail(
                "the game over menu hasn't appeared within a minute; has the party lost a battle?");
        frame();
    }
    constexpr int kFadesIn = 60;  // frames until the screen has faded in and accepts taps
    for (int i = 0; i < kFadesIn; ++i) frame();
    // The entry is chosen by its text, so `choice` must be a valid index into the button texts.
    // The second choice answers the confirmation with "yes".
    menu.choose(std::string(GetGameOverButtonText(app_)[static_cast<std::size_t>(choice)]));
    menu.choose("はい");
}

void PlayFighting::retry() {
    choose_after_defeat(after_defeat::retry);
    await_battle();
}

void PlayFighting::refresh() {
    if (!fair_ || !free()) return;
    const auto take = [&](int slot, StatValue now, StatValue most, const List<int>& items) {
        const int character = GetCharaID(app_, slot);
        const auto lacks = [&] {
            // True below two thirds of the maximum, compared without division so that nothing is
            // rounded. With a maximum of 90, 59 counts as low (177 < 180) and 60 doesn't (180 =
            // 180).
            return chr_para_get(app_, character, now) * 3 < chr_para_get(app_, character, most) * 2;
        };
        // Goes through the table from its end and checks the need again before each use, so it
        // stops as soon as the member has two thirds or the bag has none left.
        for (int i = items.size() - 1; i >= 0; --i) {
            while (item_get(app_, items[i]) > 0 && lacks()) itemUse(app_, slot, items[i]);
        }
    };
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        take(slot, StatValue::hp, StatValue::max_hp, GDAT::hp_heal_item_tbl);
        take(slot, StatValue::ep, StatValue::max_ep, GDAT::sp_heal_item_tbl);
    }
}

}  // namespace seirinki
