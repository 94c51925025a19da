#include "render/sprite_tables.h"

#include <algorithm>
#include <array>

namespace seirinki::SYSDAT {
namespace {
constexpr int kFixed = ChrPtnData::kFixed;
}

// clang-format off

constexpr List<ChrPtnData> chr_ptn_idx_tbl{"chr_ptn_idx_tbl", {
    // nobody
    {0, 0},
    // the party (1 to 11)
    {139, 1}, {139, 1}, {140, 1}, {141, 1}, {142, 1}, {143, 1}, {144, 1}, {145, 1}, {146, 1},
    {147, 1}, {15, 1},
    // people (12 to 40)
    {139, 13}, {140, 13}, {34, 13}, {35, 13}, {7, 13}, {8, 13}, {9, 13}, {10, 13}, {11, 13},
    {12, 13}, {13, 13}, {14, 13}, {15, 13}, {0, 18}, {1, 18}, {2, 18}, {3, 18}, {4, 18},
    {5, 18}, {6, 18}, {7, 18}, {8, 18}, {14, 18}, {9, 18}, {10, 18}, {11, 18}, {12, 18},
    {64, 18}, {65, 18},
    // ship and airship
    {66, 12}, {68, 12},
    // unseen things
    {kFixed + 192, 0}, {kFixed + 193, 0}, {kFixed + 194, 0}, {kFixed + 195, 0},
    {kFixed + 195, 0}, {kFixed + 195, 0},
    // things that look the same from all sides (49 to 68)
    {kFixed + 196, 12, true}, {kFixed + 197, 12, true}, {kFixed + 198, 12, true},
    {kFixed + 199, 12, true}, {kFixed + 200, 12, true}, {kFixed + 201, 12, true},
    {75, 12, true}, {kFixed + 229, 12, true}, {kFixed + 334, 12, true},
    {kFixed + 340, 12, true}, {kFixed + 338, 12, true}, {kFixed + 336, 12, true},
    {72, 12, true}, {kFixed + 504, 12, true}, {kFixed + 203, 12, true}, {86, 12, true},
    {71, 12, true}, {109, 12, true}, {110, 12, true}, {kFixed + 523, 12, true},
    // other things; more children (71, 72, 79)
    {kFixed + 501, 12}, {kFixed + 496, 12}, {11, 20}, {12, 20},
    {kFixed + 497, 12}, {kFixed + 498, 12}, {kFixed + 499, 12}, {kFixed + 500, 12},
    {kFixed + 502, 12}, {kFixed + 503, 12}, {13, 20}, {kFixed + 496, 12},
    // further people (81 to 96)
    {0, 19}, {1, 19}, {2, 19}, {3, 19}, {4, 19}, {5, 19}, {6, 19}, {7, 19},
    {8, 19}, {9, 19}, {10, 19}, {11, 19}, {12, 19}, {13, 19}, {14, 19}, {15, 19},
    // people on the floor, asleep, looking at the stars, kneeling, a beast and a spirit of snow (97 to 133)
    {kFixed + 280, 12, true}, {kFixed + 281, 12, true}, {kFixed + 282, 12, true},
    {kFixed + 283, 12, true}, {kFixed + 284, 12, true}, {kFixed + 285, 12, true},
    {kFixed + 286, 12, true}, {kFixed + 287, 12, true}, {kFixed + 288, 12, true},
    {kFixed + 289, 12, true}, {kFixed + 290, 12, true}, {kFixed + 291, 12, true},
    {kFixed + 292, 12, true}, {kFixed + 293, 12, true}, {kFixed + 294, 12, true},
    {kFixed + 295, 12, true}, {kFixed + 296, 12, true}, {kFixed + 297, 12, true},
    {kFixed + 299, 12, true}, {kFixed + 299, 12, true}, {kFixed + 300, 12, true},
    {kFixed + 300, 12, true}, {kFixed + 302, 12, true}, {kFixed + 302, 12, true},
    {kFixed + 304, 12, true}, {kFixed + 305, 12, true}, {kFixed + 306, 12, true},
    {kFixed + 307, 12, true}, {kFixed + 308, 12, true}, {kFixed + 309, 12, true},
    {kFixed + 310, 12, true}, {kFixed + 311, 12, true}, {kFixed + 312, 12, true},
    {kFixed + 313, 12, true}, {kFixed + 314, 12, true}, {kFixed + 315, 12, true},
    {kFixed + 316, 12, true},
    // a girl who jumps, lamp light, steam, a post, two more people, sails and wheel of mills (134 to 141)
    {189, 12, true}, {kFixed + 320, 12, true}, {190, 12, true},
    {kFixed + 324, 12, true}, {kFixed + 325, 12, true}, {kFixed + 326, 12, true},
    {187, 12, true}, {188, 12, true},
    // sails that stand still, ships, fires, a crab, a cart (142 to 148)
    {kFixed + 341, 12, true}, {kFixed + 350, 12, true}, {kFixed + 351, 12, true},
    {191, 12, true}, {192, 12, true}, {193, 12, true},
    {kFixed + 359, 12, true},
    // letters that have frozen (149 to 161)
    {kFixed + 360, 12, true}, {kFixed + 361, 12, true}, {kFixed + 362, 12, true},
    {kFixed + 363, 12, true}, {kFixed + 364, 12, true}, {kFixed + 365, 12, true},
    {kFixed + 366, 12, true}, {kFixed + 367, 12, true}, {kFixed + 368, 12, true},
    {kFixed + 369, 12, true}, {kFixed + 370, 12, true}, {kFixed + 371, 12, true},
    {kFixed + 372, 12, true},
    // a box of papers, boots, a wooden sword, エイネルギア, two who are at rest, a tray, two
    // asleep (162 to 170)
    {kFixed + 373, 12, true}, {kFixed + 374, 12, true}, {kFixed + 375, 12, true},
    {kFixed + 376, 12, true}, {kFixed + 377, 12, true}, {kFixed + 378, 12, true},
    {kFixed + 379, 12, true}, {kFixed + 380, 12, true}, {kFixed + 381, 12, true},
    // what people wear over their clothes, from a hat to a blanket; folded knees (171 to 182)
    {194, 12}, {195, 12}, {196, 12}, {197, 12}, {198, 12}, {199, 12}, {200, 12}, {201, 12},
    {202, 12}, {203, 12}, {204, 12}, {kFixed + 415, 12, true},
    // what they carry and throw: snow, a letter, bread, a carrot, a coin, a paper bird, soup, a
    // small bird (183 to 190)
    {kFixed + 416, 12, true}, {kFixed + 417, 12, true}, {kFixed + 418, 12, true},
    {kFixed + 419, 12, true}, {kFixed + 420, 12, true}, {kFixed + 421, 12, false, true},
    {kFixed + 422, 12, true}, {206, 12, false, true},
    // wolf, gull, fish, serpent, iceberg, kite, stake, cage, a doll awake and asleep, a covered cart
    // (191 to 201)
    {kFixed + 425, 12, false, true}, {207, 12, false, true}, {208, 12, false, true},
    {kFixed + 430, 12, false, true}, {kFixed + 431, 12, true}, {kFixed + 432, 12, true},
    {kFixed + 433, 12, true}, {kFixed + 434, 12, true}, {kFixed + 435, 12, true},
    {kFixed + 436, 12, true}, {205, 12, false, true},
    // who carries somebody (202 to 204)
    {kFixed + 440, 12, true}, {kFixed + 441, 12, true}, {kFixed + 442, 12, true},
    // genies awake and at rest, their cores, somebody in a mirror, cracks, a door of glass (205 to 223)
    {kFixed + 443, 12, true}, {kFixed + 444, 12, true}, {kFixed + 445, 12, true},
    {kFixed + 446, 12, true}, {kFixed + 447, 12, true}, {kFixed + 448, 12, true},
    {kFixed + 449, 12, true}, {kFixed + 450, 12, true}, {kFixed + 451, 12, true},
    {kFixed + 452, 12, true}, {kFixed + 453, 12, true}, {kFixed + 454, 12, true},
    {kFixed + 455, 12, true}, {kFixed + 456, 12, true}, {kFixed + 457, 12, true},
    {kFixed + 458, 12, true}, {kFixed + 459, 12, true}, {kFixed + 460, 12, true},
    {kFixed + 461, 12, true},
    // a torch that is out; flags: of two nations, in winds from the north, the east and the south (224 to 229)
    {kFixed + 462, 12, true}, {209, 12, true}, {210, 12, true}, {211, 12, true},
    {212, 12, true}, {213, 12, true},
    // slab, wave, bucket, a pan, a beam that hangs level and one that doesn't, a mitten, a scarf
    // and who is buried in it (230 to 238)
    {kFixed + 473, 12, true}, {kFixed + 474, 12, true}, {kFixed + 475, 12, true},
    {kFixed + 476, 12, true}, {kFixed + 477, 12, true}, {kFixed + 478, 12, false, true},
    {kFixed + 479, 12, true}, {kFixed + 480, 12, true}, {kFixed + 481, 12, true},
    // rivals, and others whom one fights by name; a beast of shadow, a sprout (239 to 249)
    {0, 20}, {1, 20}, {2, 20}, {3, 20}, {4, 20}, {5, 20}, {6, 20}, {7, 20}, {8, 20},
    {kFixed + 482, 12, false, true}, {kFixed + 483, 12, true},
    // two more children of 西方研究所, awake and asleep, and the shoe of a third (250 to 254)
    {9, 20}, {10, 20}, {kFixed + 484, 12, true}, {kFixed + 485, 12, true}, {kFixed + 486, 12, true},
    // a desk, dough, wet steps, a window in the ice that looks back, a mouse, the window shut; key,
    // bell, a child in arms, a potato, a broom (255 to 265)
    {kFixed + 487, 12, true}, {kFixed + 488, 12, true}, {kFixed + 489, 12, true},
    {kFixed + 519, 12, true}, {kFixed + 490, 12, true}, {kFixed + 520, 12, true},
    {kFixed + 491, 12, true}, {kFixed + 492, 12, true}, {kFixed + 493, 12, true},
    {kFixed + 494, 12, true}, {kFixed + 495, 12, true},
    // a table with bowls, a chair, dried meat, a button, a pillow (266 to 270)
    {kFixed + 521, 12, true}, {kFixed + 522, 12, true}, {kFixed + 508, 12, true},
    {kFixed + 509, 12, true}, {kFixed + 505, 12, true},
    // a gate and bars, seen from the side (271, 272)
    {kFixed + 514, 12, true}, {kFixed + 515, 12, true},
    // boots in which two squirrels sleep; a squirrel (273, 274)
    {kFixed + 513, 12, true}, {kFixed + 516, 12, true},
    // a cog with a face, the airship at rest (275, 276)
    {kFixed + 506, 12, true}, {kFixed + 507, 12, true},
}};

constexpr List<Balloon> hukidasi_ptn_tbl{"hukidasi_ptn_tbl", {
    {116}, {}, {113, 114}, {117}, {108}, {109}, {110},
    // heart, note, drop, tear, sleep, anger, star, idea, silence, flower, bowl, wheel (7 to 18)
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

constexpr List<FacePlace> face_pos_tbl{"face_pos_tbl", {
    {302, 155, 350, 249}, {242, 191, 286, 277}, {314, 163, 361, 255}, {296, 229, 339, 313},
    {284, 175, 330, 264}, {318, 195, 361, 280}, {272, 158, 319, 250}, {275, 198, 319, 284},
    {267, 169, 314, 260}, {343, 124, 392, 220}, {287, 143, 335, 237}, {292, 230, 336, 316},
    {292, 231, 336, 317}, {0, 0, 0, 0}, {0, 0, 0, 0},
}};

constexpr List<FacePair> hyoujyou_set{"hyoujyou_set", {
    {0, 0}, {1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {16, 17}, {17, 6}, {37, 0},
}};

// clang-format on

}  // namespace seirinki::SYSDAT

namespace seirinki {

ChrPtnData drawn_as(int image) {
    constexpr int kSheet = 12;
    if (image < kFirstSceneThing) return SYSDAT::chr_ptn_idx_tbl[image];
    return {ChrPtnData::kFixed + image + kPatternsBefore, kSheet, true};
}

int pattern_on(int image, int frame) {
    // `washing-sails-turning`, `sewn-…` and `fish-…`: in the sheet of things each stands behind the
    // sails at rest, which are the first picture of its turn.
    struct Turning {
        int image, pictures, frames;
    };
    constexpr std::array<Turning, 3> kSails{{{604, 3, 14}, {607, 3, 14}, {610, 2, 20}}};
    const auto* sails = std::ranges::find(kSails, image, &Turning::image);
    return sails == kSails.end() ? 0 : frame / sails->frames % sails->pictures - 1;
}

}  // namespace seirinki
