#pragma once

#include <stdexcept>
#include <string>

#include "devtools/dialogue_player.h"

namespace seirinki {

/// Thrown when a play gives up because it has lost a battle several times.
class PartyDefeated : public std::runtime_error {
    using runtime_error::runtime_error;
};

/// Fights battles, either with a forced result, for tests, or fairly, like a player who chooses
/// attacks by hand.
class BattlePlayer : public DialoguePlayer {
  public:
    using DialoguePlayer::DialoguePlayer;

    /// Continues through the dialogue to the next battle and wins it. If an earlier step of the
    /// play has already fought this battle, only continues through the dialogue.
    void win_next_battle();
    /// Continues through the dialogue to the next battle and fights it, until the party is back on
    /// the map.
    void win_battle() { fights_fairly_ ? fight_fairly() : fight(true); }
    void lose_battle() { fight(false); }
    /// After a defeat, chooses to repeat the battle.
    void retry_battle();
    /// Makes the next party member who gets a turn use a skill or item, on the first enemy or on
    /// the member itself. Returns when the action starts.
    void use_skill_or_item(const std::string& name);
    /// Plays a battle effect, cast by the first party member on the first enemy, or by the enemy on
    /// the party member if `on_party`.
    void show_effect(const std::string& name, bool on_party);
    /// Stops forcing victories. From now on the party fights automatically and repeats battles that
    /// it loses.
    void enable_fair_battles() { fights_fairly_ = true; }

  protected:
    void fight(bool win);
    void fight_fairly();
    /// Does what a player would do in this frame of a battle.
    void act_in_battle(bool wants_to_escape);
    void wait_for_map();
    void finish_conversation();
    void choose_tactics(bool aggressive);
    void give_up();
    void wait_for_battle();
    void choose_after_defeat(int choice);
    /// Uses items from the bag on party members who are low on HP or EP.
    void heal_party();

    bool fights_fairly_ = false, has_fought_next_battle_ = false;
};

}  // namespace seirinki
