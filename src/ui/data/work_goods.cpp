#include "ui/data/work_goods.h"

#include <algorithm>

#include "data/tables/pastimes.h"
#include "data/tables/shops.h"
#include "party/gear.h"
#include "party/goods.h"
#include "party/items.h"
#include "state/game_system.h"

namespace seirinki {
HaveItems GetEnaziTuboList(const GameLib& app, XdGUI::EItemType type) {
    using enum XdGUI::EItemType;
    const Wk& wk = app.sys->wk;
    HaveItems rows;
    for (std::size_t i = 0; i < static_cast<std::size_t>(wk.get_item_list_cnt); ++i) {
        const int item = wk.get_item_list[i];
        const bool piece = IsWeapon(item) || IsArmor(item);
        const auto tab = IsWeapon(item)        ? ComposterWep
                         : IsArmor(item)       ? ComposterArm
                         : item < kFirstWeapon ? ComposterSupplies
                                               : ComposterOrnament;
        if (tab != type) continue;
        const int amount = piece ? wk.get_item_list_soubi_idx[i] : wk.get_item_list_num[i];
        rows.push_back({.ItemId = item,
                        .Amount = amount,
                        .ItemIndex = piece ? amount : item,
                        .Price = wk.get_item_list_price[i],
                        .Level = wk.get_item_list_add[i],
                        .LevelMax = piece ? GetSoubiLvMax() : 0,
                        .ListIndex = static_cast<int>(i)});
    }
    return rows;
}

}  // namespace seirinki
