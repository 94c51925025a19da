/*
 * Keeps each character's last command and last skills in the save. Functions take a party slot but
 * store by character number, so a memory belongs to the character and not to the place in the
 * party. For a slot without a character, writing does nothing and reading returns a default.
 */
#include "battle/actions/command_memory.h"

#include "battle/commands/menu.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

void SemAutoDataSet(GameLib& app, int party_slot, const LastCommand& last) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0) return;
    set(app, saved::last_command[character], last.command);
    set(app, saved::last_command_choice[character], last.choice);
    set(app, saved::last_command_tab[character], last.tab);
}

LastCommand last_command_of(const GameLib& app, int party_slot) {
    const int character = GetCharaID(app, party_slot);
    // `choice` and `tab` keep their default of 0 here.
    if (character < 0) return {.command = menu_command::attack};
    return {get(app, saved::last_command[character]),
            get(app, saved::last_command_choice[character]),
            get(app, saved::last_command_tab[character])};
}

void BtlSkillCursorSave(GameLib& app, int party_slot, int skill) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0 || skill < 0 || skill >= kPartySkills) return;
    // The flag picks the array and is then stored itself, so choosing a break skill leaves the
    // remembered normal skill untouched.
    const bool break_skill = skill >= kFirstBreakSkill;
    set(app, (break_skill ? saved::last_break_skill : saved::last_skill)[character], skill);
    set(app, saved::last_skill_kind[character], break_skill);
}

int last_chosen_skill(const GameLib& app, int party_slot, bool break_skill) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0) return -1;
    return get(app, (break_skill ? saved::last_break_skill : saved::last_skill)[character]);
}

}  // namespace seirinki
