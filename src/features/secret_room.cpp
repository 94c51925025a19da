/*
 * Sells levels of boosts for star stones and lets the player switch between the levels owned. The
 * record that all saves share keeps two numbers for a boost: the level bought and the level in
 * use. Both are read through `step_in`. The hooks from `secret_room_init` copy the bought levels
 * into a save and bring them back after loading.
 */
#include "features/secret_room.h"

#include <algorithm>

#include "data/engine/boosts.h"
#include "features/purchase.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

namespace {

Place bought(int boost) { return place::sys_byte(SYSDAT::himitu_tbl[boost].bought); }
Place chosen(int boost) { return place::sys_byte(SYSDAT::himitu_tbl[boost].chosen); }

/// Returns a stored level of a boost, limited to the levels that exist, because the record may be
/// corrupted.
int step_in(const GameLib& app, Place place, int boost) {
    // An empty list of steps gives a maximum of -1, and `std::clamp` must not get an upper bound
    // below the lower one.
    return std::clamp(get(app, place), 0, std::max(0, GetHimituLvMax(boost)));
}

/// A copy of the purchased levels in each save. It restores them if the record that all saves share
/// is lost.
constexpr PlaceList kRemembered = place::list(place::save_byte(6508), 12);

void remember_bought(GameLib& app, int) {
    for (int boost = 0; boost < kRemembered.count; ++boost)
        set(app, kRemembered[boost], GetHimituLv(app, boost));
}

void give_back_bought(GameLib& app, int) {
    for (int boost = 0; boost < kRemembered.count; ++boost) {
        const int steps = get(app, kRemembered[boost]);
        // Levels are only raised here: an older save with fewer of them must not take away what
        // was bought since.
        if (steps <= GetHimituLv(app, boost)) continue;
        for (const Place lost : {bought(boost), chosen(boost)}) set(app, lost, steps);
    }
}

}  // namespace

void secret_room_init(GameLib& app) {
    app.sys->before_save.push_back(remember_bought);
    app.sys->after_load.push_back(give_back_bought);
}

int GetHimituLv(const GameLib& app, int boost) { return step_in(app, bought(boost), boost); }

int GetHimituValue(const GameLib& app, int boost) { return step_in(app, chosen(boost), boost); }

int GetHimituLvMax(int boost) {
    // Level 0 has an entry too, so four steps make 3 the highest level.
    return static_cast<int>(SYSDAT::himitu_tbl[boost].steps.size()) - 1;
}

std::string GetHimituButtonText(const GameLib& app, int boost) {
    return SYSDAT::himitu_tbl[boost].steps.begin()[GetHimituValue(app, boost)];
}

// Goes round the owned levels: with 2 bought, 0, 1, 2, then 0 again.
void SetHimituNum(GameLib& app, int boost) {
    set(app, chosen(boost), (GetHimituValue(app, boost) + 1) % (GetHimituLv(app, boost) + 1));
    store_system_record(app);
}

int GetOpenMax(const GameLib& app, int boost) {
    return std::min(kakin_dat_get(app) / SYSDAT::himitu_tbl[boost].price,
                    GetHimituLvMax(boost) - GetHimituLv(app, boost));
}

bool SetHimituOpen(GameLib& app, int boost, int steps) {
    if (steps < 1 || steps > GetOpenMax(app, boost)) return false;
    Purchase purchase(app);
    // `purchase` has to exist before the stones are taken. Below, `bought` is written before
    // `chosen`, which reads the new level and so puts it in use at once.
    kakin_dat_add(app, -steps * SYSDAT::himitu_tbl[boost].price, false);
    set(app, bought(boost), GetHimituLv(app, boost) + steps);
    set(app, chosen(boost), GetHimituLv(app, boost));
    return purchase.keep();
}

}  // namespace seirinki
