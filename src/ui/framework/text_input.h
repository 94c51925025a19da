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
/// Lays it over what has this place in the window, in pixels from the lower left.
void SetPos(GameLib& app, const rt::Rect& place);

enum Mode : int { hidden = 0, editable = 1, shown = 2 };
void SetMode2(GameLib& app, int mode);
bool Active2(GameLib& app);  ///< nobody calls it yet

void OnInputField2(GameLib& app);   ///< begins typing
void OffInputField2(GameLib& app);  ///< ends it
/// Typing has ended; also when there is no field.
bool EndFlag(GameLib& app);

std::string InputText2(GameLib& app);
void SetDefaultText2(GameLib& app, const std::string& text);
/// Puts "？" in the place of characters that the font lacks, and a wide one in that of "<", which
/// begins tags. Call it every frame while typing.
void CheckString2(GameLib& app);

}  // namespace seirinki::XdGUI::TextInput

namespace seirinki::XdGUI::Bridge {

/// Shows the field, with a text, over an element of a screen: `ViewBase::GetScreenRect` tells its
/// place. `TextInput::OnInputField2` then begins typing.
void TextInit(GameLib& app, const rt::Rect& rect, const std::string& text);

}  // namespace seirinki::XdGUI::Bridge
