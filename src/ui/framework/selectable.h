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

/// Where the focus goes from a widget. A widget may name itself: then the key is taken and the
/// focus stays.
struct SelectableMove {
    std::array<Handle<ISelectable>, 6> Target;  ///< by direction; widgets may be gone
    /// Asked before the focus moves to a target; false keeps it where it is.
    std::function<bool(ESelectableDir)> FuncDir;
    /// The same for lists, asked for every direction.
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
    /// Pulses; every frame, with the framework's frame counter.
    void Run(int frameCount);

    explicit operator bool() const { return app_ != nullptr; }

  private:
    void SetImageActive(const Handle<rt::ui::Image>& image, bool active);

    GameLib* app_ = nullptr;
    Handle<rt::ui::Image> select_, decision_;
    Mode mode_ = Mode::None;
};

/// What key and pad focus can land on.
class ISelectable {
  public:
    ISelectable() = default;
    ISelectable(const ISelectable&) = delete;
    ISelectable& operator=(const ISelectable&) = delete;
    virtual ~ISelectable() { *alive_ = false; }

    SelectableMove Move;
    SelectableCursor Cursor;        ///< may be empty
    int Id = 0;                     ///< given to click callbacks
    Handle<rt::ui::Button> Button;  ///< takes taps; may be none
    bool IsSelected = false;
    bool IsSelectedSkip = false;  ///< its look is frozen, as below a dialog

    virtual void SetSelected(bool selected) { IsSelected = selected; }
    virtual void SetSelectedSkip(bool skip) { IsSelectedSkip = skip; }
    /// A finger has only marked it: pressing it is still to come.
    virtual bool IsMarked() const { return false; }
    /// Scrolls by steps or pages; true when it did.
    virtual bool MoveScrollPos(int, bool /*isPage*/) { return false; }
    /// Moves its own selection by rows; false when it can go no further.
    virtual bool MoveScrollSelect(int) { return false; }
    /// The object whose place counts for the focus.
    virtual rt::Object* Root() const = 0;

    std::shared_ptr<const bool> alive() const { return alive_; }

  protected:
    /// Lets taps on a button of this widget call `action` with its number, as long as it is there.
    void listen(const Handle<rt::ui::Button>& button, std::function<void(int)> action) const;

  private:
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

}  // namespace seirinki::XdGUI
