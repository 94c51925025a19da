#include "field/actors/shoes.h"

#include <algorithm>

#include "data/tables/encounters.h"
#include "field/map/encounters.h"
#include "party/story.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kAvoid = 254, kLure = 255;

bool worn(GameLib& app, WornEffect effect) { return soubi_kouka_chk(app, -1, effect, 0) != 0; }

bool avoids(const GameLib& app) {
    return has_passed(app, Gate::avoiding_shoes) && get(app, place::encounter_shoes) == kAvoid;
}

/// Whether the magic statue of the party's current area has been used up (see `lure_spots_used`).
bool lure_used(const GameLib& app) {
    const int group = area_to_fight(app);
    const int lure = group < 0 ? 0 : std::max(0, GDAT::mayose_table[group][0]);
    return get(app, place::lure_spots_used[lure]);
}

}  // namespace

bool has_shoes(const GameLib& app) { return has_passed(app, Gate::dash_shoes); }

std::string_view worn_shoes(const GameLib& app) {
    const int soles = get(app, place::encounter_shoes);
    if (soles == kAvoid) return "フェルト";
    if (soles == kLure) return "鈴";
    return get(app, place::dash_on) ? "走る靴" : "いつもの靴";
}

bool IsDashShoesOn(const GameLib& app) {
    return has_passed(app, Gate::dash_shoes) && get(app, place::dash_on);
}

bool IsKyozetuShoesOn(GameLib& app) {
    return worn(app, WornEffect::prevents_encounters) || (avoids(app) && lure_used(app));
}

bool IsKyozetuShoesHalfOn(const GameLib& app) { return avoids(app) && !lure_used(app); }

bool IsYobiyoseShoesOn(GameLib& app) {
    return worn(app, WornEffect::calls_encounters) ||
           (has_passed(app, Gate::calling_shoes) && get(app, place::encounter_shoes) == kLure);
}

}  // namespace seirinki
