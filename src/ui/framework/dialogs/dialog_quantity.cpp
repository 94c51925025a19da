/*
 * Asks for a quantity and reports it to the screen below, both while it changes and when the
 * dialog closes. The controller must unpack the request in `Initialize` before `Setup` uses its
 * limits, and `m_InputCount` holds the current quantity. Clicks, held buttons and direction keys
 * go through `MoveCount`, which keeps the limits, to `set_count`, which updates the view and sends
 * the change command. `Decision` ends the dialog, and `on_closed` then sends the final quantity or
 * the initial one. Purchases with star stones send no commands and leave their quantity in
 * `app.himituOpenNum` instead.
 */
#include <algorithm>

#include "common/text.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "ui/framework/common.h"
#include "ui/framework/dialogs/all.h"
#include "ui/framework/dialogs/dialog.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/start.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {
namespace {

/// How the quantity is sent to a screen: the command whenever the quantity changes, and the command
/// when the dialog closes.
struct ReceiverCommands {
    // With `None` as the command, `set_count` and `on_closed` send nothing. The empty entry for
    // star stones relies on these defaults.
    EPrefab screen = EPrefab::None;
    ECommand change_command = ECommand::None, close_command = ECommand::None;
};
/// Indexed by `QuantityReceiver`.
constexpr ReceiverCommands kReceiverCommands[] = {
    {EPrefab::Menu01_itemShop, ECommand::ShopBuyNumSet, ECommand::ShopBuyNumSet},
    {EPrefab::Menu01_ItemBuguShop, ECommand::ShopBuyNumSet, ECommand::ShopBuyNumSet},
    {EPrefab::Menu02_CustomBugu, ECommand::SetSelectAmount, ECommand::SetSelectAmount},
    {},  // purchases with star stones
    {EPrefab::Menu06_Tubo_ItemSelect, ECommand::SetSelectAmount, ECommand::SetSelectAmountEnd},
};

// These values index `m_ButtonList`, so their order must match `kButtons` in the view's
// `Initialize`. A button added to one must be added to the other at the same place.
enum : std::size_t {
    kOkButton,
    kCountButton,
    kMinusOneButton,
    kPlusOneButton,
    kLargeMinusButton,
    kLargePlusButton
};

class Dialog_Select_Quantity_View : public DialogView {
  public:
    using DialogView::DialogView;

    // Holds either one button for each entry of `kButtons` or nothing, so a check for an empty
    // list is enough before indexing it.
    std::vector<std::unique_ptr<UiButtonExt>> m_ButtonList;

    void Initialize(const Mapper& uiCache) override {
        constexpr std::pair<std::string_view, std::string_view> kButtons[] = {
            {"dialogYN/w240_dialog_YN_BTN/w240_dialog_YN_button", "決定"},
            {"dialogYN/select_data/shop_kauz_waku/select_button", ""},
            {"dialogYN/select_data/category1/select_button", "－１"},
            {"dialogYN/select_data/category2/select_button", "＋１"},
            {"dialogYN/select_data/category3/select_button", "ＭＩＮ"},
            {"dialogYN/select_data/category4/select_button", "ＭＡＸ"}};
        if (auto* guide = uiCache.get<rt::ui::Text>("dialogYN/TEXT1")) guide->text = DialogText;
        rt::Object* ok = uiCache.object(kButtons[kOkButton].first);
        const auto request = QuantityRequest::unpack(Bridge::GetParamArray(app, Layer));
        const bool spends_stones = request.receiver == QuantityReceiver::star_stones;
        if (ok && spends_stones) move_away_from_pointer(*ok);
        if (object().get<rt::ui::Box>()) add_backdrop(app, object());
        for (const auto& [path, caption] : kButtons) {
            rt::Object* button = uiCache.object(path);
            if (!button) return m_ButtonList.clear();  // the controller then closes the dialog
            const int id = static_cast<int>(m_ButtonList.size());
            m_ButtonList.push_back(std::make_unique<UiButtonExt>(app, *button, id));
            m_ButtonList.back()->SetText(caption);
        }
        m_ButtonList[kCountButton]->SetPushAnimeOff();
        total_panel_ = uiCache.object("dialogYN/sale");
        start_fade_in();
    }

    void SetCount(int count, int min, int max) {
        const std::string digits = std::to_string(count);
        // A quantity of one digit gets a space in front: 7 becomes " 7", and 12 stays "12".
        m_ButtonList[kCountButton]->SetText(digits.size() < 2 ? " " + digits : digits);
        for (const std::size_t i : {kMinusOneButton, kLargeMinusButton})
            m_ButtonList[i]->SetGrayDown(count <= min);
        for (const std::size_t i : {kPlusOneButton, kLargePlusButton})
            m_ButtonList[i]->SetGrayDown(count >= max);
    }

