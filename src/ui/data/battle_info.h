#pragma once

#include <string>
#include <vector>

#include "battle/formations.h"

namespace seirinki {
struct GameLib;
}

/// What the screens of a battle show beyond plain fields of its state, such as `BtlMessage`,
/// `ComboNumData`, `TurnActChrIdx` and `btl_jinkei_type`.
namespace seirinki::XdGUI::Bridge::Battle {

/// Hands on the command under a button, by its place on the screen. The first one of a turn counts.
void SetSelectCommand(GameLib& app, int button);
/// Normal, double or triple speed: 0 to 2.
int GameSpeed(const GameLib& app);
/// The order of turns, who acts next at the end. While targets are chosen, theirs come last with
/// `kIsTarget` added.
std::vector<int> ActQueTblData(const GameLib& app);  ///< nobody calls it yet
inline constexpr int kIsTarget = 0x100;

// The screen of formations. Looking at one sends the party there; choosing it ends the screen.
inline void SetJinkeiPos(GameLib& app, int jinkeiID) { BtlJinkeiChange(app, jinkeiID); }
using seirinki::BtlJinkeiEnd;

// The result

/// A skill just learned, as its banner slides in.
struct LearnedSkill {
    int party_slot, number, first_number, slide, skill;
};
std::vector<LearnedSkill> ResultSkills(const GameLib& app);
/// What the banners of all learned skills say.
std::vector<std::string> ResultSkillName(const GameLib& app);
/// Where a row of the result shows that somebody has risen a level.
void SetLvUpEfePos(GameLib& app, int index, int efe_x, int efe_y);
struct LearnedFormation {
    int character, formation;
};
std::vector<LearnedFormation> ResultJinkeiData(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge::Battle
