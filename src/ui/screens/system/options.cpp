#include "ui/screens/system/options.h"

#include <algorithm>
#include <utility>

#include "common/deeds.h"
#include "common/text.h"
#include "platform/records.h"
#include "say/system.h"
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

/// Whether the options are shown over the main menu; otherwise they are shown over the title.
bool in_menu(GameLib& app) { return Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP); }

}  // namespace

void Option00_Controller::Initialize() {
    const auto [first, selected] = Tab::GetStoredInfo(app, ETabType::Options);
    list_.can_select = [](int row) { return !Option::IsHeadItem(row); };
    list_.on_select = [this](int row) { tell(row); };
    list_.on_decide = [this](int row) { decide(row); };
    list_.on_key = [this](ESelectableDir dir) { return key(dir); };
    list_.show(
        Option::ItemMax(),
        [this](OptElements& row, int i) {
            row.on_step = [this](int option, int by) { step(option, by); };
            row.on_drag = [this](int option, int value) { drag(option, value); };
            row.on_release = [this] {
                pulls_from_ = 0;
                store_system_record(app);
            };
            row.Show(i);
            row.SetChanges(i == list_.selected() && (entered_ || !Bridge::IsKeyInput(app)));
        },
        selected, selected == 0 ? 0 : first);
    constexpr const char* kNames[] = {"eula_sc_button", "kiyaku_sc_button", "detail_sc_button"};
    for (const char* name : kNames) {
        const int id = static_cast<int>(buttons_.size());
        buttons_.push_back(std::make_unique<UiButton>(app, *screen().object(name), id));
    }
    buttons_[kVersion]->SetText(Option::GetVertion(app, 0));
    add_button("pad_sc_button", "コントローラー設定", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::BackBtn::ClearTitle(app);
        open_page(app, Page::pad_settings);
    });
}

void Option00_Controller::Setup() {
    list_.take_focus();
    Bridge::BackBtn::Init(app, in_menu(app));
    if (in_menu(app)) did(app, Deed::changed_options);
    const auto terms = [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Option::GotoEula(app);
    };
    const auto rights = [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::BackBtn::ClearTitle(app);
        open_page(app, Page::rights);
    };
    buttons_[kTerms]->SetOnClickListener([terms](int) { terms(); });
    buttons_[kRights]->SetOnClickListener([rights](int) { rights(); });
    buttons_[kVersion]->SetOnClickListener([this](int) { tap_version(); });
    InputFocus::SetSpecialKeyActionSet(app, terms, InputFocus::SPECIAL_KEY_Y, Layer,
                                       buttons_[kTerms]->Root());
    InputFocus::SetSpecialKeyActionSet(app, rights, InputFocus::SPECIAL_KEY_START, Layer,
                                       buttons_[kRights]->Root());
}

void Option00_Controller::Run() {
    if (Driver::state(app).isKeyInputFlagChange) show_change();
    if (Bridge::BackBtn::RunTitle(app, true) && !Bridge::IsDialogRunning(app)) leave_for_title();
}

void Option00_Controller::WakeupEnd() {
    list_.refresh();
    Bridge::BackBtn::Init(app, in_menu(app));
}

void Option00_Controller::DestroyBegin() {
    list_.keep_place(ETabType::Options);
    Bridge::BackBtn::ClearTitle(app);
}

void Option00_Controller::tell(int row) {
    std::string lines;
    for (const std::string_view line : Option::GetGuide(app, row)) lines.append(line).append("\n");
    screen().get<rt::ui::Text>("setumei")->text = lines;
    entered_ = confirmed_ = false;
    show_change();
}

/// Shows the arrows of the selected row if it can be changed now.
void Option00_Controller::show_change() {
    const bool changes = entered_ || !Bridge::IsKeyInput(app);
    list_.each([&](OptElements& row) { row.SetChanges(changes && row.Id == list_.selected()); });
}

void Option00_Controller::decide(int row) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const bool leads_somewhere = Option::GetSelectMax(row) == 1;
    if (!Option::IsTitleChageItem(app, row) || leads_somewhere) return store(row, 0);
    if (Bridge::IsKeyInput(app)) {
        entered_ = confirmed_ = !entered_;
        return show_change();
    }
    if (!Option::IsGauge(row)) step(row, 1);
}

