/*
 * Turns the raw experience, gold and skill points of a won battle into final amounts, pays the
 * gold and counts the battle towards gifts. The amounts are read from the `btl_get_*` fields into
 * 64-bit totals, changed by boosts, then formation, then gear and items, and written back clamped
 * to the same fields. As those fields are both input and output, a second run for the same battle
 * would multiply them again and pay the gold twice. The saved victory counter is raised only after
 * the totals are done, because one gear effect depends on its old value.
 */
#include "battle/result/victory_rewards.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/flow/after_action_phase.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/result/drops.h"
#include "common/counted_actions.h"
#include "common/random.h"
#include "party/boosts.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "party/roster.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// One kind of reward: the amount that is paid, and the bonus on top of it.
struct Reward {
    std::int64_t base, bonus;

    // Works on `base` alone, so bonuses add up instead of compounding: two boosts of 50 percent on
    // 200 give 100 each. The division drops fractions, so 5 percent of 150 is 7.
    void add_percent(int percent) { bonus += base * percent / 100; }
    // The bonus is at least 1, even if `base` is 0 or 1 and half of it rounds down to nothing.
    void add_half() { bonus += std::max<std::int64_t>(1, base / 2); }
};

struct RewardTotals {
    Reward exp, gold, points;
};

// Clamps before narrowing, so a total beyond the range of `int` ends at `max` instead of wrapping.
// Negative totals become 0.
int clamped(std::int64_t amount, int max) {
    return static_cast<int>(std::clamp<std::int64_t>(amount, 0, max));
}

/// Applies the three formations that trade one kind of reward for another.
void apply_formation(const GameLib& app, RewardTotals& rewards) {
    // With fewer than `kPartyBattlers` in `player_max`, the formation changes nothing.
    if (app.player_max < kPartyBattlers) return;
    const int percent = jinkei_kouka_up_chk(app, kAllMembers, 50);
    switch (Formation{app.btl_jinkei_type}) {
        case Formation::battle_chain:
            rewards.exp.add_percent(percent);
            // The same percentage is gained on one side and lost on the other. At 50 percent, 200
            // experience and 10 points become a bonus of 100 and a base of 5. A bonus already
            // added to the points stays.
            rewards.points.base -= rewards.points.base * percent / 100;
            return;
        case Formation::skill_chain:
            rewards.points.add_percent(percent);
            rewards.exp.base -= rewards.exp.base * percent / 100;
            return;
        case Formation::gold_chain:
            rewards.gold.add_percent(percent);
            // Clears base and bonus. Points from gear are still paid, because they are added after
            // the formation.
            rewards.points = {};
            return;
        default:
            return;
    }
}

void apply_gear_and_items(GameLib& app, RewardTotals& rewards) {
    const auto gear_bonus = [&](GearEffect effect) {
        return soubi_kouka_chk(app, kAllMembers, effect);
    };
    rewards.exp.add_percent(gear_bonus(GearEffect::experience_bonus));
    rewards.gold.add_percent(gear_bonus(GearEffect::gold_bonus));
    // A flat number of points, unlike the two percentages above.
    rewards.points.bonus += gear_bonus(GearEffect::skill_point_bonus);
    // `battles_won` doesn't include this battle yet, hence the 1: a saved 9 makes this the tenth.
    const bool is_tenth_battle = (get(app, saved::battles_won) + 1) % 10 == 0;
    if (is_tenth_battle) {
        // Grows with the average level and adds nothing at level 1.
        rewards.gold.bonus +=
            (app.btl_chr_lv_ave - 1) * gear_bonus(GearEffect::gold_bonus_every_tenth_battle);
    }
    enum ItemStrength { half_more, twice_as_much };
    if (app.exp_up_item_use[half_more]) rewards.exp.add_half();
    if (app.gold_up_item_use[half_more]) rewards.gold.add_half();
    if (app.exp_up_item_use[twice_as_much]) rewards.exp.add_percent(100);
    if (app.gold_up_item_use[twice_as_much]) rewards.gold.add_percent(100);
}

RewardTotals total_rewards(GameLib& app) {
    // The two rates add up rather than multiply: 2 and 3 give 4. Subtracting 1 makes two plain
    // rates of 1 come to 1.
    const int exp_rate = app.get_exp_late + app.get_exp_late2 - 1;
    const int gold_rate = app.get_gold_late + app.get_gold_late2 - 1;
    // Widened before multiplying, so that the product can't overflow `int`. The rate applies to
    // the base, not to bonuses set earlier.
    RewardTotals rewards{{std::int64_t{app.btl_get_exp} * exp_rate, app.btl_get_exp_bonus},
                         {std::int64_t{app.btl_get_gold} * gold_rate, app.btl_get_gold_bonus},
                         {app.btl_get_skill_point, app.btl_get_skill_point_bonus}};
    if (app.btl_exp_up_flg) rewards.exp.add_percent(50);
    if (app.btl_gold_up_flg) rewards.gold.add_percent(50);
    if (app.btl_sp_up_flg) rewards.points.add_percent(50);
    // Must come before gear and items, whose percentages are then taken from the base that the
    // formation has lowered.
    apply_formation(app, rewards);
    apply_gear_and_items(app, rewards);
    return rewards;
}

