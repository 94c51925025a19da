#include "battle/flow/enemies.h"

#include <algorithm>

#include "battle/actions/changes.h"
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
#include "features/arena.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/worn.h"
#include "platform/data_files.h"
#include "runtime/log.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMostHp = 99'999'999, kMostValue = 32'000;

std::int16_t value16(int value, int lowest = 1) {
    return static_cast<std::int16_t>(std::clamp(value, lowest, kMostValue));
}

std::vector<int> cells_of(const EnemyStats& stats) {
    return {stats.hp,        stats.ep,        stats.atk,    stats.def,    stats.mnd,
            stats.mdef,      stats.agl,       stats.exp,    stats.gold,   stats.drop,
            stats.rare_drop, stats.best_drop, stats.script, stats.skills, stats.flags};
}

/// Converts an enemy's percentages into values for its level. If its DEF is -1 (a metal body), its
/// HP and DEF stay as they are.
void settle_enemy(const GameLib& app, NewBattler& who, int idx) {
    who.level = who.level < 0 ? 1 : who.level;
    const auto levels = GetBtlEmyParamLvTbl(app, idx, who.level);
    const auto value = [&](int percent, int column) {
        return BtlEmyDataGet(percent, levels[column], column);
    };
    if (who.def != -1) {
        who.max_hp = value(who.max_hp, 0);
        who.def = value(who.def, 2);
    }
    who.hp = who.max_hp;
    who.atk = value(who.atk, 1);
    who.mnd = value(who.mnd, 3);
    who.mdef = value(who.mdef, 4);
    who.agl = value(who.agl, 5);
}

/// Returns a member's agility including the bonuses from its own equipment and from a pacemaker,
/// who speeds up everyone else while standing in the middle.
int agility_of_member(const GameLib& app, int idx, int agility) {
    constexpr int kMiddle = 7;
    const int pacemaker = SoubiChrIdxGet(app, WornEffect::pacemaker);
    if (pacemaker >= 0 && pacemaker != idx && cell_of(app, GetCharaID(app, pacemaker)) == kMiddle) {
        agility += agility * soubi_kouka_chk(app, pacemaker, WornEffect::pacemaker, 3) / 100;
    }
    return agility + agility * soubi_kouka_chk(app, idx, WornEffect::swift, 3) / 100;
}

void set_body(GameLib& app, int idx) {
    constexpr int kWidth = 28, kHeight = 58;
    app.btl_chr_width[idx] = kWidth;
    app.btl_chr_height[idx] = app.btl_chr_dam_posY[idx] = kHeight;
    app.btl_chr_pos_ofs_x[idx] = 0;
}

bool has_trait(const GameLib& app, int idx, int trait) {
    if (!IsBtlEnemy(app, idx) || is_summoned(app, idx)) return false;
    return app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags] & trait;
}

bool is_inert_chest(const GameLib& app, int idx) {
    return has_trait(app, idx, enemy_trait::chest) &&
           (!IsNonHeniEmy(enemy_no(app, idx)) || app.btl_chr_agl[idx] == 0);
}

}  // namespace

int enemy_no(const GameLib& app, int idx) { return app.btl_emy_no[idx - app.btl_ply_max]; }

bool EmyStatusLoad(GameLib& app) {
    if (!app.monster_dat_tbl_stat.empty()) return true;
    const rt::FileContent file = read_data_file(app, "set1_023");
    const auto rows =
        unpack_enemy_stats({reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size()});
    if (std::ssize(rows) < GDAT::monster_dat_tbl2.size()) {
        rt::log("the statistics of enemies (set1_023) are missing or damaged");
        return false;
    }
    for (const EnemyStats& row : rows) app.monster_dat_tbl_stat.push_back(cells_of(row));
    return true;
}

void BtlEmySet(GameLib& app) {
    if (!EmyStatusLoad(app)) return;
    std::size_t number = 0;
    for (std::int16_t& member : app.now_monster_group_tbl) {
        if (member < 0) continue;
        const bool special = member >= kFirstSpecialEnemy;
        if (!special && member >= GDAT::monster_dat_tbl2.size()) member = 0;
        const int id = special ? 0 : member;
        MonsterKind kind = GDAT::monster_dat_tbl2[id];
        if (const int level = trial_level(app); level > 0) kind.level = level;
        auto& row = app.monster_dat_tbl[number];
        row = {kind.look, kind.size, kind.scale, kind.level, kind.element, kind.spare};
        std::ranges::copy(app.monster_dat_tbl_stat[id], row.begin() + enemy_row::hp);
        if (special) row[enemy_row::flags] |= enemy_trait::chest;
        app.btl_emy_lv[number++] = static_cast<std::int16_t>(BtlEmyRandomLvGet(app) + kind.level);
    }
}

