#include "battle/actions/damage_requests.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/guards.h"
#include "battle/actions/overkill.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kPositionCount = 9, kMaxDigits = 9;

bool is_one_of(int kind, std::initializer_list<int> kinds) {
    return std::ranges::count(kinds, kind) > 0;
}

/// Whether other battlers can take a share of this kind of loss.
bool can_be_shared(int kind) {
    using namespace damage_kind;
    return !is_one_of(kind,
                      {non_lethal, ep_loss, redirected, hidden_hp, hidden_ep, unguarded_gauge});
}

/// If character 1 protects the party (`battler_flag::substitute`), makes this character take half
/// of another party member's loss. Returns the rest of the loss, which that member takes.
std::int64_t share_with_protector(GameLib& app, int idx, const DamageRequest& request,
                                  std::int64_t amount) {
    constexpr CharacterId kProtector = 1;
    const int protector = hen_tairetu_idx_get(app, kProtector);
    if (!IsBtlChr(app, idx) || protector < 0 || protector == idx) return amount;
    if (!(app.btl_chr_flg[protector] & battler_flag::substitute)) return amount;
    const std::int64_t half = amount / 2;  // negative, like `amount`
    if (half) {
        BtlDamageReqCtrl_O(app, protector,
                           {.amount = half, .kind = damage_kind::redirected, .wait = request.wait});
    }
    return half;
}

/// Makes a random companion (a summoned helper) take half of the target's loss if the target's
/// equipment has this effect. Returns the rest of the loss, which the target takes.
std::int64_t share_with_companion(GameLib& app, int idx, const DamageRequest& request,
                                  std::int64_t amount) {
    if (!soubi_kouka_chk(app, idx, GearEffect::damage_sharing_with_companions)) return amount;
    int companions[kPartyBattlers], count = 0;
    for (int i = 0; i < app.btl_ply_max; ++i) {
        const bool is_living_companion =
            is_summoned(app, i) && app.btl_chr_hp_write[i] > 0 && i != idx;
        if (is_living_companion) companions[count++] = i;
    }
    if (count == 0) return amount;
    const std::int64_t half = amount / 2;
    BtlDamageReqCtrl_O(app, companions[srnd(app) % count],
                       {.amount = half, .kind = damage_kind::redirected, .wait = request.wait});
    return half;
}

/// Rolls whether the formation of the battler that caused a gain reduces it, which only affects
/// energy skills. Returns the reduced amount.
std::int64_t reduce_gain_by_formation(GameLib& app, int source, std::int64_t amount) {
    constexpr int kChance = 33, kReductionPercent = 50;
    const bool is_reduced = app.btl_com_dat == command::energy_skill &&
                            JinkeiKoukaChk(app, source, Formation::energy_ecology) &&
                            srnd(app) % 100 < jinkei_kouka_up_chk(app, source, kChance);
    if (!is_reduced) return amount;
    return amount - amount * jinkei_kouka_up_chk(app, source, kReductionPercent) / 100;
}

/// Gives the battler that caused a gain the same amount if its own or the receiver's equipment has
/// this effect. If both have it, the battler gets the amount twice.
void return_gain_to_source(GameLib& app, int idx, int source, DamageRequest returned_gain) {
    returned_gain.source = source;
    returned_gain.wait += app.btl_req_wait_time[idx];
    const bool is_returned_by_receiver =
        soubi_kouka_chk(app, idx, GearEffect::equal_healing_for_healer);
    const bool is_returned_by_source =
        soubi_kouka_chk(app, source, GearEffect::equal_healing_for_wearer);
    if (is_returned_by_receiver) BtlDamageReqCtrl(app, source, returned_gain);
    if (is_returned_by_source) BtlDamageReqCtrl(app, source, returned_gain);
}

/// Changes a gain of HP, EP or break gauge to the amount that the target actually gets, and lets
/// equipment return the same amount to the battler that caused the gain.
void resolve_gain(GameLib& app, IncomingDamage& damage) {
    DamageRequest& request = damage.request;
    if (soubi_kouka_chk(app, damage.target, GearEffect::frailty) &&
        request.kind != damage_kind::ep) {
        request.amount = 0;
        return;
    }
    request.amount =
        std::min(reduce_gain_by_formation(app, damage.source, request.amount), kMaxDamage);
    if (damage.target != damage.source)
        return_gain_to_source(app, damage.target, damage.source, request);
}

