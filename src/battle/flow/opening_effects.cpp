#include "battle/flow/opening_effects.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/ailments.h"
#include "battle/actions/changes.h"
#include "battle/actions/counters.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/standing_effects.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "common/random.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstWait = 35, kChangeFrames = 14, kAllFrames = 60;

/// A member, and the frame at which the member's next stat change is shown.
struct Member {
    GameLib& app;
    int idx;
    int wait = kFirstWait;

    int worn(WornEffect effect, int mode = 0) const {
        return soubi_kouka_chk(app, idx, effect, mode);
    }

    /// Raises a stat, unless it is already at its maximum.
    void raise(int value, int amount, int turns = 5) {
        if (!amount || change_of(app, idx, value) >= kTopRank) return;
        BtlStatusChangeCtrl(
            app, idx,
            {.value = value, .amount = amount, .wait = wait, .start = turns, .end = turns});
        wait += kChangeFrames;
    }
};

void move_value(std::int16_t& from, std::int16_t& to, int amount) {
    from = static_cast<std::int16_t>(from - amount);
    to = static_cast<std::int16_t>(to + amount);
}

void ready_revival(Member& member) {
    GameLib& app = member.app;
    for (const WornEffect effect : {WornEffect::rises_once, WornEffect::rises_once_with_ep}) {
        const int hp = member.worn(effect);
        if (!hp) continue;
        app.btl_chr_flg[member.idx] |= mark::revival_ready;
        app.btl_chr_rerays_value[member.idx] = hp;
        if (effect == WornEffect::rises_once_with_ep) app.mp_rereize_flg = true;
    }
}

void ready_mirrors(Member& member) {
    if (!member.worn(WornEffect::starts_with_mirrors)) return;
    member.app.btl_chr_flg[member.idx] |= mark::reflects_energy | mark::reflects_blow;
    BtlStatusCounterSet(member.app, member.idx, counter::guard, kForGood, kForGood);
}

void come_early(Member& member) {
    GameLib& app = member.app;
    int& counter = app.btl_act_que_time_cnt[member.idx];
    if (member.worn(WornEffect::acts_first, 1)) {
        counter = 0;
        return;
    }
    const int percent = member.worn(WornEffect::starts_sooner);
    if (percent <= 0) return;
    counter -= percent * turn_length(app) / 100;
    if (!get(app, place::option_battle_effects)) return;
    show_on_battler(app, kEffectSooner, member.idx,
                    {.wait = member.wait, .silent = app.kasokuEfeReqFlg});
    app.kasokuEfeReqFlg = true;
    member.wait += 12;
}

/// Converts a percentage of both defence stats into attack.
void trade_defence(Member& member, int percent) {
    GameLib& app = member.app;
    const int i = member.idx;
    if (!percent) return;
    move_value(app.btl_chr_def[i], app.btl_chr_atk[i], some_of(app.btl_chr_def[i], percent));
    move_value(app.btl_chr_mdef[i], app.btl_chr_atk[i], some_of(app.btl_chr_mdef[i], percent));
}

/// Applies equipment that gives strength but costs HP.
void trade_hp(Member& member) {
    constexpr int kLeft = 4;
    GameLib& app = member.app;
    const int i = member.idx;
    if (member.worn(WornEffect::frail)) {
        app.btl_chr_hp[i] = app.btl_chr_hp_write[i] = std::min(app.btl_chr_hp[i], kLeft);
    }
    const int percent = member.worn(WornEffect::starts_paying_hp_for_raises);
    if (!percent) return;
    const int most = app.btl_chr_hp_max[i];
    BtlDamageReqCtrl(app, i,
                     {.amount = -std::abs(BtlHpCalc(most, percent) - most),
                      .kind = damage_kind::returned,
                      .wait = member.wait});
    BtlAllParameterUpSet(app, i, kRank, member.wait);
    app.BtlInitKoukaDamFlg = true;
    member.wait += kAllFrames;
}

void raise_values(Member& member) {
    const int all = member.worn(WornEffect::starts_with_all);
    if (all) {
        BtlAllParameterUpSet(member.app, member.idx, all, member.wait);
        member.wait += kAllFrames;
        return;
    }
    member.raise(changing::agl, member.worn(WornEffect::starts_with_agl));
    member.raise(changing::atk, member.worn(WornEffect::starts_with_atk));
    member.raise(changing::atk, member.worn(WornEffect::starts_with_long_atk), 10);
    member.raise(changing::def, member.worn(WornEffect::starts_with_defences), kForGood);
    member.raise(changing::mdef, member.worn(WornEffect::starts_with_defences), kForGood);
    member.raise(changing::atk, member.worn(WornEffect::starts_with_atk_and_mnd), kForGood);
    member.raise(changing::mnd, member.worn(WornEffect::starts_with_atk_and_mnd), kForGood);
    trade_defence(member, member.worn(WornEffect::starts_with_def_as_atk));
    member.raise(changing::mnd, member.worn(WornEffect::starts_with_mnd));
    trade_hp(member);
}

void raise_neighbours(Member& member) {
    GameLib& app = member.app;
    const int amount = member.worn(WornEffect::starts_cheering);
    for (int near = 0; amount && near < BtlPlayerMaxGet(app); ++near) {
        if (!IsBtlAreaRinsetu(app.btl_chr_area[member.idx], app.btl_chr_area[near])) continue;
        Member other{app, near, member.wait};
        other.raise(changing::atk, amount);
        other.raise(changing::mnd, amount);
        member.wait = other.wait;
    }
}

