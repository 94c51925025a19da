/*
 * Shows a message with a single button, and each way out of it ends in the same result,
 * `kNoChoice`. The view fills in the texts and creates the button. The controller's `Setup` then
 * connects that button to clicks and the focus, so the view must be initialized first. After
 * opening, `on_frame` runs the button and also closes the dialog by itself once an effect that was
 * present at opening has ended.
 */
#include "ui/framework/dialogs/all.h"
#include "ui/framework/dialogs/dialog.h"
#include "ui/framework/effect.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/start.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {
namespace {

/// A dialog with a title, an explanation and one button.
class Dialog_Save_First_View : public DialogView {
  public:
    using DialogView::DialogView;

    std::unique_ptr<UiButton> m_Button;

    void Initialize(const Mapper& uiCache) override {
        const Mapper window = uiCache.child("dialogK");
        if (auto* title = window.get<rt::ui::Text>("./TEXT1")) {
            title->text = DialogText;
            if (DialogText.find('\n') != std::string::npos) {
                title->align_x = rt::AlignX::centre;
                title->align_y = rt::AlignY::baseline;
            }
        }
        if (auto* text = window.get<rt::ui::Text>("./TEXT2")) text->text = DialogSub.value_or("");
        if (rt::Object* shadow = window.object("Shadow")) shadow->set_active(false);
        if (window) add_backdrop(app, *window.root());
        if (rt::Object* button = uiCache.object("SelectYes1Button")) {
            m_Button = std::make_unique<UiButton>(app, *button, 0);
            m_Button->SetText(DialogSelect.empty() ? "" : DialogSelect[0]);
        }
        start_fade_in();
    }
};

class Dialog_Save_First_Controller : public DialogController {
  public:
    using DialogController::DialogController;

    void Setup() override {
        UiButton* button = view()->m_Button.get();
        // Without a button there is nothing to focus, but the back key and the end of an effect
        // still close the dialog.
        if (!button) return;
        button->SetOnClickListener([this](int) { close(kNoChoice, ESound::OK); });
        InputFocus::SetFocusAdd(app, Layer, *button, [this] { close(kNoChoice, ESound::OK); });
        InputFocus::FocusSet(app, button, is_key_input());
    }

  private:
    bool m_IsDrawEffect = false;  ///< the dialog closes by itself when its effect has ended

    Dialog_Save_First_View* view() const {
        return static_cast<Dialog_Save_First_View*>(DialogController::view());
    }
    void on_opened() override {
        // Remembered at opening, because `IsRunning` is false both after an effect and when there
        // was none. Without this flag, a dialog without an effect would close in its first frame.
        m_IsDrawEffect = Bridge::Effect::IsSetObject(app);
        m_Phase = EPhase::Run;
    }
    void on_back() override { close(kNoChoice, ESound::OK); }
    void on_frame() override {
        if (view()->m_Button) view()->m_Button->Run();
        const bool has_effect_ended = m_IsDrawEffect && !Bridge::Effect::IsRunning(app);
        if (m_Phase == EPhase::Run && has_effect_ended) close(kNoChoice, ESound::OK);
    }
};

}  // namespace

void add_dialog_notice(GameLib& app) {
    add_screen<Dialog_Save_First_View, Dialog_Save_First_Controller>(app, "Dialog_Save_First");
}

}  // namespace seirinki::XdGUI
