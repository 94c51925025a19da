#pragma once

#include <memory>

#include "state/saves.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Stores a purchase as a whole or not at all. What star stones, tickets and cards buy changes
/// several records: the purse, the record that all saved games share, and the game itself. Make a
/// `Purchase` before the first change, then take the price, give the goods and call `keep`. Either
/// everything is stored together, or everything is as it was.
class Purchase {
  public:
    explicit Purchase(GameLib& app);
    /// Stores the purchase. False when that failed; then nothing has been bought.
    bool keep();

  private:
    GameLib& app_;
    std::unique_ptr<SavedGame> game_;
    Array<std::int8_t, 356> shared_;
    Array<std::int16_t, 20> purse_;
    int stones_;
};

/// Adds tickets for the crafting draw, up to 99, and updates the number that the bag shows.
void AddTicket(GameLib& app, int amount);

}  // namespace seirinki
