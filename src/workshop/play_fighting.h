#pragma once

#include <stdexcept>
#include <string>

#include "workshop/play_reading.h"

namespace seirinki {

/// A battle was lost again and again, and given up.
class Beaten : public std::runtime_error {
    using runtime_error::runtime_error;
};

/// Fights: to win or lose for a test, or fairly, as somebody who chooses blows by hand.
class PlayFighting : public PlayReading {
  public:
    using PlayReading::PlayReading;

    /// Reads on to the battle, unless it was fought on the way here.
    void win_next();
    /// Fights the battle to its end, and leads back to the road.
    void win() { fair_ ? fight_fairly() : fight(true); }
    void lose() { fight(false); }
    /// After a defeat it fights again.
    void retry();
    /// Lets the party's next member use a skill or item, on the first enemy or on itself, up to the
    /// frame in which it begins.
    void use(const std::string& name);
    /// Shows an effect in a battle: of the party's first on the first enemy, or the other way
    /// round.
    void effect(const std::string& name, bool on_party);
    /// From now on battles aren't given away: the party fights them automatically, and those that
    /// are lost again.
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
    /// Whoever is too tired for skills takes something from the bag.
    void refresh();

    bool fair_ = false, ahead_ = false;
};

}  // namespace seirinki
