#pragma once

#include <array>
#include <string>

#include "common/numbers.h"

// The data of enemies: their kind (`monster_dat_tbl2`), the statistics file, and tables that turn
// percentages and levels into values. `number` counts the enemies of a battle: it is the slot -
// `btl_ply_max`.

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

/// Bits of `enemy_row::flags`.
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
/// Replaces an enemy's row by that of enemy `from`, or by `monster_dat_tbl_uni` (-1), which is
/// prepared for enemies that unite or are called.
void BtlEmyDataCopy(GameLib& app, int number, int from);

/// Draws by how many levels an enemy is above its usual level: 0 to 3, mostly 0.
int BtlEmyRandomLvGet(GameLib& app);
/// The value that a percentage means at a level. `column` chooses the value: 0 HP, 1 ATK, 2 DEF, 3
/// MND, 4 MDEF, 5 AGL, 6 experience, 7 gold.
int BtlEmyDataGet(int percent, int level, int column);
/// The level that counts for each of these eight values, which difficulty and variants change.
std::array<int, 8> GetBtlEmyParamLvTbl(const GameLib& app, int idx, int level);

/// The values of a battler that is about to join the battle. For enemies they are percentages.
struct NewBattler {
    bool enemy = false;
    int max_hp = 1, hp = 1, max_ep = 0, ep = 0;
    int atk = 1, def = 1, mnd = 1, mdef = 1, agl = 1;
    int look = -1;
    int size = 1, area = -1, level = 0;
};
/// Adds the battler to the battle, in the next slot.
void BtlChrMake(GameLib& app, const NewBattler& who);

/// Fills an enemy's list of skills from row `set` of `monster_skill_tbl`.
void BtlEmySkillSet(GameLib& app, int number, int set);
/// The element of a party member or companion, 0 for none.
int BtlChrInitZokuGet(const GameLib& app, int idx);

void BtlEmyNameSet(GameLib& app);
std::string BtlEmyNameGet(const GameLib& app, int idx);
/// The name of the enemy that covers an area, empty for none.
std::string BtlEmyNameGetArea(const GameLib& app, AreaNo area);

/// Which kind of enemy a battler is.
int enemy_no(const GameLib& app, int idx);
bool IsNonHeniEmy(int enemy);
/// Whether an enemy is a harmless chest, rock or lump of ore, and whether it is a mimic.
bool IsBtlEnemyTakarabako(const GameLib& app, int idx);
bool IsBtlEmyMimikku(const GameLib& app, int idx);
/// Checks, when the counts say that only chests are left of the enemies, whether that is true.
/// Corrects the counts if they are wrong.
bool IsBtlEmyZenmetu(GameLib& app);

}  // namespace seirinki
