#include "menu/item_use.h"

#include <algorithm>

#include "data/tables/items.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Values of `item_use_mode`: what is used, and whether on one member or on the whole party.
enum UseMode : int { kNothing = 0, kItem = 1, kItemOnAll = 2, kSkill = 5, kSkillOnAll = 6 };

/// Item effects that act on the place instead of the party. The player isn't asked for another
/// target after using such an item.
constexpr int kLocationEffects[]{51, 52, 63};
constexpr int kTargetSelectionFlags = 0x2080;  // bits of `mnuFlg`

/// For an item or a skill that affects the whole party, the player chooses between two entries
/// instead of the members.
constexpr int kPartyEntries = 2;

void restart_target_selection(GameLib& app, int target_count) {
    app.selVec = app.selXlen = 1;
    app.selLoopMode = 0;
    app.selMax = target_count;
    app.selNum = app.selUse < target_count ? app.selUse : 0;
}

bool can_use_item_again(const GameLib& app) {
    const int item = app.use_item_num;
    if (item < 0 || item_get(app, item) <= 0) return false;
    return !std::ranges::count(kLocationEffects, GDAT::item_dat_tbl[item].effect);
}

bool is_user_alive(const GameLib& app) {
    const int user = get(app, saved::line_up[app.show_chr]);
    return chr_para_get(app, user, StatValue::hp) >= 1;
}

void end_item_use(GameLib& app) {
    app.use_item_num = -1;
    app.mnuFlg &= ~kTargetSelectionFlags;
    app.item_use_mode = kNothing;
    app.dialogAniTime = 0;
}

}  // namespace

void continue_item_use(GameLib& app) {
    const int mode = app.item_use_mode;
    switch (mode) {
        case kNothing:
            return;
        case kItem:
        case kItemOnAll:
            if (!can_use_item_again(app)) return end_item_use(app);
            return restart_target_selection(app,
                                            mode == kItemOnAll ? kPartyEntries : app.player_max);
        case kSkill:
        case kSkillOnAll:
            if (!is_user_alive(app)) return;
            return restart_target_selection(
                app, mode == kSkillOnAll ? kPartyEntries : leader_num_get(app));
        default:
            return end_item_use(app);
    }
}

}  // namespace seirinki
