#include "party/items.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

#include "common/name_slots.h"
#include "common/text.h"
#include "data/tables/crafting.h"
#include "data/tables/difficulty.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "data/texts/items.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/gear_slots.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTreasuryKey = 375;

/// The places of the low and the high byte of an item's count, which aren't stored next to each
/// other.
struct ItemCountBytes {
    SavedValue low, high;
};
ItemCountBytes item_count_bytes(int item) {
    if (is_key_item(item)) {
        const int key = item - kFirstKeyItem;
        return {saved::key_item_counts_low[key], saved::key_item_counts_high[key]};
    }
    return {saved::item_counts_low[item], saved::item_counts_high[item]};
}

bool is_weapon_or_armour(int item) { return IsWeapon(item) || IsArmor(item); }
/// Whether an item belongs in the list of held items. That list contains ordinary and key items in
/// the order in which they were found.
bool can_be_listed(int item) { return IsShouhiItem(item) || is_key_item(item); }

void add_to_item_list(GameLib& app, int item) {
    const int count = get(app, saved::owned_item_count);
    if (count >= saved::owned_items.count) return;
    set(app, saved::owned_items[count], item);
    set(app, saved::owned_item_count, count + 1);
}

bool is_in_item_list(const GameLib& app, int item) {
    for (int i = get(app, saved::owned_item_count) - 1; i >= 0; --i)
        if (get(app, saved::owned_items[i]) == item) return true;
    return false;
}

/// Returns how many of an accessory are being worn, also by characters who aren't in the party.
/// Room in the bag is reserved for them, because they go back there when taken off.
int equipped_accessory_count(const GameLib& app, int item) {
    int count = 0;
    for (int c = 0; c < kCharacters; ++c)
        count += (GetCharaAce(app, c) == item) + (GetCharaAce2(app, c) == item);
    return count;
}

void remove_items(GameLib& app, int item, int amount) {
    if (amount < 1) return;
    const int remaining = std::clamp(item_get(app, item) - amount, 0, kMaxItemCount);
    item_set(app, item, remaining);
}

void add_items(GameLib& app, int item, int amount) {
    if (amount < 1) return;
    item_add(app, item, std::min(amount, bag_room(app, item)));
}

/// Returns the difficulty that improves the gear in treasure boxes: that of the last battle won.
/// Before the first victory, the current difficulty counts if it is higher.
int treasure_difficulty(const GameLib& app) {
    const int last_victory = get(app, saved::last_victory_difficulty);
    const bool has_won_before = get(app, saved::enemies_defeated) != 0;
    return has_won_before ? last_victory : std::max(last_victory, get(app, saved::difficulty));
}

/// Returns the level of a new piece, followed by the kind and value of the effect in three slots.
/// `requested_values` holds the same numbers as a treasure box requests them, after a flag. Higher
/// difficulties raise the level and the values.
std::vector<int> treasure_values(const GameLib& app,
                                 const std::array<std::int16_t, 15>& requested_values) {
    const bool has_request = requested_values[0] != 0;
    if (!has_request) return {};
    const int bonus_percent = GDAT::tbox_nanido_bai[treasure_difficulty(app)];
    const auto with_bonus = [&](int value) { return value + value * bonus_percent / 100; };
    auto next = requested_values.begin() + 1;
    const int level = *next++;
    std::vector<int> values{std::min(with_bonus(level), GetSoubiLvMax())};
    for (const bool gets_bonus : {true, true, false}) {  // for the effects in the three slots
        const int kind = *next++, value = *next++, max_value = max_slot_value(kind);
        values.push_back(kind);
        values.push_back(gets_bonus && max_value > 0 ? std::min(with_bonus(value), max_value)
                                                     : value);
    }
    return values;
}

/// Adds new pieces to the bag. Returns the position of the last one that fitted, or -1 if none did.
/// Also stores this position for the treasure box, which then shows the piece.
int add_pieces(GameLib& app, int item, int amount, WhenFull when_full) {
    const GearKind gear = gear_kind(item);
    auto& requested = gear == GearKind::weapon ? app.tbox_wep_param : app.tbox_amr_param;
    const std::vector<int> values = treasure_values(app, requested);
    int last = -1;
    for (int i = 0; i < amount; ++i) {
        const int position = add_new_gear(app, gear, item, values, when_full);
        if (position >= 0) last = position;
    }
    requested[0] = 0;  // the requested values are only for this item
    auto& last_number = gear == GearKind::weapon ? app.tbox_wep_idx : app.tbox_amr_idx;
    last_number = static_cast<std::int16_t>(last + 1);  // 0 = none
    return last;
}

