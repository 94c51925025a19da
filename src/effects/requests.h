#pragma once

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// Effects have numbers, and files in `content/effects` that say what they look like. An effect can
// be shown at once, or requested: up to 200 requests wait until they are due, and keep their
// entries until all effects are over.

/// How an effect is shown.
struct EffectOptions {
    float size = 1;
    float wait = 0;         ///< seconds of the battle's time
    bool mirrored = false;  ///< for effects on the party, which faces the other way
    bool sounds = true;
    bool flat = false;  ///< on a 2D layer: its place is in dots of the screen
};

/// Shows an effect on the current layer. Its object is removed when the effect is over; effects
/// that mark a place stay until their object is destroyed.
rt::Object* efe_particle_set_sub(GameLib& app, int no, const Vec3& at,
                                 const EffectOptions& options = {});

/// Shows a ring where a finger touches, above everything else.
void make_particle(GameLib& app, int x, int y);

/// A request for an effect. Its place is in hundredths of a scene unit, like `efe_pos`.
struct EffectRequest {
    int number = -1;
    int x = 0, y = 0, z = 0;
    int battler = -1;  ///< the target; the effect moves to its body unless it stands at the feet
    int wait = 0;      ///< frames
    float size = 1;
    bool primary = true;  ///< if false, it makes no sound and leaves clock, camera and light alone
    bool aside = false;   ///< the battle doesn't wait for it
    bool misses = false;  ///< the attack misses, so the effect leaves out the hit
};

/// Requests an effect. Returns the request's entry, or -1 if no more can wait.
int effect_request_sub(GameLib& app, EffectRequest request);

/// Whether an effect with this number waits or is shown.
bool is_requested(const GameLib& app, int number);

/// Frees the entries of all requests when their effects are over. Call it once a frame, before
/// `draw_req_effect`.
void efe_control(GameLib& app);
/// Shows the requested effects that have waited long enough.
void draw_req_effect(GameLib& app);
/// Removes the effects that mark a place. Call it when whatever they warned of is over.
void remove_marks(GameLib& app);
/// Forgets all requests.
void efe_all_reset(GameLib& app);

}  // namespace seirinki
