#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

// Options by their number, 0 to 38. The difficulty can't be seen or changed from the title.

/// The value now; one that the option doesn't have is brought down to its last.
int GetOptionItemValue(GameLib& app, int option);
std::string_view GetOptionButtonText(GameLib& app, int option);

namespace XdGUI::Bridge::Option {

/// What a change asks the options screen to do next; it reads `spc_setting_flg` and clears it.
enum Setting : int {
    OPT_SETTING_NON,
    OPT_SETTING_VOL_RESET,     ///< ask whether the volumes shall be reset, then set it to 1
    OPT_SETTING_VOL_RESET_OK,  ///< they were reset
    OPT_SETTING_PAD,           ///< open the pad settings
    OPT_SETTING_TITLE_ERR,     ///< not from the title
};

/// Stores an option at once and lets the game follow it.
void SetOptionDat(GameLib& app, int option, int value);
/// Only lets the game follow it, as while a gauge is pulled: a disk takes longer than a frame.
void try_option(GameLib& app, int option, int value);

// The list of the options screen. Some of its rows are headings: below 0 instead of an option.

int ItemMax();
int GetType(int row);  ///< its option
inline bool IsHeadItem(int row) { return GetType(row) < 0; }
std::string_view GetListItemName(int row);
bool IsGauge(int row);  ///< from 0 to 100
/// Number of values, above 99 for a gauge; -1 for a heading, as is its value.
int GetSelectMax(int row);
int GetSelectNum(GameLib& app, int row);
inline void SetSelectNum(GameLib& app, int row, int value) {
    SetOptionDat(app, GetType(row), value);
}
std::string_view GetSelectText(GameLib& app, int row);
/// Three lines that explain it; none for a heading.
std::vector<std::string_view> GetGuide(const GameLib& app, int row);
/// Whether a row is shown without arrows.
bool IsNonArrowDrawOption(int row);
/// Whether it can be changed now.
bool IsTitleChageItem(const GameLib& app, int row);

/// The program's version for mode 0, else that of the program and its data over four lines.
std::string GetVertion(const GameLib& app, int mode);
std::string GetLicenseText();  ///< nobody calls it yet
void GotoEula(GameLib& app);   ///< the terms of use

/// A tap on the version. While the thaw room is locked because the clock was turned back, the tenth
/// one opens it again, once in a player's life; then the answer is true.
bool HatakeInjusticeUnLockSelect(GameLib& app);

// How faint the pad and the other buttons on the screen are: 10 to 100 percent.
int GetPadAlpha(const GameLib& app);
int GetKeyAlpha(const GameLib& app);
void AddPadAlpha(GameLib& app);  ///< 10 more, and 10 again after 100
void AddKeyAlpha(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Whether the title refuses to change it.
bool IsNonTitleChangeOption(int row);

}  // namespace XdGUI::Bridge::Option
}  // namespace seirinki
