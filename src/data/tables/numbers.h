#pragma once

#include "data/table.h"

namespace seirinki {

struct NumberSize {
    int zoom;  ///< percent
    int advance;
};

/// A number font. `digit0` is the pattern of the digit 0. The next nine patterns are the digits
/// 1-9.
struct NumberFont {
    int zoom;
    int advance;
    int digit0;
    int plus;
    int minus;
};

struct GaugePatterns {
    int frame;
    int fill;
};

struct ColourF {
    float red;
    float green;
    float blue;
    float alpha;
};

namespace GDAT {

// Indexed by number font 0-9.
extern const List<NumberSize> num_size_tbl;  ///< for numbers without a tint
extern const List<NumberFont> num_size_tbl2;
extern const Table<int> miniNumOfsX;  ///< by digit: offset in pixels to the right

// By colour number: 0xRRGGBB. The first table is for the field, the second for battles.
extern const List<int> ptn_col_tbl;
extern const List<int> btl_ptn_col_tbl;
extern const List<ColourF> efe_color_tbl;  ///< colours of effects that scripts place

extern const List<GaugePatterns> gage_ptn;
/// Sine of 0-90 degrees, times 65536.
extern const List<int> sin90_tbl;

struct NumberGlyphs {
    int digit0;
    int plus;
    int minus;
};

// Not used yet: everything below.
/// Coloured digits, plus and minus signs of numbers in battles.
extern const List<NumberGlyphs> num_col_chg_tbl;
extern const List<NumberGlyphs> num_col_chg_tbl_L;  ///< the same for large numbers

}  // namespace GDAT
}  // namespace seirinki
