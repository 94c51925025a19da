#pragma once

#include <vector>

#include "party/items.h"
#include "party/lists.h"

// Rows of the goods that a shop or a draw has put into the work area `Wk`, for the lists of
// lists.h.

namespace seirinki {

struct Good {
    int index = 0;  ///< its row in the work area
    int item = 0, count = 1, price = 0, level = 0;
    int position = 0;  ///< of a piece on sale (`party/gear.h`)
    int mark = -1;     ///< of a good that is there only once, -1 for none
    ItemGroup group = ItemGroup::none;
};

/// Puts goods into the work area; their rows and groups follow from the order and the items.
void lay_out(GameLib& app, const std::vector<Good>& goods);

std::vector<Good> all_goods(const GameLib& app);
std::vector<Good> goods_of(const GameLib& app, ItemGroup group);

/// How many of a good may still be bought.
int stock_left(const GameLib& app, const Good& good);
/// The same for the supplies of a shop, of which two are sold only once.
int supplies_left(const GameLib& app, const Good& good);

HaveItem good_row(const Good& good, int amount, int price, int max);
/// A good by its row in the work area, with as many as are left.
HaveItem offer_row(const GameLib& app, const Good& good);
HaveItem sell_row(const Good& good, int amount);
HaveItem guild_row(const GameLib& app, const Good& good, int max);
HaveItem premium_row(const GameLib& app, const Good& good);
/// What is left in the draw box: the work area keeps total, rarity and row in other columns.
HaveItem box_row(const Good& good);
/// Rows of the last draw that belong to a group.
HaveItems draw_results(const GameLib& app, ItemGroup group);

}  // namespace seirinki