void set_message_item_name(GameLib& app, std::string_view name) {
    SMINC_CheckReset(app);
    SMINC_SetName(app, name);
}

/// Packs the group of an item and its number within the group into the value that scripts use.
int item_script_code(int item) {
    int group = 0;
    while (group + 1 < GDAT::item_base_tbl.size() && GDAT::item_base_tbl[group + 1] <= item)
        ++group;
    return group << 8 | (item - GDAT::item_base_tbl[group]);
}

/// Adds weapons or armour and stores their name for the next message. The name stays unchanged if
/// the bag is full, unless the piece is unique: then it waits until there is room.
void add_named_pieces(GameLib& app, int item, int amount, bool is_unique) {
    const WhenFull when_full = is_unique ? WhenFull::defer : WhenFull::reject;
    const int position = amount > 0 ? add_pieces(app, item, amount, when_full) : -1;
    if (position >= 0)
        set_message_item_name(app, gear_name(app, gear_kind(item), position, NameMarkup::message));
    else if (is_unique)
        set_message_item_name(app, GetItemName(item));
}

void change_item_count(GameLib& app, int item, ItemAction action, int amount) {
    const bool adding = action != ItemAction::remove;
    if (item == 0 && adding) set(app, saved::value_until_item_0, 0);
    if (!is_weapon_or_armour(item)) {
        if (adding)
            add_items(app, item, amount);
        else
            remove_items(app, item, amount);
        set_message_item_name(app, GetItemName(item));
    } else if (adding) {  // `discard_gear` removes weapons and armour
        add_named_pieces(app, item, amount, action == ItemAction::add_unique);
    }
    app.chrMakChk = true;
    set(app, saved::last_item, item_script_code(item));
}

/// Stores for scripts whether the party has an item and whether there is room for more.
void store_item_status(GameLib& app, bool has_item, bool is_full) {
    constexpr int kNone = 0, kSome = 1, kNoRoom = 2;
    const int status_with_room = has_item ? kSome : kNone;
    set(app, saved::item_status, is_full ? kNoRoom : status_with_room);
}

}  // namespace

int item_count() { return GDAT::item_dat_tbl.size(); }

int item_get(const GameLib& app, int item) {
    if (item < 0 || item >= kMaxItemIds) return 0;
    if (IsArmor(item)) return get_have_gear_num(app, GearKind::armour, item, CountedGear::in_bag);
    const ItemCountBytes count = item_count_bytes(item);  // always 0 for weapons
    return get(app, count.low) | get(app, count.high) << 8;
}

void item_set(GameLib& app, int item, int count) {
    if (item < 0 || item >= kMaxItemIds) return;
    const ItemCountBytes saved = item_count_bytes(item);
    set(app, saved.low, count);
    set(app, saved.high, count >> 8);
    if (!can_be_listed(item)) return;
    if (count <= 0)
        have_item_list_reset(app);
    else if (!is_in_item_list(app, item))
        add_to_item_list(app, item);
}

void item_add(GameLib& app, int item, int count) {
    if (item == item_id::energy_element)
        return add_energy_elements(app, count);  // not kept in the bag
    item_set(app, item, item_get(app, item) + count);
}

int item_chk(GameLib& app, int item, ItemAction action) {
    const int amount = std::exchange(app.item_chk_cnt, 1);  // set by the caller
    const bool only_checks = action == ItemAction::check_amount || action == ItemAction::check_room;
    if (!only_checks) change_item_count(app, item, action, amount);

    // For weapons and armour, count all pieces of that kind, not just this item.
    const bool is_gear = is_weapon_or_armour(item);
    const int owned = is_gear ? get_have_gear_num(app, gear_kind(item)) : item_get(app, item);
    const int max_owned = is_gear ? get_now_gear_max(app, gear_kind(item)) : kMaxItemCount;
    // `check_room` is about the room for the whole amount, and `check_amount` about owning it. For
    // weapons and armour, `check_room` does the same as `check_amount`.
    const bool checks_room = action == ItemAction::check_room && !is_gear;
    const bool checks_amount = only_checks && !checks_room;
    const int whole_amount = std::max(1, amount);
    store_item_status(app, owned > 0, owned + (checks_room ? whole_amount : 1) > max_owned);
    return owned >= (checks_amount ? whole_amount : 1);
}

