#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

// Options are identified by their number, 0 to 38. The difficulty can't be seen or changed from the
// title.

/// Returns the current value of an option. If the stored value is too large, first replaces it with
/// the highest value that the option has.
int GetOptionItemValue(GameLib& app, int option);
std::string_view GetOptionButtonText(GameLib& app, int option);

namespace XdGUI::Bridge::Option {

/// What the options screen has to do after an option was changed. The screen reads the value from
/// `spc_setting_flg` and clears it.
enum Setting : int {
    OPT_SETTING_NON,
    /// Ask whether to reset the volumes. If the player agrees, set the same option to 1.
    OPT_SETTING_VOL_RESET,
    OPT_SETTING_VOL_RESET_OK,  ///< the volumes were reset
    OPT_SETTING_PAD,           ///< open the pad settings
    OPT_SETTING_TITLE_ERR,     ///< this option can't be changed from the title
};

/// Changes an option, writes it to disk immediately, and applies it.
void SetOptionDat(GameLib& app, int option, int value);
/// Changes and applies an option without writing it to disk. Use this while a gauge is dragged,
/// because writing takes longer than a frame, and call `store_system_record` afterwards.
void apply_option(GameLib& app, int option, int value);

// The rows of the options screen. Some rows are headings: they have a negative number instead of an
// option.

int ItemMax();
int GetType(int row);  ///< returns the option of a row; negative for a heading
inline bool IsHeadItem(int row) { return GetType(row) < 0; }
std::string_view GetListItemName(int row);
bool IsGauge(int row);  ///< whether the row is a gauge, with values from 0 to 100
/// Return the number of values of a row (above 99 for a gauge) and its current value. Both are -1
/// for a heading.
int GetSelectMax(int row);
int GetSelectNum(GameLib& app, int row);
inline void SetSelectNum(GameLib& app, int row, int value) {
    SetOptionDat(app, GetType(row), value);
}
std::string_view GetSelectText(GameLib& app, int row);
/// Returns the three lines that explain the option of a row; empty for a heading.
std::vector<std::string_view> GetGuide(const GameLib& app, int row);
/// Whether a row is shown without arrows.
bool IsNonArrowDrawOption(int row);
/// Whether the option of a row can be changed now. Some options can't be changed from the title.
bool IsTitleChageItem(const GameLib& app, int row);

/// Returns the version of the program if `mode` is 0, else four lines with its build date and the
/// version of its data.
std::string GetVertion(const GameLib& app, int mode);
std::string GetLicenseText();  ///< not called yet
void GotoEula(GameLib& app);   ///< shows the terms of use

/// Handles a tap on the version number. While the thaw room is locked because the clock was turned
/// back, the tenth tap unlocks it and returns true. This works only once.
bool HatakeInjusticeUnLockSelect(GameLib& app);

// Return the opacity of the on-screen pad and of the other on-screen buttons, from 10 to 100
// percent.
int GetPadAlpha(const GameLib& app);
int GetKeyAlpha(const GameLib& app);
void AddPadAlpha(GameLib& app);  ///< adds 10; wraps from 100 to 10
void AddKeyAlpha(GameLib& app);

// Not called yet.

/// Whether the option of a row can't be changed from the title.
bool IsNonTitleChangeOption(int row);

}  // namespace XdGUI::Bridge::Option
}  // namespace seirinki
