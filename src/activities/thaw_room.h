#pragma once

#include <string>
#include <vector>

#include "data/tables/activities.h"

// The thaw room: items in the ice thaw in real time, one every two hours, up to six. The items are
// picked in advance, so that loading a save again doesn't change them.

namespace seirinki {
struct GameLib;

inline constexpr int kMaxThawedItems = 6;

/// Starts the timer on the first visit, and restarts it if its start time is in the future. Call
/// when the party enters the room.
void enter_thaw_room(GameLib& app);

int GetSyuusyuuItemValue(const GameLib& app);
/// Returns how much of the twelve hours for six items has passed, in percent. Returns 0 until the
/// first item has thawed.
int GetSyuusyuuryouPercentage(const GameLib& app);
/// Returns the time until all six items have thawed, in hours, minutes and seconds: "03:59:07".
std::string GetNokoriJikan(const GameLib& app);

/// Gives the thawed items to the party, restarts the timer and returns the items. If the bag has no
/// room for one of them, all items stay in the ice and the returned list is empty.
std::vector<ItemCount> KaitouStart(GameLib& app);
/// Returns the first thawed item for which the bag has no room, or -1.
int first_item_without_room(const GameLib& app);

// A ticket advances the timer by five hours. All saves share the tickets. The player gets two on
// the first visit and one on each new day, and can buy more for star stones.

inline constexpr int kHoursPerTicket = 5, kTicketPrice = 200, kInitialTickets = 2;

int GetKasokuTicketCount(const GameLib& app);
/// Gives the first tickets to the player. Returns false if the player already got them.
bool grant_initial_tickets(GameLib& app);
/// Adds the daily ticket if the player has already visited the room.
void add_daily_ticket(GameLib& app);
/// Whether a ticket can be used. This requires more than five hours until all six items have
/// thawed, because the rest of the five hours would be lost.
bool IsAllowedToKasokuTicket(const GameLib& app);
/// Uses a ticket. Returns false if this isn't possible or couldn't be stored; in that case, nothing
/// has changed.
bool KasokuTicketUse(GameLib& app);
/// Returns how many more tickets the player can buy, limited by the price and by the maximum
/// number.
int GetHimituTicketBuyMax(const GameLib& app);
/// Buys tickets. Returns false if the player couldn't pay or the purchase couldn't be stored.
bool SetHimituTicket(GameLib& app, int count);

/// Returns a warning if the computer's clock was changed since the last call, otherwise an empty
/// text. The first change is ignored. The second and the third lead to a warning only. Each further
/// change also locks the room for some time.
std::string take_clock_warning(GameLib& app);
bool IsHatakeInjusticeLock(const GameLib& app);

}  // namespace seirinki
