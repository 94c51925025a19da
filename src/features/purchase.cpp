/*
 * Copies the game, the shared record and the purse before a purchase, and puts all three back when
 * storing fails.
 */
#include "features/purchase.h"

#include <algorithm>

#include "menu/notices.h"
#include "party/items.h"
#include "party/party.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

Purchase::Purchase(GameLib& app)
    : app_(app),
      game_(std::make_unique<SavedGame>(app)),
      shared_(app.sys_save),
      purse_(app.kakin_hensu),
      stones_(kakin_dat_get(app)) {}

bool Purchase::keep() {
    if (requestSaveKakinShop(app_, app_.sys->indexAutoSaveKakinShop)) {
        // `stones_` is the balance from before the purchase, so the flag is true only if it went
        // down, not when just tickets or cards were used.
        requestNotifySaveNow(app_, kakin_dat_get(app_) < stones_);
        return true;
    }
    static_cast<SavedGame&>(app_) = *game_;
    app_.sys_save = shared_;
    app_.kakin_hensu = purse_;
    return false;
}

void AddTicket(GameLib& app, int amount) {
    const int held = get(app, place::draw_tickets) + amount;
    set(app, place::draw_tickets, std::clamp(held, 0, kMostOfAnItem));
    show_tickets(app);
}

}  // namespace seirinki
