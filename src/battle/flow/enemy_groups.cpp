#include "battle/flow/enemy_groups.h"

#include <algorithm>
#include <ranges>
#include <utility>
#include <vector>

#include "battle/actions/standing_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/special_enemies.h"
#include "battle/motions.h"
#include "battle/result/chests.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/difficulty.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "party/counters.h"
#include "party/story.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstFixedGroup = 150;
constexpr int kMostDraws = 201;

bool is_drawn(GroupNo group) { return group < kFirstFixedGroup; }

int size_of(int monster) { return GDAT::monster_dat_tbl2[monster].size; }

/// The maximum number of one monster in a randomly picked group.
struct Limit {
    int monster, most, count = 0;

    /// Whether one more of this monster may join the group. If so, counts it.
    bool admits() { return count < most && ++count; }
};

/// Sorts the members of a group, so that wide enemies get their areas first, and enemies that cover
/// a single area get theirs last.
void order_members(std::vector<std::int16_t>& members) {
    const auto place = [](int monster) {
        switch (monster < kFirstSpecialEnemy ? size_of(monster) : -1) {
            case enemy_size::column:
            case enemy_size::row:
                return 0;
            case enemy_size::block:
                return 1;
            case enemy_size::deep:
            case enemy_size::pair:
                return 2;
            case enemy_size::one:
                return 3;
            default:
                return 4;
        }
    };
    std::ranges::stable_sort(members, {}, place);
}

/// Picks members at random until they cover as many areas as the group requires.
std::vector<std::int16_t> draw_members(GameLib& app, GroupNo group) {
    const auto row = GDAT::monster_group_tbl[group];
    const int lowest = row[4], highest = row[5];
    const int areas = lowest == highest ? lowest : lowest + srnd(app) % (highest - lowest + 1);
    Limit limits[] = {{row[6], row[7]}, {row[8], row[9]}};
    std::vector<std::int16_t> members;
    int covered = 0;
    for (int draws = 0; draws < kMostDraws && covered < areas; ++draws) {
        const int monster = BtlEmyNoGet(app, group);
        if (monster < 0 || members.size() >= app.now_monster_group_tbl.size()) continue;
        const auto limit = std::ranges::find_if(
            limits, [&](const Limit& one) { return one.monster == monster && one.most != -1; });
        if (limit != std::end(limits) && !limit->admits()) continue;
        members.push_back(static_cast<std::int16_t>(monster));
        covered += BtlEmyAreaScoreGet(monster);
    }
    if (covered < areas && members.size() < app.now_monster_group_tbl.size()) members.push_back(0);
    return members;
}

/// Replaces the groups of the fire shrine and the western laboratory once the story returns there
/// with a much stronger party. While a monster of the original group is missing from the monster
/// book, that group is kept, so that the book can be completed.
int later_group(const GameLib& app, GroupNo group) {
    constexpr int kShrine = 45, kShrineLater = 55;
    constexpr int kLaboratory = 75, kLaboratoryLater = 62;
    constexpr int kKinds = 4;
    const List<int> row = GDAT::monster_group_tbl[group];
    const bool missed = std::ranges::any_of(row | std::views::take(kKinds), [&](int monster) {
        return monster >= 0 && !IsEmyZukanTouroku(app, monster);
    });
    if (missed) return group;
    if (group == kShrine && has_passed(app, Gate::shrine_returns)) return kShrineLater;
    const bool back = has_passed(app, Gate::laboratory_returns);
    return group == kLaboratory && back ? kLaboratoryLater : int{group};
}

/// Chooses the group of this battle: a new one, or the same as before if the battle is fought
/// again.
void choose_group(GameLib& app) {
    if (replays_chain(app)) {
        for (std::size_t k = 0; k < app.now_monster_group_tbl.size(); ++k) {
            app.now_monster_group_tbl[k] = app.now_monster_group_keep_tbl[k][chain_column(app)];
        }
    } else if (!app.btl_retry_flg) {
        BtlEmyDatainit(app);
        BtlEmyGroupSet(app, get(app, place::monster_group));
    }
}

