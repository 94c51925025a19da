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
extern const List<std::string_view> roulette_odai_tbl;  ///< at 2 x prize
extern const List<int> rlt_panelTbl;                    ///< panel of the wheel

// The composting pot.
extern const List<int> item_enazi_tubo_point_tbl;  ///< by item: points, -1 never
extern const List<int> enazi_tubo_all_select_tbl;  ///< by mode: how many stay behind, -1 none

extern const List<int> tansakuItemTbl;  ///< exploration items; nobody asks for it yet
/// What the thaw room may hold, from plain to precious; later chapters reach further.
extern const List<ItemWeight> hyoukaisitu_item_tbl;

// Nobody asks for these yet; each says what it is for.
/// Column and row of each panel of the roulette; its screen has them.
extern const List<int> rlt_panel_pos_tbl;
/// What things for exploring do, in a list of their own.
extern const List<std::string_view> tansaku_item_kouka_tbl;

}  // namespace GDAT
}  // namespace seirinki
