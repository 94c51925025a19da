#pragma once

#include "common/numbers.h"

namespace seirinki {
struct BattleItem;
struct GameLib;

/// What an item or a skill does for somebody if it does nothing else: bits of `btl_chr_stat` that
/// it ends, and those of values that it raises.
struct StateHelp {
    int ends = 0, raises = 0;
};
StateHelp help_by_item(const BattleItem& item);

/// Whether an item can be used now; `skl_use_err_code` tells why not.
bool IsBtlItemUseOK(GameLib& app, int item);

/// Begins the use of the item at a place of the list shown (`have_item_list`) on an area. It is
/// gone from the bag from now on.
void BtlItemUseDataSet(GameLib& app, int list_index, AreaNo area);
/// Once a frame: waits for the effect, then applies the item to all its targets.
void BtlActionItem(GameLib& app);

}  // namespace seirinki
