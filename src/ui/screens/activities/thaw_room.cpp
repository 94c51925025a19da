#include "ui/screens/activities/thaw_room.h"

#include <string>

#include "activities/purchase.h"
#include "activities/thaw_room.h"
#include "common/text.h"
#include "messages/activities.h"
#include "messages/shops.h"
#include "party/items.h"
#include "platform/purse.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/records/rewards.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kThawButton = 0;  ///< the first button that `Initialize` adds

}  // namespace

void Menu06_Hatake_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "氷解室");
    enter_thaw_room(app);
    buttons_.add(app, screen().child("hatake_button"), "解凍する", [this] { thaw_items(); });
    buttons_.add(app, screen().child("buy_button"), "チケットを買う", [this] { buy_tickets(); });
    ticket_button_ = &add_button("soft_L_sc_button", "加速", InputFocus::SPECIAL_KEY_X,
                                 [this] { use_ticket(); });
    show_progress();
    show_tickets();
}

void Menu06_Hatake_Controller::Setup() {
    buttons_.take_focus(app);
    buttons_.bind_y_key(app);
    const std::string warning = take_clock_warning(app);
    if (warning.empty() && !IsHatakeInjusticeLock(app)) {
        Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_HYOUKAISITU);
        return;
    }
    const auto leave_if_locked = while_alive(this, [this] {
        if (IsHatakeInjusticeLock(app)) Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    });
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = warning.empty() ? message::thaw_room_locked : warning, .Layer = Layer},
        leave_if_locked);
}

/// Gives the player the first tickets, once the chart that explains the room has been read.
void Menu06_Hatake_Controller::give_first_tickets() {
    if (Bridge::IsDialogRunning(app) || IsHatakeInjusticeLock(app)) return;
    const bool has_received_tickets = grant_initial_tickets(app);
    if (!has_received_tickets) return;
    show_tickets();
    show_message(message::first_tickets(full_width(kInitialTickets)));
}

void Menu06_Hatake_Controller::Run() {
    buttons_.animate_cursor();
    effect_.Run();
    give_first_tickets();
    if (!effect_.Playing()) show_progress();  // the ice stays visible while it melts
}

void Menu06_Hatake_Controller::show_progress() {
    // Images of the ice, from small to large. The last one is shown at 100 percent.
    constexpr int kImageCount = 6, kPercentPerImage = 20;
    const int percent = GetSyuusyuuryouPercentage(app), count = GetSyuusyuuItemValue(app);
    const auto write = [&](const char* path, std::string text) {
        screen().get<rt::ui::Text>(path)->text = std::move(text);
    };
    write("rate", "0.50個／1時間");
    write("limit", GetNokoriJikan(app));
    write("percent", std::to_string(percent) + "％");
    write("count", std::to_string(count) + "/" + std::to_string(kMaxThawedItems) + "個(上限)");
    UiStatusGauge(screen().get<rt::ui::Image>("gauge_fill")).SetGauge(percent, 100);
    for (int i = 0; i < kImageCount; ++i) {
        screen()
            .object("hyousei_lv" + std::to_string(i + 1))
            ->set_active(percent > 0 && i == percent / kPercentPerImage);
    }
    buttons_[kThawButton].SetGrayDown(count == 0);
    ticket_button_->SetGrayDown(GetKasokuTicketCount(app) == 0 || !IsAllowedToKasokuTicket(app));
}

void Menu06_Hatake_Controller::show_tickets() {
    screen().get<rt::ui::Text>("kasoku_text/TEXT2")->text =
        "所持数ｘ" + full_width(GetKasokuTicketCount(app));
}

void Menu06_Hatake_Controller::use_ticket() {
    constexpr int kTicketEffect = 804;
    if (effect_.Playing()) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (GetKasokuTicketCount(app) == 0) return show_message(message::no_tickets);
    if (!IsAllowedToKasokuTicket(app)) return show_message(message::thaw_before_speeding_up);
    effect_.Play(kTicketEffect, [this] {
        const bool is_saved = KasokuTicketUse(app);
        show_tickets();
        show_message(is_saved ? message::thaw_room_sped_up : message::not_stored);
    });
}

void Menu06_Hatake_Controller::buy_tickets() {
    if (effect_.Playing()) return;
    const int max_count = GetHimituTicketBuyMax(app);
    const std::string price = full_width(kTicketPrice);
    if (max_count < 1) {
        const bool can_pay = kakin_dat_get(app) >= kTicketPrice;
        return show_message(can_pay ? std::string(message::no_room_for_tickets)
                                    : message::too_few_stones_for_tickets(price));
    }
    const auto buy = while_alive(this, [this](int count) {
        const bool is_saved = SetHimituTicket(app, count);
        show_tickets();
        show_message(is_saved ? message::tickets_bought : message::not_stored);
    });
    const int owned_count = GetKasokuTicketCount(app);
    DialogBuyForStones(app, message::how_many_tickets(price), kTicketPrice, max_count, buy,
                       owned_count);
}

void Menu06_Hatake_Controller::thaw_items() {
    constexpr int kThawEffect = 803;
    constexpr rt::Vec2 kIcePosition{568, 170};
    if (effect_.Playing()) return;
    if (GetSyuusyuuItemValue(app) == 0) return show_message(message::nothing_to_thaw);
    if (const int item = first_item_without_room(app); item >= 0)
        return show_message(message::no_room_for_thawed(GetItemName(item)));
    KaitouStart(app);
    effect_.Play(
        kThawEffect, [this] { open_rewards(app); }, kIcePosition);
}

namespace {

const Screen<Menu06_Hatake_Controller> kMenu06Hatake{"Menu06_Hatake"};

}  // namespace

}  // namespace seirinki::XdGUI
