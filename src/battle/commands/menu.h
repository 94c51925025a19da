#pragma once

#include <string_view>

#include "data/table.h"

namespace seirinki {
struct GameLib;

/// What the menu offers to a member of the party (`selBtl`).
namespace choice {
enum : int {
    attack,
    skill,
    break_skill,
    item,
    line_up,
    defend,
    formation,
    escape,
    automatic,
    repeat,
    speed,
};
}

/// A frame in which whoever acts is asked for a command. Members who can't be asked, and automatic
/// battles, choose by themselves.
void BtlPlyCommandCtrl(GameLib& app);

/// Once a frame: directions that are pressed just before the menu is there move its cursor when it
/// is, as the key that confirms would count then.
void keep_early_directions(GameLib& app);

/// Whether a battler's turn shows the menu of commands.
bool IsBtlCommandDraw(const GameLib& app);

/// Why whoever acts can't give a command now, or nothing.
std::string_view reason_against(GameLib& app, int command);

/// What the menu has to know when a turn begins: the phase of its screen, whose low four bits are
/// the character.
namespace command_menu {
enum : int {
    slides_in = 0x10,
    no_line_up = 0x20,
    no_skills = 0x40,
    no_escape = 0x80,
    no_items = 0x100,
    no_formations = 0x200,
};
}
int GetBtlTopMakeData(GameLib& app, int idx, bool turn_init);

/// The command of each button. With all six in the fight there is one more.
const List<int>& command_buttons(const GameLib& app);
/// The button of a command, or -1 when this battle doesn't offer it.
int GetBtlIdxChg(const GameLib& app, int command);

}  // namespace seirinki