/// Items that raise a value of a character, from which a gift is picked. The two items that follow
/// the usual ones are given less often.
struct Gifts {
    int first_item, usual_count;
};
constexpr Gifts kMachinaGifts{.first_item = 41, .usual_count = 7},
    kHighMachinaGifts{.first_item = 49, .usual_count = 6};

void give_random_item(GameLib& app, const Gifts& gifts) {
    constexpr int kExtraItems = 2, kExtrasPercent = 33;
    const bool has_extras = srnd(app) % 100 < kExtrasPercent;
    // With 7 usual items from 41 on, the pick is from 41 to 47, or from 41 to 49 if the extras are
    // included.
    const int count = gifts.usual_count + (has_extras ? kExtraItems : 0);
    add_won_item(app, gifts.first_item + srnd(app) % count);
}

/// Counts a victory. Returns true if a gift is due, which happens once in every `interval`
/// victories.
bool count_towards_gift(GameLib& app, SavedValue count, int interval) {
    // With an interval of 3, the saved count goes 1, 2, 0, and the gift is due on the 0. Comparing
    // with `>=` also covers a saved count that is already past an interval that has become
    // shorter.
    const int won = get(app, count) + 1;
    set(app, count, won >= interval ? 0 : won);
    return won >= interval;
}

/// Counts a won battle towards gifts and equipment effects. Gives a star stone for every third
/// battle that wasn't won immediately through superior strength.
void count_and_reward_battle(GameLib& app) {
    constexpr int kMaxBattles = 10'000, kBattlesForStone = 3, kBattlesForGift = 20,
                  kRoundLength = 6;
    const int battles = get(app, saved::battles_won) + 1;
    set(app, saved::battles_won, battles > kMaxBattles ? 0 : battles);
    if (count_towards_gift(app, saved::battles_since_gift, kBattlesForGift))
        give_random_item(app, kMachinaGifts);
    // An interval of 0 or less switches these gifts off and leaves their counter as it is.
    const int boost_interval = CheatValueGet(app, Cheat::stat_items);
    if (boost_interval > 0 &&
        count_towards_gift(app, saved::battles_since_boost_item, boost_interval))
        give_random_item(app, kHighMachinaGifts);
    count_action(app, CountedAction::won_battle);
    BtlSoubiUseCounterAdd(app);
    // Instant wins still count for everything above, but not for the round of six or the star
    // stone.
    if (is_instant_win(app)) return;
    set(app, saved::battles_won_modulo_6,
        (get(app, saved::battles_won_modulo_6) + 1) % kRoundLength);
    if (!count_towards_gift(app, saved::battles_since_star_stone, kBattlesForStone)) return;
    kakin_dat_add(app, 1, kStoreNow);
    list_won_star_stone(app);
}

}  // namespace

void BtlResultInit(GameLib& app) {
    constexpr int kMaxReward = 9'999'999, kMaxSkillPoints = 9999;
    const RewardTotals rewards = total_rewards(app);
    app.btl_get_exp = clamped(rewards.exp.base, kMaxReward);
    app.btl_get_exp_bonus = clamped(rewards.exp.bonus, kMaxReward);
    app.btl_get_gold = clamped(rewards.gold.base, kMaxReward);
    app.btl_get_gold_bonus = clamped(rewards.gold.bonus, kMaxReward);
    app.btl_get_skill_point = clamped(rewards.points.base, kMaxSkillPoints);
    app.btl_get_skill_point_bonus = clamped(rewards.points.bonus, kMaxSkillPoints);
    BtlChrHpHensuuKousin(app);
    hen_gold_add(app, app.btl_get_gold);
    hen_gold_add(app, app.btl_get_gold_bonus);
    collect_drops(app);
    const bool is_lure = app.mayose_btl_flg && get(app, saved::chain_group) < kFirstPreciousLure;
    const int won_battles = is_lure ? kLureBattles : 1;
    // Must run after `total_rewards`, which expects the old `battles_won`. A lure battle goes
    // through all counters `kLureBattles` times, so it can bring several gifts.
    for (int i = 0; i < won_battles; ++i) count_and_reward_battle(app);
    DropItemPack(app);
    app.btl_result_flg = true;
}

}  // namespace seirinki
