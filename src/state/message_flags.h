#pragma once

namespace seirinki {

/// Flags for the message window of a battle (`btl_moji_flg`): what the message is about, and what
/// has to wait for it. They are all cleared when the message ends.
namespace message_flag {
enum : int {
    blocks_action = 0x1,    ///< the action waits until the message ends
    blocks_arrivals = 0x2,  ///< the arrival of new enemies waits until the message ends
    first_strike = 0x4,
    surprised = 0x8,
    paralysed = 0x10,
    flinched = 0x40,
    skill = 0x80,
    victory = 0x100,
    speech = 0x400,           ///< an enemy is speaking; a tap continues
    invalid_target = 0x2000,  ///< explains why a target can't be selected
    stolen_item = 0x20000,    ///< shows what was stolen; a tap continues
    asleep = 0x80000,
    command_refused = 0x1000000,  ///< explains why a command isn't available
    petrified = 0x4000000,
};
}

}  // namespace seirinki
