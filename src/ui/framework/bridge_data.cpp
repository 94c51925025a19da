#include "ui/framework/bridge_data.h"

#include <algorithm>

#include "party/counters.h"
#include "platform/purse.h"
#include "say/shops.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki::XdGUI::Bridge {

bool IsBattleEnd(const GameLib& app) { return app.battle_end_flg; }
bool IsJapan(const GameLib& app) { return app.sys->japan; }
bool ChartDraw(const GameLib& app) { return app.ChartDrawFlg; }
void SetBackButtonMojiNext(GameLib& app, bool next) { app.isSoftKeyRetMojiNext = next; }

GCOM GuiCommand(const GameLib& app) { return app.sys->wk.gui_command; }

void SetGuiCommand(GameLib& app, GCOM command, const std::vector<int>& param) {
    Wk& wk = app.sys->wk;
    wk.gui_command = command;
    const std::size_t count = std::min(param.size(), wk.gui_command_param.size());
    std::copy_n(param.begin(), count, wk.gui_command_param.begin());
}

int Money(const GameLib& app, Wallet wallet) {
    if (wallet == Wallet::premium) return kakin_dat_get(app);
    return get(app, wallet == Wallet::guild ? place::guild_points : place::gold);
}

void MoneyAdd(GameLib& app, int money, Wallet wallet) {
    if (wallet == Wallet::gold) return hen_gold_add(app, money);
    if (wallet == Wallet::premium) return void(kakin_dat_add(app, money, true));
    add_elements(app, money);
}

std::string_view GetGuideText(int index) {
    const std::string_view texts[] = {say::how_many_to_buy, say::how_many_to_sell,
                                      say::how_many_to_exchange, say::how_many_to_turn_into_points};
    const auto place = static_cast<std::size_t>(index);
    return place < std::size(texts) ? texts[place] : std::string_view();
}

}  // namespace seirinki::XdGUI::Bridge
