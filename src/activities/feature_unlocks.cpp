/*
 * Ties menu offers to story quests: an offer opens once its quest is cleared, and until then a
 * hint names that quest. The check and the hint read the same table row, so they can't disagree.
 * The shop's free offers count only while the shop itself is open.
 */
#include "activities/feature_unlocks.h"

#include <array>
#include <string_view>

#include "activities/roulette.h"
#include "common/text.h"
#include "messages/quests.h"
#include "party/quest_lists.h"
#include "platform/purse.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// The story quest that unlocks an offer, in the order of `MenuFeature`.
struct FeatureUnlock {
    std::string_view name;
    int quest;
};
// Indexed by the value of `MenuFeature`, so rows and enumerators must change together: `shop` is 1
// and finds the second row.
constexpr std::array<FeatureUnlock, 6> kFeatureUnlocks{{{"赤い編み物", 10},
                                                        {"ショップ", 10},
                                                        {"希少品交換", 11},
                                                        {"装備錬成", 11},
                                                        {"ルーレット", 20},
                                                        {"秘密のお部屋", 29}}};

const FeatureUnlock& feature_unlock(MenuFeature feature) {
    return kFeatureUnlocks[static_cast<std::size_t>(feature)];
}

}  // namespace

bool is_feature_unlocked(const GameLib& app, MenuFeature feature) {
    return get(app, saved::quest_states[feature_unlock(feature).quest]) >= quest_state::cleared;
}

std::string feature_unlock_hint(MenuFeature feature) {
    // Quest numbers start at 0 in the table but at 1 for the player, so quest 10 is shown as 11.
    const FeatureUnlock& unlock = feature_unlock(feature);
    return message::opens_after_quest(unlock.name, full_width(unlock.quest + 1));
}

bool has_free_shop_offer(const GameLib& app) {
    return is_feature_unlocked(app, MenuFeature::shop) &&
           (is_daily_bag_available(app) || can_play_roulette(app));
}

}  // namespace seirinki
