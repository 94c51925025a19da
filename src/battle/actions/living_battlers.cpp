/*
 * Counts battlers by group and condition, and tells whether a single one is alive or out of
 * control. The functions only read app, where both sides share the same arrays: the party has the
 * indexes below btl_ply_max, the enemies those from there up to btl_chr_max.
 */
#include "battle/actions/living_battlers.h"

#include "battle/flow/battlers.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {

int BtlLivingCountGet(const GameLib& app, BattlerGroup group) {
    const bool enemies =
        group == BattlerGroup::enemies || group == BattlerGroup::unsummoned_enemies;
    const int first = enemies ? app.btl_ply_max : 0,
              end = enemies ? app.btl_chr_max : app.btl_ply_max;
    // The two flags filter independently: `members` gives false and true, `summoned` true and
    // false, `party` true for both.
    const bool includes_summoned =
        group != BattlerGroup::members && group != BattlerGroup::unsummoned_enemies;
    const bool includes_others = group != BattlerGroup::summoned;
    int count = 0;
    for (int idx = first; idx < end; ++idx) {
        const bool is_included = is_summoned(app, idx) ? includes_summoned : includes_others;
        count += is_included && IsBtlAliveChr(app, idx);
    }
    return count;
}

int BtlPlyHitogataCountGet(const GameLib& app) {
    int count = 0;
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        count += app.btl_chr_hp_write[idx] > 0 && is_summoned(app, idx);
    }
    return count;
}

// Goes by HP alone, so an isolated member with 0 HP counts as dead here but as alive in
// IsBtlAliveChr.
int BtlChrDeadCountGet(const GameLib& app) {
    int count = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) count += app.btl_chr_hp[idx] < 1;
    return count;
}

int BtlPlyStatusRockCountGet(const GameLib& app) {
    int count = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        const bool is_petrified =
            (app.btl_chr_stat[idx] & ailment::petrified) && app.btl_chr_hp[idx] > 0;
        // A member that is both petrified and isolated adds 1, not 2. Isolation counts whatever
        // the HP.
        count += is_petrified || is_isolated(app, idx);
    }
    return count;
}

bool is_isolated(const GameLib& app, int idx) {
    return app.btl_chr_flg3[idx] & battler_flag3::isolated;
}

bool IsBtlAliveChr(const GameLib& app, int idx) {
    return app.btl_chr_hp[idx] > 0 || is_isolated(app, idx);
}

bool IsBtlBerserkerMode(const GameLib& app, int idx) {
    constexpr int kRampage = ailment::rampage | ailment::severe_rampage;
    if (app.btl_chr_flg2[idx] & battler_flag2::berserk) return true;
    // The ailment alone isn't enough: the battler's entry in BtlBousouIgnoreFlg must be set too.
    if ((app.btl_chr_stat[idx] & kRampage) && app.BtlBousouIgnoreFlg[idx]) return true;
    return app.konran_bousou_flg;
}

}  // namespace seirinki
