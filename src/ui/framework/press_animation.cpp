#include "ui/framework/press_animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace seirinki::XdGUI {
namespace {

/// Keeps the touch area of a button in place while the button moves or shrinks. Otherwise, a finger
/// at the edge would no longer touch the button. `uncovered_edges` is the width of the strip that
/// the button no longer covers on each side: left, bottom, right, top.
void keep_touch_area(rt::Object& button, rt::Vec4 uncovered_edges, bool is_pressed) {
    if (auto* image = button.get<rt::ui::Image>())
        image->hit_inset += is_pressed ? -uncovered_edges : uncovered_edges;
}

}  // namespace

void set_shrunk(rt::Object& button, bool is_pressed) {
    constexpr float kPressedScale = 0.9f;
    button.set_scale(is_pressed ? rt::Vec3(kPressedScale, kPressedScale, 1) : rt::Vec3(1));
    // The touch area is measured in the units of the shrunk button, in which the full button is
    // larger than the box.
    const rt::Vec2 size = rt::ui::box_of(button).size(), full_size = size / kPressedScale;
    const rt::Vec2 uncovered_edge = (full_size - size) / 2.0f;
    keep_touch_area(button, {uncovered_edge, uncovered_edge}, is_pressed);
}

void ButtonAnimePushMove::start() {
    // An element with `PointerEvents`, such as `UiSoftButton`, handles presses itself.
    if (object().get<rt::ui::PointerEvents>()) set_enabled(false);
}

bool ButtonAnimePushMove::is_greyed_out() const {
    const rt::ui::Button* button = object().get<rt::ui::Button>();
    constexpr float kFullBrightness = 1;
    return button && button->state_image && button->state_image->colour.r < kFullBrightness;
}

void ButtonAnimePushMove::press() {
    if (isPointerDown || isStopAnime || (!isKyouseiAnime && is_greyed_out())) return;
    isPointerDown = true;
    isPointerExit = false;
    set_pressed_look(true);
}

void ButtonAnimePushMove::end_press() {
    if (!isPointerDown) return;
    isPointerDown = false;
    set_pressed_look(false);
}

void ButtonAnimePushMove::handle_release(const rt::ui::Pointer&) {
    end_press();
    isPointerExit = false;
}

void ButtonAnimePushMove::handle_enter(const rt::ui::Pointer&) {
    if (isPointerExit) press();
}

void ButtonAnimePushMove::handle_leave(const rt::ui::Pointer&) {
    if (isPointerDown) isPointerExit = true;
    end_press();
}

void ButtonAnimePushMove::on_hidden() {
    end_press();
    isPointerExit = false;
}

void ButtonAnimePushMove::set_pressed_look(bool is_pressed) {
    // Templates mark the buttons that shrink in their names. All others move to the lower right.
    const bool shrinks = object().name.find("_sc_") != std::string::npos;
    if (shrinks) return set_shrunk(object(), is_pressed);
    constexpr float kPressOffset = 3;
    rt::ui::box_of(object()).position +=
        is_pressed ? rt::Vec2(kPressOffset, -kPressOffset) : rt::Vec2(-kPressOffset, kPressOffset);
    keep_touch_area(object(), {kPressOffset, 0, 0, kPressOffset}, is_pressed);
}

void ImageBlink::SetBlinkActive(bool active) {
    if (active == object().active()) return;
    if (active) m_TimeAmplitude = 0;
    object().set_active(active);
}

void ImageBlink::start() { update_opacity(); }

void ImageBlink::update() {
    if (m_Pause) return;
    m_TimeAmplitude += scene().clock.delta;
    update_opacity();
}

void ImageBlink::update_opacity() {
    const float opacity = getAmplitude(m_DataMin, m_DataMax, m_AmpTime, m_TimeAmplitude);
    if (auto* image = object().get<rt::ui::Image>()) {
        image->colour.a = std::clamp(opacity, 0.0f, 1.0f);
    }
}

float getAmplitude(float sizeMin, float sizeMax, float ampTime, float time) {
    const float max = std::max(sizeMin, sizeMax), amplitude = std::abs(sizeMax - sizeMin) / 2;
    if (ampTime <= 0 || amplitude == 0) return max;
    const float fraction = time / ampTime - std::floor(time / ampTime);
    float wave = std::sin(fraction * 2 * std::numbers::pi_v<float>);
    if (std::abs(wave) >= 0.99f) wave = std::round(wave);  // the pause at both ends
    return max - amplitude + amplitude * wave;
}

}  // namespace seirinki::XdGUI
