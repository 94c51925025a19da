#pragma once

#include "data/table.h"
#include "data/tables/battle_cast.h"

namespace seirinki {

struct ItemCount {
    int item;
    int count;
};

namespace GDAT {

// The roulette's prizes 0-7.
extern const List<int> rlt_item_tbl;  ///< chance in percent
extern const List<ItemCount> rouletteItemTbl;
extern const List<std::string_view> roulette_odai_tbl;  ///< name of prize n at index 2 x n
extern const List<int> rlt_panelTbl;                    ///< panel of the wheel with this prize

// The composting pot.
extern const List<int> item_enazi_tubo_point_tbl;  ///< by item: points, -1 can't be composted
/// By checkbox of the pot: how many of each item stay in the bag; -1 = the checkbox selects all of
/// them.
extern const List<int> enazi_tubo_all_select_tbl;

extern const List<int> tansakuItemTbl;  ///< exploration items; not used yet
/// Items that the thaw room can give, from common to rare. Later chapters unlock more of the list.
extern const List<ItemWeight> hyoukaisitu_item_tbl;

// Not used yet: everything below.
/// Column and row of each panel of the roulette. Unused, because the roulette's screen defines
/// them.
extern const List<int> rlt_panel_pos_tbl;
/// Effects of the exploration items, for a list of their own.
extern const List<std::string_view> tansaku_item_kouka_tbl;

}  // namespace GDAT
}  // namespace seirinki
