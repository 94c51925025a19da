/*
 * Stores a list of goods in the work area as parallel columns that share one row count, and
 * rebuilds the list by reading the same row from each column.
 */
#include "party/goods.h"

#include "state/game_system.h"

namespace seirinki {

void lay_out(GameLib& app, const std::vector<Good>& goods) {
    Wk& wk = app.sys->wk;
    wk.get_item_list_cnt = static_cast<int>(goods.size());
    const auto fill = [&](std::vector<int>& column, int Good::*part) {
        // Clearing drops the previous list, so each column ends up with exactly as many rows as
        // the count says.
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
    // Filtering comes after the rows are numbered, so matches at rows 1 and 3 keep the indices 1
    // and 3.
    std::erase_if(goods, [&](const Good& good) { return good.group != group; });
    return goods;
}

}  // namespace seirinki
