#include "battle/actions/changes.h"

#include <algorithm>

#include "battle/battler_marks.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

void BtlChangeParameterClear(GameLib& app, int idx, bool keeps_some) {
    constexpr int kKept = mark::revival_ready;
    constexpr int kKept2 = mark2::counter_on_death | mark2::rapid | mark2::large | mark2::summoned |
                           mark2::metal_like | mark2::blast_on_death;
    constexpr int kKept3 = mark3::revival_armed | mark3::reraise;
    app.btl_chr_flg[idx] &= keeps_some ? kKept : 0;
    app.btl_chr_flg2[idx] &= keeps_some ? kKept2 : 0;
    app.btl_chr_flg3[idx] &= keeps_some ? kKept3 : 0;
    app.btl_chr_stat[idx] = 0;

    for (auto* values : {&app.btl_chr_add_str,   &app.btl_chr_add_def,   &app.btl_chr_add_agl,
                         &app.btl_chr_add_mnd,   &app.btl_chr_add_mdef,  &app.btl_chr_add_str2,
                         &app.btl_chr_add_def2,  &app.btl_chr_add_agl2,  &app.btl_chr_add_mnd2,
                         &app.btl_chr_add_mdef2, &app.btl_chr_atk2,      &app.btl_chr_def2,
                         &app.btl_chr_mnd2,      &app.btl_chr_mdef2,     &app.btl_chr_agl2,
                         &app.btl_chr_atk3,      &app.btl_chr_def3,      &app.btl_chr_mnd3,
                         &app.btl_chr_mdef3,     &app.btl_chr_agl3,      &app.btl_chr_atk_keep2,
                         &app.btl_chr_def_keep2, &app.btl_chr_mnd_keep2, &app.btl_chr_mdef_keep2,
                         &app.btl_chr_agl_keep2, &app.paraDownSum}) {
        (*values)[idx] = 0;
    }
    app.btl_chr_atk[idx] = app.btl_chr_atk_keep[idx];
    app.btl_chr_def[idx] = app.btl_chr_def_keep[idx];
    app.btl_chr_mnd[idx] = app.btl_chr_mnd_keep[idx];
    app.btl_chr_mdef[idx] = app.btl_chr_mdef_keep[idx];
    app.btl_chr_agl[idx] = app.btl_chr_agl_keep[idx];
    app.AtkPerUpValue[idx] = app.HpTurnDamNum[idx] = 0;

    app.btl_chr_alpha[idx] = 100;
    app.btl_chr_alpha_now[idx] = 1;
    app.btl_chr_stat_counter[idx] = app.btl_stat_chk_start_cnt[idx] =
        app.btl_stat_chk_max_cnt[idx] = {};
    app.btl_ijou_huyo_chk[idx] = {};
}

void BtlStatChgEfeReqFlgReset(GameLib& app) { app.btl_stat_chg_efe_req_flg = {}; }

void BtlBpAdd(GameLib& app, int idx, int add) {
    constexpr int kFull = 42, kSpiritCircle = 20;  // the formation that doubles gains
    const int character = GetCharaID(app, idx);
    if (character < 0) return;
    if (add > 0 && app.player_max >= kCharacters && app.btl_jinkei_type == kSpiritCircle) {
        add += add * jinkei_kouka_up_chk(app, idx, 100) / 100;
    }
    const Place gauge = place::break_gauge[character];
    set(app, gauge, std::clamp(get(app, gauge) + add, 0, kFull));
    app.btl_chr_bp_gauge_write[idx] = get(app, gauge);
}

}  // namespace seirinki
