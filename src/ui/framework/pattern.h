#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// Pictures that screens cut from the engine's texture sheets. A pattern is one picture of a sheet;
/// the engine has a list of them for each sheet.
namespace seirinki::XdGUI::UiPattern {

// Names of the sheets and of their lists of patterns.
inline constexpr std::string_view NSYS00_IMG = "set_011", nsys00_ptn = "nsys00_ptn";
inline constexpr std::string_view SYS01_IMG = "set_006", sys01_ptn = "sys01_ptn";
inline constexpr std::string_view SYS03_IMG = "set_019", sys03_ptn = "sys03_ptn";
inline constexpr std::string_view SYS04_IMG = "set_020", sys04_ptn = "sys04_ptn";
inline constexpr std::string_view SYS05_IMG = "set_021", sys05_ptn = "sys05_ptn";
inline constexpr std::string_view ST_BUP_IMG = "set_013", st_bup_p_ptn = "st_bup_p_ptn";
inline constexpr std::string_view FOES_IMG = "monsters", foes_ptn = "foes_ptn";
/// Portrait sheet of a character from 0 to 8, with its list.
std::string BUP_IMG(int character);
std::string bup_ptn(int character);

/// Loads a sheet with its list of patterns. If it is loaded already, it keeps the list that it has.
void LoadTexture(GameLib& app, std::string_view name, std::string_view table = {});
void ReleaseTexture(GameLib& app, std::string_view name);
void AllReleaseTexture(GameLib& app);

/// Returns pattern `ptnNum` of a loaded sheet, or the whole sheet if it has no list; otherwise
/// null.
SpritePtr GetSprite(GameLib& app, std::string_view name, int ptnNum);

/// Like `GetSprite`, but with the engine's own list, and the sheet is loaded if necessary.
SpritePtr sheet_pattern(GameLib& app, std::string_view name, int ptnNum);
/// Returns the pattern that the engine draws under this number.
SpritePtr engine_pattern(GameLib& app, int number);

// Nobody calls these yet; each says what it is for.

/// Returns several patterns; numbers outside the list are left out. For a sheet without a list it
/// returns the whole sheet, once.
std::vector<SpritePtr> GetSprites(GameLib& app, std::string_view name, std::span<const int> ptnNum);

}  // namespace seirinki::XdGUI::UiPattern
