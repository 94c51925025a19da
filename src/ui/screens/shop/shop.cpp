/*
 * Runs the shop page for buying, selling and exchanging, with one list per tab and a basket that
 * lasts across them. The basket and the kind of trade live in the game state, not in the
 * controller: rows, texts, totals and colours are read from there again after a change. Choosing
 * an entry leads, directly or through the quantity dialog, to `set_count`; the trade button leads
 * through `confirm_trade` to `complete_trade`. The shop's tabs replace the usual ones while it is
 * open, so opening it must be paired with `clean_up_after_shop`.
 */
#include "ui/screens/shop/shop.h"

#include <algorithm>
#include <string>

#include "activities/purchase.h"
#include "activities/shop.h"
#include "common/text.h"
#include "messages/shops.h"
#include "party/gear_names.h"
#include "platform/sound.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/colours.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/dialogs/warning.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/pages.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/parts/shopkeeper.h"
#include "ui/screens/party/menu_base.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// The list is on the layer below the tab bar, and the party's panels are on the one above it.
constexpr int kTabLayer = 3, kPartyLayer = 4;

// Read in both directions: `set_shop_tabs` looks up the tab of a group, and `Initialize` looks up
// the group of a tab.
struct ShopTab {
    ItemGroup group;
    ETabType tab;
};
constexpr ShopTab kShopTabs[] = {
    {ItemGroup::consumable, ETabType::Supplies}, {ItemGroup::enhancer, ETabType::Kyouka},
    {ItemGroup::weapon, ETabType::Weapon},       {ItemGroup::armour, ETabType::Armor},
    {ItemGroup::accessory, ETabType::Ornament},  {ItemGroup::key_item, ETabType::Valuables}};

// Accessories don't count as gear here, although they can be worn. Code that wants them included,
// such as `shop_party_panels`, tests for them separately.
bool is_gear(ItemGroup group) { return group == ItemGroup::weapon || group == ItemGroup::armour; }

bool shop_has_gear(const GameLib& app) { return std::ranges::any_of(shop_groups(app), is_gear); }

// The first case that fits wins, so an exchange for seeds or an `IsShopAyasiya` shop keeps its own
// title even if it offers gear.
std::string_view shop_title(const GameLib& app) {
    if (current_trade(app) == Trade::seeds) return "交換所";
    if (IsShopAyasiya(app)) return "怪し屋";
    return shop_has_gear(app) ? "武具屋" : "道具屋";
}

/// The texts for a kind of trade.
struct TradeTexts {
    std::string_view title, button, question, success_message;
    Bridge::QuantityPurpose quantity_purpose;
};
TradeTexts trade_texts(const GameLib& app) {
    // Selling is tested before the currency, because the currency decides between buying and
    // exchanging only when the player isn't selling.
    if (SellMode(app)) {
        const bool has_gear = shop_has_gear(app);
        return {.title = "売　却",
                .button = "売却する",
                .question = has_gear ? message::sell_gear : message::sell_things,
                .success_message = has_gear ? message::gear_sold : message::things_sold,
                .quantity_purpose = Bridge::QuantityPurpose::sell};
    }
    if (shop_currency(app) == ShopCurrency::gold) {
        return {.title = shop_title(app),
                .button = "購入する",
                .question = message::buy_them,
                .success_message = message::things_bought,
                .quantity_purpose = Bridge::QuantityPurpose::buy};
    }
    return {.title = shop_currency(app) == ShopCurrency::elements ? "交換所" : "希少品交換",
            .button = "交換する",
            .question = message::exchange_them,
            .success_message = message::things_exchanged,
            .quantity_purpose = Bridge::QuantityPurpose::exchange};
}

/// Returns the name of the kind of trade: selling, buying or exchanging.
std::string trade_name(const GameLib& app) {
    if (SellMode(app)) return "売却";
    return shop_currency(app) == ShopCurrency::gold ? "購入" : "交換";
}

/// Returns the number of items in the basket, for the question before a trade; empty for one item.
std::string basket_count_text(const BasketSummary& basket) {
    if (basket.count == 1) return "";
    const std::string count = full_width(basket.count);
    return basket.is_single_item ? "　×" + count : "など、" + count + "品";
}

