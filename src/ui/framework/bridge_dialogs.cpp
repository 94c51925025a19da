#include "ui/framework/bridge_dialogs.h"

#include "ui/framework/bases.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/effect.h"
#include "ui/framework/screen_work.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI::Bridge {
namespace {

/// Locks or unlocks the input of the screens behind a dialog, either on one layer or, if `layer` is
/// -1, on all layers.
void lock(GameLib& app, int layer, bool locked) {
    if (layer < 0) {
        Driver::SetInteractableNotDialogLayer(app, !locked);
    } else {
        Driver::SetInteractable(app, layer, !locked);
    }
}

void begin_effect(GameLib& app, const DialogEffect& effect) {
    if (effect.number == -1) return;
    Effect::SetObject(app, Effect::Request(app, effect.x, effect.y, effect.number));
    screen_work(app).m_IsDialogEffect = true;
}

/// Opens a dialog and locks the screens behind it. If the dialog can't be opened, the screens
/// aren't locked, because nothing would unlock them again.
bool begin_locked(GameLib& app, EDialog dialog, Driver::DialogContent content, int layer,
                  std::function<void(int)> decided) {
    const bool opened = Bridge::DialogBegin(
        app, dialog, std::move(content), [&app, layer, decided = std::move(decided)](int result) {
            lock(app, layer, false);
            decided(result);
        });
    if (opened) lock(app, layer, true);
    return opened;
}

}  // namespace

bool DialogBegin(GameLib& app, EDialog dialog, Driver::DialogContent content,
                 Driver::DialogDecision action) {
    if (!Driver::IsRunning(app) || IsDialogRunning(app)) return false;
    DialogEffectFlgOff(app);
    return Driver::DialogBegin(app, dialog, std::move(content), std::move(action));
}

void DialogEnd(GameLib& app, int result) {
    // Clear the flag before passing on the result, because that may open the next dialog.
    DialogEffectFlgOff(app);
    if (Driver::IsRunning(app)) Driver::DialogEnd(app, result);
}

bool DialogBeginEfe(GameLib& app, EDialog dialog, Driver::DialogContent content,
                    const DialogEffect& effect, Driver::DialogDecision action) {
    const bool opened = Bridge::DialogBegin(app, dialog, std::move(content), std::move(action));
    if (opened) begin_effect(app, effect);
    return opened;
}

bool ask_locked(GameLib& app, EDialog dialog, Driver::DialogContent content,
                Driver::DialogDecision action) {
    return begin_locked(app, dialog, std::move(content), -1, std::move(action));
}

void DialogBeginTypeMessage(GameLib& app, EDialog dialog, Message message,
                            std::function<void()> action) {
    const bool opened = begin_locked(app, dialog, {.text = message.text, .sub = message.sub},
                                     message.Layer, [action = std::move(action)](int) {
                                         if (action) action();
                                     });
    if (opened) begin_effect(app, message.effect);
}

void DialogBeginTypeSelect(GameLib& app, EDialog dialog, Message message,
                           std::vector<std::string> select, std::function<void()> action1,
                           std::function<void()> action2) {
    begin_locked(app, dialog,
                 {.text = message.text,
                  .sub = message.sub,
                  .select = std::move(select),
                  .safe = message.safe},
                 message.Layer,
                 [&app, action1 = std::move(action1), action2 = std::move(action2)](int result) {
                     Sound::PlaySe(app, ESound::OK);
                     const std::function<void()>& action = result == 0 ? action1 : action2;
                     if (action) action();
                 });
}

void ask(GameLib& app, ControllerBase* screen, Question question, std::function<void()> yes,
         std::function<void()> otherwise) {
    const auto if_there = [screen](std::function<void()> action) {
        return action ? while_alive(screen, std::move(action)) : std::function<void()>();
    };
    DialogBeginTypeSelect(
        app, EDialog::Dialog_Select2,
        {.text = std::move(question.text), .Layer = screen->Layer, .safe = question.safe},
        std::move(question.answers), if_there(std::move(yes)), if_there(std::move(otherwise)));
}

bool DialogBeginTypeChart(GameLib& app, int Layer, int chartIdx) {
    return begin_locked(app, EDialog::Dialog_Chart03, {.phase = chartIdx}, Layer, [](int) {});
}

bool IsDialogEffect(GameLib& app) { return screen_work(app).m_IsDialogEffect; }
void DialogEffectFlgOff(GameLib& app) { screen_work(app).m_IsDialogEffect = false; }

}  // namespace seirinki::XdGUI::Bridge
