#pragma once

#include <stdexcept>
#include <string>

#include "devtools/dialogue_player.h"

namespace seirinki {

/// Thrown when a play gives up because it has lost a battle several times.
class PartyDefeated : public std::runtime_error {
    using runtime_error::runtime_error;
};

/// Fights battles, either with a forced result, or fairly, like a player who chooses attacks by
/// hand. Victories are forced unless `enable_fair_battles` is called.
class BattlePlayer : public DialoguePlayer {
  public:
    using DialoguePlayer::DialoguePlayer;

    /// Continues through the dialogue to the next battle and wins it. If an earlier step of the
    /// play has already fought this battle, only continues through the dialogue.
    void win_next_battle();
    /// Continues through the dialogue to the next battle and fights it, until the party is back on
    /// the map.
    void win_battle() { forces_victories_ ? force_result(BattleResult::victory) : fight_fairly(); }
    void lose_battle() { force_result(BattleResult::defeat); }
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
    void enable_fair_battles() { forces_victories_ = false; }

  protected:
    enum class BattleResult { victory, defeat };
    /// Fights a battle in which one side always has full HP, and the other side 1 HP.
    void force_result(BattleResult result);
    void fight_fairly();
    /// Does what a player would do in this frame of a battle.
    void act_in_battle(bool wants_to_escape);
    void wait_for_map();
    void finish_conversation();
    void choose_tactics(bool aggressive);
    /// Gives up after a defeat. If the story allows this defeat, the game continues. Otherwise it
    /// returns to the last save, and the function throws `PartyDefeated`.
    void give_up();
    void wait_for_battle();
    void choose_after_defeat(int choice);  ///< a `game_over_choice`
    /// Uses items from the bag on party members who are low on HP or EP.
    void heal_party();

    bool forces_victories_ = true;
    /// The story battle for which the play's next `win_next_battle` step is meant has already been
    /// fought, because an earlier step led into it.
    bool skips_next_battle_step_ = false;
};

}  // namespace seirinki
