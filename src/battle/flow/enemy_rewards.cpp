#include "battle/flow/enemy_rewards.h"

#include <algorithm>
#include <cstdint>

#include "activities/sub_quests.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "common/counted_actions.h"
#include "data/tables/battle_cast.h"
#include "party/boosts.h"
#include "party/gold_and_statistics.h"
#include "party/stats.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

int percent_of(int amount, int percent) {
    return static_cast<int>(std::int64_t{amount} * percent / 100);
}

void add_capped(int& sum, int amount) {
    constexpr int kMaxReward = 9'999'999;
    sum = std::min(kMaxReward, sum + amount);
}

/// Returns the bonus for hits on an enemy that had already fallen: 5 % of the amount per hit, but
/// at least 1.
int overkill_bonus(int amount, int overkill_hits) {
    constexpr int kPercentPerHit = 5;
    return overkill_hits < 1 ? 0 : std::max(1, percent_of(amount, kPercentPerHit * overkill_hits));
}

bool is_large(const GameLib& app, int idx) {
    return app.normalBtlMode && (app.btl_chr_flg2[idx] & battler_flag2::large_variant);
}
bool is_rapid(const GameLib& app, int idx) {
    return app.btl_chr_flg2[idx] & battler_flag2::rapid_variant;
}
/// Whether an enemy is large, rapid or both, in a battle with the normal rules.
bool is_variant(const GameLib& app, int idx) {
    return app.normalBtlMode &&
           (app.btl_chr_flg2[idx] & (battler_flag2::large_variant | battler_flag2::rapid_variant));
}

/// Returns the skill points for an enemy if its traits determine them, otherwise 0.
int skill_points_by_trait(int traits, int level) {
    struct Points {
        int trait, bonus;  // each of the four lowest bits of the traits means a different bonus
    };
    for (const auto [trait, bonus] : {Points{1, 1}, Points{2, 5}, Points{4, 10}, Points{8, 30}}) {
        if (traits & trait) return level / 4 + bonus;
    }
    return 0;
}

int skill_points_by_size(int size) {
    switch (size) {
        case enemy_size::block:
        case enemy_size::row:
        case enemy_size::column:
            return 3;
        case enemy_size::pair_in_row:
        case enemy_size::pair_in_column:
            return 2;
        case enemy_size::all_areas:
            return 4;
        default:
            return 1;
    }
}

/// The experience and gold from a rare monster called by a precious lure. While the party's level
/// is low, a new level needs little experience and equipment costs little gold, so the monster
/// gives less. Otherwise, the star stones that a player gets on a single day could buy enough lures
/// to make the party too strong for the story.
struct EnemyRewards {
    int experience, gold;
};
EnemyRewards reduced_lure_rewards(const GameLib& app, const EnemyRewards& full_rewards) {
    constexpr int kFullRewardLevel = 60, kMaxLevelPercent = 60, kBaseLevel = 20;
    const int level = app.btl_chr_lv_ave;
    if (level >= kFullRewardLevel) return full_rewards;
    return {std::min(full_rewards.experience, percent_of(GetNextExp(level - 1), kMaxLevelPercent)),
            full_rewards.gold * (kBaseLevel + level) / (kBaseLevel + kFullRewardLevel)};
}

void BtlEmyKnockOutTypeCounterAdd(GameLib& app, int idx) {
    count_action(app, CountedAction::defeated_variant, is_large(app, idx) + is_rapid(app, idx));
    Update_Counter(app, saved::enemies_defeated, 1);
    const int actor = acting_battler(app);
    if (IsBtlPlayer(app, actor)) add(app, saved::enemies_defeated_by_slot[actor], 1);
    count_action(app, CountedAction::defeated_enemy);
    if (!is_summoned(app, idx)) {
        sub_quest_count_up(app, idx);
    }
}

}  // namespace