/// Whether an enemy becomes a variant. This is random, or the same as before if the battle is
/// fought again.
bool becomes_variant(GameLib& app, bool& kept) {
    if (is_fought_again(app)) return kept;
    const int one_in = get(app, place::difficulty) == kVeryHard ? 15 : 20;
    return kept = srnd(app) % one_in < 1;
}

void grow(GameLib& app, int idx, int size) {
    const float factor = size >= enemy_size::block && size <= enemy_size::column ? 1.05f : 1.1f;
    app.btl_chr_scale[idx][0] *= factor;
    app.btl_chr_scale[idx][1] *= factor;
}

/// Makes an enemy larger or faster at random. Both reduce `btl_short_cut_num`, the party's lead in
/// strength. With a large lead, the party wins the battle immediately.
void make_variant(GameLib& app, int number, bool& large_came) {
    if (!app.normalBtlMode || !has_passed(app, Gate::great_enemies)) return;
    const int idx = app.btl_ply_max + number, column = chain_column(app);
    app.big_emy_flg = !large_came && becomes_variant(app, app.kp_big_emy_flg[number][column]);
    if (app.big_emy_flg) {
        large_came = app.emy_heni_flg = true;
        app.btl_short_cut_num -= 10;
        app.btl_chr_flg2[idx] |= mark2::large;
        grow(app, idx, app.monster_dat_tbl[number][enemy_row::size]);
    }
    if (becomes_variant(app, app.kp_idaten_emy_flg[number][column])) {
        app.emy_heni_flg = true;
        app.btl_short_cut_num -= 5;
        app.btl_chr_flg2[idx] |= mark2::rapid;
    }
}

/// Returns the area for a member of the group, or -1 if there is no room.
int choose_area(GameLib& app, int slot, int number, int members) {
    std::int16_t& kept = app.kp_mon_set_area_tbl[number][chain_column(app)];
    if (!is_drawn(get(app, place::monster_group))) return kPartyAreas + slot;
    if (is_fought_again(app)) return app.mayose_btl_flg ? kept : app.mon_set_area_tbl[number];
    const int size = app.monster_dat_tbl[number][enemy_row::size];
    return kept = static_cast<std::int16_t>(BtlEmySetAreaGet(app, size, number, members));
}

/// If two enemies in the same row cover a single area each, makes them swap places if the larger
/// one is closer to the camera, where it would hide the smaller one.
void let_small_ones_ahead(GameLib& app, int members) {
    auto& areas = app.mon_set_area_tbl;
    const auto row = [&](int number) -> const auto& { return app.monster_dat_tbl[number]; };
    const auto single = [&](int number) {
        return row(number)[enemy_row::size] == enemy_size::one && areas[number] >= kPartyAreas;
    };
    for (int one = 0; one < members; ++one) {
        for (int other = 0; other < members; ++other) {
            const int own = areas[one] - kPartyAreas, ahead = areas[other] - kPartyAreas;
            if (!single(one) || !single(other) || own / kEnemyColumns != ahead / kEnemyColumns)
                continue;
            if (own >= ahead || row(one)[enemy_row::scale] >= row(other)[enemy_row::scale])
                continue;
            std::swap(areas[one], areas[other]);
            const int column = chain_column(app);
            std::swap(app.kp_mon_set_area_tbl[one][column], app.kp_mon_set_area_tbl[other][column]);
        }
    }
}

