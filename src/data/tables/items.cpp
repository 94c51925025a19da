#include "data/tables/items.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> item_base_tbl{"item_base_tbl", {0, 66, 197, 256, 256, 321, 580}};

constexpr List<ItemIconRange> item_icon_idx_tbl{"item_icon_idx_tbl", {
    {  0,   0,  41},
    { 94,  41,  59},
    { 17,  66,  89},
    { 18,  89, 112},
    { 19, 112, 135},
    { 16, 135, 157},
    {195, 157, 177},
    {196, 177, 197},
    {  3, 197, 256},
    {  4, 256, 290},
    {  6, 290, 321},
    {  5, 321, 441},
}};

constexpr List<ItemIcon> item_tokubetu_icon_tbl{"item_tokubetu_icon_tbl", {
    {382, 11},
    {384, 11},
    {385, 11},
    {383, 13},
    {380, 14},
    {381, 10},
    {386,  9},
    {321,  8},
    // supplies, by kind and colour
    {0, 134}, {1, 50}, {2, 138}, {3, 142}, {4, 142}, {5, 135}, {6, 137}, {7, 140}, {8, 143},
    {9, 143}, {10, 145}, {11, 145}, {12, 146}, {13, 142}, {14, 143}, {15, 147}, {16, 148},
    {17, 149}, {18, 150}, {19, 151}, {20, 94}, {21, 94}, {22, 154}, {23, 154}, {24, 161},
    {25, 162}, {26, 169}, {27, 194}, {28, 161}, {29, 162}, {30, 169}, {31, 194}, {32, 223},
    {33, 224}, {34, 225}, {35, 226}, {36, 242}, {37, 244}, {38, 245}, {39, 245}, {40, 253},
}};

constexpr List<int> wep_chg_ptn_tbl{"wep_chg_ptn_tbl", {200, 201, 202, 199, 197, 198}};

// clang-format on

}  // namespace seirinki::GDAT
