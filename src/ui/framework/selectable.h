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

/// The targets of the arrow keys on a widget. If a widget is its own target, the key counts as
/// handled and the focus stays.
struct SelectableMove {
    /// Indexed by direction; the widgets may no longer exist.
    std::array<Handle<ISelectable>, 6> Target;
    /// Called before the focus moves to a target. Returns false to keep the focus where it is.
    std::function<bool(ESelectableDir)> FuncDir;
    /// Used instead of `FuncDir` if the widget is a list. Called for every arrow key, even if there
    /// is no target in that direction. Returns false if the list must not handle the key.
    std::function<bool(ESelectableDir)> FuncDirScroll;

    ISelectable* to(ESelectableDir dir) const {
        return Target[static_cast<std::size_t>(dir)].get();
    }
    void link(ESelectableDir dir, ISelectable* target) {
        Target[static_cast<std::size_t>(dir)] = target;
    }
    void Clear() { *this = {}; }
};

/// The pulsing frame that is drawn over the focused widget.
class SelectableCursor {
  public:
    enum class Mode { None, Select, Decision };

    SelectableCursor() = default;
    SelectableCursor(GameLib& app, rt::ui::Image* select, rt::ui::Image* decision);
    /// Makes a cursor with the same image for `Select` and `Decision`.
    SelectableCursor(GameLib& app, rt::ui::Image* image) : SelectableCursor(app, image, image) {}

    void SetImage(rt::ui::Image* select, rt::ui::Image* decision);
    void SetMode(Mode mode);
    Mode mode() const { return mode_; }
    /// Makes the cursor pulse. Call once per frame with `Driver::FrameCount`.
    void Run(int frameCount);

    explicit operator bool() const { return app_ != nullptr; }

  private:
    void SetImageActive(const Handle<rt::ui::Image>& image, bool active);

    GameLib* app_ = nullptr;
    Handle<rt::ui::Image> select_, decision_;
    Mode mode_ = Mode::None;
};

/// A widget that can get the focus of the keyboard and gamepad.
class ISelectable {
  public:
    ISelectable() = default;
    ISelectable(const ISelectable&) = delete;
    ISelectable& operator=(const ISelectable&) = delete;
    virtual ~ISelectable() { *alive_ = false; }

    SelectableMove Move;
    SelectableCursor Cursor;        ///< may be empty
    int Id = 0;                     ///< passed to click callbacks
    Handle<rt::ui::Button> Button;  ///< handles taps; may be null
    bool IsSelected = false;
    /// The look of the widget ignores the focus for now, for example while a dialog covers the
    /// widget.
    bool IsSelectedSkip = false;

    virtual void SetSelected(bool selected) { IsSelected = selected; }
    virtual void SetSelectedSkip(bool skip) { IsSelectedSkip = skip; }
    /// Whether a tap has only marked this widget, so that a second tap would press it.
    virtual bool IsMarked() const { return false; }
    /// Scrolls by steps or, with `isPage`, by pages. Returns whether the list has scrolled.
    virtual bool MoveScrollPos(int, bool /*isPage*/) { return false; }
    static constexpr bool kByPage = true;  ///< for `isPage`
    /// Moves the list's own selection by a number of rows.
    virtual bool MoveScrollSelect(int) { return false; }
    /// The widget's object in the scene.
    virtual rt::Object* Root() const = 0;

    std::shared_ptr<const bool> alive() const { return alive_; }

  protected:
    /// Makes taps on a button call `action` with this widget's `Id`, as long as the widget exists.
    void add_click_listener(const Handle<rt::ui::Button>& button,
                            std::function<void(int)> action) const;

  private:
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

}  // namespace seirinki::XdGUI
