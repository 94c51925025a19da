/*
 * Compares the player's money and items with those of the previous frame and fails on an
 * unexpected decrease. Decisions, battles and scenes relax the comparison.
 */
#include "devtools/loss_check.h"

#include <string>
#include <string_view>
#include <utility>

#include "devtools/menu_navigator.h"
#include "party/items.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

void ItemLossCheck::check(GameLib& app, bool in_scene, bool in_battle) {
    std::vector<int> item_counts(static_cast<std::size_t>(item_count()));
    for (std::size_t item = 0; item < item_counts.size(); ++item)
        item_counts[item] = get_have_item_num(app, static_cast<int>(item));
    const Money money{.gold = get(app, saved::gold),
                      .star_stones = kakin_dat_get(app),
                      .tickets = get(app, saved::prize_draw_tickets)};
    // The old values are replaced before any return below. Losses during a battle or after a
    // decision thus become the new baseline and aren't reported later.
    const Money old_money = std::exchange(money_, money);
    const std::vector<int> old_counts = std::exchange(item_counts_, item_counts);
    if (grace_frames_ > 0) --grace_frames_;
    // The initial grace period also covers the first call, when `item_counts_` is still empty and
    // the loop below couldn't index it.
    if (grace_frames_ > 0 || in_battle) return;
    const auto report_loss = [](std::string_view name) {
        fail("the player lost " + std::string(name) + " without confirming it");
    };
    if (money.gold < old_money.gold) report_loss("gold");
    if (money.star_stones < old_money.star_stones) report_loss("star stones");
    if (money.tickets < old_money.tickets) report_loss("tickets");
    // Must follow the money checks, which apply in scenes too.
    if (in_scene) return;
    for (std::size_t item = 0; item < item_counts.size(); ++item)
        if (item_counts[item] < old_counts[item]) report_loss(GetItemName(static_cast<int>(item)));
}

}  // namespace seirinki
