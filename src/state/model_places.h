#pragma once

namespace seirinki {

/// Slots of the models (render/models.h). The party has slots by character number from 0 on; the
/// other kinds start at these slots.
namespace model_place {
enum : int {
    enemies = 8,
    marks = 17,  ///< on the ground
    shadows = 36,
    enemy_shadows = 44,
    background = 56,
    companions = 57,  ///< companions summoned in a battle
    companion_shadows = 63,
};
}

}  // namespace seirinki
