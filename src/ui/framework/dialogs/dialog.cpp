/*
 * Takes a dialog from its fade-in to its result, and provides the message window and the backdrop.
 * `Run` waits for the fade-in to end before it opens the dialog, and for the fade-out to end
 * before it passes on the result. In between, `close` only stores the result and starts the
 * fade-out. A tap on the backdrop reaches the message window as a flag that other code has to poll
 * and clear.
 */
#include "ui/framework/dialogs/dialog.h"

#include <algorithm>

#include "ui/framework/common.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

void DialogView::start_fade_in() {
    Driver::CanvasFadeInit(app, DialogLayer);
    Driver::StartCanvasFadeIn(app, DialogLayer, Driver::FADE_SPD_DIALOG, Driver::kTransparent);
}

void DialogView::move_away_from_pointer(rt::Object& answer) {
    const float offset = Driver::offset_to_avoid_press(app, answer);
    // All parts present now move by the same offset, which keeps their arrangement. Parts added
    // later stay where they are put.
    for (rt::Object* part : object().children()) rt::ui::box_of(*part).position.y += offset;
}

void DialogView::ExitFade() {
    constexpr int kSteps = 1;
    Driver::StartCanvasFadeOut(app, DialogLayer, kSteps, Driver::kOpaque);
}

void DialogController::Initialize() { Bridge::BackBtn::Init(app); }

bool DialogController::is_key_input() const { return Driver::state(app).KeyInputFlag; }

/// Handles the back key. Always returns true, so that the screens below the dialog don't receive
/// the key.
bool DialogController::Back() {
    // During the fades the key is swallowed without any effect.
    if (m_Phase == EPhase::Run) on_back();
    return true;
}

void DialogController::Run() {
    on_frame();
    if (m_Phase == EPhase::Init && Driver::IsCanvasFadeInEnd(app, DialogLayer)) {
        // An override must leave the phase `Init`, or it is called again on the next frame.
        on_opened();
    } else if (m_Phase == EPhase::Exit && Driver::IsCanvasFadeOutEnd(app, DialogLayer)) {
        Bridge::BackBtn::Clear(app);
        Bridge::DialogEnd(app, m_Result);
        on_closed();
    }
}

void DialogController::close(int result, ESound sound) {
    // The first result counts: a second call during the fade-out neither replaces it nor plays
    // another sound.
    if (m_Phase == EPhase::Exit) return;
    m_Phase = EPhase::Exit;
    m_Result = result;
    if (sound != ESound::None) Bridge::Sound::PlaySe(app, sound);
    // The cast isn't checked, so a controller of this class must be paired with a `DialogView`.
    static_cast<DialogView*>(view())->ExitFade();
}

void add_backdrop(GameLib& app, rt::Object& object, std::function<void()> on_tap) {
    rt::Object& back = Layout::SetDarkBack(app, object);
    const auto on_release = [&app, on_tap = std::move(on_tap)] {
        // The flag is cleared even without `on_tap`, so that it can't make a later release count.
        const bool began_on_backdrop = std::exchange(Driver::state(app).m_isNextSelect, false);
        if (began_on_backdrop && on_tap) on_tap();
    };
    Driver::SetBorderOutTapArea(app, back, on_release);
}

void widen_to_fit(rt::ui::Box& window, const rt::ui::Text& text) {
    constexpr float kMargins = 80;
    float& width = window.size_offset.x;
    // The window only grows. At a width of 300, a text of 250 widens it to 330, but a text of 200
    // leaves it at 300.
    width = std::max(width, text.text_size().x + kMargins);
}

void MessageWindow::OtherInit() {
    m_Text = GetText("./TEXT1");
    m_Arrow = GetObj("Textpush/Textpush");
    // `Run` measures each offset from this resting position. Starting from the current position
    // instead would let the arrow drift.
    if (m_Arrow) m_ArrowY = rt::ui::box_of(*m_Arrow).position.y;
    m_Frame = GetObj("YN_dialog_waku/YN_dialog_waku");
    if (rt::Object* shadow = m_Mapper.find("shadow")) shadow->set_active(false);
    if (!Root()) return;
    ISelectable* self = this;
    // The tap area may outlive the window, so `this` may be used only after the handle has been
    // tested.
    add_backdrop(app, *Root(), [this, self = Handle<ISelectable>(self)] {
        if (self) m_isBackSelect = true;
    });
}

void MessageWindow::SetText(std::string_view text) {
    if (!m_Text) return;
    m_Text->text = text;
    if (text.find('\n') != text.npos) Layout::SetTextCenteringMode(*m_Text);
    // The width is measured from the label, so the text must be set first.
    fit_to_text();
}

void MessageWindow::fit_to_text() {
    if (m_Frame && m_Frame->parent()) widen_to_fit(rt::ui::box_of(*m_Frame->parent()), *m_Text);
}

void MessageWindow::SetSubText(std::string_view text) {
    if (!m_Text) return;
    // The text is appended without a separator; a caller that wants a new line must include the
    // break.
    m_Text->text += text;
    Layout::SetTextCenteringMode(*m_Text);
    fit_to_text();
}

void MessageWindow::Run(double time) {
    if (!m_Arrow) return;
    rt::ui::box_of(*m_Arrow).position.y =
        m_ArrowY - Common::BezieCursorMoveGet(Common::kArrowTravel, time);
}

void MessageWindow::SetActive(bool active) {
    if (m_Text) m_Text->object().set_active(active);
    if (m_Arrow) m_Arrow->set_active(active);
    if (m_Frame) m_Frame->set_active(active);
}

}  // namespace seirinki::XdGUI
