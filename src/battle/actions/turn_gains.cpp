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

constexpr int kFirstWait = 12, kNextGainFrames = 20, kRaiseFrames = 14;

/// What a battler gains at the start of a turn. The gains are queued one after another, with
/// increasing delays (`wait`).
struct TurnGains {
    GameLib& app;
    int idx;
    int wait = kFirstWait;
    bool any = false;

    int gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, idx, effect); }

    void queue_gain(int receiver, int kind, int percent) {
        const int max =
            kind == damage_kind::ep ? app.btl_chr_sp_max[receiver] : app.btl_chr_hp_max[receiver];
        BtlDamageReqCtrl(app, receiver,
                         {.amount = BtlHpCalc(max, percent), .kind = kind, .wait = wait});
        any = true;
    }
    void raise_random_stat(int battler, int amount) {
        const int stat = BtlRandomChgStatsGet(app, battler, StatDirection::up);
        if (stat != -1) {
            BtlStatusChangeCtrl(app, battler, {.stat = stat, .amount = amount, .wait = wait});
        }
        wait += kRaiseFrames;
        any = true;
    }
    bool is_living_neighbour(int other) const {
        return other != idx && app.btl_chr_hp_write[other] > 0 &&
               IsBtlAreaRinsetu(app.btl_chr_area[idx], app.btl_chr_area[other]);
    }
};

/// Applies equipment that heals all party members by `party_percent` percent, and its wearer by an
/// additional `own_percent` percent.
void heal_whole_party(TurnGains& gains, int kind, int party_percent, int own_percent) {
    if (party_percent + own_percent == 0) return;
    gains.queue_gain(gains.idx, kind, party_percent + own_percent);
    for (int i = 0; party_percent && i < BtlPlayerMaxGet(gains.app); ++i) {
        if (i != gains.idx) gains.queue_gain(i, kind, party_percent);
    }
    gains.wait += kNextGainFrames;
}

/// Rolls whether a party member's weapon refills its HP or EP.
void roll_refill(TurnGains& gains, int kind, GearEffect effect) {
    GameLib& app = gains.app;
    if (srnd(app) % 100 >= gains.gear_bonus(effect)) return;
    const int weapon = GetCharaWeaponItemID(app, GetCharaID(app, gains.idx));
    if (weapon != -1) {
        BtlItemKoukaMesageSet(app, weapon);
        app.statMsgClearFlg = false;
    }
    gains.queue_gain(gains.idx, kind, 100);
    gains.wait += kNextGainFrames;
}

void heal_neighbours(TurnGains& gains) {
    const int ep = gains.gear_bonus(GearEffect::gives_neighbours_ep),
              both = gains.gear_bonus(GearEffect::refreshes_neighbours);
    for (int i = 0; ep && i < BtlPlayerMaxGet(gains.app); ++i) {
        if (!gains.is_living_neighbour(i)) continue;
        gains.queue_gain(i, damage_kind::ep, ep);
        gains.wait += kNextGainFrames;
    }
    if (!both) return;
    gains.queue_gain(gains.idx, damage_kind::hp, both);
    gains.queue_gain(gains.idx, damage_kind::ep, both);
    for (int i = 0; i < BtlPlayerMaxGet(gains.app); ++i) {
        if (!gains.is_living_neighbour(i)) continue;
        gains.queue_gain(i, damage_kind::hp, both);
        gains.wait += kNextGainFrames;
        gains.queue_gain(i, damage_kind::ep, both);
        gains.wait += kNextGainFrames;
    }
}

/// Applies equipment that raises random stats of its wearer or of the wearer's neighbours.
void raise_random_stats_by_gear(TurnGains& gains) {
    GameLib& app = gains.app;
    const auto random_steps = [&](GearEffect effect) {
        if (!gains.gear_bonus(effect)) return 0;
        return srnd(app) % 100 < 50 ? kMaxStatChange : kStatStep;
    };
    if (gains.gear_bonus(GearEffect::raised_by_luck) && srnd(app) % 100 <= 19)
        gains.raise_random_stat(gains.idx, gains.gear_bonus(GearEffect::raised_by_luck));
    if (gains.gear_bonus(GearEffect::raised_by_turn))
        gains.raise_random_stat(gains.idx, gains.gear_bonus(GearEffect::raised_by_turn));
    for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
        const int amount = gains.gear_bonus(GearEffect::raises_neighbours) +
                           random_steps(GearEffect::raises_neighbours_by_luck) +
                           random_steps(GearEffect::raises_neighbours_and_self);
        if (!amount) return;
        const bool self =
            i == gains.idx && gains.gear_bonus(GearEffect::raises_neighbours_and_self);
        if (self || gains.is_living_neighbour(i)) gains.raise_random_stat(i, amount);
    }
}

