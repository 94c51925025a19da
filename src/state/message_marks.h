#pragma once

namespace seirinki {

/// What the message window tells or holds (`btl_moji_flg`). All end with its message.
namespace message_mark {
enum : int {
    runs = 0x1,   ///< the action waits for it
    holds = 0x2,  ///< so does what follows
    first_strike = 0x4,
    surprised = 0x8,
    paralysed = 0x10,
    flinched = 0x40,
    skill = 0x80,
    victory = 0x100,
    speech = 0x400,    ///< an enemy speaks; a tap goes on
    bad_aim = 0x2000,  ///< why a target can't be taken
    theft = 0x20000,   ///< what was stolen; a tap goes on
    asleep = 0x80000,
    refusal = 0x1000000,  ///< why a command can't be given
    rock = 0x4000000,
};
}

}  // namespace seirinki
