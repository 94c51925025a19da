#pragma once

#include <memory>

#include "state/saves.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// What star stones, tickets and cards buy lies in several records: the purse, what all saved games
/// share, and the game itself. Make one of these before anything changes, then pay, give, and
/// `keep`: everything is stored together, or everything is as it was.
class Purchase {
  public:
    explicit Purchase(GameLib& app);
    /// False when it could not be stored; then nothing has been bought.
    bool keep();

  private:
    GameLib& app_;
    std::unique_ptr<SavedGame> game_;
    Array<std::int8_t, 356> shared_;
    Array<std::int16_t, 20> purse_;
    int stones_;
};

/// Tickets for the draw, at most 99, which the bag shows too.
void AddTicket(GameLib& app, int amount);

}  // namespace seirinki
