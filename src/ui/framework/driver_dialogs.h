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

/// Called once, with the result of a dialog.
using DialogDecision = std::function<void(int)>;

/// The content of a dialog.
struct DialogContent {
    std::string text;
    std::optional<std::string> sub;
    std::vector<std::string> select;  ///< captions of the buttons
    int phase = 0;
    std::vector<int> param;
    bool is_harmless = false;  ///< the cursor starts on the first answer
};

/// Opens a dialog above the screens, and disables them while it is open. Returns false if the
/// dialog doesn't exist. Replaces a dialog that is already open without calling its `action`;
/// `Bridge::DialogBegin` prevents this.
bool DialogBegin(GameLib& app, EDialog dialog, DialogContent content, DialogDecision action);
/// Closes the dialog, enables the screens again and passes the result to the dialog's `action`.
void DialogEnd(GameLib& app, int result);
bool IsDialogRunning(GameLib& app);

}  // namespace seirinki::XdGUI::Driver
