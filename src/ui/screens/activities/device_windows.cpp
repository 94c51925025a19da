#include "ui/screens/activities/device_windows.h"

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "activities/daily_quests.h"
#include "common/text.h"
#include "input/keys.h"
#include "menu/panel.h"
#include "messages/shops.h"
#include "platform/device_services.h"
#include "platform/device_state.h"
#include "platform/purse.h"
#include "state/game_system.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki {
namespace {

DeviceState* device_state(const GameLib& app) { return app.sys->device.get(); }

constexpr int kFontSize = 24, kSmallFontSize = 18;

void show_text(GameLib& app, std::string text, std::function<void()> on_closed = {}) {
    XdGUI::Bridge::DialogBeginTypeMessage(app, XdGUI::EDialog::Dialog_Text,
                                          {.text = std::move(text)}, std::move(on_closed));
}

/// Shows a message that the next daily bag of star stones comes tomorrow, and then a message about
/// other ways to get star stones.
void explain_next_daily_gift(GameLib& app, std::string_view first_sentence) {
    const std::string_view hunts =
        has_unfinished_daily_quests(app) ? message::hunts_bring_stones : "";
    show_text(app, message::next_bag_comes(first_sentence),
              [&app, hunts] { show_text(app, message::where_stones_come_from(hunts)); });
}

void open_daily_gift(GameLib& app) {
    const int previous_stones = kakin_dat_get(app);
    if (previous_stones >= kMaxStones) return show_text(app, message::no_room_for_stones);
    if (!take_daily_bag(app)) return show_text(app, message::stones_not_stored);
    explain_next_daily_gift(
        app, message::stones_taken(std::to_string(kakin_dat_get(app) - previous_stones)));
}

void offer_daily_gift(GameLib& app) {
    XdGUI::Bridge::DialogBeginTypeSelect(
        app, XdGUI::EDialog::Dialog_Select2, {.text = message::bag_of_today, .is_harmless = true},
        {std::to_string(kStonesPerDailyBag) + "個受け取る", "戻る"},
        [&app] { open_daily_gift(app); });
}

/// Returns the window with a page of text and one button.
Panel text_panel(const std::vector<std::string>& lines, std::string button) {
    constexpr int kMaxLineLength = 36;
    constexpr int kWidth = 900, kLeft = 118, kCentreY = 290;
    constexpr int kLineHeight = 32, kPadding = 40, kButtonDistance = 30;
    const bool fits = std::ranges::all_of(
        lines, [](const std::string& line) { return text_length(line) <= kMaxLineLength; });
    const int height = 2 * kPadding + kLineHeight * static_cast<int>(lines.size());
    const int y = kCentreY - height / 2;
    return {.y = y,
            .h = height,
            .lines = lines,
            .text_y = y + kPadding,
            .line_height = kLineHeight,
            .buttons = {std::move(button)},
            .button_y = y + height + kButtonDistance,
            .x = kLeft,
            .w = kWidth,
            .font_size = fits ? kFontSize : kSmallFontSize};
}

/// Draws the current page of the window and handles its button. The back key counts as a press of
/// the button, but closes the window on every page.
void pages_ctrl(GameLib& app) {
    DeviceState& state = *device_state(app);
    const bool is_last_page = state.page + 1 >= static_cast<int>(state.pages.size());
    const bool is_back_pressed = app.joyTrg & (kSoftKey1 | kCancel);
    const Panel panel = text_panel(state.pages[state.page], is_last_page ? "閉じる" : "次へ");
    const bool is_button_pressed = run_panel(app, panel) >= 0;
    if (!is_button_pressed) return;
    if (is_last_page || is_back_pressed) {
        state.window = DeviceState::Window::none;
    } else {
        ++state.page;
    }
}

/// Handles a request to the shop and shows the reply in a dialog. A dialog needs an open screen.
/// There always is one, because only screens send such requests.
void handle_shop_request(GameLib& app) {
    int& request = app.sys->kakin_req_flg;
    if (request == shop_request::none) return;
    if (request == shop_request::buy) {
        if (is_daily_bag_available(app)) {
            offer_daily_gift(app);
        } else {
            explain_next_daily_gift(app, message::bag_already_taken);
        }
        request = shop_request::sent;
    } else if (request == shop_request::show_balance) {
        kakin_dat_read(app);
        show_text(app, message::stones_counted(std::to_string(kakin_dat_get(app))));
        request = shop_request::sent;
    } else {
        request = shop_request::none;  // the request was handled in an earlier frame
    }
}

/// Turns off the zoom of the map while a window is open. The window is drawn on the same layer as
/// the map, so the zoom would change its size, too.
void update_map_zoom(GameLib& app, DeviceState& state) {
    float& zoom = app.sys->layer_zoom[kMapLayer];
    const bool is_window_open = state.window != DeviceState::Window::none;
    constexpr float kNoZoom = 1;
    if (is_window_open && !state.zoom_to_restore) {
        state.zoom_to_restore = std::exchange(zoom, kNoZoom);
    } else if (!is_window_open && state.zoom_to_restore) {
        zoom = *std::exchange(state.zoom_to_restore, std::nullopt);
    }
}

}  // namespace

bool device_ctrl(GameLib& app) {
    DeviceState* state = device_state(app);
    if (!state) return false;
    if (state->window == DeviceState::Window::none) handle_shop_request(app);
    update_map_zoom(app, *state);
    if (state->window == DeviceState::Window::none) return false;
    if (state->is_just_opened) set_panel_cursor(app, 0);
    state->is_just_opened = false;
    draw_panel_background(app);
    pages_ctrl(app);
    return true;  // the game is paused while the window is open
}

}  // namespace seirinki
