#include "platform/purse.h"

#include <algorithm>
#include <utility>

#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Index in `kakin_hensu` of the day on which the free daily bag of star stones was last taken,
/// stored as `day_count` + 1, or 0 for never.
constexpr std::size_t kBagOfDay = 3;

int today(const GameLib& app) { return get(app, place::day_count) + 1; }

}  // namespace

void kakin_dat_read(GameLib& app) { data_idx_load_short(app, record::premium, app.kakin_hensu); }

int kakin_dat_get(const GameLib& app) {
    const auto low = static_cast<std::uint16_t>(app.kakin_hensu[0]);
    return app.kakin_hensu[1] * 0x10000 + low;
}

bool kakin_dat_set(GameLib& app, int num, bool save_flg) {
    const auto before = app.kakin_hensu;
    app.kakin_hensu[0] = static_cast<std::int16_t>(num);
    app.kakin_hensu[1] = static_cast<std::int16_t>(num >> 16);
    app.kakin_hensu[2] = 1;
    if (!save_flg || data_idx_save_short(app, record::premium, app.kakin_hensu) > 0) return true;
    app.kakin_hensu = before;
    return false;
}

bool kakin_dat_add(GameLib& app, int num, bool save_flg) {
    return kakin_dat_set(app, std::min(kakin_dat_get(app) + num, kMostStones), save_flg);
}

bool bag_waits(const GameLib& app) { return app.kakin_hensu[kBagOfDay] != today(app); }

bool take_bag(GameLib& app) {
    if (!bag_waits(app)) return false;
    const auto before =
        std::exchange(app.kakin_hensu[kBagOfDay], static_cast<std::int16_t>(today(app)));
    if (kakin_dat_add(app, kStonesOfABag, true)) return true;
    app.kakin_hensu[kBagOfDay] = before;
    return false;
}

void kakin_point_add(GameLib& app, int addPoint, bool req) {
    if (req) {
        app.sys->kakin_point_add_req = addPoint;
    } else {
        kakin_dat_add(app, addPoint, true);
    }
}

void kakin_point_add_ctrl(GameLib& app) {
    const int wanted = std::exchange(app.sys->kakin_point_add_req, 0);
    if (wanted != 0) kakin_dat_add(app, wanted, true);
}

}  // namespace seirinki
