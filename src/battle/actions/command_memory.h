#pragma once

namespace seirinki {
struct GameLib;

// What each character has chosen last, which is stored in the save: the command, which the player
// can repeat with a button of the menu, and the skills at which the list of skills opens.

struct LastCommand {
    int command;     ///< 0 = attack, 1 = skill, 2 = break skill, 3 = item, 5 = defend
    int choice = 0;  ///< the chosen skill or item
    int tab = 0;     ///< always 0
};
void SemAutoDataSet(GameLib& app, int party_slot, const LastCommand& last);
LastCommand last_command_of(const GameLib& app, int party_slot);

/// Stores the skill that a party member chose last. Break skills are stored separately.
void BtlSkillCursorSave(GameLib& app, int party_slot, int skill);
int last_chosen_skill(const GameLib& app, int party_slot, bool break_skill);

}  // namespace seirinki
