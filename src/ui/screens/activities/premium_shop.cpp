#include "ui/screens/activities/premium_shop.h"

#include <algorithm>
#include <array>
#include <optional>

#include "activities/feature_unlocks.h"
#include "activities/purchase.h"
#include "activities/roulette.h"
#include "activities/secret_room.h"
#include "activities/shop.h"
#include "common/text.h"
#include "data/engine/boosts.h"
#include "data/texts/premium.h"
#include "menu/notices.h"
#include "messages/activities.h"
#include "messages/shops.h"
#include "platform/clock.h"
#include "platform/device_services.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/layout.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"
#include "ui/screens/shop/shop.h"

namespace seirinki::XdGUI {
namespace {

/// Joins the texts from index `first` to the last one.
std::string join_lines(const List<std::string_view>& texts, int first) {
    std::string lines;
    for (int i = first; i < texts.size(); ++i) {
        if (i > first) lines += '\n';
        lines += texts[i];
    }
    return lines;
}

/// Shows the hint that buttons have to be pressed twice. With keys one press is enough, because
/// moving to a button already selects it.
void update_press_hint(GameLib& app, const Mapper& screen) {
    screen.object("press_twice")->set_active(!Bridge::IsKeyInput(app));
}

/// The buttons of the shop, in the order in which they are added.
enum ShopButton : int { kRareGoods, kDraw, kDailyBag, kSecretRoom, kRoulette, kCountStones };

/// Returns the two lines that describe a button.
std::array<std::string_view, 2> describe_button(const GameLib& app, int button) {
    // The order of the rows isn't that of the buttons.
    const auto table_row = [](int row) {
        return std::array{std::string_view(GDAT::kakin_top_setumei[row][0]),
                          std::string_view(GDAT::kakin_top_setumei[row][1])};
    };
    switch (button) {
        case kRareGoods:
            return table_row(0);
        case kDraw:
            return table_row(1);
        case kRoulette:
            return table_row(2);
        case kSecretRoom:
            return table_row(3);
        case kDailyBag:
            return {message::one_bag_a_day, is_daily_bag_available(app)
                                                ? message::bag_of_today_waits
                                                : message::next_bag_tomorrow};
        default:
            return {message::stones_not_shown, message::count_stones_here};
    }
}

}  // namespace

void Menu11_Shop_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "ショップ");
    app.kakin_shop_flg = 1;  // from now on, a save also chooses the slot for purchases
    const auto page_opener = [this](Page page) { return [this, page] { open_page(app, page); }; };
    const auto add = [&](std::string_view name, std::string_view caption,
                         std::function<void()> action, std::optional<MenuFeature> offer = {}) {
        const bool is_locked = offer && !is_feature_unlocked(app, *offer);
        if (is_locked)
            action = [this, feature = *offer] { show_message(feature_unlock_hint(feature)); };
        buttons_.add(app, screen().child(name), caption, std::move(action)).SetGrayDown(is_locked);
    };
    add(
        "select1_button", "希少品交換", [this] { open_premium_exchange(app); },
        MenuFeature::rare_goods);
    add("select2_button", "装備錬成", page_opener(Page::crafting_draw), MenuFeature::gacha);
    add("select5_button", "今日の小袋", [this] { KakinPointBuyReq(app); });
    add("select4_button", "秘密のお部屋", page_opener(Page::secret_room), MenuFeature::secret_room);
    add("select3_button", "ルーレット", page_opener(Page::roulette), MenuFeature::roulette);
    add("select6_button", "星晶石情報更新",
        [this] { app.sys->kakin_req_flg = shop_request::show_balance; });
    buttons_.on_select = [this](int button) { show_description(button); };
    money_ = std::make_unique<UiGoldTime>(app, screen());
    show_money();
}

void Menu11_Shop_Controller::Setup() {
    constexpr int kColumns = 3;
    buttons_.take_focus(app, kColumns);
}

void Menu11_Shop_Controller::WakeupEnd() { clean_up_after_shop(app); }

/// Ends the automatic saving of purchases. It uses the slot that the player has chosen before
/// entering the shop. Purchases in other places must not change this slot.
void Menu11_Shop_Controller::DestroyBegin() {
    constexpr int kNoSlot = -1;
    app.kakin_shop_flg = 0;
    app.sys->indexAutoSaveKakinShop = kNoSlot;
}

