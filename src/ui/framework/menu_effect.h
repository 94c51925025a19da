#pragma once

#include <functional>

#include "state/engine_canvas.h"
#include "ui/framework/effect.h"

namespace seirinki::XdGUI {

/// An effect that has to end before a screen continues, for example when the player gets a reward.
/// While the effect plays, only the back key works, and ends the effect early.
class MenuEffect {
  public:
    explicit MenuEffect(GameLib& app) : app(app) {}

    /// Plays an effect at a point of the 1136 × 640 screen, with y pointing down, and then calls
    /// `on_finished`.
    void Play(int effect, std::function<void()> on_finished,
              rt::Vec2 position = {kCentreX, kCentreY});
    bool Playing() const { return static_cast<bool>(on_finished_); }
    /// Call once per frame.
    void Run();
    /// Ends the effect at once. Returns false if no effect is playing. Call from the screen's
    /// `Back`.
    bool Skip();

  private:
    void end();

    GameLib& app;
    Handle<rt::Object> effect_;
    std::function<void()> on_finished_;
};

}  // namespace seirinki::XdGUI
