#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// What the menus offer once a character of the story has introduced it.
enum class Offer { knitting, shop, rare_goods, draw, roulette, secret_room };

bool is_shown(const GameLib& app, Offer offer);
/// The text for an offer that isn't open yet: after which quest it will be.
std::string shown_when(Offer offer);
/// Whether the star stone shop has something for free: the day's bag of stones, or a turn of the
/// roulette.
bool shop_gives(const GameLib& app);

}  // namespace seirinki
