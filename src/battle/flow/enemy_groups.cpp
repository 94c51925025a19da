#include "battle/flow/enemy_groups.h"

#include <algorithm>
#include <ranges>
#include <utility>
#include <vector>

#include "battle/actions/permanent_effects.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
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
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/story_points.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFirstFixedGroup = 150;
constexpr int kMaxPicks = 201;

bool is_random_group(EnemyGroupId group) { return group < kFirstFixedGroup; }

int monster_size(int monster) { return GDAT::monster_dat_tbl2[monster].size; }

/// Columns of a randomly picked group in `monster_group_tbl`.
namespace group_column {
enum : int {
    monsters = 0,  ///< the four monsters from which the group is picked
    min_areas = 4,
    max_areas,
    first_limited_monster,  ///< the monster, and how many of it can appear at most
    first_limit,
    second_limited_monster,
    second_limit,
};
}

/// The maximum number of one monster in a randomly picked group.
struct MonsterLimit {
    int monster, max_count, count = 0;

    /// Counts one more of this monster. Returns false if no more may join the group.
    bool try_add() {
        if (count >= max_count) return false;
        ++count;
        return true;
    }
};

/// Sorts the members of a group, so that wide enemies get their areas first, and enemies that cover
/// a single area get theirs last.
void sort_by_size(std::vector<std::int16_t>& members) {
    const auto priority = [](int monster) {
        switch (monster < kFirstSpecialEnemy ? monster_size(monster) : -1) {
            case enemy_size::column:
            case enemy_size::row:
                return 0;
            case enemy_size::block:
                return 1;
            case enemy_size::pair_in_column:
            case enemy_size::pair_in_row:
                return 2;
            case enemy_size::single:
                return 3;
            default:
                return 4;
        }
    };
    std::ranges::stable_sort(members, {}, priority);
}

/// Returns how many areas a group covers, at random between the group's two limits.
int roll_area_count(GameLib& app, EnemyGroupId group) {
    const auto row = GDAT::monster_group_tbl[group];
    const int min_areas = row[group_column::min_areas], max_areas = row[group_column::max_areas];
    if (min_areas == max_areas) return min_areas;
    return min_areas + srnd(app) % (max_areas - min_areas + 1);
}

/// Picks members at random until they cover as many areas as the group requires.
std::vector<std::int16_t> pick_random_members(GameLib& app, EnemyGroupId group) {
    const auto row = GDAT::monster_group_tbl[group];
    const int areas = roll_area_count(app, group);
    MonsterLimit limits[] = {
        {row[group_column::first_limited_monster], row[group_column::first_limit]},
        {row[group_column::second_limited_monster], row[group_column::second_limit]}};
    std::vector<std::int16_t> members;
    int covered = 0;
    for (int picks = 0; picks < kMaxPicks && covered < areas; ++picks) {
        const int monster = BtlEmyNoGet(app, group);
        if (monster < 0 || members.size() >= app.now_monster_group_tbl.size()) continue;
        const auto limit = std::ranges::find_if(limits, [&](const MonsterLimit& entry) {
            return entry.monster == monster && entry.max_count != -1;
        });
        if (limit != std::end(limits) && !limit->try_add()) continue;
        members.push_back(static_cast<std::int16_t>(monster));
        covered += BtlEmyAreaScoreGet(monster);
    }
    // If too few monsters were picked, monster 0 completes the group.
    if (covered < areas && members.size() < app.now_monster_group_tbl.size()) members.push_back(0);
    return members;
}

void set_random_group(GameLib& app, EnemyGroupId group) {
    std::vector<std::int16_t> members = pick_random_members(app, group);
    add_special_enemies(app, members);
    if (members.size() > 1) sort_by_size(members);
    std::ranges::copy(members, app.now_monster_group_tbl.begin());
}

void set_fixed_group(GameLib& app, EnemyGroupId group) {
    const auto row = GDAT::monster_group_tbl[group];
    for (int slot = 0; slot < kEnemyBattlers && slot < row.size(); ++slot) {
        app.now_monster_group_tbl[slot] = static_cast<std::int16_t>(row[slot]);
    }
}

