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

/// Wraps a function so that it does nothing once its owner is gone. For whatever a screen hands to
/// others: it may have ended when they call.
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

    // For dialogs, there before `Initialize`.
    std::string DialogText;
    std::optional<std::string> DialogSub;
    std::vector<std::string> DialogSelect;
    bool DialogSafe = false;

    virtual void Initialize(const Mapper&) {}  ///< once, before anything else
    virtual void DestroyBegin() {}             ///< the screen is being ended
    virtual void DestroyEnd() {}               ///< it is gone
    virtual void WakeupEnd() {}                ///< its layer was woken

    /// Elements that others ask for by number.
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

/// Runs a screen: once its view stands it is set up, then run in every frame. Small screens are
/// this class alone: `Initialize` fills the template, `Setup` hands the keys over.
class ControllerBase : public rt::Component {
  public:
    explicit ControllerBase(GameLib& app);
    ControllerBase(const ControllerBase&) = delete;
    ~ControllerBase() override;

    int Layer = 0;
    bool Disable = false;  ///< neither run nor sent commands, as below a dialog
    /// A press here may cost something, or end what is told: it counts once that can have been
    /// read.
    bool wants_reading = false;

    virtual void Initialize() {}
    virtual void Setup() {}         ///< in the first frame, when the view stands
    virtual void Run() {}           ///< in every later one
    virtual void EndStart() {}      ///< the end was asked for; it may still fade
    virtual void DestroyBegin() {}  ///< the screen is being ended
    virtual void DestroyEnd() {}    ///< it is gone
    virtual void WakeupEnd() {}     ///< its layer was woken
    /// Back was pressed: true when the screen has done something with it. Else it leads out of the
    /// page, so most screens need none.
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
    /// What a button of the template does, with a key of its own (`InputFocus::SpecialKey`).
    /// Without a text it keeps that of the template.
    UiSoftButton& add_button(std::string_view name, std::string_view text, int key,
                             std::function<void()> press);
    /// Tells the player something; the screen waits until it is read, then `done` runs.
    void say(std::string text, std::function<void()> done = {});
    /// A tab beside the screen was chosen.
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
