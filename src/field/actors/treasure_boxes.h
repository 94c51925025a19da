#pragma once

#include "common/number_types.h"
#include "data/engine/position.h"

namespace seirinki {
struct GameLib;
struct TreasureBox;

// Each treasure box is a row of `tbox_data`, and one bit of the save records whether it is open. A
// box is identified by its map and its index among the boxes of that map.

/// Whether a box is open. If a script has requested that all boxes are closed, closes them first.
bool tbox_open_chk(GameLib& app, MapId map, int box);
void tbox_open(GameLib& app, MapId map, int box);
void tbox_close(GameLib& app, MapId map, int box);
void tbox_all_close(GameLib& app);

/// Return the number of boxes on a map, and the row of one of them. The row is empty if the map has
/// no such box.
int get_map_item_cnt(MapId map);
const TreasureBox& map_box(MapId map, int box);
/// Returns the index in `tbox_data` of a map's box.
int GetMapTboxIdx(MapId map, int box);

/// Returns the cell of a box on the current map. Some boxes move when the story changes their map.
Position GetTboxPos(const GameLib& app, int box);

/// Returns whether the current place counts a treasure box at this cell as its own. Some maps
/// contain several places, and each of them counts only the boxes in its own areas. Returns the
/// place's number plus 1 if the box is in one of these areas, -1 if it isn't, or 0 if the place has
/// no areas of its own and counts all boxes of the map.
int GetTboxPosMapId(const GameLib& app, Position cell);
/// Counts a box as one of a place, or of the current place if `place` is -1.
void map_item_max_add(GameLib& app, LocationId place, int box);
/// Return the number of boxes of a place on the current map, and the number of open boxes on the
/// map that the current place counts.
int map_item_max_get(const GameLib& app, LocationId place);
int tbx_open_num_get(GameLib& app, MapId map);

/// Creates the treasure boxes of the current map, in the slots after the characters of its script.
/// Call once per visit.
void tbox_chr_make(GameLib& app);
/// Shows a box as open and disables its event, so that it can't be opened again.
void tbx_open_set(GameLib& app, int num);
/// Return the image of a closed or an open box with this content, or 0 if the content has no image
/// of its own.
int closed_box_image(int content);
int open_box_image(int content);

/// Runs one frame of a temporary box. `gchr_think_cnt` is the number of frames that are left. The
/// box blinks during the last five, and then disappears. So far, nothing sets this number.
void tbox_tmp_think(GameLib& app, int num);

/// Resets the number of boxes of all places. Call when a map is entered.
void reset_box_counts(GameLib& app);

// Not called yet: the function below.

/// Returns the number of boxes in the whole game, without those that the story hasn't added yet.
int get_box_data_cnt(const GameLib& app);

}  // namespace seirinki
