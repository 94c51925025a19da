#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;
}

/// The options that the player sets before starting a new game. They can be changed later, too.
namespace seirinki::XdGUI::Info::Start {

int Max();  ///< returns the number of options
/// The state of the screen that shows these options, stored in `startOptionIdx`.
enum State : int { closed, choosing, confirmed };
/// Opens the screen and resets the difficulty to normal.
void Begin(GameLib& app);
std::string_view GetName(int row);
std::string_view GetValue(GameLib& app, int row);

struct Explanation {
    std::string_view heading, sentence;
};
/// Returns the explanation of a row's current value. For the row after the last option, which
/// starts the game, it says where the options can be changed later.
Explanation GetSetumei(GameLib& app, int row);

/// Selects the next or previous value of a row, and wraps around at the ends.
void Step(GameLib& app, int row, int change);

}  // namespace seirinki::XdGUI::Info::Start
