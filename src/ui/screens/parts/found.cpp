#include "ui/screens/parts/found.h"

#include <algorithm>

#include "party/gear.h"
#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "say/party.h"
#include "ui/data/item_lists.h"

namespace seirinki::XdGUI {
namespace {

bool has_level(const HaveItem& item) { return IsWeapon(item.ItemId) || IsArmor(item.ItemId); }
bool found_room(const HaveItem& item) {
    return has_level(item) ? item.SoubiIndex >= 0 : item.Amount > 0;
}

}  // namespace

std::string found_name(const GameLib& app, const HaveItem& item) {
    if (!found_room(item)) return say::no_room_for_it;
    if (!has_level(item)) return std::string(GetItemName(item.ItemId));
    return gear_name(app, gear_of(item.ItemId), item.SoubiIndex, NameForm::plain);
}

HaveItems found_entries(const GameLib& app) {
    HaveItems entries;
    for (const HaveItem& item : GetItemList(app, EItemType::BattleDropItem)) {
        const auto same = std::ranges::find_if(entries, [&](const HaveItem& entry) {
            return entry.ItemId == item.ItemId && found_name(app, entry) == found_name(app, item);
        });
        if (same == entries.end())
            entries.push_back(item);
        else
            same->Amount += item.Amount;
    }
    return entries;
}

std::string found_count(const HaveItem& item) {
    const bool told = item.ItemId == thing::one_star_stone || item.ItemId == thing::ten_star_stones;
    return !found_room(item) || (told && item.Amount == 1) ? "" : "×" + std::to_string(item.Amount);
}

}  // namespace seirinki::XdGUI
