#pragma once

#include "data/table.h"

// Which patterns field characters, their balloons and portraits are made of. The patterns'
// rectangles come with the pictures (render/pattern_tables.h).

namespace seirinki {

/// How a field character is drawn.
struct ChrPtnData {
    static constexpr int kFixed = 0x8000;  ///< in `pattern`: always this cut of "chr_ptn"

    int ptn = 0;             ///< otherwise the row of "chr_ptn_tbl", by direction and step
    int img = 0;             ///< slot of its sheet
    bool isVecChr = false;   ///< looks the same from all sides
    bool has_sides = false;  ///< drawn looking to the left; mirrored to the right
};

/// Things of scenes have one pattern each, so many behind their own number, for which scripts have
/// ten bits.
constexpr int kFirstSceneThing = 277, kLastSceneThing = 1023, kPatternsBefore = 250;

/// By character image.
ChrPtnData drawn_as(int image);

/// Things of scenes that move by themselves: how far the pattern that shows in this frame stands
/// from the image's own; 0 for all others.
int pattern_on(int image, int frame);

/// Images that the game itself puts on the field.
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
    int second = -1;  ///< for every other moment; -1 for none
};

struct PortraitData {
    int pattern = 0;  ///< its first
    int character = 0;
    int x = 0, y = 0;  ///< correction of its place
};

struct FacePlace {
    int eyes_x = 0, eyes_y = 0, mouth_x = 0, mouth_y = 0;  ///< in dots of the portrait
};

struct FacePair {
    int eyes = 0, mouth = 0;
};

namespace SYSDAT {

extern const List<ChrPtnData> chr_ptn_idx_tbl;  ///< ask `drawn_as`
extern const List<Balloon> hukidasi_ptn_tbl;    ///< by kind of balloon
extern const List<int> fuki_ptn_ofs_y_tbl;      ///< by kind: moved down

extern const List<PortraitData> bup_num_tbl;  ///< by portrait number - 1
extern const List<int> bup_pos_tbl;           ///< x of the three places in a message
extern const List<int> stat_bup_start_tbl;    ///< first pattern, by character in the menus
extern const List<int> menu_bup_start_tbl;
extern const List<FacePlace> face_pos_tbl;  ///< by character
extern const List<FacePair> hyoujyou_set;

}  // namespace SYSDAT
}  // namespace seirinki
