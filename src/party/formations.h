#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "common/number_types.h"

// Battle formations, numbered 0 to 20. The battle grid has three rows and six columns, with one
// character in each column. A formation sets the row of each column; the player can arrange
// formation 0 freely. Formations only have an effect while all six characters are in the party.

namespace seirinki {
struct GameLib;

/// Formation ids. To find the effect of a formation, search for the uses of its name.
enum class Formation {
    standard,
    normal_attack,
    berserker,
    speed_fight,
    no_encounters,
    energy_ecology,
    dog_nose,
    power_steal,
    phalanx,
    energy_line,
    castle_wall,
    point_attack,
    energy_boost,
    top_star,
    energy_point,
    nightmare,
    battle_chain,
    skill_chain,
    gold_chain,
    life_save,
    special_attacker,
};

/// Resets the cells of all characters in every formation to the defaults.
void JinkeiDataInit(GameLib& app);
/// Gives formation 0 its default rows if all six characters are in the front row, which means that
/// the player has never arranged it. Otherwise a battle would mistake it for `normal_attack`, the
/// formation with all six in the front row.
void init_standard_formation(GameLib& app);

bool IsJinkeiMaster(const GameLib& app, int formation);
void SetJinkeiMaster(GameLib& app, int formation);
/// Return and set the active formation. `GetJinkeiState` returns the formation of the current
/// battle or, outside battles, the one chosen in the menu. `SetJinkeiState` sets the formation of
/// the battle if `in_battle` is true, otherwise the one chosen in the menu.
int GetJinkeiState(const GameLib& app);
void SetJinkeiState(GameLib& app, int formation, bool in_battle = false);
/// Returns the formations in menu order: all of them, or only those that the party has learned.
std::vector<int> GetHaveJinkeiList(const GameLib& app, bool all);

std::string_view GetJinkeiName(int formation);
/// Returns the description of a formation, or a hint on how to learn it if the party hasn't learned
/// it yet.
std::vector<std::string> GetJinkeiDesc(const GameLib& app, int formation);
/// Returns the character who learns a formation by winning battles, or -1 if it isn't learned that
/// way.
CharacterId GetJinkeiLearningChara(int formation);
/// Returns how many more battles a character has to win to learn a formation, or 0 if no character
/// learns it by winning battles.
int GetJinkeiLearningBtlNum(const GameLib& app, int formation);

/// The character in a cell (row x 6 + column) of a formation, -1 for none.
CharacterId GetJinkeiPosChr(const GameLib& app, int formation, FormationCell cell);
/// The cell of a character in a formation.
FormationCell GetJinkeiChrPos(const GameLib& app, int formation, CharacterId character);
void SetJinkeiChrPos(GameLib& app, int formation, CharacterId character, FormationCell cell);
/// Returns the icon of each cell, which shows whether the cell is occupied.
std::array<int, 18> GetJinkeiAreaIconTbl(const GameLib& app, int formation);

/// Moves the character in cell `from` to cell `to`. Each column holds only one character, so a
/// character who is already in the column of `to` moves to `from`.
void ChangeJinkeiNarabiPos(GameLib& app, int formation, int to, int from);
/// Whether moving the character in cell `from` to cell `to` would leave the front row empty.
bool IsJinkeiFowardChrNone(const GameLib& app, int formation, int from, int to);
/// Moves the party to the cells of a formation if that formation is active.
void SetJinkeiBtlPos(GameLib& app, int formation);

/// Whether `formation` is active and affects this battler. Outside battles, checks the formation
/// chosen in the menu.
bool JinkeiKoukaChk(const GameLib& app, BattlerIndex battler, Formation formation);
/// Returns `rate`, the strength of a formation's effect, raised by a third if the battler has a
/// boost for formations. If `battler` is -1, a boost on any party member counts.
int jinkei_kouka_up_chk(const GameLib& app, BattlerIndex battler, int rate);

}  // namespace seirinki
