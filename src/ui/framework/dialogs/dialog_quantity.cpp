#include <algorithm>

#include "common/text.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "ui/framework/common.h"
#include "ui/framework/dialogs/all.h"
#include "ui/framework/dialogs/dialog.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/start.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {
namespace {

/// What happens with the quantity that the player chooses: the screen that receives it, the command
/// sent whenever the quantity changes, and the command sent when the dialog closes.
struct QuantityReceiver {
    EPrefab screen = EPrefab::None;
    ECommand change_command = ECommand::None, close_command = ECommand::None;
};
constexpr int kStonePurchase = 3;
/// For this many seconds after the dialog has opened, confirming doesn't spend star stones, because
/// the player may have pressed twice by mistake.
constexpr double kMinConfirmSeconds = 0.6;
constexpr QuantityReceiver kQuantityReceivers[] = {
    {EPrefab::Menu01_itemShop, ECommand::ShopBuyNumSet, ECommand::ShopBuyNumSet},
    {EPrefab::Menu01_ItemBuguShop, ECommand::ShopBuyNumSet, ECommand::ShopBuyNumSet},
    {EPrefab::Menu02_CustomBugu, ECommand::SetSelectAmount, ECommand::SetSelectAmount},
    {},  // for star stones, the caller reads the quantity from `himituOpenNum`
    {EPrefab::Menu06_Tubo_ItemSelect, ECommand::SetSelectAmount, ECommand::SetSelectAmountEnd},
};

enum : std::size_t {
    kOkButton,
    kCountButton,
    kMinusOneButton,
    kPlusOneButton,
    kMinButton,
    kMaxButton
};

class Dialog_Select_Quantity_View : public DialogView {
  public:
    using DialogView::DialogView;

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
        if (ok && Bridge::GetParam(app, Layer, 0) == kStonePurchase) move_away_from_pointer(*ok);
        if (object().get<rt::ui::Box>()) add_backdrop(app, object());
        for (const auto& [path, caption] : kButtons) {
            rt::Object* button = uiCache.object(path);
            if (!button) return m_ButtonList.clear();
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
        m_ButtonList[kCountButton]->SetText(digits.size() < 2 ? " " + digits : digits);
        for (const std::size_t i : {kMinusOneButton, kMinButton})
            m_ButtonList[i]->SetGrayDown(count <= min);
        for (const std::size_t i : {kPlusOneButton, kMaxButton})
            m_ButtonList[i]->SetGrayDown(count >= max);
    }

