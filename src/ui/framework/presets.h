#pragma once

#include <string>

#include "runtime/ui/box.h"
#include "runtime/ui/text.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Parts of its parent that a box can hold on to.
enum class AnchorPresets {
    TopLeft,
    TopCenter,
    TopRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    BottomLeft,
    BottonCenter,
    BottomRight,
    BottomStretch,
    VertStretchLeft,
    VertStretchRight,
    VertStretchCenter,
    HorStretchTop,
    HorStretchMiddle,
    HorStretchBottom,
    StretchAll,
};
/// Moves a box to (x, y) from a part of its parent. `BottomStretch` leaves it at the part it has.
void SetAnchor(rt::ui::Box& box, AnchorPresets preset, float x = 0, float y = 0);

/// Points of a box, row by row from the top left.
enum class PivotPresets {
    TopLeft,
    TopCenter,
    TopRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    BottomLeft,
    BottomCenter,
    BottomRight,
};
void SetPivot(rt::ui::Box& box, PivotPresets preset);

/// Gives its object's text the words of the game's language.
class TextSetter : public rt::Component {
  public:
    explicit TextSetter(GameLib& app) : app_(&app) {}

    std::string JPN, ENG;

  protected:
    void start() override;

  private:
    GameLib* app_;
};

/// Shows the object for the game's language and hides the other.
class SceneObjectActiveSetter : public rt::Component {
  public:
    explicit SceneObjectActiveSetter(GameLib& app) : app_(&app) {}

    rt::Handle<rt::Object> JPN, ENG;

  protected:
    void start() override;
    void relink(const rt::Clones& clones) override {
        clones.follow(JPN);
        clones.follow(ENG);
    }

  private:
    GameLib* app_;
};

}  // namespace seirinki::XdGUI