int EmyLvHoseiLateGet(const GameLib& app, int enemy_level) {
    constexpr int kMinPercent = 15, kMaxPercent = 500, kLossPerLevel = 10, kGainPerLevel = 30;
    const int difficulty = get(app, saved::difficulty);
    // On higher difficulties, enemies count as if their level were higher.
    const int extra_percent = difficulty >= kHard ? GDAT::slv_late[difficulty] - 100 : 0;
    const int counted_enemy_level = enemy_level + extra_percent * enemy_level / 100;
    const int party_lead = app.btl_chr_lv_ave - counted_enemy_level;
    const int percent_per_level = party_lead > 0 ? kLossPerLevel : kGainPerLevel;
    return std::clamp(100 - percent_per_level * party_lead, kMinPercent, kMaxPercent);
}

int BtlEmyExpRateGet(const GameLib& app, int idx) {
    constexpr int kLargeBonus = 350, kRapidBonus = 200, kVariantBonus = 200;
    int percent = EmyLvHoseiLateGet(app, app.btl_chr_lv[idx]) - 100;
    if (is_large(app, idx)) percent += kLargeBonus;
    if (is_rapid(app, idx)) percent += kRapidBonus;
    if (is_variant(app, idx)) percent += kVariantBonus;
    return percent;
}

int BtlEmySpGet(const GameLib& app, int idx) {
    constexpr int kStoryBattleBonus = 15;
    constexpr int kLargeFactor = 4, kRapidFactor = 2, kVariantFactor = 2;
    constexpr int kHardPercent = 120, kVeryHardPercent = 140;
    const int level = app.btl_chr_lv[idx];
    int points = skill_points_by_trait(enemy_traits(app, idx), level);
    if (!points) {
        points = app.normalBtlMode ? (level / 6 + 1) * skill_points_by_size(app.btl_chr_size[idx])
                                   : level / 4 + kStoryBattleBonus;
    }
    if (is_large(app, idx)) points *= kLargeFactor;
    if (is_rapid(app, idx)) points *= kRapidFactor;
    if (is_variant(app, idx)) points *= kVariantFactor;
    switch (get(app, saved::difficulty)) {
        case kVeryHard:
            return percent_of(points, kVeryHardPercent);
        case kHard:
            return percent_of(points, kHardPercent);
        default:
            return points;
    }
}

void add_enemy_rewards(GameLib& app, int idx) {
    BtlEmyKnockOutTypeCounterAdd(app, idx);
    const auto& row = app.monster_dat_tbl[idx - app.btl_ply_max];
    const auto levels = GetBtlEmyParamLvTbl(app, idx, app.btl_chr_lv[idx]);
    const int rate = BtlEmyExpRateGet(app, idx);
    const int overkill_hits = std::max(0, app.over_kill_num[idx] - 1);  // without the deadly hit
    const auto scaled = [&](int amount) { return amount + percent_of(amount, rate); };
    EnemyRewards rewards{
        BtlEmyDataGet(row[enemy_row::exp], levels[enemy_value::exp], enemy_value::exp),
        BtlEmyDataGet(row[enemy_row::gold], levels[enemy_value::gold], enemy_value::gold)};
    if (active_lure_price(app)) rewards = reduced_lure_rewards(app, rewards);
    const int exp = scaled(rewards.experience), gold = scaled(rewards.gold);
    const int points = BtlEmySpGet(app, idx);

    add_capped(app.btl_get_exp, exp);
    add_capped(app.btl_get_gold, gold);
    add_capped(app.btl_get_exp_bonus, percent_of(exp, CheatValueGet(app, Cheat::experience)) +
                                          overkill_bonus(exp, overkill_hits));
    add_capped(app.btl_get_gold_bonus, percent_of(gold, CheatValueGet(app, Cheat::gold)) +
                                           overkill_bonus(gold, overkill_hits));
    app.btl_get_skill_point += points;
    app.btl_get_skill_point_bonus +=
        percent_of(points, CheatValueGet(app, Cheat::skill_points)) + overkill_hits;
}

}  // namespace seirinki