int AddItem(GameLib& app, int item, int amount) {
    app.item_chk_cnt = std::abs(amount);
    return item_chk(app, item, amount < 0 ? ItemAction::remove : ItemAction::add);
}

int get_have_item_num(const GameLib& app, int item) {
    if (item < 0 || item >= kMaxItemIds) return 0;
    if (item == kTreasuryKey) return get(app, saved::treasury_keys_bought);
    if (can_be_listed(item)) return item_get(app, item);
    return item_get(app, item) + all_chr_soubi_chk(app, item);
}

int ItemGetEmpty(const GameLib& app, int item) {
    if (is_weapon_or_armour(item))
        return get_now_gear_max(app, gear_kind(item)) - get_have_gear_num(app, gear_kind(item));
    const auto premium_good = std::ranges::find(GDAT::kakin_item_para, item, &PremiumGood::item);
    const bool is_premium = premium_good != GDAT::kakin_item_para.end();
    const int max_count = is_premium ? premium_good->max_count : kMaxItemCount;
    return std::clamp(max_count - get_have_item_num(app, item), 0, bag_room(app, item));
}

int bag_room(const GameLib& app, int item) {
    return std::max(0, kMaxItemCount - item_get(app, item) - equipped_accessory_count(app, item));
}

int have_item_list_idx_get(const GameLib& app, int id) {
    for (int i = 0; i < app.have_item_list_max; ++i)
        if (app.have_item_list[i] == id) return i;
    return -1;
}

void have_item_list_init(GameLib& app) {
    set(app, saved::owned_item_count, 0);
    for (int item = 0; item < item_count(); ++item)
        if (can_be_listed(item) && item_get(app, item) > 0) add_to_item_list(app, item);
}

void have_item_list_reset(GameLib& app) {
    int remaining_count = 0;
    for (int i = 0; i < get(app, saved::owned_item_count); ++i) {
        const int item = get(app, saved::owned_items[i]);
        if (item_get(app, item) > 0) set(app, saved::owned_items[remaining_count++], item);
    }
    set(app, saved::owned_item_count, remaining_count);
}

std::string_view GetItemName(int item) { return ISTR::item_nam_tbl[item]; }
std::string counted_item_name(int item, int count) {
    const std::string name(GetItemName(item));
    return count > 1 ? name + "×" + full_width(count) : name;
}
int GetItemPrice(int item) { return GDAT::item_price_tbl[item]; }

int get_item_icon(int item) {
    if (IsWeapon(item)) {
        const WeaponImage image = GDAT::btlWeponImgTbl[item - kFirstWeapon];
        if (image.image != 0) return GDAT::wep_chg_ptn_tbl[image.type];
    }
    for (const ItemIcon& special : GDAT::item_tokubetu_icon_tbl)
        if (special.item == item) return special.icon;
    for (const ItemIconRange& range : GDAT::item_icon_idx_tbl)
        if (item >= range.first && item < range.end) return range.icon;
    return 0;
}

ItemGroup GetItemGrp(int item) {
    using namespace item_trait;
    const int traits = GDAT::item_dat_tbl[item].traits;
    if (item == item_id::gold) return ItemGroup::gold;
    if (traits & weapon) return ItemGroup::weapon;
    if (traits & armour) return ItemGroup::armour;
    if (traits & (accessory1 | accessory2)) return ItemGroup::accessory;
    if (traits & key_item) return ItemGroup::key_item;
    if (!(traits & (field_use | battle_use))) return ItemGroup::none;
    return IsKyoukaItem(item) ? ItemGroup::enhancer : ItemGroup::consumable;
}

bool IsUseItem(int item) {
    return !is_gem(item) && GDAT::item_dat_tbl[item].traits & item_trait::field_use;
}

int get_item_group(int item) {
    constexpr int kOrdinaryItems = 0, kWeapons = 1, kArmourAndAccessories = 2;
    if (is_key_item(item)) return kFirstKeyItem;
    if (IsWeapon(item)) return kWeapons;
    return IsArmor(item) || IsAce(item) ? kArmourAndAccessories : kOrdinaryItems;
}

}  // namespace seirinki
