/*
 * Builds the battlers of a battle from tables, percentages and levels, and answers questions about
 * enemies. `BtlEmySet` loads the statistics and writes one row of `monster_dat_tbl` per enemy in
 * the group. `BtlChrMake` then turns a `NewBattler` into the next battler slot; for an enemy,
 * `GetBtlEmyParamLvTbl` first picks a level for each value and `BtlEmyDataGet` converts the
 * percentage at that level. The per-enemy tables are indexed by slot minus `btl_ply_max`, so the
 * party has to be added before the enemies, or the indices of the enemies would shift.
 */
#include "battle/flow/enemies.h"

#include <algorithm>

#include "activities/arena.h"
#include "battle/actions/companions.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "common/random.h"
#include "data/tables/difficulty.h"
#include "data/tables/enemies.h"
#include "data/tables/enemy_stats.h"
#include "data/tables/growth.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "party/equipped_gear.h"
#include "party/names.h"
#include "party/roster.h"
#include "platform/data_files.h"
#include "runtime/log.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Stats are stored as 16-bit numbers, which end at 32,767, so `kMaxStat` keeps them from wrapping
// around. HP is stored in a wider type and has its own limit.
constexpr int kMaxHp = 99'999'999, kMaxStat = 32'000;

std::int16_t clamped_stat(int value, int min = 1) {
    return static_cast<std::int16_t>(std::clamp(value, min, kMaxStat));
}

// The order must match `enemy_row` from `hp` to `traits`, because `BtlEmySet` copies these values
// into a row by position, starting at `enemy_row::hp`.
std::vector<int> to_columns(const EnemyStats& stats) {
    return {stats.hp,        stats.ep,        stats.atk,    stats.def,    stats.mnd,
            stats.mdef,      stats.agl,       stats.exp,    stats.gold,   stats.drop,
            stats.rare_drop, stats.best_drop, stats.script, stats.skills, stats.flags};
}

/// Converts an enemy's percentages into values for its level. If its DEF is -1 (a metal body), its
/// HP and DEF stay as they are.
void apply_level(const GameLib& app, NewBattler& battler, int idx) {
    // Only negative levels are replaced. Level 0 is valid and reads the first row of the level
    // table.
    battler.level = battler.level < 0 ? 1 : battler.level;
    const auto levels = GetBtlEmyParamLvTbl(app, idx, battler.level);
    const auto value = [&](int percent, int column) {
        return BtlEmyDataGet(percent, levels[column], column);
    };
    // HP and DEF of a metal body are taken as literal numbers, while its other stats below are
    // still converted.
    if (battler.def != -1) {
        battler.max_hp = value(battler.max_hp, enemy_value::hp);
        battler.def = value(battler.def, enemy_value::def);
    }
    // An enemy joins with full HP, whatever `hp` the caller passed. Its EP isn't converted at all.
    battler.hp = battler.max_hp;
    battler.atk = value(battler.atk, enemy_value::atk);
    battler.mnd = value(battler.mnd, enemy_value::mnd);
    battler.mdef = value(battler.mdef, enemy_value::mdef);
    battler.agl = value(battler.agl, enemy_value::agl);
}

/// Returns a member's agility including the bonuses from its own equipment and from a pacemaker,
/// who speeds up everyone else while standing in the middle.
int member_agility(const GameLib& app, int idx, int agility) {
    constexpr int kMiddleCell = 7;
    const auto gear_percent = [&](int wearer, GearEffect effect) {
        return soubi_kouka_chk(app, wearer, effect, gear_sum::include_absent);
    };
    const int pacemaker = SoubiChrIdxGet(app, GearEffect::ally_agl_bonus);
    // The bonus is for the others only, so a pacemaker gets nothing from their own item here.
    const bool has_pacemaker = pacemaker >= 0 && pacemaker != idx &&
                               grid_cell(app, GetCharaID(app, pacemaker)) == kMiddleCell;
    const int ally_percent =
        has_pacemaker ? gear_percent(pacemaker, GearEffect::ally_agl_bonus) : 0;
    // The two bonuses compound, each rounded down. With an agility of 100, 10% from the pacemaker
    // and 20% from the member's own gear, the result is 110 + 22 = 132, not 130.
    const int paced_agility = agility + agility * ally_percent / 100;
    return paced_agility +
           paced_agility * gear_percent(idx, GearEffect::additional_agl_bonus) / 100;
}

