#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Driver {

/// Gets the result of a dialog, once.
using DialogDecision = std::function<void(int)>;

/// What a dialog shows.
struct DialogContent {
    std::string text;
    std::optional<std::string> sub;
    std::vector<std::string> select;  ///< captions of its buttons
    int phase = 0;
    std::vector<int> param;
    bool safe = false;  ///< the cursor begins on the first answer
};

/// Opens a dialog over the screens, which stand still. One that was open goes without an answer.
/// False when there is no such dialog.
bool DialogBegin(GameLib& app, EDialog dialog, DialogContent content, DialogDecision action);
/// Closes it, lets the screens run again and hands on the result.
void DialogEnd(GameLib& app, int result);
bool IsDialogRunning(GameLib& app);

}  // namespace seirinki::XdGUI::Driver
