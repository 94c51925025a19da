#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;
struct MLCData;

// Each cell has a height level from 0 to 15, and each character stores the levels at its four
// corners. A crossing is a place where a bridge leads over a passage, so its cells have two levels:
// a character that comes from below stays on the lower level and is drawn below the bridge.

/// Reads the crossings from a map's file: a count, then x, y, width and height of each in cells.
/// Call it for every map, with an empty `file` if the map has none.
void CreateMLCData(GameLib& app, std::span<const std::int8_t> file);
/// Stores the upper level of each crossing. Call after the map's levels have been read.
void HeightCreateMLCData(GameLib& app);

bool IsThereMLCData(const GameLib& app);
bool IsOnMLCData(const GameLib& app, int mx, int my);
/// Returns the index of the first crossing that contains the cell, or -1 if there is none.
int GetIdxOnMLCData(const GameLib& app, int mx, int my);
/// Returns the crossing that a character at (x, y), in pixels, touches, or null. With
/// `include_head`, it is enough that the character's head touches it.
const MLCData* GetMLCData(const GameLib& app, int x, int y, bool include_head = false);

/// Whether the bridges of the crossings are drawn in a separate pass, after the characters below
/// them and before the characters on them. `above` is passed on to `IsFairyMultiLevelCrossing`.
bool IsDrawMLCData(const GameLib& app, bool above);
/// Whether the player or a follower is at a crossing, on the bridge (`above`) or below it.
bool IsFairyMultiLevelCrossing(const GameLib& app, bool above);
bool IsUpCharMultiLevelCrossing(const GameLib& app, int num);

/// Detects that the player has left the crossing under which it walked. Call once per frame.
void UpdateMultiLevelCrossing(GameLib& app);
/// Clears the stored level below a crossing if the player is no longer at a crossing.
void ClearCheckPlyHeightMLC(GameLib& app);

/// Lets the player continue below a crossing, on the height level `level`.
void enter_crossing(GameLib& app, int level);

// Set, read and compare the height levels at a character's four corners.
void gchr_hig_set(GameLib& app, int num, int level);
void gchr_hig_get(GameLib& app, int num, int x, int y);
/// Returns the height level of a character at (x, y). If the player is below a crossing according
/// to the save, also lets it continue there (`enter_crossing`).
int GetCharHeight(GameLib& app, int num, int x, int y);
int GetGchrHeightLow(const GameLib& app, int num);
bool IsGchrHeightStep(const GameLib& app, int num);
/// Reads the height levels at a character's target from the map again.
void chr_height_set(GameLib& app, int num);
/// Whether a character on this height level can walk below the bridge at a cell.
bool CanMoveHeightUnderMLC(const GameLib& app, int level, int mx, int my);

}  // namespace seirinki
