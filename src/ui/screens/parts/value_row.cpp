/*
 * Connects the two arrows of a row to `on_step`, which receives the row's `Id` and -1 for the left
 * arrow or 1 for the right one.
 */
#include "ui/screens/parts/value_row.h"

namespace seirinki::XdGUI {

void ValueRow::OtherInit() {
    constexpr const char* kArrows[] = {"scroll_L_sc_button", "scroll_R_sc_button"};
    for (int side = 0; side < 2; ++side) {
        arrows_[side] = GetObj(kArrows[side]);
        arrows_[side]->get<rt::ui::Button>()->on_click.add([this, side] {
            // Both `on_step` and `Id` are read at the press, so they can be set after
            // initialisation.
            if (on_step) on_step(Id, side == 0 ? -1 : 1);
        });
    }
}

void ValueRow::ShowArrows(bool shown) {
    for (const Handle<rt::Object>& arrow : arrows_) arrow->set_active(shown);
}

}  // namespace seirinki::XdGUI
