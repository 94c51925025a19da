#pragma once

#include <array>
#include <string>

#include "common/numbers.h"

// What enemies are made of: their kind (`monster_dat_tbl2`), the statistics file, and tables that
// turn percentages and levels into values. An enemy's number is its slot - `btl_ply_max`.

namespace seirinki {
struct GameLib;

/// Columns of an enemy's row in `monster_dat_tbl`.
namespace enemy_row {
enum : int {
    look,
    size,
    scale,
    level,
    element,
    spare,
    hp,  ///< from here on the statistics, see data/tables/enemy_stats.h
    ep,
    atk,
    def,
    mnd,
    mdef,
    agl,
    exp,
    gold,
    drop,
    rare_drop,
    best_drop,
    script,
    skills,
    flags,
};
}

/// `enemy_row::flags`
namespace enemy_trait {
enum : int {
#define ENEMY_TRAIT(bit, name) name = bit,
#include "data/tables/enemy_traits.inc"
#undef ENEMY_TRAIT
};
}  // namespace enemy_trait

/// Enemies from this number on are chests, rocks and lumps of ore; the first five are mimics.
inline constexpr int kFirstSpecialEnemy = 999, kLastMimic = 1003;

/// Reads the statistics file, once; false when it is missing or damaged.
bool EmyStatusLoad(GameLib& app);
/// Fills the rows of the enemies in the current group.
void BtlEmySet(GameLib& app);
/// Copies the row of another enemy, or the one of a union (-1), over an enemy's.
void BtlEmyDataCopy(GameLib& app, int number, int from);

/// 0 to 3 levels more, mostly none.
int BtlEmyRandomLvGet(GameLib& app);
/// The value that so many percent mean at a level: 0 HP, 1 ATK, 2 DEF, 3 MND, 4 MDEF, 5 AGL,
/// 6 experience, 7 gold.
int BtlEmyDataGet(int percent, int level, int column);
/// The level that counts for each of these values: difficulty and variants change it.
std::array<int, 8> GetBtlEmyParamLvTbl(const GameLib& app, int idx, int level);

/// Somebody who is about to join the battle. An enemy's values are percentages.
struct NewBattler {
    bool enemy = false;
    int max_hp = 1, hp = 1, max_ep = 0, ep = 0;
    int atk = 1, def = 1, mnd = 1, mdef = 1, agl = 1;
    int look = -1;
    int size = 1, area = -1, level = 0;
};
/// Gives it the next slot.
void BtlChrMake(GameLib& app, const NewBattler& who);

/// Fills an enemy's list of skills.
void BtlEmySkillSet(GameLib& app, int number, int set);
/// The element of somebody on the party's side, 0 for none.
int BtlChrInitZokuGet(const GameLib& app, int idx);

void BtlEmyNameSet(GameLib& app);
std::string BtlEmyNameGet(const GameLib& app, int idx);
/// The name of whoever covers an area.
std::string BtlEmyNameGetArea(const GameLib& app, AreaNo area);

/// Which kind of enemy a battler is.
int enemy_no(const GameLib& app, int idx);
bool IsNonHeniEmy(int enemy);
/// A chest that is one, and one that bites.
bool IsBtlEnemyTakarabako(const GameLib& app, int idx);
bool IsBtlEmyMimikku(const GameLib& app, int idx);
/// Nobody is left but chests. Brings the count of enemies up to date.
bool IsBtlEmyZenmetu(GameLib& app);

}  // namespace seirinki
