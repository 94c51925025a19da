/*
 * Turns the raw list of drops into entries with a name and a count. `had_room` decides for both
 * texts whether an item counts as received, and `received_items` compares the finished names to
 * find entries that belong together.
 */
#include "ui/screens/parts/received_items.h"

#include <algorithm>

#include "messages/party.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "ui/data/item_lists.h"

namespace seirinki::XdGUI {
namespace {

bool has_level(const HaveItem& item) { return IsWeapon(item.ItemId) || IsArmor(item.ItemId); }
// Weapons and armour show a lack of room by a negative position, other items by an amount below 1.
bool had_room(const HaveItem& item) {
    return has_level(item) ? item.SoubiIndex >= 0 : item.Amount > 0;
}

}  // namespace

std::string received_name(const GameLib& app, const HaveItem& item) {
    if (!had_room(item)) return message::no_room_for_it;
    if (!has_level(item)) return std::string(GetItemName(item.ItemId));
    return gear_name(app, gear_kind(item.ItemId), item.SoubiIndex, NameMarkup::plain);
}

HaveItems received_items(const GameLib& app) {
    HaveItems entries;
    for (const HaveItem& item : GetItemList(app, EItemType::BattleDropItem)) {
        // Comparing the text as well keeps different levels apart, and a piece that found no room
        // from one that did.
        const auto existing_entry = std::ranges::find_if(entries, [&](const HaveItem& entry) {
            return entry.ItemId == item.ItemId &&
                   received_name(app, entry) == received_name(app, item);
        });
        if (existing_entry == entries.end())
            entries.push_back(item);
        else
            existing_entry->Amount += item.Amount;
    }
    return entries;
}

std::string received_count_text(const HaveItem& item) {
    const bool name_has_count =
        item.ItemId == item_id::one_star_stone || item.ItemId == item_id::ten_star_stones;
    // A single pack of ten stones needs no count, but two merged ones show "×2".
    const bool needs_count = !name_has_count || item.Amount != 1;
    return had_room(item) && needs_count ? "×" + std::to_string(item.Amount) : "";
}

}  // namespace seirinki::XdGUI
