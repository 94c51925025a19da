/*
 * Lists the items in one tab of the bag and reacts when one is chosen. `Initialize` reads the tab
 * from the request, and the tab then decides the item type, the texts for an empty list and what
 * can be done with an entry. Tabs with gear show a count and get buttons for favourites and the
 * forge, while tabs with usable items open the page for using them.
 */
#include "ui/screens/party/bag.h"

#include "messages/party.h"
#include "party/descriptions.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "ui/data/help_charts.h"
#include "ui/data/item_lists.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/craft/synthesis.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Returns the items that a tab of the bag lists. These tabs and item types have the same order.
EItemType item_type_of(ETabType tab) { return static_cast<EItemType>(tab); }

}  // namespace

void Bag::Initialize() {
    // The tab has to be known first: `item_type_of`, `has_usable_items` and `entries` all depend
    // on it.
    tab_ = GetTabType(Bridge::GetParamArray(app, Layer));
    list_.empty_text = std::string(GetEmptyText(item_type_of(tab_))) + "を入手すると";
    list_.empty_hint = HowToGet(item_type_of(tab_));
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    // A single tap on a usable item opens the page for using it, because that page describes the
    // item, too.
    list_.confirms_on_first_tap = has_usable_items();
    set_up_list("アイテム", selected, first);
    show_count();
}

void Bag::Setup() {
    ItemListScreen::Setup();
    if (!gear_kind()) return;
    const auto add_gear_button = [&](const char* name, const char* text, int key,
                                     void (Bag::*action)()) {
        add_button(name, text, key, [this, action] {
            // An empty list has no selected entry. The two actions dereference the entry without a
            // check of their own, so they rely on this one.
            if (!selected_entry()) return;
            Bridge::Sound::PlaySe(app, ESound::OK);
            (this->*action)();
        }).Hide(list_.count() == 0);
    };
    add_gear_button("okiniiri/soft_L_sc_button", "お気に入り", InputFocus::SPECIAL_KEY_X,
                    &Bag::toggle_favourite);
    add_gear_button("kyouka/soft_L_sc_button", "武具合成", InputFocus::SPECIAL_KEY_Y,
                    &Bag::open_forge);
}

/// Updates the count, because the forge may have used up some pieces.
void Bag::WakeupEnd() {
    ItemListScreen::WakeupEnd();
    show_count();
}

void Bag::show_count() {
    if (const auto kind = gear_kind()) show_bag_count(app, screen(), *kind);
}

std::optional<GearKind> Bag::gear_kind() const {
    if (tab_ == ETabType::Weapon) return GearKind::weapon;
    if (tab_ == ETabType::Armor) return GearKind::armour;
    return std::nullopt;
}

/// Whether the tab lists items that can be used from the menu.
bool Bag::has_usable_items() const {
    return tab_ == ETabType::Supplies || tab_ == ETabType::Kyouka;
}

HaveItems Bag::entries() const { return GetItemList(app, item_type_of(tab_)); }

void Bag::fill_row(ItemListRow& row, const HaveItem& entry) {
    if (const auto kind = gear_kind()) return fill_gear_row(app, row, *kind, entry);
    fill_item_row(app, row, entry);
    // Only supplies are greyed. An unusable item in the `Kyouka` tab keeps its normal colour, and
    // `on_chosen` answers with a message.
    row.SetGrayDown(tab_ == ETabType::Supplies && !IsUseItem(entry.ItemId));
}

std::string Bag::remark(const HaveItem& entry) const {
    if (!gear_kind())
        return is_key_item(entry.ItemId) ? "" : GetItemUseCountText(app, entry.ItemId);
    const std::string wearer = wearer_text(app, *gear_kind(), entry.SoubiIndex);
    // The remark about favourites comes first. After it stands the wearer or, if nobody wears the
    // piece, the characters who could.
    return favourite_remark(app, *gear_kind(), entry.SoubiIndex) +
           (wearer.empty() ? allowed_wearers_text(app, entry.ItemId) : wearer);
}

void Bag::on_chosen(const HaveItem& entry) {
    if (!has_usable_items()) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsUseItem(entry.ItemId)) {
        return show_message(message::not_from_the_menu);
    }
    open_page_with(app, Page::use_item, {entry.ItemId});
}

void Bag::toggle_favourite() {
    ChangeBuguLock(app, *gear_kind(), selected_entry()->SoubiIndex);
    // The rows and the remark still show the old state of the favourite, so the list is built
    // again.
    reload();
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_28);  // explains favourites
}

void Bag::open_forge() {
    // The item decides the tab of the forge, and `SoubiIndex` tells the forge which piece was
    // selected.
    open_page(app, Page::forge, forge_tab_of(selected_entry()->ItemId),
              {selected_entry()->SoubiIndex});
}

void Bag::TabSelected(int index) {
    // The position belongs to the tab that is being left, so it is saved under the old `tab_`
    // before the switch.
    list_.save_position(tab_);
    Tab::SetTabNo(app, index);
    Tab::SelectTab(app, Layer, Tab::GetType(app, EComTab::ItemMenu, index));
}

namespace {

// Both screens use the same class. What differs in behaviour follows from the tab, not from the
// screen's name.
const Screen<Bag> kMenu01item{"Menu01_item"};
const Screen<Bag> kMenu01ItemBugu{"Menu01_ItemBugu"};

}  // namespace

}  // namespace seirinki::XdGUI