std::string_view currency_unit(const GameLib& app) {
    // Indexed by the value of `ShopCurrency`, so the units have to stay in the order of that
    // enumeration.
    constexpr std::string_view kUnits[] = {"Ｇ", "エナジ", "星晶石"};
    return kUnits[static_cast<std::size_t>(shop_currency(app))];
}

/// Returns red for a number that prevents the party from buying more, else white.
rt::Colour refusal_colour(bool is_refused) {
    return is_refused ? Bridge::COLOR_WORSE : Bridge::COLOR_WHITE;
}

/// Makes all tab bars show the tabs of the shop until `Tab::InitPrefabTab` is called.
void set_shop_tabs(GameLib& app) {
    std::vector<ETabType> tabs;
    // The result of `find` is used without a check, so a group that a shop can offer must have an
    // entry in `kShopTabs`.
    for (const ItemGroup group : shop_groups(app))
        tabs.push_back(std::ranges::find(kShopTabs, group, &ShopTab::group)->tab);
    // A shop with nothing to offer still gets one tab, whose list then shows the text for an empty
    // list.
    if (tabs.empty()) tabs = {ETabType::Supplies};
    Tab::GeneratePrefabTab(app, tabs);
}

ScreenRequest shop_party_panels(const GameLib& app) {
    const auto is_wearable = [](ItemGroup group) {
        return is_gear(group) || group == ItemGroup::accessory;
    };
    // A single group that can't be worn, such as consumables, is enough to switch to the ordinary
    // panels. `all_of` is true for an empty range, so a shop without groups shows the stats unless
    // the player is selling.
    const bool shows_stats = !SellMode(app) && std::ranges::all_of(shop_groups(app), is_wearable);
    return {.screen = EPrefab::Menu_Base,
            .layer = kPartyLayer,
            .phase = shows_stats ? party_panels::shop_stats : party_panels::party};
}

}  // namespace

void open_shop(GameLib& app) {
    // Comes first, so that the tab bar requested below is built from the shop's tabs.
    set_shop_tabs(app);
    // With this phase, the tab bar opens the list of the first tab on the layer below.
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                             .layer = kTabLayer,
                             .phase = static_cast<int>(ECall::ShopBuyItem)});
    ScreenRequest party = shop_party_panels(app);
    party.trans = ETransition::FadeLayer;
    Bridge::XdGUIBegin(app, party);
}

// Needed after a visit, because otherwise the other pages would keep showing the shop's tabs.
void clean_up_after_shop(GameLib& app) {
    menu_shop_ret(app);
    Tab::InitPrefabTab(app);
}

void open_premium_exchange(GameLib& app) {
    constexpr int kListLayer = 2;
    constexpr int kShop = 0, kLevel = 0;  // not used for `Trade::premium`
    // Has to come first: `set_shop_tabs` and `shop_party_panels` read the shop that this call sets
    // up.
    shop_req(app, Trade::premium, kShop, kLevel);
    set_shop_tabs(app);
    // `Initialize` reads the stored tab number, and one left by another page might not exist among
    // this shop's tabs.
    Tab::SetTabNo(app, 0);
    // With this phase, the tab bar doesn't open a list, because the page already contains one.
    const ScreenRequest tab_bar{.screen = EPrefab::Menu_ComTab,
                                .layer = kTabLayer,
                                .phase = static_cast<int>(EComTab::ItemMenu)};
    Bridge::open_page(app, {.screen = EPrefab::Menu01_itemShop, .layer = kListLayer},
                      {tab_bar, shop_party_panels(app)});
}