void set_base_stats(GameLib& app, int idx, const NewBattler& battler) {
    // This limits the agility before the bonuses are applied. A member's result is limited again
    // below, because the bonuses can lift it above `kMaxStat`.
    const int agility = std::clamp(battler.agl, 1, kMaxStat);
    app.btl_chr_atk_keep[idx] = clamped_stat(battler.atk);
    // The DEF of a metal body is negative, but no battler has a DEF of 0.
    app.btl_chr_def_keep[idx] = clamped_stat(battler.def ? battler.def : 1, -kMaxStat);
    app.btl_chr_mnd_keep[idx] = clamped_stat(battler.mnd);
    app.btl_chr_mdef_keep[idx] = clamped_stat(battler.mdef);
    app.btl_chr_agl_keep[idx] =
        clamped_stat(battler.is_enemy ? agility : member_agility(app, idx, agility));
}

void set_body_size(GameLib& app, int idx) {
    constexpr int kWidth = 28, kHeight = 58;
    app.btl_chr_width[idx] = kWidth;
    app.btl_chr_height[idx] = app.btl_chr_dam_posY[idx] = kHeight;
    app.btl_chr_pos_ofs_x[idx] = 0;
}

// Includes mimics, since `BtlEmySet` gives the chest trait to every special enemy. A battler of
// the party has no traits and yields false, so callers can test this first and then call
// `enemy_kind`.
bool is_chest_kind(const GameLib& app, int idx) {
    return !is_summoned(app, idx) && (enemy_traits(app, idx) & enemy_trait::chest);
}

/// The levels that determine an enemy's values, which can differ from each other.
using ValueLevels = std::array<int, enemy_value::count>;

/// Makes a large variant stronger, but slower. The gain depends on the enemy's size.
void adjust_to_large_variant(ValueLevels& levels, int size) {
    // The variants shift levels, not the values themselves, so the real gain depends on the level
    // table. A large enemy of size `single` at level 20 gets the HP, ATK and MND of level 38 and
    // the AGL of level 12.
    constexpr int kAgilityLoss = 8;
    struct Gain {
        int size, hp, strength;
    };
    constexpr Gain kGains[] = {{enemy_size::single, 18, 18},
                               {enemy_size::block, 20, 12},
                               {enemy_size::row, 20, 12},
                               {enemy_size::all_areas, 9, 5},
                               {enemy_size::column, 12, 7}};
    const auto gain = std::ranges::find(kGains, size, &Gain::size);
    if (gain != std::end(kGains)) {
        levels[enemy_value::hp] += gain->hp;
        levels[enemy_value::atk] += gain->strength;
        levels[enemy_value::mnd] += gain->strength;
    }
    // A level is used as a row index in `BtlEmyDataGet`, which has no lower limit, so it must not
    // become negative.
    levels[enemy_value::agl] = std::max(0, levels[enemy_value::agl] - kAgilityLoss);
}

/// Makes a rapid variant faster, but takes some of its HP.
void adjust_to_rapid_variant(ValueLevels& levels, int size) {
    // At level 5, the HP level becomes 0 rather than -3, and the AGL level 23, or 35 for a huge
    // enemy.
    constexpr int kHpLoss = 8, kAgilityGain = 18, kHugeAgilityGain = 30;
    const bool is_huge = size == enemy_size::column || size == enemy_size::all_areas;
    levels[enemy_value::hp] = std::max(0, levels[enemy_value::hp] - kHpLoss);
    levels[enemy_value::agl] += is_huge ? kHugeAgilityGain : kAgilityGain;
}

void adjust_to_variant(const GameLib& app, int idx, ValueLevels& levels) {
    const int variant = app.btl_chr_flg2[idx];
    const int size = IsBtlEnemy(app, idx)
                         ? app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::size]
                         : enemy_size::single;
    // An enemy can be both. The order matters at low levels, because each step stops at 0: at
    // level 4, AGL goes to 0 and then 18, while the reverse order would give 22 and then 14.
    if (variant & battler_flag2::large_variant) adjust_to_large_variant(levels, size);
    if (variant & battler_flag2::rapid_variant) adjust_to_rapid_variant(levels, size);
}

/// Whether an enemy is a chest that does nothing. A mimic is one until it shows itself; until then,
/// its AGL is 0.
bool is_inert_chest(const GameLib& app, int idx) {
    // The kind decides first: a chest that is no mimic is inert whatever its AGL.
    return is_chest_kind(app, idx) &&
           (!IsNonHeniEmy(enemy_kind(app, idx)) || app.btl_chr_agl[idx] == 0);
}

}  // namespace

