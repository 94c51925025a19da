#pragma once

#include <memory>
#include <string>
#include <vector>

namespace rt {
class Font;
class Object;
}  // namespace rt

namespace seirinki {
struct GameLib;
}

/// A date picker with two drop-down lists, one for the month and one for the day. There is at most
/// one picker at a time. Without a picker, these functions do nothing.
namespace seirinki::XdGUI::DropDown {

enum Define : int { MonthMode = 0, DayMode = 1, DropDownMax = 2 };

/// Return the entries of the lists. Entry 0 means that nothing is selected. February has 29 days.
std::vector<std::string> month_entries(bool japan);
std::vector<std::string> day_entries(int month, bool japan);

/// The lists that `Init` fills.
enum class InitMode { month, day, both };
/// Creates the picker if there is none, and fills its lists.
void Init(GameLib& app, InitMode initMode, bool japan);
void Delete(GameLib& app);
rt::Object* Object(GameLib& app);

int Month(GameLib& app);                           ///< not called yet
int Day(GameLib& app);                             ///< not called yet
void DaysReset(GameLib& app, int month, int day);  ///< not called yet

enum class PickerMode { hidden, editable, read_only };
void SetMode(GameLib& app, PickerMode mode);
PickerMode Mode(GameLib& app);
void SetActive(GameLib& app, bool visible);
bool Active(GameLib& app);

void OnDropDown(GameLib& app, int element);   ///< not called yet
void OffDropDown(GameLib& app, int element);  ///< not called yet
bool GetOpen(GameLib& app, int element);      ///< not called yet

// Not called yet.

/// Changes the font of all texts in the picker.
void FontReset(GameLib& app, const std::shared_ptr<rt::Font>& font);
/// Whether `OnDropDown` has opened the list and `OffDropDown` hasn't been called since.
bool GetOpenTap(GameLib& app, int element);
/// Moves the selection in a list by `add` entries in the next frame. Returns false if that would go
/// beyond either end of the list.
bool ListValueAddRequest(GameLib& app, int element, int add);

}  // namespace seirinki::XdGUI::DropDown