std::int16_t increased(std::int16_t value, std::int64_t more) {
    return static_cast<std::int16_t>(std::min<std::int64_t>(value + more, 32'000));
}

/// Returns `percent` of a value, but at least 1.
std::int64_t percent_at_least_one(int value, int percent) {
    return std::max<std::int64_t>(1, std::int64_t{value} * percent / 100);
}

/// Applies equipment that makes its wearer stronger every turn, for the rest of the battle.
void raise_stats_for_battle(TurnGains& gains) {
    GameLib& app = gains.app;
    const int idx = gains.idx, atk = app.btl_chr_atk[idx], mnd = app.btl_chr_mnd[idx];
    if (const int percent = gains.gear_bonus(GearEffect::mind_grows_by_turn)) {
        app.btl_chr_mnd2[idx] =
            increased(app.btl_chr_mnd2[idx], percent_at_least_one(mnd, percent));
        app.btl_chr_mdef2[idx] =
            increased(app.btl_chr_mdef2[idx], percent_at_least_one(mnd, percent));
    }
    const int percent = gains.gear_bonus(GearEffect::grows_by_deaths);
    for (int i = 0; percent && i < app.btl_chr_max; ++i) {
        if (app.btl_chr_hp_max[i] < 1 || app.btl_chr_hp_write[i] > 0 || app.OtherDeathFlg[i])
            continue;
        app.btl_chr_atk2[idx] =
            increased(app.btl_chr_atk2[idx], percent_at_least_one(atk, percent));
        app.btl_chr_mnd2[idx] =
            increased(app.btl_chr_mnd2[idx], percent_at_least_one(mnd, percent));
        app.OtherDeathFlg[i] = true;
    }
}

void queue_member_gains(TurnGains& gains) {
    GameLib& app = gains.app;
    heal_whole_party(gains, damage_kind::hp, gains.gear_bonus(GearEffect::heals_all_by_turn),
                     gains.gear_bonus(GearEffect::heals_by_turn));
    roll_refill(gains, damage_kind::hp, GearEffect::may_fill_hp);
    roll_refill(gains, damage_kind::ep, GearEffect::may_fill_ep);
    heal_whole_party(gains, damage_kind::ep, gains.gear_bonus(GearEffect::gives_all_ep_by_turn),
                     gains.gear_bonus(GearEffect::gains_ep_by_turn));
    heal_neighbours(gains);
    if (app.btl_chr_flg2[gains.idx] & battler_flag2::revives_next_turn) {
        app.btl_chr_flg2[gains.idx] &= ~battler_flag2::revives_next_turn;
        BtlAllParameterUpSet(app, gains.idx, kStatStep, gains.wait);
        gains.wait += 48;
        gains.any = true;
    }
    raise_random_stats_by_gear(gains);
    raise_stats_for_battle(gains);
}

}  // namespace

bool queue_turn_gains(GameLib& app, int idx) {
    constexpr int kRegeneration = 10, kEnemyRegeneration = 3;
    TurnGains gains{app, idx};
    const bool heals = app.btl_chr_flg3[idx] & battler_flag3::heals_each_turn;
    if (heals &&
        !BtlStatusCounterCtrl(
            app, idx, {counter::heals_by_turn, FlagWord::flags3, battler_flag3::heals_each_turn})) {
        gains.queue_gain(idx, damage_kind::hp, kRegeneration);
        gains.wait += kNextGainFrames;
    }
    BtlStatChgEfeReqFlgReset(app);
    if (IsBtlPlayer(app, idx)) {
        queue_member_gains(gains);
    } else if (IsBtlEnemy(app, idx) &&
               (app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags] &
                enemy_trait::heals)) {
        gains.queue_gain(idx, damage_kind::hp, kEnemyRegeneration);
    }
    BtlStatChgEfeReqFlgReset(app);
    return gains.any;
}

}  // namespace seirinki
