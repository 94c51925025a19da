/*
 * Copies the save, the system record and the purse when a transaction begins, so that a failed
 * store can put all three back. The copies are only used by `commit`; destroying a `Transaction`
 * without calling it leaves the changes in place.
 */
#include "activities/purchase.h"

#include <algorithm>

#include "menu/notices.h"
#include "party/items.h"
#include "party/party.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

Transaction::Transaction(GameLib& app)
    : app_(app),
      previous_game_(std::make_unique<SavedGame>(app)),
      previous_system_record_(app.sys_save),
      previous_purse_(app.kakin_hensu),
      previous_stones_(kakin_dat_get(app)) {}

bool Transaction::commit() {
    if (requestSaveKakinShop(app_, app_.sys->indexAutoSaveKakinShop)) {
        // Fewer stones than before means that stones were spent.
        requestNotifySaveNow(app_, kakin_dat_get(app_) < previous_stones_);
        return true;
    }
    static_cast<SavedGame&>(app_) = *previous_game_;
    app_.sys_save = previous_system_record_;
    app_.kakin_hensu = previous_purse_;
    return false;
}

void AddTicket(GameLib& app, int amount) {
    const int ticket_count = get(app, saved::prize_draw_tickets) + amount;
    set(app, saved::prize_draw_tickets, std::clamp(ticket_count, 0, kMaxItemCount));
    update_ticket_items(app);
}

}  // namespace seirinki
