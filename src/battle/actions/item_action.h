#pragma once

#include "common/numbers.h"

namespace seirinki {
struct BattleItem;
struct GameLib;

/// The bits of `btl_chr_stat` that an item or a skill clears, and those that it sets by raising
/// values. Both are 0 if it does anything else as well.
struct StateHelp {
    int ends = 0, raises = 0;
};
StateHelp help_by_item(const BattleItem& item);

/// Whether an item can be used now; `skl_use_err_code` tells why not.
bool IsBtlItemUseOK(GameLib& app, int item);

/// Starts to use the item at `list_index` of the displayed list (`have_item_list`) on an area. The
/// item leaves the bag at once.
void BtlItemUseDataSet(GameLib& app, int list_index, AreaNo area);
/// Called once per frame: waits for the effect to end, then applies the item to all its targets.
void BtlActionItem(GameLib& app);

}  // namespace seirinki
