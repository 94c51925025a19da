#include "battle/actions/attack_effects.h"

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/counters.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/poses.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/steal.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/target_cursor.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kPushFrames = 16;

/// Reads the effects of the attacker's equipment and rolls their chances.
struct Wearer {
    GameLib& app;
    int idx;

    int worn(WornEffect effect, int mode = 0) const {
        return soubi_kouka_chk(app, idx, effect, mode);
    }
    bool succeeds(WornEffect effect, int mode = 0) const {
        return srnd(app) % 100 < worn(effect, mode);
    }
};

/// Rolls whether the target dies at the end of the action. Returns true if it does; no other
/// effects are applied in that case.
bool knock_out(const Wearer& wearer, int target) {
    GameLib& app = wearer.app;
    const bool drawn = wearer.succeeds(WornEffect::blow_knocks_out, 1);
    const bool counter = app.other_flg & action_mark::counterattack;
    if (!drawn || !app.normalBtlMode || is_metal(app, target) || counter) return false;
    app.btl_chr_flg2[target] |= mark2::doomed;
    app.btl_chr_hp_write[target] = 0;
    app.dam_keep_tbl[target] += app.btl_chr_hp[target];
    if (app.dam_keep_tbl[target] >= app.btl_chr_hp[target]) ++app.over_kill_num[target];
    app.dam_bar_write_flg[target] = true;
    BtlMessageReq(app, say::knocked_out, {}, 90);
    return true;
}

void inflict_ailments(const Wearer& wearer, int target) {
    struct Venom {
        WornEffect effect;
        int ailment;
    };
    constexpr Venom kVenoms[] = {{WornEffect::blow_poisons, ailment_no::poison},
                                 {WornEffect::blow_lulls, ailment_no::sleep},
                                 {WornEffect::blow_seals, ailment_no::seal},
                                 {WornEffect::blow_paralyses, ailment_no::paralysis}};
    GameLib& app = wearer.app;
    for (const Venom& venom : kVenoms) {
        const int chance = wearer.worn(venom.effect);
        if (!chance) continue;
        BtlBadStatusSet(app, target, venom.ailment, {.chance = chance});
        if (venom.ailment == ailment_no::poison && app.attack_hit_flg) {
            app.btl_poison_set_chr[target] = static_cast<std::int16_t>(wearer.idx);
        }
    }
}

void weaken_target(const Wearer& wearer, int target) {
    GameLib& app = wearer.app;
    if (const int amount = wearer.worn(WornEffect::blow_lowers)) {
        const int value = BtlRandomChgStatsGet(app, target, Movable::down);
        if (value != -1) BtlStatusChangeCtrl(app, target, {.value = value, .amount = -amount});
    }
    if (wearer.worn(WornEffect::blow_strips_raises) &&
        (app.btl_chr_stat[target] & ailment::raised)) {
        BtlStatUpDelete(app, target);
        BtlMessageReq2(app, say::raises_ended, 60);
    }
}

/// Returns the area to which an enemy in `area` is pushed, or -1 if that is outside the field.
int pushed_area(AreaNo area, Push way) {
    const int cell = area - kPartyAreas;
    int row = cell / kEnemyColumns, column = cell % kEnemyColumns;
    row += (way == Push::back) - (way == Push::forward);
    column += (way == Push::right) - (way == Push::left);
    const bool inside = row >= 0 && row < kAreaRows && column >= 0 && column < kEnemyColumns;
    return inside ? kPartyAreas + row * kEnemyColumns + column : -1;
}

/// Whether an enemy can be pushed by one area: each area that it would cover must be free.
bool has_room(const GameLib& app, int idx, Push way) {
    for (int area = kPartyAreas; area < kAreas; ++area) {
        if (BtlEmyAreaIdxGet(app, area) != idx) continue;
        const int next = pushed_area(area, way);
        if (next == -1) return false;
        if (BtlEmyAreaIdxGet(app, next) != idx && !IsBtlEmyAreaFree(app, next, false)) return false;
    }
    return true;
}

}  // namespace

void BtlNormalAttackKoukaChk(GameLib& app, int attacker, int target) {
    const Wearer wearer{app, attacker};
    if (app.btl_damage_point < 1) return;
    if (IsBtlPlayer(app, attacker) && wearer.succeeds(WornEffect::blow_steals))
        steal_by_blow(app, target);
    if (const int way = wearer.worn(WornEffect::blow_pushes)) {
        BtlEmyPostionMove(app, target, static_cast<Push>(way));
    }
    if (wearer.worn(WornEffect::blow_turns_round) && (IsBtlChr(app, target) || app.normalBtlMode) &&
        wearer.succeeds(WornEffect::blow_turns_round)) {
        turn_round(app, target);
    }
    if (knock_out(wearer, target)) return;
    if (wearer.succeeds(WornEffect::blow_flinches)) {
        app.attack_hit_flg = true;
        HirumuSet(app, target, 0);
    }
    inflict_ailments(wearer, target);
    if (app.atk_critical_flg && wearer.worn(WornEffect::critical_delays)) {
        BtlSoubiKouchokuSet(app, target, wearer.worn(WornEffect::critical_delays));
    }
    weaken_target(wearer, target);
    if (wearer.succeeds(WornEffect::blow_acts_again))
        app.two_active_flg_renzoku = app.isNorAtkTuigeki = true;
    if (const int percent = wearer.worn(WornEffect::blow_delays))
        BtlSoubiKouchokuSet(app, target, percent);
}

void HirumuSet(GameLib& app, int target, int wait) {
    constexpr int kFlinch = 475;
    app.btl_chr_flg3[target] |= mark3::flinched;
    app.attack_hit_flg = true;
    BtlStatusCounterSet(app, target, counter::flinched, 2, 2);
    if (is_as_good_as_fallen(app, target)) return;  // the target is about to die anyway
    BtlMessageReq(app, say::flinched_by_shock, {}, 60);
    show_on_battler(app, kFlinch, target, {.wait = wait, .silent = app.hirumiEfeReqFlg});
    app.hirumiEfeReqFlg = true;
    if (IsBtlChr(app, target)) app.sys->stage.animate_party(app, target, party_motion::damage);
}

void turn_round(GameLib& app, int idx) {
    app.btl_chr_flg[idx] |= mark::was_turned;
    if (app.btl_chr_vector[idx]) return;
    app.btl_chr_vector[idx] = 1;
    app.sys->stage.face(app, idx);
}

void BtlEmyPostionMove(GameLib& app, int idx, Push way) {
    const int size = app.btl_chr_size[idx];
    const bool sideways = way == Push::left || way == Push::right;
    if (way < Push::left || way > Push::back || !IsBtlEnemy(app, idx)) return;
    if (size == enemy_size::whole || size == (sideways ? enemy_size::row : enemy_size::column))
        return;
    if (!has_room(app, idx, way)) return;
    const int area = pushed_area(app.btl_chr_area[idx], way);
    BtlEmyAreaDataDelete(app, idx);
    app.btl_chr_area[idx] = static_cast<std::int16_t>(area);
    BtlEmyAreaDataSet(app, area, idx, size);
    app.sys->stage.move(app, idx, BtlEmyPositionDataGet(app, idx, area), kPushFrames);
    if (app.com_set_selUse == idx - app.btl_ply_max) forget_aim(app);
}

}  // namespace seirinki
