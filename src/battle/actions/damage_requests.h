#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// No action changes HP, EP or the break gauge itself. It files requests: an amount for a battler,
// with a delay and a time for which the number shows. The numbers move the displayed points; when
// the action is over, `BtlDamageCommit` applies them for good.

/// What a request is, and how it shows.
namespace damage_kind {
enum : int {
    hp = 0,
    ep = 1,
    hit = 2,  ///< of a normal attack
    critical_mark = 3,
    critical = 6,
    gentle = 8,  ///< poison and the like: no guard helps, and 1 HP stays
    weakness_mark = 9,
    raised_mark = 11,   ///< + value, see `changing`
    lowered_mark = 16,  ///< + value
    skill_ep = 22,
    overkill_mark = 23,
    hp_loss = 24,
    returned = 26,  ///< never thrown back or shared again
    silent_hp = 27,
    nothing = 28,  ///< only takes its time
    gauge = 29,
    silent_ep = 31,
    follow_up_critical_mark = 35,
    spares = 36,  ///< leaves 1 HP
    spares_critical = 37,
    guarded = 38,  ///< equipment took it all

    // No action files these, but every rule knows what they would do.
    unflinching = 7,    ///< never thrown back; the target stands still
    ep_gain = 10,       ///< shows like `ep`, and only ever gives
    hidden_gauge = 30,  ///< the gauge without a number
    gauge_gain = 32,
    quiet_gauge = 33,      ///< … which nothing turns into something else
    unguarded_gauge = 34,  ///< … which no guard sees
    unreturned = 39,       ///< never thrown back, and no overkill
};
}

/// Columns of `req_dam_tbl`.
namespace request_column {
enum : int { target, actor, kind, frames, wait, position, all_frames, shown };
}

inline constexpr int kDamageFrames = 28, kMarkFrames = 8;
inline constexpr int kAfterMark = 16;  ///< frames between "critical" and its damage
inline constexpr std::int64_t kMostDamage = 999'999'999;

struct DamageRequest {
    std::int64_t amount = 0;  ///< below 0 a loss; 0 shows only a mark
    int kind = damage_kind::hp;
    int time = kDamageFrames;
    int wait = 0;
    bool is_cost = false;  ///< what somebody pays for its own action
    int from = -1;         ///< whose hit it is; -1: of whoever attacks
};

/// Files an amount after the target's guards have had their say: somebody may cover it, block it,
/// throw it back or turn it into healing. The result is what was filed for the target.
std::int64_t BtlDamageReqCtrl(GameLib& app, int idx, const DamageRequest& request);
/// The same for hits: also keeps count of damage beyond an enemy's HP.
std::int64_t BtlDamageReqCtrl_O(GameLib& app, int idx, DamageRequest request);
/// Shows that nothing happened.
void MissDrawRequest(GameLib& app, int idx, int wait);

/// Files a request as it is; false when 500 wait already.
bool BtlDamageReq(GameLib& app, int idx, const DamageRequest& request);

/// Whether a filed request still waits: nothing of it has been seen.
bool is_still_to_come(const GameLib& app, int request);
/// Whether what is already filed takes the last HP of a battler.
bool is_as_good_as_fallen(const GameLib& app, int idx);

bool IsHpDamageType(int kind);
bool is_gauge_kind(int kind);
/// Who takes a hit for a battler, or -1.
int GetChangeKabauidx(const GameLib& app, int idx);

}  // namespace seirinki
