#pragma once

namespace seirinki {

/// Slots for 3D models (render/models.h). Party members use the slots from 0 on, by character
/// number. The other kinds of models start at these slots.
namespace model_slot {
enum : int {
    enemies = 8,
    ground_markers = 17,  ///< markers on the ground
    shadows = 36,
    enemy_shadows = 44,
    background = 56,
    companions = 57,  ///< companions summoned in a battle
    companion_shadows = 63,
};
}

}  // namespace seirinki
