#pragma once

// Lists of what the party holds.

#include "state/types.h"

namespace seirinki {

/// What the party and the shops hold, as lists for the menus, and what was worn before a change.
struct Holdings {
    int16_t have_item_list_max = 0;
    Array<int16_t, 580> have_item_list{};
    int8_t keep_data_chk_start = 0;
    Array<int16_t, 6> keep_wep_tbl{}, keep_amr_tbl{}, keep_ace_tbl{}, keep_ace2_tbl{};
    int8_t player_max = 0;
};

}  // namespace seirinki
