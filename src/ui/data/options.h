#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

// Options by their number, 0 to 38. The difficulty can't be seen or changed from the title.

/// Returns the current value of an option. A stored value that the option doesn't have is lowered
/// to its last one.
int GetOptionItemValue(GameLib& app, int option);
std::string_view GetOptionButtonText(GameLib& app, int option);

namespace XdGUI::Bridge::Option {

/// What the options screen has to do after a change. The screen reads it from `spc_setting_flg` and
/// clears it.
enum Setting : int {
    OPT_SETTING_NON,
    OPT_SETTING_VOL_RESET,     ///< ask whether to reset the volumes, then set this option to 1
    OPT_SETTING_VOL_RESET_OK,  ///< the volumes were reset
    OPT_SETTING_PAD,           ///< open the pad settings
    OPT_SETTING_TITLE_ERR,     ///< this option can't be changed from the title
};

/// Changes an option: stores it on disk at once and applies it.
void SetOptionDat(GameLib& app, int option, int value);
/// Applies an option without storing it, as while a gauge is dragged: writing to disk takes longer
/// than a frame.
void try_option(GameLib& app, int option, int value);

// The rows of the options screen. Some rows are headings: they have a number below 0 instead of an
// option.

int ItemMax();
int GetType(int row);  ///< the row's option; below 0 for a heading
inline bool IsHeadItem(int row) { return GetType(row) < 0; }
std::string_view GetListItemName(int row);
bool IsGauge(int row);  ///< from 0 to 100
/// Returns the number of values of a row: above 99 for a gauge, -1 for a heading, whose value is
/// -1, too.
int GetSelectMax(int row);
int GetSelectNum(GameLib& app, int row);
inline void SetSelectNum(GameLib& app, int row, int value) {
    SetOptionDat(app, GetType(row), value);
}
std::string_view GetSelectText(GameLib& app, int row);
/// Returns three lines that explain the option of a row; none for a heading.
std::vector<std::string_view> GetGuide(const GameLib& app, int row);
/// Whether a row is shown without arrows.
bool IsNonArrowDrawOption(int row);
/// Whether the option of a row can be changed now: some can't from the title.
bool IsTitleChageItem(const GameLib& app, int row);

/// Returns the program's version for mode 0, else four lines with its build date and the version of
/// its data.
std::string GetVertion(const GameLib& app, int mode);
std::string GetLicenseText();  ///< nobody calls it yet
void GotoEula(GameLib& app);   ///< shows the terms of use

/// Handles a tap on the version number. While the thaw room is locked because the clock was turned
/// back, the tenth tap unlocks it and returns true. This works only once.
bool HatakeInjusticeUnLockSelect(GameLib& app);

// The opacity of the pad and of the other buttons on the screen: 10 to 100 percent.
int GetPadAlpha(const GameLib& app);
int GetKeyAlpha(const GameLib& app);
void AddPadAlpha(GameLib& app);  ///< adds 10; after 100 comes 10 again
void AddKeyAlpha(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Whether the option of a row can't be changed from the title.
bool IsNonTitleChangeOption(int row);

}  // namespace XdGUI::Bridge::Option
}  // namespace seirinki
