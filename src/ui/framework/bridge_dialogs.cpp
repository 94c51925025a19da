/*
 * Opens dialogs through the driver and keeps the screens behind them from taking input in the
 * meantime. Most openers go through `open_dialog_over_layer`, which locks a layer once the dialog
 * is open and wraps the callback so that closing the dialog unlocks it. `DialogBegin` and
 * `DialogBeginEfe` lock nothing. An effect is started only after the dialog has opened, because
 * opening resets the effect flag.
 */
#include "ui/framework/bridge_dialogs.h"

#include "ui/framework/driver_fades.h"
#include "ui/framework/effect.h"
#include "ui/framework/screen_base.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI::Bridge {
namespace {

/// Locks or unlocks the input of the screens behind a dialog, on one layer or on all layers.
void set_input_locked(GameLib& app, int layer, bool locked) {
    if (layer == kAllLayers) {
        Driver::SetInteractableNotDialogLayer(app, !locked);
    } else {
        Driver::SetInteractable(app, layer, !locked);
    }
}

void play_dialog_effect(GameLib& app, const DialogEffect& effect) {
    if (effect.id == -1) return;  // the dialog has no effect
    Effect::SetObject(app, Effect::Request(app, effect.x, effect.y, effect.id));
    screen_state(app).m_IsDialogEffect = true;
}

/// Opens a dialog and locks the screens behind it. If the dialog can't be opened, the screens
/// aren't locked, because nothing would unlock them again.
bool open_dialog_over_layer(GameLib& app, EDialog dialog, Driver::DialogContent content, int layer,
                            std::function<void(int)> on_closed) {
    // `on_closed` is called without a check, so it must not be empty. The callback keeps a
    // reference to `app`, which has to outlive the dialog.
    const bool opened =
        Bridge::DialogBegin(app, dialog, std::move(content),
                            [&app, layer, on_closed = std::move(on_closed)](int result) {
                                // Unlock before calling `on_closed`. That call may open the next
                                // dialog, which locks the screens again; unlocking afterwards
                                // would undo the new lock.
                                set_input_locked(app, layer, false);
                                on_closed(result);
                            });
    if (opened) set_input_locked(app, layer, true);
    return opened;
}

}  // namespace

bool DialogBegin(GameLib& app, EDialog dialog, Driver::DialogContent content,
                 Driver::DialogDecision action) {
    // Checked before the flag is cleared, so a refused request doesn't disturb the effect of the
    // dialog that is already open.
    if (!Driver::IsRunning(app) || IsDialogRunning(app)) return false;
    DialogEffectFlgOff(app);
    return Driver::DialogBegin(app, dialog, std::move(content), std::move(action));
}

void DialogEnd(GameLib& app, int result) {
    // Clear the flag before passing on the result, because that may open the next dialog.
    DialogEffectFlgOff(app);
    // If no screen is running, the result is dropped.
    if (Driver::IsRunning(app)) Driver::DialogEnd(app, result);
}

bool DialogBeginEfe(GameLib& app, EDialog dialog, Driver::DialogContent content,
                    const DialogEffect& effect, Driver::DialogDecision action) {
    const bool opened = Bridge::DialogBegin(app, dialog, std::move(content), std::move(action));
    if (opened) play_dialog_effect(app, effect);
    return opened;
}

bool open_modal_dialog(GameLib& app, EDialog dialog, Driver::DialogContent content,
                       Driver::DialogDecision action) {
    return open_dialog_over_layer(app, dialog, std::move(content), kAllLayers, std::move(action));
}

void DialogBeginTypeMessage(GameLib& app, EDialog dialog, Message message,
                            std::function<void()> action) {
    // The text is copied rather than moved, and `message` stays whole for its effect below. If the
    // dialog doesn't open, neither the effect nor `action` runs.
    const bool opened =
        open_dialog_over_layer(app, dialog, {.text = message.text, .sub = message.sub},
                               message.Layer, [action = std::move(action)](int) {
                                   if (action) action();
                               });
    if (opened) play_dialog_effect(app, message.effect);
}

void DialogBeginTypeSelect(GameLib& app, EDialog dialog, Message message,
                           std::vector<std::string> select, std::function<void()> action1,
                           std::function<void()> action2) {
    open_dialog_over_layer(
        app, dialog,
        {.text = message.text,
         .sub = message.sub,
         .select = std::move(select),
         .is_harmless = message.is_harmless},
        message.Layer,
        [&app, action1 = std::move(action1), action2 = std::move(action2)](int result) {
            Sound::PlaySe(app, ESound::OK);
            // Only result 0 counts as the first answer. With three answers, results 1 and 2 both
            // lead to `action2`.
            const bool is_first_answer = result == 0;
            const std::function<void()>& action = is_first_answer ? action1 : action2;
            if (action) action();
        });
}

void ask_question(GameLib& app, ControllerBase* screen, Question question,
                  std::function<void()> on_yes, std::function<void()> on_no) {
    const auto if_screen_exists = [screen](std::function<void()> action) {
        // An empty function has to stay empty. Wrapped, it would pass the `if (action)` test in
        // `DialogBeginTypeSelect`, and calling the empty function inside would throw.
        return action ? while_alive(screen, std::move(action)) : std::function<void()>();
    };
    // `screen` must not be null, since its layer is read here. Only that layer is locked, not the
    // other open screens.
    DialogBeginTypeSelect(app, EDialog::Dialog_Select2,
                          {.text = std::move(question.text),
                           .Layer = screen->Layer,
                           .is_harmless = question.is_harmless},
                          std::move(question.answers), if_screen_exists(std::move(on_yes)),
                          if_screen_exists(std::move(on_no)));
}

bool DialogBeginTypeChart(GameLib& app, int Layer, int chartIdx) {
    // The chart index travels in `phase`. Closing a chart has no consequence, but a callback that
    // does nothing is still needed because it is called unchecked.
    return open_dialog_over_layer(app, EDialog::Dialog_Chart03, {.phase = chartIdx}, Layer,
                                  [](int) {});
}

bool IsDialogEffect(GameLib& app) { return screen_state(app).m_IsDialogEffect; }
void DialogEffectFlgOff(GameLib& app) { screen_state(app).m_IsDialogEffect = false; }

}  // namespace seirinki::XdGUI::Bridge
