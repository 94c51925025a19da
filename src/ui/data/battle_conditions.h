#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// A condition of a battler (an ailment, a guard, a raised stat …), as shown on the battler's
/// panel. The numbers refer to images on the sheet set_006; -1 = no image.
struct ConditionIcon {
    int icon = -1;
    int background = -1, arrow = -1;  ///< only for raised and lowered stats
    friend bool operator==(const ConditionIcon&, const ConditionIcon&) = default;
};
/// Returns the icon of a raised or lowered stat. `stat` is one of the constants in `stat_id`;
/// `is_large` adds a second arrow, for a large change.
ConditionIcon change_icon(int stat, bool is_lowered, bool is_large);
/// Returns the icons of all conditions of a battler: raised and lowered stats first, then
/// everything else.
std::vector<ConditionIcon> GetConditionData(const GameLib& app, int battler);

}  // namespace seirinki::XdGUI
