#pragma once

#include "common/numbers.h"
#include "ui/screens/parts/goods_row.h"

namespace seirinki::XdGUI {

/// A skill in the hands of the member at a place of the party: what it costs, how strong it is, how
/// long one waits afterwards, and a plan of what it reaches.
void write_skill(GameLib& app, GoodsRow& row, int skill, SlotNo slot);

}  // namespace seirinki::XdGUI
