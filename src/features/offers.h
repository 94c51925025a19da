#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// Menu entries that become available when a character in the story introduces them.
enum class Offer { knitting, shop, rare_goods, draw, roulette, secret_room };

bool is_shown(const GameLib& app, Offer offer);
/// Returns the text for an offer that is still locked. It names the quest that unlocks the offer.
std::string shown_when(Offer offer);
/// Whether the star stone shop has something for free: the daily bag of star stones, or a turn of
/// the roulette.
bool shop_gives(const GameLib& app);

}  // namespace seirinki
