/*
 * Works out which shoes count right now from two saved settings, one for running and one for
 * encounters. The tests for effects also ask whether the story has unlocked the shoes, and worn
 * gear can prevent or attract encounters without any shoes.
 */
#include "field/actors/shoes.h"

#include <algorithm>

#include "field/map/encounters.h"
#include "party/equipped_gear.h"
#include "party/story_points.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kAvoidingShoes = 254, kLuringShoes = 255;

bool has_gear_effect(GameLib& app, GearEffect effect) {
    constexpr int kAnyMember = -1;
    return soubi_kouka_chk(app, kAnyMember, effect) != 0;
}

bool avoids_encounters(const GameLib& app) {
    return has_reached(app, StoryPoint::avoiding_shoes) &&
           get(app, saved::encounter_shoes) == kAvoidingShoes;
}

/// Whether the magic statue of the party's current area has been used up (see
/// `used_up_lure_areas`).
bool is_lure_used(const GameLib& app) {
    // A negative statue number becomes 0 to keep the index valid, so such an area reads the flag
    // of entry 0.
    const int statue = std::max(0, magic_statue_of(battle_encounter_area(app)));
    return get(app, saved::used_up_lure_areas[statue]);
}

}  // namespace

bool can_change_shoes(const GameLib& app) { return has_reached(app, StoryPoint::dash_shoes); }

std::string_view equipped_shoes_name(const GameLib& app) {
    // The encounter setting comes first: with 254 stored, the name is フェルト even while running is
    // switched on.
    const int shoes = get(app, saved::encounter_shoes);
    if (shoes == kAvoidingShoes) return "フェルト";
    if (shoes == kLuringShoes) return "鈴";
    return get(app, saved::dash_on) ? "走る靴" : "いつもの靴";
}

bool IsDashShoesOn(const GameLib& app) {
    return has_reached(app, StoryPoint::dash_shoes) && get(app, saved::dash_on);
}

bool IsKyozetuShoesOn(GameLib& app) {
    return has_gear_effect(app, GearEffect::no_encounters) ||
           (avoids_encounters(app) && is_lure_used(app));
}

bool IsKyozetuShoesHalfOn(const GameLib& app) {
    // Looks only at the shoes. If gear prevents encounters, this can be true together with
    // `IsKyozetuShoesOn`.
    return avoids_encounters(app) && !is_lure_used(app);
}

bool IsYobiyoseShoesOn(GameLib& app) {
    return has_gear_effect(app, GearEffect::constant_encounters) ||
           (has_reached(app, StoryPoint::calling_shoes) &&
            get(app, saved::encounter_shoes) == kLuringShoes);
}

}  // namespace seirinki
