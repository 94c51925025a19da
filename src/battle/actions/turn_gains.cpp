/*
 * Queues what a battler gains when its turn begins and reports whether anything was queued. The
 * entry point handles regeneration from a timed state first, then sends party members through a
 * fixed sequence of equipment effects, while other battlers can get a small heal from an enemy
 * trait. The steps share one context whose delay grows along the way, so reordering them changes
 * the timing. HP, EP and random stat gains become delayed requests, whereas growth for the rest of
 * the battle is written directly into the battle state.
 */
#include "battle/actions/turn_gains.h"

#include <algorithm>
#include <cstdint>

#include "battle/actions/damage_requests.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kFirstWait = 12, kNextGainFrames = 20;

/// What a battler gains at the start of a turn. The gains are queued one after another, with
/// increasing delays (`wait`).
struct TurnGainContext {
    GameLib& app;
    int idx;
    // The delay handed to the next request: 12 at first, then 32 after one step of
    // `kNextGainFrames`.
    int wait = kFirstWait;
    bool has_gains = false;

    int gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, idx, effect); }

    // The percentage refers to the receiver's maximum EP for the EP kind and to its maximum HP
    // otherwise. `wait` is left unchanged, so callers can let several gains start together and
    // must advance it themselves before a later one.
    void queue_gain(int receiver, int kind, int percent) {
        const int max =
            kind == damage_kind::ep ? app.btl_chr_sp_max[receiver] : app.btl_chr_hp_max[receiver];
        BtlDamageReqCtrl(app, receiver,
                         {.amount = BtlHpCalc(max, percent), .kind = kind, .wait = wait});
        has_gains = true;
    }
    void raise_random_stat(int battler, int amount) {
        const int stat = BtlRandomChgStatsGet(app, battler, StatDirection::up);
        // On -1 no request is made, but the delay still advances and the turn still counts as
        // having gains.
        if (stat != -1) {
            BtlStatusChangeCtrl(app, battler, {.stat = stat, .amount = amount, .wait = wait});
        }
        wait += kStatChangeFrames;
        has_gains = true;
    }
    bool is_living_neighbour(int other) const {
        return app.btl_chr_hp_write[other] > 0 && are_neighbours(app, idx, other);
    }
};

/// Applies equipment that heals all party members by `party_percent` percent, and its wearer by an
/// additional `own_percent` percent.
void heal_whole_party(TurnGainContext& context, int kind, int party_percent, int own_percent) {
    if (party_percent + own_percent == 0) return;
    // The wearer's two shares are merged into one request. With 5 percent for the party and 10 for
    // the wearer, the wearer gets 15 and the other members get 5 each, all with the same delay.
    context.queue_gain(context.idx, kind, party_percent + own_percent);
    for (int i = 0; i < BtlPlayerMaxGet(context.app); ++i) {
        if (party_percent && i != context.idx) context.queue_gain(i, kind, party_percent);
    }
    context.wait += kNextGainFrames;
}

/// Refills a party member's HP or EP completely, with a chance that depends on its equipment.
void roll_refill(TurnGainContext& context, int kind, GearEffect effect) {
    GameLib& app = context.app;
    // The number is drawn even if the equipment is absent, so each call uses up one roll. With a
    // bonus of 30, remainders 0 to 29 refill and 30 to 99 leave.
    if (srnd(app) % 100 >= context.gear_bonus(effect)) return;
    const int weapon = GetCharaWeaponItemID(app, GetCharaID(app, context.idx));
    if (weapon != -1) {
        BtlItemKoukaMesageSet(app, weapon);
        app.statMsgClearFlg = false;  // keep the message when the turn begins
    }
    constexpr int kAllPercent = 100;
    context.queue_gain(context.idx, kind, kAllPercent);
    context.wait += kNextGainFrames;
}

/// Applies equipment that restores EP of its wearer's neighbours.
void restore_ep_of_neighbours(TurnGainContext& context) {
    const int percent = context.gear_bonus(GearEffect::neighbour_ep_regeneration);
    if (!percent) return;
    for (int i = 0; i < BtlPlayerMaxGet(context.app); ++i) {
        if (!context.is_living_neighbour(i)) continue;
        context.queue_gain(i, damage_kind::ep, percent);
        context.wait += kNextGainFrames;
    }
}

