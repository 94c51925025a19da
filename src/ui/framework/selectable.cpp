/*
 * Shows the cursor image that fits a widget's mode and passes button clicks on with the widget's
 * `Id`. `SetMode` switches the images, then `Run` changes the opacity in each call while the mode
 * is `Select`. Missing images and buttons are skipped.
 */
#include "ui/framework/selectable.h"

#include <utility>

#include "runtime/ui/button.h"
#include "runtime/ui/image.h"
#include "ui/framework/common.h"
#include "ui/framework/driver.h"

namespace seirinki::XdGUI {

SelectableCursor::SelectableCursor(GameLib& app, rt::ui::Image* select, rt::ui::Image* decision)
    : app_(&app), select_(select), decision_(decision) {
    SetMode(Mode::None);
}

// Leaves the visibility of old and new images alone; the mode reaches the new ones at the next
// `SetMode`.
void SelectableCursor::SetImage(rt::ui::Image* select, rt::ui::Image* decision) {
    select_ = select;
    decision_ = decision;
}

void SelectableCursor::SetMode(Mode mode) {
    mode_ = mode;
    const bool is_decision = mode == Mode::Decision;
    // `select_` and `decision_` may be the same image, so hide one before showing the other.
    if (is_decision && decision_) {
        SetImageActive(select_, false);
        SetImageActive(decision_, true);
        return;
    }
    // `Decision` without its own image also ends here and shows `select_`, without a pulse.
    SetImageActive(decision_, false);
    SetImageActive(select_, mode != Mode::None);
}

/// Shows or hides an image of the cursor. Showing it restarts the pulse.
void SelectableCursor::SetImageActive(const Handle<rt::ui::Image>& image, bool active) {
    if (!image) return;
    image->object().set_active(active);
    if (!active) return;
    Driver::FrameCountInit(*app_);
    // `Run` may have left the image half transparent.
    image->colour = {1, 1, 1, 1};
}

void SelectableCursor::Run(int frameCount) {
    if (mode_ != Mode::Select || !select_ || !select_->object().active()) return;
    select_->colour = {1, 1, 1, Common::pulse_opacity(frameCount)};
}

void ISelectable::add_click_listener(const Handle<rt::ui::Button>& button,
                                     std::function<void(int)> action) const {
    if (!button) return;
    // `Id` is read at the click, so a reused row reports its current index.
    button->on_click.add([self = Handle<const ISelectable>(this), action = std::move(action)] {
        if (self) action(self->Id);
    });
}

}  // namespace seirinki::XdGUI
