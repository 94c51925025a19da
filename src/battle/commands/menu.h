#pragma once

#include <string_view>

#include "data/table.h"

namespace seirinki {
struct GameLib;

/// The commands that the menu offers to a party member (`selBtl`).
namespace menu_command {
enum : int {
    attack,
    skill,
    break_skill,
    item,
    change_row,
    defend,
    formation,
    escape,
    auto_battle,
    repeat,
    speed,
};
}

/// Runs one frame of choosing a command for the acting member. The command is chosen automatically
/// in automatic battle, and for members that the player can't control.
void BtlPlyCommandCtrl(GameLib& app);

/// Remembers direction keys that are pressed just before the menu appears, and moves its cursor
/// accordingly once it is there. Otherwise, a confirm key pressed after them would choose the wrong
/// command. Call once per frame.
void buffer_early_directions(GameLib& app);

/// Whether the command menu is shown for the acting battler.
bool IsBtlCommandDraw(const GameLib& app);

/// Returns the reason why the acting member can't use a command now, or an empty string if it can.
std::string_view unavailable_reason(GameLib& app, int command);

/// Flags for what the screen of the command menu shows at the start of a turn. `GetBtlTopMakeData`
/// adds the character's number in the low four bits. The screen receives the result as its `phase`.
namespace menu_flag {
enum : int {
    slides_in = 0x10,
    no_row_change = 0x20,
    no_skills = 0x40,
    no_escape = 0x80,
    no_items = 0x100,
    no_formations = 0x200,
};
}
/// Returns what the screen of the command menu shows for a party member, in one number: the
/// member's character in the lowest four bits, and the flags above.
int GetBtlTopMakeData(GameLib& app, int idx, bool turn_init);

/// Returns the command of each button. A party of six has an additional button for formations.
const List<int>& command_buttons(const GameLib& app);
/// Returns the button of a command, or -1 if this battle doesn't offer it.
int GetBtlIdxChg(const GameLib& app, int command);

}  // namespace seirinki
