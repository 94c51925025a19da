#include "ui/screens/system/options.h"

#include <algorithm>
#include <utility>

#include "common/counted_actions.h"
#include "common/text.h"
#include "messages/system.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "ui/data/options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

namespace Option = Bridge::Option;

enum OptionButton : int { kTerms, kRights, kVersion };
constexpr int kShortVersion = 0, kDetailedVersion = 1;  ///< for `Option::GetVertion`

/// Whether the options are shown over the main menu; otherwise they are shown over the title.
bool is_over_menu(GameLib& app) { return Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP); }

/// Returns the next multiple of ten above or below the value of a gauge.
int next_gauge_value(int value, int by) {
    constexpr int kStep = 10, kFull = 100;
    const int next_step = by > 0 ? value / kStep + 1 : (value - 1) / kStep;
    return std::clamp(next_step * kStep, 0, kFull);
}

}  // namespace

void Option00_Controller::Initialize() {
    const auto [first, selected] = Tab::GetStoredInfo(app, ETabType::Options);
    list_.can_select = [](int row) { return !Option::IsHeadItem(row); };
    list_.on_select = [this](int row) { on_row_selected(row); };
    list_.on_confirm = [this](int row) { on_row_confirmed(row); };
    list_.on_key = [this](ESelectableDir dir) { return on_direction_key(dir); };
    list_.show(
        Option::ItemMax(), [this](OptElements& element, int row) { fill_row(element, row); },
        selected, selected == 0 ? 0 : first);
    add_buttons();
}

void Option00_Controller::fill_row(OptElements& element, int row) {
    element.on_step = [this](int option, int by) { step_value(option, by); };
    element.on_drag = [this](int option, int value) { drag_gauge(option, value); };
    element.on_release = [this] {
        drag_start_frame_ = 0;
        store_system_record(app);
    };
    element.Show(row);
    const bool is_editable = is_editing_ || !Bridge::IsKeyInput(app);
    element.SetEditable(is_editable && row == list_.selected());
}

void Option00_Controller::add_buttons() {
    // In the order of `OptionButton`.
    constexpr const char* kNames[] = {"eula_sc_button", "kiyaku_sc_button", "detail_sc_button"};
    for (const char* name : kNames) {
        const int id = static_cast<int>(buttons_.size());
        buttons_.push_back(std::make_unique<UiButton>(app, *screen().object(name), id));
    }
    buttons_[kVersion]->SetText(Option::GetVertion(app, kShortVersion));
    add_button("pad_sc_button", "コントローラー設定", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::BackBtn::ClearTitle(app);
        open_page(app, Page::pad_settings);
    });
}

void Option00_Controller::Setup() {
    list_.take_focus();
    Bridge::BackBtn::Init(app, is_over_menu(app));
    if (is_over_menu(app)) count_action(app, CountedAction::changed_options);
    const auto terms = [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Option::GotoEula(app);
    };
    const auto rights = [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::BackBtn::ClearTitle(app);
        open_page(app, Page::licences);
    };
    buttons_[kTerms]->SetOnClickListener([terms](int) { terms(); });
    buttons_[kRights]->SetOnClickListener([rights](int) { rights(); });
    buttons_[kVersion]->SetOnClickListener([this](int) { on_version_pressed(); });
    InputFocus::SetSpecialKeyActionSet(app, terms, InputFocus::SPECIAL_KEY_Y, Layer,
                                       buttons_[kTerms]->Root());
    InputFocus::SetSpecialKeyActionSet(app, rights, InputFocus::SPECIAL_KEY_START, Layer,
                                       buttons_[kRights]->Root());
}

void Option00_Controller::Run() {
    if (Driver::state(app).isKeyInputFlagChange) update_arrows();
    constexpr bool kHandlesPress = true;
    const bool is_title_key_pressed = Bridge::BackBtn::RunTitle(app, kHandlesPress);
    if (is_title_key_pressed && !Bridge::IsDialogRunning(app)) confirm_return_to_title();
}

void Option00_Controller::WakeupEnd() {
    list_.refresh();
    Bridge::BackBtn::Init(app, is_over_menu(app));
}

void Option00_Controller::DestroyBegin() {
    list_.save_position(ETabType::Options);
    Bridge::BackBtn::ClearTitle(app);
}

void Option00_Controller::on_row_selected(int row) {
    std::string lines;
    for (const std::string_view line : Option::GetGuide(app, row)) lines.append(line).append("\n");
    screen().get<rt::ui::Text>("setumei")->text = lines;
    is_editing_ = entered_by_key_ = false;
    update_arrows();
}

/// Shows the arrows of the selected row if it can be changed now.
void Option00_Controller::update_arrows() {
    const bool is_editable = is_editing_ || !Bridge::IsKeyInput(app);
    list_.for_each_row(
        [&](OptElements& row) { row.SetEditable(is_editable && row.Id == list_.selected()); });
}

