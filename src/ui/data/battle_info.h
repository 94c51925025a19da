#pragma once

#include <string>
#include <vector>

#include "battle/formations.h"

namespace seirinki {
struct GameLib;
}

/// Data for the battle screens that has to be worked out first. Plain fields of the battle's state,
/// such as `BtlMessage`, `ComboNumData`, `TurnActChrIdx` and `btl_jinkei_type`, are read directly.
namespace seirinki::XdGUI::Bridge::Battle {

/// Passes the command of a pressed button to the battle. `button` is the button's place on the
/// screen. Only the first press of a turn counts.
void SetSelectCommand(GameLib& app, int button);
/// Normal, double or triple speed: 0 to 2.
int GameSpeed(const GameLib& app);
/// Returns the living battlers in the order of turns, the next one to act last. While targets are
/// being chosen, the targets stand behind all others, with `kIsTarget` added to their numbers.
std::vector<int> ActQueTblData(const GameLib& app);  ///< nobody calls it yet
inline constexpr int kIsTarget = 0x100;

// The formations screen of a battle. Selecting a formation moves the party into it; confirming one
// closes the screen.
inline void SetJinkeiPos(GameLib& app, int jinkeiID) { BtlJinkeiChange(app, jinkeiID); }
using seirinki::BtlJinkeiEnd;

// The result screen

/// A newly learned skill whose banner is sliding in. `number` counts the character's own new
/// skills, `first_number` those of all members before; `slide` is the way that the banner still has
/// to go.
struct LearnedSkill {
    int party_slot, number, first_number, slide, skill;
};
std::vector<LearnedSkill> ResultSkills(const GameLib& app);
/// Returns the texts on the banners of all newly learned skills.
std::vector<std::string> ResultSkillName(const GameLib& app);
/// Sets where the result screen shows the level-up effect of a party member.
void SetLvUpEfePos(GameLib& app, int index, int efe_x, int efe_y);
struct LearnedFormation {
    int character, formation;
};
std::vector<LearnedFormation> ResultJinkeiData(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge::Battle
