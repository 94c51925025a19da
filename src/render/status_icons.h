#pragma once

namespace seirinki {
struct GameLib;

/// Kinds of status icons beside a battler.
enum class StatusIconKind : int {
    stat_changes = 0,  ///< raised and lowered parameters, from the bits in `stat`
    ailments = 1,      ///< from the bits in `stat`
    /// Resistances and states of battler `idx`. `stat` contains the battler's ailments. A
    /// resistance to one of them isn't counted, because the ailment already has an icon.
    states = 2,
    lowered_stats = 3,  ///< lowered parameters only
};

/// Returns the number of icons of one kind to draw.
int st_icon_draw_num_get(const GameLib& app, int stat, StatusIconKind mode, int idx);

}  // namespace seirinki
