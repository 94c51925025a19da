#pragma once

#include <vector>

#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// What somebody resists, as bits of `UiCondition`. Nobody is silenced here: darkness has its
/// place.
enum Condition : int { TAISEI_POISON01, TAISEI_MAHI, TAISEI_SILENT, TAISEI_SLEEP, TAISEI_MAX };

/// Ailments in two places; more of them take turns. A cross lies over what is resisted.
class UiCondition : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetCondition(int condition);
    /// Shows the page of this time; each lasts one step of the timer.
    void ConditionUpdate(int conditionTimer);

  protected:
    void OtherInit() override { SetCondition(0); }

  private:
    std::vector<int> list_;
    int first_ = -1;  ///< of those in sight
};

}  // namespace seirinki::XdGUI
