#pragma once

#include <string>

#include "runtime/math.h"

namespace seirinki {
struct GameLib;
}

/// The one text field of the game, for names: at most five characters, and only those that the font
/// has. There is one at a time; without it everything here does nothing.
namespace seirinki::XdGUI::TextInput {

/// Makes the field, hidden, with a text that comes back when the player leaves it empty.
void Init2(GameLib& app, const std::string& defaultText);
void Delete(GameLib& app);
/// Makes it and places it.
void TextInit(GameLib& app, const rt::Rect& place, const std::string& text);
/// Places it in the 1136 × 640 screen, y down.
void SetPos(GameLib& app, const rt::Rect& place);

enum Mode : int { hidden = 0, editable = 1, shown = 2 };
void SetMode2(GameLib& app, int mode);
bool Active2(GameLib& app);

void OnInputField2(GameLib& app);   ///< begins typing
void OffInputField2(GameLib& app);  ///< ends it
/// Typing has ended; also when there is no field.
bool EndFlag(GameLib& app);
void SetEndFlag(GameLib& app, bool ended);

std::string InputText2(GameLib& app);
void SetDefaultText2(GameLib& app, const std::string& text);
/// Puts "？" in the place of characters that the font lacks. Call it every frame while typing.
void CheckString2(GameLib& app);

}  // namespace seirinki::XdGUI::TextInput
