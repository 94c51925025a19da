/*
 * Defines constant tables for hops, ground lights and steps; the header's extern declarations give
 * these constexpr objects the external linkage that other files need.
 */
#include "data/engine/actors.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<Hop> pyon_spd_tbl{"pyon_spd_tbl", {
    {16384, 4096}, {32768, 8192}, {51200, 14336}, {67584, 18432}, {116736, 28672}, {49152, 16384},
}};

// Kinds count from 1, so kind 7 is the last row, {0x8FB4F0, 12, 45, 0, 0}, and kind 0 has none.
constexpr List<MapLightData> MapLightDataTbl{"MapLightDataTbl", {
    {0xD88351, 50, 150, 0, 0}, {0x51D8C3, 50, 50, 0, -5}, {0xFFB87E, 35, 80, 0, 0},
    {0x51D8C3, 50, 100, 0, 0}, {0xE75B08, 50, 80, 0, 0}, {0xE884CC, 45, 80, 0, 0},
    {0x8FB4F0, 12, 45, 0, 0},
}};

constexpr List<Position> vect_spd_tbl{"vect_spd_tbl", {
    {65536, 0}, {0, -65536}, {-65536, 0}, {0, 65536}, {49152, -49152}, {-49152, -49152},
    {-49152, 49152}, {49152, 49152},
}};

constexpr List<int> dmapIdlingChk{"dmapIdlingChk", {0, 0, 0, 0, 0, 0, 42}};

// clang-format on

}  // namespace seirinki::SYSDAT
