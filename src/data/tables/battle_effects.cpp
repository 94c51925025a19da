/*
 * Describes what a battle shows while its fighters act: animation parameters, hit effects, damage
 * numbers and timed chains of effects. Some tables share an index, so an entry that is added or
 * moved in one has to be added or moved in its partner too. This holds for `anime_name_tbl` with
 * `anime_type_tbl`, and for `anime_link_tbl` with `gatya_efe_wait_tbl`.
 */
#include "data/tables/battle_effects.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> anime_name_tbl{"anime_name_tbl", {
    "Idle", "Idle_A", "Idle_B", "Idle_C", "Reset", "Auto", "Damage", "Dying", "Death", "Attack",
    "Magic", "Win", "TakeOver", "face", "Skill", "weapon", "Jump_Low", "Jump_High", "Up", "Start",
    "Run_On", "Run_Off", "Dash_On", "Dash_Off", "Pose_On", "Pose_Off", "Speed", "time", "Wait01",
    "Skip", "Charge", "Pose", "Repeat", "Forward_Jump", "Back_Jump",
}};

// Entry 5 is 1, so "Auto" is switched on and off, like "Dying", "Death" and "Repeat". Entry 9 is
// 0, so "Attack" is set once as a trigger.
constexpr List<int> anime_type_tbl{"anime_type_tbl", {
    2, 0, 0, 0, 0, 1, 0, 1, 1, 0, 0, 0, 0, 2, 2, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 2, 0, 0, 0, 0,
    1, 0, 0,
}};

constexpr List<int> nor_atk_efe_no_tbl{"nor_atk_efe_no_tbl", {0, 1, 2, 3, 4, 16}};

constexpr List<int> mov_efe_no{"mov_efe_no", {704, 704, 704, 704, 704, -1}};

constexpr Table<int> norAtkWait{"norAtkWait", {{28}, {28}, {28}, {28}, {28}, {28}}};

constexpr List<int> nonHitCountUpDamFlg{"nonHitCountUpDamFlg", {
    26, 7, 8, 22, 39, 30, 34, 31, 33, 27,
}};

constexpr List<int> hitDamageBonus{"hitDamageBonus", {80, 100, 140, 180, 240}};

constexpr List<Point2> multi_dam_pos{"multi_dam_pos", {
    {  0, -20},
    {-40,  12},
    { 46, -48},
    { 48,  13},
    {-18, -57},
    {  2,  -4},
    { -2, -40},
    {-47, -27},
    { 47, -17},
}};

// Row 0 starts effect 417 at frame 0, 406 at frame 160 and 426 at frame 240. The -1 stands where
// the next effect number would be, so it can end a row after any number of pairs.
constexpr Table<int> anime_link_tbl{"anime_link_tbl", {
    {417, 0, 406, 160, 426, 240, -1},
    {417, 0, 407, 160, 427, 240, -1},
    {417, 0, 408, 160, 428, 240, -1},
    {417, 0, 409, 160, 429, 240, -1},
    {417, 0, 409, 160, 429, 240, -1},
    {417, 0, 409, 160, 429, 240, -1},
    {417, 0, 410, 160, 430, 240, -1},
    {417, 0, 410, 160, 430, 240, -1},
    {417, 0, 410, 160, 430, 240, -1},
    {417, 0, 410, 160, 430, 240, -1},
    {417, 0, 410, 160, 430, 240, -1},
    {417, 0, 410, 160, 430, 240, -1},
}};

constexpr Table<int> btlCutinEfePosX{"btlCutinEfePosX", {
    {-200,  200},
    {-400,    0, 380},
    {-600, -200, 180, 580},
}};

constexpr Table<int> btlCutinEfeID{"btlCutinEfeID", {
    {900, 901, 902, 903, 903, 903},
    {900, 904, 905, 906, 906, 906},
}};

constexpr Table<int> resonionMoveEfeID{"resonionMoveEfeID", {{909, 910}, {911, 912, 913}}};

// Times count back from the end, so each row falls to 0 and its last hit lands as the attack ends.
// The hits of row 2 land 50, 25 and 0 frames before that.
constexpr Table<int> norAtkDamageTiming{"norAtkDamageTiming", {
    {0},
    {40, 0},
    {50, 25, 0},
    {0},
    {1, 0},
    {2, 1, 0},
}};

constexpr List<Point2> renkeiHoseiPos{"renkeiHoseiPos", {
    {0.25f, -0.5f},
    { 0.5f,  0.5f},
    {0.75f, 0.01f},
    {    0, 0.01f},
    {    0, 0.01f},
    {    0, 0.01f},
}};

constexpr List<int> liteParticleTbl{"liteParticleTbl", {86, 703, 84, 442, 441, 484, 485, 486, 487}};

// 160 is also the frame at which each chain in `anime_link_tbl` starts its second effect.
constexpr List<int> gatya_efe_wait_tbl{"gatya_efe_wait_tbl", {
    160, 160, 160, 160, 160, 160, 160, 160, 160, 160, 160, 160,
}};

// clang-format on

}  // namespace seirinki::GDAT