    /// Shows how many tickets the player has, and labels the MIN and MAX buttons －１０ and ＋１０,
    /// because they change the quantity of tickets by ten.
    void SetTickets(int ticket_count) {
        const Mapper tickets(*m_UiCache.object("dialogYN/tickets"));
        tickets.root()->set_active(true);
        tickets.get<rt::ui::Text>("TEXT2")->text = "ｘ" + full_width(ticket_count);
        m_ButtonList[kMinButton]->SetText("－１０");
        m_ButtonList[kMaxButton]->SetText("＋１０");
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

/// Runs the dialog that asks for a quantity. `DialogContent::param` contains:
/// - 0: index in `kQuantityReceivers`
/// - 1: largest quantity
/// - 2: initial quantity
/// - 3: price per unit in star stones
/// - 4: number of tickets that the player has, plus one; 0 if no tickets are sold
class Dialog_Select_Quantity_Controller : public DialogController {
  public:
    using DialogController::DialogController;

    void Initialize() override {
        DialogController::Initialize();
        m_Mode = std::clamp(Bridge::GetParam(app, Layer, 0), 0,
                            static_cast<int>(std::size(kQuantityReceivers)) - 1);
        m_InputMax = Bridge::GetParam(app, Layer, 1);
        m_KeepInputCount = Bridge::GetParam(app, Layer, 2);
        unit_price_ = Bridge::GetParam(app, Layer, 3);
        ticket_count_ = Bridge::GetParam(app, Layer, 4) - 1;
        opened_at_ = scene().clock.real_now;
        m_InputCount = m_KeepInputCount == 0 ? 1 : m_KeepInputCount;
    }

    void Setup() override {
        if (view()->m_ButtonList.empty()) return;
        if (ticket_count_ >= 0) view()->SetTickets(ticket_count_);
        MoveCount(0, true);
        UiButtonExt& ok = *view()->m_ButtonList[kOkButton];
        InputFocus::ISelectableListSet(app, Layer, &ok);
        InputFocus::FocusAdd(
            app, Layer, ok,
            [this](bool gained) {
                if (gained) Bridge::Sound::PlaySe(app, ESound::Select);
            },
            [this](bool confirmed) {
                if (confirmed) Decision(0);
            });
        using Dir = ESelectableDir;
        for (const Dir dir : {Dir::Left, Dir::Right, Dir::LT, Dir::RT}) ok.Move.link(dir, &ok);
        ok.Move.FuncDir = [this](Dir dir) {
            if (dir == Dir::Up || dir == Dir::Down) return true;
            MoveCount(dir == Dir::Left    ? -1
                      : dir == Dir::Right ? 1
                      : dir == Dir::RT    ? large_step()
                                          : -large_step());
            return false;
        };
        InputFocus::FocusSet(app, &ok, is_key_input());
    }

  private:
    int m_Mode = 0, m_InputMax = 1, m_InputCount = 1, m_KeepInputCount = 1;
    int unit_price_ = 0, ticket_count_ = -1;
    double opened_at_ = 0;

    Dialog_Select_Quantity_View* view() const {
        return static_cast<Dialog_Select_Quantity_View*>(DialogController::view());
    }

    int large_step() const { return ticket_count_ < 0 ? m_InputMax : 10; }

    void MoveCount(int move, bool isInit = false) {
        const int max_count = std::max(0, m_InputMax),
                  min_count = ticket_count_ < 0 ? 0 : std::min(1, max_count);
        const int count = std::clamp(m_InputCount + move, min_count, max_count);
        if (count == m_InputCount && !isInit) return;
        m_InputCount = count;
        if (!isInit) Bridge::Sound::PlaySe(app, ESound::Select);
        view()->SetCount(count, min_count, max_count);
        if (unit_price_ > 0) view()->SetTotal(count * unit_price_);
        // The screen below the dialog shows the total, but is disabled. Enable it for this command.
        const QuantityReceiver& receiver = kQuantityReceivers[m_Mode];
        Driver::SetDisableNotDialogLayer(app, false);
        if (receiver.change_command != ECommand::None)
            Bridge::SendCommand(app, receiver.change_command, receiver.screen, count);
        Driver::SetDisableNotDialogLayer(app, true);
    }

    void on_opened() override {
        m_Phase = EPhase::Run;
        const std::pair<std::size_t, int> kSteps[] = {{kMinusOneButton, -1},
                                                      {kPlusOneButton, 1},
                                                      {kMinButton, -large_step()},
                                                      {kMaxButton, large_step()}};
        for (const auto& [button, step] : kSteps) {
            const UiButton& key = *view()->m_ButtonList[button];
            view()->m_ButtonList[button]->SetOnClickListener([this, &key, step = step](int) {
                if (!key.has_repeated()) MoveCount(step);
            });
        }
        view()->m_ButtonList[kOkButton]->SetOnClickListener([this](int) { Decision(0); });
    }

    void on_back() override { Decision(1); }

    void on_frame() override {
        if (view()->m_ButtonList.empty()) return close(1, ESound::None);
        view()->m_ButtonList[kOkButton]->Run();
        if (m_Phase != EPhase::Run) return;
        if (view()->m_ButtonList[kMinusOneButton]->IsButtonPressed()) MoveCount(-1);
        if (view()->m_ButtonList[kPlusOneButton]->IsButtonPressed()) MoveCount(1);
    }

    void Decision(int result) {
        if (m_Phase == EPhase::Exit) return;
        const bool is_too_early = scene().clock.real_now - opened_at_ < kMinConfirmSeconds;
        if (result == 0 && m_Mode == kStonePurchase && is_too_early) return;
        const ESound sound = result == 0 ? ESound::OK : ESound::Cancel;
        if (m_Mode == kStonePurchase && m_InputCount == 0) result = 1;
        if (m_Mode == kStonePurchase) app.himituOpenNum = result == 0 ? m_InputCount : -1;
        for (const auto& button : view()->m_ButtonList) button->ClearOnClickListener();
        close(result, sound);
    }

    void on_closed() override {
        const QuantityReceiver& receiver = kQuantityReceivers[m_Mode];
        if (receiver.close_command == ECommand::None) return;
        Bridge::SendCommand(app, receiver.close_command, receiver.screen,
                            m_Result == 0 ? m_InputCount : m_KeepInputCount);
    }
};

}  // namespace

void add_dialog_quantity(GameLib& app) {
    add_screen<Dialog_Select_Quantity_View, Dialog_Select_Quantity_Controller>(
        app, "Dialog_Select_Quantity");
}

}  // namespace seirinki::XdGUI
