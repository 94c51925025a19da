#pragma once

#include <functional>
#include <string>

#include "ui/framework/sprite_state.h"

namespace seirinki::XdGUI {

/// The help charts, as the dialog that shows them asks for them. Whoever keeps the charts fills
/// this in; without it every chart is empty.
struct ChartPort {
    std::function<int(int chart)> pages;
    std::function<std::string(int chart, int page, int line)> text;  ///< three lines a page
    std::function<SpritePtr(int chart, int page)> image;
    std::function<void(int chart)> seen;  ///< the player has read it to its end
};

}  // namespace seirinki::XdGUI
