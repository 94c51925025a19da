#pragma once

#include <stdexcept>
#include <string>

#include "workshop/play_reading.h"

namespace seirinki {

/// Thrown when a play gives up because it has lost a battle several times.
class Beaten : public std::runtime_error {
    using runtime_error::runtime_error;
};

/// Fights battles, either with a forced result, for tests, or fairly, like a player who chooses
/// attacks by hand.
class PlayFighting : public PlayReading {
  public:
    using PlayReading::PlayReading;

    /// Continues through the dialogue to the next battle and wins it. If an earlier step of the
    /// play has already fought this battle, only continues through the dialogue.
    void win_next();
    /// Continues through the dialogue to the next battle and fights it, until the party is back on
    /// the map.
    void win() { fair_ ? fight_fairly() : fight(true); }
    void lose() { fight(false); }
    /// After a defeat, chooses to repeat the battle.
    void retry();
    /// Makes the next party member who gets a turn use a skill or item, on the first enemy or on
    /// the member itself. Returns when the action starts.
    void use(const std::string& name);
    /// Plays a battle effect, cast by the first party member on the first enemy, or by the enemy on
    /// the party member if `on_party`.
    void effect(const std::string& name, bool on_party);
    /// Stops forcing victories. From now on the party fights automatically and repeats battles that
    /// it loses.
    void fair() { fair_ = true; }

  protected:
    void fight(bool win);
    void fight_fairly();
    void arrive();
    void hear_out();
    void advise(bool boldly);
    void give_up();
    void await_battle();
    void choose_after_defeat(int choice);
    /// Uses items from the bag on party members who are low on HP or EP.
    void refresh();

    bool fair_ = false, ahead_ = false;
};

}  // namespace seirinki
