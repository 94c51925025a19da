#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// The help topics. See `data/texts/help.h` for the format of their lines.
namespace seirinki::XdGUI::Info::Help {

/// A line of a help topic, ready to be drawn.
struct Line {
    std::string text;
    SpritePtr image;            ///< a strip of the topic's image, or null
    int offset = 0;             ///< horizontal offset of the text
    std::optional<int> colour;  ///< 0xRRGGBB
    bool is_centred = false;
};

int HelpMax();
std::string_view HelpName(int topic);
int GetHelpLines(int topic);
Line GetHelpTextData(GameLib& app, int topic, int line);
/// Releases the images of a topic.
void HelpImageRelease(GameLib& app, int topic);

}  // namespace seirinki::XdGUI::Info::Help
