/*
 * Sells boosts level by level for star stones and lets the player switch between the levels
 * bought. The system record has two values for each boost: the level purchased and the level
 * active now. The hooks from `secret_room_init` copy purchased levels into each save and bring
 * lost ones back after loading, so they must be registered before the first save or load.
 */
#include "activities/secret_room.h"

#include <algorithm>

#include "activities/purchase.h"
#include "data/engine/boosts.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

namespace {

SavedValue purchased_level(int boost) {
    return saved::sys_byte(SYSDAT::himitu_tbl[boost].max_level_byte);
}
SavedValue active_level(int boost) { return saved::sys_byte(SYSDAT::himitu_tbl[boost].level_byte); }

/// Returns a stored level of a boost, limited to the levels that exist, because the record may be
/// corrupted.
int stored_boost_level(const GameLib& app, SavedValue saved, int boost) {
    // A boost without level texts has a maximum of -1. The inner `max` makes that 0, because
    // `clamp` needs an upper limit that isn't below the lower one.
    return std::clamp(get(app, saved), 0, std::max(0, GetHimituLvMax(boost)));
}

/// A copy of the purchased levels in each save. It restores them if the record that all saves share
/// is lost.
constexpr SavedList kPurchasedLevelsBackup = saved::list(saved::save_byte(6508), 12);

void back_up_purchased_levels(GameLib& app, int) {
    for (int boost = 0; boost < kPurchasedLevelsBackup.count; ++boost)
        set(app, kPurchasedLevelsBackup[boost], GetHimituLv(app, boost));
}

void restore_purchased_levels(GameLib& app, int) {
    for (int boost = 0; boost < kPurchasedLevelsBackup.count; ++boost) {
        const int level_count = get(app, kPurchasedLevelsBackup[boost]);
        // Levels are only raised: a save with a backup of 1 doesn't lower a level of 3. A restored
        // level also becomes the active one.
        if (level_count <= GetHimituLv(app, boost)) continue;
        for (const SavedValue saved : {purchased_level(boost), active_level(boost)})
            set(app, saved, level_count);
    }
}

}  // namespace

void secret_room_init(GameLib& app) {
    app.sys->before_save.push_back(back_up_purchased_levels);
    app.sys->after_load.push_back(restore_purchased_levels);
}

int GetHimituLv(const GameLib& app, int boost) {
    return stored_boost_level(app, purchased_level(boost), boost);
}

int GetHimituValue(const GameLib& app, int boost) {
    return stored_boost_level(app, active_level(boost), boost);
}

int GetHimituLvMax(int boost) {
    // Level 0 has a text too, so five texts mean a maximum of 4.
    return static_cast<int>(SYSDAT::himitu_tbl[boost].level_texts.size()) - 1;
}

std::string GetHimituButtonText(const GameLib& app, int boost) {
    return SYSDAT::himitu_tbl[boost].level_texts.begin()[GetHimituValue(app, boost)];
}

// Steps to the next level and wraps around: with level 2 purchased, the order is 0, 1, 2, 0.
void SetHimituNum(GameLib& app, int boost) {
    set(app, active_level(boost), (GetHimituValue(app, boost) + 1) % (GetHimituLv(app, boost) + 1));
    store_system_record(app);
}

int GetOpenMax(const GameLib& app, int boost) {
    // With 700 stones and a price of 300, the stones pay for 2 levels, but if only 1 is left, the
    // result is 1.
    return std::min(kakin_dat_get(app) / SYSDAT::himitu_tbl[boost].price,
                    GetHimituLvMax(boost) - GetHimituLv(app, boost));
}

bool SetHimituOpen(GameLib& app, int boost, int level_count) {
    if (level_count < 1 || level_count > GetOpenMax(app, boost)) return false;
    Transaction transaction(app);
    // The order of the next two `set` calls matters: the second reads the purchased level that the
    // first has just raised, and makes it active.
    kakin_dat_add(app, -level_count * SYSDAT::himitu_tbl[boost].price, kStoreLater);
    set(app, purchased_level(boost), GetHimituLv(app, boost) + level_count);
    set(app, active_level(boost), GetHimituLv(app, boost));
    return transaction.commit();
}

}  // namespace seirinki
