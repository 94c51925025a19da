#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki {

/// A leap in 1/4096 dots: speed at the start, and how much of it every second frame takes.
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

/// By direction, 65536 = one step: right, up, left, down, up-right, up-left, down-left, down-right.
extern const List<Hop> pyon_spd_tbl;
/// By kind of light on a map. No character carries one.
extern const List<MapLightData> MapLightDataTbl;

// Nobody asks for these yet; each says what it is for.
/// By direction: steps in 1/65536; diagonals take three quarters of each.
extern const List<Spot> vect_spd_tbl;
extern const List<int> dmapIdlingChk;  ///< besides 1 to 38: people with pictures of standing idle

}  // namespace SYSDAT
}  // namespace seirinki
