#pragma once

#include "data/table.h"

// Tables of the patterns for field characters, speech balloons and portraits. The rectangles of the
// patterns are in render/pattern_tables.h.

namespace seirinki {

/// How a field character is drawn.
struct ChrPtnData {
    /// Flag in `ptn` for characters that always look the same. The other bits are then the row of
    /// "chr_ptn".
    static constexpr int kFixed = 0x8000;

    /// Without `kFixed`: the row of "chr_ptn_tbl", which lists a pattern for each direction and
    /// step.
    int ptn = 0;
    int img = 0;                ///< image slot of the character's sheet
    bool isVecChr = false;      ///< looks the same from all sides
    bool is_side_view = false;  ///< the sprite faces left and is mirrored to face right
};

/// Character images from 277 are props for scenes. Each prop has one pattern, in row (image number
/// + `kPropPatternOffset`) of "chr_ptn". The last number is 1023, because scripts store it in ten
/// bits.
constexpr int kFirstSceneProp = 277, kLastSceneProp = 1023, kPropPatternOffset = 250;

/// Returns how the character image with this number is drawn.
ChrPtnData character_sprite(int image);

/// For animated props, returns the offset from the image's own pattern to the pattern for this
/// frame. Returns 0 for all other images.
int animation_offset(int image, int frame);

/// Character images that are used directly by the code.
namespace image {
enum : int {
    first_hero = 2,
    ship = 41,
    airship = 42,
    fine_box = 49,
    open_fine_box = 50,
    plain_box = 53,
    open_plain_box = 54,
    switch_off = 55,
    switch_on = 56,
    light_ring = 434
};
}

struct Balloon {
    int pattern = -1;
    int second_pattern = -1;  ///< alternates with the first; -1 = none
};

struct PortraitData {
    int pattern = 0;  ///< the portrait's first pattern
    int character = 0;
    int x = 0, y = 0;  ///< offset of the portrait
};

struct FacePositions {
    /// Positions of the eyes and the mouth in the portrait, in pixels.
    int eyes_x = 0, eyes_y = 0, mouth_x = 0, mouth_y = 0;
};

struct Expression {
    int eyes = 0, mouth = 0;
};

namespace SYSDAT {

extern const List<ChrPtnData> chr_ptn_idx_tbl;  ///< read it through `character_sprite`
extern const List<Balloon> hukidasi_ptn_tbl;    ///< indexed by the kind of balloon
/// The marker that pops up above a character when the player comes near is animated. This table has
/// the number of pixels by which each picture of the animation is moved up.
extern const List<int> fuki_ptn_ofs_y_tbl;

extern const List<PortraitData> bup_num_tbl;  ///< indexed by portrait number - 1
extern const List<int> bup_pos_tbl;           ///< x positions of the three portraits in a message
/// The first pattern of a portrait in the menus, indexed by character. Not used yet.
extern const List<int> stat_bup_start_tbl;
extern const List<int> menu_bup_start_tbl;      ///< not used yet
extern const List<FacePositions> face_pos_tbl;  ///< indexed by character
extern const List<Expression> hyoujyou_set;     ///< not used yet

}  // namespace SYSDAT
}  // namespace seirinki
