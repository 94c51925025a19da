#pragma once

#include <vector>

#include "party/items.h"

// Goods in the work area `Wk`: what a shop sells or buys, and what the pot takes.

namespace seirinki {
struct GameLib;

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

}  // namespace seirinki
