#pragma once

#include <functional>

#include "state/engine_canvas.h"
#include "ui/framework/effect.h"

namespace seirinki::XdGUI {

/// An effect that a screen waits for before it goes on, as when a reward is handed over. Only back
/// is heard meanwhile, which ends it early.
class MenuEffect {
  public:
    explicit MenuEffect(GameLib& app) : app(app) {}

    /// Plays it at a point of the 1136 × 640 screen, y down, and then calls `then`.
    void Play(int effect, std::function<void()> then, rt::Vec2 at = {kMiddleX, kMiddleY});
    bool Playing() const { return static_cast<bool>(then_); }
    /// In every frame of the screen.
    void Run();
    /// Ends it at once; false when none plays. For `Back`.
    bool Skip();

  private:
    void end();

    GameLib& app;
    Handle<rt::Object> effect_;
    std::function<void()> then_;
};

}  // namespace seirinki::XdGUI