/// Applies equipment that restores HP and EP of its wearer and of the wearer's neighbours.
void heal_self_and_neighbours(TurnGainContext& context) {
    const int percent = context.gear_bonus(GearEffect::neighbour_hp_and_ep_regeneration);
    if (!percent) return;
    // The wearer's two gains share their delay with the first neighbour's HP. Starting at a delay
    // of 12, that neighbour's EP follows at 32, and a second neighbour gets HP at 52 and EP at 72.
    context.queue_gain(context.idx, damage_kind::hp, percent);
    context.queue_gain(context.idx, damage_kind::ep, percent);
    for (int i = 0; i < BtlPlayerMaxGet(context.app); ++i) {
        if (!context.is_living_neighbour(i)) continue;
        context.queue_gain(i, damage_kind::hp, percent);
        context.wait += kNextGainFrames;
        context.queue_gain(i, damage_kind::ep, percent);
        context.wait += kNextGainFrames;
    }
}

/// Applies equipment that raises random stats of its wearer.
void raise_own_random_stats_by_gear(TurnGainContext& context) {
    constexpr int kRaiseChance = 20;
    const int possible_amount = context.gear_bonus(GearEffect::random_buff_on_some_turns),
              certain_amount = context.gear_bonus(GearEffect::random_buff_per_turn);
    // The amount is tested first, so a number is drawn only if the effect is worn. Both effects
    // can apply in the same turn, giving two separate raises.
    const bool raises_by_chance = possible_amount && srnd(context.app) % 100 < kRaiseChance;
    if (raises_by_chance) context.raise_random_stat(context.idx, possible_amount);
    if (certain_amount) context.raise_random_stat(context.idx, certain_amount);
}

/// Applies equipment that raises random stats of its wearer's neighbours and, with one effect, also
/// of the wearer.
void raise_random_stats_of_neighbours(TurnGainContext& context) {
    GameLib& app = context.app;
    const auto random_amount = [&](GearEffect effect) {
        if (!context.gear_bonus(effect)) return 0;
        return srnd(app) % 100 < 50 ? kMaxStatChange : kStatStep;
    };
    const bool raises_self = context.gear_bonus(GearEffect::neighbour_and_self_buff_per_turn);
    const bool raises_neighbours =
        raises_self || context.gear_bonus(GearEffect::neighbour_buff_per_turn) ||
        context.gear_bonus(GearEffect::neighbour_random_size_buff_per_turn);
    if (!raises_neighbours) return;
    for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
        // The sum is built anew for each party member, so the random parts may differ between
        // neighbours. The rolls come before the receiver check, so members who gain nothing use up
        // random numbers too.
        const int amount = context.gear_bonus(GearEffect::neighbour_buff_per_turn) +
                           random_amount(GearEffect::neighbour_random_size_buff_per_turn) +
                           random_amount(GearEffect::neighbour_and_self_buff_per_turn);
        if ((raises_self && i == context.idx) || context.is_living_neighbour(i))
            context.raise_random_stat(i, amount);
    }
}

