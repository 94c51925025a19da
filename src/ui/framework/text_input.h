#pragma once

#include <string>

#include "runtime/math.h"

namespace seirinki {
struct GameLib;
}

/// The game's only text field. It is for names: at most five characters, and only those that the
/// font has. There is one field at a time; without it these functions do nothing.
namespace seirinki::XdGUI::TextInput {

/// Creates the field, still hidden. `defaultText` comes back when the player leaves the field
/// empty.
void Init2(GameLib& app, const std::string& defaultText);
void Delete(GameLib& app);
/// Places the field over a rectangle of the window, in pixels from the lower left.
void SetPos(GameLib& app, const rt::Rect& place);

enum Mode : int { hidden = 0, editable = 1, shown = 2 };
void SetMode2(GameLib& app, int mode);
bool Active2(GameLib& app);  ///< nobody calls it yet

void OnInputField2(GameLib& app);   ///< begins typing
void OffInputField2(GameLib& app);  ///< ends it
/// Whether typing has ended; also true if there is no field.
bool EndFlag(GameLib& app);

std::string InputText2(GameLib& app);
void SetDefaultText2(GameLib& app, const std::string& text);
/// Replaces characters that the font lacks with "？", and "<", which begins tags, with a full-width
/// one. To be called every frame while typing.
void CheckString2(GameLib& app);

}  // namespace seirinki::XdGUI::TextInput

namespace seirinki::XdGUI::Bridge {

/// Creates the field with a text over an element of a screen; `ViewBase::GetScreenRect` returns the
/// element's rectangle. `TextInput::OnInputField2` then begins typing.
void TextInit(GameLib& app, const rt::Rect& rect, const std::string& text);

}  // namespace seirinki::XdGUI::Bridge
