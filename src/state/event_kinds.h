#pragma once

// The kinds of events on a map, as stored in `saved::event_kind`. The script that all maps share
// (content/scripts/000_common.script) handles each kind.

namespace seirinki {
/// In `saved::event_target`, this value means no character. In `saved::event_initiator`, it means
/// the player.
inline constexpr int kNoEventCharacter = 230;
}  // namespace seirinki

namespace seirinki::event_kind {

enum : int {
    talk = 4,
    box = 13,
    hint = 15,
    map_entry = 22,  ///< the party has entered a map
    board_ship = 26,
    leave_ship = 27,
    board_airship = 28,
    leave_airship = 29,
    land_airship = 30,
    inn = 31,     ///< the counter of an inn, which offers two answers; other counters offer four
    pop_up = 39,  ///< shows the text of a pop-up
    shoes = 40,
    board_third_vehicle = shoes,  ///< no map has the third vehicle
    leave_third_vehicle = 41,
    contact = 62,  ///< a character has walked into the party
};

/// Whether an event of this kind is a conversation at a counter, such as that of a shop or an inn.
constexpr bool is_at_counter(int kind) {
    return (kind >= 23 && kind <= 25) || (kind >= inn && kind <= 33) || kind == 37 || kind == 44;
}

}  // namespace seirinki::event_kind