    /// Shows how many tickets the player has, and labels the MIN and MAX buttons －１０ and ＋１０,
    /// because they change the quantity of tickets by ten.
    void SetTickets(int ticket_count) {
        const Mapper tickets(*m_UiCache.object("dialogYN/tickets"));
        tickets.root()->set_active(true);
        tickets.get<rt::ui::Text>("TEXT2")->text = "ｘ" + full_width(ticket_count);
        m_ButtonList[kLargeMinusButton]->SetText("－１０");
        m_ButtonList[kLargePlusButton]->SetText("＋１０");
    }

    /// Shows the total price in star stones and how many of them the player has.
    void SetTotal(int stones) {
        if (!total_panel_) return;
        const Mapper panel(*total_panel_);
        total_panel_->set_active(true);
        panel.get<rt::ui::Text>("total/TEXT1")->text = std::to_string(stones);
        panel.get<rt::ui::Text>("stones/TEXT1")->text = std::to_string(kakin_dat_get(app));
    }

  private:
    rt::Object* total_panel_ = nullptr;
};

/// Runs the dialog that asks for a quantity. `DialogContent::param` contains a `QuantityRequest`.
class Dialog_Select_Quantity_Controller : public DialogController {
  public:
    using DialogController::DialogController;

    void Initialize() override {
        DialogController::Initialize();
        request_ = QuantityRequest::unpack(Bridge::GetParamArray(app, Layer));
        opened_at_ = scene().clock.real_now;
        // An initial quantity of 0 starts at 1 here, and `Setup` lowers it to 0 if the maximum is
        // 0. `request_.initial_count` keeps the 0, which `on_closed` sends after a cancel.
        m_InputCount = request_.initial_count == 0 ? 1 : request_.initial_count;
    }

    void Setup() override {
        if (view()->m_ButtonList.empty()) return;
        if (sells_tickets()) view()->SetTickets(request_.ticket_count);
        // Goes through `set_count`, so the screen below gets the first quantity before the player
        // changes anything.
        set_count(std::clamp(m_InputCount, min_count(), max_count()));
        UiButtonExt& ok = *view()->m_ButtonList[kOkButton];
        InputFocus::ISelectableListSet(app, Layer, &ok);
        InputFocus::FocusAdd(
            app, Layer, ok,
            [this](bool gained) {
                if (gained) Bridge::Sound::PlaySe(app, ESound::Select);
            },
            [this](bool confirmed) {
                if (confirmed) Decision(kConfirmed);
            });
        using Dir = ESelectableDir;
        for (const Dir dir : {Dir::Left, Dir::Right, Dir::LT, Dir::RT}) ok.Move.link(dir, &ok);
        // Up and down leave the quantity alone. The other directions change it and return false,
        // which keeps the focus on this button.
        ok.Move.FuncDir = [this](Dir dir) {
            constexpr bool kFocusMayMove = true;
            if (dir == Dir::Up || dir == Dir::Down) return kFocusMayMove;
            MoveCount(step_of_key(dir));
            return !kFocusMayMove;
        };
        InputFocus::FocusSet(app, &ok, is_key_input());
    }

  private:
    static constexpr int kConfirmed = 0, kCancelled = 1;  ///< the results of the dialog

    QuantityRequest request_;
    int m_InputCount = 1;
    double opened_at_ = 0;

    Dialog_Select_Quantity_View* view() const {
        return static_cast<Dialog_Select_Quantity_View*>(DialogController::view());
    }

    // A negative count means that no tickets are involved. With 0 tickets it is still a sale of
    // tickets.
    bool sells_tickets() const { return request_.ticket_count >= 0; }
    int max_count() const { return std::max(0, request_.max_count); }
    // The minimum for tickets is 1, but 0 if the maximum is 0: `std::clamp` requires that the
    // lower limit isn't above the upper one.
    int min_count() const { return sells_tickets() ? std::min(1, max_count()) : 0; }
    int large_step() const {
        constexpr int kTicketStep = 10;
        // Without tickets, the step is the whole maximum, so one press reaches a limit from
        // anywhere. With a maximum of 30 and a quantity of 12, 12 + 30 is clamped to 30 and 12 -
        // 30 to 0.
        return sells_tickets() ? kTicketStep : request_.max_count;
    }

    int step_of_key(ESelectableDir key) const {
        switch (key) {
            case ESelectableDir::Left:
                return -1;
            case ESelectableDir::Right:
                return 1;
            case ESelectableDir::RT:
                return large_step();
            default:
                return -large_step();
        }
    }

