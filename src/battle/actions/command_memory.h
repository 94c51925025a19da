#pragma once

namespace seirinki {
struct GameLib;

// What the characters chose last. It is stored with the game: lists open there, and the
// half-automatic battle repeats it.

struct LastCommand {
    int command;     ///< 0 attack, 1 and 2 skills, 3 item, 5 defence
    int choice = 0;  ///< the skill or item
    int tab = 0;     ///< of the list that it came from
};
void SemAutoDataSet(GameLib& app, int party_slot, const LastCommand& last);
LastCommand last_command_of(const GameLib& app, int party_slot);

/// Remembers a chosen skill, break skills apart from the others.
void BtlSkillCursorSave(GameLib& app, int party_slot, int skill);
int remembered_skill(const GameLib& app, int party_slot, bool break_skill);

}  // namespace seirinki
