/*
 * Collects the gains of a battler whose turn begins, passing a single record of delay and result
 * through each step. Regeneration from a timed state comes first and applies to either side; after
 * it, party members run through their equipment effects and enemies with the matching trait get a
 * small heal. Requests are filed with the delay reached so far, while lasting growth changes the
 * stored stats at once and doesn't affect the return value.
 */
#include "battle/actions/turn_gifts.h"

#include <algorithm>
#include <cstdint>

#include "battle/actions/changes.h"
#include "battle/actions/counters.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kFirstWait = 12, kNextGift = 20, kChangeWait = 14;

/// What a battler gains at the start of a turn. The gains are queued one after another, with
/// increasing delays (`wait`).
struct Gifts {
    GameLib& app;
    int idx;
    int wait = kFirstWait;
    bool any = false;

    int worn(WornEffect effect) const { return soubi_kouka_chk(app, idx, effect); }

    // Doesn't move `wait`, so consecutive calls share a delay until the caller adds `kNextGift`.
    void give(int to, int kind, int percent) {
        const int most = kind == damage_kind::ep ? app.btl_chr_sp_max[to] : app.btl_chr_hp_max[to];
        BtlDamageReqCtrl(app, to, {.amount = BtlHpCalc(most, percent), .kind = kind, .wait = wait});
        any = true;
    }
    void raise(int who, int amount) {
        const int value = BtlRandomChgStatsGet(app, who, Movable::up);
        if (value != -1) {
            BtlStatusChangeCtrl(app, who, {.value = value, .amount = amount, .wait = wait});
        }
        // Moves on by 14 even if no value could be chosen: raises that start at 12 are followed by
        // the next at 26.
        wait += kChangeWait;
        any = true;
    }
    // Leaves out the wearer itself, which is why callers that also favour the wearer handle it
    // separately. The neighbour must have HP left and stand in an adjoining area.
    bool helps(int friend_idx) const {
        return friend_idx != idx && app.btl_chr_hp_write[friend_idx] > 0 &&
               IsBtlAreaRinsetu(app.btl_chr_area[idx], app.btl_chr_area[friend_idx]);
    }
};

/// Applies equipment that heals all party members by `for_all` percent, and its wearer by an
/// additional `own` percent.
void heal_all(Gifts& gifts, int kind, int for_all, int own) {
    if (for_all + own == 0) return;
    gifts.give(gifts.idx, kind, for_all + own);
    // With `for_all` at 0 the loop is skipped and only the wearer is healed. The wearer's request
    // already contains both shares, so it is passed over here.
    for (int i = 0; for_all && i < BtlPlayerMaxGet(gifts.app); ++i) {
        if (i != gifts.idx) gifts.give(i, kind, for_all);
    }
    gifts.wait += kNextGift;
}

/// Rolls whether a party member's weapon refills its HP or EP.
void refill(Gifts& gifts, int kind, WornEffect effect) {
    GameLib& app = gifts.app;
    // A worn value of 25 lets remainders 0 to 24 through. The roll takes place whether or not the
    // effect is worn.
    if (srnd(app) % 100 >= gifts.worn(effect)) return;
    const int weapon = GetCharaWeaponItemID(app, GetCharaID(app, gifts.idx));
    if (weapon != -1) {
        BtlItemKoukaMesageSet(app, weapon);
        app.statMsgClearFlg = false;
    }
    // A full refill is filed even without a weapon; -1 only suppresses the message.
    gifts.give(gifts.idx, kind, 100);
    gifts.wait += kNextGift;
}

void help_neighbours(Gifts& gifts) {
    const int ep = gifts.worn(WornEffect::gives_neighbours_ep),
              both = gifts.worn(WornEffect::refreshes_neighbours);
    for (int i = 0; ep && i < BtlPlayerMaxGet(gifts.app); ++i) {
        if (!gifts.helps(i)) continue;
        gifts.give(i, damage_kind::ep, ep);
        gifts.wait += kNextGift;
    }
    if (!both) return;
    // The wearer recovers once, outside the loop, however many neighbours there are. Its HP and EP
    // use the same delay as the first neighbour's HP.
    gifts.give(gifts.idx, damage_kind::hp, both);
    gifts.give(gifts.idx, damage_kind::ep, both);
    for (int i = 0; i < BtlPlayerMaxGet(gifts.app); ++i) {
        if (!gifts.helps(i)) continue;
        gifts.give(i, damage_kind::hp, both);
        gifts.wait += kNextGift;
        gifts.give(i, damage_kind::ep, both);
        gifts.wait += kNextGift;
    }
}

