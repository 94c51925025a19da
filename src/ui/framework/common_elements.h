#pragma once

#include <functional>
#include <string_view>

#include "runtime/ui/binder.h"
#include "ui/framework/sprite_state.h"

namespace rt::ui {
class Text;
}

namespace seirinki {
struct GameLib;
}

/// Functions for elements that have the same names in the templates of all screens.
namespace seirinki::XdGUI::UtilityUI {

using rt::ui::Mapper;

rt::ui::Text* GetTitleTextObj(const Mapper& mapper);  ///< not called yet
void SetTitleText(const Mapper& mapper, std::string_view setText);
void SetTitleIcon(const Mapper& mapper, SpritePtr setSprite);
void SetTitleIcon(const Mapper& mapper, std::string_view path, SpritePtr setSprite);
/// Writes the power, wait and cost of a skill. `SetTitleIconSubActive` shows whether the cost is
/// paid in SP.
/// Not called yet.
void SetTitleTextSub(const Mapper& mapper, std::string_view powText, std::string_view waitText,
                     std::string_view mpText);
void SetTitleIconSubActive(const Mapper& mapper, bool spActive);  ///< not called yet

/// Makes the element "Shadow" cover the whole screen. `action` is called when a tap begins and ends
/// on it.
void TapBackShadowInit(GameLib& app, const Mapper& mapper, std::function<void()> action);

}  // namespace seirinki::XdGUI::UtilityUI
