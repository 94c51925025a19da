#pragma once

#include <array>
#include <functional>
#include <memory>

#include "runtime/scene.h"

namespace rt::ui {
class Button;
class Image;
}  // namespace rt::ui

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;

class ISelectable;

enum class ESelectableDir { Left, Right, Up, Down, RT, LT };

/// Where the arrow keys lead from a widget. A widget may name itself as a target: the key then
/// counts as used and the focus stays.
struct SelectableMove {
    /// Indexed by direction; the widgets may no longer exist.
    std::array<Handle<ISelectable>, 6> Target;
    /// Called before the focus moves to a target; returning false keeps it where it is.
    std::function<bool(ESelectableDir)> FuncDir;
    /// The same for lists, called for every direction.
    std::function<bool(ESelectableDir)> FuncDirScroll;

    ISelectable* to(ESelectableDir dir) const {
        return Target[static_cast<std::size_t>(dir)].get();
    }
    void link(ESelectableDir dir, ISelectable* target) {
        Target[static_cast<std::size_t>(dir)] = target;
    }
    void Clear() { *this = {}; }
};

/// The frame that lies over the focused widget and pulses.
class SelectableCursor {
  public:
    enum class Mode { None, Select, Decision };

    SelectableCursor() = default;
    SelectableCursor(GameLib& app, rt::ui::Image* select, rt::ui::Image* decision);

    void SetImage(rt::ui::Image* select, rt::ui::Image* decision);
    void SetMode(Mode mode);
    Mode mode() const { return mode_; }
    /// Makes the cursor pulse. To be called every frame with `Driver::FrameCount`.
    void Run(int frameCount);

    explicit operator bool() const { return app_ != nullptr; }

  private:
    void SetImageActive(const Handle<rt::ui::Image>& image, bool active);

    GameLib* app_ = nullptr;
    Handle<rt::ui::Image> select_, decision_;
    Mode mode_ = Mode::None;
};

/// A widget that can have the focus of keys and pads.
class ISelectable {
  public:
    ISelectable() = default;
    ISelectable(const ISelectable&) = delete;
    ISelectable& operator=(const ISelectable&) = delete;
    virtual ~ISelectable() { *alive_ = false; }

    SelectableMove Move;
    SelectableCursor Cursor;        ///< may be empty
    int Id = 0;                     ///< passed to the callbacks of clicks
    Handle<rt::ui::Button> Button;  ///< takes taps; may be none
    bool IsSelected = false;
    /// Its look doesn't follow the focus for now, such as below a dialog.
    bool IsSelectedSkip = false;

    virtual void SetSelected(bool selected) { IsSelected = selected; }
    virtual void SetSelectedSkip(bool skip) { IsSelectedSkip = skip; }
    /// Whether a tap has only marked this widget, so that a second one would press it.
    virtual bool IsMarked() const { return false; }
    /// Scrolls by steps or, with `isPage`, by pages. Returns whether the list has scrolled.
    virtual bool MoveScrollPos(int, bool /*isPage*/) { return false; }
    /// Moves the list's own selection by a number of rows.
    virtual bool MoveScrollSelect(int) { return false; }
    /// The object whose position counts when the focus moves.
    virtual rt::Object* Root() const = 0;

    std::shared_ptr<const bool> alive() const { return alive_; }

  protected:
    /// Makes taps on a button call `action` with this widget's `Id`, as long as the widget exists.
    void listen(const Handle<rt::ui::Button>& button, std::function<void(int)> action) const;

  private:
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

}  // namespace seirinki::XdGUI
