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

/// A screen effect that is changing gradually to the value that an event has requested.
struct MovingEffect {
    ScreenEffect effect;
    float target;
    float step;  ///< change per frame
    int frames;  ///< frames left
};

/// The bloom setting that was last applied (see map_look.h).
struct BloomShown {
    int row = -1;
    int quality = -1;
};

/// The vignette (dark screen edges) of the current part of the map. It isn't shown while a scene
/// has set its own vignette.
struct EdgesShown {
    int row = 0;
    float intensity = 0;
    bool of_scene = false;
};

/// The state of the field in the last frame, for fading from that frame to the next one.
struct FieldShown {
    int map = -1, scene = 0;
    std::bitset<kFieldCharacters> people{}, seen{};
    Vec2 view{0};  ///< upper left corner of the view
    float zoom = 1;
    Vec2 leader{0};
    bool led = false;    ///< the leader was visible
    bool leapt = false;  ///< a scene has moved a character since that frame
    int told = 0;        ///< frames since the last message or scripted event
    int frames = 0;
};

struct WaitingEffect : EffectRequest {
    int actor = -1;  ///< battler
    bool shown = false;
    bool landed = false;  ///< the effect has hit, so the battle continues
};

/// Changes that effects make to the battle's camera (see battle_view.h).
struct ViewWork {
    Vec3 towards{0}, asked{0};
    float closer = 1, wanted = 1;
    float tilt = 0, wanted_tilt = 0;          ///< degrees
    int jolt = 0, negative = 0, opening = 0;  ///< frames left
    float darkness = 0;                       ///< caused by the current skill
};

/// A light of the map in its current state for this frame.
struct MapGlow {
    Vec2 at;
    float radius;
    Colour colour;
};

/// All tints and weather areas of the map, and the tint and weather that are currently shown.
struct AirWork {
    std::vector<std::pair<MapLightCtrl::Spot, MapAir::Tint>> tints;
    std::vector<std::pair<MapLightCtrl::Spot, MapAir::Weather>> weathers;
    std::vector<std::pair<MapLightCtrl::Spot, int>> edges;
    MapAir::Tint tint;
    MapAir::Weather weather = MapAir::Weather::none;
    float strength = 0;  ///< of the weather, from 0 to 1
    Vec2 seen{0};        ///< corner of the view
    bool fresh = true;   ///< the next change happens immediately, not gradually
};

struct EffectWork {
    rt::Handle<rt::Object> of_battle;  ///< holds all effects that a battle has shown
    std::array<WaitingEffect, 200> requests;
    /// Incremented when all requests are cleared, so that effects from before are ignored.
    int round = 0;
    /// Looping effects, which have to be removed explicitly.
    std::vector<rt::Handle<rt::Object>> marks;
    std::shared_ptr<EffectBook> book;  ///< null if the game runs without a screen
    int actor = -1;                    ///< the acting battler of the effects that are requested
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
    std::vector<Vec2> wake;  ///< previous positions of the ship, newest first
    std::vector<MapGuise::Guise> guises;
};

}  // namespace seirinki
