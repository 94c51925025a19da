#pragma once

#include <memory>

#include "state/saves.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Stores all changes of a purchase together, or none of them. Buying something with star stones,
/// tickets or cards changes several records: the purse, the record that all saves share, and the
/// save. Create a `Transaction` before the first change, take the price, give the goods, and then
/// call `commit`. If storing fails, `commit` undoes all changes.
class Transaction {
  public:
    explicit Transaction(GameLib& app);
    /// Stores the purchase. Returns false if that failed; in that case, nothing has been bought.
    bool commit();

  private:
    GameLib& app_;
    std::unique_ptr<SavedGame> previous_game_;
    Array<std::int8_t, 356> previous_system_record_;
    Array<std::int16_t, 20> previous_purse_;
    int previous_stones_;
};

/// Adds tickets for the crafting draw, up to 99, and updates the number shown in the bag.
void AddTicket(GameLib& app, int amount);

}  // namespace seirinki
