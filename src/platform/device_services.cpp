#include "platform/device_services.h"

#include <array>

#include "platform/bundles.h"
#include "platform/device_work.h"
#include "platform/notices.h"
#include "platform/panel.h"
#include "platform/purse.h"
#include "platform/screenshots.h"
#include "platform/version.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Requests to the shop, in `kakin_req_flg`.
enum ShopRequest : int { kNothing = 0, kBuy = 6, kLookAfter = 7, kSent = 8 };

constexpr std::array<std::pair<std::chrono::hours, const char*>, 3> kReminders{{
    {std::chrono::hours(3 * 24), "冒険が君を待っている！"},
    {std::chrono::hours(7 * 24), "冒険が君を待っている！"},
    {std::chrono::hours(31 * 24), "冒険が君を待っている！"},
}};

DeviceWork* work_of(const GameLib& app) { return app.sys->device.get(); }

void open_window(GameLib& app, DeviceWork::Window window) {
    work_of(app)->window = window;
    panel_cursor_set(app, 0);
}

/// Where stones come from, for whoever wants more than a day brings.
const std::vector<std::string> kMoreStones{"もっと要る日は、掲示板の「本日の依頼」をどうぞ。",
                                           "ミッションや編み物、ルーレットでも手に入ります。",
                                           "魔物に三度勝つたび、ひとつ拾えます。"};

void show_bag(GameLib& app, std::string first, std::string second) {
    std::vector<std::string> lines{std::move(first), std::move(second), ""};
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
    work_of(app)->window = DeviceWork::Window::none;
    if (chosen != 0) return;
    if (take_bag(app))
        return show_bag(app, "星晶石を" + stones + "受け取りました。", "次の小袋は、また明日。");
    show_pages(app, {{"星晶石を保存できませんでした。", "",
                      "空き容量をご確認のうえ、もう一度お試しください。"}});
}

void pages_ctrl(GameLib& app) {
    DeviceWork& work = *work_of(app);
    const bool last = work.page + 1 >= static_cast<int>(work.pages.size());
    const std::vector<std::string>& lines = work.pages[static_cast<std::size_t>(work.page)];
    const int height = 80 + 32 * static_cast<int>(lines.size());
    const int y = 290 - height / 2;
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
    if (last) {
        work.window = DeviceWork::Window::none;
    } else {
        ++work.page;
    }
}

void answer_shop(GameLib& app) {
    int& wanted = app.sys->kakin_req_flg;
    if (wanted == kNothing) return;
    if (wanted == kBuy) {
        if (bag_waits(app))
            open_window(app, DeviceWork::Window::bag);
        else
            show_bag(app, "今日の小袋は、もう受け取りました。", "次の小袋は、また明日。");
        wanted = kSent;
    } else if (wanted == kLookAfter) {
        kakin_dat_read(app);
        show_pages(app, {{"購入情報を確認しました。", "",
                          "所持数：" + std::to_string(kakin_dat_get(app)) + "個"}});
        wanted = kSent;
    } else {
        wanted = kNothing;
    }
}

}  // namespace

DeviceWork::~DeviceWork() {
    if (settings.reminders != "yes") return;
    for (const auto& [after, text] : kReminders) device->remind(after, "星輪記", text);
}

void device_init(GameLib& app, GameSettings settings, std::unique_ptr<Device> device) {
    if (settings.reminders == "yes") device->forget_reminders();
    app.sys->date_host = settings.date_server;
    if (app.sys->date_host.ends_with('/')) app.sys->date_host.pop_back();
    app.sys->device.reset(new DeviceWork{std::move(settings), std::move(device)});
    kakin_dat_read(app);
}

bool device_ctrl(GameLib& app) {
    DeviceWork* work = work_of(app);
    if (!work) return false;
    if (work->window == DeviceWork::Window::none) answer_shop(app);
    if (work->window == DeviceWork::Window::none) return false;
    panel_back(app);
    work->window == DeviceWork::Window::bag ? bag_ctrl(app) : pages_ctrl(app);
    return true;
}

void KakinPointBuyReq(GameLib& app) { app.sys->kakin_req_flg = kBuy; }

bool device_window_open(const GameLib& app) {
    const DeviceWork* work = work_of(app);
    return work && work->window != DeviceWork::Window::none;
}

void show_pages(GameLib& app, std::vector<std::vector<std::string>> pages) {
    DeviceWork* work = work_of(app);
    if (!work || pages.empty()) return;
    work->pages = std::move(pages);
    work->page = 0;
    open_window(app, DeviceWork::Window::pages);
}

void eulaView(GameLib& app) {
    show_pages(
        app, {{"■ 利用規約 ■", "", "このゲームは、あなたの端末の中だけで動きます。",
               "遊ぶのに、お金も登録もいりません。", "",
               "星晶石を含むすべての要素を、無料で楽しめます。", "",
               "ゲームは現状のまま、無保証で提供されます。"},
              {"■ プライバシーポリシー ■", "", "セーブデータと設定は、この端末にだけ保存されます。",
               "個人を特定する情報を集めることも、送ることもありません。", "",
               "設定ファイルでサーバーを指定したときに限り、",
               "データの更新と時刻の確認のために通信します。"}});
}

std::string eulaVer() { return "1.0"; }

bool eulaCheck(const GameLib& app) { return !get(app, place::terms_accepted); }

void otoiawase_req(GameLib& app) {
    DeviceWork* work = work_of(app);
    if (!work) return;
    const std::string text =
        "\n\n----\n" + work->settings.app_code + " Ver." + ver_str_get() + "\n";
    const std::string address = mail_address(work->settings.support_mail, "星輪記", text);
    if (!address.empty() && work->device->open(address)) return;
    show_pages(app, {{"お問合せ先が設定されていないか、", "メールソフトを開けませんでした。"}});
}

void jump_web_page2(GameLib& app) {
    DeviceWork* work = work_of(app);
    if (!work || work->device->open(work->settings.web_page)) return;
    show_pages(app, {{"ウェブページが設定されていないか、", "ブラウザを開けませんでした。"}});
}

void open_store_page(GameLib& app) {
    DeviceWork* work = work_of(app);
    if (!work || work->device->open(work->settings.store_page)) return;
    show_pages(app, {{"レビューのページが設定されていないか、", "ブラウザを開けませんでした。"}});
}

void share_text(GameLib& app, const std::string& text) {
    DeviceWork* work = work_of(app);
    if (!work) return;
    const bool copied = work->device->copy(text + work->settings.share_link);
    notify_req(app, "シェア",
               copied ? "文章をコピーしました。お好きな場所に貼り付けてください。"
                      : "文章をコピーできませんでした。",
               false);
}

bool HasPermission(const GameLib& app) {
    const DeviceWork* work = work_of(app);
    return work && work->device->may_save_pictures();
}

void RequestPermission(GameLib& app) { app.sys->requestedActionFlag = HasPermission(app); }

void OpenApplicationSetting(GameLib& app) {
    show_pages(app, {{"画像を保存できるように、次のフォルダーの", "書き込み権限をご確認ください。",
                      "", screenshot_folder().string()}});
}

void vibrate(GameLib& app) {
    if (DeviceWork* work = work_of(app)) work->device->vibrate();
}

}  // namespace seirinki
