/*
 * Offers helpers for the screens: a frozen copy of the last frame that hides rebuilding, a
 * backdrop that notices presses, and adjustments of boxes and captions. The freeze is controlled
 * by `m_NotFlipCount`: `SetNotFlip` sets it and starts the capture, `UpdateNotFlip` counts it down
 * once per frame, and the copy is removed when it reaches 0. The capture itself happens only after
 * the current frame has been presented, so it has to check the count again by then.
 */
#include "ui/framework/driver_services.h"

#include "render/render_state.h"
#include "runtime/camera.h"
#include "runtime/machine.h"
#include "runtime/material.h"
#include "runtime/ui/button.h"
#include "runtime/ui/canvas.h"
#include "runtime/ui/pointer.h"
#include "runtime/ui/text.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/layout.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Driver {
namespace {

/// Copies the finished frame and shows the copy above everything else.
rt::Routine freeze_frame(GameLib& app) {
    co_await rt::after_present();
    State& driver = state(app);
    rt::Object* root = driver.object.get();
    rt::Machine* machine = screen_state(app).scene->machine;
    // Things may have changed during the wait. The freeze may have been cancelled, or an earlier
    // capture may have made the copy already, as when a freeze is set, cancelled and set again
    // within one frame.
    if (!root || !machine || driver.m_NotFlipCount == 0 || driver.m_NotFlipObj) co_return;
    auto frozen_frame = rt::Texture::create_render_target(machine->width(), machine->height());
    const bool is_undrawn = app.sys->draw && app.sys->draw->is_frame_hidden;
    // If the frame wasn't drawn, the copy stays black.
    if (!is_undrawn) rt::blit(machine->framebuffer(), frozen_frame, rt::Material("copy"));
    rt::Object& object = root->scene().create("Not_Flip", root);
    // The anchors span the whole parent, so the copy fills the driver's area.
    rt::ui::box_of(object).anchor_min = {0, 0};
    rt::ui::box_of(object).anchor_max = {1, 1};
    object.add<rt::ui::TextureImage>().texture = std::move(frozen_frame);
    driver.m_NotFlipObj = object;
}

void remove_frozen_frame(GameLib& app) {
    State& driver = state(app);
    if (driver.m_NotFlipObj) driver.m_NotFlipObj->destroy_now();
    driver.m_NotFlipObj = nullptr;
    // A capture that is still waiting sees this 0 and ends without making a copy.
    driver.m_NotFlipCount = 0;
}

rt::Routine unlock_input_next_frame(GameLib& app, std::function<void()> action) {
    co_await rt::next_frame();
    // Unlocks before calling `action`, so that a lock set by `action`, for example by starting a
    // transition, stays in force.
    DisableFrameInteractable(app, false);
    if (action) action();
}

/// Keeps an object as large as the screen, whatever the shape of the window.
class FullScreenBox : public rt::ui::BoxComponent {
  public:
    explicit FullScreenBox(GameLib& app) : app_(app) {}
    // Reads the current screen size on each call, so the box follows a change of the window's
    // shape.
    void fit_to_contents() override {
        Layout::SetAnchorCenter(box(), {Bridge::ScreenWidth(app_), Bridge::ScreenHeight(app_)});
    }

  private:
    GameLib& app_;
};

}  // namespace

void SetNotFlip(GameLib& app, int count) {
    if (!IsActive(app)) return;
    if (count < 1) return remove_frozen_frame(app);
    // Has to be read before the count is overwritten. If a freeze is already running, the call
    // only restarts the count and keeps the existing copy.
    const bool needs_capture = state(app).m_NotFlipCount == 0;
    // With a `count` of 3, this stores 4. The updates leave 3 in this frame, then 2 and 1, and the
    // copy is removed in the third frame after this one.
    state(app).m_NotFlipCount = count + 1;  // `UpdateNotFlip` still counts down in this frame
    if (needs_capture) start_routine(app, freeze_frame(app));
}

