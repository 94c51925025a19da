/*
 * Links maps to the saved shorts for their opened boxes, and content numbers to box images.
 */
#include "data/engine/treasure.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<BoxFlags> tboxHensuChgTbl{"tboxHensuChgTbl", {
    {32, 8, 552}, {25, 8, 553}, {27, 8, 1841}, {6, 8, 1842}, {21, 8, 1843}, {29, 8, 1844},
}};

// `end` is exclusive: content 65 uses images 49 and 50, but 66 uses 53 and 54.
constexpr List<BoxImages> itemTbxPicChangeTbl{"itemTbxPicChangeTbl", {
    {53, 54, 4001, 4002}, {49, 50, 4000, 4001}, {49, 50, 3000, 3001}, {49, 50, 2000, 2001},
    {49, 50, 0, 66}, {53, 54, 66, 321}, {53, 54, 321, 387},
}};

// clang-format on

}  // namespace seirinki::SYSDAT
