#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// A state of a battler as its panel shows it: patterns of set_006, -1 for none.
struct ConditionIcon {
    int icon = -1;
    int ground = -1, arrow = -1;  ///< of raised and lowered values alone
    friend bool operator==(const ConditionIcon&, const ConditionIcon&) = default;
};
/// A raised or lowered value (`changing`), with two arrows when it goes as far as it can.
ConditionIcon change_icon(int value, bool lowered, bool far);
/// Raised and lowered values first, then everything else.
std::vector<ConditionIcon> GetConditionData(const GameLib& app, int battler);

}  // namespace seirinki::XdGUI
