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

/// Dialogs, as the engine and the screens open them.
namespace seirinki::XdGUI::Bridge {

/// Opens a dialog when screens run and none is open; else false, and `action` is never called.
bool DialogBegin(GameLib& app, EDialog dialog, Driver::DialogContent content,
                 Driver::DialogDecision action = {});
/// Closes it and tells its result.
void DialogEnd(GameLib& app, int result);
using Driver::IsDialogRunning;

/// The same with all screens locked until it has answered.
bool ask_locked(GameLib& app, EDialog dialog, Driver::DialogContent content,
                Driver::DialogDecision action);

/// An effect that plays before the text of a message appears.
struct DialogEffect {
    int number = -1;
    int x = 0, y = 0;
};

/// Any dialog with such an effect. Nobody calls it yet.
bool DialogBeginEfe(GameLib& app, EDialog dialog, Driver::DialogContent content,
                    const DialogEffect& effect, Driver::DialogDecision action = {});

/// What is asked or told, and which layer waits meanwhile; -1 for all.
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
/// Asks; the first answer runs `action1`, any other `action2`.
void DialogBeginTypeSelect(GameLib& app, EDialog dialog, Message message,
                           std::vector<std::string> select, std::function<void()> action1,
                           std::function<void()> action2 = {});
/// Asks for a screen, which waits meanwhile. Unless it has gone by then, the first answer runs
/// `yes` and any other `otherwise`.
void ask(GameLib& app, ControllerBase* screen, Question question, std::function<void()> yes,
         std::function<void()> otherwise = {});
/// Shows the pages of a help chart; false when no dialog can open now.
bool DialogBeginTypeChart(GameLib& app, int Layer, int chartIdx);

/// The open dialog came with an effect that it waits for.
bool IsDialogEffect(GameLib& app);
void DialogEffectFlgOff(GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
