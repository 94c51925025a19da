#pragma once

#include <array>
#include <bitset>
#include <memory>
#include <utility>
#include <vector>

#include "effects/effect_book.h"
#include "effects/map_air.h"
#include "effects/map_guise.h"
#include "effects/map_lights.h"
#include "effects/requests.h"
#include "effects/screen_effects.h"
#include "field/actors/bodies.h"
#include "runtime/scene.h"

// What the effects room keeps for itself. Other rooms don't include this.

namespace seirinki {

/// A screen effect on its way to where an event wants it.
struct MovingEffect {
    ScreenEffect effect;
    float target;
    float step;  ///< a frame
    int frames;  ///< still to go
};

/// The map's look that was last taken.
struct BloomShown {
    int row = -1;
    int quality = -1;
};

/// The dark edges of the place in view. While a scene has its own, they wait.
struct EdgesShown {
    int row = 0;
    float intensity = 0;
    bool of_scene = false;
};

/// What was last seen on the field, and for how long it still fades.
struct FieldShown {
    int map = -1, scene = 0;
    std::bitset<kFieldCharacters> people{}, seen{};
    Vec2 view{0};  ///< its upper left corner
    float zoom = 1;
    Vec2 leader{0};
    bool led = false;    ///< the leader was in sight
    bool leapt = false;  ///< somebody was put elsewhere since
    int told = 0;        ///< frames since something was told or happened by itself
    int frames = 0;
};

struct WaitingEffect : EffectRequest {
    int actor = -1;  ///< battler
    bool shown = false;
    bool landed = false;  ///< its blow has: the battle goes on
};

/// What effects do to the battle's camera, see battle_view.h.
struct ViewWork {
    Vec3 towards{0}, asked{0};
    float closer = 1, wanted = 1;
    float tilt = 0, wanted_tilt = 0;          ///< degrees
    int jolt = 0, negative = 0, opening = 0;  ///< frames left
    float darkness = 0;                       ///< of the skill that is seen
};

/// A light of the map as it shines in this frame.
struct MapGlow {
    Vec2 at;
    float radius;
    Colour colour;
};

/// The map's tints and weathers, and what of them is there in this frame.
struct AirWork {
    std::vector<std::pair<MapLightCtrl::Spot, MapAir::Tint>> tints;
    std::vector<std::pair<MapLightCtrl::Spot, MapAir::Weather>> weathers;
    std::vector<std::pair<MapLightCtrl::Spot, int>> edges;
    MapAir::Tint tint;
    MapAir::Weather weather = MapAir::Weather::none;
    float strength = 0;  ///< of the weather, from 0 to 1
    Vec2 seen{0};        ///< corner of the view
    bool fresh = true;   ///< changes at once
};

struct EffectWork {
    rt::Handle<rt::Object> of_battle;  ///< holds all effects that a battle has shown
    std::array<WaitingEffect, 200> requests;
    int round = 0;  ///< grows when all requests are forgotten; older effects no longer count
    std::vector<rt::Handle<rt::Object>> marks;  ///< effects without an end of their own
    std::shared_ptr<EffectBook> book;           ///< none without a screen
    int actor = -1;                             ///< battler for whom effects are asked for
    ViewWork view;
    Vec3 point_light{0};  ///< how far from an effect its light is; kOwnPlace keeps what it has
    BloomShown bloom;
    EdgesShown edges;
    FieldShown field;
    std::vector<MovingEffect> moving;
    std::vector<MapLightCtrl::Spot> map_lights;
    std::vector<MapGlow> map_glows;
    std::vector<Colour> map_darkness;  ///< at the corners of a grid
    std::vector<float> map_rays;       ///< of the light that is drawn, as angles
    AirWork air;
    std::vector<Vec2> wake;  ///< where the ship has been, the newest first
    std::vector<MapGuise::Guise> guises;
};

}  // namespace seirinki
