#include "data/tables/enemy_looks.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> emy_anime_name_tbl{"emy_anime_name_tbl", {
    "Reset", "Damage", "Death", "Attack", "Magic", "Auto", "Speed", "time", "Tbox", "Tbox_Open",
    "Sp",
}};

constexpr List<int> emy_anime_type_tbl{"emy_anime_type_tbl", {0, 0, 1, 0, 0, 1, 2, 2, 0, 1, 0}};

constexpr List<int> btlEmyBSkillMotion{"btlEmyBSkillMotion", {
     3,  3,  3,  3,  3,  3,  3,  3,  3,  3,  // 0
     3,  3,  3,  3,  3,  3,  3,  3,  3,  3,  // 10
     3,  3,  3,  3,  3,  3,  3,  3,  3,  3,  // 20
     3,  3,  3,  3,  3,  3,  3,  3,  3,  3,  // 30
     3,  3,  3,  3,  3,  3,  3,  3,  3, 10,  // 40
     3,  3,  3,  3,  3,  3,  3,  3,  // 50
}};

constexpr List<EnemyAttackLook> btl_emy_atk_efe_dat{"btl_emy_atk_efe_dat", {
    {250, 35, 1}, {250, 32, 1}, {250, 35, 1}, {250, 32, 1}, {250, 32, 1},  // 0
    {250, 32, 1}, {250, 32, 1}, {250, 27, 1}, {250, 32, 1}, {250, 27, 1},  // 5
    {250, 30, 1}, {250, 30, 1}, {250, 32, 1}, {250, 29, 1}, {250, 30, 1},  // 10
    {250, 30, 1}, {250, 32, 1}, {250, 32, 1}, {250, 32, 1}, {250, 32, 1},  // 15
    {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1},  // 20
    {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1},  // 25
    {271, 27, 0}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1},  // 30
    {250, 27, 1}, {250, 27, 1}, {250, 27, 0}, {250, 27, 1}, {250, 27, 1},  // 35
    {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {272, 27, 0},  // 40
    {250, 27, 0}, {250, 27, 0}, {250, 27, 0}, {250, 27, 0}, {250, 27, 1},  // 45
    {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1}, {250, 27, 1},  // 50
    {250, 27, 1}, {250, 27, 1}, {250, 27, 1},  // 55
}};

constexpr List<std::string_view> emyKageStalkerBoneName{"emyKageStalkerBoneName", {
    "body", "body", "body", "body", "body", "body", "body", "body", "body", "body",  // 0
    "body", "body", "body", "body", "body", "body", "body", "body", "body", "body",  // 10
    "body", "body", "body", "body", "body", "body", "body", "body", "body", "body",  // 20
    "body", "body", "body", "body", "body", "body", "body", "body", "body", "body",  // 30
    "body", "body", "body", "body", "body", "body", "body", "body", "body", "body",  // 40
    "body", "body", "body", "body", "body", "body", "body", "body",  // 50
}};

constexpr Table<int> btlEmyHeniIdxTbl{"btlEmyHeniIdxTbl", {
    {1, 2, 4}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3},  // 0
    {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3},  // 10
    {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3},  // 20
    {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3},  // 30
    {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3},  // 40
    {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3}, {0, 2, 3},  // 50
}};

constexpr List<MutationColour> emyColerTbl{"emyColerTbl", {
    {149.0f,   1.0f,   1.0f,   0.0f, -0.39f,  1.02f, 1.0f},
    {  0.0f,  63.0f, 255.0f,   0.0f, -0.39f,  1.02f, 1.0f},
    { 10.0f, 149.0f,  10.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {149.0f,   1.0f,   1.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {  0.0f,  63.0f, 255.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {  0.0f,   0.0f,   0.0f, 255.0f,   0.0f,   0.0f, 0.0f},
}};

constexpr List<Place3> efePointLightPosTbl{"efePointLightPosTbl", {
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

constexpr List<Place3> efePointLightPosEmyTbl{"efePointLightPosEmyTbl", {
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

// clang-format on

}  // namespace seirinki::GDAT
