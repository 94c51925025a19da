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

/// A picker for a month and a day, each in a list that opens. There is only one picker at a time;
/// without it these functions do nothing.
namespace seirinki::XdGUI::DropDown {

enum Define : int { MonthMode = 0, DayMode = 1, DropDownMax = 2 };

/// The entries of the lists. Entry 0 means that nothing is chosen. February has 29 days.
std::vector<std::string> month_entries(bool japan);
std::vector<std::string> day_entries(int month, bool japan);

/// Creates the picker if there is none, and fills the month list (0), the day list (1) or both (2).
void Init(GameLib& app, int initMode, bool japan);
void Delete(GameLib& app);
rt::Object* Object(GameLib& app);

int Month(GameLib& app);                           ///< nobody calls it yet
int Day(GameLib& app);                             ///< nobody calls it yet
void DaysReset(GameLib& app, int month, int day);  ///< nobody calls it yet

/// 0: hidden, 1: shown, 2: shown but can't be changed.
void SetMode(GameLib& app, int mode);
int Mode(GameLib& app);
void SetActive(GameLib& app, bool shown);
bool Active(GameLib& app);

void OnDropDown(GameLib& app, int element);   ///< nobody calls it yet
void OffDropDown(GameLib& app, int element);  ///< nobody calls it yet
bool GetOpen(GameLib& app, int element);      ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// Writes everything in another font.
void FontReset(GameLib& app, const std::shared_ptr<rt::Font>& font);
/// Whether `OnDropDown` has opened the list and `OffDropDown` hasn't been called since.
bool GetOpenTap(GameLib& app, int element);
/// Moves the choice in a list by `add` entries in the next frame. Returns false if that would go
/// beyond an end of the list.
bool ListValueAddRequest(GameLib& app, int element, int add);

}  // namespace seirinki::XdGUI::DropDown
