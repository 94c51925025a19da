#include "battle/actions/damage_requests.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/guards.h"
#include "battle/actions/overkill.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kPositions = 9, kDigits = 9, kWideNumber = 3;

bool is_one_of(int kind, std::initializer_list<int> kinds) {
    return std::ranges::count(kinds, kind) > 0;
}

/// Whether other battlers can take a share of this kind of loss.
bool is_shared(int kind) {
    using namespace damage_kind;
    return !is_one_of(kind, {gentle, skill_ep, returned, silent_hp, silent_ep, unguarded_gauge});
}

/// If character 1 protects the party (`mark::substitute`), makes this character take half of
/// another party member's loss. Returns the rest of the loss, which that member takes.
std::int64_t share_with_protector(GameLib& app, int idx, const DamageRequest& request,
                                  std::int64_t amount) {
    constexpr int kProtector = 1;
    const int protector = hen_tairetu_idx_get(app, kProtector);
    if (!IsBtlChr(app, idx) || protector < 0 || protector == idx) return amount;
    if (!(app.btl_chr_flg[protector] & mark::substitute)) return amount;
    const std::int64_t half = -(-amount / 2);
    if (half) {
        BtlDamageReqCtrl_O(app, protector,
                           {.amount = half, .kind = damage_kind::returned, .wait = request.wait});
    }
    return half;
}

/// Makes a random companion (a summoned helper) take half of the target's loss if the target's
/// equipment has this effect. Returns the rest of the loss, which the target takes.
std::int64_t share_with_companion(GameLib& app, int idx, const DamageRequest& request,
                                  std::int64_t amount) {
    if (!soubi_kouka_chk(app, idx, WornEffect::companions_share_damage)) return amount;
    int companions[15], count = 0;
    for (int i = 0; i < app.btl_ply_max; ++i) {
        const bool helps = is_summoned(app, i) && app.btl_chr_hp_write[i] > 0 && i != idx;
        if (helps) companions[count++] = i;
    }
    if (count == 0) return amount;
    const std::int64_t half = amount / 2;
    BtlDamageReqCtrl_O(app, companions[srnd(app) % count],
                       {.amount = half, .kind = damage_kind::returned, .wait = request.wait});
    return half;
}

/// Returns how much HP, EP or break gauge a battler actually gains. Some equipment gives the same
/// amount to the battler that caused the gain.
std::int64_t gain(GameLib& app, int idx, int source, const DamageRequest& request) {
    std::int64_t amount = request.amount;
    if (soubi_kouka_chk(app, idx, WornEffect::frail) && request.kind != damage_kind::ep) return 0;
    if (app.btl_com_dat == command::energy_skill &&
        JinkeiKoukaChk(app, source, Formation::energy_ecology) &&
        srnd(app) % 100 < jinkei_kouka_up_chk(app, source, 33)) {
        amount -= amount * jinkei_kouka_up_chk(app, source, 50) / 100;
    }
    amount = std::min(amount, kMostDamage);
    if (idx == source) return amount;
    const int times = (soubi_kouka_chk(app, idx, WornEffect::thanks_healers) != 0) +
                      (soubi_kouka_chk(app, source, WornEffect::shares_healing) != 0);
    DamageRequest same = request;
    same.amount = amount;
    same.from = source;
    same.wait += app.btl_req_wait_time[idx];
    for (int i = 0; i < times; ++i) BtlDamageReqCtrl(app, source, same);
    return amount;
}

/// Returns how much HP, EP or break gauge a battler actually loses after guards and helpers have
/// reduced the loss.
std::int64_t loss(GameLib& app, Blow& blow) {
    using namespace damage_kind;
    DamageRequest& request = blow.request;
    const int kind = request.kind;
    if (!is_one_of(kind, {gentle, nothing})) {
        request.amount = std::max(request.amount, -kMostDamage);
    }
    if (!is_one_of(kind, {ep, gentle, silent_hp, nothing, silent_ep, unguarded_gauge}))
        pass_guards(app, blow);
    if (request.amount >= 0) return request.amount;

    if (request.is_cost || !is_shared(request.kind)) return request.amount;
    request.amount = share_with_protector(app, blow.target, request, request.amount);
    request.amount = share_with_companion(app, blow.target, request, request.amount);
    if (request.amount && !IsBtlActiveChr(app, blow.target)) app.isNonDamage = false;
    return request.amount;
}

/// Returns the delay of a damage number, increased if necessary so that the numbers of a battler
/// start at least one frame apart. Changes `position` if another number with the same delay has the
/// same position.
int free_wait(const GameLib& app, int idx, int wait, std::int16_t& position) {
    for (const auto& row : app.req_dam_tbl) {
        if (row[request_column::target] == -1) break;
        if (row[request_column::target] != idx || row[request_column::wait] != wait) continue;
        if (row[request_column::position] == position) position = (position + 1) % kPositions;
        ++wait;
    }
    return wait;
}

