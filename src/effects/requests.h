#pragma once

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// Effects go by number; `content/effects` says what each looks like. They can be shown at once, or
// asked for: up to 200 wait for their moment and are counted until all of them are over.

/// How an effect is shown.
struct EffectOptions {
    float size = 1;
    float wait = 0;         ///< seconds of the battle's time
    bool mirrored = false;  ///< as the party's are, which looks to the other side
    bool sounds = true;
    bool flat = false;  ///< on a 2D layer: its place is in dots of the screen
};

/// Shows an effect on the current layer. The object goes by itself when it is over; effects that
/// mark a place stay until it is destroyed.
rt::Object* efe_particle_set_sub(GameLib& app, int no, const Vec3& at,
                                 const EffectOptions& options = {});

/// A ring where a finger touches, above everything else.
void make_particle(GameLib& app, int x, int y);

/// An effect that waits. Its place is in hundredths of a scene unit, as `efe_pos` holds it.
struct EffectRequest {
    int number = -1;
    int x = 0, y = 0, z = 0;
    int battler = -1;  ///< to whom it belongs; it goes to the middle of the body if it should
    int wait = 0;      ///< frames
    float size = 1;
    bool primary = true;  ///< others are silent
    bool aside = false;   ///< the battle doesn't wait for it
    bool misses = false;  ///< nothing is shown of the hit
};

/// Asks for an effect. The result is its entry, or -1 when nothing more can wait.
int effect_request_sub(GameLib& app, EffectRequest request);

/// Whether such an effect waits or is seen.
bool is_requested(const GameLib& app, int number);

/// Frees entries when all effects are over. Once a frame, before `draw_req_effect`.
void efe_control(GameLib& app);
/// Shows what has waited long enough.
void draw_req_effect(GameLib& app);
/// Ends the effects that mark a place: whatever they warned of is over.
void remove_marks(GameLib& app);
/// Forgets all that wait.
void efe_all_reset(GameLib& app);

}  // namespace seirinki
