#include "party/lists.h"

#include <algorithm>
#include <array>

#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "party/gear.h"
#include "party/goods.h"
#include "party/items.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// Rows of what the party has.

int held(const GameLib& app, int item) { return get_have_item_num(app, item, true); }

HaveItem item_row(const GameLib& app, int item) {
    return {
        .ItemId = item, .Amount = held(app, item), .ItemIndex = item, .Price = GetItemPrice(item)};
}

/// Rows of the counted items that fit and are there.
template <class Fits>
void add_held(const GameLib& app, HaveItems& rows, Fits fits) {
    for (int item = 0; item < kItems; ++item)
        if (fits(item) && held(app, item) > 0) rows.push_back(item_row(app, item));
}

HaveItem piece_row(const GameLib& app, Gear gear, int position) {
    const Piece piece = piece_at(app, gear, position);
    const int level = gear_level(app, gear, position);
    return {.ItemId = piece.item,
            .Amount = position,
            .ItemIndex = position,
            .Price = gear_price(piece.item, level),
            .Level = level,
            .LevelMax = GetSoubiLvMax()};
}

/// Rows of the pieces in the bag that fit, in the order of all lists. Those in a bag that has
/// become too small belong to them: what no list shows couldn't even be sold.
template <class Fits>
void add_bag(const GameLib& app, HaveItems& rows, Gear gear, Fits fits) {
    std::array<int, kBagPlaces> positions;
    int count = 0;
    while (count < kBagPlaces && piece_at(app, gear, count).item >= 0) {
        positions[static_cast<std::size_t>(count)] = count;
        ++count;
    }
    const std::span bag(positions.data(), static_cast<std::size_t>(count));
    std::ranges::reverse(bag);
    sort_gear(app, gear, bag);
    for (const int position : bag)
        if (fits(piece_at(app, gear, position))) rows.push_back(piece_row(app, gear, position));
}

bool any(const Piece&) { return true; }

bool wears(const GameLib& app, Gear gear, int character) {
    return piece_at(app, gear, kWornFrom + character).item >= 0;
}

HaveItems owned(const GameLib& app, Gear gear) {
    HaveItems rows;
    for (int i = 0; i < place::party_slots.count; ++i) {
        const int character = GetCharaID(app, i);
        if (character >= 0 && wears(app, gear, character))
            rows.push_back(piece_row(app, gear, kWornFrom + character));
    }
    add_bag(app, rows, gear, any);
    return rows;
}

HaveItems wearable(const GameLib& app, Gear gear, int character) {
    HaveItems rows;
    if (wears(app, gear, character)) {
        rows.push_back(piece_row(app, gear, kWornFrom + character));
        rows.back().ItemIndex = kWornNow;
    }
    add_bag(app, rows, gear, [&](const Piece& piece) {
        return CanSoubiChara(character, piece.item) &&
               !encountSoubiCheck(app, piece.item, character);
    });
    return rows;
}

bool is_free(const GameLib& app, Gear gear, const Piece& piece) {
    return get_gear_param(app, gear, piece.record, gear_part::lock) == 0;
}

/// Makes a row of every good.
template <class Row>
HaveItems rows_of(const std::vector<Good>& goods, Row row) {
    HaveItems rows;
    for (const Good& good : goods) rows.push_back(row(good));
    return rows;
}

HaveItems gear_list(const GameLib& app, Gear gear, ListMode mode) {
    const ItemGroup group = gear == Gear::weapon ? ItemGroup::weapon : ItemGroup::armour;
    const auto offer = [&](const Good& good) {
        HaveItem row = offer_row(app, good);
        if (mode != ListMode::goods_uncapped) row.Max = std::min(row.Max, kMostOfAnItem);
        return row;
    };
    switch (mode) {
        case ListMode::held:
            return owned(app, gear);
        case ListMode::goods:
        case ListMode::buy:
        case ListMode::goods_uncapped:
            return rows_of(goods_of(app, group), offer);
        case ListMode::sell:
            return rows_of(goods_of(app, group), [](const Good& good) {
                HaveItem row = sell_row(good, good.position);
                row.Level = good.level;
                row.LevelMax = GetSoubiLvMax();
                row.Max = 1;
                row.SoubiIndex = good.position;
                return row;
            });
        case ListMode::draw_box:
            return rows_of(goods_of(app, group), [](const Good& good) {
                HaveItem row = box_row(good);
                row.LevelMax = GetSoubiLvMax();
                return row;
            });
        case ListMode::draw_results:
            return draw_results(app, group);
        case ListMode::guild_shop:
            if (gear == Gear::weapon) return {};
            return rows_of(all_goods(app), [&](const Good& good) {
                HaveItem row = guild_row(app, good, ItemGetEmpty(app, good.item));
                row.LevelMax = GetSoubiLvMax();
                row.ShopHensu = -1;
                return row;
            });
        default:
            return {};
    }
}

