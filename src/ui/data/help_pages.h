#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// The topics of the help. `data/texts/help.h` tells how their lines are written.
namespace seirinki::XdGUI::Info::Help {

/// A line of a help topic, ready to be drawn.
struct Line {
    std::string text;
    SpritePtr picture;          ///< a strip cut from the topic's picture, or null
    int offset = 0;             ///< how far to the right the text begins
    std::optional<int> colour;  ///< 0xRRGGBB
    bool centred = false;
};

int HelpMax();
std::string_view HelpName(int topic);
int GetHelpLines(int topic);
Line GetHelpTextData(GameLib& app, int topic, int line);
/// Releases the pictures of a topic.
void HelpImageRelease(GameLib& app, int topic);

}  // namespace seirinki::XdGUI::Info::Help
