#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "runtime/ui/binder.h"
#include "runtime/ui/button.h"
#include "runtime/ui/text.h"
#include "ui/framework/selectable.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::ui::Mapper;
class UiButton;

/// A part of a screen, bound to an object of the screen's template. Derived classes look up the
/// objects below it in `OtherInit`.
class UiElementsBase {
  public:
    explicit UiElementsBase(GameLib& app) : app(app) {}
    virtual ~UiElementsBase() = default;
    UiElementsBase(const UiElementsBase&) = delete;
    UiElementsBase& operator=(const UiElementsBase&) = delete;

    Mapper m_Mapper;
    int Id = 0;

    virtual void Initialize(const Mapper& mapper) {
        m_Mapper = mapper;
        OtherInit();
    }
    rt::Object* Root() const { return m_Mapper.root(); }

    rt::ui::Text* GetText(std::string_view path) const { return m_Mapper.get<rt::ui::Text>(path); }
    rt::ui::Image* GetImage(std::string_view path) const {
        return m_Mapper.get<rt::ui::Image>(path);
    }
    rt::Object* GetObj(std::string_view path) const { return m_Mapper.object(path); }
    Mapper GetMapper(std::string_view path) const { return m_Mapper.child(path); }
    /// Returns the button at `path`, or null if the template doesn't have it.
    std::unique_ptr<UiButton> GetUiButton(std::string_view path, int id) const;

  protected:
    GameLib& app;
    virtual void OtherInit() {}
};

/// A part of a screen that can have the focus.
class UiElementsBaseMove : public UiElementsBase, public ISelectable {
  public:
    using ISelectable::Id;
    using UiElementsBase::UiElementsBase;
    rt::Object* Root() const override { return m_Mapper.root(); }
    /// Makes this element use the cursor of one of its buttons, and handle taps on that button.
    void MoveButtonDataInit(const UiButton& uiButton);
};

/// A row of a long list. Its button is the first button in the template. The list reuses rows:
/// before a row shows another entry, the list calls `Deactivate`, and afterwards `Activate`.
class UiElementsBaseList : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    void Initialize(const Mapper& mapper) override;
    void SetOnClickAction(std::function<void(int)> action) { m_ClickAction = std::move(action); }
    virtual void Activate() { add_click_listener(Button, m_ClickAction); }
    virtual void Deactivate();
    void SetSelected(bool selected) override;
    /// Animates the pulse of the cursor. Call once per frame.
    void Run();

  protected:
    /// Makes taps on a button call `action`, a member of this row, with the index that the row has
    /// at the time of the tap.
    void add_click_listener(const Handle<rt::ui::Button>& button,
                            const std::function<void(int)>& action);

    std::function<void(int)> m_ClickAction;
};

/// A row with two buttons. `OtherInit` has to look up both of them and their cursors.
class UiElementsBaseList2 : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    SelectableCursor Cursor2;
    Handle<rt::ui::Button> Button2;

    void Initialize(const Mapper& mapper) override { UiElementsBase::Initialize(mapper); }
    void SetOnClickAction2(std::function<void(int)> action) { m_ClickAction2 = std::move(action); }
    void Activate() override;
    void Deactivate() override;

  private:
    std::function<void(int)> m_ClickAction2;
};

}  // namespace seirinki::XdGUI
