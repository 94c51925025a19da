#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/ui/binder.h"
#include "ui/framework/config.h"

namespace rt::ui {
class Box;
}

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;
using rt::ui::Mapper;

/// Wraps a function so that it does nothing once its owner is gone. Use it for callbacks that a
/// screen gives to other objects: the screen may have been closed by the time they are called.
template <class Owner, class Function>
auto while_alive(Owner* owner, Function function) {
    return [owner = Handle<Owner>(owner), function](auto... values) {
        if (owner) function(values...);
    };
}

/// The view of a screen. It binds the UI elements of the screen's template and fills them.
class ViewBase : public rt::Component {
  public:
    explicit ViewBase(GameLib& app) : app(app) {}
    ViewBase(const ViewBase&) = delete;

    int Layer = 0;

    // The content of a dialog. Set before `Initialize` is called.
    std::string DialogText;
    std::optional<std::string> DialogSub;
    std::vector<std::string> DialogSelect;
    bool IsDialogHarmless = false;

    virtual void Initialize(const Mapper&) {}  ///< called once, before all other functions
    virtual void DestroyBegin() {}             ///< called before the screen is destroyed
    virtual void DestroyEnd() {}               ///< called when the screen has been destroyed
    virtual void WakeupEnd() {}                ///< called when the hidden screen is shown again

    /// Elements that other code looks up by index.
    std::vector<Handle<rt::Object>> m_ObjList;
    bool object_active(int index) const;
    /// Returns the area of an element on the screen in pixels, or an empty rectangle if the element
    /// is hidden or missing. With `isReverseY`, y counts from the top.
    rt::Rect GetScreenRect(int index, bool isReverseY = false) const;
    rt::Rect GetScreenRect(rt::ui::Box& box, bool isReverseY = false) const;

  protected:
    GameLib& app;
    Mapper m_UiCache;
    /// Returns the index of the entry that the screen was opened for, such as a party member, a
    /// gear slot or a tab (`ScreenRequest::phase`).
    int requested_index() const;

  private:
    void start() final;
    void on_destroyed() final;
    int update_order() const final { return -150; }
};

class UiSoftButton;

/// The controller of a screen. It calls `Setup` once the view exists, and `Run` in every later
/// frame. Small screens need only this class: `Initialize` fills the template, and `Setup`
/// registers the widgets for keyboard and gamepad input.
class ControllerBase : public rt::Component {
  public:
    explicit ControllerBase(GameLib& app);
    ControllerBase(const ControllerBase&) = delete;
    ~ControllerBase() override;

    int Layer = 0;
    /// Stops the controller from running and receiving commands, for example below a dialog.
    bool Disable = false;
    /// Whether presses are ignored until the player has had time to read the screen
    /// (`kReadingSeconds`). Set it for screens on which a press may cost the player something or
    /// close a message.
    bool needs_reading_time = false;

    virtual void Initialize() {}
    virtual void Setup() {}     ///< called in the first frame in which the view exists
    virtual void Run() {}       ///< called in every later frame
    virtual void EndStart() {}  ///< called when the screen starts to close; it may still fade out
    virtual void DestroyBegin() {}  ///< called before the screen is destroyed
    virtual void DestroyEnd() {}    ///< called when the screen has been destroyed
    virtual void WakeupEnd() {}     ///< called when the hidden screen is shown again
    /// Called when the back key is pressed. Returns whether the screen has handled it. If not, the
    /// key closes the page, so most screens don't need this function.
    virtual bool Back() { return false; }
    virtual void RecieveCommand(ECommand command, int param) {
        if (command == ECommand::TabSelect) TabSelected(param);
    }
    virtual void RecieveCommand(ECommand, int, const std::vector<int>&) {}

  protected:
    GameLib& app;
    ViewBase* view() const { return ViewBase_.get(); }
    /// Like `ViewBase::requested_index`.
    int requested_index() const;
    /// Gives access to the elements of the template.
    Mapper screen() const { return Mapper(object()); }
    /// Makes a button of the template call `on_press` when the player taps it or presses the
    /// special key `key` (`InputFocus::SpecialKey`). With an empty `text`, the button keeps the
    /// caption of the template.
    UiSoftButton& add_button(std::string_view name, std::string_view text, int key,
                             std::function<void()> on_press);
    /// Shows a message. The screen takes no input until the player has closed the message; then
    /// `on_closed` is called.
    void show_message(std::string text, std::function<void()> on_closed = {});
    /// Called when the player selects a tab in the tab bar beside the screen.
    virtual void TabSelected(int) {}

  private:
    void start() final;
    void update() final;
    void on_destroyed() final;
    int update_order() const final { return -100; }

    friend class SelectListBase;

    Handle<ViewBase> ViewBase_;
    struct SoftKey {
        std::unique_ptr<UiSoftButton> button;
        int key;
    };
    std::vector<SoftKey> buttons_;
};

}  // namespace seirinki::XdGUI