void BtlEmyDataCopy(GameLib& app, int number, int from) {
    app.monster_dat_tbl[number] = from < 0 ? app.monster_dat_tbl_uni : app.monster_dat_tbl[from];
}

int BtlEmyRandomLvGet(GameLib& app) {
    constexpr int kBelow[] = {70, 90, 97};
    const int roll = srnd(app) % 100;
    return static_cast<int>(std::ranges::count_if(kBelow, [&](int end) { return roll >= end; }));
}

int BtlEmyDataGet(int percent, int level, int column) {
    const int last = GDAT::emy_stat_tbl.size() - 1;
    int value = GDAT::emy_stat_tbl[std::min(level, last)][column];
    if (level > last) {
        const float gain = GDAT::emy_lv100_parameter[column] * static_cast<float>(level - last);
        value += static_cast<int>(gain);
    }
    return static_cast<int>(std::int64_t{percent} * value / 100);
}

std::array<int, 8> GetBtlEmyParamLvTbl(const GameLib& app, int idx, int level) {
    constexpr int kHp = 0, kAtk = 1, kMnd = 3, kAgl = 5, kExp = 6;
    const int difficulty = get(app, place::difficulty);
    const bool arena = get(app, place::arena_battle) && difficulty &&
                       get(app, place::monster_group) != kLastBattle;
    std::array<int, 8> levels;
    levels.fill(level);
    if (!arena) {
        const float factor = GDAT::lv_nanido_bai[difficulty];
        const int scaled = static_cast<int>(factor * static_cast<float>(level));
        std::fill(levels.begin(), difficulty ? levels.end() : levels.begin() + kExp, scaled);
    }
    if (!app.battle_flg || !is_battler(idx)) return levels;

    const int variant = app.btl_chr_flg2[idx];
    const int size = IsBtlEnemy(app, idx)
                         ? app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::size]
                         : enemy_size::one;
    if (variant & mark2::large) {
        struct Gain {
            int size, hp, strength;
        };
        constexpr Gain kGains[] = {{enemy_size::one, 18, 18},
                                   {enemy_size::block, 20, 12},
                                   {enemy_size::row, 20, 12},
                                   {enemy_size::whole, 9, 5},
                                   {enemy_size::column, 12, 7}};
        const auto gain = std::ranges::find(kGains, size, &Gain::size);
        if (gain != std::end(kGains)) {
            levels[kHp] += gain->hp;
            levels[kAtk] += gain->strength;
            levels[kMnd] += gain->strength;
        }
        levels[kAgl] = std::max(0, levels[kAgl] - 8);
    }
    if (variant & mark2::rapid) {
        levels[kHp] = std::max(0, levels[kHp] - 8);
        levels[kAgl] += size == enemy_size::column || size == enemy_size::whole ? 30 : 18;
    }
    return levels;
}

void BtlChrMake(GameLib& app, const NewBattler& made) {
    const int idx = app.btl_chr_max;
    if (!is_battler(idx)) return;
    NewBattler who = made;
    if (who.enemy) {
        ++app.btl_emy_all_max;
        settle_enemy(app, who, idx);
    } else {
        ++app.btl_ply_max;
    }
    app.btl_chr_img_no[idx] = static_cast<std::int16_t>(who.look < 0 ? -1 : who.look & 0xff);
    app.btl_chr_col_no[idx] = static_cast<std::int16_t>(who.look >> 8 & 0xff);

    int agility = std::clamp(who.agl, 1, kMostValue);
    if (!who.enemy) agility = agility_of_member(app, idx, agility);
    app.btl_chr_atk_keep[idx] = value16(who.atk);
    app.btl_chr_def_keep[idx] = value16(who.def ? who.def : 1, -kMostValue);
    app.btl_chr_mnd_keep[idx] = value16(who.mnd);
    app.btl_chr_mdef_keep[idx] = value16(who.mdef);
    app.btl_chr_agl_keep[idx] = value16(agility);
    BtlChangeParameterClear(app, idx, who.enemy);

    app.btl_chr_hp_max[idx] = std::clamp(who.max_hp, 1, kMostHp);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = std::clamp(who.hp, 1, kMostHp);
    app.btl_chr_sp_max[idx] = std::min(who.max_ep, kMostValue);
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = std::min(who.ep, kMostValue);
    app.btl_chr_size[idx] = static_cast<std::int16_t>(who.size);
    app.btl_chr_area[idx] = static_cast<std::int16_t>(who.area);
    app.btl_chr_lv[idx] = static_cast<std::int16_t>(who.level);
    app.btl_chr_dam_ofx[idx] = app.btl_chr_dam_ofy[idx] = 0;
    if (!who.enemy) {
        set_body(app, idx);
        app.btl_chr_bp_write[idx] = 0;
        app.btl_chr_bp_gauge_write[idx] = get(app, place::break_gauge[GetCharaID(app, idx)]);
    }
    ++app.btl_chr_max;
    if (who.enemy && who.look >= 0 && !is_won_at_once(app)) {
        app.sys->stage.load_enemy(app, idx, who.area);
    }
}

