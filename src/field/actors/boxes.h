#pragma once

#include "common/numbers.h"
#include "data/engine/spot.h"

namespace seirinki {
struct GameLib;
struct TreasureBox;

// Every treasure box is a row of `tbox_data`; whether it is open is a bit of the saved game. A box
// is identified by its map and its index among the boxes of that map.

bool tbox_open_chk(GameLib& app, MapNo map, int box);
void tbox_open(GameLib& app, MapNo map, int box);
void tbox_close(GameLib& app, MapNo map, int box);
void tbox_all_close(GameLib& app);

/// The number of boxes on a map, and the row of one of them; an empty row if the map has no such
/// box.
int get_map_item_cnt(MapNo map);
const TreasureBox& map_box(MapNo map, int box);
/// The index in `tbox_data` of a map's box.
int GetMapTboxIdx(MapNo map, int box);

/// The cell where a box of the current map stands. Some boxes move when the story changes their
/// map.
Spot GetTboxPos(const GameLib& app, int box);

// Some maps hold several places, and each place counts the boxes in its own areas only.
/// The current place's number plus 1 if it counts the boxes at this cell, -1 if it doesn't, 0 if it
/// has no areas of its own.
int GetTboxPosMapId(const GameLib& app, Spot cell);
void map_item_max_add(GameLib& app, PlaceNo place, int box);
/// The number of boxes of a place on the current map, and how many boxes of a map are open.
int map_item_max_get(const GameLib& app, PlaceNo place);
int tbx_open_num_get(GameLib& app, MapNo map);

/// Creates the treasure boxes of the current map, in the slots after the characters of its script.
/// Called once per visit.
void tbox_chr_make(GameLib& app);
/// Shows a box as open, so that it can't be opened again.
void tbx_open_set(GameLib& app, int num);
/// The picture of a closed or an open box with this content; 0 if the content has no picture of its
/// own.
int closed_picture(int content);
int open_picture(int content);

/// Runs one frame of a box that stays for a few seconds: it blinks, then disappears.
void tbox_tmp_think(GameLib& app, int num);

/// Forgets how many boxes the places have. Call it when a map begins.
void forget_map_boxes(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// The number of boxes in the whole game, without those that the story hasn't added yet.
int get_box_data_cnt(const GameLib& app);

}  // namespace seirinki
