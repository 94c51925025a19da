#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "menu/question.h"
#include "ui/framework/driver_dialogs.h"

namespace seirinki::XdGUI {
class ControllerBase;
}

/// Functions with which the engine and the screens open dialogs.
namespace seirinki::XdGUI::Bridge {

/// Opens a dialog. Returns false, and never calls `action`, if no screen runs or another dialog is
/// open.
bool DialogBegin(GameLib& app, EDialog dialog, Driver::DialogContent content,
                 Driver::DialogDecision action = {});
/// Closes the dialog and passes its result to the dialog's `action`.
void DialogEnd(GameLib& app, int result);
using Driver::IsDialogRunning;

/// Like `DialogBegin`, but no screen takes input until the dialog is answered.
bool ask_locked(GameLib& app, EDialog dialog, Driver::DialogContent content,
                Driver::DialogDecision action);

/// An effect that plays before the text of a message appears.
struct DialogEffect {
    int number = -1;
    int x = 0, y = 0;
};

/// Opens any dialog with such an effect. Nobody calls it yet.
bool DialogBeginEfe(GameLib& app, EDialog dialog, Driver::DialogContent content,
                    const DialogEffect& effect, Driver::DialogDecision action = {});

/// The text of a message or question, and the layer that takes no input meanwhile (-1 for all
/// layers).
struct Message {
    std::string text;
    std::optional<std::string> sub{};
    int Layer = -1;
    DialogEffect effect{};
    bool safe = false;  ///< the cursor begins on the first answer
};

/// Shows a message; `action` runs when it was read.
void DialogBeginTypeMessage(GameLib& app, EDialog dialog, Message message,
                            std::function<void()> action = {});
/// Asks a question; the first answer runs `action1`, any other `action2`.
void DialogBeginTypeSelect(GameLib& app, EDialog dialog, Message message,
                           std::vector<std::string> select, std::function<void()> action1,
                           std::function<void()> action2 = {});
/// Asks a question for a screen, which takes no input meanwhile. The first answer runs `yes`, any
/// other `otherwise`; neither runs if the screen has ended by then.
void ask(GameLib& app, ControllerBase* screen, Question question, std::function<void()> yes,
         std::function<void()> otherwise = {});
/// Shows the pages of a help chart; false when no dialog can open now.
bool DialogBeginTypeChart(GameLib& app, int Layer, int chartIdx);

/// Whether the open dialog waits for an effect to end.
bool IsDialogEffect(GameLib& app);
void DialogEffectFlgOff(GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
