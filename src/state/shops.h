#pragma once

// The premium shop, crafting, draws and the roulette.

#include "state/types.h"

namespace seirinki {

/// State of the premium shop, the crafting draw and the roulette, and the equipment found in
/// treasure boxes.
struct Crafting {
    uint8_t kakin_shop_flg = 0;
    Array<int, 6, 2> eat_keep_data{};
    int eat_keep_max = 0;
    int16_t tbox_wep_idx = 0, tbox_amr_idx = 0;
    Array<int16_t, 20> kakin_hensu{}, roulette_hensu{};
    Array<int16_t, 15> tbox_wep_param{}, tbox_amr_param{};
    int16_t gatya_rare = 0;
    bool RouletteDayResetFlg = false;
};

}  // namespace seirinki
