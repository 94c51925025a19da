#pragma once

#include <functional>

#include "state/engine_canvas.h"
#include "ui/framework/effect.h"

namespace seirinki::XdGUI {

/// An effect that a screen waits for before it goes on, such as when the player gets a reward.
/// Meanwhile only the back key works; it ends the effect early.
class MenuEffect {
  public:
    explicit MenuEffect(GameLib& app) : app(app) {}

    /// Plays an effect at a point of the 1136 × 640 screen, y down, and then calls `then`.
    void Play(int effect, std::function<void()> then, rt::Vec2 at = {kMiddleX, kMiddleY});
    bool Playing() const { return static_cast<bool>(then_); }
    /// To be called in every frame of the screen.
    void Run();
    /// Ends the effect at once; returns false if none is playing. To be called in the screen's
    /// `Back`.
    bool Skip();

  private:
    void end();

    GameLib& app;
    Handle<rt::Object> effect_;
    std::function<void()> then_;
};

}  // namespace seirinki::XdGUI
