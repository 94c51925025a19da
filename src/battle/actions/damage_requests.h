#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Actions don't change HP, EP or the break gauge directly. Instead, they queue requests. A request
// has an amount, a target, a delay, and a duration for which its number is shown. While the numbers
// are shown, only the displayed HP and EP change. After the action, `BtlDamageCommit` applies the
// requests permanently.

/// The kinds of requests, which determine what changes and how it is shown.
namespace damage_kind {
enum : int {
    hp = 0,
    ep = 1,
    hit = 2,  ///< a hit of a normal attack
    critical_marker = 3,
    critical = 6,
    non_lethal = 8,  ///< poison and similar damage: ignores guards and leaves at least 1 HP
    weakness_marker = 9,
    raised_stat_marker = 11,   ///< 11 to 15: one for each stat, in the order of `stat`
    lowered_stat_marker = 16,  ///< 16 to 20: one for each stat, in the order of `stat`
    ep_loss = 22,
    overkill_marker = 23,
    hp_loss = 24,
    redirected = 26,  ///< already reflected or shared, so it can't be reflected or shared again
    hidden_hp = 27,   ///< changes HP without showing a number
    nothing = 28,     ///< changes nothing and only takes up time
    gauge = 29,
    hidden_ep = 31,  ///< changes EP without showing a number
    follow_up_critical_marker = 35,
    non_lethal_hit = 36,  ///< leaves at least 1 HP
    non_lethal_critical = 37,
    guarded = 38,  ///< fully blocked by equipment

    // No action uses the following kinds, but all rules support them.
    unflinching = 7,    ///< never reflected, and the target doesn't recoil
    ep_gain = 10,       ///< shown like `ep`, but never reduces EP
    hidden_gauge = 30,  ///< changes the break gauge without showing a number
    gauge_gain = 32,
    quiet_gauge = 33,      ///< handled like `hidden_gauge`
    unguarded_gauge = 34,  ///< like `hidden_gauge`, but ignores the target's guards
    never_reflected = 39,  ///< never reflected and never counted as overkill
    zero = 40,             ///< shows the number 0
};
}

/// Columns of `req_dam_tbl`.
namespace request_column {
enum : int { target, actor, kind, remaining_frames, wait, position, total_frames, elapsed_frames };
}

inline constexpr int kDamageFrames = 28, kMarkerFrames = 8;
/// Frames from a "critical" marker to its damage number.
inline constexpr int kFramesAfterMarker = 16;
inline constexpr std::int64_t kMaxDamage = 999'999'999;

struct DamageRequest {
    std::int64_t amount = 0;  ///< negative = loss, 0 = only shows a marker
    int kind = damage_kind::hp;
    int frames = kDamageFrames;
    int wait = 0;
    bool is_cost = false;  ///< the cost that a battler pays for its own action
    int source = -1;       ///< the battler that causes the change; -1 = the attacker
};

/// Queues a request after applying all protections of the target: an ally may take the hit, and the
/// damage may be blocked, reflected or turned into healing. Returns the amount that was queued for
/// the target.
std::int64_t BtlDamageReqCtrl(GameLib& app, int idx, const DamageRequest& request);
/// Like `BtlDamageReqCtrl`, but for hits: also counts the damage beyond an enemy's HP (overkill).
std::int64_t BtlDamageReqCtrl_O(GameLib& app, int idx, DamageRequest request);
/// Shows "miss" on a battler.
void MissDrawRequest(GameLib& app, int idx, int wait);

/// Queues a request unchanged. Returns false if the queue is full (500 requests).
bool BtlDamageReq(GameLib& app, int idx, const DamageRequest& request);

/// Whether a queued request is still waiting to be shown.
bool is_request_pending(const GameLib& app, int request);
/// Whether the queued requests will reduce a battler's HP to 0.
bool will_be_defeated(const GameLib& app, int idx);

bool IsHpDamageType(int kind);
bool is_gauge_kind(int kind);
/// Returns the ally that takes hits for a battler, or -1 if there is none.
int GetChangeKabauidx(const GameLib& app, int idx);

}  // namespace seirinki
