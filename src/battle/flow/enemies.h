#pragma once

#include <array>
#include <string>

#include "common/number_types.h"

// Enemy data: the enemy kinds (`monster_dat_tbl2`), the statistics file, and tables that convert
// percentages and levels into values. `enemy_index` is the index of an enemy within a battle, which
// is its slot minus `btl_ply_max`.

namespace seirinki {
struct GameLib;

/// Columns of an enemy's row in `monster_dat_tbl`.
namespace enemy_row {
enum : int {
    appearance,  ///< low byte: the model; next byte: its colours
    size,        ///< an `enemy_size`
    scale,
    level,
    element,
    unused,
    hp,  ///< the statistics start here, see data/tables/enemy_stats.h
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
    skill_set,
    traits,
};
}

/// Bits of `enemy_row::traits`.
namespace enemy_trait {
enum : int {
#define ENEMY_TRAIT(bit, name) name = bit,
#include "data/tables/enemy_traits.inc"
#undef ENEMY_TRAIT
};
}  // namespace enemy_trait

/// Number of the first special enemy. Special enemies are chests, rocks and lumps of ore. The first
/// five of them are mimics.
inline constexpr int kFirstSpecialEnemy = 999, kLastMimic = 1003;

/// Reads the statistics file once. Returns false if it is missing or corrupted.
bool EmyStatusLoad(GameLib& app);
/// Fills the data rows of the enemies in the current group.
void BtlEmySet(GameLib& app);
/// Replaces an enemy's row with that of enemy `source_index`. If `source_index` is -1, uses
/// `monster_dat_tbl_uni`, which is prepared for enemies that merge or are called.
void BtlEmyDataCopy(GameLib& app, int enemy_index, int source_index);

/// Picks at random how many levels an enemy is above its usual level: 0 to 3, mostly 0.
int BtlEmyRandomLvGet(GameLib& app);
/// The values of an enemy that depend on its level.
namespace enemy_value {
enum : int { hp, atk, def, mnd, mdef, agl, exp, gold, count };
}
/// Converts a percentage into a value for a level. `column` is an `enemy_value`.
int BtlEmyDataGet(int percent, int level, int column);
/// Returns the level to use for each `enemy_value`. The levels depend on the difficulty and on
/// whether the enemy is a variant.
std::array<int, enemy_value::count> GetBtlEmyParamLvTbl(const GameLib& app, int idx, int level);

/// The stats of a battler that is about to join the battle. For enemies, they are percentages,
/// which `BtlEmyDataGet` converts.
struct NewBattler {
    bool is_enemy = false;
    int max_hp = 1, hp = 1, max_ep = 0, ep = 0;
    int atk = 1, def = 1, mnd = 1, mdef = 1, agl = 1;
    int appearance = -1;
    int size = 1, area = -1, level = 0;
};
/// Adds a battler to the battle, in the next slot.
void BtlChrMake(GameLib& app, const NewBattler& new_battler);

/// An unused entry in an enemy's list of skills, and the skill that replaces an invalid one.
inline constexpr std::int16_t kNoEnemySkill = -120, kFallbackEnemySkill = 162;
/// Fills an enemy's list of skills from row `skill_set` of `monster_skill_tbl`.
void BtlEmySkillSet(GameLib& app, int enemy_index, int skill_set);
/// Returns the element of a party member or companion, or 0 for none.
int BtlChrInitZokuGet(const GameLib& app, int idx);

void BtlEmyNameSet(GameLib& app);
std::string BtlEmyNameGet(const GameLib& app, int idx);
/// Returns the name of the enemy that covers an area, or an empty string if there is none.
std::string BtlEmyNameGetArea(const GameLib& app, BattleArea area);

/// Returns the enemy kind of a battler.
int enemy_kind(const GameLib& app, int idx);
/// Returns the traits of an enemy (bits of `enemy_trait`), or 0 for a battler of the party.
int enemy_traits(const GameLib& app, int idx);
bool IsNonHeniEmy(int kind);
/// Return whether an enemy is a harmless chest, rock or lump of ore, and whether it is a mimic.
bool IsBtlEnemyTakarabako(const GameLib& app, int idx);
bool IsBtlEmyMimikku(const GameLib& app, int idx);
/// Returns whether only chests are left. Counts the enemies again for this, because the counters
/// `btl_emy_max` and `takara_num` may be wrong, and corrects the counters.
bool IsBtlEmyZenmetu(GameLib& app);

}  // namespace seirinki
