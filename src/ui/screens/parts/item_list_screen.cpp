/*
 * Keeps a list of items and its description panel in step, and fills the rows. show_details is the
 * one place that records which item is described, in described_item_, and WakeupEnd relies on this
 * to notice that a reload has put another item under the selection. Item rows and gear rows are
 * filled by separate free functions, which derived screens can choose between. The remaining
 * functions build the texts about wearers and bag space.
 */
#include "ui/screens/parts/item_list_screen.h"

#include <algorithm>
#include <string>
#include <utility>

#include "messages/battle.h"
#include "messages/party.h"
#include "party/equipped_gear.h"
#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"

namespace seirinki::XdGUI {
namespace {

// Money has its amount before the name; the currencies below have it after the name, followed by a
// counter word.
bool is_money(int item) { return item == item_id::arena_coin || item == item_id::gold; }
bool is_currency(int item) {
    return item == item_id::star_stones || item == item_id::energy_element;
}
// Rows of these items hide their separate count. The two star stone items are included although
// name_with_amount returns their names unchanged.
bool name_contains_count(int item) {
    return is_money(item) || is_currency(item) || item == item_id::one_star_stone ||
           item == item_id::ten_star_stones;
}

/// Returns the name of an item, with the amount for money and other currencies.
std::string name_with_amount(const HaveItem& item) {
    const std::string name(GetItemName(item.ItemId)), amount = Common::GetLargeNumber(item.Amount);
    if (is_money(item.ItemId)) return amount + name;
    return is_currency(item.ItemId) ? name + amount + "個" : name;
}

}  // namespace

void ItemListScreen::set_up_list(std::string_view title, int selected, int first_row) {
    UtilityUI::SetTitleText(screen(), title);
    // The panel is created before the list is shown, because show_details uses it without a null
    // test.
    panel_ = std::make_unique<ItemInfo>(app, screen().child("item_waku_base"));
    show_list(selected, first_row);
}

ItemListScreen::ItemKey ItemListScreen::item_key(const HaveItem& entry) const {
    const int item = entry.ItemId;
    // Gear is identified by its data_id, since its position shifts when pieces before it leave the
    // bag. Other items get 0, so entries with the same item id have equal keys and the search in
    // WakeupEnd stops at the first. The index test comes first and keeps a negative index away
    // from gear_piece_at.
    const bool is_gear = entry.SoubiIndex >= 0 && (IsWeapon(item) || IsArmor(item));
    return {item, is_gear ? gear_piece_at(app, gear_kind(item), entry.SoubiIndex).data_id : 0};
}

void ItemListScreen::WakeupEnd() {
    const ItemKey previous_item = described_item_;
    ListScreen::WakeupEnd();  // describes the item that is now in the selected row
    if (described_item_ == previous_item) return;
    // The previous item may be in another row now. Select it again.
    const HaveItems items = entries();
    const auto previous_entry = std::ranges::find(
        items, previous_item, [this](const HaveItem& entry) { return item_key(entry); });
    if (previous_entry == items.end()) return;
    const auto row = static_cast<int>(previous_entry - items.begin());
    // Scrolls just for a row above the view, such as row 2 when row 5 is the first visible one.
    // Other rows are left to select.
    if (row < list_.first_visible_row()) list_.scroll_to(row);
    list_.select(row);
}

void ItemListScreen::show_details(const HaveItem* entry) {
    // A null entry stores the default key with item -1, so a description left over from before
    // isn't taken for the current one.
    described_item_ = entry ? item_key(*entry) : ItemKey{};
    if (entry) return panel_->SetItem(entry->ItemId, shows_price_, remark(*entry));
    panel_->SetEmptyText(list_.count() > 0 ? message::press_once_and_again
                                           : message::nothing_to_explain);
    panel_->SetNone();
}

void ItemListScreen::fill_row(ItemListRow& row, const HaveItem& entry) {
    fill_item_row(app, row, entry);
}

void fill_item_row(GameLib& app, ItemListRow& row, const HaveItem& item) {
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(item.ItemId)));
    row.SetName(name_with_amount(item));
    // The count is hidden here but still set below, so a reused row doesn't keep the number of its
    // previous item.
    row.SetHaveValueActive(!name_contains_count(item.ItemId));
    row.SetHaveValue(item.Amount);
}

std::string wearer_text(const GameLib& app, GearKind kind, int position) {
    // Character 0 counts as a wearer; a negative number means that nobody wears the piece.
    const int character = gear_piece_at(app, kind, position).character;
    return character < 0 ? "" : "装備者：" + get_chr_name(app, character);
}

std::string allowed_wearers_text(const GameLib& app, int item) {
    constexpr std::size_t kMaxListed = 3;
    std::vector<std::string> wearers, others;
    for (int i = 0; i < player_num_get(app); ++i) {
        const int character = GetCharaID(app, i);
        (CanSoubiChara(character, item) ? wearers : others).push_back(get_chr_name(app, character));
    }
    // The order of these tests matters. An empty party ends here, and a party of one who can wear
    // the item gets that member's name instead of the word for everyone. With four wearers and one
    // other, the text names the exception; with three and one, it lists the three.
    if (wearers.empty()) return message::nobody_here_can_wear_it;
    if (others.empty()) return wearers.size() == 1 ? "装備可：" + wearers[0] : "装備可：全員";
    if (wearers.size() > kMaxListed && others.size() == 1) return "装備可：" + others[0] + "以外";
    // The prefix is added after the loop, because an empty string marks the first name, which gets
    // no separator.
    std::string names;
    for (const std::string& name : wearers) names += (names.empty() ? "" : "・") + name;
    return "装備可：" + names;
}

std::string bag_count_text(const GameLib& app, GearKind kind) {
    return std::to_string(get_have_gear_num(app, kind)) + "/" +
           std::to_string(get_now_gear_max(app, kind));
}

void show_bag_count(const GameLib& app, const Mapper& screen, GearKind kind) {
    screen.get<rt::ui::Text>("shoji_count/TEXT2")->text = bag_count_text(app, kind);
}

void fill_gear_row(GameLib& app, ItemListRow& row, GearKind kind, const HaveItem& entry) {
    // The name is looked up by the position in the bag, but the value and the mark by data_id, so
    // the piece has to be fetched first.
    const GearPiece piece = gear_piece_at(app, kind, entry.SoubiIndex);
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(entry.ItemId)));
    row.SetHaveValueActive(false);
    row.SetName(gear_name(app, kind, entry.SoubiIndex, NameMarkup::plain));
    row.SetParam(kind == GearKind::weapon ? "ATK" : "DEF",
                 gear_value(app, kind, piece.item, piece.data_id));
    row.SetEquipIcon(piece.character >= 0);
    row.SetLock(get_gear_param(app, kind, piece.data_id, gear_field::favourite_mark) > 0);
}

}  // namespace seirinki::XdGUI
