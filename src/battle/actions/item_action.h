#pragma once

#include "common/number_types.h"

namespace seirinki {
struct BattleItem;
struct GameLib;

/// What an item or a skill does to `btl_chr_stat`: `cured_ailments` has the bits that it clears,
/// `raised_stats` the bits that it sets by raising stats. Both are 0 if it also does something
/// else.
struct StatusBenefit {
    int cured_ailments = 0, raised_stats = 0;
};
StatusBenefit item_benefit(const BattleItem& item);

/// Whether an item can be used now. If not, `skl_use_err_code` has the reason.
bool IsBtlItemUseOK(GameLib& app, int item);

/// Starts using the item at `list_index` of the displayed list (`have_item_list`) on an area. The
/// item is removed from the bag immediately.
void BtlItemUseDataSet(GameLib& app, int list_index, BattleArea area);
/// Waits for the effect to end, then applies the item to all its targets. Call once per frame.
void BtlActionItem(GameLib& app);

}  // namespace seirinki
