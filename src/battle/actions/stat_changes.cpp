#include "battle/actions/stat_changes.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/counters.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {

const int kChangeCounters[changing::count] = {counter::agl, counter::atk, counter::def,
                                              counter::mnd, counter::mdef};

namespace {

using Change = Array<std::int16_t, 15> GameLib::*;
constexpr Change kChanges[changing::count] = {&GameLib::btl_chr_add_agl, &GameLib::btl_chr_add_str,
                                              &GameLib::btl_chr_add_def, &GameLib::btl_chr_add_mnd,
                                              &GameLib::btl_chr_add_mdef};
constexpr Change kLasting[changing::count] = {
    &GameLib::btl_chr_add_agl2, &GameLib::btl_chr_add_str2, &GameLib::btl_chr_add_def2,
    &GameLib::btl_chr_add_mnd2, &GameLib::btl_chr_add_mdef2};
/// The number of stats that random changes can affect (all but MDEF), and the maximum number of
/// attempts to pick one.
constexpr int kDrawn = 4, kTries = 101;
constexpr int kNextWait = 14;  ///< frames between two stat changes

/// Returns the effective change of a stat, in percent. The change of MND is added to that of MDEF,
/// up to a total of 30 %.
int felt_change(const GameLib& app, int idx, int value) {
    const int own = change_of(app, idx, value);
    if (value != changing::mdef) return own;
    return std::clamp(own + change_of(app, idx, changing::mnd), -kTopRank, +kTopRank);
}

int worn_by_actor(GameLib& app, WornEffect effect) {
    return soubi_kouka_chk(app, acting_battler(app), effect);
}

bool refuses(GameLib& app, int idx, const StatChange& change) {
    const bool lowers = change.amount < 0;
    if (lowers && IsStatusNonDown(app, idx)) return true;
    if (is_summoned(app, idx) || is_metal(app, idx)) return true;
    if (app.atk_kaihi_flg || app.btl_kouka_mukou[idx]) return true;
    const bool energy = app.btl_com_dat == command::energy_skill;
    if (energy && (app.btl_chr_flg3[idx] & mark3::no_energy)) return true;
    const bool defence = change.value == changing::def || change.value == changing::mdef;
    return lowers && defence && soubi_kouka_chk(app, idx, WornEffect::holds_defences);
}

/// Prolongs a stat change if the acting battler's equipment has this effect.
void lengthen_change(GameLib& app, StatChange& change) {
    if (change.end == kForGood) return;
    const bool lowers = change.amount < 0;
    const int more =
        worn_by_actor(app, lowers ? WornEffect::longer_harm : WornEffect::longer_raises);
    change.start += lowers ? more : change.start * more / 100;
    change.end += lowers ? more : change.end * more / 100;
}

/// Limits the duration of a lowered stat to 4 turns for enemies in boss battles.
void shorten_for_bosses(GameLib& app, int idx, int counter) {
    constexpr std::int8_t kMost = 4;
    if (app.normalBtlMode || !IsBtlEnemy(app, idx)) return;
    auto& start = app.btl_stat_chk_start_cnt[idx][counter];
    auto& end = app.btl_stat_chk_max_cnt[idx][counter];
    start = std::min(start, kMost);
    end = std::min(end, kMost);
}

/// Shows the effect for raised or lowered stats, once per battler until `BtlStatChgEfeReqFlgReset`
/// is called.
void show_change(GameLib& app, int idx, bool lowers, int wait) {
    constexpr int kRises = 493, kFalls = kEffectWeakened, kAfterSurprise = 90;
    bool& shown = app.btl_stat_chg_efe_req_flg[idx][lowers];
    if (shown || (lowers && is_as_good_as_fallen(app, idx))) return;
    show_on_battler(app, lowers ? kFalls : kRises, idx,
                    {.wait = app.sensei_msg_wait > 0 ? kAfterSurprise : wait});
    shown = true;
}

/// Changes a stat and starts its counter. Sets `change.amount` to the amount by which the stat has
/// actually changed.
void apply_change(GameLib& app, int idx, StatChange& change, int wait) {
    const bool lowers = change.amount < 0;
    const int now = change_of(app, idx, change.value);
    const int then = lowers ? std::max(now + change.amount, -kTopRank)
                            : std::min(now + change.amount, +kTopRank);
    change.amount = then - now;
    if (lowers ? change.amount >= 0 : change.amount <= 0) return;
    set_change(app, idx, change.value, then);
    app.attack_hit_flg = true;
    const int counter = kChangeCounters[change.value];
    BtlStatusCounterSet(app, idx, counter, change.start, change.end);
    if (lowers && then < 0) shorten_for_bosses(app, idx, counter);
    if (lowers || change.shows) show_change(app, idx, lowers, wait);
}

}  // namespace

