/*
 * Keeps the star stones and the day of the last free bag in one small array of 16-bit values,
 * which is loaded and stored as a single record. Every change of the number goes through
 * `kakin_dat_set`, which undoes it in memory if storing fails. Requested additions wait in
 * `kakin_point_add_req` until the next `kakin_point_add_ctrl`.
 */
#include "platform/purse.h"

#include <algorithm>
#include <utility>

#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Indices in `kakin_hensu`, the record of the purse.
constexpr int kStonesLow = 0, kStonesHigh = 1;  ///< the halves of the number of star stones
constexpr int kIsInitialised = 2;
/// The day on which the free daily bag of star stones was last taken, stored as `day_count` + 1, or
/// 0 for never.
constexpr int kLastBagDay = 3;

// The + 1 keeps day 0 distinct from the 0 that means no bag was ever taken.
int today(const GameLib& app) { return get(app, saved::day_count) + 1; }

}  // namespace

void kakin_dat_read(GameLib& app) { data_idx_load_short(app, record::premium, app.kakin_hensu); }

int kakin_dat_get(const GameLib& app) {
    // The low half must be read as unsigned. For example, 99,999 is stored as 1 and -31,073; the
    // cast turns the latter back into 34,463, and 65,536 + 34,463 is 99,999.
    const auto low = static_cast<std::uint16_t>(app.kakin_hensu[kStonesLow]);
    return app.kakin_hensu[kStonesHigh] * 0x10000 + low;
}

bool kakin_dat_set(GameLib& app, int num, bool save_flg) {
    const auto previous = app.kakin_hensu;
    app.kakin_hensu[kStonesLow] = static_cast<std::int16_t>(num);
    app.kakin_hensu[kStonesHigh] = static_cast<std::int16_t>(num >> 16);
    app.kakin_hensu[kIsInitialised] = 1;
    if (!save_flg || data_idx_save_short(app, record::premium, app.kakin_hensu) > 0) return true;
    app.kakin_hensu = previous;
    return false;
}

bool kakin_dat_add(GameLib& app, int num, bool save_flg) {
    return kakin_dat_set(app, std::min(kakin_dat_get(app) + num, kMaxStones), save_flg);
}

bool is_daily_bag_available(const GameLib& app) {
    return app.kakin_hensu[kLastBagDay] != today(app);
}

bool take_daily_bag(GameLib& app) {
    if (!is_daily_bag_available(app)) return false;
    // The day changes first, because `kakin_dat_add` stores the whole array and so writes day and
    // stones together.
    const auto previous =
        std::exchange(app.kakin_hensu[kLastBagDay], static_cast<std::int16_t>(today(app)));
    if (kakin_dat_add(app, kStonesPerDailyBag, kStoreNow)) return true;
    // The rollback in `kakin_dat_set` restores a copy that already contains the new day, so the
    // day has to be reset here.
    app.kakin_hensu[kLastBagDay] = previous;
    return false;
}

void kakin_point_add(GameLib& app, int addPoint, bool req) {
    if (req) {
        app.sys->kakin_point_add_req = addPoint;
    } else {
        kakin_dat_add(app, addPoint, kStoreNow);
    }
}

void kakin_point_add_ctrl(GameLib& app) {
    const int requested = std::exchange(app.sys->kakin_point_add_req, 0);
    if (requested != 0) kakin_dat_add(app, requested, kStoreNow);
}

}  // namespace seirinki
