#include "battle/actions/damage_commit.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/changes.h"
#include "battle/actions/counterattack.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/guards.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/overkill.h"
#include "battle/actions/poses.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/phases.h"
#include "battle/result/chests.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// A damage request that is being applied.
struct Filed {
    int target, kind;
    std::int64_t amount;
    /// Set when the target survives because of equipment that works only once. The target then
    /// survives all hits of this action.
    bool& saved;
};

/// Wakes a battler that has lost HP and turns it to face its opponents.
void rouse(GameLib& app, int idx) {
    if (app.other_flg & (action_mark::no_waking | action_mark::turn_start)) return;
    const int marks = app.btl_chr_flg[idx];
    if ((app.btl_chr_stat[idx] & ailment::sleep) && !(marks & mark::just_asleep)) {
        BtlStatusFlgOff(app, idx, ailment::sleep);
        if (IsBtlEnemy(app, idx)) app.btl_chr_flg3[idx] |= mark3::resists_sleep;
    }
    app.btl_chr_flg2[idx] &= ~mark2::rises_next_turn;
    if (app.btl_chr_vector[idx] && !(marks & mark::was_turned)) turn_forward(app, idx);
}

/// Whether a battler whose HP have reached 0 survives with 1 HP.
bool holds_on(GameLib& app, const Filed& filed) {
    using namespace damage_kind;
    const int idx = filed.target, kind = filed.kind;
    if (kind == gentle || kind == spares || kind == spares_critical) return true;
    const bool steadfast = app.kuisibariFlg && (app.btl_chr_flg[idx] & mark::covers_all);
    if (steadfast || BtlNonDeathChk(app, idx)) {
        app.kuisibariFlg = false;
        return true;
    }
    if (!app.BtlNotDeathFlg[idx] || !soubi_kouka_chk(app, idx, WornEffect::endures_once, 1))
        return false;
    return filed.saved = true;
}

void set_hp(GameLib& app, int idx, int hp) { app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = hp; }

void apply_hp(GameLib& app, const Filed& filed) {
    constexpr int kMostHp = 99'999;
    const int idx = filed.target;
    int& most = app.btl_chr_hp_max[idx];
    std::int64_t hp = app.btl_chr_hp[idx] + filed.amount;
    if (is_practice(app) && IsBtlEnemy(app, idx)) hp = most;
    if (hp > most && soubi_kouka_chk(app, idx, WornEffect::outgrows_hp)) {
        most = static_cast<int>(
            std::max<std::int64_t>(most, std::min<std::int64_t>(most + (hp - most) / 10, kMostHp)));
    }
    set_hp(app, idx, static_cast<int>(std::clamp<std::int64_t>(hp, 0, most)));
    if (filed.amount >= 0) return;
    if (filed.kind != damage_kind::gentle && IsBtlEmyMimikku(app, idx)) BtlEmyMimikkuOpen(app, idx);
    rouse(app, idx);
    if (app.btl_chr_hp[idx] > 0) return;
    if (holds_on(app, filed)) {
        set_hp(app, idx, 1);
    } else {
        BtlDeathSet(app, idx, Defeat::fallen);
    }
}

void apply_ep(GameLib& app, const Filed& filed) {
    const int idx = filed.target;
    app.btl_chr_sp[idx] = static_cast<int>(std::clamp<std::int64_t>(
        app.btl_chr_sp[idx] + filed.amount, 0, std::max(0, app.btl_chr_sp_max[idx])));
    app.btl_chr_sp_write[idx] = app.btl_chr_sp[idx];
}

/// Sets the counterattack flags if the equipment of a battler that was hit makes it counterattack.
void note_retaliation(GameLib& app, int idx) {
    const bool able =
        !(app.btl_chr_stat[idx] & ailment::sleep) && !(app.btl_chr_flg3[idx] & mark3::flinched);
    if (able && soubi_kouka_chk(app, idx, WornEffect::counters_hits)) {
        app.soubi_hangeki_flg = app.soubi_attack_hangeki_flg = true;
    }
    if (app.soubi_mcounter_flg && soubi_kouka_chk(app, idx, WornEffect::counters_when_guarded)) {
        app.soubi_hangeki_flg = app.soubi_dam_mukou_hangeki_flg = true;
    }
}

