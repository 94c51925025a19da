#pragma once

namespace seirinki {
struct GameLib;

// The last command of each character. It is saved with the game: the lists of skills and items open
// at the last choice, and half-automatic battles repeat the command.

struct LastCommand {
    int command;     ///< 0 attack, 1 and 2 skills, 3 item, 5 defence
    int choice = 0;  ///< the skill or item
    int tab = 0;     ///< tab of the list in which it was chosen
};
void SemAutoDataSet(GameLib& app, int party_slot, const LastCommand& last);
LastCommand last_command_of(const GameLib& app, int party_slot);

/// Remembers the skill that a member chose last. Break skills are remembered separately.
void BtlSkillCursorSave(GameLib& app, int party_slot, int skill);
int remembered_skill(const GameLib& app, int party_slot, bool break_skill);

}  // namespace seirinki