/// Replaces the groups of the fire shrine and the western laboratory once the story returns there
/// with a much stronger party. While a monster of the original group is missing from the monster
/// book, that group is kept, so that the book can be completed.
int updated_group(const GameLib& app, EnemyGroupId group) {
    constexpr int kShrine = 45, kShrineLater = 55;
    constexpr int kLaboratory = 75, kLaboratoryLater = 62;
    constexpr int kKinds = 4;
    const List<int> row = GDAT::monster_group_tbl[group];
    const bool is_any_unrecorded = std::ranges::any_of(
        row | std::views::take(kKinds),
        [&](int monster) { return monster >= 0 && !IsEmyZukanTouroku(app, monster); });
    if (is_any_unrecorded) return group;
    if (group == kShrine && has_reached(app, StoryPoint::shrine_returns)) return kShrineLater;
    const bool has_returned = has_reached(app, StoryPoint::laboratory_returns);
    return group == kLaboratory && has_returned ? kLaboratoryLater : int{group};
}

/// Chooses the group of this battle: a new one, or the same as before if the battle is fought
/// again.
void choose_group(GameLib& app) {
    if (is_chain_retry(app)) {
        for (std::size_t k = 0; k < app.now_monster_group_tbl.size(); ++k) {
            app.now_monster_group_tbl[k] =
                app.now_monster_group_keep_tbl[k][chain_battle_index(app)];
        }
    } else if (!app.btl_retry_flg) {
        BtlEmyDatainit(app);
        BtlEmyGroupSet(app, get(app, saved::monster_group));
    }
}

/// Whether an enemy becomes a variant. This is random, or the same as before if the battle is
/// fought again.
bool roll_variant(GameLib& app, bool& was_variant) {
    if (is_retry(app)) return was_variant;
    const int enemies_per_variant = get(app, saved::difficulty) == kVeryHard ? 15 : 20;
    was_variant = srnd(app) % enemies_per_variant == 0;
    return was_variant;
}

void enlarge(GameLib& app, int idx, int size) {
    const bool is_big_already = size >= enemy_size::block && size <= enemy_size::column;
    const float factor = is_big_already ? 1.05f : 1.1f;
    auto& [x_scale, y_scale, z_scale] = app.btl_chr_scale[idx];
    x_scale *= factor;
    y_scale *= factor;
}

/// Makes an enemy larger or faster at random. Both reduce `btl_short_cut_num`, the party's lead in
/// strength. With a large lead, the party wins the battle immediately.
void make_variant(GameLib& app, int enemy_index, bool can_be_large) {
    constexpr int kLargeLeadLoss = 10, kRapidLeadLoss = 5;
    if (!app.normalBtlMode || !has_reached(app, StoryPoint::enemy_variants)) return;
    const int idx = app.btl_ply_max + enemy_index, battle_index = chain_battle_index(app);
    app.big_emy_flg =
        can_be_large && roll_variant(app, app.kp_big_emy_flg[enemy_index][battle_index]);
    if (app.big_emy_flg) {
        app.emy_heni_flg = true;
        app.btl_short_cut_num -= kLargeLeadLoss;
        app.btl_chr_flg2[idx] |= battler_flag2::large_variant;
        enlarge(app, idx, app.monster_dat_tbl[enemy_index][enemy_row::size]);
    }
    if (roll_variant(app, app.kp_idaten_emy_flg[enemy_index][battle_index])) {
        app.emy_heni_flg = true;
        app.btl_short_cut_num -= kRapidLeadLoss;
        app.btl_chr_flg2[idx] |= battler_flag2::rapid_variant;
    }
}

