#pragma once

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// Each effect has a number and is defined by a file in `content/effects`. An effect can be shown
// immediately, or requested for later. Up to 200 requests are stored; they keep their entries until
// all effects are over.

/// How an effect is shown.
struct EffectOptions {
    float size = 1;
    float wait = 0;            ///< delay in seconds of battle time
    bool is_mirrored = false;  ///< for effects on the party, which faces the opposite direction
    bool has_sound = true;
    bool is_2d = false;  ///< shown on a 2D layer, with its position in screen pixels
};

/// Shows an effect on the current layer. Its object is removed when the effect is over. An effect
/// that only marks a position is repeated until its object is destroyed.
rt::Object* efe_particle_set_sub(GameLib& app, int no, const Vec3& at,
                                 const EffectOptions& options = {});

/// Shows a ring at a touched position, above everything else.
void make_particle(GameLib& app, int x, int y);

/// A request for an effect. Its position is in hundredths of a scene unit, like `efe_pos`.
struct EffectRequest {
    int effect_id = -1;
    int x = 0, y = 0, z = 0;
    int battler = -1;  ///< the target; the effect is moved to the centre of its body unless the
                       ///< effect belongs at the feet
    int wait = 0;      ///< frames
    float size = 1;
    /// If false, the effect has no sound and doesn't change the clock, the camera or the light.
    bool is_primary = true;
    bool in_background = false;  ///< the battle doesn't wait for this effect
    /// The attack misses, so the parts of the effect for the hit are skipped.
    bool is_miss = false;
};

/// Requests an effect. Returns the index of the request, or -1 if there are too many requests.
int effect_request_sub(GameLib& app, EffectRequest request);

/// Whether an effect with this number was requested. Stays true after the effect has ended, until
/// all requested effects are over.
bool is_requested(const GameLib& app, int effect_id);

/// Frees the entries of all requests once all effects are over. Call once per frame, before
/// `draw_req_effect`.
void efe_control(GameLib& app);
/// Starts the requested effects whose delay is over.
void draw_req_effect(GameLib& app);
/// Removes looping effects, such as those that show which members an enemy's skill is going to hit.
/// Call at the end of an action.
void remove_looping_effects(GameLib& app);
/// Clears all requests.
void efe_all_reset(GameLib& app);

}  // namespace seirinki
