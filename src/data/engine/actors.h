#pragma once

#include "data/engine/position.h"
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

/// The hops, indexed by kind of hop 0-5.
extern const List<Hop> pyon_spd_tbl;
/// Indexed by kind of light - 1. The lights are part of the map or belong to objects such as
/// torches.
extern const List<MapLightData> MapLightDataTbl;

// Not used yet: everything below.
/// By direction (right, up, left, down, up-right, up-left, down-left, down-right): the x and y of a
/// step, in 1/65536. In diagonal steps, both are three quarters as long.
extern const List<Position> vect_spd_tbl;
/// Images of characters that have an idle animation. The images 1 to 38 have one too, but aren't
/// listed.
extern const List<int> dmapIdlingChk;

}  // namespace SYSDAT
}  // namespace seirinki
