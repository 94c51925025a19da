#pragma once

namespace seirinki {

/// Where models stand (render/models.h): the party by character number from 0, and from here on …
namespace model_place {
enum : int {
    enemies = 8,
    marks = 17,  ///< on the ground
    shadows = 36,
    enemy_shadows = 44,
    background = 56,
    companions = 57,  ///< who is called in a battle
    companion_shadows = 63,
};
}

}  // namespace seirinki
