#pragma once

#include <string>
#include <vector>

#include "data/tables/pastimes.h"

// The thaw room: items thaw out of the ice in real time, one every two hours and six at most. They
// are drawn ahead, so that loading a saved game again doesn't bring other ones.

namespace seirinki {
struct GameLib;

inline constexpr int kMostThawed = 6;

/// Called when the party enters. Starts the timer at the first visit, and anew when it seems to
/// have started in the future.
void enter_thaw_room(GameLib& app);

int GetSyuusyuuItemValue(const GameLib& app);
/// How much of the twelve hours that six items need has passed, from 0 to 100 percent; 0 until the
/// first item has thawed.
int GetSyuusyuuryouPercentage(const GameLib& app);
/// The time until all six items have thawed, as hours, minutes and seconds: "03:59:07".
std::string GetNokoriJikan(const GameLib& app);

/// Gives the thawed items to the party, starts the timer again and returns the items. When the bag
/// has no room for one of them, all stay in the ice and the list is empty.
std::vector<ItemCount> KaitouStart(GameLib& app);
/// The first thawed item for which the bag has no room, or -1.
int thawed_without_room(const GameLib& app);

// A ticket lets five hours pass at once. All saved games share the tickets. The first visit brings
// two, and from then on each new day brings one; more are sold for star stones.

inline constexpr int kTicketHours = 5, kTicketPrice = 200, kFirstTickets = 2;

int GetKasokuTicketCount(const GameLib& app);
/// Gives the first tickets; true when it has just done so.
bool take_first_tickets(GameLib& app);
/// Adds the ticket of a new day if the player knows the room.
void add_ticket_of_day(GameLib& app);
/// Whether a ticket can be used: only while more than its five hours are left until all six items
/// have thawed, since the rest would be lost.
bool IsAllowedToKasokuTicket(const GameLib& app);
/// Uses a ticket. False when that isn't possible or could not be stored; then nothing has happened.
bool KasokuTicketUse(GameLib& app);
/// How many more tickets the player can pay for and hold.
int GetHimituTicketBuyMax(const GameLib& app);
/// Buys tickets; false when they couldn't be paid or stored.
bool SetHimituTicket(GameLib& app, int count);

/// The warning for a player whose computer's clock was turned back, once for each time; empty when
/// there is none. The first time is excused. The third warning and all later ones lock the room for
/// a while.
std::string take_clock_warning(GameLib& app);
bool IsHatakeInjusticeLock(const GameLib& app);

}  // namespace seirinki
