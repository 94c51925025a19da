#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;
}

/// What a new game asks before it begins: some of the options, which can be changed later, too.
namespace seirinki::XdGUI::Info::Start {

int Max();
/// Where the asking stands, in `startOptionIdx`.
enum State : int { closed, asks, confirmed };
/// The difficulty is asked anew for every game.
void Begin(GameLib& app);
std::string_view GetName(int row);
std::string_view GetValue(GameLib& app, int row);

struct Explanation {
    std::string_view heading, sentence;
};
/// Of a row's value; behind the last row, of the start itself.
Explanation GetSetumei(GameLib& app, int row);

/// The next or previous value; after the last comes the first.
void Step(GameLib& app, int row, int by);

}  // namespace seirinki::XdGUI::Info::Start
