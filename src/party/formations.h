#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "common/numbers.h"

// Battle formations, 0 to 20. Each sets the row of every column; formation 0 can be arranged
// freely. They work only with all six characters.

namespace seirinki {
struct GameLib;

/// The formations by number, in order. What each does stands with the rule that it changes.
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

/// Puts everybody in the cells that the formations begin with.
void JinkeiDataInit(GameLib& app);
/// Six who all stand in front in the free formation were never placed by anybody: they take its
/// usual rows, else they would fight in the formation that has this line.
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
/// Who learns a formation by winning battles, -1 when nobody does; and the victories that are still
/// missing.
CharacterNo GetJinkeiLearningChara(int formation);
int GetJinkeiLearningBtlNum(const GameLib& app, int formation);

/// Who stands in a cell (row x 6 + column), or -1; and the cell of a character.
CharacterNo GetJinkeiPosChr(const GameLib& app, int formation, CellNo cell);
CellNo GetJinkeiChrPos(const GameLib& app, int formation, CharacterNo character);
void SetJinkeiChrPos(GameLib& app, int formation, CharacterNo character, CellNo cell);
/// Icon of each cell: taken or free.
std::array<int, 18> GetJinkeiAreaIconTbl(const GameLib& app, int formation);

/// Moves whoever is in the cell `from` to the cell `to`; whoever is there, or else in that column,
/// comes the other way.
void ChangeJinkeiNarabiPos(GameLib& app, int formation, int to, int from);
/// Whether that move would leave nobody in front.
bool IsJinkeiFowardChrNone(const GameLib& app, int formation, int from, int to);
/// Has the party stand as the formation says, when it is the one in force.
void SetJinkeiBtlPos(GameLib& app, int formation);

/// Whether a party fighter enjoys this formation; outside of battles the one that is chosen counts.
bool JinkeiKoukaChk(const GameLib& app, BattlerNo battler, Formation formation);
/// The rate of a formation's effect: a third more for fighters with a boost. -1 asks for anybody.
int jinkei_kouka_up_chk(const GameLib& app, BattlerNo battler, int rate);

}  // namespace seirinki
