#include <string>

#include "data/texts/interface.h"
#include "data/texts/options.h"
#include "input/gamepad.h"
#include "messages/system.h"
#include "state/save_layout.h"
#include "ui/data/options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/select_list.h"
#include "ui/framework/sound.h"
#include "ui/screens/parts/value_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// A change in the row for confirm or in the row for back has the same effect: the two functions
// exchange their buttons.
enum PadRow : int { kPadEnabled, kConfirm, kBack, kPadRows };
enum PadOption : int {
    kCommandSide = 29,
    kAutoStays = 33,
    kKeepsWalking = 16,
    kEncounterRate = 19
};

/// The rows below the gamepad rows: options, and the values that they offer.
struct OptionRow {
    int option, first_value, value_count;
};
constexpr OptionRow kOptions[] = {
    {kCommandSide, 0, 2}, {kAutoStays, 0, 2}, {kKeepsWalking, 0, 2}, {kEncounterRate, 1, 3}};
constexpr int kRowCount = kPadRows + static_cast<int>(std::size(kOptions));

/// Returns the button for `kConfirm` or `kBack`, such as "ボタンＦ（下）". One of them is the right
/// button of the gamepad, the other one is the lower button.
std::string button_name(const GameLib& app, int row) {
    const int logical_button = get(app, saved::gamepad_buttons[row - kConfirm]);
    const int name_index = logical_button - pad_direction::count;  // directions have no names
    const bool is_right = (row == kConfirm) == is_confirm_on_right(app);
    return std::string(GDAT::gpad_opt_btn_str[name_index]) + (is_right ? "（右）" : "（下）");
}

std::string_view row_name(int row) {
    if (row < kPadRows) return GDAT::gpad_opt_str[row];
    const int option = kOptions[row - kPadRows].option;
    if (option == kKeepsWalking) return message::keeps_walking;
    if (option == kEncounterRate) return message::encounter_rate;
    return MSTR::opt_idx_str[option];
}

std::string row_value(GameLib& app, int row) {
    if (row == kPadEnabled) return is_pad_enabled(app) ? "ON" : "OFF";
    if (row < kPadRows) return button_name(app, row);
    const int option = kOptions[row - kPadRows].option;
    if (option != kEncounterRate) return std::string(GetOptionButtonText(app, option));
    enum EncounterRate : int { kFewer = 1, kUsual = 2, kMore = 3 };
    switch (GetOptionItemValue(app, option)) {
        case kFewer:
            return message::fewer_encounters;
        case kMore:
            return message::more_encounters;
        default:
            return message::usual_encounters;
    }
}

std::string row_description(int row) {
    if (row == kPadEnabled) return message::what_pad_use_does;
    if (row < kPadRows) return message::what_pad_buttons_do;
    const int option = kOptions[row - kPadRows].option;
    if (option == kKeepsWalking) return message::what_keeping_on_does;
    if (option == kEncounterRate) return message::what_encounter_rate_does;
    std::string lines;
    for (const std::string_view line : MSTR::opt_setumei_tbl[option])
        lines.append(line).append("\n");
    return lines;
}

/// The page of controller settings: the gamepad and its buttons, the commands of battles, and
/// walking.
class PadSettings : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override {
        rows_.on_select = [this](int row) {
            screen().get<rt::ui::Text>("setumei")->text = row_description(row);
            rows_.refresh();
        };
        rows_.on_confirm = [this](int row) { change_row(row, 1); };
        rows_.on_key = [this](ESelectableDir dir) {
            const bool is_horizontal = dir == ESelectableDir::Left || dir == ESelectableDir::Right;
            if (is_horizontal) change_row(rows_.selected(), dir == ESelectableDir::Left ? -1 : 1);
            return !is_horizontal;
        };
        const auto fill_row = [this](ValueRow& row, int i) {
            row.GetText("TEXT1")->text = row_name(i);
            row.GetText("TEXT2")->text = row_value(app, i);
            row.ShowArrows(i == rows_.selected());
            row.on_step = [this](int changed_row, int by) { change_row(changed_row, by); };
        };
        constexpr int kSelectedRow = kConfirm, kFirstVisibleRow = 0;
        rows_.show(kRowCount, fill_row, kSelectedRow, kFirstVisibleRow);
    }
    void Setup() override { rows_.take_focus(); }
    void Run() override {
        if (!is_button_swap_pending_) return;
        const bool is_swapped = swap_pad_buttons(app);
        if (!is_swapped) return;  // try again in the next frame
        is_button_swap_pending_ = false;
        rows_.refresh();
    }

  private:
    void change_row(int row, int by) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        if (row >= kPadRows) {
            step_option(kOptions[row - kPadRows], by);
        } else if (row != kPadEnabled) {
            is_button_swap_pending_ = true;
        } else if (is_pad_enabled(app)) {
            // Ask first: a player who only has a gamepad would be locked out.
            Bridge::ask_question(app, this, {.text = message::stop_hearing_pad},
                                 [this] { apply_pad_setting(false); });
        } else {
            apply_pad_setting(true);
        }
        rows_.refresh();
    }

    void step_option(const OptionRow& row, int by) {
        const int current = GetOptionItemValue(app, row.option) - row.first_value;
        Bridge::Option::SetOptionDat(
            app, row.option,
            row.first_value + InputFocus::next_list_index(app, current, by, row.value_count));
    }

    void apply_pad_setting(bool on) {
        set_pad_enabled(app, on);
        rows_.refresh();
    }

    SelectList<ValueRow> rows_{*this};
    bool is_button_swap_pending_ = false;  ///< swap the buttons as soon as both are released
};

const Screen<PadSettings> kPadSettings{"PadSettings"};

}  // namespace
}  // namespace seirinki::XdGUI
