#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// What the menus offer once somebody in the story has shown it.
enum class Offer { knitting, shop, rare_goods, draw, roulette, secret_room };

bool is_shown(const GameLib& app, Offer offer);
/// Until then: when it will be.
std::string shown_when(Offer offer);
/// The shop of star stones has something for nothing: the day's bag, or a turn of the roulette.
bool shop_gives(const GameLib& app);

}  // namespace seirinki
