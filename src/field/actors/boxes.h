#pragma once

#include "common/numbers.h"
#include "data/engine/spot.h"

namespace seirinki {
struct GameLib;
struct TreasureBox;

// Every treasure box is a row of `tbox_data`; whether it is open is a bit of the saved game. A box
// is named by its map and its place among the boxes of that map.

bool tbox_open_chk(GameLib& app, MapNo map, int box);
void tbox_open(GameLib& app, MapNo map, int box);
void tbox_close(GameLib& app, MapNo map, int box);
void tbox_all_close(GameLib& app);

/// Boxes of a map, and its first one's row; an empty row for a box that it doesn't have.
int get_map_item_cnt(MapNo map);
const TreasureBox& map_box(MapNo map, int box);
/// Number of the row of a map's box.
int GetMapTboxIdx(MapNo map, int box);

/// Where a box of this map stands, in cells; some move when the story has changed their map.
Spot GetTboxPos(const GameLib& app, int box);

// Some maps hold several places, each with boxes of its own.
/// The place of a cell, plus 1; 0 when the map has one place, -1 when the cell is in no place.
int GetTboxPosMapId(const GameLib& app, Spot cell);
void map_item_max_add(GameLib& app, PlaceNo place, int box);
/// Boxes of a place on this map, and how many of them are open.
int map_item_max_get(const GameLib& app, PlaceNo place);
int tbx_open_num_get(GameLib& app, MapNo map);

/// Makes the boxes of this map, behind the characters of its script. Once for every visit.
void tbox_chr_make(GameLib& app);
/// Shows a box as open; it can't be opened again.
void tbx_open_set(GameLib& app, int num);
/// Pictures of a box with these contents; 0 for none.
int closed_picture(int content);
int open_picture(int content);

/// A box that is there for a few seconds blinks before it goes.
void tbox_tmp_think(GameLib& app, int num);

/// A new map: its boxes are not counted yet.
void forget_map_boxes(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Boxes of the whole game.
int get_box_data_cnt(const GameLib& app);

}  // namespace seirinki