/// Applies equipment that raises random stats of its wearer or of the wearer's neighbours.
void raise_values(Gifts& gifts) {
    GameLib& app = gifts.app;
    const auto by_luck = [&](WornEffect effect) {
        if (!gifts.worn(effect)) return 0;
        return srnd(app) % 100 < 50 ? kTopRank : kRank;
    };
    // Remainders 0 to 19 pass, a chance of 20 in 100. Testing the effect first avoids drawing a
    // number when it isn't worn.
    if (gifts.worn(WornEffect::raised_by_luck) && srnd(app) % 100 <= 19)
        gifts.raise(gifts.idx, gifts.worn(WornEffect::raised_by_luck));
    if (gifts.worn(WornEffect::raised_by_turn))
        gifts.raise(gifts.idx, gifts.worn(WornEffect::raised_by_turn));
    for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
        // The lucky parts are rolled again for each member, so two neighbours can be raised by
        // different amounts in one turn.
        const int amount = gifts.worn(WornEffect::raises_neighbours) +
                           by_luck(WornEffect::raises_neighbours_by_luck) +
                           by_luck(WornEffect::raises_neighbours_and_self);
        // Without any of the three effects the sum is 0 on the first pass, and the whole loop can
        // stop.
        if (!amount) return;
        const bool self = i == gifts.idx && gifts.worn(WornEffect::raises_neighbours_and_self);
        if (self || gifts.helps(i)) gifts.raise(i, amount);
    }
}

// The cap keeps the sum within 16 bits: 31,500 plus 800 would be 32,300 and becomes 32,000.
std::int16_t grown(std::int16_t value, std::int64_t more) {
    return static_cast<std::int16_t>(std::min<std::int64_t>(value + more, 32'000));
}

/// Returns `percent` of a value, but at least 1.
std::int64_t share(int value, int percent) {
    // The lower bound keeps small values growing: 4 percent of 20 is cut to 0 and returned as 1.
    return std::max<std::int64_t>(1, std::int64_t{value} * percent / 100);
}

/// Applies equipment that makes its wearer stronger every turn, for the rest of the battle.
void grow_by_turn(Gifts& gifts) {
    GameLib& app = gifts.app;
    // Both stats are read once up front, so the shares stay the same throughout this call, no
    // matter how many defeats are counted.
    const int idx = gifts.idx, atk = app.btl_chr_atk[idx], mnd = app.btl_chr_mnd[idx];
    if (const int percent = gifts.worn(WornEffect::mind_grows_by_turn)) {
        app.btl_chr_mnd2[idx] = grown(app.btl_chr_mnd2[idx], share(mnd, percent));
        app.btl_chr_mdef2[idx] = grown(app.btl_chr_mdef2[idx], share(mnd, percent));
    }
    const int percent = gifts.worn(WornEffect::grows_by_deaths);
    for (int i = 0; percent && i < app.btl_chr_max; ++i) {
        // Skips entries without maximum HP, battlers with HP left and defeats already counted. The
        // flag is shared by all wearers, so each defeat strengthens only the first one to count
        // it.
        if (app.btl_chr_hp_max[i] < 1 || app.btl_chr_hp_write[i] > 0 || app.OtherDeathFlg[i])
            continue;
        app.btl_chr_atk2[idx] = grown(app.btl_chr_atk2[idx], share(atk, percent));
        app.btl_chr_mnd2[idx] = grown(app.btl_chr_mnd2[idx], share(mnd, percent));
        app.OtherDeathFlg[i] = true;
    }
}

void gifts_of_member(Gifts& gifts) {
    GameLib& app = gifts.app;
    heal_all(gifts, damage_kind::hp, gifts.worn(WornEffect::heals_all_by_turn),
             gifts.worn(WornEffect::heals_by_turn));
    refill(gifts, damage_kind::hp, WornEffect::may_fill_hp);
    refill(gifts, damage_kind::ep, WornEffect::may_fill_ep);
    heal_all(gifts, damage_kind::ep, gifts.worn(WornEffect::gives_all_ep_by_turn),
             gifts.worn(WornEffect::gains_ep_by_turn));
    help_neighbours(gifts);
    if (app.btl_chr_flg2[gifts.idx] & mark2::rises_next_turn) {
        // The mark is removed as it is used, so it yields one raise. The 48 added below holds back
        // later gains.
        app.btl_chr_flg2[gifts.idx] &= ~mark2::rises_next_turn;
        BtlAllParameterUpSet(app, gifts.idx, kRank, gifts.wait);
        gifts.wait += 48;
        gifts.any = true;
    }
    raise_values(gifts);
    grow_by_turn(gifts);
}

}  // namespace

bool file_turn_gifts(GameLib& app, int idx) {
    constexpr int kRegeneration = 10, kEnemyRegeneration = 3;
    Gifts gifts{app, idx};
    const bool heals = app.btl_chr_flg3[idx] & mark3::heals_by_turn;
    // The counter runs only while the mark is set, and a true result means no heal this turn.
    if (heals && !BtlStatusCounterCtrl(
                     app, idx, {counter::heals_by_turn, Word::marks3, mark3::heals_by_turn})) {
        gifts.give(idx, damage_kind::hp, kRegeneration);
        gifts.wait += kNextGift;
    }
    BtlStatChgEfeReqFlgReset(app);
    if (IsBtlPlayer(app, idx)) {
        gifts_of_member(gifts);
    } else if (IsBtlEnemy(app, idx) &&
               (app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags] &
                enemy_trait::heals)) {
        gifts.give(idx, damage_kind::hp, kEnemyRegeneration);
    }
    BtlStatChgEfeReqFlgReset(app);
    return gifts.any;
}

}  // namespace seirinki
