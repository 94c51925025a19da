#include "party/items.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

#include "common/name_slots.h"
#include "data/tables/crafting.h"
#include "data/tables/difficulty.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "data/texts/items.h"
#include "party/counters.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/gear_slots.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTreasuryKey = 375;

/// The places of the low and the high byte of an item's count, which aren't stored next to each
/// other.
struct PieceCount {
    Place low, high;
};
PieceCount count_of(int item) {
    if (is_key_item(item)) {
        const int key = item - kFirstKeyItem;
        return {place::key_item_counts_low[key], place::key_item_counts_high[key]};
    }
    return {place::item_counts_low[item], place::item_counts_high[item]};
}

bool is_piece(int item) { return IsWeapon(item) || IsArmor(item); }
/// Whether an item belongs in the list of held items. That list contains ordinary and key items in
/// the order in which they were found.
bool is_listed(int item) { return IsShouhiItem(item) || is_key_item(item); }

void list_item(GameLib& app, int item) {
    const int count = get(app, place::held_item_count);
    if (count >= place::held_items.count) return;
    set(app, place::held_items[count], item);
    set(app, place::held_item_count, count + 1);
}

bool in_list(const GameLib& app, int item) {
    for (int i = get(app, place::held_item_count) - 1; i >= 0; --i)
        if (get(app, place::held_items[i]) == item) return true;
    return false;
}

/// Returns how many of an accessory are being worn, also by characters who aren't in the party.
/// Room in the bag is reserved for them, because they go back there when taken off.
int worn_count(const GameLib& app, int item) {
    int count = 0;
    for (int c = 0; c < kCharacters; ++c)
        count += (GetCharaAce(app, c) == item) + (GetCharaAce2(app, c) == item);
    return count;
}

void remove_items(GameLib& app, int item, int amount) {
    if (amount < 1) return;
    const int left = std::clamp(item_get(app, item) - amount, 0, kMostOfAnItem);
    item_set(app, item, left);
}

void add_items(GameLib& app, int item, int amount) {
    if (amount < 1) return;
    item_add(app, item, std::min(amount, room_in_bag(app, item)));
}

/// Returns the level of a new piece, followed by the kind and value of three slots. `asked` holds
/// the values that a treasure box requests; higher difficulties raise them.
std::vector<int> treasure_values(const GameLib& app, const std::array<std::int16_t, 15>& asked) {
    if (asked[0] == 0) return {};
    // Uses the difficulty of the last battle won. Before the first victory, the current difficulty
    // counts if it is higher.
    int difficulty = get(app, place::won_difficulty);
    if (!get(app, place::enemies_defeated)) {
        difficulty = std::max<int>(difficulty, get(app, place::difficulty));
    }
    const int more = GDAT::tbox_nanido_bai[difficulty];
    const auto raised = [&](int value) { return value + value * more / 100; };
    std::vector<int> values(asked.begin() + 1, asked.begin() + 8);
    values[0] = std::min(raised(values[0]), GetSoubiLvMax());
    for (const std::size_t slot : {1, 3}) {
        const int most = slot_value_max(values[slot]);
        if (most > 0) values[slot + 1] = std::min(raised(values[slot + 1]), most);
    }
    return values;
}

/// Adds new pieces to the bag. Returns the position of the last one that fitted, or -1 if none did.
int add_pieces(GameLib& app, int item, int amount, WhenFull full) {
    const Gear gear = gear_of(item);
    auto& asked = gear == Gear::weapon ? app.tbox_wep_param : app.tbox_amr_param;
    const std::vector<int> values = treasure_values(app, asked);
    int last = -1;
    for (int i = 0; i < amount; ++i) {
        const int position = add_new_gear(app, gear, item, values, full);
        if (position >= 0) last = position;
    }
    asked[0] = 0;
    (gear == Gear::weapon ? app.tbox_wep_idx : app.tbox_amr_idx) =
        static_cast<std::int16_t>(last + 1);
    return last;
}

void name_for_message(GameLib& app, std::string_view name) {
    SMINC_CheckReset(app);
    SMINC_SetName(app, name);
}

/// Packs the group of an item and its number within the group into the value that scripts use.
int script_code(int item) {
    int group = 0;
    while (group + 1 < GDAT::item_base_tbl.size() && GDAT::item_base_tbl[group + 1] <= item)
        ++group;
    return group << 8 | (item - GDAT::item_base_tbl[group]);
}

void change_count(GameLib& app, int item, ItemDeed deed, int amount) {
    const bool adding = deed != ItemDeed::remove;
    if (item == 0 && adding) set(app, place::until_item_0, 0);
    int position = -1;
    if (is_piece(item)) {
        const WhenFull full = deed == ItemDeed::give ? WhenFull::lets_wait : WhenFull::refuses;
        if (adding && amount > 0) position = add_pieces(app, item, amount, full);
    } else if (adding) {
        add_items(app, item, amount);
    } else {
        remove_items(app, item, amount);
    }
    app.chrMakChk = true;
    if (!is_piece(item) || (position < 0 && deed == ItemDeed::give))
        name_for_message(app, GetItemName(item));
    else if (position >= 0)
        name_for_message(app, gear_name(app, gear_of(item), position, NameForm::message));
    set(app, place::last_item, script_code(item));
}

}  // namespace

