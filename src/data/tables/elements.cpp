/*
 * Ties elements to their icons and to each other. Some tables are indexed by element and others by
 * element - 1, so a lookup has to use the right offset.
 */
#include "data/tables/elements.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> zokuIconTbl{"zokuIconTbl", {20, 21, 22, 23, 78, 79}};

// The first number is a sum of `elements` bits: 13 = 1 + 4 + 8 is fire, earth and wind.
constexpr List<ElementSetIcon> compMagicZokuIconTbl{"compMagicZokuIconTbl", {
    { 5,  58},
    { 9,  61},
    {18,  62},
    {34,  81},
    {11,  82},
    {13,  83},
    {37,  84},
    {49,  85},
    {22,  87},
    {26,  88},
    {52,  89},
    {51,  92},
    {45,  93},
    {46, 213},
    {27, 215},
    {63, 214},
}};

constexpr Table<int> skillZokuIconTbl{"skillZokuIconTbl", {
    { 17,  17,  17,  17,  17},
    { 18,  18,  18,  18,  18},
    { 19,  19,  19,  19,  19},
    { 16,  16,  16,  16,  16},
    {195, 195, 195, 195, 195},
    {196, 196, 196, 196, 196},
}};

// Entry 0 is for `element::none`, hence one entry more than in `zokuIconTbl`.
constexpr List<int> emyZokuIconTbl{"emyZokuIconTbl", {567, 563, 564, 565, 566, 577, 578}};

// Fire is weak to 2 (water) and resists 8 (wind).
constexpr List<ElementRelation> zokuJakutenTbl{"zokuJakutenTbl", {
    { 2, 8},  // fire
    { 4, 1},  // water
    { 8, 2},  // earth
    { 1, 4},  // wind
    {32, 0},  // light
    {16, 0},  // dark
}};

// clang-format on

}  // namespace seirinki::GDAT
