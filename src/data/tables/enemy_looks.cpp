#include "data/tables/enemy_looks.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> emy_anime_name_tbl{"emy_anime_name_tbl", {
    "Reset", "Damage", "Death", "Attack", "Magic", "Auto", "Speed", "time", "Tbox", "Tbox_Open",
    "Sp",
}};

constexpr List<int> emy_anime_type_tbl{"emy_anime_type_tbl", {0, 0, 1, 0, 0, 1, 2, 2, 0, 1, 0}};

constexpr List<MutationColour> emyColerTbl{"emyColerTbl", {
    {149.0f,   1.0f,   1.0f,   0.0f, -0.39f,  1.02f, 1.0f},
    {  0.0f,  63.0f, 255.0f,   0.0f, -0.39f,  1.02f, 1.0f},
    { 10.0f, 149.0f,  10.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {149.0f,   1.0f,   1.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {  0.0f,  63.0f, 255.0f,   0.0f, -0.39f, -3.62f, 1.0f},
    {  0.0f,   0.0f,   0.0f, 255.0f,   0.0f,   0.0f, 0.0f},
}};

// clang-format on

}  // namespace seirinki::GDAT
