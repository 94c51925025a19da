#pragma once

#include <vector>

#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// The ailments that can be resisted, as bit numbers for `UiCondition`. The game has no silence
/// ailment; darkness uses its number.
enum Condition : int { TAISEI_POISON01, TAISEI_MAHI, TAISEI_SILENT, TAISEI_SLEEP, TAISEI_MAX };

/// Icons of the resisted ailments, each crossed out. There is room for two icons; if there are
/// more, they are shown alternately.
class UiCondition : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetCondition(int condition);
    /// Shows the next two icons at each step of the timer.
    void ConditionUpdate(int conditionTimer);

  protected:
    void OtherInit() override { SetCondition(0); }

  private:
    std::vector<int> conditions_;
    int first_visible_ = -1;  ///< index of the first icon shown
};

}  // namespace seirinki::XdGUI
