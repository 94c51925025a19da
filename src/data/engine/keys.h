#pragma once

#include <cstdint>

#include "data/table.h"

namespace seirinki {

/// The keys that a pad button stands for: at rest, and at the second step of an action.
struct PadKeys {
    std::int64_t keys;
    std::int64_t step_keys;
};

struct PictureSize {
    int width;
    int height;
};

namespace SYSDAT {

// Soft keys with these words go back.
extern const List<std::string_view> chkLabelTbl;
extern const List<std::string_view> chkLabelTbl2;

// The pad on the screen, counter-clockwise from the right: its keys, its pictures in `texture_tbl`.
extern const List<std::int64_t> padKeyTbl;
extern const List<int> key_img_tbl;
extern const List<std::string_view> texture_tbl;
extern const List<PictureSize> image_file_size;  ///< of the first eleven

extern const List<PadKeys> gpad_joy_tbl;  ///< by function of a pad button

// Brightness of a blinking cursor in percent, over and over.
extern const List<int> b_col_par_tbl;

// Nobody asks for these yet; each says what it is for.
extern const List<std::int64_t> key_def_tbl;  ///< keys that pick the rows of a list
extern const List<int> b_up_col_par_tbl;      ///< how a key glows that one should press

}  // namespace SYSDAT
}  // namespace seirinki
