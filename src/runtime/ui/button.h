#pragma once

#include <functional>
#include <vector>

#include "runtime/ui/image.h"
#include "runtime/ui/pointer.h"

namespace rt::ui {

/// A list of callbacks. Copying a control doesn't copy its callbacks.
template <class... Values>
class Listeners {
  public:
    using Function = std::function<void(Values...)>;

    Listeners() = default;
    Listeners(const Listeners&) {}
    Listeners& operator=(const Listeners&) = delete;

    void add(Function function) { functions_.push_back(std::move(function)); }
    void clear() { functions_.clear(); }
    bool empty() const { return functions_.empty(); }
    /// Calls all functions. They may change the list while it is being called.
    void call(Values... values) const {
        const std::vector<Function> functions = functions_;
        for (const Function& function : functions) function(values...);
    }

  private:
    std::vector<Function> functions_;
};

class Button : public Touchable {
  public:
    /// How the button looks while it is held. With `animation`, other components handle this.
    enum class Transition { none, tint, swap, animation };

    bool interactable = true;
    Transition transition = Transition::none;
    SpritePtr pressed_sprite;  ///< shown while the button is held, if `transition` is `swap`
    /// The image that shows the button's state; the object's own image if not set.
    Handle<Image> state_image;
    Listeners<> on_click;

    unsigned handled_events() const override { return kPresses | kClicks; }
    void handle_press(const Pointer&) override { show_pressed(true); }
    void handle_release(const Pointer&) override { show_pressed(false); }
    void handle_click(const Pointer&) override;

  protected:
    void on_created() override;
    void relink(const CloneMap& clones) override { clones.remap(state_image); }
    void on_hidden() override { show_pressed(false); }

  private:
    void show_pressed(bool is_pressed);

    SpritePtr normal_sprite_;
};

}  // namespace rt::ui