int item_count() { return GDAT::item_dat_tbl.size(); }

int item_get(const GameLib& app, int item) {
    if (item < 0 || item >= kItemRoom) return 0;
    if (IsArmor(item)) return get_have_gear_num(app, Gear::armour, item, false);
    const PieceCount count = count_of(item);
    return get(app, count.low) | get(app, count.high) << 8;
}

void item_set(GameLib& app, int item, int count) {
    if (item < 0 || item >= kItemRoom) return;
    const PieceCount place = count_of(item);
    set(app, place.low, count);
    set(app, place.high, count >> 8);
    if (!is_listed(item)) return;
    if (count <= 0)
        have_item_list_reset(app);
    else if (!in_list(app, item))
        list_item(app, item);
}

void item_add(GameLib& app, int item, int count) {
    if (item == thing::energy_element) return add_elements(app, count);  // not kept in the bag
    item_set(app, item, item_get(app, item) + count);
}

int item_chk(GameLib& app, int item, ItemDeed deed) {
    const int amount = std::exchange(app.item_chk_cnt, 1);
    const bool asking = deed == ItemDeed::ask || deed == ItemDeed::ask_for_room;
    if (!asking) change_count(app, item, deed, amount);

    // For weapons and armour, count all pieces of that kind, not just this item.
    const int held = is_piece(item) ? get_have_gear_num(app, gear_of(item)) : item_get(app, item);
    const int most = is_piece(item) ? get_now_gear_max(app, gear_of(item)) : kMostOfAnItem;
    bool answer = held > 0 || held >= most;
    bool full = held >= most;
    if (is_piece(item)) {
        if (asking && held < amount) answer = false;
    } else {
        if (deed == ItemDeed::ask && held < amount) answer = false;
        if (deed == ItemDeed::ask_for_room && held + amount > most) full = true;
    }
    set(app, place::item_status, full ? 2 : held > 0);
    return answer;
}

int AddItem(GameLib& app, int item, int amount) {
    app.item_chk_cnt = std::abs(amount);
    return item_chk(app, item, amount < 0 ? ItemDeed::remove : ItemDeed::add);
}

int get_have_item_num(const GameLib& app, int item, bool without_worn) {
    if (item < 0 || item >= kItemRoom) return 0;
    int count = item_get(app, item);
    if (without_worn) return count;
    if (item == kTreasuryKey) count = get(app, place::treasury_keys_bought);
    if (is_listed(item)) return count;
    return count + all_chr_soubi_chk(app, item);
}

int ItemGetEmpty(const GameLib& app, int item) {
    if (is_piece(item))
        return get_now_gear_max(app, gear_of(item)) - get_have_gear_num(app, gear_of(item));
    int most = kMostOfAnItem;
    for (const PremiumGood& good : GDAT::kakin_item_para) {
        if (good.item != item) continue;
        most = good.most;
        break;
    }
    return std::clamp(most - get_have_item_num(app, item), 0, room_in_bag(app, item));
}

int room_in_bag(const GameLib& app, int item) {
    return std::max(0, kMostOfAnItem - item_get(app, item) - worn_count(app, item));
}

int have_item_list_idx_get(const GameLib& app, int id) {
    for (int i = 0; i < app.have_item_list_max; ++i)
        if (app.have_item_list[i] == id) return i;
    return -1;
}

void have_item_list_init(GameLib& app) {
    set(app, place::held_item_count, 0);
    for (int item = 0; item < item_count(); ++item)
        if (is_listed(item) && item_get(app, item) > 0) list_item(app, item);
}

void have_item_list_reset(GameLib& app) {
    int left = 0;
    for (int i = 0; i < get(app, place::held_item_count); ++i) {
        const int item = get(app, place::held_items[i]);
        if (item_get(app, item) > 0) set(app, place::held_items[left++], item);
    }
    set(app, place::held_item_count, left);
}

std::string_view GetItemName(int item) { return ISTR::item_nam_tbl[item]; }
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
    if (item == thing::gold) return ItemGroup::gold;
    if (traits & weapon) return ItemGroup::weapon;
    if (traits & armour) return ItemGroup::armour;
    if (traits & (accessory1 | accessory2)) return ItemGroup::accessory;
    if (traits & key_item) return ItemGroup::key_item;
    if (!(traits & (field_use | battle_use))) return ItemGroup::none;
    return IsKyoukaItem(item) ? ItemGroup::enhancer : ItemGroup::supply;
}

bool IsUseItem(int item) {
    return !is_gem(item) && GDAT::item_dat_tbl[item].traits & item_trait::field_use;
}

int get_item_group(int item) {
    if (is_key_item(item)) return kFirstKeyItem;
    return IsWeapon(item) ? 1 : IsArmor(item) || IsAce(item) ? 2 : 0;
}

}  // namespace seirinki