/// Returns the area for a member of the group, or -1 if there is no room.
int choose_area(GameLib& app, int slot, int enemy_index, int enemy_count) {
    // The slots of a fixed group correspond to the areas.
    if (!is_random_group(get(app, saved::monster_group))) return kFirstEnemyArea + slot;
    std::int16_t& saved_area = app.kp_mon_set_area_tbl[enemy_index][chain_battle_index(app)];
    if (is_retry(app)) return app.mayose_btl_flg ? saved_area : app.mon_set_area_tbl[enemy_index];
    const int size = app.monster_dat_tbl[enemy_index][enemy_row::size];
    saved_area = static_cast<std::int16_t>(BtlEmySetAreaGet(app, size, enemy_index, enemy_count));
    return saved_area;
}

/// If two enemies in the same row cover a single area each, makes them swap places if the larger
/// one is closer to the camera, where it would hide the smaller one.
void move_small_enemies_forward(GameLib& app, int enemy_count) {
    auto& areas = app.mon_set_area_tbl;
    const auto scale = [&](int enemy_index) {
        return app.monster_dat_tbl[enemy_index][enemy_row::scale];
    };
    const auto is_single = [&](int enemy_index) {
        return app.monster_dat_tbl[enemy_index][enemy_row::size] == enemy_size::single &&
               areas[enemy_index] >= kFirstEnemyArea;
    };
    for (int first = 0; first < enemy_count; ++first) {
        for (int second = 0; second < enemy_count; ++second) {
            const int first_position = areas[first] - kFirstEnemyArea,
                      second_position = areas[second] - kFirstEnemyArea;
            const bool are_in_same_row =
                is_single(first) && is_single(second) &&
                first_position / kEnemyColumns == second_position / kEnemyColumns;
            const bool is_first_hidden =
                first_position < second_position && scale(first) < scale(second);
            if (!are_in_same_row || !is_first_hidden) continue;
            std::swap(areas[first], areas[second]);
            const int battle_index = chain_battle_index(app);
            std::swap(app.kp_mon_set_area_tbl[first][battle_index],
                      app.kp_mon_set_area_tbl[second][battle_index]);
        }
    }
}

/// Reserves the areas that an enemy covers, and sets the scale of its model.
void place_enemy(GameLib& app, int enemy_index, BattleArea area) {
    constexpr float kBaseScale = 4;
    const int idx = app.btl_ply_max + enemy_index;
    const auto& row = app.monster_dat_tbl[enemy_index];
    BtlEmyAreaDataSet(app, area, idx, row[enemy_row::size]);
    const float scale = static_cast<float>(row[enemy_row::scale]) * kBaseScale / 100;
    app.btl_chr_scale[idx] = {scale, scale, 1};
}

/// Finds an area for every member of the group, and returns how many have one. If there is no room
/// for a member, that member and all later ones are left out.
int place_enemies(GameLib& app, int enemy_count) {
    int enemy_index = 0;
    bool has_large_enemy = false;
    for (int slot = 0; slot < kEnemyBattlers; ++slot) {
        const int member = app.now_monster_group_tbl[slot];
        if (member < 0) continue;
        const int area = choose_area(app, slot, enemy_index, enemy_count);
        app.mon_set_area_tbl[enemy_index] = static_cast<std::int16_t>(area);
        if (area < 0) break;
        place_enemy(app, enemy_index, area);
        app.big_emy_flg = false;
        if (!IsNonHeniEmy(member)) make_variant(app, enemy_index, !has_large_enemy);
        if (app.big_emy_flg) has_large_enemy = true;  // at most one per group
        const int idx = app.btl_ply_max + enemy_index;
        app.btl_chr_scale_kp[idx] = app.btl_chr_scale[idx];
        app.btl_emy_max_lv = std::max(app.btl_emy_max_lv, app.btl_emy_lv[enemy_index]);
        ++enemy_index;
    }
    if (is_random_group(get(app, saved::monster_group)) && !is_retry(app))
        move_small_enemies_forward(app, enemy_index);
    return enemy_index;
}

