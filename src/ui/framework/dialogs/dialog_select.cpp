#include "ui/framework/colours.h"
#include "ui/framework/dialogs/all.h"
#include "ui/framework/dialogs/dialog.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/start.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {
namespace {

/// A question with a button for each answer, in the order of the answers.
class SelectView : public DialogView {
  public:
    SelectView(GameLib& app, std::vector<std::string_view> paths)
        : DialogView(app), paths_(std::move(paths)) {}

    std::vector<std::unique_ptr<UiButtonExt>> m_ButtonList;

    void Initialize(const Mapper& uiCache) override {
        if (auto* text = uiCache.get<rt::ui::Text>("dialogYN/TEXT1")) {
            show_question(*text);
            if (auto* window = uiCache.get<rt::ui::Box>("dialogYN/waku"))
                widen_to_fit(*window, *text);
        }
        if (rt::Object* shadow = uiCache.object("shadow")) shadow->set_active(false);
        if (!IsDialogHarmless) move_answers_away_from_pointer(uiCache);
        if (object().get<rt::ui::Box>()) add_backdrop(app, object());
        for (std::size_t i = 0; i < paths_.size(); ++i) {
            rt::Object* button = uiCache.object(paths_[i]);
            if (!button) continue;
            m_ButtonList.push_back(
                std::make_unique<UiButtonExt>(app, *button, static_cast<int>(i)));
            m_ButtonList.back()->SetText(i < DialogSelect.size() ? DialogSelect[i] : "");
        }
        start_fade_in();
    }

    std::vector<ISelectable*> buttons() const {
        std::vector<ISelectable*> buttons;
        for (const auto& button : m_ButtonList) buttons.push_back(button.get());
        return buttons;
    }

  private:
    /// Protects all answers from an accidental second click, except the last one, which is safe.
    void move_answers_away_from_pointer(const Mapper& uiCache) {
        for (std::size_t i = 0; i + 1 < paths_.size(); ++i) {
            if (rt::Object* answer = uiCache.object(paths_[i])) move_away_from_pointer(*answer);
        }
    }

    /// Writes the question and, if there is one, a second text in light red below it.
    void show_question(rt::ui::Text& text) {
        text.text = DialogText;
        if (DialogText.find('\n') != std::string::npos) Layout::SetTextCenteringMode(text);
        if (!DialogSub) return;
        constexpr float kTextOffset = 20, kSubTextOffset = 32, kSubTextSize = 20;
        text.box().position.y += kTextOffset;
        rt::ui::Text& sub = *rt::ui::clone_beside(text.object()).get<rt::ui::Text>();
        sub.box().position.y -= kSubTextOffset;
        sub.text = *DialogSub;
        sub.font_size = kSubTextSize;
        sub.colour = Bridge::COLOR_LIGHT_RED;
    }

    std::vector<std::string_view> paths_;
};

struct Dialog_Select2_View : SelectView {
    explicit Dialog_Select2_View(GameLib& app)
        : SelectView(app, {"w240_dialog_Y_BTN/w240_dialog_YN_button",
                           "w240_dialog_N_BTN/w240_dialog_YN_button"}) {}
};

struct Dialog_Select3_View : SelectView {
    explicit Dialog_Select3_View(GameLib& app)
        : SelectView(app, {"w240_dialog_YN_R_BTN/w240_dialog_YN_button",
                           "w240_dialog_YN_C_BTN/w240_dialog_YN_button",
                           "w240_dialog_YN_L_BTN/w240_dialog_YN_button"}) {}
};

/// The last answer is the safe choice. The back key selects it, and it has the focus at first,
/// unless the player can't lose anything (`IsDialogHarmless`). While the dialog is open, `m_Result`
/// is the answer with the focus.
class SelectController : public DialogController {
  public:
    static constexpr bool kReversed = true;

    /// With `reversed`, the buttons are arranged from right to left, as in the dialog with three
    /// answers.
    SelectController(GameLib& app, bool reversed) : DialogController(app), reversed_(reversed) {}

    void Setup() override {
        const std::vector<ISelectable*> buttons = view()->buttons();
        if (buttons.empty()) return;
        InputFocus::SetFocusAdd(app, Layer, buttons, [this](int index) { m_Result = index; });
        InputFocus::ButtonKeyConnectLR(buttons, reversed_);
        m_Result = view()->IsDialogHarmless ? 0 : last_answer();
        InputFocus::FocusSet(app, buttons[m_Result], is_key_input());
    }

  private:
    SelectView* view() const { return static_cast<SelectView*>(DialogController::view()); }
    int last_answer() const { return static_cast<int>(view()->m_ButtonList.size()) - 1; }

    void on_opened() override {
        m_Phase = EPhase::Run;
        for (const auto& button : view()->m_ButtonList) {
            button->SetOnClickListener([this](int id) { Decision(id); });
        }
    }

    void on_back() override {
        m_Result = last_answer();
        Decision(m_Result);
    }

    void on_frame() override {
        for (const auto& button : view()->m_ButtonList) button->Run();
        if (!Driver::state(app).isKeyInputFlagChange || m_Phase == EPhase::Exit) return;
        for (const auto& button : view()->m_ButtonList) {
            const bool has_cursor = is_key_input() && button->Id == m_Result;
            if (has_cursor)
                InputFocus::FocusSet(app, button.get());
            else
                button->SetSelected(false);
        }
    }

    /// Selects an answer and closes the dialog. While the player uses keys, a tap on a button
    /// without the cursor only moves the cursor to that button.
    void Decision(int answer) {
        if (m_Phase == EPhase::Exit) return;
        if (answer != m_Result && is_key_input()) {
            InputFocus::FocusSet(app, view()->m_ButtonList[answer].get());
            return;
        }
        close(answer, ESound::OK);
    }

    bool reversed_;
};

struct Dialog_Select2_Controller : SelectController {
    explicit Dialog_Select2_Controller(GameLib& app) : SelectController(app, !kReversed) {}
};

struct Dialog_Select3_Controller : SelectController {
    explicit Dialog_Select3_Controller(GameLib& app) : SelectController(app, kReversed) {}
};

}  // namespace

void add_dialog_select(GameLib& app) {
    add_screen<Dialog_Select2_View, Dialog_Select2_Controller>(app, "Dialog_Select2");
    add_screen<Dialog_Select2_View, Dialog_Select2_Controller>(app, "Dialog_Gatya_Share");
    add_screen<Dialog_Select3_View, Dialog_Select3_Controller>(app, "Dialog_Select3");
}

}  // namespace seirinki::XdGUI
