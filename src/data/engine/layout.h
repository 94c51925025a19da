#pragma once

#include "data/engine/spot.h"

// Where the engine's own drawing puts its things, in pixels of the 1136 x 640 screen. Places are
// counted from a corner or a point that the drawing code knows; zooms are percent.
namespace seirinki {

struct ScrollLayoutData {
    int X_MAX;     ///< entries in a row
    int margin_y;  ///< from one row to the next
    int main_h;    ///< height of the list
};

struct WarpMenuLayoutData {
    ScrollLayoutData listData;
    Spot map;
    int map_scale;  ///< of the world map, 395 wide at 100
};

/// The one-row list in a message that names a quest.
struct QuestMenuLayoutData {
    int list_h;
    int list_margin_y;
    int drag_area_w;
    int drag_area_h;
};

struct ItemMenuLayoutData {
    ScrollLayoutData listData;
    ScrollLayoutData wepListData;  ///< shops for weapons and armour
};

/// Beside an enemy, from its point on the screen.
struct BtlMenuLayoutData {
    Spot emy_hp_bar;
    Spot emy_zoku_icon;
    Spot emy_stat_icon;
};

/// The two buttons of the share window, from its corner.
struct ShareLayoutData {
    Spot btn;
    int btn_w;
    int btn_h;
    int btn_margin_x;
};

struct LayoutData {
    WarpMenuLayoutData warp;
    QuestMenuLayoutData quest;
    ItemMenuLayoutData item;
    BtlMenuLayoutData battle;
    ShareLayoutData share;
};

namespace SYSDAT {

inline constexpr LayoutData layout{
    .warp = {.listData = {.X_MAX = 1, .margin_y = 56, .main_h = 448},
             .map = {640, 96},
             .map_scale = 200},
    .quest = {.list_h = 64, .list_margin_y = 72, .drag_area_w = 640, .drag_area_h = 360},
    .item = {.listData = {.X_MAX = 1, .margin_y = 56, .main_h = 392},
             .wepListData = {.X_MAX = 1, .margin_y = 84, .main_h = 420}},
    .battle = {.emy_hp_bar = {-36, 8}, .emy_zoku_icon = {-62, 2}, .emy_stat_icon = {-36, 24}},
    .share = {.btn = {89, 290}, .btn_w = 300, .btn_h = 60, .btn_margin_x = 360},
};

}  // namespace SYSDAT
}  // namespace seirinki
