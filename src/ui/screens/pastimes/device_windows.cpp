#include "ui/screens/pastimes/device_windows.h"

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "common/text.h"
#include "features/daily_quests.h"
#include "input/keys.h"
#include "menu/panel.h"
#include "platform/device_services.h"
#include "platform/device_work.h"
#include "platform/purse.h"
#include "say/shops.h"
#include "state/game_system.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki {
namespace {

DeviceWork* work_of(const GameLib& app) { return app.sys->device.get(); }

constexpr int kLetters = 24, kSmallLetters = 18;

void show_text(GameLib& app, std::string text, std::function<void()> then = {}) {
    XdGUI::Bridge::DialogBeginTypeMessage(app, XdGUI::EDialog::Dialog_Text,
                                          {.text = std::move(text)}, std::move(then));
}

/// Shows a message that the next daily bag of star stones comes tomorrow, and then a message about
/// other ways to get star stones.
void show_bag(GameLib& app, std::string_view first) {
    const std::string_view hunts = has_daily_quests(app) ? say::hunts_bring_stones : "";
    show_text(app, say::next_bag_comes(first),
              [&app, hunts] { show_text(app, say::where_stones_come_from(hunts)); });
}

void open_bag(GameLib& app) {
    const int before = kakin_dat_get(app);
    if (before >= kMostStones) return show_text(app, say::no_room_for_stones);
    if (!take_bag(app)) return show_text(app, say::stones_not_stored);
    show_bag(app, say::stones_taken(std::to_string(kakin_dat_get(app) - before)));
}

void offer_bag(GameLib& app) {
    XdGUI::Bridge::DialogBeginTypeSelect(
        app, XdGUI::EDialog::Dialog_Select2, {.text = say::bag_of_today, .safe = true},
        {std::to_string(kStonesOfABag) + "個受け取る", "戻る"}, [&app] { open_bag(app); });
}

void pages_ctrl(GameLib& app) {
    DeviceWork& work = *work_of(app);
    constexpr int kLongestLine = 36;
    const bool last = work.page + 1 >= static_cast<int>(work.pages.size());
    const std::vector<std::string>& lines = work.pages[work.page];
    const bool fits = std::ranges::all_of(
        lines, [](const std::string& line) { return length_of(line) <= kLongestLine; });
    const int height = 80 + 32 * static_cast<int>(lines.size());
    const int y = 290 - height / 2;
    const bool back = app.joyTrg & (kSoft1 | kCancel);
    const int chosen = panel_ctrl(app, {.y = y,
                                        .h = height,
                                        .lines = lines,
                                        .text_y = y + 40,
                                        .line_height = 32,
                                        .buttons = {last ? "閉じる" : "次へ"},
                                        .button_y = y + height + 30,
                                        .x = 118,
                                        .w = 900,
                                        .letters = fits ? kLetters : kSmallLetters});
    if (chosen < 0) return;
    if (last || back) {
        work.window = DeviceWork::Window::none;
    } else {
        ++work.page;
    }
}

/// Handles a request to the shop and shows the reply in a dialog. A dialog needs an open screen.
/// There always is one, because only screens send such requests.
void answer_shop(GameLib& app) {
    int& wanted = app.sys->kakin_req_flg;
    if (wanted == shop_request::none) return;
    if (wanted == shop_request::buy) {
        bag_waits(app) ? offer_bag(app) : show_bag(app, say::bag_already_taken);
        wanted = shop_request::sent;
    } else if (wanted == shop_request::look_after) {
        kakin_dat_read(app);
        show_text(app, say::stones_counted(std::to_string(kakin_dat_get(app))));
        wanted = shop_request::sent;
    } else {
        wanted = shop_request::none;
    }
}

/// Turns off the zoom of the map while a window is open. The window is drawn on the same layer as
/// the map, so the zoom would change its size, too.
void leave_map_zoom(GameLib& app, DeviceWork& work) {
    float& zoom = app.sys->layer_zoom[1];
    const bool shown = work.window != DeviceWork::Window::none;
    if (shown && work.map_zoom == 0) work.map_zoom = std::exchange(zoom, 1.0f);
    if (!shown && work.map_zoom != 0) zoom = std::exchange(work.map_zoom, 0.0f);
}

}  // namespace

bool device_ctrl(GameLib& app) {
    DeviceWork* work = work_of(app);
    if (!work) return false;
    if (work->window == DeviceWork::Window::none) answer_shop(app);
    leave_map_zoom(app, *work);
    if (work->window == DeviceWork::Window::none) return false;
    if (std::exchange(work->just_opened, false)) panel_cursor_set(app, 0);
    panel_back(app);
    pages_ctrl(app);
    return true;
}

}  // namespace seirinki
