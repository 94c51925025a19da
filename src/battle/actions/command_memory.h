#pragma once

namespace seirinki {
struct GameLib;

// The last command of each character, which is stored in the save. The skill and item lists open at
// the last choice, and semi-automatic battles repeat the command.

struct LastCommand {
    int command;     ///< 0 = attack, 1 and 2 = skills, 3 = item, 5 = defend
    int choice = 0;  ///< the chosen skill or item
    int tab = 0;     ///< the list tab in which it was chosen
};
void SemAutoDataSet(GameLib& app, int party_slot, const LastCommand& last);
LastCommand last_command_of(const GameLib& app, int party_slot);

/// Stores the skill that a party member chose last. Break skills are stored separately.
void BtlSkillCursorSave(GameLib& app, int party_slot, int skill);
int remembered_skill(const GameLib& app, int party_slot, bool break_skill);

}  // namespace seirinki