/// Calculates the party's lead in strength over the enemies. With a large lead, the party wins the
/// battle immediately.
void set_party_lead(GameLib& app, int enemy_count) {
    const int level = app.btl_emy_max_lv * GDAT::emy_lv_late[get(app, saved::difficulty)] / 100;
    app.btl_emy_max_lv = static_cast<std::int16_t>(level);
    app.btl_short_cut_num += app.btl_chr_lv_ave + app.btl_ply_max - level - enemy_count;
    app.btl_short_cut_num_keep = app.btl_short_cut_num;
    const bool is_option_on = get(app, saved::option_quick_win) & 1;
    const bool can_win_immediately = app.normalBtlMode && is_option_on && !app.mayose_btl_flg;
    if (!can_win_immediately) app.btl_short_cut_num = 0;
}

/// Returns the area of a single enemy of this size, so that it stands in the middle.
int single_enemy_area(int size) {
    switch (size) {
        case enemy_size::all_areas:
            return kFirstEnemyArea;
        case enemy_size::block:
        case enemy_size::column:
        case enemy_size::pair_in_column:
            return enemy_area::middle_of_front_row;
        case enemy_size::row:
        case enemy_size::pair_in_row:
            return enemy_area::start_of_middle_row;
        default:
            return enemy_area::centre;
    }
}

/// Returns the final area of an enemy. A single enemy is moved to the middle.
int final_area(const GameLib& app, int slot, int enemy_index, int enemy_count) {
    const int size = app.monster_dat_tbl[enemy_index][enemy_row::size];
    const bool is_alone = enemy_count <= 1 && slot == 0;
    if (is_alone && size != enemy_size::giant && !BtlNotCenterAreaSetChk(app))
        return single_enemy_area(size);
    return size == enemy_size::all_areas ? enemy_area::centre : app.mon_set_area_tbl[enemy_index];
}

/// Returns the strength of the enemies in percent. In arenas, it increases with the rank.
int arena_strength_percent(const GameLib& app) {
    constexpr int kPercentPerRank = 8;
    const bool is_arena =
        get(app, saved::arena_battle) && get(app, saved::monster_group) != kFinalBattleGroup;
    return is_arena ? 100 + kPercentPerRank * get(app, saved::arena_rank) : 100;
}

/// Saves the group of a battle that belongs to a chain, in case the chain is fought again.
void save_chain_group(GameLib& app) {
    const auto& group = app.now_monster_group_tbl;
    for (std::size_t slot = 0; slot < group.size(); ++slot)
        app.now_monster_group_keep_tbl[slot][chain_battle_index(app)] = group[slot];
}

void prepare_chest(GameLib& app, int idx, int enemy_index) {
    if (IsBtlEnemyTakarabako(app, idx)) BtlEmyTakaraItemSet(app, enemy_index);
    app.takara_spd[enemy_index] = app.btl_chr_agl[idx];
    app.btl_chr_agl[idx] = 0;
    ++app.takara_num;
}

/// Returns the values of an enemy of the group. Rare monsters called by a precious lure get the
/// party's level, so that the party can beat them both early and late in the game.
/// `reduced_lure_rewards` (enemy_rewards.cpp) sets the rewards for them.
NewBattler enemy_values(const GameLib& app, int enemy_index, BattleArea area) {
    const auto& row = app.monster_dat_tbl[enemy_index];
    const bool has_metal_body = row[enemy_row::def] == -1;
    const int strength = arena_strength_percent(app),
              defence_strength = has_metal_body ? 100 : strength;
    const auto value = [&](int column, int percent) { return row[column] * percent / 100; };
    return {.is_enemy = true,
            .max_hp = value(enemy_row::hp, strength),
            .hp = value(enemy_row::hp, strength),
            .max_ep = value(enemy_row::ep, strength),
            .ep = value(enemy_row::ep, strength),
            .atk = value(enemy_row::atk, strength),
            .def = value(enemy_row::def, defence_strength),
            .mnd = value(enemy_row::mnd, strength),
            .mdef = value(enemy_row::mdef, defence_strength),
            .agl = value(enemy_row::agl, strength),
            .appearance = row[enemy_row::appearance],
            .size = row[enemy_row::size],
            .area = area,
            .level = active_lure_price(app) ? app.btl_chr_lv_ave : row[enemy_row::level]};
}

