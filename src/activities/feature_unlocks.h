#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// Menu entries that become available when a character in the story introduces them.
enum class MenuFeature { battle_pass, shop, rare_goods, gacha, roulette, secret_room };

bool is_feature_unlocked(const GameLib& app, MenuFeature feature);
/// Returns the text for an offer that is still locked. It names the quest that unlocks the offer.
std::string feature_unlock_hint(MenuFeature feature);
/// Whether the star stone shop has something for free: the daily bag of star stones, or a turn of
/// the roulette.
bool has_free_shop_offer(const GameLib& app);

}  // namespace seirinki
