#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// Images that screens cut from the engine's sprite sheets. A pattern is one image of a sheet. The
/// engine has a list of patterns for each sheet.
namespace seirinki::XdGUI::UiPattern {

// The names of the sprite sheets and of their lists of patterns.
inline constexpr std::string_view NSYS00_IMG = "set_011", nsys00_ptn = "nsys00_ptn";
inline constexpr std::string_view SYS01_IMG = "set_006", sys01_ptn = "sys01_ptn";
inline constexpr std::string_view SYS03_IMG = "set_019", sys03_ptn = "sys03_ptn";
inline constexpr std::string_view SYS04_IMG = "set_020", sys04_ptn = "sys04_ptn";
inline constexpr std::string_view SYS05_IMG = "set_021", sys05_ptn = "sys05_ptn";
inline constexpr std::string_view ST_BUP_IMG = "set_013", st_bup_p_ptn = "st_bup_p_ptn";
inline constexpr std::string_view FOES_IMG = "monsters", foes_ptn = "foes_ptn";
/// Return the names of a character's portrait sheet and of its list of patterns. `character` is 0
/// to 8.
std::string BUP_IMG(int character);
std::string bup_ptn(int character);

/// Loads a sheet with its list of patterns. A sheet that is already loaded keeps its list.
void LoadTexture(GameLib& app, std::string_view name, std::string_view table = {});
void ReleaseTexture(GameLib& app, std::string_view name);
void AllReleaseTexture(GameLib& app);

/// Returns pattern `ptnNum` of a loaded sheet, or the whole sheet if it has no list. Returns null
/// if the sheet isn't loaded or the pattern doesn't exist.
SpritePtr GetSprite(GameLib& app, std::string_view name, int ptnNum);

/// Like `GetSprite`, but uses the engine's own list, and loads the sheet if necessary.
SpritePtr sheet_pattern(GameLib& app, std::string_view name, int ptnNum);
/// Returns the sprite with this number in the engine, which numbers the patterns of all sheets
/// consecutively.
SpritePtr sprite_by_number(GameLib& app, int number);

// Not called yet.

/// Returns several patterns. Numbers outside the list are skipped. For a sheet without a list, it
/// returns the whole sheet once.
std::vector<SpritePtr> GetSprites(GameLib& app, std::string_view name, std::span<const int> ptnNum);

}  // namespace seirinki::XdGUI::UiPattern
