/*
 * Scales levels and other values by difficulty; entry 1 of the scaling tables is 100 or 1.0, which
 * leaves a value unchanged.
 */
#include "data/tables/difficulty.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<DropChance> btl_drop_rnd_tbl{"btl_drop_rnd_tbl", {
    {30,  5},
    {30,  5},
    {45, 10},
    {60, 15},
}};

constexpr List<int> lv_rate_tbl{"lv_rate_tbl", {80, 100, 120, 140}};

// These are the factors of `lv_rate_tbl` as fractions instead of percentages, so they agree only
// while both are changed together. Entry 2 turns 50 into 60 either way.
constexpr List<float> lv_nanido_bai{"lv_nanido_bai", {0.8f, 1.0f, 1.2f, 1.4f}};

constexpr List<int> tbox_nanido_bai{"tbox_nanido_bai", {0, 0, 15, 40}};

constexpr List<int> break_skill_lv_tbl{"break_skill_lv_tbl", {1, 3, 5, 8, 11, 15, 21, 28, 35}};

constexpr List<HintCount> zenmetuHintMsgMaxTbl{"zenmetuHintMsgMaxTbl", {{0, 0, 10}, {5, 5, 4}}};

constexpr List<int> game_lv_def_late{"game_lv_def_late", {70, 100, 140, 160}};

constexpr List<int> game_lv_spd_late{"game_lv_spd_late", {70, 100, 130, 155}};

// clang-format on

}  // namespace seirinki::GDAT
