#include "render/sprite_tables.h"

#include <algorithm>
#include <array>

namespace seirinki::SYSDAT {
namespace {
constexpr int kFixedPattern = ChrPtnData::kFixed;
}

// clang-format off

constexpr List<ChrPtnData> chr_ptn_idx_tbl{"chr_ptn_idx_tbl", {
    // image 0: no character
    {0, 0},
    // images 1 to 11: the party
    {139, 1}, {139, 1}, {140, 1}, {141, 1}, {142, 1}, {143, 1}, {144, 1}, {145, 1}, {146, 1},
    {147, 1}, {15, 1},
    // images 12 to 40: people
    {139, 13}, {140, 13}, {34, 13}, {35, 13}, {7, 13}, {8, 13}, {9, 13}, {10, 13}, {11, 13},
    {12, 13}, {13, 13}, {14, 13}, {15, 13}, {0, 18}, {1, 18}, {2, 18}, {3, 18}, {4, 18},
    {5, 18}, {6, 18}, {7, 18}, {8, 18}, {14, 18}, {9, 18}, {10, 18}, {11, 18}, {12, 18},
    {64, 18}, {65, 18},
    // images 41 and 42: ship and airship
    {66, 12}, {68, 12},
    // images 43 to 48: invisible objects
    {kFixedPattern + 192, 0}, {kFixedPattern + 193, 0}, {kFixedPattern + 194, 0}, {kFixedPattern + 195, 0},
    {kFixedPattern + 195, 0}, {kFixedPattern + 195, 0},
    // images 49 to 68: objects that look the same from all sides
    {kFixedPattern + 196, 12, true}, {kFixedPattern + 197, 12, true}, {kFixedPattern + 198, 12, true},
    {kFixedPattern + 199, 12, true}, {kFixedPattern + 200, 12, true}, {kFixedPattern + 201, 12, true},
    {75, 12, true}, {kFixedPattern + 229, 12, true}, {kFixedPattern + 334, 12, true},
    {kFixedPattern + 340, 12, true}, {kFixedPattern + 338, 12, true}, {kFixedPattern + 336, 12, true},
    {72, 12, true}, {kFixedPattern + 504, 12, true}, {kFixedPattern + 203, 12, true}, {86, 12, true},
    {71, 12, true}, {109, 12, true}, {110, 12, true}, {kFixedPattern + 523, 12, true},
    // images 69 to 80: other objects, except 71, 72 and 79, which are children
    {kFixedPattern + 501, 12}, {kFixedPattern + 496, 12}, {11, 20}, {12, 20},
    {kFixedPattern + 497, 12}, {kFixedPattern + 498, 12}, {kFixedPattern + 499, 12}, {kFixedPattern + 500, 12},
    {kFixedPattern + 502, 12}, {kFixedPattern + 503, 12}, {13, 20}, {kFixedPattern + 496, 12},
    // images 81 to 96: further people
    {0, 19}, {1, 19}, {2, 19}, {3, 19}, {4, 19}, {5, 19}, {6, 19}, {7, 19},
    {8, 19}, {9, 19}, {10, 19}, {11, 19}, {12, 19}, {13, 19}, {14, 19}, {15, 19},
    // images 97 to 133: people lying on the floor, sleeping, looking at the stars or kneeling; a
    // beast and a snow spirit
    {kFixedPattern + 280, 12, true}, {kFixedPattern + 281, 12, true}, {kFixedPattern + 282, 12, true},
    {kFixedPattern + 283, 12, true}, {kFixedPattern + 284, 12, true}, {kFixedPattern + 285, 12, true},
    {kFixedPattern + 286, 12, true}, {kFixedPattern + 287, 12, true}, {kFixedPattern + 288, 12, true},
    {kFixedPattern + 289, 12, true}, {kFixedPattern + 290, 12, true}, {kFixedPattern + 291, 12, true},
    {kFixedPattern + 292, 12, true}, {kFixedPattern + 293, 12, true}, {kFixedPattern + 294, 12, true},
    {kFixedPattern + 295, 12, true}, {kFixedPattern + 296, 12, true}, {kFixedPattern + 297, 12, true},
    {kFixedPattern + 299, 12, true}, {kFixedPattern + 299, 12, true}, {kFixedPattern + 300, 12, true},
    {kFixedPattern + 300, 12, true}, {kFixedPattern + 302, 12, true}, {kFixedPattern + 302, 12, true},
    {kFixedPattern + 304, 12, true}, {kFixedPattern + 305, 12, true}, {kFixedPattern + 306, 12, true},
    {kFixedPattern + 307, 12, true}, {kFixedPattern + 308, 12, true}, {kFixedPattern + 309, 12, true},
    {kFixedPattern + 310, 12, true}, {kFixedPattern + 311, 12, true}, {kFixedPattern + 312, 12, true},
    {kFixedPattern + 313, 12, true}, {kFixedPattern + 314, 12, true}, {kFixedPattern + 315, 12, true},
    {kFixedPattern + 316, 12, true},
    // images 134 to 141: a jumping girl, lamp light, steam, a post, two more people, windmill sails
    // and a mill wheel
    {189, 12, true}, {kFixedPattern + 320, 12, true}, {190, 12, true},
    {kFixedPattern + 324, 12, true}, {kFixedPattern + 325, 12, true}, {kFixedPattern + 326, 12, true},
    {187, 12, true}, {188, 12, true},
    // images 142 to 148: windmill sails at rest, ships, fires, a crab, a cart
    {kFixedPattern + 341, 12, true}, {kFixedPattern + 350, 12, true}, {kFixedPattern + 351, 12, true},
    {191, 12, true}, {192, 12, true}, {193, 12, true},
    {kFixedPattern + 359, 12, true},
    // images 149 to 161: blocks of ice, each with one letter
    {kFixedPattern + 360, 12, true}, {kFixedPattern + 361, 12, true}, {kFixedPattern + 362, 12, true},
    {kFixedPattern + 363, 12, true}, {kFixedPattern + 364, 12, true}, {kFixedPattern + 365, 12, true},
    {kFixedPattern + 366, 12, true}, {kFixedPattern + 367, 12, true}, {kFixedPattern + 368, 12, true},
    {kFixedPattern + 369, 12, true}, {kFixedPattern + 370, 12, true}, {kFixedPattern + 371, 12, true},
    {kFixedPattern + 372, 12, true},
    // images 162 to 170: a box of papers, boots, a wooden sword, the opponent エイネルギア, one
    // person asleep and one sitting, a tray, two more people asleep
    {kFixedPattern + 373, 12, true}, {kFixedPattern + 374, 12, true}, {kFixedPattern + 375, 12, true},
    {kFixedPattern + 376, 12, true}, {kFixedPattern + 377, 12, true}, {kFixedPattern + 378, 12, true},
    {kFixedPattern + 379, 12, true}, {kFixedPattern + 380, 12, true}, {kFixedPattern + 381, 12, true},
    // images 171 to 181: things worn over a character's clothes, from a hat to a blanket; image
    // 182: bent knees, which are drawn over a person who kneels
    {194, 12}, {195, 12}, {196, 12}, {197, 12}, {198, 12}, {199, 12}, {200, 12}, {201, 12},
    {202, 12}, {203, 12}, {204, 12}, {kFixedPattern + 415, 12, true},
    // images 183 to 190: things that characters carry or throw: snow, a letter, bread, a carrot, a
    // coin, a paper bird, soup, a small bird
    {kFixedPattern + 416, 12, true}, {kFixedPattern + 417, 12, true}, {kFixedPattern + 418, 12, true},
    {kFixedPattern + 419, 12, true}, {kFixedPattern + 420, 12, true}, {kFixedPattern + 421, 12, false, true},
    {kFixedPattern + 422, 12, true}, {206, 12, false, true},
    // images 191 to 201: wolf, gull, fish, serpent, iceberg, kite, stake, cage, a doll (awake,
    // asleep), a covered cart
    {kFixedPattern + 425, 12, false, true}, {207, 12, false, true}, {208, 12, false, true},
    {kFixedPattern + 430, 12, false, true}, {kFixedPattern + 431, 12, true}, {kFixedPattern + 432, 12, true},
    {kFixedPattern + 433, 12, true}, {kFixedPattern + 434, 12, true}, {kFixedPattern + 435, 12, true},
    {kFixedPattern + 436, 12, true}, {205, 12, false, true},
    // images 202 to 204: people carrying another person
    {kFixedPattern + 440, 12, true}, {kFixedPattern + 441, 12, true}, {kFixedPattern + 442, 12, true},
    // images 205 to 223: genies (awake, resting), their cores, a person in a mirror, cracks, a
    // glass door
    {kFixedPattern + 443, 12, true}, {kFixedPattern + 444, 12, true}, {kFixedPattern + 445, 12, true},
    {kFixedPattern + 446, 12, true}, {kFixedPattern + 447, 12, true}, {kFixedPattern + 448, 12, true},
    {kFixedPattern + 449, 12, true}, {kFixedPattern + 450, 12, true}, {kFixedPattern + 451, 12, true},
    {kFixedPattern + 452, 12, true}, {kFixedPattern + 453, 12, true}, {kFixedPattern + 454, 12, true},
    {kFixedPattern + 455, 12, true}, {kFixedPattern + 456, 12, true}, {kFixedPattern + 457, 12, true},
    {kFixedPattern + 458, 12, true}, {kFixedPattern + 459, 12, true}, {kFixedPattern + 460, 12, true},
    {kFixedPattern + 461, 12, true},
    // images 224 to 229: an extinguished torch; flags of two nations, in north, east and south wind
    {kFixedPattern + 462, 12, true}, {209, 12, true}, {210, 12, true}, {211, 12, true},
    {212, 12, true}, {213, 12, true},
    // images 230 to 238: slab, wave, bucket, the pan of a pair of scales, the beam of the scales,
    // an unused number, a mitten, a scarf, and a scarf that covers its wearer
    {kFixedPattern + 473, 12, true}, {kFixedPattern + 474, 12, true}, {kFixedPattern + 475, 12, true},
    {kFixedPattern + 476, 12, true}, {kFixedPattern + 477, 12, true}, {kFixedPattern + 478, 12, false, true},
    {kFixedPattern + 479, 12, true}, {kFixedPattern + 480, 12, true}, {kFixedPattern + 481, 12, true},
    // images 239 to 249: rivals and other named opponents; a shadow beast, a sprout
    {0, 20}, {1, 20}, {2, 20}, {3, 20}, {4, 20}, {5, 20}, {6, 20}, {7, 20}, {8, 20},
    {kFixedPattern + 482, 12, false, true}, {kFixedPattern + 483, 12, true},
    // images 250 to 254: two more children from the laboratory 西方研究所, awake and asleep, and
    // the shoe of a third child
    {9, 20}, {10, 20}, {kFixedPattern + 484, 12, true}, {kFixedPattern + 485, 12, true}, {kFixedPattern + 486, 12, true},
    // images 255 to 265: a desk, dough, wet footprints, a round ice window that looks like an open
    // eye, a mouse, the same window as a closed eye, a key, a bell, a carried child, a potato, a
    // broom
    {kFixedPattern + 487, 12, true}, {kFixedPattern + 488, 12, true}, {kFixedPattern + 489, 12, true},
    {kFixedPattern + 519, 12, true}, {kFixedPattern + 490, 12, true}, {kFixedPattern + 520, 12, true},
    {kFixedPattern + 491, 12, true}, {kFixedPattern + 492, 12, true}, {kFixedPattern + 493, 12, true},
    {kFixedPattern + 494, 12, true}, {kFixedPattern + 495, 12, true},
    // images 266 to 270: a table with bowls, a chair, dried meat, a button, a pillow
    {kFixedPattern + 521, 12, true}, {kFixedPattern + 522, 12, true}, {kFixedPattern + 508, 12, true},
    {kFixedPattern + 509, 12, true}, {kFixedPattern + 505, 12, true},
    // images 271 and 272: a gate and bars (side view)
    {kFixedPattern + 514, 12, true}, {kFixedPattern + 515, 12, true},
    // images 273 and 274: boots with two sleeping squirrels, a squirrel
    {kFixedPattern + 513, 12, true}, {kFixedPattern + 516, 12, true},
    // images 275 and 276: a cog with a face, the airship at rest
    {kFixedPattern + 506, 12, true}, {kFixedPattern + 507, 12, true},
}};

constexpr List<Balloon> hukidasi_ptn_tbl{"hukidasi_ptn_tbl", {
    {116}, {}, {113, 114}, {117}, {108}, {109}, {110},
    // balloons 7 to 18: heart, note, drop, tear, sleep, anger, star, idea, silence, flower, bowl,
    // wheel
    {173}, {174}, {175}, {176}, {177}, {178}, {179}, {180}, {181}, {182}, {183}, {193},
}};

constexpr List<int> fuki_ptn_ofs_y_tbl{"fuki_ptn_ofs_y_tbl", {0, 0, 4, 0, 0}};

constexpr List<PortraitData> bup_num_tbl{"bup_num_tbl", {
    {1139, 0, -20, 0}, {1193, 1, 30, 0}, {1247, 2, -20, 0}, {1301, 3, -20, 0}, {1355, 4, 0, 0},
    {1409, 5, -20, 0}, {1463, 6, 0, 0}, {1517, 7, -20, 0}, {1571, 8, -10, 0},
    {1625, 9, -60, 0}, {1679, 10, -10, 0}, {1681, 11, -20, 0}, {1683, 12, -20, 0},
    {1685, 13, 0, 0}, {1687, 14, 0, 0}, {1689, 15, 0, 0},
}};

constexpr List<int> bup_pos_tbl{"bup_pos_tbl", {480, 176, 911}};

constexpr List<int> stat_bup_start_tbl{"stat_bup_start_tbl", {
    1139, 1193, 1247, 1301, 1355, 1409, 1463, 1517, 1571, 1625, 1679, 1681, 1683, 1685, 1687,
}};

constexpr List<int> menu_bup_start_tbl{"menu_bup_start_tbl", {
    1088, 1089, 1080, 1091, 1092, 1088, 1088, 1088,
}};

constexpr List<FacePositions> face_pos_tbl{"face_pos_tbl", {
    {302, 155, 350, 249}, {242, 191, 286, 277}, {314, 163, 361, 255}, {296, 229, 339, 313},
    {284, 175, 330, 264}, {318, 195, 361, 280}, {272, 158, 319, 250}, {275, 198, 319, 284},
    {267, 169, 314, 260}, {343, 124, 392, 220}, {287, 143, 335, 237}, {292, 230, 336, 316},
    {292, 231, 336, 317}, {0, 0, 0, 0}, {0, 0, 0, 0},
}};

constexpr List<Expression> hyoujyou_set{"hyoujyou_set", {
    {0, 0}, {1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {16, 17}, {17, 6}, {37, 0},
}};

// clang-format on

}  // namespace seirinki::SYSDAT

namespace seirinki {

ChrPtnData character_sprite(int image) {
    if (image < kFirstSceneProp) return SYSDAT::chr_ptn_idx_tbl[image];
    constexpr int kPropSheet = 12;
    const int pattern = image + kPropPatternOffset;
    return {.ptn = ChrPtnData::kFixed | pattern, .img = kPropSheet, .isVecChr = true};
}

int animation_offset(int image, int frame) {
    // The sails of three windmills: `washing-sails`, `sewn-sails` and `fish-sails` in
    // content/pictures/set1_020.sheet. `image` is the image with the turning sails. The pattern
    // before the image's own shows the same sails at rest, and is the first frame of the animation.
    struct AnimatedSails {
        int image, picture_count, frames_per_picture;
    };
    constexpr std::array<AnimatedSails, 3> kSails{{{604, 3, 14}, {607, 3, 14}, {610, 2, 20}}};
    const auto* sails = std::ranges::find(kSails, image, &AnimatedSails::image);
    return sails == kSails.end() ? 0 : frame / sails->frames_per_picture % sails->picture_count - 1;
}

}  // namespace seirinki