void SetNotFlipWait(GameLib& app, int count, std::function<void()> action) {
    // If the driver isn't active, `action` is never called.
    if (!IsActive(app)) return;
    DisableFrameInteractable(app, true);
    SetNotFlip(app, count);
    start_routine(app, unlock_input_next_frame(app, std::move(action)));
}

void CancelNotFlip(GameLib& app) {
    if (state(app).m_NotFlipCount > 0) remove_frozen_frame(app);
}

int NotFlipCount(GameLib& app) { return state(app).m_NotFlipCount; }

void UpdateNotFlip(GameLib& app) {
    State& driver = state(app);
    if (driver.m_NotFlipCount < 1) return;
    --driver.m_NotFlipCount;
    if (driver.m_NotFlipCount == 0) remove_frozen_frame(app);
}

void SetBorderOutTapArea(GameLib& app, rt::Object& object, std::function<void()> upAction) {
    // All backdrops share this flag, so a press on an earlier one must not count for the new one.
    state(app).m_isNextSelect = false;
    if (auto* image = object.get<rt::ui::Image>()) image->is_hit_target = true;
    auto& events = object.add<rt::ui::PointerEvents>();
    // The handlers keep a reference to `app`, which therefore has to outlive the object.
    events.on_down = [&app] { state(app).m_isNextSelect = true; };
    events.on_exit = [&app] { state(app).m_isNextSelect = false; };
    events.on_up = std::move(upAction);
}

void SetRectTransformWindow(GameLib& app, rt::Object& object) {
    object.add<FullScreenBox>(app).fit_to_contents();
}

float offset_to_avoid_press(GameLib& app, rt::Object& element) {
    constexpr float kMargin = 24;
    const auto* canvas = state(app).object->get<rt::ui::Canvas>();
    const std::vector<rt::ui::Pointers*> pointers =
        element.scene().running_components<rt::ui::Pointers>();
    if (!canvas || pointers.empty() || state(app).KeyInputFlag) return 0;
    // Converts the press from pixels to canvas coordinates, so that it can be compared with the
    // corners of the element.
    const rt::Vec2 press = canvas->pixel_to_canvas(pointers.front()->last_press_pixel());
    const auto [lower_left, upper_left, upper_right, lower_right] =
        rt::ui::box_of(element).corners();
    const rt::Vec2 low = rt::Vec2(lower_left) - kMargin, high = rt::Vec2(upper_right) + kMargin;
    const rt::Rect area{low.x, low.y, high.x - low.x, high.y - low.y};
    if (!area.contains(press)) return 0;
    // Move the element up if the press is in its lower half, otherwise down.
    const bool is_in_lower_half = press.y < (low.y + high.y) / 2;
    // Moves the element just far enough to leave the margin between it and the press. If it spans
    // y = 100 to 200, the area spans 76 to 224. A press at 130 gives 54, which puts the lower edge
    // at 154. A press at 180 gives -44, which puts the upper edge at 156.
    return is_in_lower_half ? press.y - low.y : press.y - high.y;
}

void SetButtonFont(rt::Object& object) {
    using rt::AlignY;
    constexpr float kSmallFontSize = 24;
    for (const rt::ui::Button* button : object.all<rt::ui::Button>()) {
        for (rt::ui::Text* text : button->object().all<rt::ui::Text>(false)) {
            // Captions with another vertical alignment stay as they are. Both alignments assigned
            // below are in this list, so a repeated call gives the same result.
            const bool needs_alignment = text->align_y == AlignY::top ||
                                         text->align_y == AlignY::bottom ||
                                         text->align_y == AlignY::midline;
            if (needs_alignment)
                text->align_y =
                    text->font_size <= kSmallFontSize ? AlignY::bottom : AlignY::midline;
        }
    }
}

std::string ChangeTextLine(const std::vector<std::string>& lines) {
    std::string text;
    // The line break goes in front of each line but the first, so the text doesn't end with an
    // added one. An empty list gives an empty text.
    for (std::size_t i = 0; i < lines.size(); ++i) text += (i ? "\n" : "") + lines[i];
    return text;
}

}  // namespace seirinki::XdGUI::Driver
