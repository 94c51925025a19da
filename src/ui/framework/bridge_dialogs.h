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

/// Functions with which the engine and the screens open and close dialogs.
namespace seirinki::XdGUI::Bridge {

/// Opens a dialog. If no screen is open, or another dialog is open, it returns false and never
/// calls `action`.
bool DialogBegin(GameLib& app, EDialog dialog, Driver::DialogContent content,
                 Driver::DialogDecision action = {});
/// Closes the dialog and passes its result to the dialog's `action`.
void DialogEnd(GameLib& app, int result);
using Driver::IsDialogRunning;

/// Like `DialogBegin`, but no screen takes input until the player has answered the dialog.
bool open_modal_dialog(GameLib& app, EDialog dialog, Driver::DialogContent content,
                       Driver::DialogDecision action);

/// An effect that plays before the text of a message appears.
struct DialogEffect {
    int id = -1;  ///< -1 = no effect
    int x = 0, y = 0;
};

/// Like `DialogBegin`, but plays an effect before the text of the dialog appears.
/// Not called yet.
bool DialogBeginEfe(GameLib& app, EDialog dialog, Driver::DialogContent content,
                    const DialogEffect& effect, Driver::DialogDecision action = {});

/// The content of a message or question, and the layer that takes no input while it is open. This
/// can be `kAllLayers`.
struct Message {
    std::string text;
    std::optional<std::string> sub{};
    int Layer = kAllLayers;
    DialogEffect effect{};
    bool is_harmless = false;  ///< the cursor starts on the first answer
};

/// Shows a message. `action` is called when the player has closed the message.
void DialogBeginTypeMessage(GameLib& app, EDialog dialog, Message message,
                            std::function<void()> action = {});
/// Asks a question. The first answer calls `action1`, any other answer calls `action2`.
void DialogBeginTypeSelect(GameLib& app, EDialog dialog, Message message,
                           std::vector<std::string> select, std::function<void()> action1,
                           std::function<void()> action2 = {});
/// Asks a question on behalf of a screen, which takes no input until the player answers. The first
/// answer calls `on_yes`, any other answer calls `on_no`. Neither is called if the screen has been
/// closed by then.
void ask_question(GameLib& app, ControllerBase* screen, Question question,
                  std::function<void()> on_yes, std::function<void()> on_no = {});
/// Shows the pages of a help chart. Returns false if no dialog can be opened now.
bool DialogBeginTypeChart(GameLib& app, int Layer, int chartIdx);

/// Whether the open dialog waits for an effect to end.
bool IsDialogEffect(GameLib& app);
void DialogEffectFlgOff(GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