// There is no check here, so `idx` must be the slot of an enemy.
int enemy_kind(const GameLib& app, int idx) { return app.btl_emy_no[idx - app.btl_ply_max]; }

int enemy_traits(const GameLib& app, int idx) {
    if (!IsBtlEnemy(app, idx)) return 0;
    return app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::traits];
}

bool EmyStatusLoad(GameLib& app) {
    if (!app.monster_dat_tbl_stat.empty()) return true;
    const rt::FileContent file = read_data_file(app, "set1_023");
    const auto rows =
        unpack_enemy_stats({reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size()});
    // Every enemy kind needs a row, because `BtlEmySet` uses the kind as an index. On failure the
    // table stays empty, so the next call tries to read the file again.
    if (std::ssize(rows) < GDAT::monster_dat_tbl2.size()) {
        rt::log("the statistics of enemies (set1_023) are missing or damaged");
        return false;
    }
    for (const EnemyStats& row : rows) app.monster_dat_tbl_stat.push_back(to_columns(row));
    return true;
}

void BtlEmySet(GameLib& app) {
    if (!EmyStatusLoad(app)) return;
    std::size_t enemy_index = 0;
    // This is a reference because an invalid number is replaced in the group itself.
    // `BtlEmyNameSet` later uses the same numbers as indices and relies on that.
    for (std::int16_t& member : app.now_monster_group_tbl) {
        // Empty places don't use up an index. The group {5, -1, 1000} fills rows 0 and 1, and
        // `BtlEmyNameSet` has to skip in the same way for names and rows to match.
        if (member < 0) continue;
        const bool special = member >= kFirstSpecialEnemy;
        const bool is_invalid = !special && member >= GDAT::monster_dat_tbl2.size();
        if (is_invalid) member = 0;
        const int id = special ? 0 : member;  // special enemies use the statistics of monster 0
        MonsterKind kind = GDAT::monster_dat_tbl2[id];
        // A level above 0 from the trial replaces the usual one, but the random extra levels below
        // are still added to it.
        if (const int level = trial_enemy_level(app); level > 0) kind.level = level;
        auto& row = app.monster_dat_tbl[enemy_index];
        // These are the six columns before `enemy_row::hp`; the statistics follow them.
        row = {kind.appearance, kind.size, kind.scale, kind.level, kind.element, kind.unused};
        std::ranges::copy(app.monster_dat_tbl_stat[id], row.begin() + enemy_row::hp);
        if (special) row[enemy_row::traits] |= enemy_trait::chest;
        // Only `btl_emy_lv` includes the random extra levels. The level in the row stays the usual
        // one.
        app.btl_emy_lv[enemy_index] =
            static_cast<std::int16_t>(BtlEmyRandomLvGet(app) + kind.level);
        ++enemy_index;
    }
}

void BtlEmyDataCopy(GameLib& app, int enemy_index, int source_index) {
    app.monster_dat_tbl[enemy_index] =
        source_index < 0 ? app.monster_dat_tbl_uni : app.monster_dat_tbl[source_index];
}

int BtlEmyRandomLvGet(GameLib& app) {
    constexpr int kRollLimits[] = {70, 90, 97};
    const int roll = srnd(app) % 100;
    // The result is the number of limits that the roll has reached: 69 gives 0, 70 gives 1, 90
    // gives 2 and 97 gives 3. Of the 100 possible rolls, 70, 20, 7 and 3 lead to these results.
    return static_cast<int>(
        std::ranges::count_if(kRollLimits, [&](int end) { return roll >= end; }));
}

int BtlEmyDataGet(int percent, int level, int column) {
    const int last = GDAT::emy_stat_tbl.size() - 1;
    int value = GDAT::emy_stat_tbl[std::min(level, last)][column];
    // Past the end of the table, the last row grows by a fixed amount per additional level, and
    // the fraction of the total gain is dropped.
    if (level > last) {
        const float gain = GDAT::emy_lv100_parameter[column] * static_cast<float>(level - last);
        value += static_cast<int>(gain);
    }
    // The product can exceed 32 bits: 100% of 30,000,000 is 3,000,000,000 before the division. A
    // percentage of 150 and a table value of 40 give 60.
    return static_cast<int>(std::int64_t{percent} * value / 100);
}

