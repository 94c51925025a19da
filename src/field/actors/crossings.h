#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;
struct MLCData;

// Cells have levels of height, 0 to 15, and each character stores the levels under its four
// corners. Where a bridge leads over a passage, a crossing, the same cells have two levels: a
// character that comes from below stays on the lower one and is drawn below the bridge.

/// Reads the crossings from a map's file: a count, then x, y, width and height of each in cells.
/// Call it for every map, with an empty `file` if the map has none.
void CreateMLCData(GameLib& app, std::span<const std::int8_t> file);
/// Stores the upper level of each crossing. Call it when the map's levels have been read.
void HeightCreateMLCData(GameLib& app);

bool IsThereMLCData(const GameLib& app);
bool IsOnMLCData(const GameLib& app, int mx, int my);
/// The first crossing that holds the cell, -1 for none.
int GetIdxOnMLCData(const GameLib& app, int mx, int my);
/// The crossing that a character at (x, y), in dots, touches, or null. With `head` it is enough
/// that the character's head touches it.
const MLCData* GetMLCData(const GameLib& app, int x, int y, bool head);

/// Whether the bridges of the crossings are drawn between the characters below them and those on
/// them.
bool IsDrawMLCData(const GameLib& app, bool above);
/// Whether the player or a follower is at a crossing, on the bridge (`above`) or below it.
bool IsFairyMultiLevelCrossing(const GameLib& app, bool above);
bool IsUpCharMultiLevelCrossing(const GameLib& app, int num);

/// Notices when the player has left the crossing it walked under. Call it once a frame.
void UpdateMultiLevelCrossing(GameLib& app);
/// Forgets the stored level below a crossing if the player is at none any more.
void ClearCheckPlyHeightMLC(GameLib& app);

/// Lets the player walk on below a crossing, at this level.
void enter_crossing(GameLib& app, int level);

// The levels under a character's four corners.
void gchr_hig_set(GameLib& app, int num, int level);
void gchr_hig_get(GameLib& app, int num, int x, int y);
int GetCharHeight(GameLib& app, int num, int x, int y);
int GetGchrHeightLow(const GameLib& app, int num);
bool IsGchrHeightStep(const GameLib& app, int num);
/// Reads these levels again from the map, at the place the character walks to.
void chr_height_set(GameLib& app, int num);
/// Whether a character on this level fits under the crossing at a cell.
bool CanMoveHeightUnderMLC(const GameLib& app, int level, int mx, int my);

}  // namespace seirinki
