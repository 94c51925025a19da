#include "battle/result/spoils.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/end_of_action.h"
#include "battle/result/drops.h"
#include "common/deeds.h"
#include "common/random.h"
#include "party/boosts.h"
#include "party/counters.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/worn.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// One kind of reward: the amount that is paid, and the bonus on top of it.
struct Gain {
    std::int64_t paid, bonus;

    void add_share(int percent) { bonus += paid * percent / 100; }
    void add_half() { bonus += std::max<std::int64_t>(1, paid / 2); }
};

struct Gains {
    Gain exp, gold, points;
};

int capped(std::int64_t amount, int most) {
    return static_cast<int>(std::clamp<std::int64_t>(amount, 0, most));
}

/// Applies the three formations that trade one kind of reward for another.
void apply_formation(const GameLib& app, Gains& gains) {
    if (app.player_max < kPartyBattlers) return;
    const int percent = jinkei_kouka_up_chk(app, -1, 50);
    switch (Formation{app.btl_jinkei_type}) {
        case Formation::battle_chain:
            gains.exp.add_share(percent);
            gains.points.paid -= gains.points.paid * percent / 100;
            return;
        case Formation::skill_chain:
            gains.points.add_share(percent);
            gains.exp.paid -= gains.exp.paid * percent / 100;
            return;
        case Formation::gold_chain:
            gains.gold.add_share(percent);
            gains.points = {};
            return;
        default:
            return;
    }
}

void apply_gear_and_items(GameLib& app, Gains& gains) {
    const auto worn = [&](WornEffect effect) { return soubi_kouka_chk(app, -1, effect); };
    gains.exp.add_share(worn(WornEffect::more_experience));
    gains.gold.add_share(worn(WornEffect::more_gold));
    gains.points.bonus += worn(WornEffect::more_points);
    if (get(app, place::battles_won) % 10 == 9) {
        gains.gold.bonus += (app.btl_chr_lv_ave - 1) * worn(WornEffect::gold_of_tenth_battle);
    }
    if (app.exp_up_item_use[0]) gains.exp.add_half();
    if (app.gold_up_item_use[0]) gains.gold.add_half();
    if (app.exp_up_item_use[1]) gains.exp.add_share(100);
    if (app.gold_up_item_use[1]) gains.gold.add_share(100);
}

Gains gains_of(GameLib& app) {
    const int exp_rate = app.get_exp_late + app.get_exp_late2 - 1;
    const int gold_rate = app.get_gold_late + app.get_gold_late2 - 1;
    Gains gains{{std::int64_t{app.btl_get_exp} * exp_rate, app.btl_get_exp_bonus},
                {std::int64_t{app.btl_get_gold} * gold_rate, app.btl_get_gold_bonus},
                {app.btl_get_skill_point, app.btl_get_skill_point_bonus}};
    if (app.btl_exp_up_flg) gains.exp.add_share(50);
    if (app.btl_gold_up_flg) gains.gold.add_share(50);
    if (app.btl_sp_up_flg) gains.points.add_share(50);
    apply_formation(app, gains);
    apply_gear_and_items(app, gains);
    return gains;
}

/// Gives the party a random enhancement item. In two thirds of all cases, it is one of `usual`
/// items, starting with item `first`. Otherwise, it can also be one of the two items that follow
/// them.
void give_from(GameLib& app, int first, int usual) {
    constexpr int kLast = 2;
    const bool any = srnd(app) % 100 <= 32;
    add_won_item(app, first + srnd(app) % (usual + (any ? kLast : 0)));
}

/// Counts a victory. Returns true if a gift is due, which happens once in every `victories`
/// victories.
bool is_due(GameLib& app, Place count, int victories) {
    const int now = get(app, count) + 1;
    set(app, count, now >= victories ? 0 : now);
    return now >= victories;
}

/// Counts a won battle towards gifts and equipment effects. Gives a star stone for every third
/// battle that wasn't won immediately through superior strength.
void count_battle(GameLib& app) {
    constexpr int kMostBattles = 10'000, kBattlesForStone = 3, kBattlesForGift = 20, kRound = 6;
    const int battles = get(app, place::battles_won) + 1;
    set(app, place::battles_won, battles > kMostBattles ? 0 : battles);
    if (is_due(app, place::battles_to_gift, kBattlesForGift)) give_from(app, 41, 7);
    const int boosted = CheatValueGet(app, Cheat::stats);
    if (boosted > 0 && is_due(app, place::battles_to_boost_item, boosted)) give_from(app, 49, 6);
    did(app, Deed::won_battle);
    BtlSoubiUseCounterAdd(app);
    if (is_won_at_once(app)) return;
    set(app, place::battle_round, (get(app, place::battle_round) + 1) % kRound);
    if (!is_due(app, place::battles_to_premium_point, kBattlesForStone)) return;
    kakin_dat_add(app, 1, true);
    show_won_stone(app);
}

}  // namespace

void BtlResultInit(GameLib& app) {
    constexpr int kMost = 9'999'999, kMostPoints = 9999;
    const Gains gains = gains_of(app);
    app.btl_get_exp = capped(gains.exp.paid, kMost);
    app.btl_get_exp_bonus = capped(gains.exp.bonus, kMost);
    app.btl_get_gold = capped(gains.gold.paid, kMost);
    app.btl_get_gold_bonus = capped(gains.gold.bonus, kMost);
    app.btl_get_skill_point = capped(gains.points.paid, kMostPoints);
    app.btl_get_skill_point_bonus = capped(gains.points.bonus, kMostPoints);
    BtlChrHpHensuuKousin(app);
    hen_gold_add(app, app.btl_get_gold);
    hen_gold_add(app, app.btl_get_gold_bonus);
    take_drops(app);
    const bool lure = app.mayose_btl_flg && get(app, place::chain_group) < kFirstPreciousLure;
    for (int i = 0; i < (lure ? 3 : 1); ++i) count_battle(app);
    DropItemPack(app);
    app.btl_result_flg = true;
}

}  // namespace seirinki