std::array<int, enemy_value::count> GetBtlEmyParamLvTbl(const GameLib& app, int idx, int level) {
    const int difficulty = get(app, saved::difficulty);
    // In the arena, the given level applies unscaled, except on the easiest difficulty and in the
    // final battle.
    const bool has_fixed_level = get(app, saved::arena_battle) && difficulty != kEasy &&
                                 get(app, saved::monster_group) != kFinalBattleGroup;
    std::array<int, enemy_value::count> levels;
    levels.fill(level);
    if (!has_fixed_level) {
        const float factor = GDAT::lv_nanido_bai[difficulty];
        const int scaled = static_cast<int>(factor * static_cast<float>(level));
        // Relies on `exp` and `gold` being the last entries of `enemy_value`. A skipped entry
        // keeps the unscaled level from `fill`.
        for (std::size_t value = 0; value < levels.size(); ++value) {
            // On the easiest difficulty, weaker enemies give as much experience and gold as usual.
            const bool is_reward = value >= enemy_value::exp;
            if (!is_reward || difficulty != kEasy) levels[value] = scaled;
        }
    }
    // Variants are applied after the difficulty, so their fixed shifts aren't multiplied by its
    // factor. `battler_flag2` bits are only consulted during a battle and for a valid slot.
    if (app.battle_flg && is_battler(idx)) adjust_to_variant(app, idx, levels);
    return levels;
}

void BtlChrMake(GameLib& app, const NewBattler& new_battler) {
    // The slot is counted only at the end, so until then `btl_chr_max` is still the index of the
    // new battler. If all slots are taken, nothing is changed.
    const int idx = app.btl_chr_max;
    if (!is_battler(idx)) return;
    NewBattler battler = new_battler;
    if (battler.is_enemy) {
        ++app.btl_emy_all_max;
        apply_level(app, battler, idx);
    } else {
        ++app.btl_ply_max;
    }
    // `appearance` contains the model in its low byte and the colours in the next one.
    app.btl_chr_img_no[idx] =
        static_cast<std::int16_t>(battler.appearance < 0 ? -1 : battler.appearance & 0xff);
    // An appearance of 0x0203 means model 3 with colours 2. For -1, the colours become 255.
    app.btl_chr_col_no[idx] = static_cast<std::int16_t>(battler.appearance >> 8 & 0xff);

    set_base_stats(app, idx, battler);
    BtlChangeParameterClear(app, idx,
                            battler.is_enemy ? PersistentStates::keep : PersistentStates::clear);

    // HP and maximum HP are limited separately, and nobody joins with less than 1 HP. The caller
    // must make sure that `hp` doesn't exceed `max_hp`.
    app.btl_chr_hp_max[idx] = std::clamp(battler.max_hp, 1, kMaxHp);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = std::clamp(battler.hp, 1, kMaxHp);
    app.btl_chr_sp_max[idx] = std::min(battler.max_ep, kMaxStat);
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = std::min(battler.ep, kMaxStat);
    app.btl_chr_size[idx] = static_cast<std::int16_t>(battler.size);
    app.btl_chr_area[idx] = static_cast<std::int16_t>(battler.area);
    app.btl_chr_lv[idx] = static_cast<std::int16_t>(battler.level);
    app.btl_chr_dam_ofx[idx] = app.btl_chr_dam_ofy[idx] = 0;
    if (!battler.is_enemy) {
        set_body_size(app, idx);
        app.btl_chr_bp_write[idx] = 0;
        app.btl_chr_bp_gauge_write[idx] = get(app, saved::break_gauge[GetCharaID(app, idx)]);
    }
    ++app.btl_chr_max;
    // The model is loaded last, when the slot is filled and counted. It isn't needed for an enemy
    // without an appearance or for a battle that is won at once.
    if (battler.is_enemy && battler.appearance >= 0 && !is_instant_win(app)) {
        app.sys->stage.load_enemy(app, idx, battler.area);
    }
}