void Menu11_Shop_Controller::Run() {
    buttons_.animate_cursor();
    update_press_hint(app, screen());
    show_money();
    const bool is_gift_available = is_daily_bag_available(app);
    if (is_gift_available == was_gift_available_) return;
    was_gift_available_ = is_gift_available;
    show_description(buttons_.selected());
}

void Menu11_Shop_Controller::show_money() {
    money_->SetGold(get(app, saved::gold));
    money_->SetGuild(get(app, saved::energy_elements));
    money_->SetKakin(kakin_dat_get(app));
    money_->SetTicket(get(app, saved::prize_draw_tickets));
    money_->SetTime(std::chrono::duration_cast<std::chrono::seconds>(
        std::chrono::milliseconds(now_get_game_time(app))));
    screen().object("select3_button/info_icon")->set_active(can_play_roulette(app));
    screen().object("select5_button/info_icon")->set_active(is_daily_bag_available(app));
}

void Menu11_Shop_Controller::show_description(int button) {
    const auto [first, second] = describe_button(app, button);
    screen().get<rt::ui::Text>("setumei/TEXT1")->text = first;
    screen().get<rt::ui::Text>("setumei/TEXT2")->text = second;
}

// The secret room

void BoostRow::OtherInit() {
    for (const bool is_strength : {true, false}) {
        m_Mapper.get<rt::ui::Button>(is_strength ? "strength" : "price")
            ->on_click.add([this, is_strength] {
                if (on_press) on_press(Id, is_strength);
            });
    }
}

void BoostRow::Show(int boost) {
    const int level = GetHimituLv(app, boost), max_level = GetHimituLvMax(boost);
    const bool is_complete = level == max_level;
    const int price = SYSDAT::himitu_tbl[boost].price;
    GetText("TEXT1")->text = SYSDAT::himitu_tbl[boost].name;
    GetText("level")->text = "Lv " + std::to_string(level) + "/" + std::to_string(max_level);
    const auto write = [&](const char* path, std::string text, bool is_greyed_out) {
        GetText(path)->text = std::move(text);
        GetText(path)->colour = Layout::GetFontColor(is_greyed_out);
    };
    write("strength/TEXT1", std::string(GetHimituButtonText(app, boost)), level == 0);
    write("price/TEXT1", is_complete ? "解放済み" : std::to_string(price),
          is_complete || kakin_dat_get(app) < price);
    GetObj("price/stone")->set_active(!is_complete);
}

void BoostRow::HighlightButton(bool is_row_selected, bool is_strength_selected) {
    GetObj("strength/side")->set_active(is_row_selected && is_strength_selected);
    GetObj("price/side")->set_active(is_row_selected && !is_strength_selected);
}

void Menu11_ShopHimitu_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "秘密のお部屋");
    list_.on_key = [this](ESelectableDir key) { return on_direction_key(key); };
    // Until a boost has been bought there is no strength to choose, so the price is selected.
    is_strength_selected_ =
        std::ranges::any_of(entries(), [this](int boost) { return GetHimituLv(app, boost) > 0; });
    show_list();
    show_stones();
}

/// Switches between the two buttons of a row with left and right. Returns true for other keys,
/// which the list handles.
bool Menu11_ShopHimitu_Controller::on_direction_key(ESelectableDir key) {
    constexpr bool kListHandlesKey = true;
    if (key != ESelectableDir::Left && key != ESelectableDir::Right) return kListHandlesKey;
    const bool is_held = screen_state(app).focus.is_key_repeating;
    if (is_held) return !kListHandlesKey;  // it would switch back and forth
    Bridge::Sound::PlaySe(app, ESound::Select);
    select_button(!is_strength_selected_);
    return !kListHandlesKey;
}

void Menu11_ShopHimitu_Controller::Setup() {
    ListScreen::Setup();
    add_button("setumei_button", "説明", InputFocus::SPECIAL_KEY_Y, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::secret_room_help);
    });
    stone_button_.Initialize(screen().child("stones/soft_L_sc_button"));
    stone_button_.SetSpecialKeyX(Layer);
}

void Menu11_ShopHimitu_Controller::Run() {
    update_press_hint(app, screen());
    if (kakin_dat_get(app) == stones_) return;
    list_.refresh();
    show_stones();
}

std::vector<int> Menu11_ShopHimitu_Controller::entries() const {
    return {SYSDAT::himitu_item_tbl.begin(), SYSDAT::himitu_item_tbl.end()};
}

