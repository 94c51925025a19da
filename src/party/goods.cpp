#include "party/goods.h"

#include "data/tables/crafting.h"
#include "data/tables/shops.h"
#include "party/prices.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

void lay_out(GameLib& app, const std::vector<Good>& goods) {
    Wk& wk = app.sys->wk;
    wk.get_item_list_cnt = static_cast<int>(goods.size());
    const auto fill = [&](std::vector<int>& column, int Good::*part) {
        column.clear();
        for (const Good& good : goods) column.push_back(good.*part);
    };
    fill(wk.get_item_list, &Good::item);
    fill(wk.get_item_list_num, &Good::count);
    fill(wk.get_item_list_price, &Good::price);
    fill(wk.get_item_list_add, &Good::level);
    fill(wk.get_item_list_soubi_idx, &Good::position);
    fill(wk.get_item_list_shop_hensu_idx, &Good::mark);
}

std::vector<Good> all_goods(const GameLib& app) {
    const Wk& wk = app.sys->wk;
    std::vector<Good> goods;
    for (std::size_t i = 0; i < static_cast<std::size_t>(wk.get_item_list_cnt); ++i) {
        goods.push_back({static_cast<int>(i), wk.get_item_list[i], wk.get_item_list_num[i],
                         wk.get_item_list_price[i], wk.get_item_list_add[i],
                         wk.get_item_list_soubi_idx[i], wk.get_item_list_shop_hensu_idx[i],
                         GetItemGrp(wk.get_item_list[i])});
    }
    return goods;
}

std::vector<Good> goods_of(const GameLib& app, ItemGroup group) {
    std::vector<Good> goods = all_goods(app);
    std::erase_if(goods, [&](const Good& good) { return good.group != group; });
    return goods;
}

int stock_left(const GameLib& app, const Good& good) {
    if (IsShopSoldOut(app, good.mark)) return 0;
    return good.mark >= 0 ? 1 : ItemGetEmpty(app, good.item);
}

int supplies_left(const GameLib& app, const Good& good) {
    if (good.mark == -1) return ItemGetEmpty(app, good.item);
    const int once = good.item - 373;
    return (once == 0 || once == 1) && !get(app, place::exchange_once_sold[once]);
}

HaveItem good_row(const Good& good, int amount, int price, int max) {
    return {.ItemId = good.item,
            .Amount = amount,
            .ItemIndex = good.item,
            .Price = price,
            .Level = good.level,
            .Max = max,
            .ShopHensu = good.mark};
}

HaveItem offer_row(const GameLib& app, const Good& good) {
    HaveItem row = good_row(good, good.index, good.price, stock_left(app, good));
    row.LevelMax = GetSoubiLvMax();
    row.ListIndex = good.index;
    return row;
}

HaveItem sell_row(const Good& good, int amount) {
    HaveItem row = good_row(good, amount, good.price / 2, amount);
    row.Level = 0;
    row.ShopHensu = -1;
    row.ListIndex = good.index;
    return row;
}

HaveItem box_row(const Good& good) {
    HaveItem row = good_row(good, good.count, 0, good.price);
    row.Rarity = good.position;
    row.ShopHensu = -1;
    row.ListIndex = good.mark;
    return row;
}

HaveItem guild_row(const GameLib& app, const Good& good, int max) {
    HaveItem row = good_row(good, get_have_item_num(app, good.item, true), good.price, max);
    row.ListIndex = good.index;
    return row;
}

HaveItem premium_row(const GameLib& app, const Good& good) {
    HaveItem row = good_row(good, get_have_item_num(app, good.item, true), good.price,
                            ItemGetEmpty(app, good.item));
    if (good.mark == -1) {
        constexpr int kTreasuryKey = 375;
        for (const PremiumGood& offer : GDAT::kakin_item_para)
            if (offer.item == good.item && offer.most != kMostOfAnItem && good.item != kTreasuryKey)
                row.ShopHensu = 1;
    } else if (good.mark != 1) {
        row.Max = get(app, place::save16(good.mark)) == 0;
    }
    return row;
}

HaveItems draw_results(const GameLib& app, ItemGroup group) {
    HaveItems rows;
    const auto box = GDAT::gatya_box_table[app.gatya_mode];
    for (int i = 0; i < app.gatya_reslut_list_max; ++i) {
        const int index = app.gatya_reslut_list[static_cast<std::size_t>(i)];
        const BoxPrize prize = box[index];
        if (GetItemGrp(prize.item) != group) continue;
        const bool piece = group == ItemGroup::weapon || group == ItemGroup::armour;
        rows.push_back({.ItemId = prize.item,
                        .Amount = prize.copies - get(app, place::draw_counts[prize.slot]),
                        .ItemIndex = prize.item,
                        .Level = piece ? prize.strength : 0,
                        .LevelMax = piece ? GetSoubiLvMax() : 0,
                        .Max = prize.copies,
                        .Rarity = prize.rank,
                        .ListIndex = index});
    }
    return rows;
}

}  // namespace seirinki
