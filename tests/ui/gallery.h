/*
 * Declares the views and controllers of three demonstration screens. A view owns its widgets and
 * the state they show, while its controller handles input and reaches the view through a cast of
 * the base class's pointer. Most widgets are held by pointer and are created when the view is
 * initialized, so they are null before that. The controllers' methods rely on this order and don't
 * check.
 */
#pragma once

#include "ui/framework/arrows.h"
#include "ui/framework/description.h"
#include "ui/framework/number.h"
#include "ui/framework/screen_base.h"
#include "ui/framework/scroll_bars.h"
#include "ui/framework/scroll_list.h"
#include "ui/framework/snap_scroll.h"
#include "ui/framework/soft_button.h"

namespace gallery {

using namespace seirinki::XdGUI;

// A row of the list. It looks up its text once in OtherInit and keeps the handle, so that filling
// the row needs no further search.
struct Row : UiElementsBaseList {
    using UiElementsBaseList::UiElementsBaseList;
    Handle<rt::ui::Text> text;
    void SetSelected(bool selected) override;
    void OtherInit() override { text = GetText("TEXT1"); }
};

/// A screen with all common widgets, built as the game's screens are.
class View : public ViewBase {
  public:
    // The slider and the soft button are direct members and need the game when they are
    // constructed. Their screen objects are attached later, in Initialize.
    explicit View(seirinki::GameLib& app) : ViewBase(app), slider(app), soft(app) {}

    std::vector<std::unique_ptr<UiButton>> buttons;
    std::unique_ptr<UiButtonArrow> value;
    std::unique_ptr<UiArrow> arrow;
    std::unique_ptr<UiPage> page;
    std::unique_ptr<UiScrollListV<Row>> list;
    UiNumber gold;
    UiScrollBarH slider;
    UiSoftButton soft;
    // The index of the selected row. The list's callbacks read it, so it should be changed through
    // select, which also updates the cursors.
    int selected = 0;

    void Initialize(const Mapper& screen) override;
    // The list goes first, while the view and the members that its callbacks use still exist.
    void DestroyBegin() override { list.reset(); }
    void select(int row);
};

class Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;
    int pressed = -1;  ///< the button that was pressed last

    void Setup() override;
    void Run() override;

  private:
    // The cast isn't checked, so this controller must be paired with a View.
    View& view() const { return *static_cast<View*>(ControllerBase::view()); }
    void press(int id);
};

/// The panels of shops.
class PanelView : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
};
struct PanelController : ControllerBase {
    using ControllerBase::ControllerBase;
};

/// Widgets that only some screens have.
class SpecialView : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::vector<std::unique_ptr<ElementUseModeChangeTab>> modes;
    std::vector<std::unique_ptr<UiTrophyCup>> cups;
    std::vector<std::unique_ptr<UiPage>> page_marks;
    std::unique_ptr<UiButtonArrowOnly> previous, next;
    Handle<SnapScroll> strip;
    // The trophy is -1 until one has been pressed. The mode and the page are set through their
    // methods, which keep the widgets in step.
    int mode = 0, cup = -1, page = 0;

    void Initialize(const Mapper& screen) override;
    void choose_mode(int chosen);
    void show_page(int chosen);
};

class SpecialController : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Setup() override;
    void Run() override;

  private:
    // As above, this holds just when the screen was created with a SpecialView.
    SpecialView& view() const { return *static_cast<SpecialView*>(ControllerBase::view()); }
};

}  // namespace gallery
