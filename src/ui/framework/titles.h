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

/// Functions for parts that have the same names in the templates of all screens.
namespace seirinki::XdGUI::UtilityUI {

using rt::ui::Mapper;

rt::ui::Text* GetTitleTextObj(const Mapper& mapper);  ///< nobody calls it yet
void SetTitleText(const Mapper& mapper, std::string_view setText);
void SetTitleIcon(const Mapper& mapper, SpritePtr setSprite);
void SetTitleIcon(const Mapper& mapper, std::string_view path, SpritePtr setSprite);
/// Writes the power, wait and cost of a skill; the next function shows whether the cost is paid in
/// SP. Nobody calls it yet.
void SetTitleTextSub(const Mapper& mapper, std::string_view powText, std::string_view waitText,
                     std::string_view mpText);
void SetTitleIconSubActive(const Mapper& mapper, bool spActive);  ///< nobody calls it yet

/// Lets "Shadow" cover the screen; a tap that begins and ends on it runs `action`.
void TapBackShadowInit(GameLib& app, const Mapper& mapper, std::function<void()> action);

}  // namespace seirinki::XdGUI::UtilityUI