void raise_by_luck(Member& member) {
    const int ranks = member.worn(WornEffect::starts_with_lucky_raises);
    for (int i = 0; ranks && i < 2; ++i) {
        const int value = BtlRandomChgStatsGet(member.app, member.idx, Movable::up);
        if (value < 0) return;
        BtlStatusChangeCtrl(member.app, member.idx,
                            {.value = value, .amount = kRank * ranks, .wait = member.wait});
        member.wait += kChangeFrames;
    }
}

/// Applies equipment that weakens the enemies. Each effect starts a little later than the previous
/// one.
void weaken_at_start(Member& member) {
    constexpr int kApart = 12;
    struct Weakening {
        WornEffect effect;
        int value;
    };
    constexpr Weakening kWeakenings[] = {{WornEffect::starts_lowering_atk, changing::atk},
                                         {WornEffect::starts_lowering_def, changing::def},
                                         {WornEffect::starts_lowering_mnd, changing::mnd}};
    GameLib& app = member.app;
    const auto lower = [&](int enemy, int value, int amount) {
        if (app.btl_chr_hp[enemy] < 1) return;
        BtlStatusChangeCtrl(
            app, enemy,
            {.value = value, .amount = -amount, .wait = member.wait, .shows_miss = false});
    };
    for (const auto [effect, value] : kWeakenings) {
        const int amount = member.worn(effect);
        for (int enemy = app.btl_ply_max; amount && enemy < app.btl_chr_max; ++enemy) {
            lower(enemy, value, amount);
            member.wait += kApart;
        }
    }
    if (!member.worn(WornEffect::starts_lowering_agl)) return;
    for (int enemy = app.btl_ply_max; enemy < app.btl_chr_max; ++enemy) {
        if (srnd(app) % 100 > 49) continue;
        lower(enemy, changing::agl, kRank);
        member.wait += kApart;
    }
}

void apply_gear(GameLib& app, int idx) {
    BtlJyouchuuKoukaChk(app, idx, true);
    Member member{app, idx};
    ready_revival(member);
    ready_mirrors(member);
    come_early(member);
    raise_values(member);
    if (const int amount = member.worn(WornEffect::starts_lowered)) {
        BtlAllParameterDownSet(app, idx, amount, 100, member.wait, false, true);
        member.wait += kAllFrames;
    }
    if (member.worn(WornEffect::stays_marked)) {
        mark_for_good(app, idx);
        member.wait += kChangeFrames;
    }
    raise_neighbours(member);
    raise_by_luck(member);
    weaken_at_start(member);
    if (member.worn(WornEffect::hero_starts_with_two_actions))
        app.soubi_first_turn_act_two_flg = true;
    if (const int gauge = member.worn(WornEffect::starts_with_gauge)) BtlBpAdd(app, idx, gauge);
    const bool front = app.btl_chr_area[idx] < kPartyColumns;
    if (front && member.worn(WornEffect::shields_rows_behind)) app.ForwardSoubiFlg = true;
}

/// Applies equipment that transfers a percentage of every enemy's stats to the wearer.
void take_strength(GameLib& app, int idx) {
    const int percent = soubi_kouka_chk(app, idx, WornEffect::takes_strength);
    for (int e = app.btl_ply_max; percent && e < app.btl_chr_max; ++e) {
        move_value(app.btl_chr_atk3[e], app.btl_chr_atk3[idx],
                   some_of(app.btl_chr_atk[e], percent));
        if (app.btl_chr_def[e] >= 0) {
            move_value(app.btl_chr_def3[e], app.btl_chr_def3[idx],
                       some_of(app.btl_chr_def[e], percent));
        }
        move_value(app.btl_chr_mnd3[e], app.btl_chr_mnd3[idx],
                   some_of(app.btl_chr_mnd[e], percent));
        move_value(app.btl_chr_mdef3[e], app.btl_chr_mdef3[idx],
                   some_of(app.btl_chr_mdef[e], percent));
        move_value(app.btl_chr_agl3[e], app.btl_chr_agl3[idx],
                   some_of(app.btl_chr_agl[e], percent));
    }
}

bool looks_weak(const GameLib& app, int idx) {
    const int hp = app.btl_chr_hp[idx];
    return (app.btl_chr_stat[idx] & ailment::weak_pose) ||
           (hp > 0 && hp < app.btl_chr_hp_max[idx] / 5);
}

void show_weakness(GameLib& app) {
    constexpr int kWeak = 7;
    const BattleStage& stage = app.sys->stage;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (looks_weak(app, idx)) stage.animate_party(app, idx, kWeak);
    }
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (looks_weak(app, idx)) stage.animate_enemy(app, idx - app.btl_ply_max, kWeak);
    }
}

/// Paralyses a random battler of the party at the start, which is the price of the formation
/// `energy_line`.
void pay_for_formation(GameLib& app) {
    if (app.player_max < kPartyBattlers || Formation{app.btl_jinkei_type} != Formation::energy_line)
        return;
    const int idx = BtlRandomChrGet(app, false);
    if (idx >= 0) BtlBadStatusSet(app, idx, ailment_no::paralysis, {.wait = kFirstWait});
}

}  // namespace

void PhaBtlInitKoukaChk(GameLib& app) {
    const bool first = !app.btl_mayose_next_btl_flg;
    app.soubi_first_turn_act_two_flg = false;
    BtlStatChgEfeReqFlgReset(app);
    const int members = BtlPlayerMaxGet(app);
    for (int idx = 0; first && idx < members; ++idx) apply_gear(app, idx);
    for (int idx = 0; idx < members; ++idx) take_strength(app, idx);
    if (first) pay_for_formation(app);
    JinkeiParaChangeSet(app, -1);
    BtlStatChgEfeReqFlgReset(app);
    show_weakness(app);
}

}  // namespace seirinki
