#pragma once

#include "runtime/ui/button.h"

namespace rt::ui {

/// A scroll bar: a track with a handle that shows and sets a position from 0 to 1.
class ScrollBar : public Touchable {
  public:
    enum class Direction { left_to_right, bottom_to_top };

    Direction direction = Direction::bottom_to_top;
    Handle<Box> handle;
    bool interactable = true;
    Listeners<float> on_change;  ///< only called if the value has changed
    Listeners<const Pointer&> on_wheel;

    float value() const { return value_; }
    void set_value(float value);
    /// Length of the handle as a fraction of the track.
    float handle_length() const { return handle_length_; }
    void set_handle_length(float length);

    unsigned handled_events() const override {
        return kPresses | kDrags | (on_wheel.empty() ? 0U : kWheel);
    }
    void handle_press(const Pointer& pointer) override;
    void handle_drag(const Pointer& pointer) override;
    void handle_wheel(const Pointer& pointer) override { on_wheel.call(pointer); }

  protected:
    void on_created() override { place_handle(); }
    void relink(const CloneMap& clones) override { clones.remap(handle); }

  private:
    void place_handle();
    float track_position(const Pointer& pointer) const;
    float value_at(const Pointer& pointer) const;

    float value_ = 0;
    float handle_length_ = 1;
    /// Difference between the value and the pointer's position when the handle was pressed, so that
    /// the handle doesn't jump to the pointer.
    float grab_offset_ = 0;
};

/// Shows a part of larger content. The content is scrolled with a finger or the mouse wheel, and
/// keeps moving for a while after the finger is lifted. The view's own box is the visible part; add
/// a `Mask` to clip the rest.
class ScrollView : public Touchable {
  public:
    Handle<Box> content;
    bool horizontal = false;
    bool vertical = true;
    float deceleration = 0.135f;   ///< fraction of the speed that remains after one second
    Handle<ScrollBar> scroll_bar;  ///< shows and changes the scroll position
    bool auto_hides_bar = false;  ///< whether the bar is hidden when all content fits into the view
    Listeners<Vec2> on_change;    ///< receives the new scroll position

    /// Scroll position as fractions: (0, 1) shows the upper left corner, (1, 0) the lower right.
    Vec2 scroll_position() const;
    void set_scroll_position(Vec2 position);
    /// Returns the velocity in canvas units per second.
    Vec2 velocity() const { return velocity_; }
    void stop() { velocity_ = Vec2(0); }
    bool is_dragging() const { return is_dragging_; }

    /// Connects a scroll bar that is not set in the template.
    void attach_bar(ScrollBar& bar);

    /// Called with true when dragging begins and with false when it ends.
    Listeners<bool> on_drag;

    unsigned handled_events() const override { return kDrags | kWheel; }
    Vec2 possible_drag(Vec2 distance) const override;
    void handle_drag_start(const Pointer& pointer) override;
    void handle_drag(const Pointer& pointer) override;
    void handle_drag_end(const Pointer& pointer) override;
    void handle_wheel(const Pointer& pointer) override;

  protected:
    void on_created() override;
    void animate() override;
    void on_hidden() override;
    void relink(const CloneMap& clones) override;

  private:
    Vec2 scroll_range() const;
    void scroll_by(Vec2 distance);
    void notify_change();
    void update_bar();

    Vec2 velocity_{0};
    Vec2 notified_position_{-1};
    Vec2 dragged_distance_{0};  ///< distance dragged by a finger since the last frame
    bool is_dragging_ = false;
    /// Whether the view is currently updating the bar, so that the bar's change must not scroll the
    /// view.
    bool is_updating_bar_ = false;
};

/// A slider: a handle on a track that selects a number.
class Slider : public Touchable {
  public:
    float min_value = 0, max_value = 1;
    bool whole_numbers = false;  ///< whether only whole numbers can be selected
    bool interactable = true;
    Handle<Box> handle;
    Handle<Image> fill;
    Listeners<float> on_change;  ///< also called if a press doesn't change the value
    Listeners<> on_release;

    float value() const { return value_; }
    /// Returns false if the slider already has this value.
    bool set_value(float value, bool should_notify = true);

    unsigned handled_events() const override { return kPresses | kDrags; }
    void handle_press(const Pointer& pointer) override;
    void handle_release(const Pointer&) override { release(); }
    void handle_press_cancel(const Pointer& pointer) override;
    Vec2 possible_drag(Vec2 distance) const override { return {distance.x, 0}; }
    void handle_drag(const Pointer& pointer) override;
    void handle_drag_end(const Pointer&) override { release(); }

  protected:
    void on_created() override { update_handle(); }
    void on_hidden() override { release(); }
    void relink(const CloneMap& clones) override;

  private:
    float value_at(const Pointer& pointer) const;
    void release();
    void update_handle();

    float value_ = 0;
    float value_before_press_ = 0;  ///< value before the press
    bool is_pressed_ = false;       ///< whether the slider is pressed; hiding it ends the press
};

}  // namespace rt::ui
