/*
 * Registers the text, select, notice, chart and quantity dialogs in one call.
 */
#include "ui/framework/dialogs.h"

#include "ui/framework/dialogs/all.h"

void seirinki::XdGUI::add_dialogs(GameLib& app) {
    add_dialog_text(app);
    add_dialog_select(app);
    add_dialog_notice(app);
    add_dialog_chart(app);
    add_dialog_quantity(app);
}