/// Finds an area for every member of the group, and returns how many have one. If there is no room
/// for a member, that member and all later ones are left out.
int place_enemies(GameLib& app, int members) {
    constexpr float kUsualSize = 4;
    int number = 0;
    bool large_came = false;
    for (int slot = 0; slot < kEnemyBattlers; ++slot) {
        const int member = app.now_monster_group_tbl[slot];
        if (member < 0) continue;
        const int area = choose_area(app, slot, number, members);
        app.mon_set_area_tbl[number] = static_cast<std::int16_t>(area);
        if (area < 0) break;
        const int idx = app.btl_ply_max + number;
        const auto& row = app.monster_dat_tbl[number];
        BtlEmyAreaDataSet(app, area, idx, row[enemy_row::size]);
        const float scale = static_cast<float>(row[enemy_row::scale]) * kUsualSize / 100;
        app.btl_chr_scale[idx] = {scale, scale, 1};
        app.big_emy_flg = false;
        if (!IsNonHeniEmy(member)) make_variant(app, number, large_came);
        app.btl_chr_scale_kp[idx] = app.btl_chr_scale[idx];
        app.btl_emy_max_lv = std::max(app.btl_emy_max_lv, app.btl_emy_lv[number]);
        ++number;
    }
    if (is_drawn(get(app, place::monster_group)) && !is_fought_again(app))
        let_small_ones_ahead(app, number);
    return number;
}

/// Calculates the party's lead in strength over the enemies. With a large lead, the party wins the
/// battle immediately.
void set_margin(GameLib& app, int enemies) {
    const int level = app.btl_emy_max_lv * GDAT::emy_lv_late[get(app, place::difficulty)] / 100;
    app.btl_emy_max_lv = static_cast<std::int16_t>(level);
    app.btl_short_cut_num += app.btl_chr_lv_ave + app.btl_ply_max - level - enemies;
    app.btl_short_cut_num_keep = app.btl_short_cut_num;
    const bool allowed = app.normalBtlMode && (get(app, place::option_quick_win) & 1);
    if (!allowed || app.mayose_btl_flg) app.btl_short_cut_num = 0;
}

/// Returns the final area of an enemy. A single enemy is moved to the middle.
int standing_area(const GameLib& app, int slot, int number, int members) {
    constexpr int kCentre = 22, kOfGiants = 9;
    constexpr int kAlone[] = {kCentre, 19, 18, 21, 19, kCentre, 21, 19};
    const int size = app.monster_dat_tbl[number][enemy_row::size];
    if (members <= 1 && slot == 0 && size != kOfGiants && !BtlNotCenterAreaSetChk(app)) {
        return size >= 0 && size < static_cast<int>(std::size(kAlone)) ? kAlone[size] : kCentre;
    }
    return size == enemy_size::whole ? kCentre : app.mon_set_area_tbl[number];
}

/// Returns the strength of the enemies in percent. In arenas, it increases with the rank.
int arena_strength(const GameLib& app) {
    const bool arena =
        get(app, place::arena_battle) && get(app, place::monster_group) != kLastBattle;
    return arena ? 100 + 8 * get(app, place::arena_rank) : 100;
}

void set_chest(GameLib& app, int idx, int number) {
    if (IsBtlEnemyTakarabako(app, idx)) BtlEmyTakaraItemSet(app, number);
    app.takara_spd[number] = app.btl_chr_agl[idx];
    app.btl_chr_agl[idx] = 0;
    ++app.takara_num;
}

