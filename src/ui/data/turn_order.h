#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Whether targets are being chosen or shown.
bool chooses_targets(const GameLib& app);

/// A battler in the order of turns, as the head of the screen shows it.
struct CharQueData {
    int battler = -1;
    int chrIconID = -1;  ///< the character, -1 for all others
    int monIconID = -1;  ///< the enemy's picture
    float ofsX = 0;      ///< how far it still has to slide, in places
    bool isTurnChg = false;
    bool isTarget = false;
};
CharQueData face_of(const GameLib& app, int battler);
/// The next fifteen to act.
std::vector<CharQueData> GetQueData(const GameLib& app);
/// Everybody who fights, once, by when they act next.
std::vector<int> next_turns(const GameLib& app);
/// Places in that order at which those who are aimed at come next. None while icons slide.
std::vector<int> GetTargetData(const GameLib& app);

}  // namespace seirinki::XdGUI
