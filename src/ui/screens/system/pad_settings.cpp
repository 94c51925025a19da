#include <string>

#include "data/texts/interface.h"
#include "data/texts/options.h"
#include "input/pad.h"
#include "say/system.h"
#include "state/save_map.h"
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
enum PadRow : int { kUse, kConfirm, kBack, kPadRows };
enum HandOption : int {
    kCommandSide = 29,
    kAutoStays = 33,
    kKeepsWalking = 16,
    kEncounterRate = 19
};

/// The rows below the gamepad rows: options, and the values that they offer.
struct OptionRow {
    int option, first, count;
};
constexpr OptionRow kOptions[] = {
    {kCommandSide, 0, 2}, {kAutoStays, 0, 2}, {kKeepsWalking, 0, 2}, {kEncounterRate, 1, 3}};
constexpr int kRows = kPadRows + static_cast<int>(std::size(kOptions));

/// Returns the button of a row, such as "ボタンＦ（下）".
std::string button_of(const GameLib& app, int row) {
    constexpr int kFirstButton = 4;
    const int button = get(app, place::gamepad_buttons[row - kConfirm]) - kFirstButton;
    const bool right = (row == kConfirm) == confirm_lies_right(app);
    return std::string(GDAT::gpad_opt_btn_str[button]) + (right ? "（右）" : "（下）");
}

std::string_view name_of(int row) {
    if (row < kPadRows) return GDAT::gpad_opt_str[row];
    const int option = kOptions[row - kPadRows].option;
    return option == kKeepsWalking    ? say::keeps_walking
           : option == kEncounterRate ? say::encounter_rate
                                      : MSTR::opt_idx_str[option];
}

std::string value_of(GameLib& app, int row) {
    if (row == kUse) return uses_pad(app) ? "ON" : "OFF";
    if (row < kPadRows) return button_of(app, row);
    const int option = kOptions[row - kPadRows].option;
    if (option != kEncounterRate) return std::string(GetOptionButtonText(app, option));
    const int rate = GetOptionItemValue(app, option);
    return rate == 1   ? say::fewer_encounters
           : rate == 3 ? say::more_encounters
                       : say::usual_encounters;
}

std::string guide_of(int row) {
    if (row == kUse) return say::what_pad_use_does;
    if (row < kPadRows) return say::what_pad_buttons_do;
    const int option = kOptions[row - kPadRows].option;
    if (option == kKeepsWalking) return say::what_keeping_on_does;
    if (option == kEncounterRate) return say::what_encounter_rate_does;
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
            screen().get<rt::ui::Text>("setumei")->text = guide_of(row);
            rows_.refresh();
        };
        rows_.on_decide = [this](int row) { change(row, 1); };
        rows_.on_key = [this](ESelectableDir dir) {
            const bool across = dir == ESelectableDir::Left || dir == ESelectableDir::Right;
            if (across) change(rows_.selected(), dir == ESelectableDir::Left ? -1 : 1);
            return !across;
        };
        const auto fill = [this](ValueRow& row, int i) {
            row.GetText("TEXT1")->text = name_of(i);
            row.GetText("TEXT2")->text = value_of(app, i);
            row.ShowArrows(i == rows_.selected());
            row.on_step = [this](int changed, int by) { change(changed, by); };
        };
        rows_.show(kRows, fill, kConfirm, kUse);
    }
    void Setup() override { rows_.take_focus(); }
    void Run() override {
        if (!exchanges_ || !exchange_pad_buttons(app)) return;
        exchanges_ = false;
        rows_.refresh();
    }

  private:
    void change(int row, int by) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        if (row >= kPadRows) {
            step(kOptions[row - kPadRows], by);
        } else if (row != kUse) {
            exchanges_ = true;
        } else if (uses_pad(app)) {
            // Ask first: a player who only has a gamepad would be locked out.
            Bridge::ask(app, this, {.text = say::stop_hearing_pad}, [this] { hear_pad(false); });
        } else {
            hear_pad(true);
        }
        rows_.refresh();
    }

    void step(const OptionRow& row, int by) {
        const int now = GetOptionItemValue(app, row.option) - row.first;
        Bridge::Option::SetOptionDat(app, row.option,
                                     row.first + InputFocus::next_value(app, now, by, row.count));
    }

    void hear_pad(bool on) {
        use_pad(app, on);
        rows_.refresh();
    }

    SelectList<ValueRow> rows_{*this};
    bool exchanges_ = false;  ///< swap the buttons as soon as both are released
};

const Screen<PadSettings> kPadSettings{"PadSettings"};

}  // namespace
}  // namespace seirinki::XdGUI
