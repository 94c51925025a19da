#pragma once

// Lists of what the party holds.

#include "state/types.h"

namespace seirinki {

/// What the party and the shops hold, as lists for the menus.
struct Holdings {
    int mapNum = 0, fldNum = 0, plaNum = 0;
    int8_t proPha = 0;
    int16_t pro_str_idx = 0;
    Array<int8_t, 36, 3> chr_ani_end_req{};
    Array<ObjAniReq, 36> btl_obj_ani_req{};
    int16_t have_item_list_max = 0;
    Array<int16_t, 580> have_item_list{};
};

}  // namespace seirinki
