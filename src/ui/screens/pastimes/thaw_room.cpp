/*
 * Shows how far the ice has grown and hands over what can be thawed. enter_thaw_room() runs before
 * the first values are read, and Run() then refreshes them in every frame in which the effect
 * isn't playing. thaw() starts the thaw and the effect, whose end opens the page with the rewards.
 */
#include "ui/screens/pastimes/thaw_room.h"

#include <string>

#include "features/thaw_room.h"
#include "party/items.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Menu06_Hatake_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "氷解室");
    enter_thaw_room(app);
    button_.add(app, screen().child("hatake_button"), "解凍する", [this] { thaw(); });
    // Comes after the button is added, because show_time() grays it when the count is 0.
    show_time();
}

void Menu06_Hatake_Controller::Setup() {
    button_.take_focus(app, 1);
    button_.take_key(app);
    const std::string warning = take_clock_warning(app);
    // Checks the lock when the message is closed. After a warning without a lock, the screen stays
    // open.
    const auto leave_if_locked = while_alive(this, [this] {
        if (IsHatakeInjusticeLock(app)) Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    });
    // A warning takes precedence over the general text about the lock. In both cases the help
    // chart is left out, so that it doesn't compete with the message.
    if (!warning.empty() || IsHatakeInjusticeLock(app)) {
        Bridge::DialogBeginTypeMessage(
            app, EDialog::Dialog_Text,
            {.text = warning.empty() ? "氷解室はロックされています。\nしばらく遊んでから、"
                                       "またお越しください。"
                                     : warning,
             .Layer = Layer},
            leave_if_locked);
        return;
    }
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_HYOUKAISITU);
}

void Menu06_Hatake_Controller::Run() {
    button_.run();
    effect_.Run();
    if (!effect_.Playing()) show_time();  // the ice stays in sight while it melts
}

void Menu06_Hatake_Controller::show_time() {
    constexpr int kPictures = 6;  // of ice that grows
    const int percent = GetSyuusyuuryouPercentage(app), count = GetSyuusyuuItemValue(app);
    const auto write = [&](const char* path, std::string words) {
        screen().get<rt::ui::Text>(path)->text = std::move(words);
    };
    write("rate", "0.50個／1時間");
    write("limit", GetNokoriJikan(app));
    write("percent", std::to_string(percent) + "％");
    write("count", std::to_string(count) + "/" + std::to_string(kMostThawed) + "個(上限)");
    UiStatusGauge(screen().get<rt::ui::Image>("gauge_fill")).SetGauge(percent, 100);
    // Shows at most one picture, in steps of 20%: 1 to 19 is the first, 20 to 39 the second, and
    // 100 the sixth. At 0% none is shown.
    for (int i = 0; i < kPictures; ++i) {
        screen()
            .object("hyousei_lv" + std::to_string(i + 1))
            ->set_active(percent > 0 && i == percent / 20);
    }
    button_[0].SetGrayDown(count == 0);
}

// Everything that can prevent the thaw is checked before KaitouStart(), so a refusal changes
// nothing here.
void Menu06_Hatake_Controller::thaw() {
    constexpr int kThaws = 803;
    if (effect_.Playing()) return;
    if (GetSyuusyuuItemValue(app) == 0) return say("解凍できるものがありません。");
    // A negative number means that there is room for everything. Item 0 counts as a real item.
    if (const int item = thawed_without_room(app); item >= 0)
        return say(std::string(GetItemName(item)) + "が所持上限を超えるため、\n解凍できません。");
    // Runs before the effect, so the thaw has already been started when the callback opens the
    // rewards.
    KaitouStart(app);
    effect_.Play(kThaws, [this] { open_page(app, Page::rewards); }, {568, 170});
}

namespace {

const Screen<Menu06_Hatake_Controller> kMenu06Hatake{"Menu06_Hatake"};

}  // namespace

}  // namespace seirinki::XdGUI
