#pragma once

#include "runtime/ui/button.h"

namespace rt::ui {

/// A scroll bar: a rail with a handle that shows and sets a place from 0 to 1.
class ScrollBar : public Touchable {
  public:
    enum class Direction { left_to_right, bottom_to_top };

    Direction direction = Direction::bottom_to_top;
    Handle<Box> handle;
    bool interactable = true;
    Listeners<float> on_change;  ///< only when the value differs
    Listeners<const Pointer&> on_wheel;

    float value() const { return value_; }
    void set_value(float value);
    /// Length of the handle, as a share of the rail.
    float length() const { return length_; }
    void set_length(float length);

    unsigned takes() const override { return kPresses | kDrags | (on_wheel.empty() ? 0U : kWheel); }
    void pressed(const Pointer& pointer) override;
    void dragged(const Pointer& pointer) override;
    void wheeled(const Pointer& pointer) override { on_wheel.call(pointer); }

  protected:
    void created() override { place_handle(); }
    void relink(const Clones& clones) override { clones.follow(handle); }

  private:
    void place_handle();
    float place_of(const Pointer& pointer) const;

    float value_ = 0;
    float length_ = 1;
    float grip_ = 0;  ///< from the pointer's place to the value when the handle was pressed
};

/// Shows a part of something larger, which fingers and the wheel move and which coasts when let go.
/// Its own box is the part that is visible; add a `Mask` to cut off the rest.
class ScrollView : public Touchable {
  public:
    Handle<Box> content;
    bool horizontal = false;
    bool vertical = true;
    float deceleration = 0.135f;  ///< share of its speed that is left after a second
    Handle<ScrollBar> bar;        ///< shows the view's place and changes it
    bool bar_hides = false;       ///< when everything fits
    Listeners<Vec2> on_change;    ///< gets the new place

    /// Its place as shares: (0, 1) shows the upper left corner, (1, 0) the lower right.
    Vec2 place() const;
    void set_place(Vec2 place);
    /// In canvas units a second.
    Vec2 velocity() const { return velocity_; }
    void stop() { velocity_ = Vec2(0); }
    bool dragging() const { return dragging_; }

    /// Connects a bar that the template did not name.
    void use_bar(ScrollBar& bar);

    /// Called whenever dragging begins and ends.
    Listeners<bool> on_drag;

    unsigned takes() const override { return kDrags | kWheel; }
    Vec2 follows(Vec2 way) const override;
    void drag_began(const Pointer& pointer) override;
    void dragged(const Pointer& pointer) override;
    void drag_ended(const Pointer& pointer) override;
    void wheeled(const Pointer& pointer) override;

  protected:
    void created() override;
    void animate() override;
    void hidden() override;
    void relink(const Clones& clones) override;

  private:
    Vec2 hidden_size() const;
    void move(Vec2 distance);
    void tell();

    Vec2 velocity_{0};
    Vec2 told_{-1};
    Vec2 moved_{0};  ///< since the last frame, by a finger
    bool dragging_ = false;
    bool moving_bar_ = false;  ///< the bar follows the view just now, not the other way round
};

/// A handle on a rail that chooses a number.
class Slider : public Touchable {
  public:
    float low = 0, high = 1;
    bool whole = false;  ///< only whole numbers
    bool interactable = true;
    Handle<Box> handle;
    Handle<Image> fill;
    Listeners<float> on_change;  ///< also called when a press doesn't change the value
    Listeners<> on_release;

    float value() const { return value_; }
    /// Returns false when it has that value already.
    bool set_value(float value, bool tell = true);

    unsigned takes() const override { return kPresses | kDrags; }
    void pressed(const Pointer& pointer) override;
    void released(const Pointer&) override { let_go(); }
    void drawn_away(const Pointer& pointer) override;
    Vec2 follows(Vec2 way) const override { return {way.x, 0}; }
    void dragged(const Pointer& pointer) override;
    void drag_ended(const Pointer&) override { let_go(); }

  protected:
    void created() override { show(); }
    void hidden() override { let_go(); }
    void relink(const Clones& clones) override;

  private:
    float value_at(const Pointer& pointer) const;
    void let_go();
    void show();

    float value_ = 0;
    float before_ = 0;   ///< value before the press
    bool held_ = false;  ///< is pressed; hiding it ends that
};

}  // namespace rt::ui
