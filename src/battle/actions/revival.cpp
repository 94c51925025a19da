#include "battle/actions/revival.h"

#include <algorithm>

#include "battle/actions/poses.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/standing_effects.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "data/tables/skills.h"
#include "party/formations.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

int revived_hp(const GameLib& app, int idx, int percent, int fixed) {
    const int most = app.btl_chr_hp_max[idx];
    if (soubi_kouka_chk(app, idx, WornEffect::frail)) return kFrailHp;
    if (percent < 1) return std::clamp(fixed, 1, std::max(1, most));
    const int own = soubi_kouka_chk(app, idx, WornEffect::rises_with_hp);
    return std::max(1, BtlHpCalc(most, std::min(100, own ? own : percent)));
}

/// Clears all states of a dead battler, except the flags for prepared revivals and explosions,
/// metal bodies, companions and enemy variants.
void keep_marks(GameLib& app, int idx) {
    app.btl_chr_flg[idx] &= mark::revival_ready;
    app.btl_chr_flg2[idx] &=
        mark2::blast_on_death | mark2::metal_like | mark2::summoned | mark2::large | mark2::rapid;
    app.btl_chr_flg3[idx] &= mark3::revival_armed | mark3::reraise;
    app.btl_chr_stat[idx] = 0;
}

void welcome_member(GameLib& app, int idx) {
    --app.btl_ply_death;
    app.sys->stage.stop_party(app, idx, party_motion::damage);
    app.sys->stage.stop_party(app, idx, party_motion::death);
    const int percent = soubi_kouka_chk(app, idx, WornEffect::rises_once_with_ep);
    if (percent && app.mp_rereize_flg) {
        app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] =
            BtlHpCalc(app.btl_chr_sp_max[idx], percent);
    }
    BtlJyouchuuKoukaChk(app, idx, false);
    BtlChrStatusMotionChk(app, idx);
}

void welcome_enemy(GameLib& app, int idx) {
    const int number = idx - app.btl_ply_max;
    const auto& row = app.monster_dat_tbl[number];
    app.btl_chr_vector[idx] = 0;
    ++app.btl_emy_max;
    app.btl_chr_death_turn[number] = 0;
    app.btl_emy_zoku[number] = static_cast<std::int8_t>(row[enemy_row::element]);
    if (app.btl_chr_area[idx] >= 0) {
        BtlEmyAreaDataSet(app, app.btl_chr_area[idx], idx, app.btl_chr_size[idx]);
    }
    app.btl_emy_ev_cnt[number] = {};
    app.btl_emy_ev_chk[number] = {};
    app.btl_emy_act_keep[number] = {};
    if (row[enemy_row::flags] & enemy_trait::acts_twice) {
        app.btl_chr_flg2[idx] |= mark2::two_actions;
    }
    turn_forward(app, idx);
    app.sys->stage.rise(app, idx, 0);
    app.sys->stage.animate_enemy(app, number, enemy_motion::reset);
}

}  // namespace

int BtlRevivalSet(GameLib& app, int idx, int percent, int fixed) {
    if (app.btl_chr_flg3[idx] & mark3::isolated) return 0;  // isolated, but not dead
    const bool stays_out =
        (app.btl_chr_flg2[idx] & mark2::revives_fully) && (app.btl_chr_stat[idx] & ailment::rock);
    keep_marks(app, idx);
    app.btl_act_que_time_cnt[idx] = turn_length(app);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = revived_hp(app, idx, percent, fixed);
    const int queued = app.btl_chr_max - app.btl_chr_death;
    --app.btl_chr_death;
    if (!stays_out && is_battler(queued)) {
        app.btl_act_que_tbl[queued] = static_cast<std::int16_t>(idx);
    }
    if (IsBtlChr(app, idx)) {
        welcome_member(app, idx);
        NowBtlJinkeiTypeSet(app);
    } else {
        welcome_enemy(app, idx);
    }
    return app.btl_chr_hp[idx];
}

int BtlHealPowUpValue(GameLib& app, int actor) {
    const int base = rank_of(app, actor, changing::mnd);
    if (!IsBtlPlayer(app, actor)) return base;
    const int more = soubi_kouka_chk(app, actor, WornEffect::gives_more);
    const int sum = IsSkillFlgSame(app.selectSkillIdx, SkillCode::heals_share)
                        ? more
                        : base + more + soubi_kouka_chk(app, actor, WornEffect::heals_more);
    return JinkeiKoukaChk(app, actor, Formation::life_save)
               ? sum + jinkei_kouka_up_chk(app, actor, 50)
               : sum;
}

int heal_hp_damage_get(const GameLib& app, int skill, int actor, int target) {
    const int mind = app.btl_chr_mnd[actor] + app.btl_chr_mnd2[actor];
    const int power = SkillPowerGet(app, actor, skill, skill_row(skill).power, target);
    return static_cast<int>(std::int64_t{mind} * power / 100);
}

}  // namespace seirinki
