/*
 * Gives screens access to money, requests and a few flags without their having to know where the
 * engine keeps them. The currency decides the place: premium money goes through the purse
 * functions, while gold and the guild currency are read from the saved values.
 */
#include "ui/framework/bridge_data.h"

#include <algorithm>

#include "messages/shops.h"
#include "party/gold_and_statistics.h"
#include "platform/purse.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki::XdGUI::Bridge {

bool IsBattleEnd(const GameLib& app) { return app.battle_end_flg; }
bool IsJapan(const GameLib& app) { return app.sys->japan; }
bool ChartDraw(const GameLib& app) { return app.ChartDrawFlg; }
void SetBackButtonMojiNext(GameLib& app, bool next) { app.isSoftKeyRetMojiNext = next; }

GCOM GuiCommand(const GameLib& app) { return app.sys->wk.gui_command; }

void SetGuiCommand(GameLib& app, GCOM command, const std::vector<int>& param) {
    Wk& wk = app.sys->wk;
    wk.gui_command = command;
    // Copies no more than the fixed array can hold; further values are dropped. Slots beyond
    // `param` keep their earlier contents: after a request with three values, one with a single
    // value replaces only slot 0.
    const std::size_t count = std::min(param.size(), wk.gui_command_param.size());
    std::copy_n(param.begin(), count, wk.gui_command_param.begin());
}

int Money(const GameLib& app, Currency currency) {
    if (currency == Currency::premium) return kakin_dat_get(app);
    // Gold is the fallback for a currency that isn't named here, so a new one needs its own case.
    return get(app, currency == Currency::guild ? saved::energy_elements : saved::gold);
}

void MoneyAdd(GameLib& app, int money, Currency currency) {
    switch (currency) {
        case Currency::gold:
            hen_gold_add(app, money);
            break;
        case Currency::premium:
            kakin_dat_add(app, money, kStoreNow);
            break;
        case Currency::guild:
            add_energy_elements(app, money);  // the currency of the guilds
            break;
    }
}

std::string_view GetGuideText(QuantityPurpose purpose) {
    // Indexed by `QuantityPurpose`.
    const std::string_view texts[] = {message::how_many_to_buy, message::how_many_to_sell,
                                      message::how_many_to_exchange,
                                      message::how_many_to_turn_into_points};
    // The order of the texts must follow the enum: `exchange` is 2 and picks the third text. A new
    // purpose needs a text at its position, or this reads past the end.
    return texts[static_cast<std::size_t>(purpose)];
}

}  // namespace seirinki::XdGUI::Bridge
