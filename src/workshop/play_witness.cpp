/*
 * Compares the player's money and item counts with those from the previous call and fails on an
 * unexplained drop.
 */
#include "workshop/play_witness.h"

#include <string>
#include <utility>

#include "party/items.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_map.h"
#include "workshop/play_menu.h"

namespace seirinki {

void PlayWitness::watch(GameLib& app, bool scene, bool battle) {
    std::vector<int> things(static_cast<std::size_t>(item_count()));
    for (std::size_t item = 0; item < things.size(); ++item)
        things[item] = get_have_item_num(app, static_cast<int>(item));
    const std::array money{get(app, place::gold), kakin_dat_get(app),
                           get(app, place::draw_tickets)};
    // Both snapshots are replaced before the early return below, so a loss during a battle or just
    // after a decision isn't reported later.
    const auto money_before = std::exchange(money_, money);
    const auto things_before = std::exchange(things_, things);
    // A decision's 900 spares 899 calls, and the 900th checks again. The same initial value lets
    // the first call fill `things_`, which starts empty, before the loop below indexes the old
    // counts.
    if (left_ > 0) --left_;
    if (left_ > 0 || battle) return;
    constexpr std::array kPurses{"gold", "star stones", "tickets"};
    for (std::size_t purse = 0; purse < money.size(); ++purse) {
        if (money[purse] < money_before[purse])
            fail("the player lost " + std::string(kPurses[purse]) + " without confirming it");
    }
    for (std::size_t item = 0; item < things.size() && !scene; ++item) {
        if (things[item] < things_before[item])
            fail("the player lost " + std::string(GetItemName(static_cast<int>(item))) +
                 " without confirming it");
    }
}

}  // namespace seirinki
