/*
 * Holds two windows of the battle pass: one sells the premium pass, the other announces a new
 * level. A purchase goes from the button through `confirm_unlock` and its question to `buy_pass`,
 * which closes the window after the success message. The level window gets the old level from its
 * request and reads the new one from the current state.
 */
#include "ui/screens/records/battle_pass_windows.h"

#include <string>

#include "activities/battle_pass.h"
#include "activities/purchase.h"
#include "common/text.h"
#include "menu/notices.h"
#include "messages/quests.h"
#include "messages/shops.h"
#include "platform/purse.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/effect.h"
#include "ui/framework/pages.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Menu12_BtlPass01_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "プレミアム解放");
    // The order of the two calls must match `Button`, because `show_balance` finds the first
    // button by `kUnlock`. For the same reason `show_balance` comes after them.
    buttons_.add(app, screen().child("battle_pass_YES_sc_button"), "解放する",
                 [this] { confirm_unlock(); });
    buttons_.add(app, screen().child("battle_pass_NO_sc_button"), "キャンセル",
                 [this] { Bridge::leave_page(app); });
    screen().get<rt::ui::Text>("price/TEXT1")->text = std::to_string(kPremiumPassPrice);
    show_balance();
}

void Menu12_BtlPass01_Controller::show_balance() {
    screen().get<rt::ui::Text>("KAKIN/TEXT1")->text = std::to_string(kakin_dat_get(app));
    // A balance equal to the price is enough. `confirm_unlock` makes the same test and explains a
    // refusal with a message.
    buttons_[kUnlock].SetGrayDown(kakin_dat_get(app) < kPremiumPassPrice);
}

void Menu12_BtlPass01_Controller::confirm_unlock() {
    if (kakin_dat_get(app) < kPremiumPassPrice) {
        return show_message(message::too_few_stones_for_pass);
    }
    Bridge::ask_question(app, this,
                         {.text = message::open_premium_pass(full_width(kPremiumPassPrice)),
                          .answers = {"解放する", "キャンセル"}},
                         [this] { buy_pass(); });
}

void Menu12_BtlPass01_Controller::buy_pass() {
    // If the purchase fails, the window stays open after the message, so the player can try again
    // or cancel.
    if (!PremiumPassUnLock(app)) return show_message(message::not_stored);
    show_balance();
    show_message(message::premium_pass_opened, [this] {
        show_stone_thanks(app);
        Bridge::leave_page(app);
    });
}

void Menu12_BtlPass_LvUp_Controller::Initialize() {
    needs_reading_time = true;
    const int points = GetNowBtlPassExp(app);
    const auto write = [this](std::string_view path, std::string text) {
        screen().get<rt::ui::Text>(path)->text = std::move(text);
    };
    write("category1/TEXT1", message::knitting_got_longer);
    // The old level has to come with the request, since `GetNowBtlPassLv` already returns the new
    // one. A rise from 4 to 6 opens with 4 and shows LV 4 and LV 6.
    const int previous_level = Bridge::GetPhase(app, Layer);
    write("category3/TEXT1", "LV " + std::to_string(previous_level));
    write("category3/TEXT2", "LV " + std::to_string(GetNowBtlPassLv(app)));
    write("category2/TEXT1", std::to_string(points) + " / " + std::to_string(kPassPointsPerLevel));
    UiStatusGauge(screen().get<rt::ui::Image>("category2/bp_gauge2"))
        .SetGauge(points, kPassPointsPerLevel);
    const auto close = [this] { Bridge::leave_page(app); };
    buttons_.add(app, screen().child("close_button"), "閉じる", close);
    UtilityUI::TapBackShadowInit(app, screen(), while_alive(this, close));
}

void Menu12_BtlPass_LvUp_Controller::Setup() {
    constexpr int kLevelUpEffect = 740;
    buttons_.take_focus(app);
    Bridge::Effect::Request(app, Bridge::ScreenCenterX, Bridge::ScreenCenterY, kLevelUpEffect);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_BTL_PASS);
}

// Ends the effect that `Setup` requested, so that it doesn't play on over the next page.
void Menu12_BtlPass_LvUp_Controller::DestroyBegin() { Bridge::Effect::MenuEffectAllDestory(app); }

namespace {

const Screen<Menu12_BtlPass01_Controller> kMenu12BtlPass01{"Menu12_BtlPass01"};
const Screen<Menu12_BtlPass_LvUp_Controller> kMenu12BtlPassLvUp{"Menu12_BtlPass_LvUp"};

}  // namespace

}  // namespace seirinki::XdGUI