// `skill_set` is the row itself, counted from 0, whereas `random_skill_index` subtracts 1 from the
// number in `enemy_row::skill_set`.
void BtlEmySkillSet(GameLib& app, int enemy_index, int skill_set) {
    app.btl_emy_have_skill_max[enemy_index] = 0;
    const auto skills = GDAT::monster_skill_tbl[skill_set];
    for (std::size_t i = 0; i < app.btl_emy_skill[enemy_index].size(); ++i) {
        const int skill = skills[static_cast<std::ptrdiff_t>(i)];
        const bool is_valid = skill >= 0 && skill < GDAT::skill_data_tbl.size();
        app.btl_emy_skill[enemy_index][i] =
            is_valid ? static_cast<std::int16_t>(skill) : kFallbackEnemySkill;
        // Only valid skills are counted, though the fallback fills the other places. A row that
        // starts with 12, 40 and -1 stores 12, 40 and the fallback, and the third entry adds
        // nothing to the count.
        app.btl_emy_have_skill_max[enemy_index] += is_valid;
    }
}

int BtlChrInitZokuGet(const GameLib& app, int idx) {
    if (is_summoned(app, idx))
        return GDAT::hitogataStatusTbl[app.btl_hitogata_idx[idx]][companion_column::element];
    if (soubi_kouka_chk(app, idx, GearEffect::no_element, gear_sum::include_absent)) return 0;
    // The table counts elements from 0, so its element 0 becomes 1. A companion's element above is
    // returned as the table has it.
    return GDAT::init_ply_data[GetCharaID(app, idx)].elements[0] + 1;  // 0 means no element
}

void BtlEmyNameSet(GameLib& app) {
    std::size_t enemy_index = 0;
    for (const int member : app.now_monster_group_tbl) {
        if (member < 0) continue;
        const bool special = member >= kFirstSpecialEnemy;
        app.btl_emy_name[enemy_index] =
            get_pname_chg(app, special ? "" : MSTR::monster_name_tbl[member]);
        ++enemy_index;
    }
}

std::string BtlEmyNameGet(const GameLib& app, int idx) {
    if (!IsBtlEnemy(app, idx)) return {};
    const int variant = app.btl_chr_flg2[idx], kind = enemy_kind(app, idx);
    std::string name = variant & battler_flag2::large_variant ? "グラン" : "";
    if (variant & battler_flag2::rapid_variant) name += "ラピド";
    // This is the same test as in `is_inert_chest`, so a mimic bears the name of a chest just as
    // long as it is counted as one. Kinds 999 to 1003 select names 0 to 4.
    const bool is_hidden_mimic = IsNonHeniEmy(kind) && app.btl_chr_agl[idx] == 0;
    if (is_hidden_mimic) return name.append(MSTR::hako_name_tbl[kind - kFirstSpecialEnemy]);
    return name + app.btl_emy_name[idx - app.btl_ply_max];
}

std::string BtlEmyNameGetArea(const GameLib& app, BattleArea area) {
    const int idx = BtlEmyAreaIdxGet(app, area);
    return idx < 0 ? std::string() : BtlChrNameGet(app, idx);
}

bool IsNonHeniEmy(int kind) { return kind >= kFirstSpecialEnemy && kind <= kLastMimic; }

// A mimic is never one of these, even while hidden. `is_inert_chest` differs in that it includes
// hidden mimics.
bool IsBtlEnemyTakarabako(const GameLib& app, int idx) {
    return is_chest_kind(app, idx) && !IsNonHeniEmy(enemy_kind(app, idx));
}

// True for a mimic whether or not it has shown itself.
bool IsBtlEmyMimikku(const GameLib& app, int idx) {
    return is_chest_kind(app, idx) && IsNonHeniEmy(enemy_kind(app, idx));
}

// Call this only after comparing `btl_emy_max` with `takara_num`: if the recount confirms both
// counters, the result is true without another comparison.
bool IsBtlEmyZenmetu(GameLib& app) {
    int defeated = 0, alive = 0, chests = 0;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) {
            // The defeated of both sides are counted together, as `btl_chr_death` requires below.
            // Living party members aren't counted.
            ++defeated;
        } else if (IsBtlEnemy(app, idx)) {
            ++alive;
            chests += is_inert_chest(app, idx);
        }
    }
    // The callers have already compared the counters. If the counters are right, only chests are
    // left.
    if (alive == app.btl_emy_max && chests == app.takara_num) return true;
    if (alive != app.btl_emy_max) {
        app.btl_emy_max = static_cast<std::int16_t>(alive);
        app.btl_chr_death = static_cast<std::int16_t>(defeated);
    }
    app.takara_num = static_cast<std::int8_t>(chests);
    // Chests are counted among the living, so the two numbers are equal if nothing else is left,
    // which includes 0 and 0. With 3 alive and 2 chests, one enemy can still fight.
    return alive <= chests;
}

}  // namespace seirinki
