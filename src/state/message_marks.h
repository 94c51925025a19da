#pragma once

namespace seirinki {

/// What the message window of a battle tells, and what has to wait for it (`btl_moji_flg`). All
/// bits are cleared when the message ends.
namespace message_mark {
enum : int {
    runs = 0x1,   ///< the action waits until the message has ended
    holds = 0x2,  ///< the same, for the arrival of enemies
    first_strike = 0x4,
    surprised = 0x8,
    paralysed = 0x10,
    flinched = 0x40,
    skill = 0x80,
    victory = 0x100,
    speech = 0x400,    ///< an enemy speaks; a tap continues
    bad_aim = 0x2000,  ///< tells why a target can't be chosen
    theft = 0x20000,   ///< tells what was stolen; a tap continues
    asleep = 0x80000,
    refusal = 0x1000000,  ///< tells why a command can't be given
    rock = 0x4000000,
};
}

}  // namespace seirinki
