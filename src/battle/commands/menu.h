#pragma once

#include <string_view>

#include "data/table.h"

namespace seirinki {
struct GameLib;

/// The commands that the menu offers to a party member (`selBtl`).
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

/// Runs one frame in which the acting member is asked for a command. Members who can't be asked,
/// and automatic battles, choose by themselves.
void BtlPlyCommandCtrl(GameLib& app);

/// Remembers directions that are pressed just before the menu is there; they move its cursor as
/// soon as it is. Without that, a confirm key pressed after them would choose the wrong command.
/// Called once a frame.
void keep_early_directions(GameLib& app);

/// Whether the acting battler gets the menu of commands.
bool IsBtlCommandDraw(const GameLib& app);

/// The reason why the acting member can't give a command now; empty if there is none.
std::string_view reason_against(GameLib& app, int command);

/// What the menu's screen has to know when a turn begins, packed into its phase: the low four bits
/// are the character, the others are these flags.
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

/// The command of each button. A party of six has one button more, for formations.
const List<int>& command_buttons(const GameLib& app);
/// The button of a command, or -1 when this battle doesn't offer it.
int GetBtlIdxChg(const GameLib& app, int command);

}  // namespace seirinki