/// Creates an enemy of the group. Rare monsters called by a precious lure get the party's level, so
/// that the party can beat them both early and late in the game. `for_stones` (rewards.cpp) sets
/// the rewards for them.
void make_enemy(GameLib& app, int member, int number, AreaNo area) {
    const auto& row = app.monster_dat_tbl[number];
    const int strength = arena_strength(app), hard = row[enemy_row::def] == -1 ? 100 : strength;
    const auto value = [&](int column, int percent) { return row[column] * percent / 100; };
    const int idx = app.btl_chr_max, size = row[enemy_row::size];
    mon_zukan_set(app, member);
    if (IsBtlDefaultHantenEmy(row[enemy_row::look] & 0xff)) {
        app.btl_chr_scale[idx][0] = app.btl_chr_scale_kp[idx][0] = -app.btl_chr_scale[idx][0];
    }
    app.btl_emy_no[number] = static_cast<std::int16_t>(member);
    BtlChrMake(app, {.enemy = true,
                     .max_hp = value(enemy_row::hp, strength),
                     .hp = value(enemy_row::hp, strength),
                     .max_ep = value(enemy_row::ep, strength),
                     .ep = value(enemy_row::ep, strength),
                     .atk = value(enemy_row::atk, strength),
                     .def = value(enemy_row::def, hard),
                     .mnd = value(enemy_row::mnd, strength),
                     .mdef = value(enemy_row::mdef, hard),
                     .agl = value(enemy_row::agl, strength),
                     .look = row[enemy_row::look],
                     .size = size,
                     .area = area,
                     .level = price_of_lure(app) ? app.btl_chr_lv_ave : row[enemy_row::level]});
    app.steal_end_chk[number][3] = true;
    BtlEmyAreaDataSet(app, area, idx, size);
    if (row[enemy_row::skills]) BtlEmySkillSet(app, number, row[enemy_row::skills] - 1);
    if (row[enemy_row::flags] & enemy_trait::chest) {
        set_chest(app, idx, number);
    } else if ((row[enemy_row::flags] & enemy_trait::makes_entry) && !is_won_at_once(app)) {
        app.sys->stage.animate_enemy(app, number, enemy_motion::chest);
    }
    app.btl_emy_thk[number] = static_cast<std::int16_t>(row[enemy_row::script]);
    choose_targeting(app, number);
    app.btl_emy_zoku[number] = static_cast<std::int8_t>(row[enemy_row::element]);
    apply_enemy_traits(app, idx);
    ++app.btl_emy_max;
}

}  // namespace

int BtlEmyAreaScoreGet(int monster) {
    switch (size_of(monster)) {
        case enemy_size::block:
            return 4;
        case enemy_size::row:
        case enemy_size::column:
            return 3;
        case enemy_size::pair:
        case enemy_size::deep:
            return 2;
        case enemy_size::whole:
            return 9;
        default:
            return 1;
    }
}

int BtlEmyNoGet(GameLib& app, GroupNo group) {
    const int roll = srnd(app) % 100;
    const int candidate = roll < 40 ? 0 : roll < 70 ? 1 : roll < 90 ? 2 : 3;
    return GDAT::monster_group_tbl[group][candidate];
}

void BtlEmyDatainit(GameLib& app) {
    app.now_monster_group_tbl.fill(-1);
    app.mon_set_area_tbl.fill(-1);
}

void BtlEmyGroupSet(GameLib& app, GroupNo group) {
    group = later_group(app, group);
    app.now_monster_group_tbl.fill(-1);
    if (!is_drawn(group)) {
        const auto row = GDAT::monster_group_tbl[group];
        for (int slot = 0; slot < kEnemyBattlers && slot < row.size(); ++slot) {
            app.now_monster_group_tbl[slot] = static_cast<std::int16_t>(row[slot]);
        }
        return;
    }
    std::vector<std::int16_t> members = draw_members(app, group);
    add_special_enemies(app, members);
    if (members.size() > 1) order_members(members);
    std::ranges::copy(members, app.now_monster_group_tbl.begin());
}

void PhaBtlInitEmyMake(GameLib& app) {
    choose_group(app);
    BtlEmySet(app);
    BtlEmyNameSet(app);
    BtlEmyAreaDataDeleteAll(app);
    app.btl_emy_max_lv = 0;
    app.btl_short_cut_num = 0;
    app.emy_heni_flg = app.big_emy_flg = false;
    const auto& group = app.now_monster_group_tbl;
    const auto members =
        static_cast<int>(std::ranges::count_if(group, [](int member) { return member >= 0; }));
    for (std::size_t slot = 0; slot < group.size() && app.mayose_btl_flg; ++slot) {
        app.now_monster_group_keep_tbl[slot][chain_column(app)] = group[slot];
    }
    const int placed = place_enemies(app, members);
    app.takara_num = 0;
    set_margin(app, placed);

    BtlEmyAreaDataDeleteAll(app);
    for (int slot = 0, number = 0; slot < kEnemyBattlers && number < placed; ++slot) {
        if (group[slot] < 0) continue;
        make_enemy(app, group[slot], number, standing_area(app, slot, number, members));
        ++number;
    }
}

}  // namespace seirinki
