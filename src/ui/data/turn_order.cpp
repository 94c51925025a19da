#include "ui/data/turn_order.h"

#include <algorithm>

#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/view/battler_icons.h"
#include "party/roster.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kPlaces = 15;

bool takes_part(const GameLib& app, int battler) {
    return is_battler(battler) &&
           (app.btl_chr_hp[battler] > 0 || app.btl_chr_flg3[battler] & mark3::isolated);
}

/// Sets the offset of an icon that is sliding to a new place, which takes six frames.
void slide(const GameLib& app, int place, CharQueData& icon) {
    constexpr float kFrames = 6;
    const auto& [battler, frames, from, changes] = app.keep_act_order_tbl[place];
    const auto done = static_cast<float>(frames) / kFrames;
    icon.isTurnChg = changes != 0;
    if (icon.isTurnChg) {
        icon.ofsX = done;
    } else if (from != -1) {
        icon.ofsX = (1 - done) * static_cast<float>(from - place);
    }
}

}  // namespace

CharQueData face_of(const GameLib& app, int battler) {
    CharQueData face{.battler = battler};
    if (IsBtlPlayer(app, battler)) face.chrIconID = GetCharaID(app, battler);
    if (face.chrIconID < 0) face.monIconID = enemy_face(app, battler);
    return face;
}

bool chooses_targets(const GameLib& app) {
    return app.btl_pha == battle_phase::action || app.btl_pha == battle_phase::choose_of_party ||
           app.btl_pha == battle_phase::choose_enemy;
}

std::vector<CharQueData> GetQueData(const GameLib& app) {
    std::vector<CharQueData> icons;
    for (int place = 0; place < kPlaces; ++place) {
        const int battler = app.btl_act_order_tbl[place];
        if (!takes_part(app, battler)) continue;
        CharQueData& icon = icons.emplace_back(face_of(app, battler));
        slide(app, place, icon);
        icon.isTarget = chooses_targets(app) && IsBtlTargetSetChr(app, battler);
    }
    return icons;
}

std::vector<int> next_turns(const GameLib& app) {
    std::vector<int> order;
    const auto add = [&](int battler) {
        if (takes_part(app, battler) && !std::ranges::count(order, battler))
            order.push_back(battler);
    };
    for (const int battler : app.btl_act_order_tbl) add(battler);
    // Then add the battlers that are too slow to be in `btl_act_order_tbl`.
    for (int i = 0; i < queue_length(app); ++i) add(app.btl_act_que_tbl[i]);
    return order;
}

std::vector<int> GetTargetData(const GameLib& app) {
    std::vector<int> places;
    if (!chooses_targets(app) || IsBtlActIconMove(app)) return places;
    std::vector<int> taken{acting_battler(app)};
    for (int place = 1; place < kPlaces; ++place) {
        const int battler = app.btl_act_order_tbl[place];
        if (!takes_part(app, battler) || std::ranges::count(taken, battler)) continue;
        if (!IsBtlTargetSetChr(app, battler)) continue;
        taken.push_back(battler);
        places.push_back(place);
    }
    return places;
}

}  // namespace seirinki::XdGUI
