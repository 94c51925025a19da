#include "ui/screens/shop/shop.h"

#include <algorithm>
#include <string>

#include "common/text.h"
#include "features/purchase.h"
#include "features/shop.h"
#include "party/gear_names.h"
#include "platform/sound.h"
#include "say/shops.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/colours.h"
#include "ui/framework/common.h"
#include "ui/framework/dialogs/warning.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/pages.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/parts/keeper.h"
#include "ui/screens/party/menu_base.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kTabs = 3, kParty = 4;

struct Kind {
    ItemGroup group;
    ETabType tab;
};
constexpr Kind kKinds[] = {
    {ItemGroup::supply, ETabType::Supplies},    {ItemGroup::enhancer, ETabType::Kyouka},
    {ItemGroup::weapon, ETabType::Weapon},      {ItemGroup::armour, ETabType::Armor},
    {ItemGroup::accessory, ETabType::Ornament}, {ItemGroup::key_item, ETabType::Valuables}};

bool is_gear(ItemGroup group) { return group == ItemGroup::weapon || group == ItemGroup::armour; }

bool shop_has_gear(const GameLib& app) { return std::ranges::any_of(shop_groups(app), is_gear); }

/// The texts for a kind of trade.
struct Words {
    std::string_view title, button, question, yes, done;
    int guide;  ///< number of the text in the dialog that asks for the quantity
};
Words words_for(const GameLib& app) {
    if (SellMode(app)) {
        const bool gear = shop_has_gear(app);
        return {"売　却",
                "売却する",
                gear ? say::sell_gear : say::sell_things,
                "売却する",
                gear ? say::gear_sold : say::things_sold,
                1};
    }
    if (purse_of(app) == Purse::gold)
        return {trade_of(app) == Trade::seeds ? "交換所"
                : IsShopAyasiya(app)          ? "怪し屋"
                : shop_has_gear(app)          ? "武具屋"
                                              : "道具屋",
                "購入する",
                say::buy_them,
                "購入する",
                say::things_bought,
                0};
    const std::string_view title = purse_of(app) == Purse::coins ? "交換所" : "希少品交換";
    return {title, "交換する", say::exchange_them, "交換する", say::things_exchanged, 2};
}

std::string_view unit_of(const GameLib& app) {
    constexpr std::string_view kUnits[] = {"Ｇ", "エナジ", "星晶石"};
    return kUnits[static_cast<std::size_t>(purse_of(app))];
}

/// Returns red for a number that prevents the party from buying more, else white.
rt::Colour refused(bool is_refused) {
    return is_refused ? Bridge::COLOR_WORSE : Bridge::COLOR_WHITE;
}

/// Returns the tabs of the shop. They open the list of goods on the layer below them.
Opening tabs_of_shop(GameLib& app) {
    std::vector<ETabType> tabs;
    for (const ItemGroup group : shop_groups(app))
        tabs.push_back(std::ranges::find(kKinds, group, &Kind::group)->tab);
    if (tabs.empty()) tabs = {ETabType::Supplies};
    Tab::GeneratePrefabTab(app, tabs);
    return {.screen = EPrefab::Menu_ComTab,
            .layer = kTabs,
            .phase = static_cast<int>(ECall::ShopBuyItem)};
}

Opening party_of_shop(const GameLib& app) {
    constexpr int kPoints = 0, kStats = 2;
    const auto is_worn = [](ItemGroup group) {
        return is_gear(group) || group == ItemGroup::accessory;
    };
    const bool gear = !SellMode(app) && std::ranges::all_of(shop_groups(app), is_worn);
    return {.screen = EPrefab::Menu_Base, .layer = kParty, .phase = gear ? kStats : kPoints};
}

}  // namespace

void show_shop(GameLib& app) {
    Bridge::XdGUIStack(app, tabs_of_shop(app));
    Opening party = party_of_shop(app);
    party.trans = ETransition::FadeLayer;
    Bridge::XdGUIBegin(app, party);
}

void leave_shop(GameLib& app) {
    menu_shop_ret(app);
    Tab::InitPrefabTab(app);
}

void show_premium_goods(GameLib& app) {
    constexpr int kList = 2;
    shop_req(app, Trade::premium, 0, 0);
    Opening tabs = tabs_of_shop(app);
    // With this phase, the tabs don't open the first list, because the page does so.
    tabs.phase = static_cast<int>(EComTab::ItemMenu);
    Tab::SetTabNo(app, 0);
    Bridge::open_page(app, {.screen = EPrefab::Menu01_itemShop, .layer = kList},
                      {tabs, party_of_shop(app)});
}