void Menu01_itemShop_Controller::Initialize() {
    // In a shop, `Tab::GetType` uses the shop's tabs, whichever set of tabs it is called with.
    tab_ = Tab::GetType(app, EComTab::None, Tab::GetTabNo(app));
    const auto* tab_entry = std::ranges::find(kShopTabs, tab_, &ShopTab::tab);
    // A tab that isn't in `kShopTabs` falls back to consumables, so that `group_` is valid for
    // `entries`.
    group_ = tab_entry == std::end(kShopTabs) ? ItemGroup::consumable : tab_entry->group;
    const bool is_selling = SellMode(app);
    shows_price_ = false;
    list_.empty_text = is_selling ? "売れるものを手に入れると" : "品物が入荷すると";
    list_.empty_hint = is_selling ? message::what_cannot_be_sold : message::come_again;
    // Restores the position that `TabSelected` saved for this tab. Mind the order: the pair starts
    // with the first visible row, while `set_up_list` takes the selected row before it.
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    set_up_list(trade_texts(app).title, selected, first);
    show_shopkeeper(app, screen(), PurchaseState::idle);
}

void Menu01_itemShop_Controller::Setup() {
    ItemListScreen::Setup();
    trade_button_ = &add_button("deal/soft_L_sc_button", trade_texts(app).button,
                                InputFocus::SPECIAL_KEY_Y, [this] { confirm_trade(); });
    // Links the list with the button, so that the focus can move to it; `return_from_button` later
    // leads back.
    list_.link_to_button(*trade_button_);
    show_total();
    // Preview the selected item again, because the party's panels may not have been ready before.
    if (selected_entry()) on_selected(*selected_entry());
    if (IsShopAyasiya(app)) Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_AYASIYA);
    if (current_trade(app) == Trade::exchange)
        Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAGIRU);
    if (is_gear_tab() && current_trade(app) == Trade::buy)
        Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_RARE_BUGU);
}

bool Menu01_itemShop_Controller::is_gear_tab() const { return is_gear(group_); }

bool Menu01_itemShop_Controller::is_full(const HaveItem& entry) const {
    // A sold-out item isn't full: its row says so in place of the price, and red is kept for a
    // limit on the party's side.
    return !SellMode(app) && entry.Max < 1 && !is_sold_out(app, entry);
}

HaveItems Menu01_itemShop_Controller::entries() const { return shop_rows(app, group_); }

void Menu01_itemShop_Controller::fill_row(ItemListRow& row, const HaveItem& entry) {
    const bool is_buying = !SellMode(app);
    const bool sold_out = is_sold_out(app, entry);
    const std::string level = entry.Level > 0 ? "＋" + full_width(entry.Level) : "";
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(entry.ItemId)));
    row.SetName(std::string(GetItemName(entry.ItemId)) + level);
    // Positions from `kFirstEquippedPosition` on belong to pieces that somebody wears. The icon
    // appears only when selling, where the rows are the party's own things.
    row.SetEquipIcon(!is_buying && entry.SoubiIndex >= kFirstEquippedPosition);
    const bool can_be_added = basket_room(app, entry).count > 0;
    // A row that is already in the basket stays bright even if no more fits, because the player
    // can still take it out.
    row.SetGrayDown(sold_out || (entry.BuyCount == 0 && !can_be_added));
    if (is_gear_tab()) {
        const GearKind kind = gear_kind(entry.ItemId);
        // The level counts as one point each: a base value of 50 at level 3 shows 53.
        row.SetParam(kind == GearKind::weapon ? "ATK" : "DEF",
                     base_gear_value(kind, entry.ItemId) + entry.Level);
    } else {
        row.SetParam("所持", entry.Amount);
        row.GetText("param/TEXT1")->colour = refusal_colour(is_full(entry));
    }
    auto& price = *row.GetText("price");
    price.text =
        sold_out ? "売切" : Common::GetLargeNumber(entry.Price) + std::string(currency_unit(app));
    // Red means that the party can't afford the item. It is left out for sold-out items, where the
    // text isn't a price, and when selling.
    price.colour = refusal_colour(is_buying && !sold_out && !IsItemBuy(app, entry));
    row.GetText("chosen")->text = entry.BuyCount > 0 ? "×" + std::to_string(entry.BuyCount) : "";
}

