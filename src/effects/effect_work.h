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

// The internal state of the effects. Only files in src/effects include this header.

namespace seirinki {

/// A screen effect that is changing to the value that an event wants.
struct MovingEffect {
    ScreenEffect effect;
    float target;
    float step;  ///< change per frame
    int frames;  ///< still to go
};

/// The map's look that was applied last (see map_look.h).
struct BloomShown {
    int row = -1;
    int quality = -1;
};

/// The dark edges of the picture at the place in view. They aren't shown while a scene has set
/// edges of its own.
struct EdgesShown {
    int row = 0;
    float intensity = 0;
    bool of_scene = false;
};

/// What the field showed last, to fade from there to the next picture.
struct FieldShown {
    int map = -1, scene = 0;
    std::bitset<kFieldCharacters> people{}, seen{};
    Vec2 view{0};  ///< its upper left corner
    float zoom = 1;
    Vec2 leader{0};
    bool led = false;    ///< the leader was in sight
    bool leapt = false;  ///< a character was put at another place since
    int told = 0;        ///< frames since the last message or scripted event
    int frames = 0;
};

struct WaitingEffect : EffectRequest {
    int actor = -1;  ///< battler
    bool shown = false;
    bool landed = false;  ///< its blow has landed, so the battle goes on
};

/// What effects do to the battle's camera, see battle_view.h.
struct ViewWork {
    Vec3 towards{0}, asked{0};
    float closer = 1, wanted = 1;
    float tilt = 0, wanted_tilt = 0;          ///< degrees
    int jolt = 0, negative = 0, opening = 0;  ///< frames left
    float darkness = 0;                       ///< caused by the current skill
};

/// A light of the map as it shines in this frame.
struct MapGlow {
    Vec2 at;
    float radius;
    Colour colour;
};

/// All tints and weathers of the map, and those that are shown in this frame.
struct AirWork {
    std::vector<std::pair<MapLightCtrl::Spot, MapAir::Tint>> tints;
    std::vector<std::pair<MapLightCtrl::Spot, MapAir::Weather>> weathers;
    std::vector<std::pair<MapLightCtrl::Spot, int>> edges;
    MapAir::Tint tint;
    MapAir::Weather weather = MapAir::Weather::none;
    float strength = 0;  ///< of the weather, from 0 to 1
    Vec2 seen{0};        ///< corner of the view
    bool fresh = true;   ///< the next change happens at once, not gradually
};

struct EffectWork {
    rt::Handle<rt::Object> of_battle;  ///< holds all effects that a battle has shown
    std::array<WaitingEffect, 200> requests;
    int round = 0;  ///< grows when all requests are forgotten; older effects no longer count
    std::vector<rt::Handle<rt::Object>> marks;  ///< effects without an end of their own
    std::shared_ptr<EffectBook> book;           ///< null without a screen
    int actor = -1;  ///< the acting battler of the effects that are requested
    ViewWork view;
    Vec3 point_light{0};  ///< place of an effect's light relative to the effect; see kOwnPlace
    BloomShown bloom;
    EdgesShown edges;
    FieldShown field;
    std::vector<MovingEffect> moving;
    std::vector<MapLightCtrl::Spot> map_lights;
    std::vector<MapGlow> map_glows;
    std::vector<Colour> map_darkness;  ///< at the corners of a grid
    std::vector<float> map_rays;       ///< angles of the rays of the light that is being drawn
    AirWork air;
    std::vector<Vec2> wake;  ///< where the ship has been, the newest first
    std::vector<MapGuise::Guise> guises;
};

}  // namespace seirinki
