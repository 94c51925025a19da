#include "ui/data/turn_order.h"

#include <algorithm>

#include "battle/actions/living_battlers.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/view/battler_icons.h"
#include "party/roster.h"
#include "state/game_lib.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kVisibleTurns = 15;

/// Whether an entry of the turn order is a living battler. Entries can also be empty.
bool is_living_battler(const GameLib& app, int battler) {
    return is_battler(battler) && IsBtlAliveChr(app, battler);
}

/// Sets the offset of an icon that is sliding to a new place, which takes six frames. When a new
/// turn begins, all icons slide by one place, and `ofsX` is the part of it that they have already
/// slid. Otherwise, `ofsX` is the number of places that the icon still has to slide.
void set_slide_offset(const GameLib& app, int index, CharQueData& icon) {
    constexpr float kFrames = 6;
    const auto& [battler, frames, previous_index, new_turn] = app.keep_act_order_tbl[index];
    const auto progress = static_cast<float>(frames) / kFrames;
    icon.isTurnChg = new_turn != 0;
    if (icon.isTurnChg) {
        icon.ofsX = progress;
    } else if (previous_index != -1) {
        const int distance = previous_index - index;
        icon.ofsX = (1 - progress) * static_cast<float>(distance);
    }
}

}  // namespace

CharQueData turn_order_icon(const GameLib& app, int battler) {
    CharQueData icon{.battler = battler};
    if (IsBtlPlayer(app, battler)) icon.chrIconID = GetCharaID(app, battler);
    if (icon.chrIconID < 0) icon.monIconID = enemy_face_pattern(app, battler);
    return icon;
}

bool are_targets_shown(const GameLib& app) {
    return app.btl_pha == battle_phase::action ||
           app.btl_pha == battle_phase::choose_party_target ||
           app.btl_pha == battle_phase::choose_enemy_target;
}

std::vector<CharQueData> GetQueData(const GameLib& app) {
    std::vector<CharQueData> icons;
    for (int index = 0; index < kVisibleTurns; ++index) {
        const int battler = app.btl_act_order_tbl[index];
        if (!is_living_battler(app, battler)) continue;
        CharQueData& icon = icons.emplace_back(turn_order_icon(app, battler));
        set_slide_offset(app, index, icon);
        icon.isTarget = are_targets_shown(app) && IsBtlTargetSetChr(app, battler);
    }
    return icons;
}

std::vector<int> battlers_in_turn_order(const GameLib& app) {
    std::vector<int> order;
    const auto add = [&](int battler) {
        const bool is_listed = std::ranges::count(order, battler) > 0;
        if (!is_listed && is_living_battler(app, battler)) order.push_back(battler);
    };
    for (const int battler : app.btl_act_order_tbl) add(battler);
    // Then add the battlers that are too slow to be in `btl_act_order_tbl`.
    for (int i = 0; i < queue_length(app); ++i) add(app.btl_act_que_tbl[i]);
    return order;
}

std::vector<int> GetTargetData(const GameLib& app) {
    std::vector<int> indices;
    if (!are_targets_shown(app) || IsBtlActIconMove(app)) return indices;
    std::vector<int> listed_battlers{acting_battler(app)};
    // The acting battler is at index 0.
    for (int index = 1; index < kVisibleTurns; ++index) {
        const int battler = app.btl_act_order_tbl[index];
        const bool is_listed = std::ranges::count(listed_battlers, battler) > 0;
        if (is_listed || !is_living_battler(app, battler) || !IsBtlTargetSetChr(app, battler))
            continue;
        listed_battlers.push_back(battler);
        indices.push_back(index);
    }
    return indices;
}

}  // namespace seirinki::XdGUI