    void MoveCount(int move) {
        const int count = std::clamp(m_InputCount + move, min_count(), max_count());
        // At a limit there is no sound and no command. For tickets with a maximum of 25, a step of
        // 10 turns 20 into 25, and a further press stops here.
        if (count == m_InputCount) return;
        Bridge::Sound::PlaySe(app, ESound::Select);
        set_count(count);
    }

    /// Shows the quantity, and sends it to the screen below the dialog.
    void set_count(int count) {
        m_InputCount = count;
        view()->SetCount(count, min_count(), max_count());
        if (request_.unit_price > 0) view()->SetTotal(count * request_.unit_price);
        const ReceiverCommands& receiver = receiver_commands();
        if (receiver.change_command == ECommand::None) return;
        // The screen is disabled while the dialog is open. Enable it for this command.
        Driver::SetDisableNotDialogLayer(app, false);
        Bridge::SendCommand(app, receiver.change_command, receiver.screen, count);
        Driver::SetDisableNotDialogLayer(app, true);
    }

    const ReceiverCommands& receiver_commands() const {
        return kReceiverCommands[static_cast<std::size_t>(request_.receiver)];
    }

    void on_opened() override {
        m_Phase = EPhase::Run;
        const std::pair<std::size_t, int> kSteps[] = {{kMinusOneButton, -1},
                                                      {kPlusOneButton, 1},
                                                      {kLargeMinusButton, -large_step()},
                                                      {kLargePlusButton, large_step()}};
        for (const auto& [button, step] : kSteps) {
            const UiButton& key = *view()->m_ButtonList[button];
            // Holding －１ or ＋１ changes the quantity in `on_frame`, so a click from a button that
            // has repeated mustn't add another step. `step` is copied because the loop variable is
            // gone by then; `key` refers to a button that the view owns.
            view()->m_ButtonList[button]->SetOnClickListener([this, &key, step = step](int) {
                if (!key.has_repeated()) MoveCount(step);
            });
        }
        view()->m_ButtonList[kOkButton]->SetOnClickListener([this](int) { Decision(kConfirmed); });
    }

    void on_back() override { Decision(kCancelled); }

    void on_frame() override {
        // A button was missing from the template. Closing as cancelled makes `on_closed` report
        // the initial quantity.
        if (view()->m_ButtonList.empty()) return close(kCancelled, ESound::None);
        view()->m_ButtonList[kOkButton]->Run();
        if (m_Phase != EPhase::Run) return;
        if (view()->m_ButtonList[kMinusOneButton]->IsButtonPressed()) MoveCount(-1);
        if (view()->m_ButtonList[kPlusOneButton]->IsButtonPressed()) MoveCount(1);
    }

    void Decision(int result) {
        if (m_Phase == EPhase::Exit) return;
        const bool is_confirmed = result == kConfirmed;
        const bool spends_stones = request_.receiver == QuantityReceiver::star_stones;
        // Comes before the listeners are cleared: the dialog stays open after such a press, and a
        // later press must still be able to confirm.
        if (spends_stones && is_confirmed && was_just_opened()) return;
        for (const auto& button : view()->m_ButtonList) button->ClearOnClickListener();
        const ESound sound = is_confirmed ? ESound::OK : ESound::Cancel;
        if (!spends_stones) return close(result, sound);
        constexpr int kNothingBought = -1;
        const bool buys_something = is_confirmed && m_InputCount != 0;
        // Confirming 5 stores 5. Cancelling, or confirming 0, stores -1, and the dialog then ends
        // as cancelled even though the OK sound plays for a confirmed 0.
        app.himituOpenNum = buys_something ? m_InputCount : kNothingBought;
        close(buys_something ? kConfirmed : kCancelled, sound);
    }

    /// Whether the dialog has opened so recently that a press may be the second half of a double
    /// press. Such a press doesn't spend star stones.
    bool was_just_opened() const {
        // A press 0.4 seconds after the opening is ignored, one after 0.7 seconds counts.
        // Cancelling has no such wait.
        constexpr double kMinConfirmSeconds = 0.6;
        return scene().clock.real_now - opened_at_ < kMinConfirmSeconds;
    }

    void on_closed() override {
        const ReceiverCommands& receiver = receiver_commands();
        if (receiver.close_command == ECommand::None) return;
        // The change commands have already altered the screen's quantity, so a cancel must send
        // the old one back. If it was 3 and the player went up to 12, confirming sends 12 and
        // cancelling 3.
        Bridge::SendCommand(app, receiver.close_command, receiver.screen,
                            m_Result == kConfirmed ? m_InputCount : request_.initial_count);
    }
};

}  // namespace

void add_dialog_quantity(GameLib& app) {
    add_screen<Dialog_Select_Quantity_View, Dialog_Select_Quantity_Controller>(
        app, "Dialog_Select_Quantity");
}

}  // namespace seirinki::XdGUI
