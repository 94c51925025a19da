#pragma once

#include <cstdint>
#include <span>

namespace seirinki {
struct GameLib;
struct MLCData;

// Cells have levels 0 to 15, and everybody has the levels under their four corners. Where a bridge
// leads over a passage, a crossing, two levels share the cells: who comes from below stays there
// and is drawn below the bridge.

/// Takes over the crossings of a map file: a count, then x, y, width and height in cells. Call it
/// for every map, with nothing when the map has no such file.
void CreateMLCData(GameLib& app, std::span<const std::int8_t> file);
/// Notes the levels of the crossings. Call it when the map's heights are read.
void HeightCreateMLCData(GameLib& app);

bool IsThereMLCData(const GameLib& app);
bool IsOnMLCData(const GameLib& app, int mx, int my);
/// The first crossing that holds the cell, -1 for none.
int GetIdxOnMLCData(const GameLib& app, int mx, int my);
/// The crossing that somebody at (x, y), in dots, touches; with `head`, also with what is drawn
/// above them.
const MLCData* GetMLCData(const GameLib& app, int x, int y, bool head);

/// Whether the crossings are drawn between those who are above and below them.
bool IsDrawMLCData(const GameLib& app, bool above);
/// Whether the player or a follower is at a crossing, above or below it.
bool IsFairyMultiLevelCrossing(const GameLib& app, bool above);
bool IsUpCharMultiLevelCrossing(const GameLib& app, int num);

/// The player has left the crossing it walked under. Once a frame.
void UpdateMultiLevelCrossing(GameLib& app);
/// Forgets a stored level that belongs to no crossing any more.
void ClearCheckPlyHeightMLC(GameLib& app);

/// The player goes on below a crossing, at this level.
void enter_crossing(GameLib& app, int level);

// Levels of a character's corners.
void gchr_hig_set(GameLib& app, int num, int level);
void gchr_hig_get(GameLib& app, int num, int x, int y);
int GetCharHeight(GameLib& app, int num, int x, int y);
int GetGchrHeightLow(const GameLib& app, int num);
bool IsGchrHeightStep(const GameLib& app, int num);
/// Reads them anew at the place the character walks to.
void chr_height_set(GameLib& app, int num);
/// Whether somebody of a level fits under the crossing at a cell.
bool CanMoveHeightUnderMLC(const GameLib& app, int level, int mx, int my);

}  // namespace seirinki
