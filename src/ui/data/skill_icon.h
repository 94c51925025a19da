#pragma once

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Return the icon of a skill: its element, its mixture of elements, or the character who owns it.
int get_skill_icon(int skill);
SpritePtr GetSkillSprite(GameLib& app, int skill);

}  // namespace seirinki::XdGUI
