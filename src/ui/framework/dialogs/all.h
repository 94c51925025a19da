#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

void add_dialog_text(GameLib& app);
void add_dialog_select(GameLib& app);  ///< the dialogs with two and with three answers
void add_dialog_notice(GameLib& app);
void add_dialog_chart(GameLib& app);
void add_dialog_quantity(GameLib& app);

}  // namespace seirinki::XdGUI
