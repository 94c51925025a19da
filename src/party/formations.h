#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "common/numbers.h"

// Battle formations, 0 to 20. Each sets the row of every column; formation 0 can be arranged
// freely. A formation has its effect only with all six characters.

namespace seirinki {
struct GameLib;

/// The formations, in the order of their numbers. What a formation does is written in the rules
/// that it changes: search for its name.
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

/// Puts all characters in the cells where each formation has them at first.
void JinkeiDataInit(GameLib& app);
/// Gives the free formation its usual rows if all six characters stand in front there, which means
/// that the player has never arranged it. Without this, a battle would take their line for
/// `normal_attack`, the formation with all six in front.
void form_up(GameLib& app);

bool IsJinkeiMaster(const GameLib& app, int formation);
void SetJinkeiMaster(GameLib& app, int formation);
/// The formation in force: in battle the one being fought in, else the chosen one.
int GetJinkeiState(const GameLib& app);
void SetJinkeiState(GameLib& app, int formation, bool in_battle = false);
/// All formations in the order of the menu, or only those that are learned.
std::vector<int> GetHaveJinkeiList(const GameLib& app, bool all);

std::string_view GetJinkeiName(int formation);
/// What a formation does; while it isn't learned, how to learn it.
std::vector<std::string> GetJinkeiDesc(const GameLib& app, int formation);
/// The character who learns a formation by winning battles, -1 when nobody does.
CharacterNo GetJinkeiLearningChara(int formation);
/// How many battles that character still has to win for it.
int GetJinkeiLearningBtlNum(const GameLib& app, int formation);

/// The character in a cell (row x 6 + column) of a formation, -1 for none.
CharacterNo GetJinkeiPosChr(const GameLib& app, int formation, CellNo cell);
/// The cell of a character in a formation.
CellNo GetJinkeiChrPos(const GameLib& app, int formation, CharacterNo character);
void SetJinkeiChrPos(GameLib& app, int formation, CharacterNo character, CellNo cell);
/// Icon of each cell: taken or free.
std::array<int, 18> GetJinkeiAreaIconTbl(const GameLib& app, int formation);

/// Moves the character in cell `from` to cell `to`. The character in `to`, or else the one in the
/// column of `to`, moves to `from`.
void ChangeJinkeiNarabiPos(GameLib& app, int formation, int to, int from);
/// Whether moving the character in cell `from` to cell `to` would leave the front row empty.
bool IsJinkeiFowardChrNone(const GameLib& app, int formation, int from, int to);
/// Moves the party to the cells of a formation if that formation is in force.
void SetJinkeiBtlPos(GameLib& app, int formation);

/// Whether a formation has its effect on a fighter of the party. Outside of battles, the chosen
/// formation counts.
bool JinkeiKoukaChk(const GameLib& app, BattlerNo battler, Formation formation);
/// Returns the rate of a formation's effect, a third higher if the battler has a boost for
/// formations; with -1, if any member of the party has it.
int jinkei_kouka_up_chk(const GameLib& app, BattlerNo battler, int rate);

}  // namespace seirinki
