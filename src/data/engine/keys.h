#pragma once

#include <cstdint>

#include "data/table.h"

namespace seirinki {

/// The keys that a gamepad button triggers. These are usually `keys`, but `step_keys` if the screen
/// has called `icase_joy_act_req` with `type` 1 for this button.
struct PadKeys {
    std::int64_t keys;
    std::int64_t step_keys;
};

struct ImageSize {
    int width;
    int height;
};

namespace SYSDAT {

// Soft key labels that mean "back".
extern const List<std::string_view> chkLabelTbl;
extern const List<std::string_view> chkLabelTbl2;

// The buttons of the on-screen pad, counter-clockwise from the right: their keys, and their
// pictures in `texture_tbl`.
extern const List<std::int64_t> padKeyTbl;
extern const List<int> key_img_tbl;
extern const List<std::string_view> texture_tbl;
extern const List<ImageSize> image_file_size;  ///< sizes of the first eleven textures

/// Rows 0-3 are the directions, the others the functions that a button can have.
extern const List<PadKeys> gpad_joy_tbl;

// Brightness of a blinking cursor in percent, for each frame of a loop.
extern const List<int> b_col_par_tbl;

// Not used yet: everything below.
extern const List<std::int64_t> key_def_tbl;  ///< keys that pick the rows of a list
extern const List<int> b_up_col_par_tbl;      ///< brightness of a key that the player should press

}  // namespace SYSDAT
}  // namespace seirinki
