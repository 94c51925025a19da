/*
 * Supplies the rows of the start screen with names, values and explanations. startOptionTbl turns
 * a row into an option number, which the general option functions read and write. The row at Max()
 * starts the game and has no option behind it, so GetName and GetValue must not be called with it,
 * while GetSetumei and Step handle it.
 */
#include "ui/data/start_options.h"

#include "data/texts/interface.h"
#include "data/texts/options.h"
#include "messages/system.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/data/options.h"
#include "ui/framework/input_focus.h"

namespace seirinki::XdGUI::Info::Start {

int Max() { return GDAT::startOptionTbl.size(); }

namespace {

/// Whether a row is an option. The last row starts the game instead.
bool is_option(int row) { return row < Max(); }

}  // namespace

void Begin(GameLib& app) {
    constexpr int kNormal = 1;
    set(app, saved::option_difficulty, kNormal);
    app.startOptionIdx = choosing;
}

std::string_view GetName(int row) { return MSTR::opt_idx_str[GDAT::startOptionTbl[row]]; }

std::string_view GetValue(GameLib& app, int row) {
    return GetOptionButtonText(app, GDAT::startOptionTbl[row]);
}

Explanation GetSetumei(GameLib& app, int row) {
    if (!is_option(row)) return {"ストーリー開始", message::options_can_be_changed};
    const int value = GetOptionItemValue(app, GDAT::startOptionTbl[row]);
    // The option's value is itself the index of its explanation, so both must be in the same
    // order.
    const StartChoice choice = GDAT::startOptionSetumei[row][value];
    return {choice.name, choice.setumei};
}

void Step(GameLib& app, int row, int change) {
    if (!is_option(row)) return;
    const int option = GDAT::startOptionTbl[row];
    // There is one explanation per value, so their number is also the limit at which the choice
    // wraps around.
    const int count = GDAT::startOptionSetumei[row].size();
    const int value = GetOptionItemValue(app, option);
    Bridge::Option::SetOptionDat(app, option,
                                 InputFocus::next_list_index(app, value, change, count));
}

}  // namespace seirinki::XdGUI::Info::Start
