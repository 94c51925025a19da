/*
 * Supplies fixed battle data: stat gains by element, the placing and glitter of dropped items, and
 * lists of effects and touch positions.
 */
#include "data/engine/battle.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<StatGain> skill_add_stat_tbl{"skill_add_stat_tbl", {
    {2, 1}, {3, 1}, {0, 2}, {6, 1}, {4, 1}, {1, 2},
}};

constexpr List<int> btlEmyStatusDrawAreaOrder{"btlEmyStatusDrawAreaOrder", {
    18, 19, 20, 21, 22, 23, 24, 25, 26,
}};

constexpr List<Point2> dropPosOfs{"dropPosOfs", {{0, 0}, {-0.38f, 0.5f}, {0.38f, 0.5f}}};

// Each row starts at the id where the previous one ends, so ids 0 to 386 are covered without gaps
// or overlaps. Item 66 belongs to the second row, as the end is exclusive, and with rarity 2 it
// gets effect 402. Items from 387 on need a new or longer row.
constexpr List<DropEffects> dropEfeNoTbl{"dropEfeNoTbl", {
    {0, 66, {18, 19, 20}},
    {66, 89, {400, 401, 402}},
    {89, 112, {451, 452, 453}},
    {112, 135, {454, 455, 456}},
    {135, 157, {457, 458, 459}},
    {157, 177, {466, 467, 468}},
    {177, 197, {477, 478, 479}},
    {197, 256, {460, 461, 462}},
    {256, 290, {403, 404, 405}},
    {290, 321, {463, 464, 465}},
    {321, 387, {480, 481, 482}},
}};

constexpr List<int> efe_non_hanten_tbl{"efe_non_hanten_tbl", {84, 85, 86, 703, 17}};

constexpr List<int> chrSelectAreaOfsX{"chrSelectAreaOfsX", {0, 100, 200}};

constexpr List<int> chrSelectAreaOfsY{"chrSelectAreaOfsY", {0, 78, 168, 263, 353, 443}};

constexpr List<int> emySelectAreaOfs{"emySelectAreaOfs", {125, 140, 155}};

constexpr List<int> efe_use_tbl{"efe_use_tbl", {
    18, 403, 19, 404, 20, 405, 400, 451, 454, 401, 452, 455, 480, 481, 482, 402, 453, 456, 6, 990,
    991,
}};

// clang-format on

}  // namespace seirinki::SYSDAT
