#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;
}

/// The options that the player sets before a new game begins. They can be changed later, too.
namespace seirinki::XdGUI::Info::Start {

int Max();
/// The state of this screen, kept in `startOptionIdx`.
enum State : int { closed, asks, confirmed };
/// Opens the screen. The difficulty is back at normal for every new game.
void Begin(GameLib& app);
std::string_view GetName(int row);
std::string_view GetValue(GameLib& app, int row);

struct Explanation {
    std::string_view heading, sentence;
};
/// Returns the explanation of a row's current value; behind the last row, that of starting the
/// game.
Explanation GetSetumei(GameLib& app, int row);

/// The next or previous value; after the last comes the first.
void Step(GameLib& app, int row, int by);

}  // namespace seirinki::XdGUI::Info::Start
