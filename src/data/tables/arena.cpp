/*
 * Holds the arena's numbers: level caps with the saved bytes that belong to them, coins for
 * trials, the wheel's angles, and the level and fee of each rank. The tables are independent of
 * each other and are read by trial level, cup, panel or rank.
 */
#include "data/tables/arena.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<ArenaCap> tougijyou_lv_cap{"tougijyou_lv_cap", {
    {120,  30},
    {121,  60},
    {122, 100},
    {123, 150},
    {124, 200},
    {125, 300},
    {126, 500},
    {127, 700},
}};

constexpr List<int> tougijyou_syouhin_coin_num{"tougijyou_syouhin_coin_num", {
    2, 4, 7, 10, 13, 20, 40, 60,
}};

constexpr List<int> tougijyou_syouhin_coin_num2{"tougijyou_syouhin_coin_num2", {
    10, 15, 25, 30, 40, 50, 60, 75, 100, 200, 300, 400,
}};

// Index 0 is a filler, so cups count from 1; cup 2 uses byte 4296.
constexpr List<int> ArenaWinNumHensuTbl{"ArenaWinNumHensuTbl", {0, 4292, 4296, 4300, 4304}};

// The ranges join without gaps from -16 to 343. An angle from 344 to 359 therefore has to be
// reduced by 360 before the comparison: 350 becomes -10 and hits the first panel.
constexpr List<WheelPanel> rlt_stop_arrow_tbl{"rlt_stop_arrow_tbl", {
    {  0, -16,  15},
    { 25,  16,  39},
    { 90,  40, 139},
    {155, 140, 163},
    {180, 164, 195},
    {205, 196, 219},
    {270, 220, 319},
    {335, 320, 343},
}};

constexpr List<ArenaRank> tougijyou_info_tbl{"tougijyou_info_tbl", {
    { 30,  1000},
    { 35,  1500},
    { 40,  2000},
    { 70,  5000},
    { 80,  6500},
    { 90,  8000},
    {110, 10000},
    {120, 15000},
    {130, 20000},
    {140, 30000},
    {150, 40000},
    {160, 50000},
}};

constexpr List<std::string_view> tougijyou_jyouken_list{"tougijyou_jyouken_list", {
    "", "", "", "", "", "", "", "", "", "", "", "",
}};

// clang-format on

}  // namespace seirinki::GDAT