void Menu01_itemShop_Controller::on_selected(const HaveItem& entry) {
    const GearKind kind = gear_kind(entry.ItemId);
    rt::ui::Text& owned_text = *screen().get<rt::ui::Text>("sum/held");
    // Cleared first, because outside the gear tabs nothing else would remove the text of an
    // earlier entry.
    owned_text.text.clear();
    if (is_gear_tab()) {
        owned_text.text = "持っている数　" + full_width(entry.Amount) +
                          (kind == GearKind::weapon ? "　武器　" : "　防具　") +
                          bag_count_text(app, kind);
    }
    owned_text.colour = refusal_colour(is_full(entry));
    const bool has_preview = is_gear_tab() || group_ == ItemGroup::accessory;
    // An empty preview is sent for things that can't be worn, so that the party's panels don't
    // keep comparing the previous piece.
    const GearPreview preview =
        has_preview ? GearPreview{entry.ItemId, entry.Level} : GearPreview{};
    Bridge::SendCommand(app, ECommand::SelectEquip, EPrefab::Menu_Base, preview.packed());
}

void Menu01_itemShop_Controller::on_chosen(const HaveItem& entry) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const BasketRoom room = basket_room(app, entry);
    // Without room and with nothing in the basket, there is nothing to change, so the player is
    // told the reason. If some are in the basket, the code goes on, so that they can be taken out.
    if (room.count < 1 && entry.BuyCount == 0) {
        if (!SellMode(app) && !IsItemBuy(app, entry))
            show_shopkeeper(app, screen(), PurchaseState::too_expensive);
        return show_message(room.reason);
    }
    // A single piece is put into the basket or taken out of it without asking for the quantity.
    if (room.count <= 1) return set_count(entry.BuyCount ? 0 : 1);
    // After the player has chosen the quantity, move the focus to the button that buys the items.
    const auto focus_trade_button = while_alive(this, [this] {
        // Looks the entry up again instead of capturing `entry`, because `set_count` may have
        // reloaded the list while the dialog was open.
        if (this->selected_entry()->BuyCount > 0)
            InputFocus::FocusSet(app, trade_button_, Bridge::IsKeyInput(app));
    });
    DialogSelectQuantity(
        app, focus_trade_button,
        std::string(Bridge::GetGuideText(trade_texts(app).quantity_purpose)),
        {.receiver = is_gear_tab() ? QuantityReceiver::gear_shop : QuantityReceiver::item_shop,
         .max_count = room.count,
         .initial_count = entry.BuyCount});
}

// The quantity arrives here as a command, and so takes the same path through `set_count` as a
// single piece.
void Menu01_itemShop_Controller::RecieveCommand(ECommand command, int param) {
    if (command == ECommand::ShopBuyNumSet) return set_count(param);
    ItemListScreen::RecieveCommand(command, param);
}

void Menu01_itemShop_Controller::set_count(int count) {
    const HaveItem* entry = selected_entry();
    if (!entry) return;
    // The order matters: the basket changes first, then the rows and the total are read from it.
    // The other rows need the reload as well, since their room and colours can depend on what the
    // basket already holds. Don't use `entry` after `reload`, which replaces the entries.
    SetShopBuyNum(app, *entry, count);
    show_shopkeeper(app, screen(), count > 0 ? PurchaseState::chosen : PurchaseState::idle);
    reload();
    show_total();
}

void Menu01_itemShop_Controller::show_total() {
    const auto write = [&](const char* text, std::int64_t amount) {
        screen().get<rt::ui::Text>(text)->text =
            Common::GetLargeNumber(amount) + std::string(currency_unit(app));
    };
    write("sum/money", GetShopGold(app));
    write("sum/total", basket_price(app));
    // The button is null until `Setup` has added it.
    if (trade_button_) trade_button_->SetGrayDown(is_basket_empty(app));
}