/// Splits a number into its digits, starting with the last one. Each digit starts to bounce one
/// frame after the previous one.
int split_digits(GameLib& app, std::size_t entry, std::int64_t amount) {
    std::int64_t rest = std::abs(amount);
    int count = 0;
    for (; rest && count < kDigits; ++count, rest /= 10) {
        app.btl_dam_moji[entry][count] = {static_cast<std::int8_t>(rest % 10),
                                          static_cast<std::int8_t>(count == 0),
                                          static_cast<std::int8_t>(std::max(0, count - 1))};
    }
    return count;
}

std::int16_t narrow(int value) {
    return static_cast<std::int16_t>(std::clamp(value, -32768, 32767));
}

}  // namespace

bool is_gauge_kind(int kind) {
    using namespace damage_kind;
    return is_one_of(kind, {gauge, hidden_gauge, gauge_gain, quiet_gauge, unguarded_gauge});
}

bool IsHpDamageType(int kind) {
    using namespace damage_kind;
    return !is_gauge_kind(kind) && !is_one_of(kind, {ep, skill_ep, silent_ep});
}

int GetChangeKabauidx(const GameLib& app, int idx) {
    if (IsBtlEnemy(app, idx)) {
        for (int i = app.btl_ply_max; i < app.btl_chr_max; ++i) {
            const bool covers = app.btl_chr_flg[i] & (mark::fortress | mark::covers_all);
            if (covers && BtlCanActChk(app, i)) return i;
        }
        return -1;
    }
    const int row = app.btl_chr_pos[idx];
    for (int i = 0; i < app.btl_ply_max; ++i) {
        const int marks = app.btl_chr_flg[i];
        const bool covers = ((marks & mark::covers_front) && row == row::front) ||
                            ((marks & mark::covers_two_rows) && row != row::back) ||
                            (marks & mark::covers_all);
        if (covers && i != idx && BtlCanActChk(app, i)) return i;
    }
    return -1;
}

std::int64_t BtlDamageReqCtrl(GameLib& app, int idx, const DamageRequest& asked) {
    Blow blow{idx, asked.from == -1 ? int{BtlAttackChrIdxGet(app)} : asked.from, asked};
    DamageRequest& request = blow.request;
    if (asked.amount < 0) request.amount = loss(app, blow);
    if (asked.amount > 0) request.amount = gain(app, idx, blow.source, request);
    request.from = blow.source;
    request.wait += app.btl_req_wait_time[blow.target];
    return BtlDamageReq(app, blow.target, request) ? request.amount : 0;
}

std::int64_t BtlDamageReqCtrl_O(GameLib& app, int idx, DamageRequest request) {
    using namespace damage_kind;
    request.time = kDamageFrames;
    if (request.kind == hp && request.amount < 0) request.kind = hp_loss;
    if (IsBtlEnemy(app, idx) && app.over_kill_num[idx] > 0 && !is_practice(app)) {
        BtlDamageReqCtrl(app, idx, {.kind = overkill_mark, .wait = request.wait});
        request.wait += kAfterMark;
    }
    const std::int64_t filed = BtlDamageReqCtrl(app, idx, request);
    if (filed && IsBtlEnemy(app, idx) && IsHpDamageType(request.kind)) {
        BtlTotalDamageSet(app, idx, filed);
        BtlOverKillChk(app, idx, request.kind);
    }
    return filed;
}

void MissDrawRequest(GameLib& app, int idx, int wait) {
    BtlDamageReqCtrl(app, idx, {.wait = wait});
}

bool is_still_to_come(const GameLib& app, int request) {
    const auto& row = app.req_dam_tbl[request];
    return row[request_column::frames] >= 0 && row[request_column::shown] == 0;
}

bool is_as_good_as_fallen(const GameLib& app, int idx) {
    std::int64_t hp = app.btl_chr_hp_write[idx];
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        const auto& row = app.req_dam_tbl[i];
        if (is_still_to_come(app, i) && row[request_column::target] == idx &&
            IsHpDamageType(row[request_column::kind])) {
            hp += app.req_dam_tbl_num[i];
        }
    }
    return hp < 1;
}

bool BtlDamageReq(GameLib& app, int idx, const DamageRequest& request) {
    const auto free = std::ranges::find_if(
        app.req_dam_tbl, [](const auto& row) { return row[request_column::target] == -1; });
    if (free == app.req_dam_tbl.end()) return false;
    const auto entry = static_cast<std::size_t>(free - app.req_dam_tbl.begin());

    std::int16_t position = app.dam_draw_position[idx];
    app.dam_draw_position[idx] = static_cast<std::int8_t>((position + 1) % kPositions);
    int time = request.time, wait = 0;
    if (IsBtlEffectDrawOk(app)) {
        wait = free_wait(app, idx, request.wait, position);
        const int digits = split_digits(app, entry, request.amount);
        if (digits > kWideNumber) time += digits - 2;
    }
    *free = {narrow(idx),          narrow(request.from),
             narrow(request.kind), narrow(time),
             narrow(wait),         position,
             narrow(time),         0};
    app.req_dam_tbl_num[entry] = request.amount;
    app.dam_req_idx_max = std::max(app.dam_req_idx_max, narrow(static_cast<int>(entry) + 1));
    return true;
}

}  // namespace seirinki
