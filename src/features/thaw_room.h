#pragma once

#include <string>
#include <vector>

#include "data/tables/pastimes.h"

// The thaw room: things thaw out of the ice by the true time of day, one in two hours and six at
// most. What comes next was drawn ahead, so that loading a game brings nothing else.

namespace seirinki {
struct GameLib;

inline constexpr int kMostThawed = 6;

/// Somebody steps in. The first visit starts the clock, and so does one that seems to have started
/// in the future.
void enter_thaw_room(GameLib& app);

int GetSyuusyuuItemValue(const GameLib& app);
/// How far the half day has come, from 0 to 100; 0 while there is nothing to thaw.
int GetSyuusyuuryouPercentage(const GameLib& app);
/// Until it is full, as hours, minutes and seconds: "03:59:07".
std::string GetNokoriJikan(const GameLib& app);

/// Hands over what has thawed and starts anew. What the bag has no room for stays in the ice: then
/// nothing happens, and the list is empty.
std::vector<ItemCount> KaitouStart(GameLib& app);
/// The first thing for which there is no room, or -1.
int thawed_without_room(const GameLib& app);

// A ticket lets five hours pass at once. All saved games share them. Two lie ready at the first
// visit, and from then on one comes with each new day; more are sold for star stones.

inline constexpr int kTicketHours = 5, kTicketPrice = 200, kFirstTickets = 2;

int GetKasokuTicketCount(const GameLib& app);
/// Hands over the first tickets; true when it has just done so.
bool take_first_tickets(GameLib& app);
/// That of a new day, for whoever knows the room.
void add_ticket_of_day(GameLib& app);
/// Not when the ice would melt for longer than half a day: that would be lost.
bool IsAllowedToKasokuTicket(const GameLib& app);
/// Uses a ticket; false when that could not be stored, and nothing has happened.
bool KasokuTicketUse(GameLib& app);
/// How many more the purse pays for and one can hold.
int GetHimituTicketBuyMax(const GameLib& app);
/// Buys tickets; false when they couldn't be paid or stored.
bool SetHimituTicket(GameLib& app, int count);

/// What to tell somebody whose clock was turned back, once each time; the third time closes the
/// room for a while. Empty when nothing happened.
std::string take_clock_warning(GameLib& app);
bool IsHatakeInjusticeLock(const GameLib& app);

}  // namespace seirinki
