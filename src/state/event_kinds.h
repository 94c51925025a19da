#pragma once

// The kinds of events on a map, as `place::event_kind` stores them. The script that all maps share
// (content/scripts/000_common.script) has lines for each kind.

namespace seirinki::event_kind {

enum : int {
    talk = 4,
    box = 13,
    hint = 15,
    entry = 22,  ///< the party has entered a map
    boards_ship = 26,
    leaves_ship = 27,
    boards_airship = 28,
    leaves_airship = 29,
    lands_airship = 30,
    inn = 31,   ///< the counter of an inn offers two answers, other counters four
    news = 39,  ///< shows the text of a pop-up
    shoes = 40,
    calls_third = shoes,  ///< calls the third vehicle, which no map has
    boards_third = 41,
    contact = 62,  ///< a character has walked into the party
};

}  // namespace seirinki::event_kind