void Option00_Controller::step(int row, int by) {
    const int count = Option::GetSelectMax(row);
    if (row != list_.selected() || count <= 1) return;
    Bridge::Sound::PlaySe(app, Bridge::IsKeyInput(app) ? ESound::Select : ESound::OK);
    const int value = Option::GetSelectNum(app, row);
    if (!Option::IsGauge(row)) return store(row, InputFocus::next_value(app, value, by, count));
    constexpr int kStep = 10, kFull = 100;
    const int below = value - value % kStep;
    const int next = by > 0 ? below + kStep : below == value ? value - kStep : below;
    store(row, std::clamp(next, 0, kFull));
}

/// Handles a touch on a gauge. If the gauge's row isn't selected yet, the touch selects it but
/// doesn't change the value at first, because the player may only have wanted to select the row.
/// The gauge follows the finger once the finger has moved, or has rested there for a while.
void Option00_Controller::drag(int row, int value) {
    constexpr long kRest = 36;
    constexpr int kPull = 4;
    const long now = object().scene().clock.frame;
    if (row != list_.selected()) {
        list_.select(row);
        pulls_from_ = now + kRest;
        landed_on_ = value;
    }
    if (std::abs(value - landed_on_) >= kPull) pulls_from_ = now;
    const int option = Option::GetType(row);
    if (now >= pulls_from_ && value != GetOptionItemValue(app, option))
        Option::try_option(app, option, value);
}

void Option00_Controller::store(int row, int value) {
    Option::SetSelectNum(app, row, value);
    list_.each([&](OptElements& shown) {
        if (shown.Id == row) shown.Update();
    });
    switch (std::exchange(app.sys->spc_setting_flg, Option::OPT_SETTING_NON)) {
        case Option::OPT_SETTING_VOL_RESET:
            return ask_reset();
        case Option::OPT_SETTING_VOL_RESET_OK:
            return list_.refresh();
        case Option::OPT_SETTING_PAD:
            Bridge::BackBtn::ClearTitle(app);
            return open_page(app, Page::pad_place);
        case Option::OPT_SETTING_TITLE_ERR:
            return say(say::not_from_title);
        default:
            return;
    }
}

void Option00_Controller::ask_reset() {
    Bridge::ask(app, this, {.text = say::reset_sound}, [this] { store(list_.selected(), 1); });
}

/// Handles a direction key. Left and right change the value of a row that has been entered.
/// Otherwise right enters the row and changes its value at once, and left moves to the tabs. Over
/// the title there are no tabs, so left enters the row, too.
bool Option00_Controller::key(ESelectableDir dir) {
    const bool left = dir == ESelectableDir::Left, across = left || dir == ESelectableDir::Right;
    if (!across) return true;
    if (!entered_) {
        if (InputFocus::GetIsTabMode(app, Layer) || (left && in_menu(app))) return true;
        const int row = list_.selected();
        entered_ = Option::IsTitleChageItem(app, row) && Option::GetSelectMax(row) > 1;
        show_change();
    }
    if (entered_) step(list_.selected(), left ? -1 : 1);
    return false;
}

bool Option00_Controller::Back() {
    if (!std::exchange(entered_, false) || !std::exchange(confirmed_, false)) return false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    show_change();
    return true;
}

void Option00_Controller::leave_for_title() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::ask(app, this, {.text = say::go_back_to_title}, [this] {
        Bridge::BackBtn::End(app);
        Bridge::SetGuiCommand(app, GCOM::GUICOM_TITLE_RET, {kPhaseTitleSetUp});
    });
}

void Option00_Controller::tap_version() {
    build_ = !build_;
    constexpr float kLarge = 18, kSmall = 16;
    std::string version = Option::GetVertion(app, build_ ? 1 : 0);
    replace(version, "]\n", "] ");  // there is only room for two lines
    buttons_[kVersion]->Text->text = std::move(version);
    buttons_[kVersion]->Text->font_size = build_ ? kSmall : kLarge;
    if (!Option::HatakeInjusticeUnLockSelect(app)) return;
    say(say::thaw_room_watch_reset);
}

namespace {

const Screen<Option00_Controller> kOption00{"Option00"};

}  // namespace

}  // namespace seirinki::XdGUI
