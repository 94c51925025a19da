#pragma once

namespace seirinki {

// Motions of battlers. Their names are in `GDAT::anime_name_tbl` (party) and `emy_anime_name_tbl`
// (enemies). A motion either plays once, or is a state that lasts until it is stopped.

/// Motions that the battle code starts by number.
namespace party_motion {
enum : int {
    reset = 4,
    automatic = 5,
    damage = 6,
    weak = 7,  ///< "Dying": low HP or an ailment
    death = 8,
    attack = 9,
    magic = 10,
    win = 11,
    hop = 19,   ///< "Start"
    pose = 24,  ///< lasts until `pose_off`
    pose_off = 25,
};
}
namespace enemy_motion {
enum : int {
    reset = 0,
    damage = 1,
    death = 2,
    attack = 3,
    magic = 4,
    automatic = 5,
    appear = 8,  ///< "Tbox"
    chest_opens = 9,
    special = 10
};
}

}  // namespace seirinki
