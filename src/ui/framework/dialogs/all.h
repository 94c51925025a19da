#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

void add_dialog_text(GameLib& app);
void add_dialog_select(GameLib& app);  ///< two answers, and three
void add_dialog_notice(GameLib& app);
void add_dialog_chart(GameLib& app);
void add_dialog_quantity(GameLib& app);

}  // namespace seirinki::XdGUI
