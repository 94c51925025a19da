/*
 * Describes how enemies are animated, coloured and lit. Several tables form pairs that are read
 * with the same index, so an entry added to or moved in one needs the same change in its partner.
 * The header has to be included here: without its `extern` declarations, these `constexpr` tables
 * would be private to this file.
 */
#include "data/tables/enemy_looks.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> emy_anime_name_tbl{"emy_anime_name_tbl", {
    "Reset", "Damage", "Death", "Attack", "Magic", "Auto", "Speed", "time", "Tbox", "Tbox_Open",
    "Sp",
}};

// Matches `emy_anime_name_tbl` entry by entry: "Death", "Auto" and "Tbox_Open" are switched on and
// off, "Speed" and "time" are never set, and the others are triggers.
constexpr List<int> emy_anime_type_tbl{"emy_anime_type_tbl", {0, 0, 1, 0, 0, 1, 2, 2, 0, 1, 0}};

// Rows 0 and 3 share a colour and differ only in line speed, as do rows 1 and 4. Row 5 has to keep
// its place, because it is the fallback for other mutations.
constexpr List<MutationColour> emyColerTbl{"emyColerTbl", {
    {149.0f,   1.0f,   1.0f,   0.0f, -0.39f,  1.02f, 1.0f},
    {  0.0f,  63.0f, 255.0f,   0.0f, -0.39f,  1.02f, 1.0f},
    { 10.0f, 149.0f,  10.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {149.0f,   1.0f,   1.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {  0.0f,  63.0f, 255.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {  0.0f,   0.0f,   0.0f, 255.0f,   0.0f,   0.0f, 0.0f},
}};

constexpr List<int> boss_tex_chg_monster{"boss_tex_chg_monster", {}};

constexpr List<int> chgTexTbl{"chgTexTbl", {}};

constexpr List<Point3> efePointLightPosTbl{"efePointLightPosTbl", {
    {-0.55f, 99.0f, 16.5f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  9.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
}};

// Needs as many rows as `efePointLightPosTbl`, since the same kind of light selects the row in
// both.
constexpr List<Point3> efePointLightPosEmyTbl{"efePointLightPosEmyTbl", {
    {-0.4f, 99.0f, -14.5f},
    {-2.3f, 99.0f,   0.0f},
    { 0.0f, 99.0f,  -9.0f},
    { 0.0f, 99.0f,  -9.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
}};

constexpr List<std::string_view> matNameTbl{"matNameTbl", {
    "cha_00", "cha_01", "cha_02", "cha_03", "cha_04", "cha_05", "cha_06", "cha_07",
}};

// Goes with `matNameTbl`: "cha_03" has texture 103.
constexpr List<int> itbl{"itbl", {100, 101, 102, 103, 104, 105, 106, 107}};

constexpr List<int> multiMaterialChkObjTbl{"multiMaterialChkObjTbl", {}};

constexpr Table<int> multiMaterialChkTexTbl{"multiMaterialChkTexTbl", {}};

constexpr Table<std::string_view> multiMaterialTbl{"multiMaterialTbl", {}};

// clang-format on

}  // namespace seirinki::GDAT