/// Changes a loss of HP, EP or break gauge to the amount that is left after guards have reduced it
/// and other battlers have taken a share.
void resolve_loss(GameLib& app, IncomingDamage& damage) {
    using namespace damage_kind;
    DamageRequest& request = damage.request;
    const bool is_unlimited = is_one_of(request.kind, {non_lethal, nothing});
    const bool ignores_guards =
        is_unlimited || is_one_of(request.kind, {ep, hidden_ep, hidden_hp, unguarded_gauge});
    if (!is_unlimited) request.amount = std::max(request.amount, -kMaxDamage);
    if (!ignores_guards) apply_guards(app, damage);
    const bool is_still_loss = request.amount < 0;
    if (!is_still_loss || request.is_cost || !can_be_shared(request.kind)) return;
    request.amount = share_with_protector(app, damage.target, request, request.amount);
    request.amount = share_with_companion(app, damage.target, request, request.amount);
    if (request.amount && !IsBtlActiveChr(app, damage.target)) app.isNonDamage = false;
}

/// When and where a damage number appears.
struct NumberPlacement {
    int wait;
    std::int16_t position;
};

/// Changes the placement of a battler's new number so that its numbers start at least one frame
/// apart, and so that it isn't covered by an earlier one.
NumberPlacement avoid_other_numbers(const GameLib& app, int idx, NumberPlacement number) {
    for (const auto& row : app.req_dam_tbl) {
        if (row[request_column::target] == -1) break;
        if (row[request_column::target] != idx || row[request_column::wait] != number.wait)
            continue;
        if (row[request_column::position] == number.position)
            number.position = (number.position + 1) % kPositionCount;
        ++number.wait;
    }
    return number;
}

/// Stores the digits of a number for its animation, starting with the last one, and returns how
/// many there are. `hop` is the frame of a digit's bounce, and `delay` the number of frames until
/// the bounce starts.
int store_digits(GameLib& app, std::size_t index, std::int64_t amount) {
    std::int64_t remaining = std::abs(amount);
    int count = 0;
    for (; remaining && count < kMaxDigits; ++count, remaining /= 10) {
        auto& [digit, hop, delay] = app.btl_dam_moji[index][count];
        digit = static_cast<std::int8_t>(remaining % 10);
        // Each digit is one frame behind the previous one. The first of them starts at frame 1, so
        // that the second one needs no delay.
        hop = count == 0 ? 1 : 0;
        delay = static_cast<std::int8_t>(std::max(0, count - 1));
    }
    return count;
}

std::int16_t to_int16(int value) {
    return static_cast<std::int16_t>(std::clamp(value, -32768, 32767));
}

}  // namespace

bool is_gauge_kind(int kind) {
    using namespace damage_kind;
    return is_one_of(kind, {gauge, hidden_gauge, gauge_gain, quiet_gauge, unguarded_gauge});
}

bool IsHpDamageType(int kind) {
    using namespace damage_kind;
    return !is_gauge_kind(kind) && !is_one_of(kind, {ep, ep_loss, hidden_ep});
}

int GetChangeKabauidx(const GameLib& app, int idx) {
    if (IsBtlEnemy(app, idx)) {
        for (int i = app.btl_ply_max; i < app.btl_chr_max; ++i) {
            const bool covers =
                app.btl_chr_flg[i] & (battler_flag::fortress | battler_flag::covers_all);
            if (covers && BtlCanActChk(app, i)) return i;  // may be `idx` itself, unlike below
        }
        return -1;
    }
    const int row = app.btl_chr_pos[idx];
    for (int i = 0; i < app.btl_ply_max; ++i) {
        const int flags = app.btl_chr_flg[i];
        const bool covers = ((flags & battler_flag::covers_front) && row == row::front) ||
                            ((flags & battler_flag::covers_two_rows) && row != row::back) ||
                            (flags & battler_flag::covers_all);
        if (covers && i != idx && BtlCanActChk(app, i)) return i;
    }
    return -1;
}

