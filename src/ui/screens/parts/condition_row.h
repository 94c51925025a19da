#pragma once

#include <memory>
#include <vector>

#include "ui/data/battle_conditions.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// A row of condition icons: those of a party member, or the stats that a piece of gear raises and
/// lowers. If there are more icons than places, they are shown alternately.
class ConditionRow : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    /// The number of icons that fit into the row. Set it before calling `Initialize`.
    int slot_count = 5;

    void ConditionUpdate(int timer, const std::vector<ConditionIcon>& icons);

  protected:
    void OtherInit() override;

  private:
    struct ConditionGroup : UiElementsBase {
        using UiElementsBase::UiElementsBase;
        ConditionIcon displayed_icon;
        void SetCondition(const ConditionIcon& icon);
    };

    std::vector<std::unique_ptr<ConditionGroup>> groups_;
};

}  // namespace seirinki::XdGUI