void create_enemy(GameLib& app, int member, int enemy_index, BattleArea area) {
    constexpr int kModelBits = 0xff;
    const auto& row = app.monster_dat_tbl[enemy_index];
    const int idx = app.btl_chr_max, skill_set = row[enemy_row::skill_set];
    const int model = row[enemy_row::appearance] & kModelBits;
    mon_zukan_set(app, member);
    if (IsBtlDefaultHantenEmy(model)) {
        float& x_scale = app.btl_chr_scale[idx][0];
        x_scale = app.btl_chr_scale_kp[idx][0] = -x_scale;  // draws the model mirrored
    }
    app.btl_emy_no[enemy_index] = static_cast<std::int16_t>(member);
    BtlChrMake(app, enemy_values(app, enemy_index, area));
    BtlEmyAreaDataSet(app, area, idx, row[enemy_row::size]);
    if (skill_set) BtlEmySkillSet(app, enemy_index, skill_set - 1);  // 0 means no skills
    if (row[enemy_row::traits] & enemy_trait::chest) {
        prepare_chest(app, idx, enemy_index);
    } else if ((row[enemy_row::traits] & enemy_trait::entry_animation) && !is_instant_win(app)) {
        app.sys->stage.animate_enemy(app, enemy_index, enemy_motion::appear);
    }
    app.btl_emy_thk[enemy_index] = static_cast<std::int16_t>(row[enemy_row::script]);
    choose_targeting_mode(app, enemy_index);
    app.btl_emy_zoku[enemy_index] = static_cast<std::int8_t>(row[enemy_row::element]);
    apply_enemy_traits(app, idx);
    ++app.btl_emy_max;
}

}  // namespace

int BtlEmyAreaScoreGet(int monster) {
    switch (monster_size(monster)) {
        case enemy_size::block:
            return 4;
        case enemy_size::row:
        case enemy_size::column:
            return 3;
        case enemy_size::pair_in_row:
        case enemy_size::pair_in_column:
            return 2;
        case enemy_size::all_areas:
            return 9;
        default:
            return 1;
    }
}

int BtlEmyNoGet(GameLib& app, EnemyGroupId group) {
    const int roll = srnd(app) % 100;
    constexpr int kRollLimits[] = {40, 70, 90, 100};
    const auto candidate = std::ranges::upper_bound(kRollLimits, roll) - std::begin(kRollLimits);
    return GDAT::monster_group_tbl[group][group_column::monsters + candidate];
}

void BtlEmyDatainit(GameLib& app) {
    app.now_monster_group_tbl.fill(-1);
    app.mon_set_area_tbl.fill(-1);
}

void BtlEmyGroupSet(GameLib& app, EnemyGroupId group) {
    const EnemyGroupId actual_group = updated_group(app, group);
    app.now_monster_group_tbl.fill(-1);
    if (is_random_group(actual_group)) {
        set_random_group(app, actual_group);
    } else {
        set_fixed_group(app, actual_group);
    }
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
    const auto enemy_count =
        static_cast<int>(std::ranges::count_if(group, [](int member) { return member >= 0; }));
    if (app.mayose_btl_flg) save_chain_group(app);
    const int placed_count = place_enemies(app, enemy_count);
    app.takara_num = 0;
    set_party_lead(app, placed_count);

    BtlEmyAreaDataDeleteAll(app);  // `create_enemy` stores the final areas
    for (int slot = 0, enemy_index = 0; slot < kEnemyBattlers && enemy_index < placed_count;
         ++slot) {
        if (group[slot] < 0) continue;
        create_enemy(app, group[slot], enemy_index,
                     final_area(app, slot, enemy_index, enemy_count));
        ++enemy_index;
    }
}

}  // namespace seirinki
