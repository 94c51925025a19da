#pragma once

#include "runtime/ui/button.h"

namespace seirinki::XdGUI {

/// Makes a button smaller while it is held, and restores its size afterwards.
void set_shrunk(rt::Object& button, bool is_pressed);

/// Animates a button while it is held. Buttons with "_sc_" in their name shrink, other buttons move
/// three units to the lower right. Greyed-out buttons aren't animated.
class ButtonAnimePushMove : public rt::ui::Touchable {
  public:
    bool isPointerDown = false;
    bool isKyouseiAnime = false;  ///< animates the button even if it is greyed out
    bool isStopAnime = false;     ///< never animates the button

    unsigned handled_events() const override { return kPresses; }
    void handle_press(const rt::ui::Pointer&) override { press(); }
    void handle_release(const rt::ui::Pointer&) override;
    void handle_enter(const rt::ui::Pointer&) override;
    void handle_leave(const rt::ui::Pointer&) override;

  protected:
    void start() override;
    void on_hidden() override;

  private:
    bool is_greyed_out() const;
    void press();
    void end_press();
    void set_pressed_look(bool is_pressed);

    bool isPointerExit = false;  ///< the finger slid off the button and may come back
};

/// Makes an image pulse between two opacities.
class ImageBlink : public rt::Component {
  public:
    float m_DataMin = 0, m_DataMax = 1;
    float m_AmpTime = 1.5f;  ///< seconds for one pulse

    void SetBlinkActive(bool active);
    void SetBlinkPause(bool pause) { m_Pause = pause; }

  protected:
    void start() override;
    void update() override;

  private:
    void update_opacity();

    float m_TimeAmplitude = 0;
    bool m_Pause = false;
};

/// Returns a value that swings between `sizeMin` and `sizeMax` once every `ampTime` seconds,
/// starting in the middle. `time` is in seconds. The value pauses briefly at both ends.
float getAmplitude(float sizeMin, float sizeMax, float ampTime, float time);

}  // namespace seirinki::XdGUI
