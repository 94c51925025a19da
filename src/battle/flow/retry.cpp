/*
 * Rewinds the game to the start of a battle by copying between live fields and `mem_` fields of
 * `app`. `BtlRetryInit` has to run first, because `BtlRetry` copies back whatever these fields
 * hold. `BtlRetry` leaves them unchanged, so one snapshot serves repeated attempts. The party's
 * order has separate backup arrays, which neither function touches.
 */
#include "battle/flow/retry.h"

#include <algorithm>
#include <array>

#include "battle/flow/battlers.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Restores all saved values from before the battle, except for which tutorials the player has
/// seen, so that these aren't shown again.
void restore_saved_values(GameLib& app) {
    // Read these before the two assignments below, which overwrite the current values.
    std::array<int, saved::tutorials_seen.count> seen_tutorials{};
    for (int i = 0; i < saved::tutorials_seen.count; ++i)
        seen_tutorials[i] = get(app, saved::tutorials_seen[i]);
    app.scr_flg = app.mem_flg_btl;
    app.scr_hensu = app.mem_hensu_btl;
    for (int i = 0; i < saved::tutorials_seen.count; ++i)
        set(app, saved::tutorials_seen[i], seen_tutorials[i]);
}

}  // namespace

void PartyDataBackup(GameLib& app) {
    for (int i = 0; i < kPartyBattlers; ++i) {
        app.HenPlayer_back[i] = static_cast<std::int16_t>(get(app, saved::line_up[i]));
        app.HenTairetu_back[i] = static_cast<std::int16_t>(get(app, saved::party_slots[i]));
    }
}

void PartyDataRestore(GameLib& app) {
    for (int i = 0; i < kPartyBattlers; ++i) {
        set(app, saved::line_up[i], app.HenPlayer_back[i]);
        set(app, saved::party_slots[i], app.HenTairetu_back[i]);
    }
}

void BtlRetryInit(GameLib& app) {
    app.mem_flg_btl = app.scr_flg;
    app.mem_hensu_btl = app.scr_hensu;
    app.mem_scr_btl_field = app.scr_btl_field;
    // Only the count is kept, so a retry can lower it but not raise it: with 3 saved, 5 becomes 3,
    // but 2 stays 2.
    app.mem_news_btl = app.sys->story_notify_cnt;
    app.btl_retry_flg = 0;
}

void BtlRetry(GameLib& app) {
    restore_saved_values(app);
    app.scr_btl_field = app.mem_scr_btl_field;
    // Discard the story notices from the lost battle.
    app.sys->story_notify_cnt = std::min(app.sys->story_notify_cnt, app.mem_news_btl);
    // Either this flag or `mayose_btl_retry_flg` lets `start_first_turn` continue without waiting
    // for the opening banner.
    app.btl_retry_flg = 1;
    if (app.mayose_btl_flg) {
        app.btl_auto_flg = app.btl_auto_flg_keep = false;
        app.mayose_btl_retry_flg = true;
        app.mayose_btl_chk_keep = app.mayose_btl_chk;
    }
    for (int idx = 0; idx < app.btl_ply_max; ++idx)
        app.btl_chr_flg2[idx] &= ~battler_flag2::summoned;
    bgm_stop(app);
    // `leave_battle` uses the same phase to continue a chain, but also sets
    // `btl_mayose_next_btl_flg`.
    app.gamPha = kPhaseBattleRetry;
}

bool IsNoRestartBtl(const GameLib& app) { return is_practice_battle(app); }

}  // namespace seirinki