void Menu01_itemShop_Controller::confirm_trade() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The button is only greyed when the basket is empty, so a press still arrives here and has to
    // be answered.
    if (is_basket_empty(app)) {
        list_.return_from_button();  // so that the player can choose something
        return show_message(is_gear_tab() ? message::no_gear_chosen : message::nothing_chosen);
    }
    const TradeTexts texts = trade_texts(app);
    const BasketSummary basket = basket_summary(app);
    // The first line holds the name, the count and the total price, and the second one the
    // question. Up to two warnings follow: one for an item that a quest needs, and one for gear
    // that nobody present can wear.
    std::string text = basket.most_expensive_item + basket_count_text(basket) + "　" +
                       Common::GetLargeNumber(basket_price(app)) + std::string(currency_unit(app)) +
                       "\n" + std::string(texts.question);
    if (!basket.quest_item.empty())
        text += warning_line(message::a_client_needs(basket.quest_item));
    if (!basket.unusable_gear.empty())
        text += warning_line(message::nobody_here_can_wear(basket.unusable_gear));
    // Selling, or buying gear that nobody can wear, isn't marked as harmless. Declining only shows
    // a message and leaves the basket as it is, so the player can change it and try again.
    Bridge::ask_question(
        app, this,
        {.text = std::move(text),
         .answers = {std::string(texts.button), "やめておく"},
         .is_harmless = !SellMode(app) && basket.unusable_gear.empty()},
        [this] { complete_trade(); },
        [this] { show_message(SellMode(app) ? message::not_sold_yet : message::not_bought_yet); });
}

void Menu01_itemShop_Controller::complete_trade() {
    const bool succeeded = trade_basket(app);
    if (succeeded) Bridge::Sound::PlaySe(app, sound::coins);
    const std::string text(succeeded ? trade_texts(app).success_message : message::not_stored);
    // Reloaded after a failure, too, so that the page matches the game state in both cases. The
    // shopkeeper's reaction and the sound of coins are reserved for success.
    reload();
    // With no entry left, for example after selling the last thing in a tab, nothing is selected
    // that would overwrite the text about the last item.
    if (list_.count() == 0) screen().get<rt::ui::Text>("sum/held")->text.clear();
    show_total();
    list_.return_from_button();  // so that the player can choose something else
    if (succeeded) show_shopkeeper(app, screen(), PurchaseState::finished);
    show_message(text);
}

/// Asks for confirmation if the player leaves without having paid for the basket.
bool Menu01_itemShop_Controller::Back() {
    // Set by the answer below. `go_back` leads here again, and without this test the question
    // would be asked a second time instead of leaving.
    if (has_confirmed_leaving_) return false;
    if (ItemListScreen::Back()) return true;
    // If the focus is on the list, the back key only moves it to the tabs.
    const bool moves_to_tabs = Bridge::IsKeyInput(app) &&
                               Bridge::GetLayerTabMax(app, tab_layer(Layer)) > 1 &&
                               !InputFocus::GetIsTabMode(app, Layer);
    // Returning false lets the usual way back proceed. The question is needed only if this step
    // would really leave the shop and something is in the basket.
    if (moves_to_tabs || is_basket_empty(app)) return false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::ask_question(
        app, this,
        {.text = message::leave_without_trade(trade_name(app)), .answers = {"出る", "もどる"}},
        [this] {
            // Must be set before `go_back`, which relies on it.
            has_confirmed_leaving_ = true;
            // Move the focus to the tabs first. Otherwise, `go_back` would only do that
            // instead of leaving the shop.
            InputFocus::SetTryTabSelectMode(app, Layer);
            Bridge::go_back(app);
        });
    // Reports the key as handled, so that the page stays open until the player has answered.
    return true;
}

void Menu01_itemShop_Controller::TabSelected(int index) {
    // Saved under the old tab, so it has to happen before the switch. The new number must in turn
    // be stored before `SelectTab`, because `Initialize` reads it to find out which tab to show.
    list_.save_position(tab_);
    Tab::SetTabNo(app, index);
    Tab::SelectTab(app, Layer, Tab::Int2TabType(app, index));
}

namespace {

// Two templates share this controller. Whether it behaves as a shop for gear depends on the
// selected tab, not on the template.
const Screen<Menu01_itemShop_Controller> kMenu01itemShop{"Menu01_itemShop"};
const Screen<Menu01_itemShop_Controller> kMenu01ItemBuguShop{"Menu01_ItemBuguShop"};

}  // namespace

}  // namespace seirinki::XdGUI