int change_of(const GameLib& app, int idx, int value) { return (app.*kChanges[value])[idx]; }

int rank_of(const GameLib& app, int idx, int value) {
    return felt_change(app, idx, value) + (app.*kLasting[value])[idx];
}

int change_bits(int value) {
    return GDAT::stat_up_flg_list[value] | GDAT::stat_down_flg_list[value];
}

void set_change(GameLib& app, int idx, int value, int percent) {
    (app.*kChanges[value])[idx] = static_cast<std::int16_t>(percent);
    int& status = app.btl_chr_stat[idx];
    status &= ~change_bits(value);
    if (percent > 0) status |= GDAT::stat_up_flg_list[value];
    if (percent < 0) status |= GDAT::stat_down_flg_list[value];
}

void reset_changes(GameLib& app, int idx, int bits) {
    for (int value = 0; value < changing::count; ++value) {
        if (bits & change_bits(value)) (app.*kChanges[value])[idx] = 0;
    }
}

bool IsStatusNonDown(GameLib& app, int idx) {
    if (!IsBtlPlayer(app, idx)) return false;
    return soubi_kouka_chk(app, idx, WornEffect::never_lowered) ||
           srnd(app) % 100 < soubi_kouka_chk(app, idx, WornEffect::keeps_values);
}

bool BtlStatusChangeCtrl(GameLib& app, int idx, const StatChange& asked) {
    constexpr int kAfterDamage = 20, kShown = 28, kMarks = 11;
    StatChange change = asked;
    const int wait = change.wait + (app.isBtlDamageReq ? kAfterDamage : 0);
    app.attack_hit_flg = false;
    if (!refuses(app, idx, change)) {
        if (change.amount < 0 && soubi_kouka_chk(app, idx, WornEffect::reverses_lowering)) {
            change.amount = -change.amount;
        }
        lengthen_change(app, change);
        const bool raises = change.amount > 0;
        apply_change(app, idx, change, wait);
        if (app.attack_hit_flg && change.shows) {
            const int kind = kMarks + change.value + (raises ? 0 : changing::count);
            BtlDamageReqCtrl(app, idx, {.kind = kind, .time = kShown, .wait = wait});
        }
        if (raises && change.value == changing::mnd && change.amount > 0 &&
            app.btl_chr_add_mnd[idx] == kTopRank &&
            soubi_kouka_chk(app, idx, WornEffect::quick_at_top_mnd)) {
            give_quick_turn(app, idx);
        }
        if (app.attack_hit_flg) return change.shows;
        if (raises) return false;
    }
    if (asked.amount > 0 || !change.shows || !change.shows_miss) return false;
    MissDrawRequest(app, idx, wait);
    return true;
}

void BtlAllParameterUpSet(GameLib& app, int idx, int amount, int wait) {
    for (int value = 0; value < kDrawn; ++value) {
        BtlStatusChangeCtrl(app, idx,
                            {.value = value, .amount = amount, .wait = wait + value * kNextWait});
    }
}

int BtlAllParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait, bool shows_miss,
                           bool shows) {
    if (srnd(app) % 100 >= chance) return 0;
    int shown = 0;
    for (int value = 0; value < (shows ? kDrawn : 1); ++value) {
        shown += BtlStatusChangeCtrl(app, idx,
                                     {.value = value,
                                      .amount = -amount,
                                      .wait = wait + shown * kNextWait,
                                      .shows = shows,
                                      .shows_miss = shows_miss});
    }
    if (shows) app.attack_hit_flg = true;
    return shown;
}

void BtlRandParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                             bool shows_miss) {
    if (srnd(app) % 100 >= chance) return;
    BtlStatusChangeCtrl(
        app, idx,
        {.value = srnd(app) % kDrawn, .amount = amount, .wait = wait, .shows_miss = shows_miss});
    app.attack_hit_flg = true;
}

void BtlAllParameterRanUpSet(GameLib& app, int idx, int wait) {
    int amounts[kDrawn];
    for (int& amount : amounts) {
        amount = 0;
        if (srnd(app) % 100 > 65) continue;
        const bool one_rank = srnd(app) % 100 < 50 && !worn_by_actor(app, WornEffect::raises_more);
        amount = one_rank ? kRank : kTopRank;
    }
    for (int value = 0; value < kDrawn; ++value) {
        if (!amounts[value]) continue;
        BtlStatusChangeCtrl(app, idx, {.value = value, .amount = amounts[value], .wait = wait});
        wait += kNextWait;
    }
}

void BtlAllParameterRanDownSet(GameLib& app, int idx, int wait) {
    int amounts[kDrawn];
    for (int& amount : amounts) {
        const bool one_rank = srnd(app) % 100 < 50 && !worn_by_actor(app, WornEffect::lowers_more);
        amount = one_rank ? -kRank : -kTopRank;
    }
    for (int value = 0; value < kDrawn; ++value, wait += kNextWait) {
        BtlStatusChangeCtrl(app, idx, {.value = value, .amount = amounts[value], .wait = wait});
    }
}

int BtlRandomChgStatsGet(GameLib& app, int idx, Movable how) {
    const bool lowers = how == Movable::down;
    const auto is_movable = [&](int value) {
        const int now = change_of(app, idx, value);
        return lowers ? now > -kTopRank : now < kTopRank;
    };
    const auto is_free = [&](int value) {
        return is_movable(value) && (how != Movable::up_this_turn || !app.turn_stat_up_flg[value]);
    };
    bool any = false;
    for (int value = 0; value < kDrawn; ++value) any |= is_movable(value);
    for (int i = 0; any && i < kTries; ++i) {
        const int value = srnd(app) % kDrawn;
        if (is_free(value)) return value;
    }
    return -1;
}

int GetStatusUpAllNum(const GameLib& app, int idx, bool by_rank) {
    int count = 0;
    for (int value = 0; value < changing::count; ++value) {
        const int now = felt_change(app, idx, value);
        count += (now > 0) + (by_rank && now == kTopRank);
    }
    return count;
}

int GetStatusDownAllNum(const GameLib& app, int idx, bool by_rank) {
    int count = 0;
    for (int value = 0; value < changing::count; ++value) {
        const int now = felt_change(app, idx, value);
        count += (now < 0) + (by_rank && now == -kTopRank);
    }
    return count;
}

bool IsStatusAllRankChk(const GameLib& app, int idx) {
    return GetStatusUpAllNum(app, idx, true) == 2 * changing::count;
}

bool StatusDownMaxChk(const GameLib& app, int idx) {
    for (int value = 0; value < changing::count; ++value) {
        const int now = change_of(app, idx, value);
        if (now < 0 && now > -kTopRank) return true;
    }
    return false;
}

bool IsBtlAllStatusDown(const GameLib& app, int idx) {
    for (int value = 0; value < changing::count; ++value) {
        if (!(app.btl_chr_stat[idx] & GDAT::stat_down_flg_list[value])) return false;
        if (value != changing::mdef && change_of(app, idx, value) != -kTopRank) return false;
    }
    return true;
}

void BtlBadStatusClear(GameLib& app, int idx) {
    for (int value = 0; value < changing::count; ++value) {
        if (change_of(app, idx, value) < 0) (app.*kChanges[value])[idx] = 0;
        app.btl_chr_stat[idx] &= ~GDAT::stat_down_flg_list[value];
    }
}

void BtlStatUpDelete(GameLib& app, int idx) {
    for (int value = 0; value < kDrawn; ++value) {
        const int up = GDAT::stat_up_flg_list[value];
        if (!(app.btl_chr_stat[idx] & up)) continue;
        app.btl_chr_stat[idx] &= ~up;
        reset_changes(app, idx, up);
        BtlStatusCounterSet(app, idx, kChangeCounters[value], 0, 0);
    }
}

}  // namespace seirinki
