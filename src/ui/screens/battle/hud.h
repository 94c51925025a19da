#pragma once

#include <array>
#include <memory>
#include <vector>

#include "ui/framework/number.h"
#include "ui/screens/battle/face_queue.h"
#include "ui/screens/battle/order_strip.h"
#include "ui/screens/parts/cockpit.h"
#include "ui/screens/parts/condition_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A number that gets larger for a moment when it grows. It never falls, except back to 0.
class PoppingNumber {
  public:
    PoppingNumber() = default;
    /// The digits are the object `number` in `holder`.
    PoppingNumber(rt::Object& holder, UiNumber digits);

    /// `timer` runs down from 3 after each change.
    void Set(std::int64_t number, int timer);

  private:
    Handle<rt::Object> holder_, row_;
    UiNumber digits_;
};

/// The parts that stay on the screen during a battle: the party's panels, the order of turns,
/// messages, the hits and damage of a chain, and the formation.
class Btl00_BASE_View : public ViewBase {
  public:
    explicit Btl00_BASE_View(GameLib& app) : ViewBase(app), order_(app), faces_(app) {}

    void Initialize(const Mapper& screen) override;
    void SetPanels();
    void SetOrder();
    void SetMessages();
    void SetCounters();
    void CursorStatusSet(int index, bool shown);
    void Run(int active);
    /// Shows or hides the order of turns at the top. Lists need that room: with them, faces beside
    /// the title show the order.
    void SetHeaderActive(bool shown);
    /// Shows the formation, which works only while all six members are alive.
    void SetJinkeiInfoActive(bool active);
    /// Assigns the characters to the panels, in the order of their columns, which formations
    /// change.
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
    int formation_shown_ = 0;  ///< the formation whose text stands in the box
    std::array<std::int16_t, 15> line_up_{};
};

class Btl00_BASE_Controller : public ControllerOf<Btl00_BASE_View> {
  public:
    using ControllerOf::ControllerOf;

    void Run() override;

  private:
    int turn_ = -1;  ///< index of the panel with the cursor
};

}  // namespace seirinki::XdGUI
