#pragma once

#include "data/table.h"

// Which patterns field characters, their balloons and portraits are made of. The patterns'
// rectangles come with the pictures (render/pattern_tables.h).

namespace seirinki {

/// How a field character is drawn.
struct ChrPtnData {
    /// Set in `ptn` when the character always looks the same: the other bits are its row of
    /// "chr_ptn".
    static constexpr int kFixed = 0x8000;

    /// Without `kFixed` the row of "chr_ptn_tbl", which has a pattern for each direction and step.
    int ptn = 0;
    int img = 0;             ///< image slot of the character's sheet
    bool isVecChr = false;   ///< looks the same from all sides
    bool has_sides = false;  ///< drawn looking to the left; mirrored to the right
};

/// Props of scenes are the character images from 277 on. Each has one pattern, whose row of
/// "chr_ptn" is the image's number plus `kPatternsBefore`. Scripts have ten bits for the number,
/// hence the limit.
constexpr int kFirstSceneThing = 277, kLastSceneThing = 1023, kPatternsBefore = 250;

/// How the character image with this number is drawn.
ChrPtnData drawn_as(int image);

/// Returns how far the pattern that shows in this frame is from the image's own one, for props that
/// move by themselves; 0 for all other images.
int pattern_on(int image, int frame);

/// Character images that the code itself puts on the field.
namespace image {
enum : int {
    first_hero = 2,
    ship = 41,
    airship = 42,
    fine_box = 49,
    plain_box = 53,
    light_ring = 434
};
}

struct Balloon {
    int pattern = -1;
    int second = -1;  ///< takes turns with the first; -1 for none
};

struct PortraitData {
    int pattern = 0;  ///< the portrait's first pattern
    int character = 0;
    int x = 0, y = 0;  ///< correction of the portrait's position
};

struct FacePlace {
    /// Positions in dots of the portrait.
    int eyes_x = 0, eyes_y = 0, mouth_x = 0, mouth_y = 0;
};

struct FacePair {
    int eyes = 0, mouth = 0;
};

namespace SYSDAT {

extern const List<ChrPtnData> chr_ptn_idx_tbl;  ///< read it through `drawn_as`
extern const List<Balloon> hukidasi_ptn_tbl;    ///< by kind of balloon
extern const List<int> fuki_ptn_ofs_y_tbl;      ///< by notice picture: dots it is drawn higher

extern const List<PortraitData> bup_num_tbl;  ///< by portrait number - 1
extern const List<int> bup_pos_tbl;           ///< x of a message's three portrait places
extern const List<int> stat_bup_start_tbl;    ///< first portrait pattern in the menus, by character
extern const List<int> menu_bup_start_tbl;
extern const List<FacePlace> face_pos_tbl;  ///< by character
extern const List<FacePair> hyoujyou_set;

}  // namespace SYSDAT
}  // namespace seirinki
