#pragma once

// Lists of the items that the party has.

#include "state/types.h"

namespace seirinki {

/// The party's items as a list for menus, and the equipment worn before a change of equipment.
struct Holdings {
    int16_t have_item_list_max = 0;
    Array<int16_t, 580> have_item_list{};
    int8_t keep_data_chk_start = 0;
    Array<int16_t, 6> keep_wep_tbl{}, keep_amr_tbl{}, keep_ace_tbl{}, keep_ace2_tbl{};
    int8_t player_max = 0;
};

}  // namespace seirinki
