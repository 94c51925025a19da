/*
 * Passes the game's requests to the operating system through the state that `device_init` stores
 * in `app.sys->device`. Until that has run, `device_state` returns null, and the functions that
 * use it do nothing or return a default. When the system can't open an address, the request falls
 * back to `show_pages`, which puts a text into the game's own window. Reminders span two runs:
 * destroying the state schedules them, and the next `device_init` cancels them.
 */
#include "platform/device_services.h"

#include <array>

#include "common/notify.h"
#include "data/texts/notices.h"
#include "messages/system.h"
#include "platform/bundles.h"
#include "platform/device_state.h"
#include "platform/purse.h"
#include "platform/screenshots.h"
#include "platform/version.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr std::array kReminderDays{3, 7, 31};

DeviceState* device_state(const GameLib& app) { return app.sys->device.get(); }

}  // namespace

// Runs before the members are destroyed, so `device` and `settings` are still usable here. Each
// reminder counts from this moment: the first comes after 3 * 24 = 72 hours.
DeviceState::~DeviceState() {
    if (settings.reminders != "yes") return;
    for (const int days : kReminderDays)
        device->schedule_reminder(std::chrono::hours(days * 24), "星輪記",
                                  message::adventure_waits);
}

void device_init(GameLib& app, GameSettings settings, std::unique_ptr<Device> device) {
    // The player is back. New reminders are scheduled when the game ends.
    if (settings.reminders == "yes") device->cancel_reminders();
    app.sys->date_host = settings.date_server;
    // "host/" becomes "host". Only one slash is removed, and an empty host stays empty.
    if (app.sys->date_host.ends_with('/')) app.sys->date_host.pop_back();
    app.sys->model_name = device->model();
    // Moves from `settings` and `device`, so everything that reads them must come before this
    // line.
    app.sys->device.reset(new DeviceState{std::move(settings), std::move(device)});
    kakin_dat_read(app);
}

void KakinPointBuyReq(GameLib& app) { app.sys->kakin_req_flg = shop_request::buy; }

bool is_device_window_open(const GameLib& app) {
    const DeviceState* state = device_state(app);
    return state && state->window != DeviceState::Window::none;
}

// Replaces the pages of a window that is already open and starts again at the first page. An empty
// list changes nothing, so an open window always has a page to show.
void show_pages(GameLib& app, std::vector<std::vector<std::string>> pages) {
    DeviceState* state = device_state(app);
    if (!state || pages.empty()) return;
    state->pages = std::move(pages);
    state->page = 0;
    state->open_window(DeviceState::Window::pages);
}

void eulaView(GameLib& app) {
    std::vector<std::vector<std::string>> pages;
    for (int page = 0; page < GDAT::terms_pages.size(); ++page) {
        const auto lines = GDAT::terms_pages[page];
        pages.emplace_back(lines.begin(), lines.end());
    }
    show_pages(app, std::move(pages));
}

std::string eulaVer() { return "1.0"; }

bool eulaCheck(const GameLib& app) { return !get(app, saved::terms_accepted); }

void otoiawase_req(GameLib& app) {
    DeviceState* state = device_state(app);
    if (!state) return;
    // The blank lines at the start leave room for the player's message above the app code and
    // version.
    const std::string text =
        "\n\n----\n" + state->settings.app_code + " Ver." + ver_str_get() + "\n";
    const std::string address = mailto_link(state->settings.support_mail, "星輪記", text);
    // `mailto_link` returns "" for an invalid support address. That case and a missing mail
    // program both lead to the window below.
    if (!address.empty() && state->device->open_address(address)) return;
    show_pages(app, {split_lines(message::no_mail)});
}

void jump_web_page2(GameLib& app) {
    DeviceState* state = device_state(app);
    if (!state || state->device->open_address(state->settings.web_page)) return;
    show_pages(app, {split_lines(message::no_web_page)});
}

bool has_support_mail(const GameLib& app) {
    const DeviceState* state = device_state(app);
    return state && !state->settings.support_mail.empty();
}

bool has_store_page(const GameLib& app) {
    const DeviceState* state = device_state(app);
    return state && !state->settings.store_page.empty();
}

void open_store_page(GameLib& app) {
    DeviceState* state = device_state(app);
    if (!state || state->device->open_address(state->settings.store_page)) return;
    show_pages(app, {split_lines(message::no_review_page)});
}

void share_text(GameLib& app, const std::string& text) {
    DeviceState* state = device_state(app);
    if (!state) return;
    // The link follows without a separator, so `text` must already end with a space or line break
    // if one is wanted.
    const bool copied = state->device->copy_to_clipboard(text + state->settings.share_link);
    notify_req(app, "シェア", copied ? message::text_copied : message::text_not_copied,
               NoticeTime::brief);
}

bool HasPermission(const GameLib& app) {
    const DeviceState* state = device_state(app);
    return state && state->device->can_save_screenshots();
}

void RequestPermission(GameLib& app) { app.sys->requestedActionFlag = HasPermission(app); }

void OpenApplicationSetting(GameLib& app) {
    show_pages(app, {split_lines(message::folder_needs_permission(screenshot_folder().string()))});
}

void vibrate(GameLib& app) {
    if (DeviceState* state = device_state(app)) state->device->vibrate();
}

bool has_a_on_right(const GameLib& app) {
    const DeviceState* state = device_state(app);
    return state && state->device->has_a_on_right();
}

// Accepts normal and full-width letters: "Ｘ" gives "□" on a gamepad with shapes, while "A" comes
// back unchanged. The result may point into the caller's text, which must therefore outlive it.
std::string_view gamepad_button_label(const GameLib& app, std::string_view letter) {
    const bool is_x = letter == "X" || letter == "Ｘ", is_y = letter == "Y" || letter == "Ｙ";
    const DeviceState* state = device_state(app);
    if (!(is_x || is_y) || !state || !state->device->has_shape_buttons()) return letter;
    return is_x ? "□" : "△";
}

}  // namespace seirinki
