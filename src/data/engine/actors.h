#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki {

/// A hop, in 1/4096 pixels: the initial speed, and the amount by which it drops every second frame.
struct Hop {
    int speed;
    int gravity;
};

/// A light on the ground.
struct MapLightData {
    int col;  ///< 0xRRGGBB
    int alp;
    int radius;
    int ofX;
    int ofY;
};

namespace SYSDAT {

/// By direction: right, up, left, down, up-right, up-left, down-left, down-right. One step is
/// 65536.
extern const List<Hop> pyon_spd_tbl;
/// By kind of light on a map. No character carries a light.
extern const List<MapLightData> MapLightDataTbl;

// Not used yet.
/// By direction: steps in 1/65536; diagonals take three quarters of each.
extern const List<Spot> vect_spd_tbl;
/// Characters other than 1 to 38 that have pictures for standing idle.
extern const List<int> dmapIdlingChk;

}  // namespace SYSDAT
}  // namespace seirinki
