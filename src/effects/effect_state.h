#pragma once

#include <array>
#include <bitset>
#include <memory>
#include <utility>
#include <vector>

#include "effects/effect_book.h"
#include "effects/map_lights.h"
#include "effects/map_overrides.h"
#include "effects/map_weather.h"
#include "effects/requests.h"
#include "effects/screen_effects.h"
#include "field/actors/character_flags.h"
#include "runtime/scene.h"

// The internal state of the effects. Only files in src/effects include this header.

namespace seirinki {

/// A screen effect that is changing gradually to the value that an event has requested.
struct ScreenEffectChange {
    ScreenEffect effect;
    float target;
    float step;  ///< change per frame
    int frames;  ///< frames left
};

/// The bloom setting that was last applied (see bloom.h).
struct AppliedBloom {
    int row = -1;
    int quality = -1;
};

/// The vignette (dark screen edges) of the current part of the map. It isn't shown while a scene
/// has set its own vignette.
struct AppliedVignette {
    int row = 0;
    float intensity = 0;
    bool is_set_by_scene = false;
};

/// The positions of the view and the leader in a frame of the field.
struct FieldView {
    Vec2 top_left{0};
    float zoom = 1;
    Vec2 leader{0};
    bool is_leader_visible = false;
};

/// The state of the field in the last frame, for fading from that frame to the next one.
struct FieldSnapshot {
    int map = -1, scene = 0;
    std::bitset<kFieldCharacters> present{}, visible{};
    FieldView view;                     ///< during a fade, the view from which it started
    bool has_character_jumped = false;  ///< a scene has moved a character since that frame
    int frames_since_message = 0;       ///< frames since the last message or scripted event
    int fade_frames = 0;
};

struct QueuedEffect : EffectRequest {
    int actor = -1;  ///< battler
    bool has_started = false;
    bool has_hit = false;  ///< the effect has hit, so the battle continues
};

/// Changes that effects make to the battle's camera (see battle_view.h).
struct CameraState {
    Vec3 target{0}, wanted_target{0};
    float zoom = 1, wanted_zoom = 1;
    float tilt = 0, wanted_tilt = 0;                               ///< degrees
    int jolt_frames = 0, inverted_frames = 0, opening_frames = 0;  ///< frames left
    float darkness = 0;                                            ///< caused by the current skill
};

/// A light of the map in its current state for this frame.
struct MapGlow {
    Vec2 position;
    float radius;
    Colour colour;
};

/// All tints and weather areas of the map, and the tint and weather that are currently shown.
struct AtmosphereState {
    std::vector<std::pair<MapLightCtrl::Zone, MapAtmosphere::Tint>> tints;
    std::vector<std::pair<MapLightCtrl::Zone, MapAtmosphere::Weather>> weathers;
    std::vector<std::pair<MapLightCtrl::Zone, int>> vignettes;
    MapAtmosphere::Tint tint;
    MapAtmosphere::Weather weather = MapAtmosphere::Weather::none;
    float strength = 0;        ///< of the weather, from 0 to 1
    Vec2 view_corner{0};       ///< corner of the view
    bool is_immediate = true;  ///< the next change happens immediately, not gradually
};

struct EffectSystem {
    rt::Handle<rt::Object> battle_effects;  ///< holds all effects that a battle has shown
    std::array<QueuedEffect, 200> requests;
    /// Incremented when all requests are cleared, so that effects from before are ignored.
    int generation = 0;
    /// Looping effects, which have to be removed explicitly.
    std::vector<rt::Handle<rt::Object>> looping_effects;
    std::shared_ptr<EffectLibrary> library;  ///< null if the game runs without a screen
    int actor = -1;  ///< the acting battler of the effects that are requested
    CameraState camera;
    Vec3 point_light{
        0};  ///< position of an effect's light relative to the effect; see `kSameAsEffect`
    AppliedBloom bloom;
    AppliedVignette vignette;
    FieldSnapshot field_snapshot;
    std::vector<ScreenEffectChange> screen_effect_changes;
    /// The lights of the map, and the walls and pits that limit them.
    std::vector<MapLightCtrl::Zone> light_zones;
    std::vector<MapGlow> map_glows;
    std::vector<Colour> map_darkness;     ///< at the corners of a grid
    std::vector<float> light_ray_angles;  ///< angles of the rays of the light that is being drawn
    AtmosphereState atmosphere;
    std::vector<Vec2> wake;  ///< previous positions of the ship, newest first
    std::vector<MapOverrides::Override> map_overrides;
};

}  // namespace seirinki