// Adds in 64 bits and caps the sum at 32,000, which fits the 16-bit result: 31,990 plus 25 gives
// 32,000. Only the upper end is limited.
std::int16_t capped_sum(std::int16_t value, std::int64_t more) {
    return static_cast<std::int16_t>(std::min<std::int64_t>(value + more, 32'000));
}

/// Returns at least 1.
std::int64_t nonzero_percentage(int value, int percent) {
    // Integer division drops the fraction: 3 percent of 250 is 7, and 5 percent of 15 would be 0
    // but becomes 1. The 64-bit product can't overflow.
    return std::max<std::int64_t>(1, std::int64_t{value} * percent / 100);
}

/// Applies equipment that raises its wearer's MND every turn, for the rest of the battle. MDEF
/// rises by the same amount.
void raise_mnd_and_mdef_each_turn(TurnGainContext& context) {
    GameLib& app = context.app;
    const int idx = context.idx,
              percent = context.gear_bonus(GearEffect::mnd_and_mdef_growth_per_turn);
    if (!percent) return;
    const auto growth = nonzero_percentage(app.btl_chr_mnd[idx], percent);
    app.btl_chr_mnd2[idx] = capped_sum(app.btl_chr_mnd2[idx], growth);
    app.btl_chr_mdef2[idx] = capped_sum(app.btl_chr_mdef2[idx], growth);
}

/// Applies equipment that raises its wearer's ATK and MND for the rest of the battle whenever a
/// battler has been defeated. Each defeated battler only counts once.
void raise_atk_and_mnd_by_defeats(TurnGainContext& context) {
    GameLib& app = context.app;
    const int idx = context.idx,
              percent = context.gear_bonus(GearEffect::atk_and_mnd_growth_per_defeat);
    if (!percent) return;
    // Both amounts are fixed before the loop, so each defeat counted in this call adds the same.
    // With ATK 200 and 5 percent, two new defeats add 20, unless the cap is reached.
    const auto atk_growth = nonzero_percentage(app.btl_chr_atk[idx], percent),
               mnd_growth = nonzero_percentage(app.btl_chr_mnd[idx], percent);
    for (int i = 0; i < app.btl_chr_max; ++i) {
        // Entries with a maximum HP of 0 are left out, as their lack of HP doesn't mean a defeat.
        const bool is_defeated = app.btl_chr_hp_max[i] > 0 && app.btl_chr_hp_write[i] <= 0;
        const bool was_counted = app.OtherDeathFlg[i];
        if (!is_defeated || was_counted) continue;
        app.btl_chr_atk2[idx] = capped_sum(app.btl_chr_atk2[idx], atk_growth);
        app.btl_chr_mnd2[idx] = capped_sum(app.btl_chr_mnd2[idx], mnd_growth);
        // The mark belongs to the battle state and not to the wearer, so a defeat counted here is
        // skipped for other wearers as well.
        app.OtherDeathFlg[i] = true;
    }
}

void queue_member_gains(TurnGainContext& context) {
    GameLib& app = context.app;
    heal_whole_party(context, damage_kind::hp,
                     context.gear_bonus(GearEffect::party_hp_regeneration),
                     context.gear_bonus(GearEffect::hp_regeneration));
    roll_refill(context, damage_kind::hp, GearEffect::hp_refill_chance);
    roll_refill(context, damage_kind::ep, GearEffect::ep_refill_chance);
    heal_whole_party(context, damage_kind::ep,
                     context.gear_bonus(GearEffect::party_ep_regeneration),
                     context.gear_bonus(GearEffect::ep_regeneration));
    restore_ep_of_neighbours(context);
    heal_self_and_neighbours(context);
    if (app.btl_chr_flg2[context.idx] & battler_flag2::stats_rise_next_turn) {
        // Clearing the flag uses up the announced raise, so it isn't repeated on the following
        // turn.
        app.btl_chr_flg2[context.idx] &= ~battler_flag2::stats_rise_next_turn;
        constexpr int kAllStatsFrames = 48;
        BtlAllParameterUpSet(app, context.idx, kStatStep, context.wait);
        context.wait += kAllStatsFrames;
        context.has_gains = true;
    }
    raise_own_random_stats_by_gear(context);
    raise_random_stats_of_neighbours(context);
    // This step and the next queue no request and leave `has_gains` alone, so a turn with nothing
    // but growth returns false.
    raise_mnd_and_mdef_each_turn(context);
    raise_atk_and_mnd_by_defeats(context);
}

}  // namespace

bool queue_turn_gains(GameLib& app, int idx) {
    constexpr int kRegeneration = 10, kEnemyRegeneration = 3;
    TurnGainContext context{app, idx};
    constexpr TimedState kHealsEachTurn{counter::heals_each_turn, FlagWord::flags3,
                                        battler_flag3::heals_each_turn};
    const bool had_regeneration = app.btl_chr_flg3[idx] & battler_flag3::heals_each_turn;
    // The counter is only touched for a battler that has the state. On the turn when the state
    // ends, there is no healing.
    const bool has_ended = had_regeneration && BtlStatusCounterCtrl(app, idx, kHealsEachTurn);
    if (had_regeneration && !has_ended) {
        context.queue_gain(idx, damage_kind::hp, kRegeneration);
        context.wait += kNextGainFrames;
    }
    BtlStatChgEfeReqFlgReset(app);
    if (IsBtlPlayer(app, idx)) {
        queue_member_gains(context);
    } else if (enemy_traits(app, idx) & enemy_trait::slight_regeneration) {
        context.queue_gain(idx, damage_kind::hp, kEnemyRegeneration);
    }
    BtlStatChgEfeReqFlgReset(app);
    return context.has_gains;
}

}  // namespace seirinki