/// The list by which the thaw room sorts what it gives.
int category_of(int item) {
    if (IsKyoukaItem(item)) return 1;
    if (item <= 61) return 0;
    if (IsWeapon(item)) return 2;
    if (IsArmor(item)) return 3;
    return IsAce(item) ? 4 : 5;
}

}  // namespace

HaveItems GetItemUseList(const GameLib& app, ListMode mode) {
    const auto guild = [&](const Good& good) {
        return guild_row(app, good, supplies_left(app, good));
    };
    switch (mode) {
        case ListMode::held: {
            HaveItems rows;
            for (const bool usable : {true, false}) {
                const auto fits = [&](int item) {
                    return IsShouhiItem(item) && !IsKyoukaItem(item) && IsUseItem(item) == usable;
                };
                add_held(app, rows, fits);
            }
            return rows;
        }
        case ListMode::goods:
            return rows_of(goods_of(app, ItemGroup::supply), [&](const Good& good) {
                return good_row(good, good.count, good.price, ItemGetEmpty(app, good.item));
            });
        case ListMode::buy:
            return rows_of(all_goods(app), [&](const Good& good) {
                return good_row(good, held(app, good.item), good.price, supplies_left(app, good));
            });
        case ListMode::sell: {
            HaveItems rows;
            for (const Good& good : all_goods(app))
                if (good.group == ItemGroup::supply || good.group == ItemGroup::enhancer)
                    rows.push_back(sell_row(good, held(app, good.item)));
            return rows;
        }
        case ListMode::goods_uncapped:
            return rows_of(all_goods(app), [&](const Good& good) { return offer_row(app, good); });
        case ListMode::premium_shop: {
            HaveItems rows;
            for (const Good& good : all_goods(app))
                if (good.group != ItemGroup::weapon && good.group != ItemGroup::armour)
                    rows.push_back(premium_row(app, good));
            return rows;
        }
        case ListMode::draw_box:
            return rows_of(goods_of(app, ItemGroup::supply), box_row);
        case ListMode::guild_shop:
            return rows_of(all_goods(app), guild);
        default:
            return {};
    }
}

HaveItems GetItemKyoukaList(const GameLib& app, bool only_held, ListMode mode) {
    if (!only_held && mode == ListMode::guild_shop) return GetItemUseList(app, mode);
    if (!only_held && mode == ListMode::goods) {
        return rows_of(goods_of(app, ItemGroup::enhancer), [](const Good& good) {
            HaveItem row = good_row(good, good.count, good.price, 0);
            row.Level = 0;
            row.ShopHensu = -1;
            return row;
        });
    }
    HaveItems rows;
    add_held(app, rows, IsKyoukaItem);
    if (!only_held) std::ranges::stable_partition(rows, IsUseItem, &HaveItem::ItemId);
    return rows;
}

HaveItems GetItemEveList(const GameLib& app, ListMode mode) {
    HaveItems rows;
    switch (mode) {
        case ListMode::held:
            add_held(app, rows, is_key_item);
            return rows;
        case ListMode::goods:
        case ListMode::buy:
            for (const Good& good : all_goods(app)) {
                if (good.group != ItemGroup::key_item && good.group != ItemGroup::gold) continue;
                const int left = IsShopSoldOut(app, good.mark) ? 0
                                 : good.mark == -1             ? good.count
                                                               : 1;
                rows.push_back(good_row(good, good.count, good.price, left));
                rows.back().Level = 0;
                rows.back().ShopHensu = -1;
            }
            return rows;
        case ListMode::sell:
            for (const Good& good : all_goods(app)) {
                if (good.group != ItemGroup::key_item || good.count < 1) continue;
                rows.push_back(sell_row(good, good.count));
                rows.back().Level = good.level;
            }
            return rows;
        case ListMode::draw_box:
            return rows_of(goods_of(app, ItemGroup::key_item), [](const Good& good) {
                HaveItem row = box_row(good);
                row.Level = 0;
                return row;
            });
        case ListMode::draw_results:
            return draw_results(app, ItemGroup::key_item);
        default:
            return rows;
    }
}

HaveItems GetItemWepList(const GameLib& app, ListMode mode) {
    return gear_list(app, Gear::weapon, mode);
}
HaveItems GetItemAmrList(const GameLib& app, ListMode mode) {
    return gear_list(app, Gear::armour, mode);
}

