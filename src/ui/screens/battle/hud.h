#pragma once

#include <array>
#include <memory>
#include <vector>

#include "ui/framework/number.h"
#include "ui/screens/battle/face_queue.h"
#include "ui/screens/battle/order_strip.h"
#include "ui/screens/parts/condition_row.h"
#include "ui/screens/parts/member_panel.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A number that is enlarged for a moment when it increases. It never decreases, except when it is
/// reset to 0.
class PoppingNumber {
  public:
    PoppingNumber() = default;
    /// `holder` contains the object "number", which shows the digits and is enlarged.
    PoppingNumber(rt::Object& holder, UiNumber digits);

    /// Shows `number`. `timer` counts down from 3 after each change.
    void Set(std::int64_t number, int timer);

  private:
    Handle<rt::Object> holder_, number_object_;
    UiNumber digits_;
};

/// The parts that stay on the screen during a battle: the party's panels, the turn order, messages,
/// the hits and damage of a combo, and the formation.
class Btl00_BASE_View : public ViewBase {
  public:
    explicit Btl00_BASE_View(GameLib& app) : ViewBase(app), order_(app), faces_(app) {}

    void Initialize(const Mapper& screen) override;
    void SetPanels();
    void SetOrder();
    void SetMessages();
    void SetCounters();
    void CursorStatusSet(int index, bool shown);
    /// Animates the cursor on the panel of the acting member.
    void Run(int active_panel);
    /// Shows or hides the turn order at the top. It is hidden while the list of items or of
    /// formations is open, because these lists need the space. Faces beside the title of the list
    /// then show the turn order.
    void SetHeaderActive(bool shown);
    /// Shows or hides the name and effect of the current formation. They stay hidden while a party
    /// member is defeated, because the formation then has no effect.
    void SetJinkeiInfoActive(bool active);
    /// Assigns the characters to the panels in the order of their columns on the battle grid, which
    /// depends on the formation.
    void CharInfoUpdate();

  private:
    struct Panel : UiElementsBase {
        explicit Panel(GameLib& app) : UiElementsBase(app), cockpit(app), conditions(app) {}
        UiCockpit cockpit;
        ConditionRow conditions;

      protected:
        void OtherInit() override;
    };

    std::vector<std::unique_ptr<Panel>> panels_;
    UiAlphaActQueTbl order_;
    UiActQueTbl faces_;
    PoppingNumber hits_, damage_;
    int displayed_formation_ = 0;  ///< the formation whose text is in the box, or 0 if it is hidden
    std::array<std::int16_t, 15> line_up_{};
};

class Btl00_BASE_Controller : public ControllerOf<Btl00_BASE_View> {
  public:
    using ControllerOf::ControllerOf;

    void Run() override;

  private:
    int active_panel_ = -1;  ///< index of the panel with the cursor
};

}  // namespace seirinki::XdGUI
