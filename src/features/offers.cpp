/*
 * Decides from the progress of the story which menu entries are open. An `Offer` picks one row of
 * a table that names a quest; the saved state of that quest settles whether the entry is shown,
 * and the same row supplies the text for a locked one.
 */
#include "features/offers.h"

#include <array>
#include <string_view>

#include "common/text.h"
#include "features/roulette.h"
#include "party/quest_lists.h"
#include "platform/purse.h"
#include "say/quests.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The story quest that unlocks an offer, in the order of `Offer`.
struct OfferGate {
    std::string_view name;
    int quest;
};
constexpr std::array<OfferGate, 6> kGates{{{"赤い編み物", 10},
                                           {"ショップ", 10},
                                           {"希少品交換", 11},
                                           {"装備錬成", 11},
                                           {"ルーレット", 20},
                                           {"秘密のお部屋", 29}}};

const OfferGate& gate_of(Offer offer) { return kGates[static_cast<std::size_t>(offer)]; }

}  // namespace

bool is_shown(const GameLib& app, Offer offer) {
    return get(app, place::quest_states[gate_of(offer).quest]) >= quest_state::cleared;
}

std::string shown_when(Offer offer) {
    const OfferGate& gate = gate_of(offer);
    // Quest ids start at 0, but players see them counted from 1: quest 10 of the shop is announced
    // as １１.
    return say::opens_after_quest(gate.name, full_width(gate.quest + 1));
}

bool shop_gives(const GameLib& app) {
    return is_shown(app, Offer::shop) && (bag_waits(app) || roulette_waits(app));
}

}  // namespace seirinki