void Option00_Controller::on_row_confirmed(int row) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // Rows with a single value open a page or a question. For options that can't be changed now,
    // `set_value` explains why.
    constexpr int kOnlyValue = 0;
    const bool has_single_value = Option::GetSelectMax(row) == 1;
    if (!Option::IsTitleChageItem(app, row) || has_single_value) return set_value(row, kOnlyValue);
    if (Bridge::IsKeyInput(app)) {
        is_editing_ = entered_by_key_ = !is_editing_;  // enters the row or leaves it
        return update_arrows();
    }
    if (!Option::IsGauge(row)) step_value(row, 1);
}

void Option00_Controller::step_value(int row, int by) {
    const int count = Option::GetSelectMax(row);
    if (row != list_.selected() || count <= 1) return;
    Bridge::Sound::PlaySe(app, Bridge::IsKeyInput(app) ? ESound::Select : ESound::OK);
    const int value = Option::GetSelectNum(app, row);
    set_value(row, Option::IsGauge(row) ? next_gauge_value(value, by)
                                        : InputFocus::next_list_index(app, value, by, count));
}

/// Handles a touch on a gauge. If the gauge's row isn't selected yet, the touch selects it but
/// doesn't change the value at first, because the player may only have wanted to select the row.
/// The gauge follows the finger once the finger has moved, or has rested there for a while.
void Option00_Controller::drag_gauge(int row, int value) {
    constexpr long kHoldFrames = 36;
    constexpr int kMinDrag = 4;
    const long frame = object().scene().clock.frame;
    if (row != list_.selected()) {
        list_.select(row);
        drag_start_frame_ = frame + kHoldFrames;
        touch_start_value_ = value;
    }
    if (std::abs(value - touch_start_value_) >= kMinDrag) drag_start_frame_ = frame;
    const int option = Option::GetType(row);
    if (frame >= drag_start_frame_ && value != GetOptionItemValue(app, option))
        Option::apply_option(app, option, value);
}

/// Sets the value of a row, and opens the page, question or message that belongs to it.
void Option00_Controller::set_value(int row, int value) {
    Option::SetSelectNum(app, row, value);
    list_.for_each_row([&](OptElements& option_row) {
        if (option_row.Id == row) option_row.Update();
    });
    // `SetSelectNum` stores here what the screen has to do next.
    const int next_step = std::exchange(app.sys->spc_setting_flg, Option::OPT_SETTING_NON);
    switch (next_step) {
        case Option::OPT_SETTING_VOL_RESET:
            return confirm_sound_reset();
        case Option::OPT_SETTING_VOL_RESET_OK:
            return list_.refresh();
        case Option::OPT_SETTING_PAD:
            Bridge::BackBtn::ClearTitle(app);
            return open_page(app, Page::pad_position);
        case Option::OPT_SETTING_TITLE_ERR:
            return show_message(message::not_from_title);
        default:
            return;
    }
}

void Option00_Controller::confirm_sound_reset() {
    constexpr int kConfirmed = 1;
    Bridge::ask_question(app, this, {.text = message::reset_sound},
                         [this] { set_value(list_.selected(), kConfirmed); });
}

/// Handles a direction key. Returns whether the list should handle it instead. Left and right
/// change the value of a row that has been entered. Otherwise right enters the row and changes its
/// value at once, and left moves to the tabs. Over the title there are no tabs, so left enters the
/// row, too.
bool Option00_Controller::on_direction_key(ESelectableDir dir) {
    const bool is_left = dir == ESelectableDir::Left,
               is_horizontal = is_left || dir == ESelectableDir::Right;
    if (!is_horizontal) return true;
    if (!is_editing_) {
        if (InputFocus::GetIsTabMode(app, Layer) || (is_left && is_over_menu(app))) return true;
        const int row = list_.selected();
        is_editing_ = Option::IsTitleChageItem(app, row) && Option::GetSelectMax(row) > 1;
        update_arrows();
    }
    if (is_editing_) step_value(list_.selected(), is_left ? -1 : 1);
    return false;
}

/// Handles the back key. If the player has entered a row with the confirm key, only leaves the row.
bool Option00_Controller::Back() {
    const bool leaves_row = is_editing_ && entered_by_key_;
    is_editing_ = false;
    if (!leaves_row) return false;
    entered_by_key_ = false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    update_arrows();
    return true;
}

void Option00_Controller::confirm_return_to_title() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::ask_question(app, this, {.text = message::go_back_to_title}, [this] {
        Bridge::BackBtn::End(app);
        Bridge::SetGuiCommand(app, GCOM::GUICOM_TITLE_RET, {kPhaseTitleSetUp});
    });
}

void Option00_Controller::on_version_pressed() {
    shows_build_ = !shows_build_;
    constexpr float kLarge = 18, kSmall = 16;
    std::string version = Option::GetVertion(app, shows_build_ ? kDetailedVersion : kShortVersion);
    replace(version, "]\n", "] ");  // there is only room for two lines
    buttons_[kVersion]->Text->text = std::move(version);
    buttons_[kVersion]->Text->font_size = shows_build_ ? kSmall : kLarge;
    // Repeated presses of this button unlock the thaw room.
    const bool has_unlocked_thaw_room = Option::HatakeInjusticeUnLockSelect(app);
    if (has_unlocked_thaw_room) show_message(message::thaw_room_watch_reset);
}

namespace {

const Screen<Option00_Controller> kOption00{"Option00"};

}  // namespace

}  // namespace seirinki::XdGUI