void Menu01_itemShop_Controller::Initialize() {
    tab_ = Tab::GetType(app, EComTab::None, Tab::GetTabNo(app));
    const auto* kind = std::ranges::find(kKinds, tab_, &Kind::tab);
    group_ = kind == std::end(kKinds) ? ItemGroup::supply : kind->group;
    const bool sells = SellMode(app);
    tells_price_ = false;
    list_.empty_text = sells ? "売れるものを手に入れると" : "品物が入荷すると";
    list_.how_to_fill = sells ? say::what_cannot_be_sold : say::come_again;
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    begin(words_for(app).title, selected, first);
    show_keeper(app, screen(), AtCounter::waits);
}

void Menu01_itemShop_Controller::Setup() {
    GoodsScreen::Setup();
    deal_ = &add_button("deal/soft_L_sc_button", words_for(app).button, InputFocus::SPECIAL_KEY_Y,
                        [this] { ask(); });
    list_.lead_to(*deal_);
    show_sum();
    if (thing()) selected(*thing());
    if (IsShopAyasiya(app)) Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_AYASIYA);
    if (trade_of(app) == Trade::exchange)
        Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAGIRU);
    if (gear() && trade_of(app) == Trade::buy)
        Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_RARE_BUGU);
}

bool Menu01_itemShop_Controller::gear() const { return is_gear(group_); }

bool Menu01_itemShop_Controller::is_full(const HaveItem& thing) const {
    return !SellMode(app) && thing.Max < 1 && !is_sold_out(app, thing);
}

HaveItems Menu01_itemShop_Controller::things() const { return shop_rows(app, group_); }

void Menu01_itemShop_Controller::write(GoodsRow& row, const HaveItem& thing) {
    const bool buys = !SellMode(app);
    const bool sold_out = is_sold_out(app, thing);
    const std::string level = thing.Level > 0 ? "＋" + full_width(thing.Level) : "";
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(thing.ItemId)));
    row.SetName(std::string(GetItemName(thing.ItemId)) + level);
    row.SetEquipIcon(!buys && thing.SoubiIndex >= kWornFrom);
    row.SetGrayDown(sold_out || (thing.BuyCount == 0 && room_for(app, thing).count < 1));
    if (gear()) {
        const Gear kind = gear_of(thing.ItemId);
        row.SetParam(kind == Gear::weapon ? "ATK" : "DEF",
                     base_value(kind, thing.ItemId) + thing.Level);
    } else {
        row.SetParam("所持", thing.Amount);
        row.GetText("param/TEXT1")->colour = refused(is_full(thing));
    }
    auto& price = *row.GetText("price");
    price.text =
        sold_out ? "売切" : Common::GetLargeNumber(thing.Price) + std::string(unit_of(app));
    price.colour = refused(buys && !sold_out && !IsItemBuy(app, thing));
    row.GetText("chosen")->text = thing.BuyCount > 0 ? "×" + std::to_string(thing.BuyCount) : "";
}

void Menu01_itemShop_Controller::selected(const HaveItem& thing) {
    const Gear kind = gear_of(thing.ItemId);
    rt::ui::Text& held = *screen().get<rt::ui::Text>("sum/held");
    held.text = gear() ? "持っている数　" + full_width(thing.Amount) +
                             (kind == Gear::weapon ? "　武器　" : "　防具　") + bag_count(app, kind)
                       : "";
    held.colour = refused(is_full(thing));
    const bool shown = gear() || group_ == ItemGroup::accessory;
    const GearPreview tried = shown ? GearPreview{thing.ItemId, thing.Level} : GearPreview{};
    Bridge::SendCommand(app, ECommand::SelectEquip, EPrefab::Menu_Base, tried.packed());
}

void Menu01_itemShop_Controller::chosen(const HaveItem& thing) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const Room room = room_for(app, thing);
    if (room.count < 1 && thing.BuyCount == 0) {
        if (!SellMode(app) && !IsItemBuy(app, thing))
            show_keeper(app, screen(), AtCounter::too_dear);
        return say(room.refusal);
    }
    if (room.count <= 1) return put(thing.BuyCount ? 0 : 1);
    const int screen = gear() ? 1 : 0;
    // After the player has chosen the quantity, move the focus to the button that buys the items.
    const auto go_on = while_alive(this, [this] {
        if (this->thing()->BuyCount > 0) InputFocus::FocusSet(app, deal_, Bridge::IsKeyInput(app));
    });
    DialogSelectQuantity(app, go_on, std::string(Bridge::GetGuideText(words_for(app).guide)),
                         {screen, room.count, thing.BuyCount});
}

