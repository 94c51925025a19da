#pragma once

namespace seirinki {
struct GameLib;

/// What the menu of commands has to know when a turn begins: the phase of its screen, whose low
/// four bits are the character.
namespace command_menu {
enum : int {
    slides_in = 0x10,
    no_line_up = 0x20,
    no_energy_skills = 0x40,
    no_escape = 0x80,
    no_items = 0x100,
    no_formations = 0x200,
};
}
int GetBtlTopMakeData(const GameLib& app, int idx, bool turn_init);

/// The button of a command, or -1 when this battle doesn't offer it.
int GetBtlIdxChg(const GameLib& app, int command);

}  // namespace seirinki