void apply(GameLib& app, const Filed& filed) {
    const int idx = filed.target;
    if (app.btl_chr_hp[idx] < 1 || (app.btl_chr_flg[idx] & mark::opened)) return;
    if (is_gauge_kind(filed.kind)) {
        if (IsBtlChr(app, idx)) BtlBpAdd(app, idx, static_cast<int>(filed.amount));
    } else if (IsHpDamageType(filed.kind)) {
        apply_hp(app, filed);
    } else {
        apply_ep(app, filed);
    }
    const int character = IsBtlPlayer(app, idx) ? int{GetCharaID(app, idx)} : -1;
    if (character >= 0) set(app, place::ep[character], app.btl_chr_sp[idx]);
    note_retaliation(app, idx);
}

/// Whether a damage request allows its target to counterattack.
bool provokes(const GameLib& app, const Filed& filed, bool counters) {
    if (IsBtlChr(app, filed.target) == IsBtlChrActionTurn(app)) return false;
    if (counters) return true;
    const bool attack =
        app.btl_com_dat == command::attack || app.soubi_hangeki_flg || app.soubi_ncounter_flg;
    if (!attack) return false;
    return filed.kind == damage_kind::hit || filed.kind == damage_kind::critical ||
           app.nor_atk_heel_flg || app.soubi_attack_hangeki_flg ||
           app.soubi_natk_kaihi_hangeki_flg || app.soubi_dam_mukou_hangeki_flg;
}

/// Adds a battler that was killed by an attack on several targets to `tuigeki_tag_keep`. Has no
/// effect at present, because it only extends a list that isn't empty, and no other code adds the
/// first entry.
void note_fallen(GameLib& app, int idx) {
    if (app.btl_chr_hp[idx] > 0 && !(app.btl_chr_flg[idx] & mark::opened)) return;
    const auto end = app.tuigeki_tag_keep.begin() + app.tuigeki_tag_keep_idx;
    const bool known = std::find(app.tuigeki_tag_keep.begin(), end, idx) != end;
    if (app.tuigeki_tag_keep_idx > 0 && !known) {
        app.tuigeki_tag_keep[app.tuigeki_tag_keep_idx++] = static_cast<std::int16_t>(idx);
    }
}

/// Applies all queued damage requests. Returns the battler that may counterattack, or -1.
int apply_all(GameLib& app, bool at_turn_start) {
    int avenger = -1;
    std::array<bool, kBattlers> saved{};
    // The death of a battler can add more requests to the queue.
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        app.soubi_hangeki_flg = false;
        auto& row = app.req_dam_tbl[i];
        const int target = row[request_column::target];
        const std::int64_t amount = std::exchange(app.req_dam_tbl_num[i], 0);
        if (target == -1) continue;
        const Filed filed{target, row[request_column::kind], amount, saved[target]};
        const bool counters =
            IsBtlChr(app, filed.target) && (app.btl_chr_flg[filed.target] & mark::counters);
        apply(app, filed);
        if (!at_turn_start && provokes(app, filed, counters)) {
            const bool one_target = BtlNormalAttackRangeGet(app, acting_battler(app)) == 0;
            if (one_target || avenger == -1) avenger = filed.target;
            if (!one_target) note_fallen(app, filed.target);
            app.nor_atk_heel_flg = false;
        }
        row[request_column::target] = -1;
        row[request_column::actor] = row[request_column::kind] = 0;
    }
    for (int idx = 0; idx < kBattlers; ++idx) app.BtlNotDeathFlg[idx] &= !saved[idx];
    app.dam_req_idx_max = 0;
    return avenger;
}

void end_action(GameLib& app) {
    if (!(app.other_flg & action_mark::no_wait_change)) {
        app.btl_chr_flg[acting_battler(app)] &= ~mark::prepared;
    }
    for (int& marks : app.btl_chr_flg) marks &= ~mark::attacks;
    for (int& marks : app.btl_chr_flg2) marks &= ~mark2::pursues;
    BtlNormalAttackFlgClear(app);
    app.other_flg &= ~(action_mark::all_critical | action_mark::no_waking);
}

}  // namespace

void BtlDamageCommit(GameLib& app, bool at_turn_start) {
    app.btl_pha = battle_phase::turn_over;
    const int avenger = app.bcombo_ply_flg2 ? -1 : apply_all(app, at_turn_start);
    if (avenger != -1) BtlCounterAttackChk(app, avenger);
    if (!at_turn_start && app.btl_pha == battle_phase::turn_over) end_action(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp_write[idx] > 0) BtlChrStatusMotionChk(app, idx);
    }
}

}  // namespace seirinki
