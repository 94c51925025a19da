#include <string>

#include "data/texts/interface.h"
#include "data/texts/options.h"
#include "input/pad.h"
#include "say/system.h"
#include "state/save_map.h"
#include "ui/data/options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/select_list.h"
#include "ui/framework/sound.h"
#include "ui/screens/parts/value_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kPadButtons = 2;              ///< rows: confirm and back, which share two buttons
constexpr int kBattleOptions[] = {29, 33};  ///< the rows below them
constexpr int kRows = kPadButtons + static_cast<int>(std::size(kBattleOptions));

int option_of(int row) { return kBattleOptions[row - kPadButtons]; }

/// "ボタンＦ（下）"
std::string button_of(const GameLib& app, int row) {
    constexpr int kFirstButton = 4;
    const int button = get(app, place::gamepad_buttons[row]) - kFirstButton;
    const bool right = (row == 0) == confirms_with_right(app);
    return std::string(GDAT::gpad_opt_btn_str[button]) + (right ? "（右）" : "（下）");
}

std::string guide_of(int row) {
    if (row < kPadButtons) return say::what_pad_buttons_do;
    std::string lines;
    for (const std::string_view line : MSTR::opt_setumei_tbl[option_of(row)])
        lines.append(line).append("\n");
    return lines;
}

/// What belongs to hands: the pad's buttons, and where commands stand and stay in battles. All rows
/// have two values, so whatever changes one takes the other.
class PadSettings : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override {
        rows_.on_select = [this](int row) {
            screen().get<rt::ui::Text>("setumei")->text = guide_of(row);
            rows_.refresh();
        };
        rows_.on_decide = [this](int row) { change(row); };
        rows_.on_key = [this](ESelectableDir dir) {
            const bool across = dir == ESelectableDir::Left || dir == ESelectableDir::Right;
            if (across) change(rows_.selected());
            return !across;
        };
        rows_.show(kRows, [this](ValueRow& row, int i) {
            const bool pad = i < kPadButtons;
            row.GetText("TEXT1")->text =
                pad ? GDAT::gpad_opt_str[1 + i] : MSTR::opt_idx_str[option_of(i)];
            row.GetText("TEXT2")->text =
                pad ? button_of(app, i) : std::string(GetOptionButtonText(app, option_of(i)));
            row.ShowArrows(i == rows_.selected());
            row.on_step = [this](int changed, int) { change(changed); };
        });
    }
    void Setup() override { rows_.take_focus(); }
    void Run() override {
        if (!exchanges_ || !exchange_pad_buttons(app)) return;
        exchanges_ = false;
        rows_.refresh();
    }

  private:
    void change(int row) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        if (row < kPadButtons)
            exchanges_ = true;
        else
            Bridge::Option::SetOptionDat(app, option_of(row),
                                         1 - GetOptionItemValue(app, option_of(row)));
        rows_.refresh();
    }

    SelectList<ValueRow> rows_{*this};
    bool exchanges_ = false;  ///< as soon as both buttons are up
};

const Screen<PadSettings> kPadSettings{"PadSettings"};

}  // namespace
}  // namespace seirinki::XdGUI
