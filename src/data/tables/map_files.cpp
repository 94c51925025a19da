#include "data/tables/map_files.h"

namespace seirinki::GDAT {

// clang-format off

constexpr Table<std::string_view> map_ptn_file_tbl{"map_ptn_file_tbl", {
    {  // 0
        "w0_map_mp", "w0_map_1_mp", "w0_map_2_mp", "w0_map_st_mp", "", "w0_map_ms_mp",
        "w0_map_3_mp", "", "w0_map_4_mp", "", "", "", "",
    },
    {  // 1
        "m0_map00_cnv_mp", "m0_map00_1_cnv_mp", "m0_map00_2_cnv_mp", "m0_map00_st_mp",
        "m0_map00_wp_cnv_mp", "", "m0_map00_3_cnv_mp", "", "m0_map00_4_cnv_mp",
        "m0_map00_MLC_cnv_mp", "m0_map00_5_cnv_mp", "m0_map00_6_cnv_mp", "",
        "m0_map00_cnv_parts_mp", "m0_map00_1_cnv_parts_mp", "m0_map00_2_cnv_parts_mp",
        "m0_map00_4_cnv_parts_mp", "m0_map00_5_cnv_parts_mp", "m0_map00_6_cnv_parts_mp",
    },
    {  // 2
        "m0_map01_cnv_mp", "m0_map01_1_cnv_mp", "m0_map01_2_cnv_mp", "m0_map01_st_mp",
        "m0_map01_wp_cnv_mp", "", "m0_map01_3_cnv_mp", "", "m0_map01_4_cnv_mp",
        "m0_map01_MLC_cnv_mp", "m0_map01_5_cnv_mp", "m0_map01_6_cnv_mp", "",
        "m0_map01_cnv_parts_mp", "m0_map01_1_cnv_parts_mp", "m0_map01_2_cnv_parts_mp",
        "m0_map01_4_cnv_parts_mp",
    },
    {  // 3
        "m0_map02_cnv_mp", "m0_map02_1_cnv_mp", "m0_map02_2_cnv_mp", "m0_map02_st_mp",
        "m0_map02_wp_cnv_mp", "", "m0_map02_3_cnv_mp", "", "m0_map02_4_cnv_mp",
        "m0_map02_MLC_cnv_mp", "m0_map02_5_cnv_mp", "m0_map02_6_cnv_mp", "",
        "m0_map02_cnv_parts_mp", "m0_map02_1_cnv_parts_mp", "m0_map02_2_cnv_parts_mp",
        "m0_map02_4_cnv_parts_mp",
    },
    {  // 4
        "m0_map03_cnv_mp", "m0_map03_1_cnv_mp", "m0_map03_2_cnv_mp", "m0_map03_st_mp",
        "m0_map03_wp_cnv_mp", "", "m0_map03_3_cnv_mp", "", "m0_map03_4_cnv_mp",
        "m0_map03_MLC_cnv_mp", "m0_map03_5_cnv_mp", "m0_map03_6_cnv_mp", "",
        "m0_map03_cnv_parts_mp", "m0_map03_1_cnv_parts_mp", "m0_map03_2_cnv_parts_mp",
        "m0_map03_4_cnv_parts_mp",
    },
    {  // 5
        "m0_map04_cnv_mp", "m0_map04_1_cnv_mp", "m0_map04_2_cnv_mp", "m0_map04_st_mp",
        "m0_map04_wp_cnv_mp", "", "m0_map04_3_cnv_mp", "", "m0_map04_4_cnv_mp",
        "m0_map04_MLC_cnv_mp", "m0_map04_5_cnv_mp", "m0_map04_6_cnv_mp", "",
        "m0_map04_cnv_parts_mp", "m0_map04_1_cnv_parts_mp", "m0_map04_2_cnv_parts_mp",
        "m0_map04_4_cnv_parts_mp",
    },
    {  // 6
        "m0_map05_cnv_mp", "m0_map05_1_cnv_mp", "m0_map05_2_cnv_mp", "m0_map05_st_mp",
        "m0_map05_wp_cnv_mp", "", "m0_map05_3_cnv_mp", "", "m0_map05_4_cnv_mp",
        "m0_map05_MLC_cnv_mp", "m0_map05_5_cnv_mp", "m0_map05_6_cnv_mp", "",
        "m0_map05_cnv_parts_mp", "m0_map05_1_cnv_parts_mp", "m0_map05_2_cnv_parts_mp",
        "m0_map05_4_cnv_parts_mp",
    },
    {  // 7
        "m0_map06_cnv_mp", "m0_map06_1_cnv_mp", "m0_map06_2_cnv_mp", "m0_map06_st_mp",
        "m0_map06_wp_cnv_mp", "", "m0_map06_3_cnv_mp", "", "m0_map06_4_cnv_mp",
        "m0_map06_MLC_cnv_mp", "m0_map06_5_cnv_mp", "m0_map06_6_cnv_mp", "",
        "m0_map06_cnv_parts_mp", "m0_map06_1_cnv_parts_mp", "m0_map06_2_cnv_parts_mp",
        "m0_map06_4_cnv_parts_mp",
    },
    {  // 8
        "m1_map00_cnv_mp", "m1_map00_1_cnv_mp", "m1_map00_2_cnv_mp", "m1_map00_st_mp",
        "m1_map00_wp_cnv_mp", "", "m1_map00_3_cnv_mp", "", "m1_map00_4_cnv_mp",
        "m1_map00_MLC_cnv_mp", "m1_map00_5_cnv_mp", "m1_map00_6_cnv_mp", "",
        "m1_map00_cnv_parts_mp", "m1_map00_1_cnv_parts_mp", "m1_map00_2_cnv_parts_mp",
        "m1_map00_4_cnv_parts_mp",
    },
    {  // 9
        "m0_map07_cnv_mp", "m0_map07_1_cnv_mp", "m0_map07_2_cnv_mp", "m0_map07_st_mp",
        "m0_map07_wp_cnv_mp", "", "m0_map07_3_cnv_mp", "", "m0_map07_4_cnv_mp",
        "m0_map07_MLC_cnv_mp", "m0_map07_5_cnv_mp", "m0_map07_6_cnv_mp", "",
        "m0_map07_cnv_parts_mp", "m0_map07_1_cnv_parts_mp", "m0_map07_2_cnv_parts_mp",
        "m0_map07_4_cnv_parts_mp",
    },
    {  // 10
        "m1_map01_cnv_mp", "m1_map01_1_cnv_mp", "m1_map01_2_cnv_mp", "m1_map01_st_mp",
        "m1_map01_wp_cnv_mp", "", "m1_map01_3_cnv_mp", "", "m1_map01_4_cnv_mp",
        "m1_map01_MLC_cnv_mp", "m1_map01_5_cnv_mp", "m1_map01_6_cnv_mp", "",
        "m1_map01_cnv_parts_mp", "m1_map01_1_cnv_parts_mp", "m1_map01_2_cnv_parts_mp",
        "m1_map01_4_cnv_parts_mp",
    },
    {  // 11
        "m1_map02_cnv_mp", "m1_map02_1_cnv_mp", "m1_map02_2_cnv_mp", "m1_map02_st_mp",
        "m1_map02_wp_cnv_mp", "", "m1_map02_3_cnv_mp", "", "m1_map02_4_cnv_mp",
        "m1_map02_MLC_cnv_mp", "m1_map02_5_cnv_mp", "m1_map02_6_cnv_mp", "",
        "m1_map02_cnv_parts_mp", "m1_map02_1_cnv_parts_mp", "m1_map02_2_cnv_parts_mp",
        "m1_map02_4_cnv_parts_mp",
    },
    {  // 12
        "m1_map03_cnv_mp", "m1_map03_1_cnv_mp", "m1_map03_2_cnv_mp", "m1_map03_st_mp",
        "m1_map03_wp_cnv_mp", "", "m1_map03_3_cnv_mp", "", "m1_map03_4_cnv_mp",
        "m1_map03_MLC_cnv_mp", "m1_map03_5_cnv_mp", "m1_map03_6_cnv_mp", "",
        "m1_map03_cnv_parts_mp", "m1_map03_1_cnv_parts_mp", "m1_map03_2_cnv_parts_mp",
        "m1_map03_4_cnv_parts_mp",
    },
    {  // 13
        "k0_map00_cnv_mp", "k0_map00_1_cnv_mp", "k0_map00_2_cnv_mp", "k0_map00_st_mp",
        "k0_map00_wp_cnv_mp", "k0_map00_ms_cnv_mp", "k0_map00_3_cnv_mp", "", "k0_map00_4_cnv_mp",
        "k0_map00_MLC_cnv_mp", "k0_map00_5_cnv_mp", "k0_map00_6_cnv_mp", "",
        "k0_map00_cnv_parts_mp", "k0_map00_1_cnv_parts_mp", "k0_map00_2_cnv_parts_mp",
        "k0_map00_4_cnv_parts_mp", "k0_map00_5_cnv_parts_mp", "k0_map00_6_cnv_parts_mp",
    },
    {  // 14
        "d0_map00_cnv_mp", "d0_map00_1_cnv_mp", "d0_map00_2_cnv_mp", "d0_map00_st_mp",
        "d0_map00_wp_cnv_mp", "d0_map00_ms_cnv_mp", "d0_map00_3_cnv_mp", "", "d0_map00_4_cnv_mp",
        "d0_map00_MLC_cnv_mp", "d0_map00_5_cnv_mp", "d0_map00_6_cnv_mp", "",
        "d0_map00_cnv_parts_mp", "d0_map00_1_cnv_parts_mp", "d0_map00_2_cnv_parts_mp",
        "d0_map00_4_cnv_parts_mp", "d0_map00_5_cnv_parts_mp", "d0_map00_6_cnv_parts_mp",
    },
    {  // 15
        "s0_map00_cnv_mp", "s0_map00_1_cnv_mp", "s0_map00_2_cnv_mp", "s0_map00_st_mp",
        "s0_map00_wp_cnv_mp", "s0_map00_ms_cnv_mp", "s0_map00_3_cnv_mp", "", "s0_map00_4_cnv_mp",
        "s0_map00_MLC_cnv_mp", "s0_map00_5_cnv_mp", "s0_map00_6_cnv_mp", "",
        "s0_map00_cnv_parts_mp", "s0_map00_1_cnv_parts_mp", "s0_map00_2_cnv_parts_mp",
        "s0_map00_4_cnv_parts_mp", "s0_map00_5_cnv_parts_mp", "s0_map00_6_cnv_parts_mp",
    },
    {  // 16
        "j0_map00_cnv_mp", "j0_map00_1_cnv_mp", "j0_map00_2_cnv_mp", "j0_map00_st_mp",
        "j0_map00_wp_cnv_mp", "j0_map00_ms_cnv_mp", "j0_map00_3_cnv_mp", "", "j0_map00_4_cnv_mp",
        "j0_map00_MLC_cnv_mp", "j0_map00_5_cnv_mp", "j0_map00_6_cnv_mp", "",
        "j0_map00_cnv_parts_mp", "j0_map00_1_cnv_parts_mp", "j0_map00_2_cnv_parts_mp",
        "j0_map00_4_cnv_parts_mp", "j0_map00_5_cnv_parts_mp", "j0_map00_6_cnv_parts_mp",
    },
    {  // 17
        "a0_map00_cnv_mp", "a0_map00_1_cnv_mp", "a0_map00_2_cnv_mp", "a0_map00_st_mp",
        "a0_map00_wp_cnv_mp", "", "a0_map00_3_cnv_mp", "", "a0_map00_4_cnv_mp",
        "a0_map00_MLC_cnv_mp", "a0_map00_5_cnv_mp", "a0_map00_6_cnv_mp", "",
        "a0_map00_cnv_parts_mp", "a0_map00_1_cnv_parts_mp", "a0_map00_2_cnv_parts_mp",
        "a0_map00_4_cnv_parts_mp",
    },
    {  // 18
        "s0_map01_cnv_mp", "s0_map01_1_cnv_mp", "s0_map01_2_cnv_mp", "s0_map01_st_mp",
        "s0_map01_wp_cnv_mp", "s0_map01_ms_cnv_mp", "s0_map01_3_cnv_mp", "", "s0_map01_4_cnv_mp",
        "s0_map01_MLC_cnv_mp", "s0_map01_5_cnv_mp", "s0_map01_6_cnv_mp", "",
        "s0_map01_cnv_parts_mp", "s0_map01_1_cnv_parts_mp", "s0_map01_2_cnv_parts_mp",
        "s0_map01_4_cnv_parts_mp", "s0_map01_5_cnv_parts_mp", "s0_map01_6_cnv_parts_mp",
    },
    {  // 19
        "j0_map01_cnv_mp", "j0_map01_1_cnv_mp", "j0_map01_2_cnv_mp", "j0_map01_st_mp",
        "j0_map01_wp_cnv_mp", "j0_map01_ms_cnv_mp", "j0_map01_3_cnv_mp", "", "j0_map01_4_cnv_mp",
        "j0_map01_MLC_cnv_mp", "j0_map01_5_cnv_mp", "j0_map01_6_cnv_mp", "",
        "j0_map01_cnv_parts_mp", "j0_map01_1_cnv_parts_mp", "j0_map01_2_cnv_parts_mp",
        "j0_map01_4_cnv_parts_mp", "j0_map01_5_cnv_parts_mp", "j0_map01_6_cnv_parts_mp",
    },
    {  // 20
        "k0_map01_cnv_mp", "k0_map01_1_cnv_mp", "k0_map01_2_cnv_mp", "k0_map01_st_mp",
        "k0_map01_wp_cnv_mp", "k0_map01_ms_cnv_mp", "k0_map01_3_cnv_mp", "", "k0_map01_4_cnv_mp",
        "k0_map01_MLC_cnv_mp", "k0_map01_5_cnv_mp", "k0_map01_6_cnv_mp", "",
        "k0_map01_cnv_parts_mp", "k0_map01_1_cnv_parts_mp", "k0_map01_2_cnv_parts_mp",
        "k0_map01_4_cnv_parts_mp", "k0_map01_5_cnv_parts_mp", "k0_map01_6_cnv_parts_mp",
    },
    {  // 21
        "d0_map01_cnv_mp", "d0_map01_1_cnv_mp", "d0_map01_2_cnv_mp", "d0_map01_st_mp",
        "d0_map01_wp_cnv_mp", "d0_map01_ms_cnv_mp", "d0_map01_3_cnv_mp", "", "d0_map01_4_cnv_mp",
        "d0_map01_MLC_cnv_mp", "d0_map01_5_cnv_mp", "d0_map01_6_cnv_mp", "",
        "d0_map01_cnv_parts_mp", "d0_map01_1_cnv_parts_mp", "d0_map01_2_cnv_parts_mp",
        "d0_map01_4_cnv_parts_mp", "d0_map01_5_cnv_parts_mp", "d0_map01_6_cnv_parts_mp",
    },
    {  // 22
        "s0_map02_cnv_mp", "s0_map02_1_cnv_mp", "s0_map02_2_cnv_mp", "s0_map02_st_mp",
        "s0_map02_wp_cnv_mp", "s0_map02_ms_cnv_mp", "s0_map02_3_cnv_mp", "", "s0_map02_4_cnv_mp",
        "s0_map02_MLC_cnv_mp", "s0_map02_5_cnv_mp", "s0_map02_6_cnv_mp", "",
        "s0_map02_cnv_parts_mp", "s0_map02_1_cnv_parts_mp", "s0_map02_2_cnv_parts_mp",
        "s0_map02_4_cnv_parts_mp", "s0_map02_5_cnv_parts_mp", "s0_map02_6_cnv_parts_mp",
    },
    {  // 23
        "s0_map03_cnv_mp", "s0_map03_1_cnv_mp", "s0_map03_2_cnv_mp", "s0_map03_st_mp",
        "s0_map03_wp_cnv_mp", "s0_map03_ms_cnv_mp", "s0_map03_3_cnv_mp", "", "s0_map03_4_cnv_mp",
        "s0_map03_MLC_cnv_mp", "s0_map03_5_cnv_mp", "s0_map03_6_cnv_mp", "",
        "s0_map03_cnv_parts_mp", "s0_map03_1_cnv_parts_mp", "s0_map03_2_cnv_parts_mp",
        "s0_map03_4_cnv_parts_mp", "s0_map03_5_cnv_parts_mp", "s0_map03_6_cnv_parts_mp",
    },
    {  // 24
        "s0_map04_cnv_mp", "s0_map04_1_cnv_mp", "s0_map04_2_cnv_mp", "s0_map04_st_mp",
        "s0_map04_wp_cnv_mp", "s0_map04_ms_cnv_mp", "s0_map04_3_cnv_mp", "", "s0_map04_4_cnv_mp",
        "", "", "", "", "s0_map04_cnv_parts_mp", "s0_map04_1_cnv_parts_mp",
        "s0_map04_2_cnv_parts_mp", "s0_map04_4_cnv_parts_mp", "s0_map04_5_cnv_parts_mp",
        "s0_map04_6_cnv_parts_mp",
    },
    {  // 25
        "s0_map05_cnv_mp", "s0_map05_1_cnv_mp", "s0_map05_2_cnv_mp", "s0_map05_st_mp",
        "s0_map05_wp_cnv_mp", "s0_map05_ms_cnv_mp", "s0_map05_3_cnv_mp", "", "s0_map05_4_cnv_mp",
        "s0_map05_MLC_cnv_mp", "s0_map05_5_cnv_mp", "s0_map05_6_cnv_mp", "",
        "s0_map05_cnv_parts_mp", "s0_map05_1_cnv_parts_mp", "s0_map05_2_cnv_parts_mp",
        "s0_map05_4_cnv_parts_mp", "s0_map05_5_cnv_parts_mp", "s0_map05_6_cnv_parts_mp",
    },
    {  // 26
        "s0_map06_cnv_mp", "s0_map06_1_cnv_mp", "s0_map06_2_cnv_mp", "s0_map06_st_mp",
        "s0_map06_wp_cnv_mp", "s0_map06_ms_cnv_mp", "s0_map06_3_cnv_mp", "", "s0_map06_4_cnv_mp",
        "s0_map06_MLC_cnv_mp", "s0_map06_5_cnv_mp", "s0_map06_6_cnv_mp", "",
        "s0_map06_cnv_parts_mp", "s0_map06_1_cnv_parts_mp", "s0_map06_2_cnv_parts_mp",
        "s0_map06_4_cnv_parts_mp", "s0_map06_5_cnv_parts_mp", "s0_map06_6_cnv_parts_mp",
    },
    {  // 27
        "j0_map02_cnv_mp", "j0_map02_1_cnv_mp", "j0_map02_2_cnv_mp", "j0_map02_st_mp",
        "j0_map02_wp_cnv_mp", "j0_map02_ms_cnv_mp", "j0_map02_3_cnv_mp", "", "j0_map02_4_cnv_mp",
        "j0_map02_MLC_cnv_mp", "j0_map02_5_cnv_mp", "j0_map02_6_cnv_mp", "",
        "j0_map02_cnv_parts_mp", "j0_map02_1_cnv_parts_mp", "j0_map02_2_cnv_parts_mp",
        "j0_map02_4_cnv_parts_mp", "j0_map02_5_cnv_parts_mp", "j0_map02_6_cnv_parts_mp",
    },
    {  // 28
        "s0_map07_cnv_mp", "s0_map07_1_cnv_mp", "s0_map07_2_cnv_mp", "s0_map07_st_mp",
        "s0_map07_wp_cnv_mp", "s0_map07_ms_cnv_mp", "s0_map07_3_cnv_mp", "", "s0_map07_4_cnv_mp",
        "s0_map07_MLC_cnv_mp", "s0_map07_5_cnv_mp", "s0_map07_6_cnv_mp", "",
        "s0_map07_cnv_parts_mp", "s0_map07_1_cnv_parts_mp", "s0_map07_2_cnv_parts_mp",
        "s0_map07_4_cnv_parts_mp", "s0_map07_5_cnv_parts_mp", "s0_map07_6_cnv_parts_mp",
    },
    {  // 29
        "k0_map02_cnv_mp", "k0_map02_1_cnv_mp", "k0_map02_2_cnv_mp", "k0_map02_st_mp",
        "k0_map02_wp_cnv_mp", "k0_map02_ms_cnv_mp", "k0_map02_3_cnv_mp", "", "k0_map02_4_cnv_mp",
        "k0_map02_MLC_cnv_mp", "k0_map02_5_cnv_mp", "k0_map02_6_cnv_mp", "",
        "k0_map02_cnv_parts_mp", "k0_map02_1_cnv_parts_mp", "k0_map02_2_cnv_parts_mp",
        "k0_map02_4_cnv_parts_mp", "k0_map02_5_cnv_parts_mp", "k0_map02_6_cnv_parts_mp",
    },
    {  // 30
        "s0_map08_cnv_mp", "s0_map08_1_cnv_mp", "s0_map08_2_cnv_mp", "s0_map08_st_mp",
        "s0_map08_wp_cnv_mp", "s0_map08_ms_cnv_mp", "s0_map08_3_cnv_mp", "", "s0_map08_4_cnv_mp",
        "s0_map08_MLC_cnv_mp", "s0_map08_5_cnv_mp", "s0_map08_6_cnv_mp", "",
        "s0_map08_cnv_parts_mp", "s0_map08_1_cnv_parts_mp", "s0_map08_2_cnv_parts_mp",
        "s0_map08_4_cnv_parts_mp", "s0_map08_5_cnv_parts_mp", "s0_map08_6_cnv_parts_mp",
    },
    {  // 31
        "d0_map02_cnv_mp", "d0_map02_1_cnv_mp", "d0_map02_2_cnv_mp", "d0_map02_st_mp",
        "d0_map02_wp_cnv_mp", "d0_map02_ms_cnv_mp", "d0_map02_3_cnv_mp", "", "d0_map02_4_cnv_mp",
        "d0_map02_MLC_cnv_mp", "d0_map02_5_cnv_mp", "d0_map02_6_cnv_mp", "",
        "d0_map02_cnv_parts_mp", "d0_map02_1_cnv_parts_mp", "d0_map02_2_cnv_parts_mp",
        "d0_map02_4_cnv_parts_mp", "d0_map02_5_cnv_parts_mp", "d0_map02_6_cnv_parts_mp",
    },
    {  // 32
        "k0_map03_cnv_mp", "k0_map03_1_cnv_mp", "k0_map03_2_cnv_mp", "k0_map03_st_mp",
        "k0_map03_wp_cnv_mp", "k0_map03_ms_cnv_mp", "k0_map03_3_cnv_mp", "", "k0_map03_4_cnv_mp",
        "k0_map03_MLC_cnv_mp", "k0_map03_5_cnv_mp", "k0_map03_6_cnv_mp", "",
        "k0_map03_cnv_parts_mp", "k0_map03_1_cnv_parts_mp", "k0_map03_2_cnv_parts_mp",
        "k0_map03_4_cnv_parts_mp", "k0_map03_5_cnv_parts_mp", "k0_map03_6_cnv_parts_mp",
    },
    {  // 33
        "j0_map03_cnv_mp", "j0_map03_1_cnv_mp", "j0_map03_2_cnv_mp", "j0_map03_st_mp",
        "j0_map03_wp_cnv_mp", "j0_map03_ms_cnv_mp", "j0_map03_3_cnv_mp", "", "j0_map03_4_cnv_mp",
        "j0_map03_MLC_cnv_mp", "j0_map03_5_cnv_mp", "j0_map03_6_cnv_mp", "",
        "j0_map03_cnv_parts_mp", "j0_map03_1_cnv_parts_mp", "j0_map03_2_cnv_parts_mp",
        "j0_map03_4_cnv_parts_mp", "j0_map03_5_cnv_parts_mp", "j0_map03_6_cnv_parts_mp",
    },
    {  // 34
        "m0_map08_cnv_mp", "m0_map08_1_cnv_mp", "m0_map08_2_cnv_mp", "m0_map08_st_mp",
        "m0_map08_wp_cnv_mp", "", "m0_map08_3_cnv_mp", "", "m0_map08_4_cnv_mp",
        "m0_map08_MLC_cnv_mp", "m0_map08_5_cnv_mp", "m0_map08_6_cnv_mp", "",
        "m0_map08_cnv_parts_mp", "m0_map08_1_cnv_parts_mp", "m0_map08_2_cnv_parts_mp",
        "m0_map08_4_cnv_parts_mp",
    },
}};

constexpr List<MapSheets> map_atr_file_table{"map_atr_file_table", {
    {"w0_map_cel_mp", "w0_map_png", "w0_mapk_png", "set_026", ""},  // 0
    {"m0_map00_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini1", ""},  // 1
    {"m0_map01_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini2", ""},  // 2
    {"m0_map02_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini3", ""},  // 3
    {"m0_map03_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini4", ""},  // 4
    {"m0_map04_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini5", ""},  // 5
    {"m0_map05_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini6", ""},  // 6
    {"m0_map06_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini7", ""},  // 7
    {"m1_map00_cel_cnv_mp", "m1_map_png", "m1_mapk_png", "map_mini8", ""},  // 8
    {"m0_map07_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini9", ""},  // 9
    {"m1_map01_cel_cnv_mp", "m1_map_png", "m1_mapk_png", "map_mini10", ""},  // 10
    {"m1_map02_cel_cnv_mp", "m1_map_png", "m1_mapk_png", "map_mini11", ""},  // 11
    {"m1_map03_cel_cnv_mp", "m1_map_png", "m1_mapk_png", "map_mini12", ""},  // 12
    {"k0_map00_cel_cnv_mp", "k0_map_png", "k0_mapk_png", "map_mini13", ""},  // 13
    {"d0_map00_cel_cnv_mp", "d0_map_png", "d0_mapk_png", "map_mini14", ""},  // 14
    {"s0_map00_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini16", ""},  // 15
    {"j0_map00_cel_cnv_mp", "j0_map_png", "j0_mapk_png", "map_mini17", ""},  // 16
    {"a0_map00_cel_cnv_mp", "a0_map_png", "a0_mapk_png", "map_mini19", ""},  // 17
    {"s0_map01_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini21", ""},  // 18
    {"j0_map01_cel_cnv_mp", "j0_map_png", "j0_mapk_png", "map_mini22", ""},  // 19
    {"k0_map01_cel_cnv_mp", "k0_map_png", "k0_mapk_png", "map_mini24", ""},  // 20
    {"d0_map01_cel_cnv_mp", "d0_map_png", "d0_mapk_png", "map_mini25", ""},  // 21
    {"s0_map02_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini27", ""},  // 22
    {"s0_map03_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini28", ""},  // 23
    {"s0_map04_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini29", ""},  // 24
    {"s0_map05_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini30", ""},  // 25
    {"s0_map06_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini31", ""},  // 26
    {"j0_map02_cel_cnv_mp", "j0_map_png", "j0_mapk_png", "map_mini32", ""},  // 27
    {"s0_map07_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini35", ""},  // 28
    {"k0_map02_cel_cnv_mp", "k0_map_png", "k0_mapk_png", "map_mini36", ""},  // 29
    {"s0_map08_cel_cnv_mp", "s0_map_png", "s0_mapk_png", "map_mini37", ""},  // 30
    {"d0_map02_cel_cnv_mp", "d0_map_png", "d0_mapk_png", "map_mini38", ""},  // 31
    {"k0_map03_cel_cnv_mp", "k0_map_png", "k0_mapk_png", "map_mini39", ""},  // 32
    {"j0_map03_cel_cnv_mp", "j0_map_png", "j0_mapk_png", "map_mini40", ""},  // 33
    {"m0_map08_cel_cnv_mp", "m0_map_png", "m0_mapk_png", "map_mini42", ""},  // 34
}};

constexpr Table<std::string_view> map_png_name_tbl{"map_png_name_tbl", {
    {"w0_map_png"},
    {"a0_map_png"},
    {"d0_map_png"},
    {"j0_map_png"},
    {"k0_map_png"},
    {"m0_map_png"},
    {"m1_map_png"},
    {"s0_map_png"},
}};

constexpr Table<int> map_png_chg_tbl{"map_png_chg_tbl", {{-1}}};

constexpr Table<int> mapLoadFileChgTbl{"mapLoadFileChgTbl", {}};

constexpr List<int> map_null_parts_idx_tbl{"map_null_parts_idx_tbl", {
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 0,
}};

constexpr Table<int> writeMapScrlStopTbl{"writeMapScrlStopTbl", {{-1, 0}}};

constexpr List<int> scrFileNumTable{"scrFileNumTable", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25,
    26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43,
}};

constexpr List<ScriptFileChange> scrChgData{"scrChgData", {}};

// clang-format on

}  // namespace seirinki::GDAT
