/*
 * Maps soft key labels, the on-screen pad and gamepad buttons to key bits, and supplies the pad's
 * pictures and the brightness of blinking elements. The pad tables run in parallel: one index
 * selects both the key bits and, through `key_img_tbl`, a texture.
 */
#include "data/engine/keys.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<std::string_view> chkLabelTbl{"chkLabelTbl", {"戻る", "キャンセル", "BACK"}};
constexpr List<std::string_view> chkLabelTbl2{"chkLabelTbl2", {"戻る", "BACK"}};

// A diagonal combines the bits of its two neighbours: right is 64 and up is 1, so up-right is 65.
constexpr List<std::int64_t> padKeyTbl{"padKeyTbl", {64, 65, 1, 129, 128, 136, 8, 72}};
// Entry 1, up-right, is 7, which is `key_right_up` in `texture_tbl`; reordering the textures would
// break these numbers.
constexpr List<int> key_img_tbl{"key_img_tbl", {3, 7, 4, 9, 5, 10, 6, 8}};

constexpr List<std::string_view> texture_tbl{"texture_tbl", {
    "sousa_button", "sousa_button_push", "sousa_key", "key_right", "key_up", "key_left", "key_down",
    "key_right_up", "key_right_down", "key_left_up", "key_left_down", "default_1", "default_2",
}};

constexpr List<ImageSize> image_file_size{"image_file_size", {
    {128, 128}, {128, 128}, {256, 256}, {256, 256}, {256, 256}, {256, 256}, {256, 256}, {256, 256},
    {256, 256}, {256, 256}, {256, 256},
}};

// The directions run up, right, down, left here, unlike in `padKeyTbl`. The shifts need 1LL,
// because bit 39 doesn't fit into an int.
constexpr List<PadKeys> gpad_joy_tbl{"gpad_joy_tbl", {
    {1, 0}, {64, 0}, {8, 0}, {128, 0}, {2048, 0}, {-2, 0}, {0, 0}, {512, 512},
    {1LL << 39, 1LL << 27}, {16384, 1LL << 27}, {32768, 0},
}};

// Falls from 99 to 51 and rises again in 22 frames; the -1 is an end mark, not a brightness.
constexpr List<int> b_col_par_tbl{"b_col_par_tbl", {
    99, 95, 90, 85, 80, 75, 70, 65, 60, 55, 51, 51, 55, 60, 65, 70, 75, 80, 85, 90, 95, 99, -1,
}};
constexpr List<std::int64_t> key_def_tbl{"key_def_tbl", {
    1LL << 14, 1LL << 15, 1LL << 16, 1LL << 17, 1LL << 18, 1LL << 19,
    1LL << 20, 1LL << 21, 1LL << 22, 1LL << 23, 1LL << 24, 1LL << 25,
    1LL << 26, 1LL << 27, 1LL << 28, 1LL << 29, 1LL << 30, 1LL << 31,
}};

constexpr List<int> b_up_col_par_tbl{"b_up_col_par_tbl", {
    51, 55, 60, 65, 70, 75, 80, 85, 90, 95, 99, -1,
}};

// clang-format on

}  // namespace seirinki::SYSDAT
