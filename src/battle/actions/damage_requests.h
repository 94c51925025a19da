#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Actions don't change HP, EP or the break gauge directly. They file requests: an amount for a
// battler, with a delay and the time for which the number shows. While the numbers show, only the
// displayed points change; when the action is over, `BtlDamageCommit` applies the requests for
// good.

/// The kinds of requests: what a request changes, and how it shows.
namespace damage_kind {
enum : int {
    hp = 0,
    ep = 1,
    hit = 2,  ///< of a normal attack
    critical_mark = 3,
    critical = 6,
    gentle = 8,  ///< poison and the like: guards don't help, and 1 HP stays
    weakness_mark = 9,
    raised_mark = 11,   ///< plus the number of the value in `changing`
    lowered_mark = 16,  ///< plus the number of the value
    skill_ep = 22,
    overkill_mark = 23,
    hp_loss = 24,
    returned = 26,  ///< has been thrown back or shared, and won't be again
    silent_hp = 27,
    nothing = 28,  ///< changes nothing and only takes time
    gauge = 29,
    silent_ep = 31,
    follow_up_critical_mark = 35,
    spares = 36,  ///< leaves 1 HP
    spares_critical = 37,
    guarded = 38,  ///< equipment has blocked all of it

    // No action files these kinds, but all rules handle them.
    unflinching = 7,    ///< never thrown back, and the target doesn't recoil
    ep_gain = 10,       ///< shown like `ep`, but never takes anything
    hidden_gauge = 30,  ///< changes the gauge without showing a number
    gauge_gain = 32,
    quiet_gauge = 33,      ///< like `hidden_gauge`; nothing converts it into something else
    unguarded_gauge = 34,  ///< like `hidden_gauge`, whatever guards the target has
    unreturned = 39,       ///< never thrown back, and never counts as overkill
};
}

/// Columns of `req_dam_tbl`.
namespace request_column {
enum : int { target, actor, kind, frames, wait, position, all_frames, shown };
}

inline constexpr int kDamageFrames = 28, kMarkFrames = 8;
inline constexpr int kAfterMark = 16;  ///< frames from the mark "critical" to its number
inline constexpr std::int64_t kMostDamage = 999'999'999;

struct DamageRequest {
    std::int64_t amount = 0;  ///< below 0 a loss; 0 shows only a mark
    int kind = damage_kind::hp;
    int time = kDamageFrames;
    int wait = 0;
    bool is_cost = false;  ///< the price that a battler pays for its own action
    int from = -1;         ///< the battler that deals it; -1: the attacker
};

/// Files a request after applying everything that protects the target: an ally may take the hit,
/// and damage may be blocked, thrown back or turned into healing. Returns the amount that was filed
/// for the target.
std::int64_t BtlDamageReqCtrl(GameLib& app, int idx, const DamageRequest& request);
/// Files a request like `BtlDamageReqCtrl`, but for hits: damage beyond an enemy's HP is also
/// counted (overkill).
std::int64_t BtlDamageReqCtrl_O(GameLib& app, int idx, DamageRequest request);
/// Shows a miss on a battler.
void MissDrawRequest(GameLib& app, int idx, int wait);

/// Files a request unchanged. Returns false if 500 requests are waiting already.
bool BtlDamageReq(GameLib& app, int idx, const DamageRequest& request);

/// Whether a filed request is still waiting, so that nothing of it has been shown.
bool is_still_to_come(const GameLib& app, int request);
/// Whether the requests that are already filed will take the last HP of a battler.
bool is_as_good_as_fallen(const GameLib& app, int idx);

bool IsHpDamageType(int kind);
bool is_gauge_kind(int kind);
/// The ally that takes hits in a battler's place, or -1.
int GetChangeKabauidx(const GameLib& app, int idx);

}  // namespace seirinki