HaveItems GetItemAceList(const GameLib& app, ListMode mode) {
    HaveItems rows;
    switch (mode) {
        case ListMode::held:
            add_held(app, rows, IsAce);
            return rows;
        case ListMode::goods:
        case ListMode::buy:
            return rows_of(goods_of(app, ItemGroup::accessory), [&](const Good& good) {
                return good_row(good, good.count, good.price, stock_left(app, good));
            });
        case ListMode::sell:
            for (const Good& good : all_goods(app))
                if (good.group == ItemGroup::accessory && good.count > 0)
                    rows.push_back(sell_row(good, good.count));
            return rows;
        case ListMode::goods_uncapped:
            return rows_of(goods_of(app, ItemGroup::accessory),
                           [&](const Good& good) { return offer_row(app, good); });
        case ListMode::draw_box:
            return rows_of(goods_of(app, ItemGroup::accessory), box_row);
        case ListMode::draw_results:
            return draw_results(app, ItemGroup::accessory);
        default:
            return rows;
    }
}

HaveItems GetEquipWeaList(const GameLib& app, int character) {
    return wearable(app, Gear::weapon, character);
}
HaveItems GetEquipArmList(const GameLib& app, int character) {
    return wearable(app, Gear::armour, character);
}

HaveItems GetEquipAceList(const GameLib& app, int character, int accessory_slot) {
    HaveItems rows;
    const int worn =
        accessory_slot == 0 ? GetCharaAce(app, character) : GetCharaAce2(app, character);
    if (worn >= 0)
        rows.push_back(
            {.ItemId = worn, .Amount = 1, .ItemIndex = kWornNow, .Price = GetItemPrice(worn)});
    const int trait = accessory_slot == 0 ? item_trait::accessory1 : item_trait::accessory2;
    add_held(app, rows, [&](int item) {
        return IsAce(item) && GDAT::item_dat_tbl[item].traits & trait &&
               CanSoubiChara(character, item) && CanAceSoubiTwo(app, character, item);
    });
    return rows;
}

HaveItems GetCustomWepList(const GameLib& app, int character) {
    HaveItems rows = wearable(app, Gear::weapon, character);
    if (rows.empty() || rows.front().ItemIndex != kWornNow) return rows;
    rows.front().ItemIndex = rows.front().Amount;
    if (hen_tairetu_idx_get(app, character) < 0) rows.erase(rows.begin());
    return rows;
}

HaveItems GetCustomArmList(const GameLib& app) { return owned(app, Gear::armour); }

HaveItems GetKyoukaWepList(const GameLib& app, int character) {
    HaveItems rows;
    add_bag(app, rows, Gear::weapon, [&](const Piece& piece) {
        return CanSoubiChara(character, piece.item) && is_free(app, Gear::weapon, piece);
    });
    return rows;
}

HaveItems GetKyoukaArmList(const GameLib& app) {
    HaveItems rows;
    add_bag(app, rows, Gear::armour,
            [&](const Piece& piece) { return is_free(app, Gear::armour, piece); });
    return rows;
}

HaveItems GetBtlHaveItemList(const GameLib& app, int tab) {
    HaveItems rows;
    add_held(app, rows, [&](int item) {
        if (!IsShouhiItem(item)) return false;
        const int effects = GDAT::btlItemDataTbl[item].effects;
        return GDAT::item_dat_tbl[item].traits & item_trait::battle_use &&
               effects & GDAT::btl_tab_item_type[tab] &&
               !(effects & GDAT::btl_tab_item_remove_type[tab]);
    });
    return rows;
}

HaveItems GetHatakeItemList(const GameLib& app, bool only_stored, int category) {
    HaveItems rows;
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.get_item_cnt); ++i) {
        const int item = app.getItem[i], kind = category_of(item);
        if (category != -1 && category != kind) continue;
        if (kind == 2 || kind == 3) {
            const Gear gear = kind == 2 ? Gear::weapon : Gear::armour;
            const int position = gear == Gear::weapon ? app.getWepSetIdx[i] : app.getAmrSetIdx[i];
            if (only_stored && position < 0) continue;
            // What found no room has no record.
            HaveItem row = position < 0 ? HaveItem{.Amount = -1, .ItemIndex = -1}
                                        : piece_row(app, gear, position);
            row.ItemId = item;
            row.Rarity = -1;
            row.ShopHensu = 0;
            rows.push_back(row);
            continue;
        }
        const auto same = std::ranges::find(rows, item, &HaveItem::ItemId);
        if (same != rows.end())
            same->Amount += app.getItemCount[i];
        else
            rows.push_back({.ItemId = item, .Amount = app.getItemCount[i], .ItemIndex = item});
    }
    return rows;
}

}  // namespace seirinki