void BtlEmySkillSet(GameLib& app, int number, int set) {
    constexpr std::int16_t kFallback = 162;
    app.btl_emy_have_skill_max[number] = 0;
    const auto skills = GDAT::monster_skill_tbl[set];
    for (std::size_t i = 0; i < app.btl_emy_skill[number].size(); ++i) {
        const int skill = skills[static_cast<std::ptrdiff_t>(i)];
        const bool known = skill >= 0 && skill < GDAT::skill_data_tbl.size();
        app.btl_emy_skill[number][i] = known ? static_cast<std::int16_t>(skill) : kFallback;
        app.btl_emy_have_skill_max[number] += known;
    }
}

int BtlChrInitZokuGet(const GameLib& app, int idx) {
    if (is_summoned(app, idx)) return GDAT::hitogataStatusTbl[app.btl_hitogata_idx[idx]][0];
    if (soubi_kouka_chk(app, idx, WornEffect::no_element, 3)) return 0;
    return GDAT::init_ply_data[GetCharaID(app, idx)].elements[0] + 1;
}

void BtlEmyNameSet(GameLib& app) {
    std::size_t number = 0;
    for (const int member : app.now_monster_group_tbl) {
        if (member < 0) continue;
        const bool special = member >= kFirstSpecialEnemy;
        app.btl_emy_name[number++] =
            get_pname_chg(app, special ? "" : MSTR::monster_name_tbl[member]);
    }
}

std::string BtlEmyNameGet(const GameLib& app, int idx) {
    if (!IsBtlEnemy(app, idx)) return {};
    const int variant = app.btl_chr_flg2[idx], enemy = enemy_no(app, idx);
    std::string name = variant & mark2::large ? "グラン" : "";
    if (variant & mark2::rapid) name += "ラピド";
    const bool box = IsNonHeniEmy(enemy) && app.btl_chr_agl[idx] == 0;
    if (box) return name.append(MSTR::hako_name_tbl[enemy - kFirstSpecialEnemy]);
    return name + app.btl_emy_name[idx - app.btl_ply_max];
}

std::string BtlEmyNameGetArea(const GameLib& app, AreaNo area) {
    const int idx = BtlEmyAreaIdxGet(app, area);
    return idx < 0 ? std::string() : BtlChrNameGet(app, idx, false);
}

bool IsNonHeniEmy(int enemy) { return enemy >= kFirstSpecialEnemy && enemy <= kLastMimic; }

bool IsBtlEnemyTakarabako(const GameLib& app, int idx) {
    return has_trait(app, idx, enemy_trait::chest) && !IsNonHeniEmy(enemy_no(app, idx));
}

bool IsBtlEmyMimikku(const GameLib& app, int idx) {
    return has_trait(app, idx, enemy_trait::chest) && IsNonHeniEmy(enemy_no(app, idx));
}

bool IsBtlEmyZenmetu(GameLib& app) {
    int fallen = 0, standing = 0, chests = 0;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) {
            ++fallen;
        } else if (IsBtlEnemy(app, idx)) {
            ++standing;
            chests += is_inert_chest(app, idx);
        }
    }
    if (standing == app.btl_emy_max && chests == app.takara_num) return true;
    if (standing != app.btl_emy_max) {
        app.btl_emy_max = static_cast<std::int16_t>(standing);
        app.btl_chr_death = static_cast<std::int16_t>(fallen);
    }
    app.takara_num = static_cast<std::int8_t>(chests);
    return standing <= chests;
}

}  // namespace seirinki