std::int64_t BtlDamageReqCtrl(GameLib& app, int idx, const DamageRequest& requested) {
    IncomingDamage damage{
        idx, requested.source == -1 ? int{BtlAttackChrIdxGet(app)} : requested.source, requested};
    DamageRequest& request = damage.request;
    // Guards can turn a loss into a gain. The rules for gains don't apply to it.
    if (requested.amount < 0) {
        resolve_loss(app, damage);
    } else if (requested.amount > 0) {
        resolve_gain(app, damage);
    }
    request.source = damage.source;
    request.wait += app.btl_req_wait_time[damage.target];
    return BtlDamageReq(app, damage.target, request) ? request.amount : 0;
}

std::int64_t BtlDamageReqCtrl_O(GameLib& app, int idx, DamageRequest request) {
    using namespace damage_kind;
    request.frames = kDamageFrames;
    if (request.kind == hp && request.amount < 0) request.kind = hp_loss;
    if (IsBtlEnemy(app, idx) && app.over_kill_num[idx] > 0 && !is_practice_battle(app)) {
        BtlDamageReqCtrl(app, idx, {.kind = overkill_marker, .wait = request.wait});
        request.wait += kFramesAfterMarker;
    }
    const std::int64_t queued_amount = BtlDamageReqCtrl(app, idx, request);
    if (queued_amount && IsBtlEnemy(app, idx) && IsHpDamageType(request.kind)) {
        BtlTotalDamageSet(app, idx, queued_amount);
        BtlOverKillChk(app, idx, request.kind);
    }
    return queued_amount;
}

void MissDrawRequest(GameLib& app, int idx, int wait) {
    BtlDamageReqCtrl(app, idx, {.wait = wait});
}

bool is_request_pending(const GameLib& app, int request) {
    const auto& row = app.req_dam_tbl[request];
    return row[request_column::remaining_frames] >= 0 && row[request_column::elapsed_frames] == 0;
}

bool will_be_defeated(const GameLib& app, int idx) {
    std::int64_t hp = app.btl_chr_hp_write[idx];
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        const auto& row = app.req_dam_tbl[i];
        if (is_request_pending(app, i) && row[request_column::target] == idx &&
            IsHpDamageType(row[request_column::kind])) {
            hp += app.req_dam_tbl_num[i];
        }
    }
    return hp < 1;
}

bool BtlDamageReq(GameLib& app, int idx, const DamageRequest& request) {
    const auto free_row = std::ranges::find_if(
        app.req_dam_tbl, [](const auto& row) { return row[request_column::target] == -1; });
    if (free_row == app.req_dam_tbl.end()) return false;
    const auto index = static_cast<std::size_t>(free_row - app.req_dam_tbl.begin());

    NumberPlacement number{0, app.dam_draw_position[idx]};
    app.dam_draw_position[idx] = static_cast<std::int8_t>((number.position + 1) % kPositionCount);
    int frames = request.frames;
    if (IsBtlEffectDrawOk(app)) {
        number = avoid_other_numbers(app, idx, {request.wait, number.position});
        // Show long numbers for longer, because their last digits start to bounce later.
        constexpr int kMaxNormalDigits = 3;
        const int digits = store_digits(app, index, request.amount);
        const int last_digit_delay = digits - 2;
        if (digits > kMaxNormalDigits) frames += last_digit_delay;
    }
    auto& row = *free_row;
    row[request_column::target] = to_int16(idx);
    row[request_column::actor] = to_int16(request.source);
    row[request_column::kind] = to_int16(request.kind);
    row[request_column::remaining_frames] = row[request_column::total_frames] = to_int16(frames);
    row[request_column::wait] = to_int16(number.wait);
    row[request_column::position] = number.position;
    row[request_column::elapsed_frames] = 0;
    app.req_dam_tbl_num[index] = request.amount;
    app.dam_req_idx_max = std::max(app.dam_req_idx_max, to_int16(static_cast<int>(index) + 1));
    return true;
}

}  // namespace seirinki