void Menu01_itemShop_Controller::RecieveCommand(ECommand command, int param) {
    if (command == ECommand::ShopBuyNumSet) return put(param);
    GoodsScreen::RecieveCommand(command, param);
}

void Menu01_itemShop_Controller::put(int count) {
    const HaveItem* now = thing();
    if (!now) return;
    SetShopBuyNum(app, *now, count);
    show_keeper(app, screen(), count > 0 ? AtCounter::chosen : AtCounter::waits);
    reload();
    show_sum();
}

void Menu01_itemShop_Controller::show_sum() {
    const auto write = [&](const char* text, std::int64_t amount) {
        screen().get<rt::ui::Text>(text)->text =
            Common::GetLargeNumber(amount) + std::string(unit_of(app));
    };
    write("sum/money", GetShopGold(app));
    write("sum/total", basket_price(app));
    if (deal_) deal_->SetGrayDown(basket_is_empty(app));
}

void Menu01_itemShop_Controller::ask() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (basket_is_empty(app)) {
        list_.come_back();
        return say(gear() ? say::no_gear_chosen : say::nothing_chosen);
    }
    const Words words = words_for(app);
    const Basket all = basket_of(app);
    const std::string count = all.count == 1 ? ""
                              : all.alike    ? "　×" + full_width(all.count)
                                             : "など、" + full_width(all.count) + "品";
    std::string text = all.dearest + count + "　" + Common::GetLargeNumber(basket_price(app)) +
                       std::string(unit_of(app)) + "\n" + std::string(words.question);
    if (!all.asked_for.empty()) text += warning(say::a_client_needs(all.asked_for));
    if (!all.for_nobody.empty()) text += warning(say::nobody_here_can_wear(all.for_nobody));
    Bridge::ask(
        app, this,
        {.text = std::move(text),
         .answers = {std::string(words.yes), "やめておく"},
         .safe = !SellMode(app) && all.for_nobody.empty()},
        [this] { trade(); },
        [this] { say(SellMode(app) ? say::not_sold_yet : say::not_bought_yet); });
}

void Menu01_itemShop_Controller::trade() {
    const bool done = trade_basket(app);
    if (done) Bridge::Sound::PlaySe(app, sound::coins);
    const std::string text(done ? words_for(app).done : say::not_stored);
    reload();
    if (list_.count() == 0) screen().get<rt::ui::Text>("sum/held")->text.clear();
    show_sum();
    list_.come_back();
    if (done) show_keeper(app, screen(), AtCounter::done);
    say(text);
}

/// Asks for confirmation if the player leaves without having paid for the basket.
bool Menu01_itemShop_Controller::Back() {
    if (leaves_) return false;
    if (GoodsScreen::Back()) return true;
    const bool to_tabs = Bridge::IsKeyInput(app) && Bridge::GetLayerTabMax(app, Layer + 1) > 1 &&
                         !InputFocus::GetIsTabMode(app, Layer);
    if (to_tabs || basket_is_empty(app)) return false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    const std::string deal = SellMode(app)                  ? "売却"
                             : purse_of(app) == Purse::gold ? "購入"
                                                            : "交換";
    Bridge::ask(app, this, {.text = say::leave_without_trade(deal), .answers = {"出る", "もどる"}},
                [this] {
                    leaves_ = true;
                    // Move the focus to the tabs first. Otherwise, `go_back` would only do that
                    // instead of leaving the shop.
                    InputFocus::SetTryTabSelectMode(app, Layer);
                    Bridge::go_back(app);
                });
    return true;
}

void Menu01_itemShop_Controller::TabSelected(int index) {
    list_.keep_place(tab_);
    Tab::SetTabNo(app, index);
    const ETabType tab = Tab::Int2TabType(app, index);
    Tab::SelectTab(app, Layer, tab, Bridge::GetPhase(app, Layer), {static_cast<int>(tab)});
}

namespace {

const Screen<Menu01_itemShop_Controller> kMenu01itemShop{"Menu01_itemShop"};
const Screen<Menu01_itemShop_Controller> kMenu01ItemBuguShop{"Menu01_ItemBuguShop"};

}  // namespace

}  // namespace seirinki::XdGUI
