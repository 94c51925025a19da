#include "devtools/loss_check.h"

#include <string>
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
    const std::array currencies{get(app, saved::gold), kakin_dat_get(app),
                                get(app, saved::prize_draw_tickets)};
    const auto previous_currencies = std::exchange(currencies_, currencies);
    const auto previous_counts = std::exchange(item_counts_, item_counts);
    if (grace_frames_ > 0) --grace_frames_;
    if (grace_frames_ > 0 || in_battle) return;
    constexpr std::array kCurrencyNames{"gold", "star stones", "tickets"};
    for (std::size_t currency = 0; currency < currencies.size(); ++currency) {
        if (currencies[currency] < previous_currencies[currency])
            fail("the player lost " + std::string(kCurrencyNames[currency]) +
                 " without confirming it");
    }
    for (std::size_t item = 0; item < item_counts.size() && !in_scene; ++item) {
        if (item_counts[item] < previous_counts[item])
            fail("the player lost " + std::string(GetItemName(static_cast<int>(item))) +
                 " without confirming it");
    }
}

}  // namespace seirinki
