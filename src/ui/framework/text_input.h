#pragma once

#include <string>

#include "runtime/math.h"

namespace seirinki {
struct GameLib;
}

/// The game's only text field. It is for names: at most five characters, and only characters that
/// the font contains. There is at most one field at a time. Without a field, these functions do
/// nothing.
namespace seirinki::XdGUI::TextInput {

/// Creates the field, which is hidden at first. `defaultText` is restored when the player leaves
/// the field empty.
void Init2(GameLib& app, const std::string& defaultText);
void Delete(GameLib& app);
/// Places the field over a rectangle of the window, in pixels from the lower left corner.
void SetPos(GameLib& app, const rt::Rect& area);

enum Mode : int { hidden = 0, editable = 1, read_only = 2 };
void SetMode2(GameLib& app, int mode);
bool Active2(GameLib& app);  ///< not called yet

void OnInputField2(GameLib& app);   ///< starts typing
void OffInputField2(GameLib& app);  ///< ends typing
/// Whether typing has ended; also true if there is no field.
bool EndFlag(GameLib& app);

std::string InputText2(GameLib& app);
void SetDefaultText2(GameLib& app, const std::string& text);
/// Replaces characters that the font doesn't contain with "？", and "<", which would start a tag,
/// with its full-width form. Call every frame while the player is typing.
void CheckString2(GameLib& app);

}  // namespace seirinki::XdGUI::TextInput

namespace seirinki::XdGUI::Bridge {

/// Creates the field with a text and places it over an element of a screen.
/// `ViewBase::GetScreenRect` returns the element's rectangle. Call `TextInput::OnInputField2`
/// afterwards to start typing.
void TextInit(GameLib& app, const rt::Rect& rect, const std::string& text);

}  // namespace seirinki::XdGUI::Bridge
