#pragma once

#include <string>
#include <vector>

#include "battle/formations.h"

namespace seirinki {
struct GameLib;
}

/// Functions that compute data for the battle screens. The screens read plain fields of the
/// battle's state, such as `BtlMessage`, `ComboNumData`, `TurnActChrIdx` and `btl_jinkei_type`,
/// directly.
namespace seirinki::XdGUI::Bridge::Battle {

/// Passes the command of a pressed button to the battle. `button` is the button's index on the
/// screen. Only the first press in a turn counts.
void SetSelectCommand(GameLib& app, int button);
/// Returns the speed of the battle: 0 = normal, 1 = double, 2 = triple.
int GameSpeed(const GameLib& app);
/// Returns the living battlers in turn order; the next one to act is the last element. While the
/// player is choosing targets, the targets come after all other battlers, with `kTargetFlag` added
/// to their numbers.
std::vector<int> ActQueTblData(const GameLib& app);  ///< not called yet
inline constexpr int kTargetFlag = 0x100;

// Functions for the formations screen of a battle. `SetJinkeiPos` previews the selected formation.
// When the player confirms a formation, `BtlJinkeiEnd` makes it the active one and closes the
// screen.
inline void SetJinkeiPos(GameLib& app, int jinkeiID) { BtlJinkeiChange(app, jinkeiID); }
using seirinki::BtlJinkeiEnd;

// The result screen

/// A newly learned skill whose banner is sliding in. `index` is the skill's position among the
/// character's own new skills, `first_index` is the number of new skills of all members before
/// this one, and `slide` is the distance that the banner still has to move.
struct LearnedSkill {
    int party_slot, index, first_index, slide, skill;
};
std::vector<LearnedSkill> ResultSkills(const GameLib& app);
/// Returns the texts on the banners of all newly learned skills.
std::vector<std::string> ResultSkillName(const GameLib& app);
/// Sets the position of a party member's level-up effect on the result screen.
void SetLvUpEfePos(GameLib& app, int index, int efe_x, int efe_y);
struct LearnedFormation {
    int character, formation;
};
std::vector<LearnedFormation> ResultJinkeiData(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge::Battle
