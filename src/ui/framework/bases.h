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
/// screen gives to other objects: the screen may have ended when they are called.
template <class Owner, class Function>
auto while_alive(Owner* owner, Function function) {
    return [owner = Handle<Owner>(owner), function](auto... values) {
        if (owner) function(values...);
    };
}

/// Shows a screen: binds the parts of its template and fills them.
class ViewBase : public rt::Component {
  public:
    explicit ViewBase(GameLib& app) : app(app) {}
    ViewBase(const ViewBase&) = delete;

    int Layer = 0;

    // For dialogs; set before `Initialize` is called.
    std::string DialogText;
    std::optional<std::string> DialogSub;
    std::vector<std::string> DialogSelect;
    bool DialogSafe = false;

    virtual void Initialize(const Mapper&) {}  ///< called once, before all other functions
    virtual void DestroyBegin() {}             ///< the screen is being ended
    virtual void DestroyEnd() {}               ///< the screen has been destroyed
    virtual void WakeupEnd() {}                ///< the screen is shown again after it was hidden

    /// Elements that other code looks up by index.
    std::vector<Handle<rt::Object>> m_ObjList;
    bool object_active(int index) const;
    /// Where an element is on the screen, in pixels; empty when it is hidden or missing. With
    /// `isReverseY` y counts from the top.
    rt::Rect GetScreenRect(int index, bool isReverseY) const;
    rt::Rect GetScreenRect(rt::ui::Box& box, bool isReverseY) const;

  protected:
    GameLib& app;
    Mapper m_UiCache;

  private:
    void start() final;
    void destroyed() final;
    int update_order() const final { return -150; }
};

class UiSoftButton;

/// Runs a screen: it is set up once its view exists, and then run in every frame. Small screens
/// need only this class: `Initialize` fills the template, and `Setup` registers the widgets for
/// keys.
class ControllerBase : public rt::Component {
  public:
    explicit ControllerBase(GameLib& app);
    ControllerBase(const ControllerBase&) = delete;
    ~ControllerBase() override;

    int Layer = 0;
    /// The controller doesn't run or receive commands, such as below a dialog.
    bool Disable = false;
    /// Whether presses count only after the player has had time to read the screen (`kTimeToRead`).
    /// For screens on which a press may cost something or close a message.
    bool wants_reading = false;

    virtual void Initialize() {}
    virtual void Setup() {}         ///< in the first frame, once the view exists
    virtual void Run() {}           ///< in every later frame
    virtual void EndStart() {}      ///< the screen is about to end; it may still fade out
    virtual void DestroyBegin() {}  ///< the screen is being ended
    virtual void DestroyEnd() {}    ///< the screen has been destroyed
    virtual void WakeupEnd() {}     ///< the screen is shown again after it was hidden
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
    /// The elements of the template.
    Mapper screen() const { return Mapper(object()); }
    /// Makes a button of the template call `press`, both on a tap and on a special key
    /// (`InputFocus::SpecialKey`). With an empty `text` the button keeps the caption of the
    /// template.
    UiSoftButton& add_button(std::string_view name, std::string_view text, int key,
                             std::function<void()> press);
    /// Shows the player a message. The screen takes no input until it is read; then `done` runs.
    void say(std::string text, std::function<void()> done = {});
    /// Called when a tab beside the screen is chosen.
    virtual void TabSelected(int) {}

  private:
    void start() final;
    void update() final;
    void destroyed() final;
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
