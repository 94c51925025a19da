#include "runtime/ui/pointer.h"
#include "ui/framework/dialogs/all.h"
#include "ui/framework/dialogs/dialog.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/effect.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/start.h"

namespace seirinki::XdGUI {
namespace {

/// A message. It may come with an effect, which plays before the text appears.
class Dialog_Text_View : public DialogView {
  public:
    explicit Dialog_Text_View(GameLib& app) : DialogView(app), UiWindow(app) {}

    MessageWindow UiWindow;

    void Initialize(const Mapper& uiCache) override {
        UiWindow.Initialize(uiCache.child("dialogK"));
        UiWindow.SetText(DialogText);
        if (DialogSub) UiWindow.SetSubText(*DialogSub);
        const bool waits_for_effect = Bridge::IsDialogEffect(app);
        UiWindow.SetActive(!waits_for_effect);
        start_fade_in();
    }
};

class Dialog_Text_Controller : public DialogController {
  public:
    using DialogController::DialogController;

    void Setup() override {
        InputFocus::SetFocusAdd(app, Layer, window(), [this] { close_if_read(m_ConfirmSound); });
        InputFocus::FocusSet(app, &window());
    }

  private:
    ESound m_ConfirmSound = ESound::OK;
    double text_shown_at_ = -1;  ///< time at which the text appeared after an effect, or -1

    MessageWindow& window() { return static_cast<Dialog_Text_View*>(view())->UiWindow; }

    /// Closes the message, unless its text has only just appeared after an effect: the press was
    /// then meant to end the effect, and the player hasn't read the text yet.
    void close_if_read(ESound sound) {
        const bool was_readable = scene().clock.real_now - text_shown_at_ > rt::ui::kReadingSeconds;
        if (m_Phase == EPhase::Run && was_readable) close(kNoChoice, sound);
    }

    void on_opened() override {
        const bool has_effect = Bridge::IsDialogEffect(app);
        m_Phase = has_effect ? EPhase::Efect : EPhase::Run;
        if (has_effect) m_ConfirmSound = ESound::None;  // the effect has its own sound
    }

    void on_back() override { close_if_read(ESound::OK); }

    void on_frame() override {
        window().Run(scene().clock.now);
        if (m_Phase == EPhase::Efect) return wait_for_effect();
        if (m_Phase != EPhase::Run || !window().m_isBackSelect) return;
        window().m_isBackSelect = false;
        close_if_read(ESound::OK);
    }

    /// Shows the text when the effect has ended. A tap outside the window ends the effect early.
    void wait_for_effect() {
        if (Bridge::Effect::IsRunning(app)) {
            const bool was_tapped = std::exchange(window().m_isBackSelect, false);
            if (!was_tapped) return;
        }
        Bridge::Effect::Destory(app);
        Bridge::DialogEffectFlgOff(app);
        window().SetActive(true);
        text_shown_at_ = scene().clock.real_now;
        m_Phase = EPhase::Run;
    }
};

}  // namespace

void add_dialog_text(GameLib& app) {
    add_screen<Dialog_Text_View, Dialog_Text_Controller>(app, "Dialog_Text");
}

}  // namespace seirinki::XdGUI
