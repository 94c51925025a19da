#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// What the menus offer once somebody in the story has shown it.
enum class Offer { knitting, shop, rare_goods, draw, roulette, secret_room };

bool is_shown(const GameLib& app, Offer offer);
/// Until then: when it will be.
std::string shown_when(Offer offer);

}  // namespace seirinki
