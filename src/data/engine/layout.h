#pragma once

// Positions and sizes for the lists and maps that the engine draws itself, in pixels of the 1136 x
// 640 screen. Zooms are in percent.
namespace seirinki {

struct ScrollLayoutData {
    int X_MAX;     ///< entries in a row
    int margin_y;  ///< distance from one row to the next
    int main_h;    ///< height of the list
};

struct WarpMenuLayoutData {
    int map_scale;  ///< zoom of the world map; at 100, the map is 395 pixels wide
};

struct ItemMenuLayoutData {
    ScrollLayoutData listData;
};

struct LayoutData {
    WarpMenuLayoutData warp;
    ItemMenuLayoutData item;
};

namespace SYSDAT {

inline constexpr LayoutData layout{
    .warp = {.map_scale = 200},
    .item = {.listData = {.X_MAX = 1, .margin_y = 56, .main_h = 392}},
};

}  // namespace SYSDAT
}  // namespace seirinki
