#include "ui/framework/press_animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace seirinki::XdGUI {
namespace {

/// Keeps the touch area of a button in place while the button moves or shrinks. Otherwise, a finger
/// at the edge would no longer touch the button. `lost` is the width of the strip that the button
/// no longer covers on each side: left, bottom, right, top.
void keep_place(rt::Object& button, rt::Vec4 lost, bool held) {
    if (auto* image = button.get<rt::ui::Image>()) image->grip += held ? -lost : lost;
}

}  // namespace

void shrink(rt::Object& button, bool held) {
    constexpr float kPushed = 0.9f;
    button.set_scale(held ? rt::Vec3(kPushed, kPushed, 1) : rt::Vec3(1));
    const rt::Vec2 rim = rt::ui::box_of(button).size() * (1 / kPushed - 1) / 2.0f;
    keep_place(button, {rim, rim}, held);
}

void ButtonAnimePushMove::start() {
    if (object().get<rt::ui::PointerEvents>()) set_on(false);
}

bool ButtonAnimePushMove::grey() const {
    const rt::ui::Button* button = object().get<rt::ui::Button>();
    return button && button->face && button->face->colour.r < 1;
}

void ButtonAnimePushMove::press() {
    if (isPointerDown || isStopAnime || (!isKyouseiAnime && grey())) return;
    isPointerDown = true;
    isPointerExit = false;
    show(true);
}

void ButtonAnimePushMove::let_go() {
    if (!isPointerDown) return;
    isPointerDown = false;
    show(false);
}

void ButtonAnimePushMove::released(const rt::ui::Pointer&) {
    let_go();
    isPointerExit = false;
}

void ButtonAnimePushMove::entered(const rt::ui::Pointer&) {
    if (isPointerExit) press();
}

void ButtonAnimePushMove::left(const rt::ui::Pointer&) {
    if (isPointerDown) isPointerExit = true;
    let_go();
}

void ButtonAnimePushMove::hidden() {
    let_go();
    isPointerExit = false;
}

void ButtonAnimePushMove::show(bool held) {
    if (object().name.find("_sc_") != std::string::npos) return shrink(object(), held);
    constexpr float kMove = 3;
    rt::ui::box_of(object()).position += held ? rt::Vec2(kMove, -kMove) : rt::Vec2(-kMove, kMove);
    keep_place(object(), {kMove, 0, 0, kMove}, held);
}

void ImageBlink::SetBlinkActive(bool active) {
    if (active == object().active()) return;
    if (active) m_TimeAmplitude = 0;
    object().set_active(active);
}

void ImageBlink::start() { show(); }

void ImageBlink::update() {
    if (m_Pause) return;
    m_TimeAmplitude += scene().clock.delta;
    show();
}

void ImageBlink::show() {
    const float opacity = getAmplitude(m_DataMin, m_DataMax, m_AmpTime, m_TimeAmplitude);
    if (auto* image = object().get<rt::ui::Image>()) {
        image->colour.a = std::clamp(opacity, 0.0f, 1.0f);
    }
}

float getAmplitude(float sizeMin, float sizeMax, float ampTime, float time) {
    const float high = std::max(sizeMin, sizeMax), half = std::abs(sizeMax - sizeMin) / 2;
    if (ampTime <= 0 || half == 0) return high;
    const float share = time / ampTime - std::floor(time / ampTime);
    const float sway = std::sin(share * 2 * std::numbers::pi_v<float>);
    const float rested = sway >= 0.99f ? 1 : sway < -0.99f ? -1 : sway;
    return high - half + half * rested;
}

}  // namespace seirinki::XdGUI
