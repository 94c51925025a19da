/*
 * Runs two kinds of window about stones: the offer of today's bag, and pages of text. Once a frame
 * `device_ctrl` turns a waiting shop request into a window, adjusts the zoom of layer 1 and passes
 * control to `bag_ctrl` or `pages_ctrl`. What must last between frames lies in the `DeviceWork`
 * from `work_of`. That pointer can be null, which `device_ctrl` checks before it calls the others.
 */
#include "menu/device_windows.h"

#include <string>
#include <utility>
#include <vector>

#include "input/keys.h"
#include "menu/panel.h"
#include "platform/device_services.h"
#include "platform/device_work.h"
#include "platform/purse.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

DeviceWork* work_of(const GameLib& app) { return app.sys->device.get(); }

/// Where stones come from, for whoever wants more than a day brings.
const std::vector<std::string> kMoreStones{"もっと要る日は、掲示板の「本日の依頼」をどうぞ。",
                                           "ミッションや編み物、ルーレットでも手に入ります。",
                                           "魔物に三度勝つたび、ひとつ拾えます。"};

void show_bag(GameLib& app, std::string first) {
    std::vector<std::string> lines{std::move(first),
                                   "次の小袋は明日、タイトル画面に戻ると届きます。", ""};
    lines.insert(lines.end(), kMoreStones.begin(), kMoreStones.end());
    show_pages(app, {std::move(lines)});
}

void bag_ctrl(GameLib& app) {
    const std::string stones = std::to_string(kStonesOfABag) + "個";
    const int chosen = panel_ctrl(
        app, {.y = 130,
              .h = 190,
              .lines = {"今日の小袋", "", "アジトの子どもたちが、食べずに取っておいた星晶石です。",
                        "「スープが、あるから」"},
              .text_y = 160,
              .line_height = 36,
              .buttons = {stones + "受け取る", "戻る"},
              .button_y = 350,
              .x = 168,
              .w = 800});
    if (chosen < 0) return;
    // Closes the offer before the answer is handled, because the result is shown in a new window
    // that this line would otherwise close.
    work_of(app)->window = DeviceWork::Window::none;
    if (chosen != 0) return;
    // Read before `take_bag`, so that the message can report by how much the purse really grew.
    const int before = kakin_dat_get(app);
    if (before >= kMostStones)
        return show_pages(
            app, {{"星晶石は、これ以上持てません。", "", "小袋は、あとでも受け取れます。"}});
    if (take_bag(app)) {
        const std::string added = std::to_string(kakin_dat_get(app) - before) + "個";
        return show_bag(app, "星晶石を" + added + "受け取りました。");
    }
    show_pages(app, {{"星晶石を保存できませんでした。", "",
                      "空き容量をご確認のうえ、もう一度お試しください。"}});
}

void pages_ctrl(GameLib& app) {
    DeviceWork& work = *work_of(app);
    const bool last = work.page + 1 >= static_cast<int>(work.pages.size());
    const std::vector<std::string>& lines = work.pages[work.page];
    const int height = 80 + 32 * static_cast<int>(lines.size());
    // Keeps the panel centred on y 290: three lines give a height of 176, a top edge at 202 and
    // the button at 408.
    const int y = 290 - height / 2;
    // Back closes all pages at once, even if more follow. It takes effect in a frame in which
    // `panel_ctrl` also reports a choice.
    const bool back = app.joyTrg & (kSoft1 | kCancel);
    const int chosen = panel_ctrl(app, {.y = y,
                                        .h = height,
                                        .lines = lines,
                                        .text_y = y + 40,
                                        .line_height = 32,
                                        .buttons = {last ? "閉じる" : "次へ"},
                                        .button_y = y + height + 30,
                                        .x = 118,
                                        .w = 900});
    if (chosen < 0) return;
    if (last || back) {
        work.window = DeviceWork::Window::none;
    } else {
        ++work.page;
    }
}

void answer_shop(GameLib& app) {
    int& wanted = app.sys->kakin_req_flg;
    if (wanted == shop_request::none) return;
    if (wanted == shop_request::buy) {
        if (bag_waits(app))
            work_of(app)->open(DeviceWork::Window::bag);
        else
            show_bag(app, "今日の小袋は、もう受け取りました。");
        // Marks the request as answered, so it doesn't open the window again. This function isn't
        // called while a window is open; the first call after it closes finds `sent` and resets it
        // to `none`.
        wanted = shop_request::sent;
    } else if (wanted == shop_request::look_after) {
        kakin_dat_read(app);
        show_pages(app, {{"所持数を確かめました。", "",
                          "所持数：" + std::to_string(kakin_dat_get(app)) + "個"}});
        wanted = shop_request::sent;
    } else {
        wanted = shop_request::none;
    }
}

/// The world is drawn smaller than the screens over it: its zoom doesn't hold for these windows.
void leave_map_zoom(GameLib& app, DeviceWork& work) {
    float& zoom = app.sys->layer_zoom[1];
    const bool shown = work.window != DeviceWork::Window::none;
    // A `map_zoom` of 0 means that nothing is saved. A zoom of 0.8 is therefore saved once, and
    // not overwritten by the 1 that replaces it while the window stays open.
    if (shown && work.map_zoom == 0) work.map_zoom = std::exchange(zoom, 1.0f);
    if (!shown && work.map_zoom != 0) zoom = std::exchange(work.map_zoom, 0.0f);
}

}  // namespace

bool device_ctrl(GameLib& app) {
    DeviceWork* work = work_of(app);
    if (!work) return false;
    if (work->window == DeviceWork::Window::none) answer_shop(app);
    // Must run before the return below: in the frame after a window has closed, this call restores
    // the zoom.
    leave_map_zoom(app, *work);
    if (work->window == DeviceWork::Window::none) return false;
    if (std::exchange(work->just_opened, false)) panel_cursor_set(app, 0);
    panel_back(app);
    work->window == DeviceWork::Window::bag ? bag_ctrl(app) : pages_ctrl(app);
    // Also true in the frame in which the player closes the window.
    return true;
}

}  // namespace seirinki
