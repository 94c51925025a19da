#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Whether targets are being chosen or shown.
bool are_targets_shown(const GameLib& app);

/// A battler's icon in the turn order at the top of the screen.
struct CharQueData {
    int battler = -1;
    int chrIconID = -1;  ///< the party member, -1 for all other battlers
    int monIconID = -1;  ///< the image of the enemy's face
    /// Number of places that the icon still has to slide. If `isTurnChg` is true, the distance from
    /// 0 to 1 that it has already slid.
    float ofsX = 0;
    bool isTurnChg = false;  ///< a new turn has begun, so the icon moves up by one place
    bool isTarget = false;
};
CharQueData turn_order_icon(const GameLib& app, int battler);
/// Returns the icons of the next fifteen turns.
std::vector<CharQueData> GetQueData(const GameLib& app);
/// Returns every battler that still takes turns, once, in turn order.
std::vector<int> battlers_in_turn_order(const GameLib& app);
/// Returns the places in the turn order at which the chosen targets act next; empty while icons
/// slide.
std::vector<int> GetTargetData(const GameLib& app);

}  // namespace seirinki::XdGUI