void Menu11_ShopHimitu_Controller::fill_row(BoostRow& row, const int& boost) {
    row.Show(boost);
    row.HighlightButton(row.Id == list_.selected(), is_strength_selected_);
    row.on_press = [this](int pressed_row, bool is_strength) {
        if (pressed_row == list_.selected() && is_strength == is_strength_selected_)
            return on_chosen(*selected_entry());
        Bridge::Sound::PlaySe(app, ESound::Select);
        list_.select(pressed_row);
        select_button(is_strength);
    };
}

void Menu11_ShopHimitu_Controller::show_details(const int*) {
    // Also describe the first row if the player hasn't tapped it yet, because it is highlighted.
    const int boost = *selected_entry();
    constexpr std::size_t kLines = 3;
    for (std::size_t i = 0; i < kLines; ++i) {
        screen().get<rt::ui::Text>("setumei_text/TEXT" + std::to_string(i + 1))->text =
            GDAT::himitu_kouka_tbl[boost][i];
    }
    constexpr int kEnpBoost = 3;
    if (boost == kEnpBoost)
        screen().get<rt::ui::Text>("setumei_text/TEXT3")->text = message::what_enp_is;
    select_button(is_strength_selected_);
}

void Menu11_ShopHimitu_Controller::select_button(bool select_strength) {
    is_strength_selected_ = select_strength;
    list_.for_each_row([this](BoostRow& row) {
        row.HighlightButton(row.Id == list_.selected(), is_strength_selected_);
    });
}

void Menu11_ShopHimitu_Controller::on_chosen(const int& boost) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!is_strength_selected_) return buy(boost);
    if (!GetHimituLv(app, boost)) return show_message(message::secret_not_open);
    SetHimituNum(app, boost);
    list_.refresh();
}

void Menu11_ShopHimitu_Controller::buy(int boost) {
    if (GetHimituLv(app, boost) == GetHimituLvMax(boost))
        return show_message(message::secret_complete);
    const int max_steps = GetOpenMax(app, boost);
    if (max_steps < 1) return show_message(message::too_few_stones_for_secret);
    const int price = SYSDAT::himitu_tbl[boost].price;
    DialogBuyForStones(app, message::how_many_steps(full_width(price)), price, max_steps,
                       while_alive(this, [this, boost](int steps) {
                           const bool is_saved = SetHimituOpen(app, boost, steps);
                           const bool should_thank = is_saved && !has_thanked_;
                           if (is_saved) has_thanked_ = true;
                           show_message(is_saved ? message::secret_opened : message::not_stored,
                                        [this, should_thank] {
                                            if (should_thank) show_stone_thanks(app);
                                        });
                           list_.refresh();
                           show_stones();
                       }));
}

void Menu11_ShopHimitu_Controller::show_stones() {
    stones_ = kakin_dat_get(app);
    screen().get<rt::ui::Text>("KAKIN/TEXT1")->text = std::to_string(stones_);
}

// Help

void Menu11_ShopGatya_Help_Controller::Initialize() {
    const bool is_secret_room = Bridge::GetPhase(app, Layer) == secret_room;
    const auto write = [&](const char* path, std::string text) {
        screen().get<rt::ui::Text>(path)->text = std::move(text);
    };
    UtilityUI::SetTitleText(screen(), is_secret_room ? "秘密のお部屋" : "錬成について");
    if (is_secret_room) {
        write("dialog/TEXT1", message::what_is_secret_room);
        write("dialog/TEXT2", join_lines(GDAT::himitu_setumei_tbl, 0));
    } else {
        constexpr int kHeading = 0, kFirstLine = 1;
        write("dialog/TEXT1", std::string(GDAT::gatya_help_str[kHeading]));
        write("dialog/TEXT2",
              join_lines(GDAT::gatya_help_str, kFirstLine) + "\n" + message::forged_gear_grows);
    }
}

namespace {

const Screen<Menu11_Shop_Controller> kMenu11Shop{"Menu11_Shop"};
const Screen<Menu11_ShopGatya_Help_Controller> kMenu11ShopGatyaHelp{"Menu11_ShopGatya_Help"};
const Screen<Menu11_ShopHimitu_Controller> kMenu11ShopHimitu{"Menu11_ShopHimitu"};

}  // namespace

}  // namespace seirinki::XdGUI
