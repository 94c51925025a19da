#pragma once

#include <stdexcept>
#include <string>

#include "workshop/play_reading.h"

namespace seirinki {

/// Thrown when a battle has been lost several times and the play gives up.
class Beaten : public std::runtime_error {
    using runtime_error::runtime_error;
};

/// Fights battles: with a forced result for tests, or fairly, as a player who chooses attacks by
/// hand.
class PlayFighting : public PlayReading {
  public:
    using PlayReading::PlayReading;

    /// Reads on to the next battle and wins it, unless it was already fought on the way.
    void win_next();
    /// Fights the battle to its end, until the party can walk again.
    void win() { fair_ ? fight_fairly() : fight(true); }
    void lose() { fight(false); }
    /// Chooses to fight again after a defeat.
    void retry();
    /// Makes the next party member who has a turn use a skill or item, on the first enemy or on
    /// itself, and returns when the action begins.
    void use(const std::string& name);
    /// Shows an effect in a battle: cast by the party's first member on the first enemy, or the
    /// other way round if `on_party`.
    void effect(const std::string& name, bool on_party);
    /// From now on the play no longer forces victories: the party fights automatically, and repeats
    /// battles that it has lost.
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
    /// Gives items from the bag to members who are low on HP or energy.
    void refresh();

    bool fair_ = false, ahead_ = false;
};

}  // namespace seirinki
